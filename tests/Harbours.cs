using Tessarn.Harbour;
using Tessarn.Harbour.Lobby;
using Tessarn.Harbour.Store;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;

namespace Tessarn.Tests;

/// <summary>What tests do with the servers themselves, past the wire.</summary>
static class Harbours
{
    /// <summary>It stays noon until the test says otherwise, however long a busy machine takes.</summary>
    public static HarbourServer AtNoon(this HarbourServer harbour, int day = 0)
    {
        harbour.World.Clock = new Noon(day);
        return harbour;
    }

    sealed class Noon(int day) : TimeProvider
    {
        readonly DateTimeOffset now = new(DateTime.UtcNow.Date.AddDays(day).AddHours(12), TimeSpan.Zero);
        public override DateTimeOffset GetUtcNow() => now;
        public override long GetTimestamp() => 0;
    }

    /// <summary>Changes what the servers keep. The lobby would keep to itself what fails in it: here it fails the test.</summary>
    public static void Change(this HarbourServer harbour, Action change)
    {
        Exception? fault = new InvalidOperationException("The lobby is closed");
        harbour.Lobby.Do(() =>
        {
            try
            {
                change();
                fault = null;
            }
            catch (Exception thrown)
            {
                fault = thrown;
                throw;
            }
        });
        if (fault != null) throw new InvalidOperationException("The servers' world wasn't changed", fault);
    }

    /// <summary>Changes an account behind the game's back.</summary>
    public static void Grant(this HarbourServer harbour, Captain captain, Action<Player> change) =>
        harbour.Change(() => change(harbour.World.Accounts.Open(captain.Id)!.player));

    /// <summary>A captain founds a clan, and is given what that takes.</summary>
    /// <param name="door">Whom it lets in, a <see cref="ClanDoor"/>.</param>
    /// <param name="trophies">Who has fewer stays outside.</param>
    /// <returns>The clan's id.</returns>
    public static async Task<string> Found(this HarbourServer harbour, Captain by, string name,
        int door = ClanDoor.Open, int trophies = 0, string region = "SE", string description = "", int afk = 2)
    {
        harbour.Grant(by, static p => (p.score, p.gem) = (Math.Max(p.score, Rules.ClanTrophies), Math.Max(p.gem, Rules.ClanPrice)));
        return (await by.Do("createClan", name, description, region, trophies, afk, door)).Text("clan");
    }

    /// <summary>The lines of a clan's chat.</summary>
    public static List<Variant> Chat(this HarbourServer harbour, string clan) =>
        harbour.World.Clans.Find(clan)!.lines.ConvertAll(static line => JSON.Load(line.text));

    /// <summary>The number of the only question that waits for an answer in a clan's chat.</summary>
    public static int Ask(this HarbourServer harbour, string clan) => harbour.World.Clans.Find(clan)!.asks.Single().idx;

    /// <summary>A captain looks for a battle and finds one.</summary>
    public static async Task Sail(this HarbourServer harbour, Captain captain)
    {
        await captain.Search();
        harbour.World.ClockOffset += 5;
        await captain.Do("pollingMatch");
    }

    /// <summary>What was changed without being opened first, or is gone without having been taken off: once the servers end, it is as it was.</summary>
    /// <param name="met">All that there has been so far.</param>
    public static List<string> Unsaved(this World world, HashSet<(string Kind, string Id)> met)
    {
        lock (world.Gate)
        {
            var there = All("account", world.Accounts)
                .Concat(All("clan", world.Clans)).Concat(All("room", world.Rooms)).Concat(All("team", world.Teams))
                .Concat(All("session", world.Sessions)).Concat(All("ranking", world.Rankings)).ToDictionary();
            met.UnionWith(there.Keys);
            var unsaved = met.Where(one => world.Fetch(one.Kind, one.Id) != there.GetValueOrDefault(one));
            return [.. unsaved.Select(static one => $"{one.Kind} {one.Id}")];
        }

        static IEnumerable<((string, string), string)> All<T>(string kind, Shelf<T> shelf) where T : class, IRecord =>
            shelf.All.Select(record => ((kind, record.Id), JSON.Dump(record, skipNull: true)));
    }
}
