namespace Tessarn.Engine.Timing;

/// <summary>All the time there is in a game. The loop moves it on, once a frame; nobody else asks the machine.</summary>
public sealed class Clock
{
    public const float FixedDelta = 0.1f;
    /// <summary>A hitch longer than this is not made up for: a battle would run dozens of steps at once.</summary>
    const double LongestFrame = 1 / 3.0;

    readonly Func<DateTime>? live;
    readonly DateTime start;

    Clock(Func<DateTime>? live, DateTime start) { this.live = live; this.start = start; }

    /// <summary>A clock that tells the machine's own date.</summary>
    public static Clock Live() => new(() => DateTime.UtcNow, DateTime.UtcNow);
    /// <summary>A clock whose date moves only with its frames.</summary>
    public static Clock Driven(DateTime? start = null) => new(null, start ?? new DateTime(2026, 1, 5, 12, 0, 0, DateTimeKind.Utc));

    public bool IsDriven => live == null;
    /// <summary>1 is real speed; replays run at 2.</summary>
    public float Scale { get; set; } = 1;
    /// <summary>Scaled seconds of this frame.</summary>
    public float Delta { get; private set; }
    /// <summary>Unscaled seconds of this frame, as they were.</summary>
    public float RealDelta { get; private set; }
    /// <summary>Scaled seconds since the start.</summary>
    public double Time { get; private set; }
    /// <summary>Unscaled seconds since the start.</summary>
    public double RealTime { get; private set; }
    /// <summary>As <see cref="RealTime"/>, but a hitch counts as no more than the longest frame: nobody sees through it what has changed.</summary>
    public double SeenTime { get; private set; }
    public long Frame { get; private set; }
    public DateTime UtcNow => live?.Invoke() ?? start.AddSeconds(RealTime);

    /// <summary>
    /// How much of so many scaled seconds has gone each time it is asked, from 0 to 1: for a sequence that shows one step in a frame.
    /// </summary>
    public IEnumerable<float> Through(double seconds)
    {
        for (var start = Time; Time - start < seconds;) yield return (float)((Time - start) / seconds);
        yield return 1;
    }

    public void Advance(double realSeconds)
    {
        Frame++;
        RealTime += realSeconds;
        RealDelta = (float)realSeconds;
        var seen = Math.Min(realSeconds, LongestFrame);
        SeenTime += seen;
        Delta = (float)seen * Scale;
        Time += Delta;
    }
}
