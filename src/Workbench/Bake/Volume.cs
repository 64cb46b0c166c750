/*
 * Holds a function sampled once on a cubic grid and reads it back smoothly at any place. Fill
 * stores the value at each cell's centre, calling the function from several threads, and At blends
 * the eight nearest cells, wrapping round at the sides. The side must be a power of two.
 */
using System.Numerics;

namespace Tessarn.Workbench.Bake;

/// <summary>A cube of values that repeats on all sides.</summary>
sealed class Volume(int side)
{
    readonly float[] values = new float[side * side * side];

    public static Volume Fill(int side, Func<Vector3, float> value)
    {
        var volume = new Volume(side);
        Parallel.For(0, side, z =>
        {
            for (var y = 0; y < side; y++)
                for (var x = 0; x < side; x++)
                    volume.values[(z * side + y) * side + x] = value((new Vector3(x, y, z) + new Vector3(0.5f)) / side);
        });
        return volume;
    }

    /// <summary>Between the cells; the cube is one long.</summary>
    public float At(float x, float y, float z)
    {
        (x, y, z) = (x * side - 0.5f, y * side - 0.5f, z * side - 0.5f);
        // Floor, not a cast, so that places below zero fall into the cell before.
        var (column, row, layer) = ((int)MathF.Floor(x), (int)MathF.Floor(y), (int)MathF.Floor(z));
        (x, y, z) = (x - column, y - row, z - layer);
        // Wraps negative numbers too: with a side of 64, column −1 becomes 63 and column 64
        // becomes 0.
        var mask = side - 1;
        var (x0, x1) = (column & mask, column + 1 & mask);
        var (y0, y1) = ((row & mask) * side, (row + 1 & mask) * side);
        var (z0, z1) = ((layer & mask) * side * side, (layer + 1 & mask) * side * side);
        var near = float.Lerp(float.Lerp(values[z0 + y0 + x0], values[z0 + y0 + x1], x), float.Lerp(values[z0 + y1 + x0], values[z0 + y1 + x1], x), y);
        var far = float.Lerp(float.Lerp(values[z1 + y0 + x0], values[z1 + y0 + x1], x), float.Lerp(values[z1 + y1 + x0], values[z1 + y1 + x1], x), y);
        return float.Lerp(near, far, z);
    }
}
