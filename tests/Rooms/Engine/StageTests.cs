using System.Collections;
using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Ocean;
using Tessarn.Engine.Http;
using Tessarn.Engine.Input;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Timing;
using Tessarn.Engine.Tweens;
using Tessarn.Game.Battle.World.Effects;
using Xunit;

namespace Tessarn.Tests.Rooms.Engine;

public class StageTests
{
    readonly Stage stage = new(Clock.Driven(), new Content("none"));
    static readonly List<string> heard = [];

    public StageTests() => heard.Clear();

    sealed class Ear : Component, IKeyTarget
    {
        bool IKeyTarget.KeyDown(Key key, bool repeat) { heard.Add(Name + " key"); return true; }
        protected override void Wake() => heard.Add(Name + " wake");
        protected override void Start() => heard.Add(Name + " start");
        protected override void FixedStep() => heard.Add(Name + " fixed");
        protected override void Step() => heard.Add(Name + " step");
        protected override void LateStep() => heard.Add(Name + " late");
        protected override void Destroyed() => heard.Add(Name + " destroyed");
    }

    [Fact]
    public void A_frame_runs_in_its_order()
    {
        stage.Input += () => heard.Add("input");
        stage.Draw += () => heard.Add("draw");
        stage.Present += () => heard.Add("present");
        var ear = new SceneObject("a").Add<Ear>();
        stage.Completions.Post(() => heard.Add("completion"));
        ear.Run(Waits());
        stage.Frame(0.1);
        Assert.Equal("a wake,first part,input,a start,a fixed,after fixed,completion,a step,a late,draw,present", string.Join(',', heard));
        heard.Clear();
        stage.Frame(0.01);
        Assert.Equal("input,a step,next frame,a late,draw,frame end,present", string.Join(',', heard));

        static IEnumerator<Wait> Waits()
        {
            heard.Add("first part");
            yield return Wait.FixedStep;
            heard.Add("after fixed");
            yield return Wait.NextFrame;
            heard.Add("next frame");
            yield return Wait.FrameEnd;
            heard.Add("frame end");
        }
    }

    [Theory]
    [InlineData(0.25, 1, 2)]
    [InlineData(60, 1, 3)]
    [InlineData(60, 2, 6)]
    public void A_hitch_is_not_made_up_for(double seconds, float speed, int steps)
    {
        new SceneObject("a").Add<Ear>();
        stage.Clock.Scale = speed;
        stage.Frame(seconds);
        Assert.Equal(steps, heard.Count("a fixed".Equals));
    }

    [Fact]
    public void A_scene_waits_behind_the_present_one_and_gives_way_to_a_later()
    {
        stage.OnFault = static (_, _) => { };
        new SceneObject("Player").KeepAcrossScenes();
        _ = new SceneObject("Land");
        var late = stage.LoadSceneInBackground("Late");
        stage.Frame(0.01);
        Assert.Equal((0.9f, ""), (late.Progress, stage.SceneName));
        stage.LoadScene("Now");
        late.Activate();
        stage.Frame(0.01);
        Assert.Equal("Now", stage.SceneName);
        stage.LoadSceneInBackground("Next").Activate();
        stage.Frame(0.01);
        Assert.Equal("Next", stage.SceneName);
        Assert.Equal("Player", Assert.Single(stage.Roots).Name);
    }

    [Fact]
    public void A_destroyed_object_is_gone_at_once_but_found_until_it_is_told()
    {
        var parent = new SceneObject("parent");
        var child = new SceneObject("child", parent.Transform);
        child.Add<Ear>();
        parent.Destroy();
        Assert.False(child.IsAlive());
        Assert.Same(parent, stage.Find("parent"));
        Assert.DoesNotContain("child destroyed", heard);
        stage.Frame(0.01);
        Assert.Null(stage.Find("parent"));
        Assert.Equal(["child wake", "child destroyed"], heard);
    }

