using Tessarn.Harbour.Battle;
using Tessarn.Harbour.Store;

namespace Tessarn.Harbour.Lobby;

/// <summary>Ten places in two sides that go into battle together: a custom room, or a challenge between two clans.</summary>
public sealed class Room : IRecord
{
    public string id = "", leader = "", password = "";
    public List<RoomPlayer> places = [];
    /// <summary>When the room closes.</summary>
    public long ts;
    public bool isGone;
    public List<NumberedNotice> notices = [];
    public int lastNotice;
    public ChallengeInfo? challengeInfo;
    public ChallengeStatus status;
    public int winner;

    const int LinesKept = 200;

    public string Id => id;
    public int Mode => (int)(challengeInfo != null ? TEAM_MODE.challenge : TEAM_MODE.room);
    public IEnumerable<string> Members => places.Where(static p => p.IsTaken).Select(static p => p.id);

    /// <summary>Players can come, go and start its battle.</summary>
    public bool IsOpen(long now) => !isGone && status == ChallengeStatus.join && ts > now;

    public bool HasPeople(World world) => Members.Any(m => !world.Accounts.Find(m)!.isComputer);

    /// <summary>Old lines make place for new ones; what has happened in the room stays.</summary>
    public void Note(RoomAction action, string id, string name, int place, string message = "")
    {
        // One change is enough to say that the room is to be looked at again.
        if (action == RoomAction.change) notices.RemoveAll(static n => n.action == (int)RoomAction.change);
        else if (action == RoomAction.chat && notices.Count(IsLine) == LinesKept) notices.Remove(notices.Find(IsLine)!);
        notices.Add(new NumberedNotice { number = ++lastNotice, id = id, name = name, memberIdx = place, action = (int)action, message = message });

        static bool IsLine(RoomNotice notice) => notice.action == (int)RoomAction.chat;
    }

    /// <summary>The open room in which somebody sits.</summary>
    public static Room? Of(World world, string account) =>
        world.Rooms.All.FirstOrDefault(r => r.IsOpen(world.Now) && r.places.Exists(p => p.id == account));
}

/// <summary>The game asks for what came after a number.</summary>
public sealed class NumberedNotice : RoomNotice
{
    public int number;
}

static class Rooms
{
    const int Seats = GameConfig.SeatsOfSide * 2, PasswordLength = 8;
    const long OpenSeconds = 1800;
    /// <summary>Longer than a battle that begins when the room closes: a challenge is still told its end.</summary>
    const long RememberSeconds = 1200;

    public static Room New(World world, string leader, string password, ChallengeInfo? challenge = null)
    {
        foreach (var old in world.Rooms.All.Where(o => o.ts + RememberSeconds < world.Now).ToList()) world.Rooms.Remove(old.id);
        return world.Rooms.Add(new Room
        {
            id = world.NewId('r'), leader = leader, password = password, challengeInfo = challenge,
            ts = world.Now + OpenSeconds, places = [.. Enumerable.Range(0, Seats).Select(static _ => new RoomPlayer())],
        });
    }

    public static RoomIdRes Create(Request r)
    {
        CheckFree(r);
        var room = New(r.World, r.Me.id, r.Written("password", PasswordLength));
        Sit(r.World, room, r.Account, 0);
        return Entered(room);
    }

    public static void CheckFree(Request r)
    {
        r.Pace("room");
        Refusal.Unless(Room.Of(r.World, r.Me.id) == null, Refusal.InRoomOrTeam);
        Refusal.Unless(Team.Of(r.World, r.Me.id) == null, Refusal.LeaveTeamFirst);
    }

    public static RoomIdRes Entered(Room room) => new() { roomId = room.id, teamMode = room.Mode };

    /// <summary>A free place, on one side or on any; computer players make room when there is none.</summary>
    public static int PlaceFor(World world, Room room, int? side = null)
    {
        var (from, count) = side is { } only ? (only * GameConfig.SeatsOfSide, GameConfig.SeatsOfSide) : (0, Seats);
        var place = room.places.FindIndex(from, count, static p => p.IsFree);
        if (place < 0) place = room.places.FindIndex(from, count, p => p.IsTaken && p.id != room.leader && world.Accounts.Find(p.id)!.isComputer);
        Refusal.Unless(place >= 0, Refusal.RoomFull);
        return place;
    }

