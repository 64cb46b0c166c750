using System.Text.Json;
using System.Xml;
using System.Xml.Linq;
using Tessarn.Engine.Resources;
using Tessarn.Game.Services;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;

namespace Tessarn.Workbench.Check;

/// <summary>Reads tables, texts and templates ahead of the game, which doesn't start without them, and skips what it doesn't know.</summary>
static class ReadCheck
{
    static readonly Dictionary<string, Func<string, object>> tables = new()
    {
        ["shipConfig/game.json"] = JSON.toClass<GameBase>,
        ["shipConfig/shipOutsideConfig.json"] = JSON.toClass<ShipOutside>,
        ["shipConfig/newShip.json"] = Ships,
        ["shipConfig/mapConfig.json"] = JSON.toClass<Dictionary<string, List<MapInfo>>>,
        ["shipConfig/crew.json"] = JSON.toClass<Dictionary<string, CrewArchives>>,
        ["shipConfig/pass.json"] = JSON.toClass<List<PassReward>>,
        ["shipConfig/notices.json"] = JSON.toClass<Notices.Board>,
    };

    public static List<string> Run(Content content) =>
    [
        .. tables.Keys.Except(content.Files).Select(static table => $"{table}: the game doesn't start without it"),
        .. from file in content.Files.Order(StringComparer.Ordinal)
           from fault in Faults(file, Path.Combine(content.Folder, file))
           select fault.ToString(),
    ];

    static IEnumerable<Template.Problem> Faults(string file, string path)
    {
        var isTable = file.EndsWith(".json", StringComparison.Ordinal);
        if (!isTable && Path.GetExtension(file) is not (".xml" or ".svg")) return [];
        var text = File.ReadAllText(path);
        if (text.IndexOf('\uFFFD') is >= 0 and var lost)
            return [new(file, text.AsSpan(0, lost).Count('\n') + 1, "some letters are lost: it isn't stored as UTF-8")];
        try
        {
            if (isTable) return [.. Unread(file, text).Select(problem => new Template.Problem(file, 0, problem))];
            XDocument.Parse(text);
            return [];
        }
        catch (JsonException fault) { return [new(file, (int)(fault.LineNumber ?? -1) + 1, fault.Message)]; }
        catch (XmlException fault) { return [new(file, fault.LineNumber, fault.Message)]; }
    }

    /// <summary>What the game makes something else of than is written there.</summary>
    static List<string> Unread(string file, string text)
    {
        using var written = JsonDocument.Parse(text, new() { AllowDuplicateProperties = false });
        Func<string, object>? read = file == "settings.json" ? JSON.toClass<LaunchSettings>
            : file.StartsWith("Language/", StringComparison.Ordinal) ? JSON.toClass<List<Dictionary<string, string>>>
            : tables.GetValueOrDefault(file);
        return read == null ? [] : [.. Lost("", written.RootElement, JSON.Load(JSON.Dump(read(text))).Element)];
    }

    static List<ShipBasePro> Ships(string text)
    {
        var ships = JSON.toClass<List<ShipBasePro>>(text);
        foreach (var ship in ships)
            foreach (var gun in ship.guns)
                try { gun.Init(); }
                catch (Exception fault) when (fault is ArgumentOutOfRangeException or IndexOutOfRangeException)
                {
                    throw new JsonException($"{ship.name}: {gun.name} takes three numbers for pos and muzzle_pos, and pairs for rotate and range", fault);
                }
        return ships;
    }

    /// <summary>What lacks, or is another number, when a table that was read is written again.</summary>
    static IEnumerable<string> Lost(string place, JsonElement written, JsonElement known)
    {
        switch (written.ValueKind)
        {
            case JsonValueKind.Array:
                return written.EnumerateArray().Zip(known.EnumerateArray()).SelectMany((pair, i) => Lost($"{place}/{i}", pair.First, pair.Second));
            case JsonValueKind.Object:
                return written.EnumerateObject().SelectMany(member => known.TryGetProperty(member.Name, out var value)
                    ? Lost($"{place}/{member.Name}", member.Value, value)
                    : [$"nothing reads {place}/{member.Name}"]);
            case JsonValueKind.Number when known.ValueKind == JsonValueKind.Number:
                return (float)written.GetDouble() == (float)known.GetDouble() ? [] : [$"{place} is read as {known}, not as {written}"];
            default:
                return [];
        }
    }
}
