using System.Globalization;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui;

namespace Tessarn.Tests.Play;

/// <summary>
/// What a player reads on a screen, part by part: a text, a picture, how full a bar is, a plus for what only shows, and a dash where nothing does.
/// A part is called by its name, or by a path of names, and may lie anywhere below.
/// </summary>
static class Reading
{
    public static string Read(this Transform at, string part)
    {
        if (Below(at, part) is not { Object.IsActive: true } it) return "-";
        if (it.Object.Get<ProgressBar>() is { } bar) return string.Create(CultureInfo.InvariantCulture, $"{bar.Value:0.##}");
        return it.Object.Get<Widget>() switch
        {
            Label label => label.PlainText,
            Sprite sprite => sprite.SpriteName,
            Picture picture => picture.Path,
            ClanFlag flag => flag.Region,
            _ => "+",
        };
    }

    static Transform? Below(Transform at, string path) =>
        at.Find(path) ?? at.Children.Select(child => Below(child, path)).FirstOrDefault(static found => found != null);

    /// <summary>Each part with what stands there: <c>"NameLabel Ines K | BadgeIcon FR | EmailBtn -"</c>, in as many lines as it takes.</summary>
    public static void Shows(this Transform at, string parts)
    {
        var expected = parts.Split(['|', '\n']).Select(static part => part.Trim().Split(' ', 2)).ToList();
        Tell(Wrong(at, [.. expected.Select(static part => part[0])], [.. expected.Select(static part => part.ElementAtOrDefault(1) ?? "")]));
    }

    /// <param name="names">Of the parts, with bars between them, as between what stands there.</param>
    public static void Shows(this Transform at, string names, string expected) => Tell(Wrong(at, Cells(names), Cells(expected)));

    /// <summary>Row by row what a list shows, as a table: its first line has the names of the parts.</summary>
    public static void Shows(this IEnumerable<Transform> rows, string table) => rows.Shows(table.Split('\n')[0], table.Split('\n')[1..]);

    public static void Shows(this IEnumerable<Transform> rows, string names, IEnumerable<string> expected)
    {
        var (there, parts, lines) = (rows.ToList(), Cells(names), expected.ToList());
        var wrong = there.Zip(lines).SelectMany((row, i) => Wrong(row.First, parts, Cells(row.Second), $"Row {i + 1}, ")).ToList();
        wrong.AddRange(lines.Skip(there.Count).Select(static line => $"This row is missing: {line}"));
        wrong.AddRange(there.Skip(lines.Count).Select(row => $"This row is one too many: {string.Join(" | ", parts.Select(row.Read))}"));
        Tell(wrong);
    }

    static string[] Cells(string line) => line.Split('|', StringSplitOptions.TrimEntries);

    static IEnumerable<string> Wrong(Transform at, string[] names, string[] expected, string row = "")
    {
        Assert.True(names.Length == expected.Length, $"{names.Length} parts are named, and {expected.Length} expected: {string.Join(" | ", expected)}");
        return names.Zip(expected, (name, value) => (name, value, Is: at.Read(name).Trim())).Where(static part => part.value != part.Is)
            .Select(part => $"{row}{at.Parent?.Name}/{at.Name}, {part.name}\n  should be {part.value}\n  and is    {part.Is}");
    }

    static void Tell(IEnumerable<string> wrong) => Assert.True(!wrong.Any(), string.Join('\n', wrong));
}