    public static void Sit(World world, Room room, Account account, int place)
    {
        var p = account.player;
        if (room.places[place].IsTaken) Leave(world, room, room.places[place].id);
        room.places[place] = new RoomPlayer
        {
            id = p.id, name = p.name, clan = p.clan, clanName = p.clanName, region = p.region, status = (int)RoomPlayerStatus.hasPlayer,
        };
        world.Matches.Bind(p.id);
        Notice(world, room, RoomAction.join, p.id, p.name, place);
    }

    public static RoomIdRes Join(Request r)
    {
        CheckFree(r);
        var room = Waiting(r, r.Text("roomId"));
        Refusal.Unless(room.challengeInfo == null, Refusal.RoomGone);
        // Counted by machine: with one new account after the other, four digits would soon be guessed. Friends behind one router may fill
        // a few rooms in a minute.
        Refusal.Unless(room.password == "" || r.World.AllowsTry($"{r.Caller.Address} password", perMinute: 30), Refusal.TooManyTries);
        Refusal.Unless(room.password == "" || room.password == r.Text("password"), Refusal.WrongPassword);
        Sit(r.World, room, r.Account, PlaceFor(r.World, room));
        return Entered(room);
    }

    public static Room Waiting(Request r, string id)
    {
        var room = r.World.Rooms.Open(id);
        Refusal.Unless(room != null && room.IsOpen(r.Now), Refusal.RoomGone);
        return room;
    }

    public static RoomIdRes Leave(Request r)
    {
        if (r.World.Rooms.Open(r.Text("roomId")) is { isGone: false, status: ChallengeStatus.join } room) Leave(r.World, room, r.Me.id);
        return new() { roomId = "" };
    }

    /// <summary>The next player becomes the host; the last one closes the room.</summary>
    public static void Leave(World world, Room room, string account)
    {
        var place = room.places.FindIndex(p => p.id == account);
        if (place < 0) return;
        var name = room.places[place].name;
        room.places[place] = new RoomPlayer();
        Notice(world, room, RoomAction.leave, account, name, place);
        if (room.leader != account) return;
        if (room.Members.FirstOrDefault(m => world.Accounts.Find(m) is { isComputer: false }) is { } next) room.leader = next;
        else
        {
            room.isGone = true;
            Notice(world, room, RoomAction.close, account, name, place);
            if (room.challengeInfo != null) Challenges.Tell(world, room, world.Accounts.Find(account)!.player, ChallengeBoxStatus.cancel);
        }
    }

    static void Notice(World world, Room room, RoomAction action, string id, string name, int place, string message = "")
    {
        world.Rooms.Open(room).Note(action, id, name, place, message);
        world.Push([.. room.Members, id], PushEvents.ROOM_REFRESH);
        if (room.challengeInfo != null && action != RoomAction.chat) Challenges.Refresh(world, room);
    }

    /// <summary>The room as a text, without its password: that one only the server needs.</summary>
    public static string Text(Room room) => JSON.Dump(new RoomInfo
    {
        roomId = room.id, leader = room.leader, password = room.password == "" ? "" : "*", players = room.places, ts = room.ts,
        challengeInfo = room.challengeInfo, challengeStatus = (int)room.status, winner = room.winner,
    }, skipNull: true);

    /// <summary>People first: computer players open new rooms all the time.</summary>
    public static ListRoomsRes List(Request r)
    {
        var open = r.World.Rooms.All.Where(room => room.IsOpen(r.Now) && room.challengeInfo == null);
        return new() { rooms = [.. open.OrderByDescending(room => room.HasPeople(r.World)).ThenByDescending(static room => room.ts).Select(Text)] };
    }

    public static GetRoomRes Get(Request r)
    {
        var room = r.World.Rooms.Find(r.Text("roomId"));
        return room is { isGone: false } && room.ts > r.Now && room.Members.Contains(r.Me.id) ? new() { room = Text(room) } : new();
    }

