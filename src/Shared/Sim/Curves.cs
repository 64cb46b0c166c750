namespace Tessarn.Shared.Sim;

/// <summary>Points on a cubic Bézier curve.</summary>
public static class b2Bezier
{
    /// <summary>The curve's end and as many points before it, evenly spaced from its start, as make up the resolution.</summary>
    public static List<Vector2> parseCurve(Vector2 p0, Vector2 p1, Vector2 p2, Vector2 p3, int resolution)
    {
        var points = new List<Vector2>(resolution);
        for (var k = 0; k < resolution - 1; k++)
        {
            var t = (float)k / resolution;
            var rest = 1 - t;
            points.Add(rest * rest * rest * p0 + 3 * rest * rest * t * p1 + 3 * rest * t * t * p2 + t * t * t * p3);
        }
        points.Add(p3);
        return points;
    }
}

/// <summary>A smooth way through given points. Server and clients count its points, so every sum stays in this order.</summary>
public static class CatmullRomSpline
{
    /// <param name="resolution">The step from one point to the next, as a share of the way between two given ones.</param>
    public static List<Vector2> parseCurve(List<Vector2> through, float resolution)
    {
        var points = new List<Vector2> { through[0] };
        var steps = (int)(1 / resolution);
        for (var pos = 0; pos < through.Count - 1; pos++)
        {
            var (p0, p1, p2, p3) = (through[Math.Max(pos - 1, 0)], through[pos], through[pos + 1], through[Math.Min(pos + 2, through.Count - 1)]);
            for (var k = 1; k <= steps; k++) points.Add(GetCatmullRomPosition(k * resolution, p0, p1, p2, p3));
        }
        return points;
    }

    static Vector2 GetCatmullRomPosition(float t, Vector2 p0, Vector2 p1, Vector2 p2, Vector2 p3)
    {
        var a = 2 * p0 - 5 * p1 + 4 * p2 - p3;
        var b = -p0 + 3 * p1 - 3 * p2 + p3;
        return 0.5f * (2 * p1 + (p2 - p0) * t + a * t * t + b * t * t * t);
    }
}
