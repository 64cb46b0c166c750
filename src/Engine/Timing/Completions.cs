using System.Collections.Concurrent;

namespace Tessarn.Engine.Timing;

/// <summary>
/// What sockets, HTTP and background work have to tell: it waits here for the main thread.
/// It also counts the real work that is out, so that a driven clock never runs ahead of it.
/// </summary>
public sealed class Completions
{
    readonly ConcurrentQueue<Action> waiting = new();
    readonly ManualResetEventSlim changed = new();
    int outstanding;

    public bool IsWorkOut => Volatile.Read(ref outstanding) > 0;

    public void Post(Action action)
    {
        waiting.Enqueue(action);
        changed.Set();
    }

    /// <summary>Says that real work has begun; dispose it when its result has been posted.</summary>
    public IDisposable Begin()
    {
        Interlocked.Increment(ref outstanding);
        return new Work(this);
    }

    /// <summary>For a driven clock: waits until something came or no work is out any more.</summary>
    public void WaitForWork(TimeSpan longest)
    {
        var until = DateTime.UtcNow + longest;
        while (IsWorkOut && waiting.IsEmpty && DateTime.UtcNow < until)
        {
            changed.Wait(TimeSpan.FromMilliseconds(20));
            changed.Reset();
        }
    }

    internal void Run(Stage stage)
    {
        for (var count = waiting.Count; count > 0 && waiting.TryDequeue(out var action); count--)
        {
            try { action(); }
            catch (Exception fault) { stage.OnFault(fault, "completion"); }
        }
    }

    sealed class Work(Completions owner) : IDisposable
    {
        int done;
        public void Dispose()
        {
            if (Interlocked.Exchange(ref done, 1) != 0) return;
            Interlocked.Decrement(ref owner.outstanding);
            owner.changed.Set();
        }
    }
}
