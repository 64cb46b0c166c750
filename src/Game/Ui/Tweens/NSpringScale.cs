/*
 * Scales an object from its present scale to a given one over time, then calls back and, if asked,
 * destroys it. Each form goes through Start, which reuses the object's tween; the base class
 * drives Tick and Ended.
 */
namespace Tessarn.Game.Ui.Tweens;

public sealed class NSpringScale : NSpringTween
{
    public Vector3 from = Vector3.One, to = new(2);
    public Action? cb;

    public static void Begin(Transform target, float time, Vector3 dest, TweenType type) => Start(target, time, dest, null, null, false, type);
    public static void Begin(Transform target, float time, Vector3 dest, Action? cb, TweenType type) =>
        Start(target, time, dest, null, cb, false, type);
    public static void Begin(Transform target, float time, Vector3 dest, float delay, Action? cb, TweenType type) =>
        Start(target, time, dest, delay, cb, false, type);
    public static void Begin(Transform target, float time, Vector3 dest, float delay, TweenType type) =>
        Start(target, time, dest, delay, null, false, type);
    public static void TempBegin(Transform target, float time, Vector3 dest, TweenType type) => Start(target, time, dest, null, null, true, type);

    /// <summary>
    /// None leaves the curve alone, and the one made from keys replaces it right after Start,
    /// before the first step. It stays for later forms that pass None.
    /// </summary>
    public static void Begin(Transform target, float time, Vector3 dest, params ReadOnlySpan<KeyFrame> keys) =>
        Start(target, time, dest, null, null, false, TweenType.None).curve = new(keys);

    static NSpringScale Start(Transform target, float time, Vector3 dest, float? delay, Action? cb, bool destroy, TweenType type)
    {
        var tween = On<NSpringScale>(target, time, type);
        tween.from = target.LocalScale;
        tween.to = dest;
        tween.cb = cb;
        tween.destroyGo = destroy;
        if (delay is { } seconds) tween.DelayBy(seconds);
        tween.Play();
        return tween;
    }

    protected override bool HasTarget => target.IsAlive();

    /// <summary>
    /// From 2 to 1, a share of 1.1 gives 0.9: a spring passes the goal and returns to it.
    /// </summary>
    protected override void Tick(float share) => target!.LocalScale = from + (to - from) * share;

    protected override void Ended()
    {
        // isPlay is already false here, so a callback may begin the next scaling of this object,
        // as NSpringCountDown does from one second to the next.
        cb?.Invoke();
        if (destroyGo) target!.Object.Destroy();
    }
}
