/*
 * Tweens a sprite's height from its present value to a wanted one and leaves the width alone.
 */
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui.Tweens;

namespace Tessarn.Game.Ui.Spare;

public sealed class NSpringSpriteHeight : NSpringTween
{
    public int from, to;
    Sprite? sprite;

    public static void Begin(Transform target, float time, int dest, TweenType type)
    {
        if (target.Object.Get<Sprite>() is not { } sprite) return;
        var tween = On<NSpringSpriteHeight>(target, time, type);
        tween.sprite = sprite;
        tween.from = (int)sprite.Size.Y;
        tween.to = dest;
        tween.Play();
    }

    /// <summary>
    /// Looks the sprite up again when the stored one is gone, and stores it for Tick.
    /// </summary>
    protected override bool HasTarget => (sprite = sprite.OrNull() ?? target.OrNull()?.Object.Get<Sprite>()) != null;

    /// <summary>
    /// Heights stay whole: from 10 to 15 at share 0.5 gives 12.
    /// </summary>
    protected override void Tick(float share) => sprite!.Size = sprite.Size with { Y = MathF.Truncate(from + (to - from) * share) };
}
