using System.Globalization;
using System.Text;

namespace Tessarn.Engine.Widgets;

/// <summary>
/// Texts with colours inside: "[RRGGBB]" or "[RRGGBBAA]" opens a colour and "[-]" closes it; "[u]", "[s]", "[b]" and "[i]"
/// with their closing forms are taken out as well, and the first two draw a line.
/// </summary>
public static class Markup
{
    [Flags]
    public enum Line : byte { None, Under = 1, Through = 2 }

    public readonly record struct Run(int Start, Color? Color, Line Line);

    /// <summary>The tag that opens a colour.</summary>
    public static string Open(Color color) => $"[{Part(color.R)}{Part(color.G)}{Part(color.B)}]";
    static string Part(float share) => ((int)MathF.Round(share * 255)).ToString("X2", CultureInfo.InvariantCulture);

    /// <summary>The text without any tag, also none that comes together when others are taken out.</summary>
    public static string Strip(string text)
    {
        var runs = new List<Run>();
        for (var plain = Parse(text, runs); ; plain = Parse(text, runs))
        {
            if (plain.Length == text.Length) return plain;
            text = plain;
        }
    }

    /// <summary>Returns the text as it is read, and where its colours begin.</summary>
    public static string Parse(string text, List<Run> runs)
    {
        runs.Clear();
        if (!text.Contains('[')) return text;
        var plain = new StringBuilder(text.Length);
        var colors = new Stack<Color>();
        var line = Line.None;
        for (var i = 0; i < text.Length; i++)
        {
            if (text[i] != '[' || Tag(text.AsSpan(i), colors, ref line) is not (> 0 and var length)) { plain.Append(text[i]); continue; }
            runs.Add(new(plain.Length, colors.TryPeek(out var color) ? color : null, line));
            i += length - 1;
        }
        return plain.ToString();
    }

    static int Tag(ReadOnlySpan<char> text, Stack<Color> colors, ref Line line)
    {
        var end = text.IndexOf(']');
        if (end is < 2 or > 9) return 0;
        var tag = text[1..end];
        switch (tag)
        {
            case "-": colors.TryPop(out _); return end + 1;
            case "u": line |= Line.Under; return end + 1;
            case "/u": line &= ~Line.Under; return end + 1;
            case "s": line |= Line.Through; return end + 1;
            case "/s": line &= ~Line.Through; return end + 1;
            case "b" or "/b" or "i" or "/i" or "c" or "/c": return end + 1;
        }
        if (tag.Length is not (6 or 8) || !uint.TryParse(tag, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out _)) return 0;
        colors.Push(Color.Parse(tag.ToString()));
        return end + 1;
    }
}
