using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Shared.Sim;

/// <summary>
/// The battle as the server tells it. Two clocks run on one physics world: the player's own ship goes ahead under fresh
/// commands, everything else follows the commands that the server passes on, frame by frame.
/// </summary>
public partial class RemoteWorld : GameWorld<PhysicsShipObj>
{
    readonly Queue<(int Frame, PB_TN_Actions Actions)> playerActions = new();
    readonly FrameQueue<PB_TN_SC_GameOver> gameOvers = new();
    readonly Action? SetGameIsOver;
    float localDT, remoteDT;
    float localStep, remoteStep;

    public PhysicsShipObj selfShip { get; private set; } = null!;
    public readonly SelfWorld sWorld;
    public List<PhysicsShipObj> selfTeam => ships.FindAll(ship => ship.team == selfShip.team);
    public List<PhysicsShipObj> emyTeam => ships.FindAll(ship => ship.team != selfShip.team);
    public readonly List<PhysicsTorpedoObj> torpedosObj = [];
    public readonly List<PhysicsPlaneObj> planeObjs = [];
    public readonly List<FootholdObj> foothodObjs = [];
    public readonly List<AssaultPointObj> assaultPointObjs = [];
    public readonly List<PhysicsPayloadObj> payloadObj = [];
    public readonly List<AirportModeObj> airportModeObjs = [];
    public readonly List<TeamdeathObj> teamdeathObjs = [];
    /// <summary>The newest frame whose commands have come in.</summary>
    public int remoteBuffFrame { get; private set; }
    public int totalFrame { get; private set; }
    /// <summary>Whether somebody plays the poses that each step writes. A server's battle is seen by nobody.</summary>
    public bool isShown = true;
    /// <summary>Ships sunk so far.</summary>
    public int killCount { get; private set; }

    /// <exception cref="InvalidDataException">None of the players is the own one, or its ship is in no table.</exception>
    public RemoteWorld(IEnumerable<PB_TN_SC_PlayerInfo> players, int totalFrames, Action? setGameIsOver = null)
    {
        (frame, totalFrame, SetGameIsOver) = (-1, totalFrames, setGameIsOver);
        // The own ship leads the list.
        foreach (var player in players.OrderByDescending(static p => p.prepare_info!.is_you)) AddPlayer(player);
        if (selfShip == null) throw new InvalidDataException("A battle without a ship of one's own");
        sWorld = new(this, totalFrames);
        localStep = SyncManager.Instance.GetLocalUpdateDt();
        remoteStep = SyncManager.Instance.GetRemoteUpdateDt();
    }

    PhysicsShipObj? AddPlayer(PB_TN_SC_PlayerInfo info)
    {
        PhysicsShipObj ship;
        try { ship = new(info); }
        catch (InvalidDataException e) when (!info.prepare_info!.is_you)
        {
            Outlog.Warn($"Player {info.player_id} stays out of the battle: {e.Message}");
            return null;
        }
        ships.Add(ship);
        if (ship.isPlayer) selfShip = ship;
        return ship;
    }

    /// <summary>Starts both clocks.</summary>
    public void Init(int sFrame, int rFrame) => (sWorld.frame, frame) = (sFrame, rFrame);

    /// <summary>Takes in one frame of commands.</summary>
    public void AddPlayerAction(int frame, PB_TN_Actions actions)
    {
        remoteBuffFrame = frame;
        playerActions.Enqueue((frame, actions));
    }

    public PhysicsShipObj? GetShipById(uint id)
    {
        foreach (var ship in ships) if (ship.id == id) return ship;
        return null;
    }

    /// <summary>Whether the player is shown where a ship is: of an enemy, somebody on the own side has to notice it.</summary>
    public virtual bool Shows(PhysicsShipObj ship)
    {
        if (ship.IsDead() || ship.team == selfShip.team) return !ship.IsDead();
        foreach (var mate in ships) if (mate.team == selfShip.team && !mate.IsDead() && mate.Notices(ship)) return true;
        return false;
    }

    /// <summary>Whether an enemy hears the own ship under water.</summary>
    public bool SelfIsDetectedOnDive()
    {
        if (!selfShip.IsSubmerged) return false;
        foreach (var enemy in ships) if (enemy.team != selfShip.team && !enemy.IsDead() && enemy.Hears(selfShip)) return true;
        return false;
    }

