using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Shared.Tables;

namespace Tessarn.Workbench.Bake.Ships;

/// <summary>
/// Builds one class of ships at the size of its lead ship, in metres. What differs within a class is told by the ship's own
/// table: how many mounts it has, and where they stand.
/// </summary>
abstract class Shipyard(ShipBasePro ship, bool isSimple)
{
    protected Solid Body { get; } = new(isSimple);
    protected bool IsSimple => isSimple;
    protected ShipBasePro Ship => ship;

    public abstract HullForm Hull { get; }
    /// <summary>Up to this height above the water the hull is painted darker.</summary>
    public virtual float DarkBand => Hull.Deck.X * 0.66f;
    public List<Vector3> Funnels { get; } = [];
    /// <summary>As the ships' drawings in "art/fleet" show.</summary>
    protected bool HasTwoFunnels => ship.name is not ("Anvil" or "Petrel" or "Halcyon" or "Tempest");
    /// <summary>The top of the ensign's staff, and how long the cloth is.</summary>
    public Vector4 Flag { get; protected set; }
    /// <summary>Metres of the lead ship for a unit of this one.</summary>
    public float Scale => Hull.Length / ship.length;

    protected abstract void Furnish();
    /// <summary>What mounts of this type look like on a ship of this class; null where that isn't told.</summary>
    protected abstract Solid? MakeGun(string type, Barrels barrels);

    public Solid Build()
    {
        Hull.Build(Body);
        foreach (var mount in ship.guns) Pedestal(mount);
        Furnish();
        return Body;
    }

    /// <summary>A mount's gun, at the size of the lead ship; null for what doesn't turn, or lies under water.</summary>
    public Solid? GunOf(CannonProperty mount)
    {
        if (mount.type is ShipDB.GUN_PLANE or ShipDB.GUN_ANTIAIR or ShipDB.GUN_ANTISUBMARINE || mount.gunPos.Y < 0) return null;
        return MakeGun(mount.type, new(mount.gun_count, mount.gun_dis * Scale, mount.gunMuzzlePos * Scale))
            ?? throw new ArgumentException($"{ship.name} has a {mount.type}, and {GetType().Name}.MakeGun doesn't tell what that looks like");
    }

    protected Vector3 PlaceOf(CannonProperty mount) => mount.gunPos * Scale;

    protected bool HasMountNear(float z) => ship.guns.Exists(mount => mount.type == ShipDB.GUN_CANNON && MathF.Abs(PlaceOf(mount).Z - z) < 4);

    /// <summary>How wide the armour below a mount is; none for 0.</summary>
    protected virtual float PedestalRadius(CannonProperty mount) => mount.type switch
    {
        ShipDB.GUN_CANNON => Hull.Beam * 0.19f,
        ShipDB.GUN_SUB or ShipDB.GUN_TORPEDO => 1.9f,
        _ => 0,
    };

    void Pedestal(CannonProperty mount)
    {
        var (place, radius) = (PlaceOf(mount), PedestalRadius(mount));
        var deck = Hull.DeckHeight(place.Z);
        if (radius > 0 && place.Y > deck) Body.Paint(Paints.Grey).Tube(new(place.X, deck - 0.4f, place.Z), place, radius, radius, sides: 20);
    }

    /// <summary>A deckhouse: walls with doors and scuttles, a roof that stands over, perhaps a parapet and a band of windows.</summary>
    /// <param name="windows">How high the band of windows is; 0 for none.</param>
    protected void House(Outline plan, float from, float to, Vector3 wall, Vector3 deck,
        float overhang = 0.5f, float parapet = 0, float windows = 0, float windowsAt = 0)
    {
        const float slab = 0.35f;
        Body.Paint(wall).Wall(plan, from, plan, to);
        if (!isSimple && to - from > 1.8f) AddDoors(plan, from, windows > 0 ? windowsAt : to, wall);
        if (windows > 0)
        {
            var pane = plan.Grow(0.07f);
            Body.Paint(Paints.Glass, Surface.Windows).Wall(pane, windowsAt, pane, windowsAt + windows, hasPanes: true);
        }
        var roof = plan.Grow(overhang);
        Body.Paint(wall).Wall(roof, to, roof, to + slab);
        Body.Cap(roof, to, facesUp: false);
        Body.Paint(deck, Surface.SteelDeck).Cap(roof, to + slab);
        if (parapet <= 0) return;
        var inner = roof.Grow(-0.22f);
        Body.Paint(wall * 1.02f).Wall(roof, to + slab, roof, to + slab + parapet);
        Body.Wall(inner, to + slab, inner, to + slab + parapet, isInner: true);
        Body.Rim(roof, inner, to + slab + parapet);
    }

