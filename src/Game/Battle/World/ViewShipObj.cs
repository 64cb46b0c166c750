using Tessarn.Game.Battle.Marks;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.World;

/// <summary>A ship as the player sees it. It follows its simulated twin smoothly, dives with it, and sinks in its own time.</summary>
public sealed partial class ViewShipObj : BaseObject, IViewShip
{
    /// <summary>Simulated depth that is one unit in the scene.</summary>
    const float DepthScale = 7.2f;
    /// <summary>The swell is livelier than the sea that the ships are simulated on.</summary>
    const float RockPace = 3;

    public readonly PhysicsShipObj phyShip;
    public readonly Transform shipTrans;
    public readonly bool isPlayer;
    public readonly List<CannonObject> cannon = [];
    public readonly ShipUI? shipUI;
    /// <summary>A carrier's deck.</summary>
    public readonly Runway? runway;
    readonly ShipBody body;
    SubGunObject? subGun;
    bool isDeadShip, diveEffectHasOpen;
    SceneObject? bornFx;
    Vector3 posVector, rotVector;
    /// <summary>x, y and heading that follow from the simulation, and how far aside of them the ship is shown.</summary>
    Vector3 track;
    Vector2 aside;
    float pace;
    float diveDepth, diveSmoothCount, diveSmoothTime, diveSmoothDis;

    public DiveAction currentDiveAction { get; set; } = DiveAction.NONE;
    public DiveStatus currentDiveStatus => phyShip.diveStatus;
    public SubGunObject? SubGun => subGun;

    public ViewShipObj(PhysicsShipObj pShip, TEAM_TYPE selfTeamId)
    {
        (phyShip, isPlayer, id, state) = (pShip, pShip.isPlayer, pShip.id, ObjectState.READY);
        pShip.viewObj = this;
        var isFriend = pShip.team == selfTeamId;
        body = ShipBody.Build(pShip.property.basePro, isPlayer, FindParent()?.Transform);
        shipTrans = body.Transform;
        body.Object.Active = false;
        foreach (var gun in pShip.property.cannons) AddMount(gun);

        shipUI = isPlayer ? MakeOwnPlate() : MakePlate(isFriend);
        shipUI?.SetShipObj(this);
        shipUI?.SetActive(false);
        shipUI?.SetName(pShip.property.nickName, isFriend, isPlayer);
        shipUI?.Reset(pShip.GetMaxHp(), pShip.GetMaxHp());
        body.ShowSide(isFriend);
        body.ShowFlag(pShip.property.country);
        if (ShipProperty.CheckHasPlaneSkill(pShip.property.basePro.weapon)) runway = new(pShip.property.basePro, shipTrans, SideColors.Of(isFriend));
        lastHp = pShip.GetMaxHp();
    }

    public static ShipUIMag? Plates => FindParent()?.Get<ShipUIMag>();

    static SceneObject? FindParent()
    {
        var found = Stage.Current.Find("ShipObjects");
        if (found == null) Outlog.Warn("the ship parent [ShipObjects] is not find");
        else if (found.Get<ShipUIMag>() == null) Outlog.Warn("the ship parent [ShipUIMag] is not find");
        return found;
    }

    void AddMount(CannonProperty gun)
    {
        if (shipTrans.Find(gun.name) is not { } mount) return;
        var made = new CannonObject(this, mount, gun);
        if (made.IsSubGun()) made.subGun = subGun ??= new(this);
        cannon.Add(made);
    }

    ShipUI? MakeOwnPlate()
    {
        var edge = Stage.Current.Find("UI Root")?.Transform.Find("UIPanel/BottomCenter");
        if (ResourceLoader.CreateAndInitObject(ResourceLoader.UI_PATH + "PlayerUI", edge)?.Get<ShipUI>() is not { } plate) return null;
        (plate as IOwnPlate)?.Init(cannon, body.AimFan);
        plate.shipName?.SetText(phyShip.property.basePro.name);
        if (plate.typeLogo != null) plate.typeLogo.SpriteName = phyShip.property.basePro.ship_type;
        plate.SetLevelIcon(phyShip.property.shipId, phyShip.property.shipLv);
        return plate;
    }

