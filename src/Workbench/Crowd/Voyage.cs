using System.Collections.Concurrent;
using System.Diagnostics;
using Tessarn.Shared.Account;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Links;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Workbench.Crowd;

/// <summary>A player's end of a battle: confirms the ship, steers in each frame, and writes down how long the next one takes to come.</summary>
sealed class Voyage
{
    readonly NetworkClient link = new(ConnectionType.KCP_CONNECTION, Network.Machine);
    readonly ConcurrentQueue<NetPacket> toSend = new();
    readonly TaskCompletionSource over = new(TaskCreationOptions.RunContinuationsAsynchronously);
    readonly Player me;
    readonly Diary diary;
    long heardAt;
    uint frame;

    public Voyage(Player me, Diary diary)
    {
        (this.me, this.diary) = (me, diary);
        link.SetOnAddRecvPacketListener(Hear);
        link.SetGetSendPacketListener(() => toSend.TryDequeue(out var packet) ? packet : null);
    }

    /// <summary>Completes with the battle's last word.</summary>
    public Task Over => over.Task;

    public void Begin(string host, int port, Links links)
    {
        link.Connect(host, port);
        links.Add(link);
    }

    public void End() => link.Disconnect();

    void Say<T>(T record) where T : BattleRecord, new() => toSend.Enqueue(NetPacket.Build(record));

    void Hear(NetPacket packet)
    {
        packet.TOID(out var id);
        switch ((MsgType)id)
        {
            case (MsgType)NetPacket.Connected:
                Say(new PB_TN_CS_Login { user_id = me.id });
                break;
            case MsgType.MT_PB_TN_SC_LoginSucceed:
                var ship = new PB_TN_SC_ShipData { ship_id = (uint)me.dock.current };
                Say(new PB_TN_PlayerShipSelect { state = SHIP_SELECT_STATE.SHIP_SELECT_STATE_CONFIRM, ship_data = ship });
                break;
            case MsgType.MT_PB_TN_SC_StaticGameInfo:
                Say(new PB_TN_CS_StartGame());
                break;
            case MsgType.MT_PB_TN_SC_DynamicGameInfo:
                packet.TOMSG(out PB_TN_SC_DynamicGameInfo begun);
                frame = begun.local_frame;
                break;
            case MsgType.MT_PB_TN_MoveCmdExs:
                if (heardAt != 0) diary.Today.Frames.Add(Stopwatch.GetElapsedTime(heardAt));
                heardAt = Stopwatch.GetTimestamp();
                Steer(++frame);
                break;
            case MsgType.MT_PB_TN_SC_GameOver:
                over.TrySetResult();
                break;
            case MsgType.MT_PB_TN_SC_LoginFailed or (MsgType)NetPacket.Disconnected:
                over.TrySetException(new IOException("A battle was lost on the way: " + packet._error));
                break;
        }
    }

    /// <summary>Winds about, in the ship's first life, and asks for the server's frame once a second.</summary>
    void Steer(uint frame)
    {
        var turn = (int)(frame / 50 % 3) - 1;
        var command = MoveCommand.Pack(new() { section = 1, mode = USERCMD_MODE.USERCMD_MODE_1, forward = 4, turn = turn });
        Say(new PB_TN_MoveCmdEx { frame = frame, cmd = command });
        if (frame % 10 == 0) Say(new PB_TN_CS_GameplayPing());
    }
}
