/*
 * Opens a real game window on a VirtualScreen and checks that what is done to it there reaches the
 * game. Play sets up the screen, stage, window and one button, then runs a test's steps as a
 * coroutine while the window's loop goes on. The button's Ear writes whatever it is told into
 * heard. Steps send strokes, wait with Hear or Until because these arrive some frames later, and
 * then compare and empty the list with Expect.
 */
using System.Diagnostics;
using System.Numerics;
using Raylib_cs;
using Tessarn.Engine.Desktop;
using Tessarn.Engine.Input;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Timing;
using Tessarn.Engine.Widgets;
using Xunit;

namespace Tessarn.Tests.Play;

/// <summary>What hands and the desktop do to a window reaches the game.</summary>
public sealed class WindowTests : PlayTest
{
    /// <summary>
    /// X's key symbols. Plain letters need none here, because their symbol is their character code,
    /// as with 'w'.
    /// </summary>
    const nint Escape = 0xff1b, F11 = 0xffc8, Alt = 0xffe9, Enter = 0xff0d, PadEnter = 0xff8d, PadSeven = 0xffb7;
    /// <summary>
    /// Real time, not the game's: how long a step may wait before it fails.
    /// </summary>
    static readonly TimeSpan patience = TimeSpan.FromMinutes(1);

    readonly VirtualScreen screen = new();
    readonly List<string> heard = [];
    /// <summary>
    /// Set by Play, so steps may use it only once they run.
    /// </summary>
    Stage stage = null!;
    nint window;

    /// <summary>Plays in a window that one large button fills, and closes it as a player does when the steps are over.</summary>
    void Play(IEnumerator<Wait> steps)
    {
        // Comes before the window is opened, as that is when its library looks for the display.
        screen.Enter();
        Exception? fault = null;
        using (screen)
        using (stage = new Stage(Clock.Live(), Content.Default()))
        {
            // Keeps the first fault, of which later ones may be mere consequences. Quitting lets
            // Run return, so everything is disposed before the fault is thrown again below.
            stage.OnFault = (what, _) => { fault ??= what; stage.Platform.Quit(); };
            using var opened = GameWindow.Open(stage, "Tessarn");
            // Found by the title given to Open. With no desktop there, the test has to place the
            // window and give it the keys itself.
            window = screen.Window("Tessarn");
            screen.Put(window, 1280, 720);
            screen.Focus(window);
            // X counts from the top and the game from the bottom: in a window 720 high, 200
            // becomes 520, which is the height that the presses below report.
            screen.Point(300, 200);
            Button().Run(Steps());
            opened.Run();
        }
        if (fault != null) throw new InvalidOperationException(fault.Message, fault);
        // The close request must have reached the components as the last thing, after the steps.
        Assert.Equal(["end", "quits"], heard.TakeLast(2));

        IEnumerator<Wait> Steps()
        {
            // Until the mouse is seen, strokes could come too early. What was heard up to then
            // belongs to no test.
            yield return Until(() => stage.Pointers.Mouse != default, "The mouse isn't seen");
            heard.Clear();
            while (steps.MoveNext()) yield return steps.Current;
            heard.Add("end");
            // However long a frame is, what came in its midst counts.
            stage.Platform.FrameRate = 5;
            // At 5 frames a second a frame lasts 200 milliseconds, so the request to close falls
            // within one.
            yield return Wait.NextFrame;
            screen.RequestClose(window);
            // Never true: the closing window ends this wait, or else it fails when patience runs
            // out.
            yield return Until(static () => false, "The window doesn't close");
        }
    }

    Ear Button()
    {
        var camera = new SceneObject("Camera");
        camera.Add<Tessarn.Engine.Graphics.Camera>();
        camera.Add<CanvasCamera>();
        var root = new SceneObject("Root");
        root.Add<UiRoot>();
        root.Add<Panel>();
        var button = new SceneObject("Button", root.Transform);
        // Larger than the screen's 1280 by 800, so that the button lies under every point the
        // tests touch.
        button.Add<Area>().Size = new(4000);
        button.Add<BoxCollider>();
        var ear = (Ear)button.Add(new Ear(heard));
        stage.Keyboard.Listen(ear);
        return ear;
    }

