/*
 * Moves an object in its parent's measure, from where it stands at Begin.
 */
using System.Numerics;

namespace Tessarn.Engine.Tweens;

public sealed class TweenPosition : Tween
{
    public Vector3 From, To;

    public static TweenPosition Begin(SceneObject it, float duration, Vector3 to, Easing easing = Easing.Linear)
    {
        var tween = On<TweenPosition>(it, duration, easing);
        (tween.From, tween.To) = (it.Transform.LocalPosition, to);
        return tween;
    }

    /// <summary>
    /// BounceIn gives 1.025 at half way, so 0 to 100 passes through 102.5.
    /// </summary>
    protected override void Apply(float share) => Transform.LocalPosition = From + (To - From) * share;
}
