using System.Numerics;

namespace Tessarn.Engine.Widgets;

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
