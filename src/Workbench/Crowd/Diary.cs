namespace Tessarn.Workbench.Crowd;

/// <summary>What all of a crowd have seen, a page for each minute. Any thread writes in it.</summary>
sealed class Diary
{
    public sealed class Page
    {
        public readonly Spread Frames = new(), Commands = new();
        public int Battles;
    }

    public Page Today { get; private set; } = new();

    /// <summary>Begins a new page and gives back the last one.</summary>
    public Page Turn()
    {
        var last = Today;
        Today = new();
        return last;
    }
}

/// <summary>How often something took how many milliseconds.</summary>
sealed class Spread
{
    readonly int[] counts = new int[60_000];

    public void Add(TimeSpan time) => Interlocked.Increment(ref counts[Math.Clamp((int)Math.Round(time.TotalMilliseconds), 0, counts.Length - 1)]);

    /// <summary>The time that so great a share of them stays within.</summary>
    public int Within(double share)
    {
        var left = counts.Sum() * share;
        return Array.FindIndex(counts, count => (left -= count) <= 0);
    }
}
