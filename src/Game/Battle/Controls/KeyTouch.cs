using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Battle.Controls;

/// <summary>Lets keys and the held mouse work a control as a finger would.</summary>
public sealed class KeyTouch : Component, IKeyTarget
{
    static readonly List<KeyTouch> held = [];

    /// <summary>Names of keys, such as "W Up" or "MouseLeft".</summary>
    public string Keys = "";
    /// <summary>For keys of which one works at a time: the last one still held goes on when another is let go.</summary>
    public bool TakesOver;
    Key[] bound = [];
    readonly HashSet<Key> down = [];

    protected override void Wake()
    {
        bound = [.. Keys.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(static name => Enum.Parse<Key>(name))];
        Stage.Keyboard.Listen(this);
    }

    protected override void Hidden() => LetGo();

    protected override void Destroyed()
    {
        held.Remove(this);
        Stage.Keyboard.Ignore(this);
    }

    bool IKeyTarget.KeyDown(Key key, bool repeat)
    {
        if (!Enabled || !bound.Contains(key) || Stage.Focus != null || Picking.IsCovered(Object)) return false;
        if (repeat || !down.Add(key) || down.Count > 1) return true;
        held.Remove(this);
        held.Add(this);
        Stage.Pointers.PressByKey(Object);
        return true;
    }

    /// <summary>A key that was pressed while its control could not hear it, or took no notice, counts from now on.</summary>
    public void Resume()
    {
        down.Clear();
        foreach (var key in bound) if (Stage.Keyboard.IsHeld(key)) ((IKeyTarget)this).KeyDown(key, false);
    }

    bool IKeyTarget.KeyUp(Key key)
    {
        if (down.Remove(key) && down.Count == 0) LetGo();
        return false;
    }

    void LetGo()
    {
        down.Clear();
        if (!held.Remove(this)) return;
        Stage.Pointers.ReleaseByKey(Object);
        if (TakesOver && held.FindLast(other => other.TakesOver && other.Transform.Parent == Transform.Parent && other.IsRunning) is { } next) Stage.Pointers.PressByKey(next.Object);
    }
}
