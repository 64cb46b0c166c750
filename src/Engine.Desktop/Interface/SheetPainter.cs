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
        var (sheet, name) = (path[..path.IndexOf('#')], path[(path.IndexOf('#') + 1)..]);
        if (Drawings.Read(content, sheet) is not { } root || SpriteSheets.In(root).FirstOrDefault(sprite => sprite.Name == name) is not { Element: { } element } found) return null;
        var bitmap = new SKBitmap(Math.Max(1, (int)MathF.Round(pixels.X)), Math.Max(1, (int)MathF.Round(pixels.Y)), SKColorType.Rgba8888, SKAlphaType.Premul);
        using var drawing = new SKSvg();
        using var picture = drawing.FromSvg(new XElement(Drawings.Svg + "svg", new XAttribute("width", found.Size.X), new XAttribute("height", found.Size.Y),
            shared.Value, root.Elements(Drawings.Svg + "defs"), root.Elements(Drawings.Svg + "style"), element).ToString(SaveOptions.DisableFormatting));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Transparent);
        canvas.Scale(bitmap.Width / found.Size.X, bitmap.Height / found.Size.Y);
        canvas.DrawPicture(picture);
        return bitmap;
    }

    DrawnSheet Draw(string atlas, float scale)
    {
        var places = new Dictionary<string, SheetPlace>();
        if (Drawings.Read(content, "art/" + atlas) is not { } root) return new(null, places);
        // Rows of like height waste the least.
        var sprites = SpriteSheets.In(root).OrderByDescending(static s => s.Size.Y).ToList();
        // About as wide as high: graphics cards limit both.
        var across = (int)MathF.Ceiling(scale * Math.Max(MathF.Sqrt(sprites.Sum(static s => s.Size.X * s.Size.Y)), sprites.Select(static s => s.Size.X).DefaultIfEmpty().Max())) + 2 * Gap;
        var sheet = new XElement(Drawings.Svg + "svg", shared.Value, root.Elements(Drawings.Svg + "defs"), root.Elements(Drawings.Svg + "style"));
        int x = 1, y = 1, row = 0;
        foreach (var (element, name, size) in sprites)
        {
            // Whole pixels, so that edges stay sharp.
            var (wide, high) = (Math.Max(1, (int)MathF.Round(size.X * scale)), Math.Max(1, (int)MathF.Round(size.Y * scale)));
            if (x + wide >= across) { x = 1; y += row + Gap; row = 0; }
            places[name] = new(x, y, wide, high);
            sheet.Add(new XElement(Drawings.Svg + "g", new XAttribute("transform", string.Create(CultureInfo.InvariantCulture, $"translate({x} {y}) scale({wide / size.X} {high / size.Y})")), element));
            x += wide + Gap;
            row = Math.Max(row, high);
        }
        var (sheetWidth, sheetHeight) = (across, y + row + 1);
        if (places.Count == 0) return new(null, places);
        sheet.SetAttributeValue("width", sheetWidth);
        sheet.SetAttributeValue("height", sheetHeight);
        using var drawing = new SKSvg();
        using var picture = drawing.FromSvg(sheet.ToString(SaveOptions.DisableFormatting));
        using var bitmap = new SKBitmap(sheetWidth, sheetHeight, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Transparent);
        canvas.DrawPicture(picture);
        canvas.Flush();
        var pixels = MemoryMarshal.Cast<byte, uint>(bitmap.GetPixelSpan());
        foreach (var place in places.Values) TexturePages.Spread(pixels, sheetWidth, place.X, place.Y, place.Width, place.Height);
        return new(new(bitmap), places);
    }
}
