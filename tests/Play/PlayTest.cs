using Tessarn.Game.Flow;
using Tessarn.Shared.Account;
using Tessarn.Shared.Tables;
using Tessarn.Workbench;
using Xunit;

namespace Tessarn.Tests.Play;

/// <summary>
/// The base of every test here. Each begins as the first of its process, whatever the games before it have set, and with the tables as they
/// stand in the content.
/// </summary>
public abstract class PlayTest
{
    protected PlayTest()
    {
        ClassWide.Reset();
        ShipOutsideDB.Init();
        GameCore.Instance.InitDB();
    }

    /// <summary>The player's account, as his game knows it.</summary>
    protected static Player Me => GameCore.Instance.pd!;

    /// <summary>Whatever a test looks at, a sound game tells of no fault. Beside another failure they often say why.</summary>
    protected static void HaveNoFaults(params IEnumerable<DrivenGame> games)
    {
        var faults = games.SelectMany(static game => game.Faults).ToList();
        if (faults.Count == 0) return;
        var all = string.Join('\n', ["The game tells of faults:", .. faults]);
        if (TestContext.Current.TestState?.Result != TestResult.Failed) Assert.Fail(all);
        TestContext.Current.TestOutputHelper?.WriteLine(all);
    }
}
