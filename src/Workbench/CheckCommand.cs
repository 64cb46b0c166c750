using System.Text.Json;
using System.Text.RegularExpressions;
using System.Xml;
using System.Xml.Linq;
using SkiaSharp;
using Tessarn.Engine.Desktop.Interface;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Sound;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Battle.World.Models;
using Tessarn.Game.Ui;
using Tessarn.Shared.Tables;

namespace Tessarn.Workbench;

/// <summary>
/// Loads everything that the game can load, opens every template in the lobby of a player who owns a little of all,
/// and lists what is missing or wrong.
/// </summary>
sealed partial class CheckCommand
{
    [GeneratedRegex("^[A-Z0-9]+(_[A-Z0-9]+)+$")] private static partial Regex LooksLikeKey { get; }

    readonly SortedSet<string> problems = new(StringComparer.Ordinal);
    readonly HashSet<string> texts = [];
    SoundShelf sounds = null!;

    public static int Run(string[] args)
    {
        if (args.Length > 0) throw new ArgumentException("It takes no arguments");
        var check = new CheckCommand();
        var resources = check.All();
        foreach (var problem in check.problems) Console.WriteLine(problem);
        Console.WriteLine($"check: {resources} resources, {check.problems.Count} problems");
        return check.problems.Count == 0 ? 0 : 1;
    }

    int All()
    {
        using var sample = new SampleGame("rich");
        var game = sample.Game;
        var content = game.Stage.Content;
        content.OnProblem = problem => problems.Add(problem.ToString());
        sounds = game.Stage.Sounds;
        var files = content.Files.Order(StringComparer.Ordinal).ToArray();
        foreach (var file in files) Read(content, file);
        if (!sample.Arrive()) problems.Add($"The game stops in the scene {game.Stage.SceneName}");
        game.Play(1);
        foreach (var problem in TableCheck.Run()) problems.Add(problem);
        CheckPictures(game.Stage);
        foreach (var file in files) if (file.EndsWith(".xml", StringComparison.Ordinal)) Open(game, file[..^4]);
        foreach (var fault in game.Faults) problems.Add(FirstLines(fault));
        return files.Length;
    }

    void Read(Content content, string file)
    {
        var path = Path.Combine(content.Folder, file);
        try
        {
            switch (Path.GetExtension(file))
            {
                case ".json":
                    using (var table = JsonDocument.Parse(File.ReadAllText(path)))
                        if (file.StartsWith("Language/", StringComparison.Ordinal))
                            foreach (var part in table.RootElement.EnumerateArray()) foreach (var text in part.EnumerateObject()) texts.Add(text.Name);
                    break;
                case ".svg":
                    CheckReferences(file, content);
                    break;
                case ".xml":
                    foreach (var attribute in XDocument.Load(path).Descendants().Attributes())
                        if (SoundOf(attribute) is { } sound && content.FileOf("sounds/" + sound, ".sound") == null) problems.Add($"{file}: there is no sound '{sound}'");
                    break;
                case ".sound":
                    sounds.Find(file[..^6]);
                    break;
                case ".png" or ".jpg" or ".webp":
                    using (var codec = SKCodec.Create(path))
                        if (codec?.GetPixels(out _) != SKCodecResult.Success) problems.Add($"{file}: this is no whole picture");
                    break;
                case ".vs" or ".fs" or ".glsl":
                    foreach (var line in File.ReadLines(path))
                        if (line.StartsWith("#include ", StringComparison.Ordinal) && content.FileOf("shaders/" + line[9..].Trim(), ".glsl") == null) problems.Add($"{file}: there is nothing to {line[1..]}");
                    break;
                case ".model":
                    if (ShipModels.Of(Path.GetFileNameWithoutExtension(file)) == ShipModel.None) problems.Add($"{file}: this is no model");
                    break;
                case ".land":
                    var land = new SceneObject("Land");
                    land.Add(new MapIslands { Map = Path.GetFileNameWithoutExtension(file) });
                    if (land.Transform.ChildCount == 0) problems.Add($"{file}: this is no land");
                    land.DestroyNow();
                    break;
            }
        }
        catch (Exception fault) when (fault is JsonException or XmlException) { problems.Add($"{file}: {fault.Message}"); }
    }

    /// <summary>What the tables name must stand on one of the sheets.</summary>
    void CheckPictures(Stage stage)
    {
        var sheets = new SpriteSheets(stage.Content);
        var drawn = stage.Content.Files.Where(static file => file.StartsWith("art/", StringComparison.Ordinal)).SelectMany(file => sheets.Sheet(file[4..^4]).Keys).ToHashSet();
        var ships = Enumerable.Range(0, 16);
        string[] named =
        [
            .. ships.Select(BasePanel.ShipImg), .. ships.Select(BasePanel.ShipTypeImg), .. ships.SelectMany(static ship => Enumerable.Range(0, 4).Select(part => BasePanel.ShipPropImg(ship, part))),
            .. CrewDB.crewDic.Values.Select(static crew => $"crew_{crew.man_id}"), .. ShipDB.maps.Select(static map => map.minimapLine).Where(static line => line.Length > 0),
        ];
        foreach (var name in named) if (!drawn.Contains(name)) problems.Add($"No sheet holds '{name}', which the tables name");
    }

