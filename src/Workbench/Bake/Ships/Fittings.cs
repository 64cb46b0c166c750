/*
 * Makes the small and middling parts that ships share, in two ways. Boats, davits, rafts, capstans
 * and directors come back as a solid around an origin of their own, for the caller to place; the
 * other public methods draw straight into the caller's solid, in its coordinates, and take shapes
 * and heights from the hull form where they must follow the deck or the plating. For a simple ship
 * a part is left out, drawn more coarsely or handed on with the flag. Methods that paint the
 * caller's solid leave their last colour behind, so callers have to paint again before drawing on.
 */
using System.Globalization;
using System.Numerics;
using Tessarn.Engine.Graphics;

namespace Tessarn.Workbench.Bake.Ships;

/// <summary>What stands about on ships. Small things exist only for eyes that are near: then their maker answers null.</summary>
static class Fittings
{
    public static Solid Boat(bool isSimple, float length)
    {
        const int ribs = 10;
        // Half the width follows from the length: 6.5 long gives 0.975, a boat 1.95 wide. The
        // heights below stay the same for boats of any length.
        var (solid, half) = (new Solid(isSimple), length * 0.15f);
        var (keel, gunwale) = (Hull(0.45f, 0.40f), Hull(1, 0.5f));
        solid.Paint(Paints.White).Wall(keel, 0, gunwale, 1.15f);
        solid.Cap(keel, 0, facesUp: false);
        // Scaling the gunwale keeps its number of points, so cover and gunwale match point for
        // point. A quarter of the width and 0.86 of the length make a roof with a narrow ridge.
        var cover = gunwale.Select(static p => p * new Vector2(0.25f, 0.86f));
        solid.Paint(Paints.Canvas, Surface.Fitting).Wall(gunwale, 1.15f, cover, 1.55f);
        solid.Cap(cover, 1.55f);
        return solid;

        Outline Hull(float wide, float along) => new([.. Enumerable.Range(0, ribs).Select(i =>
        {
            // An oval with fuller sides: at 36 degrees the cosine 0.81 becomes 0.86. Sign and Abs
            // are needed because Pow gives NaN for a negative base with a broken exponent. No
            // point falls on 90 degrees, the nearest are at 72 and 108, so the ends are blunt and
            // reach only 0.95 of the way: 3.09 instead of 3.25 for a length of 6.5.
            var (sin, cos) = MathF.SinCos(MathF.Tau * i / ribs);
            return new Vector2(half * wide * MathF.Sign(cos) * MathF.Pow(MathF.Abs(cos), 0.7f), length * along * sin);
        })]);
    }

    /// <summary>The two arms of a boat, towards +x.</summary>
    public static Solid? Davits(bool isSimple) => Near(isSimple, static solid =>
    {
        solid.Paint(Paints.Grey, Surface.Fitting);
        // Both arms lie equally far from z = 0, so callers may turn the pair by 180 degrees for
        // the other side.
        foreach (var z in (ReadOnlySpan<float>)[-2.6f, 2.6f])
        {
            solid.Bar(new(0, 0, z), new(0.2f, 3, z), 0.16f);
            solid.Bar(new(0.2f, 3, z), new(1.5f, 3.6f, z), 0.14f);
        }
    });

    /// <summary>
    /// The gate for things seen only from near: build runs on a new detailed solid, or not at all.
    /// Whoever calls a maker that uses it must reckon with null.
    /// </summary>
    static Solid? Near(bool isSimple, Action<Solid> build)
    {
        if (isSimple) return null;
        var solid = new Solid(false);
        build(solid);
        return solid;
    }

    public static Solid? Raft(bool isSimple, float width = 1.6f, float length = 3) => Near(isSimple, solid =>
    {
        var outer = Outline.House(width / 2, -length / 2, length / 2, 0.5f, 0.5f, 2);
        // The tube is 0.33 thick all round, so the width has to be well above 0.66 for an inside
        // to remain: 1.2 leaves 0.54.
        var inner = outer.Grow(-0.33f);
        solid.Paint(Paints.Canvas * 0.9f, Surface.Fitting).Wall(outer, 0, outer, 0.45f);
        solid.Wall(inner, 0, inner, 0.45f, isInner: true);
        solid.Rim(outer, inner, 0.45f);
        solid.Paint(Paints.Dark, Surface.Fitting).Cap(inner, 0.12f);
    });

