using HarfBuzzSharp;
using Tessarn.Engine.Widgets;

namespace Tessarn.Engine.Desktop.Interface;

/// <summary>A line that has been shaped: its glyphs from left to right, for a font size of one.</summary>
sealed record ShapedLine(ShapedGlyph[] Glyphs, float[] Advances, float Width);

/// <summary>Turns texts into glyphs and remembers them: most lines are asked for many times, in several sizes.</summary>
sealed class TextShaper(Typefaces typefaces)
{
    const int Remembered = 8192;

    readonly Dictionary<(int, bool, bool?), Dictionary<string, ShapedLine>> known = [];
    readonly List<ShapedGlyph> glyphs = [];
    readonly HarfBuzzSharp.Buffer buffer = new();

    public ShapedLine Shape(ReadOnlySpan<char> text, int weight, bool slanted, bool? toLeft = null)
    {
        if (!known.TryGetValue((weight, slanted, toLeft), out var lines)) known[(weight, slanted, toLeft)] = lines = [];
        var byText = lines.GetAlternateLookup<ReadOnlySpan<char>>();
        if (byText.TryGetValue(text, out var line)) return line;
        if (lines.Count >= Remembered) lines.Clear();
        return byText[text] = ShapeNew(text, weight, slanted, toLeft);
    }

    ShapedLine ShapeNew(ReadOnlySpan<char> text, int weight, bool slanted, bool? runsToLeft)
    {
        glyphs.Clear();
        var faces = new byte[text.Length];
        typefaces.Choose(text, weight, slanted, faces);
        var pen = 0f;
        var advances = new float[text.Length];
        if (runsToLeft != true && !TextDirection.HasRightToLeft(text)) Row(text, 0, text.Length);
        else
        {
            var levels = new byte[text.Length];
            TextDirection.Levels(text, levels, runsToLeft);
            foreach (var (start, end) in TextDirection.Order(levels)) Row(text, start, end, (levels[start] & 1) == 1);
        }
        return new([.. glyphs], advances, pen);

        void Row(ReadOnlySpan<char> text, int start, int end, bool toLeft = false)
        {
            // Inside a stretch that runs to the left its fonts come in turn from the right as well.
            while (start < end)
            {
                var from = toLeft ? end - 1 : start;
                var to = toLeft ? end : start + 1;
                if (toLeft) while (from > start && faces[from - 1] == faces[end - 1]) from--;
                else while (to < end && faces[to] == faces[start]) to++;
                Stretch(text, from, to, toLeft);
                if (toLeft) end = from; else start = to;
            }
        }

        void Stretch(ReadOnlySpan<char> text, int from, int to, bool toLeft)
        {
            buffer.ClearContents();
            buffer.AddUtf16(text, from, to - from);
            buffer.GuessSegmentProperties();
            buffer.Direction = toLeft ? Direction.RightToLeft : Direction.LeftToRight;
            pen = typefaces[faces[from]].Shape(buffer, pen, glyphs, advances);
        }
    }
}
