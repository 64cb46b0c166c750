using Tessarn.Game.Flow;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Session;

/// <summary>
/// On its way a battle is INIT while the room fills, LOAD until the scene stands, WAIT_FIRST_DYNGAMEINFO, and RUN_GAME.
/// At its end TO_OVER holds the last picture, READY_OVER the banner; GAME_OVER calls the winners, and END stays.
/// Before all that, and once it was given up, it is FREE.
/// </summary>
public enum BattleState { FREE, WAIT_FIRST_DYNGAMEINFO, RUN_GAME, GAME_OVER, END, INIT, LOAD, READY_OVER, TO_OVER }

/// <summary>
/// One battle, from the server that was found to the way back to the lobby. This part is its road and its frames.
/// </summary>
public partial class GameBattle
{
    readonly string pid = "";
    /// <summary>The tutorial holds the simulation; the picture goes on.</summary>
    public bool guidePause;
    /// <summary>The own ship has come into play. A battle that ends before that has nothing to show.</summary>
    protected bool isStart;
    protected IBattleGuide? guide;

    public BattleState state { get; protected set; }
    public GAME_MODE mode { get; protected set; }
    public MapInfo map { get; protected set; } = null!;

    public readonly BatNet batNet;
    public RemoteWorld? remoteWorld { get; protected set; }
    public BattleChatRoom? battleChatRoom { get; private set; }
    /// <summary>Blank until the battle scene stands.</summary>
    public IBattleView viWorld { get; private set; } = BlankScene.Instance;
    public IBattleHud batUI { get; private set; } = BlankScene.Instance;
    public IBattleControls pc { get; private set; } = BlankScene.Instance;
    public IBattleCamera camFllow { get; private set; } = BlankScene.Instance;

    public static TEAM_TYPE selfTeamId => BattleContext.Current.SelfTeam;

    protected static Player? Player => GameCore.Instance.pd;
    protected static float DeltaTime => Stage.Current.Clock.Delta;

    /// <summary>Connects to the battle server that the match has named.</summary>
    public GameBattle(string pid)
    {
        this.pid = pid;
        InitGameBattle();
        batNet = new(this, pid);
        state = BattleState.INIT;
    }

    protected GameBattle() => batNet = new(this);

    protected void InitGameBattle()
    {
        Btn.globalSwitch = false;
        XBox2D.InitWorld();
        state = BattleState.FREE;
        isStart = false;
        BattleContext.Current.RemoteStop = 0;
        SyncManager.Instance.Init();
    }

    public void Dispose()
    {
        batNet.Disconnect();
        // Its bodies remember their ships, and these the whole scene.
        XBox2D.InitWorld();
    }

    public virtual void PrepareGame(PB_TN_SC_PrepareGameInfo info)
    {
        var room = ReadyGameData.Instance;
        if (room.SetPrePareGameInfo(info))
        {
            AgoraSystem.Instance.SetChannelId(info.mid, (int)room.myTeam, room.GetTeamRealPlayerCnt(room.myTeam) < 2);
            batNet.SendAgoraState(room.playerId, TessarnFileMgr.Instance.LoadAgoraHear(), TessarnFileMgr.Instance.LoadAgoraSpeak());
        }
        battleChatRoom ??= new(batNet, room.playerId);
        if (info.room_state != ROOM_STATE.ROOM_STATE_PREPARE) return;
        TipTools.CloseMaskLoading();
        Stage.Current.LoadScene("ChooseShip");
    }

    /// <summary>The room is complete, or there is none for this player.</summary>
    public virtual void OnMatch(bool isFound)
    {
        state = BattleState.LOAD;
        if (!isFound)
        {
            batNet.Disconnect();
            Action leave = Player is { IsNewcomer: true } ? GameCore.Instance.ReStart : GameCore.Instance.ToRerOdevi;
            TipTools.Tell(FontDB.WARNING_TITLE, FontDB.MATCH_FAILED, leave);
            return;
        }
        Init();
        Outlog.Debug($"game mode = {mode} map id = {map.id}");
        EnterScene();
    }

    /// <summary>Builds the world for the room's players.</summary>
    protected virtual void Init() => InitWorld(new RemoteWorld(ReadyGameData.Instance.playerInfos, TotalFrames, SetGameIsOver));

    protected static int TotalFrames => (int)ReadyGameData.Instance.gameInfo!.total_frames;

    protected void InitWorld(RemoteWorld world)
    {
        var info = ReadyGameData.Instance.gameInfo!;
        var context = BattleContext.Current;
        (context.SightDistance, context.SonarDistance, context.MatchPoint) = (info.sight_dis, info.sonar_dis, (int)info.match_point);
        mode = info.mode;
        map = ShipDB.GetMapInfo((int)info.map_id) ?? throw new InvalidDataException($"There is no map {info.map_id}");
        remoteWorld = world;
        context.SelfTeam = world.selfShip.team;
        SetRemoteWorldDelegate(world);
    }

