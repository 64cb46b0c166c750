using System.Numerics;

namespace Tessarn.Engine.Tweens.Spare;

/// <summary>Draws an object to a place, the faster the farther it is away. A strength of 0 puts it there at once.</summary>
public sealed class SpringPosition : Component
{
    public Vector3 Target;
    public float Strength = 10;
    public Action? OnFinished;

    public static SpringPosition Begin(SceneObject it, Vector3 target, float strength)
    {
        var spring = it.GetOrAdd<SpringPosition>();
        (spring.Target, spring.Strength, spring.OnFinished, spring.Enabled) = (target, strength, null, true);
        return spring;
    }

    protected internal override void LateStep()
    {
        var at = Transform.LocalPosition;
        at += (Target - at) * (Strength <= 0 ? 1 : 1 - MathF.Exp(-Strength * Clock.Delta));
        var isThere = Vector3.DistanceSquared(at, Target) < 0.01f;
        Transform.LocalPosition = isThere ? Target : at;
        if (!isThere) return;
        Enabled = false;
        OnFinished?.Invoke();
    }
}
