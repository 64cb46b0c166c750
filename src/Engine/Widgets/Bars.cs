using System.Globalization;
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
            foreach (var action in onChange.ToArray()) action();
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

/// <summary>A line of text that is typed into. It gains its focus by a press and loses it by a press elsewhere, Enter or Escape.</summary>
public sealed class TextInput : Component, ITouchTarget, IKeyTarget
{
    public Label? Label;
    /// <summary>Shown while the field is empty.</summary>
    public Transform? Hint;
    public Sprite? Caret;
    /// <summary>The most letters it takes; 0 for any number.</summary>
    public int Limit;
    public bool IsPassword;
    public bool NumbersOnly;
    public readonly List<Action<SceneObject, bool>> onFocus = [];
    public readonly List<Action> onChange = [], onSubmit = [];
    string value = "";

    /// <summary>The field that keys go to now.</summary>
    public static TextInput? Focused(Stage stage) => stage.Focus is TextInput { IsDestroyed: false } field ? field : null;

    public string Value
    {
        get => value;
        set
        {
            value ??= "";
            if (Limit > 0 && value.Length > Limit) value = value[..Limit];
            if (this.value == value) return;
            this.value = value;
            Show();
            foreach (var action in onChange.ToArray()) action();
        }
    }

    public bool IsSelected
    {
        get => Stage.Focus == this;
        set
        {
            if (value == IsSelected) return;
            if (value && Focused(Stage) is { } other) other.IsSelected = false;
            Stage.Focus = value ? this : null;
            if (value) { Stage.Keyboard.Listen(this); Stage.Pointers.Pressing += LeaveOnPress; }
            else { Stage.Keyboard.Ignore(this); Stage.Pointers.Pressing -= LeaveOnPress; }
            Show();
            foreach (var action in onFocus.ToArray()) action(Object, value);
        }
    }

    protected internal override void Wake()
    {
        Label ??= Object.GetBelow<Label>();
        if (Label != null) Label.HasMarkup = false;
        Show();
    }

    protected internal override void Hidden() => IsSelected = false;
    protected internal override void Destroyed() => IsSelected = false;

    protected internal override void LateStep()
    {
        if (Caret == null) return;
        Caret.Alpha = IsSelected && Clock.RealTime % 1 < 0.55 ? 1 : 0;
    }

    void LeaveOnPress(SceneObject? pressed) { if (pressed != Object) IsSelected = false; }
    void ITouchTarget.Clicked(Touch touch) => IsSelected = true;

    bool IKeyTarget.Typed(char letter)
    {
        if (char.IsControl(letter) || NumbersOnly && !char.IsAsciiDigit(letter)) return true;
        Value += letter;
        return true;
    }

    bool IKeyTarget.KeyDown(Key key, bool repeat)
    {
        switch (key)
        {
            case Key.Backspace when value.Length > 0:
                // Letters outside the basic plane stand in two places.
                Value = value[..^(value.Length > 1 && char.IsLowSurrogate(value[^1]) ? 2 : 1)];
                break;
            case Key.V when Stage.Keyboard.Control:
                foreach (var letter in Stage.Platform.Clipboard) ((IKeyTarget)this).Typed(letter);
                break;
            case Key.C when Stage.Keyboard.Control && !IsPassword:
                Stage.Platform.Clipboard = value;
                break;
            case Key.Enter:
                foreach (var action in onSubmit.ToArray()) action();
                IsSelected = false;
                break;
            case Key.Escape:
                IsSelected = false;
                break;
        }
        return true;
    }

    void Show()
    {
        if (Label != null)
        {
            Label.Text = IsPassword ? new string('•', value.Length) : value;
            if (Caret != null)
            {
                var end = Label.Align switch { Align.Left => Label.Min.X + TextWidth, Align.Right => Label.Max.X, _ => (Label.Min.X + Label.Max.X + TextWidth) / 2 };
                Caret.Transform.LocalPosition = Caret.Transform.LocalPosition with { X = Label.Transform.LocalPosition.X + Math.Min(end, Label.Max.X) + 3 };
            }
        }
        if (Hint != null) Hint.Object.Active = value.Length == 0 && !IsSelected;
    }

    float TextWidth => Stage.Interface.Pictures.Measure(Label!.Text, new(Label.FontSize, Label.Weight, Label.Slanted));

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{Object}: {value.Length} letters");
}
