using System.Numerics;

namespace Tessarn.Engine.Widgets;

/// <summary>Makes an object touchable. Without a size of its own it is as large as the widget beside it, or as what a panel shows.</summary>
public sealed class BoxCollider : Component
{
    public Vector2 Center;
    public Vector2 Size;

    (Vector2 Min, Vector2 Max) Box =>
        Size != default ? (Center - Size / 2, Center + Size / 2)
        : Object.Get<Widget>() is { } widget ? (widget.Min, widget.Max)
        : Object.Get<Panel>() is { Clips: true } panel ? (panel.ClipMin, panel.ClipMax)
        : (Center, Center);

    internal Vector2 Middle => (Box.Min + Box.Max) / 2;

    internal bool Contains(Vector2 point)
    {
        var (min, max) = Box;
        return point.X >= min.X && point.Y >= min.Y && point.X <= max.X && point.Y <= max.Y;
    }
}
