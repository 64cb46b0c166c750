/*
 * Gives Shipyard what makes a battleship: the hull's form, the models for its mounts and, in
 * Furnish, what is fixed to the hull. Here x runs to the side, y up and z from stern to bow, with
 * zero amidships. Furnish takes the deck's height amidships, stacks two long houses on it and
 * hands the heights `deck` and `upper` to the methods for towers, guns and boats. Heights thus
 * follow the hull, while places along the ship are plain numbers.
 */
using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Shared.Tables;

namespace Tessarn.Workbench.Bake.Ships;

sealed class Battleship(ShipBasePro ship, bool isSimple) : Shipyard(ship, isSimple)
{
    /// <summary>
    /// A length of 250 puts the ends near z = 125 and -125. Changing it does not move the towers,
    /// guns and staffs, whose z values are written out below.
    /// </summary>
    public override HullForm Hull { get; } = new(Length: 250, Beam: 34, Draught: 10)
    {
        Deck = new(6.8f, 7.2f, 11.5f), Rake = 15, Side = Paints.Grey, DeckColor = Paints.Deck, Bulwark = 1.1f,
        SternOnDeck = 0.42f, BowOnDeck = 2.3f, HasPlanks = true,
    };

    protected override Solid? MakeGun(string type, Barrels barrels) => type switch
    {
        ShipDB.GUN_CANNON => Guns.Turret(IsSimple, barrels, new(13.5f, 4.6f, 18), caliber: 0.62f),
        ShipDB.GUN_SUB => Guns.Twin(IsSimple, barrels, new(5.2f, 3.2f, 6.2f), caliber: 0.2f),
        _ => null,
    };

    protected override void Furnish()
    {
        var deck = Hull.DeckHeight(0);
        House(Outline.House(12.2f, -50, 34, 6, 4, 4), deck, deck + 3.3f, Paints.Grey, Paints.Teak * 0.9f, overhang: 0.6f);
        House(Outline.House(9.2f, -45, 31, 5, 3, 4), deck + 3.3f, deck + 6.4f, Paints.Grey, Paints.Deck, overhang: 0.6f, parapet: 1.1f);
        // The house beneath ends at deck + 6.4, and what stands on a house starts some 0.3 above
        // its end. Change the two together: towers, funnels and upper guns are measured from here.
        var upper = deck + 6.75f;
        ForeTower(upper);
        // Two funnels share the room that one larger funnel and a director facing aft take
        // otherwise. That director, at upper + 2.9, stands on the small house added after this,
        // which ends at upper + 2.6.
        if (HasTwoFunnels)
        {
            Funnel(new(0, upper - 0.3f, -3), upper + 14.5f, new(3.2f, 4.6f), leans: 2.2f);
            Funnel(new(0, upper - 0.3f, -19.5f), upper + 13.2f, new(3, 4.2f), leans: 2.2f, hasBand: false);
        }
        else
        {
            Funnel(new(0, upper - 0.3f, -9), upper + 15.5f, new(3.9f, 6.6f), leans: 2.6f);
            Body.Put(Fittings.Director(IsSimple, width: 3.4f, arm: 3.4f, hasAerial: false), new(0, upper + 2.9f, -22), 180);
        }
        House(Outline.House(4.6f, -26, 3, 2, 2, 3), upper, upper + 2.6f, Paints.Grey, Paints.Deck, overhang: 0.4f);
        AfterTower(upper);
        LightGuns(deck, upper);
        Boats(deck, upper);
        // The house fills this place only when no mount is near, as the two would stand in each
        // other.
        if (!HasMountNear(-45))
            House(Outline.House(5.5f, -58, -49, 1.5f, 2.5f, 3), deck, deck + 3, Paints.Grey, Paints.Deck, overhang: 0.4f, parapet: 1);
        Aircraft();

        Fittings.AnchorGear(Body, Hull, 97);
        Fittings.Breakwater(Body, Hull, 83);
        Fittings.Clutter(Body, Hull, aft: -118, fore: -78, share: 0.8f, count: 6, seed: 5);
        Fittings.Clutter(Body, Hull, aft: 60, fore: 112, share: 0.62f, count: 5, seed: 8);
        Fittings.Clutter(Body, Hull, aft: -58, fore: 32, share: 0.955f, count: 9, seed: 12);
        Fittings.Rails(Body, Hull, -122, 100);
        // The wires repeat the places of the masts by hand. The foremast rises from z = 9.2 and
        // leans 2.2 aft by its top at upper + 36, so at upper + 34 it is near 7.2. When a mast
        // moves, its wires must follow.
        Fittings.Wire(Body, new(0, upper + 34, 7.5f), new(0, upper + 24, -32));
        Fittings.Wire(Body, new(0, upper + 33, 7.5f), new(0, Hull.DeckHeight(118) + 1, 118));
        Fittings.Wire(Body, new(0, upper + 23, -33), new(0, Hull.DeckHeight(-122) + 3, -122));
        Staffs(bow: 121.5f, stern: -123.5f, bowHeight: 5, sternHeight: 6.4f, ensign: 7.6f);
        Fittings.Propellers(Body, Hull, count: 4, apart: 7.5f);
        Fittings.HullNumber(Body, Hull, 41 + Ship.ship_id, z: 99, top: Hull.DeckHeight(99) - 1.6f, size: 4.2f);
    }

