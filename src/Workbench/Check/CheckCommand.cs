using Tessarn.Engine.Resources;

namespace Tessarn.Workbench.Check;

/// <summary>
/// Loads everything that the game can load, opens every screen as a player who owns a little of all, and lists what is
/// missing or wrong.
/// </summary>
/// <remarks>
/// What is new to look for goes where it can be seen first: <see cref="ReadCheck"/> has files that can't be read or hold what nothing reads,
/// <see cref="TableCheck"/> figures that don't fit together, <see cref="FileCheck"/> what a file or a table names and isn't there,
/// <see cref="TextCheck"/> translations, and <see cref="ScreenCheck"/> what only shows on an open screen.
/// The slip that it is to find joins those of <c>CheckTests</c>.
/// </remarks>
static class CheckCommand
{
    public const string Use = "loads all content, opens every screen, and lists each fault";

    public static int Run(string[] args)
    {
        if (args.Length > 0) throw new ArgumentException("It takes no arguments");
        var problems = Problems(Console.WriteLine);
        foreach (var problem in problems) Console.WriteLine(problem);
        Console.WriteLine($"check: {problems.Count} problems");
        return problems.Count == 0 ? 0 : 1;
    }

    /// <param name="tell">Hears of each screen that was opened.</param>
    /// <param name="only">The files and screens that matter, by their last names; null for all.</param>
    public static List<string> Problems(Action<string> tell, Content? content = null, ISet<string>? only = null)
    {
        content ??= Content.Default();
        var unread = ReadCheck.Run(content);
        try { return [.. unread, .. Played(tell, content, only)]; }
        catch (Exception) when (unread.Count > 0) { return unread; }
        // Nothing starts with a list that is too short: the tables say which.
        catch (Exception) when (InTables().ToList() is { Count: > 0 } gaps) { return gaps.ConvertAll(static gap => gap.ToString()); }
    }

    static IEnumerable<Template.Problem> InTables() => TableCheck.Run().Select(static problem => new Template.Problem("shipConfig", 0, problem));

    static IEnumerable<string> Played(Action<string> tell, Content content, ISet<string>? only)
    {
        using var sample = new SampleGame("rich", content: content);
        var game = sample.Game;
        var files = new FileCheck(game.Stage);
        files.Run(only);
        if (!sample.Arrive()) content.Report(new(game.Stage.SceneName, 0, "The game stops in this scene"));
        foreach (var problem in InTables()) content.Report(problem);
        files.CheckNamed();
        var texts = new TextCheck(content);
        texts.Run();
        new ScreenCheck(game, texts, tell).Run(only);
        return game.Faults.Select(FirstLines).Distinct().Order(StringComparer.Ordinal).ToList();
    }

    /// <summary>What happened and where; the rest of the way there tells an author nothing.</summary>
    static string FirstLines(string fault) => string.Join(' ', fault.Split('\n').Take(2).Select(static line => line.Trim()));
}
