using System.Numerics;

namespace Tessarn.Engine.Ocean;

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

    /// <summary>A submarine drawn on the water above it, its bow towards +z: outline, sail and planes, in a ring that shows it from afar.</summary>
    public static MarkShape Hull(float length, float width)
    {
        const int parts = 32;
        const float veil = 0.22f, rim = 0.16f;
        var corners = new List<Vector3>(Ring(length * 0.62f, length * 0.03f, 0.04f).Corners);
        Oval(Vector2.Zero, new(width / 2, length / 2), veil);
        Oval(new(0, length * 0.06f), new(width * 0.2f, length * 0.08f), 0.8f);
        Planes(length * 0.3f, width * 0.9f);
        Planes(length * -0.42f, width * 0.8f);
        return new([.. corners]);

        void Oval(Vector2 middle, Vector2 size, float inside)
        {
            for (var i = 0; i < parts; i++)
            {
                var (a, b, edge) = (Way(i, parts) * size, Way(i + 1, parts) * size, new Vector2(width * rim));
                var (outA, outB) = (Way(i, parts) * (size + edge), Way(i + 1, parts) * (size + edge));
                Add(corners, middle, middle + a, middle + b, inside, inside, inside);
                Add(corners, middle + a, middle + outA, middle + b, 1, 0.4f, 1);
                Add(corners, middle + b, middle + outA, middle + outB, 1, 0.4f, 0.4f);
            }
        }

        void Planes(float at, float reach)
        {
            foreach (var side in new[] { -1, 1 })
            {
                var root = side * width * 0.3f;
                Add(corners, new(root, at + width * 0.25f), new(side * reach, at), new(root, at - width * 0.25f), 0.7f, 0.7f, 0.7f);
            }
        }
    }

    /// <summary>Two rays that open to both sides of +z and fade with the distance, each with a breath of light towards the other.</summary>
    /// <param name="angle">From ray to ray, in degrees.</param>
    public static MarkShape Fan(float length, float angle)
    {
        const float veil = 0.16f, inwards = 0.3f, rayAngle = 0.35f;
        // Free of the hull, bright ahead of it, gone at the end.
        ReadOnlySpan<(float At, float Strength)> steps = [(0.07f, 0), (0.2f, 1), (0.6f, 0.6f), (1, 0)];
        var corners = new List<Vector3>();
        foreach (var side in new[] { -1, 1 })
            for (var i = 0; i + 1 < steps.Length; i++)
            {
                var (near, far) = (steps[i], steps[i + 1]);
                Stretch(side * angle / 2, side * (angle / 2 - rayAngle), 1, 1);
                Stretch(side * (angle / 2 - rayAngle), side * angle / 2 * (1 - inwards), veil, 0);

                void Stretch(float from, float to, float first, float last)
                {
                    var (a, b) = (Towards(from) * length, Towards(to) * length);
                    Add(corners, a * near.At, a * far.At, b * far.At, first * near.Strength, first * far.Strength, last * far.Strength);
                    Add(corners, a * near.At, b * far.At, b * near.At, first * near.Strength, last * far.Strength, last * near.Strength);
                }
            }
        return new([.. corners]);

        static Vector2 Towards(float degrees) { var (sin, cos) = MathF.SinCos(float.DegreesToRadians(degrees)); return new(sin, cos); }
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
