/*
 * Models the airport as one Solid: Build lays the sea wall and the grass, then the paving, then
 * the buildings. They share the height Ground, and each building method measures from the foot of
 * its site, `at`. Places on the ground are Vector2 values whose Y is the world's z. Shapes take
 * the paint set last; Line and Flat set none and rely on their caller.
 */
using System.Numerics;
using Tessarn.Engine.Graphics;

namespace Tessarn.Workbench.Bake.Ships;

/// <summary>An airport: an island of concrete, 700 metres across, flat but for what stands between runway and sea wall.</summary>
static class Airfield
{
    const float Ground = 15, Radius = 335;
    static readonly Vector3 concrete = Paints.Of(168, 164, 152), apron = Paints.Of(128, 128, 124), tar = Paints.Of(66, 70, 74),
        grass = Paints.Of(104, 122, 74), tin = Paints.Of(120, 134, 138);

    public static Solid Build(bool isSimple)
    {
        var solid = new Solid(isSimple);
        SeaWall(solid);
        Paving(solid);
        for (var i = 0; i < 3; i++) Hangar(solid, new(-78 + i * 78, Ground, 86));
        Tower(solid, new(132, Ground, 40));
        foreach (var (x, z) in (ReadOnlySpan<(float, float)>)[(-205, 60), (-205, 104), (-248, 82)]) Tank(solid, new(x, Ground, z));
        for (var i = 0; i < 4; i++) Barracks(solid, new(196, Ground, -60 + i * 42));
        Mast(solid, new(-150, Ground, -150));
        return solid;
    }

    /// <summary>
    /// The factor depends on the angle alone, so rings of different radius keep their 36 points in
    /// line. It makes five shallow bulges of 2.5 percent: a radius of 335 runs from about 327 to
    /// 343.
    /// </summary>
    static Outline Shore(float radius) => Outline.Ring(radius, 36).Select(point => point * (1 + 0.025f * MathF.Sin(MathF.Atan2(point.Y, point.X) * 5 + 0.7f)));

    static void SeaWall(Solid solid)
    {
        var (top, rim) = (Shore(Radius), Shore(Radius - 5));
        // The wall leans inwards, from a radius of 344 at -12 to 335 at 17.4. At 13.8, where the
        // coloured stripe begins, it has come in to about 336.1 while the stripe is at 336.4, so
        // the stripe stays in front.
        solid.Paint(concrete * 0.82f).Wall(Shore(Radius + 9), -12, top, Ground + 2.4f);
        // Everybody must see whose it is.
        solid.Paint(Paints.White, Surface.SideColor).Wall(Shore(Radius + 1.4f), Ground - 1.2f, Shore(Radius + 0.2f), Ground + 2.4f);
        solid.Paint(concrete).Rim(top, rim, Ground + 2.4f);
        solid.Wall(rim, Ground, rim, Ground + 2.4f, isInner: true);
        solid.Paint(grass, Surface.SteelDeck).Cap(rim, Ground);
        for (var i = 0; i < 3; i++)
        {
            var (sin, cos) = MathF.SinCos(0.5f + i * 2.1f);
            solid.Paint(concrete * 0.9f).Block(new(sin * (Radius + 14), -8, cos * (Radius + 14)), new(34, 14, 34));
        }
    }

    static void Paving(Solid solid)
    {
        // The slabs meet edge to edge at x = -58 and x = 118. Their tops stay below 0.45, the
        // height at which Line draws, so the markings lie over them.
        Slab(solid, tar, Surface.FlightDeck, new(-110, -295), new(-58, 275), 0.25f);
        Slab(solid, apron, Surface.FlightDeck, new(-58, -190), new(118, 70), 0.2f);
        Slab(solid, apron, Surface.FlightDeck, new(118, -30), new(225, -6), 0.22f);
        solid.Paint(Paints.White, Surface.Fitting, isFine: true);
        // The dashes are centred on x = -84, the middle of the runway. The last one runs from z =
        // 226 to 246 and passes between two of the bars that begin at 243, as these leave x = -86
        // to -82 free.
        for (var z = -250f; z < 240; z += 34) Line(solid, new(-85, z), new(-83, z + 20));
        foreach (var end in (ReadOnlySpan<float>)[-285, 243])
            for (var i = 0; i < 6; i++) Line(solid, new(-106 + i * 8, end), new(-102 + i * 8, end + 24));
        Line(solid, new(-108, -293), new(-107, 273));
        Line(solid, new(-61, -293), new(-60, 273));
        for (var i = 0; i < 3; i++)
            foreach (var side in Solid.Sides) Line(solid, new(side * 30 - 11, -62 - i * 40 - 14), new(side * 30 + 11, -62 - i * 40 - 13));
    }

    static void Line(Solid solid, Vector2 low, Vector2 high) => Flat(solid, low, high, 0.45f);

    static void Slab(Solid solid, Vector3 color, Surface surface, Vector2 low, Vector2 high, float above)
    {
        solid.Paint(color, surface);
        Flat(solid, low, high, above);
    }

