using System.Collections.Concurrent;
using System.Globalization;
using System.Numerics;
using System.Xml.Linq;
using Tessarn.Engine.Resources;

namespace Tessarn.Engine.Widgets;

/// <summary>
/// Reads which sprites an atlas holds: the children of the sheet's root that have an id, a width and a height.
/// <c>data-slice="left,top,right,bottom"</c> marks a picture whose edges keep their measure.
/// </summary>
public sealed class SpriteSheets(Content content)
{
    readonly ConcurrentDictionary<string, IReadOnlyDictionary<string, SpriteImage>> sheets = new();

    public SpriteImage? Find(string atlas, string name) => Sheet(atlas).GetValueOrDefault(name);

    public IReadOnlyDictionary<string, SpriteImage> Sheet(string atlas) => sheets.GetOrAdd(atlas, Read);

    IReadOnlyDictionary<string, SpriteImage> Read(string atlas)
    {
        var sprites = new Dictionary<string, SpriteImage>();
        if (content.FileOf("art/" + atlas, ".svg") is not { } file || content.Xml(file) is not { } sheet) return sprites;
        foreach (var (element, name, size) in In(sheet))
        {
            var slice = ((string?)element.Attribute("data-slice"))?.Split(',').Select(Values.Number).ToArray();
            sprites[name] = new(size, slice is [var left, var top, var right, var bottom] ? new(left, top, right, bottom) : default);
        }
        return sprites;
    }

    /// <summary>The sprites that a drawing holds.</summary>
    public static IEnumerable<(XElement Element, string Name, Vector2 Size)> In(XElement sheet)
    {
        foreach (var element in sheet.Elements())
            if ((string?)element.Attribute("id") is { } name && Number(element, "width") is { } width && Number(element, "height") is { } height)
                yield return (element, name, new(width, height));
    }

    static float? Number(XElement element, string name) =>
        float.TryParse((string?)element.Attribute(name), NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number : null;
}
