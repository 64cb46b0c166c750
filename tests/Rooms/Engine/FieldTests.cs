using Tessarn.Engine.Graphics;
using Tessarn.Engine.Input;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Xunit;

namespace Tessarn.Tests.Rooms.Engine;

public sealed class FieldTests : InterfaceTest
{
    // "<" and ">" move the caret, "«" and "»" to an end, "{" and "}" with Shift held, "-" takes the letter before it away, "~" the one behind it.
    // "ⓐ", "ⓒ", "ⓧ" and "ⓥ" are struck with Control, "Ⓐ", "Ⓒ", "Ⓧ" and "Ⓥ" with a Mac's Command.
    [Theory]
    [InlineData("Ahoy--", "Ah")]
    [InlineData("Ahoy<<-", "Aoy")]
    [InlineData("Ahoy<<~!", "Ah!y")]
    [InlineData("--A<<>>>B", "AB")]
    [InlineData("hoy«A»!", "Ahoy!")]
    [InlineData("ⓥ", "onetwo")]
    [InlineData("123456789", "12345678")]
    [InlineData("12345678<<0", "12345678")]
    [InlineData("1🚢2<<3", "13🚢2")]
    [InlineData("1🚢-2", "12")]
    [InlineData("Ahoy{{-", "Ah")]
    [InlineData("Ahoy<{{!", "A!y")]
    [InlineData("Ahoy{{<!", "Ah!oy")]
    [InlineData("Ahoy<<<}}ⓧ>ⓥ", "Ayho")]
    [InlineData("Ahoyⓐⓒ>ⓥⓥ", "AhoyAhoy")]
    [InlineData("123456{{ⓒ>ⓥⓥ", "12345656")]
    [InlineData("AhⒶⒸ>Ⓥ{ⓍⓋⓋ", "AhAhh")]
    [InlineData("1234567🚢", "1234567")]
    public void A_field_is_edited_where_its_caret_stands(string keys, string expected)
    {
        var label = Make<Label>("Field", default, new(300, 60));
        label.Object.Add<BoxCollider>();
        var field = label.Object.Add<TextInput>();
        field.Limit = 8;
        field.IsSelected = true;
        stage.Platform.Clipboard = "one\ntwo";
        foreach (var key in keys)
            switch (key)
            {
                case '<': hand.Strike(Key.Left); break;
                case '>': hand.Strike(Key.Right); break;
                case '«': hand.Strike(Key.Home); break;
                case '»': hand.Strike(Key.End); break;
                case '-': hand.Strike(Key.Backspace); break;
                case '~': hand.Strike(Key.Delete); break;
                case '{': Strike(Key.LeftShift, Key.Left); break;
                case '}': Strike(Key.RightShift, Key.Right); break;
                case >= 'ⓐ' and <= 'ⓩ': Strike(Key.LeftControl, Key.A + (key - 'ⓐ')); break;
                case >= 'Ⓐ' and <= 'Ⓩ': Strike(Key.RightCommand, Key.A + (key - 'Ⓐ')); break;
                default: hand.Type(key.ToString()); break;
            }
        Assert.Equal(expected, field.Value);

        void Strike(Key held, Key key)
        {
            stage.Keyboard.Press(held);
            hand.Strike(key);
            stage.Keyboard.Release(held);
        }
    }

    TextInput Field(string name = "Field", float y = 0)
    {
        var label = Make<Label>(name, new(0, y), new(300, 60));
        label.Fit = LabelFit.Ellipsis;
        label.Object.Add<BoxCollider>();
        var field = label.Object.Add<TextInput>();
        field.Hint = new SceneObject("Hint", label.Transform).Transform;
        return field;
    }

    [Fact]
    public void What_is_struck_for_a_field_that_has_gone_presses_nothing_until_the_hand_has_rested()
    {
        stage.Keyboard.Listen(new KeyEar(heard));
        var field = Field();
        field.IsSelected = true;
        hand.Strike(Key.A);
        field.Object.Destroy();
        // The next screen takes its time.
        stage.Frame(0.02);
        stage.Frame(3);
        foreach (var key in (ReadOnlySpan<Key>)[Key.V, Key.V, Key.Escape, Key.Enter])
        {
            hand.Strike(key);
            hand.Wait(0.7);
        }
        Assert.Empty(heard);
        // A key that is held is no typing, nor is a fire button.
        stage.Keyboard.Press(Key.W);
        for (var i = 0; i < 40; i++)
        {
            hand.Wait(0.05);
            stage.Keyboard.Press(Key.W, repeat: true);
            if (i == 0) hand.Strike(Key.MouseLeft);
        }
        hand.Strike(Key.V);
        Assert.Equal(("MouseLeft", "V"), (heard[0], heard[^1]));
    }

