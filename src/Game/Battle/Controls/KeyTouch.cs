using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Battle.Controls;

/// <summary>Lets keys and the held mouse work a control as a finger would.</summary>
public sealed class KeyTouch : Component, IKeyTarget
{
    /// <summary>Names of keys, such as "MouseLeft" or "W Z Up": French keyboards have their W in the place of Z.</summary>
    public string Keys { set => bound = [.. value.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(static name => Enum.Parse<Key>(name))]; }
    Key[] bound = [];
    /// <summary>For so many seconds it leaves a key alone that something over it has used: who strikes twice to be rid of a window doesn't mean what lay under it.</summary>
    public double Patience;
    double usedElsewhere = double.NegativeInfinity;
    readonly HashSet<Key> down = [];

    protected override void Wake() => Stage.Keyboard.Listen(this);

    protected override void Destroyed() => Stage.Keyboard.Ignore(this);

    protected override void Hidden()
    {
        if (down.Count == 0) return;
        down.Clear();
        Stage.Pointers.ReleaseByKey(Object);
    }

    bool IKeyTarget.KeyDown(Key key, bool repeat)
    {
        if (!Enabled || !bound.Contains(key) || Stage.Focus != null || Picking.IsCovered(Object)) return false;
        if (!repeat && down.Add(key) && down.Count == 1 && Clock.RealTime - usedElsewhere >= Patience) Stage.Pointers.PressByKey(Object);
        return true;
    }

    bool IKeyTarget.KeyUp(Key key)
    {
        if (bound.Contains(key) && !down.Contains(key)) usedElsewhere = Clock.RealTime;
        if (down.Remove(key) && down.Count == 0) Stage.Pointers.ReleaseByKey(Object);
        return false;
    }

    /// <summary>A key that was pressed while its control could not hear it, or took no notice, counts from now on.</summary>
    public void Resume()
    {
        down.Clear();
        foreach (var key in bound) if (Stage.Keyboard.IsHeld(key)) ((IKeyTarget)this).KeyDown(key, false);
    }
}
