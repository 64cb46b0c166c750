namespace Tessarn.Engine.Ocean;

/// <summary>Shares work among all cores many times a frame. Unlike the library's own loops it leaves no garbage behind.</summary>
static class Workers
{
    static readonly Lock turn = new();
    static readonly SemaphoreSlim start = new(0), finished = new(0);
    static readonly int helpers = Hire(Math.Clamp(Environment.ProcessorCount, 1, 8) - 1);
    static Action<int> job = static _ => { };
    static int next, count, busy;

    static int Hire(int helpers)
    {
        for (var i = 0; i < helpers; i++) new Thread(Serve) { IsBackground = true, Name = "waves" }.Start();
        return helpers;
    }

    /// <summary>Calls the work for each number below <paramref name="parts"/>, and waits for all of them.</summary>
    public static void Each(int parts, Action<int> work)
    {
        lock (turn)
        {
            (job, count, next, busy) = (work, parts, -1, helpers);
            if (helpers > 0) start.Release(helpers);
            Help();
            if (helpers > 0) finished.Wait();
        }
    }

    static void Help()
    {
        for (var part = Interlocked.Increment(ref next); part < count; part = Interlocked.Increment(ref next)) job(part);
    }

    static void Serve()
    {
        while (true)
        {
            start.Wait();
            Help();
            if (Interlocked.Decrement(ref busy) == 0) finished.Release();
        }
    }
}
