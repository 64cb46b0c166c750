namespace Tessarn.Game.Ui.Tweens;

/// <summary>
/// Animates one property of one object along a fixed curve. A screen that only slides or fades takes the toolkit's tweens
/// (<see cref="Engine.Tweens.TweenPosition"/>); these can also spring, fly through the world and come back. Their static Begin forms start them:
/// there is one component of a kind for each object, which a new Begin redirects from where the object stands.
/// What a Begin form does not mention keeps its value from the one before.
/// </summary>
public abstract class NSpringTween : Component
{
    public enum TweenType { Linear, EaseIn, EaseOut, EaseInOut, Spring, SpringBack, SpringBackEaseIn, SpringBackEaseOut, None }

    static readonly Curve[] curves =
    [
        new(new KeyFrame(0, 0, 0, 1), new KeyFrame(1, 1, 1, 0)),
        new(new KeyFrame(0, 0), new KeyFrame(1, 1, 2, 0)),
        new(new KeyFrame(0, 0, 0, 2), new KeyFrame(1, 1)),
        new(new KeyFrame(0, 0), new KeyFrame(1, 1)),
        new(new KeyFrame(0, 0), new KeyFrame(0.7f, 1.1f), new KeyFrame(0.85f, 0.95f), new KeyFrame(1, 1)),
        new(new KeyFrame(0, 0, 0, 1), new KeyFrame(1, 0, 1, 0)),
        new(new KeyFrame(0, 0, 0, 1), new KeyFrame(1, 0, 2, 0)),
        new(new KeyFrame(0, 0, 0, 2), new KeyFrame(1, 0, 1, 0)),
    ];

    public Transform? target;
    public Curve curve = curves[0];
    public bool playOnStart;
    public float time = 1;
    public float count;
    public bool isPlay;
    public float delayCount;
    public float delay = 1;
    public bool isDelay;
    public bool destroyComponent;
    public bool destroyGo;
    public bool followDestroy;
    public SceneObject? followObj;

    /// <summary>None keeps the curve that the component has.</summary>
    public void SetTweenType(TweenType type)
    {
        if (type is >= 0 and < TweenType.None) curve = curves[(int)type];
    }

    public virtual void Play()
    {
        count = 0;
        delayCount = 0;
        isPlay = true;
    }

    /// <summary>Moves the property on by one frame.</summary>
    protected abstract void Tick(float share);

    /// <summary>False while the animated widget is missing: the tween waits for it.</summary>
    protected virtual bool HasTarget => true;

    protected virtual void Ended() { }

    protected override void Wake()
    {
        target ??= Transform;
        if (playOnStart) Play();
    }

    protected override void LateStep()
    {
        if (!isPlay) return;
        if (followDestroy && !followObj.IsAlive()) { Object.Destroy(); return; }
        if (!HasTarget) return;
        if (isDelay)
        {
            delayCount += Clock.Delta;
            isDelay = delayCount < delay;
            return;
        }
        count += Clock.Delta;
        isPlay = count < time;
        Tick(curve.At(isPlay ? count / time : 1));
        if (!isPlay) Ended();
    }

    private protected static T On<T>(Transform target, float time, TweenType type) where T : NSpringTween, new()
    {
        var tween = target.Object.GetOrAdd<T>();
        tween.target = target;
        tween.time = time;
        tween.SetTweenType(type);
        return tween;
    }

    private protected void DelayBy(float seconds)
    {
        delay = seconds;
        isDelay = true;
    }
}
