using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Battle.Controls;

/// <summary>Lets keys and the held mouse work a control as a finger would.</summary>
public sealed class KeyTouch : Component, IKeyTarget
{
    /// <summary>Names of keys, such as "MouseLeft" or "W Z Up": French keyboards have their W in the place of Z.</summary>
    public string Keys { set => bound = [.. value.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(Named)]; }
    Key[] bound = [];

    /// <summary>A digit is the key on which it stands, not a key's number.</summary>
    static Key Named(string name) => Enum.Parse<Key>(char.IsAsciiDigit(name[0]) ? "D" + name : name);

    /// <summary>
    /// For so many seconds it leaves a key alone that something over it has used: who strikes twice to be rid of a window doesn't mean
    /// what lay under it.
    /// </summary>
    public double Patience;
    double usedElsewhere = double.NegativeInfinity;
    /// <summary>
    /// Hands hold on while a window lies over the control, or the ship is sunk: a key that is down already counts once it can be reached.
    /// </summary>
    public bool Steady;
    readonly HashSet<Key> down = [], waiting = [];

    protected override void Wake() => Stage.Keyboard.Listen(this);

    protected override void Destroyed() => Stage.Keyboard.Ignore(this);

    protected override void Shown() { if (Steady) waiting.UnionWith(bound.Where(Stage.Keyboard.IsHeld)); }

    protected override void Step() { foreach (var key in waiting) if (((IKeyTarget)this).KeyDown(key, false)) waiting.Remove(key); }

    protected override void Hidden()
    {
        waiting.Clear();
        if (down.Count == 0) return;
        down.Clear();
        Stage.Pointers.ReleaseByKey(Object);
    }

    bool IKeyTarget.KeyDown(Key key, bool repeat)
    {
        if (!Enabled || !bound.Contains(key) || Stage.Focus != null) return false;
        if (Picking.IsCovered(Object))
        {
            if (Steady) waiting.Add(key);
            return false;
        }
        if (!repeat && down.Add(key) && down.Count == 1 && Clock.RealTime - usedElsewhere >= Patience) Stage.Pointers.PressByKey(Object);
        return true;
    }

    bool IKeyTarget.KeyUp(Key key)
    {
        waiting.Remove(key);
        if (bound.Contains(key) && !down.Contains(key)) usedElsewhere = Clock.RealTime;
        if (down.Remove(key) && down.Count == 0) Stage.Pointers.ReleaseByKey(Object);
        return false;
    }
}
