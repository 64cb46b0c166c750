namespace Tessarn.Engine.Input;

/// <summary>Keys and typed text. What is reported between frames acts at the start of the next.</summary>
public sealed class Keyboard
{
    readonly Stage stage;
    readonly HashSet<Key> held = [];
    readonly Queue<(Key Key, char Text, bool Down, bool Repeat)> raw = new();
    readonly List<IKeyTarget> targets = [];
    /// <summary>When the field in which somebody typed went away.</summary>
    double lostFieldAt = double.NegativeInfinity;

    internal Keyboard(Stage stage) => (this.stage, Rhythm) = (stage, new(stage));

    public Rhythm Rhythm { get; }

    public bool IsHeld(Key key) => held.Contains(key);
    public bool Control => IsHeld(Key.LeftControl) || IsHeld(Key.RightControl);
    /// <summary>Only on a Mac.</summary>
    public bool Command => IsHeld(Key.LeftCommand) || IsHeld(Key.RightCommand);
    public bool Shift => IsHeld(Key.LeftShift) || IsHeld(Key.RightShift);

    public void Press(Key key, bool repeat = false) => raw.Enqueue((key, '\0', true, repeat));
    public void Release(Key key) => raw.Enqueue((key, '\0', false, false));
    public void Type(string text) { foreach (var letter in text) raw.Enqueue((Key.None, letter, true, false)); }

    /// <summary>
    /// What was released, pressed and typed since the last look, each in its order. A system tells of them apart, but a letter that was typed
    /// before Enter belongs before it: a line keeps its last letter, and a W held until then isn't the first of a new one.
    /// A letter key that types nothing was struck with Ctrl, which has gone up after it.
    /// </summary>
    public void Report(Queue<Key> released, Queue<Key> keys, Queue<string> letters)
    {
        if (letters.Count > 0 || LetterKeys() == 0) ReleaseAll();
        for (; keys.Count > 0; Press(keys.Dequeue())) TypeUntil(LetterKeys());
        TypeUntil(0);
        ReleaseAll();

        int LetterKeys() => keys.Count(static key => key is >= Key.Space and < Key.Escape);
        void ReleaseAll() { while (released.TryDequeue(out var key)) Release(key); }
        void TypeUntil(int left) { while (letters.Count > left) Type(letters.Dequeue()); }
    }

    /// <summary>The newest listener is asked first; one that uses the key keeps it from the others.</summary>
    public void Listen(IKeyTarget target) { targets.Remove(target); targets.Add(target); }
    public void Ignore(IKeyTarget target) => targets.Remove(target);

    /// <summary>The field in which somebody types goes away. What he strikes on is meant for it, unless he finds another field.</summary>
    internal void LoseField()
    {
        Rhythm.GoOn();
        lostFieldAt = stage.Clock.SeenTime;
    }

    internal void FindField() => lostFieldAt = double.NegativeInfinity;

    /// <summary>The mouse's buttons are struck by the other hand.</summary>
    Rhythm HandOf(Key key) => key < Key.Space ? stage.Pointers.Rhythm : Rhythm;

    bool IsForLostField(Key key) => HandOf(key) == Rhythm && !Rhythm.CanMean(lostFieldAt);

    internal void Dispatch()
    {
        for (var count = raw.Count; count > 0; count--)
        {
            var (key, text, down, repeat) = raw.Dequeue();
            if (key != Key.None && down)
            {
                held.Add(key);
                var isLost = IsForLostField(key);
                // Who holds a key doesn't type on.
                if (!repeat) HandOf(key).Strike();
                if (isLost) continue;
            }
            else held.Remove(key);
            foreach (var target in targets.ToArray().Reverse())
            {
                if (target is Component { IsRunning: false }) continue;
                try
                {
                    if (text != '\0' ? target.Typed(text) : down ? target.KeyDown(key, repeat) : target.KeyUp(key)) break;
                }
                catch (Exception fault) { stage.OnFault(fault, $"key {key}"); }
            }
        }
        targets.RemoveAll(static t => t is IMortal { IsDestroyed: true });
    }
}
