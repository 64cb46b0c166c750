/*
 * Draws each flag of the sheet onto a small bitmap and packs their colours into one compressed
 * file. Save takes the flags in sheet order, has Paint draw each, and hands BakeMark the same text
 * that SourceOf gives.
 */
using System.IO.Compression;
using System.Xml.Linq;
using SkiaSharp;
using Svg.Skia;
using Tessarn.Engine.Desktop.Interface;
using Tessarn.Engine.Resources;
using Tessarn.Game.Battle.World.Models;

namespace Tessarn.Workbench.Bake;

/// <summary>The flags of the interface's sheet, as coarse as the cloth that ships fly.</summary>
static class Flags
{
    const string Sheet = "art/Flags";

    /// <summary>What the flags are made of: their whole sheet.</summary>
    public static string SourceOf(Content content) => Drawings.Read(content, Sheet)?.ToString(SaveOptions.DisableFormatting) ?? "";

    /// <summary>
    /// A reader must follow this order: the count, then for each flag its id and Columns * Rows
    /// colours of three bytes, without alpha. A missing sheet throws here, while SourceOf answers
    /// with empty text.
    /// </summary>
    public static void Save(Content content, string file)
    {
        var sheet = Drawings.Read(content, Sheet) ?? throw new FileNotFoundException("There is no sheet of flags");
        var flags = sheet.Elements(Drawings.Svg + "svg").ToList();
        using var to = new BinaryWriter(new BrotliStream(File.Create(file), CompressionLevel.SmallestSize));
        to.Write(flags.Count);
        foreach (var flag in flags)
        {
            to.Write(flag.Attribute("id")!.Value);
            foreach (var color in Paint(flag, sheet.Elements(Drawings.Svg + "defs")).Pixels) to.Write([color.Red, color.Green, color.Blue]);
        }
        BakeMark.Keep(file, SourceOf(content));
    }

    /// <summary>
    /// Wraps the flag in a drawing of the cloth's size, whose view box scales it to fit. The shared
    /// definitions go in first so that the flag's references resolve. LINQ to XML copies elements
    /// that already have a parent, so the sheet stays unchanged.
    /// </summary>
    static SKBitmap Paint(XElement flag, IEnumerable<XElement> shared)
    {
        var cloth = new XElement(Drawings.Svg + "svg", new XAttribute("width", FlagCloth.Columns), new XAttribute("height", FlagCloth.Rows),
            new XAttribute("viewBox", $"0 0 {flag.Attribute("width")!.Value} {flag.Attribute("height")!.Value}"), shared, flag);
        using var svg = new SKSvg();
        var picture = svg.FromSvg(cloth.ToString(SaveOptions.DisableFormatting)) ?? throw new InvalidDataException("A flag can't be drawn");
        var bitmap = new SKBitmap(FlagCloth.Columns, FlagCloth.Rows);
        using var canvas = new SKCanvas(bitmap);
        canvas.DrawPicture(picture);
        return bitmap;
    }
}
