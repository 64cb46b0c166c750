using System.Collections.Concurrent;
using System.Globalization;
using System.Runtime.InteropServices;
using System.Xml.Linq;
using SkiaSharp;
using Svg.Skia;
using Tessarn.Engine.Resources;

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

    DrawnSheet Draw(string atlas, float scale)
    {
        var places = new Dictionary<string, SheetPlace>();
        if (Drawings.Read(content, "art/" + atlas) is not { } root) return new(null, places);
        var sprites = new List<(XElement Element, float Width, float Height)>();
        foreach (var element in root.Elements())
            if (element.Attribute("id") != null && Number(element, "width") is { } width && Number(element, "height") is { } height)
                sprites.Add((element, width, height));
        // Rows of like height waste the least.
        sprites.Sort(static (a, b) => b.Height.CompareTo(a.Height));
        // About as wide as high: graphics cards limit both.
        var across = (int)MathF.Ceiling(scale * Math.Max(MathF.Sqrt(sprites.Sum(static s => s.Width * s.Height)), sprites.Select(static s => s.Width).DefaultIfEmpty().Max())) + 2 * Gap;
        var sheet = new XElement(Drawings.Svg + "svg", shared.Value, root.Elements(Drawings.Svg + "defs"), root.Elements(Drawings.Svg + "style"));
        int x = 1, y = 1, row = 0;
        foreach (var (element, width, height) in sprites)
        {
            // Whole pixels, so that edges stay sharp.
            var (wide, high) = (Math.Max(1, (int)MathF.Round(width * scale)), Math.Max(1, (int)MathF.Round(height * scale)));
            if (x + wide >= across) { x = 1; y += row + Gap; row = 0; }
            places[(string)element.Attribute("id")!] = new(x, y, wide, high);
            sheet.Add(new XElement(Drawings.Svg + "g", new XAttribute("transform", string.Create(CultureInfo.InvariantCulture, $"translate({x} {y}) scale({wide / width} {high / height})")), element));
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

    static float? Number(XElement element, string name) =>
        float.TryParse((string?)element.Attribute(name), NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number : null;
}
