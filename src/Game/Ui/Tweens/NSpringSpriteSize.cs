/*
 * Changes a sprite's size over time. Begin does nothing without a sprite, and Tick stops the tween
 * if the sprite is lost and no other is found on the target.
 */
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui.Tweens;

/// <summary>Grows or shrinks a sprite in whole units.</summary>
public sealed class NSpringSpriteSize : NSpringTween
{
    public Vector2 from, to;
    Sprite? sprite;

    public static void Begin(Transform target, float time, Vector2 dest, TweenType type)
    {
        if (target.Object.Get<Sprite>() is not { } sprite) return;
        var tween = On<NSpringSpriteSize>(target, time, type);
        tween.sprite = sprite;
        tween.from = sprite.Size;
        tween.to = dest;
        tween.Play();
    }

    protected override void Tick(float share)
    {
        if ((sprite = sprite.OrNull() ?? target.OrNull()?.Object.Get<Sprite>()) == null) { isPlay = false; return; }
        var size = from + (to - from) * share;
        // From 10 to 15, half way, 12.5 becomes 12. Each step is worked out anew between from and
        // to, so cut fractions do not add up.
        sprite.Size = new(MathF.Truncate(size.X), MathF.Truncate(size.Y));
    }
}
