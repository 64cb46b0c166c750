using System.Diagnostics;

namespace Tessarn.Workbench.Measure;

/// <summary>
/// One line of a measurement: what the game takes for a job, what a bare yardstick takes for it in the same run,
/// and how many times as much the game may take. Both give seconds.
/// </summary>
sealed record Benchmark(string Job, string Yardstick, double AtMost, Func<double> Game, Func<double> Bare)
{
    const int Rounds = 7;

    /// <summary>Measures, tells, and answers whether the game is fast enough.</summary>
    public bool Holds()
    {
        // The best of several rounds taken in turn: other work on the machine can only make a round longer.
        double game = double.MaxValue, bare = double.MaxValue;
        for (var round = 0; round < Rounds; round++)
        {
            game = Math.Min(game, Game());
            bare = Math.Min(bare, Bare());
        }
        var holds = game <= bare * AtMost;
        Console.WriteLine($"{Job}: {Show(game)}, {Yardstick} {Show(bare)}: {game / bare:f2} times (at most {AtMost}){(holds ? "" : "  TOO SLOW")}");
        return holds;
    }

    /// <summary>Seconds that a job takes, when it is done so many times in a row.</summary>
    public static double Each(int times, Action job)
    {
        var watch = Stopwatch.StartNew();
        for (var i = 0; i < times; i++) job();
        return watch.Elapsed.TotalSeconds / times;
    }

    static string Show(double seconds) => seconds < 1e-4 ? $"{seconds * 1e6:f2} µs" : $"{seconds * 1e3:f1} ms";
}
