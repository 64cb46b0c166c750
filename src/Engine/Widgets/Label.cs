using System.Numerics;

namespace Tessarn.Engine.Widgets;

/// <summary>
/// Grow: the label is as large as its text. Wrap: the width stays, the height follows. Shrink: both stay, letters get smaller.
/// Ellipsis: both stay, what is too much is cut.
/// </summary>
public enum LabelFit { Grow, Wrap, Shrink, Ellipsis }

/// <summary>Start is the side on which a text's own script begins.</summary>
public enum Align { Left, Center, Right, Start }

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

    string shown = "";
    bool? slanted;

    readonly List<Markup.Run> runs = [];
    readonly List<TextLine> lines = [];
    readonly List<PlacedGlyph> glyphs = [];
    float[] widths = [];
    string plain = "";
    float shownSize;
    int measuredWith = -1;
    Vector2 box = new(100, 30);

    /// <summary>The text as it stands, without a key. The same text again changes nothing.</summary>
    public string Text
    {
        get => shown;
        set
        {
            // What a template says is a key; what code says is not.
            anySetText = HasOwner && !Stage.IsBuilding;
            (keyText, valueObj) = (anySetText ? "" : value, null);
            Show(value);
        }
    }
    /// <summary>All in capitals, where the script has any.</summary>
    public bool Capitals { get; set => Lay(ref field, value); }
    public TextStyle Style { get; set => Lay(ref field, value); }
    /// <summary>In place of the style's own size; 0 for that.</summary>
    public float FontSize { get => field > 0 ? field : styles[(int)Style].Size; set => Lay(ref field, value); }
    public int Weight { get => field > 0 ? field : styles[(int)Style].Weight; set => Lay(ref field, value); }
    public bool Slanted { get => slanted ?? styles[(int)Style].Slanted; set => Lay(ref slanted, value); }
    public LabelFit Fit { get; set => Lay(ref field, value); }
    public Align Align { get; set => Set(ref field, value); } = Align.Center;
    public float Outline { get; set => Set(ref field, value); }
    public Color OutlineColor { get; set => Set(ref field, value); } = Color.Palette["ink"] with { A = 0.62f };
    public Color? GradientTop { get; set => Set(ref field, value); }
    public Color? GradientBottom { get; set => Set(ref field, value); }
    /// <summary>Switches the gradient off and on without forgetting it.</summary>
    public bool ApplyGradient { get; set => Set(ref field, value); } = true;
    /// <summary>Off for texts that players wrote: their brackets are only brackets.</summary>
    public bool HasMarkup { get; set => Lay(ref field, value); } = true;
    /// <summary>From line to line; 0 for the font's own measure.</summary>
    public float LineHeight { get => field > 0 ? field : FontSize * 1.4f; set => Lay(ref field, value); }
    public int MaxLines { get; set => Lay(ref field, value); }

    public override Vector2 Size
    {
        get { Measure(); return box; }
        set => Lay(ref box, value);
    }

    /// <summary>The text without its colours.</summary>
    public string PlainText { get { Measure(); return plain; } }
    public int LineCount { get { Measure(); return lines.Count; } }

    /// <summary>How long another text would be here, on one line and in full size.</summary>
    public float WidthOf(ReadOnlySpan<char> other) => Stage.Interface.Pictures.Measure(other, new(FontSize, Weight, Slanted));

    /// <summary>Letters that lie on a ground of their own, as what is selected in a field does.</summary>
    public (int Start, int End) Marked { get; set => Set(ref field, value); }

    /// <summary>Where in the widget a letter begins, in the middle of its line; the number of letters for the text's end.</summary>
    public Vector2 PlaceOf(int letter)
    {
        Measure();
        var row = Math.Max(0, lines.FindLastIndex(line => line.Start <= letter));
        // A widget that grows with its text is there before the first letter.
        var tall = Math.Max(Tall, MathF.Ceiling(shownSize * 1.2f));
        var height = Fit is LabelFit.Grow or LabelFit.Wrap ? tall : box.Y;
        var across = lines.Count == 0 ? StartOf(default) : Across(lines[row], letter);
        var top = -Pivot.Y * height + (height + tall) / 2;
        return new(Min.X + across, top - shownSize * 0.6f - row * LineStep);
    }

    /// <summary>How far from the widget's left edge a letter of this line begins.</summary>
    float Across(TextLine line, int letter)
    {
        var width = TextLines.Sum(widths.AsSpan(line.Start, Math.Clamp(letter - line.Start, 0, line.Length))) * Shrinkage;
        return StartOf(line) + (TextDirection.RunsToLeft(plain) ? line.Width * Shrinkage - width : width);
    }

    /// <summary>The text key that shows here, translated or as it stands; empty for a text without one.</summary>
    public string keyText = "";
    /// <summary>What stands in the key's places.</summary>
    public object?[]? valueObj;
    /// <summary>Code has spoken since the template did.</summary>
    public bool anySetText;
    /// <summary>Off in templates for labels whose text is no key: it is shown as it stands.</summary>
    public bool mLocalization = true;

    /// <summary>The key that is translated here; null for a text that stands as it is.</summary>
    public string? Key => mLocalization && keyText.Length > 0 ? keyText : null;

    public void SetText(string s) => SetText(s, null!);
    public void SetText(string s, params object?[] obj)
    {
        (anySetText, keyText, valueObj) = (true, s ?? "", obj);
        Show(Words);
    }

    /// <summary>Shows the key's text in the present language; a text that code has set as it stands is left alone.</summary>
    public void ChangeLanguge()
    {
        if (keyText.Length > 0) Show(Words);
    }

    string Words => Fill(mLocalization ? Translate(keyText) : keyText, valueObj);

    /// <summary>A text with its values in place; one with braces of its own stands as it is.</summary>
    public static string Fill(string? text, object?[]? values)
    {
        if (string.IsNullOrEmpty(text) || values is not { Length: > 0 }) return text ?? "";
        try { return Format(text, values); }
        catch (FormatException) { return text; }
    }

    protected internal override void Wake()
    {
        if (!mLocalization) return;
        ChangeLanguge();
        Registered?.Invoke(this, true);
    }

    protected internal override void Destroyed() => Registered?.Invoke(this, false);

    void Show(string? text) => Lay(ref shown, text ?? "");

    /// <summary>For properties that the size depends on.</summary>
    void Lay<T>(ref T field, T value) { if (Set(ref field, value)) measuredWith = -1; }

    Lettering Letters => new(shownSize, Weight, Slanted);

    /// <summary>A box that has room for two lines may break the text.</summary>
    bool MayWrap => Fit == LabelFit.Wrap || Fit != LabelFit.Grow && (MaxLines > 1 || MaxLines == 0 && box.Y >= LineHeight * 1.9f);
    float Shrinkage => shownSize / FontSize;
    float LineStep => LineHeight * Shrinkage;
    float Widest
    {
        get
        {
            var widest = 0f;
            foreach (var line in lines) widest = Math.Max(widest, line.Width);
            return widest * Shrinkage;
        }
    }
    float Tall => lines.Count == 0 ? 0 : (lines.Count - 1) * LineStep + MathF.Ceiling(shownSize * 1.2f);

    void Measure()
    {
        if (!HasOwner) return;
        var pictures = Stage.Interface.Pictures;
        if (measuredWith == pictures.Version) return;
        measuredWith = pictures.Version;
        if (HasMarkup) plain = Markup.Parse(shown, runs);
        else { plain = shown; runs.Clear(); }
        if (Capitals) plain = plain.ToUpperInvariant();
        shownSize = FontSize;
        MeasureLetters(pictures);
        Break();
        switch (Fit)
        {
            case LabelFit.Grow: box = new(MathF.Ceiling(Widest), Tall); break;
            case LabelFit.Wrap:
                if (MaxLines > 0 && lines.Count > MaxLines) lines.RemoveRange(MaxLines, lines.Count - MaxLines);
                box.Y = Tall;
                break;
            case LabelFit.Shrink: Shrink(); break;
            case LabelFit.Ellipsis: Cut(pictures); break;
        }
    }

    void MeasureLetters(IPictures pictures)
    {
        if (widths.Length < plain.Length) widths = new float[Math.Max(plain.Length, 16)];
        pictures.Measure(plain, Letters, widths.AsSpan(0, plain.Length));
    }

    void Break() => TextLines.Break(plain, widths, MayWrap ? box.X / Shrinkage : float.MaxValue, lines);

    void Shrink()
    {
        const float Smallest = 8;
        if (!MayWrap && Widest > box.X) shownSize = Math.Max(Smallest, MathF.Floor(shownSize * box.X / Widest));
        while (MayWrap && (Widest > box.X || Tall > box.Y) && shownSize > Smallest)
        {
            shownSize--;
            Break();
        }
    }

    void Cut(IPictures pictures)
    {
        var room = MaxLines > 0 ? MaxLines : MayWrap ? Math.Max(1, (int)((box.Y - shownSize * 1.2f) / LineStep + 1.001f)) : 1;
        if (lines.Count <= room && (lines.Count == 0 || lines[^1].Width <= box.X)) return;
        if (lines.Count > room) lines.RemoveRange(room, lines.Count - room);
        var (start, end, width) = (lines[^1].Start, lines[^1].Start, pictures.Measure("…", Letters));
        while (end < plain.Length && plain[end] != '\n' && width + widths[end] <= box.X) width += widths[end++];
        plain = string.Concat(plain.AsSpan(0, end).TrimEnd(), "…");
        MeasureLetters(pictures);
        lines[^1] = TextLines.Line(plain, widths, start, plain.Length);
    }

    protected internal override bool FollowsZoom => true;

    protected internal override void Build(Quads to, IPictures pictures)
    {
        Measure();
        // The base line lies so that capitals stand in the middle of a box of one line.
        var y = Min.Y + (Size.Y + Tall) / 2 - shownSize * 0.95f;
        foreach (var line in lines)
        {
            BuildMark(to, pictures, line, y);
            BuildLine(to, pictures, line, new(Min.X + StartOf(line), y));
            y -= LineStep;
        }
    }

    void BuildMark(Quads to, IPictures pictures, TextLine line, float y)
    {
        var (start, end) = (Math.Max(Marked.Start, line.Start), Math.Min(Marked.End, line.Start + line.Length));
        if (start >= end || pictures.Sprite("Common", "white") is not { } white) return;
        var (from, till, color) = (Min.X + Across(line, start), Min.X + Across(line, end), Color.Palette["amber"]);
        var (left, right) = (Math.Min(from, till), Math.Max(from, till));
        to.Add(new(left, y - shownSize * 0.35f), new(right, y + shownSize * 1.05f), white.Uv, white.Page, color, color);
    }

    float StartOf(TextLine line)
    {
        var free = Size.X - line.Width * Shrinkage;
        // A paragraph begins on its script's side; a caption keeps to what it belongs to.
        var goesByScript = Align == Align.Start || Align == Align.Left && lines.Count > 1;
        var side = !goesByScript ? Align : TextDirection.RunsToLeft(plain) ? Align.Right : Align.Left;
        return side switch { Align.Left => 0, Align.Right => free, _ => free / 2 };
    }

    void BuildLine(Quads to, IPictures pictures, TextLine line, Vector2 start)
    {
        glyphs.Clear();
        var letters = Letters;
        // A line that begins with a name still runs the way of the text that it belongs to.
        if (lines.Count > 1 && TextDirection.HasRightToLeft(plain)) letters = letters with { ToLeft = TextDirection.RunsToLeft(plain) };
        pictures.Set(plain.AsSpan(line.Start, line.Length), letters, glyphs);
        if (Outline > 0)
            foreach (var glyph in glyphs)
                if (pictures.Glyph(glyph.Glyph, Letters, Outline, start + new Vector2(glyph.X, glyph.Y), to.Zoom) is { } edge)
                    to.Add(edge.Min, edge.Max, edge.Uv, edge.Page, OutlineColor, OutlineColor);
        foreach (var glyph in glyphs)
        {
            if (pictures.Glyph(glyph.Glyph, Letters, 0, start + new Vector2(glyph.X, glyph.Y), to.Zoom) is not { } image) continue;
            var own = ColorAt(line.Start + glyph.Letter);
            to.Add(image.Min, image.Max, image.Uv, image.Page, own * Shade(image.Min.Y - start.Y), own * Shade(image.Max.Y - start.Y));
        }
        foreach (var run in runs) if (run.Line != Markup.Line.None) BuildStrokes(to, pictures, line, start, run);
    }

    /// <summary>The gradient runs from the base line to the height of capitals.</summary>
    Color Shade(float height)
    {
        if (!ApplyGradient || GradientTop == null && GradientBottom == null) return Color.White;
        return Color.Lerp(GradientBottom ?? Color.White, GradientTop ?? Color.White, Math.Clamp(height / (shownSize * 0.72f), 0, 1));
    }

    void BuildStrokes(Quads to, IPictures pictures, TextLine line, Vector2 start, Markup.Run run)
    {
        var next = runs.IndexOf(run) + 1;
        var from = Math.Max(run.Start, line.Start);
        var till = Math.Min(next < runs.Count ? runs[next].Start : int.MaxValue, line.Start + line.Length);
        if (till <= from || pictures.Sprite("Common", "white") is not { } white) return;
        var left = start.X + TextLines.Sum(widths.AsSpan(line.Start..from)) * Shrinkage;
        var right = left + TextLines.Sum(widths.AsSpan(from..till)) * Shrinkage;
        var color = ColorAt(from);
        // Thinner than a pixel it could fall between two.
        var half = Math.Max(shownSize * 0.03f, 0.51f / (Stage.Display.PixelsPerUnit * to.Zoom));
        if (run.Line.HasFlag(Markup.Line.Under)) Stroke(-0.12f);
        if (run.Line.HasFlag(Markup.Line.Through)) Stroke(0.26f);

        void Stroke(float height) => to.Add(
            new(left, start.Y + shownSize * height - half), new(right, start.Y + shownSize * height + half), white.Uv, white.Page, color, color);
    }

    Color ColorAt(int letter)
    {
        for (var i = runs.Count - 1; i >= 0; i--) if (runs[i].Start <= letter) return runs[i].Color ?? Tint;
        return Tint;
    }
}
