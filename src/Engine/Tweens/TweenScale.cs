/*
 * Scales an object from its local scale at Begin to a target, each axis by the same share.
 */
using System.Numerics;

namespace Tessarn.Engine.Tweens;

public sealed class TweenScale : Tween
{
    public Vector3 From = Vector3.One, To = Vector3.One;

    public static TweenScale Begin(SceneObject it, float duration, Vector3 to, Easing easing = Easing.Linear)
    {
        var tween = On<TweenScale>(it, duration, easing);
        (tween.From, tween.To) = (it.Transform.LocalScale, to);
        // On has cleared OnFinished, so callers set theirs on what is returned.
        return tween;
    }

    protected override void Apply(float share) => Transform.LocalScale = From + (To - From) * share;
}
