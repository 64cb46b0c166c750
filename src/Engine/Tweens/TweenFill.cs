/*
 * Runs a sprite's FillAmount from its present value to a target, stepped and eased by Tween.
 */
using Tessarn.Engine.Widgets;

namespace Tessarn.Engine.Tweens;

/// <summary>Changes how much of a filled sprite shows.</summary>
public sealed class TweenFill : Tween
{
    public float From, To = 1;

    public static TweenFill Begin(SceneObject it, float duration, float to, Easing easing = Easing.Linear)
    {
        var tween = On<TweenFill>(it, duration, easing);
        (tween.From, tween.To) = (it.Get<Sprite>()?.FillAmount ?? 0, to);
        return tween;
    }

    /// <summary>
    /// Without a sprite the tween still runs to its end and calls OnFinished.
    /// </summary>
    protected override void Apply(float share) { if (Object.Get<Sprite>() is { } sprite) sprite.FillAmount = From + (To - From) * share; }
}
