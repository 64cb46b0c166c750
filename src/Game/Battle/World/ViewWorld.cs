/*
 * Keeps the visible twins in step with the simulation in RemoteWorld. Calls such as AddPlayer,
 * AddTorpedoObj and RemovePlayer change the lists as things come and go. Update moves the twins
 * on, then chooses the target and refreshes shells, warnings and mode marks, while UpdateUI places
 * the aim frame and the ship plates from that target. A ship stands in both ships and targets, so
 * both lists must change together. The constructor needs the player's ship among world.ships,
 * since AddPlayer alone sets selfShip here and it is used without a null test.
 */
using Tessarn.Game.Battle.Marks;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Ui;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.World;

/// <summary>
/// The battle in the scene. For everything that is simulated it holds a twin that the player sees, made and removed as the
/// session reports it and moved on once a frame.
/// </summary>
public sealed partial class ViewWorld : GameWorld<ViewShipObj>, IBattleView
{
    readonly RemoteWorld world;
    readonly TEAM_TYPE selfTeamId;
    readonly Camera camera;
    readonly CameraFllow follow;
    readonly ISceneHud hud;
    readonly List<Ballistic> bullet = [];
    readonly List<ViewTorpedoObj> torpedosObj = [];
    readonly List<ViewFoothold> viewFootholds = [];
    /// <summary>Whatever can be aimed at: the ships, and airports where there are some.</summary>
    readonly List<TargetableObj> targets = [];
    ViewPayloadObj? payload;
    AirportModeObj? airportMode;
    ViewShipObj selfShip = null!;
    bool isGameOver;

    public bool isDragMoved { get; set; }
    public bool hideFooth { get; set; } = true;

    public ViewWorld(RemoteWorld world, CameraFllow follow, ISceneHud hud)
    {
        (this.world, selfTeamId, this.follow, this.hud) = (world, world.selfShip.team, follow, hud);
        camera = follow.Object.Get<Camera>()!;
        targetFrame = UISys.CreateT<TargetFrameUI>("TargetFrame");
        targetFrame?.Init();
        foreach (var ship in world.ships) AddPlayer(ship);
        lastScrPos = ScreenMiddle;
    }

    public ShipUI? OwnPlate => selfShip.shipUI;

    Vector3 ScreenMiddle => new(Display.Width * 0.5f, Display.Height * 0.5f, 0);
    static Display Display => Stage.Current.Display;
    static float DeltaTime => Stage.Current.Clock.Delta;

    public ViewShipObj? GetShipById(uint id) => ships.Find(ship => ship.id == id);
    /// <summary>
    /// Null when the ship has no twin, which callers take as a reason to pass it over.
    /// </summary>
    static ViewShipObj? Seen(PhysicsShipObj ship) => ship.viewObj as ViewShipObj;

    public void AddPlayer(PhysicsShipObj ship)
    {
        var seen = new ViewShipObj(ship, selfTeamId);
        ships.Add(seen);
        targets.Add(ship);
        if (ship.isPlayer) selfShip = seen;
    }

    /// <summary>
    /// Clearing viewObj makes Seen answer null for this ship, and KeepTarget then drops it if it
    /// was the target.
    /// </summary>
    public void RemovePlayer(uint id)
    {
        if (GetShipById(id) is { } gone)
        {
            gone.Destroy();
            gone.phyShip.viewObj = null;
            ships.Remove(gone);
        }
        else Outlog.Debug("view world removeplayer  not find id = " + id);
        // Runs even when no twin was found. The type test spares an airport that bears the same
        // id.
        targets.RemoveAll(it => it is PhysicsShipObj && it.id == id);
    }

    /// <summary>
    /// Takes the entries out of both lists but, unlike RemovePlayer, neither destroys the twin nor
    /// clears viewObj. The local target is an index that hides the field of that name.
    /// </summary>
    public void RemoveShipById(uint id)
    {
        if (ships.FindIndex(ship => ship.id == id) is >= 0 and var seen) ships.RemoveAt(seen);
        if (targets.FindIndex(it => it.id == id) is >= 0 and var target) targets.RemoveAt(target);
    }

