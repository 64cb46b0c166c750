using System.Numerics;

namespace Tessarn.Engine.Ocean;

/// <summary>The inverse Fourier transform of a square whose side is a power of two, in place.</summary>
sealed class FourierGrid
{
    /// <summary>Columns go in bundles, so that each read of memory serves several.</summary>
    const int Bundle = 8;

    readonly int side;
    readonly Vector2[] turns;
    readonly int[] places;
    readonly Action<int> row, bundle;
    Vector2[] values = [];

    public FourierGrid(int side)
    {
        this.side = side;
        (row, bundle) = (Row, Columns);
        turns = new Vector2[side / 2];
        for (var i = 0; i < turns.Length; i++) turns[i] = new(MathF.Cos(MathF.Tau * i / side), MathF.Sin(MathF.Tau * i / side));
        places = new int[side];
        for (var i = 1; i < side; i++) places[i] = places[i / 2] / 2 + i % 2 * side / 2;
    }

    public void Transform(Vector2[] values)
    {
        this.values = values;
        Workers.Each(side, row);
        Workers.Each(side / Bundle, bundle);
    }

    void Row(int y) => Line(values.AsSpan(y * side, side));

    void Columns(int part)
    {
        Span<Vector2> column = stackalloc Vector2[side];
        for (var x = part * Bundle; x < (part + 1) * Bundle; x++)
        {
            for (var y = 0; y < side; y++) column[y] = values[y * side + x];
            Line(column);
            for (var y = 0; y < side; y++) values[y * side + x] = column[y];
        }
    }

    void Line(Span<Vector2> line)
    {
        for (var i = 0; i < side; i++) if (places[i] > i) (line[i], line[places[i]]) = (line[places[i]], line[i]);
        for (var length = 2; length <= side; length *= 2)
        {
            var (half, step) = (length / 2, side / length);
            for (var start = 0; start < side; start += length)
                for (var k = 0; k < half; k++)
                {
                    ref var low = ref line[start + k];
                    ref var high = ref line[start + k + half];
                    var turn = turns[k * step];
                    var turned = new Vector2(turn.X * high.X - turn.Y * high.Y, turn.X * high.Y + turn.Y * high.X);
                    (low, high) = (low + turned, low - turned);
                }
        }
    }
}
