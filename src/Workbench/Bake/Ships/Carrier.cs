/*
 * Gives Shipyard the form and fittings of an aircraft carrier. Two levels govern it: the hull's
 * own deck, and above it the flat deck at FlightDeck. Hangar walls in the space between them,
 * Island stands to starboard round IslandAt, and Sponsons hangs guns and boats below the edges.
 * Furnish calls these and adds struts, parked aircraft and the flag. Guns and boats leave a gap
 * beside the island, so its length and the limits of that gap belong together.
 */
using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Shared.Tables;

namespace Tessarn.Workbench.Bake.Ships;

sealed class Carrier(ShipBasePro ship, bool isSimple) : Shipyard(ship, isSimple)
{
    const float FlightDeck = 18.2f, IslandAt = 16;

    public override HullForm Hull { get; } = new(Length: 258, Beam: 29, Draught: 8.5f)
    {
        Deck = new(12, 12.5f, 14.5f), Rake = 17, Side = Paints.Grey, DeckColor = Paints.Deck,
        SternOnDeck = 0.62f, BowOnDeck = 2.6f, BowAtWater = 1.7f, Flare = 2.4f,
    };

    public override float DarkBand => Hull.Deck.X * 0.52f;
    /// <summary>
    /// Goes with MakeGun, which has a model for this one type.
    /// </summary>
    protected override float PedestalRadius(CannonProperty mount) => mount.type == ShipDB.GUN_SUB ? 2.1f : 0;
    protected override Solid? MakeGun(string type, Barrels barrels) => type == ShipDB.GUN_SUB
        ? Guns.Twin(IsSimple, barrels, new(4.6f, 2.8f, 5.4f), caliber: 0.18f) : null;

    protected override void Furnish()
    {
        Hangar();
        FlightDeckWithMarks();
        Island();
        Sponsons();
        Body.Paint(Paints.Grey, Surface.Fitting);
        foreach (var side in Solid.Sides)
        {
            // The hangar ends at z = 104 and -118, but the flight deck runs on to 124 and -128.
            // These struts stand under the parts without walls and end at the deck's underside.
            for (var i = 0; i < 3; i++)
            {
                var z = 107 + i * 5;
                Body.Bar(new(side * (8 - i * 1.2f), Hull.DeckHeight(108 + i * 4), z), new(side * (12.5f - i * 0.4f), FlightDeck - 1.2f, z), 0.3f);
            }
            Body.Bar(new(side * 9, Hull.DeckHeight(-122), -122), new(side * 12, FlightDeck - 1.2f, -125), 0.3f);
        }
        // Aircraft that stay aboard stand forward; those that fly have places of their own astern.
        for (var i = 0; i < 5; i++) Body.Put(Aeroplane.Build(IsSimple), new(-13, FlightDeck + 1.62f, 30 + i * 11), 70);
        // This is just below the top of the island's mast, FlightDeck + 32; the two must move
        // together.
        Flag = new(IslandAt - 0.2f, FlightDeck + 30, 7.5f, 7);
        Fittings.Propellers(Body, Hull, count: 4, apart: 7);
        Fittings.HullNumber(Body, Hull, Ship.ship_id - 6, z: 103, top: Hull.DeckHeight(103) - 2.2f, size: 5);
    }

    void Hangar()
    {
        // The walls start at 11.6, below the hull's lowest deck height of 12, and end 0.2 inside
        // the flight deck's slab, so no gap shows at either edge.
        var walls = Mirrored(new(12.5f, -118), new(14.2f, -100), new(14.2f, 66), new(11.5f, 92), new(8, 104));
        Body.Paint(Paints.Grey * 0.94f).Wall(walls, 11.6f, walls, FlightDeck - 1, isSmooth: false);
        Body.Paint(Paints.Gloom, Surface.Fitting);
        foreach (var side in Solid.Sides)
            for (var i = 0; i < 7; i++) Body.Block(new(side * 14.2f, 13.2f, -81.75f + i * 21.5f), new(0.2f, 3.4f, 12.5f));
    }

    /// <summary>
    /// Takes the starboard points from stern to bow, then adds them backwards with x negated, so
    /// the outline goes round once without crossing itself: (12.5, -118) to (8, 104), then (-8,
    /// 104) back to (-12.5, -118).
    /// </summary>
    static Outline Mirrored(params Vector2[] starboard) => new([.. starboard, .. starboard.Reverse().Select(static point => new Vector2(-point.X, point.Y))]);

