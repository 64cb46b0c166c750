using System.Globalization;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui.Tweens;

/// <summary>Counts a label down, with a pulse for every second.</summary>
public sealed class NSpringCountDown : Component
{
    public int cur;
    public Action? cb;
    public Transform? target;

    public static void Begin(Transform target, int src, Action? callback)
    {
        if (src <= 0) { callback?.Invoke(); return; }
        var countDown = target.Object.GetOrAdd<NSpringCountDown>();
        (countDown.target, countDown.cur, countDown.cb) = (target, src, callback);
        countDown.Play();
    }

    public void Play()
    {
        if (!target.IsAlive()) return;
        target.LocalScale = new(2, 2, 2);
        if (target.Object.Get<Label>() is { } label) label.Text = cur.ToString(CultureInfo.InvariantCulture);
        NSpringScale.Begin(target, 1, Vector3.One, RedCallBack, NSpringTween.TweenType.Spring);
    }

    public void RedCallBack()
    {
        if (--cur >= 1) { Play(); return; }
        if (target.OrNull()?.Object.Get<Label>() is { } label) label.Text = "";
        cb?.Invoke();
    }
}

/// <summary>How one item of a fly-in appears: it fades in where the reward came from and springs to its place.</summary>
public sealed class UIRandomMove : Component
{
    public Transform? target;
    public Vector2 randomDir;
    public float moveTime = 0.8f;

    public void SetPos(Vector3 pos) { if (target.IsAlive()) target.Position = pos; }

    // Not to be seen before it moves: it may be made when the frame's starts are over.
    protected override void Wake() { if (target.OrNull()?.Object.Get<Widget>() is { } widget) widget.Alpha = 0; }

    protected override void Start()
    {
        if (!target.IsAlive()) return;
        NSpringAlpha.Begin(target, moveTime * 0.2f, 1, NSpringTween.TweenType.EaseOut);
        NSpringPos.Begin(target, moveTime * 0.4f, Vector3.Zero, NSpringTween.TweenType.Spring);
    }
}
