/*
 * Holds closed lines as arrays of points, the last joined to the first without being repeated.
 * Select and Grow answer a new line and leave the old one as it was. Grow takes the right of the
 * direction of travel for the outside, so a change that mirrors one axis makes it work the other
 * way round.
 */
using System.Numerics;

namespace Tessarn.Workbench.Bake.Ships;

/// <summary>A closed line seen from above: x to starboard, y to the bow, counter-clockwise.</summary>
sealed class Outline(Vector2[] points)
{
    /// <summary>
    /// Hands out the array itself, so writing to an element changes this outline.
    /// </summary>
    public Vector2[] Points => points;
    /// <summary>
    /// The mean of the points, not of the area: a corner rounded with six points pulls harder than
    /// a plain one.
    /// </summary>
    public Vector2 Middle => points.Aggregate(Vector2.Zero, static (sum, point) => sum + point) / points.Length;

    public Outline Select(Func<Vector2, Vector2> change) => new([.. points.Select(change)]);

    /// <summary>A house with round corners.</summary>
    /// <param name="half">Half its width.</param>
    /// <param name="stern">Where it begins along the ship, whose middle is 0.</param>
    public static Outline House(float half, float stern, float bow, float bowRadius, float sternRadius, int steps = 5)
    {
        var points = new List<Vector2>();
        bowRadius = MathF.Min(bowRadius, half - 0.01f);
        sternRadius = MathF.Min(sternRadius, half - 0.01f);
        Corner(half - sternRadius, stern + sternRadius, sternRadius, -90);
        Corner(half - bowRadius, bow - bowRadius, bowRadius, 0);
        Corner(bowRadius - half, bow - bowRadius, bowRadius, 90);
        Corner(sternRadius - half, stern + sternRadius, sternRadius, 180);
        return new([.. points]);

        void Corner(float x, float z, float radius, float degrees)
        {
            if (radius < 0.05f) { points.Add(new(x, z)); return; }
            for (var i = 0; i <= steps; i++)
            {
                var (sin, cos) = MathF.SinCos(float.DegreesToRadians(degrees + 90f * i / steps));
                points.Add(new(x + radius * cos, z + radius * sin));
            }
        }
    }

    public static Outline Ring(float radius, int sides, Vector2 middle = default) => Ellipse(new(radius), sides, middle);

    public static Outline Ellipse(Vector2 radii, int sides, Vector2 middle = default) => new([.. Enumerable.Range(0, sides).Select(i =>
    {
        var (sin, cos) = MathF.SinCos(MathF.Tau * i / sides);
        return middle + radii * new Vector2(cos, sin);
    })]);

    /// <summary>The same line further out; inwards below 0.</summary>
    public Outline Grow(float by)
    {
        var grown = new Vector2[points.Length];
        for (var i = 0; i < points.Length; i++)
        {
            var (before, after) = (points[i] - points[(i + points.Length - 1) % points.Length], points[(i + 1) % points.Length] - points[i]);
            // Two points in one place give an edge without direction; the other edge stands in, as
            // Normalize would yield NaN.
            if (before.LengthSquared() < 1e-9f) before = after;
            if (after.LengthSquared() < 1e-9f) after = before;
            (before, after) = (Vector2.Normalize(before), Vector2.Normalize(after));
            // The sum of both edges' outward unit normals. At a right angle its squared length is
            // 2, so the factor is 1 and each side shifts by exactly the distance asked for.
            var aside = new Vector2(before.Y + after.Y, -before.X - after.X);
            // A sharp corner would run far out.
            grown[i] = points[i] + aside * (2 / MathF.Max(aside.LengthSquared(), 0.5f) * by);
        }
        return new(grown);
    }
}