    /// <summary>However busy the machine is.</summary>
    Wait Until(Func<bool> condition, string otherwise)
    {
        // Runs from the call, which is when the step begins to wait.
        var watch = Stopwatch.StartNew();
        return Wait.Until(() =>
        {
            // Asked before the time is looked at, so a slow frame that ends past the limit still
            // passes if the thing has come.
            if (condition()) return true;
            return watch.Elapsed < patience ? false : throw new TimeoutException($"{otherwise}: {string.Join(", ", heard)}");
        });
    }

    /// <summary>
    /// Finds an entry that is already there, too, so the list has to be emptied before the same
    /// thing is awaited again.
    /// </summary>
    Wait Hear(string what) => Until(() => heard.Contains(what), $"\"{what}\" isn't heard");

    void Expect(string all)
    {
        Assert.Equal(all, string.Join(", ", heard));
        heard.Clear();
    }

    /// <summary>
    /// Each call becomes one entry, in the order of arrival. Invariant text keeps the numbers alike
    /// in all cultures, as the tests compare them letter by letter.
    /// </summary>
    sealed class Ear(List<string> heard) : Component, ITouchTarget, IKeyTarget
    {
        void ITouchTarget.Pressed(Touch touch) => heard.Add(FormattableString.Invariant($"press {touch.Id} at {touch.Position.X},{touch.Position.Y}"));
        void ITouchTarget.Dragged(Touch touch) => heard.Add(FormattableString.Invariant($"drag to {touch.Position.X},{touch.Position.Y}"));
        void ITouchTarget.Released(Touch touch) => heard.Add("release " + touch.Id);
        void ITouchTarget.Clicked(Touch touch) => heard.Add("click " + touch.Id);
        bool ITouchTarget.Scrolled(float steps) { heard.Add("wheel " + steps); return true; }
        bool IKeyTarget.KeyDown(Key key, bool repeat) { heard.Add(key + (repeat ? " again" : " down")); return true; }
        bool IKeyTarget.KeyUp(Key key) { heard.Add(key + " up"); return true; }
        bool IKeyTarget.Typed(char letter) { heard.Add("typed " + letter); return true; }
        protected override void Paused(bool paused) => heard.Add(paused ? "paused" : "goes on");
        protected override void Quitting() => heard.Add("quits");
    }

    [Fact]
    public void A_tap_is_felt_once_however_short_and_a_wheel_step_by_step()
    {
        Play(Steps());

        IEnumerator<Wait> Steps()
        {
            foreach (var (button, id) in new[] { (MouseButton.Left, 0), (MouseButton.Right, 1) })
                foreach (var time in new[] { 0, 2, 10, 40, 100 })
                {
                    screen.Press(button);
                    // The server holds the release back by that many milliseconds. With 0, both
                    // may fall within a single frame, and must still make a full click.
                    screen.Release(button, after: time);
                    yield return Hear("click " + id);
                    // One more frame gives a second click the chance to show up, which Expect
                    // would then report.
                    yield return Wait.NextFrame;
                    Expect($"press {id} at 300,520, release {id}, click {id}");
                }
            foreach (var (way, told) in new[] { (MouseButton.WheelUp, "wheel 1"), (MouseButton.WheelDown, "wheel -1") })
            {
                screen.Press(way);
                screen.Release(way);
                yield return Hear(told);
                Expect(told);
            }
        }
    }

