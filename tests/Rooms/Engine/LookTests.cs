/*
 * Checks what widgets put into the vertices of their panels: colours, edges, picture shares and
 * runs, and that a change is redrawn while an unchanged frame costs nothing. Most tests define
 * small pictures with Draw, build widgets under root, and read the result through Drawn or, after
 * Interface.Refresh, from the Panel itself. Vertices come in fours, one group for each quad. A
 * widget's drawing is kept until its Version changes, so several tests change something after a
 * first drawing rather than before it.
 */
using System.Numerics;
using System.Reflection;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui;
using Xunit;

namespace Tessarn.Tests.Rooms.Engine;

public sealed class LookTests : InterfaceTest
{
    [Fact]
    public void What_is_hidden_is_gone_from_the_next_picture_though_the_pointer_looked_first()
    {
        var hidden = Make<Label>("Hidden", default);
        hidden.Text = "Ahoy";
        stage.Interface.Refresh();
        Assert.True(root.Get<Panel>()!.Count > 0);
        hidden.Object.Active = false;
        // Has to stand between the change and the Refresh: if this look used up the notice of the
        // change, the Refresh would keep the old vertices.
        Picking.TopAt(stage, default);
        stage.Interface.Refresh();
        Assert.Equal(0, root.Get<Panel>()!.Count);
    }

    [Fact]
    public void A_frame_without_changes_allocates_nothing()
    {
        for (var i = 0; i < 200; i++) Make<Label>("Label", new(0, i)).Text = "Text " + i;
        // Warms up first, so that building the labels and growing the buffers isn't counted.
        // Afterwards neither memory nor the panel's Version may move in 50 frames.
        for (var i = 0; i < 3; i++) { stage.Frame(0.01); stage.Interface.Refresh(); }
        var version = root.Get<Panel>()!.Version;
        Assert.Equal(0, Allocations.Of(() => { for (var i = 0; i < 50; i++) { stage.Frame(0.01); stage.Interface.Refresh(); } }));
        Assert.Equal(version, root.Get<Panel>()!.Version);
    }

    [Fact]
    public void Alpha_goes_down_the_tree_and_through_panels()
    {
        var outer = Make<Area>("Outer", default);
        outer.Alpha = 0.5f;
        var inner = new SceneObject("Inner", outer.Transform);
        inner.Add<Panel>().Alpha = 0.5f;
        Make<Label>("Label", default, under: inner).Text = "A";
        stage.Interface.Refresh();
        // The top byte is alpha: 0.5 * 0.5 * 255 = 63.75, so 63 or 64 by rounding. Halving the
        // root's panel as well gives 31.9, though the label and its own panel weren't touched.
        Assert.InRange(inner.Get<Panel>()!.Vertices[0].Color >> 24, 63u, 64u);
        root.Get<Panel>()!.Alpha = 0.5f;
        stage.Interface.Refresh();
        Assert.InRange(inner.Get<Panel>()!.Vertices[0].Color >> 24, 31u, 32u);
        outer.Object.Active = false;
        stage.Interface.Refresh();
        Assert.DoesNotContain(inner.Get<Panel>(), stage.Interface.Panels);
    }

    [Fact]
    public void Sparks_fade_and_fly_anew_when_they_are_shown()
    {
        Draw("""<g id="dot" width="8" height="8"/>""");
        var sparks = Make<Sparks>("Sparks", default);
        sparks.Count = 10;
        // Goes round twice, once for each character. The waits add up: 0.4 seconds after they
        // appear at least half of the sparks are there, at 1.0 none. The second round shows that
        // switching the object off and on starts them again.
        foreach (var _ in "12")
        {
            Assert.InRange(After(0.4), 5, 10);
            Assert.Equal(0, After(0.6));
            sparks.Object.Active = false;
            sparks.Object.Active = true;
        }

        int After(double seconds)
        {
            hand.Wait(seconds);
            stage.Interface.Refresh();
            return root.Get<Panel>()!.Count / 4;
        }
    }

