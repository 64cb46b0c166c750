using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Session;

/// <summary>How the camera over a recorded battle answers the hand.</summary>
public sealed class GameReplayCameraConfig : Component
{
    /// <summary>How far it goes for a drag, in shares of the screen, and how much of its way it has made after a share of the time.</summary>
    public Curve DragCurve = Curve.Straight, SmoothCurve = Curve.Straight;
}

/// <summary>
/// A recorded battle, played through the same session. Nobody steers: a stand-in takes the place of the own ship, and the
/// player moves a camera over the sea.
/// </summary>
public class GameReplay(string data) : GameBattle
{
    /// <summary>The stand-in's number, which no player can have.</summary>
    public const uint VIEW_PLAYER_ID = 66;
    /// <summary>How far a drag over the whole screen goes, for each unit of the view's height.</summary>
    const float dragMovePower = 500 / 90f;
    const float dragMoveTime = 1, Border = 100;
    /// <summary>The view begins where ships look like ships. Each step of the wheel takes it so much nearer.</summary>
    const float FirstHeight = 38, Lowest = 20, Highest = 110, WheelStep = 0.82f, ZoomPace = 8;
    /// <summary>Commands that are kept ready: the battle then never waits for the recording.</summary>
    const int FramesAhead = 7;

    ReplayData? replayData;
    uint selfId;
    bool isShown;
    float dragMoveCount;
    Vector2 dragCameraFrom, dragCameraTo;
    float viewHeight = FirstHeight, wantedHeight = FirstHeight;
    /// <summary>What the view follows until the player moves it.</summary>
    PhysicsShipObj? watched;
    Vector3 watchedAt, watchedSpeed;
    GameReplayCameraConfig? cameraConfig;

    /// <summary>Pixels that the view was dragged in this frame.</summary>
    public Vector2 dragDelta;

    public void InitReplay()
    {
        replayData = new(data);
        InitGameBattle();
        ReadyGameData.Instance.Init();
        state = BattleState.INIT;
    }

    public int GetReplayNowTime() => Math.Max(remoteWorld?.frame ?? 0, 0) / GameConfig.PHYSIC_FRAME;
    public int endFrame => replayData?.endFrame ?? 0;
    public int GetReplayTotalTime() => endFrame / GameConfig.PHYSIC_FRAME;

    public override void Update()
    {
        PushPackets();
        UpdateState();
    }

    /// <summary>Feeds what the present stage needs: all up to the room's end, or to the start, or the next frames.</summary>
    void PushPackets()
    {
        while (IsHungry())
        {
            if (replayData!.GetPacket() is not { } packet)
            {
                var endsEarly = state != BattleState.RUN_GAME || replayData.endFrame == 0 && remoteWorld!.frame >= remoteWorld.remoteBuffFrame;
                if (endsEarly) ErrorDailog(FontDB.REPLAY_BROKEN);
                return;
            }
            try { batNet.OnHandleMessage(packet); }
            catch (InvalidDataException fault)
            {
                Outlog.Warn("The replay is broken: " + fault.Message);
                ErrorDailog(FontDB.REPLAY_BROKEN);
            }
        }
    }

    bool IsHungry() => state switch
    {
        BattleState.INIT or BattleState.WAIT_FIRST_DYNGAMEINFO => true,
        BattleState.RUN_GAME => remoteWorld!.remoteBuffFrame < remoteWorld.frame + FramesAhead,
        _ => false,
    };

    /// <summary>A recording that can't be played leads back to where it was chosen.</summary>
    public override void ErrorDailog(string tip)
    {
        if (state == BattleState.FREE) return;
        state = BattleState.FREE;
        TipTools.Tell(FontDB.WARNING_TITLE, tip, GameCore.Instance.ToRerOdevi);
    }

    public override void PrepareGame(PB_TN_SC_PrepareGameInfo info) => ReadyGameData.Instance.SetPrePareGameInfoForReplay(info);

    /// <summary>The stand-in sails for the viewed player's team; all real ships follow their commands.</summary>
    protected override void Init()
    {
        var players = new List<PB_TN_SC_PlayerInfo>();
        foreach (var player in ReadyGameData.Instance.playerInfos)
        {
            var real = Codec.Copy(player);
            real.prepare_info!.is_you = false;
            if (player.prepare_info!.is_you)
            {
                selfId = player.player_id;
                var viewer = Codec.Copy(player);
                viewer.player_id = VIEW_PLAYER_ID;
                players.Add(viewer);
            }
            players.Add(real);
        }
        InitWorld(new ReplayWorld(players, TotalFrames, SetGameIsOver));
    }

    protected override uint ViewedId => selfId;

    protected override void SetRemoteWorldDelegate(RemoteWorld world) => BindEvents(world);

    /// <summary>The stand-in is only looked through: it leaves before anybody sees it.</summary>
    protected override void PrepareOwnShip(PhysicsShipObj ownShip)
    {
        viWorld.SetLockUI(true);
        ownShip.state = ObjectState.READY;
        remoteWorld!.ships.Remove(ownShip);
        viWorld.RemoveShipById(ownShip.id);
    }

    protected override void ActiveViewPlayer(PhysicsShipObj ship, float camAng, List<PB_TN_FireReload> reloads)
    {
        if (!ship.IsDead()) viWorld.ActivePlayer(ship, reloads);
        if (ship.id != selfId) return;
        isStart = true;
        pc.SetJoyStickEnable(false);
        pc.Reset();
        batUI.DisMaskBg(StartReplayUI);
    }

