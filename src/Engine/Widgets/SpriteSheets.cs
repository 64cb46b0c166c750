using System.Collections.Concurrent;
using System.Globalization;
using System.Numerics;
using System.Xml;
using System.Xml.Linq;

namespace Tessarn.Engine.Widgets;

/// <summary>
/// Reads which sprites an atlas holds: the children of the sheet's root that have an id, a width and a height.
/// <c>data-slice="left,top,right,bottom"</c> marks a picture whose edges keep their measure.
/// </summary>
public sealed class SpriteSheets(Resources.Content content)
{
    readonly ConcurrentDictionary<string, IReadOnlyDictionary<string, SpriteImage>> sheets = new();

    public SpriteImage? Find(string atlas, string name) => Sheet(atlas).GetValueOrDefault(name);

    public IReadOnlyDictionary<string, SpriteImage> Sheet(string atlas) => sheets.GetOrAdd(atlas, Read);

    IReadOnlyDictionary<string, SpriteImage> Read(string atlas)
    {
        var sprites = new Dictionary<string, SpriteImage>();
        if (content.FileOf("art/" + atlas, ".svg") is not { } file) return sprites;
        XElement sheet;
        try { sheet = XDocument.Load(file).Root!; }
        catch (XmlException fault)
        {
            content.Report(new(content.PathOf(file), fault.LineNumber, fault.Message));
            return sprites;
        }
        foreach (var element in sheet.Elements())
        {
            if ((string?)element.Attribute("id") is not { } id || Number(element, "width") is not { } width || Number(element, "height") is not { } height) continue;
            var slice = ((string?)element.Attribute("data-slice"))?.Split(',').Select(static n => float.Parse(n, CultureInfo.InvariantCulture)).ToArray();
            sprites[id] = new(id, new(width, height), slice is [var left, var top, var right, var bottom] ? new(left, top, right, bottom) : default);
        }
        return sprites;
    }

    static float? Number(XElement element, string name) =>
        float.TryParse((string?)element.Attribute(name), NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number : null;
}
