namespace Tessarn.Game.Battle.Marks;

/// <summary>How a widget in the world stays readable: it faces the camera, and grows and rises with the distance.</summary>
public abstract class Readable : Component
{
    /// <summary>What is right beside the camera is drawn no larger than so many times its size on the canvas.</summary>
    const float Largest = 1.25f;

    public Camera? targetCam;
    public float minScale = 0.02f, maxScale = 0.2f, maxRange = 250, minHeight = 6, maxHeight = 12;

    protected Camera? Facing => targetCam.OrNull() ?? Camera.Main;

    /// <summary>A unit of the canvas, as the camera sees it one unit away.</summary>
    protected float CanvasUnit(Camera camera) => MathF.Tan(MathSP.DegreeToRadian(camera.FieldOfView / 2)) * 2 / Stage.Display.Canvas.Y;

    protected void Place(Transform widget, Camera camera, float distance)
    {
        var (share, eye) = (Math.Clamp(distance / maxRange, 0, 1), camera.Transform);
        widget.Forward = eye.Forward;
        widget.LocalPosition = new(0, minHeight + (maxHeight - minHeight) * share, 0);
        var depth = MathF.Max(Vector3.Dot(widget.Position - eye.Position, eye.Forward), camera.Near);
        var scale = MathF.Min(minScale + (maxScale - minScale) * share, Largest * CanvasUnit(camera) * depth);
        var world = widget.WorldScale.X;
        if (world > 0) widget.LocalScale = new(scale * widget.LocalScale.X / world);
    }
}

/// <summary>Places the plates of all ships and airports.</summary>
public sealed class ShipUIMag : Readable
{
    static readonly Vector2 plateSize = new(208, 86), targetSize = new(228, 94), barSize = new(208, 28);
    /// <summary>
    /// Units of the canvas: from its top to below the score; from the aim's middle to its upper edge at its widest, and to both sides of
    /// the mark in it.
    /// </summary>
    const float ScoreHeight = 165, AimHeight = 108, AimWidth = 30;
    /// <summary>So near the upper edge of the canvas a ship is about to leave by it.</summary>
    const float Rim = 40;
    /// <summary>What the small map, and the line below it, take of the upper left corner.</summary>
    static readonly Vector2 mapCorner = new(348, 384);

    readonly Dictionary<Transform, InWorld3D> shipUIDic = [];
    readonly List<(float Distance, InWorld3D Widget)> sorts = [];
    readonly PlatePile pile = new();
    float canvasUnit;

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
        pile.Clear();
        canvasUnit = CanvasUnit(camera);
        pile.Roof = (Stage.Display.Canvas.Y / 2 - ScoreHeight) * canvasUnit;
        foreach (var isTarget in (ReadOnlySpan<bool>)[true, false])
            for (var i = sorts.Count - 1; i >= 0; i--)
                if (sorts[i].Widget is { Object.IsActive: true } widget && widget.isFront == isTarget) GiveRoom(widget, camera.Transform);
    }

    void GiveRoom(InWorld3D widget, Transform eye)
    {
        // A plate that has become brief needs some room to spare before it is whole again.
        const float quickness = 6, spare = 1.1f;
        var way = widget.Transform.Position - eye.Position;
        var depth = Vector3.Dot(way, eye.Forward);
        if (depth < 1) return;
        var target = widget.Transform.Parent!.Position - eye.Position;
        var sea = Vector3.Dot(target, eye.Up) / MathF.Max(Vector3.Dot(target, eye.Forward), 1);
        // Seen from above, a ship may leave the picture there: its plate, which stays below the score, would lie on empty water.
        var shown = Math.Clamp((Stage.Display.Canvas.Y / 2 - sea / canvasUnit) / Rim, 0, 1);
        if (widget.mainPanel != null) widget.mainPanel.Alpha = shown;
        if (shown == 0) return;
        var home = new Vector2(Vector3.Dot(way, eye.Right), Vector3.Dot(way, eye.Up)) / depth;
        var unit = widget.Transform.WorldScale.X / depth / 2;
        var half = (widget.isFront ? targetSize : plateSize) * (widget.IsBrief ? unit * spare : unit);
        var above = Vector2.Zero;
        if (widget.isFront)
        {
            above.Y = MathF.Max(sea + AimHeight * canvasUnit + half.Y - home.Y, 0);
            // Nobody else's plate may hide the target itself.
            var top = home.Y + above.Y - half.Y;
            pile.Keep(new(home.X, (sea + top) / 2), new(AimWidth * canvasUnit, (top - sea) / 2));
            var corner = (new Vector2(-1, 1) * Stage.Display.Canvas / 2 + new Vector2(1, -1) * mapCorner) * canvasUnit;
            if (MathF.Min(home.Y + above.Y, pile.Roof - half.Y) + half.Y > corner.Y) above.X = MathF.Max(corner.X + half.X - home.X, 0);
        }
        var place = pile.Take(home + above, half, widget.aside - above) + above;
        widget.IsBrief = place == null;
        place ??= pile.Take(home, barSize * unit, widget.aside);
        widget.aside += ((place ?? Vector2.Zero) - widget.aside) * MathF.Min(1, Clock.Delta * quickness);
        widget.Transform.Position += (eye.Right * widget.aside.X + eye.Up * widget.aside.Y) * depth;
        widget.PointAt(-widget.aside / (unit * 2));
    }
}

/// <summary>Only turns a widget to the camera.</summary>
public sealed class UILookAtCamera : Component
{
    public Camera? targetCam;

    protected override void LateStep() { if ((targetCam.OrNull() ?? Camera.Main) is { } camera) Transform.Forward = camera.Transform.Forward; }
}
