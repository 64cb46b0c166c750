using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Session;

/// <summary>Why a weapon did not fire.</summary>
public enum FireRef { CD = 0, ANGLE = 1, OH = 3, NONE = 4 }

/// <summary>
/// The battle in the scene: twins of all that is simulated, and the own ship's aim. A run without a window shows nothing,
/// which is what every member does by itself.
/// </summary>
public interface IBattleView
{
    /// <summary>An enemy is locked, so that shots go to him.</summary>
    bool AllowFire => false;
    /// <summary>An enemy is aimed at, and it is a ship.</summary>
    bool IsEnemyShipLocked => false;
    /// <summary>A mate is aimed at.</summary>
    bool isFriendlyFire => false;
    /// <summary>The player is turning the view: the aim may leave its enemy for another.</summary>
    bool isDragMoved { set { } }
    /// <summary>Hides the marks of points and payload.</summary>
    bool hideFooth { set { } }

    /// <summary>Fires all main mounts that were ordered to; null when none was ready, and why.</summary>
    List<PB_TN_FireCmd>? Shoot(PhysicsShipObj ship, out FireRef refuse)
    {
        refuse = FireRef.NONE;
        return null;
    }

    List<PB_TN_FireCmd>? ShootSecondary(PhysicsShipObj ship, out FireRef refuse, out bool isOutOfRange)
    {
        (refuse, isOutOfRange) = (FireRef.NONE, false);
        return null;
    }
    float GetFireDistance(PhysicsShipObj ship) => 0;
    /// <summary>Whether an enemy lies in the lane ahead in which aircraft drop their bombs.</summary>
    bool AABBCastTarget(PhysicsShipObj ship, bool isNear) => false;

    void AddPlayer(PhysicsShipObj ship) { }
    void RemovePlayer(uint id) { }
    /// <summary>Forgets a ship that is to stay as it is.</summary>
    void RemoveShipById(uint id) { }
    void ActivePlayer(PhysicsShipObj ship, List<PB_TN_FireReload> reloads) { }
    void AddBullet(PB_TN_FireCmd cmd, PhysicsShipObj ship, float delay) { }
    void AddTorpedoObj(PhysicsTorpedoObj torpedo, Vector2 pos, float ang, PhysicsShipObj ship) { }
    void RemoveTorpedo(uint id) { }
    void AddPlaneObj(PhysicsPlaneObj plane) { }
    void HandlePlaneState(PB_TN_SC_PlaneState state, PhysicsPlaneObj plane) { }
    void AddProp(PB_TN_SC_PropInfo prop) { }
    void RemoveProp(uint id, PhysicsShipObj? picker) { }
    void AddFoothold(FootholdObj point) { }
    void AddAssaultPoint(AssaultPointObj point) { }
    void AddAirportMode(AirportModeObj airports) { }
    void InitPayload(PhysicsPayloadObj payload) { }
    /// <summary>A ship drops depth charges.</summary>
    void TouchOffAntisubmarine(uint id) { }
    /// <summary>The payload fires at a ship.</summary>
    void AddPayloadBullet(uint id) { }
    /// <summary>The servers tell whom a weapon has struck: once as the word comes in, and once in the frame that it is meant for.</summary>
    void Strike(PB_TN_SC_Explosion told, bool isPlayed) { }
    void TargetMark(PB_TN_SC_Explosion explosion) { }
    void UpdateBurn(PB_TN_SC_Explosion explosion) { }
    void AddExplosion(PB_TN_SC_Explosion explosion, bool self, float height) { }
    bool TestSelfExplosionPoint(float x, float y, TEAM_TYPE team) => false;

    /// <summary>Once a frame, after the simulation.</summary>
    void Update() { }
    /// <summary>Once a frame, after the camera.</summary>
    void UpdateUI() { }

    /// <summary>Keeps the aim frame hidden. Otherwise it shows while the own ship can aim.</summary>
    void SetLockUI(bool closed) { }
    void StopWarnings() { }
    void SetGamelOver() { }
    /// <summary>Takes falling bombs and aircraft away before they reach the sea.</summary>
    void ClearEffects() { }
}

/// <summary>The player's hands on the ship.</summary>
public interface IBattleControls
{
    bool pause { set { } }
    void Init(IBattleView view, PhysicsShipObj ownShip) { }
    /// <summary>The steering of this step, with the aim in whole steps.</summary>
    PB_TN_UserCmd? GetUserCmd(PhysicsShipObj ship, float viewAng) => null;
    /// <summary>How far the view was dragged since the last frame: 1000 turn it by an eighth of a circle.</summary>
    float GetCameraViewMove(float dt) => 0;
    void Reset() { }
    /// <summary>Shows all controls, or takes them away.</summary>
    void SetJoyStickEnable(bool enabled) { }
    /// <summary>Binds the heat bar to the own ship's secondary guns and cools them.</summary>
    void SetSubGun(PhysicsShipObj ownShip) { }
    void InitArrowSpeed(float speed, float top) { }
    void UpdateHelm(float speed, float top) { }
    /// <summary>Which weapons are ready, and how much air is left.</summary>
    void ShowWeaponsAndAir() { }
    /// <summary>Marks the button of a weapon that would hit somebody now.</summary>
    void CheckSpecialSkillCanHit(string skill, bool canHit) { }
    /// <summary>Land lies ahead: whoever has won few battles yet is told to turn.</summary>
    void ShowTouchHint() { }
    void DisTouchHint() { }
}

public interface IBattleCamera
{
    /// <summary>Where the view looks, in radians clockwise; any number of turns.</summary>
    float curRotAngle => 0;
    float targetRotAngle => 0;
    void Follow(PhysicsShipObj ownShip) { }
    void RefreshCam(float rotAngle, float velLerp, float specialHeight) { }
    /// <summary>Keeps out of other ships while nothing else moves the view.</summary>
    void ClearHulls() { }
    void UpdateCameraGray(bool isGray) { }
    void SetBlurFx(bool blurred) { }
    void SetGameOver() { }
    void ActiveCamera(bool active) { }

    float replayHeight { set { } }
    Vector2 Position => default;
    Vector2 GetCameraPlaneForward() => default;
    Vector2 GetCameraPlaneRight() => default;
    void RefreshReplayCamera(Vector2 pos) { }
    /// <summary>Hears the battle from the sea below the camera.</summary>
    void ListenFromAbove() { }
}
