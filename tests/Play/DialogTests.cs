/*
 * Checks how popups, dialogs and the loading screen stack up, and which of them gets a key or a
 * tap. The tests open the gallery, raise something through TipTools or a popup, and act as the
 * player with game.Hand. Time passes only as game.Play lets it, so the waits decide whether
 * something is still opening, shown or gone. TipTools and Btn.globalSwitch are static, so a test
 * that raises dialogs in a row resets between them.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Game.Ui.Popups;
using Tessarn.Shared.Tables;
using Tessarn.Workbench;
using Xunit;

namespace Tessarn.Tests.Play;

/// <summary>Popups and questions: what lies over what, and what answers them.</summary>
public sealed class DialogTests : GalleryTest
{
    [Fact]
    public void Whoever_has_to_wait_can_do_nothing_else_and_sees_so_when_it_takes_longer()
    {
        var game = Open();
        // The first pair comes twice to show that the ring is hidden again at the start of a
        // second wait.
        foreach (var (begin, end) in new (Action, Action)[]
        {
            (TipTools.ShowLoading, TipTools.DisLoading),
            (TipTools.ShowLoading, TipTools.DisLoading),
            (TipTools.ShowMaskLoading, TipTools.CloseMaskLoading),
        })
        {
            game.Hand.Find("Gallery").Get<WidgetGallery>()!.OpenPopup();
            game.Play(0.5f);
            begin();
            // After 0.1 seconds input is blocked but the ring is still hidden; after 0.7 in all it
            // has to be there.
            game.Play(0.1f);
            Assert.Throws<InvalidOperationException>(() => game.Hand.Press("PopCrewConfirm(Clone)/SpriteBg/BtnClose"));
            game.Hand.Strike(Key.Escape);
            Assert.False(IsShown());
            game.Play(0.6f);
            Assert.True(IsShown());
            // No time is played after this: the ring must vanish at once, and the popup, which
            // Escape has left open, takes taps again.
            end();
            Assert.False(IsShown());
            game.Hand.Tap("PopCrewConfirm(Clone)/SpriteBg/BtnClose");
            Assert.Null(game.Stage.Find("PopCrewConfirm(Clone)"));
        }

        // Without a root named "loading" this is false as well.
        bool IsShown() => game.Stage.Roots.Any(static root => root.Name == "loading" && root.Transform.Find("Ring")!.Object.IsActive);
    }

    [Fact]
    public void A_popup_lets_nothing_through_and_a_dialog_stands_above_it()
    {
        var game = Open();
        game.Hand.Tap(Buttons + "BtnPopup");
        game.Play(0.5f);
        Assert.Throws<InvalidOperationException>(() => game.Hand.Press(Buttons + "BtnToast"));
        // No arguments are given, so the braces must come out as text and not be taken for a place
        // to fill in.
        TipTools.Tell("Warning", "Braces {stay} as they are");
        game.Play(0.5f);
        Assert.Equal("Braces {stay} as they are", game.Question);
        Assert.Throws<InvalidOperationException>(() => game.Hand.Tap("PopCrewConfirm(Clone)/SpriteBg/BtnClose"));
        // A page may switch the scene's own view off: the dialog stays.
        game.Hand.Find("UI Root/Camera").Active = false;
        game.AnswerDialog(after: 0.5f);
        Assert.Null(game.Question);
        game.Stage.Find("UI Root")!.Transform.Find("Camera")!.Object.Active = true;
        game.Hand.Tap("PopCrewConfirm(Clone)/SpriteBg/BtnClose");
        game.Play(0.1f);
        Assert.Null(game.Stage.Find("PopCrewConfirm(Clone)"));
    }

    [Fact]
    public void A_single_mode_dialog_clears_the_others_and_outlives_a_change_of_scene()
    {
        var game = Open();
        // "two" clears "one", and "dropped" doesn't show because a single-mode dialog is up. That
        // one is named KTDM-dailog, the ordinary one KTD-dailog, so the two can be told apart.
        TipTools.Tell("Warning", "one");
        TipTools.Tell("Warning", "two", singleMode: true);
        TipTools.Tell("Warning", "dropped");
        game.Play(0.3f);
        Assert.Equal(("two", false), (game.Question, game.Hand.Sees("KTD-dailog")));
        game.Stage.LoadScene("Widgets");
        game.Play(0.3f);
        var isAnswered = false;
        // Replacing the action shows that Enter still reaches the dialog after the change of
        // scene.
        game.Hand.Find("KTDM-dailog").Get<BaseDailog>()!.sureAction = () => isAnswered = true;
        game.Hand.Strike(Key.Enter);
        game.Play(0.5f);
        Assert.True(isAnswered);
        Assert.Null(game.Question);
    }

    [Fact]
    public void Who_is_typing_when_a_dialog_comes_up_ends_his_line_before_he_answers()
    {
        var game = Open();
        var field = game.Stage.Content.Instantiate("Kit/Field", null)!.Get<TextInput>()!;
        field.IsSelected = true;
        game.Hand.Type("Aye");
        TipTools.Tell("Warning", "The battle servers are full");
        // The first Enter only ends the line, so the dialog is still up; the second answers it.
        // The text stays "Aye" both times.
        foreach (var isAnswered in new[] { false, true })
        {
            game.Hand.Strike(Key.Enter);
            game.Play(0.5f);
            Assert.Equal(("Aye", !isAnswered), (field.Value, TipTools.HasDailog()));
        }
    }

    [Fact]
    public void A_dialog_takes_one_answer_and_one_that_just_closed_stops_nobody()
    {
        var game = Open();
        var answers = 0;
        TipTools.Ask("Warning", "Buy?", () => answers++);
        game.Play(0.3f);
        // Who slides off a key hasn't meant it, nor has a key that has been held since before.
        game.Hand.Drag("KTD-dailog/SpriteBg/BtnRetry", new(0, 300));
        game.Stage.Keyboard.Press(Key.Escape, repeat: true);
        game.Play(0.5f);
        Assert.Equal((0, true), (answers, TipTools.HasDailog()));
        // The second answer comes while the dialog is on its way out and mustn't count, or the
        // player would buy twice.
        game.AnswerDialog("BtnRetry");
        game.AnswerDialog("BtnRetry");
        Assert.Equal(1, answers);
        // The answered dialog can still be found here; closing it once more must leave none that
        // counts as open.
        game.Hand.Find("KTD-dailog").Get<BaseDailog>()!.dis();
        TipTools.Reset();
        game.Play(0.1f);
        Assert.False(TipTools.HasDailog());
    }

    [Fact]
    public void Escape_says_no_to_a_question_and_yes_is_said_by_its_button_alone()
    {
        var game = Open();
        // As while a battle loads.
        Btn.globalSwitch = false;
        // Enter must leave the question open and call nothing, so that nobody agrees by accident;
        // Escape counts as BtnCancel.
        foreach (var (press, expected) in new[] { ("Enter", ""), ("Escape", "no"), ("BtnRetry", "yes"), ("BtnCancel", "no") })
        {
            var answer = "";
            // The answers are appended, so a callback that runs twice or beside another shows up,
            // as in "nono". The 3 fills {0}, which Press checks as "Owned: 3".
            TipTools.ShowDailog("Warning", "Owned: {0}", true, () => answer += "yes", () => answer += "no", () => answer += "ok", false, true, 3);
            Press(game, press, "Cancel", "Confirm");
            // The key is on both sides only so that a failure tells which case it was.
            Assert.Equal((press, expected, expected == ""), (press, answer, TipTools.HasDailog()));
            TipTools.Reset();
        }
    }

    [Theory, InlineData("Escape"), InlineData("Enter"), InlineData("BtnConfirm")]
    public void A_notice_is_closed_by_any_of_its_keys(string press)
    {
        var game = Open();
        Btn.globalSwitch = false;
        var isRead = false;
        // With no action for yes or no there is just the OK key, and here Enter does answer.
        TipTools.ShowDailog("Warning", "Owned: {0}", true, null, null, () => isRead = true, false, true, 3);
        Press(game, press, "OK");
        Assert.Equal((true, false), (isRead, TipTools.HasDailog()));
    }

    /// <summary>Presses a key of the keyboard, or one of those that stand in the dialog.</summary>
    static void Press(DrivenGame game, string press, params string[] keys)
    {
        game.Play(0.5f);
        Assert.Equal("Owned: 3", game.Question);
        // Labels of keys that are switched off are left out, so the captions must match the
        // expected ones in number and order.
        var captions = game.Hand.Find("KTD-dailog").AllBelow<Label>().Where(static label => label.Name == "LabelName" && label.Object.IsActive);
        Assert.Equal(keys, captions.Select(static label => label.PlainText));
        // "Enter" and "Escape" are names of Key and are struck on the keyboard; "BtnRetry" isn't,
        // so it is taken for a button of the dialog.
        if (Enum.TryParse<Key>(press, out var key)) game.Hand.Strike(key);
        else game.AnswerDialog(press);
        game.Play(0.5f);
    }

    [Fact]
    public void Escape_closes_the_newest_popup()
    {
        var game = Open();
        game.Hand.Find("Gallery").Get<WidgetGallery>()!.OpenPopup();
        game.Hand.Find("PopCrewConfirm(Clone)").Get<CrewConfirmPop>()!.ShowNotEnough(Currency.Gold, 100, null);
        game.Hand.Strike(Key.Escape);
        // A key held down repeats, and that mustn't close the popup underneath too: it takes a
        // fresh stroke, as below.
        game.Stage.Keyboard.Press(Key.Escape, repeat: true);
        game.Play(0.1f);
        Assert.Null(game.Stage.Find("PopNotEnough(Clone)"));
        Assert.NotNull(game.Stage.Find("PopCrewConfirm(Clone)"));
        game.Hand.Strike(Key.Escape);
        Assert.Null(game.Stage.Find("PopCrewConfirm(Clone)"));
        // What it had asked about isn't done.
        Assert.False(TipTools.HasDailog());
    }
}
