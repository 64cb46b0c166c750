using System.Numerics;
using Tessarn.Engine.Input;

namespace Tessarn.Engine.Widgets;

/// <summary>
/// Moves a clipping panel under its clip region: the panel goes one way and its clip offset the other, so that the
/// frame stands still. It glides on after a drag and springs back from beyond its ends.
/// </summary>
public sealed class ScrollView : Component, ITouchTarget
{
    /// <summary>What remains of the speed after a sixtieth of a second.</summary>
    const float Glide = 0.955f;
    /// <summary>What remains of it after a frame under the finger.</summary>
    const float Held = 0.6f;
    const float WheelStep = 120;

    public bool Horizontal;
    public Slider? Bar;
    /// <summary>Room that stays free before and after the content.</summary>
    public float Margin;
    public readonly List<Action> onDragFinished = [];
    Panel? panel;
    Vector2 start;
    float speed;
    float? goal;
    float goalStrength;
    bool setsBar;
    long draggedInFrame;

    public Panel Panel => panel ??= Object.Get<Panel>() ?? throw new InvalidOperationException($"{Object} scrolls without a panel");
    public bool IsDragging { get; private set; }
    /// <summary>A long list of which only a part is there.</summary>
    internal WrapList? List { get; set; }

    /// <summary>How far the content has been moved from its start: up, or to the left.</summary>
    public float Position
    {
        get => Horizontal ? start.X - Transform.LocalPosition.X : Transform.LocalPosition.Y - start.Y;
        set
        {
            var shift = value - Position;
            if (shift == 0) return;
            var by = Horizontal ? new Vector2(-shift, 0) : new Vector2(0, shift);
            Transform.LocalPosition += new Vector3(by, 0);
            Panel.ClipOffset -= by;
            ShowBar();
        }
    }

    /// <summary>How far it can go.</summary>
    public float Range
    {
        get
        {
            var length = List.OrNull()?.Length ?? (Horizontal ? Box.Below(Transform).Size.X : Box.Below(Transform).Size.Y);
            return Math.Max(0, length + Margin * 2 - (Horizontal ? Panel.ClipRegion.Z : Panel.ClipRegion.W));
        }
    }

    /// <summary>0 at the start, 1 at the end.</summary>
    public float Value { get => Range is > 0 and var range ? Math.Clamp(Position / range, 0, 1) : 0; set { speed = 0; goal = null; Position = value * Range; } }

    public void ResetPosition() { speed = 0; goal = null; Position = 0; }
    /// <summary>Looks again at how long the content is.</summary>
    public void UpdatePosition() { Position = Math.Clamp(Position, 0, Range); ShowBar(); }
    /// <summary>Goes to a place by itself; a strength of 0 means at once.</summary>
    public void SpringTo(float position, float strength = 13)
    {
        speed = 0;
        if (strength <= 0) { Position = position; return; }
        (goal, goalStrength) = (position, strength);
    }

    protected internal override void Wake()
    {
        start = new(Transform.LocalPosition.X, Transform.LocalPosition.Y);
        Panel.Clips = true;
        if (Bar != null) Bar.onChange.Add(FollowBar);
    }

    void ITouchTarget.DragStarted(Touch touch) => DragStart();
    void ITouchTarget.Dragged(Touch touch) => Drag(touch.Delta);
    void ITouchTarget.DragEnded(Touch touch) => DragEnd();
    bool ITouchTarget.Scrolled(float steps)
    {
        if (Range <= 0) return false;
        SpringTo(Math.Clamp((goal ?? Position) - steps * WheelStep, 0, Range), 18);
        return true;
    }

    public void DragStart() { IsDragging = true; speed = 0; goal = null; }

    public void Drag(Vector2 pixels)
    {
        if (!IsDragging) return;
        var way = (Horizontal ? -pixels.X : pixels.Y) / Stage.Display.PixelsPerUnit;
        // Beyond its ends the content follows only half.
        if (Position < 0 || Position > Range) way *= 0.5f;
        Position += way;
        speed = speed * Held + way * (1 - Held) / Math.Max(Clock.RealDelta, 0.004f);
        draggedInFrame = Clock.Frame;
    }

    public void DragEnd()
    {
        IsDragging = false;
        RunAll(onDragFinished);
    }