    ShipUI? MakePlate(bool isFriend)
    {
        if (ResourceLoader.CreateAndInitObject(ResourceLoader.UI_PATH + "ShipUI", shipTrans)?.Get<ShipUI>() is not { } plate) return null;
        var ship = phyShip.property;
        if (ShipOutsideDB.shipOutside is { } table && ship.shipId < table.shipsBase.Count)
            plate.SetLogoType(table.shipsCategory[table.shipsBase[ship.shipId].category].img, ship.basePro.name, isFriend);
        plate.SetLevelIcon(ship.shipId, ship.shipLv);
        Plates?.AddWorldUI(shipTrans, plate);
        return plate;
    }

    public PB_TN_SC_CrewData CrewData => phyShip.property.crewData;
    public float GetCrewSubgunReload() => CrewData.subgun_reload;
    public float GetCaptainCrewAddition() => phyShip.GetCaptainCrewAddition();
    public float GetLength() => phyShip.property.size.Y;
    public float GetWidth() => phyShip.property.size.X;
    public Vector2 GetPos() => new(shipTrans.Position.X, shipTrans.Position.Z);

    /// <summary>Where a place of the simulation lies on the hull that is seen, at the height of its deck.</summary>
    public Vector3 DeckAt(Vector2 place)
    {
        var off = Geometry.Turned(place - phyShip.GetPos(), phyShip.GetRotation());
        return shipTrans.ToWorld(new(off.X, GetLength() * (runway == null ? 0.035f : 0.07f), off.Y));
    }

    /// <summary>With which it carries along what burns on it. A sinking ship has stopped.</summary>
    public Vector3 Speed => !IsDead() && phyShip.box2d.GetLinearVelocity() is var speed ? new(speed.X, 0, speed.Y) : Vector3.Zero;

    public bool IsDead() => state is ObjectState.SHIPDOWN or ObjectState.DEAD;
    public float GetViewDepth() => diveDepth / DepthScale;
    public float GetOxygenProgress() => phyShip.GetMaxOxygenByFrame() is > 0 and var most ? (float)phyShip.oxygenFrames / most : 0;
    public bool CheckHasCannonSkill() => phyShip.HasSkill(ShipDB.SKILL_CANNON);
    public bool CheckHasSubSkill() => phyShip.HasSkill(ShipDB.SKILL_SUB);
    /// <summary>Has weapons that need a target, and can use them where it is.</summary>
    public bool CanAim => (CheckHasCannonSkill() || CheckHasSubSkill()) && phyShip.IsAtSurface;

    public void SetShipUI(bool shown) => shipUI?.SetActive(shown);
    /// <summary>Whether an enemy lies on the way of aircraft that fly far: the fan on the water shows it.</summary>
    public void TargetedUI(bool targeted) => shipUI?.TargetedUI(targeted);
    public void AimTargetedUI(bool fire, bool near) => shipUI?.AimTargetUI(fire, near);
    /// <summary>Whether this is the player's target: its plate comes first.</summary>
    public void SetUIFront(bool front) => shipUI?.SetUIFront(front);
    public void Hide() => body.Object.Active = false;

    /// <summary>Once a frame while the ship is in play: turrets, plate and wounds.</summary>
    /// <param name="aim">The bearing in degrees at which the guns aim, as <paramref name="torpedoAim"/> is that of the torpedoes.</param>
    public void UpdateUI(int hp, Camera cam, float aim, float torpedoAim, bool needShow)
    {
        if (IsHighQuality || isPlayer) AimMounts(aim, torpedoAim);
        var (most, level) = (phyShip.GetMaxHp(), phyShip.GetCaptainLevel());
        if (shipUI is IOwnPlate own)
        {
            own.Refresh(hp, most, level, phyShip.GetCaptainExpPercent(), cam, needShow, phyShip.HasSkill(ShipDB.SKILL_TORPEDO));
        }
        else shipUI?.Refresh(hp, most, level, needShow);
        ShowWounds(hp, most);
    }