    /// <summary>
    /// Like the other parts in the clutter table it stands on y = 0, since Clutter puts its origin
    /// at deck height.
    /// </summary>
    static void Vent(Solid solid)
    {
        solid.Paint(Paints.Light, Surface.Fitting).Tube(Vector3.Zero, new(0, 1.2f, 0), 0.32f, 0.32f, sides: 7);
        solid.Tube(new(0, 1.1f, 0), new(0, 1.55f, 0), 0.62f, 0.45f, hasFoot: true);
    }

    static void Bitts(Solid solid)
    {
        solid.Paint(Paints.Dark, Surface.Fitting).Block(Vector3.Zero, new(0.7f, 0.12f, 2));
        foreach (var z in (ReadOnlySpan<float>)[-0.55f, 0.55f]) solid.Tube(new(0, 0, z), new(0, 0.75f, z), 0.2f, 0.24f, sides: 7);
    }

    static void Hatch(Solid solid)
    {
        solid.Paint(Paints.Grey, Surface.Fitting).Block(Vector3.Zero, new(1.6f, 0.5f, 2), new(0.06f));
        solid.Paint(Paints.Dark, Surface.Fitting).Block(new(0, 0.5f, 0), new(1.2f, 0.08f, 1.6f));
    }

    static void Locker(Solid solid) => solid.Paint(Paints.Grey * 1.05f, Surface.Fitting).Block(Vector3.Zero, new(1, 1.15f, 2.2f), new(0.03f));

    static void Reel(Solid solid)
    {
        solid.Paint(Paints.Dark, Surface.Fitting).Tube(new(0, 0.7f, -0.8f), new(0, 0.7f, 0.8f), 0.45f, 0.45f, hasFoot: true);
        solid.Paint(Paints.Canvas * 0.6f, Surface.Fitting).Tube(new(0, 0.7f, -0.6f), new(0, 0.7f, 0.6f), 0.58f, 0.58f);
    }

    /// <summary>
    /// Made for simple ships as well, so unlike the parts that go through Near it is not null.
    /// </summary>
    public static Solid Capstan(bool isSimple)
    {
        var solid = new Solid(isSimple);
        solid.Paint(Paints.Gun, Surface.Fitting).Tube(Vector3.Zero, new(0, 0.9f, 0), 0.75f, 0.5f, sides: 10);
        solid.Tube(new(0, 0.9f, 0), new(0, 1.15f, 0), 0.62f, 0.62f, sides: 10);
        return solid;
    }

    /// <summary>
    /// Noise picks by index, so a change of order or number changes the deck of every ship that
    /// uses Clutter. Locker stands here twice and gets two chances in six. The parts are the same
    /// to port and starboard because Clutter doesn't turn them; a lopsided one would face the same
    /// way on both sides.
    /// </summary>
    static readonly Action<Solid>[] clutter = [Vent, Bitts, Hatch, Locker, Reel, Locker];

    /// <summary>Small things along both sides of a deck, the same ones each time the ship is built.</summary>
    public static void Clutter(Solid to, HullForm hull, float aft, float fore, float share, int count, int seed)
    {
        if (to.IsSimple) return;
        for (var i = 0; i < count; i++)
        {
            // Each part keeps to its own slot and strays at most a quarter of a slot from the
            // middle, so neighbours stay at least half a slot apart. From -57 to -26 with six
            // parts a slot is 5.17 long, and the first part lands between -55.7 and -53.1.
            var z = float.Lerp(aft, fore, (i + 0.5f + (Noise.Cell(i, seed) - 0.5f) * 0.5f) / count);
            // Simple solids have left already, so Near gives a solid here. The extra 1 draws a
            // number apart from the one for the place; it has to stay below 1, or the index would
            // pass the table's end.
            var part = Near(false, clutter[(int)(Noise.Cell(i, seed, 1) * clutter.Length)]);
            foreach (var side in Solid.Sides) to.Put(part, new(side * (hull.HalfWidth(z) * share - 0.2f), hull.DeckHeight(z), z));
        }
    }

