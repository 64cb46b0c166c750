using System.Globalization;
using System.Text;

namespace Tessarn.Harbour;

/// <summary>What others may read of a player's own words.</summary>
static class Wording
{
    /// <summary>Letters join and part by these in some scripts, and so do the pictures of people.</summary>
    const string Joiners = "\u200C\u200D";
    /// <summary>Letters that show nothing.</summary>
    const string Blanks = "\u034F\u115F\u1160\u17B4\u17B5\u2800\u3164\uFFA0";

    /// <summary>A text without signs that steer, hide or turn it around, trimmed and of limited length.</summary>
    public static string Clean(string text, int limit)
    {
        text = string.Concat(text.EnumerateRunes().Where(static sign => !IsHidden(sign))).Trim();
        // Half a sign would be no text any more.
        return text.Length <= limit ? text : text[..(char.IsHighSurrogate(text[limit - 1]) ? limit - 1 : limit)];
    }

    /// <summary>What is to be seen of a name: two that share it would pass for each other.</summary>
    public static string Shape(string name) =>
        string.Concat(name.EnumerateRunes().Where(static sign => !IsHidden(sign) && !IsJoiner(sign) && !Rune.IsWhiteSpace(sign)))
            .Normalize(NormalizationForm.FormKC).ToUpperInvariant();

    static bool IsHidden(Rune sign) => Rune.GetUnicodeCategory(sign) switch
    {
        UnicodeCategory.Control or UnicodeCategory.LineSeparator or UnicodeCategory.ParagraphSeparator or UnicodeCategory.OtherNotAssigned => true,
        UnicodeCategory.Format => !IsJoiner(sign),
        _ => sign.IsBmp && Blanks.Contains((char)sign.Value),
    };

    /// <summary>Also the signs that choose between two looks of the one before.</summary>
    static bool IsJoiner(Rune sign) => sign.IsBmp && Joiners.Contains((char)sign.Value)
        || sign.Value is >= 0xFE00 and <= 0xFE0F or >= 0xE0100 and <= 0xE01EF or >= 0x180B and <= 0x180D or 0x180F;
}
