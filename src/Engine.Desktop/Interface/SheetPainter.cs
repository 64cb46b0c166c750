using System.Collections.Concurrent;
using System.Globalization;
using System.Numerics;
using System.Runtime.InteropServices;
using System.Xml.Linq;
using SkiaSharp;
using Svg.Skia;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Widgets;

namespace Tessarn.Engine.Desktop.Interface;

/// <summary>Where a picture lies on a drawn sheet, in pixels.</summary>
readonly record struct SheetPlace(int X, int Y, int Width, int Height);

/// <summary>All pictures of one SVG sheet, drawn side by side at the window's own pixel size.</summary>
sealed record DrawnSheet(PackedBitmap? Pixels, IReadOnlyDictionary<string, SheetPlace> Places);

/// <summary>Draws sheets on worker threads, so that the first screen that needs one hardly waits.</summary>
sealed class SheetPainter(Content content)
{
    const int Gap = 2;

    readonly ConcurrentDictionary<(string Atlas, float Scale), Lazy<Task<DrawnSheet>>> sheets = new();
    readonly Lazy<XElement[]> shared = new(() =>
        Drawings.Read(content, "art/kit") is { } kit ? [.. kit.Elements(Drawings.Svg + "defs")] : []);

    public Task<DrawnSheet> Begin(string atlas, float scale) =>
        sheets.GetOrAdd((atlas, scale), key => new(() => Task.Run(() => Draw(key.Atlas, key.Scale)))).Value;

    /// <summary>Forgets what was drawn for other sizes of the window.</summary>
    public void KeepOnly(float scale)
    {
        foreach (var key in sheets.Keys) if (key.Scale != scale) sheets.TryRemove(key, out _);
    }

    /// <summary>Draws one sprite, as large as it is wanted.</summary>
    /// <param name="path">The sheet's resource name and the sprite's, with a # between.</param>
    public SKBitmap? DrawAlone(string path, Vector2 pixels)
    {
        var cut = path.IndexOf('#');
        var (sheet, name) = (path[..cut], path[(cut + 1)..]);
        if (Drawings.Read(content, sheet) is not { } root) return null;
        var (element, _, size) = SpriteSheets.In(root).FirstOrDefault(sprite => sprite.Name == name);
        if (element == null) return null;
        var drawing = NewSheet(root);
        drawing.Add(element);
        var bitmap = PictureFiles.NewBitmap(pixels);
        Paint(drawing, size, bitmap);
        return bitmap;
    }

    /// <summary>An empty sheet with all that the sprites of another refer to.</summary>
    XElement NewSheet(XElement like) =>
        new(Drawings.Svg + "svg", shared.Value, like.Elements(Drawings.Svg + "defs"), like.Elements(Drawings.Svg + "style"));

    /// <summary>Fills the whole bitmap with a drawing of that size.</summary>
    static void Paint(XElement drawing, Vector2 size, SKBitmap to)
    {
        drawing.SetAttributeValue("width", size.X);
        drawing.SetAttributeValue("height", size.Y);
        using var reader = new SKSvg();
        using var picture = reader.FromSvg(drawing.ToString(SaveOptions.DisableFormatting));
        using var canvas = new SKCanvas(to);
        canvas.Clear(SKColors.Transparent);
        canvas.Scale(to.Width / size.X, to.Height / size.Y);
        canvas.DrawPicture(picture);
        canvas.Flush();
    }

    DrawnSheet Draw(string atlas, float scale)
    {
        var places = new Dictionary<string, SheetPlace>();
        if (Drawings.Read(content, "art/" + atlas) is not { } root) return new(null, places);
        // Rows of like height waste the least.
        var sprites = SpriteSheets.In(root).OrderByDescending(static s => s.Size.Y).ToList();
        if (sprites.Count == 0) return new(null, places);
        // About as wide as high: graphics cards limit both.
        var (area, widest) = (sprites.Sum(static s => s.Size.X * s.Size.Y), sprites.Max(static s => s.Size.X));
        var across = (int)MathF.Ceiling(scale * Math.Max(MathF.Sqrt(area), widest)) + 2 * Gap;
        var sheet = NewSheet(root);
        int x = 1, y = 1, row = 0;
        foreach (var (element, name, size) in sprites)
        {
            // Whole pixels, so that edges stay sharp.
            var (wide, high) = (Math.Max(1, (int)MathF.Round(size.X * scale)), Math.Max(1, (int)MathF.Round(size.Y * scale)));
            if (x + wide >= across) { x = 1; y += row + Gap; row = 0; }
            places[name] = new(x, y, wide, high);
            var move = string.Create(CultureInfo.InvariantCulture, $"translate({x} {y}) scale({wide / size.X} {high / size.Y})");
            sheet.Add(new XElement(Drawings.Svg + "g", new XAttribute("transform", move), element));
            x += wide + Gap;
            row = Math.Max(row, high);
        }
        using var bitmap = PictureFiles.NewBitmap(new(across, y + row + 1));
        Paint(sheet, new(bitmap.Width, bitmap.Height), bitmap);
        var pixels = MemoryMarshal.Cast<byte, uint>(bitmap.GetPixelSpan());
        foreach (var place in places.Values) TexturePages.Spread(pixels, bitmap.Width, place.X, place.Y, place.Width, place.Height);
        return new(new(bitmap), places);
    }
}
