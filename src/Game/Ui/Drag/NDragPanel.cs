using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui.Tweens;

namespace Tessarn.Game.Ui.Drag;

/// <summary>Moves its target after the finger, on a plane that faces the camera. Speeds and ways are in world units.</summary>
public class NDragPanel : ButtonInterface, IScroller
{
    Camera? _dragCam;
    public Transform? target;
    /// <summary>How far the target follows on each axis; 0 locks it.</summary>
    public Vector2 dragAmount = Vector2.One;
    public bool isDragging, dragStart;
    public Vector3 lastDragPos;
    public Vector2 lastDragSpeed;
    (Vector3 Point, Vector3 Normal) dragPlane;

    public Camera? dragCam { get => _dragCam.OrNull() ?? (_dragCam = Engine.Widgets.Picking.CameraOf(Object)); set => _dragCam = value; }

    protected override void Wake() => target ??= Transform;

    public void Init(Camera? camera, Transform to, Vector2 amount)
    {
        target = to;
        dragAmount = amount;
    }

    public virtual void DragStart()
    {
        if (!target.IsAlive() || dragCam is not { } camera) return;
        dragPlane = (target.Position, -camera.Transform.Forward);
        Halt();
        // The speed of the drag before must not throw this one.
        lastDragSpeed = default;
        isDragging = dragStart = true;
    }

    /// <summary>Ends whatever still moves the target: the finger wins.</summary>
    protected void Halt()
    {
        if (target.OrNull()?.Object.Get<NSpringPos>() is { } glide) glide.isPlay = false;
    }

    protected override void Step() { if (isDragging) Dragging(); }

    public virtual void Dragging()
    {
        if (Stage.Pointers.Touches.Count == 0) { DragEnd(); return; }
        if (!target.IsAlive() || dragCam is not { } camera) return;
        var ray = camera.ScreenRay(Stage.Pointers.Touches[0].Position);
        var slope = Vector3.Dot(ray.Direction, dragPlane.Normal);
        if (MathF.Abs(slope) < 1e-6f) return;
        var distance = Vector3.Dot(dragPlane.Point - ray.Origin, dragPlane.Normal) / slope;
        if (distance <= 0) return;
        var hit = ray.At(distance);
        if (!dragStart)
        {
            var way = new Vector2(hit.X - lastDragPos.X, hit.Y - lastDragPos.Y) * dragAmount;
            if (Clock.Delta > 0) lastDragSpeed = way / Clock.Delta;
            target.Position += Vector3.Transform(new Vector3(way, hit.Z - lastDragPos.Z), target.Rotation);
        }
        dragStart = false;
        lastDragPos = hit;
    }

    public virtual void DragEnd() => isDragging = false;
    void IScroller.Follow(Touch finger) => DragStart();
}
