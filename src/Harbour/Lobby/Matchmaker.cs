using System.Collections.Immutable;
using System.Security.Cryptography;
using Tessarn.Harbour.Battle;
using Tessarn.Harbour.Store;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Harbour.Lobby;

/// <summary>Brings waiting players into battles and knows who fights where. Nothing of it outlives the server: battles do not either.</summary>
public sealed class Matchmaker : IShelf
{
    const int SearchSeconds = 4, PatienceSeconds = 20, TrainingMap = 0;
    /// <summary>Friends don't press at the same moment: who has found company waits so much longer for the rest of it.</summary>
    const int CompanySeconds = 2;

    ImmutableDictionary<string, Ticket> tickets = ImmutableDictionary<string, Ticket>.Empty;
    /// <summary>Who is in which battle.</summary>
    ImmutableDictionary<string, string> fighting = ImmutableDictionary<string, string>.Empty;
    /// <summary>Both as they were before the command that is carried out.</summary>
    (ImmutableDictionary<string, Ticket> Tickets, ImmutableDictionary<string, string> Fighting) settled;

    sealed record Ticket(string Account, long Since)
    {
        public long LastHeard { get; set; } = Since;
    }

    /// <summary>
    /// Runs two actions one after the other, the second as a command would run: a battle ends whenever it ends, and never waits for the lobby.
    /// </summary>
    public Func<Action, Action, Task> Later { private get; set; } = static (beside, within) =>
    {
        beside();
        within();
        return Task.CompletedTask;
    };

    public Matchmaker() => settled = (tickets, fighting);

    void IShelf.Collect(List<(string Kind, string Id, string? Data)> changes) { }
    void IShelf.Settle() => settled = (tickets, fighting);
    void IShelf.Revert(Store.Store store) => (tickets, fighting) = settled;

    public bool IsFighting(string account) => fighting.ContainsKey(account);

    public static JoinMatchRes Join(Request r)
    {
        var (matches, world) = (r.World.Matches, r.World);
        Refusal.Unless(Teams.IsFree(world, r.Me.id), Refusal.InRoomOrTeam);
        if (world.Battles == null) return new() { serverUrl = "END" };
        // Who asks for a new battle has left the old one for good.
        if (world.Battles.HasFought(r.Me.id))
        {
            // It goes on without him, and takes its share of the machine.
            r.Pace("battle", perMinute: 5);
            matches.fighting = matches.fighting.Remove(r.Me.id);
        }
        if (!matches.IsFighting(r.Me.id))
        {
            if (r.Me.IsNewcomer) matches.Open(world, BattleKind.Normal, TrainingMap, [(r.Account, 1)], choose: false);
            else matches.tickets = matches.tickets.SetItem(r.Me.id, new(r.Me.id, r.World.Uptime));
        }
        return new() { serverUrl = "WAIT", current = matches.tickets.Count, count = GameConfig.SeatsOfSide * 2 };
    }

    /// <summary>Who joins others sails with them alone: the search ends, and a battle that was left is lost.</summary>
    internal void Bind(string account) => (tickets, fighting) = (tickets.Remove(account), fighting.Remove(account));

    public static PollingMatchRes Poll(Request r)
    {
        var matches = r.World.Matches;
        if (matches.tickets.TryGetValue(r.Me.id, out var ticket)) ticket.LastHeard = r.World.Uptime;
        matches.Sail(r.World);
        if (matches.IsFighting(r.Me.id)) return new() { serverUrl = $"{r.Caller.Host}:{r.World.Battles!.Port}" };
        if (ticket == null) return new() { serverUrl = "END" };
        return new() { serverUrl = "WAIT", remain = (int)Math.Max(1, ticket.Since + SearchSeconds - r.World.Uptime) };
    }

    /// <summary>A seat in a battle on this map, ready before the player asks.</summary>
    internal void Reserve(World world, Account account, int map, Action<BattleOutcome>? after = null, int? side = null)
    {
        if (world.Battles == null || IsFighting(account.Id)) return;
        // Elsewhere nobody would teach a newcomer to steer.
        if (map != TrainingMap && account.player.IsNewcomer) account.player.level = 1;
        Open(world, BattleKind.Normal, map, [(account, map == TrainingMap ? 1 : side ?? AnySide(world))], choose: false, after);
    }

    /// <summary>Attackers and defenders change places from battle to battle.</summary>
    internal static int AnySide(World world) => world.Random.Next(1, 3);

