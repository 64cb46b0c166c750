using Tessarn.Game.Battle.World.Models;
using Tessarn.Game.Services;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.World;

/// <summary>
/// An aircraft as the player sees it. From the own carrier's deck it rolls off, and lands there again; everywhere else it
/// comes and goes in the air.
/// </summary>
public sealed partial class ViewPlaneObj : BaseObject
{
    const float flyHeightFloat = 2, FallAhead = 10, GrowSeconds = 1, ShrinkSeconds = 0.5f;
    const float FramesPerSecond = GameConfig.PHYSIC_FRAME, FallSeconds = PhysicsPlaneObj.FallFrames / FramesPerSecond;

    readonly Runway runway;
    readonly ExplosionReport expCb;
    readonly Func<Vector2, ExplosionReport> followBomb;
    /// <summary>Low enough to be seen from a bridge between the horizon and the clock.</summary>
    readonly float flyHeight = 11 + Stage.Current.Random.NextSingle() * flyHeightFloat;
    /// <summary>Its place on the deck, while it has one to go back to.</summary>
    FighterSlot? fighter;
    /// <summary>Where it is missed on the deck of somebody else: there it comes and goes in the air.</summary>
    readonly FighterSlot? missing;
    Fighter? model;
    FighterState lastfState;

    public PhysicsPlaneObj pPlane { get; }
    public bool selfTeam { get; }

    public ViewPlaneObj(bool isYou, bool isSelfTeam, PhysicsPlaneObj ppo, Runway pRunway, ExplosionReport cb,
        Func<Vector2, ExplosionReport> followBomb)
    {
        (id, selfTeam, pPlane, runway, expCb, this.followBomb) = (ppo.id, isSelfTeam, ppo, pRunway, cb, followBomb);
        ppo.bomb = Bomb;
        var ready = runway.aircraftCtrl.GetReadyFighter();
        if (isYou) fighter = ready;
        else if ((missing = ready)?.model is { } parked) parked.Object.Active = false;
        model = fighter?.model ?? runway.Borrow();
        if (model == null) return;
        model.Transform.SetParent(null);
        model.ShowMark(true);
        var isAirborne = ppo.cur_fly_frame > 0;
        if (fighter == null || isAirborne)
        {
            model.Transform.Position = ppo.GetCurrentPosition(flyHeight);
            model.Transform.Forward = ppo.GetFighterForward();
        }
        var phase = ppo.fstate switch
        {
            // Whoever has no deck flies through the times of start and landing.
            FighterState.Launch when fighter == null => FighterState.FlyForward,
            FighterState.Land when fighter == null => FighterState.FlyBack,
            var other => other,
        };
        Begin(phase, isAirborne ? ppo.cur_fly_frame : null);
    }

    public bool isExist() => !pPlane.over && !pPlane.dead && model.IsAlive();
    public Vector3 GetPos() => model.IsAlive() ? model.Transform.Position : Vector3.Zero;

    /// <summary>Answers whether the flight has ended.</summary>
    public bool Update(bool isGameOver)
    {
        if (pPlane.dead) Fall();
        if (pPlane.dead || pPlane.over || isGameOver || !model.IsAlive() || !Fly())
        {
            Dis();
            return true;
        }
        return false;
    }

    /// <summary>Flies on for a frame. False once it has nowhere to go.</summary>
    bool Fly()
    {
        if (pPlane.lost) LeaveDeck();
        if (isFlyOver && lastfState != FighterState.Land) Begin(lastfState + 1);
        if (lastfState == FighterState.Land && fighter == null) return false;
        if (lastfState is FighterState.FlyForward or FighterState.FlyBack) UpdateDirFlyPoint();
        else UpdateFly();
        return true;
    }

    /// <param name="now">The frame of its flight in which it is seen first, when that is not the phase's beginning.</param>
    void Begin(FighterState phase, int? now = null)
    {
        lastfState = phase;
        var hasDeck = fighter != null;
        if (phase is FighterState.Launch) model!.Rest();
        else if (phase is not FighterState.Land) model!.Fly(hasDeck && phase == FighterState.FlyForward ? GrowSeconds : 0);
        switch (phase)
        {
            case FighterState.Launch:
                AudioTools.Instance.PlaySE("fighterfly", model!.Object);
                SetFlyPoint(PlaceAt(pPlane.flyForward.Start), pPlane.GetToEndForward(), Seconds(pPlane.launch.Start, pPlane.flyForward.Start));
                break;
            case FighterState.FlyForward:
                SetDirFlyPoint(pPlane.turn.Start, Seconds(hasDeck ? pPlane.flyForward.Start : pPlane.launch.Start, pPlane.turn.Start));
                break;
            case FighterState.ReadyBack:
                SetFlyPoint(PlaceAt(pPlane.flyBack.Start), pPlane.GetToBackForwrd(), Seconds(pPlane.turn.Start, pPlane.flyBack.Start));
                break;
            case FighterState.FlyBack:
                var end = hasDeck ? pPlane.land.Start : pPlane.total_fly_frame;
                SetDirFlyPoint(end, Seconds(pPlane.flyBack.Start, end));
                break;
            case FighterState.Land when hasDeck:
                model!.Rest(ShrinkSeconds);
                model.Transform.SetParent(runway.runwayTrans);
                SetFlyPoint(runway.aircraftCtrl.GetFighterLandPos(fighter!), Vector3.UnitZ, Seconds(pPlane.land.Start, pPlane.total_fly_frame));
                break;
        }

        Vector3 PlaceAt(int frame) => pPlane.Get3DFramePos(frame, flyHeight);
        float Seconds(int from, int to) => Math.Max(0, to - (now ?? from)) / FramesPerSecond;
    }

    /// <summary>Its ship is gone: it flies on, and somebody else takes its place on the deck.</summary>
    void LeaveDeck()
    {
        if (fighter == null) return;
        var free = runway.Borrow();
        if (free != null)
        {
            (free.Transform.Position, free.Transform.Rotation) = (model!.Transform.Position, model.Transform.Rotation);
            free.fighterBody.LocalScale = model.fighterBody.LocalScale;
            free.Fly(GrowSeconds);
        }
        runway.aircraftCtrl.Park(fighter);
        (model, fighter) = (free, null);
    }

    void Bomb(Vector3 hitPoint)
    {
        if (!model.IsAlive()) return;
        var bomb = PrefabManager.instance?.Create("BomberBomb", GetPos(), Angles.FromEuler(90, 0, 0));
        MoveDestroyer.AddDestroyer(bomb, FallSeconds, GetPos(), hitPoint, GUN_TYPE.GUN_PLANE, followBomb(new(hitPoint.X, hitPoint.Z)));
    }

    void Fall()
    {
        if (!model.IsAlive() || runway.BorrowFalling() is not { } falling) return;
        var (from, way) = (GetPos(), model.Transform.Forward);
        var to = new Vector3(from.X + way.X * FallAhead, 0, from.Z + way.Z * FallAhead);
        (falling.Transform.Position, falling.Transform.Forward) = (from, to - from);
        MoveDestroyer.AddDestroyer(falling, FallSeconds, from, to, GUN_TYPE.GUN_PLANE, expCb);
    }

    public void Dis()
    {
        if (missing != null) runway.aircraftCtrl.Park(missing);
        if (fighter != null) runway.aircraftCtrl.Park(fighter);
        else if (model.IsAlive()) PrefabManager.instance?.Destory(model.Object);
        (model, fighter) = (null, null);
    }
}
