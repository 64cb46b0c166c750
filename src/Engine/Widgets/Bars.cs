using System.Numerics;
using Tessarn.Engine.Input;

namespace Tessarn.Engine.Widgets;

/// <summary>Fills a sprite by its value. The value is kept as it is given and drawn between 0 and 1.</summary>
public sealed class ProgressBar : Component
{
    public Sprite? Foreground;
    float value;

    public float Value
    {
        get => value;
        set { this.value = value; Show(); }
    }

    protected internal override void Wake()
    {
        if (Foreground == null) foreach (var child in Transform.Children) Foreground ??= child.Object.Get<Sprite>();
        Show();
    }

    void Show()
    {
        if (Foreground == null) return;
        if (!Foreground.IsSimpleFill) Foreground.Mode = SpriteMode.Filled;
        Foreground.FillAmount = Math.Clamp(value, 0, 1);
    }
}

/// <summary>A grip that is dragged along a line, or a line that is pressed where the grip shall go.</summary>
public sealed class Slider : Component, ITouchTarget
{
    public Widget? Track;
    public Transform? Thumb;
    public Sprite? Foreground;
    /// <summary>How many places the grip can stand in; 0 for any.</summary>
    public int Steps;
    public readonly List<Action> onChange = [];
    float value;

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

    protected internal override void Wake() { Track ??= Object.Get<Widget>(); Show(); }
    void ITouchTarget.Pressed(Touch touch) => Follow(touch);
    void ITouchTarget.Dragged(Touch touch) => Follow(touch);
    bool ITouchTarget.Scrolled(float steps) { Value += steps * 0.05f; return true; }

    void Follow(Touch touch)
    {
        if (Track == null || Places.Under(Track, touch.Position) is not { } at) return;
        Value = (at.X - Track.Min.X) / Track.Size.X;
    }

    void Show()
    {
        if (Track == null) return;
        if (Thumb != null) Thumb.LocalPosition = Thumb.LocalPosition with { X = Track.Min.X + Track.Size.X * value };
        if (Foreground == null) return;
        Foreground.Mode = SpriteMode.Filled;
        Foreground.FillAmount = value;
    }
}

/// <summary>Where points of the display lie on widgets.</summary>
public static class Places
{
    /// <summary>The first camera that shows the object's layer.</summary>
    public static Camera? CameraOf(SceneObject it)
    {
        foreach (var camera in it.Stage.Cameras)
            if (camera.IsRunning && camera.Target == null && camera.Orthographic && camera.Sees(it.Layer)) return camera;
        return null;
    }

    /// <summary>The point under a pixel, in the widget's own measure.</summary>
    public static Vector2? Under(Component widget, Vector2 pixel)
    {
        if (CameraOf(widget.Object) is not { } camera) return null;
        var local = widget.Transform.ToLocal(camera.ScreenToWorld(new(pixel, 0)));
        return new(local.X, local.Y);
    }
}
