namespace Tessarn.Shared.Base;

/// <summary>Angles and vectors, and the smoothing that turns ten simulation steps a second into steady motion.</summary>
public static class MathSP
{
    public const float PI_2 = 6.2831855f;
    const float Pi = 3.1415927f, ToRadian = 0.017453292f, ToDegree = 57.29578f;

    public static float DegreeToRadian(float ang) => ang * ToRadian;
    public static float RadianToDegree(float rad) => rad * ToDegree;

    /// <summary>The same angle from 0 up to a full turn.</summary>
    public static float ClampRadian(float rad) => rad - (int)MathF.Floor(rad / PI_2) * PI_2;
    public static float ClampDegree(float deg) => deg - (int)MathF.Floor(deg / 360) * 360;

    public static float ClampDegree180(float deg)
    {
        if (deg is >= -180 and <= 180) return deg;
        var clamped = ClampDegree(deg);
        return clamped > 180 ? clamped - 360 : clamped;
    }

    /// <summary>The smaller way between two angles, without a sign.</summary>
    public static float RadianDistance(float from, float to)
    {
        var turn = ClampRadian(from - to);
        return turn > Pi ? PI_2 - turn : turn;
    }

    public static float DegreeDistance(float from, float to)
    {
        var turn = ClampDegree(from - to);
        return turn > 180 ? 360 - turn : turn;
    }

    /// <summary>The turn that leads from one angle to the other the short way.</summary>
    public static float RadianDistancePI(float from, float to)
    {
        var distance = RadianDistance(from, to);
        return RadianDistance(from + distance, to) > 0.00003f ? -distance : distance;
    }

    public static float DegreeDistance180(float from, float to)
    {
        var distance = DegreeDistance(from, to);
        if (distance <= 0.0001f) return 0;
        return DegreeDistance(from + distance, to) > 0.0001f ? -distance : distance;
    }

    /// <summary>Degrees from one direction to the other; counter-clockwise is negative.</summary>
    public static float VectorAngle(Vector2 from, Vector2 to)
    {
        var length = MathF.Sqrt(from.LengthSquared() * to.LengthSquared());
        if (length < 1e-15f) return 0;
        var angle = MathF.Acos(Math.Clamp(Vector2.Dot(from, to) / length, -1, 1)) * ToDegree;
        return from.X * to.Y - from.Y * to.X > 0 ? -angle : angle;
    }

    /// <summary>Turns a vector about an axis by up to half a turn.</summary>
    public static Vector3 VectorRot(Vector3 vec, Vector3 axis, float ang)
    {
        var length = axis.Length();
        if (length < 0.00001f) return vec;
        axis /= length;
        var s = MathF.Sin(ang / 2);
        var c = MathF.Sqrt(1 - s * s);
        return vec + 2 * s * (c * Vector3.Cross(axis, vec) + s * (axis * Vector3.Dot(axis, vec) - vec));
    }

    /// <summary>The same for a unit axis and the sine of an angle of up to 90°.</summary>
    public static Vector3 VectorRotFast(Vector3 vec, Vector3 axis, float sinAng)
    {
        var h = sinAng / 2;
        var q = (1 - MathF.Sqrt(1 - sinAng * sinAng)) / 2;
        return vec + 2 * (h * Vector3.Cross(axis, vec) + q * (axis * Vector3.Dot(axis, vec) - vec));
    }

    /// <summary>Turns a third direction as one unit direction turns onto another.</summary>
    public static Vector3 FollowRotFast(Vector3 from, Vector3 to, Vector3 follow)
    {
        if ((from - to).LengthSquared() < 1e-10f) return follow;
        if ((from + to).LengthSquared() < 1e-10f) return -follow;
        var normal = Vector3.Cross(from, to);
        var sine = normal.Length();
        return VectorRotFast(follow, normal / sine, Math.Min(sine, 1));
    }

    /// <summary>Follows a goal like a damped spring that never overshoots; it gets there in about <paramref name="time"/> seconds.</summary>
    public static Vector3 SmoothDamp(Vector3 current, Vector3 goal, ref Vector3 velocity, float time, float elapsed)
    {
        if (elapsed <= 0) return current;
        var omega = 2 / Math.Max(0.0001f, time);
        var x = omega * elapsed;
        var decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
        var away = current - goal;
        var pull = (velocity + omega * away) * elapsed;
        velocity = (velocity - omega * pull) * decay;
        var next = goal + (away + pull) * decay;
        if (Vector3.Dot(goal - current, next - goal) <= 0) return next;
        velocity = Vector3.Zero;
        return goal;
    }

    public static float SmoothDamp(float current, float goal, ref float velocity, float time, float elapsed)
    {
        var speed = new Vector3(velocity, 0, 0);
        var next = SmoothDamp(new(current, 0, 0), new(goal, 0, 0), ref speed, time, elapsed);
        velocity = speed.X;
        return next.X;
    }

