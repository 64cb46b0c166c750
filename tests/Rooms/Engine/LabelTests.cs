/*
 * Checks what a label makes of its text: the letters left once tags are read, its size, its line
 * breaks, and where letters and lines are drawn. The tests create a label, set its fit and text,
 * and then read its properties or the corners of what it draws, four to a letter. The last test
 * needs no label: it calls TextDirection directly, first for the levels and then for the order of
 * the parts.
 */
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Xunit;

namespace Tessarn.Tests.Rooms.Engine;

public sealed class LabelTests : InterfaceTest
{
    // A letter is half as wide as its size, 24.
    [Theory]
    [InlineData(LabelFit.Grow, "Ahoy there", "Ahoy there", 120, 29)]
    [InlineData(LabelFit.Grow, "[ffb636]Ahoy[-] [x]", "Ahoy [x]", 96, 29)]
    [InlineData(LabelFit.Grow, "one\ntwo", "one\ntwo", 36, 62.6)]
    [InlineData(LabelFit.Wrap, "Ahoy there captain", "Ahoy there captain", 125, 62.6)]
    [InlineData(LabelFit.Wrap, "Unbelievably", "Unbelievably", 125, 62.6)]
    [InlineData(LabelFit.Wrap, "战舰向前，航行", "战舰向前，航行", 125, 62.6)]
    [InlineData(LabelFit.Ellipsis, "Ahoy there captain", "Ahoy ther…", 125, 40)]
    [InlineData(LabelFit.Shrink, "Ahoy there captain", "Ahoy there captain", 125, 40)]
    public void A_label_knows_its_size_at_once(LabelFit fit, string text, string shown, float width, double height)
    {
        // Ten letters make 120, so "Ahoy there" just fits into 125. Grow takes the width of the
        // longest line, 3 * 12 = 36 for "one" and "two". Wrap keeps the 125 and grows in height:
        // one line is 29 high, a second adds 33.6. A word of twelve letters has to break within
        // itself.
        var label = Make<Label>("Label", default, new(125, 40));
        label.Fit = fit;
        label.Text = text;
        // Nothing is refreshed or waited for after the text is set, so these values must be right
        // on the first reading.
        Assert.Equal(shown, label.PlainText);
        Assert.Equal(width, label.Width);
        Assert.Equal(height, label.Height, 0.1);
    }

    // Ten letters fit into a line, and two lines into the label.
    [Theory]
    [InlineData(LabelFit.Ellipsis, 0, "Ahoy there captain of us", "Ahoy there captain o…", 2)]
    [InlineData(LabelFit.Ellipsis, 1, "Ahoy there captain of us", "Ahoy ther…", 1)]
    [InlineData(LabelFit.Ellipsis, 3, "Ahoy there captain of us", "Ahoy there captain of us", 3)]
    [InlineData(LabelFit.Wrap, 2, "Ahoy there captain of us", "Ahoy there captain of us", 2)]
    [InlineData(LabelFit.Wrap, 2, "Ahoy", "Ahoy", 1)]
    [InlineData(LabelFit.Shrink, 0, "Ahoy there you captain of us", "Ahoy there you captain of us", 3)]
    public void A_text_keeps_to_the_lines_there_are(LabelFit fit, int most, string text, string shown, int lines)
    {
        // Three lines would be 96.2 high, so with a limit of 0 the height of 80 allows two. A
        // limit of 3 lets the third line stand although it reaches beyond the label. Shrink gives
        // up no letters: its text would take four lines at full size and is expected in three.
        var label = Make<Label>("Label", default, new(125, 80));
        (label.Fit, label.MaxLines, label.Text) = (fit, most, text);
        Assert.Equal((shown, lines), (label.PlainText, label.LineCount));
    }

    [Fact]
    public void Capitals_change_the_letters_alone_also_of_a_text_that_is_there()
    {
        var label = Make<Label>("Label", default, new(125, 40));
        label.Text = "[u]mail[/u] me";
        Assert.Equal("mail me", label.PlainText);
        // The text is already set, so this must work it out anew. Were the tags no longer read as
        // tags, their brackets would turn up in PlainText.
        label.Capitals = true;
        Assert.Equal("MAIL ME", label.PlainText);
    }

    [Fact]
    public void What_code_writes_into_a_hidden_label_is_no_text_key()
    {
        var label = new SceneObject("Label", root.Transform) { Active = false }.Add<Label>();
        label.Text = "OK";
        // The object was inactive while the label was added and written to, so activation comes
        // after the text. It must neither replace that text nor take it for a key.
        label.Object.Active = true;
        Assert.Equal(("OK", ""), (label.Text, label.keyText));
    }

    // Eight letters fit into a line, or four Chinese ones.
    [Theory]
    [InlineData("战舰向前，航行中", "战舰向 前，航行 中")]
    [InlineData("战舰向（前）", "战舰向 （前）")]
    [InlineData("a well-known ship", "a well- known ship")]
    [InlineData("Hull 6 -12", "Hull 6 -12")]
    [InlineData("Ahoy\n\nyou there", "Ahoy  you there")]
    public void A_line_ends_where_its_script_allows(string text, string lines)
    {
        // A comma may not begin a line, so the fourth Chinese letter moves down with it; an
        // opening bracket may not end one. A hyphen allows a break between letters, but not before
        // a digit: "Hull 6 -" would fit, yet "-12" stays whole.
        var label = Make<Label>("Label", default, new(100, 40));
        (label.Fit, label.Align, label.Text) = (LabelFit.Wrap, Align.Left, text);
        // Letters of equal height form a line, and GroupBy keeps the lines in the order of their
        // first letters. A line break counts to the line it ends, so the blank line becomes an
        // empty entry and shows as two spaces.
        var seen = text.Index().GroupBy(letter => MathF.Round(label.PlaceOf(letter.Index).Y));
        Assert.Equal(lines, string.Join(' ', seen.Select(static line => string.Concat(line.Select(static letter => letter.Item)).Trim())));
    }

