/*
 * Models a submarine in metres on top of the hull that the base class builds. Build lays down the
 * hull, asks for pedestals, which this class refuses, and then calls Furnish, which adds the sail,
 * masts, planes, wires and flag to the shared Body. Paint on Body stays in force until the next
 * Paint, so the order of calls decides colours. Guns told by the ship's table come separately,
 * through GunOf and MakeGun.
 */
using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Shared.Tables;

namespace Tessarn.Workbench.Bake.Ships;

sealed class Submarine(ShipBasePro ship, bool isSimple) : Shipyard(ship, isSimple)
{
    public override HullForm Hull { get; } = new(Length: 96, Beam: 9.2f, Draught: 5.2f)
    {
        Deck = new(1.3f, 2, 3.8f), Rake = 7, Side = Paints.Navy * 1.05f, DeckColor = Paints.Dark,
        SternOnDeck = 0.05f, SternAtWater = 0.03f, SternFrom = 0.48f, SternRound = 1.7f,
        BowFrom = 0.58f, BowAtWater = 1.8f, BowOnDeck = 1.9f, Flare = 1, Counter = 0.05f,
    };

    /// <summary>
    /// The base would darken the hull up to 1.3 × 0.66 = 0.86 m above the water; 0 leaves no such
    /// band.
    /// </summary>
    public override float DarkBand => 0;
    /// <summary>
    /// A radius of 0 makes Pedestal add nothing, even for a gun that stands above the deck.
    /// </summary>
    protected override float PedestalRadius(CannonProperty mount) => 0;
    /// <summary>
    /// Null is no quiet skip: GunOf throws on it for any mount type that passes its own filter.
    /// </summary>
    protected override Solid? MakeGun(string type, Barrels barrels) => type == ShipDB.GUN_SUB ? Guns.DeckGun(IsSimple, barrels) : null;

    /// <summary>
    /// Flag has its value only once this has run, so read it after Build.
    /// </summary>
    protected override void Furnish()
    {
        var deck = Hull.DeckHeight(4);
        Sail(deck);
        Periscopes(deck);
        Body.Paint(Paints.Navy).Prism(Outline.Ellipse(new(2, 2.4f), 12, new(0, -9.6f)), deck - 0.2f, deck + 1.9f);
        Body.Put(Guns.Quadruple(IsSimple), new(0, deck + 1.9f, -10), 180);
        Body.Paint(Paints.Navy);
        foreach (var side in Solid.Sides)
        {
            // Block takes the middle of the lower side, so these planes reach from 3.2 to 7 m off
            // the centre line.
            Body.Block(new(side * 5.1f, -0.2f, 30.75f), new(3.8f, 0.35f, 3.5f), new(0, 0.6f, 0.5f));
            Body.Block(new(side * 2.8f, -2.2f, -42.5f), new(4, 0.4f, 3));
        }
        // Openings through which the casing floods.
        Body.Paint(Paints.Black, Surface.Fitting);
        for (var i = 0; i < 24; i++)
        {
            // The 24 openings run from z = -32 to 30.1, with 1.2 m between them; each stands 6 cm
            // out of the side so that it isn't buried in it.
            var side = Hull.At(Hull.StationAt(-32 + i * 2.7f), 0.62f);
            foreach (var way in Solid.Sides) Body.Block(new(way * (side.X + 0.02f), side.Y - 0.16f, side.Z), new(0.08f, 0.32f, 1.5f));
        }
        Fittings.Wire(Body, new(0, deck + 5.6f, 7.5f), new(0, Hull.DeckHeight(44) + 1, 44.5f), 0.045f);
        Fittings.Wire(Body, new(0, deck + 4.6f, -7), new(0, Hull.DeckHeight(-42) + 0.6f, -43), 0.045f);
        Fittings.Clutter(Body, Hull, aft: 18, fore: 40, share: 0.5f, count: 3, seed: 8);
        Fittings.Clutter(Body, Hull, aft: -38, fore: -18, share: 0.5f, count: 3, seed: 9);
        Fittings.Rails(Body, Hull, 14, 38, 0.4f);
        Fittings.Rails(Body, Hull, -34, -12, 0.4f);
        var top = new Vector3(0, deck + 7.6f, -6.4f);
        Flag = new(top, 3);
        Body.Paint(Paints.Grey, Surface.Fitting).Bar(top - new Vector3(0, 3.6f, -0.1f), top + new Vector3(0, 0.2f, 0), 0.07f);
        Fittings.Propellers(Body, Hull, count: 2, apart: 3);
    }

