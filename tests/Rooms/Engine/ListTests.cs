/*
 * Drives scrolling lists, their bars and plain sliders with a simulated finger and mouse wheel,
 * and checks where they come to rest, what is drawn and who hears the input. A test builds its own
 * widgets, by Buttons, Sideways, the inherited helpers or its own lines, then alternates input
 * with waits, because glides, springs and layout take frames. Positions run from 0 to Range, and
 * Value is the same as a share from 0 to 1. Pointer calls take screen pixels, worked out by Pixel
 * and PixelOf.
 */
using System.Numerics;
using Tessarn.Engine.Input;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Engine.Widgets.Spare;
using Xunit;

namespace Tessarn.Tests.Rooms.Engine;

public sealed class ListTests : InterfaceTest
{
    /// <summary>
    /// The finger has already moved the list by 100 when its row is destroyed and SpringTo asks for
    /// the far end. The next 50 must still count from there, 100 + 50 = 150: a held finger outranks
    /// the glide, and the release must not revive it.
    /// </summary>
    [Fact]
    public void A_list_goes_with_the_finger_when_the_row_under_it_goes_away_and_when_it_is_sent_elsewhere()
    {
        var scroll = List();
        hand.Press("Root/List/Row2");
        hand.Move(new(0, 100));
        hand.Find("Root/List/Row2").Destroy();
        scroll.SpringTo(scroll.Range);
        hand.Move(new(0, 50));
        hand.Wait(1);
        Assert.Equal(150, scroll.Position, 0.1);
        hand.Release();
        hand.Wait(1);
        Assert.Equal(150, scroll.Position, 1);
    }

    /// <summary>
    /// The press has to end the glide for good, not only while the finger is down, so the place
    /// noted after the move must still hold a second after the release.
    /// </summary>
    [Fact]
    public void A_list_that_glides_is_caught_by_the_finger_and_can_be_sent_on()
    {
        var scroll = List();
        scroll.Position = 150;
        scroll.SpringTo(0);
        hand.Press("Root/List/Row3");
        hand.Move(new(0, 20));
        var caught = scroll.Position;
        hand.Wait(1);
        hand.Release();
        hand.Wait(1);
        Assert.Equal(caught, scroll.Position, 1);
        scroll.SpringTo(0);
        hand.Wait(2);
        Assert.Equal(0, scroll.Position);
    }

    [Fact]
    public void A_list_draws_what_is_in_view_wherever_it_has_come_to()
    {
        var scroll = List();
        foreach (var row in scroll.Transform.Children) Make<Label>("Name", default, under: row.Object).Text = "A";
        // The second number is the first of three rows that must be drawn. At 350 the frame of 300
        // reaches to 650, so rows 3, 4 and 5 are needed and row 6 is half in view. The limit of
        // five fails a list that draws all ten.
        foreach (var (position, first) in new[] { (0, 0), (350, 3), (700, 7), (100, 1) })
        {
            scroll.Position = position;
            stage.Interface.Refresh();
            // ToLocal takes the scrolling out again, so a row has the same Y at every position:
            // row 3 stands near -200, and (100 + 200) / 100 gives 3. A row has one letter, hence
            // four vertices; rounding absorbs the letter's offset.
            var places = scroll.Panel.Vertices.ToArray().Chunk(4).Select(corners => scroll.Transform.ToLocal(corners[0].Position).Y);
            var rows = places.Select(static y => (int)MathF.Round((100 - y) / 100)).ToList();
            Assert.True(Enumerable.Range(first, 3).All(rows.Contains) && rows.Count <= 5, $"At {position} there stand rows {string.Join(' ', rows)}");
        }
    }

    /// <summary>Rows with a panel of their own end with the list around them, too.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void What_a_list_has_scrolled_out_of_its_frame_leaves_the_buttons_around_it_free(bool hasOwnPanels)
    {
        Button("Above", new(0, 200));
        Button("Below", new(0, -200));
        var scroll = List();
        if (hasOwnPanels) foreach (var row in scroll.Transform.Children) row.Object.Add<Panel>();
        // Row i now stands at 100 - 100 * i + 300, which puts row 2 at 200 and row 6 at -200, just
        // where the two buttons are. Picking must skip rows outside the frame.
        scroll.Position = 300;
        hand.Tap("Root/Above");
        hand.Tap("Root/Below");
        Assert.Equal("Above press, Above release, Above click, Below press, Below release, Below click", string.Join(", ", heard));
        hand.Tap("Root/List/Row3");
    }