    /// <summary>A ship comes into play where its twin is. Of one that is sunk, the player sees the place.</summary>
    public void ActivePlayer(PhysicsShipObj ship, List<PB_TN_FireReload> reloads)
    {
        if (Seen(ship) is not { } seen) return;
        // Switched off first and on again only for a living ship, so a sunk one is put in its
        // place but stays inactive.
        seen.SetActive(false);
        seen.ResetShipTrans1(ship.GetPos(), ship.GetRotation());
        if (!ship.IsDead()) seen.SetActive(true, reloads);
        if (!ship.isPlayer) return;
        follow.ResetCamera(ship.GetRotation(), seen.GetLength(), ship.property.basePro.height);
        // The camera goes to a sunk own ship too, but the aim is set up anew only for a living
        // one.
        if (ship.IsDead()) return;
        // UpdateAimTarget smooths from lastScrPos, so without this the frame would glide in from
        // where it last stood.
        lastScrPos = ScreenMiddle;
        targetFrame?.SetPosition(lastScrPos);
        ShowAim();
        targetFrame?.ResetTargetFrame();
        target = null;
        targetFrame?.LostTarget();
    }

    public void AddTorpedoObj(PhysicsTorpedoObj torpedo, Vector2 pos, float ang, PhysicsShipObj ship) =>
        torpedosObj.Add(new(torpedo, pos, ang, ship.team == selfTeamId));

    public void RemoveTorpedo(uint id)
    {
        if (torpedosObj.Find(torpedo => torpedo.id == id) is not { } gone) return;
        torpedosObj.Remove(gone);
        gone.Dis();
    }

    public void AddFoothold(FootholdObj point) => viewFootholds.Add(new ViewCapturePoint(point, selfTeamId));
    public void AddAssaultPoint(AssaultPointObj point) => viewFootholds.Add(new ViewAssaultPoint(point, selfTeamId));
    public void InitPayload(PhysicsPayloadObj simulated) => payload = new(simulated, selfTeamId);

    public void Update()
    {
        var ownShip = world.selfShip;
        if (payload != null)
        {
            payload.UpdateEx();
            FireAtAircraft(payload);
        }
        // The loop over targets skips airports before it reaches FireAtAircraft, so they get their
        // turn here.
        if (airportMode is { } airports)
        {
            FireAtAircraft(airports.team1Airport);
            FireAtAircraft(airports.team2Airport);
        }
        foreach (var it in targets)
        {
            // LockShip runs after this loop, so the front mark follows the target chosen in the
            // frame before.
            if (it is AirportObj airport) Seen(airport)?.SetUIFront(target == it);
            if (it is not PhysicsShipObj ship || Seen(ship) is not { } seen) continue;
            UpdateShip(ship, seen);
            FireAtAircraft(seen);
            UpdateScouting(ship, seen);
            seen.SetUIFront(target == it);
        }
        ShowAim();
        LockShip(ownShip);
        UpdateBullets();
        UpdateTorpedosObj(ownShip);
        UpdatePlaneObj(ownShip);
        MoveDestroyer.Refresh(DeltaTime);
        EndShots();
        UpdateModeUI();
    }

    void UpdateBullets()
    {
        // A landing shell may send others on their way: those fly from the next frame on.
        for (var i = bullet.Count - 1; i >= 0; i--)
        {
            if (bullet[i].isFiring) { bullet[i].BulletUpdate(DeltaTime); continue; }
            // Counting down keeps removal harmless to the walk: taking out index 1 of 3 shifts
            // only index 2, which has had its turn. A shell that stops firing during BulletUpdate
            // is disposed of on the next frame.
            bullet[i].Dispose();
            bullet.RemoveAt(i);
        }
    }

