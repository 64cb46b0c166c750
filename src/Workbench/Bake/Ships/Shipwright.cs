/*
 * Bakes ships, aircraft and the airport into Brotli-packed files, each with a near and a far mesh.
 * Save has Make build a ship twice: YardOf picks the yard, which yields body and guns in metres,
 * Shade darkens them, and ToMesh turns them into indexed meshes in model units. Write then packs
 * the result, and BakeMark.Keep gets the row's text from SourceOf. SaveAircraft and SaveAirport
 * send solids of their own through Shade, ToMesh and Write.
 */
using System.IO.Compression;
using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Game.Battle.World.Models;
using Tessarn.Shared.Tables;

namespace Tessarn.Workbench.Bake.Ships;

/// <summary>Writes the model of every ship in the table.</summary>
static class Shipwright
{
    const float UnitsOfMetre = 0.1f;

    /// <summary>
    /// The id is asked before the type, so the Payload becomes a Freighter whatever its type says.
    /// A type not listed ends as a Submarine, so a new one needs its own line.
    /// </summary>
    static Shipyard YardOf(ShipBasePro ship, bool isSimple) => ship.ship_id == ShipDB.Payload ? new Freighter(ship, isSimple) : ship.ship_type switch
    {
        ShipDB.BATTLESHIP => new Battleship(ship, isSimple),
        ShipDB.CRUISER => new Cruiser(ship, isSimple),
        ShipDB.DESTROYER => new Destroyer(ship, isSimple),
        ShipDB.AIRCRAFT => new Carrier(ship, isSimple),
        _ => new Submarine(ship, isSimple),
    };

    /// <summary>What of its row a ship's model is made of.</summary>
    public static string SourceOf(ShipBasePro ship)
    {
        var mounts = ship.guns.Select(static gun =>
            $"{gun.type} {gun.gun_count} {gun.gun_dis} {string.Join(' ', gun.muzzle_pos)} {string.Join(' ', gun.pos)} {gun.default_ang}");
        return $"{ship.ship_type} {ship.length}; {string.Join("; ", mounts)}";
    }

    /// <summary>Answers how many triangles the ship has near by and far off, with its guns.</summary>
    public static (int Near, int Far) Save(ShipBasePro ship, string file)
    {
        var (near, far) = (Make(ship, false), Make(ship, true));
        // Both versions have to offer the same gun types; one missing from the far version throws
        // here, before the file is written.
        var guns = near.Guns.ToDictionary(static gun => gun.Key, gun => (gun.Value, far.Guns[gun.Key]));
        Write(file, new(near.Hull, far.Hull, guns, near.Funnels, near.Flag, near.DarkBand));
        BakeMark.Keep(file, SourceOf(ship));
        return (Count(ship, near.Hull, near.Guns), Count(ship, far.Hull, far.Guns));
    }

    static void Write(string file, ShipModel model)
    {
        // Disposed in reverse order: the writer flushes into the Brotli stream, which ends its
        // data and closes the file.
        using var stream = new BrotliStream(File.Create(file), CompressionLevel.SmallestSize);
        using var to = new BinaryWriter(stream);
        ShipModel.Write(to, model);
    }

    public static void SaveAircraft(string content)
    {
        var (near, far) = (Aeroplane.Flying(false), Aeroplane.Flying(true));
        for (var i = 0; i < near.Length; i++)
        {
            var file = Path.Combine(content, ShipModels.FileOf("plane" + (i + 1)));
            Write(file, new(Shaded(near[i], false), Shaded(far[i], true), [], [], default, 0));
        }

        static Mesh Shaded(Solid solid, bool isSimple)
        {
            Shade.Apply(solid, reach: 4, shortest: 1, tolerance: 0.1f, rounds: isSimple ? 0 : 1);
            return ToMesh(solid, UnitsOfMetre);
        }
    }