    void FlightDeckWithMarks()
    {
        // To port it stands out further; starboard makes room for the island.
        Vector2[] starboard = [new(14.5f, -128), new(17.5f, -118), new(18.5f, -70), new(18.5f, 60), new(17, 92), new(13.5f, 124)];
        // Needs as many points as starboard, also from stern to bow, because Across joins the two
        // by index. The z values of a pair may differ, as 92 and 98 do.
        Vector2[] port = [new(-14.5f, -128), new(-17.5f, -118), new(-19.5f, -70), new(-19.5f, 62), new(-17.5f, 98), new(-13.5f, 124)];
        var edge = new Outline([.. starboard, .. port.Reverse()]);
        Body.Paint(Paints.Grey).Wall(edge, FlightDeck - 1.2f, edge, FlightDeck, isSmooth: false);
        Body.Paint(Paints.Dark * 0.8f);
        Across(FlightDeck - 1.2f, false);
        Body.Paint(Paints.Of(88, 98, 108), Surface.FlightDeck);
        Across(FlightDeck, true);

        Body.Paint(Paints.White, Surface.Fitting, isFine: true);
        for (var z = -118f; z < 112; z += 9.5f) Mark(0, z, z + 5.5f, 0.8f);
        Mark(-11.5f, -122, 118, 0.45f);
        Mark(11, -122, 118, 0.45f);
        Body.Paint(Paints.White, Surface.SideColor);
        for (var i = -4; i <= 4; i++) Mark(i * 2.9f, -126.5f, -119.5f, 1.7f);
        for (var i = 0; i < 2; i++) Mark(0, 108 + i * 4.2f, 110 + i * 4.2f, 22);
        // Lifts and arrester wires.
        Body.Paint(Paints.Of(60, 68, 76), Surface.Fitting);
        foreach (var z in (ReadOnlySpan<float>)[-78, -6, 72])
            foreach (var end in (ReadOnlySpan<int>)[0, 1])
            {
                // Two passes close a square of 14: end 0 draws the line across at z and the long
                // one at x = -7, end 1 those at z + 14 and x = 7.
                Mark(0, z + end * 14 - 0.15f, z + end * 14 + 0.15f, 14);
                Mark(end * 14 - 7, z, z + 14, 0.3f);
            }
        // The simple model goes without the wires; whatever it needs must be added before this.
        if (IsSimple) return;
        Body.Paint(Paints.Black, Surface.Fitting, isFine: true);
        for (var i = 0; i < 9; i++)
            Body.Tube(new(-16.5f, FlightDeck + 0.12f, -108 + i * 8), new(16.5f, FlightDeck + 0.12f, -108 + i * 8), 0.07f, 0.07f, sides: 3, isClosed: false);

        void Mark(float x, float from, float to, float width)
        {
            // Lifted by 0.05, since marks in the same plane as the deck would flicker against it.
            const float height = FlightDeck + 0.05f;
            Body.Quad(new(x - width / 2, height, from), new(x - width / 2, height, to), new(x + width / 2, height, to), new(x + width / 2, height, from));
        }

        void Across(float height, bool facesUp)
        {
            const int lanes = 6;
            for (var i = 0; i + 1 < starboard.Length; i++)
                for (var lane = 0; lane < lanes; lane++)
                {
                    // A share of 0 is the port edge and 1 the starboard edge; lane 2 of six covers
                    // 1/3 to 1/2. Without the float in each division the shares would drop to
                    // whole numbers. To face down, the same four corners are taken in the opposite
                    // order.
                    Vector3 At(int row, float share) { var p = Vector2.Lerp(port[row], starboard[row], share); return new(p.X, height, p.Y); }
                    var (from, to) = ((float)lane / lanes, (lane + 1f) / lanes);
                    if (facesUp) Body.Quad(At(i, from), At(i + 1, from), At(i + 1, to), At(i, to));
                    else Body.Quad(At(i, from), At(i, to), At(i + 1, to), At(i + 1, from));
                }
        }
    }

