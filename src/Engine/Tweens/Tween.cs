namespace Tessarn.Engine.Tweens;

public enum Easing { Linear, EaseIn, EaseOut, EaseInOut, BounceIn, BounceOut }

public enum Repeat { Once, Loop, PingPong }

/// <summary>
/// The toolkit's own tweens: one of a kind for each object. Begin starts from where the object stands and drops the
/// finish action of the one before. In a template a tween plays when its object is first shown, unless it is told to wait.
/// </summary>
public abstract class Tween : Component
{
    public float Duration = 1, Delay;
    public Easing Easing;
    public Repeat Repeat;
    public bool Waits;
    public Action? OnFinished;
    /// <summary>How far it is, 0 to 1, before the easing.</summary>
    public float Progress { get; private set; }
    public bool IsPlaying { get; private set; }
    int way = 1;
    float waited;

    public void PlayForward() => Play(1);
    public void PlayReverse() => Play(-1);

    void Play(int to)
    {
        way = to;
        waited = 0;
        IsPlaying = true;
    }

    protected abstract void Apply(float share);

    protected internal override void Wake() { if (!Waits && !IsPlaying) PlayForward(); }

    protected internal override void LateStep()
    {
        if (!IsPlaying) return;
        if (waited < Delay) { waited += Clock.Delta; if (waited < Delay) return; }
        Progress = Duration <= 0 ? way > 0 ? 1 : 0 : Progress + way * Clock.Delta / Duration;
        var isOver = way > 0 ? Progress >= 1 : Progress <= 0;
        if (isOver && Repeat == Repeat.Loop) { Progress -= MathF.Floor(Progress); isOver = false; }
        if (isOver && Repeat == Repeat.PingPong) { way = -way; isOver = false; }
        Progress = Math.Clamp(Progress, 0, 1);
        Apply(Ease(Easing, Progress));
        if (!isOver) return;
        IsPlaying = false;
        OnFinished?.Invoke();
    }

    public static float Ease(Easing easing, float t) => easing switch
    {
        Easing.EaseIn => t * t,
        Easing.EaseOut => t * (2 - t),
        Easing.EaseInOut => t * t * (3 - 2 * t),
        // One small overshoot: quick off the mark, soft to rest.
        Easing.BounceIn => 1 + 2.2f * MathF.Pow(t - 1, 3) + 1.2f * MathF.Pow(t - 1, 2),
        Easing.BounceOut => t * t * (2.2f * t - 1.2f),
        _ => t,
    };

    private protected static T On<T>(SceneObject it, float duration, Easing easing) where T : Tween, new()
    {
        var tween = it.Get<T>();
        if (tween == null) it.Add(tween = new T { Waits = true });
        (tween.Duration, tween.Easing) = (duration, easing);
        (tween.Delay, tween.Repeat, tween.OnFinished, tween.Progress) = (0, Repeat.Once, null, 0);
        tween.Play(1);
        return tween;
    }
}
