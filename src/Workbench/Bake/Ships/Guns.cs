/*
 * Makes the ships' weapons, each as a new solid that the caller places and turns. For most of them
 * the mount hands over a Barrels, and its From pairs every muzzle with a root inside the weapon,
 * so house and barrels can be shaped apart and the barrels still end where the mount says.
 * Quadruple and Single take no Barrels and have fixed ones. Paint holds until the next Paint,
 * which is why loops over barrels set their first colour again on each pass.
 */
using System.Numerics;
using Tessarn.Engine.Graphics;

namespace Tessarn.Workbench.Bake.Ships;

/// <summary>A mount's barrels, by its row.</summary>
/// <param name="Muzzle">Where the middle one ends.</param>
readonly record struct Barrels(int Count, float Apart, Vector3 Muzzle)
{
    /// <summary>From where to where each of them goes that begins at this height, so far ahead.</summary>
    public IEnumerable<(Vector3 Root, Vector3 Muzzle)> From(float height, float ahead)
    {
        for (var i = 0; i < Count; i++)
        {
            // Spreads the barrels about the middle: two that are 1 apart go to -0.5 and 0.5, three
            // to -1, 0 and 1. Root and muzzle are moved alike, so all barrels are parallel. A
            // Count of 0 yields nothing.
            var aside = new Vector3((i - (Count - 1) / 2f) * Apart, 0, 0);
            yield return (new Vector3(0, height, ahead) + aside, Muzzle + aside);
        }
    }
}

/// <summary>Weapons that turn, each with its origin on the roller path and its muzzles towards +z.</summary>
static class Guns
{
    /// <summary>
    /// Takes one side's corners from aft to fore, as shares of width and length, and adds their
    /// mirror images in reverse order to close the ring. Four corners give eight. One with x = 0
    /// would come twice.
    /// </summary>
    static Outline Of(float width, float length, params ReadOnlySpan<Vector2> starboard)
    {
        var points = new List<Vector2>();
        foreach (var point in starboard) points.Add(point * new Vector2(width, length));
        for (var i = starboard.Length - 1; i >= 0; i--) points.Add(starboard[i] * new Vector2(-width, length));
        return new([.. points]);
    }

    /// <summary>A heavy turret: eight-sided, narrower and sloped in front, with its side's stripe on the roof.</summary>
    public static Solid Turret(bool isSimple, Barrels barrels, Vector3 size, float caliber)
    {
        var solid = new Solid(isSimple);
        var (w, h, l) = (size.X, size.Y, size.Z);
        var foot = Of(w, l, new(0.27f, -0.56f), new(0.46f, -0.42f), new(0.5f, -0.06f), new(0.385f, 0.42f));
        // In an outline Y means fore and aft. Only the two front corners, at 0.42 of the length,
        // pass the test; they go back to 0.37 so that the face slopes, while the rest hardly move.
        // The number of corners stays that of foot and roof, between which this ring stands.
        var middle = foot.Select(p => new(p.X * 0.985f, p.Y > 0.3f * l ? p.Y - 0.05f * l : p.Y * 0.995f));
        var roof = Of(w, l, new(0.25f, -0.53f), new(0.425f, -0.40f), new(0.45f, -0.06f), new(0.33f, 0.24f));
        solid.Paint(Paints.Grey * 0.96f).Wall(foot, 0.25f, middle, 0.45f * h, isSmooth: false);
        solid.Wall(middle, 0.45f * h, roof, h, isSmooth: false);
        solid.Paint(Paints.Grey * 1.04f).Cap(roof, h);
        solid.Paint(Paints.Dark).Cap(foot, 0.25f, facesUp: false);
        // The ring goes from 0.4 below the origin up into the house, so no gap shows between
        // turret and deck.
        solid.Wall(Outline.Ring(0.42f * w, 18), -0.4f, Outline.Ring(0.42f * w, 18), 0.3f);

        solid.Paint(Paints.Gun, Surface.Fitting);
        solid.Box(new(-0.30f * w, h, -0.36f * l), new(-0.18f * w, h + 0.35f, -0.24f * l));
        solid.Box(new(0.18f * w, h, -0.36f * l), new(0.30f * w, h + 0.35f, -0.24f * l));
        solid.Box(new(-0.05f * w, h, 0.02f * l), new(0.05f * w, h + 0.5f, 0.12f * l));
        // The stripe begins 0.02 under the roof and ends 0.06 above it, so it shares no face with
        // the roof.
        solid.Paint(Paints.White, Surface.SideColor).Box(new(-0.43f * w, h - 0.02f, -0.17f * l), new(0.43f * w, h + 0.06f, -0.05f * l));
        // The range finder looks out on both sides.
        solid.Paint(Paints.Grey).Tube(new(-0.62f * w, 0.66f * h, -0.3f * l), new(0.62f * w, 0.66f * h, -0.3f * l), 0.1f * h, 0.1f * h, hasFoot: true);
        foreach (var side in Solid.Sides) solid.Block(new(side * 0.61f * w, 0.52f * h, -0.3f * l), new(0.1f * w, 0.3f * h, 0.12f * l));

        foreach (var (root, muzzle) in barrels.From(0.48f * h, 0.3f * l))
        {
            // Root and muzzle must differ, or the next line divides by zero.
            var barrel = Vector3.Distance(root, muzzle);
            var way = (muzzle - root) / barrel;
            solid.Paint(Paints.Canvas * 0.75f, Surface.Fitting).Tube(root, root + way * (0.13f * l), caliber * 2.1f, caliber * 1.45f);
            // Shares of the barrel's length: thick up to 0.42, then tapering to 0.97, then a wider
            // ring at the muzzle. The ring starts at 0.965, so the pieces overlap; on a barrel of
            // 10 that is from 9.65 on.
            solid.Paint(Paints.Gun, Surface.Fitting).Tube(root, root + way * (barrel * 0.42f), caliber * 1.28f, caliber * 1.16f, sides: 10);
            solid.Tube(root + way * (barrel * 0.42f), root + way * (barrel * 0.97f), caliber * 1.02f, caliber * 0.72f, sides: 10, isClosed: false);
            solid.Tube(root + way * (barrel * 0.965f), root + way * barrel, caliber * 0.92f, caliber * 0.92f, sides: 10, isClosed: false);
            // A black plug that stands 0.01 out of the muzzle and passes for the bore, as the
            // tubes before it are left open.
            solid.Paint(Paints.Black, Surface.Fitting).Tube(root + way * (barrel - 0.02f), root + way * (barrel + 0.01f), caliber * 0.9f, caliber * 0.62f, sides: 10);
        }
        return solid;
    }

