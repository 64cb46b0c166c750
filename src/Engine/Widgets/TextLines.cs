using System.Globalization;

namespace Tessarn.Engine.Widgets;

public readonly record struct TextLine(int Start, int Length, float Width);

/// <summary>Cuts a text into lines where its script allows it.</summary>
static class TextLines
{
    /// <summary>Signs that may not begin a line, and signs that may not end one.</summary>
    const string NeverFirst = "!%),.:;?]}¢°’”…、。々〉》」』】〕〗！％），．：；？］｝ーぁぃぅぇぉっゃゅょァィゥェォッャュョ";
    const string NeverLast = "$([{£¥‘“〈《「『【〔〖（［｛";

    /// <param name="text">What is shown, line ends included.</param>
    /// <param name="widths">What each letter adds to the length of its line.</param>
    /// <param name="room">How long a line may be.</param>
    /// <param name="lines">Takes the lines.</param>
    public static void Break(ReadOnlySpan<char> text, ReadOnlySpan<float> widths, float room, List<TextLine> lines)
    {
        lines.Clear();
        if (text.Length == 0) return;
        for (var start = 0; start <= text.Length;)
        {
            var length = text[start..].IndexOf('\n');
            var end = length < 0 ? text.Length : start + length;
            BreakParagraph(text, widths, start, end, room + 0.01f, lines);
            start = end + 1;
        }
    }

    static void BreakParagraph(ReadOnlySpan<char> text, ReadOnlySpan<float> widths, int start, int end, float room, List<TextLine> lines)
    {
        var (width, cut) = (0f, start);
        for (var i = start; i < end; i++)
        {
            if (i > start && CanBreakBefore(text, i)) cut = i;
            if (text[i] != ' ' && widths[i] > 0 && width + widths[i] > room && i > start)
            {
                // A word longer than the line is cut where the line ends.
                if (cut == start) cut = i;
                lines.Add(Line(text, widths, start, cut));
                start = cut;
                width = Sum(widths[start..i]);
            }
            width += widths[i];
        }
        lines.Add(Line(text, widths, start, end));
    }

    /// <summary>A line without the blanks at its end.</summary>
    public static TextLine Line(ReadOnlySpan<char> text, ReadOnlySpan<float> widths, int start, int end)
    {
        while (end > start && text[end - 1] == ' ') end--;
        return new(start, end - start, Sum(widths[start..end]));
    }

    public static float Sum(ReadOnlySpan<float> widths)
    {
        var sum = 0f;
        foreach (var width in widths) sum += width;
        return sum;
    }

    static bool CanBreakBefore(ReadOnlySpan<char> text, int at)
    {
        var (before, letter) = (text[at - 1], text[at]);
        if (letter == ' ') return false;
        if (before == ' ') return true;
        if (before == '-') return char.IsLetter(letter) && at > 1 && text[at - 2] != ' ';
        // Thai writes without blanks, but many syllables begin with one of five vowels.
        if (letter is >= '\u0E40' and <= '\u0E44') return true;
        if (!PlainPictures.IsWide(before) && !PlainPictures.IsWide(letter)) return false;
        // Korean has blanks between its words.
        if (char.GetUnicodeCategory(letter) == UnicodeCategory.OtherLetter && letter >= '\uAC00' && before >= '\uAC00') return false;
        return !NeverFirst.Contains(letter) && !NeverLast.Contains(before) && !char.IsLowSurrogate(letter);
    }
}
