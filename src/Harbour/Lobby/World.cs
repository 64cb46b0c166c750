using System.Globalization;
using Tessarn.Harbour.Battle;
using Tessarn.Harbour.Push;
using Tessarn.Harbour.Store;

namespace Tessarn.Harbour.Lobby;

/// <summary>Everything that the lobby server knows. Only touched under <see cref="Gate"/>.</summary>
public sealed class World
{
    readonly Store.Store store;
    readonly IPushChannel? channel;
    readonly IShelf[] shelves;
    readonly List<(string Kind, string Id, string? Data)> changes = [];
    readonly List<Action> afterwards = [];
    readonly Dictionary<string, List<long>> tries = [];
    long triesSifted;

    public World(Store.Store store, Random random, IBattleHost? battles, IPushChannel? channel = null, string? recordings = null)
    {
        (this.store, this.channel) = (store, channel);
        Random = random;
        Battles = battles;
        Recordings = new(recordings);
        shelves =
        [
            Accounts = new("account", store), Clans = new("clan", store), Rooms = new("room", store), Teams = new("team", store),
            Sessions = new("session", store), Rankings = new("ranking", store), Matches,
        ];
    }

    public Lock Gate { get; } = new();
    /// <summary>Players of other machines come here: what nobody can prove counts for nothing.</summary>
    public bool IsShared { get; init; }
    public bool HasPlayTimeRules { get; init; }
    public Random Random { get; }
    public IBattleHost? Battles { get; }
    public Recordings Recordings { get; }
    public Shelf<Account> Accounts { get; }
    public Shelf<Clan> Clans { get; }
    public Shelf<Room> Rooms { get; }
    public Shelf<Team> Teams { get; }
    public Shelf<Session> Sessions { get; }
    public Shelf<Ranking> Rankings { get; }
    public Matchmaker Matches { get; } = new();

    public TimeProvider Clock { get; set; } = TimeProvider.System;
    /// <summary>Seconds by which the lobby is ahead of its clock.</summary>
    public long ClockOffset { get; set; }
    public long Now => Clock.GetUtcNow().ToUnixTimeSeconds() + ClockOffset;
    /// <summary>Seconds that go on evenly when somebody sets the machine's clock: for what is over in a minute.</summary>
    public long Uptime => (long)Clock.GetElapsedTime(0).TotalSeconds + ClockOffset;

    /// <summary>A game's clock can be so many seconds ahead, since both count whole ones. What it shows as free must be free here too.</summary>
    public const int ClockLead = 1;

    /// <summary>Where play-time rules hold, who has not shown an identity may do nothing.</summary>
    public bool Admits(Account account) => !HasPlayTimeRules || account.certificate is { IsKnown: true };

    /// <summary>Whether the player's game is running and listens.</summary>
    public bool IsOnline(string account) => channel?.IsOnline(account) == true;

    /// <summary>An id for a new record: a letter for its kind, and eight digits.</summary>
    public string NewId(char kind) => kind + Random.NextInt64(0x1000_0000, 0x1_0000_0000).ToString("x8", CultureInfo.InvariantCulture);

    /// <summary>Slows down who guesses at codes or never stops talking. Only what was allowed counts. May be asked without the gate.</summary>
    public bool AllowsTry(string what, int perMinute = 5)
    {
        lock (tries)
        {
            var now = Uptime;
            if (IsOver(triesSifted))
            {
                foreach (var (name, last) in tries) if (IsOver(last[^1])) tries.Remove(name);
                triesSifted = now;
            }
            if (!tries.TryGetValue(what, out var times)) tries[what] = times = [];
            times.RemoveAll(IsOver);
            if (times.Count >= perMinute) return false;
            times.Add(now);
            return true;

            bool IsOver(long time) => time <= now - 60;
        }
    }

    /// <summary>Does what can't be taken back, once the command is saved.</summary>
    public void Afterwards(Action action) => afterwards.Add(action);

    /// <summary>Tells players of an event, once the command is saved.</summary>
    public void Push(IEnumerable<string> accounts, string name, object? argument = null)
    {
        HashSet<string> to = [.. accounts];
        Afterwards(() => channel?.Push(to, name, argument));
    }

    public void Push(string account, string name, object? argument = null) => Push([account], name, argument);

    /// <summary>Keeps a text that is too big to stand in an account.</summary>
    public void Keep(string kind, string id, string? data) => changes.Add((kind, id, data));

    public string? Fetch(string kind, string id) => store.Read(kind, id);

    /// <summary>Saves what was changed, then does what was left for afterwards.</summary>
    /// <param name="receipt">A text to be kept with the changes, when there are any.</param>
    /// <param name="mayChange">Otherwise they are refused.</param>
    /// <returns>Whether there were any.</returns>
    public bool Save(Func<(string Kind, string Id, string? Data)>? receipt = null, bool mayChange = true)
    {
        foreach (var shelf in shelves) shelf.Collect(changes);
        var hasChanged = changes.Count > 0;
        if (hasChanged)
        {
            Refusal.Unless(mayChange);
            if (receipt != null) changes.Add(receipt());
            store.Write(changes);
        }
        changes.Clear();
        foreach (var action in afterwards) action();
        afterwards.Clear();
        // Only now: captains whose battle couldn't be opened don't count as fighting.
        foreach (var shelf in shelves) shelf.Settle();
        return hasChanged;
    }

    /// <summary>Puts everything back to what was saved last.</summary>
    public void Revert()
    {
        foreach (var shelf in shelves) shelf.Revert(store);
        changes.Clear();
        afterwards.Clear();
    }
}

/// <summary>Ties a cookie to an account. Only a checksum of the cookie is kept.</summary>
public sealed class Session : IRecord
{
    public string id = "", account = "";
    public long ts;
    /// <summary>The ids that signed in, by their kind; the account may have more.</summary>
    public Dictionary<string, string> gameIds = [];
    /// <summary>The device's own id, whoever signed in.</summary>
    public string device = "";
    /// <summary>The ids lead to another account now.</summary>
    public bool hasMoved;

    public string Id => id;
    /// <summary>The player has gone on at another device since: this one still shows what was.</summary>
    public bool IsBehind { get; internal set; }

    /// <summary>
    /// Where the last answer on one of the game's two queues is kept. Each device repeats its own request, whatever the others do meanwhile.
    /// </summary>
    public string Receipt(bool isMain) => $"{account} {(isMain ? "main" : "background")} {device}".TrimEnd();
}
