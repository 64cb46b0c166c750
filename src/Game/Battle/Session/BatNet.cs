using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Services;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Session;

/// <summary>
/// The session's side of the battle connection: logs in, turns each frame into a record and hands it to whom it concerns,
/// and keeps asking the server whether it is still there. A replay has one without a connection.
/// </summary>
public sealed class BatNet
{
    readonly GameBattle mb;
    readonly KVBattleNetworkMT? network;
    readonly List<PB_TN_FireCmd> tempFireCmd = [];
    PB_TN_MoveStates? tempMoveState;
    /// <summary>The next bundle of commands is for this frame.</summary>
    int tempFrame;
    float ctime;

    /// <summary>A session that a recording feeds.</summary>
    public BatNet(GameBattle mb) => this.mb = mb;

    public BatNet(GameBattle mb, string pid) : this(mb)
    {
        network = new(GameConfig.SERVER, GameConfig.BAT_PORT);
        network.AddNetErrListener(mb.LinkLost);
        network.AddConnectedListener(() => Send(new PB_TN_CS_Login { user_id = pid, version = GameConfig.BATTLE_VERSION }));
        network.AddHandleMsgListener((_, packet) => OnHandleMessage(packet));
        // Where UDP has failed before, TCP is the first and only try.
        if (RegionServerTestMgr.Instance.CanUseUDP(GameConfig.SERVER)) network.Connect();
        else network.Reconnect();
    }

    public void Update() => network?.Update();
    public void Send<T>(T record) where T : BattleRecord, new() => network?.SendPacket(NetPacket.Build(record));
    public void Disconnect() => network?.Disconnect();
    public bool IsAccNetwork() => network?.IsAccNetwork() ?? false;
    public void SendAgoraState(uint player, bool hear, bool speak) =>
        Send(new PB_TN_PlayerVoiceChat { player_id = player, hear = hear, speak = speak });
    public void LikePlayer(uint player, uint liked) => Send(new PB_TN_PlayerLike { player_id = player, dst_player_id = liked, like = true });
    public void ChooseShip(uint player, uint ship, uint deck, SHIP_SELECT_STATE state) =>
        Send(new PB_TN_PlayerShipSelect { player_id = player, state = state, ship_data = new() { ship_id = ship, deck_idx = deck } });
    /// <summary>Tells that a step of the tutorial is done.</summary>
    public void SendGuideComplate(int index) => Send(new PB_TN_CS_ClientMsg { msg = index });

    public void OnHandleMessage(NetPacket? packet)
    {
        if (packet == null)
        {
            mb.ErrorDailog(FontDB.EMPTY_PACKET);
            return;
        }
        var room = ReadyGameData.Instance;
        switch (Messages.Read(packet))
        {
            case PB_TN_SC_LoginSucceed: room.Init(); break;
            case PB_TN_SC_LoginFailed: mb.OnMatch(false); break;
            case PB_TN_SC_StaticGameInfo: mb.OnMatch(true); break;
            case PB_TN_SC_PlayerInfo info when mb.remoteWorld == null: room.AddPlayerInfo(info); break;
            case PB_TN_SC_PrepareGameInfo info: mb.PrepareGame(info); break;
            case PB_TN_PlayerShipSelect choice: room.UpdatePlayerInfo(choice); break;
            case PB_TN_SC_DynamicGameInfo info: StartRun(info); break;
            case PB_TN_FireCmd fire: tempFireCmd.Add(fire); break;
            case PB_TN_MoveStates poses: tempMoveState = poses; break;
            case PB_TN_MoveCmdExs commands: mb.remoteWorld?.AddPlayerAction(tempFrame, Bundle(commands)); tempFrame++; break;
            case PB_TN_SC_GameplayPong pong: mb.AddServerPong(pong); break;
            case PB_TN_SC_Kickout: mb.ErrorDailog(FontDB.KICK_OFFLINE); break;
            case PB_TN_ChatMsg line: mb.battleChatRoom?.AddChat(line); break;
            case PB_TN_PlayerLeave gone: mb.battleChatRoom?.AddLeaveMsg(gone); break;
            case PB_TN_PlayerVoiceChat voice: HearVoiceState(voice); break;
            case PB_TN_PlayerLike like: mb.UpdateLikes(like); break;
            case { } record: mb.AddToWorld(record); break;
        }
    }