    [Fact]
    public void A_button_is_held_until_it_is_let_go_or_the_mouse_goes_elsewhere()
    {
        Play(Steps());

        IEnumerator<Wait> Steps()
        {
            screen.Press(MouseButton.Left);
            yield return Hear("press 0 at 300,520");
            // Twenty frames of a still, held button must add neither a drag nor a release.
            for (var i = 0; i < 20; i++) yield return Wait.NextFrame;
            Expect("press 0 at 300,520");
            screen.Move(40, 0);
            yield return Hear("drag to 340,520");
            // The battle takes the mouse: from now on its buttons are keys, and its way turns the view.
            stage.Platform.HoldsMouse = true;
            // The touch ends although the real button is still down; that is let go only
            // afterwards.
            yield return Hear("release 0");
            screen.Release(MouseButton.Left);
            // The mouse is lost in two ways: first the game frees it, then the window loses the
            // keys while the game would still hold it.
            foreach (var isFreed in new[] { true, false })
            {
                heard.Clear();
                stage.Platform.HoldsMouse = true;
                screen.Focus(window);
                yield return Until(() => Raylib.IsCursorHidden(), "The mouse isn't held");
                screen.Press(MouseButton.Left);
                yield return Hear("MouseLeft down");
                heard.Clear();
                var turned = Vector2.Zero;
                screen.Move(30, -20);
                // Turned holds one frame's share, so the condition adds it up as it asks. The loop
                // after it gathers what comes in later frames.
                yield return Until(() => (turned += stage.Pointers.Turned) != default, "The view doesn't turn");
                for (var i = 0; i < 20; i++, turned += stage.Pointers.Turned) yield return Wait.NextFrame;
                // The move of 20 up the screen, -20 to X, counts as +20 in the game.
                Assert.Equal((new(30, 20), true), (turned, stage.Keyboard.IsHeld(Key.MouseLeft)));
                if (isFreed) stage.Platform.HoldsMouse = false;
                else screen.Focus(0);
                yield return Hear("MouseLeft up");
                // The key is up and the pointer back while the real button is still pressed.
                yield return Until(() => !Raylib.IsCursorHidden(), "The pointer doesn't come back");
                screen.Release(MouseButton.Left);
            }
        }
    }

    [Fact]
    public void Keys_are_the_game_s_own_but_F11_and_Alt_with_Enter_which_fill_the_screen_and_give_the_window_back()
    {
        Play(Steps());

        IEnumerator<Wait> Steps()
        {
            // The keys of the number pad are told as their twins on the main keyboard: Enter, and
            // D7 for the seven.
            foreach (var (key, told) in new[] { (Escape, "Escape"), (PadEnter, "Enter"), (PadSeven, "D7") })
            {
                screen.Press(key);
                screen.Release(key);
                yield return Hear(told + " up");
                Expect($"{told} down, {told} up");
            }
            screen.Press('w');
            yield return Hear("W again");
            Assert.True(stage.Keyboard.IsHeld(Key.W));
            screen.Release('w');
            yield return Hear("W up");
            // A busy machine hears more than one of the letters that a held key writes.
            Assert.Equal("W down, typed w, W again, W up", string.Join(", ", heard.Distinct()));
            heard.Clear();
            // F11 must ask for the full screen, and Alt with Enter for the window back. 800 is the
            // screen's whole height, 720 the window's.
            foreach (var (keys, fills, height) in new[] { (new[] { F11 }, true, 800), ([Alt, Enter], false, 720) })
            {
                // All go down before any comes up, so Alt is held when Enter arrives.
                foreach (var key in keys) screen.Press(key);
                foreach (var key in keys) screen.Release(key);
                yield return Until(() => screen.WantsToFill() == fills, "F11 doesn't change the window");
                // The window only asks; the new size is a desktop's work, done here by the test.
                screen.Put(window, 1280, height);
                yield return Until(() => stage.Display.Height == height, "The picture doesn't fit the window");
            }
            // The Enter that came with Alt was used up by the window and must not reach the game.
            Assert.DoesNotContain("Enter down", heard);
            screen.Minimize(window, true);
            yield return Hear("paused");
            screen.Minimize(window, false);
            yield return Hear("goes on");
            stage.Platform.Clipboard = "Ahoy";
            Assert.Equal("Ahoy", stage.Platform.Clipboard);
        }
    }
}
