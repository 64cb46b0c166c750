/*
 * Gives Shipyard the form, guns and fittings of a cruiser. Furnish measures from the deck's height
 * amidships: a long low house first, then the bridge forward, the funnels, and a smaller tower
 * aft. The number of funnels also decides about the catapult, which needs the room between two.
 * Guns far from the middle ask Hull for the deck's height at their own z, because the deck is not
 * level.
 */
using System.Numerics;
using Tessarn.Shared.Tables;

namespace Tessarn.Workbench.Bake.Ships;

sealed class Cruiser(ShipBasePro ship, bool isSimple) : Shipyard(ship, isSimple)
{
    public override HullForm Hull { get; } = new(Length: 190, Beam: 20.5f, Draught: 6.5f)
    {
        Deck = new(6, 6.2f, 10), Rake = 13, Side = Paints.Grey, DeckColor = Paints.Deck, Bulwark = 0.9f,
        SternOnDeck = 0.36f, BowOnDeck = 2.4f, BowAtWater = 1.65f, HasPlanks = true,
    };

    protected override Solid? MakeGun(string type, Barrels barrels) => type switch
    {
        ShipDB.GUN_CANNON => Guns.Turret(IsSimple, barrels, new(8.4f, 3.1f, 10.5f), caliber: 0.34f),
        ShipDB.GUN_SUB => Guns.Twin(IsSimple, barrels, new(4.2f, 2.7f, 4.8f), caliber: 0.16f),
        ShipDB.GUN_TORPEDO => Guns.Torpedoes(IsSimple, barrels),
        _ => null,
    };

    protected override void Furnish()
    {
        var deck = Hull.DeckHeight(0);
        House(Outline.House(7.4f, -34, 33, 4, 3, 4), deck, deck + 2.9f, Paints.Grey, Paints.Teak * 0.9f);
        House(Outline.House(5.2f, 8, 31, 3.6f, 2, 4), deck + 3.2f, deck + 6, Paints.Grey, Paints.Deck, overhang: 0.5f, parapet: 1.1f);
        // The house beneath ends at deck + 6. Bridge counts its heights from the foot given here,
        // so raising that house means raising this too.
        Bridge(deck + 6.35f);
        // Two slimmer funnels stand at z = 2.5 and -14; a single larger one stands at -3, close to
        // where the catapult would be.
        Funnel(new(0, deck + 3, HasTwoFunnels ? 2.5f : -3), deck + 17.5f, HasTwoFunnels ? new(2.1f, 3.5f) : new(2.5f, 5), leans: 2.4f);
        if (HasTwoFunnels) Funnel(new(0, deck + 3, -14), deck + 16.5f, new(2, 3.1f), leans: 2.2f, hasBand: false);

        House(Outline.House(4.4f, -33, -19, 2, 2, 4), deck + 3.2f, deck + 6, Paints.Grey, Paints.Deck, overhang: 0.5f, parapet: 1.1f);
        House(Outline.House(3, -31, -22, 1.6f, 1.6f, 4), deck + 6.35f, deck + 8.8f, Paints.Grey, Paints.Deck, overhang: 0.5f, parapet: 1);
        Body.Put(Fittings.Director(IsSimple, width: 3.4f, arm: 3.8f), new(0, deck + 9.1f, -27), 180);
        Fittings.Mast(Body, new(0, deck + 6, -20.5f), top: deck + 25, leans: 1.4f, yard: 4.5f, hasLegs: true);
        // The house is built only when no mount is near. Its gun belongs inside the condition,
        // because it stands on that house, which ends at deck + 2.8.
        if (!HasMountNear(-41))
        {
            House(Outline.House(4.6f, -45, -35.5f, 1.4f, 2, 3), deck, deck + 2.8f, Paints.Grey, Paints.Deck, overhang: 0.4f, parapet: 1);
            Body.Put(Guns.Quadruple(IsSimple), new(0, deck + 3.3f, -40.5f), 180);
        }

        Both(Guns.Quadruple(IsSimple), new(6, deck + 3.3f, -11), 90);
        Both(Guns.Quadruple(IsSimple), new(5.5f, deck + 3.3f, -31.5f), 140);
        Both(Guns.Quadruple(IsSimple), new(4.4f, Hull.DeckHeight(-83), -83), 150);
        Both(Fittings.Boat(IsSimple, 7.5f), new(6.2f, deck + 3.3f, 1));
        foreach (var side in Solid.Sides) Body.Put(Fittings.Davits(IsSimple), new(side * 7, deck + 3.2f, 1), side > 0 ? 0 : 180);
        for (var i = 0; i < 3; i++) Both(Fittings.Raft(IsSimple, 1.4f, 2.6f), new(6.4f, deck + 3.3f, 27 - i * 4.2f));
        // Four guns a side, at z = -46, -54, -62 and -70; HalfWidth keeps them 1.1 inside the edge
        // as the hull narrows.
        for (var i = 0; i < 4; i++)
        {
            var z = -46 - i * 8f;
            Both(Guns.Single(IsSimple), new(Hull.HalfWidth(z) - 1.1f, Hull.DeckHeight(z), z), 90);
        }
        if (HasTwoFunnels) Catapult(deck);

        Fittings.AnchorGear(Body, Hull, 74);
        Fittings.Breakwater(Body, Hull, 66);
        Fittings.Clutter(Body, Hull, aft: -90, fore: -62, share: 0.78f, count: 5, seed: 5);
        Fittings.Clutter(Body, Hull, aft: 62, fore: 84, share: 0.55f, count: 3, seed: 8);
        Fittings.Clutter(Body, Hull, aft: -40, fore: 34, share: 0.93f, count: 8, seed: 12);
        Fittings.Rails(Body, Hull, -92, 78);
        // The foremast is raised in Bridge, where foot is deck + 6.35. It ends at deck + 34.35 and
        // leans from z = 12 towards 9.8, so at deck + 32 it is near 10, where this wire is tied.
        // Move them together.
        Fittings.Wire(Body, new(0, deck + 32, 10), new(0, deck + 24, -21.5f));
        Fittings.Wire(Body, new(0, deck + 31, 10), new(0, Hull.DeckHeight(90) + 1, 90));
        Fittings.Wire(Body, new(0, deck + 23, -21.6f), new(0, Hull.DeckHeight(-92) + 3, -92));
        Staffs(bow: 92, stern: -93.5f, bowHeight: 4, sternHeight: 5.4f, ensign: 6.4f);
        Fittings.Propellers(Body, Hull, count: 4, apart: 4.6f);
        Fittings.HullNumber(Body, Hull, 26 + Ship.ship_id, z: 74, top: Hull.DeckHeight(74) - 1.3f, size: 3.6f);
    }