    public static GetRoomRes ChangePlace(Request r)
    {
        var room = Waiting(r, r.Text("roomId"));
        Refusal.Unless(room.leader == r.Me.id && room.challengeInfo == null);
        var (index, operate) = (r.Index("memberIdx", Seats), (RoomHostOperate)r.Int("operate"));
        var place = room.places[index];
        if (operate == RoomHostOperate.change)
        {
            Refusal.Unless(place.IsTaken);
            var other = PlaceFor(r.World, room, side: 1 - index / GameConfig.SeatsOfSide);
            (room.places[index], room.places[other]) = (room.places[other], place);
            Notice(r.World, room, RoomAction.change, place.id, place.name, other);
            return new() { room = Text(room) };
        }
        Refusal.Unless(operate is RoomHostOperate.kick or RoomHostOperate.open or RoomHostOperate.close && place.id != r.Me.id);
        if (place.IsTaken)
        {
            room.places[index] = new RoomPlayer();
            Notice(r.World, room, RoomAction.kick, place.id, place.name, index);
        }
        room.places[index].status = (int)(operate == RoomHostOperate.close ? RoomPlayerStatus.closeJoin : RoomPlayerStatus.noPlayer);
        if (operate != RoomHostOperate.kick) Notice(r.World, room, RoomAction.change, r.Me.id, r.Me.name, index);
        return new() { room = Text(room) };
    }

    public static GetRoomNoticeRes ReadNotices(Request r)
    {
        var room = r.World.Rooms.Find(r.Text("roomId"));
        Refusal.Unless(room != null, Refusal.RoomGone);
        // Somebody who was sent out still reads that he was, but nothing that came later.
        var last = room.Members.Contains(r.Me.id) ? room.lastNotice : room.notices.FindLast(notice => notice.id == r.Me.id)?.number ?? 0;
        Refusal.Unless(last > 0, Refusal.RoomGone);
        var known = r.Int("chatIdx");
        var news = room.notices.Where(notice => notice.number > known && notice.number <= last);
        return new() { messages = [.. news.Select(static notice => JSON.Dump(notice))], chatIdx = known, total = last };
    }

    public static GetRoomRes Say(Request r)
    {
        var (room, text) = (Waiting(r, r.Text("roomId")), Chat.Line(r));
        var place = room.places.FindIndex(p => p.id == r.Me.id);
        Refusal.Unless(place >= 0);
        Notice(r.World, room, RoomAction.chat, r.Me.id, r.Me.name, place, text);
        return new();
    }

    public static BaseRes Match(Request r)
    {
        Start(r, BattleKind.Custom);
        return new();
    }

    public static Room Start(Request r, BattleKind kind, Action<BattleOutcome>? after = null)
    {
        var room = Waiting(r, r.Text("roomId"));
        Refusal.Unless(room.leader == r.Me.id && r.World.Battles != null);
        Start(r.World, room, kind, after);
        return room;
    }

    /// <summary>Says of challenges whose battles ended with the servers that nobody has won; other rooms are gone after a battle.</summary>
    public static void EndLost(World world)
    {
        foreach (var room in world.Rooms.All.Where(static o => o.status == ChallengeStatus.battle).ToList())
            if (room.challengeInfo == null) world.Rooms.Remove(room.id);
            else Challenges.End(world, room, winner: 0);
    }

    /// <summary>Takes everybody in the room into battle, side against side.</summary>
    public static void Start(World world, Room room, BattleKind kind, Action<BattleOutcome>? after = null)
    {
        var captains = room.places.Select((p, i) => (Place: p, Side: i < GameConfig.SeatsOfSide ? 1 : 2)).Where(static c => c.Place.IsTaken)
            .Select(c => (Account: world.Accounts.Open(c.Place.id)!, c.Side)).ToList();
        var hasBothSides = captains.Exists(static c => c.Side == 1) && captains.Exists(static c => c.Side == 2);
        // Behind a password friends are among themselves: nobody would come for the other side.
        Refusal.Unless(hasBothSides || room.password != "", Refusal.SideEmpty);
        var host = world.Accounts.Find(room.leader)!.player;
        Notice(world, room, RoomAction.battle, host.id, host.name, 0);
        room.status = ChallengeStatus.battle;
        // Computer players among themselves fight where nobody looks.
        if (captains.TrueForAll(static c => c.Account.isComputer)) world.Rooms.Remove(room.id);
        else
        {
            after ??= _ => world.Rooms.Remove(room.id);
            world.Matches.Open(world, kind, Matchmaker.AnyMap(world, host.arena), captains, choose: true, after);
        }
    }
}
