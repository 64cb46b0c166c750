/*
 * Checks the widgets that place or size others: Anchor and Cover follow the canvas, Table and Grid
 * arrange their children. The canvas test resizes the window and lets time pass before it
 * measures. The others add children, call Reposition, and then read the children's local
 * positions, in several cases with ContentSize too.
 */
using System.Numerics;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Xunit;

namespace Tessarn.Tests.Rooms.Engine;

public sealed class LayoutTests : InterfaceTest
{
    [Theory]
    [InlineData(1280, 720, 1920, 1080)]
    [InlineData(2000, 1000, 2160, 1080)]
    [InlineData(1000, 1000, 1920, 1920)]
    public void What_follows_the_canvas_fits_a_window_of_any_shape(int width, int height, float canvasWidth, float canvasHeight)
    {
        // The canvas takes the window's shape and grows beyond 1920 by 1080 on one side as needed:
        // 2000 by 1000 gives 1080 * 2 = 2160 in width, and a square window gives 1920 both ways.
        var corner = Make<Area>("Corner", default, new(50, 50));
        corner.Object.Add(new Anchor { Side = new(-1, 1), Offset = new(30, -30) });
        var bar = Make<Area>("Bar", default, new(100, 80));
        // The bar becomes 20 narrower than the canvas, while the negative value leaves its height
        // at 80.
        bar.Object.Add(new Anchor { Side = new(0, -1), Stretch = new(20, -1) });
        var backdrop = Make<Area>("Backdrop", default, new(1920, 1080));
        backdrop.Object.Add<Cover>();
        stage.Display.Resize(width, height);
        hand.Wait(0.1);
        // Positions count from the middle of the canvas: at 2160 by 1080 the corner stands at
        // (-1050, 510).
        Assert.Equal(new(30 - canvasWidth / 2, canvasHeight / 2 - 30, 0), corner.Transform.LocalPosition);
        Assert.Equal(new(canvasWidth - 20, 80), bar.Size);
        // The backdrop must keep 16:9 while it covers the canvas, so on a square one it has to be
        // wider than 1920.
        Assert.True(backdrop.Width >= canvasWidth && backdrop.Height >= canvasHeight);
        Assert.Equal(16 / 9f, backdrop.Width / backdrop.Height, 1e-4f);
        // The camera shows it there: 30 units from the upper left corner.
        var (shown, inset) = (stage.Cameras[0].WorldToScreen(corner.Transform.Position), 30 * width / canvasWidth);
        // Screen heights count from the bottom, hence height - inset. The deviations in both
        // directions together must stay below 0.1, since floats seldom match exactly.
        Assert.Equal((inset, height - inset), (shown.X, shown.Y), (a, b) => MathF.Abs(a.Item1 - b.Item1) + MathF.Abs(a.Item2 - b.Item2) < 0.1f);
    }

    [Fact]
    public void Layouts_leave_out_what_is_hidden_or_gone()
    {
        var table = new SceneObject("Table", root.Transform).Add<Table>();
        // The rows are 20, 30, 40 and 50 high. Only the first and last count: their middles lie at
        // -10 and -20 - 25 = -45, and together they are 70 high.
        var rows = Enumerable.Range(0, 4).Select(i => Make<Area>("Row" + i, default, new(100, 20 + i * 10), table.Object)).ToArray();
        rows[1].Object.Active = false;
        rows[2].Object.Destroy();
        // So it is with what is hidden within a row.
        Make<Area>("Menu", default, new(100, 500), rows[3].Object).Object.Active = false;
        // No time passes after Destroy, so the table must leave the row out at once.
        table.Reposition();
        Assert.Equal(-10, rows[0].Transform.LocalPosition.Y);
        Assert.Equal(-45, rows[3].Transform.LocalPosition.Y);
        Assert.Equal(70, table.ContentSize.Y);
    }

