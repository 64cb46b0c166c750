namespace Tessarn.Game.Battle.Marks;

/// <summary>How a widget in the world stays readable: it faces the camera, and grows and rises with the distance.</summary>
public abstract class Readable : Component
{
    public Camera? targetCam;
    public float minScale = 0.02f, maxScale = 0.2f, maxRange = 250, minHeight = 6, maxHeight = 12;

    protected Camera? Facing => targetCam.OrNull() ?? Camera.Main;

    protected void Place(Transform widget, Camera camera, float distance)
    {
        var share = Math.Clamp(distance / maxRange, 0, 1);
        widget.Forward = camera.Transform.Forward;
        var world = widget.WorldScale.X;
        if (world > 0) widget.LocalScale = new((minScale + (maxScale - minScale) * share) * widget.LocalScale.X / world);
        widget.LocalPosition = new(0, minHeight + (maxHeight - minHeight) * share, 0);
    }
}

/// <summary>Places the plates of all ships and airports.</summary>
public sealed class ShipUIMag : Readable
{
    static readonly Vector2 plateSize = new(200, 84);

    readonly Dictionary<Transform, InWorld3D> shipUIDic = [];
    readonly List<(float Distance, InWorld3D Widget)> sorts = [];
    /// <summary>Middle and half the size of the plates that have their place, as the camera sees them one unit away.</summary>
    readonly List<(Vector2 Middle, Vector2 Half)> taken = [];

    public void AddWorldUI(Transform shipTrans, InWorld3D shipUI) => shipUIDic[shipTrans] = shipUI;

    protected override void LateStep()
    {
        if (Facing is not { } camera) return;
        sorts.Clear();
        foreach (var (anchor, widget) in shipUIDic)
        {
            if (!anchor.IsAlive() || !widget.IsAlive()) { shipUIDic.Remove(anchor); continue; }
            var distance = Vector3.Distance(camera.Transform.Position, anchor.Position);
            Place(widget.Transform, camera, distance);
            widget.UpdateVisiable(distance);
            sorts.Add((distance, widget));
        }
        sorts.Sort(static (a, b) => b.Distance.CompareTo(a.Distance));
        for (var i = 0; i < sorts.Count; i++) sorts[i].Widget.SetUIDepth(i, sorts.Count);
        taken.Clear();
        foreach (var isTarget in (ReadOnlySpan<bool>)[true, false])
            for (var i = sorts.Count - 1; i >= 0; i--)
                if (sorts[i].Widget is { Object.IsActive: true } widget && widget.isFront == isTarget) GiveRoom(widget, camera.Transform);
    }

    /// <summary>Plates of ships behind one another stand in a pile, the nearest at the bottom.</summary>
    void GiveRoom(InWorld3D widget, Transform eye)
    {
        const float quickness = 6, roof = 0.2f;
        var way = widget.Transform.Position - eye.Position;
        var depth = Vector3.Dot(way, eye.Forward);
        if (depth < 1) return;
        var middle = new Vector2(Vector3.Dot(way, eye.Right), Vector3.Dot(way, eye.Up)) / depth;
        var (half, low) = (plateSize * (widget.Transform.WorldScale.X / depth / 2), middle.Y);
        for (var i = 0; i < taken.Count; i++)
        {
            var (apart, room) = (Vector2.Abs(middle - taken[i].Middle), half + taken[i].Half);
            if (apart.X >= room.X || apart.Y >= room.Y * 0.99f) continue;
            (middle.Y, i) = (taken[i].Middle.Y + room.Y, -1);
        }
        // Above that the mode's own panel begins.
        middle.Y = MathF.Max(low, MathF.Min(middle.Y, roof));
        taken.Add((middle, half));
        widget.lift += (middle.Y - low - widget.lift) * MathF.Min(1, Clock.Delta * quickness);
        widget.Transform.Position += eye.Up * (widget.lift * depth);
    }
}

/// <summary>The same for a single widget.</summary>
public sealed class UICameraFace : Readable
{
    protected override void LateStep() { if (Facing is { } camera) Place(Transform, camera, Vector3.Distance(camera.Transform.Position, Transform.Position)); }
}

/// <summary>Only turns a widget to the camera.</summary>
public sealed class UILookAtCamera : Component
{
    public Camera? targetCam;

    protected override void LateStep() { if ((targetCam.OrNull() ?? Camera.Main) is { } camera) Transform.Forward = camera.Transform.Forward; }
}
