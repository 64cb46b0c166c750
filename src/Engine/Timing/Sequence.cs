namespace Tessarn.Engine.Timing;

/// <summary>What a timed sequence waits for: <c>yield return Wait.Seconds(1)</c>.</summary>
public readonly struct Wait
{
    internal enum Kind : byte { NextFrame, Seconds, FixedStep, FrameEnd, Sequence, Condition }
    internal Kind For { get; private init; }
    internal float Time { get; private init; }
    internal object? What { get; private init; }

    public static readonly Wait NextFrame = default;
    /// <summary>The next fixed step of the simulation.</summary>
    public static readonly Wait FixedStep = new() { For = Kind.FixedStep };
    /// <summary>After this frame has been drawn.</summary>
    public static readonly Wait FrameEnd = new() { For = Kind.FrameEnd };
    /// <summary>Scaled seconds; even none means a later frame.</summary>
    public static Wait Seconds(float seconds) => new() { For = Kind.Seconds, Time = seconds };
    public static Wait Until(Sequence other) => new() { For = Kind.Sequence, What = other };
    /// <summary>Asked at each frame's end. One that holds already costs no frame.</summary>
    public static Wait Until(Func<bool> condition) => new() { For = Kind.Condition, What = condition };
}

/// <summary>A running iterator that belongs to a component and ends with it.</summary>
public sealed class Sequence
{
    readonly Component owner;
    internal readonly IEnumerator<Wait> Steps;
    internal Wait Waiting;
    internal double Due;
    internal long WaitsSinceFrame;
    bool isAdvancing;

    internal Sequence(Component owner, IEnumerator<Wait> steps, string name) { this.owner = owner; Steps = steps; Name = name; }

    public string Name { get; }
    public bool IsRunning { get; private set; } = true;

    public void Stop()
    {
        if (!IsRunning) return;
        IsRunning = false;
        owner.Forget(this);
        if (!isAdvancing) Steps.Dispose();
    }

    /// <summary>Runs up to the next wait; one whose condition holds already is passed at once.</summary>
    internal void Advance(Clock clock)
    {
        isAdvancing = true;
        try
        {
            while (IsRunning)
            {
                if (!Steps.MoveNext()) { Stop(); break; }
                Waiting = Steps.Current;
                WaitsSinceFrame = clock.Frame;
                Due = clock.Time + Waiting.Time;
                if (!(Waiting.For is Wait.Kind.Sequence or Wait.Kind.Condition && ConditionHolds)) break;
            }
        }
        catch (Exception fault) { Fail(fault); }
        finally { isAdvancing = false; }
        // An iterator can't be closed from inside its own step.
        if (!IsRunning) Steps.Dispose();
    }

    void Fail(Exception fault)
    {
        Stop();
        owner.Stage.Report(fault, owner, Name.Length > 0 ? Name : "sequence");
    }

    internal bool ConditionHolds
    {
        get
        {
            if (Waiting.What is Sequence other) return !other.IsRunning;
            try { return ((Func<bool>)Waiting.What!)(); }
            catch (Exception fault) { Fail(fault); return false; }
        }
    }
}

/// <summary>All running sequences of a stage, woken at the points of the frame that they wait for.</summary>
sealed class SequenceRunner(Clock clock)
{
    readonly List<Sequence> running = [];

    public void Begin(Sequence sequence)
    {
        sequence.Advance(clock);
        if (sequence.IsRunning) running.Add(sequence);
    }

    public void AfterFixedStep() => Resume(static (s, _) => s.Waiting.For == Wait.Kind.FixedStep);

    public void InFrame() => Resume(static (s, clock) => s.WaitsSinceFrame < clock.Frame && s.Waiting.For switch
    {
        Wait.Kind.NextFrame => true,
        Wait.Kind.Seconds => clock.Time >= s.Due,
        Wait.Kind.Sequence => s.ConditionHolds,
        _ => false,
    });

    public void AtFrameEnd() => Resume(static (s, _) => s.Waiting.For switch
    {
        Wait.Kind.FrameEnd => true,
        Wait.Kind.Condition => s.ConditionHolds,
        _ => false,
    });

    void Resume(Func<Sequence, Clock, bool> isDue)
    {
        // Those begun or waiting anew during this pass have had their turn.
        var count = running.Count;
        for (var i = 0; i < count; i++)
            if (running[i].IsRunning && isDue(running[i], clock)) running[i].Advance(clock);
        running.RemoveAll(static s => !s.IsRunning);
    }
}
