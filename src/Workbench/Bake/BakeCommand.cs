using System.Diagnostics;
using Tessarn.Engine.Ocean;
using Tessarn.Engine.Resources;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Battle.World.Models;
using Tessarn.Shared.Tables;
using Tessarn.Workbench.Bake.Ships;

namespace Tessarn.Workbench.Bake;

/// <summary>Makes what takes too long to make when the game starts, and writes it into the content folder.</summary>
static class BakeCommand
{
    public const string Use = "[skies] [books] [textures] [ships] [flags] [land]  makes these anew, or all of them; ships NAME…  only these ships; land NAME…  only the land of these outlines";

    static readonly Dictionary<string, Action> kinds = new()
    {
        ["skies"] = MakeSkies, ["books"] = MakeBooks, ["textures"] = MakeTextures,
        ["ships"] = static () => MakeShips(), ["flags"] = MakeFlags, ["land"] = static () => MakeLand(),
    };

    static readonly Content content = Content.Default();
    static readonly Stopwatch watch = new();

    public static int Run(string[] args)
    {
        watch.Start();
        if (args is [("ships" or "land") and var kindOfAll, .. { Length: > 0 } names] && !names.Any(kinds.ContainsKey))
        {
            if (kindOfAll == "ships") MakeShips(names); else MakeLand(names);
            return 0;
        }
        if (args.FirstOrDefault(static kind => !kinds.ContainsKey(kind)) is { } stranger)
            throw new ArgumentException($"Nothing to make is called {stranger}");
        foreach (var (kind, make) in kinds) if (args.Length == 0 || args.Contains(kind)) make();
        return 0;
    }

    static void MakeSkies()
    {
        foreach (var weather in Weather.All.Values)
        {
            SkyPictures.Save(weather, PlaceOf(SkyPictures.PlaceOf(weather)));
            Tell($"sky {weather.Name}");
        }
    }

    static void MakeBooks()
    {
        var books = new Dictionary<string, Func<Book>>
        {
            ["explosion"] = Books.Explosion, ["blast"] = Books.Blast, ["water"] = Books.Water, ["trees"] = Books.Trees,
        };
        foreach (var (name, make) in books)
        {
            make().Save(PlaceOf($"baked/books/{name}"));
            Tell($"book {name}");
        }
    }

    static void MakeTextures()
    {
        var textures = new Dictionary<string, Action<string>>
        {
            ["foam"] = Textures.Foam, ["grain"] = Textures.Grain, ["ship-waves"] = Textures.ShipWaves,
        };
        foreach (var (name, make) in textures)
        {
            make(PlaceOf($"baked/textures/{name}.png"));
            Tell($"texture {name}");
        }
    }

    /// <param name="only">The names of the ships; none for all, with the aircraft.</param>
    static void MakeShips(params ReadOnlySpan<string> only)
    {
        Harbour.Tables.Load();
        foreach (var name in only)
            if (!ShipDB.pros.Exists(ship => ship.name == name)) throw new ArgumentException($"No ship is called {name}");
        foreach (var ship in ShipDB.pros)
        {
            if (only.Length > 0 && !only.Contains(ship.name)) continue;
            var file = PlaceOf(ShipModels.FileOf(ShipModels.NameOf(ship)));
            if (ship.ship_id == ShipDB.Airport)
            {
                Shipwright.SaveAirport(file);
                Tell("airport");
                continue;
            }
            var (near, far) = Shipwright.Save(ship, file);
            Tell($"ship {ship.name}, {near} triangles, {far} far off");
        }
        if (only.Length > 0) return;
        Shipwright.SaveAircraft(content.Folder);
        Tell("aircraft");
    }

    static void MakeFlags()
    {
        Flags.Save(content, PlaceOf(FlagCloth.File));
        Tell("flags");
    }

    /// <param name="only">The names of the outlines; none for all.</param>
    static void MakeLand(params ReadOnlySpan<string> only)
    {
        Harbour.Tables.Load();
        foreach (var name in only)
            if (!ShipDB.maps.Exists(map => map.svg == name)) throw new ArgumentException($"No map has the outline {name}");
        foreach (var map in ShipDB.maps)
        {
            if (only.Length > 0 && !only.Contains(map.svg)) continue;
            var islands = Land.Save(map, PlaceOf(MapIslands.FileOf(map.svg)));
            Tell($"land of {map.name}, {islands} islands");
        }
    }

    /// <summary>Where a file of the content lies; its folder is there from now on.</summary>
    static string PlaceOf(string file)
    {
        var path = Path.Combine(content.Folder, file);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        return path;
    }

    static void Tell(string what)
    {
        Console.WriteLine($"{what}: {watch.Elapsed.TotalSeconds:0.0} s");
        watch.Restart();
    }
}