    /// <summary>
    /// Opens a battle for everybody whose search has lasted long enough. As many as one side holds sail there together, whatever their leagues:
    /// so friends find each other from the first evening on. More than that meet each other, at their level.
    /// </summary>
    void Sail(World world)
    {
        // Whoever quit the game while searching must not lose a battle for it.
        tickets = tickets.RemoveRange(tickets.Values.Where(t => t.LastHeard + PatienceSeconds <= world.Uptime).Select(static t => t.Account));
        const int Seats = GameConfig.SeatsOfSide * 2, MostLeaguesApart = 3;
        while (tickets.Values.MinBy(static t => t.Since) is { } first && (world.Uptime >= first.Since + Wait || tickets.Count >= Seats))
        {
            var fleet = tickets.Values.OrderBy(static t => t.Since).Select(t => world.Accounts.Find(t.Account)!).ToList();
            if (fleet.Count > GameConfig.SeatsOfSide)
            {
                var league = fleet[0].player.arena;
                fleet = [.. fleet.Where(a => Math.Abs(a.player.arena - league) <= MostLeaguesApart).Take(Seats)];
            }
            var areMates = fleet.Count <= GameConfig.SeatsOfSide;
            if (areMates) fleet = WithoutQuarrels(fleet);
            tickets = tickets.RemoveRange(fleet.Select(static a => a.Id));
            var side = AnySide(world);
            var crew = fleet.Select((a, i) => (a, areMates ? side : (i + side) % 2 + 1)).ToList();
            Open(world, BattleKind.Normal, AnyMap(world, fleet.Min(static a => a.player.arena)), crew, choose: true);
        }
    }

    int Wait => tickets.Count is > 1 and < GameConfig.SeatsOfSide ? SearchSeconds + CompanySeconds : SearchSeconds;

    /// <summary>Mates hear each other: who has blocked one of them, or is blocked by one, takes the next battle.</summary>
    static List<Account> WithoutQuarrels(List<Account> fleet)
    {
        var mates = new List<Account>();
        foreach (var account in fleet)
            if (mates.TrueForAll(mate => !mate.Ignores(account.Id) && !account.Ignores(mate.Id))) mates.Add(account);
        return mates;
    }

    /// <param name="choose">Everybody chooses a ship first; otherwise those of the last battle sail at once.</param>
    /// <param name="after">Hears of the end, once the captains have what it brings them.</param>
    internal void Open(
        World world, BattleKind kind, int map, IReadOnlyList<(Account Account, int Team)> crew, bool choose, Action<BattleOutcome>? after = null)
    {
        // Computer players have no client: the battle steers for them.
        var captains = crew.Where(static c => !c.Account.isComputer).ToList();
        var id = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(8));
        var (mode, arena) = (Wishes.ModeOf(ShipDB.GetMapInfo(map)!), captains.Max(static c => c.Account.player.arena));
        var order = new BattleOrder(id, kind, mode, map, arena, [.. captains.Select(c => Captain(world, c.Account, c.Team, choose))])
        {
            Mates = [.. crew.Except(captains).Select(c => Captain(world, c.Account, c.Team, choose: false))],
        };
        foreach (var (account, _) in captains)
        {
            (tickets, fighting) = (tickets.Remove(account.Id), fighting.SetItem(account.Id, order.BattleId));
            world.Accounts.Open(account).lastBattle = null;
        }
        world.Afterwards(() => world.Battles!.Open(order, outcome => Later(() => Results.Record(world, outcome), () =>
        {
            // Whoever left this battle may be in another one by now.
            fighting = fighting.RemoveRange(order.Captains.Select(static c => c.Id).Where(id => fighting.GetValueOrDefault(id) == order.BattleId));
            // Saved before the result: when a full disk has no room for that, the captains are free all the same.
            world.Save();
            Results.Apply(world, order, outcome);
            after?.Invoke(outcome);
        })));
    }

    static BattleCaptain Captain(World world, Account account, int team, bool choose)
    {
        var p = account.player;
        var ships = p.dock.ships.Select(static (ship, id) => new CaptainShip(id, ship.level, ship.deckIdx, [.. ship.active]));
        return new(
            p.id, team, choose, p.name, p.region, p.clanName, Trophies: p.score, p.level, p.arena, account.IsVip(world.Now), Wins: p.statistic.win,
            CurrentShip: p.dock.current, [.. ships.Where(static ship => ship.Level > 0)], Decks: [.. p.crew.decks.Select(CrewOf)]);
    }

    /// <summary>What the cards of a deck do together. A bonus below 0 counts for nothing, as on the screens.</summary>
    static PB_TN_SC_CrewData CrewOf(Deck deck)
    {
        var cards = deck.crews.Where(CrewDB.crewDic.ContainsKey).Select(static key => CrewDB.crewDic[key].prop).ToList();
        return new()
        {
            gun_reload = Sum(static card => card.gun_reload), gun_defense = Sum(static card => card.gun_defense),
            subgun_reload = Sum(static card => card.subgun_reload), subgun_defense = Sum(static card => card.subgun_defense),
            torpedo_reload = Sum(static card => card.torpedo_reload), torpedo_defense = Sum(static card => card.torpedo_defense),
            plane_reload = Sum(static card => card.plane_reload), plane_defense = Sum(static card => card.plane_defense),
            repair = Sum(static card => card.repair), speed = Sum(static card => card.speed),
        };

        int Sum(Func<ArchivesProp, int> bonus) => cards.Sum(card => Math.Max(0, bonus(card)));
    }

    /// <summary>One of the maps that are open at this league level.</summary>
    internal static int AnyMap(World world, int arena)
    {
        var maps = GameDB.gameBase.ARENA.UNLOCK_MAPS[Math.Max(1, arena)].Where(static m => m != TrainingMap).ToArray();
        return maps[world.Random.Next(maps.Length)];
    }
}
