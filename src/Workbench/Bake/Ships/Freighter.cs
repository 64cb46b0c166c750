/*
 * Builds the freighter's model: accommodation and funnel astern, six holds with crates, and masts
 * with derricks between them. Furnish measures the deck once amidships and stacks the rest on that
 * height; Hold fills one hatch, with noise choosing how high the crates stand and which colours
 * they get, so a ship looks the same each time. Weapons don't pass through MakeGun here, as
 * Furnish places them itself from the ship's list of mounts.
 */
using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Shared.Tables;

namespace Tessarn.Workbench.Bake.Ships;

/// <summary>The ship that is escorted: broad, slow, and loaded to the hatches.</summary>
sealed class Freighter(ShipBasePro ship, bool isSimple) : Shipyard(ship, isSimple)
{
    static readonly Vector3[] crates =
        [Paints.Of(150, 74, 58), Paints.Of(70, 104, 122), Paints.Of(176, 148, 92), Paints.Of(96, 112, 86), Paints.Of(120, 124, 128)];

    public override HullForm Hull { get; } = new(Length: 260, Beam: 50, Draught: 11)
    {
        Deck = new(9, 8.5f, 13), Rake = 12, Side = Paints.Of(98, 108, 116), DeckColor = Paints.Of(118, 84, 72),
        SternOnDeck = 0.66f, SternAtWater = 0.4f, BowOnDeck = 3, BowAtWater = 2.2f, Bulwark = 1.2f,
    };

    protected override Solid? MakeGun(string type, Barrels barrels) => null;

    protected override void Furnish()
    {
        var deck = Hull.DeckHeight(0);
        // Accommodation and engine astern.
        House(Outline.House(19, -104, -76, 3, 4, 4), deck, deck + 4, Paints.Light, Paints.Deck, overhang: 0.6f, parapet: 1.1f);
        for (var storey = 0; storey < 4; storey++)
        {
            // Storeys are 3.35 apart with walls 3 high. The last starts at deck + 14.4 and ends at
            // deck + 17.4, just under the foot of the mast; another storey would have to move that
            // too. Each is narrower by 1 on both sides.
            var foot = deck + 4.35f + storey * 3.35f;
            House(
                Outline.House(14.5f - storey, -98, -79 + storey * 0.4f, 2, 2, 4), foot, foot + 3, Paints.Light, Paints.Deck,
                overhang: storey == 3 ? 1.6f : 0.7f, parapet: 1, windows: 1.1f, windowsAt: foot + 1.4f);
        }
        Funnel(new(0, deck + 4, -101), deck + 25, new(3.4f, 4.6f), leans: 1.5f);
        Fittings.Mast(Body, new(0, deck + 17.5f, -86), top: deck + 34, leans: 1, yard: 6, hasLegs: false);

        for (var hold = 0; hold < 6; hold++) Hold(-58 + hold * 25f, deck, hold);
        for (var i = 0; i < 3; i++)
        {
            // The masts stand at -45.5, 4.5 and 54.5, halfway between holds 0 and 1, 2 and 3, 4
            // and 5. The holds are 25 apart and 22 long, which leaves a gap of 3.
            var foot = new Vector3(0, deck, -45.5f + i * 50);
            Body.Paint(Paints.Canvas).Tube(foot, foot + new Vector3(0, 24, 0), 1.1f, 0.6f, sides: 10);
            foreach (var side in Solid.Sides)
            {
                // Painted anew for each side, because Wire changes the colour on a detailed ship.
                Body.Paint(Paints.Canvas, Surface.Fitting).Bar(foot + new Vector3(side, 4, 0), new(side * 15, deck + 19, foot.Z + 11), 0.35f);
                Fittings.Wire(Body, foot + new Vector3(0, 23, 0), new(side * 15, deck + 19, foot.Z + 11));
            }
        }
        // A mount with X of exactly 0 is turned to -90, like those with X below 0.
        foreach (var mount in Ship.guns) Body.Put(Guns.Quadruple(IsSimple), PlaceOf(mount), mount.gunPos.X > 0 ? 90 : -90);
        Both(Fittings.Boat(IsSimple, 10), new(18, deck + 5, -90));
        Fittings.AnchorGear(Body, Hull, 108);
        Fittings.Clutter(Body, Hull, aft: -120, fore: -106, share: 0.8f, count: 3, seed: 5);
        Fittings.Clutter(Body, Hull, aft: 100, fore: 118, share: 0.6f, count: 3, seed: 8);
        Fittings.Rails(Body, Hull, -124, 108);
        Staffs(bow: 124, stern: -126, bowHeight: 5, sternHeight: 6.6f, ensign: 8);
        Fittings.Propellers(Body, Hull, count: 1, apart: 0);
    }

    void Hold(float z, float deck, int seed)
    {
        Body.Paint(Paints.Grey).Block(new(0, deck, z), new(36, 1.8f, 22));
        for (var row = 0; row < 3; row++)
            for (var column = 0; column < 7; column++)
            {
                // One to three layers: noise of 0.2 gives 1, 0.5 gives 2, 0.9 gives 3. The factor
                // 2.99 keeps it at three even for noise of 1.
                var height = 1 + (int)(Noise.Cell(row, column, seed) * 2.99f);
                for (var i = 0; i < height; i++)
                {
                    var crate = crates[(int)(Noise.Cell(row, column, seed, i + 3) * crates.Length)];
                    // Crates are a little smaller than their grid, 4.7 on 5, 2.6 on 2.7 and 6.6 on
                    // 7, so gaps show between them. The load spans 17.35 to each side and stays on
                    // the hatch, which spans 18.
                    Body.Paint(crate).Block(new((column - 3) * 5, deck + 1.8f + i * 2.7f, z + (row - 1) * 7), new(4.7f, 2.6f, 6.6f));
                }
            }
    }
}