    protected internal override void LateStep()
    {
        if (IsDragging)
        {
            // A list that a finger holds still stays where it is let go.
            if (draggedInFrame != Clock.Frame) speed *= Held;
            return;
        }
        var dt = Clock.Delta;
        if (goal is { } to)
        {
            Position += (to - Position) * (1 - MathF.Exp(-goalStrength * dt));
            if (MathF.Abs(to - Position) < 0.3f) { Position = to; goal = null; }
            return;
        }
        if (speed != 0)
        {
            Position += speed * dt;
            speed *= MathF.Pow(Glide, dt * 60);
            if (MathF.Abs(speed) < 8) speed = 0;
        }
        if (speed == 0 && Position == 0) return;
        var range = Range;
        if (Position < 0 || Position > range) SpringTo(Math.Clamp(Position, 0, range));
    }

    void ShowBar()
    {
        if (Bar == null) return;
        setsBar = true;
        Bar.Value = Value;
        setsBar = false;
    }

    void FollowBar() { if (!setsBar) Value = Bar!.Value; }
}

/// <summary>Hands drags that begin on a widget to the scroll view around it, so that rows can be tapped and pulled.</summary>
public sealed class DragForwarder : Component, ITouchTarget
{
    public ScrollView? View;

    ScrollView? Around => View ??= Transform.Parent?.Object.GetAbove<ScrollView>();
    void ITouchTarget.DragStarted(Touch touch) => Around?.DragStart();
    void ITouchTarget.Dragged(Touch touch) => Around?.Drag(touch.Delta);
    void ITouchTarget.DragEnded(Touch touch) => Around?.DragEnd();
}

/// <summary>
/// Shows a long list with as many rows as it has children: those that leave the view at one end come in at the other.
/// Real indices run from 0 downwards, to <see cref="MinIndex"/>.
/// </summary>
public sealed class WrapList : Component
{
    public float ItemSize = 100;
    public bool Horizontal;
    /// <summary>Fills a row: its object, its place among the children, its real index (0, -1, -2 …).</summary>
    public Action<Transform, int, int>? OnFill;
    ScrollView? view;
    readonly List<Transform> rows = [];
    int[] shown = [];
    float lastPosition = float.NaN;

    internal float Length => Count * ItemSize;

    /// <summary>The last entry, as a negative number; 1 when there is none.</summary>
    public int MinIndex = 1;
    public int MaxIndex;
    public int Count { get => MinIndex > MaxIndex ? 0 : MaxIndex - MinIndex + 1; set { MaxIndex = 0; MinIndex = value == 0 ? 1 : 1 - value; } }

    protected internal override void Wake()
    {
        view = Object.GetAbove<ScrollView>();
        if (view != null) view.List = this;
        Collect();
    }

    /// <summary>Takes the children there are and fills them all anew.</summary>
    public void SortBasedOnScrollMovement() { Collect(); Refresh(); }

    public void Refresh()
    {
        Array.Fill(shown, int.MaxValue);
        lastPosition = float.NaN;
        Follow();
    }

    protected internal override void LateStep() => Follow();

    void Collect()
    {
        rows.Clear();
        rows.AddRange(Transform.Children);
        shown = new int[rows.Count];
        Array.Fill(shown, int.MaxValue);
        lastPosition = float.NaN;
    }

    void Follow()
    {
        var position = view?.Position ?? 0;
        if (rows.Count == 0 || position == lastPosition) return;
        lastPosition = position;
        var count = Count;
        // The rows in hand stand around what is in view, one of them before it.
        var first = Math.Clamp((int)(position / ItemSize) - 1, 0, Math.Max(0, count - rows.Count));
        for (var i = 0; i < rows.Count; i++)
        {
            var entry = first + i;
            // An entry keeps its row while it is in view.
            var row = entry % rows.Count;
            var isThere = entry < count;
            rows[row].Object.Active = isThere;
            if (!isThere || shown[row] == entry) continue;
            shown[row] = entry;
            rows[row].LocalPosition = Horizontal ? new(entry * ItemSize, 0, 0) : new(0, -entry * ItemSize, 0);
            OnFill?.Invoke(rows[row], row, -entry);
        }
    }
}
