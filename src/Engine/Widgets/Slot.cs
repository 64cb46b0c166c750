using System.Numerics;

namespace Tessarn.Engine.Widgets;

/// <summary>A widget's or bare collider's place in its panel, with what it has built for the graphics card.</summary>
sealed class Slot(Component key)
{
    /// <summary>How far, in interface units, a picture may stand out over its widget's edge.</summary>
    const float Overhang = 48;

    readonly Quads quads = new();
    UiVertex[] world = [];
    /// <summary>What the corners were made for: versions of the widget, of its place and of the pictures.</summary>
    int version, place, pictures = -1;
    /// <summary>The alpha with which they show.</summary>
    float dimmed;
    /// <summary>How large the widget showed last, as a share of its own size, and for which size it was built.</summary>
    float zoom, builtZoom;
    /// <summary>It has kept its size since the last picture.</summary>
    bool isSettled = true;

    public Component Key => key;
    public Widget? Widget { get; } = key as Widget;
    /// <summary>The nearest widget above it in the same panel.</summary>
    public Slot? Outer;
    public BoxCollider? Collider;
    public int Order;
    public int Count { get; private set; }
    public int Depth => Widget?.Depth ?? 0;
    public float TotalAlpha { get; private set; }
    public ReadOnlySpan<UiVertex> Vertices => world.AsSpan(0, Count);

    /// <summary>Tells whether anything changed.</summary>
    public bool Refresh(IPictures from, float outerAlpha, (Vector2 Min, Vector2 Max)? clip, bool clipMoved)
    {
        TotalAlpha = outerAlpha * Widget!.Alpha;
        var alpha = Widget.Enabled ? TotalAlpha : 0;
        var isNew = version != Widget.Version || pictures != from.Version;
        var hasMoved = place != Widget.Transform.Version;
        if (!isNew && !hasMoved && alpha == dimmed && isSettled && !clipMoved) return false;

        var hadPictures = Count > 0;
        dimmed = alpha;
        if (alpha <= 0.002f) return Hide(hadPictures);
        var toWorld = Widget.Transform.LocalToWorld;
        if (clip is { } view && IsOutside(toWorld, view)) return Hide(hadPictures);

        var scale = new Vector2(toWorld.M11, toWorld.M12).Length() / UiRoot.UnitInWorld;
        // Things in the world of ships have no size of their own on the display.
        var isFlat = scale is > 0.2f and < 5;
        if (!isFlat) scale = 1;
        // While a widget grows its letters are stretched; they are drawn anew when it rests.
        isSettled = zoom == 0 || MathF.Abs(scale - zoom) < 1e-4f * scale;
        zoom = scale;
        if (isNew || isSettled && Widget.FollowsZoom && builtZoom != zoom)
        {
            quads.Begin(builtZoom = zoom);
            Widget.Build(quads, from);
            (version, pictures) = (Widget.Version, from.Version);
        }
        place = Widget.Transform.Version;
        var isUpright = isFlat && isSettled && MathF.Abs(toWorld.M12) < 1e-7f && MathF.Abs(toWorld.M21) < 1e-7f;
        Copy(toWorld, alpha, isUpright ? UiVertex.Crisp : 0);
        return hadPictures || Count > 0;
    }

    bool Hide(bool hadPictures)
    {
        Count = 0;
        // No size is left to compare the next one with.
        (zoom, isSettled) = (0, true);
        place = Widget!.Transform.Version;
        return hadPictures;
    }

    bool IsOutside(in Matrix4x4 toWorld, (Vector2 Min, Vector2 Max) clip)
    {
        var a = Vector2.Transform(Widget!.Min - new Vector2(Overhang), toWorld);
        var b = Vector2.Transform(Widget.Max + new Vector2(Overhang), toWorld);
        var (min, max) = (Vector2.Min(a, b), Vector2.Max(a, b));
        return max.X < clip.Min.X || max.Y < clip.Min.Y || min.X > clip.Max.X || min.Y > clip.Max.Y;
    }

    void Copy(in Matrix4x4 toWorld, float alpha, uint mark)
    {
        var built = quads.Vertices;
        if (world.Length < built.Length) world = new UiVertex[built.Length];
        Count = built.Length;
        var dim = (uint)(Math.Min(alpha, 1) * 256 + 0.5f);
        for (var i = 0; i < built.Length; i++)
        {
            ref var to = ref world[i];
            to = built[i];
            to.Position = Vector3.Transform(to.Position, toWorld);
            to.Color = to.Color & 0xffffff | (to.Color >> 24) * dim >> 8 << 24;
            if ((to.Page & UiVertex.Free) == 0) to.Page |= mark;
        }
    }
}
