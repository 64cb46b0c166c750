using System.Globalization;
using System.Numerics;
using Tessarn.Engine.Desktop.Interface;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Input;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Game.Ui.Drag;
using Tessarn.Game.Ui.Popups;
using Tessarn.Game.Ui.Tweens;
using Tessarn.Shared.Tables;
using Tessarn.Workbench;
using Xunit;

namespace Tessarn.Tests.Play;

/// <summary>The interface framework under a real pointer, in its own gallery.</summary>
public sealed class WidgetTests : GameTest
{
    const string Buttons = "Gallery/";

    DrivenGame Open()
    {
        var game = StartGame("--scene", "Widgets");
        // Who comes here by the usual way has his texts.
        TextTool.Instance.Init();
        game.Play(0.2f);
        return game;
    }

    [Theory]
    [InlineData(0, 0, 1)]
    [InlineData(400, 0, 0)]
    [InlineData(400, -400, 1)]
    public void A_button_acts_once_when_the_touch_ends_on_it(float away, float back, int expected)
    {
        var game = Open();
        var acted = 0;
        game.Hand.Find("Gallery").Get<WidgetGallery>()!.BtnBindChangeEvent(EventTrigger.Get(game.Hand.Find(Buttons + "BtnDialog")), () => acted++, "ClickBtn");
        var picture = game.Hand.Find(Buttons + "BtnDialog").Get<Sprite>()!;
        var place = Picking.CameraOf(picture.Object)!.WorldToScreen(picture.Transform.Position).AsVector2();
        foreach (var isOver in new[] { true, false })
        {
            game.Stage.Pointers.Hover(isOver ? place : default);
            game.Play(0.2f);
            Assert.Equal(isOver, game.Hand.Find(Buttons + "BtnDialog/Veil").Get<Sprite>()!.Alpha > 0);
        }
        var (caption, rest) = (game.Hand.Find(Buttons + "BtnDialog/LabelName").Transform, game.Hand.Find(Buttons + "BtnDialog/LabelName").Transform.LocalPosition);
        game.Hand.Press(Buttons + "BtnDialog");
        game.Play(0.1f);
        Assert.Equal(("key_p", rest.Y - 5), (picture.SpriteName, caption.LocalPosition.Y));
        if (away != 0) game.Hand.Move(new(away, 0));
        if (back != 0) game.Hand.Move(new(back, 0));
        Assert.Equal(expected == 1 ? "key_p" : "key_n", picture.SpriteName);
        game.Hand.Release();
        Assert.Equal((expected, "key_n"), (acted, picture.SpriteName));
        game.Play(0.2f);
        Assert.Equal(rest, caption.LocalPosition);
        // However quickly it is pressed again.
        foreach (var _ in "123") game.Hand.Tap(Buttons + "BtnDialog");
        game.Play(0.2f);
        Assert.Equal(rest, caption.LocalPosition);
    }

    [Fact]
    public void A_button_that_is_bound_anew_while_it_is_held_looks_at_rest_and_acts_as_it_was_told_last()
    {
        var game = Open();
        var panel = game.Hand.Find("Gallery").Get<WidgetGallery>()!;
        var button = EventTrigger.Get(game.Hand.Find(Buttons + "BtnDialog"));
        var acted = "";
        panel.BtnBindEvent(button, () => acted += "old", "ClickBtn");
        game.Hand.Press(Buttons + "BtnDialog");
        Assert.Equal(0.95f, button.Transform.LocalScale.X);
        panel.BtnBindEvent(button, () => acted += "new", "ClickBtn");
        Assert.Equal(1, button.Transform.LocalScale.X);
        game.Hand.Release();
        Assert.Equal("new", acted);
        // Nor does one stay down that goes away under the finger.
        game.Hand.Press(Buttons + "BtnDialog");
        foreach (var isThere in new[] { false, true }) button.Object.Active = isThere;
        Assert.Equal("key_n", button.Object.Get<Sprite>()!.SpriteName);
        game.Hand.Release();
    }

