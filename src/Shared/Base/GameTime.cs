namespace Tessarn.Shared.Base;

/// <summary>The server's clock: this machine's, moved by the difference that the last login told.</summary>
public static class GameTime
{
    /// <summary>Seconds that this machine is ahead of the server.</summary>
    public static long timeDif;

    /// <summary>A game that is driven without a window has a clock of its own.</summary>
    static DateTime Utc => Stage.HasCurrent ? Stage.Current.Clock.UtcNow : DateTime.UtcNow;

    public static void SynTimes(long l) => timeDif = GetLocalTime() - l;

    public static long getTime() => GetLocalTime() - timeDif;
    public static long GetLocalTime() => (Utc - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerSecond;
    public static long GetLocalTick() => (Utc - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond;

    /// <summary>Seconds as the clock on the wall counts them: play-time rules follow the player's own day.</summary>
    public static long GetLocalTimeTs() => (Utc.ToLocalTime() - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerSecond;

    public static DateTime GetTimeFromSec(long sec) => DateTime.UnixEpoch.AddSeconds(sec).ToLocalTime();
    /// <summary>A length of play as a clock shows it: 5:07.</summary>
    public static string MinutesSeconds(int seconds) => $"{seconds / 60}:{seconds % 60:00}";
}