    [Fact]
    public void Who_has_found_another_field_or_left_his_own_is_heard_at_once()
    {
        stage.Keyboard.Listen(new KeyEar(heard));
        var gone = Field();
        gone.IsSelected = true;
        hand.Strike(Key.A);
        gone.Object.Destroy();
        stage.Frame(0.02);
        var field = Field("Other");
        foreach (var end in (ReadOnlySpan<Key>)[Key.Escape, Key.Enter])
        {
            field.IsSelected = true;
            hand.Strike(end);
            hand.Strike(Key.Escape);
        }
        Assert.Equal("Escape Escape", string.Join(' ', heard));
    }

    [Fact]
    public void Nobody_who_strikes_on_and_on_for_a_field_that_has_gone_stays_unheard_for_long()
    {
        stage.Keyboard.Listen(new KeyEar(heard));
        var field = Field();
        field.IsSelected = true;
        field.Object.Destroy();
        for (var i = 0; i < 8; i++)
        {
            hand.Strike(Key.V);
            hand.Wait(0.7);
        }
        Assert.InRange(heard.Count, 1, 4);
    }

    // A W that is held until Enter opens a field, the last letter of a line, and one that replaces another, each within one frame.
    [Theory]
    [InlineData("Enter", "ww", "w w Enter")]
    [InlineData("E Enter", "e", "E e Enter")]
    [InlineData("Backspace X", "x", "Backspace X x")]
    public void What_was_typed_before_a_key_is_heard_before_it(string keys, string letters, string told)
    {
        stage.Keyboard.Listen(new KeyEar(heard));
        stage.Keyboard.Report(new(), new(keys.Split(' ').Select(Enum.Parse<Key>)), new(letters.Select(static letter => letter.ToString())));
        stage.Frame(0.02);
        Assert.Equal(told, string.Join(' ', heard));
    }

    [Theory]
    [InlineData("", true)]
    [InlineData("c", false)]
    public void Ctrl_that_went_up_in_the_same_moment_was_held_with_a_key_that_types_nothing(string letters, bool expected)
    {
        stage.Keyboard.Press(Key.LeftControl);
        stage.Frame(0.02);
        var wasHeld = false;
        stage.Keyboard.Listen(new KeyEar(heard, () => wasHeld = stage.Keyboard.Control));
        stage.Keyboard.Report(new([Key.LeftControl]), new([Key.C]), new(letters.Select(static letter => letter.ToString())));
        stage.Frame(0.02);
        Assert.Equal((expected, false), (wasHeld, stage.Keyboard.Control));
    }

    sealed class KeyEar(List<string> heard, Action? pressed = null) : IKeyTarget
    {
        bool IKeyTarget.KeyDown(Key key, bool repeat) { heard.Add(key.ToString()); pressed?.Invoke(); return true; }
        bool IKeyTarget.Typed(char letter) { heard.Add(letter.ToString()); return true; }
    }

    // What is told when the focus goes, and whether more can be typed then.
    [Theory]
    [InlineData("Enter", false, "Ahoy", false)]
    [InlineData("Enter", true, "Ahoy", true)]
    [InlineData("Escape", true, "", false)]
    [InlineData("Press", true, "Ahoy", false)]
    [InlineData("Hide", true, "", false)]
    public void A_field_that_is_given_up_says_nothing(string end, bool goesOn, string told, bool isOn)
    {
        Button("Elsewhere", new(0, 300));
        var label = Make<Label>("Field", default, new(300, 60));
        label.Object.Add<BoxCollider>();
        var field = label.Object.Add<TextInput>();
        field.GoesOn = goesOn;
        var heard = "";
        field.onFocus.Add((_, isIn) => { if (!isIn) (heard, field.Value) = (field.Value, ""); });
        hand.Tap("Root/Field");
        hand.Type("Ahoy");
        if (end == "Press") hand.Tap("Root/Elsewhere");
        else if (end == "Hide") label.Object.Active = false;
        else hand.Strike(Enum.Parse<Key>(end));
        Assert.Equal((told, isOn), (heard, field.IsSelected));
        hand.Strike(Key.Enter);
        Assert.False(field.IsSelected);
    }

    [Fact]
    public void Keys_go_to_the_field_that_was_pressed_last_and_a_hint_stands_in_an_empty_one()
    {
        var (name, word) = (Field("Name"), Field("Word", 200));
        hand.Tap("Root/Name");
        hand.Type("[b]Wren");
        hand.Tap("Root/Word");
        hand.Type("s");
        Assert.Equal(("[b]Wren", "s"), (name.Label!.PlainText, word.Value));
        Assert.False(name.Hint!.Object.Active || word.Hint!.Object.Active);
        hand.Strike(Key.Backspace);
        Assert.False(word.Hint.Object.Active);
        hand.Tap("Root/Name");
        Assert.Equal(("", true, "[b]Wren"), (word.Value, word.Hint.Object.Active, name.Value));
    }

