/*
 * Models an aircraft from tubes, boxes and quads round its own origin, so that a deck or a
 * catapult can place it. Build adds the fuselage, wings and tail, then goes through the sides for
 * engines and for floats or wheels. Flying uses it for aircraft in the air, the ship classes for
 * those standing aboard. A Solid draws with the paint set last, so the order of Paint and shape
 * calls matters.
 */
using System.Numerics;
using Tessarn.Engine.Graphics;

namespace Tessarn.Workbench.Bake.Ships;

/// <summary>A carrier's aircraft, or a float plane for a catapult; its nose points to +z.</summary>
static class Aeroplane
{
    static readonly Vector3 blue = Paints.Of(124, 144, 164), belly = Paints.Of(170, 182, 190);

    /// <summary>What flies from each deck, by the number in the ship's table. In flight nobody sees the blades.</summary>
    public static Solid[] Flying(bool isSimple) =>
    [
        Build(isSimple, hasPropeller: false),
        Build(isSimple, hasPropeller: false, color: Paints.Of(122, 144, 118)),
        Build(isSimple, hasPropeller: false, color: Paints.Of(168, 160, 134), isTwin: true),
    ];

    public static Solid Build(bool isSimple, bool hasFloats = false, bool hasPropeller = true, Vector3? color = null, bool isTwin = false)
    {
        var (solid, body) = (new Solid(isSimple), color ?? blue);
        // Each rib holds a radius in X, a height in Y and a place along the body in Z, from tail
        // to nose.
        ReadOnlySpan<Vector3> ribs =
        [
            new(0.1f, 0.35f, -4.6f), new(0.28f, 0.22f, -3.2f), new(0.52f, 0.08f, -1.2f), new(0.66f, 0, 0.8f), new(0.7f, 0, 2.4f), new(0.62f, 0, 3.5f),
            new(0.3f, 0, 3.9f),
        ];
        solid.Paint(body, Surface.Fitting);
        // Seven ribs give six tubes, each starting with the radius the last one ended with; only
        // the sixth, at the nose, is closed.
        for (var i = 0; i + 1 < ribs.Length; i++)
            solid.Tube(new(0, ribs[i].Y, ribs[i].Z), new(0, ribs[i + 1].Y, ribs[i + 1].Z), ribs[i].X, ribs[i + 1].X, sides: 10, isClosed: i == ribs.Length - 2);
        Wings(solid, new(0.3f, -0.25f), new(5.6f, 0.35f), new(-0.6f, 1.7f), new(0, 1.2f), 0.16f);
        Wings(solid, new(0.1f, 0.35f), new(2, 0.4f), new(-4.6f, -3.3f), new(-4.5f, -3.6f), 0.1f);
        solid.Paint(Paints.White, Surface.SideColor);
        // The band begins at a height of 0.04 where the wing is at about 0.10, so its underside
        // stands clear and shows the side's colour from below.
        Wings(solid, new(3.4f, 0.04f), new(4.5f, 0.19f), new(0, 1.2f), new(0.05f, 1.15f), 0.16f);
        solid.Paint(body, Surface.Fitting).Box(new(-0.07f, 0.4f, -4.7f), new(0.07f, 2, -3.4f), new(0, 0.2f, 0.7f));
        solid.Paint(Paints.Glass, Surface.Windows).Box(new(-0.36f, 0.5f, -0.7f), new(0.36f, 1.12f, 1.2f), new(0.12f, 0.3f, 0.5f));
        solid.Paint(Paints.Black, Surface.Fitting).Tube(new(0, 0, 3.9f), new(0, 0, 4.5f), 0.26f, 0.05f);
        if (hasPropeller) solid.Block(new(0, -1.6f, 4.1f), new(0.16f, 3.2f, 0.08f));
        foreach (var side in Solid.Sides)
        {
            if (isTwin) Engine(solid, body, side * 2.1f);
            if (hasFloats)
            {
                // The floats reach 1.6 + 0.42 = 2.02 below the middle; a catapult must lift the
                // aircraft by more than that.
                solid.Paint(belly, Surface.Fitting).Tube(new(side * 1.4f, -1.6f, -2.6f), new(side * 1.4f, -1.6f, 1.5f), 0.12f, 0.42f, sides: 7);
                solid.Tube(new(side * 1.4f, -1.6f, 1.5f), new(side * 1.4f, -1.45f, 3.4f), 0.42f, 0.08f, sides: 7);
                solid.Bar(new(side * 1.4f, -1.3f, 1), new(side * 0.9f, -0.1f, 0.8f), 0.09f);
                solid.Bar(new(side * 1.4f, -1.3f, -1), new(side * 0.9f, -0.1f, -0.3f), 0.09f);
                continue;
            }
            // The wheels reach 1.25 + 0.36 = 1.61 below the middle, which is why Carrier stands
            // its aircraft 1.62 above the deck.
            solid.Paint(Paints.Black, Surface.Fitting)
                .Tube(new(side * 1.5f - 0.1f, -1.25f, 0.9f), new(side * 1.5f + 0.1f, -1.25f, 0.9f), 0.36f, 0.36f, hasFoot: true);
            solid.Bar(new(side * 1.5f, -1.2f, 0.9f), new(side * 1.5f, 0, 0.8f), 0.09f);
        }
        return solid;
    }

    static void Engine(Solid solid, Vector3 color, float aside)
    {
        solid.Paint(color * 0.9f, Surface.Fitting).Tube(new(aside, 0.02f, -0.9f), new(aside, -0.05f, 1.4f), 0.1f, 0.5f);
        solid.Tube(new(aside, -0.05f, 1.4f), new(aside, -0.05f, 2.6f), 0.5f, 0.42f);
        solid.Paint(Paints.Black, Surface.Fitting).Tube(new(aside, -0.05f, 2.6f), new(aside, -0.05f, 2.95f), 0.2f, 0.04f, sides: 6);
    }

    /// <param name="root">Distance from the middle and height; the tip likewise.</param>
    /// <param name="rootChord">Where the wing begins and ends along the body.</param>
    static void Wings(Solid solid, Vector2 root, Vector2 tip, Vector2 rootChord, Vector2 tipChord, float thick)
    {
        foreach (var side in Solid.Sides)
        {
            Vector3 a = new(side * root.X, root.Y, rootChord.X), b = new(side * root.X, root.Y, rootChord.Y);
            Vector3 c = new(side * tip.X, tip.Y, tipChord.Y), d = new(side * tip.X, tip.Y, tipChord.X);
            var up = new Vector3(0, thick, 0);
            // The order of the corners turns round with the side.
            if (side < 0) (a, b, c, d) = (d, c, b, a);
            // Mirroring alone would turn each face over; the reversed order turns it back. After
            // the swap b to c is still the leading edge and a to d the trailing one, so the same
            // four calls fit both sides.
            solid.Quad(a + up, b + up, c + up, d + up);
            solid.Quad(a, d, c, b);
            solid.Quad(b, c, c + up, b + up);
            solid.Quad(a, a + up, d + up, d);
        }
    }
}
