using System.Numerics;

namespace Tessarn.Engine.Widgets;

/// <summary>Draws all widgets below it, up to the next panel, in one go. It can dim them, clip them and put them in front of other panels.</summary>
public sealed class Panel : Component
{
    readonly List<Slot> slots = [];
    UiVertex[] vertices = [];
    float alpha = 1;
    int depth, sortingOrder;
    int collectedAt = -1;

    /// <summary>Kept as it is given; a panel inside a panel is dimmed by both.</summary>
    public float Alpha { get => alpha; set => alpha = value; }
    public int Depth { get => depth; set { if (depth == value) return; depth = value; if (HasOwner) Stage.TreeVersion++; } }
    /// <summary>Comes before the depth: dialogs stand at 9999.</summary>
    public int SortingOrder { get => sortingOrder; set { if (sortingOrder == value) return; sortingOrder = value; if (HasOwner) Stage.TreeVersion++; } }

    public bool Clips;
    /// <summary>The part that shows: centre x and y, width, height, in the panel's own measure.</summary>
    public Vector4 ClipRegion = new(0, 0, 1920, 1080);
    /// <summary>Moves the part that shows; a scroll view moves the panel the other way.</summary>
    public Vector2 ClipOffset;
    public Vector2 ClipSoftness;

    public Vector2 ClipMin => new Vector2(ClipRegion.X, ClipRegion.Y) + ClipOffset - new Vector2(ClipRegion.Z, ClipRegion.W) / 2;
    public Vector2 ClipMax => ClipMin + new Vector2(ClipRegion.Z, ClipRegion.W);

    /// <summary>The panel that this one hangs below.</summary>
    public Panel? Outer { get; private set; }
    public IEnumerable<Widget> Widgets => slots.Select(static s => s.Widget);

    /// <summary>All corners in the world, and a count of their changes.</summary>
    public ReadOnlySpan<UiVertex> Vertices => vertices.AsSpan(0, Count);
    public int Count { get; private set; }
    public int Version { get; private set; }
    /// <summary>Its place among the panels of the stage.</summary>
    internal int TreeOrder;

    float FinalAlpha => alpha * (Outer?.FinalAlpha ?? 1);

    internal bool IsInside(Vector3 point)
    {
        if (Clips)
        {
            var local = Transform.ToLocal(point);
            if (local.X < ClipMin.X || local.Y < ClipMin.Y || local.X > ClipMax.X || local.Y > ClipMax.Y) return false;
        }
        return Outer?.IsInside(point) ?? true;
    }

    internal IReadOnlyList<Slot> Slots => slots;

    /// <summary>Brings the corners up to date; where nothing changed this only compares.</summary>
    internal void Refresh(IPictures pictures)
    {
        var changed = Collect();
        var count = 0;
        foreach (var slot in slots)
        {
            changed |= slot.Refresh(pictures, FinalAlpha * slot.OuterAlpha());
            count += slot.World.Length == 0 ? 0 : slot.Count;
        }
        if (!changed) return;
        if (vertices.Length < count) vertices = new UiVertex[Math.Max(count, vertices.Length * 2)];
        Count = 0;
        foreach (var slot in slots)
        {
            slot.World.AsSpan(0, slot.Count).CopyTo(vertices.AsSpan(Count));
            Count += slot.Count;
        }
        Version++;
    }

    internal bool Collect()
    {
        if (collectedAt == Stage.TreeVersion) return false;
        collectedAt = Stage.TreeVersion;
        Outer = Transform.Parent?.Object.GetAbove<Panel>();
        var known = new Dictionary<Component, Slot>(slots.Count);
        foreach (var slot in slots) known[slot.Key] = slot;
        slots.Clear();
        Walk(Transform, null, known);
        // A stable sort: of one depth the later in the tree lies on top.
        var order = 0;
        foreach (var slot in slots) slot.Order = order++;
        slots.Sort(static (a, b) => a.Depth != b.Depth ? a.Depth.CompareTo(b.Depth) : a.Order.CompareTo(b.Order));
        return true;
    }

    void Walk(Transform at, Widget? outer, Dictionary<Component, Slot> known)
    {
        var widget = at.Object.Get<Widget>();
        var collider = at.Object.Get<BoxCollider>();
        Component? key = widget != null ? widget : collider;
        if (key != null)
        {
            if (!known.TryGetValue(key, out var slot)) slot = new(key);
            slot.Outer = outer;
            slot.Collider = collider;
            slots.Add(slot);
        }
        foreach (var child in at.Children)
            if (child.Object.Active && child.Object.Get<Panel>() is not { Enabled: true }) Walk(child, widget ?? outer, known);
    }

    /// <summary>A widget with what it has built, or a bare collider.</summary>
    internal sealed class Slot(Component key)
    {
        readonly Quads quads = new();
        int look, place, pictureVersion = -1;
        float builtAlpha;

        public readonly Component Key = key;
        public readonly Widget Widget = (key as Widget)!;
        public Widget? Outer;
        public BoxCollider? Collider;
        public int Order;
        public UiVertex[] World = [];
        public int Count;
        public int Depth => Widget?.Depth ?? 0;

        public float OuterAlpha()
        {
            var alpha = 1f;
            for (var at = Outer; at != null; at = at.Transform.Parent?.Object.GetAbove<Widget>()) alpha *= at.Alpha;
            return alpha;
        }

        public bool Refresh(IPictures pictures, float outerAlpha)
        {
            if (Widget == null) return false;
            var alpha = Widget.Enabled ? outerAlpha * Widget.Alpha : 0;
            var isNew = look != Widget.Look || alpha != builtAlpha || pictureVersion != pictures.Version;
            if (!isNew && place == Widget.Transform.Version) return false;
            if (isNew)
            {
                quads.Clear();
                if (alpha > 0.001f) Widget.Build(quads, pictures, alpha);
                (look, builtAlpha, pictureVersion) = (Widget.Look, alpha, pictures.Version);
            }
            place = Widget.Transform.Version;
            Count = quads.Count;
            if (World.Length < Count) World = new UiVertex[Count];
            var toWorld = Widget.Transform.LocalToWorld;
            var vertices = quads.Vertices;
            for (var i = 0; i < vertices.Length; i++)
            {
                World[i] = vertices[i];
                World[i].Position = Vector3.Transform(vertices[i].Position, toWorld);
            }
            return true;
        }
    }
}
