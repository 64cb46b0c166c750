using Tessarn.Harbour;
using Tessarn.Harbour.Battle;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>Several players on servers whose battles end as the test decides.</summary>
public abstract class SocialTest : IAsyncLifetime
{
    /// <summary>An empty list, such as a player's delays on the way to each region.</summary>
    private protected static readonly object[] none = [];

    private protected readonly Battles battles = new();
    /// <summary>All who have come aboard, in their order.</summary>
    private protected readonly List<Captain> captains = [];
    private protected HarbourServer harbour = null!;

    /// <summary>Holds the seats of every battle until the test decides how it ended.</summary>
    private protected sealed class Battles : IBattleHost
    {
        public List<(BattleOrder Order, Func<BattleOutcome, Task> Finished)> Open { get; } = [];
        public int Port => 8102;
        /// <summary>All players have been at sea.</summary>
        public bool HaveFought { get; set; }

        bool IBattleHost.HasFought(string account) => HaveFought;
        void IBattleHost.Open(BattleOrder order, Func<BattleOutcome, Task> finished) => Open.Add((order, finished));

        /// <param name="isWon">By the first captain's side; null for a draw.</param>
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

    readonly HashSet<(string, string)> met = [];
    readonly HashSet<string> unsaved = [];
    string last = "";

    public async ValueTask InitializeAsync()
    {
        harbour = (await HarbourServer.Start(new HarbourOptions { Seed = 7, Neighbours = false, Battles = battles })).AtNoon();
        harbour.Interfere = (context, next) =>
        {
            if (context.Request.Path.StartsWithSegments("/lobby", out var command)) Look(command);
            return next();
        };
    }

    /// <summary>Looks before each command at what the last one has left: the next may save it by chance.</summary>
    void Look(string next)
    {
        lock (unsaved)
        {
            unsaved.UnionWith(harbour.World.Unsaved(met).Select(record => $"{record} after {last}"));
            last = next;
        }
    }

    public async ValueTask DisposeAsync()
    {
        Look("");
        foreach (var captain in captains) captain.Dispose();
        await harbour.DisposeAsync();
        Assert.Empty(unsaved);
    }

    private protected async Task<Captain> Officer(string device)
    {
        var captain = await Captain.Aboard(harbour, device + "+vip");
        captains.Add(captain);
        return captain;
    }

    /// <summary>The account as the servers have it.</summary>
    private protected Player Kept(Captain captain) => harbour.World.Accounts.Find(captain.Id)!.player;

    /// <summary>Servers besides the test's own.</summary>
    /// <param name="folder">Where they keep what there is; null for nowhere.</param>
    private protected Task<HarbourServer> Open(string? folder) =>
        HarbourServer.Start(new HarbourOptions { DataFolder = folder, Neighbours = false, Battles = battles });

    /// <summary>A server with neighbours, of whose life the test decides.</summary>
    private protected async Task<(HarbourServer Harbour, Action<int> Pass)> Crowded()
    {
        var crowded = await HarbourServer.Start(new HarbourOptions { Seed = 7, Neighbours = false, Battles = battles });
        var neighbours = new Neighbours(crowded.World, crowded.Lobby);
        neighbours.Dispose();
        return (crowded, seconds =>
        {
            for (var second = 0; second < seconds; second++) crowded.Change(neighbours.Stir);
        });
    }
}
