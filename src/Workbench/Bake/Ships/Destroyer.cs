/*
 * Builds the destroyer's model: a hull of fixed measures, shapes for three types of mount, and the
 * houses, masts, funnels and fittings on deck. Furnish samples two deck heights, one amidships and
 * one on the forecastle, and reckons most other heights from them. It draws into Body, which comes
 * from Shipyard; a colour set there by Paint holds until the next Paint, so the order of calls
 * matters. Z grows towards the bow, x towards starboard, y upwards.
 */
using Tessarn.Engine.Graphics;
using Tessarn.Shared.Tables;

namespace Tessarn.Workbench.Bake.Ships;

sealed class Destroyer(ShipBasePro ship, bool isSimple) : Shipyard(ship, isSimple)
{
    public override HullForm Hull { get; } = new(Length: 120, Beam: 12.4f, Draught: 4.2f)
    {
        Deck = new(3.2f, 3.6f, 5), ForecastleFrom = 0.635f, Forecastle = 2.4f, Rake = 9.5f, Side = Paints.Grey, DeckColor = Paints.Deck, Bulwark = 0.7f,
        SternOnDeck = 0.42f, SternAtWater = 0.26f, BowOnDeck = 2.5f, BowAtWater = 1.55f,
    };

    /// <summary>
    /// A type not listed here gives null. The vectors are width, height and length of the gun
    /// house; number, spacing and muzzles of the barrels come from the mount.
    /// </summary>
    protected override Solid? MakeGun(string type, Barrels barrels) => type switch
    {
        ShipDB.GUN_CANNON => Guns.Twin(IsSimple, barrels, new(4.6f, 2.9f, 5.6f), caliber: 0.18f),
        ShipDB.GUN_TORPEDO => Guns.Torpedoes(IsSimple, barrels),
        ShipDB.GUN_SUB => Guns.Twin(IsSimple, barrels, new(2.8f, 2, 3.2f), caliber: 0.1f),
        _ => null,
    };