    /// <summary>Bare walls look like toys: every metre or two there is something on them.</summary>
    void AddDoors(Outline plan, float from, float to, Vector3 wall)
    {
        var height = to - from;
        var seed = (int)(plan.Points[0].X * 10) * 31 + (int)(from * 10);
        for (var i = 0; i < plan.Points.Length; i++)
        {
            var (a, way) = (plan.Points[i], plan.Points[(i + 1) % plan.Points.Length] - plan.Points[i]);
            var length = way.Length();
            if (length < 2.6f) continue;
            way /= length;
            var step = 0;
            for (var at = 1.2f + Noise.Cell(i, seed) * 1.2f; at < length - 1; step++)
                at += (int)(Noise.Cell(i, seed, step + 7) * 9) switch
                {
                    < 2 when height > 1.9f => Door(at),
                    < 6 when height > 1.5f => Scuttle(at),
                    6 => Plate(at, 0.8f, 0.5f, 1.25f, 0.38f, wall * 0.92f, 1.8f),
                    7 => Plate(at, 0.34f, 0, height, 0.22f, wall * 0.95f, 1.2f),
                    _ => Rungs(at),
                };

            float Door(float at)
            {
                Plate(at, 0.95f, 0.25f, 2.1f, 0.09f, wall * 0.8f, 0);
                return Plate(at, 0.74f, 0.38f, 1.98f, 0.12f, wall * 1.04f, 2.2f);
            }

            float Scuttle(float at)
            {
                var middle = MathF.Min(1.55f, height * 0.62f);
                Plate(at, 0.46f, middle - 0.23f, middle + 0.23f, 0.05f, wall * 1.1f, 0);
                return Plate(at, 0.3f, middle - 0.15f, middle + 0.15f, 0.07f, Paints.Gloom, 1.9f);
            }

            float Rungs(float at)
            {
                for (var rung = 0; rung < 5; rung++) Plate(at, 0.5f, 0.3f + rung * height / 5.5f, 0.38f + rung * height / 5.5f, 0.14f, wall * 0.7f, 0);
                return 1.5f;
            }

            float Plate(float at, float width, float low, float high, float thick, Vector3 color, float room)
            {
                var aside = new Vector2(way.Y, -way.X) * thick;
                var (left, right) = (a + way * (at - width / 2), a + way * (at + width / 2));
                Vector3 At(Vector2 p, float y) => new(p.X, from + y, p.Y);
                Body.Paint(color, Surface.Fitting).Quad(At(left + aside, low), At(left + aside, high), At(right + aside, high), At(right + aside, low));
                Body.Quad(At(left, high), At(right, high), At(right + aside, high), At(left + aside, high));
                Body.Quad(At(left, low), At(left, high), At(left + aside, high), At(left + aside, low));
                Body.Quad(At(right, low), At(right + aside, low), At(right + aside, high), At(right, high));
                return room;
            }
        }
    }

