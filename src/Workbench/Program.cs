/*
 * Runs one workbench command from the command line: the first argument is looked up in a table of
 * names, and the rest go to that command's Run, whose result becomes the exit code. A plain
 * ArgumentException brings its message and the command's usage, and a missing platform feature
 * brings its message alone; both end with 1.
 */
using Tessarn.Shared.Base;
using Tessarn.Workbench;
using Tessarn.Workbench.Bake;
using Tessarn.Workbench.Battle;
using Tessarn.Workbench.Check;
using Tessarn.Workbench.Evening;
using Tessarn.Workbench.Measure;

Culture.Set();
var commands = new Dictionary<string, (string Use, Func<string[], int> Run)>
{
    ["road"] = (RoadCommand.Use, RoadCommand.Run),
    ["check"] = (CheckCommand.Use, CheckCommand.Run),
    ["picture"] = (PictureCommand.Use, PictureCommand.Run),
    ["evening"] = (EveningCommand.Use, EveningCommand.Run),
    ["battle"] = (BattleCommand.Use, BattleCommand.Run),
    ["bake"] = (BakeCommand.Use, BakeCommand.Run),
    ["measure"] = (MeasureCommand.Use, MeasureCommand.Run),
};

if (args.Length > 0 && commands.TryGetValue(args[0], out var command))
    try { return command.Run(args[1..]); }
    // Not those that derive from it: an index past the end is a slip in the content or here.
    catch (ArgumentException wrong) when (wrong.GetType() == typeof(ArgumentException))
    {
        Console.Error.WriteLine($"{wrong.Message}\nWorkbench {args[0]} {command.Use}");
        return 1;
    }
    catch (PlatformNotSupportedException lack)
    {
        Console.Error.WriteLine(lack.Message);
        return 1;
    }
foreach (var (name, (use, _)) in commands) Console.WriteLine($"Workbench {name} {use}");
// Reached without a known command: asking for nothing prints the list and succeeds, an unknown
// name prints it and fails.
return args.Length == 0 ? 0 : 1;
