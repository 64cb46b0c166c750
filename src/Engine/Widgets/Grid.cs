using System.Numerics;

namespace Tessarn.Engine.Widgets;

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
