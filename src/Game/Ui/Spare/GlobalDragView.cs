/*
 * Polls the first touch in FixedStep and turns it into DragStart, Drag and DragEnd calls that
 * subclasses can override. isTouch says a touch has been taken up, isDragging that it has moved
 * since. By default the first Drag picks one of the two panels and starts it, and dragFirst blocks
 * a second pick until DragEnd.
 */
using Tessarn.Game.Ui.Drag;

namespace Tessarn.Game.Ui.Spare;

/// <summary>Does as <see cref="NDragView"/> for drags that begin anywhere but on other colliders: it watches the pointer itself.</summary>
public class GlobalDragView : Component
{
    public Camera? viewCamera;
    public uint maskLayer = uint.MaxValue;
    public NDragPanel? xPanel, yPanel;
    public float Xweight = 0.5f;
    public bool isTouch, isDragging;
    public Vector3 dragPos;
    public bool dragFirst;

    protected override void FixedStep()
    {
        if (!viewCamera.IsAlive()) return;
        if (Stage.Pointers.Touches.Count == 0)
        {
            // A touch that never moved ends without DragEnd, because isDragging is still false.
            if (isDragging) DragEnd();
            isTouch = isDragging = false;
            return;
        }
        var pointer = Stage.Pointers.Touches[0].Position;
        var hit = Engine.Widgets.Picking.TopAt(viewCamera, pointer, maskLayer);
        if (hit == null || hit == Object) return;
        if (!isTouch)
        {
            (isTouch, isDragging, dragPos) = (true, false, new(pointer, 0));
            DragStart();
            return;
        }
        var way = pointer - new Vector2(dragPos.X, dragPos.Y);
        // dragPos stays put here, so tiny moves add up until they count.
        if (MathF.Abs(way.X) < 0.0001f && MathF.Abs(way.Y) < 0.0001f) return;
        isDragging = true;
        dragPos = new(pointer, 0);
        Drag(way);
    }

    public virtual void DragStart() { }

    public virtual void Drag(Vector2 delta)
    {
        if (dragFirst) return;
        dragFirst = true;
        Xweight = Math.Clamp(Xweight, 0, 1);
        NDragView.Choose(xPanel, yPanel, delta, Xweight)?.DragStart();
    }

    public virtual void DragEnd() => dragFirst = false;
}