    /// <summary>An aerial like a mattress: a frame with bars, or from afar a sheet.</summary>
    public static void Aerial(Solid to, Vector3 middle, float width, float height, float leans)
    {
        if (to.IsSimple)
        {
            // Middle holds for x and y only: its z is that of the lower edge, and the upper edge
            // lies further aft by leans. The caller chooses the paint, as none is set here.
            Vector3 Corner(float x, float y) => middle + new Vector3(x * width / 2, y * height / 2, y > 0 ? -leans : 0);
            to.Sheet(Corner(-1, -1), Corner(-1, 1), Corner(1, 1), Corner(1, -1));
            return;
        }
        for (var i = 0; i <= 4; i++)
        {
            var x = width * (i / 4f - 0.5f);
            to.Bar(middle + new Vector3(x, -height / 2, 0), middle + new Vector3(x, height / 2, -leans), 0.07f);
        }
        for (var i = 0; i <= 3; i++)
        {
            // Height and lean come from the same i, which keeps the cross bars in the plane of the
            // uprights: i = 0 is the lower edge at z 0, i = 3 the upper one at -leans.
            var (y, z) = (height * (i / 3f - 0.5f), -leans * i / 3);
            to.Bar(middle + new Vector3(-width / 2, y, z), middle + new Vector3(width / 2, y, z), 0.07f);
        }
    }

    /// <summary>Aims the guns from aloft: a turning house with long arms.</summary>
    public static Solid Director(bool isSimple, float width, float arm, bool hasAerial = true)
    {
        var solid = new Solid(isSimple);
        solid.Paint(Paints.Grey).Tube(Vector3.Zero, new(0, 1.2f, 0), width * 0.38f, width * 0.34f, sides: 14);
        // The plan grows with width while the heights are fixed. The arm is given apart and must
        // exceed width / 2 to show: 2.6 with a width of 2.9 stands out 1.15 on each side.
        var foot = Outline.House(width / 2, -width * 0.42f, width * 0.46f, width * 0.14f, width * 0.2f, 3);
        var roof = foot.Grow(-width * 0.06f);
        solid.Wall(foot, 1.2f, foot, 2.2f);
        solid.Wall(foot, 2.2f, roof, 3.1f);
        solid.Paint(Paints.Light).Cap(roof, 3.1f);
        // The house is wider than its pedestal, so its underside can be seen from the deck.
        solid.Paint(Paints.Dark).Cap(foot, 1.2f, facesUp: false);
        solid.Paint(Paints.Grey).Tube(new(-arm, 2, 0.1f * width), new(arm, 2, 0.1f * width), 0.34f, 0.34f, hasFoot: true);
        // The block reaches from arm - 0.6 to arm + 0.2 and so encloses the end of the tube.
        foreach (var side in Solid.Sides) solid.Block(new(side * (arm - 0.2f), 1.5f, 0.1f * width), new(0.8f, 1, 0.9f));
        solid.Paint(Paints.Glass, Surface.Fitting).Block(new(0, 2.3f, width * 0.4f), new(width * 0.5f, 0.35f, 0.2f));
        if (!hasAerial) return solid;
        solid.Paint(Paints.Gun, Surface.Fitting);
        Aerial(solid, new(0, 4.2f, 0.3f), width * 0.8f, 1.7f, 0.3f);
        solid.Bar(new(0, 3, 0.1f), new(0, 4.2f, 0.2f), 0.12f);
        return solid;
    }

