using System.Security.Cryptography;
using System.Text;

namespace Tessarn.Harbour.Lobby;

/// <summary>Who a player is: login, sign-in services, device links, the end of an account.</summary>
static class Sign
{
    const int SessionsKept = 8;
    public const long LinkCodeSeconds = 600;
    const int AppStore = 1, GooglePlay = 3;

    public static Player Login(World world, Caller caller, Variant arguments, out string? cookie)
    {
        cookie = null;
        // Counted by machine, since there is no account yet. A whole evening of players behind one router may come back at once.
        if (world.IsShared && !world.AllowsTry($"{caller.Address} login", perMinute: 600)) throw Closed("GIFT_CODE_REQ_LIMIT");
        var ids = Ids(Request.Read<Dictionary<string, string?>>(arguments["gameId"]!));
        var launch = Launch.Of(ids);
        var type = arguments["loginType"]!.Make<int>();
        Refusal.Unless(type == 0 || !world.IsShared, Refusal.OutsideAccount);
        string[] kinds = type switch { 0 => ["udId", "adId"], 1 => ["gcId"], _ => ["openId", "unionId"] };
        var account = kinds.Select(kind => Find(world, kind, ids.GetValueOrDefault(kind))).FirstOrDefault(static a => a != null);
        // Only these have signed in: the device's id beside them may belong to somebody else's account.
        var own = ids.Where(id => kinds.Contains(id.Key)).ToDictionary();
        var isNew = account == null;
        account ??= Create(world, caller, arguments, own, launch.Preset);
        if (account.blocked is { } blocked && blocked.end_ts > world.Now) throw new Refusal(Refusal.Blocked, blocked);

        world.Accounts.Open(account);
        account.player.deviceRegion = arguments["region"]?.ToString();
        Day.Turn(world, account);
        account.dayTurned = 0;
        HonourLink(world, account);
        if (launch.Map is { } map && !world.IsShared && world.Admits(account)) world.Matches.Reserve(world, account, map.id);
        world.Battles?.Admit(account.Id, caller.Address);

        cookie = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16));
        var device = ids.GetValueOrDefault("udId", ids.GetValueOrDefault("adId", ""));
        Open(world, new Session { id = Hash(cookie), account = account.Id, ts = world.Now, gameIds = own, device = device });

        var greeted = Greet(world, caller, arguments, account, isNew);
        account.player.lateReward = 0;
        return greeted;
    }

    /// <summary>Tells a game what its player may have missed while the line was down. What it knows already it passes over.</summary>
    public static void Resume(World world, string id)
    {
        if (world.Accounts.Find(id) is not { player: var p } account) return;
        if (p.clan != "")
        {
            ClanMembers.TellStanding(world, p);
            world.Push(id, PushEvents.PARTS, new Reply { ["dock"] = p.dock, ["extData"] = p.extData });
        }
        if (account.mails.Count > 0) world.Push(id, PushEvents.NEW_MAIL);
    }

    /// <summary>Who plays on several devices has earned the medal for signing in. The device that made the code is told.</summary>
    static void HonourLink(World world, Account account)
    {
        if (account.player.statistic.gameCenter > 0 || account.gameIds.Values.All(static ids => ids.Count < 2)) return;
        account.player.statistic.gameCenter = 1;
        world.Push(account.Id, PushEvents.DEVICE_LINKED);
    }

    static Account Create(World world, Caller caller, Variant arguments, Dictionary<string, string> own, string? preset)
    {
        // Some builds ask for a new account at every start: that only counts here, where none was found.
        if (!arguments["needCreate"]!.Make<bool>() || own.Count == 0) throw new Refusal();
        if (world.IsShared)
        {
            if (preset != null) throw Closed("NO_READY_ACCOUNTS");
            if (!world.AllowsTry($"{caller.Address} account", perMinute: 20)) throw Closed("GIFT_CODE_REQ_LIMIT");
        }
        var account = Newcomer.Create(world, own, arguments["region"]?.ToString(), preset);
        if (own.GetValueOrDefault("unionId", own.GetValueOrDefault("openId", "")) is { Length: > 0 } social)
            account.player.social = new Social { saId = social, id = account.Id, socialType = arguments["loginType"]!.Make<int>() };
        return account;
    }

    /// <summary>The player as the game gets to know him, with all that it must know of the servers.</summary>
    static Player Greet(World world, Caller caller, Variant arguments, Account account, bool isNew)
    {
        var (room, festival) = (Room.Of(world, account.Id), Seasons.Festival(world.Now));
        var isOnPhone = arguments["channel"]?.Make<int>() is AppStore or GooglePlay;
        return account.player with
        {
            isRookie = isNew,
            teamId = Team.Of(world, account.Id)?.id,
            roomId = room?.id ?? "",
            teamMode = room?.Mode ?? 0,
            clientConfig = ClientConfig(),
            useShipIds = [.. Enumerable.Range(0, ShipDB.LobbyShips)],
            noticeIds = [.. Notices.Ids],
            systemNotice = Notices.AtLogin(arguments["language"]?.ToString()),
            controlTips = true,
            levelTips = account.player.arena > 0,
            // Where phones have a game service, an account without one may be lost with the phone.
            accountBindingWarning = !world.IsShared && isOnPhone && account.player is { gcId: null, social: null },
            festivalEvent = festival,
            festivalNotice = festival,
            serverList = world.Battles is { Port: var port } ? [new() { region = "LOCAL", servers = [new() { host = caller.Host, port = port }] }] : null,
        };
    }

    /// <summary>Ends with a word to the player, and the game begins anew.</summary>
    public static Refusal Closed(string why) => new(Refusal.Blocked, new() { message = why });

    /// <summary>The oldest sessions of the account make room, and a device that has none left leaves no answers behind.</summary>
    static void Open(World world, Session session)
    {
        // First the newest of each device, then the older ones: a device that signs in often must not push out the others, whose last answers
        // would be lost.
        var others = world.Sessions.All.Where(s => s.account == session.account).GroupBy(static s => s.device)
            .SelectMany(static device => device.OrderByDescending(static s => s.ts).Select(static (s, age) => (Session: s, age)))
            .OrderBy(static one => one.age).ThenByDescending(static one => one.Session.ts).Select(static one => one.Session).ToList();
        List<Session> kept = [world.Sessions.Add(session), .. others.Take(SessionsKept - 1)];
        foreach (var old in others.Skip(SessionsKept - 1))
        {
            world.Sessions.Remove(old.id);
            if (kept.Exists(s => s.device == old.device)) continue;
            foreach (var isMain in (ReadOnlySpan<bool>)[true, false]) world.Keep("receipt", old.Receipt(isMain), null);
        }
    }

    static ClientConfig ClientConfig() => new()
    {
        // Also where one plays alone: when he opens the servers to his friends, his game goes on without another login.
        voiceChat = true,
        // A mate is heard above the guns.
        hearVolume = 150,
        speakVolume = 100,
        enableTrade = true,
        enableTradeStar = GameDB.gameBase.REQUEST_TRADE.Count,
        enableResetShip = true,
        productVersion = "",
        arenaLevel = GameDB.gameBase.ARENA.ARENA_NAME.Count - 1,
        enableAccountTransfer = true,
        enableSysChat = true,
        enableSendMail = true,
        showGiftCode = true,
        syschatSelect = [0, 1, 2, 3, 4],
        syschatBattle = [0, 1, 2, 3, 4, 5],
        syschatResult = [0, 1, 2, 3],
        crewSeries = [.. CrewDB.crewDic.Values.Select(static c => c.series).Distinct()],
    };

    public static string Hash(string cookie) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(cookie)));

    static Dictionary<string, string> Ids(Dictionary<string, string?> gameId) => gameId
        .Where(static id => id.Key is "udId" or "adId" or "gcId" or "openId" or "unionId" && id.Value is { Length: > 0 and <= 200 })
        .ToDictionary(static id => id.Key, static id => id.Value!);

    /// <summary>Accounts at other services that a player claims to own. Only on the player's own machine that needs no proof.</summary>
    static Dictionary<string, string> OwnIds(Request r)
    {
        Refusal.Unless(!r.World.IsShared);
        return Ids(r.Record<Dictionary<string, string?>>("gameId"));
    }

    static Account? Find(World world, string kind, string? id) =>
        id == null ? null : world.Accounts.All.FirstOrDefault(a => a.gameIds.TryGetValue(kind, out var ids) && ids.Contains(id));

    static bool IsFree(Request r, string kind, string id) => Find(r.World, kind, id) is not { } owner || owner == r.Account;

    public static Player GetPlayerInfo(Request r) => Info(r, withDaily: true);
    public static Player FindPlayer(Request r) => Info(r, withDaily: false);

    /// <summary>What other players may see; an unknown player is an empty id.</summary>
    static Player Info(Request r, bool withDaily)
    {
        if (r.World.Accounts.Find(r.Text("id")) is not { isDeleted: false } found) return new() { id = "" };
        var seen = Public(found.player);
        if (withDaily && found == r.Account) seen.daily = found.player.daily;
        return seen;
    }

    public static Player Public(Player p) => new()
    {
        id = p.id, name = p.name, tag = p.tag, clan = p.clan, clanName = p.clanName, region = p.region, score = p.score,
        arena = p.arena, level = p.level, job = p.job, statistic = p.statistic, crew = new() { caption = p.crew.caption }, dock = p.dock,
    };

    public static BaseRes FindGameCenter(Request r) => new() { id = Find(r.World, "gcId", OwnIds(r).GetValueOrDefault("gcId"))?.Id ?? "" };

    public static BaseRes BindGameCenter(Request r)
    {
        Refusal.Unless(OwnIds(r).TryGetValue("gcId", out var id) && IsFree(r, "gcId", id));
        Bind(r, "gcId", id);
        r.Me.gcId = id;
        return new();
    }

    public static Social FindSocial(Request r)
    {
        var (kind, id) = SocialId(r);
        var owner = Find(r.World, kind, id);
        return new()
        {
            saId = owner != null ? id : null,
            id = owner?.Id,
            socialType = r.Int("loginType"),
            hasConflict = r.Me.social != null && r.Me.social.saId != id,
        };
    }

    public static SocialRes BindSocial(Request r)
    {
        var (kind, id) = SocialId(r);
        Refusal.Unless(IsFree(r, kind, id));
        Bind(r, kind, id);
        r.Me.social = new Social { saId = id, id = r.Me.id, socialType = r.Int("loginType") };
        return new() { social = r.Me.social };
    }

    static (string Kind, string Id) SocialId(Request r)
    {
        var ids = OwnIds(r);
        var kind = ids.ContainsKey("unionId") ? "unionId" : "openId";
        Refusal.Unless(ids.ContainsKey(kind));
        return (kind, ids[kind]);
    }

    static void Bind(Request r, string kind, string id)
    {
        r.Account.gameIds[kind] = [id];
        r.Me.statistic.gameCenter = 1;
    }

    public static BaseRes DeleteAccount(Request r)
    {
        Refusal.Unless(Team.Of(r.World, r.Me.id) == null, Refusal.LeaveTeamFirst);
        End(r);
        return new();
    }

    /// <summary>Nobody meets this captain again, and no id leads to him.</summary>
    static void End(Request r)
    {
        ClanMembers.Remove(r.World, r.Account);
        if (Room.Of(r.World, r.Me.id) is { } room) Rooms.Leave(r.World, room, r.Me.id);
        (r.Account.isDeleted, r.Account.link) = (true, null);
        r.Account.gameIds.Clear();
        r.Account.mails.Clear();
        Results.KeepNewest(r.World, r.Account, 0);
    }

    public static LinkRes CreateCode(Request r)
    {
        string code;
        do code = RandomNumberGenerator.GetString("ABCDEFGHJKLMNPQRSTUVWXYZ23456789", Rules.LinkCodeLength);
        while (ByCode(r, code) != null);
        r.Account.link = new LinkCode { code = code, until = r.Now + LinkCodeSeconds };
        return new() { link_code = code };
    }

    public static LinkRes GetLinkDevicePlayer(Request r)
    {
        var p = Linked(r).player;
        var topLevel = p.dock.ships.Max(static ship => ship.level);
        return new() { player = new() { name = p.name, region = p.region, gem = p.gem, score = p.score, max_ship_lvl = topLevel } };
    }

    /// <summary>From now on who signs in as on this device plays with the account of the code. One that nobody can reach any more ends.</summary>
    public static LinkRes LinkDevice(Request r)
    {
        var target = r.World.Accounts.Open(Linked(r));
        var moves = r.Session.gameIds;
        var isLast = r.Account.gameIds.All(held => held.Value.All(id => moves.GetValueOrDefault(held.Key) == id));
        Refusal.Unless(!isLast || Team.Of(r.World, r.Me.id) == null, Refusal.LeaveTeamFirst);
        target.link = null;
        foreach (var (kind, id) in moves)
        {
            if (!r.Account.gameIds.TryGetValue(kind, out var ids) || !ids.Remove(id)) continue;
            target.gameIds[kind] = [.. target.gameIds.GetValueOrDefault(kind, []), id];
        }
        var own = r.World.Sessions.All.Where(session => session.account == r.Me.id);
        foreach (var session in own.Where(session => session.gameIds.Any(id => moves.GetValueOrDefault(id.Key) == id.Value)).ToList())
            r.World.Sessions.Open(session).hasMoved = true;
        if (isLast) End(r);
        return new();
    }

    static Account Linked(Request r)
    {
        // By machine: who guesses could make another account for more tries.
        Refusal.Unless(r.World.AllowsTry($"{r.Caller.Address} link"), Refusal.TooManyTries);
        var found = ByCode(r, r.Text("link_code"));
        Refusal.Unless(found != null, Refusal.LinkUnknown);
        Refusal.Unless(found != r.Account, Refusal.LinkSameAccount);
        return found;
    }

    static Account? ByCode(Request r, string code) =>
        r.World.Accounts.All.FirstOrDefault(a => a.link is { } link && link.until > r.Now && link.code == code);
}
