using Tessarn.Shared.Base;
using Tessarn.Workbench;
using Tessarn.Workbench.Bake;
using Tessarn.Workbench.Evening;
using Tessarn.Workbench.Battle;
using Tessarn.Workbench.Check;
using Tessarn.Workbench.Measure;

Culture.Set();
var commands = new Dictionary<string, (string Use, Func<string[], int> Run)>
{
    ["road"] = ("[--account PRESET] [--battle MODE] [--data FOLDER] [--play]  walks from the start to the lobby without a window, through the battle if one waits", RoadCommand.Run),
    ["check"] = ("loads all content, opens every screen, and lists each fault", CheckCommand.Run),
    ["picture"] = (PictureCommand.Use, PictureCommand.Run),
    ["lobby"] = ("plays an evening in the lobby without a window, with a second player beside", EveningCommand.Run),
    ["battle"] = ("--mode NAME [--seed S] [--seeds N] [--account PRESET] [--player idle|objective] [--loss PERCENT] [--delay MS] [--replay FILE]  fights whole battles of a mode, or on a map", BattleCommand.Run),
    ["bake"] = (BakeCommand.Use, BakeCommand.Run),
    ["measure"] = ("[battle] [lobby] [net] [ui]  speed, as ratios against a bare yardstick; scene  what a frame of a battle costs; crowd  whether the servers hold 500 players, in seven minutes; sound [NAME]…  how loud sounds and a fight are", Benchmarks.Run),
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
return args.Length == 0 ? 0 : 1;
