using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Tessarn.Engine.Desktop.Interface;

/// <summary>The textures of letters and pictures. Most share a few, so that whole screens are drawn in one go.</summary>
sealed class TexturePages
{
    public const int Side = 2048;

    /// <summary>A page keeps its number; that of one which is gone waits for the next.</summary>
    readonly List<TexturePage?> pages = [];

    public IReadOnlyList<TexturePage?> All => pages;
    /// <summary>Textures whose memory the graphics card can have back.</summary>
    public List<GpuTexture> Gone { get; } = [];
    /// <summary>How many pixels all pages have.</summary>
    public long Pixels => pages.Sum(static p => p == null ? 0 : (long)p.Width * p.Height);
    /// <summary>Changes when a page has gone.</summary>
    public int Version { get; private set; } = 1;

    public void Clear() { for (var i = 0; i < pages.Count; i++) Remove(i); }

    public void Remove(int page)
    {
        if (pages[page] is { Texture: { } texture }) Gone.Add(texture);
        pages[page] = null;
        Version++;
    }

    /// <summary>Puts a part of a bitmap on a page and tells where; alone it gets a page of just its size.</summary>
    public (int Page, int X, int Y) Put(SKBitmap from, int left, int top, int width, int height, bool alone = false)
    {
        var (wide, high) = (width + 2, height + 2);
        int x = 0, y = 0;
        var index = alone ? -1 : pages.FindIndex(p => p != null && p.TryTake(wide, high, out x, out y));
        if (index < 0)
        {
            var side = alone ? 0 : Side;
            var page = new TexturePage(Math.Max(side, wide), Math.Max(side, high));
            page.TryTake(wide, high, out x, out y);
            index = pages.IndexOf(null);
            if (index < 0) { index = pages.Count; pages.Add(null); }
            pages[index] = page;
        }
        var pixels = new byte[wide * high * 4];
        var source = MemoryMarshal.AsBytes(from.GetPixelSpan());
        for (var row = 0; row < height; row++)
            source.Slice((top + row) * from.RowBytes + left * 4, width * 4).CopyTo(pixels.AsSpan(((row + 1) * wide + 1) * 4));
        Spread(MemoryMarshal.Cast<byte, uint>(pixels.AsSpan()), wide, 1, 1, width, height);
        pages[index]!.Changes.Add(new(x, y, wide, high, pixels));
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
        new Vector4(x, y, x + width, y + height) / new Vector4(pages[page]!.Width, pages[page]!.Height, pages[page]!.Width, pages[page]!.Height);
}
