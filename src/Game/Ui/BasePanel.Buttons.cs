using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;

namespace Tessarn.Game.Ui;

/// <summary>
/// Wires buttons to actions. A button acts where the finger is let go over it. One that hangs in a list acts on a click alone,
/// since it travels with the finger: a drag that begins on it scrolls the list.
/// </summary>
partial class BasePanel
{
    protected const string ClickSound = "ClickBtn";

    /// <summary>The button shrinks while it is pressed.</summary>
    public void BtnBindEvent(EventTrigger btn, Action? action, string effectName = ClickSound) => Bind(btn, action, effectName, () =>
    {
        btn.Transform.LocalScale = new(0.95f, 0.95f, 1);
        return () => btn.Transform.LocalScale = Vector3.One;
    });

    /// <summary>The button shows its pressed picture: "_n" in its name gives way to "_p", any other change is put behind it.</summary>
    public void BtnBindChangeEvent(EventTrigger btn, Action? action, string effectName = ClickSound, string change = "_p") =>
        Bind(btn, action, effectName, () => ShowPressed(btn, change));

    public void BtnBindChangeEvent(EventTrigger btn, Color p_color, Action? action, string effectName = ClickSound) =>
        Bind(btn, action, effectName, () => ShowPressed(btn, p_color));

    public void BtnBindScrollItemEvent(EventTrigger btn, Color p_color, Action? action, string effectName = ClickSound) =>
        BindRow(btn, action, effectName, () => ShowPressed(btn, p_color));

    public void BtnBindScrollItemEvent(EventTrigger btn, Transform spriteSelect, Action? action, string effectName = ClickSound) =>
        BindRow(btn, action, effectName, () =>
    {
        spriteSelect.Object.Active = true;
        return () => spriteSelect.Object.Active = false;
    });

    /// <summary>For tabs and rows: they act at once, where a button waits until it is let go.</summary>
    public static void OnPress(EventTrigger widget, Action action) => widget.onPress.Add(() =>
    {
        AudioTools.Instance.PlayOE(ClickSound);
        action();
    });

    // The resting look is read when the press begins and comes back only over the pressed one: a screen may change either meanwhile.

    static Action? ShowPressed(EventTrigger btn, string change)
    {
        // The kit's buttons do this by themselves.
        if (btn.Object.Get<PressLook>() != null || btn.Object.Get<Sprite>() is not { } sprite) return null;
        var normal = sprite.SpriteName;
        var pressed = sprite.SpriteName = change == "_p" ? normal.Replace("_n", "_p", StringComparison.Ordinal) : normal + change;
        return () => { if (sprite.SpriteName == pressed) sprite.SpriteName = normal; };
    }

    static Action? ShowPressed(EventTrigger btn, Color pressed)
    {
        if (btn.Object.Get<Sprite>() is not { } sprite) return null;
        var normal = sprite.Color;
        sprite.Color = pressed;
        return () => { if (sprite.Color == pressed) sprite.Color = normal; };
    }

    /// <param name="press">Shows the pressed look, and gives what takes it back.</param>
    static void Bind(EventTrigger btn, Action? action, string effectName, Func<Action?> press)
    {
        if (btn.Transform.Parent?.Object.GetAbove<IScroller>() != null)
        {
            BindRow(btn, action, effectName, press);
            return;
        }
        Unbind(btn);
        AudioTools.Instance.Ready(effectName);
        var notUse = true;
        btn.onPress.Add(() =>
        {
            notUse = true;
            AudioTools.Instance.PlayOE(effectName);
            btn.Rest = press();
        });
        btn.onRelease.Add(End);
        btn.onDragEnd.Add(End);

        // A touch ends with both events, or with the release alone.
        void End()
        {
            btn.TakeRest();
            if (action == null || !notUse || btn.Stage.Pointers.Current?.Over != btn.Object) return;
            notUse = false;
            action();
        }
    }

    static void BindRow(EventTrigger btn, Action? action, string effectName, Func<Action?> press)
    {
        Unbind(btn);
        AudioTools.Instance.Ready(effectName);
        btn.Object.GetOrAdd<DragForwarder>();
        btn.onPress.Add(() => btn.Rest = press());
        btn.onRelease.Add(btn.TakeRest);
        btn.onDragStart.Add(btn.TakeRest);
        btn.onClick.Add(() =>
        {
            AudioTools.Instance.PlayOE(effectName);
            action?.Invoke();
        });
    }

    /// <summary>The button does nothing any more. One that is held looks as it did before the press.</summary>
    public static void Unbind(EventTrigger btn)
    {
        btn.TakeRest();
        foreach (var list in (ReadOnlySpan<List<Action>>)[btn.onPress, btn.onRelease, btn.onDragEnd, btn.onDragStart, btn.onDragOut, btn.onClick])
            list.Clear();
    }
}