    static string? SoundOf(XAttribute attribute) =>
        attribute.Value.Length > 0 && attribute.Name.LocalName.Split('.')[^1] is "sfxName" or "startSe" ? attribute.Value : null;

    /// <summary>A drawing that names a part that is not there simply lacks it.</summary>
    void CheckReferences(string file, Content content)
    {
        foreach (var include in XDocument.Load(Path.Combine(content.Folder, file)).Descendants(Drawings.Svg + "include"))
            if (content.FileOf((string?)include.Attribute("href") ?? "", ".svg") == null) problems.Add($"{file}: there is no drawing '{include.Attribute("href")?.Value}'");
        var drawing = Drawings.Read(content, file[..^4])!;
        // Sheets of sprites are drawn with the shared pieces at hand.
        var ids = file.StartsWith("art/", StringComparison.Ordinal) ? Ids(Drawings.Read(content, "art/kit")) : [];
        ids.UnionWith(Ids(drawing));
        foreach (var attribute in drawing.Descendants().Attributes())
        {
            var value = attribute.Value;
            var name = attribute.Name.LocalName == "href" && value.StartsWith('#') ? value[1..]
                : value.StartsWith("url(#", StringComparison.Ordinal) ? value[5..value.IndexOf(')')] : null;
            if (name != null && !ids.Contains(name)) problems.Add($"{file}: there is no '{name}' to draw");
        }

        static HashSet<string> Ids(XElement? drawing) => [.. drawing?.Descendants().Select(static e => (string?)e.Attribute("id")).OfType<string>() ?? []];
    }

    void Open(DrivenGame game, string name)
    {
        var content = game.Stage.Content;
        var known = game.Faults.Count;
        if (name.StartsWith("Scenes/", StringComparison.Ordinal))
        {
            // Most scenes start something: they are only built, and go before anything in them wakes.
            var before = game.Stage.Roots.ToHashSet();
            game.Stage.Build(() =>
            {
                content.Instantiate(name, null);
                var made = game.Stage.Roots.Where(root => !before.Contains(root)).ToArray();
                Look(name, made);
                foreach (var root in made) root.DestroyNow();
                return made.Length;
            });
            if (name is "Scenes/Gallery" or "Scenes/Widgets") { game.Stage.LoadScene(name[7..]); game.Play(0.2f); Look(name, game.Stage.Roots); }
            return;
        }
        var root = new SceneObject("Check");
        root.Add<Panel>();
        var made = content.Instantiate(name, root.Transform);
        if (made != null) Look(name, [made]);
        game.Play(0.1f);
        root.DestroyNow();
        foreach (var fault in game.Faults.Skip(known)) problems.Add($"{name}.xml: {FirstLines(fault)}");
        game.Faults.RemoveRange(known, game.Faults.Count - known);
    }

    void Look(string template, IEnumerable<SceneObject> roots)
    {
        foreach (var land in roots.SelectMany(static r => r.AllBelow<MapIslands>()).Where(static land => land.Map.Length > 0))
            if (!File.Exists(Path.Combine(land.Stage.Content.Folder, MapIslands.FileOf(land.Map)))) problems.Add($"{template}.xml: there is no land '{land.Map}'");
        foreach (var widget in roots.SelectMany(static r => r.AllBelow<Widget>()))
            switch (widget)
            {
                case Sprite { SpriteName.Length: > 0, Image: null } sprite:
                    problems.Add($"{template}.xml: {widget.Name} shows '{sprite.SpriteName}', which {sprite.Atlas} does not hold");
                    break;
                case Label { mLocalization: true } label when LooksLikeKey.IsMatch(label.keyText) && !texts.Contains(label.keyText):
                    problems.Add($"{template}.xml: {widget.Name} shows the text '{label.keyText}', which no language has");
                    break;
                case Picture { Path.Length: > 0 } picture when widget.Stage.Interface.Pictures.Picture(picture.Path) == null:
                    problems.Add($"{template}.xml: {widget.Name} shows the picture '{picture.Path}', which is not there");
                    break;
            }
    }

    /// <summary>What happened and where; the rest of the way there tells an author nothing.</summary>
    static string FirstLines(string fault) => string.Join(' ', fault.Split('\n').Take(2).Select(static line => line.Trim()));
}
