using System.Text;
using HarfBuzzSharp;
using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Tessarn.Engine.Desktop.Interface;

/// <summary>One font of the system, for drawing and for shaping. What it lacks (slant, weight) is imitated.</summary>
sealed class Typeface
{
    readonly Font shaping;
    readonly int unitsPerEm;

    public Typeface(SKTypeface font, int index, int weight, bool slanted)
    {
        Index = index;
        Font = new(font)
        {
            Edging = SKFontEdging.Antialias, Hinting = SKFontHinting.Slight, Subpixel = true, LinearMetrics = true,
            SkewX = slanted && font.FontSlant == SKFontStyleSlant.Upright ? -0.21f : 0, Embolden = IsTooThin(font, weight),
        };
        unitsPerEm = Math.Max(font.UnitsPerEm, 1);
        // A system without any font still has one without letters: all but the texts shows.
        using var blob = font.OpenStream(out var face)?.ToHarfBuzzBlob() ?? Blob.Empty;
        shaping = new(new Face(blob, face));
        shaping.SetScale(unitsPerEm, unitsPerEm);
        shaping.SetFunctionsOpenType();
        if (font.VariationDesignPosition is { Length: > 0 } axes)
            shaping.SetVariations(Array.ConvertAll(axes, static a => new Variation { Tag = (uint)a.Axis, Value = a.Value }));
    }

    public int Index { get; }
    /// <summary>Set its size before each use.</summary>
    public SKFont Font { get; }

    static bool IsTooThin(SKTypeface font, int weight) => weight >= 600 && font.FontWeight < 600;
    public bool Is(SKTypeface font, int weight) =>
        Font.Typeface.FamilyName == font.FamilyName && Font.Typeface.FontWeight == font.FontWeight && Font.Embolden == IsTooThin(font, weight);

    public bool Has(Rune letter) => Font.ContainsGlyph(letter.Value);

    /// <summary>
    /// Shapes what stands in the buffer and adds it at the pen, in parts of the font size. Advances count for the letter that began a glyph.
    /// </summary>
    public float Shape(HarfBuzzSharp.Buffer text, float pen, List<ShapedGlyph> to, float[] advances)
    {
        shaping.Shape(text, equalFigures);
        var infos = text.GetGlyphInfoSpan();
        var places = text.GetGlyphPositionSpan();
        var scale = 1f / unitsPerEm;
        for (var i = 0; i < infos.Length; i++)
        {
            to.Add(new(Index << 16 | (int)infos[i].Codepoint, (int)infos[i].Cluster, pen + places[i].XOffset * scale, places[i].YOffset * scale));
            pen += places[i].XAdvance * scale;
            advances[infos[i].Cluster] += places[i].XAdvance * scale;
        }
        return pen;
    }

    // Counters that roll must not tremble.
    static readonly Feature[] equalFigures = [new(new Tag('t', 'n', 'u', 'm'), 1)];
}

/// <summary>A glyph in its place on a line that is one unit high. The upper half of its number tells the typeface.</summary>
readonly record struct ShapedGlyph(int Glyph, int Letter, float X, float Y);
