using System.Numerics;

namespace Tessarn.Engine.Widgets;

/// <summary>Puts its object at an edge of the widget around it when both are made, so that a shared part fits any size. (-1, 1) is the upper left corner, 0 the middle.</summary>
public sealed class Inside : Component
{
    public Vector2 Side;
    /// <summary>Where the object stands from that point.</summary>
    public Vector2 Offset;
    /// <summary>Also grows the widget to the size of the one around it, less this much in all; a side below 0 keeps its own size.</summary>
    public Vector2 Stretch = new(-1);

    protected internal override void Wake()
    {
        if (Transform.Parent?.Object.Get<Widget>() is { } around) Put(this, new(around.Min, around.Max), Side, Offset, Stretch);
    }

    internal static void Put(Component it, Box around, Vector2 side, Vector2 offset, Vector2 stretch)
    {
        var at = around.Center + around.Size / 2 * side + offset;
        it.Transform.LocalPosition = new(at, it.Transform.LocalPosition.Z);
        if (it.Object.Get<Widget>() is not { } own) return;
        own.Size = new(stretch.X < 0 ? own.Size.X : around.Size.X - stretch.X, stretch.Y < 0 ? own.Size.Y : around.Size.Y - stretch.Y);
    }
}