    /// <summary>A light gun house.</summary>
    public static Solid Twin(bool isSimple, Barrels barrels, Vector3 size, float caliber)
    {
        var solid = new Solid(isSimple);
        var (w, h, l) = (size.X, size.Y, size.Z);
        // Upright to 0.42 of the height, then sloping in to the smaller roof. Both outlines are
        // made with the same last argument so that their corners match.
        var foot = Outline.House(w / 2, -0.5f * l, 0.42f * l, 0.12f * w, 0.28f * w, 2);
        var roof = Outline.House(w * 0.45f, -0.47f * l, 0.26f * l, 0.10f * w, 0.26f * w, 2);
        solid.Paint(Paints.Grey).Wall(foot, 0.2f, foot, 0.42f * h);
        solid.Wall(foot, 0.42f * h, roof, h);
        solid.Paint(Paints.Grey * 1.05f).Cap(roof, h);
        solid.Paint(Paints.Dark).Wall(Outline.Ring(0.4f * w, 12), -0.3f, Outline.Ring(0.4f * w, 12), 0.25f);
        solid.Paint(Paints.White, Surface.SideColor).Box(new(-0.4f * w, h - 0.02f, -0.16f * l), new(0.4f * w, h + 0.05f, -0.02f * l));
        solid.Paint(Paints.Gun, Surface.Fitting).Box(new(-0.12f * w, h, -0.40f * l), new(0.12f * w, h + 0.4f, -0.22f * l));
        // The roots lie inside the house: at this height its front is still near 0.39 of the
        // length, while they begin at 0.26.
        foreach (var (root, muzzle) in barrels.From(0.52f * h, 0.26f * l))
        {
            var way = Vector3.Normalize(muzzle - root);
            solid.Paint(Paints.Canvas * 0.7f, Surface.Fitting).Tube(root, root + way * (0.2f * l), caliber * 2, caliber * 1.3f, sides: 6);
            solid.Paint(Paints.Gun, Surface.Fitting).Tube(root, muzzle, caliber * 1.1f, caliber * 0.75f);
            solid.Tube(muzzle - way * 0.35f, muzzle, caliber * 0.95f, caliber * 0.95f);
        }
        return solid;
    }

