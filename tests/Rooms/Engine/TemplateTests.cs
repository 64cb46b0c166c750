using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Timing;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui.Popups;
using Xunit;

namespace Tessarn.Tests.Rooms.Engine;

public sealed class TemplateTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory().FullName;

    public void Dispose() => Directory.Delete(folder, true);

    [Fact]
    public void A_field_may_refer_to_what_stands_later_or_around()
    {
        File.WriteAllText(Path.Combine(folder, "Part.xml"), """<object><object name="Inner"><Slider thumb="#/Mark"/><TextInput hint="#/"/></object><object name="Mark"/></object>""");
        File.WriteAllText(Path.Combine(folder, "Whole.xml"), """
            <object>
              <object name="First"><Slider thumb="#/Second/Child"/></object>
              <object name="Second"><object name="Child"/></object>
              <include template="Part" name="Third" Inner.thumb="#/First"/>
            </object>
            """);
        var content = new Content(folder) { OnProblem = problem => Assert.Fail(problem.ToString()) };
        _ = new Stage(Clock.Driven(), content);

        var whole = content.Instantiate("Whole", null)!.Transform;

        Assert.Same(whole.Find("Second/Child"), whole.Find("First")!.Object.Get<Slider>()!.Thumb);
        // A part's own references stay inside it, and what is said around the part wins.
        var inner = whole.Find("Third/Inner")!.Object;
        Assert.Same(whole.Find("Third"), inner.Get<TextInput>()!.Hint);
        Assert.Same(whole.Find("First"), inner.Get<Slider>()!.Thumb);
    }

    [Theory]
    [InlineData("""<object name="Row"><sprite name="SpriteBg"/></object><label name="labelWarn"/>""", "", null)]
    [InlineData("""<sprite name="SpriteBg"/><label name="LabelWarn"/><label name="Other"/>""", "labelWarn=\"#Other\"", null)]
    [InlineData("""<sprite name="SpriteBg"/><label name="LabelWarm"/>""", "", "Tip.xml:1: WarnTipModule.labelWarn is nowhere below Tip(Clone)")]
    [InlineData("""<sprite name="SpriteBg"/><label name="LabelWarn"/><object name="Row"><label name="LabelWarn"/></object>""", "", "Tip.xml:1: WarnTipModule.labelWarn is Tip(Clone)/LabelWarn or Tip(Clone)/Row/LabelWarn")]
    [InlineData("""<sprite name="SpriteBg"/>\n<sprite name="LabelWarn"/>""", "", "Tip.xml:2: Tip(Clone)/LabelWarn has no Label")]
    public void A_field_that_is_always_there_finds_its_widget_by_name(string children, string attributes, string? problem)
    {
        ComponentTypes.Register(typeof(WarnTipModule).Assembly);
        File.WriteAllText(Path.Combine(folder, "Tip.xml"), $"<object><WarnTipModule {attributes}/>{children.Replace("\\n", "\n")}</object>");
        var problems = new List<string>();
        var content = new Content(folder) { OnProblem = fault => problems.Add(fault.ToString()) };
        _ = new Stage(Clock.Driven(), content);

        var tip = content.Instantiate("Tip", null)!.Get<WarnTipModule>()!;

        Assert.Equal(problem == null ? [] : [problem], problems);
        Assert.Equal(attributes == "" ? "labelwarn" : "other", tip.labelWarn.Name.ToLowerInvariant());
        tip.Show("A screen with a fault works as far as it can");
    }

    [Fact]
    public void A_component_that_code_adds_finds_its_widgets_too()
    {
        var problems = new List<string>();
        _ = new Stage(Clock.Driven(), new Content(folder) { OnProblem = fault => problems.Add(fault.ToString()) });
        var (whole, bare) = (new SceneObject("Whole"), new SceneObject("Bare"));
        var label = new SceneObject("LabelWarn", whole.Transform).Add<Label>();
        new SceneObject("SpriteBg", whole.Transform).Add<Sprite>();

        Assert.Same(label, whole.Add<WarnTipModule>().labelWarn);
        Assert.Empty(problems);
        bare.Add<WarnTipModule>();
        Assert.Contains("WarnTipModule.labelWarn is nowhere below Bare", string.Join('\n', problems));
    }

    [Fact]
    public void An_object_stands_as_its_template_says()
    {
        File.WriteAllText(Path.Combine(folder, "Mark.xml"), """<object pos="3,-4" rot="90" scale="2"><object name="Inner" active="false" pos="1,2,3" rot="0,180,0" scale="2,3"><Slider steps="5" value="0.3"/></object></object>""");
        var content = new Content(folder) { OnProblem = problem => Assert.Fail(problem.ToString()) };
        _ = new Stage(Clock.Driven(), content);

        var mark = content.Instantiate("Mark", null)!.Transform;
        var inner = mark.Find("Inner")!;

        Assert.Equal((true, new(3, -4, 0), new(2, 2, 2)), (mark.Object.Active, mark.LocalPosition, mark.LocalScale));
        Assert.Equal((false, new(1, 2, 3), new(2, 3, 1)), (inner.Object.Active, inner.LocalPosition, inner.LocalScale));
        // As if code had set it: in one of the places where the grip can stand.
        Assert.Equal(0.25f, inner.Object.Get<Slider>()!.Value);
        Assert.Equal((90, 180), (MathF.Round(mark.LocalEulerAngles.Z), MathF.Round(MathF.Abs(inner.LocalEulerAngles.Y))));
    }

    // The rest of the screen stands all the same.
    [Theory]
    [InlineData("""<include template="Gone"/>""", "there is no template 'Gone'")]
    [InlineData("<Slide/>", "there is no component 'Slide'")]
    [InlineData("""<sprite name="Row"><Label/></sprite>""", "'Row' shows only the first of its widgets")]
    [InlineData("""<object name="Row" wide="1"/>""", "'Row' has no field 'wide'")]
    [InlineData("""<object name="Row" Gone.pos="1,2"/>""", "'Row' has no child 'Gone'")]
    public void A_fault_in_a_template_is_told_with_its_line(string line, string problem)
    {
        File.WriteAllText(Path.Combine(folder, "Page.xml"), $"<object>\n{line}\n<object name=\"Last\"/></object>");
        var problems = new List<string>();
        var content = new Content(folder) { OnProblem = fault => problems.Add(fault.ToString()) };
        _ = new Stage(Clock.Driven(), content);

        Assert.NotNull(content.Instantiate("Page", null)!.Transform.Find("Last"));
        Assert.Equal("Page.xml:2: " + problem, Assert.Single(problems));
    }

    [Fact]
    public void A_missing_child_is_told_once_and_stood_in_for()
    {
        File.WriteAllText(Path.Combine(folder, "Row.xml"), """<object><object name="Own"/></object>""");
        var problems = new List<string>();
        var content = new Content(folder) { OnProblem = fault => problems.Add(fault.ToString()) };
        _ = new Stage(Clock.Driven(), content);
        var row = content.Instantiate("Row", null)!.Transform;

        Assert.Same(row.Find("Own"), row.Child<Transform>("Own"));
        for (var look = 0; look < 2; look++) row.Child<Label>("Own/LabelName").Text = "Wren";

        Assert.Equal("Row.xml:1: Row(Clone) has no child 'Own/LabelName'", Assert.Single(problems));
        Assert.False(Assert.Single(row.Find("Own")!.Children).Object.Active);
    }

    [Fact]
    public void What_hangs_under_a_canvas_is_seen_by_the_canvas_alone()
    {
        File.WriteAllText(Path.Combine(folder, "Popup.xml"), """<object><object name="Button"/><object name="Far" layer="31"/></object>""");
        var content = new Content(folder);
        _ = new Stage(Clock.Driven(), content);
        var canvas = new SceneObject("Canvas") { Layer = 1 };

        var popup = content.Instantiate("Popup", canvas.Transform)!;

        Assert.Equal((1, 1, 31), (popup.Layer, popup.Transform.Find("Button")!.Object.Layer, popup.Transform.Find("Far")!.Object.Layer));
    }

    [Fact]
    public void What_is_added_to_a_part_wakes_before_the_parts_children()
    {
        File.WriteAllText(Path.Combine(folder, "Bar.xml"), """<area size="40,600"><sprite name="Line"><Inside stretch="34,0"/></sprite></area>""");
        File.WriteAllText(Path.Combine(folder, "List.xml"), """<object><include template="Bar" name="Bar"><Anchor stretch="-1,280"/></include></object>""");
        var content = new Content(folder) { OnProblem = problem => Assert.Fail(problem.ToString()) };
        _ = new Stage(Clock.Driven(), content);

        Assert.Equal(new(6, 800), content.Instantiate("List", null)!.Transform.Find("Bar/Line")!.Object.Get<Widget>()!.Size);
    }

    [Fact]
    public void A_copy_of_an_include_is_called_by_its_own_path()
    {
        Directory.CreateDirectory(Path.Combine(folder, "Prefab"));
        File.WriteAllText(Path.Combine(folder, "Cell.xml"), "<object/>");
        File.WriteAllText(Path.Combine(folder, "Prefab/Guns.xml"), """<include template="Cell"/>""");
        var content = new Content(folder);
        _ = new Stage(Clock.Driven(), content);
        Assert.Equal("Guns(Clone)", content.Instantiate("Prefab/Guns", null)!.Name);
    }

    [Fact]
    public void A_clip_moves_parts()
    {
        File.WriteAllText(Path.Combine(folder, "Show.xml"), """
            <object active="false">
              <Clip playsAtOnce="true"/>
              <Track of="#Ship" x="0:0:10:10 2:20:10:10" active="0:0 0.5:0 0.5:1"/>
              <object name="Ship"/>
            </object>
            """);
        var content = new Content(folder);
        var stage = new Stage(Clock.Driven(), content);
        var show = content.Instantiate("Show", null)!;
        var (clip, ship) = (show.Get<Clip>()!, show.Transform.Find("Ship")!);
        for (var times = 0; times < 2; times++)
        {
            show.Active = true;
            Assert.Equal((true, 0, false), (clip.IsPlaying, ship.LocalPosition.X, ship.Object.Active));
            Play(0.5f);
            Assert.Equal((true, 5, true), (clip.IsPlaying, ship.LocalPosition.X, ship.Object.Active));
            show.Active = false;
        }
        show.Active = true;
        Play(1);
        clip.Stop();
        Play(1);
        Assert.Equal(10, ship.LocalPosition.X);
        clip.Play();
        Play(3);
        Assert.Equal((false, 20), (clip.IsPlaying, ship.LocalPosition.X));
        clip.Play();
        Play(0.5f);
        Assert.Equal((true, 5), (clip.IsPlaying, ship.LocalPosition.X));

        void Play(float seconds) { for (var time = 0f; time < seconds; time += 0.25f) stage.Frame(0.25); }
    }

    [Fact]
    public void A_new_tween_begins_where_the_object_stands_and_forgets_the_old_one()
    {
        var stage = new Stage(Clock.Driven(), new Content(folder));
        var it = new SceneObject("it");
        var heard = new List<string>();
        TweenPosition.Begin(it, 1, new(8, 0, 0)).OnFinished = () => heard.Add("old");
        for (var i = 0; i < 2; i++) stage.Frame(0.25);
        Assert.Equal(4, it.Transform.LocalPosition.X);
        TweenPosition.Begin(it, 1, default).OnFinished = () => heard.Add("new");
        stage.Frame(0.25);
        Assert.Equal(3, it.Transform.LocalPosition.X);
        for (var i = 0; i < 6; i++) stage.Frame(0.25);
        Assert.Equal((0, "new"), (it.Transform.LocalPosition.X, Assert.Single(heard)));
    }

    // How far a panel has faded after each quarter of a second.
    [Theory]
    [InlineData("once", "0.5 1 1 1 1 1")]
    [InlineData("later", "0 0.5 1 1 1 1")]
    [InlineData("to and fro", "0.5 1 0.5 0 0.5 1")]
    [InlineData("there and back", "0.5 1 0.5 0 0 0")]
    public void A_tween_goes_its_way_in_its_time(string way, string expected)
    {
        var stage = new Stage(Clock.Driven(), new Content(folder));
        var it = new SceneObject("it");
        it.Add<Panel>().Alpha = 0;
        var tween = TweenAlpha.Begin(it, 0.5f, 1);
        if (way == "later") tween.Delay = 0.5f;
        if (way == "to and fro") tween.Repeat = Repeat.PingPong;
        if (way == "there and back") tween.OnFinished = () => { tween.OnFinished = null; tween.PlayReverse(); };
        var seen = Enumerable.Range(0, 6).Select(_ => { stage.Frame(0.25); return it.Get<Panel>()!.Alpha; }).ToList();
        Assert.Equal(expected, string.Join(' ', seen));
    }
}
