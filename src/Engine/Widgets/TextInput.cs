using System.Numerics;
using Tessarn.Engine.Input;

namespace Tessarn.Engine.Widgets;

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
    public readonly List<Action<SceneObject, bool>> onFocus = [];
    public readonly List<Action> onChange = [], onSubmit = [];
    string value = "";
    /// <summary>Where typing goes on, and the first letter that there is room for.</summary>
    int cursor, first;

    /// <summary>The field that keys go to now.</summary>
    public static TextInput? Focused(Stage stage) => stage.Focus is TextInput { IsDestroyed: false } field ? field : null;

    public string Value { get => value; set => Change(value ?? "", int.MaxValue); }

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
            cursor = this.value.Length;
            Show();
            foreach (var action in onFocus.ToArray()) Guard(() => action(Object, value), action.Method.Name);
        }
    }

    protected internal override void Wake()
    {
        Label ??= Object.GetBelow<Label>();
        if (Label != null) Label.HasMarkup = false;
        Show();
    }

    /// <summary>By now the label has its final size.</summary>
    protected internal override void Start() => Show();

    protected internal override void Hidden() => IsSelected = false;
    protected internal override void Destroyed() => IsSelected = false;

    protected internal override void LateStep()
    {
        if (Caret != null) Caret.Alpha = IsSelected && Clock.RealTime % 1 < 0.55 ? 1 : 0;
    }

    void LeaveOnPress(SceneObject? pressed) { if (pressed != Object) IsSelected = false; }

    void ITouchTarget.Clicked(Touch touch)
    {
        IsSelected = true;
        if (Label == null || Places.Under(Label, touch.Position) is not { } at) return;
        var nearest = Enumerable.Range(first, value.Length - first + 1).MinBy(letter => MathF.Abs(Label.PlaceOf(letter - first) + Label.Min.X - at.X));
        cursor = IsInsideSign(nearest) ? nearest + 1 : nearest;
        Show();
    }

    bool IKeyTarget.Typed(char letter)
    {
        if (!char.IsControl(letter)) Change(value.Insert(cursor, letter.ToString()), cursor + 1);
        return true;
    }

    bool IKeyTarget.KeyDown(Key key, bool repeat)
    {
        switch (key)
        {
            case Key.Backspace: Remove(Before(cursor), cursor); break;
            case Key.Delete: Remove(cursor, After(cursor)); break;
            case Key.Left: Move(Before(cursor)); break;
            case Key.Right: Move(After(cursor)); break;
            case Key.Home: Move(0); break;
            case Key.End: Move(value.Length); break;
            case Key.V when Stage.Keyboard.Control:
                foreach (var letter in Stage.Platform.Clipboard) ((IKeyTarget)this).Typed(letter);
                break;
            case Key.C when Stage.Keyboard.Control && !IsPassword: Stage.Platform.Clipboard = value; break;
            case Key.Enter:
                RunAll(onSubmit);
                IsSelected = false;
                break;
            case Key.Escape: IsSelected = false; break;
        }
        return true;
    }

    int Before(int place) => Math.Max(0, IsInsideSign(place - 1) ? place - 2 : place - 1);
    int After(int place) => Math.Min(value.Length, IsInsideSign(place + 1) ? place + 2 : place + 1);
    /// <summary>Signs outside the basic plane stand in two places.</summary>
    bool IsInsideSign(int place) => place > 0 && place < value.Length && char.IsLowSurrogate(value[place]);

    void Remove(int from, int to) => Change(value.Remove(from, to - from), from);

    void Move(int to)
    {
        cursor = to;
        Show();
    }

    void Change(string to, int place)
    {
        if (Limit > 0 && to.Length > Limit)
        {
            // Typing into a full field must not push out what stands at its end.
            if (place <= Limit && value.Length == Limit) return;
            to = to[..(char.IsHighSurrogate(to[Limit - 1]) ? Limit - 1 : Limit)];
        }
        cursor = Math.Min(place, to.Length);
        if (value == to) return;
        value = to;
        Show();
        RunAll(onChange);
    }

    void Show()
    {
        if (Hint != null) Hint.Object.Active = value.Length == 0 && !IsSelected;
        if (Label == null) return;
        var shown = IsPassword ? new string('•', value.Length) : value;
        if (!IsSelected) { first = 0; Label.Text = shown; return; }
        // The text moves along so that the place where one types is always seen.
        first = Math.Min(first, cursor);
        while (first < cursor && Label.WidthOf(shown.AsSpan(first, cursor - first)) > Label.Width) first = After(first);
        Label.Text = shown[first..];
        if (Caret != null) Caret.Transform.LocalPosition = Label.Transform.LocalPosition + new Vector3(Label.Min.X + Label.PlaceOf(cursor - first) + 1, 0, 0);
    }
}