    [Fact]
    public void Entries_come_and_go_anywhere_and_each_stands_where_it_belongs()
    {
        var game = Open();
        var list = game.Hand.Find("List").Get<EntryList>()!;
        // Texts are rows of 92, numbers larger ones of another template, everything else is not shown.
        list.Show<int>("Kit/Row", 200, static (row, number) => row.Child<Label>("LabelName").Text = "Number " + number);
        list.Fill(["a", 1, 2.5, "b", "c"]);
        Assert.Equal("a 0, Number 1 92, b 292, c 384", Shown());
        foreach (var (change, shown) in new (Action, string)[]
        {
            (() => list.Insert(2, 1), "a 0, Number 2 92, Number 1 292, b 492, c 584"), (() => list.Remove(0, 1), "Number 2 0, Number 1 200, b 400, c 492"), (() => list.Insert("d", 99), "Number 2 0, Number 1 200, b 400, c 492, d 584"),
            (() => list.Replace(list.IndexOf("b"), 3), "Number 2 0, Number 1 200, Number 3 400, c 600, d 692"), (() => list.Replace(1, "B"), "Number 2 0, B 200, Number 3 292, c 492, d 584"),
        })
        {
            change();
            Assert.Equal(shown, Shown());
        }
        // What an entry says may change while it stands there.
        list.Show<int[]>("Kit/GalleryRow", 92, static (row, count) => row.Child<Label>("Label").Text = $"{count[0]} seats");
        var seats = new[] { 3 };
        list.Fill([seats, "a"]);
        Assert.Equal("3 seats 0, a 92", Shown());
        seats[0] = 2;
        list.Redraw(0);
        Assert.Equal("2 seats 0, a 92", Shown());

        list.Append(Enumerable.Range(10, 100).Cast<object>());
        list.JumpTo(list.IndexOf(50));
        game.Play(0.1f);
        var reading = Middle();
        Assert.Equal("Number 50", reading);
        // What one reads stays where it is while the list changes above it.
        list.Remove(0, 5);
        Assert.Equal((reading, "Number 48, Number 49, Number 50, Number 51, Number 52"), (Middle(), string.Join(", ", Shown().Split(", ").Select(static row => row[..row.LastIndexOf(' ')]))));
        // Whoever stands where there is nothing any more looks at the end of what is left.
        foreach (var left in new[] { 20, 9 })
        {
            list.JumpToEnd();
            game.Play(0.1f);
            list.Remove(left, 1000);
            game.Play(0.1f);
            Assert.Equal((left, list.BottomY), (list.boxes.FindLastIndex(static row => row.baseBox != null) + 1, list.target!.LocalPosition.Y));
        }

        string Shown()
        {
            game.Play(0.1f);
            // What is no longer in the list lies aside.
            Assert.Equal(Rows().Count(), list.target!.Children.Count(static row => row.LocalPosition.Y < 1000));
            return string.Join(", ", Rows().Select(row => string.Create(CultureInfo.InvariantCulture, $"{Text(row)} {-row.Transform.LocalPosition.Y - list.boxes.Find(one => one.baseBox == row)!.height / 2f}")));
        }
        IEnumerable<EntryBox> Rows() => list.boxes.Where(static row => row.baseBox != null).Select(static row => row.baseBox!);
        string Text(EntryBox row) => row.Object.AllBelow<Label>()[0].Text;
        string Middle() => Text(Rows().MinBy(static row => MathF.Abs(row.Transform.Position.Y))!);
    }

