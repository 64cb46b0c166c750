using System.Numerics;

namespace Tessarn.Engine.Widgets;

/// <summary>Knows how large all that it holds is, so that nobody has to measure it.</summary>
public interface IContent
{
    Vector2 ContentSize { get; }
}

/// <summary>Lays its children out, when asked, in the call. Hidden children take no room.</summary>
public abstract class Layout : Component, IContent
{
    /// <summary>Applied on every layout; without one the children keep their order.</summary>
    public Comparison<Transform>? Sorting;
    public bool HideInactive = true;
    readonly List<Transform> shown = [];

    /// <summary>The size of all that was laid out last.</summary>
    public Vector2 ContentSize { get; protected set; }

    protected internal override void Start() => Reposition();

    public void Reposition()
    {
        shown.Clear();
        foreach (var child in Transform.Children) if (!HideInactive || child.Object.Active) shown.Add(child);
        // Equals stay where they were.
        Place(Sorting == null ? shown : [.. shown.Order(Comparer<Transform>.Create(Sorting))]);
    }

    protected abstract void Place(List<Transform> children);
}

/// <summary>Cells of one size, line after line. With no limit for a line it is a single row, or column if vertical.</summary>
public sealed class Grid : Layout
{
    public float CellWidth = 100, CellHeight = 100;
    public int MaxPerLine;
    public bool Vertical;
    /// <summary>Keeps the whole in the middle of the grid's own place instead of starting there.</summary>
    public bool Centered;

    protected override void Place(List<Transform> children)
    {
        var perLine = MaxPerLine > 0 ? MaxPerLine : Math.Max(1, children.Count);
        var lines = (children.Count + perLine - 1) / perLine;
        var (columns, rows) = Vertical ? (lines, Math.Min(perLine, children.Count)) : (Math.Min(perLine, children.Count), lines);
        var start = Centered ? new Vector2(-(columns - 1) * CellWidth / 2, (rows - 1) * CellHeight / 2) : Vector2.Zero;
        for (var i = 0; i < children.Count; i++)
        {
            var (column, row) = Vertical ? (i / perLine, i % perLine) : (i % perLine, i / perLine);
            children[i].LocalPosition = new(start.X + column * CellWidth, start.Y - row * CellHeight, children[i].LocalPosition.Z);
        }
        ContentSize = new(columns * CellWidth, rows * CellHeight);
    }
}

/// <summary>Rows and columns as large as what they hold. Rows run downwards.</summary>
public sealed class Table : Layout
{
    public int Columns = 1;
    public Vector2 Padding;
    /// <summary>0: what it holds begins at the left of its column and of the table's own place; 1: it ends there at the right.</summary>
    public float Side;

    protected override void Place(List<Transform> children)
    {
        var columns = Columns > 0 ? Columns : Math.Max(1, children.Count);
        var rows = (children.Count + columns - 1) / columns;
        if (rows == 1) ReadInOrder(children);
        var boxes = new Box[children.Count];
        var widths = new float[columns];
        var heights = new float[rows];
        for (var i = 0; i < children.Count; i++)
        {
            boxes[i] = Box.Of(children[i]);
            widths[i % columns] = Math.Max(widths[i % columns], boxes[i].Size.X);
            heights[i / columns] = Math.Max(heights[i / columns], boxes[i].Size.Y);
        }
        var (y, width) = (0f, widths.Sum() + Padding.X * 2 * columns);
        for (var row = 0; row < rows; row++)
        {
            var x = -width * Side;
            for (var column = 0; column < columns && row * columns + column < children.Count; column++)
            {
                var child = children[row * columns + column];
                var box = boxes[row * columns + column];
                var at = child.LocalPosition;
                // The box tells where the child's picture begins from its own point.
                at.X = x + Padding.X + (widths[column] - box.Size.X) * Side - box.Min.X;
                at.Y = y - Padding.Y - (heights[row] - box.Size.Y) / 2 - box.Max.Y;
                child.LocalPosition = at;
                x += widths[column] + Padding.X * 2;
            }
            y -= heights[row] + Padding.Y * 2;
        }
        ContentSize = new(width, -y);
    }

    /// <summary>What a line of Arabic says first stands at the right of what follows.</summary>
    static void ReadInOrder(List<Transform> line)
    {
        if (!line.Exists(static part => part.Object.Get<Label>() is { } label && TextDirection.HasRightToLeft(label.Text))) return;
        var first = line.FindIndex(static part => part.Object.Get<Label>() != null);
        line.Reverse(first, line.Count - first);
    }
}

/// <summary>A box in the measure of an object's parent, from that object's own point.</summary>
public readonly record struct Box(Vector2 Min, Vector2 Max)
{
    public Vector2 Size => Max - Min;
    public Vector2 Center => (Min + Max) / 2;
    static readonly Box none = new(new(float.MaxValue), new(float.MinValue));

    public bool IsEmpty => Min.X > Max.X;

    /// <summary>What the visible widgets on and below an object cover.</summary>
    public static Box Of(Transform at)
    {
        var all = Around(at, at.LocalToParent with { Translation = Vector3.Zero });
        return all.IsEmpty ? default : all;
    }

    /// <summary>What the visible widgets below an object cover, in the object's own measure.</summary>
    public static Box Below(Transform at)
    {
        var all = none;
        foreach (var child in at.Children) if (child.Object.Active) all = all.With(Around(child, child.LocalToParent));
        return all.IsEmpty ? default : all;
    }

    static Box Around(Transform at, Matrix4x4 toParent)
    {
        var all = none;
        if (at.Object.Get<Widget>() is { } widget)
            foreach (var corner in (ReadOnlySpan<Vector2>)[widget.Min, widget.Max, new(widget.Min.X, widget.Max.Y), new(widget.Max.X, widget.Min.Y)])
            {
                var point = Vector3.Transform(new Vector3(corner, 0), toParent);
                all = all.With(new(new(point.X, point.Y), new(point.X, point.Y)));
            }
        foreach (var child in at.Children) if (child.Object.Active) all = all.With(Around(child, child.LocalToParent * toParent));
        return all;
    }

    Box With(Box other) => new(Vector2.Min(Min, other.Min), Vector2.Max(Max, other.Max));
}
