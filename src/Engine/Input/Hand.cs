using System.Numerics;
using Tessarn.Engine.Widgets;

namespace Tessarn.Engine.Input;

/// <summary>
/// Plays a stage like somebody in front of it, without a window: it finds widgets by their paths, presses where they
/// show and lets the frames run. What lies over a widget keeps the hand from it as it would keep a player.
/// </summary>
public sealed class Hand(Stage stage, float frame = 1 / 30f)
{
    const int Finger = 0;
    Vector2 at;

    /// <summary>Lets so many seconds pass.</summary>
    public void Wait(double seconds)
    {
        for (var time = 0.0; time < seconds - 1e-6; time += frame) stage.Frame(frame);
    }

    /// <summary>Presses a widget and lets go of it.</summary>
    public void Tap(string path) => Tap(Find(path));

    public void Tap(SceneObject widget)
    {
        Press(widget);
        Release();
    }

    public void Press(string path) => Press(Find(path));

    public void Press(SceneObject widget)
    {
        at = Picking.PlaceOf(widget) ?? throw new InvalidOperationException($"{widget} has no collider, or no camera shows it");
        if (Picking.TopAt(stage, at) is var over && over != widget)
            throw new InvalidOperationException($"{widget} can't be touched: {over?.ToString() ?? "nothing"} lies there");
        stage.Pointers.Press(Finger, at);
        stage.Frame(frame);
    }

    /// <summary>Moves the pressed finger by interface units, in steps as a hand would.</summary>
    public void Move(Vector2 way, int steps = 8)
    {
        for (var i = 0; i < steps; i++)
        {
            at += way / steps * stage.Display.PixelsPerUnit;
            stage.Pointers.Move(Finger, at);
            stage.Frame(frame);
        }
    }

    public void Release()
    {
        stage.Pointers.Release(Finger, at);
        stage.Frame(frame);
    }

    public void Drag(string path, Vector2 way) => Drag(Find(path), way);

    public void Drag(SceneObject widget, Vector2 way)
    {
        Press(widget);
        Move(way);
        Release();
    }

    public void Type(string text)
    {
        stage.Keyboard.Type(text);
        stage.Frame(frame);
    }

    public void Strike(Key key)
    {
        stage.Keyboard.Press(key);
        stage.Keyboard.Release(key);
        stage.Frame(frame);
    }

    /// <summary>The first name may stand anywhere in the scene, the others are children.</summary>
    public SceneObject Find(string path) => FindActive(path) ?? throw new InvalidOperationException($"{path} is not there: {WhatIsMissing(path)}");

    public bool Sees(string path) => FindActive(path) != null;

    SceneObject? FindActive(string path)
    {
        var cut = path.IndexOf('/');
        var start = stage.Find(cut < 0 ? path : path[..cut]);
        var found = cut < 0 ? start : start?.Transform.Find(path[(cut + 1)..])?.Object;
        return found is { IsActive: true } ? found : null;
    }

    string WhatIsMissing(string path)
    {
        var names = path.Split('/');
        if (stage.Find(names[0]) is not { } at) return $"{stage.SceneName} shows no {names[0]}";
        foreach (var name in names[1..])
        {
            if (at.Transform.Find(name) is not { } next) return $"{at.Name} has {string.Join(", ", at.Transform.Children.Select(static child => child.Name))}";
            if (!next.Object.Active) return $"{name} is hidden";
            at = next.Object;
        }
        return $"{at.Name} is gone";
    }
}
