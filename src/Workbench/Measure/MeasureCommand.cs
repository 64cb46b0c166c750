/*
 * Turns the words on the command line into one measurement and its outcome into an exit code. A
 * lone scene or crowd, or sound with optional names behind it, goes to its own measure; other
 * words are keys of rooms, whose benchmarks run one after another.
 */
using Tessarn.Workbench.Crowd;

namespace Tessarn.Workbench.Measure;

static class MeasureCommand
{
    public const string Use = "[battle] [lobby] [net] [ui]  speed, as ratios against a bare yardstick; scene  what a frame of a battle costs; "
        + "crowd  whether the servers hold 500 players, in seven minutes; sound [NAME]…  how loud sounds and a fight are";

    /// <summary>
    /// The methods are stored uncalled, so a room's benchmarks are made only once Run comes to it.
    /// </summary>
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
        // All names are checked before the first benchmark starts, so a mistyped last one costs no
        // waiting. The words handled above are no rooms: "scene battle" ends here, with scene as
        // the stranger.
        if (names.FirstOrDefault(static name => !rooms.ContainsKey(name)) is { } stranger)
            throw new ArgumentException($"Nothing to measure is called {stranger}");
        var allHold = true;
        // &= doesn't stop at the first false, so the rest is still measured and told after a
        // failure.
        foreach (var room in names.Length == 0 ? rooms.Keys : names.AsEnumerable())
            foreach (var benchmark in rooms[room]()) allHold &= benchmark.Holds();
        return allHold ? 0 : 1;
    }
}