    [Fact]
    public void Moving_in_the_tree_keeps_the_place_in_the_world()
    {
        var parent = new SceneObject("parent").Transform;
        parent.Position = new(5, 0, 0);
        parent.EulerAngles = new(0, 90, 0);
        parent.LocalScale = new(2);
        var child = new SceneObject("child").Transform;
        child.Position = new(5, 0, 4);
        child.SetParent(parent);
        Assert.True(Vector3.Distance(new(5, 0, 4), child.Position) < 1e-4f);
        Assert.True(Vector3.Distance(new(-2, 0, 0), child.LocalPosition) < 1e-4f);
        Assert.True(Vector3.Distance(Vector3.One, child.WorldScale) < 1e-4f);
    }

    sealed class Watcher : Component
    {
        protected override void Wake() => heard.Add("wake");
        protected override void Shown() => heard.Add("shown");
        protected override void Hidden() => heard.Add("hidden");
    }

    [Fact]
    public void The_first_showing_is_told_once_and_nothing_is_hidden_before_it()
    {
        var parent = new SceneObject("parent");
        var it = new SceneObject("it", parent.Transform) { Active = false };
        it.Add<Watcher>();
        parent.Active = false;
        it.Active = true;
        Assert.Empty(heard);
        parent.Active = true;
        it.Active = false;
        it.Active = true;
        Assert.Equal(["wake", "shown", "hidden", "shown"], heard);
    }

    [Fact]
    public void A_sequence_closes_what_it_opened_however_it_ends()
    {
        var ear = new SceneObject("a").Add<Ear>();
        heard.Clear();
        ear.Run(Opens(), "first");
        ear.Stop("first");
        ear.Run(Opens(ear.StopAll));
        ear.Run(Opens());
        ear.Object.DestroyNow();
        ear.Run(Opens());
        Assert.Equal(["open", "close", "open", "close", "open", "close", "a destroyed"], heard);

        static IEnumerator<Wait> Opens(Action? then = null)
        {
            heard.Add("open");
            try
            {
                then?.Invoke();
                yield return Wait.NextFrame;
            }
            finally { heard.Add("close"); }
        }
    }

    sealed class Anybody : Component;

    [Theory]
    [InlineData("stays", "later, there, waited")]
    [InlineData("is taken away"), InlineData("is destroyed"), InlineData("is destroyed with its parent"), InlineData("is left with its scene")]
    public void What_somebody_has_begun_is_done_once_and_ends_with_him(string end, string done = "")
    {
        var owner = new SceneObject("owner", new SceneObject("parent").Transform).Add<Anybody>();
        owner.After(1, static () => heard.Add("later"));
        owner.Restart(Waits(), "again");
        owner.Restart(Waits(), "again");
        TweenPosition.Begin(owner.Object, 1, Vector3.One).OnFinished = static () => heard.Add("there");
        stage.Frame(0.25);
        switch (end)
        {
            case "is taken away": foreach (var part in owner.Object.Components.ToArray()) part.Remove(); break;
            case "is destroyed": owner.Object.Destroy(); break;
            case "is destroyed with its parent": owner.Transform.Parent!.Object.Destroy(); break;
            case "is left with its scene": stage.LoadScene(""); break;
        }
        for (var i = 0; i < 8; i++) stage.Frame(0.25);
        Assert.Equal(done, string.Join(", ", heard.Order()));

        static IEnumerator<Wait> Waits() { yield return Wait.Seconds(1); heard.Add("waited"); }
    }

    // After how many quarters of a second it goes on.
    [Theory]
    [InlineData("a second", 1, 4), InlineData("a second", 2, 2), InlineData("nothing", 1, 1)]
    [InlineData("another", 1, 3), InlineData("a condition", 1, 3)]
    public void A_sequence_goes_on_as_soon_as_what_it_waits_for_is_there(string what, float speed, int frames)
    {
        var owner = new SceneObject("a").Add<Ear>();
        stage.Clock.Scale = speed;
        var other = owner.Run(For(Wait.Seconds(0.75f)));
        var goesOnAt = 0L;
        owner.Run(For(what switch
        {
            "a second" => Wait.Seconds(1),
            "another" => Wait.Until(other),
            "a condition" => Wait.Until(() => stage.Clock.Time >= 0.75),
            _ => Wait.Seconds(0),
        }, () => goesOnAt = stage.Clock.Frame));
        for (var i = 0; i < 6; i++) stage.Frame(0.25);
        Assert.Equal(frames, goesOnAt);

        static IEnumerator<Wait> For(Wait wait, Action? then = null) { yield return wait; then?.Invoke(); }
    }

