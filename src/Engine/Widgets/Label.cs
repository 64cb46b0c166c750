using System.Numerics;

namespace Tessarn.Engine.Widgets;

/// <summary>
/// Grow: the label is as large as its text. Wrap: the width stays, the height follows. Shrink: both stay, letters get smaller.
/// Ellipsis: both stay, what is too much is cut.
/// </summary>
public enum LabelFit { Grow, Wrap, Shrink, Ellipsis }

public enum Align { Left, Center, Right }

/// <summary>The lettering of the art direction, by name.</summary>
public enum TextStyle { Body, Display, Title, Head, Label, Small }

/// <summary>A text. Its size is right in the call that sets the text.</summary>
public sealed class Label : Widget
{
    /// <summary>Translates text keys. The game's text service takes this place.</summary>
    public static Func<string, string> Translate = static key => key;
    /// <summary>Fills "{0}" and the like; the game's text service may shape the result.</summary>
    public static Func<string, object?[], string> Format = static (text, values) => string.Format(text, values);
    /// <summary>Hears of every label that shows a key, so that it can be told when the language changes.</summary>
    public static Action<Label, bool>? Registered;

    static readonly Lettering[] styles =
        [new(24), new(88, 700, true), new(44, 700, true), new(32, 700), new(24, 700), new(20, 500)];

    string text = "";
    TextStyle style;
    float fontSize;
    int weight;
    bool? slanted;
    LabelFit fit;
    Align align = Align.Center;
    float outline, lineHeight;
    Color outlineColor = Color.Palette["ink"] with { A = 0.62f };
    Color? top, bottom;
    bool markup = true, applyGradient = true;
    int maxLines;

    readonly List<Markup.Run> runs = [];
    readonly List<(int Start, int Length, float Width)> lines = [];
    readonly List<PlacedGlyph> glyphs = [];
    string plain = "";
    float shownSize;
    int measuredWith = -1;
    Vector2 box = new(100, 30);
    bool isMeasured;

    /// <summary>The text as it stands, without a key. The same text again changes nothing.</summary>
    public string Text { get => text; set { isKey = false; Show(value); } }
    public TextStyle Style { get => style; set { if (style == value) return; style = value; Unset(); } }
    /// <summary>In place of the style's own size; 0 for that.</summary>
    public float FontSize { get => fontSize > 0 ? fontSize : styles[(int)style].Size; set { if (fontSize == value) return; fontSize = value; Unset(); } }
    public int Weight { get => weight > 0 ? weight : styles[(int)style].Weight; set { if (weight == value) return; weight = value; Unset(); } }
    public bool Slanted { get => slanted ?? styles[(int)style].Slanted; set { if (slanted == value) return; slanted = value; Unset(); } }
    public LabelFit Fit { get => fit; set { if (fit == value) return; fit = value; Unset(); } }
    public Align Align { get => align; set { if (align == value) return; align = value; Changed(); } }
    public float Outline { get => outline; set { if (outline == value) return; outline = value; Changed(); } }
    public Color OutlineColor { get => outlineColor; set { if (outlineColor == value) return; outlineColor = value; Changed(); } }
    public Color? GradientTop { get => top; set { if (top == value) return; top = value; Changed(); } }
    public Color? GradientBottom { get => bottom; set { if (bottom == value) return; bottom = value; Changed(); } }
    /// <summary>Switches the gradient off and on without forgetting it.</summary>
    public bool ApplyGradient { get => applyGradient; set { if (applyGradient == value) return; applyGradient = value; Changed(); } }
    /// <summary>Off for texts that players wrote: their brackets are only brackets.</summary>
    public bool HasMarkup { get => markup; set { if (markup == value) return; markup = value; Unset(); } }
    /// <summary>From line to line; 0 for the font's own measure.</summary>
    public float LineHeight { get => lineHeight > 0 ? lineHeight : FontSize * 1.4f; set { if (lineHeight == value) return; lineHeight = value; Unset(); } }
    public int MaxLines { get => maxLines; set { if (maxLines == value) return; maxLines = value; Unset(); } }

    public override Vector2 Size
    {
        get { Measure(); return box; }
        set
        {
            if (box == value) return;
            box = value;
            Unset();
        }
    }

    /// <summary>The text without its colours.</summary>
    public string PlainText { get { Measure(); return plain; } }
    public int LineCount { get { Measure(); return lines.Count; } }

    // These names are what the screens and their templates use.
    public string keyText = "";
    public object?[]? valueObj;
    public bool anySetText;
    /// <summary>Off for labels whose keys are shown as they stand.</summary>
    public bool mLocalization = true;
    bool isKey;