    void StartReplayUI()
    {
        batUI.SetIsReplay();
        ShowHud(Player is { KnowsTheMap: true }, isReplay: true);
        if (!isShown)
        {
            isShown = true;
            cameraConfig = ResourceLoader.CreateAndInitObject(ResourceLoader.UI_PATH + "GameReplayCameraConfig", null)?.Get<GameReplayCameraConfig>();
            batUI.ShowReplayToolbar(this);
            viWorld.hideFooth = false;
            batUI.PlayReplayStart(mode, map);
            // Only a camera that already looks down tells where it must hang.
            camFllow.replayHeight = viewHeight;
            camFllow.RefreshReplayCamera(default);
            watched = remoteWorld!.ships.Find(ship => ship.id == selfId);
            watchedAt = new(watched?.GetPos() ?? default, 0);
            Follow();
            camFllow.RefreshReplayCamera(dragCameraTo);
            camFllow.ListenFromAbove();
        }
    }

    /// <summary>Where the camera must hang to have a place in the middle of the view.</summary>
    Vector2 LookAtPosition(Vector2 pos) => pos - Ahead * viewHeight;

    /// <summary>How far before the camera the middle of the view lies, for each unit of its height.</summary>
    static Vector2 Ahead
    {
        get
        {
            if (Camera.Main is not { } camera) return default;
            var way = camera.ViewportRay(new(0.5f, 0.5f)).Direction;
            return new Vector2(way.X, way.Z) / Math.Max(MathF.Abs(way.Y), 0.01f);
        }
    }

    void Follow()
    {
        if (watched == null) return;
        watchedAt = MathSP.SmoothDamp(watchedAt, new(watched.GetPos(), 0), ref watchedSpeed, 0.5f, DeltaTime);
        dragCameraFrom = dragCameraTo = LookAtPosition(new(watchedAt.X, watchedAt.Y));
    }

    /// <param name="steps">Towards the sea positive.</param>
    public void Zoom(float steps) => wantedHeight = Math.Clamp(wantedHeight * MathF.Pow(WheelStep, steps), Lowest, Highest);

    /// <summary>What is in the middle of the view stays there.</summary>
    void ComeCloser()
    {
        var down = (viewHeight - wantedHeight) * (1 - MathF.Exp(-ZoomPace * Stage.Current.Clock.RealDelta));
        camFllow.replayHeight = viewHeight -= down;
        dragCameraFrom += Ahead * down;
        dragCameraTo += Ahead * down;
    }

    /// <summary>How far from below the camera the top and the bottom of the view lie.</summary>
    Vector2 GetCurrentCameraOffset()
    {
        return Camera.Main is { } camera ? new(Reach(camera, 1), Reach(camera, 0)) : default;

        float Reach(Camera camera, float height)
        {
            var ray = camera.ViewportRay(new(0.5f, height)).Direction;
            return viewHeight * new Vector2(ray.X, ray.Z).Length() / Math.Max(MathF.Abs(ray.Y), 0.01f);
        }
    }

    protected override void MoveCamera(PhysicsShipObj ship)
    {
        // At the end the view rises to the sky, and no longer tells where the camera must hang.
        if (state == BattleState.RUN_GAME)
        {
            ComeCloser();
            Follow();
            if (dragDelta != Vector2.Zero) Drag(dragDelta / new Vector2(Stage.Current.Display.Width, Stage.Current.Display.Height));
        }
        dragDelta = default;
        dragMoveCount = Math.Min(dragMoveCount + DeltaTime, dragMoveTime);
        var part = dragMoveCount / dragMoveTime;
        camFllow.RefreshReplayCamera(Vector2.Lerp(dragCameraFrom, dragCameraTo, cameraConfig?.SmoothCurve.At(part) ?? part));
    }

    /// <summary>Each drag begins a new glide, from where the camera is to a goal that stays over the map.</summary>
    void Drag(Vector2 share)
    {
        share = new(Bend(share.X), Bend(share.Y));
        var (width, height) = (map.minimapSize[2] / 2, map.minimapSize[3] / 2);
        var seen = GetCurrentCameraOffset();
        var way = camFllow.GetCameraPlaneRight() * share.X + camFllow.GetCameraPlaneForward() * share.Y;
        var goal = dragCameraTo - way * (dragMovePower * viewHeight);
        (watched, dragCameraFrom) = (null, camFllow.Position);
        dragCameraTo = new(Math.Max(seen.X - width, Math.Min(goal.X, width - seen.Y)), Math.Max(Border - height, Math.Min(goal.Y, height - Border)));
        dragMoveCount = 0;

        float Bend(float drag) => cameraConfig is { DragCurve: var curve } ? MathF.CopySign(curve.At(MathF.Abs(drag)), drag) : drag;
    }

    public override void FixedUpdate()
    {
        if (state == BattleState.RUN_GAME) UpdateBatUI();
    }

    protected override void EndFreeze(PB_TN_SC_GameOver over)
    {
        CloseBattleView();
        state = BattleState.GAME_OVER;
    }

    protected override void StartGameOverStage()
    {
        UpdateBatUI();
        batUI.ShowReplayResult(Table());
    }
}
