using System.Numerics;

namespace Tessarn.Engine.Graphics;

/// <summary>A flat shape around its object: corners of triangles as x, z and opacity.</summary>
public sealed class MarkShape(Vector3[] corners)
{
    public Vector3[] Corners => corners;

    /// <summary>A ring of light with a thin veil inside.</summary>
    public static MarkShape Ring(float radius, float width, float veil = 0.06f)
    {
        const int parts = 96;
        var corners = new List<Vector3>();
        for (var i = 0; i < parts; i++)
        {
            var (a, b) = (Way(i, parts), Way(i + 1, parts));
            Add(corners, Vector2.Zero, a * (radius - width), b * (radius - width), veil * 0.3f, veil, veil);
            Band(corners, a, b, radius - width, radius - width * 0.5f, veil, 1);
            Band(corners, a, b, radius - width * 0.5f, radius, 1, 0);
        }
        return new([.. corners]);
    }

    /// <summary>A hull seen from above, its bow towards +z, in a ring that shows it from afar.</summary>
    public static MarkShape Hull(float length, float width)
    {
        const int parts = 24;
        const float veil = 0.5f, rim = 0.25f;
        var corners = new List<Vector3>(Ring(length * 0.62f, length * 0.03f, 0.04f).Corners);
        for (var i = 0; i < parts; i++)
        {
            var (a, b) = (Way(i, parts), Way(i + 1, parts));
            Add(corners, Vector2.Zero, Side(a), Side(b), veil, veil, veil);
            Add(corners, Side(a), Side(a) * (1 + rim), Side(b), veil, 0, veil);
            Add(corners, Side(b), Side(a) * (1 + rim), Side(b) * (1 + rim), veil, 0, 0);
        }
        return new([.. corners]);

        Vector2 Side(Vector2 way) => new(way.X * width / 2, way.Y * length / 2);
    }

    /// <summary>A fan that opens to both sides of +z and fades with the distance: a veil between two soft rays.</summary>
    /// <param name="angle">From edge to edge, in degrees.</param>
    public static MarkShape Fan(float length, float angle)
    {
        const int parts = 6;
        const float veil = 0.4f, rayWidth = 0.014f;
        var corners = new List<Vector3>();
        for (var i = 0; i < parts; i++) Add(corners, Vector2.Zero, At(i) * length, At(i + 1) * length, veil, 0, 0);
        foreach (var ray in new[] { At(0), At(parts) })
        {
            var side = new Vector2(ray.Y, -ray.X) * (length * rayWidth);
            Add(corners, Vector2.Zero, ray * length, side, 1, 0, 0);
            Add(corners, Vector2.Zero, ray * length, -side, 1, 0, 0);
        }
        return new([.. corners]);

        Vector2 At(int part) { var (sin, cos) = MathF.SinCos(float.DegreesToRadians(angle * (part / (float)parts - 0.5f))); return new(sin, cos); }
    }

    /// <summary>A strip along a line of points, dashed.</summary>
    public static MarkShape Line(IReadOnlyList<Vector2> points, float width, float dash)
    {
        var corners = new List<Vector3>();
        var run = 0f;
        for (var i = 0; i + 1 < points.Count; i++)
        {
            var way = points[i + 1] - points[i];
            var length = way.Length();
            if (length < 1e-4f) continue;
            way /= length;
            var side = new Vector2(way.Y, -way.X) * width / 2;
            for (var at = 0f; at < length;)
            {
                var phase = (run + at) % (dash * 2);
                var step = MathF.Min((phase < dash ? dash : dash * 2) - phase, length - at) + 1e-4f;
                var (a, b) = (points[i] + way * at, points[i] + way * MathF.Min(at + step, length));
                if (phase < dash)
                {
                    Add(corners, a - side, b - side, b + side, 1, 1, 1);
                    Add(corners, a - side, b + side, a + side, 1, 1, 1);
                }
                at += step;
            }
            run += length;
        }
        return new([.. corners]);
    }

    static Vector2 Way(int part, int parts) { var (sin, cos) = MathF.SinCos(MathF.Tau * part / parts); return new(sin, cos); }

    static void Band(List<Vector3> corners, Vector2 a, Vector2 b, float from, float to, float inner, float outer)
    {
        Add(corners, a * from, a * to, b * to, inner, outer, outer);
        Add(corners, a * from, b * to, b * from, inner, outer, inner);
    }

    static void Add(List<Vector3> corners, Vector2 a, Vector2 b, Vector2 c, float alphaA, float alphaB, float alphaC) =>
        corners.AddRange([new(a, alphaA), new(b, alphaB), new(c, alphaC)]);
}

/// <summary>Light that lies on the water and moves with the waves: rings, routes and aims.</summary>
public sealed class SeaMark : Component
{
    public MarkShape? Shape;
    public Color Color = Color.White;

    protected internal override void Wake() => Stage.Scenery.Marks.Add(this);
    protected internal override void Destroyed() => Stage.Scenery.Marks.Remove(this);
}