    public static Solid Torpedoes(bool isSimple, Barrels tubes)
    {
        var solid = new Solid(isSimple);
        solid.Paint(Paints.Dark).Tube(Vector3.Zero, new(0, 0.8f, 0), 1.3f, 1.3f, sides: 12);
        // The muzzle's own height serves as the root's, so the tubes lie level.
        foreach (var (end, muzzle) in tubes.From(tubes.Muzzle.Y, -3.8f))
        {
            solid.Paint(Paints.Grey).Tube(end, muzzle, 0.31f, 0.31f, hasFoot: true);
            // A band around each tube. Changing only Z keeps it on the axis because the tube runs
            // straight along z; the muzzle has to lie beyond 1.5.
            solid.Paint(Paints.Gun, Surface.Fitting).Tube(end with { Z = 1.2f }, end with { Z = 1.5f }, 0.36f, 0.36f);
        }
        solid.Paint(Paints.Grey).Box(new(-1.2f, 1.3f, -1.6f), new(1.2f, 2.6f, 0.2f), new(0.2f, 0.1f, 0.5f));
        solid.Paint(Paints.White, Surface.SideColor).Box(new(-0.9f, 2.58f, -1.3f), new(0.9f, 2.64f, -0.7f));
        return solid;
    }

    public static Solid DeckGun(bool isSimple, Barrels barrels)
    {
        var solid = new Solid(isSimple);
        solid.Paint(Paints.Gun, Surface.Fitting).Tube(Vector3.Zero, new(0, 1.1f, 0), 1, 0.7f, sides: 10);
        solid.Block(new(0, 1, -0.3f), new(0.9f, 0.8f, 2.2f));
        // Height and start of the roots are fixed to suit the block above, and so is the
        // thickness: there is no caliber to pass.
        foreach (var (root, muzzle) in barrels.From(1.5f, 0.4f)) solid.Tube(root, muzzle, 0.24f, 0.15f);
        solid.Paint(Paints.Grey, Surface.Fitting);
        foreach (var side in Solid.Sides) solid.Block(new(side * 0.9f, 0.8f, -0.15f), new(0.1f, 1.2f, 1.5f));
        solid.Paint(Paints.White, Surface.SideColor).Box(new(-0.4f, 1.8f, -1.2f), new(0.4f, 1.86f, -0.4f));
        return solid;
    }

    /// <summary>Four light barrels, in a round tub.</summary>
    public static Solid Quadruple(bool isSimple)
    {
        var solid = new Solid(isSimple);
        var (outer, inner) = (Outline.Ring(2.5f, 12), Outline.Ring(2.32f, 12));
        // The outer wall goes 0.3 below the origin, so a tub on a pedestal or an uneven deck shows
        // no gap. The inner one starts at 0 and leaves a rim 0.18 wide.
        solid.Paint(Paints.Grey * 1.02f).Wall(outer, -0.3f, outer, 1.15f);
        solid.Wall(inner, 0, inner, 1.15f, isInner: true);
        solid.Rim(outer, inner, 1.15f);
        // Raised by 0.02 so that the floor doesn't coincide with a deck at the same height as the
        // origin.
        solid.Paint(Paints.Deck, Surface.SteelDeck).Cap(inner, 0.02f);
        solid.Paint(Paints.Gun, Surface.Fitting).Block(Vector3.Zero, new(1.1f, 0.8f, 1.1f));
        solid.Block(new(0, 0.7f, -0.1f), new(1.9f, 0.75f, 1.1f));
        foreach (var side in Solid.Sides) solid.Block(new(side, 0.6f, 0.45f), new(0.7f, 1.2f, 0.12f));
        // The barrels start at 1.15, level with the rim, and rise 1.1 over a length of 2.1, about
        // 28 degrees, so they clear the tub whichever way it is turned.
        foreach (var x in (ReadOnlySpan<float>)[-0.62f, -0.3f, 0.3f, 0.62f]) solid.Tube(new(x, 1.15f, 0.2f), new(x, 2.25f, 2.3f), 0.1f, 0.075f, sides: 4);
        return solid;
    }

    /// <summary>One man's gun with its shield.</summary>
    public static Solid? Single(bool isSimple)
    {
        // Too small to be seen from afar; callers get null for a simple ship.
        if (isSimple) return null;
        var solid = new Solid(false);
        solid.Paint(Paints.Gun, Surface.Fitting).Tube(Vector3.Zero, new(0, 1.1f, 0), 0.22f, 0.16f, sides: 5);
        solid.Block(new(0, 0.75f, 0.15f), new(1.15f, 0.85f, 0.1f));
        // Rises 0.5 over 1.8 and passes through the shield at a height of about 1.4, below its
        // upper edge at 1.6.
        solid.Tube(new(0, 1.25f, -0.3f), new(0, 1.75f, 1.5f), 0.08f, 0.06f, sides: 4);
        return solid;
    }
}