    public static void SaveAirport(string file)
    {
        Write(file, new(Ground(false), Ground(true), new() { [ShipDB.GUN_ANTIAIR] = (Gun(false), Gun(true)) }, [], default, 0));

        static Mesh Ground(bool isSimple)
        {
            var solid = Airfield.Build(isSimple);
            Shade.Apply(solid, reach: 30, shortest: 12, tolerance: 0.15f, rounds: isSimple ? 0 : 2);
            return ToMesh(solid, UnitsOfMetre);
        }

        static Mesh Gun(bool isSimple)
        {
            var solid = Guns.Quadruple(isSimple);
            Shade.Apply(solid, reach: 9, shortest: 1.2f, tolerance: 0.09f, rounds: 0, hasGround: true);
            // Of a heavier kind than a ship's.
            return ToMesh(solid, UnitsOfMetre * 2.2f);
        }
    }

    /// <summary>
    /// A gun counts once for each mount: a hull of 30,000 corners and three mounts of a 600-corner
    /// gun make 10,600 triangles. Mounts without a model add 0.
    /// </summary>
    static int Count(ShipBasePro ship, Mesh hull, Dictionary<string, Mesh> guns) =>
        (hull.Corners.Length + ship.guns.Sum(gun => guns.GetValueOrDefault(gun.type)?.Corners.Length ?? 0)) / 3;

    static (Mesh Hull, Dictionary<string, Mesh> Guns, Vector3[] Funnels, Vector4 Flag, float DarkBand) Make(ShipBasePro ship, bool isSimple)
    {
        var yard = YardOf(ship, isSimple);
        var body = yard.Build();
        var guns = new Dictionary<string, Solid>();
        var atRest = new Solid(isSimple);
        foreach (var mount in ship.guns)
        {
            // One solid serves all mounts of a type. Where GunOf answers null, the mount gets no
            // model and throws no shade.
            if (!guns.TryGetValue(mount.type, out var gun) && yard.GunOf(mount) is { } made) guns[mount.type] = gun = made;
            // Bearings in the table run the other way round.
            if (gun != null) atRest.Put(gun, mount.gunPos * yard.Scale, -mount.default_ang);
        }
        // atRest has to be complete by now, as Shade takes its triangles in once at the start. The
        // guns darken the body without joining its mesh.
        Shade.Apply(body, reach: 14, shortest: isSimple ? 5 : 1.8f, tolerance: isSimple ? 0.2f : 0.11f, rounds: isSimple ? 1 : 3, others: atRest);
        foreach (var gun in guns.Values)
            Shade.Apply(gun, reach: 9, shortest: isSimple ? 4 : 1.2f, tolerance: 0.09f, rounds: isSimple ? 0 : 2, hasGround: true);
        // Table positions were multiplied by Scale to get metres; this leads back. DarkBand is
        // also divided by UnitsOfMetre, so it is unchanged at a Scale of 10 and halved at 20.
        var size = 1 / yard.Scale;
        return (
            Hull: ToMesh(body, size),
            Guns: guns.ToDictionary(static gun => gun.Key, gun => ToMesh(gun.Value, size)),
            Funnels: [.. yard.Funnels.Select(place => place * size)],
            Flag: yard.Flag * size,
            DarkBand: yard.DarkBand * size / UnitsOfMetre);
    }

    /// <param name="size">Units for a metre.</param>
    static Mesh ToMesh(Solid solid, float size)
    {
        var (vertices, known, corners) = (new List<MeshVertex>(), new Dictionary<MeshVertex, int>(), new int[solid.Corners.Count]);
        for (var i = 0; i < corners.Length; i++)
        {
            var corner = solid.Corners[i];
            var vertex = new MeshVertex
            {
                Position = corner.Place * size, Normal = corner.Normal, Grain = corner.Grain,
                Surface = corner.Surface, Color = corner.Color, Openness = corner.Openness,
            };
            // A miss leaves 0 in the index, which is then replaced by the place the new vertex is
            // about to take.
            if (!known.TryGetValue(vertex, out corners[i]))
            {
                known[vertex] = corners[i] = vertices.Count;
                vertices.Add(vertex);
            }
        }
        return new([.. vertices], corners);
    }
}
