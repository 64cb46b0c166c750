using Tessarn.Harbour.Battle;

namespace Tessarn.Tests;

/// <summary>Stands in for the battle servers: holds the seats of every battle until the test decides how it ended.</summary>
sealed class Battles : IBattleHost
{
    public List<(BattleOrder Order, Func<BattleOutcome, Task> Finished)> Open { get; } = [];
    public int Port => 8102;
    /// <summary>All players have been at sea.</summary>
    public bool HaveFought { get; set; }

    bool IBattleHost.HasFought(string account) => HaveFought;
    void IBattleHost.Open(BattleOrder order, Func<BattleOutcome, Task> finished) => Open.Add((order, finished));

    /// <param name="isWon">By the first captain's side; null for a draw.</param>
    /// <param name="battle">Its place among those that were opened; null for the last.</param>
    public void End(bool? isWon, int kills = 3, int? battle = null, int assists = 2) => HandOver(isWon, kills, battle, assists).Wait();

    public Task HandOver(bool? isWon, int kills = 3, int? battle = null, int assists = 2)
    {
        var (order, finished) = Open[battle ?? Open.Count - 1];
        var first = order.Captains[0];
        var winner = isWon switch { true => first.Team, false => 3 - first.Team, null => 0 };
        return finished(new(order.BattleId, winner, 240, [.. order.Captains.Select(Outcome)]));

        CaptainOutcome Outcome(BattleCaptain captain, int place) => new(
            captain.Id, captain.Team, captain.Name, captain.Region, captain.ClanName, kills, Deaths: 1, assists,
            IsMvp: isWon == true && captain == first, MvpScore: 310 - place,
            captain.CurrentShip, 1, 0, [false, true, false, false], [1, 2, (byte)(3 + place)]);
    }
}