    public bool D_Label { get => mLocalization; set => SetDLabel(value); }

    public void SetText(string s) => SetText(s, null!);
    public void SetText(string s, params object?[] obj)
    {
        (anySetText, isKey, keyText, valueObj) = (true, true, s, obj);
        ChangeLanguge();
    }

    public void SetDLabel(bool b)
    {
        mLocalization = b;
        Registered?.Invoke(this, b);
    }

    /// <summary>Shows the key's text in the present language; a text that code has set as it stands is left alone.</summary>
    public void ChangeLanguge()
    {
        if (!isKey) return;
        var shown = mLocalization ? Translate(keyText) : keyText;
        try { Show(valueObj is { Length: > 0 } && shown != null ? Format(shown, valueObj) : shown); }
        // A text with braces of its own is shown as it stands.
        catch (FormatException) { Show(shown); }
    }

    void Show(string? shown)
    {
        if (text == (shown ?? "")) return;
        text = shown ?? "";
        Unset();
    }

    protected internal override void Wake()
    {
        if (!mLocalization) return;
        // What a template says is a key; what code has set since is not.
        if (!anySetText && text.Length > 0) SetText(text);
        Registered?.Invoke(this, true);
    }

    void Unset()
    {
        isMeasured = false;
        Changed();
    }

    Lettering Letters => new(shownSize, Weight, Slanted);

    void Measure()
    {
        if (!HasOwner) return;
        var pictures = Stage.Interface.Pictures;
        if (isMeasured && measuredWith == pictures.Version) return;
        isMeasured = true;
        measuredWith = pictures.Version;
        if (markup) plain = Markup.Parse(text, runs);
        else { plain = text; runs.Clear(); }
        shownSize = FontSize;
        Break(pictures, fit is LabelFit.Wrap or LabelFit.Shrink or LabelFit.Ellipsis && MayWrap ? box.X : float.MaxValue);
        switch (fit)
        {
            case LabelFit.Grow: box = new(MathF.Ceiling(Widest), Tall); break;
            case LabelFit.Wrap: box.Y = Tall; break;
            case LabelFit.Shrink:
                while ((Widest > box.X || Tall > Math.Max(box.Y, shownSize * 1.2f)) && shownSize > 8)
                {
                    shownSize = Widest > box.X && !MayWrap ? Math.Min(shownSize - 1, MathF.Floor(shownSize * box.X / Widest)) : shownSize - 1;
                    Break(pictures, MayWrap ? box.X : float.MaxValue);
                }
                break;
            case LabelFit.Ellipsis: Cut(pictures); break;
        }
    }

    /// <summary>A box that has room for two lines may break the text.</summary>
    bool MayWrap => fit == LabelFit.Wrap || box.Y >= LineHeight * 1.9f || maxLines > 1;
    float Widest { get { var widest = 0f; foreach (var line in lines) widest = Math.Max(widest, line.Width); return widest; } }
    float LineStep => LineHeight * shownSize / FontSize;
    float Tall => lines.Count == 0 ? 0 : (lines.Count - 1) * LineStep + MathF.Ceiling(shownSize * 1.2f);

    void Break(IPictures pictures, float width)
    {
        lines.Clear();
        if (plain.Length == 0) return;
        for (var start = 0; start <= plain.Length;)
        {
            var end = plain.IndexOf('\n', start);
            if (end < 0) end = plain.Length;
            BreakParagraph(pictures, start, end, width);
            start = end + 1;
        }
        if (fit == LabelFit.Wrap && maxLines > 0 && lines.Count > maxLines) lines.RemoveRange(maxLines, lines.Count - maxLines);
    }

    void BreakParagraph(IPictures pictures, int start, int end, float width)
    {
        var all = pictures.Measure(plain.AsSpan(start, end - start), Letters);
        if (all <= width) { lines.Add((start, end - start, all)); return; }
        var lineStart = start;
        var lastBreak = start;
        for (var i = start; i < end; i++)
        {
            var canBreak = plain[i] == ' ' || PlainPictures.IsWide(plain[i]) && i > lineStart;
            if (!canBreak && i < end - 1) continue;
            var stop = plain[i] == ' ' || i == end - 1 && !PlainPictures.IsWide(plain[i]) ? i : i - 1;
            var till = i == end - 1 && plain[i] != ' ' ? end : Math.Max(stop + (plain[i] == ' ' ? 0 : 1), lineStart + 1);
            if (pictures.Measure(plain.AsSpan(lineStart, till - lineStart), Letters) > width && lastBreak > lineStart)
            {
                Add(lineStart, lastBreak);
                lineStart = lastBreak;
                while (lineStart < end && plain[lineStart] == ' ') lineStart++;
            }
            lastBreak = till;
        }
        // A single word may be wider than the label: it is cut where it must be.
        while (lineStart < end)
        {
            var length = end - lineStart;
            while (length > 1 && pictures.Measure(plain.AsSpan(lineStart, length), Letters) > width) length--;
            Add(lineStart, lineStart + length);
            lineStart += length;
        }

        void Add(int from, int till)
        {
            while (till > from && plain[till - 1] == ' ') till--;
            lines.Add((from, till - from, pictures.Measure(plain.AsSpan(from, till - from), Letters)));
        }
    }