    void ForeTower(float foot)
    {
        House(Outline.House(7.2f, 5, 29, 5, 2), foot, foot + 3.2f, Paints.Grey, Paints.Deck, overhang: 0.5f, parapet: 1.1f);
        House(Outline.House(5.8f, 6, 27, 4.5f, 2), foot + 3.5f, foot + 6.5f, Paints.Grey, Paints.Deck,
            overhang: 0.9f, parapet: 1.2f, windows: 1, windowsAt: foot + 5.2f);
        House(Outline.House(5.2f, 7, 25.5f, 4.6f, 2, 6), foot + 6.8f, foot + 9.9f, Paints.Light, Paints.Deck,
            overhang: 1.2f, parapet: 1.2f, windows: 1.2f, windowsAt: foot + 8.3f);
        // The wings lie between the second storey, which ends at foot + 6.5, and the third, which
        // starts at foot + 6.8.
        Wings(from: 5, to: 10.5f, height: foot + 6.65f, aft: 15, fore: 20.5f);
        Both(Fittings.Capstan(IsSimple), new(9.3f, foot + 6.95f, 17));
        Body.Paint(Paints.Grey * 1.03f).Wall(Outline.House(4, 8.5f, 22, 3.4f, 1.8f), foot + 10.2f, Outline.House(3.1f, 10, 20.2f, 2.8f, 1.4f), foot + 17.5f);
        // Three galleries round the tapering wall, at foot + 11.5, 13.5 and 15.5. Their half
        // widths shrink with it, 4.9, 4.65 and 4.4, so they keep standing out about as far.
        for (var i = 0; i < 3; i++)
        {
            var height = foot + 11.5f + i * 2;
            Body.Paint(Paints.Grey).Prism(Outline.House(4.9f - i * 0.25f, 7.5f, 22.3f - i * 0.5f, 3.6f, 1.6f), height, height + 0.28f, hasFloor: true);
        }
        House(Outline.House(3.9f, 9.5f, 21, 3.4f, 1.5f), foot + 17.5f, foot + 20, Paints.Light, Paints.Deck,
            overhang: 0.6f, parapet: 1, windows: 0.9f, windowsAt: foot + 18.5f);
        Body.Put(Fittings.Director(IsSimple, width: 5.4f, arm: 6.4f), new(0, foot + 20.3f, 15.2f));
        Fittings.Mast(Body, new(0, foot + 16.5f, 9.2f), top: foot + 36, leans: 2.2f, yard: 7.5f, hasLegs: false);
        Both(Fittings.Director(IsSimple, width: 2.7f, arm: 2.4f, hasAerial: false), new(6.9f, foot + 3.5f, 9));
    }

