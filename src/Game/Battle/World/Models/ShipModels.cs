using System.Globalization;
using System.IO.Compression;

namespace Tessarn.Game.Battle.World.Models;

/// <summary>What a ship looks like, in units, with its origin amidships on the water line and its bow towards +z.</summary>
/// <param name="Simple">For ships far away, shadows and mirrors.</param>
/// <param name="Guns">By the type of the mount, each with its muzzle towards +z.</param>
/// <param name="Funnels">Where smoke leaves.</param>
/// <param name="Flag">The top of the ensign's staff, and how long the cloth is.</param>
/// <param name="DarkBand">Up to this height in metres the hull is painted darker.</param>
public sealed record ShipModel(
    Mesh Hull, Mesh Simple, Dictionary<string, (Mesh Mesh, Mesh Simple)> Guns, Vector3[] Funnels, Vector4 Flag, float DarkBand)
{
    /// <summary>Stands in for a model that is missing: the battle goes on with a ship that nobody sees.</summary>
    public static readonly ShipModel None = new(new([], []), new([], []), [], [], default, 0);

    public static void Write(BinaryWriter to, ShipModel ship)
    {
        to.Write(ship.DarkBand);
        Write(to, ship.Flag.AsVector3());
        to.Write(ship.Flag.W);
        to.Write(ship.Funnels.Length);
        foreach (var place in ship.Funnels) Write(to, place);
        MeshFormat.Write(to, ship.Hull);
        MeshFormat.Write(to, ship.Simple);
        to.Write(ship.Guns.Count);
        foreach (var (type, gun) in ship.Guns)
        {
            to.Write(type);
            MeshFormat.Write(to, gun.Mesh);
            MeshFormat.Write(to, gun.Simple);
        }
    }

    public static ShipModel Read(BinaryReader from)
    {
        var (darkBand, flag, funnels) = (from.ReadSingle(), new Vector4(ReadPlace(from), from.ReadSingle()), new Vector3[from.ReadInt32()]);
        for (var i = 0; i < funnels.Length; i++) funnels[i] = ReadPlace(from);
        var (hull, simple) = (MeshFormat.Read(from), MeshFormat.Read(from));
        var guns = new Dictionary<string, (Mesh, Mesh)>();
        for (var left = from.ReadInt32(); left > 0; left--) guns[from.ReadString()] = (MeshFormat.Read(from), MeshFormat.Read(from));
        return new(hull, simple, guns, funnels, flag, darkBand);
    }

    static void Write(BinaryWriter to, Vector3 place) { for (var i = 0; i < 3; i++) to.Write(place[i]); }
    static Vector3 ReadPlace(BinaryReader from) => new(from.ReadSingle(), from.ReadSingle(), from.ReadSingle());
}

/// <summary>The models of ships, aircraft and airports, each read once.</summary>
public static class ShipModels
{
    static readonly Dictionary<string, ShipModel> known = [];

    public static string FileOf(string name) => $"baked/ships/{name}.model";
    public static string NameOf(ShipBasePro ship) => ship.ship_id.ToString(CultureInfo.InvariantCulture);

    public static ShipModel Of(ShipBasePro ship) => Of(NameOf(ship));
    public static ShipModel Of(string name) => known.TryGetValue(name, out var model) ? model : known[name] = Load(name);

    static ShipModel Load(string name)
    {
        try
        {
            using var stream = new BrotliStream(File.OpenRead(Path.Combine(Stage.Current.Content.Folder, FileOf(name))), CompressionMode.Decompress);
            using var from = new BinaryReader(stream);
            return ShipModel.Read(from);
        }
        catch (Exception fault) when (fault is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            Outlog.Warn($"The model {name} can't be shown: {fault.Message}");
            return ShipModel.None;
        }
    }
}
