using System.Numerics;

namespace Tessarn.Engine.Ocean;

/// <summary>A square of sea that fits to itself on all sides.</summary>
public sealed class WaveTile
{
    const float Gravity = 0.981f;
    /// <summary>How far waves push the surface towards their crests: sharp crests, round troughs.</summary>
    const float Push = 1.1f;

    readonly FourierGrid grid;
    readonly Vector2[] onward, back;
    readonly float[] speeds;
    readonly Vector2[] heightAndX, zAndSlopeX, slopeZ;
    readonly float[] squeeze;
    /// <summary>Kept, or each frame would leave them behind as garbage.</summary>
    readonly Action<int> moveRow, shapeRow;
    float breaking = float.NegativeInfinity, foamLeft;
    double time;

    /// <param name="cells">Cells on a side, a power of two.</param>
    /// <param name="size">Length of a side in units.</param>
    /// <param name="fromNumber">The longest waves, as a wave number: 2π / length.</param>
    /// <param name="toNumber">The shortest ones.</param>
    /// <param name="wind">Units a second.</param>
    /// <param name="windBearing">In radians, from +z towards +x.</param>
    /// <param name="focus">How closely the waves keep to the wind's way.</param>
    /// <param name="seed">Another number, other waves.</param>
    public WaveTile(int cells, float size, float fromNumber, float toNumber, float wind, float windBearing, float focus, int seed)
    {
        (Cells, Size, grid) = (cells, size, new(cells));
        var count = cells * cells;
        (onward, back, speeds) = (new Vector2[count], new Vector2[count], new float[count]);
        (heightAndX, zAndSlopeX, slopeZ, squeeze) = (new Vector2[count], new Vector2[count], new Vector2[count], new float[count]);
        (Shifts, Slopes) = (new float[count * 4], new float[count * 4]);
        (moveRow, shapeRow) = (MoveRow, ShapeRow);

        var random = new Random(seed);
        var downwind = new Vector2(MathF.Sin(windBearing), MathF.Cos(windBearing));
        for (var i = 0; i < count; i++)
        {
            var number = NumberAt(i);
            var length = number.Length();
            speeds[i] = MathF.Sqrt(Gravity * length);
            var strength = length < fromNumber || length >= toNumber || length < 1e-5f ? 0 : Strength(number, length, wind, downwind, focus);
            onward[i] = new Vector2(Normal(random), Normal(random)) * strength;
        }
        for (var row = 0; row < cells; row++)
            for (var column = 0; column < cells; column++)
            {
                var opposite = onward[(cells - row) % cells * cells + (cells - column) % cells];
                back[row * cells + column] = new(opposite.X, -opposite.Y);
            }
    }

    public int Cells { get; }
    public float Size { get; }
    /// <summary>For each cell how far the surface is moved: x, up, z, and its foam.</summary>
    public float[] Shifts { get; }
    /// <summary>For each cell the slopes along x and z, its foam, and the squared slope: averaged, they tell how rough the water is.</summary>
    public float[] Slopes { get; }

    /// <summary>Standard deviation of the height, a quarter of what sailors call wave height.</summary>
    public float Deviation => MathF.Sqrt(2 * onward.Sum(static wave => wave.LengthSquared()));

    public void Scale(float by)
    {
        for (var i = 0; i < onward.Length; i++) { onward[i] *= by; back[i] *= by; }
    }

    /// <summary>Sets how much of the surface breaks: where it is squeezed most.</summary>
    public void LetBreak(float share)
    {
        var sorted = (float[])squeeze.Clone();
        Array.Sort(sorted);
        breaking = sorted[(int)(sorted.Length * share)];
    }

    /// <param name="time">Seconds since the waves began. Within days a float would lose their fractions.</param>
    /// <param name="foamLeft">The share of the old foam that is still there.</param>
    public void Update(double time, float foamLeft = 0)
    {
        (this.time, this.foamLeft) = (time, foamLeft);
        Workers.Each(Cells, moveRow);
        grid.Transform(heightAndX);
        grid.Transform(zAndSlopeX);
        grid.Transform(slopeZ);
        Workers.Each(Cells, shapeRow);
    }

    void MoveRow(int row)
    {
        for (var i = row * Cells; i < (row + 1) * Cells; i++)
        {
            if (onward[i] == default && back[i] == default) { heightAndX[i] = zAndSlopeX[i] = slopeZ[i] = default; continue; }
            var (sin, cos) = MathF.SinCos((float)(speeds[i] * time % Math.Tau));
            var height = Times(onward[i], new(cos, -sin)) + Times(back[i], new(cos, sin));
            var number = NumberAt(i);
            var way = number / MathF.Max(number.Length(), 1e-6f);
            var turned = new Vector2(-height.Y, height.X);
            // Two real fields share one transform: one as its real part, one as its imaginary part.
            heightAndX[i] = height + Turn(turned * way.X);
            zAndSlopeX[i] = turned * way.Y + Turn(turned * number.X);
            slopeZ[i] = turned * number.Y;
        }
    }

