using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;

namespace Tessarn.Game.Ui;

/// <summary>
/// The base of the lobby's tabs, bars and popups: wires buttons to actions, steers the ship showcase and shows the
/// pointing hand. How ships, chests and currencies are told stands in the other parts of this class.
/// </summary>
public abstract partial class BasePanel : ButtonInterface
{
    public MasterControl? masterControl;
    public Transform? itemGuide;
    public bool multiTouch;
    public float touchDistance;
    /// <summary>A step of the wheel zooms as fingers do that move so many pixels apart.</summary>
    const float WheelSpread = 60;

    protected override string GetChildPoolName() => "BasePanel";

    /// <summary>The player leaves this tab: it moves out and destroys itself.</summary>
    public virtual void HideSelf() { }
    /// <summary>Called once a second while this is the current tab.</summary>
    public virtual void ShowCountDown() { }
    public virtual void RefreshGoldOrGemStatus() { }

    /// <summary>The button shrinks while it is pressed.</summary>
    public void BtnBindEvent(EventTrigger btn, Action? action, string effectName)
    {
        var at = btn.Transform;
        BindButton(btn, action, effectName, () => at.LocalScale = new(0.95f, 0.95f, 1), () => at.LocalScale = Vector3.One);
    }

    /// <summary>The button shows its pressed picture: "_n" in its name gives way to "_p", any other change is put behind it.</summary>
    public void BtnBindChangeEvent(EventTrigger btn, Action? action, string effectName, bool isOutside = false, string change = "_p")
    {
        var (press, restore) = PictureLook(btn, change);
        BindButton(btn, action, effectName, press, restore);
    }

    public void BtnBindChangeEvent(EventTrigger btn, Color p_color, Action? action, string effectName)
    {
        var (press, restore) = ColorLook(btn, p_color);
        BindButton(btn, action, effectName, press, restore);
    }

    /// <summary>For rows of a list: a drag that begins on them scrolls the list, only a click acts.</summary>
    public void BtnBindScrollItemEvent(EventTrigger btn, Color p_color, Action? action, string effectName)
    {
        var (press, restore) = ColorLook(btn, p_color);
        BindRow(btn, action, effectName, press, restore);
    }

    public void BtnBindScrollItemEvent(EventTrigger btn, Action? action, string effectName, string change)
    {
        var (press, restore) = PictureLook(btn, change);
        BindRow(btn, action, effectName, press, restore);
    }

    public void BtnBindScrollItemEvent(EventTrigger btn, Transform spriteSelect, Action? action, string effectName) =>
        BindRow(btn, action, effectName, () => spriteSelect.Object.Active = true, () => spriteSelect.Object.Active = false);

    static (Action Press, Action Restore) PictureLook(EventTrigger btn, string change)
    {
        if (btn.Object.Get<Sprite>() is not { } sprite) return (static () => { }, static () => { });
        var normal = sprite.SpriteName;
        var pressed = change == "_p" ? normal.Replace("_n", "_p", StringComparison.Ordinal) : normal + change;
        return (() => sprite.SpriteName = pressed, () => sprite.SpriteName = normal);
    }

    static (Action Press, Action Restore) ColorLook(EventTrigger btn, Color pressed)
    {
        if (btn.Object.Get<Sprite>() is not { } sprite) return (static () => { }, static () => { });
        var normal = sprite.Color;
        return (() => sprite.Color = pressed, () => sprite.Color = normal);
    }

    static void BindButton(EventTrigger btn, Action? action, string effectName, Action press, Action restore)
    {
        Clear(btn.onPress, btn.onRelease, btn.onDragEnd, btn.onDragStart, btn.onDragOut, btn.onClick);
        var notUse = true;
        btn.onPress.Add(() =>
        {
            notUse = true;
            AudioTools.Instance.PlayOE(effectName);
            press();
        });
        btn.onRelease.Add(End);
        btn.onDragEnd.Add(End);

        // A touch ends with both events, or with the release alone.
        void End()
        {
            restore();
            if (action == null || !notUse || btn.Stage.Pointers.Current?.Over != btn.Object) return;
            notUse = false;
            action();
        }
    }

    static void BindRow(EventTrigger btn, Action? action, string effectName, Action press, Action restore)
    {
        Clear(btn.onPress, btn.onRelease, btn.onDragOut, btn.onDragStart, btn.onClick);
        btn.onPress.Add(press);
        btn.onRelease.Add(restore);
        btn.onDragStart.Add(restore);
        btn.onClick.Add(() =>
        {
            AudioTools.Instance.PlayOE(effectName);
            action?.Invoke();
        });
    }

    static void Clear(params ReadOnlySpan<List<Action>> lists) { foreach (var list in lists) list.Clear(); }

    /// <summary>One finger turns the lobby's showcase, two or the wheel zoom it.</summary>
    public void WidgetBindAroundView(EventTrigger etr, MasterControl mc)
    {
        etr.onPress.Add(() =>
        {
            var down = Stage.Pointers.Touches.Count;
            if (!multiTouch && down > 1) (multiTouch, touchDistance) = (true, Spread());
            else if (multiTouch && down <= 1) (multiTouch, touchDistance) = (false, 0);
        });
        etr.onDrag.Add(() =>
        {
            if (!multiTouch)
            {
                var delta = Stage.Pointers.Current?.Delta ?? default;
                mc.around?.Around(delta.X, delta.Y);
            }
            else if (Stage.Pointers.Touches.Count > 1)
            {
                var spread = Spread();
                mc.around?.Zoom(spread - touchDistance);
                touchDistance = spread;
            }
            else (multiTouch, touchDistance) = (false, 0);
        });
        etr.onScroll.Add(steps => mc.around?.Zoom(steps * WheelSpread));

        float Spread() => Vector2.Distance(Stage.Pointers.Touches[0].Position, Stage.Pointers.Touches[1].Position);
    }

    public void ShowAndHideSelf(bool isShow, SceneObject obj)
    {
        if (isShow && obj.Get<Panel>() is { Alpha: >= 1 }) return;
        var fade = TweenAlpha.Begin(obj, 0.3f, isShow ? 1 : 0, isShow ? Easing.EaseIn : Easing.EaseOut);
        fade.OnFinished = fade.Destroy;
    }

    /// <summary>Puts the pointing hand beside a button.</summary>
    public void ShowItemGuide(Transform btn, Vector3 vec, bool isReset)
    {
        if (itemGuide.IsAlive() && !isReset)
        {
            itemGuide.Object.Active = true;
            itemGuide.SetParent(btn);
        }
        else itemGuide = ResourceLoader.CreateAndInitObject("RerodeviPrefab/ItemGuide", btn)?.Transform;
        if (itemGuide != null) itemGuide.LocalPosition = vec;
    }

    public void HideItemGuide() => itemGuide?.Object.Destroy();
    public void DisableItemGuide() { if (itemGuide.IsAlive()) itemGuide.Object.Active = false; }
}