    protected override void Furnish()
    {
        var (deck, forecastle) = (Hull.DeckHeight(0), Hull.DeckHeight(24));
        House(Outline.House(3.9f, 9, 30.5f, 2.8f, 1.2f, 4), forecastle - 0.2f, forecastle + 2.5f, Paints.Grey, Paints.Deck, overhang: 0.4f);
        // The walls below end at forecastle + 2.5, so this storey starts 0.35 above them. Mast,
        // director and wires all hang on this one height.
        var bridge = forecastle + 2.85f;
        House(Outline.House(3.5f, 10.5f, 25, 2.6f, 1.2f, 4), bridge, bridge + 2.4f, Paints.Grey, Paints.Deck, overhang: 0.5f, parapet: 1);
        House(Outline.House(3.2f, 12.5f, 24, 2.7f, 1.2f, 6), bridge + 2.7f, bridge + 5.1f, Paints.Light, Paints.Deck,
            overhang: 0.7f, parapet: 1.1f, windows: 1, windowsAt: bridge + 3.8f);
        Wings(from: 2.6f, to: 5.6f, height: bridge + 2.45f, aft: 17, fore: 20.5f);
        Both(Guns.Quadruple(IsSimple), new(3.6f, bridge, 11.8f), 70);
        Body.Put(Fittings.Director(IsSimple, width: 2.9f, arm: 2.6f), new(0, bridge + 5.4f, 18.5f));
        Fittings.Lattice(Body, new(0, bridge - 0.5f, 9.2f), top: bridge + 13.5f, footHalf: 1.5f, topHalf: 0.55f, fields: 6);
        // The pole starts 0.5 below the lattice's top at bridge + 13.5, so the two overlap.
        Body.Paint(Paints.Grey, Surface.Fitting).Tube(new(0, bridge + 13, 9.2f), new(0, bridge + 20, 8.6f), 0.2f, 0.08f, sides: 6);
        Body.Bar(new(-5, bridge + 14.5f, 9), new(5, bridge + 14.5f, 9), 0.1f);
        Body.Bar(new(-3, bridge + 11.5f, 9), new(3, bridge + 11.5f, 9), 0.1f);
        Body.Paint(Paints.Dark, Surface.Fitting);
        Fittings.Aerial(Body, new(0, bridge + 16.4f, 9.6f), width: 3.2f, height: 1.6f, leans: 0.3f);

        House(Outline.House(2.7f, -25, 9.2f, 1.4f, 1.2f, 3), deck - 0.2f, deck + 2.4f, Paints.Grey, Paints.Deck, overhang: 0.3f);
        Funnel(new(0, deck + 2.5f, HasTwoFunnels ? 4.6f : 4), deck + 11.4f, HasTwoFunnels ? new(1.45f, 2.4f) : new(1.7f, 3.2f), leans: 2.2f);
        // The place near z = -9.5 goes to the second funnel or, without one, to a gun tub.
        if (HasTwoFunnels) Funnel(new(0, deck + 2.5f, -9.5f), deck + 10.6f, new(1.35f, 2.1f), leans: 2, hasBand: false);
        else Body.Put(Guns.Quadruple(IsSimple), new(0, deck + 2.9f, -9.8f), 90);
        House(Outline.House(3, -39, -23.5f, 1.4f, 1.6f, 3), deck - 0.2f, deck + 2.5f, Paints.Grey, Paints.Deck, overhang: 0.4f);
        Body.Paint(Paints.Grey).Tube(new(0, deck + 2.9f, -25.5f), new(0, deck + 4.5f, -25.5f), 1.2f, 1.2f, sides: 10);
        // An unturned gun points to +z, so 180 makes it look aft. Its tub reaches 0.3 below its
        // origin and thus overlaps the pedestal.
        Body.Put(Guns.Quadruple(IsSimple), new(0, deck + 4.5f, -25.5f), 180);

        Both(Guns.Quadruple(IsSimple), new(4.6f, deck, -11), 90);
        Both(Fittings.Boat(IsSimple, 6.5f), new(4.3f, deck + 0.1f, 6));
        // The arms reach towards +x, so port needs a half turn. They stand at equal distances fore
        // and aft, which makes that turn the same as a mirror image.
        foreach (var side in Solid.Sides) Body.Put(Fittings.Davits(IsSimple), new(side * 5.2f, deck, 6), side > 0 ? 0 : 180);
        foreach (var z in (ReadOnlySpan<float>)[-21, -28]) Both(Guns.Single(IsSimple), new(4.7f, deck, z), 90);
        Both(Fittings.Raft(IsSimple, 1.2f, 2.3f), new(3.3f, deck + 2.75f, -29));
        DepthCharges();

        Fittings.AnchorGear(Body, Hull, 46);
        Fittings.Breakwater(Body, Hull, 42.5f);
        Fittings.Clutter(Body, Hull, aft: -57, fore: -26, share: 0.82f, count: 6, seed: 3);
        Fittings.Clutter(Body, Hull, aft: -22, fore: 12, share: 0.9f, count: 6, seed: 4);
        Fittings.Rails(Body, Hull, -58, 12);
        Fittings.Rails(Body, Hull, 16.5f, 50);
        Fittings.Wire(Body, new(0, bridge + 19.5f, 8.6f), new(0, Hull.DeckHeight(56) + 1, 56));
        Fittings.Wire(Body, new(0, bridge + 19, 8.6f), new(0, deck + 5.5f, -38));
        Staffs(bow: 57.5f, stern: -58.8f, bowHeight: 3, sternHeight: 4.4f, ensign: 5.2f);
        Fittings.Propellers(Body, Hull, count: 2, apart: 4);
        // The sum must not be negative, as HullNumber looks up each character as a digit.
        Fittings.HullNumber(Body, Hull, 81 + Ship.ship_id, z: 43.5f, top: Hull.DeckHeight(43) - 1.2f, size: 3.6f);
    }

    /// <summary>Rails over the stern, full of barrels.</summary>
    void DepthCharges()
    {
        var height = Hull.DeckHeight(-56);
        foreach (var side in Solid.Sides)
        {
            Body.Paint(Paints.Dark, Surface.Fitting).Block(new(side * 2.2f, height, -55.75f), new(1, 0.9f, 7.5f));
            Body.Paint(Paints.Gun, Surface.Fitting);
            for (var i = 0; i < 6; i++)
            {
                // The barrels lie from z = -59 to -53.5, on a block that runs from -59.5 to -52.
                // With a radius of 0.38 they reach down to height + 0.77, just under the block's
                // top at height + 0.9, so they sit in it without a gap.
                var (x, y, z) = (side * 2.2f, height + 1.15f, -59 + i * 1.1f);
                Body.Tube(new(x - 0.45f, y, z), new(x + 0.45f, y, z), 0.38f, 0.38f, sides: 7, hasFoot: true);
            }
        }
    }
}