    [Fact]
    public void A_drag_that_begins_on_a_button_in_a_list_scrolls_and_presses_nothing()
    {
        const string Row = "List/Content/GalleryRow(Clone)";
        var game = Open();
        var acted = 0;
        var content = game.Hand.Find("List/Content").Transform;
        // A row that shows something else does that alone.
        foreach (var what in new[] { 10, 1 }) game.Hand.Find("Gallery").Get<WidgetGallery>()!.BtnBindChangeEvent(EventTrigger.Get(game.Hand.Find(Row)), () => acted += what, "ClickBtn");
        game.Hand.Tap(Row);
        Assert.Equal(1, acted);
        foreach (var _ in "12")
        {
            game.Hand.Find("List").Get<EntryList>()!.JumpTo(0);
            var start = content.LocalPosition.Y;
            game.Hand.Drag(Row, new(0, 40));
            Assert.Equal(1, acted);
            Assert.True(content.LocalPosition.Y > start + 20);
        }
    }

    [Fact]
    public void What_one_gets_flies_into_its_counter_and_nothing_of_it_stays()
    {
        var game = Open();
        game.Hand.Tap(Buttons + "BtnReward");
        var (coins, counter, nearest) = (game.Hand.Find("RevRes(Clone)").Transform, game.Hand.Find(Buttons + "Counter").Transform.Position, float.MaxValue);
        Assert.Equal(12, coins.ChildCount);
        Assert.True(game.PlayUntil(() =>
        {
            foreach (var coin in coins.Children) nearest = MathF.Min(nearest, Vector3.Distance(coin.Position, counter));
            return coins.ChildCount == 0;
        }, 5));
        Assert.InRange(nearest, 0, 0.1f);
    }

    [Fact]
    public void Whoever_has_to_wait_can_do_nothing_else_and_sees_so_when_it_takes_longer()
    {
        var game = Open();
        foreach (var (begin, end) in new (Action, Action)[] { (TipTools.ShowLoading, TipTools.DisLoading), (TipTools.ShowLoading, TipTools.DisLoading), (TipTools.ShowMaskLoading, TipTools.CloseMaskLoading) })
        {
            game.Hand.Find("Gallery").Get<WidgetGallery>()!.OpenPopup();
            game.Play(0.5f);
            begin();
            game.Play(0.1f);
            Assert.Throws<InvalidOperationException>(() => game.Hand.Press("PopCrewConfirm(Clone)/SpriteBg/BtnClose"));
            game.Hand.Strike(Key.Escape);
            Assert.False(IsShown());
            game.Play(0.6f);
            Assert.True(IsShown());
            end();
            Assert.False(IsShown());
            game.Hand.Tap("PopCrewConfirm(Clone)/SpriteBg/BtnClose");
            Assert.Null(game.Stage.Find("PopCrewConfirm(Clone)"));
        }

        bool IsShown() => game.Stage.Roots.Any(static root => root.Name == "loading" && root.Transform.Find("Ring")!.Object.IsActive);
    }