    [Theory]
    [InlineData(0, "55,-22 135,-22 35,-61 155,-61")]
    [InlineData(1, "-145,-22 -25,-22 -125,-61 -45,-61")]
    public void A_table_lines_up_what_stands_below_and_beside_one_another(float side, string places)
    {
        // Padding goes on both sides of a cell: the columns are 100 + 10 and 80 + 10 wide, the
        // rows 40 + 4 and 30 + 4 high, which makes 200 by 78. With Side 0 the second cell's middle
        // is 110 + 5 + 20 = 135. With Side 1 the table ends at its origin and cells keep to the
        // right of their columns.
        var table = new SceneObject("Table", root.Transform).Add<Table>();
        (table.Columns, table.Padding, table.Side) = (2, new(5, 2), side);
        foreach (var size in new Vector2[] { new(100, 20), new(40, 40), new(60, 20), new(80, 30) }) Make<Area>("Cell", default, size, table.Object);
        table.Reposition();
        Assert.Equal(places, string.Join(' ', table.Transform.Children.Select(static cell => $"{cell.LocalPosition.X},{cell.LocalPosition.Y}")));
        Assert.Equal(new(200, 78), table.ContentSize);
    }

    [Fact]
    public void What_is_ranked_stands_in_its_order_and_equals_stay_as_they_were()
    {
        var grid = new SceneObject("Grid", root.Transform).Add<Grid>();
        foreach (var name in new[] { "1 a", "3 a", "2 a", "3 b" }) Make<Area>(name, default, under: grid.Object);
        // The operands are swapped to put the highest first. Both threes compare as equal, so the
        // sort must be a stable one, which List.Sort is not.
        grid.Sorting = static (a, b) => b.Name[0].CompareTo(a.Name[0]);
        grid.Reposition();
        Assert.Equal(["3 a", "3 b", "2 a", "1 a"], grid.Transform.Children.OrderBy(static cell => cell.LocalPosition.X).Select(static cell => cell.Name));
    }

    [Theory]
    [InlineData(0, false, false, "0,0 100,0 200,0 300,0 400,0", 500, 50)]
    [InlineData(0, true, false, "0,0 0,-50 0,-100 0,-150 0,-200", 100, 250)]
    [InlineData(2, false, false, "0,0 100,0 0,-50 100,-50 0,-100", 200, 150)]
    [InlineData(2, true, false, "0,0 0,-50 100,0 100,-50 200,0", 300, 100)]
    [InlineData(3, false, true, "-100,25 0,25 100,25 -100,-25 0,-25", 300, 100)]
    public void A_grid_fills_line_after_line(int perLine, bool isVertical, bool isCentered, string places, float width, float height)
    {
        // A limit of 0 means one endless line. Vertical fills downwards first, so five cells at
        // two per line need three columns. Centered moves the block as a whole: the short second
        // line still starts at -100.
        var grid = new SceneObject("Grid", root.Transform).Add<Grid>();
        (grid.CellHeight, grid.MaxPerLine, grid.Vertical, grid.Centered) = (50, perLine, isVertical, isCentered);
        for (var i = 0; i < 5; i++) Make<Area>("Cell", default, under: grid.Object);
        grid.Reposition();
        Assert.Equal(places, string.Join(' ', grid.Transform.Children.Select(static cell => $"{cell.LocalPosition.X},{cell.LocalPosition.Y}")));
        Assert.Equal(new(width, height), grid.ContentSize);
    }

    [Theory]
    [InlineData("Opens in:", true)]
    [InlineData("يُفتح خلال:", false)]
    public void A_line_of_words_is_read_in_their_own_direction(string words, bool fromTheLeft)
    {
        var table = new SceneObject("Table", root.Transform).Add<Table>();
        table.Columns = 2;
        var first = Make<Label>("Words", default, new(100, 40), table.Object);
        first.Text = words;
        var second = Make<Label>("Time", default, new(100, 40), table.Object);
        // A digit says nothing about direction, so the words beside it have to decide for the row.
        second.Text = "3";
        table.Reposition();
        // Only the order of the two is compared, so the test holds wherever the table puts its
        // edge.
        Assert.Equal(fromTheLeft, first.Transform.LocalPosition.X < second.Transform.LocalPosition.X);
    }
}