    /// <summary>An arm of lattice.</summary>
    public static void Jib(Solid to, Vector3 from, Vector3 till)
    {
        to.Paint(Paints.Grey, Surface.Fitting);
        var (side, up) = (new Vector3(0.45f, 0, 0), new Vector3(0, 0.8f, 0));
        to.Bar(from + side, till + side * 0.4f, 0.12f);
        to.Bar(from - side, till - side * 0.4f, 0.12f);
        to.Bar(from + up, till, 0.12f);
        for (var i = 0; i < 6; i++)
        {
            // Point a runs along the middle line of the jib, b along the upper bar, which sinks
            // evenly to the tip: for i = 2 half of the way is done and b lies 0.4 above the line,
            // for i = 5 it is the tip itself.
            var (a, b) = (Vector3.Lerp(from, till, i / 6f), Vector3.Lerp(from, till, (i + 1) / 6f) + up * (1 - (i + 1) / 6f));
            to.Bar(a + side, b, 0.06f);
            to.Bar(a - side, b, 0.06f);
            to.Bar(a + side, a - side, 0.06f);
        }
        to.Bar(till, till - new Vector3(0, 3, 0), 0.05f);
    }

    /// <summary>A mast of four legs and crosses, standing at a point of the deck.</summary>
    public static void Lattice(Solid to, Vector3 foot, float top, float footHalf, float topHalf, int fields)
    {
        Vector3 At(int leg, float share)
        {
            var half = float.Lerp(footHalf, topHalf, share);
            // The legs are numbered around the square: 0 and 1 aft, 2 and 3 forward, 1 and 2 to
            // starboard. Thus the next number is always a neighbour, and a bar between them lies
            // in one face. The argument top is a height in the solid's coordinates, not a length
            // from the foot.
            return new(foot.X + (leg is 0 or 3 ? -half : half), float.Lerp(foot.Y, top, share), foot.Z + (leg < 2 ? -half : half));
        }
        to.Paint(Paints.Grey, Surface.Fitting);
        for (var leg = 0; leg < 4; leg++)
        {
            var next = (leg + 1) % 4;
            to.Bar(At(leg, 0), At(leg, 1), 0.16f);
            for (var i = 0; i < fields; i++)
            {
                var (low, high) = ((float)i / fields, (i + 1f) / fields);
                to.Bar(At(leg, high), At(next, high), 0.08f);
                // The slant changes with each field, so a diagonal begins where the one below it
                // ended and they form one zigzag up the face. Adding leg makes neighbouring faces
                // run opposite ways; with four legs this also holds between the last and the
                // first.
                var leans = (i + leg) % 2 == 0;
                to.Bar(At(leans ? leg : next, low), At(leans ? next : leg, high), 0.08f);
            }
        }
    }

    /// <summary>A pole with yards, a platform and an aerial.</summary>
    public static void Mast(Solid to, Vector3 foot, float top, float leans, float yard, bool hasLegs)
    {
        const float radius = 0.34f;
        // Positive leans carry the top aft. Everything further up the pole is placed by its share
        // of the line from foot to peak, so it follows the lean.
        var peak = new Vector3(foot.X, top, foot.Z - leans);
        to.Paint(Paints.Grey, Surface.Fitting).Tube(foot, Vector3.Lerp(foot, peak, 0.6f), radius, radius * 0.75f);
        to.Tube(Vector3.Lerp(foot, peak, 0.6f), peak, radius * 0.6f, radius * 0.25f, sides: 6);
        if (hasLegs)
            foreach (var side in (ReadOnlySpan<float>)[-3.2f, 3.2f])
                to.Tube(foot + new Vector3(side, 0, -5.5f), Vector3.Lerp(foot, peak, 0.52f), 0.26f, 0.2f, sides: 6);
        var platform = Vector3.Lerp(foot, peak, 0.55f);
        to.Paint(Paints.Grey).Prism(Outline.Ring(1.5f, 10, new(platform.X, platform.Z)), platform.Y, platform.Y + 0.25f, hasFloor: true);
        to.Paint(Paints.Grey, Surface.Fitting);
        // Share of the height and share of the yard: with yard 6 the upper one reaches 6 to each
        // side, the lower one 3.6.
        foreach (var (share, length) in (ReadOnlySpan<(float, float)>)[(0.74f, 1f), (0.62f, 0.6f)])
        {
            var cross = Vector3.Lerp(foot, peak, share);
            foreach (var side in Solid.Sides) to.Bar(cross, cross + new Vector3(side * yard * length, 0.3f, -0.5f), 0.12f);
        }
        to.Paint(Paints.Dark, Surface.Fitting);
        Aerial(to, platform + new Vector3(0, 2, 1), 3.8f, 1.9f, 0.35f);
    }