    /// <summary>
    /// Bends a unit ring into a plan from stern to bow. Powers below 1 fill out the sides, and the
    /// stern half tapers. Signs are taken apart because a negative number has no such power.
    /// </summary>
    static Outline Drop(float half, float stern, float bow) => Outline.Ring(1, 18).Select(point =>
    {
        var x = half * MathF.Sign(point.X) * MathF.Pow(MathF.Abs(point.X), 0.62f) * (point.Y < 0 ? 1 - 0.45f * point.Y * point.Y : 1);
        return new(x, (stern + bow) / 2 + (bow - stern) / 2 * MathF.Sign(point.Y) * MathF.Pow(MathF.Abs(point.Y), 0.85f));
    });

    void Sail(float deck)
    {
        var (foot, top) = (Drop(2.15f, -8.5f, 9.5f), Drop(1.75f, -7.2f, 8.3f));
        var inner = top.Grow(-0.18f);
        Body.Paint(Paints.Navy * 1.08f).Wall(foot, deck - 0.6f, top, deck + 4.6f);
        // The floor lies a metre below the rim, which leaves an open well for guns and masts.
        Body.Paint(Paints.Dark, Surface.SteelDeck).Cap(top, deck + 3.6f);
        Body.Paint(Paints.Navy * 1.1f).Wall(inner, deck + 3.6f, inner, deck + 4.6f, isInner: true);
        Body.Rim(top, inner, deck + 4.6f);
        var panes = top.Grow(0.12f);
        Body.Paint(Paints.Glass, Surface.Windows).Wall(panes, deck + 3.7f, panes, deck + 4.3f, hasPanes: true);
        // Share 0 is the foot at deck - 0.6 and 1 the top at deck + 4.6, so 0.5 belongs to deck +
        // 2. Both outlines need equally many points in the same order.
        Outline Between(float share) => new Outline([.. foot.Points.Zip(top.Points, (a, b) => Vector2.Lerp(a, b, share))]).Grow(0.07f);
        Body.Paint(Paints.White, Surface.SideColor).Wall(Between(0.5f), deck + 2, Between(0.67f), deck + 2.9f);
        Body.Put(Guns.Single(IsSimple), new(0, deck + 3.7f, -5.6f), 180);
        Body.Put(Guns.Single(IsSimple), new(0, deck + 3.7f, 4.5f));
    }

    void Periscopes(float deck)
    {
        // Masts start at deck + 3.6, the sail's floor; move both together.
        Body.Paint(Paints.Gun, Surface.Fitting).Tube(new(0, deck + 3.6f, 1.5f), new(0, deck + 10.5f, 1.5f), 0.24f, 0.16f);
        Body.Tube(new(0, deck + 3.6f, -0.4f), new(0, deck + 9.2f, -0.4f), 0.22f, 0.18f);
        Body.Tube(new(0, deck + 9.2f, -0.4f), new(0, deck + 9.6f, -0.1f), 0.28f, 0.2f);
        Body.Tube(new(0, deck + 3.6f, -2.6f), new(0, deck + 7.6f, -2.6f), 0.3f, 0.25f);
        Body.Paint(Paints.Dark, Surface.Fitting);
        Fittings.Aerial(Body, new(0, deck + 8.4f, -2.6f), width: 2.1f, height: 1.2f, leans: 0.2f);
    }
}
