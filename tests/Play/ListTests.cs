using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Input;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Drag;
using Tessarn.Game.Ui.Tweens;
using Xunit;

namespace Tessarn.Tests.Play;

/// <summary>Lists of any length, under a finger, a wheel and a bar.</summary>
public sealed class ListTests : GalleryTest
{
    [Fact]
    public void Entries_come_and_go_anywhere_and_each_stands_where_it_belongs()
    {
        var game = Open();
        var list = game.Hand.Find("List").Get<EntryList>()!;
        // Texts are rows of 92, numbers larger ones of another template. How a fraction is shown nobody has said.
        list.Show<int>("Kit/Row", 200, static (row, number) => row.Child<Label>("LabelName").Text = "Number " + number);
        list.Fill(["a", 1, 2.5, "b", "c"]);
        Assert.Equal("a 0, Number 1 92, b 292, c 384", Shown());
        Assert.Contains("Double", Assert.Single(game.Faults), StringComparison.Ordinal);
        game.Faults.Clear();
        Becomes(() => list.Insert(2, 1), "a 0, Number 2 92, Number 1 292, b 492, c 584");
        Becomes(() => list.Remove(0, 1), "Number 2 0, Number 1 200, b 400, c 492");
        Becomes(() => list.Insert("d", 99), "Number 2 0, Number 1 200, b 400, c 492, d 584");
        Becomes(() => list.Replace(list.IndexOf("b"), 3), "Number 2 0, Number 1 200, Number 3 400, c 600, d 692");
        Becomes(() => list.Replace(1, "B"), "Number 2 0, B 200, Number 3 292, c 492, d 584");
        // What an entry says may change while it stands there.
        list.Show<int[]>("Kit/GalleryRow", 92, static (row, count) => row.Child<Label>("Label").Text = $"{count[0]} seats");
        var seats = new[] { 3 };
        list.Fill([seats, "a"]);
        Assert.Equal("3 seats 0, a 92", Shown());
        seats[0] = 2;
        list.Redraw(0);
        Assert.Equal("2 seats 0, a 92", Shown());
        Assert.Equal("2 seats 0, a 92", Shown());

        void Becomes(Action change, string shown)
        {
            change();
            Assert.Equal(shown, Shown());
        }

        // Each row with the place where it begins.
        string Shown()
        {
            game.Play(0.1f);
            var rows = InView(list);
            // What is no longer in the list lies aside.
            Assert.Equal(rows.Count, list.target!.Children.Count(static row => row.LocalPosition.Y < 1000));
            return string.Join(", ", rows.Select(static row => FormattableString.Invariant($"{TextOf(row)} {TopOf(row)}")));
        }

        static float TopOf(EntryRow row) => -row.baseBox!.Transform.LocalPosition.Y - row.height / 2f;
    }

    static List<EntryRow> InView(EntryList list) => list.boxes.FindAll(static row => row.baseBox != null);
    static string TextOf(EntryRow row) => row.baseBox!.Object.AllBelow<Label>()[0].Text;

    [Fact]
    public void Whoever_reads_keeps_his_place_while_the_list_changes()
    {
        var game = Open();
        var list = game.Hand.Find("List").Get<EntryList>()!;
        list.Show<int>("Kit/Row", 200, static (row, number) => row.Child<Label>("LabelName").Text = "Number " + number);
        list.Fill(Enumerable.Range(0, 100).Cast<object>());
        list.JumpTo(50);
        game.Play(0.1f);
        Assert.Equal("Number 50", Middle());
        // What goes above it moves nothing.
        list.Remove(0, 5);
        game.Play(0.1f);
        Assert.Equal("Number 50", Middle());
        Assert.Equal(["Number 48", "Number 49", "Number 50", "Number 51", "Number 52"], InView(list).Select(TextOf));
        // Whoever stands where there is nothing any more looks at the end of what is left.
        foreach (var left in new[] { 20, 9 })
        {
            list.JumpToEnd();
            game.Play(0.1f);
            list.Remove(left, 1000);
            game.Play(0.1f);
            Assert.Equal((left, list.BottomY), (list.boxes.FindLastIndex(static row => row.baseBox != null) + 1, list.target!.LocalPosition.Y));
        }

        string Middle() => TextOf(InView(list).MinBy(static row => MathF.Abs(row.baseBox!.Transform.Position.Y))!);
    }

    [Fact]
    public void A_drag_that_begins_on_a_button_in_a_list_scrolls_and_presses_nothing()
    {
        const string Row = "List/Content/GalleryRow(Clone)";
        var game = Open();
        var acted = 0;
        var content = game.Hand.Find("List/Content").Transform;
        // A row that shows something else does that alone.
        var (panel, button) = (game.Hand.Find("Gallery").Get<WidgetGallery>()!, EventTrigger.Get(game.Hand.Find(Row)));
        foreach (var what in new[] { 10, 1 }) panel.BtnBindChangeEvent(button, () => acted += what);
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
    }

    [Fact]
    public void The_wheel_and_the_bar_lead_through_the_whole_list()
    {
        var game = Open();
        var list = game.Hand.Find("List").Get<EntryList>()!;
        var content = game.Hand.Find("List/Content").Transform;
        // The wheel leads down to what comes later, as in every list, and up again.
        game.Stage.Pointers.Hover(Picking.PlaceOf(list.Object)!.Value);
        foreach (var (step, isLater) in new[] { (-1, true), (1, false) })
        {
            // However quickly it is turned, each step counts.
            for (var i = 0; i < 3; i++)
            {
                game.Stage.Pointers.Wheel(step);
                game.Play(0.05f);
            }
            game.Play(1);
            Assert.Equal(list.TopY + (isLater ? 3 * ScrollView.WheelStep : 0), content.LocalPosition.Y, 1f);
        }
        // The bar beside it stands for the whole list.
        list.bar!.Value = 0.75f;
        game.Play(0.1f);
        Assert.Contains("Signal 7500", list.boxes.Where(static row => row.baseBox != null).Select(static row => row.baseMsg));
        // Whoever is led to the first or the last place finds the list full.
        foreach (var index in new[] { 0, 9_999 })
        {
            list.JumpTo(index);
            game.Play(0.1f);
            Assert.NotNull(list.boxes[index].baseBox);
            Assert.True(InView(list).Count >= 10);
            Assert.Equal(index == 0 ? 0 : 1, list.bar.Value);
        }
    }

    [Fact]
    public void A_row_can_be_pulled_again_and_again()
    {
        var game = Open();
        var list = game.Hand.Find("List").Get<EntryList>()!;
        var content = game.Hand.Find("List/Content").Transform;
        list.bar!.Value = 0.75f;
        game.Play(0.1f);
        var seventh = list.boxes.Where(static row => row.baseBox != null).ElementAt(6).baseBox!.Object;
        foreach (var _ in "12")
        {
            var start = content.LocalPosition.Y;
            game.Hand.Drag(seventh, new(0, 60));
            game.Play(1);
            Assert.InRange(content.LocalPosition.Y, start + 50, start + 200);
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
            () => panel.BtnBindScrollItemEvent(button, Color.Black, null),
            () => panel.BtnBindChangeEvent(button, null, change: "_light"),
            () => panel.BtnBindScrollItemEvent(button, mark.Transform, null),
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
}
