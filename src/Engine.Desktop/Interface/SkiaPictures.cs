using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Widgets;

namespace Tessarn.Engine.Desktop.Interface;

/// <summary>Pictures and letters for the window: drawn from SVG and the system's fonts at the window's own pixel size.</summary>
sealed class SkiaPictures : IPictures
{
    /// <summary>More pixels than this are held by letters and pictures that nobody sees any more.</summary>
    const long MostPixels = 100_000_000;
    /// <summary>Every screen mixes this sheet with letters, so it shares their pages. The others have one each, which can go.</summary>
    const string SharedSheet = "Common";
    /// <summary>Pages from here on are what cameras see.</summary>
    const int FirstTarget = 0x8000;

    readonly Content content;
    readonly SpriteSheets sheets;
    readonly SheetPainter painter;
    readonly Typefaces typefaces = new();
    readonly TextShaper shaper;
    readonly GlyphPainter letters;
    readonly Dictionary<string, IReadOnlyDictionary<string, SpriteImage>> drawn = [];
    readonly Dictionary<string, SpriteImage?> files = [];
    readonly List<RenderTarget> targets = [];
    float scale;

    /// <param name="content">Where sheets and picture files are.</param>
    /// <param name="pixelsPerUnit">How many pixels an interface unit has.</param>
    public SkiaPictures(Content content, float pixelsPerUnit)
    {
        this.content = content;
        scale = pixelsPerUnit;
        sheets = new(content);
        painter = new(content);
        shaper = new(typefaces);
        letters = new(typefaces, Pages);
        // What lies deeper than the sheets is drawn picture by picture.
        foreach (var file in content.Files)
            if (file.Split('/') is ["art", var sheet] && sheet.EndsWith(".svg", StringComparison.Ordinal)) painter.Begin(sheet[..^4], scale);
    }

    public TexturePages Pages { get; } = new();
    public int Version => Pages.Version;

    /// <summary>
    /// Draws everything anew for another pixel size, or when too much has gathered; the old pictures serve until the new sheets are ready.
    /// </summary>
    public void Fit(float pixelsPerUnit)
    {
        if (scale == pixelsPerUnit && Pages.Pixels <= MostPixels) return;
        var isReady = true;
        foreach (var atlas in drawn.Keys) isReady &= painter.Begin(atlas, pixelsPerUnit).IsCompleted;
        if (!isReady) return;
        scale = pixelsPerUnit;
        painter.KeepOnly(scale);
        drawn.Clear();
        files.Clear();
        letters.Clear();
        Pages.Clear();
    }

    public SpriteImage? Sprite(string atlas, string name) => (drawn.GetValueOrDefault(atlas) ?? Place(atlas)).GetValueOrDefault(name);

    IReadOnlyDictionary<string, SpriteImage> Place(string atlas)
    {
        var sprites = drawn[atlas] = sheets.Sheet(atlas);
        var sheet = painter.Begin(atlas, scale).GetAwaiter().GetResult();
        if (sheet.Pixels == null) return sprites;
        using var bitmap = sheet.Pixels.Unpack();
        var (page, left, top) = Pages.Put(bitmap, 0, 0, bitmap.Width, bitmap.Height, alone: atlas != SharedSheet);
        foreach (var (name, place) in sheet.Places)
        {
            if (!sprites.TryGetValue(name, out var sprite)) continue;
            sprite.Page = page;
            sprite.Uv = Pages.Uv(page, left + place.X, top + place.Y, place.Width, place.Height);
        }
        return sprites;
    }

    public IEnumerable<string> LoadedSheets => drawn.Keys.Where(static atlas => atlas != SharedSheet);

    public void Release(string atlas)
    {
        if (atlas == SharedSheet || !drawn.Remove(atlas, out var sprites) || sprites.Count == 0) return;
        Pages.Remove(sprites.Values.First().Page);
    }

    public SpriteImage? Picture(string path, Vector2 wanted)
    {
        // Files have a size of their own; a sprite that stands alone is drawn for its widget.
        var isSprite = path.Contains('#');
        var key = isSprite ? $"{path} {wanted}" : path;
        if (files.TryGetValue(key, out var known)) return known;
        var size = wanted;
        using var bitmap = isSprite ? painter.DrawAlone(path, wanted * scale) : PictureFiles.Read(content, path, scale, out size);
        if (bitmap == null) return files[key] = null;
        var (page, x, y) = Pages.Put(bitmap, 0, 0, bitmap.Width, bitmap.Height);
        return files[key] = new(size) { Page = page, Uv = Pages.Uv(page, x, y, bitmap.Width, bitmap.Height) };
    }

    public SpriteImage Picture(RenderTarget target)
    {
        var index = targets.IndexOf(target);
        if (index < 0)
        {
            // The place of a picture that nobody needs any more is given to the next.
            index = targets.FindIndex(static t => t.IsReleased);
            if (index < 0) { index = targets.Count; targets.Add(target); }
            targets[index] = target;
        }
        // Their rows run upwards.
        return new(new(target.Width, target.Height)) { Page = FirstTarget + index, Uv = new(0, 1, 1, 0) };
    }

    /// <summary>The camera's picture that a page stands for; null for pages of drawn pictures.</summary>
    public RenderTarget? TargetOf(int page) => page >= FirstTarget ? targets[page - FirstTarget] : null;

    public float Measure(ReadOnlySpan<char> text, Lettering lettering) =>
        shaper.Shape(text, lettering.Weight, lettering.Slanted).Width * lettering.Size;

    public void Measure(ReadOnlySpan<char> text, Lettering lettering, Span<float> widths)
    {
        var advances = shaper.Shape(text, lettering.Weight, lettering.Slanted).Advances;
        for (var i = 0; i < advances.Length; i++) widths[i] = advances[i] * lettering.Size;
    }

    public void Set(ReadOnlySpan<char> line, Lettering lettering, List<PlacedGlyph> glyphs)
    {
        foreach (var glyph in shaper.Shape(line, lettering.Weight, lettering.Slanted, lettering.ToLeft).Glyphs)
            glyphs.Add(new(glyph.Glyph, glyph.Letter, glyph.X * lettering.Size, glyph.Y * lettering.Size));
    }

    public GlyphImage? Glyph(int glyph, Lettering lettering, float outline, Vector2 at, float zoom) =>
        letters.Find(glyph, lettering.Size, outline, at, scale * zoom);
}