    void StartRun(PB_TN_SC_DynamicGameInfo info)
    {
        if (mb.StartRun(info)) tempFrame = (int)info.remote_frame;
    }

    /// <summary>Shots and poses come before the commands of their frame and are filed with the ship that they name.</summary>
    PB_TN_Actions Bundle(PB_TN_MoveCmdExs commands)
    {
        if (commands.movecmds.Count == 0) Outlog.Warn("pws.movecmds.count is zero....");
        var bundle = new PB_TN_Actions();
        foreach (var packed in commands.movecmds)
        {
            var cmd = MoveCommand.Unpack(packed, (uint)tempFrame);
            var action = new PB_TN_Action();
            action.usercmds.Add(cmd);
            Move(tempFireCmd, cmd.fire_cmds, fire => fire.pid == cmd.pid);
            if (tempMoveState != null) Move(tempMoveState.movestates, action.movestates, pose => pose.pid == cmd.pid);
            bundle.actions.Add(action);
        }
        tempFireCmd.Clear();
        tempMoveState = null;
        return bundle;

        static void Move<T>(List<T> from, List<T> to, Predicate<T> belongs)
        {
            to.AddRange(from.FindAll(belongs));
            from.RemoveAll(belongs);
        }
    }

    /// <summary>The server passes everybody's switches on. Where it has the own ones wrong it is told again.</summary>
    void HearVoiceState(PB_TN_PlayerVoiceChat voice)
    {
        var room = ReadyGameData.Instance;
        if (room.GetPlayerInfoById(voice.player_id)?.prepare_info is not { voice_chat: { } known } player) return;
        (known.hear, known.speak) = (voice.hear, voice.speak);
        if (!player.is_you) return;
        var saved = TessarnFileMgr.Instance;
        (known.hear, known.speak) = (saved.LoadAgoraHear(), saved.LoadAgoraSpeak());
        if (known.hear != voice.hear || known.speak != voice.speak) SendAgoraState(room.playerId, known.hear, known.speak);
    }

    /// <summary>Sends one step of the own ship. The steering comes last: it closes the step.</summary>
    public void SendSelfAction(uint id, PB_TN_UserCmd cmd, PB_TN_MoveState? pose)
    {
        cmd.pid = id;
        foreach (var fire in cmd.fire_cmds) Send(fire);
        foreach (var ability in cmd.ability_cmds) Send(ability);
        if (pose != null) Send(pose);
        Send(new PB_TN_MoveCmdEx { frame = cmd.frame, cmd = MoveCommand.Pack(cmd) });
    }

    /// <summary>Asks the server once a second; after eleven seconds of silence the battle is given up.</summary>
    public void UpdateSync(float deltaTime)
    {
        if (network is not { } link || !link.IsConnected()) return;
        var sync = SyncManager.Instance;
        if (sync.IsNeedDisconnect())
        {
            Outlog.Warn("self disconnect.....  lagframes = " + sync.GetLagFrames());
            Abort(IsAccNetwork() ? FontDB.UDP_SYNC_ERROR : FontDB.TCP_SYNC_ERROR);
            return;
        }
        ctime += deltaTime;
        if (ctime < GameConfig.SYN_SERVER_TIME) return;
        ctime -= GameConfig.SYN_SERVER_TIME;
        sync.SendPing(() => Send(new PB_TN_CS_GameplayPing { lag_frames = (uint)Math.Max(0, mb.remoteWorld?.GetLagFrame() ?? 0) }));
    }

    void Abort(string str)
    {
        Outlog.Debug("abort net...");
        if (IsAccNetwork()) RegionServerTestMgr.Instance.SetUDPDisconnectDict(GameConfig.SERVER);
        Disconnect();
        mb.LinkLost(str);
    }
}