    /// <summary>Ten buttons with gaps between them, on a page that would use the wheel too.</summary>
    ScrollView Buttons()
    {
        // Rows 40 high at a spacing of 100 leave gaps of 60, where the pointer meets the list
        // itself and no row.
        var view = new SceneObject("List", root.Transform);
        view.Add<Panel>().ClipRegion = new(0, 0, 300, 300);
        var scroll = view.Add<ScrollView>();
        for (var i = 0; i < 10; i++)
        {
            var row = Make<Area>("Row" + i, new(0, 100 - i * 100), new(300, 40), view);
            row.Object.Add<BoxCollider>();
            row.Object.Add<EventTrigger>();
        }
        EventTrigger.Get(root).onScroll.Add(_ => heard.Add("page"));
        stage.Frame(1 / 30f);
        stage.Pointers.Hover(Pixel(0, 20));
        return scroll;
    }

    [Fact]
    public void A_list_takes_the_wheel_on_its_buttons_and_between_them_and_a_drag_there()
    {
        var scroll = Buttons();
        // Row 0 ends at 80 and row 1 begins at 20, so 50 lies in the gap and 0 in the middle of
        // row 1.
        foreach (var (y, on) in new[] { (50, "List"), (0, "Row1") })
        {
            scroll.Position = 0;
            hand.Wait(0.1);
            Assert.Equal(on, Picking.TopAt(stage, Pixel(0, y))!.Name);
            stage.Pointers.Hover(Pixel(0, y));
            stage.Pointers.Wheel(-1);
            hand.Wait(1);
            Assert.Equal(ScrollView.WheelStep, scroll.Position, 1f);
        }
        Assert.Empty(heard);
        // At 50, rows 1 and 2 leave the stretch from 30 to -30 free, so the middle of the list is
        // a gap. More than 60 of the 100 dragged must arrive.
        scroll.Position = 50;
        hand.Wait(0.1);
        hand.Drag("Root/List", new(0, 100));
        Assert.True(scroll.Position > 110, "the list doesn't follow");
    }

    [Fact]
    public void A_list_goes_no_further_than_to_its_ends_and_however_quickly_the_wheel_is_turned_each_step_counts()
    {
        var scroll = Buttons();
        stage.Pointers.Wheel(1);
        hand.Wait(0.1);
        Assert.Equal(0, scroll.Position);
        // The second turn comes 0.05 seconds after the first. It must add to where the first was
        // heading, not to the place reached so far, or the sum falls short of two steps.
        for (var i = 0; i < 2; i++)
        {
            stage.Pointers.Wheel(-1);
            hand.Wait(0.05);
        }
        hand.Wait(1);
        Assert.Equal(2 * ScrollView.WheelStep, scroll.Position, 1f);
    }

    [Fact]
    public void A_list_that_is_all_in_view_leaves_the_wheel_to_the_page()
    {
        // The three rows left reach from 120 down to -120 and fit into the frame of 300, so there
        // is nothing to scroll.
        foreach (var row in Buttons().Transform.Children.Skip(3)) row.Object.Active = false;
        stage.Pointers.Wheel(-1);
        hand.Wait(0.1);
        Assert.Equal(["page"], heard);
    }