    [Fact]
    public void What_is_changed_looks_as_if_it_had_been_made_so()
    {
        Draw("""<g id="dot" width="8" height="8"/><g id="white" width="8" height="8"/><g id="box" width="20" height="20" data-slice="2,2,2,2"/>""");
        Action<Widget>[] all =
        [
            static w => w.Color = Color.Black, static w => w.Alpha = 0.5f, static w => w.Size = new(30), static w => w.Pivot = default,
            static w => w.Enabled = false, static w => w.Object.Active = false,
            static w => w.Transform.LocalPosition = new(9, 9, 0), static w => w.Transform.LocalScale = new(2),
        ];
        // The shared changes fit in here because an Action that takes any Widget also serves as an
        // Action for a Sprite or a Label.
        Try<Sprite>(Dot,
        [
            .. all, static s => s.SpriteName = "box", static s => s.Grey = true, static s => s.FlipX = true, static s => s.FlipY = true,
            static s => s.Mode = SpriteMode.Tiled, static s => s.GradientTop = Color.Black, static s => s.GradientBottom = Color.Black,
            static s => s.MakePixelPerfect(), static s => s.Blurs = true,
        ]);
        Try<Label>(Word,
        [
            .. all, static l => l.Text = "Belay", static l => l.Align = Align.Right, static l => l.Style = TextStyle.Title,
            static l => l.GradientTop = Color.Black, static l => l.Marked = (1, 2), static l => l.Outline = 2, static l => l.FontSize = 10,
        ]);

        Sprite Dot()
        {
            var dot = Make<Sprite>("Dot", default);
            dot.SpriteName = "dot";
            return dot;
        }

        Label Word()
        {
            var word = Make<Label>("Word", default);
            (word.Fit, word.Text) = (LabelFit.Shrink, "Ahoy");
            return word;
        }

        // Takes three pictures for each change: before it, after it, and of a new widget that had
        // the change before it was first drawn. The first two must differ, or the change wasn't
        // redrawn; the last two must agree, or something of the old look was left behind. A change
        // added to the lists must therefore be visible.
        void Try<T>(Func<T> make, Action<T>[] changes) where T : Widget
        {
            for (var i = 0; i < changes.Length; i++)
            {
                var it = make();
                var before = Picture();
                changes[i](it);
                var after = Picture();
                // Destroyed at once, since a widget still waiting for its end would be in the next
                // picture too.
                it.Object.DestroyNow();
                changes[i](it = make());
                var madeSo = Picture();
                Assert.False(before.SequenceEqual(after), $"Change {i} of a {typeof(T).Name} isn't seen");
                Assert.True(after.SequenceEqual(madeSo), $"Change {i} of a {typeof(T).Name} looks otherwise when it is made so");
                it.Object.DestroyNow();
            }
        }
        UiVertex[] Picture()
        {
            // What has grown is drawn finely once it rests.
            Drawn();
            return Drawn();
        }
    }

    /// <summary>What a widget draws is kept until it says that it has changed: <c>Widget.Set</c>.</summary>
    [Fact]
    public void Each_property_of_a_widget_tells_that_it_is_drawn_otherwise_now()
    {
        const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly;
        // Found by its name and not public, so renaming Version in Widget breaks this test at run
        // time, not when it is built.
        var version = typeof(Widget).GetProperty("Version", BindingFlags.Instance | BindingFlags.NonPublic)!;
        foreach (var type in typeof(Widget).Assembly.GetTypes().Concat(typeof(ClanFlag).Assembly.GetTypes()))
        {
            if (type.IsAbstract || !type.IsSubclassOf(typeof(Widget))) continue;
            // Needs a constructor without parameters on every widget that isn't abstract.
            var widget = root.Add((Component)Activator.CreateInstance(type)!);
            foreach (var property in type.GetProperties(Own).Where(static it => it.SetMethod is { IsPublic: true }))
            {
                var before = version.GetValue(widget);
                property.SetValue(widget, Other(property.PropertyType, property.GetValue(widget)));
                // Equals compares the boxed values; == would compare the boxes and always find
                // them different.
                Assert.True(!Equals(before, version.GetValue(widget)), $"{type.Name}.{property.Name} is drawn only when something else changes");
            }
        }

        // Gives a value other than the present one, so that a setter that ignores equal values
        // still has to tell. Null and types without an arm of their own end in the last one, which
        // makes a new instance; a string that starts as null would fail there, having no
        // constructor without parameters. A property of a new kind may need its own arm.
        static object? Other(Type type, object? value) => value switch
        {
            string text => text + "x",
            bool isSet => !isSet,
            int number => number + 1,
            float number => number + 1,
            Vector2 place => place + Vector2.One,
            Color => Color.Black,
            Gradient => new Gradient(),
            Enum choice => Enum.ToObject(type, Convert.ToInt32(choice) + 1),
            (int start, int end) => (start, end + 1),
            _ => Activator.CreateInstance(Nullable.GetUnderlyingType(type) ?? type, type == typeof(RenderTarget) ? [8, 8] : []),
        };
    }