    /// <summary>A wire that sags.</summary>
    public static void Wire(Solid to, Vector3 from, Vector3 till, float radius = 0.05f)
    {
        if (to.IsSimple) return;
        const int parts = 5;
        to.Paint(new(0.12f), Surface.Wire, isFine: true);
        // The sag is a fiftieth of the distance. The factor 4 * share * (1 - share) is 0 at both
        // ends, so the wire meets its points exactly, and would be 1 in the middle. A wire 100
        // long has a sag of 2, and its joints hang 1.28, 1.92, 1.92 and 1.28 below the straight
        // line.
        var (last, sag) = (from, Vector3.Distance(from, till) * 0.02f);
        for (var i = 1; i <= parts; i++)
        {
            var share = (float)i / parts;
            var next = Vector3.Lerp(from, till, share) - new Vector3(0, sag * 4 * share * (1 - share), 0);
            to.Tube(last, next, radius, radius, sides: 3, isClosed: false);
            last = next;
        }
    }

    /// <summary>Posts and two wires along both edges of the deck.</summary>
    public static void Rails(Solid to, HullForm hull, float aft, float fore, float inset = 0.25f)
    {
        if (to.IsSimple) return;
        // Counts the fields, not their length: -58 to 12 gives 29, and Foot stretches them to 2.41
        // each so that the last ends exactly at fore. A run shorter than 2.4 gives 0; then the
        // loop is empty and Foot, which divides by posts, isn't called.
        var posts = (int)((fore - aft) / 2.4f);
        to.Paint(Paints.Light * 0.95f, Surface.Fitting, isFine: true);
        foreach (var side in Solid.Sides)
            for (var i = 0; i < posts; i++)
            {
                var (a, b) = (Foot(i, side), Foot(i + 1, side));
                // Where the deck steps by more than 1 between two feet the whole field is left
                // out, so no wire climbs the break.
                if (MathF.Abs(a.Y - b.Y) > 1) continue;
                Ribbon(a, a + new Vector3(0, 1.15f, 0), new(0, 0, 0.07f));
                foreach (var height in (ReadOnlySpan<float>)[0.6f, 1.12f])
                    Ribbon(a + new Vector3(0, height, 0), b + new Vector3(0, height, 0), new(0, 0.06f, 0));
            }

        Vector3 Foot(int post, float side)
        {
            var z = float.Lerp(aft, fore, (float)post / posts);
            return new(side * (hull.HalfWidth(z) - inset), hull.DeckHeight(z), z);
        }

        // Lit from above whichever way it is seen: a real bar would cost four times as much.
        void Ribbon(Vector3 from, Vector3 till, Vector3 width)
        {
            // Two triangles fill the strip and the next two repeat them with the corners in
            // reverse order, so it shows from either side.
            to.Smooth(from, till, till + width, Vector3.UnitY, Vector3.UnitY, Vector3.UnitY);
            to.Smooth(from, till + width, from + width, Vector3.UnitY, Vector3.UnitY, Vector3.UnitY);
            to.Smooth(from, till + width, till, Vector3.UnitY, Vector3.UnitY, Vector3.UnitY);
            to.Smooth(from, from + width, till + width, Vector3.UnitY, Vector3.UnitY, Vector3.UnitY);
        }
    }

