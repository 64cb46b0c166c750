using System.Numerics;
using System.Text;
using Raylib_cs;
using Tessarn.Engine.Input;

namespace Tessarn.Engine.Desktop.Input;

/// <summary>Tells the stage what mouse and keyboard did since the last frame.</summary>
sealed class Controls(Stage stage)
{
    static readonly bool isOnWayland = Environment.GetEnvironmentVariable("WAYLAND_DISPLAY") != null;
    static readonly MouseButton[] buttons = [MouseButton.Left, MouseButton.Right, MouseButton.Middle];

    readonly HashSet<KeyboardKey> held = [];
    readonly Queue<Key> released = new(), pressed = new();
    readonly Queue<string> typed = new();
    Vector2 mouse;
    bool heldMouse;
    /// <summary>
    /// Wayland keeps a pointer only if it is over the window when it vanishes. As soon as the mouse tells of a way it is there: then it
    /// vanishes once more.
    /// </summary>
    bool isLoose;

    public void Report()
    {
        var holds = stage.Platform.HoldsMouse && Raylib.IsWindowFocused();
        if (holds != heldMouse) LetGo();
        // Under X, a window that is still on its way back from the task bar can't keep the pointer.
        var slips = OperatingSystem.IsLinux() && !Raylib.IsCursorOnScreen();
        if (holds && (!heldMouse || slips || Raylib.IsWindowResized())) HidePointer();
        else if (heldMouse && !holds) Raylib.EnableCursor();
        heldMouse = holds;
        if (holds) ReportHeldMouse();
        else ReportPointer();
        ReportKeys();
    }

    /// <summary>The mouse's buttons change between keys and a pointer: whoever heard the press also hears its end.</summary>
    void LetGo()
    {
        for (var i = 0; i < buttons.Length; i++)
        {
            if (stage.Keyboard.IsHeld(Key.MouseLeft + i)) stage.Keyboard.Release(Key.MouseLeft + i);
            if (!heldMouse && Raylib.IsMouseButtonDown(buttons[i])) stage.Pointers.Release(i, mouse);
        }
        XEvents.Forget();
    }

    void HidePointer()
    {
        // It vanishes in the middle, where it will come back: until the mouse moves, X tells the place where it vanished.
        Raylib.EnableCursor();
        Raylib.DisableCursor();
        isLoose = isOnWayland;
    }

    void ReportHeldMouse()
    {
        if (XEvents.TakeWay() is var way && way != default)
        {
            stage.Pointers.Turn(new(way.X, -way.Y));
            if (isLoose) HidePointer();
            isLoose = false;
        }
        ReportButtons();
    }

    void ReportPointer()
    {
        var pointers = stage.Pointers;
        var at = OnDisplay(Raylib.GetMousePosition());
        var hasMoved = at != mouse;
        mouse = at;
        var isDown = false;
        for (var i = 0; i < buttons.Length; i++)
        {
            if (hasMoved && Raylib.IsMouseButtonDown(buttons[i])) pointers.Move(i, at);
            isDown |= Raylib.IsMouseButtonDown(buttons[i]);
        }
        ReportButtons();
        if (hasMoved && !isDown) pointers.Hover(at);
        if (Raylib.GetMouseWheelMove() is not 0 and var steps) pointers.Wheel(steps);
    }

    /// <summary>The window counts from its upper left corner, and on some screens in points larger than pixels.</summary>
    Vector2 OnDisplay(Vector2 place)
    {
        var share = place / new Vector2(Raylib.GetScreenWidth(), Raylib.GetScreenHeight());
        return new Vector2(share.X, 1 - share.Y) * new Vector2(stage.Display.Width, stage.Display.Height);
    }

    void ReportButtons()
    {
        for (var i = 0; i < buttons.Length; i++)
        {
            var (isPressed, isReleased) = (Raylib.IsMouseButtonPressed(buttons[i]), Raylib.IsMouseButtonReleased(buttons[i]));
            var wasDown = isReleased || !isPressed && Raylib.IsMouseButtonDown(buttons[i]);
            // A press that began and ended since the last look; if the button was down then, it went up and down again.
            for (var missed = MousePresses.TakeMissed(i, isPressed); missed > 0; missed--)
            {
                Report(i, !wasDown, OnDisplay(MousePresses.PlaceOf(i)));
                Report(i, wasDown, OnDisplay(MousePresses.PlaceOf(i)));
            }
            if (isPressed || isReleased) Report(i, isPressed, mouse);
        }
    }

    void Report(int button, bool isDown, Vector2 place)
    {
        if (heldMouse && isDown) stage.Keyboard.Press(Key.MouseLeft + button);
        else if (heldMouse) stage.Keyboard.Release(Key.MouseLeft + button);
        else if (isDown) stage.Pointers.Press(button, place);
        else stage.Pointers.Release(button, place);
    }

    void ReportKeys()
    {
        var keyboard = stage.Keyboard;
        foreach (var key in held)
        {
            if (!Raylib.IsKeyDown(key)) { released.Enqueue(Named(key)); held.Remove(key); }
            else if (Raylib.IsKeyPressedRepeat(key)) keyboard.Press(Named(key), repeat: true);
        }
        for (var key = (KeyboardKey)Raylib.GetKeyPressed(); key != KeyboardKey.Null; key = (KeyboardKey)Raylib.GetKeyPressed())
        {
            if (key == KeyboardKey.F11 || key == KeyboardKey.Enter && (held.Contains(KeyboardKey.LeftAlt) || held.Contains(KeyboardKey.RightAlt)))
            {
                stage.Platform.FillsScreen = !stage.Platform.FillsScreen;
                continue;
            }
            // Elsewhere this key is the system's own.
            if (key is KeyboardKey.LeftSuper or KeyboardKey.RightSuper && !OperatingSystem.IsMacOS()) continue;
            pressed.Enqueue(Named(key));
            held.Add(key);
        }
        for (var letter = Raylib.GetCharPressed(); letter != 0; letter = Raylib.GetCharPressed())
            if (Rune.IsValid(letter)) typed.Enqueue(new Rune(letter).ToString());
        keyboard.Report(released, pressed, typed);
    }

    /// <summary>The number pad's digits and its Enter are those of the other keys.</summary>
    static Key Named(KeyboardKey key) => key switch
    {
        >= KeyboardKey.Kp0 and <= KeyboardKey.Kp9 => Key.D0 + (key - KeyboardKey.Kp0),
        KeyboardKey.KpEnter => Key.Enter,
        _ => (Key)key,
    };
}
