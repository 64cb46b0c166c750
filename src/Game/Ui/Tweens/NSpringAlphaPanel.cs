/*
 * Fades a panel's alpha and switches its object on at each step, so a hidden panel appears once
 * the fade moves. Start prepares the single tween of the object, LateStep in the base class drives
 * Tick, and Ended begins the return fade or destroys the object where destroyGo is set. Nothing
 * here switches the object off, so a panel faded to 0 stays active.
 */
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui.Tweens;

/// <summary>Fades a panel with all that it holds, and shows it while it plays.</summary>
public sealed class NSpringAlphaPanel : NSpringTween
{
    public float from, to;
    public bool isBackDelay;
    public float backDelay, backTime, backDest = 1;
    Panel? panel;

    public static void Begin(Transform target, float time, float dest, TweenType type) => Start(target, time, null, dest, null, false, type);
    public static void Begin(Transform target, float time, float dest, float delay, TweenType type) => Start(target, time, null, dest, delay, false, type);
    public static void Begin(Transform target, float time, float src, float dest, float delay, TweenType type) => Start(target, time, src, dest, delay, false, type);
    public static void TempBegin(Transform target, float time, float dest, TweenType type) => Start(target, time, null, dest, null, true, type);
    public static void TempBegin(Transform target, float time, float dest, float delay, TweenType type) => Start(target, time, null, dest, delay, true, type);
    public static void TempBegin(Transform target, float time, float src, float dest, float delay, TweenType type) => Start(target, time, src, dest, delay, true, type);

    public static void BeginBack(Transform target, float time, float dest, float backDelay, float backDest, float backTime, TweenType type) =>
        BeginBack(target, time, dest, 0, backDelay, backDest, backTime, type);

    public static void BeginBack(Transform target, float time, float dest, float delay, float backDelay, float backDest, float backTime, TweenType type)
    {
        if (Start(target, time, null, dest, delay, false, type) is not { } tween) return;
        tween.isBackDelay = true;
        (tween.backDelay, tween.backDest, tween.backTime) = (backDelay, backDest, backTime);
    }

    static NSpringAlphaPanel? Start(Transform target, float time, float? src, float dest, float? delay, bool destroy, TweenType type)
    {
        // Without a panel no tween is added and the caller gets null, on which BeginBack stops.
        if (target.Object.Get<Panel>() is not { } panel) return null;
        var tween = On<NSpringAlphaPanel>(target, time, type);
        tween.panel = panel;
        tween.from = src ?? panel.Alpha;
        tween.to = dest;
        tween.destroyGo = destroy;
        if (delay is { } seconds) tween.DelayBy(seconds);
        tween.Play();
        return tween;
    }

    protected override bool HasTarget => (panel = panel.OrNull() ?? target.OrNull()?.Object.Get<Panel>()) != null;

    protected override void Tick(float share)
    {
        target!.Object.Active = true;
        // With from 0.2, to 1 and a share of 0.5 the alpha is 0.6. The Spring curve reaches 1.1 on
        // its way, which gives 1.08.
        panel!.Alpha = from + (to - from) * share;
    }

    protected override void Ended()
    {
        if (isBackDelay)
        {
            isBackDelay = false;
            // The return takes the EaseIn curve whatever type the way out had. Start reads the
            // alpha just reached as the new from and clears destroyGo, so the test below does not
            // destroy the object now.
            Begin(target!, backTime, backDest, backDelay, TweenType.EaseIn);
        }
        if (destroyGo) Object.Destroy();
    }
}
