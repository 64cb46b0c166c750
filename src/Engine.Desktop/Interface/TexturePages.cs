using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Tessarn.Engine.Desktop.Interface;

/// <summary>A texture that many pictures share, and what has been put on it since it was last brought to the graphics card.</summary>
sealed class TexturePage(int width, int height)
{
    public readonly record struct Change(int X, int Y, int Width, int Height, byte[] Pixels);

    /// <summary>The outline of what is taken, from left to right: each step begins at X and is filled up to Top.</summary>
    readonly List<(int X, int Top)> steps = [(0, 0)];

    public int Width => width;
    public int Height => height;
    public List<Change> Changes { get; } = [];

    /// <summary>Finds the lowest place that is wide enough.</summary>
    public bool TryTake(int wide, int high, out int x, out int y)
    {
        (x, y) = (0, int.MaxValue);
        var first = -1;
        for (var i = 0; i < steps.Count && steps[i].X + wide <= width; i++)
        {
            var top = 0;
            for (var k = i; k < steps.Count && steps[k].X < steps[i].X + wide; k++) top = Math.Max(top, steps[k].Top);
            if (top + high > height || top >= y) continue;
            (x, y, first) = (steps[i].X, top, i);
        }
        if (first < 0) return false;
        var last = first;
        while (last + 1 < steps.Count && steps[last + 1].X < x + wide) last++;
        var end = last + 1 < steps.Count ? steps[last + 1].X : width;
        var rest = steps[last].Top;
        steps.RemoveRange(first, last - first + 1);
        steps.Insert(first, (x, y + high));
        if (end > x + wide) steps.Insert(first + 1, (x + wide, rest));
        return true;
    }
}

/// <summary>Packs pictures and letters onto as few textures as will hold them, so that whole screens are drawn in one go.</summary>
sealed class TexturePages
{
    public const int Side = 4096;

    readonly List<TexturePage> pages = [];

    public IReadOnlyList<TexturePage> All => pages;
    /// <summary>Changes when everything has been thrown away.</summary>
    public int Version { get; private set; } = 1;

    public void Clear() { pages.Clear(); Version++; }

    /// <summary>Puts a part of a bitmap on a page and tells where.</summary>
    public (int Page, int X, int Y) Put(SKBitmap from, int left, int top, int width, int height)
    {
        var (wide, high) = (width + 2, height + 2);
        int x = 0, y = 0;
        var index = pages.FindIndex(p => p.TryTake(wide, high, out x, out y));
        if (index < 0)
        {
            index = pages.Count;
            pages.Add(new(Math.Max(Side, wide), Math.Max(Side, high)));
            pages[index].TryTake(wide, high, out x, out y);
        }
        var pixels = new byte[wide * high * 4];
        var source = MemoryMarshal.AsBytes(from.GetPixelSpan());
        for (var row = 0; row < height; row++)
            source.Slice((top + row) * from.RowBytes + left * 4, width * 4).CopyTo(pixels.AsSpan(((row + 1) * wide + 1) * 4));
        Spread(MemoryMarshal.Cast<byte, uint>(pixels.AsSpan()), wide, 1, 1, width, height);
        pages[index].Changes.Add(new(x, y, wide, high, pixels));
        return (index, x + 1, y + 1);
    }

    /// <summary>Repeats a picture's edge around it, so that it stays sharp there when it is stretched.</summary>
    public static void Spread(Span<uint> pixels, int stride, int x, int y, int width, int height)
    {
        for (var row = y; row < y + height; row++)
        {
            pixels[row * stride + x - 1] = pixels[row * stride + x];
            pixels[row * stride + x + width] = pixels[row * stride + x + width - 1];
        }
        pixels.Slice(y * stride + x - 1, width + 2).CopyTo(pixels[((y - 1) * stride + x - 1)..]);
        pixels.Slice((y + height - 1) * stride + x - 1, width + 2).CopyTo(pixels[((y + height) * stride + x - 1)..]);
    }

    public Vector4 Uv(int page, float x, float y, float width, float height) =>
        new(x / pages[page].Width, y / pages[page].Height, (x + width) / pages[page].Width, (y + height) / pages[page].Height);
}
