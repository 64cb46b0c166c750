using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Marks;
using Tessarn.Game.Battle.Session;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.World;

/// <summary>Whom the own ship aims at, and where its shells go.</summary>
partial class ViewWorld
{
    const float attackRange = 1000, lasttargetLostCount = 0.3f;
    /// <summary>Half sizes of the windows in which targets are kept and sought, as shares of the screen.</summary>
    static readonly Vector2 targetHalfSize = new(0.5f), screenScanHalfSize = new(0.3f, 0.5f);

    readonly TargetFrameUI? targetFrame;
    TargetableObj? target;
    bool isTargeted, closeLockUI, lastTargetRemain;
    float toTargetDis;
    Vector2 lastTargetPos;
    double lastTargetLostTime;
    Vector3 lastScrPos, aimVel;
    float stVel, curSmoothTime = 0.5f;

    public bool AllowFire => targetFrame?.lockShip == true;
    public bool anyEnemyLock => target != null && target.team != selfTeamId;
    public bool IsEnemyShipLocked => anyEnemyLock && target is PhysicsShipObj;
    public bool isFriendlyFire => target != null && target.team == selfTeamId;

    /// <summary>The aim frame shows while the own ship can aim.</summary>
    void ShowAim()
    {
        if (targetFrame.IsAlive()) targetFrame.Object.Active = !closeLockUI && !isGameOver && !selfShip.phyShip.IsDead() && selfShip.CanAim;
    }

    public void SetLockUI(bool closed)
    {
        closeLockUI = closed;
        ShowAim();
    }

    void LockShip(PhysicsShipObj own)
    {
        if (own.state != ObjectState.ALIVE)
        {
            target = null;
            return;
        }
        if (own.HasSkill(ShipDB.SKILL_PLANE_FAR)) selfShip.TargetedUI(AABBCastTarget(own, false));
        if (!selfShip.CanAim)
        {
            target = null;
            return;
        }
        if (target == null || isFriendlyFire || isDragMoved) SeekTarget(own);
        lastTargetRemain &= Stage.Current.Clock.Time - lastTargetLostTime <= lasttargetLostCount;
        KeepTarget(own);
        toTargetDis = target != null
            ? MathF.Min(own.property.maxAttackRange, Vector2.Distance(target.GetPos(), own.GetPos()))
            : MathF.Min(own.property.defaultAttackRange, FreeWay(own));
    }

    /// <summary>While the view stands still, an enemy is never exchanged for another.</summary>
    void SeekTarget(PhysicsShipObj own)
    {
        var found = AlongView(own);
        if (found == null || found.team == selfTeamId || !IsInReach(own, found)) found = ScreenScanShip(own);
        if (found == null) return;
        var keepsEnemy = anyEnemyLock && (!isDragMoved || found.team == selfTeamId || found.id == target!.id);
        if (keepsEnemy) return;
        target = found;
        if (found.team != selfTeamId) lastTargetRemain = false;
    }

    void KeepTarget(PhysicsShipObj own)
    {
        isTargeted = false;
        if (target == null)
        {
            targetFrame?.LostTarget();
            return;
        }
        var isSeen = target.validTarget && target is not PhysicsShipObj { viewObj: null } && OnScreen(target.GetPos(), targetHalfSize, out _);
        if (!isSeen || !IsInReach(own, target) || IsBlocked(own.GetPos(), target.GetPos(), null))
        {
            // A shot that leaves just now still goes where the enemy was.
            if (anyEnemyLock) (lastTargetPos, lastTargetRemain, lastTargetLostTime) = (target.GetPos(), true, Stage.Current.Clock.Time);
            target = null;
            return;
        }
        isTargeted = true;
        if (anyEnemyLock) targetFrame?.FindTarget(); else targetFrame?.LostTarget();
    }

    static bool IsInReach(PhysicsShipObj own, TargetableObj it) => Vector2.Distance(it.GetPos(), own.GetPos()) <= GameConfig.LockDis;

    static Vector2 Way(float angle) { var (sin, cos) = MathF.SinCos(angle); return new(sin, cos); }

    /// <summary>The nearest enemy on the line along which the ship looks, unless land is before it.</summary>
    TargetableObj? AlongView(PhysicsShipObj own) => XBox2D.FirstOn(own.GetPos(), own.GetPos() + Way(own.GetDisplayAngle()) * GameConfig.LockDis,
        hit => hit.Tag == XBox2D.NORMAL_WALL_DEF || hit.Owner is TargetableObj it && IsMark(it))?.Owner as TargetableObj;