    void ShapeRow(int row)
    {
        var perUnit = Cells / (2 * Size) * Push;
        var (above, below) = ((row + Cells - 1) % Cells * Cells, (row + 1) % Cells * Cells);
        for (var column = 0; column < Cells; column++)
        {
            var at = row * Cells + column;
            var (left, right) = (row * Cells + (column + Cells - 1) % Cells, row * Cells + (column + 1) % Cells);
            // How much the surface is drawn together along x and z and across: below 1 it is denser than at rest.
            var xx = 1 + (heightAndX[right].Y - heightAndX[left].Y) * perUnit;
            var zz = 1 + (zAndSlopeX[below + column].X - zAndSlopeX[above + column].X) * perUnit;
            var xz = (heightAndX[below + column].Y - heightAndX[above + column].Y) * perUnit;
            squeeze[at] = xx * zz - xz * xz;
            var foam = MathF.Max(Math.Clamp((breaking - squeeze[at]) * 7, 0, 1), Slopes[at * 4 + 2] * foamLeft);
            var slope = new Vector2(zAndSlopeX[at].Y / MathF.Max(xx, 0.35f), slopeZ[at].X / MathF.Max(zz, 0.35f));
            Write(Shifts, at, heightAndX[at].Y * Push, heightAndX[at].X, zAndSlopeX[at].X * Push, foam);
            Write(Slopes, at, slope.X, slope.Y, foam, slope.LengthSquared());
        }
    }

    /// <summary>How the surface that rests at a point is moved now.</summary>
    public Vector3 ShiftAt(Vector2 point)
    {
        var at = (point / Size - new Vector2(MathF.Floor(point.X / Size), MathF.Floor(point.Y / Size))) * Cells;
        var (column, row) = ((int)at.X, (int)at.Y);
        var (u, v) = (at.X - column, at.Y - row);
        return Vector3.Lerp(
            Vector3.Lerp(Shift(column, row), Shift(column + 1, row), u),
            Vector3.Lerp(Shift(column, row + 1), Shift(column + 1, row + 1), u), v);
    }

    Vector3 Shift(int column, int row)
    {
        var at = (row % Cells * Cells + column % Cells) * 4;
        return new(Shifts[at], Shifts[at + 1], Shifts[at + 2]);
    }

    Vector2 NumberAt(int cell)
    {
        var (column, row) = (cell % Cells, cell / Cells);
        return new Vector2(column < Cells / 2 ? column : column - Cells, row < Cells / 2 ? row : row - Cells) * (MathF.Tau / Size);
    }

    /// <summary>Measured spectrum of a young wind sea, spread over the directions around the wind.</summary>
    float Strength(Vector2 number, float length, float wind, Vector2 downwind, float focus)
    {
        var speed = MathF.Sqrt(Gravity * length);
        var peak = 0.855f * Gravity / wind;
        var width = speed <= peak ? 0.07f : 0.09f;
        var nearPeak = MathF.Exp(-(speed - peak) * (speed - peak) / (2 * width * width * peak * peak));
        var energy = 0.0081f * Gravity * Gravity / MathF.Pow(speed, 5)
            * MathF.Exp(-1.25f * MathF.Pow(peak / speed, 4)) * MathF.Pow(3.3f, nearPeak);
        var power = focus * (speed < peak ? 1 : MathF.Pow(speed / peak, -0.7f)) + 0.6f;
        var along = Vector2.Dot(number, downwind) / length;
        var spread = MathF.Pow(MathF.Max((1 + along) / 2, 0), power) * (power / 2 + 0.9f);
        var step = MathF.Tau / Size;
        return step * MathF.Sqrt(energy * spread * MathF.Sqrt(Gravity / length) / length);
    }

    static Vector2 Times(Vector2 a, Vector2 b) => new(a.X * b.X - a.Y * b.Y, a.X * b.Y + a.Y * b.X);
    static Vector2 Turn(Vector2 a) => new(-a.Y, a.X);
    static void Write(float[] to, int cell, float x, float y, float z, float w) =>
        (to[cell * 4], to[cell * 4 + 1], to[cell * 4 + 2], to[cell * 4 + 3]) = (x, y, z, w);
    static float Normal(Random random) => MathF.Sqrt(-2 * MathF.Log(1 - random.NextSingle())) * MathF.Cos(MathF.Tau * random.NextSingle());
}
