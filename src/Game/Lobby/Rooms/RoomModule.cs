using Tessarn.Engine.Input;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Drag;

namespace Tessarn.Game.Lobby.Rooms;

/// <summary>Custom rooms: the list to join one from, the switch and the button that open an own one, and what only its host may do.</summary>
public sealed class RoomModule : RoomView
{
    public const int ROOMS_REFRESH_TIME = 20;
    const int RowHeight = 124;
    const string NO_PASSWORD = "";

    public TwoWaySwitch btnPassword = null!;
    public EventTrigger btnCreate = null!;
    public EntryList wrapRoom = null!;
    public SceneObject itemLoading = null!, itemEmpty = null!;
    public RoomSeatMenu itemRoomPlayerOption = null!;
    /// <summary>A new room asks for a password.</summary>
    public bool hasPassword;

    protected override RoomNews Notes => News.Room;
    public override bool IsIn => GameCore.Instance.CheckInRoom();

    public override void Show(MasterControl mc)
    {
        hasPassword = TessarnFileMgr.Instance.LoadHasPassword();
        labelTips.SetText("ROOM_MATCH_TIPS");
        btnPassword.labelDesc.SetText("ROOM_PASSWORD");
        wrapRoom.Show<RoomInfo>("RerodeviPrefab/ItemRoom", RowHeight, (row, room) => row.Object.Get<RoomRow>()!.Show(room, Join));
        itemRoomPlayerOption.Chosen = SendMemberOperate;
        itemRoomPlayerOption.Hide();
        btnPassword.Show(() => hasPassword, isWanted => TessarnFileMgr.Instance.SaveHasPassword(hasPassword = isWanted));
        BtnBindChangeEvent(btnCreate, Create);
        Begin(mc);
    }

    // Into a room

    void Create()
    {
        if (IsChallenged()) return;
        if (hasPassword) Pad()?.Show(masterControl, ShowInRoomByCreate);
        else ShowInRoomByCreate(NO_PASSWORD);
    }

    void Join(RoomInfo room)
    {
        if (IsChallenged()) return;
        if (room.password.Length > 0) Pad()?.Show(masterControl, room.roomId, ShowInRoomByJoin);
        else ShowInRoomByJoin(room.roomId, NO_PASSWORD);
    }

    bool IsChallenged()
    {
        var isChallenged = GameCore.Instance.CheckInChallenge();
        if (isChallenged) ShowLabelWarn("ROOM_MATCH_ERROR");
        return isChallenged;
    }

    PasswordPop? Pad() => Open<PasswordPop>("PopPassword");

    public void ShowInRoomByCreate(string password) => RerodeviIO.CreateRoomMsg(Enter, Owner.id, password);

    public void ShowInRoomByJoin(string roomId, string password) => RerodeviIO.JoinRoomMsg(reply =>
    {
        if (reply.success) Enter(reply);
        else if (this.IsAlive() && itemOutRoom.Active) ShowList();
    }, Owner.id, roomId, password);

    void Enter(RoomIdRes reply)
    {
        if (!reply.success) return;
        (Owner.roomId, Owner.teamMode) = (reply.roomId, reply.teamMode);
        ShowInRoom(needCheckIn: true);
    }

    // The list

    protected override void ShowList()
    {
        itemRoomPlayerOption.Hide();
        itemEmpty.Active = false;
        itemLoading.Active = wrapRoom.boxes.Count == 0;
        Restart(RefreshRoomsByTime(), nameof(RefreshRoomsByTime));
    }

    IEnumerator<Wait> RefreshRoomsByTime()
    {
        for (var isFirst = true; itemOutRoom.Active; isFirst = false)
        {
            var startsAtTop = isFirst;
            RerodeviIO.GetListRoomsMsg(reply =>
            {
                if (reply.success && this.IsAlive() && itemOutRoom.Active) RefreshRooms(reply.rooms ?? [], startsAtTop);
            }, Owner.id, 0);
            yield return Wait.Seconds(ROOMS_REFRESH_TIME);
            if (HttpConnection.Instance.IsClosed(GameOrders.ListRooms)) yield break;
        }
    }

    void RefreshRooms(List<string> texts, bool startsAtTop)
    {
        var now = GameTime.getTime();
        var rooms = texts.ConvertAll(JSON.toClass<RoomInfo>).FindAll(room => room.ts > now && HasHost(room));
        // A room keeps its row: it must not slip away under a finger.
        for (var i = wrapRoom.boxes.Count - 1; i >= 0; i--) if (!rooms.Exists(room => room.roomId == RoomAt(i).roomId)) wrapRoom.Remove(i, 1);
        for (var i = 0; i < rooms.Count; i++)
        {
            if (i >= wrapRoom.boxes.Count || RoomAt(i).roomId != rooms[i].roomId) wrapRoom.Insert(rooms[i], i);
            else
            {
                wrapRoom.boxes[i].baseMsg = rooms[i];
                wrapRoom.Redraw(i);
            }
        }
        wrapRoom.Remove(rooms.Count, wrapRoom.boxes.Count);
        if (startsAtTop) wrapRoom.ResetToTop();
        itemEmpty.Active = rooms.Count == 0;
    }

    RoomInfo RoomAt(int row) => (RoomInfo)wrapRoom.boxes[row].baseMsg;

    static bool HasHost(RoomInfo room)
    {
        var hasHost = RoomRow.HostOf(room) != null;
        if (!hasHost) Outlog.Error("The room has no host");
        return hasHost;
    }

    // The host's part

    protected override void Draw(RoomInfo room)
    {
        base.Draw(room);
        if (room.players.Count != ROOM_PLAYERS_LIMIT) return;
        for (var i = 0; i < ROOM_PLAYERS_LIMIT; i++)
        {
            var index = i;
            var option = Seat(i).btnOption;
            option.Object.Active = room.leader == Owner.id;
            BtnBindEvent(option, () =>
            {
                if (itemRoomPlayerOption.showOptionIndex == index) itemRoomPlayerOption.Hide();
                else itemRoomPlayerOption.Show(room, index, Seat(index).Transform);
            });
        }
        // It follows what has changed meanwhile.
        if (itemRoomPlayerOption.showOptionIndex is >= 0 and var open) itemRoomPlayerOption.Show(room, open, Seat(open).Transform);
    }

    void SendMemberOperate(int index, RoomHostOperate operate) => RerodeviIO.ChangeRoomMemberMsg(null, Owner.id, Owner.roomId!, index, (int)operate);

    protected override void Fetch(Action<GetRoomRes> done, bool needLoading) => RerodeviIO.GetRoomMsg(done, Owner.id, Owner.roomId!, needLoading);
    protected override void AskToLeave(Action<RoomIdRes> done) => RerodeviIO.LeaveRoomMsg(done, Owner.id, Owner.roomId!);
    protected override void AskToStart() => RerodeviIO.RoomMatchMsg(null, Owner.roomId!);
}
