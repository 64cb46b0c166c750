using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Drag;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Root;

/// <summary>
/// Rooms in which ten players gather before a battle. One half lists them, the other is the room that the player sits in: seats,
/// what happens and is said, and the time until it closes. The room itself lives on the server, and its notices tell what has changed.
/// </summary>
public abstract class RoomView : BasePop
{
    protected const int SideSeats = GameConfig.SeatsOfSide, ROOM_PLAYERS_LIMIT = 2 * SideSeats;
    const string Quiet = "[C4C4C4FF]", Joined = "[F7B753FF]", Left = "[FF8A8AFF]", Kicked = "[FFFFFFFF]";

    public SceneObject itemInRoom = null!, itemOutRoom = null!;
    /// <summary>Ten seats, wherever the template puts them.</summary>
    public Transform gridPlayer = null!;
    public TextInput btnChat = null!;
    public EventTrigger btnLeave = null!, btnBattle = null!;
    public EntryList wrapNotice = null!;
    public Label labelTips = null!, labelCountdownDesc = null!, labelCountdown = null!;
    /// <summary>So many notices of the room are known.</summary>
    public int msgActionTotal;
    long shownSeconds = -1;
    /// <summary>Covers the lobby while the room's battle is looked for.</summary>
    SceneObject? mask;

    static bool isNoticeLoading => HttpConnection.Instance.IsOnItsWay(GameOrders.ListRoomMsg);

    // What the two kinds of rooms have of their own.

    protected abstract RoomNews Notes { get; }
    /// <summary>The player sits in a room of this kind.</summary>
    public abstract bool IsIn { get; }
    protected abstract void Fetch(Action<GetRoomRes> done, bool needLoading);
    protected abstract void AskToLeave(Action<RoomIdRes> done);
    protected abstract void AskToStart();
    /// <summary>The half with the list has come into view.</summary>
    protected abstract void ShowList();

    /// <summary>Shows the player's room, or the list, and follows the room from then on.</summary>
    protected void Begin(MasterControl mc)
    {
        mc.roomView = this;
        labelCountdownDesc.SetText("ROOM_REMAIN");
        btnChat.Limit = Rules.LineLength;
        btnChat.Child<Label>("LabelHint").SetText("Chat");
        btnChat.onFocus.Add((_, isOn) => { if (!isOn) Say(); });
        BtnBindChangeEvent(btnLeave, () => AskToLeave(reply => { if (reply.success) Leave(); }));
        BtnBindChangeEvent(btnBattle, AskToStart);
        wrapNotice.Show<string>("Kit/RoomLine", 44, ShowLine);
        (Notes.hasNewNotice, itemInRoom.Active, itemOutRoom.Active) = (false, false, false);
        if (GameCore.Instance.HasInTeam() || !IsIn) ShowOutRoom();
        else ShowInRoom(needCheckIn: false);
        Run(CheckHasNewNotice());
    }

    protected override void Destroyed()
    {
        // Nobody here hears the answer any more: the lobby's root asks again.
        if (isNoticeLoading) Notes.hasNewNotice = true;
    }

    public void ShowInRoom(bool needCheckIn) => Load(isEntering: true, needCheckIn);

    void Load(bool isEntering, bool needCheckIn)
    {
        var asked = Owner.roomId;
        Fetch(reply =>
        {
            // Meanwhile the player may have gone to another room.
            if (!reply.success || asked != Owner.roomId) return;
            if (reply.room == null)
            {
                Leave();
                return;
            }
            // The push channel hears of the room even if this tab is gone by now.
            if (needCheckIn) masterControl.SendRoomCheckIn();
            if (!this.IsAlive()) return;
            if (isEntering) (itemInRoom.Active, itemOutRoom.Active, Notes.hasNewNotice) = (true, false, true);
            if (itemInRoom.Active) Draw(JSON.toClass<RoomInfo>(reply.room));
        }, needLoading: isEntering);
    }

    public void ShowOutRoom()
    {
        labelCountdown.Text = "";
        shownSeconds = -1;
        wrapNotice.Clear();
        msgActionTotal = 0;
        Notes.hasNewNotice = false;
        (itemInRoom.Active, itemOutRoom.Active) = (false, true);
        ShowList();
    }

    /// <summary>The player sits in the room no longer.</summary>
    protected void Leave()
    {
        masterControl.SendCheckOut();
        if (this.IsAlive()) ShowOutRoom();
    }

    protected virtual void Draw(RoomInfo room)
    {
        Notes.roomCountdownTime = room.ts;
        if (room.players.Count != ROOM_PLAYERS_LIMIT) return;
        for (var i = 0; i < ROOM_PLAYERS_LIMIT; i++) Seat(i).Show(room.players[i], room.players[i].id == room.leader);
        btnBattle.Object.Active = room.leader == Owner.id;
    }