    /// <summary>Leads to the battle's scene, which calls <see cref="StartGame"/> once it stands.</summary>
    protected virtual void EnterScene()
    {
        var scene = "battelSea_" + map.id;
        if (Stage.Current.FindAny<IShipChoice>() is { } choice) choice.ShowBattleInfoPop(Table(), scene);
        else GameCore.Instance.EnterBattle(scene);
    }

    /// <summary>
    /// The first step into play: the scene stands. Then the clocks run (<see cref="StartRun"/>), the own ship appears
    /// (<see cref="ActiveViewPlayer"/>), the interface shows and the player has the helm (<see cref="StartUI"/>); after the banner he
    /// sees his aim, too (<see cref="StartSetUI"/>).
    /// </summary>
    /// <param name="newView">Makes the presentation of the battle.</param>
    public void StartGame(IBattleControls pc, IBattleHud batUI, IBattleCamera camFllow, Func<RemoteWorld, IBattleView> newView)
    {
        // It may have failed while its scene was loading.
        if (state == BattleState.FREE) return;
        var world = remoteWorld!;
        guidePause = false;
        (this.pc, this.batUI, this.camFllow) = (pc, batUI, camFllow);
        batUI.PreloadAtlas();
        viWorld = newView(world);
        camFllow.Follow(world.selfShip);
        BattleContext.Current.LoadMap(map);
        pc.Init(viWorld, world.selfShip);
        state = BattleState.WAIT_FIRST_DYNGAMEINFO;
        batNet.Send(new PB_TN_CS_StartGame());
        ShowFps.instance.OrNull()?.InitDic(SyncManager.Instance.DumpInfo());
        AudioTools.Instance.PlayRandomBgm();
        TextTool.Instance.Refresh();
        PrepareOwnShip(world.selfShip);
    }

    /// <summary>The battles of the training are guided. Who comes back to one knows the way.</summary>
    protected virtual void PrepareOwnShip(PhysicsShipObj ownShip)
    {
        if (mode == GAME_MODE.GM_Guide || ownShip.isFirstTime && Player is { IsTrained: false })
        {
            guide = batUI.CreateGuide(this);
            ownShip.isFirstTime = false;
        }
        viWorld.hideFooth = ownShip.isFirstTime;
    }

    /// <summary>Starts the clocks. Before the scene stands and after the end there is nothing to start.</summary>
    public bool StartRun(PB_TN_SC_DynamicGameInfo info)
    {
        if (remoteWorld is not { } world || state is not (BattleState.WAIT_FIRST_DYNGAMEINFO or BattleState.RUN_GAME)) return false;
        world.Init((int)info.local_frame, (int)info.remote_frame);
        state = BattleState.RUN_GAME;
        return true;
    }

    protected static (int Self, int Enemy) InViewersOrder(int team1, int team2) => selfTeamId == TEAM_TYPE.TEAM_1 ? (team1, team2) : (team2, team1);

    /// <summary>A record of the world waits for its frame; before the world exists there is nothing it could be about.</summary>
    public void AddToWorld(BattleRecord record)
    {
        if (remoteWorld is not { } world) return;
        world.Add(record);
        switch (record)
        {
            case PB_TN_SC_PlayerInfo when state != BattleState.RUN_GAME: world.HandlePlayerStates(0, true); break;
            case PB_TN_SC_PlaneState { state: PLANE_STATE.PLANE_DEAD } shot when shot.byID == world.selfShip.id: batUI.ShowPLHit(1); break;
            case PB_TN_SC_Explosion told: viWorld.Strike(told, isPlayed: false); break;
            case PB_TN_SC_GameOver over: tmpOverData = over; break;
        }
    }

    public void AddServerPong(PB_TN_SC_GameplayPong pong)
    {
        if (state == BattleState.RUN_GAME && remoteWorld is { } world)
            SyncManager.Instance.RecvPong(true, (int)pong.server_frame, world.GetLocalFrame(), world.frame, world.remoteBuffFrame);
        else SyncManager.Instance.RecvPong(false, 0, 0, 0, 0);
    }

    /// <summary>Once a rendered frame.</summary>
    public virtual void Update()
    {
        batNet.Update();
        if (state == BattleState.FREE) return;
        batNet.UpdateSync(DeltaTime);
        GameConfig.IS_ACC_NETWORK = batNet.IsAccNetwork();
        UpdateState();
        guide?.Update();
        if (state == BattleState.TO_OVER) guide?.ProcGameOver();
    }

    protected void UpdateState()
    {
        switch (state)
        {
            case BattleState.RUN_GAME: GameUpdate(); break;
            case BattleState.TO_OVER: UpdateToOver(); break;
            case BattleState.READY_OVER: UpdateReadyOver(); break;
            case BattleState.GAME_OVER:
                state = BattleState.END;
                StartGameOverStage();
                break;
        }
    }

    void GameUpdate()
    {
        var world = remoteWorld!;
        if (!guidePause) world.Update(DeltaTime);
        FollowWorld(world);
        viWorld.UpdateUI();
    }

    /// <summary>Lets picture, marks and camera follow the simulation.</summary>
    void FollowWorld(RemoteWorld world)
    {
        var ship = world.selfShip;
        viWorld.Update();
        if (state == BattleState.RUN_GAME) ShowWhatCanBeHit(ship);
        var isSunk = state == BattleState.RUN_GAME && ship.viewObj?.IsDead() == true;
        if (!isSunk)
        {
            MoveCamera(ship);
            return;
        }
        pc.DisTouchHint();
        camFllow.ClearHulls();
    }