    /// <summary>Moves the model to where its twin is by now. Once it sinks it no longer follows.</summary>
    public void UpdateShipTrans()
    {
        body.SetEmit(phyShip.box2d.GetLinearVelocity().LengthSquared() > 0.5f && !IsDead(), phyShip.GetVelLerp());
        if (IsDead()) return;
        runway?.aircraftCtrl.UpdateFighter(Stage.Current.Clock.Delta);
        var before = track;
        track = MathSP.SmoothPosRotFrame(phyShip.shipPosQueue, track, ref smoothCount, ref smoothTime, ref smoothPRdis, phyShip.property.nickName);
        SmoothCorrection(new(track.X - before.X, track.Y - before.Y), Stage.Current.Clock.Delta);
        if (phyShip.CheckHasDiveSkill())
        {
            FollowDive();
            diveDepth = MathSP.SmoothDisFrame(phyShip.diveQueue, diveDepth, ref diveSmoothCount, ref diveSmoothTime, ref diveSmoothDis);
        }
        else diveDepth = 0;
        var rock = phyShip.GetRockPos(false, RockPace * Stage.Current.Clock.Delta);
        // The waves that are seen lift the hull already.
        posVector = new(track.X + aside.X, -diveDepth / DepthScale, track.Y + aside.Y);
        rotVector = new(rock.X, MathSP.RadianToDegree(track.Z), rock.Y);
        body.Lie(posVector, rotVector, GetViewDepth());
    }

    /// <summary>
    /// Beyond the end of sight nothing is seen of a ship, but what is aimed at stays whole, and its edge shines where it would be lost
    /// against a shore.
    /// </summary>
    public void FadeWith(float distance, bool isTarget)
    {
        const float lastShare = 0.03f, edgeFrom = 100, edgeWhole = 180;
        var presence = isTarget ? 1 : Math.Clamp((1 - distance / GameConfig.LockDis) / lastShare, 0, 1);
        body.SetPresence(presence);
        body.ShowEdge(isTarget ? Noise.Step(edgeFrom, edgeWhole, distance) : 0);
        if (runway != null) runway.runwayTrans.Object.Active = presence > 0;
    }

    /// <summary>When the server puts a ship right, its picture does not jump: it stays aside and makes up for it bit by bit.</summary>
    void SmoothCorrection(Vector2 step, float elapsed)
    {
        const float braking = 5, slowest = 2, fastest = 1.6f, catchUp = 1, nobodyGlidesSoFar = 30;
        pace = MathF.Max(MathF.Max(phyShip.GetLinearSpeed(), slowest), pace * (1 - MathF.Min(1, braking * elapsed)));
        var move = step - aside * MathF.Min(1, catchUp * elapsed);
        var (length, most) = (move.Length(), pace * fastest * elapsed);
        if (length > most) move *= most / length;
        aside += move - step;
        if (aside.Length() > nobodyGlidesSoFar) aside = Vector2.Zero;
    }

    /// <summary>The sea foams where she leaves it, and when a third of the way up lies behind her.</summary>
    void FollowDive()
    {
        const float rising = PhysicsShipObj.DIVE_DOWN_LIMIT * 2 / 3;
        if (currentDiveStatus == DiveStatus.UP_PROGRESS && diveDepth is > rising - 1 and <= rising) body.Restart("SubmarineDiveUp");
        if (currentDiveStatus != DiveStatus.DOWN_PROGRESS) return;
        if (diveDepth <= PhysicsShipObj.DIVE_UP_LIMIT) body.Restart("SubmarineDive");
        StopSkillEvent(ShipDB.SKILL_SUB);
    }

    public void SetDiveEffect(float speed)
    {
        if (speed == 0) return;
        diveDepth = phyShip.diveDepth;
        if (!isPlayer) return;
        if (currentDiveStatus == DiveStatus.DOWN_PROGRESS) AudioTools.Instance.PlaySE("SubmarineDive");
        if (currentDiveStatus == DiveStatus.UP_PROGRESS) AudioTools.Instance.PlaySE("SubmarineDiveUp");
    }

