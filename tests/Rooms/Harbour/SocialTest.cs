using Tessarn.Harbour;
using Tessarn.Harbour.Battle;
using Tessarn.Harbour.Lobby;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>Several players on servers whose battles end as the test decides.</summary>
public abstract class SocialTest : IAsyncLifetime
{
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
            return finished(new(order.BattleId, isWon == null ? 0 : isWon.Value ? order.Captains[0].Team : 3 - order.Captains[0].Team, 240, [.. order.Captains.Select((c, place) => new CaptainOutcome(
                c.Id, c.Team, c.Name, c.Region, c.ClanName, kills, 1, assists, isWon == true && c == order.Captains[0], 310 - place, c.CurrentShip, 1, 0, [false, true, false, false], [1, 2, (byte)(3 + place)]))]));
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

    /// <summary>A server with neighbours, of whose life the test decides.</summary>
    private protected async Task<(HarbourServer Harbour, Action<int> Pass)> Crowded()
    {
        var crowded = await HarbourServer.Start(new HarbourOptions { Seed = 7, Neighbours = false, Battles = battles });
        var neighbours = new Neighbours(crowded.World, crowded.Lobby);
        neighbours.Dispose();
        return (crowded, seconds =>
        {
            for (var second = 0; second < seconds; second++) crowded.Lobby.Do(neighbours.Stir);
        });
    }
}
