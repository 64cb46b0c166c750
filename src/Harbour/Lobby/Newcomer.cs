namespace Tessarn.Harbour.Lobby;

/// <summary>New accounts: the one that everybody begins with, and the ready-made ones that developers ask for by name.</summary>
static class Newcomer
{
    const int FirstShip = 2;
    /// <summary>Tabs of the lobby that open with trophies.</summary>
    const int Shop = 0, Legion = 1, Hall = 2;

    static readonly Dictionary<string, Action<World, Account>> presets = new()
    {
        ["new"] = static (_, _) => { },
        ["training1"] = static (_, a) => a.player.level = 1,
        ["training2"] = static (_, a) => a.player.level = 2,
        ["regular"] = static (world, a) => Rise(world, a, trophies: Opening(180, Shop), gold: 2500, gems: 320, shipLevels: [0, 2, 3], crews: 4),
        ["battleship"] = static (world, a) => Command(world, a, 0),
        ["carrier"] = static (world, a) => Command(world, a, 12),
        ["submarine"] = static (world, a) => Command(world, a, 13),
        ["vip"] = static (world, a) =>
        {
            Rise(world, a, trophies: Opening(360, Shop, Hall), gold: 6000, gems: 900, shipLevels: [1, 3, 4, 0, 1, 2], crews: 10);
            a.player.statistic.win = 50;
            a.player.extData.vip = Vip(world);
        },
        ["veteran"] = static (world, a) =>
        {
            Rise(world, a, trophies: 5200, gold: 64000, gems: 2350, shipLevels: [5, 8, 8, 6, 7, 6, 4, 5, 6, 0, 3, 2, 3, 4], crews: 90);
            (a.player.statistic.win, a.player.statistic.kill, a.player.statistic.mvp) = (412, 2210, 96);
            // The dock's best moments: parts to enhance, a ship to build, one to upgrade.
            Stock(a.player, 4);
            Stock(a.player, 9);
            a.player.dock.ships[10].active = [true, true, true, true];
            WinChests(world, a.player);
            var clan = ClanMembers.New(world, $"{a.player.name[^4..]} Squadron", a.player.region);
            clan.description = "We hold the line.";
            ClanMembers.Enter(world, clan, a, ClanRank.Commander, battles: 120);
            Post.Deliver(world, a.Id, "EMAIL", new LegionNotice
            {
                id = a.Id, name = "Harbour master", region = a.player.region, content = "Welcome back, Captain.", gem = 50, ts = world.Now,
                msgType = (int)BaseMsgType.Gift,
            });
        },
        ["rich"] = static (world, a) =>
        {
            var (top, levels) = (GameDB.gameBase.ARENA.ARENA_LEVEL[^1], Enumerable.Range(0, ShipDB.LobbyShips).Select(Rules.TopLevel));
            Rise(world, a, trophies: top + 100, gold: 1_000_000, gems: 1_000_000, shipLevels: [.. levels], crews: 240);
            WinChests(world, a.player);
            a.player.dust = 100_000;
            a.player.extData.vip = Vip(world);
            var pass = a.player.passport;
            // A season that has begun: without its end the first login would begin it anew.
            (pass.gold_pass, pass.diamond_pass, pass.passport_level, pass.next_ts) = (true, true, 12, Seasons.MonthEnd(world.Now));
            a.player.extData.trade_tokens = new() { [0] = 34, [1] = 12, [2] = 1, [3] = 3, [4] = 0 };
            ReadyClan.Lead(world, a);
        },
        ["kicked"] = static (world, a) =>
        {
            Rise(world, a, trophies: Opening(700, Shop, Legion, Hall), gold: 3000, gems: 400, shipLevels: [1, 3, 4], crews: 6);
            a.player.daily.clanTs = world.Now + GameConfig.CLAN_TS;
        },
        ["blocked"] = static (world, a) => a.blocked = new() { end_ts = world.Now + 86400 * 365L, message = "This account rests for a year." },
    };

    /// <summary>As many trophies, or more if these tabs ask for more.</summary>
    static int Opening(int trophies, params IEnumerable<int> tabs) => Math.Max(trophies, tabs.Max(static tab => Tables.Lobby.unlockMenu[tab]));

    static VipInfo Vip(World world) => new() { next_ts = world.Now, expire_ts = world.Now + GameDB.gameBase.VIP_RULE.per_vip_duration_ts };

    /// <summary>A regular player with one ship of a rarer kind.</summary>
    static void Command(World world, Account a, int ship)
    {
        Rise(world, a, trophies: Opening(900, Shop, Legion, Hall), gold: 2500, gems: 320, crews: 8,
            shipLevels: [.. Enumerable.Range(0, ship + 1).Select(i => i == ship ? 2 : 0)]);
        a.player.dock.current = ship;
    }

    /// <summary>A chest that can be opened, one of a battle's best player, and one more.</summary>
    static void WinChests(World world, Player p)
    {
        p.bonus.chests[0] = new Chest { quality = 1, arena = p.arena, ts = world.Now - 7200 };
        p.bonus.chests[1] = new Chest { quality = 2, arena = p.arena, mvp = true };
        p.bonus.chests[2] = new Chest { quality = 3, arena = p.arena };
    }

