/*
 * Fades by way of Tween's late step, which hands Apply the eased share; both Apply and tracks
 * write through Set, where a panel goes before a widget.
 */
using Tessarn.Engine.Widgets;

namespace Tessarn.Engine.Tweens;

/// <summary>Fades a panel or, where there is none, a widget.</summary>
public sealed class TweenAlpha : Tween
{
    public float From, To = 1;

    public float Value
    {
        get => Object.Get<Panel>()?.Alpha ?? Object.Get<Widget>()?.Alpha ?? 1;
        set => Set(Object, value);
    }

    internal static void Set(SceneObject it, float alpha)
    {
        if (it.Get<Panel>() is { } panel) panel.Alpha = alpha;
        else if (it.Get<Widget>() is { } widget) widget.Alpha = alpha;
    }

    public static TweenAlpha Begin(SceneObject it, float duration, float to, Easing easing = Easing.Linear)
    {
        // This comes first because Value reads through Object, which a new tween has only once On
        // has added it.
        var tween = On<TweenAlpha>(it, duration, easing);
        (tween.From, tween.To) = (tween.Value, to);
        return tween;
    }

    protected override void Apply(float share) => Value = From + (To - From) * share;
}