    /// <summary>A raked funnel with its side's band, a black cap, a walkway and steam pipes.</summary>
    protected void Funnel(Vector3 foot, float top, Vector2 radii, float leans, bool hasBand = true)
    {
        const int sides = 20;
        var height = top - foot.Y;
        Outline Ring(float share, float size) => Outline.Ellipse(radii * size, sides, new(foot.X, foot.Z - leans * share));
        float At(float share) => foot.Y + height * share;
        Body.Paint(Paints.Grey * 1.03f).Wall(Ring(0, 1.16f), foot.Y, Ring(0, 1.12f), At(0.08f));
        Body.Wall(Ring(0.08f, 1), At(0.08f), Ring(0.46f, 0.98f), At(0.46f));
        if (hasBand) Body.Paint(Paints.White, Surface.SideColor);
        else Body.Paint(Paints.Grey * 1.03f);
        Body.Wall(Ring(0.46f, 0.985f), At(0.46f), Ring(0.6f, 0.98f), At(0.6f));
        Body.Paint(Paints.Grey * 1.03f).Wall(Ring(0.6f, 0.98f), At(0.6f), Ring(0.8f, 0.97f), At(0.8f));
        Body.Paint(Paints.Black).Wall(Ring(0.8f, 0.98f), At(0.8f), Ring(0.92f, 1.04f), At(0.92f));
        Body.Wall(Ring(0.92f, 1.05f), At(0.92f), Ring(1.02f, 1.08f), top);
        Body.Rim(Ring(1.02f, 1.08f), Ring(1.02f, 0.9f), top);
        Body.Wall(Ring(0.85f, 0.86f), At(0.85f), Ring(1.02f, 0.9f), top, isInner: true);
        Body.Paint(new(0.004f), Surface.Fitting).Cap(Ring(0.9f, 0.9f), At(0.87f));
        var mouth = new Vector3(foot.X, top, foot.Z - leans);
        Body.Paint(Paints.Dark, Surface.Fitting);
        for (var i = -2; i <= 2; i++)
        {
            var reach = new Vector3(0, 0, radii.Y * MathF.Sqrt(MathF.Max(0, 1 - 0.11f * i * i)) * 0.9f);
            var middle = mouth + new Vector3(radii.X * 0.33f * i, -0.05f, 0);
            Body.Bar(middle - reach, middle + reach, 0.1f);
        }
        Body.Paint(Paints.Grey, Surface.Fitting).Tube(foot + new Vector3(0, 0, radii.Y * 1.12f), mouth + new Vector3(0, 0.8f, radii.Y * 1.18f), 0.2f, 0.2f, sides: 6);
        foreach (var side in Solid.Sides)
        {
            var x = side * radii.X * 0.6f;
            Body.Tube(foot + new Vector3(x, 0, -radii.Y), mouth + new Vector3(x, 0.3f, -radii.Y * 1.02f), 0.16f, 0.16f, sides: 6);
        }
        Body.Paint(Paints.Dark, Surface.Fitting).Rim(Ring(0.7f, 1.22f), Ring(0.7f, 0.96f), At(0.7f));
        Body.Wall(Ring(0.7f, 1.22f), At(0.7f) - 0.12f, Ring(0.7f, 1.22f), At(0.7f));
        Funnels.Add(mouth);
    }

    /// <summary>Open wings of the bridge, from which both sides can be seen.</summary>
    protected void Wings(float from, float to, float height, float aft, float fore)
    {
        foreach (var side in Solid.Sides)
        {
            void Box(float near, float far, float low, float high, float z0, float z1) =>
                Body.Box(new(side > 0 ? near : -far, low, z0), new(side > 0 ? far : -near, high, z1));
            Body.Paint(Paints.Grey);
            Box(from, to, height, height + 0.3f, aft, fore);
            Box(to - 0.2f, to, height + 0.3f, height + 1.4f, aft, fore);
            Box(from, to, height + 0.3f, height + 1.4f, fore - 0.2f, fore);
        }
    }

    protected void Both(Solid? part, Vector3 starboard, float degrees = 0)
    {
        foreach (var side in Solid.Sides) Body.Put(part, starboard with { X = side * starboard.X }, side * degrees);
    }

    protected void Staffs(float bow, float stern, float bowHeight, float sternHeight, float ensign)
    {
        Body.Paint(Paints.Grey, Surface.Fitting).Bar(new(0, Hull.DeckHeight(bow), bow), new(0, Hull.DeckHeight(bow) + bowHeight, bow + 1), 0.1f);
        var foot = new Vector3(0, Hull.DeckHeight(stern), stern);
        var top = foot + new Vector3(0, sternHeight, -1.4f);
        Flag = new(top, ensign);
        Body.Bar(foot, top + new Vector3(0, 0.2f, 0), 0.12f);
    }
}
