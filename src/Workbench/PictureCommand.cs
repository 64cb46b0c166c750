/*
 * Saves pictures of a named screen, scene or template without showing a window. The constructor
 * reads the options and settles what the name means; Run then starts a game, with an account or
 * battle where wished, lets Show open the thing, plays and taps its way to the moment, and saves
 * one or more frames. Drawing stays off until shortly before the picture. Faults that the game has
 * gathered go to the error output and make the exit code 1, though the pictures are saved all the
 * same.
 */
using System.Globalization;
using Tessarn.Engine.Desktop;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;
using Tessarn.Shared.Tables;
using Tessarn.Workbench.Screens;

namespace Tessarn.Workbench;

/// <summary>Plays a scene, a screen of the lobby or a template up to a moment and saves what a player would see then.</summary>
sealed class PictureCommand
{
    public const string Use = "NAME FILE.png [--size 1280x720] [--after SECONDS] [--tap PATH]… [--language CODE] "
        + "[--account PRESET] [--battle NAME] [--frames COUNT]  saves what a screen, scene or template shows, "
        + "to a player in the lobby or in battle if one is named; a battle's map is fought over until then. "
        + "Seconds hold for the taps behind them, the last ones for the picture. "
        + "More than one frame become a film: FILE-00.png, FILE-01.png … 33 ms apart";
    /// <summary>
    /// The step in seconds by which the drawn stretch before the picture and the pace of a film are
    /// reckoned.
    /// </summary>
    const float FrameTime = 1 / 30f;

    readonly string name, file;
    readonly bool isScreen, isScene;
    readonly LaunchSettings wish;
    /// <summary>
    /// Each path with the seconds to play before it is tapped, in the order given.
    /// </summary>
    readonly List<(string Path, float After)> taps = [];
    int width = 1280, height = 720, frames = 1;
    /// <summary>
    /// While options are read this is the wait for whatever comes next; what remains at the end is
    /// the wait for the picture.
    /// </summary>
    float after = 1;

    public static int Run(string[] args) => new PictureCommand(args).Run();

    PictureCommand(string[] args)
    {
        if (args.Length < 2) throw new ArgumentException("A name and a file are needed");
        (name, file) = (args[0], Path.GetFullPath(args[1]));
        // A name can be both a screen and a scene; Show then opens the screen. If it is neither,
        // it is looked up as a template, and only there does an unknown name fail.
        var content = Content.Default();
        (isScreen, isScene) = (Open.All.ContainsKey(name), content.FileOf("Scenes/" + name, ".xml") != null);
        var start = new List<string>();
        // Options.Read turns a false answer, and a number that can't be parsed, into an error
        // naming the option. A size without exactly one x misses its case and so ends in default.
        Options.Read(args.AsSpan(2), (option, value) =>
        {
            switch (option)
            {
                case "--size" when value.Split('x') is [var x, var y]:
                    width = int.Parse(x, CultureInfo.InvariantCulture);
                    height = int.Parse(y, CultureInfo.InvariantCulture);
                    break;
                case "--after": after = float.Parse(value, CultureInfo.InvariantCulture); break;
                case "--frames": frames = int.Parse(value, CultureInfo.InvariantCulture); break;
                // Order matters: "--after 2 --tap A --after 5 --tap B --after 1" taps A after 2 s,
                // B 5 s later, and takes the picture 1 s after that. A tap without its own --after
                // repeats the last wait.
                case "--tap": taps.Add((value, after)); break;
                // These are only gathered here, and LaunchSettings reads them together below.
                case "--account" or "--battle" or "--language": start.AddRange([option, value]); break;
                default: return false;
            }
            return true;
        });
        wish = LaunchSettings.Read(content, [.. start]);
        // Must come before the next line, which searches the maps in these tables.
        Harbour.Tables.Load();
        // The name of a battle's map is enough to start a battle on it: the matching map's svg
        // becomes the battle. A battle named in the options goes first, and a name that matches no
        // map leaves it empty.
        if (wish.battle == "") wish.battle = ShipDB.maps.Find(map => name == $"battelSea_{map.id}")?.svg ?? "";
        // Screens are opened from a lobby, so a player is needed even if none was named.
        if (wish.account == "" && isScreen) wish.account = "rich";
    }

    int Run()
    {
        using var data = new ScratchFolder();
        // Without a wish there is no sample, and a bare game starts on the scratch folder,
        // straight in the scene if the name is one.
        using var sample = wish.Wish == "" ? null : new SampleGame(wish.account, wish.battle, language: wish.language, seed: 1);
        var game = sample?.Game ?? new(new() { data = data.Path, scene = isScene ? name : "", language = wish.language });
        using var window = GameWindow.Hidden(game.Stage, width, height);
        window.IsDrawing = false;
        game.Stage.Frame(0);
        // Only a sample has a way to go. Without one the left side is null, which isn't equal to
        // false, so the bare game goes on.
        if (sample?.Arrive() == false) throw new InvalidOperationException($"The way ends in the scene {game.Stage.SceneName}");
        Show(game);

        var helmsman = new Helmsman(game);
        foreach (var (path, wait) in taps)
        {
            Play(wait);
            game.Hand.Tap(path);
        }
        // Only the end is drawn: a battle's picture effects build up over a second, the lobby has none.
        var drawn = Math.Clamp(after, 2 * FrameTime, isScreen ? 4 * FrameTime : 1);
        // With --after 5 a screen plays about 4.87 s undrawn and 0.13 s drawn, anything else 4 s
        // and 1 s. At least two frames' time is drawn, even after 0 s.
        Play(after - drawn);
        window.IsDrawing = true;
        Play(drawn);
        for (var i = 0; i < frames; i++)
        {
            if (i > 0) Play(FrameTime / 2);
            // A single picture goes to the file as named. A film puts the number before the
            // ending: sea.png becomes sea-00.png, sea-01.png and so on.
            window.Picture.Save(frames == 1 ? file : $"{file[..^Path.GetExtension(file).Length]}-{i:00}.png");
        }
        foreach (var fault in game.Faults) Console.Error.WriteLine(fault);
        return game.Faults.Count == 0 ? 0 : 1;

        // In a battle the helmsman plays, so the ship is steered while time passes; elsewhere the
        // game just runs.
        void Play(float seconds)
        {
            if (wish.battle == "") game.Play(seconds);
            else helmsman.Play(seconds);
        }
    }

    /// <summary>Opens a screen of the lobby or a scene, or puts a template on a bare canvas.</summary>
    void Show(DrivenGame game)
    {
        if (isScreen)
        {
            // The lobby gets a second to run before the screen is opened on it.
            game.Play(1);
            Open.All[name](game.Lobby);
        }
        else if (isScene)
        {
            // In a battle the scene is left as it is, and a game that already started in the
            // wished scene doesn't load it twice.
            if (wish.battle == "" && game.Stage.SceneName != name) game.Stage.LoadScene(name);
        }
        else
        {
            var template = game.Stage.Content.Named(name) ?? throw new ArgumentException($"There is no screen, scene or template called {name}");
            var root = new SceneObject("UI Root");
            root.Add<UiRoot>();
            root.Add<Panel>();
            var camera = new SceneObject("Camera", root.Transform).Add<Camera>();
            camera.Object.Add<CanvasCamera>();
            // The camera's object takes the template's layer, so the two match whatever layer the
            // template was made for.
            if (template.Instantiate(root.Transform) is { } shown) camera.Object.Layer = shown.Layer;
        }
    }
}