    /// <summary>
    /// The corners go round so that the face looks up. With low and high exchanged on one axis
    /// alone it would look down.
    /// </summary>
    static void Flat(Solid solid, Vector2 low, Vector2 high, float above)
    {
        var height = Ground + above;
        solid.Quad(new(low.X, height, low.Y), new(low.X, height, high.Y), new(high.X, height, high.Y), new(high.X, height, low.Y));
    }

    /// <summary>A round roof over an open front that faces the parked aircraft.</summary>
    static void Hangar(Solid solid, Vector3 at)
    {
        const int ribs = 10;
        const float half = 33, high = 27, deep = 56;
        for (var i = 0; i < ribs; i++)
        {
            // Half an ellipse: k = 0 is at x = +33, k = 5 at the crown, k = 10 at x = -33. Panels
            // 4 and 5 therefore meet at the crown, and they carry the side's colour.
            Vector3 Arch(int k, float z) { var (sin, cos) = MathF.SinCos(MathF.PI * k / ribs); return at + new Vector3(cos * half, sin * high, z); }
            solid.Paint(i is 4 or 5 ? Paints.White : tin * (i % 2 == 0 ? 1 : 0.93f), i is 4 or 5 ? Surface.SideColor : Surface.Fitting);
            solid.Quad(Arch(i, 0), Arch(i + 1, 0), Arch(i + 1, deep), Arch(i, deep));
            // The end wall is a fan round the middle of the floor. The dark one at z = 3 takes its
            // corners the other way round, because it faces the open front.
            solid.Paint(tin * 0.8f, Surface.Fitting).Triangle(at + new Vector3(0, 0, deep), Arch(i, deep), Arch(i + 1, deep));
            // The doors stand open.
            solid.Paint(Paints.Gloom, Surface.Fitting).Triangle(at + new Vector3(0, 0, 3), Arch(i + 1, 3), Arch(i, 3));
        }
        foreach (var side in Solid.Sides) solid.Paint(concrete, Surface.Fitting).Block(at + new Vector3(side * half, 0, deep / 2), new(3, 8, deep));
    }

    static void Tower(Solid solid, Vector3 at)
    {
        solid.Paint(Paints.Light).Block(at, new(34, 12, 26));
        // The shaft ends at 44, inside the slab from 42 to 45, so no gap shows between them. Both
        // slabs stand out beyond the walls beneath and have floors, being seen from below.
        solid.Paint(concrete).Prism(Outline.Ring(7.5f, 8, new(at.X, at.Z)), at.Y + 12, at.Y + 44);
        var (pane, roof) = (Outline.Ring(11, 12, new(at.X, at.Z)), Outline.Ring(13, 12, new(at.X, at.Z)));
        solid.Paint(Paints.Light).Prism(roof, at.Y + 42, at.Y + 45, hasFloor: true);
        solid.Paint(Paints.Glass, Surface.Windows).Wall(pane, at.Y + 45, pane, at.Y + 51, hasPanes: true);
        solid.Paint(Paints.White, Surface.SideColor).Prism(roof, at.Y + 51, at.Y + 53.5f, hasFloor: true);
        solid.Paint(Paints.Dark, Surface.Fitting).Tube(at + new Vector3(0, 53, 0), at + new Vector3(0, 74, 0), 0.7f, 0.3f, sides: 6);
        Fittings.Aerial(solid, at + new Vector3(0, 62, 0), 13, 6, 0.7f);
    }

    static void Tank(Solid solid, Vector3 at)
    {
        solid.Paint(Paints.Of(196, 196, 188)).Prism(Outline.Ring(17, 20, new(at.X, at.Z)), at.Y, at.Y + 17);
        // The band is 0.2 wider than the tank, so the two do not share a surface.
        solid.Paint(Paints.Of(170, 92, 62)).Wall(Outline.Ring(17.2f, 20, new(at.X, at.Z)), at.Y + 12, Outline.Ring(17.2f, 20, new(at.X, at.Z)), at.Y + 14);
    }

    static void Barracks(Solid solid, Vector3 at)
    {
        solid.Paint(Paints.Of(186, 178, 154)).Block(at, new(58, 8, 18));
        solid.Paint(Paints.Of(122, 74, 58), Surface.Fitting).Block(at + new Vector3(0, 8, 0), new(61, 7, 21), new(2, 10, 10));
        solid.Paint(Paints.Glass, Surface.Windows);
        foreach (var side in Solid.Sides) solid.Block(at + new Vector3(0, 3.6f, side * 9), new(48, 2.2f, 0.3f));
    }

    static void Mast(Solid solid, Vector3 at)
    {
        var top = at + new Vector3(0, 78, 0);
        solid.Paint(Paints.Of(160, 70, 52), Surface.Fitting).Tube(at, top, 1.5f, 0.5f, sides: 6);
        for (var i = 0; i < 3; i++)
        {
            // Three stays, a third of a turn apart, run from 70.2 up the mast to the ground 34
            // away.
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 3);
            solid.Bar(Vector3.Lerp(at, top, 0.9f), at + new Vector3(sin, 0, cos) * 34, 0.18f);
        }
    }
}
