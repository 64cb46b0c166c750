/*
 * Decodes a photograph or, where none is found, renders an SVG drawing, into a bitmap that the
 * caller must dispose. Both ways end in NewBitmap, which sets the pixel format and keeps each side
 * at least one pixel long.
 */
using System.Numerics;
using System.Xml.Linq;
using SkiaSharp;
using Svg.Skia;
using Tessarn.Engine.Resources;

namespace Tessarn.Engine.Desktop.Interface;

/// <summary>Reads single pictures: photographs as they are, drawings at the size that the window needs.</summary>
static class PictureFiles
{
    /// <summary>
    /// The size leaves scale out: a photograph 200 pixels wide reports 200 at any scale. It stays
    /// zero when null is returned.
    /// </summary>
    public static SKBitmap? Read(Content content, string path, float scale, out Vector2 size)
    {
        size = default;
        if (content.FileOf(path, ".png", ".jpg") is { } photo)
        {
            using var read = SKBitmap.Decode(photo);
            if (read == null) return null;
            size = new(read.Width, read.Height);
            // TexturePages copies four raw bytes a pixel, so the decoded picture is redrawn in
            // that layout.
            var bitmap = NewBitmap(size);
            using var to = new SKCanvas(bitmap);
            to.DrawBitmap(read, 0, 0, SKSamplingOptions.Default);
            return bitmap;
        }
        if (Drawings.Read(content, path) is not { } root) return null;
        using var drawing = new SKSvg();
        if (drawing.FromSvg(root.ToString(SaveOptions.DisableFormatting)) is not { } picture) return null;
        size = new(picture.CullRect.Width, picture.CullRect.Height);
        var drawn = NewBitmap(size * scale);
        using var canvas = new SKCanvas(drawn);
        // Taken from the rounded sides: 10.3 wide at scale 1.5 gives 15 pixels, and 15 / 10.3
        // fills them exactly.
        canvas.Scale(drawn.Width / size.X, drawn.Height / size.Y);
        canvas.DrawPicture(picture);
        return drawn;
    }

    /// <summary>As large as that many whole pixels come nearest to.</summary>
    public static SKBitmap NewBitmap(Vector2 pixels) =>
        new(Math.Max(1, (int)MathF.Round(pixels.X)), Math.Max(1, (int)MathF.Round(pixels.Y)), SKColorType.Rgba8888, SKAlphaType.Premul);
}
