using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.World;

/// <summary>
/// The two ways in which an aircraft moves: along a curve between two poses, and straight to a point that may itself move.
/// Curves are laid in the space of the model's parent, so that one onto a deck follows the ship.
/// </summary>
partial class ViewPlaneObj
{
    const float Handle = 5;

    /// <param name="cPoint">Where the curve heads as it leaves; it comes from the opposite side.</param>
    readonly record struct FlyPoint(Vector3 tPoint, Vector3 cPoint);

    readonly List<FlyPoint> flyPoints = [];
    bool isFlyOver, isRollAdj;
    float lerpTime, curLerp, rollValue;
    Vector3 lastPoint, lastForward, lastUp, targetDir, targetUp;

    Vector3 dirFlyFrom;
    int dirFlyFrame;

    static bool IsSame(Vector3 a, Vector3 b) => (a - b).LengthSquared() < 1e-10f;
    /// <summary>The part of the up direction that is square to a heading.</summary>
    static Vector3 UpOf(Vector3 heading)
    {
        var up = IsSame(Vector3.Abs(heading), Vector3.UnitY) ? Vector3.UnitX : Vector3.UnitY;
        return Vector3.Normalize(up - heading * Vector3.Dot(up, heading));
    }

    /// <summary>Begins a curve from where the aircraft is.</summary>
    void SetFlyPoint(Vector3 to, Vector3 todir, float flyTime)
    {
        var at = model!.Transform;
        lastPoint = at.LocalPosition;
        (lastForward, lastUp) = (Vector3.Transform(Vector3.UnitZ, at.LocalRotation), Vector3.Transform(Vector3.UnitY, at.LocalRotation));
        targetDir = todir.LengthSquared() > 1e-10f ? Vector3.Normalize(todir) : lastForward;
        targetUp = UpOf(targetDir);
        flyPoints.Clear();
        flyPoints.Add(new(lastPoint, lastPoint + Handle * lastForward));
        GenerateFlyPoints(lastPoint, lastForward, to, targetDir);
        flyPoints.Add(new(to, to + Handle * targetDir));
        (lerpTime, curLerp, isFlyOver) = (flyTime, 0, false);
        (rollValue, isRollAdj) = (0, false);
    }

    /// <summary>Where the aircraft must turn round on its way, it overshoots, climbs and comes back.</summary>
    void GenerateFlyPoints(Vector3 from, Vector3 fromdir, Vector3 to, Vector3 todir)
    {
        var (lift, way) = (UpOf(fromdir) * Handle, to - from);
        if (IsSame(from, to))
        {
            if (IsSame(fromdir, todir)) return;
            if (IsSame(fromdir, -todir)) Add(fromdir, todir);
            else Add(Vector3.Dot(fromdir, todir) < 0 ? fromdir : -fromdir, -fromdir);
            return;
        }
        var distance = way.Length();
        way /= distance;
        var (leavesAway, comesBack) = (Vector3.Dot(fromdir, way) < 0, Vector3.Dot(todir, way) < 0);
        if (comesBack)
        {
            if (leavesAway) Add(-way, way);
            from = to;
            Add(way, way);
        }
        else
        {
            var isStraight = IsSame(fromdir, todir) && IsSame(fromdir, way);
            var isTooNear = distance < Handle && !isStraight;
            if (leavesAway || isTooNear) Add(-way, Vector3.Dot(fromdir, way) <= 0 ? way : -way);
        }

        void Add(Vector3 aside, Vector3 heading)
        {
            var point = from + Handle * aside + lift;
            flyPoints.Add(new(point, point + Handle * heading));
        }
    }

    int Segments => flyPoints.Count - 1;

    Vector3 GetBezierPoint(float lerp)
    {
        if (lerp >= 1) return flyPoints[^1].tPoint;
        var segment = (int)(Segments * lerp);
        var (a, b, u) = (flyPoints[segment], flyPoints[segment + 1], lerp * Segments - segment);
        var v = 1 - u;
        return v * v * v * a.tPoint + 3 * v * v * u * a.cPoint + 3 * v * u * u * (2 * b.tPoint - b.cPoint) + u * u * u * b.tPoint;
    }

    void UpdateFly()
    {
        if (isFlyOver) return;
        var step = lerpTime > 0 ? MathF.Min(Stage.Current.Clock.Delta / lerpTime, 1) : 1;
        curLerp += step;
        isFlyOver = curLerp >= 1;
        var (place, heading) = (GetBezierPoint(curLerp), targetDir);
        if (!isFlyOver)
        {
            if (lastfState == FighterState.Launch)
            {
                // A take-off begins on the deck and ends on the simulated track.
                var track = pPlane.GetTickPos((int)(curLerp * pPlane.launch.Count * 100));
                place = Vector3.Lerp(place, new(track.X, place.Y, track.Y), curLerp * curLerp * curLerp);
            }
            if (IsSame(place, lastPoint)) return;
            heading = Vector3.Normalize(place - lastPoint);
        }
        lastUp = MathSP.FollowRotFast(lastForward, heading, lastUp);
        if (curLerp > 1 - 1f / Segments) Roll(heading, step);
        (lastPoint, lastForward) = (place, heading);
        var at = model!.Transform;
        (at.LocalPosition, at.LocalRotation) = (place, Angles.Towards(heading, lastUp));
    }

    /// <summary>After a loop the aircraft is upside down: over the last stretch it rolls upright.</summary>
    void Roll(Vector3 heading, float step)
    {
        if (isFlyOver) lastUp = targetUp;
        else if (isRollAdj) lastUp = MathSP.VectorRot(lastUp, heading, step * rollValue);
        else if (Vector3.Dot(heading, targetDir) > 0)
        {
            var up = MathSP.FollowRotFast(heading, targetDir, lastUp);
            rollValue = MathF.Atan2(Vector3.Dot(targetDir, Vector3.Cross(up, targetUp)), Vector3.Dot(up, targetUp)) / (1 - curLerp);
            isRollAdj = true;
        }
    }

    /// <summary>Begins a straight flight to where the simulation will be in a given frame.</summary>
    void SetDirFlyPoint(int frame, float flyTime)
    {
        (dirFlyFrom, dirFlyFrame) = (model!.Transform.Position, frame);
        (lerpTime, curLerp, isFlyOver) = (flyTime, 0, false);
    }

    void UpdateDirFlyPoint()
    {
        if (isFlyOver) return;
        curLerp += lerpTime > 0 ? Stage.Current.Clock.Delta / lerpTime : 1;
        isFlyOver = curLerp > 0.99f;
        // The way back ends at the ship, which sails on meanwhile.
        var goal = pPlane.Get3DFramePos(dirFlyFrame, flyHeight);
        model!.Transform.Forward = goal - dirFlyFrom;
        model.Transform.Position = isFlyOver ? goal : Vector3.Lerp(dirFlyFrom, goal, curLerp);
    }
}
