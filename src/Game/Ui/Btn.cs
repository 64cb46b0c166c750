/*
 * Turns touches on a widget into calls on the screen that owns it, passing the widget's own object
 * so that the screen can tell its buttons apart. Each touch handler asks Hears first, so nothing
 * is forwarded until bin and binfo are set, which SetBin does from Wake or for a caller. Press and
 * Release share isPressed and dragDis: Press arms the click, Release delivers it if it is still
 * armed, and DisFx then clears both.
 */
using Tessarn.Engine.Input;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Tweens;

namespace Tessarn.Game.Ui;

public enum ButtonFx { NO, ALPHA, SCALE }

/// <summary>Makes a widget a button of a screen: filters its touches, plays its sound and look, and forwards them.</summary>
public sealed class Btn : Component, ITouchTarget
{
    const string NoSound = "none";

    /// <summary>False while only buttons marked as exceptions may be touched: before a battle starts and in guided steps.</summary>
    public static bool globalSwitch = true;

    public SceneObject? bin;
    public bool isEnable = true;
    public bool except;
    public string sfxName = NoSound;
    public ButtonFx btnFx;
    /// <summary>Something dropped on the widget counts as a click.</summary>
    public bool dropDown;
    public bool useDragIn, useDragOut, keepDragPress;
    /// <summary>The sum of squared drag steps up to which a release still clicks; 0 or less for any.</summary>
    public float dragCancelDis = -1;
    public bool isPressed;
    public ButtonInterface? binfo;
    public float dragDis;

    public void SetBin(SceneObject obj)
    {
        bin = obj;
        binfo = obj.Get<ButtonInterface>();
    }

    public bool checkAllowTouch() => isEnable && (globalSwitch || except);

    protected override void Wake()
    {
        if (bin != null) SetBin(bin);
        else Outlog.Debug(Name + " not find btn source", Object);
    }

    bool Hears => bin.IsAlive() && binfo.IsAlive() && checkAllowTouch();

    void ITouchTarget.Pressed(Touch touch) { if (Hears) Press(); }
    void ITouchTarget.Released(Touch touch) { if (Hears) Release(); }
    void ITouchTarget.DragEnded(Touch touch) { if (Hears) binfo!.procDragEnd(Object); }

    void ITouchTarget.Dragged(Touch touch)
    {
        if (!Hears) return;
        binfo!.procDrag(Object, touch.Delta);
        if (dragCancelDis > 0) dragDis += touch.Delta.LengthSquared();
    }

    void ITouchTarget.DraggedOut(Touch touch)
    {
        if (!Hears) return;
        binfo!.procDragOut(Object);
        // Leaving counts as the release here: the click fires at once, and the later real release
        // finds isPressed cleared and clicks nothing. Without useDragOut or keepDragPress, leaving
        // only disarms the click.
        if (useDragOut) Release();
        else if (!keepDragPress) isPressed = false;
    }

    void ITouchTarget.DraggedOver(Touch touch)
    {
        if (!Hears) return;
        binfo!.procDragIn(Object);
        if (useDragIn) Press();
    }

    void ITouchTarget.Dropped(Touch touch, SceneObject dragged)
    {
        if (!Hears || !dropDown) return;
        // Release clicks only when isPressed is set, so a drop has to press first.
        Press();
        Release();
    }

    void Press()
    {
        isPressed = true;
        if (sfxName != NoSound) AudioTools.Instance.PlaySE(sfxName);
        ShowFx();
        binfo!.procTouchDown(Object);
    }

    void Release()
    {
        // With dragCancelDis at 100, steps of 6 and 8 pixels sum to 36 + 64 = 100 and still click.
        // Ten steps of 1 pixel count only 10, one step of 10 counts 100.
        if (isPressed && (dragCancelDis <= 0 || dragDis <= dragCancelDis)) binfo!.procTouchUp(Object);
        DisFx();
    }

    public void ShowFx()
    {
        if (btnFx == ButtonFx.ALPHA) NSpringAlpha.Begin(Transform, 0.1f, 0.8f, NSpringTween.TweenType.Linear);
        if (btnFx == ButtonFx.SCALE) NSpringScale.Begin(Transform, 0.1f, new(1.1f), NSpringTween.TweenType.Linear);
    }

    public void DisFx()
    {
        if (!bin.IsAlive()) return;
        isPressed = false;
        dragDis = 0;
        if (btnFx == ButtonFx.ALPHA) NSpringAlpha.Begin(Transform, 0.1f, 1, NSpringTween.TweenType.Linear);
        if (btnFx == ButtonFx.SCALE)
        {
            // A scale tween still running could overwrite the reset below, so it is stopped first.
            if (Object.Get<NSpringScale>() is { } growing) growing.isPlay = false;
            Transform.LocalScale = Vector3.One;
        }
        binfo?.procCloseFX();
    }
}
