/*
 * Turns a finger's place into a pair of axis values that others poll through GetAxis. A fixed
 * stick answers from press to release; a floating one first moves its ring under the finger when a
 * drag starts, then measures from there until the drag ends. Both go through Apply while in use
 * and Release afterwards, which also sets the resting state when the stick is shown.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Battle.Spare;

/// <summary>A stick on the screen. One that is not fixed comes to where the finger begins to drag.</summary>
public sealed class UIJoyStick : Component, ITouchTarget
{
    public bool onlyShowWhenUse = true, staticJoystick;
    public float halfRadius = 150;
    /// <summary>The ring, and on it the knob.</summary>
    public Sprite? backButton, frontButton;
    /// <summary>
    /// Where a floating ring returns on release; a fixed ring is never moved.
    /// </summary>
    public Vector2 originBackPos;

    /// <summary>From -1 to 1.</summary>
    public float AxisX { get; private set; }
    public float AxisY { get; private set; }

    public Vector2 GetAxis() => new(AxisX, AxisY);
    /// <summary>Length and direction of a vector.</summary>
    public static Vector2 GetAxisCord(float x, float y) => new(MathF.Sqrt(x * x + y * y), MathF.Atan2(y, x));

    protected override void Shown() => Release();

    void ITouchTarget.Pressed(Touch touch) { if (staticJoystick) Apply(touch); }
    void ITouchTarget.Released(Touch touch) { if (staticJoystick) Release(); }
    void ITouchTarget.Dragged(Touch touch) => Apply(touch);
    void ITouchTarget.DragEnded(Touch touch) { if (!staticJoystick) Release(); }

    void ITouchTarget.DragStarted(Touch touch)
    {
        if (staticJoystick || Picking.Under(this, touch.Position) is not { } at) return;
        Show(true);
        if (backButton != null) backButton.Transform.LocalPosition = new(at, 0);
    }

    void Apply(Touch touch)
    {
        // Without a ring or a picked point the last axis values stay.
        if (backButton == null || Picking.Under(this, touch.Position) is not { } at) return;
        var way = at - new Vector2(backButton.Transform.LocalPosition.X, backButton.Transform.LocalPosition.Y);
        // Keeps the direction but caps the length, so the axes stay within the unit circle: with
        // halfRadius 150, (300, 400) shrinks to (90, 120) and gives (0.6, 0.8).
        if (way.Length() > halfRadius) way *= halfRadius / way.Length();
        (AxisX, AxisY) = (way.X / halfRadius, way.Y / halfRadius);
        if (frontButton != null) frontButton.Transform.LocalPosition = new(way, 0);
    }

    void Release()
    {
        (AxisX, AxisY) = (0, 0);
        if (!staticJoystick && backButton != null) backButton.Transform.LocalPosition = new(originBackPos, 0);
        if (frontButton != null) frontButton.Transform.LocalPosition = default;
        Show(!onlyShowWhenUse);
    }

    void Show(bool shown)
    {
        foreach (var part in new[] { backButton, frontButton }) if (part != null) part.Enabled = shown;
    }
}