    [Fact]
    public void A_drag_on_a_row_scrolls_the_list_which_keeps_only_the_rows_in_view()
    {
        var game = Open();
        var list = game.Hand.Find("List").Get<EntryList>()!;
        var content = game.Hand.Find("List/Content").Transform;
        var start = content.LocalPosition.Y;
        game.Hand.Drag("List/Content/GalleryRow(Clone)", new(0, 300));
        game.Play(1);
        Assert.InRange(content.LocalPosition.Y, start + 250, start + 900);
        Assert.Equal(10_000, list.boxes.Count);
        Assert.InRange(content.ChildCount, 10, 16);
        // Pulled beyond its end it comes back.
        game.Hand.Drag("List", new(0, -2000));
        game.Play(1);
        Assert.Equal(list.TopY, content.LocalPosition.Y, 1);
        // However far it is thrown, its last row stays in view.
        list.JumpToEnd();
        content.LocalPosition -= new Vector3(0, 350, 0);
        game.Hand.Drag("List", new(0, 300));
        game.Play(1);
        Assert.Equal(list.BottomY, content.LocalPosition.Y, 1f);
        list.JumpTo(0);
        game.Play(0.1f);
        // The wheel leads down to what comes later, as in every list, and up again.
        game.Stage.Pointers.Hover(Picking.CameraOf(list.Object)!.WorldToScreen(list.Transform.Position).AsVector2());
        foreach (var (step, isLater) in new[] { (-1, true), (1, false) })
        {
            // However quickly it is turned, each step counts.
            for (var i = 0; i < 3; i++)
            {
                game.Stage.Pointers.Wheel(step);
                game.Play(0.05f);
            }
            game.Play(1);
            Assert.Equal(list.TopY + (isLater ? 360 : 0), content.LocalPosition.Y, 1f);
        }
        // The bar beside it stands for the whole list.
        list.bar!.Value = 0.75f;
        game.Play(0.1f);
        Assert.Contains("Signal 7500", list.boxes.Where(static row => row.baseBox != null).Select(static row => row.baseMsg));
        // A row can be pulled again and again.
        list.boxes.Where(static row => row.baseBox != null).ElementAt(6).baseBox!.Object.Name = "Seventh";
        foreach (var _ in "12")
        {
            start = content.LocalPosition.Y;
            game.Hand.Drag("List/Content/Seventh", new(0, 60));
            game.Play(1);
            Assert.InRange(content.LocalPosition.Y, start + 50, start + 200);
        }
        // Whoever is led to the first or the last place finds the list full.
        foreach (var index in new[] { 0, 9_999 })
        {
            list.JumpTo(index);
            game.Play(0.1f);
            Assert.Equal((true, true, index == 0 ? 0 : 1), (list.boxes[index].baseBox != null, list.boxes.Count(static row => row.baseBox != null) >= 10, list.bar.Value));
        }
    }

    [Fact]
    public void A_row_that_is_pressed_shows_so_until_it_is_let_go_or_pulled()
    {
        const string Row = "List/Content/GalleryRow(Clone)";
        var game = Open();
        var (panel, list, row) = (game.Hand.Find("Gallery").Get<WidgetGallery>()!, game.Hand.Find("List").Get<EntryList>()!, game.Hand.Find(Row));
        var (button, picture, mark) = (EventTrigger.Get(row), row.Get<Sprite>()!, new SceneObject("Mark", row.Transform) { Active = false });
        foreach (var bind in new Action[]
        {
            () => panel.BtnBindScrollItemEvent(button, Color.Black, null, "ClickBtn"), () => panel.BtnBindScrollItemEvent(button, null, "ClickBtn", "_light"), () => panel.BtnBindScrollItemEvent(button, mark.Transform, null, "ClickBtn"),
        })
        {
            bind();
            foreach (var isPulled in new[] { false, true })
            {
                var rest = Look();
                game.Hand.Press(Row);
                Assert.NotEqual(rest, Look());
                if (isPulled) game.Hand.Move(new(0, 20));
                else game.Hand.Release();
                Assert.Equal(rest, Look());
                if (isPulled) game.Hand.Release();
                list.JumpTo(0);
            }
        }

        (string, Color, bool) Look() => (picture.SpriteName, picture.Color, mark.Active);
    }

    [Fact]
    public void Scrolling_ten_thousand_rows_allocates_nothing()
    {
        var game = Open();
        var content = game.Hand.Find("List/Content").Transform;
        void Scroll(float to)
        {
            for (var y = content.LocalPosition.Y; y < to; y += 40)
            {
                content.LocalPosition = content.LocalPosition with { Y = y };
                game.Stage.Frame(1 / 30.0);
                game.Stage.Interface.Refresh();
            }
        }
        Scroll(6000);
        Assert.Equal(0, Allocations.Of(() => { for (var i = 0; i < 100; i++) game.Stage.Frame(1 / 30.0); }));
        Assert.Equal(0, Allocations.Of(() => Scroll(content.LocalPosition.Y + 4000)));
    }

