using Tessarn.Engine.Input;

namespace Tessarn.Engine.Widgets;

/// <summary>A grip that is dragged along a line, or a line that is pressed where the grip shall go.</summary>
public sealed class Slider : Component, ITouchTarget
{
    const float ShortestGrip = 48;

    public Widget? Track;
    public Transform? Thumb;
    public Sprite? Foreground;
    /// <summary>Runs from the top down in place of to the right.</summary>
    public bool Standing;
    /// <summary>How many places the grip can stand in; 0 for any.</summary>
    public int Steps;
    public readonly List<Action> onChange = [];
    float value, grabbed;

    public float Value
    {
        get => value;
        set
        {
            var to = Math.Clamp(value, 0, 1);
            if (Steps > 1) to = MathF.Round(to * (Steps - 1)) / (Steps - 1);
            if (to == this.value) return;
            this.value = to;
            Show();
            RunAll(onChange);
        }
    }

    /// <summary>How much of the line the grip covers. At 0 it keeps its own size.</summary>
    public float Share { get; set { if (field == value) return; field = value; Show(); } }

    /// <summary>Shows which part of a list is in view, and tells nobody. The bar is there while there is anything to scroll.</summary>
    /// <param name="position">How far the list has been moved.</param>
    /// <param name="range">How far it can be.</param>
    /// <param name="view">How much of it is seen at once.</param>
    public void Tell(float position, float range, float view)
    {
        Object.Active = range > 0;
        Share = view / (view + range);
        var to = range > 0 ? Math.Clamp(position / range, 0, 1) : 0;
        if (to == value) return;
        value = to;
        Show();
    }

    float Line => Track == null ? 0 : Standing ? Track.Size.Y : Track.Size.X;
    float Grip => Share > 0 ? Math.Clamp(Line * Share, Math.Min(ShortestGrip, Line), Line) : 0;
    /// <summary>Where the grip's middle is along the line.</summary>
    float Middle => Grip / 2 + (Line - Grip) * value;

    protected internal override void Wake() { Track ??= Object.Get<Widget>(); Show(); }

    void ITouchTarget.Pressed(Touch touch)
    {
        if (Under(touch) is not { } at) return;
        // A long grip is held where it was taken.
        grabbed = MathF.Abs(at - Middle) <= Grip / 2 ? at - Middle : 0;
        Follow(touch);
    }

    void ITouchTarget.Dragged(Touch touch) => Follow(touch);
    bool ITouchTarget.Scrolled(float steps) { Value += steps * (Standing ? -0.05f : 0.05f); return true; }

    /// <summary>How far along the line the finger is.</summary>
    float? Under(Touch touch)
    {
        if (Track == null || Picking.Under(Track, touch.Position) is not { } at) return null;
        return Standing ? Track.Max.Y - at.Y : at.X - Track.Min.X;
    }

    void Follow(Touch touch)
    {
        if (Under(touch) is { } at && Line > Grip) Value = (at - grabbed - Grip / 2) / (Line - Grip);
    }

    void Show()
    {
        if (Track == null) return;
        if (Thumb != null)
        {
            var at = Thumb.LocalPosition;
            Thumb.LocalPosition = Standing ? at with { Y = Track.Max.Y - Middle } : at with { X = Track.Min.X + Middle };
            if (Share > 0 && Thumb.Object.Get<Widget>() is { } grip) grip.Size = Standing ? grip.Size with { Y = Grip } : grip.Size with { X = Grip };
        }
        if (Foreground == null) return;
        Foreground.Mode = SpriteMode.Filled;
        if (Standing) (Foreground.Fill, Foreground.FillFromEnd) = (FillKind.Vertical, true);
        Foreground.FillAmount = value;
    }
}
