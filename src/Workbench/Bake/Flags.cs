using System.IO.Compression;
using System.Xml.Linq;
using SkiaSharp;
using Svg.Skia;
using Tessarn.Engine.Desktop.Interface;
using Tessarn.Engine.Resources;
using Tessarn.Game.Battle.View.Models;

namespace Tessarn.Workbench.Bake;

/// <summary>The flags of the interface's sheet, as coarse as the cloth that ships fly.</summary>
static class Flags
{
    public static void Save(Content content, string file)
    {
        var sheet = Drawings.Read(content, "art/Flags") ?? throw new FileNotFoundException("There is no sheet of flags");
        using var to = new BinaryWriter(new BrotliStream(File.Create(file), CompressionLevel.SmallestSize));
        var flags = sheet.Elements(Drawings.Svg + "svg").ToList();
        to.Write(flags.Count);
        foreach (var flag in flags)
        {
            to.Write(flag.Attribute("id")!.Value);
            foreach (var color in Paint(new(Drawings.Svg + "svg", sheet.Elements(Drawings.Svg + "defs"), flag)).Pixels) to.Write([color.Red, color.Green, color.Blue]);
        }
    }

    static SKBitmap Paint(XElement drawing)
    {
        using var svg = new SKSvg();
        var picture = svg.FromSvg(drawing.ToString(SaveOptions.DisableFormatting)) ?? throw new InvalidDataException("A flag can't be drawn");
        return picture.ToBitmap(SKColors.Transparent, FlagCloth.Columns / picture.CullRect.Width, FlagCloth.Rows / picture.CullRect.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul, SKColorSpace.CreateSrgb())!;
    }
}