    void Bridge(float foot)
    {
        House(Outline.House(4.4f, 11, 29.5f, 3.4f, 1.6f), foot, foot + 2.9f, Paints.Grey, Paints.Deck,
            overhang: 0.7f, parapet: 1.1f, windows: 0.9f, windowsAt: foot + 1.6f);
        House(Outline.House(3.9f, 12, 28, 3.5f, 1.6f, 6), foot + 3.2f, foot + 6.1f, Paints.Light, Paints.Deck,
            overhang: 1, parapet: 1.1f, windows: 1.1f, windowsAt: foot + 4.6f);
        Wings(from: 3.5f, to: 7.6f, height: foot + 3, aft: 19, fore: 23.5f);
        Both(Guns.Quadruple(IsSimple), new(6.2f, foot - 0.1f, 14), 80);
        // This tapering wall gets no roof of its own; the house that starts at its upper edge,
        // foot + 10.5, covers it.
        Body.Paint(Paints.Grey * 1.03f).Wall(Outline.House(2.7f, 13.5f, 24.5f, 2.4f, 1.3f), foot + 6.4f, Outline.House(2.1f, 14.5f, 23, 2, 1), foot + 10.5f);
        House(Outline.House(2.7f, 14, 23.6f, 2.4f, 1.2f), foot + 10.5f, foot + 12.4f, Paints.Light, Paints.Deck, overhang: 0.4f, parapet: 0.9f);
        Body.Put(Fittings.Director(IsSimple, width: 3.8f, arm: 4.2f), new(0, foot + 12.7f, 19.5f));
        Fittings.Mast(Body, new(0, foot + 5.5f, 12), top: foot + 28, leans: 2.2f, yard: 6, hasLegs: true);
    }

    void Catapult(float deck)
    {
        var catapult = new Solid(IsSimple);
        catapult.Paint(Paints.Dark).Tube(Vector3.Zero, new(0, 1.4f, 0), 0.9f, 0.9f, sides: 10);
        catapult.Block(new(0, 1.4f, 0), new(1.2f, 0.5f, 17));
        // The floats reach 2.02 below the aircraft's middle, so 4.2 leaves them about 0.28 above
        // the beam, whose top is at 1.9.
        catapult.Put(Aeroplane.Build(IsSimple, hasFloats: true), new(0, 4.2f, 2));
        // Turned by 38 degrees, the beam of 17 takes up about 13.4 along the ship; the middles of
        // the two funnels are 16.5 apart.
        Body.Put(catapult, new(0, deck + 3.2f, -6), 38);
        Fittings.Jib(Body, new(3.2f, deck + 3.3f, -10.5f), new(6.5f, deck + 12, -2));
    }
}