    void UpdateShip(PhysicsShipObj ship, ViewShipObj seen)
    {
        if (ship.IsDead())
        {
            if (ship.isPlayer && !isGameOver) follow.UpdateCameraGray(true);
            // No return follows, so a sunk ship's twin still gets its place updated and is still
            // faded.
            seen.RunDead();
        }
        seen.UpdateShipTrans();
        if (ship.isPlayer) return;
        // While the own ship is only READY, the others are given distance 0 instead of their
        // distance from Watching.
        var distance = selfShip.state == ObjectState.READY ? 0 : Vector2.Distance(ship.GetPos(), Watching);
        seen.FadeWith(distance, target == ship);
    }

    /// <summary>Submarines show while somebody hears them, and the own one tells when it is heard.</summary>
    void UpdateScouting(PhysicsShipObj ship, ViewShipObj seen)
    {
        if (!ship.CheckHasDiveSkill()) return;
        var isFighting = !ship.IsDead() && !isGameOver;
        if (isFighting) seen.ShowDiveEffect(world.Shows(ship));
        // Called with false as well, once the own ship is dead or the battle over, so that the
        // hint does not stay on.
        if (ship.isPlayer) hud.ShowDetectedHint(isFighting && world.SelfIsDetectedOnDive());
    }

    public void UpdateUI()
    {
        // Must be called each frame even where the bearing is not needed, because it also moves
        // the aim frame. Without a target it answers null, and the camera's heading takes its
        // place: a bearing of 90 with the view at 30 gives the own plate 90 and 30, no target
        // gives 30 and 30.
        var bearing = PlaceAimFrame();
        var view = camera.Transform.EulerAngles.Y;
        foreach (var ship in ships)
        {
            var twin = ship.phyShip;
            if (twin.IsDead() || ship.state != ObjectState.ALIVE) continue;
            if (ship == selfShip) ship.UpdateUI(twin.GetCurrentHp(), camera, bearing ?? view, view, twin.needShowRehp);
            else ship.UpdateUI(twin.GetCurrentHp(), camera, MathSP.RadianToDegree(twin.GetDisplayAngle()), 0, twin.needShowRehp);
        }
    }

    /// <summary>The marks of what is fought for: each battle has only the objects of its own mode.</summary>
    void UpdateModeUI()
    {
        foreach (var mark in viewFootholds) mark.Update(MarksMayShow, selfShip.GetPos(), camera);
        EndPointsWithoutRing();
        UpdateEscort();
    }

    /// <summary>Whoever takes a point's ring away ends the point, in the simulation too.</summary>
    void EndPointsWithoutRing()
    {
        // The flag is written anew from the mark before RemoveAll reads it. Assault points are
        // passed over, and the mark itself stays in viewFootholds.
        foreach (var mark in viewFootholds) if (mark is ViewCapturePoint { point: var point }) point.isRemoving = mark.isEmptyTF();
        world.foothodObjs.RemoveAll(static point => point.isRemoving);
    }

    bool MarksMayShow => !hideFooth && !isGameOver && !selfShip.IsDead();

    void UpdateEscort()
    {
        if (payload == null || payload.isEmptyTF()) return;
        // Exactly on the radius counts as far, so the mark shows there and goes once the ship is
        // inside.
        var isFar = Vector2.Distance(payload.GetPos(), selfShip.GetPos()) >= PhysicsPayloadObj.EscortRadius;
        payload.UpdateUIEscort(MarksMayShow && isFar, camera);
    }

    /// <summary>A fire button was pressed.</summary>
    public void DealSkillEvent(string skill) => selfShip.SkillEvent(skill, text => hud.ShowMsgHint(text, false));
    public void DealStopSkillEvent(string skill) => selfShip.StopSkillEvent(skill);

    public void StopWarnings()
    {
        StopTorpedoWarning();
        SetPlaneWarning();
    }

    public void SetGamelOver()
    {
        // Set before ShowAim, which reads it to hide the aim frame; MarksMayShow reads it too, so
        // later updates do not bring the marks back.
        isGameOver = true;
        ShowAim();
        foreach (var ship in ships) ship.SetShipUI(false);
        foreach (var mark in viewFootholds) mark.Hide();
        foreach (var it in targets) if (it is AirportObj airport) Seen(airport)?.Hide();
        payload?.Hide();
    }

    public void ClearEffects() => MoveDestroyer.Clear();
}