    void AfterTower(float foot)
    {
        House(Outline.House(6.2f, -44, -27, 2, 3, 4), foot, foot + 3.1f, Paints.Grey, Paints.Deck, overhang: 0.5f, parapet: 1.1f);
        House(Outline.House(4.2f, -41, -30, 2, 2, 4), foot + 3.4f, foot + 6.4f, Paints.Grey, Paints.Deck,
            overhang: 0.6f, parapet: 1.1f, windows: 0.9f, windowsAt: foot + 5.1f);
        Body.Put(Fittings.Director(IsSimple, width: 4.6f, arm: 5.2f), new(0, foot + 6.7f, -36), 180);
        Fittings.Mast(Body, new(0, foot + 6, -31), top: foot + 25, leans: 1.5f, yard: 5.5f, hasLegs: true);
    }

    void LightGuns(float deck, float upper)
    {
        // The angle counts from ahead towards the gun's own side: 30 looks nearly forward, 150
        // nearly astern. Each height belongs to what the gun stands on, a house or the hull's deck
        // at that z.
        Both(Guns.Quadruple(IsSimple), new(7.2f, upper + 0.3f, 24), 70);
        Both(Guns.Quadruple(IsSimple), new(8.6f, deck + 3.7f, -47.5f), 140);
        Both(Guns.Quadruple(IsSimple), new(6.5f, Hull.DeckHeight(-104), -104), 150);
        Both(Guns.Quadruple(IsSimple), new(5.2f, Hull.DeckHeight(90), 90), 30);
        foreach (var z in (ReadOnlySpan<float>)[-12.8f, -27])
        {
            foreach (var side in Solid.Sides) Body.Paint(Paints.Grey).Tube(new(side * 7.6f, upper - 0.1f, z), new(side * 7.6f, upper + 2.7f, z), 1.4f, 1.4f);
            Both(Guns.Quadruple(IsSimple), new(7.6f, upper + 2.9f, z), 80);
        }
        for (var i = 0; i < 8; i++)
        {
            // Five guns run aft from z = -56 to -90, the other three forward from 34 to 47, clear
            // of the houses between. HalfWidth keeps each 1.4 inside the edge as the hull narrows.
            var z = i < 5 ? -56 - i * 8.5f : 34 + (i - 5) * 6.5f;
            Both(Guns.Single(IsSimple), new(Hull.HalfWidth(z) - 1.4f, Hull.DeckHeight(z), z), 90);
        }
    }

    void Boats(float deck, float upper)
    {
        for (var i = 0; i < 2; i++)
        {
            Both(Fittings.Boat(IsSimple, 9.5f - i * 1.5f), new(7.9f, deck + 6.8f, 2.5f - i * 20));
            foreach (var side in Solid.Sides) Body.Put(Fittings.Davits(IsSimple), new(side * 9, deck + 6.7f, 2.5f - i * 20), side > 0 ? 0 : 180);
        }
        for (var i = 0; i < 4; i++) Both(Fittings.Raft(IsSimple), new(9.4f, deck + 3.75f, 27 - i * 17.5f));
        Body.Paint(Paints.Grey, Surface.Fitting);
        foreach (var side in Solid.Sides)
            Body.Tube(new(side * 3.6f, upper + 8, -10.5f), new(side * 3.6f, upper + 8.1f, -9.5f), 0.9f, 0.9f, sides: 10, hasFoot: true);
    }

    /// <summary>Two catapults astern with their float planes, and the crane that fishes them out.</summary>
    void Aircraft()
    {
        var crane = new Vector3(0, Hull.DeckHeight(-117), -117);
        Body.Paint(Paints.Grey).Tube(crane, crane + new Vector3(0, 6.5f, 0), 0.9f, 0.6f, sides: 10);
        Fittings.Jib(Body, crane + new Vector3(0, 5.5f, 0), crane + new Vector3(0, 9.5f, 16));
        var catapult = new Solid(IsSimple);
        catapult.Paint(Paints.Dark).Block(new(0, 0.8f, 0), new(1.6f, 0.5f, 19));
        for (var i = -2; i <= 2; i++) catapult.Block(new(0, 0, i * 4), new(1.2f, 0.9f, 0.5f));
        // The floats reach 2.02 below the aircraft's middle; lifted by 3.5 they end at 1.48, just
        // above the beam's top at 1.3.
        catapult.Put(Aeroplane.Build(IsSimple, hasFloats: true), new(0, 3.5f, 1.5f));
        Both(catapult, new(7.5f, Hull.DeckHeight(-101), -101), -8);
    }
}
