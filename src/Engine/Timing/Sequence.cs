namespace Tessarn.Engine.Timing;

/// <summary>A running iterator (a coroutine) that belongs to a component and ends with it.</summary>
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
