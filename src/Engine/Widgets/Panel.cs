using System.Numerics;
using System.Runtime.InteropServices;

namespace Tessarn.Engine.Widgets;

/// <summary>Pictures of one texture page and look that follow one another: where they begin among the corners, and how many corners.</summary>
public readonly record struct PageRun(int Page, bool Grey, int Start, int Count);

/// <summary>Draws all widgets below it, up to the next panel, in one go. It can dim them, clip them and put them in front of other panels.</summary>
public sealed class Panel : Component
{
    /// <summary>Parents before children.</summary>
    readonly List<Slot> slots = [];
    /// <summary>From the hindmost to the foremost.</summary>
    readonly List<Slot> drawn = [];
    readonly List<PageRun> runs = [];
    UiVertex[] vertices = [];
    (Vector2, Vector2) clippedTo;
    /// <summary>Slots came or went since the corners were put together. The pointer asks for slots too, between two pictures.</summary>
    bool isRegrouped;

    /// <summary>Kept as it is given; a panel inside a panel is dimmed by both.</summary>
    public float Alpha { get; set; } = 1;
    public int Depth { get; set => Order(ref field, value); }
    /// <summary>Comes before the depth: dialogs stand at 9999.</summary>
    public int SortingOrder { get; set => Order(ref field, value); }

    void Order(ref int place, int value)
    {
        if (place == value) return;
        place = value;
        if (HasOwner) Stage.Interface.Reorder();
    }

    public bool Clips;
    /// <summary>The part that shows: centre x and y, width, height, in the panel's own measure.</summary>
    public Vector4 ClipRegion = new(0, 0, 1920, 1080);
    /// <summary>Moves the part that shows; a scroll view moves the panel the other way.</summary>
    public Vector2 ClipOffset;
    /// <summary>How far the picture fades towards the edges of what shows.</summary>
    public Vector2 ClipSoftness;

    public Vector2 ClipMin => new Vector2(ClipRegion.X, ClipRegion.Y) + ClipOffset - new Vector2(ClipRegion.Z, ClipRegion.W) / 2;
    public Vector2 ClipMax => ClipMin + new Vector2(ClipRegion.Z, ClipRegion.W);

    /// <summary>The panel that this one hangs below.</summary>
    public Panel? Outer { get; internal set; }
    public IEnumerable<Widget> Widgets
    {
        get
        {
            Collect();
            return slots.Select(static slot => slot.Widget).OfType<Widget>();
        }
    }

    /// <summary>All corners in the world, how they share the texture pages, and a count of their changes.</summary>
    public ReadOnlySpan<UiVertex> Vertices => vertices.AsSpan(0, Count);
    public ReadOnlySpan<PageRun> Runs => CollectionsMarshal.AsSpan(runs);
    /// <summary>Something in it shows what lies behind, blurred.</summary>
    public bool Blurs => runs.Exists(static run => run.Page == UiVertex.Behind);
    public int Count { get; private set; }
    public int Version { get; private set; }

    internal bool IsStale { get; set; } = true;

    internal bool IsInside(Vector3 point)
    {
        if (Clips)
        {
            var local = Transform.ToLocal(point);
            if (local.X < ClipMin.X || local.Y < ClipMin.Y || local.X > ClipMax.X || local.Y > ClipMax.Y) return false;
        }
        return Outer?.IsInside(point) ?? true;
    }

    /// <summary>What can be seen or touched here, from the hindmost to the foremost.</summary>
    internal List<Slot> Slots { get { Collect(); return drawn; } }

    protected internal override void Shown() => Stage.Interface.Changed(Object);
    protected internal override void Hidden() => Stage.Interface.Changed(Object);

    /// <summary>Brings the corners up to date; where nothing changed this only compares.</summary>
    internal void Refresh(IPictures pictures)
    {
        Collect();
        var isChanged = isRegrouped;
        var toWorld = Transform.LocalToWorld;
        var clip = Clips ? (Vector2.Transform(ClipMin, toWorld), Vector2.Transform(ClipMax, toWorld)) : default;
        var clipMoved = clip != clippedTo;
        clippedTo = clip;
        var alpha = AlphaAbove() * Alpha;
        foreach (var slot in slots)
        {
            if (slot.Widget == null) continue;
            isChanged |= slot.Refresh(pictures, slot.Outer?.TotalAlpha ?? alpha, Clips ? clip : null, clipMoved);
        }
        if (isChanged) Assemble();
    }

    void Assemble()
    {
        isRegrouped = false;
        var count = 0;
        foreach (var slot in drawn) count += slot.Count;
        if (vertices.Length < count) vertices = new UiVertex[Math.Max(count, vertices.Length * 2)];
        Count = 0;
        runs.Clear();
        foreach (var slot in drawn)
        {
            slot.Vertices.CopyTo(vertices.AsSpan(Count));
            Count += slot.Count;
        }
        for (int start = 0, at = 4; start < Count; at += 4)
        {
            const uint shared = UiVertex.PageMask | UiVertex.Grey;
            var page = vertices[start].Page;
            if (at < Count && (vertices[at].Page & shared) == (page & shared)) continue;
            runs.Add(new((int)(page & UiVertex.PageMask), (page & UiVertex.Grey) != 0, start, at - start));
            start = at;
        }
        Version++;
    }

    float AlphaAbove()
    {
        var alpha = 1f;
        for (var at = Transform.Parent; at != null; at = at.Parent)
        {
            if (at.Object.Get<Panel>() is { Enabled: true } panel) alpha *= panel.Alpha;
            if (at.Object.Get<Widget>() is { } widget) alpha *= widget.Alpha;
        }
        return alpha;
    }

    void Collect()
    {
        if (!IsStale) return;
        (IsStale, isRegrouped) = (false, true);
        var known = new Dictionary<Component, Slot>(slots.Count);
        foreach (var slot in slots) known[slot.Key] = slot;
        slots.Clear();
        drawn.Clear();
        Walk(Transform, null, known);
        // Of one depth the later in the tree lies on top.
        for (var i = 0; i < slots.Count; i++) slots[i].Order = i;
        drawn.AddRange(slots);
        drawn.Sort(static (a, b) => a.Depth != b.Depth ? a.Depth.CompareTo(b.Depth) : a.Order.CompareTo(b.Order));
    }

    void Walk(Transform at, Slot? outer, Dictionary<Component, Slot> known)
    {
        var widget = at.Object.Get<Widget>();
        var collider = at.Object.Get<BoxCollider>();
        if (((Component?)widget ?? collider) is { } key)
        {
            if (!known.TryGetValue(key, out var slot)) slot = new(key);
            slot.Outer = outer;
            slot.Collider = collider;
            slots.Add(slot);
            if (widget != null) outer = slot;
        }
        // By number: this runs in most frames, and an enumerator here is garbage.
        for (var i = 0; i < at.Children.Count; i++)
            if (at.Children[i].Object is { Active: true } child && child.Get<Panel>() is not { Enabled: true }) Walk(child.Transform, outer, known);
    }
}
