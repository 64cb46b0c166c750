using System.Numerics;

namespace Tessarn.Engine.Widgets;

/// <summary>
/// Puts its object at an edge of the widget around it when both are made, so that a shared part fits any size.
/// (-1, 1) is the upper left corner, 0 the middle.
/// </summary>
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
        var at = around.Center + around.Size / 2 * side + offset + (it.Object.Get<ScrollView>()?.Shift ?? default);
        it.Transform.LocalPosition = new(at, it.Transform.LocalPosition.Z);
        if (it.Object.Get<Widget>() is { } own) own.Size = Grown(own.Size);
        // What shows of a panel keeps its side: a region that begins at the panel's own place still does.
        if (it.Object.Get<Panel>() is { ClipRegion: { Z: > 0, W: > 0 } region } panel)
        {
            var size = Grown(new(region.Z, region.W));
            panel.ClipRegion = new(region.X * size.X / region.Z, region.Y * size.Y / region.W, size.X, size.Y);
        }

        Vector2 Grown(Vector2 size) => new(stretch.X < 0 ? size.X : around.Size.X - stretch.X, stretch.Y < 0 ? size.Y : around.Size.Y - stretch.Y);
    }
}
