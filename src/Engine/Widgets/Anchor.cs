using System.Numerics;

namespace Tessarn.Engine.Widgets;

/// <summary>Keeps its object at an edge of the canvas, whatever the window's shape. (-1, 1) is the upper left corner, 0 the middle.</summary>
public sealed class Anchor : CanvasFollower
{
    public Vector2 Side;
    /// <summary>Where the object stands from that point.</summary>
    public Vector2 Offset;
    /// <summary>Also grows the widget to the canvas, less this much in all; a side below 0 keeps its own size.</summary>
    public Vector2 Stretch = new(-1);

    protected override void Fit() => Inside.Put(this, new(-Stage.Display.Canvas / 2, Stage.Display.Canvas / 2), Side, Offset, Stretch);
}
