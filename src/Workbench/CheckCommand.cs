using System.Text.Json;
using System.Text.RegularExpressions;
using System.Xml;
using System.Xml.Linq;
using Tessarn.Engine.Desktop.Interface;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Core;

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

    public static int Run(string[] args)
    {
        if (args.Length > 0) { Console.Error.WriteLine("check takes no arguments"); return 2; }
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
        var files = content.Files.Order(StringComparer.Ordinal).ToArray();
        foreach (var file in files) Read(content, file);
        if (!sample.Arrive()) problems.Add($"The game stops in the scene {game.Stage.SceneName}");
        game.Play(1);
        foreach (var problem in TableCheck.Run()) problems.Add(problem);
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
            }
        }
        catch (Exception fault) when (fault is JsonException or XmlException) { problems.Add($"{file}: {fault.Message}"); }
    }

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
            // Scenes with the game's own start in them have been walked through on the way here.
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
