/*
 * Moves a widget's alpha from one value to another over time, with an optional wait, callback,
 * destruction or return fade. The static forms lead to Start, which reuses the one tween on the
 * target's object and sets it going; the base class then calls HasTarget, Tick and Ended. Ended is
 * where a return fade starts, by a second Begin on the same component.
 */
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui.Tweens;

/// <summary>Fades a widget, and back again if asked to.</summary>
public sealed class NSpringAlpha : NSpringTween
{
    public float from, to;
    public bool isBackDelay;
    public float backDelay, backTime, backDest = 1;
    public Action? endCb;
    Widget? widget;

    public static void Begin(Transform target, float time, float dest, TweenType type) => Start(target, time, null, dest, null, null, false, type);
    public static void Begin(Transform target, float time, float dest, float delay, TweenType type) => Start(target, time, null, dest, delay, null, false, type);
    public static void Begin(Transform target, float time, float dest, Action? cb, TweenType type) => Start(target, time, null, dest, null, cb, false, type);
    public static void Begin(Transform target, float time, float dest, float delay, Action? cb, TweenType type) => Start(target, time, null, dest, delay, cb, false, type);
    public static void Begin(Transform target, float time, float src, float dest, float delay, TweenType type) => Start(target, time, src, dest, delay, null, false, type);
    public static void TempBegin(Transform target, float time, float dest, TweenType type) => Start(target, time, null, dest, null, null, true, type);
    public static void TempBegin(Transform target, float time, float dest, float delay, TweenType type) => Start(target, time, null, dest, delay, null, true, type);
    public static void TempBegin(Transform target, float time, float src, float dest, float delay, TweenType type) => Start(target, time, src, dest, delay, null, true, type);

    public static void BeginBack(Transform target, float time, float dest, float backDelay, float backDest, float backTime, TweenType type) =>
        BeginBack(target, time, dest, 0, backDelay, backDest, backTime, type);

    public static void BeginBack(Transform target, float time, float dest, float delay, float backDelay, float backDest, float backTime, TweenType type)
    {
        // The return values can be set after Start, since Ended reads them only when the fade runs
        // out in a later step.
        if (Start(target, time, null, dest, delay, null, false, type) is not { } tween) return;
        tween.isBackDelay = true;
        (tween.backDelay, tween.backDest, tween.backTime) = (backDelay, backDest, backTime);
    }

    static NSpringAlpha? Start(Transform target, float time, float? src, float dest, float? delay, Action? cb, bool destroy, TweenType type)
    {
        if (target.Object.Get<Widget>() is not { } widget) return null;
        var tween = On<NSpringAlpha>(target, time, type);
        tween.widget = widget;
        // Without src the fade starts from the alpha of the moment, so one begun while another
        // stands at 0.4 goes on from 0.4 with no jump.
        tween.from = src ?? widget.Alpha;
        tween.to = dest;
        tween.endCb = cb;
        tween.destroyGo = destroy;
        // A delay of 0 still costs one step, in which LateStep only ends the wait; null leaves
        // isDelay alone.
        if (delay is { } seconds) tween.DelayBy(seconds);
        tween.Play();
        return tween;
    }

    /// <summary>
    /// Looks the widget up again when it is gone or when the tween was played without Start; until
    /// one is found, no time is counted.
    /// </summary>
    protected override bool HasTarget => (widget = widget.OrNull() ?? target.OrNull()?.Object.Get<Widget>()) != null;

    protected override void Tick(float share) => widget!.Alpha = from + (to - from) * share;

    protected override void Ended()
    {
        if (isBackDelay)
        {
            // The way back belongs to the same tween: only its end calls back or destroys.
            isBackDelay = false;
            // Must follow the clearing of isBackDelay, or the end of the return would start
            // another. Play sets isPlay again, and LateStep changes nothing after Ended, so the
            // return runs.
            Begin(target!, backTime, backDest, backDelay, TweenType.EaseIn);
        }
        endCb?.Invoke();
        if (destroyGo) Object.Destroy();
    }
}