    /// <summary>All parts for a ship's next step.</summary>
    static void Stock(Player p, int ship)
    {
        var next = Rules.NextStep(ship, p.dock.ships[ship].level)!;
        p.dock.ships[ship].modules = [.. Enumerable.Repeat(next.count, Rules.ShipParts)];
    }

    public static Account Create(World world, Dictionary<string, string> gameIds, string? region, string? preset)
    {
        var account = New(world, Tables.Lobby.region.ContainsKey(region ?? "") && region != "UN" ? region! : "BC");
        foreach (var (kind, id) in gameIds) account.gameIds[kind] = [id];
        world.Accounts.Add(account);
        if (preset != null)
        {
            Refusal.Unless(presets.TryGetValue(preset, out var prepare));
            prepare!(world, account);
        }
        return account;
    }

    public static Account New(World world, string region)
    {
        var id = world.NewId('p');
        var digits = id[1..].ToUpperInvariant();
        var player = new Player
        {
            id = id,
            tag = "#" + digits,
            name = "Captain " + digits[..4],
            region = region,
            clan = "",
            clanName = "",
            gold = 200,
            gem = 200,
            job = -1,
            statistic = new Statistic(),
            dock = new Dock { current = FirstShip },
            bonus = new Bonus { chests = [.. Enumerable.Range(0, 4).Select(static _ => new Chest { empty = true })] },
            ach = new Achievement(),
            daily = new Daily { unitPrice = Rules.DefaultUnitPrice },
            item = new Item(),
            reward = [new RewardSlot { title = "Welcome aboard", gold = 300, gem = 50 }],
            extData = new ExtData { trade_tokens = Enumerable.Range(0, GameDB.gameBase.REQUEST_TRADE.Count).ToDictionary(static i => i, static _ => 0) },
            passport = new PassInfo { kills_per_level = 10 },
            crew = new Crew
            {
                caption = new Caption { level = 1 }, decks = [.. Enumerable.Range(0, 5).Select(static _ => new Deck { crews = [""] })], rate = [0, 0],
            },
            finishedQuest = [],
            giftMail = true,
            gameGuide = -1,
            gameNewGuide = "",
        };
        CatchUp(player);
        player.dock.ships[FirstShip].level = 1;
        return new Account { player = player };
    }

    /// <summary>Whoever has played since before a table grew finds a place for what is new in it.</summary>
    public static void CatchUp(World world)
    {
        foreach (var account in world.Accounts.All)
        {
            var p = account.player;
            var hasAll = p.dock.ships.Count >= ShipDB.LobbyShips && p.passport.claims.Count >= PassDB.passRewards.Count;
            if (!hasAll || p.statistic.road != Road(p.statistic.road)) CatchUp(world.Accounts.Open(account).player);
        }
    }

    static void CatchUp(Player p)
    {
        while (p.dock.ships.Count < ShipDB.LobbyShips)
            p.dock.ships.Add(new Ship { active = [false, false, false, false], pack = [true, true, true, true], modules = [0, 0, 0, 0] });
        while (p.passport.claims.Count < PassDB.passRewards.Count) p.passport.claims.Add(false);
        p.statistic.road = Road(p.statistic.road);
    }

    /// <summary>The next stop of the trophy road, from this one on, that has something to claim.</summary>
    public static int Road(int from)
    {
        var stops = GameDB.gameBase.TROPHY_ROAD;
        while (from < stops.Count && stops[from].Part == null) from++;
        return from;
    }

    /// <summary>Brings an account to where play would have brought it.</summary>
    public static void Rise(World world, Account account, int trophies, int gold, int gems, int[] shipLevels, int crews)
    {
        var p = account.player;
        (p.score, p.arena, p.level, p.gold, p.gem) = (trophies, Rules.ArenaOf(trophies), 3, gold, gems);
        (p.statistic.score, p.statistic.arena, p.statistic.games, p.statistic.win) = (trophies, p.arena, trophies / 12, trophies / 20);
        p.statistic.mvp = p.statistic.win / GameConfig.SeatsOfSide;
        p.TeachAllBut();
        account.league = new LeagueSeason { level = p.arena, endTime = Seasons.WeekEnd(world.Now) };
        var exp = 0;
        for (var i = 0; i < shipLevels.Length; i++)
        {
            p.dock.ships[i].level = shipLevels[i];
            exp += Ships.ExperienceOf(i, steps: shipLevels[i] * Rules.StepsOfLevel);
            if (Rules.NextStep(i, shipLevels[i]) is not { } next) continue;
            for (var part = 0; part < Rules.ShipParts; part++) p.dock.ships[i].modules[part] = world.Random.Next(next.count * 3 / 2);
        }
        if (p.dock.ships[p.dock.current].level == 0) p.dock.current = p.dock.ships.FindIndex(static s => s.level > 0);
        Crews.Gain(p, exp);
        for (var i = 0; i < crews; i++) Crews.Add(p, Crews.Draw(world, 0, 0, i % 4 + 1));
    }
}