    [Fact]
    public void A_popup_lets_nothing_through_and_a_dialog_stands_above_it()
    {
        var game = Open();
        game.Hand.Tap(Buttons + "BtnPopup");
        game.Play(0.5f);
        Assert.Throws<InvalidOperationException>(() => game.Hand.Press(Buttons + "BtnToast"));
        TipTools.ShowDailog("Warning", "Braces {stay} as they are", true, null, null, static () => { });
        game.Play(0.5f);
        Assert.Equal("Braces {stay} as they are", game.Hand.Find("KTD-dailog/SpriteBg/LabelDesc").Get<Label>()!.Text);
        Assert.Throws<InvalidOperationException>(() => game.Hand.Tap("PopCrewConfirm(Clone)/SpriteBg/BtnClose"));
        // A page may switch the scene's own view off: the dialog stays.
        game.Hand.Find("UI Root/Camera").Active = false;
        game.Hand.Tap("KTD-dailog/SpriteBg/BtnConfirm");
        game.Play(0.5f);
        Assert.Null(game.Stage.Find("KTD-dailog"));
        game.Stage.Find("UI Root")!.Transform.Find("Camera")!.Object.Active = true;
        game.Hand.Tap("PopCrewConfirm(Clone)/SpriteBg/BtnClose");
        game.Play(0.1f);
        Assert.Null(game.Stage.Find("PopCrewConfirm(Clone)"));
    }

    [Fact]
    public void A_single_mode_dialog_clears_the_others_and_outlives_a_change_of_scene()
    {
        var game = Open();
        TipTools.ShowDailog("Warning", "one", true, null, null, static () => { });
        TipTools.ShowDailog("Warning", "two", true, null, null, static () => { }, singleMode: true);
        TipTools.ShowDailog("Warning", "dropped", true, null, null, static () => { });
        game.Play(0.3f);
        Assert.Null(game.Stage.Find("KTD-dailog"));
        game.Stage.LoadScene("Widgets");
        game.Play(0.3f);
        var isAnswered = false;
        game.Hand.Find("KTDM-dailog").Get<BaseDailog>()!.sureAction = () => isAnswered = true;
        game.Hand.Strike(Key.Enter);
        game.Play(0.5f);
        Assert.True(isAnswered);
        Assert.Null(game.Stage.Find("KTDM-dailog"));
    }

    [Fact]
    public void Who_is_typing_when_a_dialog_comes_up_ends_his_line_before_he_answers()
    {
        var game = Open();
        var field = game.Stage.Content.Instantiate("Kit/Field", null)!.Get<TextInput>()!;
        field.IsSelected = true;
        game.Hand.Type("Aye");
        TipTools.ShowDailog("Warning", "The battle servers are full", true, null, null, static () => { });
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
        TipTools.ShowDailog("Warning", "Buy?", true, () => answers++, static () => { }, null);
        game.Play(0.3f);
        // Who slides off a key hasn't meant it, nor has a key that has been held since before.
        game.Hand.Drag("KTD-dailog/SpriteBg/BtnRetry", new(0, 300));
        game.Stage.Keyboard.Press(Key.Escape, repeat: true);
        game.Play(0.5f);
        Assert.Equal((0, true), (answers, TipTools.HasDailog()));
        game.Hand.Tap("KTD-dailog/SpriteBg/BtnRetry");
        game.Hand.Tap("KTD-dailog/SpriteBg/BtnRetry");
        Assert.Equal(1, answers);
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
        foreach (var (isQuestion, press, expected) in new[]
        {
            (true, "Enter", ""), (true, "Escape", "no"), (true, "BtnRetry", "yes"), (true, "BtnCancel", "no"), (false, "Escape", "ok"), (false, "Enter", "ok"), (false, "BtnConfirm", "ok"),
        })
        {
            var answer = "";
            TipTools.ShowDailog("Warning", "Owned: {0}", true, isQuestion ? () => answer += "yes" : null, isQuestion ? () => answer += "no" : null, () => answer += "ok", false, true, 3);
            game.Play(0.5f);
            Assert.Equal("Owned: 3", game.Hand.Find("KTD-dailog/SpriteBg/LabelDesc").Get<Label>()!.PlainText);
            Assert.Equal(isQuestion ? "Cancel Confirm" : "OK", string.Join(' ', game.Hand.Find("KTD-dailog").AllBelow<Label>().Where(static label => label.Name == "LabelName" && label.Object.IsActive).Select(static label => label.PlainText)));
            if (Enum.TryParse<Key>(press, out var key)) game.Hand.Strike(key);
            else game.Hand.Tap("KTD-dailog/SpriteBg/" + press);
            game.Play(0.5f);
            Assert.Equal((press, expected, expected == ""), (press, answer, TipTools.HasDailog()));
            TipTools.Reset();
        }
    }