    void Cut(IPictures pictures)
    {
        var room = maxLines > 0 ? maxLines : Math.Max(1, (int)((box.Y - shownSize * 1.2f) / LineStep + 1.001f));
        var isCut = lines.Count > room;
        if (isCut) lines.RemoveRange(room, lines.Count - room);
        if (lines.Count == 0 || !isCut && lines[^1].Width <= box.X) return;
        var (start, length, _) = lines[^1];
        var dots = pictures.Measure("…", Letters);
        while (length > 0 && pictures.Measure(plain.AsSpan(start, length), Letters) + dots > box.X) length--;
        plain = string.Concat(plain.AsSpan(0, start + length).TrimEnd(), "…");
        lines[^1] = (start, plain.Length - start, pictures.Measure(plain.AsSpan(start), Letters));
    }

    protected internal override void Build(Quads to, IPictures pictures, float alpha)
    {
        Measure();
        var y = Min.Y + (Size.Y + Tall) / 2 - shownSize * 0.95f;
        var tint = Color with { A = alpha };
        foreach (var (start, length, width) in lines)
        {
            glyphs.Clear();
            pictures.Set(plain.AsSpan(start, length), Letters, glyphs);
            var x = Min.X + align switch { Align.Left => 0, Align.Right => Size.X - width, _ => (Size.X - width) / 2 };
            if (outline > 0)
                foreach (var glyph in glyphs)
                    if (pictures.Glyph(glyph.Glyph, Letters, outline) is { } edge)
                        to.Add(new Vector2(x + glyph.X, y + glyph.Y) + edge.Min, new Vector2(x + glyph.X, y + glyph.Y) + edge.Max, edge.Uv, edge.Page, OutlineColor.Fade(alpha), OutlineColor.Fade(alpha));
            foreach (var glyph in glyphs)
            {
                if (pictures.Glyph(glyph.Glyph, Letters, 0) is not { } image) continue;
                var at = new Vector2(x + glyph.X, y + glyph.Y);
                var own = ColorAt(start + glyph.Letter) is { } marked ? tint * marked : tint;
                var (high, low) = (own, own);
                if (applyGradient)
                {
                    var (upper, lower) = (top ?? Color.White, bottom ?? Color.White);
                    high = own * Color.Lerp(lower, upper, Math.Clamp((image.Max.Y + glyph.Y) / (shownSize * 0.72f), 0, 1));
                    low = own * Color.Lerp(lower, upper, Math.Clamp((image.Min.Y + glyph.Y) / (shownSize * 0.72f), 0, 1));
                }
                to.Add(at + image.Min, at + image.Max, image.Uv, image.Page, low, high);
            }
            Strokes(to, pictures, start, length, x, y, tint);
            y -= LineStep;
        }
    }

    void Strokes(Quads to, IPictures pictures, int start, int length, float x, float y, Color tint)
    {
        for (var i = 0; i < runs.Count; i++)
        {
            if (runs[i].Line == Markup.Line.None) continue;
            var from = Math.Max(runs[i].Start, start);
            var till = Math.Min(i + 1 < runs.Count ? runs[i + 1].Start : int.MaxValue, start + length);
            if (till <= from || pictures.Sprite("Common", "white") is not { } white) continue;
            var left = x + pictures.Measure(plain.AsSpan(start, from - start), Letters);
            var right = x + pictures.Measure(plain.AsSpan(start, till - start), Letters);
            var color = runs[i].Color is { } marked ? tint * marked : tint;
            if (runs[i].Line.HasFlag(Markup.Line.Under)) Stroke(-0.12f);
            if (runs[i].Line.HasFlag(Markup.Line.Through)) Stroke(0.26f);
            void Stroke(float height) => to.Add(new(left, y + shownSize * (height - 0.03f)), new(right, y + shownSize * (height + 0.03f)), white.Uv, white.Page, color, color);
        }
    }

    Color? ColorAt(int letter)
    {
        for (var i = runs.Count - 1; i >= 0; i--) if (runs[i].Start <= letter) return runs[i].Color;
        return null;
    }
}
