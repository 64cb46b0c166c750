using Tessarn.Engine.Input;
using Tessarn.Game.Ui.Dialogs;

namespace Tessarn.Game.Battle.Hud;

/// <summary>
/// The mouse looks: every way of it is a drag on the sea. It stays held while the ship is sunk or the screen dark, for hands don't stop
/// turning and firing, and a free pointer would click beside the window. Whatever waits for a click gives it back, and so does Ctrl; Alt
/// too, but many Linux desktops keep its clicks for themselves.
/// </summary>
public sealed class MouseLook : Component
{
    /// <summary>Pixels of view for one of the mouse.</summary>
    public float Speed = 0.35f;
    public BatUISource hud = null!;
    public SceneObject view = null!;

    /// <summary>In the first lesson the officer's welcome is answered by a click: there is nothing to look for yet.</summary>
    bool IsFree => hud.pc.pause || !view.Active
        || hud.itemChat.IsOpen || Stage.Focus != null || TipTools.HasDailog()
        || Stage.Keyboard.Control || Stage.Keyboard.IsHeld(Key.LeftAlt);

    protected override void Step()
    {
        var holds = Stage.Platform.HoldsMouse = !IsFree;
        if (holds && view.IsActive && Stage.Pointers.Turned != default) Stage.Pointers.DragByKey(view, Stage.Pointers.Turned * Speed);
    }

    protected override void Destroyed() => Stage.Platform.HoldsMouse = false;
}
