namespace Tessarn.Game.Battle.Spare;

/// <summary>Keeps a part unturned, whatever it hangs on.</summary>
public sealed class RotKeep : Component
{
    public Transform? rotTrans;

    protected override void Step() { if (rotTrans.IsAlive()) rotTrans.Rotation = Quaternion.Identity; }
}

/// <summary>Keeps its object when the scene changes.</summary>
public sealed class UnloadBg : Component
{
    protected override void Start() => Object.KeepAcrossScenes();
}

/// <summary>Lies flat and turns to the camera.</summary>
public sealed class ArrowLookCamera : Component
{
    protected override void Step()
    {
        if (Camera.Main is not { } camera) return;
        var way = camera.Transform.Position - Transform.Position;
        var length = MathF.Sqrt(way.X * way.X + way.Z * way.Z);
        var angle = length < 1e-15f ? 0 : MathSP.RadianToDegree(MathF.Acos(Math.Clamp(way.Z / length, -1, 1))) * (way.X <= 0 ? -1 : 1);
        Transform.EulerAngles = new(90, -90, angle);
    }
}

/// <summary>Looks at a place; its arrow leans over when the place lies to a side.</summary>
public sealed class LookAtPos : Component
{
    public Vector3 lookPos;
    public Transform? downArw;
    public float offsetDeg;

    protected override void Step()
    {
        Transform.Forward = lookPos - Transform.Position;
        if (!downArw.IsAlive()) return;
        var yaw = MathSP.ClampDegree180(Transform.LocalEulerAngles.Y);
        var lean = offsetDeg * (1 - MathF.Min(MathF.Abs(MathF.Abs(yaw) - 90) / 90, 1));
        downArw.LocalEulerAngles = downArw.LocalEulerAngles with { Z = yaw > 0 ? -lean : lean };
    }
}

/// <summary>A camera that follows anything from behind, further off the faster it goes.</summary>
public sealed class SmoothFllow : Component
{
    public Transform? target;
    public float distance = 20, height = 5, heightDamping = 2, lookAtHeight, rotationSnapTime = 0.3f, distanceSnapTime, distanceMultiplier;
    float usedDistance, yVelocity, zVelocity;
    Vector3 lastPlace;

    protected override void Start() => lastPlace = target.IsAlive() ? target.Position : default;

    protected override void LateStep()
    {
        if (!target.IsAlive() || Clock.Delta <= 0) return;
        var speed = Vector3.Distance(target.Position, lastPlace) / Clock.Delta;
        lastPlace = target.Position;
        var yaw = Follow(Transform.EulerAngles.Y, target.EulerAngles.Y, ref yVelocity, rotationSnapTime);
        usedDistance = Follow(usedDistance, distance + speed * distanceMultiplier, ref zVelocity, distanceSnapTime);
        var rise = (target.Position.Y + height - Transform.Position.Y) * Math.Clamp(heightDamping * Clock.Delta, 0, 1);
        var behind = Vector3.Transform(new(0, 0, -usedDistance), Angles.FromEuler(0, yaw, 0));
        Transform.Position = new Vector3(target.Position.X, Transform.Position.Y + rise, target.Position.Z) + behind;
        Transform.Forward = target.Position + new Vector3(0, lookAtHeight, 0) - Transform.Position;
    }

    float Follow(float now, float goal, ref float velocity, float time) => MathSP.SmoothDamp(now, now + MathSP.ClampDegree180(goal - now), ref velocity, time, Clock.Delta);
}
