using System.Diagnostics;
using Tessarn.Workbench.Crowd;

namespace Tessarn.Workbench.Measure;

/// <summary>
/// One line of a measurement: what the game takes for a job, what a bare yardstick takes for it in the same run,
/// and how many times as much the game may take. Both give seconds.
/// </summary>
public sealed record Benchmark(string Job, string Yardstick, double AtMost, Func<double> Game, Func<double> Bare);

public static class Benchmarks
{
    const int Rounds = 7;

    static readonly Dictionary<string, Func<IEnumerable<Benchmark>>> rooms = new()
    {
        ["battle"] = BattleBenchmarks.All,
        ["lobby"] = LobbyBenchmarks.All,
        ["net"] = NetBenchmarks.All,
        ["ui"] = InterfaceBenchmarks.All,
    };

    /// <summary>Measures the rooms that are named, or all. Fails when a ratio is past its limit.</summary>
    public static int Run(string[] names)
    {
        if (names is ["scene"])
        {
            SceneMeasure.Tell();
            return 0;
        }
        if (names is ["crowd"]) return CrowdMeasure.Run();
        if (names is ["sound", .. var some]) return SoundMeasure.Run(some);
        if (names.FirstOrDefault(static name => !rooms.ContainsKey(name)) is { } stranger) throw new ArgumentException($"Nothing to measure is called {stranger}");
        var allHold = true;
        foreach (var benchmark in (names.Length == 0 ? rooms.Keys : names.AsEnumerable()).SelectMany(name => rooms[name]()))
        {
            var (game, bare) = Measure(benchmark);
            var holds = game <= bare * benchmark.AtMost;
            allHold &= holds;
            Console.WriteLine($"{benchmark.Job}: {Show(game)}, {benchmark.Yardstick} {Show(bare)}: {game / bare:f2} times (at most {benchmark.AtMost}){(holds ? "" : "  TOO SLOW")}");
        }
        return allHold ? 0 : 1;
    }

    /// <summary>The best of several rounds taken in turn: other work on the machine can only make a round longer.</summary>
    static (double Game, double Bare) Measure(Benchmark benchmark)
    {
        double game = double.MaxValue, bare = double.MaxValue;
        for (var round = 0; round < Rounds; round++)
        {
            game = Math.Min(game, benchmark.Game());
            bare = Math.Min(bare, benchmark.Bare());
        }
        return (game, bare);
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