    [Fact]
    public void A_list_is_drawn_towards_its_ends_and_springs_back()
    {
        var scroll = List();
        Assert.Equal(700, scroll.Range);
        // Also while it still glides elsewhere.
        scroll.SpringTo(300);
        hand.Wait(0.1);
        // Setting Value must also drop the glide to 300, or the list would have left 700 a second
        // later.
        scroll.Value = 1;
        hand.Wait(1);
        Assert.Equal(700, scroll.Position);
        // Scrolling moves the transform, and the clip has to move the other way inside it: their
        // sum keeps the frame's upper edge at 150.
        Assert.Equal(0, scroll.Panel.ClipMax.Y + scroll.Transform.LocalPosition.Y - 150, 0.01);
        hand.Press("Root/List/Row8");
        // Beyond its end the list yields less than the finger moves: of 200 it follows by 50 to
        // 150.
        hand.Move(new(0, 200));
        Assert.InRange(scroll.Position, 750, 850);
        hand.Release();
        hand.Wait(3);
        Assert.Equal(700, scroll.Position, 0.5);
    }

    [Fact]
    public void A_finger_that_has_come_to_rest_leaves_the_list_where_it_is()
    {
        var scroll = List();
        scroll.Value = 1;
        hand.Wait(0.1);
        hand.Press("Root/List/Row8");
        hand.Move(new(0, -300));
        // This second of rest before the release is the point: the speed of the move must have
        // died away, so the list stays at 700 - 300 = 400.
        hand.Wait(1);
        hand.Release();
        hand.Wait(1);
        Assert.Equal(400, scroll.Position, 1);
    }

    /// <summary>Twenty cells in a row, of which the canvas shows more the wider it is.</summary>
    (ScrollView List, Slider Bar) Sideways()
    {
        var view = new SceneObject("List", root.Transform);
        view.Add<Panel>().ClipRegion = new(500, 0, 1000, 300);
        // Stretch takes 1420 off the canvas width and replaces the 1000 given above: a canvas of
        // 2520 shows 1100 of the list. Twenty cells of 100 make 2000 in all, so Range is 2000 less
        // the width in view.
        view.Add(new Anchor { Side = new(-1, 0), Offset = new(20, 0), Stretch = new(1420, -1) });
        var bar = Make<Area>("Bar", new(0, -400), new(1000, 40));
        bar.Object.Add<BoxCollider>();
        var slider = bar.Object.Add<Slider>();
        slider.Thumb = Make<Area>("Thumb", default, new(10, 10), bar.Object).Transform;
        var scroll = new ScrollView { Sideways = true, Bar = slider };
        view.Add(scroll);
        var grid = new SceneObject("Grid", view.Transform).Add<Grid>();
        for (var i = 0; i < 20; i++) Make<Area>("Cell", default, new(100, 100), grid.Object);
        hand.Wait(0.1);
        return (scroll, slider);
    }

    [Fact]
    public void A_list_sideways_moves_with_its_bar_and_its_place_on_the_canvas()
    {
        var (scroll, slider) = Sideways();
        Assert.Equal((500, 1500), (scroll.Panel.ClipRegion.Z, scroll.Range));
        hand.Press("Root/List");
        hand.Move(new(-200, 0));
        Assert.Equal(200, scroll.Position, 1f);
        // The middle of the grip travels 1000 - 250 = 750, starting 125 in from the left end at
        // -500, so position 200 puts it at 100 + 125 - 500 = -275.
        Assert.Equal(200, slider.Value * 1500, 1f);
        // So does the grip.
        Assert.Equal(200 / 1500f * (1000 - 250) + 125 - 500, slider.Thumb!.LocalPosition.X, 1f);
        hand.Release();
        scroll.Value = 0;
        // The grip covers a quarter of the line. It is taken at its middle and drawn to the end.
        Assert.Equal(new(250, 10), slider.Thumb.Object.Get<Widget>()!.Size);
        stage.Pointers.Press(0, PixelOf(slider.Track!, -375));
        stage.Pointers.Move(0, PixelOf(slider.Track!, 375));
        stage.Pointers.Release(0, PixelOf(slider.Track!, 375));
        hand.Wait(0.1);
        Assert.Equal((1500, 1), (scroll.Position, slider.Value));
        // With 1100 in view only 2000 - 1100 = 900 is left to scroll, so the old position of 1500
        // must be drawn in to the new end.
        stage.Display.Resize(2520, 1080);
        hand.Wait(1);
        Assert.Equal((1100, 900), (scroll.Panel.ClipRegion.Z, scroll.Position));
        Assert.Equal(-1260 + 20, scroll.Panel.ClipMin.X + scroll.Transform.LocalPosition.X, 0.01);
    }

