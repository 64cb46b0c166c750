/*
 * Answers size and placement questions by arithmetic on character codes and font size, with no
 * font loaded. Both measuring methods, the line setter and the glyph boxes take their widths from
 * one rule, so a line's measured width matches where its letters are placed. Sprites come from the
 * sheets.
 */
using System.Numerics;

namespace Tessarn.Engine.Widgets;

/// <summary>Sizes without a window: half the font size for a letter, the whole for Chinese, Japanese and Korean.</summary>
public sealed class PlainPictures(Resources.Content content) : IPictures
{
    readonly SpriteSheets sheets = new(content);

    public int Version => 0;
    public SpriteImage? Sprite(string atlas, string name) => sheets.Find(atlas, name);
    /// <summary>
    /// "ui/icons#star" looks for "star" in sheet "icons": only what precedes the first slash is
    /// dropped, and without a slash the whole name stays. Other paths give 100 by 100 if a file is
    /// found, whatever size was asked.
    /// </summary>
    public SpriteImage? Picture(string path, Vector2 size) =>
        path.Split('#') is [var sheet, var name] ? sheets.Find(sheet[(sheet.IndexOf('/') + 1)..], name)
        : content.FileOf(path, ".svg", ".png", ".jpg") == null ? null : new(new(100, 100));
    public SpriteImage? Picture(RenderTarget target) => new(new(target.Width, target.Height));

    public float Measure(ReadOnlySpan<char> text, Lettering lettering)
    {
        var width = 0f;
        foreach (var letter in text) width += WidthOf(letter, lettering);
        return width;
    }

    /// <summary>
    /// Needs room in widths for each letter, or the index throws.
    /// </summary>
    public void Measure(ReadOnlySpan<char> text, Lettering lettering, Span<float> widths)
    {
        for (var i = 0; i < text.Length; i++) widths[i] = WidthOf(text[i], lettering);
    }

    /// <summary>
    /// Appends without clearing. At size 20, "a中" lands at 0 and 10.
    /// </summary>
    public void Set(ReadOnlySpan<char> line, Lettering lettering, List<PlacedGlyph> glyphs)
    {
        var x = 0f;
        for (var i = 0; i < line.Length; i++)
        {
            glyphs.Add(new(line[i], i, x, 0));
            x += WidthOf(line[i], lettering);
        }
    }

    public GlyphImage? Glyph(int glyph, Lettering lettering, float outline, Vector2 at, float zoom) =>
        glyph == ' ' ? null : new(0, default, at, at + new Vector2(WidthOf((char)glyph, lettering), lettering.Size * 0.7f));

    static float WidthOf(char letter, Lettering lettering) => letter == '\n' ? 0 : lettering.Size * (IsWide(letter) ? 1 : 0.5f);

    /// <summary>
    /// Surrogate halves fall outside these ranges, so a pair adds up to one full width.
    /// </summary>
    internal static bool IsWide(char letter) => letter
        is >= '\u2E80' and <= '\u9FFF' or >= '\uAC00' and <= '\uD7A3' or >= '\uF900' and <= '\uFAFF' or >= '\uFF00' and <= '\uFF60';
}