    /// <summary>An enemy who can be aimed at.</summary>
    bool IsMark(TargetableObj it)
    {
        if (it.team == selfTeamId) return false;
        return it is not PhysicsShipObj ship || !ship.IsDead() && !ship.IsSubmerged && ship.viewObj != null;
    }

    /// <summary>The enemy on screen that is nearest to the middle, from side to side.</summary>
    PhysicsShipObj? ScreenScanShip(PhysicsShipObj own)
    {
        PhysicsShipObj? best = null;
        var least = float.MaxValue;
        foreach (var seen in ships)
        {
            var ship = seen.phyShip;
            if (!IsMark(ship) || !IsInReach(own, ship) || !OnScreen(ship.GetPos(), screenScanHalfSize, out var aside)) continue;
            if (aside >= least || IsBlocked(own.GetPos(), ship.GetPos(), ship)) continue;
            (best, least) = (ship, aside);
        }
        return best;
    }

    /// <summary>Whether a place is seen within a window around the middle.</summary>
    bool OnScreen(Vector2 place, Vector2 halfSize, out float aside)
    {
        var at = camera.WorldToViewport(new(place.X, 0, place.Y));
        aside = MathF.Abs(at.X - 0.5f);
        return at.Z > 0 && at.X is >= 0 and <= 1 && at.Y is >= 0 and <= 1 && aside <= halfSize.X && MathF.Abs(at.Y - 0.5f) <= halfSize.Y;
    }

    /// <summary>Whether land lies between, or, when there is somebody to be hit, another enemy.</summary>
    bool IsBlocked(Vector2 from, Vector2 to, PhysicsShipObj? other) => XBox2D.FirstOn(from, to, hit => hit.Tag == XBox2D.NORMAL_WALL_DEF
        || other != null && hit.Owner is PhysicsShipObj ship && !ship.IsDead() && ship.team != selfTeamId && ship.id != other.id) != null;

    /// <summary>How far the view goes over open water.</summary>
    float FreeWay(PhysicsShipObj own)
    {
        var reach = own.property.maxAttackRange;
        var end = own.GetPos() + follow.GetCameraPlaneForward() * reach;
        return reach * XBox2D.FreeShare(own.GetPos(), end, static hit => hit.Tag is XBox2D.NORMAL_WALL_DEF or XBox2D.LOW_WALL_DEF);
    }

    public bool AABBCastTarget(PhysicsShipObj ship, bool isNear) =>
        HasEnemyOn(ship, Way(ship.GetDisplayAngle()), isNear ? GameConfig.flyNearDis : GameConfig.flyFarDis);

    bool HasEnemyOn(PhysicsShipObj ship, Vector2 way, float reach)
    {
        foreach (var it in targets)
        {
            if (it.team == ship.team || !it.validTarget) continue;
            var to = it.GetPos() - ship.GetPos();
            var along = Vector2.Dot(to, way);
            var radius = it is PhysicsShipObj enemy ? MathF.Max(enemy.property.size.X, enemy.property.size.Y) : AirportObj.HIT_CIRCLE;
            if (along >= 0 && along <= reach && MathF.Abs(to.X * way.Y - to.Y * way.X) <= radius) return true;
        }
        return false;
    }

    /// <summary>Where a shot must go to meet the target; loose aims stay short of it. While the own ship moves, all others are held still.</summary>
    Vector2 GetForecastTargetDelta(TargetableObj it, PhysicsShipObj own)
    {
        var (velocity, to, speed) = (it.box2d.GetTempLinearVel(), it.GetPos() - own.GetPos(), own.property.bulletSpeedX);
        var faster = speed * speed - velocity.LengthSquared();
        if (faster <= 0) return Vector2.Zero;
        var approach = -2 * Vector2.Dot(velocity, to);
        var root = 4 * faster * to.LengthSquared() + approach * approach;
        var time = root >= 0 ? MathF.Max((MathF.Sqrt(root) - approach) / (2 * faster), 0) : 0;
        // The target is seen where it was some frames ago, and sails on until the server hears of the shot.
        return velocity * (time * Lock + SyncManager.Instance.GetLagFrames() * XBox2D.DT);
    }

    float Lock => GameConfig.DEBUG_TARGET_MODE || targetFrame == null ? 1 : targetFrame.GetTrueLerp();

