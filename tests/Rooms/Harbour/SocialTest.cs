using Tessarn.Harbour;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>Several players on servers whose battles end as the test decides.</summary>
public abstract class SocialTest : IAsyncLifetime
{
    private protected static readonly object[] none = [];

    private protected readonly Battles battles = new();
    /// <summary>All who have come aboard, in their order.</summary>
    private protected readonly List<Captain> captains = [];
    private protected HarbourServer harbour = null!;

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
