using System.Globalization;

namespace Tessarn.Engine.Widgets;

/// <summary>
/// Orders lines in which scripts of both directions meet (bidi): the Unicode rules for them without explicit embeddings,
/// which nobody types in a game.
/// </summary>
public static class TextDirection
{
    enum Kind : byte { Left, Right, Arabic, Figure, ArabicFigure, Separator, Terminator, Neutral }

    public static bool HasRightToLeft(ReadOnlySpan<char> text)
    {
        foreach (var letter in text) if (IsRightToLeft(letter)) return true;
        return false;
    }

    /// <summary>The first letter that has a direction tells that of the whole line.</summary>
    public static bool RunsToLeft(ReadOnlySpan<char> text)
    {
        foreach (var letter in text)
            if (KindOf(letter) is (Kind.Left or Kind.Right or Kind.Arabic) and var kind) return kind != Kind.Left;
        return false;
    }

    /// <summary>Gives every letter its level: even ones run to the right, odd ones to the left.</summary>
    public static void Levels(ReadOnlySpan<char> text, Span<byte> levels, bool? toLeft = null)
    {
        Span<Kind> kinds = text.Length <= 512 ? stackalloc Kind[text.Length] : new Kind[text.Length];
        for (var i = 0; i < text.Length; i++) kinds[i] = KindOf(text[i]);
        var baseLevel = (byte)(toLeft ?? RunsToLeft(text) ? 1 : 0);
        Figures(kinds);
        Neutrals(kinds, baseLevel == 1 ? Kind.Right : Kind.Left);
        for (var i = 0; i < levels.Length; i++)
            levels[i] = kinds[i] switch { Kind.Left => (byte)(baseLevel * 2), Kind.Right => 1, _ => 2 };
    }

    /// <summary>The stretches of one level in the order in which they stand on the line, from the left.</summary>
    public static List<(int Start, int End)> Order(ReadOnlySpan<byte> levels)
    {
        var stretches = new List<(int Start, int End)>();
        for (int start = 0, at = 1; start < levels.Length; at++)
        {
            if (at < levels.Length && levels[at] == levels[start]) continue;
            stretches.Add((start, at));
            start = at;
        }
        for (var level = 2; level >= 1; level--)
            for (var i = 0; i < stretches.Count; i++)
            {
                var end = i;
                while (end < stretches.Count && levels[stretches[end].Start] >= level) end++;
                if (end > i) stretches.Reverse(i, end - i);
                i = Math.Max(i, end - 1);
            }
        return stretches;
    }

    /// <summary>What belongs to a number goes with it: separators between figures, signs and units beside them.</summary>
    static void Figures(Span<Kind> kinds)
    {
        var strong = Kind.Neutral;
        for (var i = 0; i < kinds.Length; i++)
        {
            if (kinds[i] is Kind.Left or Kind.Right or Kind.Arabic) strong = kinds[i];
            else if (kinds[i] == Kind.Figure && strong == Kind.Arabic) kinds[i] = Kind.ArabicFigure;
        }
        for (var i = 1; i < kinds.Length - 1; i++)
        {
            var isBetween = kinds[i - 1] is Kind.Figure or Kind.ArabicFigure && kinds[i + 1] == kinds[i - 1];
            if (kinds[i] == Kind.Separator && isBetween) kinds[i] = kinds[i - 1];
        }
        for (var i = 1; i < kinds.Length; i++) if (kinds[i] == Kind.Terminator && kinds[i - 1] == Kind.Figure) kinds[i] = Kind.Figure;
        for (var i = kinds.Length - 2; i >= 0; i--) if (kinds[i] == Kind.Terminator && kinds[i + 1] == Kind.Figure) kinds[i] = Kind.Figure;
        strong = Kind.Neutral;
        for (var i = 0; i < kinds.Length; i++)
        {
            if (kinds[i] == Kind.Arabic) kinds[i] = Kind.Right;
            if (kinds[i] is Kind.Left or Kind.Right) strong = kinds[i];
            else if (kinds[i] == Kind.Figure && strong == Kind.Left) kinds[i] = Kind.Left;
        }
    }

    /// <summary>Blanks and signs go with their neighbours when these agree, otherwise with the whole line.</summary>
    static void Neutrals(Span<Kind> kinds, Kind line)
    {
        for (var i = 0; i < kinds.Length; i++)
        {
            if (!IsNeutral(kinds[i])) continue;
            var end = i;
            while (end < kinds.Length && IsNeutral(kinds[end])) end++;
            var before = i == 0 ? line : Side(kinds[i - 1]);
            var after = end == kinds.Length ? line : Side(kinds[end]);
            kinds[i..end].Fill(before == after ? before : line);
            i = end - 1;
        }

        static bool IsNeutral(Kind kind) => kind is Kind.Separator or Kind.Terminator or Kind.Neutral;
        static Kind Side(Kind kind) => kind == Kind.Left ? Kind.Left : Kind.Right;
    }

    static bool IsRightToLeft(char letter) => letter is >= '\u0590' and < '\u0900' or >= '\uFB1D' and <= '\uFDFF' or >= '\uFE70' and <= '\uFEFE';

    static Kind KindOf(char letter) => letter switch
    {
        >= '0' and <= '9' or >= '\u06F0' and <= '\u06F9' => Kind.Figure,
        >= '\u0660' and <= '\u0669' => Kind.ArabicFigure,
        '.' or ',' or ':' or '/' or '\u00A0' or '\u060C' => Kind.Separator,
        '+' or '-' or '%' or '#' or '$' or '€' or '°' => Kind.Terminator,
        >= '\u0590' and < '\u0600' or >= '\uFB1D' and < '\uFB50' => Kind.Right,
        _ when IsRightToLeft(letter) => Kind.Arabic,
        _ when char.IsLetter(letter) || char.IsSurrogate(letter) || char.GetUnicodeCategory(letter) is UnicodeCategory.NonSpacingMark => Kind.Left,
        _ => Kind.Neutral,
    };
}
