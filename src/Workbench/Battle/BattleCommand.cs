/*
 * Runs one battle or a series of them from the command line and prints each result as a line of
 * JSON. Run reads the options, plays a fresh Match for each seed and gathers the results and the
 * damage of each ship type. A single battle is also watched at two frame rates, a series is summed
 * up by TellSeries, and PlayAgain checks a recording if a file is named. The exit code tells
 * whether game and server agreed.
 */
using System.Globalization;
using System.Text.Json;
using Tessarn.Engine.Resources;
using Tessarn.Game.Services;
using Tessarn.Harbour;
using Tessarn.Shared.Account;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Workbench.Battle;

/// <summary>Plays battles without a window, in seconds each, and tells how they went.</summary>
static class BattleCommand
{
    public const string Use = "--mode NAME [--seed S] [--seeds N] [--account PRESET] [--player idle|objective] [--loss PERCENT] [--delay MS] "
        + "[--replay FILE]  fights whole battles of a mode, or on a map";

    /// <summary>Whoever aims from a place that is so far from his ship's misses.</summary>
    const double FarApart = 2;

    /// <summary>What a side has whose escort or assault has come half the way and no further.</summary>
    const int HalfWay = 49;

    /// <summary>
    /// Gives the properties of the result records the same style of name as the summary in
    /// TellSeries has.
    /// </summary>
    static readonly JsonSerializerOptions json = new() { PropertyNamingPolicy = JsonNamingPolicy.CamelCase };

    public static int Run(string[] args)
    {
        var (options, seeds, replay) = (new MatchOptions(""), 1, (string?)null);
        Options.Read(args, (option, value) =>
        {
            switch (option)
            {
                case "--mode": options = options with { Battle = LaunchSettings.Read(Content.Default(), "--battle", value).battle }; break;
                case "--seed": options = options with { Seed = int.Parse(value, CultureInfo.InvariantCulture) }; break;
                case "--seeds": seeds = int.Parse(value, CultureInfo.InvariantCulture); break;
                case "--account": options = options with { Account = LaunchSettings.Read(Content.Default(), option, value).account }; break;
                // Any other value fails the guard and falls to the default, which answers false as
                // for an unknown option.
                case "--player" when value is "idle" or "objective": options = options with { IsIdle = value == "idle" }; break;
                case "--loss": options = options with { Loss = double.Parse(value, CultureInfo.InvariantCulture) }; break;
                case "--delay": options = options with { Delay = double.Parse(value, CultureInfo.InvariantCulture) }; break;
                case "--replay": replay = value; break;
                default: return false;
            }
            return true;
        });
        if (options.Battle == "") throw new ArgumentException("--mode is needed");
        Tables.Load();

        var results = new List<MatchResult>();
        var classes = new Dictionary<string, List<float>>();
        // Match picks the player's side by seed % 2 + 1, so an even number of seeds plays both
        // sides equally often.
        for (var seed = options.Seed; seed < options.Seed + seeds; seed++)
        {
            // Each match is disposed of before the next begins. They can't overlap, because a
            // Match sets the network, the settings and the player for the whole process. Only a
            // single battle tells its events line by line.
            using var match = new Match(options with { Seed = seed }, seeds == 1 ? Console.WriteLine : static _ => { });
            var result = match.Play();
            results.Add(result);
            foreach (var seat in match.Fight.Seats)
            {
                // One figure for each seat of both sides, listed under its ship type; the list is
                // made when a type first turns up.
                var type = seat.Body.property.basePro.ship_type;
                (classes.TryGetValue(type, out var damage) ? damage : classes[type] = []).Add(seat.Tally.Damage);
            }
            Console.WriteLine(JsonSerializer.Serialize(result, json));
            // Each seed writes to the same file, so after a series it holds the last battle.
            if (replay != null) PlayAgain(match, result, replay);
        }
        if (seeds == 1 && results[0].Mode != (int)GAME_MODE.GM_Guide)
            foreach (var fps in (ReadOnlySpan<int>)[30, 60]) Console.WriteLine(JsonSerializer.Serialize(Onlooker.Watch(options, fps), json));
        if (seeds > 1) TellSeries(results, classes);
        // One frame of divergence in any battle fails the run, but the distance counts only on
        // average: 1.5 and 2.3 make 1.9 and pass.
        return results.TrueForAll(static r => r.Divergence == 0) && results.Average(static r => r.Apart) < FarApart ? 0 : 1;
    }

    /// <summary>
    /// Expects at least one result and takes the mode from the first. In a draw the player's own
    /// score counts as the loser's.
    /// </summary>
    static void TellSeries(List<MatchResult> results, Dictionary<string, List<float>> classes)
    {
        // The player's side has the first figure.
        int Loser(MatchResult r) => r.Winner == 1 ? r.Scores[1] : r.Scores[0];
        // Winner is told from the player's view and Side is his team, so they are equal just when
        // team 1 has won: as 1 and 1, or as 2 and 2 when he sat in team 2 and lost. A draw is 0
        // and never matches.
        Console.WriteLine(JsonSerializer.Serialize(new
        {
            mode = Wishes.Modes[results[0].Mode],
            wins = results.Count(static r => r.Winner == 1),
            losses = results.Count(static r => r.Winner == 2),
            draws = results.Count(static r => r.Winner == 0),
            winsByFirstSide = results.Count(static r => r.Winner == r.Side),
            seconds = (int)results.Average(static r => r.Seconds),
            shortest = (int)results.Min(static r => r.Seconds),
            sunk = (int)results.Average(static r => r.Sunk),
            loserScored = results.Count(r => Loser(r) > 0),
            stoppedHalfWay = results.Count(r => Loser(r) == HalfWay),
            loserScore = (int)results.Average(Loser),
            divergence = results.Sum(static r => r.Divergence),
            throws = results.Sum(static r => r.Throws),
            apart = Math.Round(results.Average(static r => r.Apart), 2),
        }, json));
        // The average over all ships, not over types, so a type that sails often weighs more. With
        // 10, 10, 10 for one and 50 for another it is 20, and the types stand at 0.50 and 2.50.
        var average = classes.Values.SelectMany(static damage => damage).Average();
        foreach (var (type, damage) in classes.OrderBy(static c => c.Key))
            Console.WriteLine($"  {type,-4} {damage.Average(),9:#,0} damage, {damage.Average() / average:0.00} of the average");
    }

    static void PlayAgain(Match match, MatchResult result, string file)
    {
        // Reads back what it has just written, so the file itself is tested and not only the text
        // in memory.
        File.WriteAllText(file, match.Recording);
        var (frame, rows) = Match.Replay(File.ReadAllText(file));
        Console.WriteLine($"replay of {match.Recording.Length:#,0} letters: frame {frame}, {rows.SelfScore} : {rows.EnemyScore}");
        // Scores has the player's figure first, as SelfScore does. The last frame must match as
        // well, so a replay that reaches the same score at another time fails.
        var endsAsFought = frame == result.Frames && rows.SelfScore == result.Scores[0] && rows.EnemyScore == result.Scores[1];
        if (!endsAsFought) throw new InvalidOperationException("The replay ends otherwise than the battle did");
    }
}