    protected virtual void MoveCamera(PhysicsShipObj ship)
    {
        var depth = state == BattleState.RUN_GAME && ship.CheckHasDiveSkill() ? ship.viewObj?.GetViewDepth() ?? 0 : 0;
        camFllow.RefreshCam(GetCurViewMove(), ship.GetVelLerp(), depth);
    }

    void ShowWhatCanBeHit(PhysicsShipObj ship)
    {
        if (ship.HasSkill(ShipDB.SKILL_PLANE_NEAR))
        {
            var canHit = viWorld.AABBCastTarget(ship, true);
            ship.viewObj?.AimTargetedUI(canHit, canHit);
            pc.CheckSpecialSkillCanHit(ShipDB.SKILL_PLANE_NEAR, canHit);
        }
        if (ship.HasSkill(ShipDB.SKILL_SUB))
            pc.CheckSpecialSkillCanHit(ShipDB.SKILL_SUB, viWorld.IsEnemyShipLocked && viWorld.GetFireDistance(ship) <= GameConfig.SubGunRange);
    }

    /// <summary>How far the player's hand turns the view in this frame.</summary>
    float GetCurViewMove()
    {
        var move = pc.GetCameraViewMove(DeltaTime);
        viWorld.isDragMoved = move != 0;
        return move;
    }

    /// <summary>Once a fixed step of 0.1 s.</summary>
    public virtual void FixedUpdate()
    {
        if (state != BattleState.RUN_GAME) return;
        TerrainRayCast(remoteWorld!.selfShip);
        UpdateBatUI();
        pc.ShowWeaponsAndAir();
    }

    /// <summary>Warns of land, shallows and borders right ahead.</summary>
    void TerrainRayCast(PhysicsShipObj ship)
    {
        var ahead = ship.box2d.bodyForward;
        var end = ship.GetPos() + ahead * GameConfig.TerrainDangerDis;
        if (ship.IsDead() || !XBox2D.RayCastByUserData([XBox2D.AIR_WALL_DEF, XBox2D.NORMAL_WALL_DEF, XBox2D.LOW_WALL_DEF], ship.GetPos(), end))
        {
            batUI.CloseTerrainWarning();
            pc.DisTouchHint();
            return;
        }
        var (sin, cos) = MathF.SinCos(ship.GetDisplayAngle());
        batUI.ShowTerrainWarning(-MathSP.VectorAngle(new(sin, cos), ahead));
        pc.ShowTouchHint();
    }

    protected void UpdateBatUI()
    {
        var (world, hud) = (remoteWorld!, batUI);
        var ship = world.selfShip;
        var (ours, theirs) = (Kills(world, sameTeam: true), Kills(world, sameTeam: false));
        hud.UpdateUI(new(ship.reBorn, ship.GetCaptainLevel(), ship.killCount, ship.deadCount, ship.assistCount, ours, theirs));
        if (!world.GameIsOver()) hud.UpdateModePanel(mode, null);
        hud.UpdateBattleMap();
        if (GameConfig.SHOWPROFILER && ShowFps.instance.OrNull() is { } profiler) Show(profiler, world);

        static int Kills(RemoteWorld world, bool sameTeam)
        {
            var kills = 0;
            foreach (var ship in world.ships) if (ship.team == selfTeamId == sameTeam) kills += ship.killCount;
            return kills;
        }
    }

    static void Show(ShowFps profiler, RemoteWorld world)
    {
        profiler.UpdateDic(SyncManager.Instance.DumpInfo());
        profiler.gTime = GameTime.MinutesSeconds(Math.Max(world.frame, 0) / GameConfig.PHYSIC_FRAME);
    }

    /// <summary>Every failure of a battle ends here: one dialog, and the game begins again.</summary>
    public virtual void ErrorDailog(string tip)
    {
        if (state == BattleState.FREE) return;
        Outlog.Warn("[ErrorDailog] " + tip);
        batUI.DisMaskBg(null);
        pc.pause = true;
        state = BattleState.FREE;
        // The player may sit at another machine now, and is to be heard there alone.
        AgoraSystem.Instance.LeaveBattle();
        GameCore.Instance.ConnectError(tip);
    }

    /// <summary>Once the result is known, the server has done its part.</summary>
    public void LinkLost(string why)
    {
        if (overData == null) ErrorDailog(why);
    }

    /// <summary>The first ship that the tutorial's player can shoot at.</summary>
    public PhysicsShipObj? GetGuideEnemy() => remoteWorld!.emyTeam.Find(static s => !s.IsDead());
    public static string GetTeamColor(TEAM_TYPE team) => SideColors.Tag(team == selfTeamId);
}

/// <summary>The screen on which a ship is chosen.</summary>
public interface IShipChoice
{
    /// <summary>Shows who meets whom while the battle's scene loads, and leads there.</summary>
    void ShowBattleInfoPop(ResultTable players, string scene);
}