    /// <summary>
    /// At 4000 the list would show 2580 of its 2000 units, so the bar has no use. The bar isn't a
    /// child of the list, so hiding the list doesn't hide it by itself. The second round returns to
    /// a list that scrolls, to prove that the bar comes back.
    /// </summary>
    [Theory]
    [InlineData(2520, true, true)]
    [InlineData(4000, true, false)]
    [InlineData(2520, false, false)]
    public void A_list_s_bar_is_there_while_there_is_anything_to_scroll(int width, bool isShown, bool expected)
    {
        var (scroll, slider) = Sideways();
        foreach (var (wide, shows, bar) in new[] { (width, isShown, expected), (2520, true, true) })
        {
            stage.Display.Resize(wide, 1080);
            scroll.Object.Active = shows;
            hand.Wait(0.1);
            Assert.Equal(bar, slider.Object.Active);
        }
    }

    [Fact]
    public void However_long_a_list_is_its_grip_can_be_taken()
    {
        var slider = Sideways().Bar;
        // In proportion the grip would be 1000 * 500 / 1000500, about half a unit, so a least size
        // has to take over.
        slider.Tell(0, 1_000_000, 500);
        Assert.InRange(slider.Thumb!.Object.Get<Widget>()!.Width, 30, 100);
    }

    Vector2 PixelOf(Widget widget, float x, float y = 0)
    {
        var point = stage.Cameras[0].WorldToScreen(widget.Transform.ToWorld(new(x, y, 0)));
        return new(point.X, point.Y);
    }

    // On a line of 400, from the middle of a grip of 100.
    [Theory]
    [InlineData(false, 0), InlineData(false, -45), InlineData(false, 45)]
    [InlineData(true, 0), InlineData(true, -45), InlineData(true, 45)]
    public void A_list_s_grip_goes_with_the_finger_from_wherever_it_is_taken(bool isStanding, float at)
    {
        var bar = Make<Area>("Bar", default, isStanding ? new(40, 400) : new(400, 40));
        bar.Object.Add<BoxCollider>();
        var slider = bar.Object.Add<Slider>();
        slider.Standing = isStanding;
        // Position, range and length in view: 750 / 1500 sets the value to 0.5, and 500 / (1500 +
        // 500) of the line makes the grip 100, with 300 left to travel.
        slider.Tell(750, 1500, 500);
        stage.Pointers.Press(0, Under(0));
        var places = new List<double> { Place() };
        // Counted from the press, not from the move before: 30 / 300 adds 0.1, -30 gives 0.4 and
        // 500 stops at 1. The place taken before any move shows that a press off the middle
        // doesn't shift the grip.
        foreach (var moved in new[] { 30, -30, 0, 500 })
        {
            stage.Pointers.Move(0, Under(moved));
            places.Add(Place());
        }
        stage.Pointers.Release(0, Under(500));
        Assert.Equal([0.5, 0.6, 0.4, 0.5, 1], places);

        // A standing bar counts from its top while Y grows upwards, hence the minus.
        Vector2 Under(float moved) => isStanding ? PixelOf(bar, 0, -at - moved) : PixelOf(bar, at + moved);
        double Place()
        {
            hand.Wait(0.1);
            return Math.Round(slider.Value, 2);
        }
    }