    /// <summary>Capstans, chains and anchors.</summary>
    public static void AnchorGear(Solid to, HullForm hull, float z)
    {
        foreach (var side in Solid.Sides)
        {
            // The chain's far end takes the deck height at its own place, as the deck may rise
            // towards the bow. With z = 46 on a hull of 120 that is z = 52.6, and the anchor hangs
            // at 53.8; z has to leave that room before the bow.
            var (height, pipe) = (hull.DeckHeight(z), z + hull.Length * 0.055f);
            to.Put(Capstan(to.IsSimple), new(side * 1.6f, height, z));
            to.Paint(Paints.Black, Surface.Fitting)
                .Tube(new(side * 1.6f, height + 0.15f, z + 0.7f), new(side * 2.1f, hull.DeckHeight(pipe) + 0.15f, pipe), 0.18f, 0.18f, sides: 4);
            // A point on the plating at this station. Only its X is mirrored for port, and the
            // blocks are set a little further out.
            var anchor = hull.At(hull.StationAt(z + hull.Length * 0.065f), 0.72f);
            to.Paint(Paints.Dark, Surface.Fitting).Block(new(side * (anchor.X + 0.1f), anchor.Y - 1.6f, anchor.Z), new(0.5f, 2.4f, 0.5f));
            to.Block(new(side * (anchor.X + 0.15f), anchor.Y - 1.8f, anchor.Z), new(0.6f, 0.6f, 2));
        }
    }

    public static void Breakwater(Solid to, HullForm hull, float z)
    {
        var (half, height) = (hull.HalfWidth(z - 3) * 0.94f, hull.DeckHeight(z));
        to.Paint(Paints.Grey);
        foreach (var side in Solid.Sides)
        {
            // A wedge with its point towards the bow: the middle lies ahead of z by 0.55 of the
            // half width. It is 1.9 high there and falls to 1.3 at the edges, which begin 0.2
            // lower.
            Vector3 middle = new(0, height, z + half * 0.55f), edge = new(side * half, height - 0.2f, z - half * 0.05f);
            to.Sheet(middle, middle + new Vector3(0, 1.9f, 0.5f), edge + new Vector3(0, 1.3f, 0.35f), edge);
        }
    }

    public static void Propellers(Solid to, HullForm hull, int count, float apart)
    {
        var astern = -hull.Length / 2 + hull.Length * 0.075f;
        for (var i = 0; i < count; i++)
        {
            // Spreads the shafts evenly about the middle: two of them 4 apart lie at -2 and 2, a
            // single one at 0 whatever apart says. Outer ones sit further forward, by half their
            // distance from the middle.
            var x = (i - (count - 1) / 2f) * apart;
            var hub = new Vector3(x, -hull.Draught * 0.62f, astern + MathF.Abs(x) * 0.5f);
            to.Paint(Paints.Rudder, Surface.Fitting).Tube(hub, new(x * 0.9f, hub.Y + 0.4f, hub.Z + hull.Length * 0.1f), 0.35f, 0.3f, sides: 6);
            to.Paint(Paints.Brass, Surface.Fitting).Tube(hub - new Vector3(0, 0, 0.9f), hub, 0.15f, 0.55f, sides: 7);
            for (var blade = 0; blade < 4; blade++)
            {
                // Four blades a quarter turn apart; adding i turns each propeller a radian
                // further, so they don't all stand alike.
                var (sin, cos) = MathF.SinCos(blade * MathF.PI / 2 + i);
                Vector3 way = new(cos, sin, 0), across = new(-sin, cos, 0), root = hub - new Vector3(0, 0, 0.4f);
                var reach = hull.Draught * 0.24f;
                var a = root + way * 0.4f;
                // The corners b and c are moved 0.4 aft and forward, which gives the blade its
                // twist. It is drawn in both windings to be seen from astern and ahead.
                var b = root + way * reach + across * (reach * 0.35f) - new Vector3(0, 0, 0.4f);
                var c = root + way * (reach * 0.95f) - across * (reach * 0.35f) + new Vector3(0, 0, 0.4f);
                to.Triangle(a, b, c);
                to.Triangle(a, c, b);
            }
        }
        to.Paint(Paints.Rudder, Surface.Fitting);
        // More than two shafts get a pair of rudders, fewer get one in the middle. The rudder's
        // top ends 0.6 under y = 0.
        foreach (var side in count > 2 ? (ReadOnlySpan<float>)[-0.5f, 0.5f] : [0])
            to.Block(new(side * apart, -hull.Draught * 0.95f, astern - hull.Length * 0.0235f), new(0.7f, hull.Draught * 0.95f - 0.6f, hull.Length * 0.023f));
    }