    /// <summary>A submarine that is seen under water shows its outline and its plate; one that is not shows neither.</summary>
    public void ShowDiveEffect(bool isVisiable)
    {
        var looksSubmerged = isVisiable ? currentDiveStatus != DiveStatus.CAN_DOWN
            : currentDiveStatus is DiveStatus.UP_PROGRESS or DiveStatus.DOWN_PROGRESS or DiveStatus.NONE;
        if (looksSubmerged != diveEffectHasOpen) body.Materials.SwitchSubRender(diveEffectHasOpen = looksSubmerged);
        if (isVisiable || currentDiveStatus == DiveStatus.UP_PROGRESS) SetShipUI(true);
        else if (currentDiveStatus == DiveStatus.CAN_UP) SetShipUI(false);
    }

    /// <summary>Brings the ship into play, with what the server says is still reloading, or takes it out.</summary>
    public void SetActive(bool b, List<PB_TN_FireReload>? reloads = null)
    {
        if (b)
        {
            foreach (var reload in reloads ?? [])
                if (GetCannonById((int)reload.gun_id) is { } gun) gun.SetCD(gun.IsSubGun() ? 0 : (int)reload.reload);
            body.Object.Active = true;
            SetShipUI(true);
            state = ObjectState.ALIVE;
        }
        else
        {
            foreach (var gun in cannon) gun.ResetCd();
            body.Object.Active = false;
            (offsetY, downTime) = (0, 0);
        }
        if (phyShip.CheckHasDiveSkill()) diveDepth = phyShip.diveDepth;
    }

    /// <summary>Puts the ship back to where it returns.</summary>
    /// <param name="ang">Radians, clockwise.</param>
    public void ResetShipTrans1(Vector2 pos, float ang)
    {
        GiveBackEffects();
        body.Burning.StopBurn();
        isBurnFire = false;
        phyShip.GetRockPos(true);
        (posVector, rotVector) = (new(pos.X, 0, pos.Y), new(0, MathSP.RadianToDegree(ang), 0));
        (shipTrans.Position, shipTrans.EulerAngles) = (posVector, rotVector);
        subGun?.ResetSubGun();
        runway?.aircraftCtrl.Reset();
        (smoothCount, smoothTime, smoothPRdis) = (0, 0, Vector3.Zero);
        (track, aside) = (new(pos, ang), Vector2.Zero);
        shipUI?.Reset(phyShip.GetMaxHp(), phyShip.GetCurrentHp());
        if (!isDeadShip || GameCore.Instance.pd is not { IsNewcomer: false }) return;
        isDeadShip = false;
        ShowReturn();
    }

    void ShowReturn()
    {
        if (bornFx.IsAlive())
        {
            bornFx.Restart();
            return;
        }
        bornFx = PrefabManager.instance?.Create("ShipBornFx", shipTrans);
        if (bornFx == null) return;
        var size = phyShip.property.size;
        (bornFx.Transform.LocalPosition, bornFx.Transform.LocalScale) = (new(0, 2, 0), new(size.X * 0.1f, 1, size.Y * 0.1f));
    }

    /// <summary>The tutorial takes away the weapon that it isn't about.</summary>
    /// <param name="expName">The type that the ship goes without; empty for none.</param>
    public void SetGuideUI(string expName)
    {
        cannon.Clear();
        foreach (var gun in phyShip.property.cannons)
            if (expName == "" || gun.type == ShipDB.GUN_SUB || gun.type != ShipDB.GUN_ANTIAIR && gun.type != expName) AddMount(gun);
        (shipUI as IOwnPlate)?.Init(cannon, body.AimFan);
    }

    public string GetTorpedoFarwardWarnTip()
    {
        var tubes = phyShip.property.cannons.Where(static gun => gun.type == ShipDB.GUN_TORPEDO && gun.range.Count > 0);
        var arcs = tubes.Select(static gun => gun.range[0]).ToHashSet();
        if (arcs.Contains(90) || !arcs.Contains(0)) return "Torpedo is launched from the side";
        return arcs.Contains(180) ? "Torpedo has to be launched from the front or behind" : "Torpedo has to be launched from the front";
    }

    public void Destroy()
    {
        SetActive(false);
        state = ObjectState.DEAD;
        GiveBackEffects();
        body.Object.Destroy();
        if (isPlayer && shipUI.IsAlive()) shipUI.Object.Destroy();
    }
}