    /// <summary>A letter is 12 wide, and the label 100.</summary>
    [Theory]
    [InlineData("ab\nc", Align.Left, "0 0, 12 0, 0 -34")]
    [InlineData("ab\nc", Align.Center, "38 0, 50 0, 44 -34")]
    [InlineData("אב\nג", Align.Left, "76 0, 88 0, 88 -34")]
    public void Lines_stand_below_one_another_on_their_side(string text, Align side, string expected)
    {
        // In the middle, two letters start at (100 - 24) / 2 = 38 and one at 44. Hebrew text turns
        // Left into the right side: 100 - 24 = 76.
        var label = Make<Label>("Label", default, new(100, 40));
        (label.Fit, label.Align, label.Pivot, label.Text) = (LabelFit.Wrap, side, default, text);
        // The first corner stands for the letter. Heights are taken from the first letter, so the
        // label's own height does not matter; a line step of 33.6 rounds to 34.
        var letters = Drawn().Chunk(4).Select(static corners => Place(corners[0])).ToList();
        Assert.Equal(expected, string.Join(", ", letters.Select(at => $"{MathF.Round(at.X)} {MathF.Round(at.Y - letters[0].Y)}")));
    }

    // Each letter is 12 wide, and the label 100.
    [Theory]
    [InlineData("ab", Align.Left, "0 FFFFFF, 12 FFFFFF")]
    [InlineData("ab", Align.Center, "38 FFFFFF, 50 FFFFFF")]
    [InlineData("ab", Align.Right, "76 FFFFFF, 88 FFFFFF")]
    [InlineData("אב", Align.Start, "76 FFFFFF, 88 FFFFFF")]
    [InlineData("a[FF0000]b[00FF00FF]c[-]d[-]e", Align.Left, "0 FFFFFF, 12 FF0000, 24 00FF00, 36 FF0000, 48 FFFFFF")]
    public void Letters_stand_on_their_side_in_their_colours(string text, Align side, string expected)
    {
        var label = Make<Label>("Label", default, new(100, 40));
        (label.Fit, label.Align, label.Pivot, label.Text) = (LabelFit.Shrink, side, default, text);
        // Colour tags nest: [-] returns to the colour before, so d is red again and e white.
        var letters = Drawn().Chunk(4).Select(static corners => corners[0]);
        Assert.Equal(expected, string.Join(", ", letters.Select(static at => $"{MathF.Round(Place(at).X)} {Colour(at.Color)}")));

        // Red is in the lowest byte, then green and blue: 0xFF0000FF gives "FF0000". The top byte
        // is left out.
        static string Colour(uint packed) => $"{packed & 255:X2}{packed >> 8 & 255:X2}{packed >> 16 & 255:X2}";
    }

    /// <summary>An old price beside the new one, and an address to press. A letter is 12 wide.</summary>
    [Theory]
    [InlineData("9 [s]90[/s] 5", "24 48", 6)]
    [InlineData("[u]mail[/u] me", "0 48", -3)]
    public void What_is_crossed_out_or_underlined_has_its_line_and_nothing_else_has(string text, string ends, float height)
    {
        Draw("""<g id="white" width="8" height="8"/>""");
        var label = Make<Label>("Label", default, new(200, 40));
        (label.Fit, label.Align, label.Pivot, label.Text) = (LabelFit.Shrink, Align.Left, default, text);
        stage.Interface.Refresh();
        // The corners are in world units; the division brings them back to the units in which a
        // letter is 12 wide.
        var places = root.Get<Panel>()!.Vertices.ToArray().Select(static corner => corner.Position / UiRoot.UnitInWorld).ToArray();
        // The line must be drawn after the letters, as the last four corners are taken for it.
        var line = places[^4..];
        // Spaces draw nothing: "9 90 5" has four digits and one line, which makes five quads.
        Assert.Equal(label.PlainText.Count(char.IsLetterOrDigit) + 1, places.Length / 4);
        Assert.Equal(ends, FormattableString.Invariant($"{line.Min(static c => c.X):0} {line.Max(static c => c.X):0}"));
        Assert.Equal(height, (line.Min(static c => c.Y) + line.Max(static c => c.Y)) / 2 - places[0].Y, 1f);
    }

    // What is expected is written letter by letter from the left.
    [Theory]
    [InlineData("ship 12", "ship 12")]
    [InlineData("אבג 12.5 דהו", "והד 12.5 גבא")]
    [InlineData("go אבג now", "go גבא now")]
    [InlineData("אב (go) גד", "דג )go( בא")]
    [InlineData("go אבג now", "now גבא go", true)]
    [InlineData("Anvil 12!", "!Anvil 12", true)]
    public void Lines_of_both_directions_stand_in_order(string text, string expected, bool? toLeft = null)
    {
        var levels = new byte[text.Length];
        // With toLeft null the text itself decides; true forces a line from the right, which puts
        // the mark of "Anvil 12!" at the far left.
        TextDirection.Levels(text, levels, toLeft);
        // Parts come from left to right, and an odd level means one read from the right, so its
        // letters are reversed. Brackets change places but not shape, hence ")go(".
        var shown = string.Concat(TextDirection.Order(levels).Select(part =>
            (levels[part.Start] & 1) == 1 ? new string([.. text[part.Start..part.End].Reverse()]) : text[part.Start..part.End]));
        Assert.Equal(expected, shown);
    }
}
