using System.Globalization;
using Tessarn.Engine.Desktop;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Tessarn.Workbench.Screens;

namespace Tessarn.Workbench;

/// <summary>Plays a scene, a screen of the lobby or a template up to a moment and saves what a player would see then.</summary>
static class PictureCommand
{
    public const string Use = "NAME FILE.png [--size 1280x720] [--after SECONDS] [--tap PATH]… [--language CODE] [--account PRESET] [--battle MODE] [--frames COUNT]  saves what a screen, scene or template shows, to a player in the lobby or in battle if one is named; a battle's map is fought over until then. Seconds hold for the taps behind them, the last ones for the picture. More than one frame become a film: FILE-00.png, FILE-01.png … 33 ms apart";
    const string BattleScenes = "battelSea_";
    const float FrameTime = 1 / 30f;

    public static int Run(string[] args)
    {
        var (width, height, after, frames) = (1280, 720, 1f, 1);
        var taps = new List<(string Path, float After)>();
        var (account, battle, language) = ("", "", "");
        try
        {
            if (args.Length < 2 || args.Length % 2 != 0) throw new FormatException("a name and a file are needed, and a value for each option");
            for (var i = 2; i < args.Length; i += 2)
                switch (args[i])
                {
                    case "--size" when args[i + 1].Split('x') is [var x, var y]: (width, height) = (int.Parse(x, CultureInfo.InvariantCulture), int.Parse(y, CultureInfo.InvariantCulture)); break;
                    case "--after": after = float.Parse(args[i + 1], CultureInfo.InvariantCulture); break;
                    case "--account": account = args[i + 1]; break;
                    case "--language": language = args[i + 1]; break;
                    case "--battle": battle = args[i + 1]; break;
                    case "--frames": frames = int.Parse(args[i + 1], CultureInfo.InvariantCulture); break;
                    case "--tap": taps.Add((args[i + 1], after)); break;
                    default: throw new FormatException($"{args[i]} {args[i + 1]} is not understood");
                }
        }
        catch (FormatException fault) { throw new ArgumentException(fault.Message); }

        if (battle == "" && args[0].StartsWith(BattleScenes, StringComparison.Ordinal) && int.TryParse(args[0].AsSpan(BattleScenes.Length), CultureInfo.InvariantCulture, out var map))
        {
            Harbour.Tables.Load();
            battle = ShipDB.GetMapInfo(map)?.mode.ToLowerInvariant() ?? "";
        }
        var problems = 0;
        var isScreen = Open.All.TryGetValue(args[0], out var open);
        if (isScreen && account == "") account = "rich";
        using var sample = account.Length + battle.Length > 0 ? new SampleGame(account, battle, language: language, seed: 1) : null;
        using var data = sample == null ? new ScratchFolder() : null;
        var game = sample?.Game ?? new DrivenGame(new LaunchSettings { data = data!.Path, scene = ResourceLoader.Has("Scenes/" + args[0]) ? args[0] : "", language = language });
        var content = game.Stage.Content;
        content.OnProblem = problem => { problems++; Console.Error.WriteLine(problem); };
        using var window = GameWindow.Hidden(game.Stage, width, height);
        window.IsDrawing = false;
        game.Stage.Frame(0);
        if (sample?.Arrive() == false)
        {
            Console.Error.WriteLine($"The way ends in the scene {game.Stage.SceneName}");
            return 1;
        }
        if (isScreen)
        {
            game.Play(1);
            open!(game.Lobby);
        }
        else if (content.Template("Scenes/" + args[0]) != null)
        {
            if (game.Stage.SceneName != args[0] && battle.Length == 0) game.Stage.LoadScene(args[0]);
        }
        else if (!ShowAlone(content, args[0]))
        {
            Console.Error.WriteLine($"There is no scene and no template called {args[0]}");
            return 1;
        }
        var captain = new Captain(game);
        foreach (var (path, wait) in taps)
        {
            game.Play(wait);
            game.Hand.Tap(path);
        }
        // Only the end is drawn: a battle's picture effects build up over a second, the lobby has none.
        var drawn = Math.Clamp(after, 2 * FrameTime, isScreen ? 4 * FrameTime : 1);
        Play(after - drawn);
        window.IsDrawing = true;
        Play(drawn);
        var file = Path.GetFullPath(args[1]);
        for (var i = 0; i < frames; i++)
        {
            if (i > 0) Play(FrameTime / 2);
            window.Picture.Save(frames == 1 ? file : $"{file[..^Path.GetExtension(file).Length]}-{i:00}.png");
        }
        foreach (var fault in game.Faults) Console.Error.WriteLine(fault);
        return problems + game.Faults.Count == 0 ? 0 : 1;

        void Play(float seconds) => game.PlayUntil(() => { if (battle != "") captain.Play(); return false; }, seconds);
    }

    /// <summary>Puts a template on a bare canvas, by its path or its last name.</summary>
    static bool ShowAlone(Content content, string name)
    {
        if (content.Named(name) is not { } template) return false;
        var root = new SceneObject("UI Root");
        root.Add<UiRoot>();
        root.Add<Panel>();
        var camera = new SceneObject("Camera", root.Transform).Add<Camera>();
        camera.Object.Add<CanvasCamera>();
        if (template.Instantiate(root.Transform) is not { } shown) return false;
        camera.Layer = shown.Layer;
        return true;
    }
}