    List<RoomSeat> Seats => field ??= [.. gridPlayer.Object.AllBelow<RoomSeat>()];
    protected RoomSeat Seat(int index) => Seats[index];

    // Notices

    IEnumerator<Wait> CheckHasNewNotice()
    {
        for (; ; )
        {
            yield return Wait.FrameEnd;
            if (mask != null && !mask.IsAlive())
            {
                // The battle had no place for this player, and the room is left.
                mask = null;
                if (!IsIn) ShowOutRoom();
            }
            if (!IsIn) continue;
            CheckRoomHasClose();
            if (!Notes.hasNewNotice || isNoticeLoading || !IsIn) continue;
            Notes.hasNewNotice = false;
            var (room, known) = (Owner.roomId, msgActionTotal);
            RerodeviIO.GetRoomNoticeMsg(reply =>
            {
                // The lobby's root follows the room on other tabs: it has to hear of what this one has missed.
                if (!this.IsAlive()) Notes.hasNewNotice = true;
                else if (reply.success && IsIn && (room, known) == (Owner.roomId, msgActionTotal)) Read(reply);
            }, Owner.id, room!, known, Owner.teamMode);
        }
    }

    void CheckRoomHasClose()
    {
        if (Notes.roomCountdownTime <= 0) return;
        var seconds = Notes.roomCountdownTime - GameTime.getTime();
        if (seconds <= 0) Leave();
        else if (seconds != shownSeconds)
        {
            shownSeconds = seconds;
            labelCountdown.Text = RerodeviValue.Until(Notes.roomCountdownTime);
        }
    }

    void Read(GetRoomNoticeRes reply)
    {
        if (reply.total > 0) msgActionTotal = reply.total;
        var notices = (reply.messages ?? []).ConvertAll(JSON.toClass<RoomNotice>);
        if (notices.Exists(Tells(RoomAction.battle))) mask = masterControl.ForwardRoomToBattle();
        else if (IsOut(notices)) Leave();
        else
        {
            if (notices.Exists(static notice => notice.action != (int)RoomAction.chat)) Load(isEntering: false, needCheckIn: false);
            if (itemInRoom.Active) Tell(notices);
        }
    }

    static Predicate<RoomNotice> Tells(RoomAction action) => notice => notice.action == (int)action;

    /// <summary>The room has closed, or its host has sent the player out. Who was let in again later is still there.</summary>
    public static bool IsOut(List<RoomNotice> notices)
    {
        var own = notices.FindLast(static notice => notice.id == Owner.id && (RoomAction)notice.action is RoomAction.kick or RoomAction.join);
        return notices.Exists(Tells(RoomAction.close)) || own is { action: (int)RoomAction.kick };
    }

    void Tell(List<RoomNotice> notices)
    {
        var lines = notices.ConvertAll(LineOf).FindAll(static line => line.Length > 0);
        if (lines.Count == 0) return;
        wrapNotice.Append(lines);
        if (!wrapNotice.isDragging) wrapNotice.JumpToEnd(glides: true);
    }

    static string LineOf(RoomNotice notice)
    {
        var (texts, name) = (TextTool.Instance, TextTool.Instance.Filter(notice.name, out _));
        var speaker = notice.id == Owner.id ? Markup.Open(SideColors.Self) : SideColors.Tag(notice.memberIdx < SideSeats);
        return (RoomAction)notice.action switch
        {
            RoomAction.chat => $"{Quiet}{speaker}{name} : [-]{texts.Filter(notice.message, out _)}",
            RoomAction.join => Joined + texts.Text("ROOM_ACTION_JOIN", name),
            RoomAction.leave => Left + texts.Text("ROOM_ACTION_LEAVE", name),
            RoomAction.kick => Kicked + texts.Text("ROOM_ACTION_KICK", name),
            _ => "",
        };
    }

    void ShowLine(Transform row, string line)
    {
        var label = row.Object.Get<Label>()!;
        label.Width = wrapNotice.clipPanel.ClipRegion.Z;
        label.Text = line;
    }

    /// <summary>The line is sent when the field is left.</summary>
    void Say()
    {
        var text = TextTool.Instance.Filter(btnChat.Value, out _).Trim();
        btnChat.Value = "";
        if (text.Length > 0 && IsIn && itemInRoom.Active) RerodeviIO.SendRoomChatMsg(null, Owner.id, Owner.roomId!, Owner.name, text, Owner.teamMode);
    }
}