    [Fact]
    public void Nobody_gets_a_password_out_of_its_field_again()
    {
        var word = Field();
        (word.IsPassword, word.IsSelected) = (true, true);
        hand.Type("secret");
        Assert.Equal(("secret", "••••••"), (word.Value, word.Label!.Text));
        stage.Platform.Clipboard = "before";
        stage.Keyboard.Press(Key.LeftControl);
        foreach (var key in (ReadOnlySpan<Key>)[Key.A, Key.C, Key.X]) hand.Strike(key);
        Assert.Equal(("before", "secret"), (stage.Platform.Clipboard, word.Value));
    }

    [Fact]
    public void Escape_brings_back_what_was_left_there_last()
    {
        var name = Field();
        name.Value = "Wren";
        foreach (var (letter, end) in new[] { ("!", Key.Enter), ("?", Key.Escape) })
        {
            hand.Tap("Root/Field");
            hand.Strike(Key.End);
            hand.Type(letter);
            hand.Strike(end);
        }
        Assert.Equal("Wren!", name.Value);
    }

    [Fact]
    public void The_mouse_selects_letters_and_words()
    {
        var label = Make<Label>("Field", default, new(300, 60));
        (label.Fit, label.Align) = (LabelFit.Ellipsis, Align.Left);
        label.Object.Add<BoxCollider>();
        var field = label.Object.Add<TextInput>();
        field.Value = "Night watch ends";
        // The middle of the field lies on the "e" of the last word.
        hand.Tap("Root/Field");
        hand.Type("l");
        Assert.Equal("Night watch lends", field.Value);
        hand.Strike(Key.Backspace);
        hand.Wait(1);
        hand.Tap("Root/Field");
        hand.Tap("Root/Field");
        Assert.Equal("ends", field.SelectedText);
        hand.Wait(1);
        hand.Press("Root/Field");
        hand.Move(new(-80, 0));
        Assert.Equal("watch ", field.SelectedText);
        hand.Release();
        hand.Type("w");
        Assert.Equal("Night wends", field.Value);
    }

    /// <summary>A letter is 12 wide, and the field 100. The last two are selected in the end.</summary>
    [Theory]
    [InlineData("Ahoy", Align.Left, 48, "24 48")]
    [InlineData("Ahoy", Align.Center, 74, "50 74")]
    [InlineData("אבגד", Align.Start, 52, "52 76")]
    [InlineData("", Align.Start, 0, "")]
    [InlineData("", Align.Start, 100, "", "اكتب")]
    public void The_caret_shows_while_one_types_and_stands_where_one_goes_on(string typed, Align side, float place, string selected, string hint = "Write")
    {
        Draw("""<g id="white" width="8" height="8"/>""");
        var label = Make<Label>("Field", default, new(100, 40));
        (label.Fit, label.Align, label.Pivot) = (LabelFit.Ellipsis, side, default);
        var (caret, empty) = (Make<Sprite>("Caret", default), Make<Label>("Hint", default));
        empty.Text = hint;
        var field = new TextInput { Caret = caret, Hint = empty.Transform };
        label.Object.Add(field);
        hand.Wait(0.1);
        Assert.Equal(0, caret.Alpha);
        field.IsSelected = true;
        hand.Type(typed);
        Assert.Equal(place, caret.Transform.LocalPosition.X, 2f);
        hand.Wait(1);
        Assert.Equal(1, caret.Alpha);
        stage.Keyboard.Press(Key.LeftShift);
        for (var letter = 0; letter < 2; letter++) hand.Strike(Key.Left);
        var ground = Drawn().Where(static corner => corner.Color == Quads.Pack(Color.Palette["amber"])).Select(static corner => Place(corner).X).ToList();
        Assert.Equal(selected, ground.Count == 0 ? "" : FormattableString.Invariant($"{ground.Min():0} {ground.Max():0}"));
        hand.Strike(Key.Enter);
        Assert.Equal(0, caret.Alpha);
    }

    [Fact]
    public void A_paragraph_is_written_over_several_lines()
    {
        var label = Make<Label>("Field", default, new(120, 30));
        (label.Fit, label.Align, label.Pivot) = (LabelFit.Wrap, Align.Left, new(0, 1));
        var field = label.Object.Add<TextInput>();
        field.IsSelected = true;
        hand.Type("Night watch ends");
        Assert.Equal((field.Value, 2), (label.Text, label.LineCount));
        hand.Strike(Key.Up);
        hand.Type("s");
        hand.Strike(Key.Down);
        hand.Type("!");
        Assert.Equal("Nights watch !ends", field.Value);
    }

    [Fact]
    public void A_long_text_moves_along_by_whole_signs()
    {
        var label = Make<Label>("Field", default, new(300, 60));
        label.Fit = LabelFit.Ellipsis;
        var field = label.Object.Add<TextInput>();
        field.IsSelected = true;
        hand.Type("1" + string.Concat(Enumerable.Repeat("🚢", 20)));
        Assert.StartsWith("🚢", label.Text, StringComparison.Ordinal);
        Assert.True(label.Text.Length < field.Value.Length);
    }
}
