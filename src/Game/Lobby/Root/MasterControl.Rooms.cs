using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Match;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Dialogs;

namespace Tessarn.Game.Lobby.Root;

// The player's presence in a custom room or a challenge room, also while another tab is open.
public sealed partial class MasterControl
{
    const int ROOM_POLLING_DELAY_TIME = 20;

    public int roomPollingTime;
    /// <summary>The page with rooms that was opened last.</summary>
    public RoomView? roomView;

    static GameCore Core => GameCore.Instance;

    /// <summary>After each connection the push channel has to hear of the room again, and the room of what was missed.</summary>
    IEnumerator<Wait> CheckRoomSocketConnect()
    {
        while (!(player!.deniedRoom && player.deniedChallenge))
        {
            if (IsInRoom && RoomNotes is { roomSocketConnect: true } notes)
            {
                (notes.roomSocketConnect, notes.hasNewNotice) = (false, true);
                SendRoomCheckIn();
            }
            yield return Wait.FrameEnd;
        }
    }

    public static bool IsInRoom => Core.CheckInRoom() || Core.CheckInChallenge();
    static RoomNews RoomNotes => Core.CheckInRoom() ? News.Room : News.Challenge;
    /// <summary>The player has left the room's page: nobody else follows the room.</summary>
    bool IsRoomUnseen => IsInRoom && roomView.OrNull() is not { IsIn: true };

    public void SendRoomCheckIn() { if (IsInRoom) SendRoom(GameOrders.RoomCheckIn); }

    public void SendCheckOut()
    {
        if (!IsInRoom) return;
        SendRoom(GameOrders.RoomCheckOut);
        News.Room.roomCountdownTime = News.Challenge.roomCountdownTime = 0;
        (player!.roomId, player.teamMode) = (null, 0);
    }

    void SendRoom(string order) => ChatSocket.Instance.SendMsg(order, new Dictionary<string, string> { ["roomId"] = player!.roomId! });

    /// <summary>The room's battle begins.</summary>
    /// <returns>The mask that covers the lobby while it is looked for; gone when it has no place for this player.</returns>
    public SceneObject? ForwardRoomToBattle()
    {
        var mask = Create("ItemMaskLoading");
        SendCheckOut();
        new MatchGame(player!.id, (answer, _) =>
        {
            if (answer != MatchGame.MatchResult_End || !this.IsAlive()) return;
            mask?.Destroy();
            if (!TipTools.HasDailog()) TipTools.Tell(FontDB.WARNING_TITLE, FontDB.BAT_SERVER_FULL);
        }).StartPolling();
        return mask;
    }

    void CheckRoomPolling()
    {
        if (!IsInRoom)
        {
            roomPollingTime = 0;
            return;
        }
        if (IsRoomUnseen && RoomNotes.hasNewNotice) roomPollingTime = ROOM_POLLING_DELAY_TIME;
        if (roomPollingTime >= ROOM_POLLING_DELAY_TIME)
        {
            roomPollingTime = 0;
            RerodeviIO.PollingMatchMsg(FollowRoom, player!.id);
        }
        roomPollingTime++;
    }

    void FollowRoom(PollingMatchRes? reply)
    {
        if (reply is not { success: true }) return;
        if (MatchGame.TryRead(reply.serverUrl, out var host, out var port))
        {
            SendCheckOut();
            (GameConfig.SERVER, GameConfig.BAT_PORT) = (host, port);
            Core.ToBattle();
        }
        roomPollingTime = 0;
    }

    /// <summary>
    /// Leaves a room that has closed, or has sent the player out, while another page is open;
    /// on its own the room's screen sees to that.
    /// </summary>
    void CheckRoomDiss()
    {
        if (!IsRoomUnseen) return;
        var (closes, hasNews) = (RoomNotes.roomCountdownTime, RoomNotes.hasNewNotice);
        RoomNotes.hasNewNotice = false;
        if (closes > 0 && GameTime.getTime() >= closes) SendCheckOut();
        else if (hasNews && player!.roomId is { } room)
            RerodeviIO.GetRoomNoticeMsg(reply =>
            {
                if (reply.success && player.roomId == room && RoomView.IsOut((reply.messages ?? []).ConvertAll(JSON.toClass<RoomNotice>)))
                    SendCheckOut();
            }, player.id, room, 0, player.teamMode);
    }
}
