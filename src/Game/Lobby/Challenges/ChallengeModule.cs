/*
 * Runs the clan's challenge screen, which shows either the list of challenges or the room the
 * player sits in. Step drives the list: it asks for a new one when News.Challenge reports a
 * change, and counts the waiting challenges down as game time moves on. ShowList requests,
 * ShowRooms filters and merges the answer into the table, and the row methods draw it. Joining or
 * creating a challenge first puts the room on Owner and then calls ShowInRoom. For the room itself
 * this class supplies the requests that RoomView declares and extends its Draw.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Drag;

namespace Tessarn.Game.Lobby.Challenges;

/// <summary>The clan's challenges: those that wait for captains, are being fought or are over, or the one in which the player has a seat.</summary>
public sealed class ChallengeModule : RoomView
{
    /// <summary>A challenge that captains can still join, and one that has begun.</summary>
    sealed record Waiting(RoomInfo Room);
    /// <summary>
    /// Two types around the same data, because the table is given a template and a height for each
    /// entry type.
    /// </summary>
    sealed record Begun(RoomInfo Room);

    const int RowHeight = 228, WaitingHeight = 288;
    /// <summary>The key to the battle with its gap.</summary>
    const float KeyHeight = 142;

    public EventTrigger btnCreate = null!, btnBlacklist = null!;
    public Transform spriteMark = null!, itemEmpty = null!;
    public EntryList tableRoom = null!;
    public Transform teamSource = null!, teamTarget = null!;
    /// <summary>Tell below the seats of each side what becomes of the free ones.</summary>
    public Label freeSource = null!, freeTarget = null!;
    /// <summary>Lies behind the chat.</summary>
    public Sprite talk = null!;
    /// <summary>
    /// Whether StretchTalk has already lengthened the chat. False stands for the layout as it is at
    /// the start.
    /// </summary>
    bool isLongTalk;
    /// <summary>
    /// The popup opened last from here, kept so that Destroyed can take it along.
    /// </summary>
    BasePanel? popup;
    /// <summary>
    /// Game time at the last countdown. Step compares it with the present time to do the work once
    /// per tick of that clock.
    /// </summary>
    long shownAt;

    protected override RoomNews Notes => News.Challenge;
    public override bool IsIn => GameCore.Instance.CheckInChallenge();
    protected override void Fetch(Action<GetRoomRes> done, bool needLoading) =>
        RerodeviIO.GetChallengeRoomMsg(done, Owner.id, Owner.roomId!, needLoading);
    protected override void AskToLeave(Action<RoomIdRes> done) => RerodeviIO.LeaveChallengeRoomMsg(done, Owner.id, Owner.roomId!);
    /// <summary>
    /// No reply handler is passed, so nothing here reacts to the answer.
    /// </summary>
    protected override void AskToStart() => RerodeviIO.ChallengeRoomMatchMsg(null, Owner.roomId!);

    /// <summary>
    /// Both row types are registered before Step runs, since Step may already request the list that
    /// needs them.
    /// </summary>
    public override void Show(MasterControl mc)
    {
        labelTips.SetText("CHALLENGE_TIPS");
        BtnBindChangeEvent(btnCreate, OpenChallengeList);
        BtnBindChangeEvent(btnBlacklist, () => (popup = Open("PopChallengeBlacklist"))?.Show(mc));
        tableRoom.Show<Waiting>("RerodeviPrefab/ItemChallengeWait", WaitingHeight,
            (row, entry) => ShowWaiting(row.Child<Transform>("SpriteBg"), entry.Room));
        tableRoom.Show<Begun>("RerodeviPrefab/ItemChallengeOver", RowHeight,
            static (row, entry) => ShowBegun(row.Child<Transform>("SpriteBg"), entry.Room));
        Begin(mc);
        Step();
    }

    /// <summary>Who is sent out of the clan meanwhile has no business with its lists.</summary>
    protected override void Destroyed()
    {
        popup.OrNull()?.Object.Destroy();
        base.Destroyed();
    }

    protected override void Step()
    {
        if (!masterControl.IsAlive()) return;
        btnBlacklist.Object.Active = JobAdapter.Instance.AllowSetting(Owner.job);
        spriteMark.Object.Active = News.Challenge.challengeListRefresh;
        // News that comes while the list is hidden is dropped, not saved up, so this flag causes
        // no request when the list returns.
        if (!itemOutRoom.Active) News.Challenge.listRoomsRefresh = false;
        else if (News.Challenge.listRoomsRefresh) ShowList();
        if (itemOutRoom.Active && shownAt != GameTime.getTime()) CountDown();
    }

    // The list

    protected override void ShowList()
    {
        // Lowered before the request goes out: news that arrives while the answer is awaited
        // raises it again and leads to another request.
        News.Challenge.listRoomsRefresh = false;
        RerodeviIO.GetListChallengeRoomsMsg(reply =>
        {
            // By the time of the answer the view may be gone or the player may have entered a
            // room. Then the list is thrown away.
            if (reply.success && this.IsAlive() && itemOutRoom.Active) ShowRooms((reply.rooms ?? []).ConvertAll(JSON.toClass<RoomInfo>));
        }, Owner.id, Owner.clan);
    }

    public void ShowRooms(List<RoomInfo> rooms)
    {
        // Drops incomplete rooms, and waiting ones whose time is up. At time 100 a waiting room
        // with ts 100 goes and one with 101 stays, while a begun room stays whatever its ts. The
        // caller's list itself is changed.
        rooms.RemoveAll(static room => !IsWhole(room) || IsWaiting(room) && room.ts <= GameTime.getTime());
        // The cast gives both branches a common type. The comparison below looks only at ids and
        // their order, so a challenge that has begun since the last list is replaced in its place,
        // by an entry of the other type.
        var entries = rooms.ConvertAll(static room => IsWaiting(room) ? (object)new Waiting(room) : new Begun(room));
        // Mostly somebody has only taken a seat: who reads the list keeps his place.
        if (rooms.Select(static room => room.roomId).SequenceEqual(tableRoom.boxes.Select(static row => RoomOf(row.baseMsg).roomId)))
            for (var i = 0; i < entries.Count; i++) tableRoom.Replace(i, entries[i]);
        else tableRoom.Fill(entries);
        itemEmpty.Object.Active = entries.Count == 0;
    }

    /// <summary>
    /// The row methods rely on this: they use challengeInfo without a null check and cut the
    /// players into two sides.
    /// </summary>
    static bool IsWhole(RoomInfo room) => room.challengeInfo != null && room.players.Count == ROOM_PLAYERS_LIMIT;
    static bool IsWaiting(RoomInfo room) => room.challengeStatus == (int)ChallengeStatus.join;
    static RoomInfo RoomOf(object entry) => entry is Waiting waiting ? waiting.Room : ((Begun)entry).Room;

    /// <summary>Once a second: challenges that nobody has begun in time are gone.</summary>
    void CountDown()
    {
        shownAt = GameTime.getTime();
        // Backwards, so that removing a row does not make the loop skip one.
        for (var i = tableRoom.boxes.Count - 1; i >= 0; i--)
        {
            var row = tableRoom.boxes[i];
            // Begun challenges have no countdown. A waiting one without a box on screen can still
            // expire, but has no label to update.
            if (row.baseMsg is not Waiting { Room.ts: var closes }) continue;
            if (closes <= shownAt)
            {
                tableRoom.Remove(i, 1);
                itemEmpty.Object.Active = tableRoom.boxes.Count == 0;
            }
            else if (row.baseBox is { } box) ShowTime(box.Transform.Child<Transform>("SpriteBg"), closes);
        }
    }

    void ShowWaiting(Transform row, RoomInfo room)
    {
        ShowSides(row, room);
        row.Child<Label>("ItemReady/LabelReady").SetText("CHALLENGE_WAIT");
        row.Child<Label>("TableCountdown/LabelCountdown").SetText("ROOM_REMAIN");
        ShowTime(row, room.ts);
        BtnBindChangeEvent(row.Child<EventTrigger>("BtnJoin"), () => Join(room.roomId));
    }

    /// <summary>
    /// The row is the SpriteBg child, not the whole box. ShowWaiting and CountDown both pass that.
    /// </summary>
    static void ShowTime(Transform row, long closes) => row.Child<Label>("TableCountdown/LabelTime").Text = RerodeviValue.Until(closes);

    static void ShowBegun(Transform row, RoomInfo room)
    {
        var asked = ShowSides(row, room);
        // Waiting rooms do not get here, so whatever is not in battle is drawn as over, with its
        // outcome.
        var isFought = room.challengeStatus == (int)ChallengeStatus.battle;
        row.Child<Transform>("ItemBattle").Object.Active = isFought;
        row.Child<Label>("ItemBattle/LabelBattle").SetText(isFought ? "Battle in progress" : "");
        ShowOutcome(row.Child<Transform>("ItemResult"), !isFought, room.winner, asked);
    }

    /// <returns>Whether the own clan has asked for the challenge: then the first five seats are its.</returns>
    static bool ShowSides(Transform row, RoomInfo room)
    {
        var asked = ShowDuel(row.Child<Transform>("TeamAlly"), row.Child<Transform>("TeamEnemy"), room.challengeInfo!);
        // Seats are stored with the asking clan first, but the own clan belongs in GridAlly. If it
        // asked, seats 0 to 4 go there and the rest to GridEnemy; if it was challenged, the two
        // halves swap.
        ShowCaptains(row.Child<Transform>("GridAlly"), room.players[(asked ? ..SideSeats : SideSeats..)]);
        ShowCaptains(row.Child<Transform>("GridEnemy"), room.players[(asked ? SideSeats.. : ..SideSeats)]);
        return asked;
    }

    /// <summary>
    /// The grid needs at least as many children as there are captains, because seats are matched by
    /// position.
    /// </summary>
    static void ShowCaptains(Transform grid, List<RoomPlayer> captains)
    {
        for (var i = 0; i < captains.Count; i++)
        {
            var (seat, captain) = (grid.GetChild(i), captains[i]);
            seat.Child<Transform>("ItemNoPlayer").Object.Active = captain.IsFree;
            var taken = seat.Child<Transform>("ItemHasPlayer");
            taken.Object.Active = captain.IsTaken;
            // A seat that is not taken has no name or flag to draw.
            if (!captain.IsTaken) continue;
            var isSelf = captain.id == Owner.id;
            taken.Child<Sprite>("SpriteBack").SpriteName = isSelf ? "team_player_you" : "team_player_open";
            taken.Child<Sprite>("SpriteFlag").SpriteName = GameConfig.FlagUIFilter("Flag", captain.region);
            var name = taken.Child<Label>("LabelPlayerName");
            name.Text = TextTool.Instance.Filter(captain.name, out _);
            name.Color = isSelf ? SideColors.Self : Color.White;
        }
    }

    // Into a room

    /// <summary>Nobody sits in two rooms, or leaves a team for one.</summary>
    bool IsBound()
    {
        // Gives the warning itself, so callers only have to stop when it returns true.
        var isBound = GameCore.Instance.HasInTeam() || GameCore.Instance.CheckInRoom();
        if (isBound) ShowLabelWarn("ROOM_MATCH_ERROR");
        return isBound;
    }

    void OpenChallengeList()
    {
        if (!IsBound()) (popup = Open("PopSelectChallenge"))?.Show(masterControl, ShowInRoomByCreate);
    }

    /// <summary>
    /// Handed to the popup, which calls it after a reply. This view may have been destroyed by
    /// then.
    /// </summary>
    void ShowInRoomByCreate() { if (this.IsAlive()) ShowInRoom(needCheckIn: true); }

    void Join(string roomId)
    {
        if (IsBound()) return;
        RerodeviIO.JoinChallengeRoomMsg(reply =>
        {
            // Owner is updated even if this view has been closed meanwhile, since the player has
            // the seat either way. Only the drawing depends on the view.
            if (reply.success) (Owner.roomId, Owner.teamMode) = (reply.roomId, reply.teamMode);
            if (!this.IsAlive()) return;
            if (reply.success) ShowInRoom(needCheckIn: true);
            else ShowList();
        }, Owner.id, roomId);
    }

    /// <summary>Guests have no key to the battle: their chat takes its place.</summary>
    void StretchTalk(bool isLong)
    {
        // The changes below are relative, so a second call with the same value would move
        // everything once more.
        if (isLongTalk == isLong) return;
        isLongTalk = isLong;
        var more = isLong ? KeyHeight : -KeyHeight;
        talk.Height += more;
        btnChat.Transform.LocalPosition -= new Vector3(0, more, 0);
        var view = wrapNotice.clipPanel;
        // The region is placed by its centre, so it moves by half of what it grows and the upper
        // edge stays put. With Y 0 and W 300, lengthening by 142 gives Y -71 and W 442: the top
        // remains at 150 and the bottom drops from -150 to -292.
        view.ClipRegion = view.ClipRegion with { Y = view.ClipRegion.Y - more / 2, W = view.ClipRegion.W + more };
        wrapNotice.JumpToEnd();
    }

    protected override void Draw(RoomInfo room)
    {
        base.Draw(room);
        // Has to follow base.Draw, so that the state of the battle key is read for this room and
        // not for the one before.
        StretchTalk(!btnBattle.Object.Active);
        // Shown for a side with both taken and free seats. A side that is entirely free or
        // entirely taken shows no label.
        freeSource.Object.Active = IsFilledUp(room.players.Take(SideSeats));
        freeTarget.Object.Active = IsFilledUp(room.players.Skip(SideSeats));
        if (room.challengeInfo is not { } duel) return;
        ShowTeam(teamSource, duel.sourceRegion, duel.sourceName);
        ShowTeam(teamTarget, duel.targetRegion, duel.targetName);

        // A clan has to send somebody itself.
        static bool IsFilledUp(IEnumerable<RoomPlayer> side) => side.Any(static seat => seat.IsTaken) && side.Any(static seat => seat.IsFree);

        static void ShowTeam(Transform team, string region, string name)
        {
            team.Child<ClanFlag>("Flag/ClanFlag").Region = region;
            team.Child<Label>("LabelTeamName").Text = TextTool.Instance.Filter(name, out _);
        }
    }
}
