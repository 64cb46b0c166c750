using System.Numerics;

namespace Tessarn.Engine.Widgets;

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
