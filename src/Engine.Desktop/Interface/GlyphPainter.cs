using System.Numerics;
using SkiaSharp;
using Tessarn.Engine.Widgets;

namespace Tessarn.Engine.Desktop.Interface;

/// <summary>Draws letters once for each size that is seen, and keeps them on the texture pages.</summary>
sealed class GlyphPainter(Typefaces typefaces, TexturePages pages)
{
    /// <summary>Letters stand on quarters of a pixel: fewer would spoil their spacing, more would not be seen.</summary>
    const int Shifts = 4;
    const float Steps = 16;

    readonly record struct Key(int Glyph, int Size, int Outline, int Shift);
    /// <summary>A drawn letter: where it lies, and its box in pixels from the point where it stands, y down.</summary>
    readonly record struct Drawn(int Page, Vector4 Uv, int Left, int Top, int Width, int Height);

    readonly Dictionary<Key, Drawn> known = [];
    readonly SKPaint paint = new() { Color = SKColors.White, IsAntialias = true, StrokeJoin = SKStrokeJoin.Round };
    SKBitmap scratch = new(256, 256, SKColorType.Rgba8888, SKAlphaType.Premul);

    public void Clear() => known.Clear();

    /// <param name="glyph">Which letter, in the typeface that its upper half tells.</param>
    /// <param name="size">Font size in interface units.</param>
    /// <param name="outline">How far an outline stands out; 0 for the letter itself.</param>
    /// <param name="at">Where the letter stands in its widget.</param>
    /// <param name="scale">Pixels for an interface unit.</param>
    public GlyphImage? Find(int glyph, float size, float outline, Vector2 at, float scale)
    {
        var x = at.X * scale + 0.5f / Shifts;
        var column = MathF.Floor(x);
        var row = MathF.Round(at.Y * scale);
        var key = new Key(glyph, (int)MathF.Round(size * scale * Steps), (int)MathF.Round(outline * scale * Steps), (int)((x - column) * Shifts));
        if (!known.TryGetValue(key, out var drawn)) known[key] = drawn = Draw(key);
        if (drawn.Width == 0) return null;
        var min = new Vector2(column + drawn.Left, row - drawn.Top - drawn.Height);
        return new(drawn.Page, drawn.Uv, min / scale, (min + new Vector2(drawn.Width, drawn.Height)) / scale);
    }

    Drawn Draw(Key key)
    {
        var font = typefaces[key.Glyph >> 16].Font;
        font.Size = key.Size / Steps;
        var stroke = key.Outline / Steps;
        paint.Style = stroke > 0 ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Fill;
        paint.StrokeWidth = stroke * 2;
        ReadOnlySpan<ushort> glyph = [(ushort)key.Glyph];
        Span<SKRect> boxes = stackalloc SKRect[1];
        font.GetGlyphWidths(glyph, default, boxes, paint);
        var box = boxes[0];
        if (box.Width <= 0 || box.Height <= 0) return default;
        var (left, top) = ((int)MathF.Floor(box.Left) - 1, (int)MathF.Floor(box.Top) - 1);
        var (width, height) = ((int)MathF.Ceiling(box.Right) + 2 - left, (int)MathF.Ceiling(box.Bottom) + 1 - top);
        if (width > scratch.Width || height > scratch.Height)
        {
            var (wider, higher) = (Math.Max(width, scratch.Width * 2), Math.Max(height, scratch.Height * 2));
            scratch.Dispose();
            scratch = new(wider, higher, SKColorType.Rgba8888, SKAlphaType.Premul);
        }
        using var canvas = new SKCanvas(scratch);
        canvas.Clear(SKColors.Transparent);
        using var letter = new SKTextBlobBuilder();
        letter.AddRun(glyph, font, new SKPoint(-left + (float)key.Shift / Shifts, -top));
        using var text = letter.Build();
        canvas.DrawText(text, 0, 0, paint);
        var (page, x, y) = pages.Put(scratch, 0, 0, width, height);
        return new(page, pages.Uv(page, x, y, width, height), left, top, width, height);
    }
}
