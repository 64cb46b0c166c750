using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Tessarn.Engine.Desktop.Scene;

/// <summary>
/// A square of four floats a cell that repeats and changes with every frame. Its smaller forms are made here, in a tenth of the driver's time.
/// </summary>
sealed unsafe class TileTexture(int side) : IDisposable
{
    /// <summary>The square, then each half of the one before, down to a single cell.</summary>
    readonly Vector4[] forms = new Vector4[(4 * side * side - 1) / 3];

    public uint Id { get; private set; }

    public void Update(ReadOnlySpan<float> cells)
    {
        MemoryMarshal.Cast<float, Vector4>(cells).CopyTo(forms);
        var (count, from) = (1, 0);
        for (var width = side; width > 1; width /= 2)
        {
            var next = from + width * width;
            Halve(forms.AsSpan(from..next), forms.AsSpan(next), width);
            (count, from) = (count + 1, next);
        }
        // A new texture takes all forms at once; the library can't change the smaller ones of an old one.
        Dispose();
        fixed (Vector4* start = forms) Id = Rlgl.LoadTexture(start, side, side, PixelFormat.UncompressedR32G32B32A32, count);
    }

    static void Halve(ReadOnlySpan<Vector4> from, Span<Vector4> to, int width)
    {
        for (var row = 0; row < width / 2; row++)
        {
            var pair = from.Slice(2 * row * width, 2 * width);
            for (var i = 0; i < width / 2; i++)
            {
                var sum = pair[2 * i] + pair[2 * i + 1] + pair[width + 2 * i] + pair[width + 2 * i + 1];
                to[row * width / 2 + i] = sum * 0.25f;
            }
        }
    }

    public void Dispose()
    {
        if (Id != 0) Rlgl.UnloadTexture(Id);
        Id = 0;
    }
}