    Vector2? AimPoint(PhysicsShipObj own)
    {
        if (lastTargetRemain) return lastTargetPos;
        return target != null ? target.GetPos() + GetForecastTargetDelta(target, own) : null;
    }

    public float GetFireDistance(PhysicsShipObj ship) => AimPoint(ship) is { } point ? Vector2.Distance(point, ship.GetPos()) : toTargetDis;

    Vector2 FirePoint(PhysicsShipObj ship) => AimPoint(ship) ?? ship.GetPos() + Way(follow.curRotAngle) * toTargetDis;

    public List<PB_TN_FireCmd>? Shoot(PhysicsShipObj ship, out FireRef refuse)
    {
        var (widest, closest) = ship.property.basePro.ship_type switch
        {
            ShipDB.CRUISER => (8.8f, 7.2f),
            ShipDB.BATTLESHIP => (11f, 9f),
            _ => (6.6f, 5.4f),
        };
        var spread = GameConfig.DEBUG_TARGET_MODE ? 0 : float.Lerp(widest, closest, targetFrame?.GetTrueLerp() ?? 0);
        var ready = selfShip.TakeOrders(FirePoint(ship), ship.GetPos(), out refuse, spread, attackRange);
        if (ready.Count == 0) return null;
        var isSalvo = ready.TrueForAll(static fire => !fire.cannon.GunType.IsLaunched);
        if (isSalvo && AllowFire && targetFrame!.GetTrueLerp() >= 1) FlashLock();
        return [.. ready.Select(fire => ViewShipObj.Shoot(fire, ship.GetViewAngle()))];
    }

    public List<PB_TN_FireCmd>? ShootSecondary(PhysicsShipObj ship, out FireRef refuse, out bool isOutOfRange)
    {
        var shots = selfShip.ShootSecondary(FirePoint(ship), out refuse, out isOutOfRange);
        isOutOfRange &= anyEnemyLock;
        return shots;
    }

    /// <summary>A salvo at the top of the pulse is seen to be one.</summary>
    void FlashLock()
    {
        if (ResourceLoader.CreateAndInitObject(ResourceLoader.UI_PATH + "AimHighLight", targetFrame!.Transform) is not { } flash) return;
        if (flash.Get<Sprite>() is { } light) light.Color = targetFrame.anim.Color;
        TweenAlpha.Begin(flash, 1, 0, Easing.EaseOut);
        TweenScale.Begin(flash, 1, new(1.5f), Easing.EaseOut).OnFinished = flash.Destroy;
    }

    /// <summary>Moves the aim to the target, or to where the shells would fall. Answers the target's bearing in degrees.</summary>
    float? PlaceAimFrame()
    {
        var own = selfShip.phyShip;
        if (target is PhysicsShipObj { viewObj: null }) return null;
        if (target != null)
        {
            var place = target is PhysicsShipObj ship ? Seen(ship)!.shipTrans.Position : new Vector3(target.GetPos().X, 0, target.GetPos().Y);
            UpdateAimTarget(camera.WorldToScreen(place));
            return ViewShipObj.GetFireAng(new Vector2(place.X, place.Z) - selfShip.GetPos());
        }
        // Where the view's line is that far from the ship, which lies beside it.
        var (eye, way) = (new Vector2(camera.Transform.Position.X, camera.Transform.Position.Z), follow.GetCameraPlaneForward());
        var toShip = own.GetPos() - eye;
        var (along, aside) = (Vector2.Dot(toShip, way), toShip.X * way.Y - toShip.Y * way.X);
        var point = eye + way * (along + MathF.Sqrt(MathF.Max(toTargetDis * toTargetDis - aside * aside, 0)));
        UpdateAimTarget(camera.WorldToScreen(new(point.X, 0, point.Y)));
        return null;
    }

    void UpdateAimTarget(Vector3 scrPos)
    {
        if (!targetFrame.IsAlive() || !selfShip.CanAim) return;
        curSmoothTime = MathSP.SmoothDamp(curSmoothTime, isTargeted ? 0.1f : 0.5f, ref stVel, 0.5f, DeltaTime);
        var goal = scrPos.Z < 0 ? new(1e6f, 1e6f, 0) : scrPos with { Z = 0 };
        lastScrPos = MathSP.SmoothDamp(lastScrPos, goal, ref aimVel, curSmoothTime, DeltaTime);
        targetFrame.SetPosition(lastScrPos);
    }
}