    // Left, lower, right and upper end of what is filled. A disc begins at twelve o'clock.
    [Theory]
    [InlineData(0.25f, "0 0 25 100")]
    [InlineData(0.25f, "75 0 100 100", FillKind.Horizontal, true)]
    [InlineData(0.25f, "0 0 100 25", FillKind.Vertical)]
    [InlineData(0.25f, "0 75 100 100", FillKind.Vertical, true)]
    [InlineData(0.25f, "50 50 100 100", FillKind.Radial)]
    [InlineData(0.25f, "0 50 50 100", FillKind.Radial, true)]
    [InlineData(0.3f, "50 34 100 100", FillKind.Radial)]
    [InlineData(0.7f, "0 0 70 100", FillKind.Horizontal, false, 4)]
    [InlineData(1.5f, "0 0 100 100")]
    [InlineData(0, "")]
    public void A_bar_shows_as_much_as_it_is_told(float value, string filled, FillKind kind = default, bool isFromEnd = false, int parts = 0)
    {
        Draw("""<g id="dot" width="8" height="8"/>""");
        var sprite = Make<Sprite>("Bar", default);
        (sprite.SpriteName, sprite.Pivot, sprite.Fill, sprite.FillFromEnd) = ("dot", default, kind, isFromEnd);
        (sprite.IsSimpleFill, sprite.TiledX, sprite.FillColor) = (parts > 0, parts, Color.Black);
        // Starts at 0.9, so that the value set next must replace one already passed on to the
        // sprite. Values above 1 count as full: 1.5 fills all 100.
        var bar = new ProgressBar { Foreground = sprite, Value = 0.9f };
        sprite.Object.Add(bar);
        bar.Value = value;

        // The pivot at the lower left makes places run from 0 to 100. For a disc at 0.3 the hand
        // stands at 108 degrees, 18 past three o'clock, and meets the right edge 50 * tan 18 = 16
        // below the middle: hence 34.
        var drawn = Drawn();
        // What is missing shows too where there are parts.
        Assert.Equal(parts > 0, drawn.Any(static corner => corner.Color == Quads.Pack(Color.Black) && Place(corner).X > 99));
        // White corners are the filled part, and their outermost places give its edges. With
        // parts, 0.7 still ends at 70 and isn't rounded to a whole part.
        Assert.Equal(filled, Edges(drawn.Where(static corner => corner.Color == uint.MaxValue).Select(Place).ToList()));

        static string Edges(List<Vector2> corners)
        {
            if (corners.Count == 0) return "";
            var (low, high) = (corners.Aggregate(Vector2.Min), corners.Aggregate(Vector2.Max));
            return FormattableString.Invariant($"{low.X:0} {low.Y:0} {high.X:0} {high.Y:0}");
        }
    }

    // A bubble whose tail takes 8 units of its left edge.
    [Theory]
    [InlineData(false, "0 8 98 100")]
    [InlineData(true, "0 2 92 100")]
    public void The_edges_of_a_stretched_picture_keep_their_measure_when_it_is_flipped(bool isFlipped, string edges)
    {
        Draw("""<g id="bubble" width="20" height="20" data-slice="8,2,2,2"/>""");
        var sprite = Make<Sprite>("Bubble", default, new(100, 20));
        (sprite.SpriteName, sprite.FlipX, sprite.Pivot) = ("bubble", isFlipped, default);
        // Neighbouring pieces share their edges, so Distinct leaves four columns. The tail keeps 8
        // and the right edge 2, giving 0, 8, 98 and 100; flipped, these become 100 - 98 = 2 and
        // 100 - 8 = 92.
        Assert.Equal(edges, string.Join(' ', Drawn().Select(static corner => (int)MathF.Round(Place(corner).X)).Distinct().Order()));
    }

    [Fact]
    public void What_is_locked_is_grey_and_nothing_beside_it()
    {
        Draw("""<g id="dot" width="8" height="8"/>""");
        foreach (var isLocked in new[] { false, true, false })
        {
            var sprite = Make<Sprite>("Dot", default);
            (sprite.SpriteName, sprite.Grey) = ("dot", isLocked);
        }
        stage.Interface.Refresh();
        // Grey belongs to a run, not to a vertex, so the panel must begin a new run before and
        // after the locked sprite, in drawing order.
        Assert.Equal([false, true, false], root.Get<Panel>()!.Runs.ToArray().Select(static run => run.Grey));
    }

    [Fact]
    public void A_pattern_is_repeated_in_its_own_size_and_cut_at_the_end()
    {
        Draw("""<g id="dot" width="8" height="8"/>""");
        // In 20 by 12 a picture of 8 fits as columns of 8, 8 and 4 and rows of 8 and 4, six pieces
        // in all.
        var sprite = Make<Sprite>("Pattern", default, new(20, 12));
        (sprite.SpriteName, sprite.Mode, sprite.Pivot) = ("dot", SpriteMode.Tiled, default);
        // Where each stands, its size, and how much of the picture it shows.
        var pictures = Drawn().Chunk(4).Select(static corners =>
            (At: Place(corners[0]), Size: Place(corners[2]) - Place(corners[0]), Share: corners[2].Uv - corners[0].Uv)).ToList();
        Assert.Equal(["0 0 8 8", "8 0 8 8", "16 0 4 8", "0 8 8 4", "8 8 8 4", "16 8 4 4"],
            pictures.Select(static one => FormattableString.Invariant($"{one.At.X:0} {one.At.Y:0} {one.Size.X:0} {one.Size.Y:0}")));
        // A cut piece must show less of the picture, not squeeze all of it: the one of 4 by 4
        // spans half the texture each way, and 0.5 * 8 = 4. Y is negated because the two run in
        // opposite directions.
        Assert.All(pictures, static one => Assert.InRange(Vector2.Distance(one.Size * new Vector2(1, -1), one.Share * 8), 0, 0.01f));
    }
}
