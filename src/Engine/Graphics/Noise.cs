using System.Numerics;

namespace Tessarn.Engine.Graphics;

/// <summary>Random fields that fit to themselves after a whole number of cells.</summary>
public static class Noise
{
    static readonly byte[] shuffled = Shuffle();

    static byte[] Shuffle()
    {
        var order = new byte[256];
        for (var i = 0; i < 256; i++) order[i] = (byte)i;
        new Random(1234).Shuffle(order);
        return [.. order, .. order];
    }

    /// <summary>An even number from 0 to 1 that belongs to a cell.</summary>
    public static float Cell(int x, int y = 0, int z = 0, int seed = 0)
    {
        var mixed = (uint)(x * 374761393 + y * 668265263 + z * 1274126177 + seed * 974634611);
        mixed = (mixed ^ mixed >> 16) * 0x7feb352d;
        mixed = (mixed ^ mixed >> 15) * 0x846ca68b;
        return ((mixed ^ mixed >> 16) & 0xffffff) / 16777216f;
    }

    /// <summary>Smooth hills around 0, one a cell.</summary>
    public static float Hills(float x, float y, float z, int period = 256)
    {
        var (column, row, layer) = ((int)MathF.Floor(x), (int)MathF.Floor(y), (int)MathF.Floor(z));
        (x, y, z) = (x - column, y - row, z - layer);
        var (x0, x1) = (Wrap(column, period), Wrap(column + 1, period));
        var (y0, y1) = (Wrap(row, period), Wrap(row + 1, period));
        var (z0, z1) = (Wrap(layer, period), Wrap(layer + 1, period));
        var (u, v, w) = (Ease(x), Ease(y), Ease(z));
        var (left0, left1) = (shuffled[shuffled[x0] + y0], shuffled[shuffled[x0] + y1]);
        var (right0, right1) = (shuffled[shuffled[x1] + y0], shuffled[shuffled[x1] + y1]);
        var near = float.Lerp(
            float.Lerp(Slope(left0 + z0, x, y, z), Slope(right0 + z0, x - 1, y, z), u),
            float.Lerp(Slope(left1 + z0, x, y - 1, z), Slope(right1 + z0, x - 1, y - 1, z), u), v);
        var far = float.Lerp(
            float.Lerp(Slope(left0 + z1, x, y, z - 1), Slope(right0 + z1, x - 1, y, z - 1), u),
            float.Lerp(Slope(left1 + z1, x, y - 1, z - 1), Slope(right1 + z1, x - 1, y - 1, z - 1), u), v);
        return float.Lerp(near, far, w);
    }

    /// <summary>Hills with smaller ones on them.</summary>
    public static float Rough(float x, float y, float z, int layers, int period = 256)
    {
        var (sum, weights, weight) = (0f, 0f, 1f);
        for (var i = 0; i < layers; i++)
        {
            sum += weight * Hills(x, y, z, period);
            weights += weight;
            (weight, x, y, z, period) = (weight / 2, x * 2, y * 2, z * 2, Math.Min(period * 2, 256));
        }
        return sum / weights;
    }

    /// <summary>Distances to the nearest and the second nearest of scattered points, one in each cell.</summary>
    public static (float First, float Second) Points(float x, float y, float z, int period, int seed = 0)
    {
        var (column, row, layer) = ((int)MathF.Floor(x), (int)MathF.Floor(y), (int)MathF.Floor(z));
        var (first, second) = (9f, 9f);
        for (var k = -1; k <= 1; k++)
            for (var j = -1; j <= 1; j++)
                for (var i = -1; i <= 1; i++)
                {
                    var (a, b, c) = (Wrap(column + i, period), Wrap(row + j, period), Wrap(layer + k, period));
                    var inCell = new Vector3(Cell(a, b, c, seed + 1), Cell(a, b, c, seed + 2), Cell(a, b, c, seed + 3));
                    var point = new Vector3(column + i, row + j, layer + k) + inCell;
                    Keep((point - new Vector3(x, y, z)).LengthSquared(), ref first, ref second);
                }
        return (MathF.Sqrt(first), MathF.Sqrt(second));
    }

    /// <summary>As <see cref="Points(float, float, float, int, int)"/>, on a plane.</summary>
    public static (float First, float Second) Points(float x, float y, int period, int seed = 0)
    {
        var (column, row) = ((int)MathF.Floor(x), (int)MathF.Floor(y));
        var (first, second) = (9f, 9f);
        for (var j = -1; j <= 1; j++)
            for (var i = -1; i <= 1; i++)
            {
                var (a, b) = (Wrap(column + i, period), Wrap(row + j, period));
                var point = new Vector2(column + i + Cell(a, b, 7, seed + 1), row + j + Cell(a, b, 7, seed + 2));
                Keep((point - new Vector2(x, y)).LengthSquared(), ref first, ref second);
            }
        return (MathF.Sqrt(first), MathF.Sqrt(second));
    }

    /// <summary>From 0 to 1 between two limits, without corners; the limits may stand the other way round.</summary>
    public static float Step(float from, float to, float at) => Smooth(Math.Clamp((at - from) / (to - from), 0, 1));

    static float Smooth(float t) => t * t * (3 - 2 * t);
    static float Ease(float t) => t * t * t * (t * (t * 6 - 15) + 10);
    static int Wrap(int cell, int period) { var left = cell % period; return left < 0 ? left + period : left; }

    static float Slope(int hash, float x, float y, float z)
    {
        hash = shuffled[hash] & 15;
        var u = hash < 8 ? x : y;
        var v = hash < 4 ? y : hash is 12 or 14 ? x : z;
        return ((hash & 1) == 0 ? u : -u) + ((hash & 2) == 0 ? v : -v);
    }

    static void Keep(float distance, ref float first, ref float second)
    {
        if (distance < first) (first, second) = (distance, first);
        else if (distance < second) second = distance;
    }
}
