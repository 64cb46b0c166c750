using System.Xml.Linq;
using Tessarn.Engine.Resources;

namespace Tessarn.Engine.Desktop.Interface;

/// <summary>
/// Reads vector drawings. One may take in what another holds with <c>&lt;include href="mapSVG/strait"/&gt;</c>, so that a map
/// is drawn from the very outline that ships run aground on.
/// </summary>
public static class Drawings
{
    public static readonly XNamespace Svg = "http://www.w3.org/2000/svg";

    public static XElement? Read(Content content, string path)
    {
        if (content.FileOf(path, ".svg") is not { } file || content.Xml(file) is not { } root) return null;
        foreach (var include in root.Descendants(Svg + "include").ToList())
            include.ReplaceWith(Read(content, (string?)include.Attribute("href") ?? "")?.Elements());
        return root;
    }
}
