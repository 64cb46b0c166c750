using System.Numerics;
using Tessarn.Shared.Tables;

namespace Tessarn.Workbench.Bake.Ships;

sealed class Cruiser(ShipBasePro ship, bool isSimple) : Shipyard(ship, isSimple)
{
    public override HullForm Hull { get; } = new(190, 20.5f, 6.5f)
    {
        Deck = new(6, 6.2f, 10), Rake = 13, Side = Paints.Grey, DeckColor = Paints.Deck, Bulwark = 0.9f,
        SternOnDeck = 0.36f, BowOnDeck = 2.4f, BowAtWater = 1.65f, HasPlanks = true,
    };

    public override Solid? GunOf(CannonProperty mount) => mount.type switch
    {
        ShipDB.GUN_CANNON => Guns.Turret(IsSimple, mount.gun_count, new(8.4f, 3.1f, 10.5f), 2.35f, 10.5f, 0.34f, 8),
        ShipDB.GUN_SUB => Guns.Twin(IsSimple, mount.gun_count, new(4.2f, 2.7f, 4.8f), 1.51f, 4.4f, 0.16f, 16),
        ShipDB.GUN_TORPEDO => Guns.Torpedoes(IsSimple, mount.gun_count),
        _ => null,
    };

    protected override void Furnish()
    {
        var deck = Hull.DeckHeight(0);
        House(Outline.House(7.4f, -34, 33, 4, 3, 4), deck, deck + 2.9f, Paints.Grey, Paints.Teak * 0.9f);
        House(Outline.House(5.2f, 8, 31, 3.6f, 2, 4), deck + 3.2f, deck + 6, Paints.Grey, Paints.Deck, 0.5f, 1.1f);
        Bridge(deck + 6.35f);
        Funnel(new(0, deck + 3, HasTwoFunnels ? 2.5f : -3), deck + 17.5f, HasTwoFunnels ? new(2.1f, 3.5f) : new(2.5f, 5), 2.4f);
        if (HasTwoFunnels) Funnel(new(0, deck + 3, -14), deck + 16.5f, new(2, 3.1f), 2.2f, false);

        House(Outline.House(4.4f, -33, -19, 2, 2, 4), deck + 3.2f, deck + 6, Paints.Grey, Paints.Deck, 0.5f, 1.1f);
        House(Outline.House(3, -31, -22, 1.6f, 1.6f, 4), deck + 6.35f, deck + 8.8f, Paints.Grey, Paints.Deck, 0.5f, 1);
        Body.Put(Fittings.Director(IsSimple, 3.4f, 3.8f), new(0, deck + 9.1f, -27), 180);
        Fittings.Mast(Body, new(0, deck + 6, -20.5f), deck + 25, 1.4f, 4.5f, true);
        if (!HasMountNear(-41))
        {
            House(Outline.House(4.6f, -45, -35.5f, 1.4f, 2, 3), deck, deck + 2.8f, Paints.Grey, Paints.Deck, 0.4f, 1);
            Body.Put(Guns.Quadruple(IsSimple), new(0, deck + 3.3f, -40.5f), 180);
        }

        Both(Guns.Quadruple(IsSimple), new(6, deck + 3.3f, -11), 90);
        Both(Guns.Quadruple(IsSimple), new(5.5f, deck + 3.3f, -31.5f), 140);
        Both(Guns.Quadruple(IsSimple), new(4.4f, Hull.DeckHeight(-83), -83), 150);
        Both(Fittings.Boat(IsSimple, 7.5f), new(6.2f, deck + 3.3f, 1));
        foreach (var side in Solid.Sides) Body.Put(Fittings.Davits(IsSimple), new(side * 7, deck + 3.2f, 1), side > 0 ? 0 : 180);
        for (var i = 0; i < 3; i++) Both(Fittings.Raft(IsSimple, 1.4f, 2.6f), new(6.4f, deck + 3.3f, 27 - i * 4.2f));
        for (var i = 0; i < 4; i++)
        {
            var z = -46 - i * 8f;
            Both(Guns.Single(IsSimple), new(Hull.HalfWidth(z) - 1.1f, Hull.DeckHeight(z), z), 90);
        }
        if (HasTwoFunnels) Catapult(deck);

        Fittings.AnchorGear(Body, Hull, 74);
        Fittings.Breakwater(Body, Hull, 66);
        Fittings.Clutter(Body, Hull, -90, -62, 0.78f, 5, 5);
        Fittings.Clutter(Body, Hull, 62, 84, 0.55f, 3, 8);
        Fittings.Clutter(Body, Hull, -40, 34, 0.93f, 8, 12);
        Fittings.Rails(Body, Hull, -92, 78);
        Fittings.Wire(Body, new(0, deck + 32, 10), new(0, deck + 24, -21.5f));
        Fittings.Wire(Body, new(0, deck + 31, 10), new(0, Hull.DeckHeight(90) + 1, 90));
        Fittings.Wire(Body, new(0, deck + 23, -21.6f), new(0, Hull.DeckHeight(-92) + 3, -92));
        Staffs(92, -93.5f, 4, 5.4f, 6.4f);
        Fittings.Propellers(Body, Hull, 4, 4.6f);
        Fittings.HullNumber(Body, Hull, 26 + Ship.ship_id, 74, Hull.DeckHeight(74) - 1.3f, 3.6f);
    }

    void Bridge(float foot)
    {
        House(Outline.House(4.4f, 11, 29.5f, 3.4f, 1.6f), foot, foot + 2.9f, Paints.Grey, Paints.Deck, 0.7f, 1.1f, 0.9f, foot + 1.6f);
        House(Outline.House(3.9f, 12, 28, 3.5f, 1.6f, 6), foot + 3.2f, foot + 6.1f, Paints.Light, Paints.Deck, 1, 1.1f, 1.1f, foot + 4.6f);
        Wings(3.5f, 7.6f, foot + 3, 19, 23.5f);
        Both(Guns.Quadruple(IsSimple), new(6.2f, foot - 0.1f, 14), 80);
        Body.Paint(Paints.Grey * 1.03f).Wall(Outline.House(2.7f, 13.5f, 24.5f, 2.4f, 1.3f), foot + 6.4f, Outline.House(2.1f, 14.5f, 23, 2, 1), foot + 10.5f);
        House(Outline.House(2.7f, 14, 23.6f, 2.4f, 1.2f), foot + 10.5f, foot + 12.4f, Paints.Light, Paints.Deck, 0.4f, 0.9f);
        Body.Put(Fittings.Director(IsSimple, 3.8f, 4.2f), new(0, foot + 12.7f, 19.5f));
        Fittings.Mast(Body, new(0, foot + 5.5f, 12), foot + 28, 2.2f, 6, true);
    }

    void Catapult(float deck)
    {
        var catapult = new Solid(IsSimple);
        catapult.Paint(Paints.Dark).Tube(Vector3.Zero, new(0, 1.4f, 0), 0.9f, 0.9f, 10);
        catapult.Block(new(0, 1.4f, 0), new(1.2f, 0.5f, 17));
        catapult.Put(Aeroplane.Build(IsSimple, hasFloats: true), new(0, 4.2f, 2));
        Body.Put(catapult, new(0, deck + 3.2f, -6), 38);
        Fittings.Jib(Body, new(3.2f, deck + 3.3f, -10.5f), new(6.5f, deck + 12, -2));
    }
}