    public static float GetHorizontalFov(Camera camera) =>
        2 * MathF.Atan(MathF.Tan(camera.FieldOfView * ToRadian * 0.5f) * camera.Aspect) * ToDegree;

    /// <summary>A share of nothing is nothing: a meter must never show what is no number.</summary>
    public static float Share(float part, float whole) => whole > 0 ? part / whole : 0;

    /// <summary>Different whole numbers below <paramref name="max"/> by lot; all of them in order when no more are left to choose from.</summary>
    public static int[] GetRamdomArray(int min, int max, int num)
    {
        var left = Enumerable.Range(min, Math.Max(0, max - min)).ToList();
        if (num >= left.Count) return [.. left];
        var drawn = new int[Math.Max(0, num)];
        for (var i = 0; i < drawn.Length; i++)
        {
            var at = Stage.Current.Random.Next(left.Count);
            drawn[i] = left[at];
            left.RemoveAt(at);
        }
        return drawn;
    }

    /// <summary>
    /// The pose to show in this frame, from a queue of samples (x, y, heading in radians, seconds that the sample covers).
    /// The newest sample stays in the queue: the display rests on it until the next one comes.
    /// </summary>
    public static Vector3 SmoothPosRotFrame(Queue<Vector4>? prs, Vector3 basePr, ref float smoothCount, ref float smoothTime, ref Vector3 smoothPRdis, string shipName)
    {
        if (prs is not { Count: > 0 }) { (smoothCount, smoothPRdis) = (smoothTime, Vector3.Zero); return basePr; }
        var queued = prs.Count;
        basePr.Z = ClampRadian(basePr.Z);
        if (!TakePassed(prs, static sample => sample.W, ref smoothCount, ref smoothTime, out var past))
            return basePr + Stage.Current.Clock.Delta / smoothTime * smoothPRdis;

        if (past is { } from) basePr = new(from.X, from.Y, from.Z);
        var target = prs.Peek();
        var turn = ClampRadian(target.Z - basePr.Z);
        if (turn > Pi) turn -= PI_2;
        smoothPRdis = new(target.X - basePr.X, target.Y - basePr.Y, turn);
        if (past == null) return new(target.X, target.Y, target.Z);
        var distance = new Vector2(smoothPRdis.X, smoothPRdis.Y).Length();
        if ((distance > 5 || MathF.Abs(turn) > 0.25f) && shipName != "FighterFly" && Outlog.IsEnableFor(Levels.Debug))
            Outlog.Debug($"<color=yellow>Exception PosRot</color>  shipName -> {shipName} exceptionDis -> {distance} exceptionAngle -> {turn} "
                + $"originPR -> ({basePr.X} : {basePr.Y} : {basePr.Z}) targetPR -> ({target.X} : {target.Y} : {target.Z}) "
                + $"DeqNum: {queued - prs.Count} QueueNum: {prs.Count}");
        return basePr + Passed(smoothCount, smoothTime) * smoothPRdis;
    }

    /// <summary>The same for single numbers (value, seconds), such as a submarine's depth.</summary>
    public static float SmoothDisFrame(Queue<Vector2>? samples, float baseDis, ref float smoothCount, ref float smoothTime, ref float smoothDis)
    {
        if (samples is not { Count: > 0 }) { (smoothCount, smoothDis) = (smoothTime, 0); return baseDis; }
        if (!TakePassed(samples, static sample => sample.Y, ref smoothCount, ref smoothTime, out var past))
            return baseDis + Stage.Current.Clock.Delta / smoothTime * smoothDis;
        if (past is { } from) baseDis = from.X;
        smoothDis = samples.Peek().X - baseDis;
        return past == null ? samples.Peek().X : baseDis + Passed(smoothCount, smoothTime) * smoothDis;
    }

    /// <summary>Lets this frame's time go by.</summary>
    /// <param name="count">How much of the present sample's time has gone.</param>
    /// <param name="past">The last sample that is over; null when the display rests on the only one.</param>
    /// <returns>Whether the present sample was over.</returns>
    static bool TakePassed<T>(Queue<T> samples, Func<T, float> covers, ref float count, ref float time, out T? past) where T : struct
    {
        past = null;
        count += Stage.Current.Clock.Delta;
        if (count < time) return false;
        while (samples.Count >= 2 && (past == null || count >= time))
        {
            past = samples.Dequeue();
            count -= time;
            time = covers(samples.Peek());
        }
        if (past == null) time = count = 0;
        return true;
    }

    /// <summary>A long frame with few samples would otherwise shoot past the newest one and jump back.</summary>
    static float Passed(float count, float time) => time <= 0 ? 0 : Math.Min(count / time, 1);
}