    void Island()
    {
        static Outline Plan(float half, float stern, float bow, float front, float back, int steps = 4) =>
            Outline.House(half, stern, bow, front, back, steps).Select(static p => p with { X = p.X + IslandAt });
        var deck = FlightDeck;
        // A half width of 3.9 takes the island to x = 19.9, past the deck's edge at 18.5, so this
        // wall carries its side on downwards.
        Body.Paint(Paints.Grey).Wall(Plan(3.9f, -16, 30, 3, 3), deck - 7, Plan(3.9f, -16, 30, 3, 3), deck);
        House(Plan(3.3f, -14, 27, 2.6f, 2), deck, deck + 3.1f, Paints.Grey, Paints.Deck, overhang: 0.3f);
        House(Plan(3, -12, 25, 2.5f, 2, 5), deck + 3.4f, deck + 6.2f, Paints.Grey, Paints.Deck,
            overhang: 0.5f, parapet: 1, windows: 0.8f, windowsAt: deck + 4.9f);
        House(Plan(2.8f, 6, 23.5f, 2.5f, 1.5f, 6), deck + 6.5f, deck + 9.3f, Paints.Light, Paints.Deck,
            overhang: 0.9f, parapet: 1.1f, windows: 1.1f, windowsAt: deck + 7.8f);
        House(Plan(2.3f, 8, 20, 2.1f, 1.2f, 5), deck + 9.6f, deck + 12, Paints.Grey, Paints.Deck, overhang: 0.6f, parapet: 1);
        Body.Put(Fittings.Director(IsSimple, width: 3, arm: 2.8f), new(IslandAt, deck + 12.3f, 16.5f));
        Body.Put(Fittings.Director(IsSimple, width: 2.8f, arm: 2.6f, hasAerial: false), new(IslandAt, deck + 6.6f, -9.5f), 180);
        Funnel(new(IslandAt, deck + 6.3f, -0.5f), deck + 15.5f, new(2.1f, 5), leans: 1.4f);
        Fittings.Mast(Body, new(IslandAt, deck + 9, 9.5f), top: deck + 32, leans: 0.8f, yard: 5, hasLegs: false);
        Body.Paint(Paints.Dark, Surface.Fitting);
        Fittings.Aerial(Body, new(IslandAt, deck + 18, 11.5f), width: 6.5f, height: 3.2f, leans: 0.7f);
    }

    /// <summary>Light guns and boats along the edges.</summary>
    void Sponsons()
    {
        foreach (var side in Solid.Sides)
        {
            for (var i = 0; i < 9; i++)
            {
                var z = -104 + i * 22.5f;
                // Places run from z = -104 to 76 in steps of 22.5. Starboard drops -14, 8.5, 31
                // and 53.5 for the island, which leaves five platforms there against nine to port.
                if (side > 0 && z is > -34 and < 54) continue;
                // Only the place at -104 lies beyond 90; it moves inwards because the deck is
                // narrower there.
                var x = side * (MathF.Abs(z) > 90 ? 17.2f : 19.8f);
                Body.Paint(Paints.Grey).Block(new(x, FlightDeck - 3, z), new(5.2f, 0.4f, 12));
                foreach (var end in Solid.Sides) Body.Put(Guns.Quadruple(IsSimple), new(x + side * 0.4f, FlightDeck - 2.6f, z + end * 3), side * 90);
                Body.Paint(Paints.Grey, Surface.Fitting);
                foreach (var end in Solid.Sides) Body.Bar(new(x, FlightDeck - 3, z + end * 4), new(side * 14, 12.5f, z + end * 4), 0.25f);
            }
            for (var i = 0; i < 5; i++)
            {
                var z = -70 + i * 32f;
                // Port gets all five boats; starboard goes without those at z = -6 and 26.
                if (side < 0 || z is <= -20 or >= 35) Body.Put(Fittings.Boat(IsSimple, 8), new(side * 15.6f, 13.5f, z));
            }
        }
        Body.Paint(Paints.Dark, Surface.Fitting).Box(new(-20.6f, FlightDeck - 1.4f, -70), new(-19.4f, FlightDeck - 1.2f, 62));
        Body.Box(new(18.4f, FlightDeck - 1.4f, -70), new(19.6f, FlightDeck - 1.2f, -34));
    }
}
