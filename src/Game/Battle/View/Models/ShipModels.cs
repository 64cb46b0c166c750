using Tessarn.Game.Core;

namespace Tessarn.Game.Battle.View.Models;

/// <summary>What a ship looks like, in units, with its origin amidships on the water line and its bow towards +z.</summary>
/// <param name="Simple">For ships far away, shadows and mirrors.</param>
/// <param name="Turrets">By the names of the ship's mounts, each with its muzzle towards +z.</param>
/// <param name="Funnels">Where smoke leaves.</param>
/// <param name="Flag">The top of the ensign's staff.</param>
/// <param name="DarkBand">Up to this height in metres the hull is painted darker.</param>
public sealed record ShipModel(Mesh Hull, Mesh Simple, IReadOnlyDictionary<string, (Mesh Mesh, Mesh Simple)> Turrets, IReadOnlyList<Vector3> Funnels, Vector3 Flag, float DarkBand);

/// <summary>The models of all ships, made once.</summary>
public static class ShipModels
{
    static readonly Dictionary<int, ShipModel> made = [];

    public static ShipModel Of(ShipBasePro ship) => made.TryGetValue(ship.ship_id, out var known) ? known : made[ship.ship_id] = Make(ship);

    static ShipModel Make(ShipBasePro ship)
    {
        var hull = new Blocks();
        var (length, width) = (ship.length, ship.width);
        var deck = length * 0.032f;
        hull.Hull(length, width, -0.4f, deck);
        hull.Box(new(0, deck, length * 0.06f), new(width * 0.5f, length * 0.03f, length * 0.2f), Surface.Paint);
        hull.Box(new(0, deck + length * 0.03f, length * 0.09f), new(width * 0.35f, length * 0.05f, length * 0.06f), Surface.Paint);
        var funnel = new Vector3(0, deck + length * 0.03f, -length * 0.03f);
        hull.Box(funnel, new(width * 0.16f, length * 0.045f, length * 0.04f), Surface.SideColor);
        var mesh = hull.ToMesh();
        var turrets = new Dictionary<string, (Mesh, Mesh)>();
        foreach (var gun in ship.guns)
        {
            var turret = new Blocks();
            var reach = MathF.Max(gun.gunMuzzlePos.Z, 0.15f);
            turret.Box(new(0, 0, 0), new(reach * 0.6f, reach * 0.22f, reach * 0.7f), Surface.Paint);
            for (var i = 0; i < gun.gun_count; i++)
                turret.Box(new((i - (gun.gun_count - 1) / 2f) * gun.gun_dis, gun.gunMuzzlePos.Y - 0.03f, reach * 0.6f), new(0.05f, 0.05f, reach * 0.8f), Surface.Fitting);
            var part = turret.ToMesh();
            turrets[gun.name] = (part, part);
        }
        return new(mesh, mesh, turrets, [funnel + new Vector3(0, length * 0.045f, 0)], new(0, deck + 0.5f, -length * 0.49f), deck * 6);
    }

    sealed class Blocks
    {
        static readonly Vector3 grey = new(0.27f, 0.31f, 0.35f);
        readonly List<MeshVertex> vertices = [];
        readonly List<int> corners = [];

        /// <param name="foot">The middle of its lower side.</param>
        public void Box(Vector3 foot, Vector3 size, Surface surface)
        {
            var (low, high) = (foot - new Vector3(size.X, 0, size.Z) / 2, foot + new Vector3(size.X / 2, size.Y, size.Z / 2));
            Solid(low.Y, high.Y, [new(low.X, low.Z), new(high.X, low.Z), new(high.X, high.Z), new(low.X, high.Z)], surface, Surface.SteelDeck);
        }

        public void Hull(float length, float width, float keel, float deck)
        {
            var side = new List<Vector2>();
            for (var i = 0; i <= 12; i++)
            {
                var t = i / 12f;
                side.Add(new(width / 2 * MathF.Min(1, 0.5f + 2 * t) * (t > 0.6f ? 1 - MathF.Pow((t - 0.6f) / 0.4f, 2) : 1), (t - 0.5f) * length));
            }
            Solid(keel, deck, [.. side, .. side.AsEnumerable().Reverse().Select(static p => new Vector2(-p.X, p.Y))], Surface.HullSide, Surface.Planks);
        }

        /// <summary>An outline, counter-clockwise seen with x to the right and z up, raised from one height to another.</summary>
        void Solid(float low, float high, ReadOnlySpan<Vector2> outline, Surface wall, Surface roof)
        {
            for (var i = 0; i < outline.Length; i++)
            {
                var (a, b) = (outline[i], outline[(i + 1) % outline.Length]);
                Quad(new(a.X, low, a.Y), new(a.X, high, a.Y), new(b.X, high, b.Y), new(b.X, low, b.Y), wall);
                Quad(new(0, high, a.Y), new(0, high, b.Y), new(b.X, high, b.Y), new(a.X, high, a.Y), roof);
            }
        }

        void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Surface surface)
        {
            var normal = Vector3.Cross(b - a, c - a);
            if (normal.LengthSquared() < 1e-12f) normal = Vector3.Cross(c - a, d - a);
            if (normal.LengthSquared() < 1e-12f) return;
            normal = Vector3.Normalize(normal);
            if (normal.Y < -0.9f) { (b, d, normal) = (d, b, -normal); }
            var first = vertices.Count;
            foreach (var point in (ReadOnlySpan<Vector3>)[a, b, c, d])
                vertices.Add(new() { Position = point, Normal = normal, Grain = MathF.Abs(normal.Y) > 0.7f ? new(point.X * 10, point.Z * 10) : new(point.Z * 10, point.Y * 10 - 8), Surface = surface, Color = surface == Surface.Planks ? new(0.36f, 0.245f, 0.135f) : grey, Openness = 1 });
            corners.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
        }

        public Mesh ToMesh() => new([.. vertices], [.. corners]);
    }
}
