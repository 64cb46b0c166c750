using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Shared.Sim;

/// <param name="ang">Seconds until the salvo leaves the guns.</param>
public delegate void AddBulletDelegate(PB_TN_FireCmd cmd, PhysicsShipObj obj, float ang);
/// <param name="f">Unused: the camera turns by itself.</param>
public delegate void ActivePlayerDelegate(PhysicsShipObj obj, float f, List<PB_TN_FireReload> cdFrame);
/// <param name="atkId">-1 when nobody is named.</param>
/// <param name="num">Unused, and so is <paramref name="pos"/>.</param>
public delegate void ShowDangerDelegate(uint byId, int atkId, int num, Vector2 pos, int rate, int reward);
/// <param name="ang">Seconds that are left outside the border.</param>
public delegate void ShowWarningDelegate(bool fire, float ang);
/// <param name="ang">The body's angle.</param>
public delegate void AddTorpedoDelegate(PhysicsTorpedoObj tobj, Vector2 pos, float ang, PhysicsShipObj obj);
public delegate void KillDelegate(PhysicsShipObj? victim, PhysicsShipObj? killer);
/// <param name="f">Degrees, clockwise from +y.</param>
public delegate void BySelfAtkDelegate(float f, GUN_TYPE type);

/// <summary>
/// What the world tells of itself, raised inside the step in which it happens. Whoever shows a battle listens;
/// a world that nobody listens to runs all the same.
/// </summary>
partial class RemoteWorld
{
    public BySelfAtkDelegate? selfByAttack;
    public AddBulletDelegate? addBullet;
    /// <summary>A player who came after the battle had begun.</summary>
    public Action<PhysicsShipObj>? addPlayer;
    public ActivePlayerDelegate? activePlayer;
    public Action<PB_TN_SC_Explosion>? addExplosion;
    public Action<uint>? removePlayer, removeTorpedoFromView;
    public ShowDangerDelegate? showDanger;
    /// <summary>A ship is beyond the border. No server sends that: a wall ends the sea, and the session sees it ahead.</summary>
    public ShowWarningDelegate? showWarning;
    public AddTorpedoDelegate? addTorpedo;
    /// <summary>The own ship's frame: its weapons cool down with it.</summary>
    public Action<int>? updateCd;
    public Action<PhysicsShipObj, PB_TN_SC_PlayerEffect>? addEffect;
    public Action<uint, bool>? showDisconnectIcon;
    /// <summary>0 for first blood, else how many the own ship sank in a row, 2 to 10.</summary>
    public Action<int>? playKillSE;
    /// <summary>A pickup that has appeared (true) or gone.</summary>
    public Action<PB_TN_SC_PropInfo, bool>? propDelegate;
    // What the mode is about, when it is there for the first time. How it stands later is read off it.
    public Action<FootholdObj>? footholdDelegate;
    public Action<AssaultPointObj>? assaultPointDelegate;
    public Action<AirportModeObj>? airportModeDelegate;
    public Action<TeamdeathObj>? teamdeathDelegate;
    public Action<PhysicsPayloadObj>? initPayload;
    public Action<string>? showKillAch, showAllKill;
    public KillDelegate? shipDead;
    /// <summary>The team that won a point.</summary>
    public Action<TEAM_TYPE>? matchPoint;
    public Action<PhysicsPlaneObj>? addPlane;
    public Action<PB_TN_SC_PlaneState, PhysicsPlaneObj>? changePlaneState;
    /// <summary>The ship that drops depth charges.</summary>
    public Action<uint>? showDepthBomb;
    /// <summary>Next in the step comes what mends ships, or what rewards their captains: the servers decide only now whom it still reaches.</summary>
    public Action? mending, rewarding;
}