    [Fact]
    public void A_gliding_list_obeys_the_finger_and_shows_rows_that_come_while_it_rests()
    {
        var game = Open();
        var list = game.Hand.Find("List").Get<EntryList>()!;
        var content = game.Hand.Find("List/Content").Transform;
        game.Hand.Press("List/Content/GalleryRow(Clone)");
        NSpringPos.Begin(content, 0.5f, new(0, 9000, 0), NSpringTween.TweenType.EaseOut);
        game.Hand.Move(new(0, 40));
        var held = content.LocalPosition.Y;
        game.Play(0.3f);
        Assert.Equal(held, content.LocalPosition.Y, 1);
        game.Hand.Release();

        list.Clear();
        list.ResetToTop();
        game.Play(1);
        list.Add(["late"]);
        game.Play(0.1f);
        Assert.Equal("late", Assert.Single(list.boxes).baseBox?.Object.AllBelow<Label>()[0].Text);
    }

    [Fact]
    public void Escape_closes_the_newest_popup()
    {
        var game = Open();
        game.Hand.Find("Gallery").Get<WidgetGallery>()!.OpenPopup();
        game.Hand.Find("PopCrewConfirm(Clone)").Get<CrewConfirmPop>()!.ShowNotEnough(Currency.Gold, 100, null);
        game.Hand.Strike(Key.Escape);
        game.Stage.Keyboard.Press(Key.Escape, repeat: true);
        game.Play(0.1f);
        Assert.Null(game.Stage.Find("PopNotEnough(Clone)"));
        Assert.NotNull(game.Stage.Find("PopCrewConfirm(Clone)"));
        game.Hand.Strike(Key.Escape);
        Assert.Null(game.Stage.Find("PopCrewConfirm(Clone)"));
        // What it had asked about isn't done.
        Assert.False(TipTools.HasDailog());
    }

    [Fact]
    public void A_sheet_that_nobody_shows_gives_its_memory_back_and_comes_again_by_itself()
    {
        var game = Open();
        var pictures = new SkiaPictures(game.Stage.Content, 1);
        game.Stage.Interface.Pictures = pictures;
        var chest = new SceneObject("Chest", game.Hand.Find("Gallery").Transform).Add<Sprite>();
        (chest.Atlas, chest.SpriteName) = ("Chests", "s_chest_0");
        game.Stage.Interface.Refresh();
        AtlasResource.UnloadUnusedResource();
        Assert.Equal(["Chests"], pictures.LoadedSheets);

        var (held, drawn) = (pictures.Pages.Pixels, Pixels());
        chest.Object.Active = false;
        AtlasResource.UnloadUnusedResource();
        Assert.InRange(pictures.Pages.Pixels, 1, held - 500_000);
        chest.Object.Active = true;
        game.Stage.Interface.Refresh();
        Assert.Equal(held, pictures.Pages.Pixels);
        Assert.Equal(drawn, Pixels());

        byte[] Pixels() => pictures.Pages.All[chest.Image!.Page]!.Changes[0].Pixels;
    }