    public PhysicsTorpedoObj? GetTorpedoById(uint id) => torpedosObj.Find(t => t.id == id);
    public PhysicsPlaneObj? GetPlaneById(uint id) => planeObjs.Find(p => p.id == id);
    public PhysicsPayloadObj? GetPayloadObj() => payloadObj.FirstOrDefault();
    public AirportModeObj? GetAirportModeObj() => airportModeObjs.FirstOrDefault();
    public TeamdeathObj? GetTeamdeathObj() => teamdeathObjs.FirstOrDefault();
    public int GetLocalFrame() => sWorld.frame;
    /// <summary>How far the own ship is ahead of the others.</summary>
    public int GetLagFrame() => sWorld.frame - frame;
    public bool GameIsOver() => frame >= totalFrame;

    public void RemovePlayer(uint id)
    {
        if (GetShipById(id) is not { } ship)
        {
            Outlog.Debug("remove world removeplayer  not find id = " + id);
            return;
        }
        ship.box2d.bodyDef.Remove();
        ships.Remove(ship);
    }

    /// <summary>Once a rendered frame: both clocks spend the time that has passed, in whole steps.</summary>
    public void Update(float deltaTime)
    {
        var sync = SyncManager.Instance;
        for (localDT += deltaTime; localDT > 0 && localStep <= localDT; localStep = sync.GetLocalUpdateDt())
        {
            localDT -= localStep;
            UpdateSelf(localStep);
        }
        for (remoteDT += deltaTime; remoteDT > 0 && remoteStep <= remoteDT; remoteStep = sync.GetRemoteUpdateDt())
        {
            remoteDT -= remoteStep;
            UpdateRemote(remoteStep);
        }
        if (GameIsOver() && sWorld.GameIsOver()) SetGameIsOver?.Invoke();
    }

    /// <summary>Holds the own ship in its place, or all but the own ship; or lets them go again.</summary>
    protected virtual void SetSleep(bool active, bool isSelf)
    {
        if (isSelf)
        {
            selfShip.SetSleep(active);
            return;
        }
        foreach (var ship in ships) if (ship != selfShip) ship.SetSleep(active);
        foreach (var torpedo in torpedosObj) torpedo.SetSleep(active);
    }

    /// <summary>Whether a ship follows the commands that the server passes on.</summary>
    protected virtual bool NeedMove(PhysicsShipObj ship) => !ship.IsDead() && ship != selfShip;

    void UpdateSelf(float dt)
    {
        SetSleep(true, false);
        sWorld.Update();
        XBox2D.b2dWorld.Step();
        selfShip.CreatePosInQueue(dt);
        SetSleep(false, false);
    }

    /// <summary>One step of everything but the own ship, if its frame has come in whole. The server steps its battles with this alone.</summary>
    /// <param name="dt">Seconds in which the presentation plays the step.</param>
    public void UpdateRemote(float dt)
    {
        while (playerActions.TryPeek(out var late) && late.Frame < frame) playerActions.Dequeue();
        var isNext = playerActions.TryPeek(out var next) && next.Frame == frame;
        if (!isNext && !gameOvers.IsDue(frame))
        {
            BattleContext.Current.RemoteStop++;
            return;
        }
        SetSleep(true, true);
        HandleGameOver();
        HandlePlayerStates(dt, false);
        HandleEvents();
        if (isNext) HandlePlayerAction(playerActions.Dequeue().Actions);
        XBox2D.b2dWorld.Step();
        if (isShown) WritePoses(dt);
        SetSleep(false, true);
    }

    void WritePoses(float dt)
    {
        foreach (var ship in ships) if (ship != selfShip) ship.CreatePosInQueue(dt);
        foreach (var torpedo in torpedosObj) torpedo.CreatePosInQueue(dt);
        foreach (var payload in payloadObj) payload.CreatePosInQueue(dt);
    }

    void HandleGameOver()
    {
        foreach (var over in gameOvers.Take(frame)) totalFrame = sWorld.totalFrame = (int)over.frame;
    }

    void HandlePlayerAction(PB_TN_Actions actions)
    {
        foreach (var action in actions.actions)
        {
            if (action.usercmds is not [var cmd, ..] || GetShipById(cmd.pid) is not { } ship) continue;
            if (NeedMove(ship))
            {
                if (action.movestates is [var pose, ..]) ship.SetMoveState(pose);
                for (var i = 0; i < cmd.fire_cmds.Count; i++)
                {
                    var shot = cmd.fire_cmds[i];
                    if (!shot.type.IsLaunched) addBullet?.Invoke(shot, ship, i * SelfWorld.SalvoStagger);
                }
                ship.Move(cmd, XBox2D.DT, false);
            }
            ship.UpdateTargetingState();
        }
        frame++;
    }
}
