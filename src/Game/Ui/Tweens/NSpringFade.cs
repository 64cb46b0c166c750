/*
 * Holds the fading shared by widgets and panels: the base does the timing and the return, and a
 * subclass says how to read and write the alpha of its part. TTween is the subclass itself, which
 * lets the static forms find or add the right component through On, and lets callers write
 * NSpringAlpha.Begin for a form declared here. Each form leads to Start, after which LateStep asks
 * HasTarget, calls Tick with the curve's share and calls Ended when the time is up.
 */
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui.Tweens;

/// <summary>Fades one part of an object, and back again if asked to. Nothing happens where the object lacks that part.</summary>
public abstract class NSpringFade<TTween, TPart> : NSpringTween
    where TTween : NSpringFade<TTween, TPart>, new()
    where TPart : Component
{
    public float from, to;
    public bool isBackDelay;
    public float backDelay, backTime, backDest = 1;
    public Action? endCb;
    TPart? part;

    protected abstract float AlphaOf(TPart part);
    protected abstract void Fade(TPart part, float alpha);

    public static void Begin(Transform target, float time, float dest, TweenType type) => Start(target, time, null, dest, null, null, false, type);
    public static void Begin(Transform target, float time, float dest, float delay, TweenType type) =>
        Start(target, time, null, dest, delay, null, false, type);
    public static void Begin(Transform target, float time, float src, float dest, float delay, TweenType type) =>
        Start(target, time, src, dest, delay, null, false, type);
    public static void TempBegin(Transform target, float time, float dest, TweenType type) => Start(target, time, null, dest, null, null, true, type);
    public static void TempBegin(Transform target, float time, float dest, float delay, TweenType type) =>
        Start(target, time, null, dest, delay, null, true, type);
    public static void TempBegin(Transform target, float time, float src, float dest, float delay, TweenType type) =>
        Start(target, time, src, dest, delay, null, true, type);

    /// <summary>
    /// Passing a delay of 0 and not null makes the fade wait one step before it moves.
    /// </summary>
    public static void BeginBack(Transform target, float time, float dest, float backDelay, float backDest, float backTime, TweenType type) =>
        BeginBack(target, time, dest, 0, backDelay, backDest, backTime, type);

    public static void BeginBack(Transform target, float time, float dest, float delay, float backDelay, float backDest, float backTime, TweenType type)
    {
        if (Start(target, time, null, dest, delay, null, false, type) is not { } tween) return;
        tween.isBackDelay = true;
        (tween.backDelay, tween.backDest, tween.backTime) = (backDelay, backDest, backTime);
    }

    /// <summary>
    /// Open to subclasses so that they can add forms with a callback, as NSpringAlpha does. Answers
    /// null, without calling cb, when the object has no TPart.
    /// </summary>
    private protected static TTween? Start(Transform target, float time, float? src, float dest, float? delay, Action? cb, bool destroy, TweenType type)
    {
        if (target.Object.Get<TPart>() is not { } part) return null;
        var tween = On<TTween>(target, time, type);
        tween.part = part;
        // AlphaOf belongs to the instance, so the component has to exist first. A given src does
        // not show during a delay, because the first Tick comes after it.
        tween.from = src ?? tween.AlphaOf(part);
        tween.to = dest;
        tween.endCb = cb;
        tween.destroyGo = destroy;
        if (delay is { } seconds) tween.DelayBy(seconds);
        tween.Play();
        return tween;
    }

    /// <summary>
    /// Serves a tween started by playOnStart too, which has a target but no part yet. While this is
    /// false, the delay and the fade stand still.
    /// </summary>
    protected override bool HasTarget => (part = part.OrNull() ?? target.OrNull()?.Object.Get<TPart>()) != null;

    protected override void Tick(float share) => Fade(part!, from + (to - from) * share);

    protected override void Ended()
    {
        if (isBackDelay)
        {
            // The way back belongs to the same tween: only its end calls back or destroys.
            isBackDelay = false;
            // After BeginBack(target, 1, 0, 2, 1, 0.5, type) the fade to 0 takes 1 second, then
            // this waits 2 and fades to 1 in 0.5.
            Begin(target!, backTime, backDest, backDelay, TweenType.EaseIn);
        }
        endCb?.Invoke();
        if (destroyGo) Object.Destroy();
    }
}

/// <summary>Fades a widget.</summary>
public sealed class NSpringAlpha : NSpringFade<NSpringAlpha, Widget>
{
    public static void Begin(Transform target, float time, float dest, Action? cb, TweenType type) =>
        Start(target, time, null, dest, null, cb, false, type);
    public static void Begin(Transform target, float time, float dest, float delay, Action? cb, TweenType type) =>
        Start(target, time, null, dest, delay, cb, false, type);

    protected override float AlphaOf(Widget part) => part.Alpha;
    protected override void Fade(Widget part, float alpha) => part.Alpha = alpha;
}

/// <summary>Fades a panel with all that it holds, and shows it while it plays.</summary>
public sealed class NSpringAlphaPanel : NSpringFade<NSpringAlphaPanel, Panel>
{
    protected override float AlphaOf(Panel part) => part.Alpha;

    protected override void Fade(Panel part, float alpha)
    {
        // Done with each Tick and not in Start, so the panel is not switched on before a delay has
        // passed.
        part.Object.Active = true;
        part.Alpha = alpha;
    }
}
