using System.Diagnostics;
using System.Globalization;
using System.Numerics;
using SkiaSharp;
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
    public const string Use = "[skies] [books] [textures] [ships] [flags] [land]  makes skies, effect books, textures, ships, flags and islands anew";

    static readonly Dictionary<string, Action> kinds = new()
    {
        ["skies"] = MakeSkies, ["books"] = MakeBooks, ["textures"] = MakeTextures, ["ships"] = MakeShips, ["flags"] = MakeFlags, ["land"] = MakeLand,
    };

    static readonly Content content = Content.Default();
    static readonly Stopwatch watch = new();

    public static int Run(string[] args)
    {
        if (args.FirstOrDefault(static kind => !kinds.ContainsKey(kind)) is { } stranger)
            throw new ArgumentException($"Nothing to make is called {stranger}");
        watch.Start();
        foreach (var (kind, make) in kinds) if (args.Length == 0 || args.Contains(kind)) make();
        return 0;
    }

    static void MakeSkies()
    {
        foreach (var weather in Weather.All.Values)
        {
            SkyPictures.Save(new(weather), PlaceOf($"baked/skies/{weather.Name}"));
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

    static void MakeShips()
    {
        Harbour.Tables.Load();
        foreach (var ship in ShipDB.pros)
        {
            if (ship.ship_id == ShipDB.Airport) continue;
            var (near, far) = Shipwright.Save(ship, PlaceOf(ShipModels.FileOf(ShipModels.NameOf(ship))));
            Tell($"ship {ship.name}, {near} triangles, {far} far off");
        }
        Shipwright.SaveAircraft(content.Folder);
        Shipwright.SaveAirport(PlaceOf(ShipModels.FileOf(ShipDB.Airport.ToString(CultureInfo.InvariantCulture))));
        Tell("aircraft and airport");
    }

    static void MakeFlags()
    {
        Flags.Save(content, PlaceOf(FlagCloth.File));
        Tell("flags");
    }

    static void MakeLand()
    {
        Harbour.Tables.Load();
        foreach (var map in ShipDB.maps)
        {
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

/// <summary>A sky as two pictures: the half globe for reflections and haze, the band above the horizon for the eye.</summary>
static class SkyPictures
{
    public static void Save(SkyMaker maker, string path)
    {
        Save(path + "-dome.webp", SkyFormat.DomeSize, SkyFormat.DomeSize, (x, y) => maker.Look(SkyFormat.DomeDirection(x, y), Offset(x, y)));
        Save(path + "-band.webp", SkyFormat.BandWidth, SkyFormat.BandHeight, (x, y) => maker.Look(SkyFormat.BandDirection(x, y), Offset(x, y)));
    }

    static float Offset(int x, int y) => (x & 1, y & 1) switch { (0, 0) => 0.1f, (1, 0) => 0.6f, (0, _) => 0.35f, _ => 0.85f };

    static unsafe void Save(string file, int width, int height, Func<int, int, Vector3> look)
    {
        var pixels = new byte[width * height * 4];
        Parallel.For(0, height, y =>
        {
            for (var x = 0; x < width; x++)
            {
                var light = look(x, y);
                var at = (y * width + x) * 4;
                for (var i = 0; i < 3; i++) pixels[at + i] = SkyFormat.ToByte(light[i]);
                pixels[at + 3] = 255;
            }
        });
        fixed (byte* start = pixels)
        {
            using var picture = new SKPixmap(new(width, height, SKColorType.Rgba8888, SKAlphaType.Opaque), (nint)start);
            using var stream = File.Create(file);
            var isWritten = picture.Encode(stream, new SKWebpEncoderOptions(SKWebpEncoderCompression.Lossy, 95));
            if (!isWritten) throw new IOException($"{file} could not be written");
        }
    }
}