    /// <summary>The strokes of each figure: top, upper right, lower right, bottom, lower left, upper left, middle.</summary>
    static readonly string[] figures = ["abcdef", "bc", "abged", "abgcd", "fgbc", "afgcd", "afgedc", "abc", "abcdefg", "abcdfg"];

    /// <summary>Stencilled on both sides of the bow, with a shadow.</summary>
    public static void HullNumber(Solid to, HullForm hull, int number, float z, float top, float size)
    {
        var text = number.ToString(CultureInfo.InvariantCulture);
        var (width, stroke) = (size * 0.56f, size * 0.17f);
        foreach (var side in Solid.Sides)
            for (var i = 0; i < text.Length; i++)
            {
                // Figures are 0.78 of size from one to the next, and the row is centred on z: two
                // of them reach from -0.67 to 0.67 of size.
                var left = (i - text.Length / 2f) * (width + size * 0.22f) + size * 0.11f;
                // Works for the characters 0 to 9 only; a minus sign would give an index below
                // zero.
                foreach (var line in figures[text[i] - '0'])
                {
                    // Here x runs to the reader's right and y downwards from the figure's top, so
                    // y0 is the upper edge. The last case draws the lower left stroke, e.
                    var (x0, x1, y0, y1) = line switch
                    {
                        'a' => (stroke * 0.2f, width - stroke * 0.2f, 0, stroke),
                        'd' => (stroke * 0.2f, width - stroke * 0.2f, size - stroke, size),
                        'g' => (stroke * 0.2f, width - stroke * 0.2f, (size - stroke) / 2, (size + stroke) / 2),
                        'b' => (width - stroke, width, stroke * 0.2f, size / 2),
                        'c' => (width - stroke, width, size / 2, size - stroke * 0.2f),
                        'f' => (0, stroke, stroke * 0.2f, size / 2),
                        _ => (0, stroke, size / 2, size - stroke * 0.2f),
                    };
                    // The shadow comes out 0.05 from the plating and the white 0.1, so the white
                    // covers it, and neither lies in the hull's own surface.
                    Stroke(side, left + x0, left + x1, y0, y1, Paints.Black, 0.05f, size * 0.05f);
                    Stroke(side, left + x0, left + x1, y0, y1, Paints.White, 0.1f, 0);
                }
            }

        void Stroke(int side, float from, float till, float high, float low, Vector3 color, float lifted, float shift)
        {
            Vector3 On(float x, float down)
            {
                // A reader facing starboard has the bow on the right, one facing port has the
                // stern there. Multiplying by side makes the number readable from both, with the
                // shadow to the right each time.
                var along = z + side * (x + shift);
                var t = hull.StationAt(along);
                // The hull's half width is looked up for each corner at its own station and level,
                // so that the figures follow the flare of the bow.
                return new(side * (hull.At(t, hull.LevelAt(t, top - down - shift)).X + lifted), top - down - shift, along);
            }
            to.Paint(color, Surface.Fitting, isFine: true);
            for (var i = 0; i < 2; i++)
            {
                // Each stroke is cut into two pieces along the ship to bend with the curved side.
                var (a, b) = (float.Lerp(from, till, i / 2f), float.Lerp(from, till, (i + 1) / 2f));
                // Port mirrors both x and z, which together is a half turn, so the same order of
                // corners faces outwards on both sides.
                to.Quad(On(a, low), On(a, high), On(b, high), On(b, low));
            }
        }
    }
}
