using Tessarn.Game.Battle.Net;
using Tessarn.Game.Core;
using Tessarn.Harbour.Battle;
using Xunit;

namespace Tessarn.Tests.Rooms.Battle;

public class BattleServerTests
{
    static BattleServerTests()
    {
        if (ShipDB.pros.Count == 0) ShipDB.Init();
    }

    /// <summary>Nobody comes: the crew fights the whole battle alone.</summary>
    [Theory]
    [InlineData(0, 2), InlineData(1, 1), InlineData(3, 3), InlineData(4, 4), InlineData(5, 5)]
    public void EveryModeIsFoughtToItsEnd(int mode, int map)
    {
        var network = new MemoryNetwork(1);
        using var server = new BattleServer(0, network, seed: 7);
        BattleOutcome? outcome = null;
        var ships = new[] { new CaptainShip(2, 3, 0, []) };
        server.Open(new("b", BattleKind.Normal, mode, map, 1, [new("me", 1, false, "Me", "SE", "", 100, 3, 1, false, 10, 2, ships, [])]), o => outcome = o);
        for (var second = 0; second < 700 && outcome == null; second++) network.Advance(1000);
        Assert.NotNull(outcome);
        Assert.Equal(10, outcome.Captains.Count);
        Assert.Contains(outcome.Captains, static c => c.MvpScore > 0);
    }
}
