/*
 * Moves an object from where it stands to a given place, in world or parent space, and can destroy
 * it on arrival. Begin and TempBegin lead to Start, which records the starting point; the base
 * class then drives Tick and, at the end, Ended. TempBegin adds its settings after Start, which is
 * in time because the first step comes later.
 */
namespace Tessarn.Game.Ui.Tweens;

/// <summary>Moves an object, in the world or within its parent.</summary>
public sealed class NSpringPos : NSpringTween
{
    public bool worldSpace;
    public Vector3 from, to;
    public Action? endCb;

    public static void Begin(Transform target, float time, Vector3 dest, TweenType type, bool space = false) =>
        Start(target, time, dest, 0, null, type, space);
    public static void Begin(Transform target, float time, Vector3 dest, float delay, TweenType type, bool space = false) =>
        Start(target, time, dest, delay, null, type, space);
    public static void Begin(Transform target, float time, Vector3 dest, float delay, Action? cb, TweenType type, bool space = false) =>
        Start(target, time, dest, delay, cb, type, space);

    public static void TempBegin(Transform target, float time, Vector3 dest, TweenType type, bool space, SceneObject? followObj = null) =>
        TempBegin(target, time, dest, 0, null, type, space, followObj);

    public static void TempBegin(Transform target, float time, Vector3 dest, float delay, Action? cb, TweenType type, bool space, SceneObject? followObj = null)
    {
        var tween = Start(target, time, dest, delay, cb, type, space);
        tween.destroyGo = true;
        tween.followObj = followObj;
        // Set only for a given object: with followDestroy on and no followObj, LateStep would
        // destroy the moving object at its first step.
        tween.followDestroy = followObj != null;
    }

    static NSpringPos Start(Transform target, float time, Vector3 dest, float delay, Action? cb, TweenType type, bool space)
    {
        var tween = On<NSpringPos>(target, time, type);
        tween.worldSpace = space;
        // Must be read in the same space that Tick writes, or the object would jump at the first
        // step.
        tween.from = space ? target.Position : target.LocalPosition;
        tween.to = dest;
        tween.endCb = cb;
        // A delay of 0 is skipped, which saves the one step that DelayBy(0) would cost.
        if (delay > 0) tween.DelayBy(delay);
        tween.Play();
        return tween;
    }

    protected override bool HasTarget => target.IsAlive();

    protected override void Tick(float share)
    {
        var at = from + (to - from) * share;
        if (worldSpace) target!.Position = at;
        else target!.LocalPosition = at;
    }

    protected override void Ended()
    {
        // Called before the object is destroyed, so the callback can still use it.
        endCb?.Invoke();
        if (destroyGo) target!.Object.Destroy();
        else if (destroyComponent) Remove();
    }
}