    [Fact]
    public void A_letter_can_be_larger_than_all_before_it()
    {
        var pictures = new SkiaPictures(Open().Stage.Content, 1);
        var digit = new List<PlacedGlyph>();
        foreach (var size in (int[])[20, 600, 1500])
        {
            var lettering = new Lettering(size);
            pictures.Set("3", lettering, digit);
            Assert.InRange(pictures.Glyph(digit[^1].Glyph, lettering, 0, default, 1)!.Value.Max.Y, size * 0.6f, size);
        }
    }

    [Theory]
    [InlineData(NSpringTween.TweenType.Linear, 0.5f, 0.5f)]
    [InlineData(NSpringTween.TweenType.EaseIn, 0.5f, 0.25f)]
    [InlineData(NSpringTween.TweenType.EaseOut, 0.5f, 0.75f)]
    [InlineData(NSpringTween.TweenType.EaseInOut, 0.25f, 0.15625f)]
    [InlineData(NSpringTween.TweenType.Spring, 0.7f, 1.1f)]
    [InlineData(NSpringTween.TweenType.Spring, 0.85f, 0.95f)]
    [InlineData(NSpringTween.TweenType.SpringBack, 0.5f, 0)]
    [InlineData(NSpringTween.TweenType.SpringBackEaseIn, 0.2f, 0.064f)]
    [InlineData(NSpringTween.TweenType.SpringBackEaseOut, 0.2f, 0.224f)]
    public void Springs_follow_their_curves(NSpringTween.TweenType type, float time, float expected)
    {
        Open();
        var it = new SceneObject("spring").Transform;
        NSpringPos.Begin(it, 1, new(1, 0, 0), type);
        Assert.Equal(expected, it.Object.Get<NSpringPos>()!.curve.At(time), 4);
    }

    [Fact]
    public void A_delay_of_nothing_costs_a_frame_and_a_fade_back_calls_nobody()
    {
        var game = Open();
        var it = new SceneObject("spring");
        var widget = it.Add<Sprite>();
        var called = 0;
        NSpringAlpha.BeginBack(it.Transform, 0.1f, 0, 0.1f, 1, 0.1f, NSpringTween.TweenType.Linear);
        game.Stage.Frame(0.05);
        Assert.Equal(1, widget.Alpha);
        game.Stage.Frame(0.05);
        Assert.Equal(0.5f, widget.Alpha, 3);
        it.Get<NSpringAlpha>()!.endCb = () => called++;
        game.Play(0.6f);
        Assert.Equal((1, 0), (widget.Alpha, called));
        // What goes there and back takes its time both ways.
        foreach (var goal in new[] { 10, 0 })
        {
            NSpringPos.Begin(it.Transform, 1, new(goal, 0, 0), NSpringTween.TweenType.Linear);
            game.Play(0.5f);
            Assert.Equal(5, it.Transform.LocalPosition.X, 1f);
            game.Play(1);
        }
        // A follower gone, the object goes too, without a word.
        var friend = new SceneObject("friend");
        NSpringPos.TempBegin(it.Transform, 1, Vector3.One, 0, () => called++, NSpringTween.TweenType.Linear, true, friend);
        friend.Destroy();
        game.Play(0.1f);
        Assert.Equal((false, 0), (it.IsAlive(), called));
    }

    [Fact]
    public void A_child_is_remembered_until_it_is_gone()
    {
        Open();
        var parent = new SceneObject("parent").Transform;
        Assert.Null(TransPool.FindChild(parent, "A/B", "test"));
        var child = new SceneObject("B", new SceneObject("A", parent).Transform);
        Assert.Same(child.Transform, TransPool.FindChild(parent, "A/B", "test"));
        child.Destroy();
        Assert.Null(TransPool.FindChild(parent, "A/B", "test"));
    }
}