    [Fact]
    public void What_is_hidden_or_switched_off_rests_and_goes_on_when_it_is_back()
    {
        var ear = new SceneObject("a").Add<Ear>();
        stage.Keyboard.Listen(ear);
        stage.Frame(0.01);
        foreach (var show in (Action<bool>[])[shown => ear.Enabled = shown, shown => ear.Object.Active = shown])
            foreach (var isShown in new[] { false, true })
            {
                heard.Clear();
                show(isShown);
                stage.Keyboard.Press(Key.Escape);
                stage.Frame(0.01);
                Assert.Equal(isShown ? "a key, a step, a late" : "", string.Join(", ", heard));
            }
    }

    [Fact]
    public void What_has_left_the_sea_is_no_longer_drawn_and_what_comes_back_draws_no_line_from_its_old_place()
    {
        var torpedo = new SceneObject("Torpedo");
        var (trail, wash) = (torpedo.Add<Trail>(), torpedo.Add<Wash>());
        foreach (var part in (Component[])[new Model(), new Waterline(), new SeaMark(), new Smoke()]) torpedo.Add(part);
        foreach (var from in new[] { 0, 1000 })
        {
            torpedo.Active = false;
            torpedo.Transform.Position = new(0, 0, from);
            torpedo.Active = true;
            for (var i = 0; i < 10; i++, torpedo.Transform.Position += new Vector3(0, 0, 5)) stage.Frame(0.1);
            Assert.Equal((from, from + 50), (trail.Ends.Tail.Y, trail.Ends.Head.Y));
            Assert.InRange(wash.Path.Min(static place => place.Y), from - 7 * wash.Length, from);
        }
        var lists = typeof(Scenery).GetProperties().Where(static list => list.Name != nameof(Scenery.Islands));
        var drawn = lists.Select(list => list.GetValue(stage.Scenery)).OfType<ICollection>().ToList();
        Assert.All(drawn, static list => Assert.Single(list));
        torpedo.Destroy();
        stage.Frame(0.1);
        Assert.All(drawn, Assert.Empty);
    }

    [Fact]
    public void Smoke_comes_until_it_is_stopped_then_fades_and_is_gone_at_once_when_it_is_hidden()
    {
        var smoke = (Smoke)new SceneObject("Funnel").Add(new Smoke { IsLooping = true });
        Assert.Equal((true, false), After(60));
        smoke.Stop();
        Assert.Equal((false, false), After(0.1));
        Assert.Equal((false, true), After(60));
        smoke.Object.Restart();
        Assert.Equal((true, false), After(60));
        smoke.Object.Active = false;
        Assert.Equal((false, true), After(0));

        (bool, bool) After(double seconds)
        {
            for (; seconds > 0; seconds -= 0.1) stage.Frame(0.1);
            return (smoke.IsPlaying, smoke.IsOver);
        }
    }

    [Fact]
    public void The_waves_change_with_the_weather()
    {
        stage.Scenery.Detail = SceneDetail.Low;
        var sea = new SceneObject("Sea").Add<Sea>();
        foreach (var weather in new[] { Weather.All["midday"], Weather.All["polar"] })
        {
            sea.Look = weather.Name;
            Assert.InRange(4 * sea.Waves.Swell.Deviation, weather.WaveHeight * 0.99f, weather.WaveHeight * 1.01f);
        }
    }

    [Fact]
    public void What_fails_is_told_and_the_game_goes_on()
    {
        stage.OnFault = (fault, where) => heard.Add($"{where}: {fault.Message}");
        var button = new SceneObject("a").Add<EventTrigger>();
        button.onPress.AddRange([() => throw new FormatException("one"), () => throw new TimeoutException("two"), () => heard.Add("three")]);
        stage.Pointers.PressByKey(button.Object);
        Assert.Equal(["one", "two", "three"], heard.Select(static line => line.Split(": ")[^1]));
        heard.Clear();
        stage.LoadScene("Galery");
        stage.Frame(0.01);
        Assert.Contains("scene Galery", heard[^1]);
        var request = new HttpRequest("localhost:5000/version").Send();
        stage.Frame(0.01);
        Assert.Equal(HttpState.Error, request.State);
    }
}
