using Tessarn.Game.Flow;
using Tessarn.Shared.Account;

namespace Tessarn.Tests.Play;

/// <summary>The base of every test here. Each begins as the first of its process, whatever the games before it have set.</summary>
public abstract class PlayTest
{
    protected PlayTest() => ClassWide.Reset();

    /// <summary>The player's account, as his game knows it.</summary>
    protected static Player Me => GameCore.Instance.pd!;
}
