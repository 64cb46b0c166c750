using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Battle.Controls;

/// <summary>A wheel to turn and a lever for the engine. Keys work both, since the mouse is busy looking.</summary>
public sealed class HelmController : Steering
{
    /// <summary>Degrees on the wheel for each step of the turn, and so many its picture turns.</summary>
    const float MAX_ANGLE = 8, ARRWO_ROTATE = 42;
    /// <summary>A touch far down the wheel counts as one so many degrees from straight down.</summary>
    const float arrowArea = 130;
    /// <summary>By this share the scale's arrow turns along with the wheel.</summary>
    const float ArrowShare = 2 / 9f;
    const string helmControl = "helmControl", powers = "power";

    readonly Sprite arrow, arrowBorder, center, power, powerLight;
    readonly AutoRotation hRotation;
    readonly SceneObject dragHint;
    /// <summary>The engine drives: the gear goes up, and down without it.</summary>
    bool isPower;
    bool allowDrag, showsScale;

    public HelmController(Transform panel, SceneObject dragHint)
    {
        this.dragHint = dragHint;
        arrow = panel.Child<Sprite>("Arrow");
        arrowBorder = panel.Child<Sprite>("arrow2");
        center = panel.Child<Sprite>("center");
        power = panel.Child<Sprite>("power/inside");
        powerLight = panel.Child<Sprite>("power/light");
        hRotation = panel.Child<AutoRotation>("helm");
        SetPower(false);
    }

    void SetPower(bool isOn)
    {
        isPower = isOn;
        power.SpriteName = isOn ? "power_move" : "power_stop";
        powerLight.Alpha = isOn ? 1 : 0;
    }

    /// <summary>The scale over the wheel shows while it is turned.</summary>
    void ShowScale(bool shown)
    {
        if (showsScale == shown) return;
        showsScale = shown;
        foreach (var part in new[] { arrow, arrowBorder }) TweenAlpha.Begin(part.Object, shown ? 0.2f : 0.3f, shown ? 1 : 0);
    }

    public override void Reset()
    {
        base.Reset();
        allowDrag = false;
        SetPower(false);
        ShowScale(false);
        hRotation.Reset(arrow, ArrowShare);
    }

    public override void ResetNotStop()
    {
        base.ResetNotStop();
        SetPower(true);
    }

    protected override void Hold(int key, bool isHeld)
    {
        base.Hold(key, isHeld);
        if (isHeld) SetPower(true);
    }

    public override void KeyDown(string part)
    {
        if (part == helmControl) SetAllowDrag(true);
        else if (part == powers) SetPower(false);
        else base.KeyDown(part);
    }

    public override void KeyUp(string part)
    {
        if (part == helmControl) SetAllowDrag(false);
        else base.KeyUp(part);
    }

    /// <summary>Takes hold of the wheel, or lets go: the ship then sails straight on at once.</summary>
    public override void SetAllowDrag(bool b)
    {
        allowDrag = b;
        dragHint.Active = false;
        if (!b)
        {
            btnX = 0;
            return;
        }
        ShowScale(true);
        SetPower(true);
        MoveArrow();
    }

    public override void procDrag(string part) { if (allowDrag && part == helmControl) MoveArrow(); }

    /// <summary>A touch at the top of the wheel is straight on; each 8 degrees to a side are a step.</summary>
    void MoveArrow()
    {
        if (Stage.Current.Pointers.Current is not { } touch || Picking.CameraOf(center.Object) is not { } camera) return;
        var middle = camera.WorldToScreen(center.Transform.Position);
        var way = touch.Position - new Vector2(middle.X, middle.Y);
        btnX = TurnFor(way.Length() > 1e-5f ? MathSP.VectorAngle(new(0, -1), way) : 0);
    }

    /// <param name="angle">Degrees from straight down; to the right negative.</param>
    static int TurnFor(float angle)
    {
        if (180 - MathF.Abs(angle) > 50) angle = angle < 0 ? -arrowArea : arrowArea;
        var steps = (int)((180 - MathF.Abs(angle)) / MAX_ANGLE);
        return Math.Clamp(angle > 0 ? -steps : steps, -MAX_GEARS, MAX_GEARS);
    }

    public override void Update(float share, float maxSpeed)
    {
        hRotation.SetAngle(btnX * ARRWO_ROTATE);
        if (!allowDrag) SteerByKeys();
        ShowScale(allowDrag || Turn != 0 || hRotation.GetAngle() != 0);
        btnY = isPower ? Math.Min(btnY + 1, MAX_GEARS) : Math.Max(btnY - 1, 0);
    }
}
