using Tessarn.Engine.Input;

namespace Tessarn.Game.Ui.Drag;

/// <summary>Hands a drag on a widget to the horizontal or the vertical panel, by the way it begins.</summary>
public sealed class NDragView : Component, ITouchTarget
{
    public NDragPanel? xPanel, yPanel;
    public float Xweight = 0.5f;
    public bool isDragging;

    void ITouchTarget.Dragged(Touch touch)
    {
        if (isDragging) return;
        isDragging = true;
        Choose(xPanel, yPanel, touch.Delta, Xweight)?.DragStart();
    }

    void ITouchTarget.DragEnded(Touch touch) => isDragging = false;

    internal static NDragPanel? Choose(NDragPanel? x, NDragPanel? y, Vector2 delta, float weight) =>
        (MathF.Abs(delta.X) * weight >= MathF.Abs(delta.Y) * (1 - weight) ? x : y).OrNull();
}
