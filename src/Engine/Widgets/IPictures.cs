using System.Numerics;

namespace Tessarn.Engine.Widgets;

/// <summary>A drawn picture: its natural size in interface units and where the drawing side has put it.</summary>
public sealed class SpriteImage(Vector2 size, Vector4 slice = default)
{
    public Vector2 Size => size;
    /// <summary>How much of the left, top, right and bottom edge keeps its measure when the picture is stretched.</summary>
    public Vector4 Slice => slice;
    public bool IsSliced => slice != default;
    /// <summary>The texture that holds it, and its corners there: left, top, right, bottom from 0 to 1.</summary>
    public int Page;
    public Vector4 Uv = new(0, 0, 1, 1);
}

/// <summary>How letters look. Slanted means italics where the script has them.</summary>
public readonly record struct Lettering(float Size, int Weight = 400, bool Slanted = false)
{
    /// <summary>Whether the line runs to the left; without a word on it its first letter decides.</summary>
    public bool? ToLeft { get; init; }
}

/// <summary>One letter in its place on a line, in interface units from the line's start and its base.</summary>
public readonly record struct PlacedGlyph(int Glyph, int Letter, float X, float Y);

/// <summary>The picture of a letter, with its box in the widget's own measure.</summary>
public readonly record struct GlyphImage(int Page, Vector4 Uv, Vector2 Min, Vector2 Max);

/// <summary>
/// What widgets must know of pictures and letters. With a window they come from the drawing side, otherwise from <see cref="PlainPictures"/>.
/// </summary>
public interface IPictures
{
    /// <summary>Changes when pictures have moved in their textures: all that shows them is built anew.</summary>
    int Version { get; }
    SpriteImage? Sprite(string atlas, string name);
    /// <summary>A picture file by its resource name. <c>art/Ships#arena_tempest</c> is one sprite of a sheet, drawn alone for that size.</summary>
    SpriteImage? Picture(string path, Vector2 size = default);
    SpriteImage? Picture(RenderTarget target);
    /// <summary>Sheets that have a texture of their own at present.</summary>
    IEnumerable<string> LoadedSheets => [];
    /// <summary>Gives a sheet's texture back. It comes again by itself when one of its sprites is drawn.</summary>
    void Release(string atlas) { }
    float Measure(ReadOnlySpan<char> text, Lettering lettering);
    /// <summary>Tells what each letter adds to the length of its line; parts of one sign add nothing.</summary>
    void Measure(ReadOnlySpan<char> text, Lettering lettering, Span<float> widths);
    /// <summary>Sets one line, joined and ordered as its script wants it.</summary>
    void Set(ReadOnlySpan<char> line, Lettering lettering, List<PlacedGlyph> glyphs);
    /// <summary>
    /// A letter that stands at a point, drawn for a widget that shows at so many times its own size.
    /// Null for letters that show nothing.
    /// </summary>
    GlyphImage? Glyph(int glyph, Lettering lettering, float outline, Vector2 at, float zoom);
}
