using System.Numerics;

namespace Tessarn.Engine.Widgets;

/// <summary>The canvas of a scene's interface: its children are measured in units, of which 1080 make two units of the world.</summary>
public sealed class UiRoot : Component
{
    public const float UnitInWorld = 2f / 1080;

    protected internal override void Wake() => Transform.LocalScale = new(UnitInWorld);
}

/// <summary>Keeps its object at an edge of the canvas, whatever the window's shape. (-1, 1) is the upper left corner, 0 the middle.</summary>
public sealed class Anchor : Component
{
    public Vector2 Side;
    /// <summary>Where the object stands from that point.</summary>
    public Vector2 Offset;
    /// <summary>Also grows the widget to the canvas, less this much in all; unset for none.</summary>
    public Vector2? Stretch;
    int fittedTo;

    protected internal override void Wake() => Fit();
    protected internal override void Step() { if (fittedTo != Stage.Display.Version) Fit(); }

    public void Fit()
    {
        fittedTo = Stage.Display.Version;
        var canvas = Stage.Display.Canvas;
        var at = canvas / 2 * Side + Offset;
        Transform.LocalPosition = new(at, Transform.LocalPosition.Z);
        if (Stretch is { } less && Object.Get<Widget>() is { } widget)
            widget.Size = new(less.X < 0 ? widget.Size.X : canvas.X - less.X, less.Y < 0 ? widget.Size.Y : canvas.Y - less.Y);
    }
}
