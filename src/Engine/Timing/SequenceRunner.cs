namespace Tessarn.Engine.Timing;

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