    // On a line of 200 from the left end or from the top.
    [Theory]
    [InlineData(false, 0, 50, 0.25f)]
    [InlineData(true, 0, 50, 0.25f)]
    [InlineData(false, 3, 130, 0.5f)]
    [InlineData(false, 3, 160, 1)]
    public void A_slider_goes_where_it_is_pressed_and_with_the_finger(bool isStanding, int steps, float at, float expected)
    {
        var line = Make<Area>("Line", default, isStanding ? new(40, 200) : new(200, 40));
        line.Object.Add<BoxCollider>();
        // Three steps allow 0, 0.5 and 1: 130 / 200 = 0.65 goes to 0.5 and 160 / 200 = 0.8 to 1.
        // Without steps 50 / 200 stays 0.25.
        var slider = line.Object.Add<Slider>();
        (slider.Standing, slider.Steps, slider.Thumb) = (isStanding, steps, new SceneObject("Thumb", line.Transform).Transform);
        slider.Foreground = Make<Sprite>("Filled", default, under: line.Object);
        var told = new List<float>();
        slider.onChange.Add(() => told.Add(slider.Value));
        hand.Press("Root/Line");
        Assert.Equal(0.5f, slider.Value);
        hand.Move(isStanding ? new(0, 100 - at) : new(at - 100, 0));
        hand.Release();
        Assert.Equal((expected, expected), (MathF.Round(slider.Value, 3), MathF.Round(told[^1], 3)));
        // The wheel goes up, or to more, and back.
        foreach (var turn in new[] { 1, -1 })
        {
            // One turn up adds 0.05 to a lying slider and takes 0.05 from a standing one, whose
            // start is at the top; the turn back undoes it. With steps only the final place is
            // checked, by the thumb below.
            stage.Pointers.Wheel(turn);
            hand.Wait(0.1);
            if (steps == 0) Assert.Equal(expected + (turn > 0 ? isStanding ? -0.05f : 0.05f : 0), slider.Value, 0.001f);
        }
        Assert.Equal(slider.Value, slider.Foreground.FillAmount);
        Assert.Equal(200 * expected, isStanding ? 100 - slider.Thumb.LocalPosition.Y : 100 + slider.Thumb.LocalPosition.X, 0.1);
    }

    [Fact]
    public void Rows_make_room_for_a_text_that_has_grown_and_the_list_goes_on_to_its_end()
    {
        var view = new SceneObject("List", root.Transform);
        // The frame is low so that the rows overfill it from the start; with room to spare, Range
        // wouldn't grow by the whole new line.
        view.Add<Panel>().ClipRegion = new(0, 0, 300, 50);
        var scroll = view.Add<ScrollView>();
        var table = new SceneObject("Table", view.Transform).Add<Table>();
        var rows = Enumerable.Range(0, 3).Select(i => Make<Label>("Row" + i, default, new(125, 0), table.Object)).ToArray();
        foreach (var row in rows) (row.Fit, row.Text) = (LabelFit.Wrap, "Ahoy");
        table.Reposition();
        var (place, range) = (rows[2].Transform.LocalPosition.Y, scroll.Range);
        rows[1].Text = "Ahoy there captain";
        table.Reposition();
        Assert.Equal(place - rows[1].LineHeight, rows[2].Transform.LocalPosition.Y, 0.1f);
        Assert.Equal(range + rows[1].LineHeight, scroll.Range, 0.1f);
    }

    [Theory]
    [InlineData(0, "", "")]
    [InlineData(1, "0", "0")]
    [InlineData(3, "0 -1 -2", "0 -1 -2")]
    [InlineData(20, "0 -1 -2 -3 -4", "-15 -16 -17 -18 -19")]
    public void A_wrap_list_goes_to_its_end_with_the_rows_it_has(int count, string atStart, string atEnd)
    {
        var view = new SceneObject("List", root.Transform);
        view.Add<Panel>().ClipRegion = new(0, 0, 300, 300);
        var scroll = view.Add<ScrollView>();
        var content = new SceneObject("Content", view.Transform);
        for (var i = 0; i < 5; i++) Make<Area>("Row", default, under: content);
        var shown = new Dictionary<Transform, int>();
        var list = content.Add<WrapList>();
        // Keeps the index a row was last filled with. A row hidden later keeps its old entry,
        // which is why Shown asks for Active. Indexes run down from 0, so the last of 20 is -19.
        list.OnFill = (row, _, index) => shown[row] = index;
        list.Count = count;
        list.Refresh();
        Assert.Equal(atStart, Shown());
        // Goes in tenths with frames between, so that the five rows are refilled on the way.
        for (var i = 0; i <= 10; i++) { scroll.Value = i / 10f; hand.Wait(0.1); }
        Assert.Equal(atEnd, Shown());

        string Shown() => string.Join(' ', shown.Where(static s => s.Key.Object.Active).Select(static s => s.Value).OrderDescending());
    }
}
