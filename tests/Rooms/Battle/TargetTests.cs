/*
 * Tries weapons on targets in different situations and reads from the reported hits who was hurt.
 * The first test runs IsHurt for a weapon in each of the places, with a new fight each time, and
 * compares the places where it hit with the list in the attribute. The other tests let a submarine
 * fire while it dives, surfaces and sinks, and let ships of both teams fire at the two airports.
 * Reports gather in told, which has to be cleared before the shot that counts.
 */
using System.Numerics;
using Tessarn.Harbour.Battle;
using Tessarn.Harbour.Battle.Robots;
using Tessarn.Harbour.Battle.Judges;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Rooms.Battle;

/// <summary>Whom each weapon can hurt.</summary>
public sealed class TargetTests : FightTest
{
    /// <summary>
    /// The hurt places are joined in this order, so the lists in the attributes must keep both the
    /// order and the wording. IsHurt also picks its scene by these words.
    /// </summary>
    static readonly string[] places =
    [
        "afloat", "half under", "under water", "sunk", "back at sea", "a mate", "a mate under water",
        "behind a mate", "behind a wreck", "behind shallows", "behind land",
    ];

    [Theory]
    [InlineData(Battleship, ShipDB.GUN_CANNON, "afloat, half under, back at sea, behind a mate, behind a wreck, behind shallows, behind land")]
    [InlineData(Battleship, ShipDB.GUN_SUB, "afloat, half under, back at sea, behind a wreck, behind shallows")]
    [InlineData(Destroyer, ShipDB.GUN_TORPEDO, "afloat, half under, under water, back at sea, behind a wreck")]
    [InlineData(Carrier, ShipDB.GUN_PLANE, "afloat, half under, back at sea, behind a mate, behind a wreck, behind shallows, behind land")]
    [InlineData(Destroyer, ShipDB.GUN_ANTISUBMARINE, "under water")]
    public void Each_weapon_hurts_whom_it_reaches_and_nobody_else(int ship, string weapon, string whom) =>
        Assert.Equal(whom, string.Join(", ", places.Where(place => IsHurt(ship, weapon, place))));

    bool IsHurt(int ship, string weapon, string place)
    {
        var fight = BeginStill(Deathmatch, ship, Submarine);
        // Seat 2 is a mate and seat 3 an enemy. "behind a mate" doesn't start with "a mate", so
        // there the target is the enemy, and seat 4 is the mate between.
        var (own, boat, between) = (fight.Seats[0], fight.Seats[place.StartsWith("a mate") ? 2 : 3], fight.Seats[4]);
        var gun = Gun(own, weapon);
        var from = own.Body.GetPos();
        // Depth charges don't reach as far as 40, so their target lies at 20.
        var to = from + own.Body.box2d.bodyForward * (weapon == ShipDB.GUN_ANTISUBMARINE ? 20 : 40);
        switch (place)
        {
            case "under water" or "a mate under water":
                fight.Depths.Order(boat, down: true);
                Step(fight, 35);
                break;
            case "sunk" or "back at sea":
                Sink(fight, boat);
                Step(fight, 2);
                if (place == "back at sea") StepUntil(fight, () => !boat.Body.IsDead());
                break;
            case "behind a mate": Put(between, (from + to) / 2, own.Body.box2d.GetAngle() + MathF.PI / 2); break;
            case "behind a wreck":
                // The wreck takes the usual place at 40, and the target moves out to 60 behind it.
                to = from + own.Body.box2d.bodyForward * 60;
                Put(fight.Seats[1], from + own.Body.box2d.bodyForward * 40, own.Body.box2d.GetAngle() + MathF.PI / 2);
                Sink(fight, fight.Seats[1]);
                Step(fight, 2);
                break;
            case "behind shallows": (from, to) = Across(fight, XBox2D.LOW_WALL_DEF); break;
            case "behind land": (from, to) = Across(fight, XBox2D.NORMAL_WALL_DEF); break;
        }
        // Ships are placed only now, because the frames stepped above, and a return to sea, may
        // have moved them.
        Put(own, from, Geometry.AngleTo(to - from));
        Put(boat, to, Geometry.AngleTo(to - from) + MathF.PI / 2);
        told.Clear();
        // Depth charges get no order to fire: they drop by themselves while the frames pass.
        if (weapon != ShipDB.GUN_ANTISUBMARINE) Assert.True(Accept(fight, own, gun, to));
        for (var frame = 0; frame < 100; frame++)
        {
            // The record is told again before each step, so that the boat is still half under when
            // the shot arrives.
            if (place == "half under") fight.Tell(Depths.Record(boat, 15, 0.001f, 30, fight.Frame));
            Step(fight);
        }
        // Hits count only if they are of the tried weapon's type, as other guns may join in. Hits
        // of depth charges carry a type of their own.
        var type = weapon == ShipDB.GUN_ANTISUBMARINE ? GUN_TYPE.GUN_DEPTH_BOMB : gun.GetGunType();
        var hits = Hits().Where(hit => hit.type == type).ToList();
        // A hit on anybody else, such as the mate or the wreck between, fails the test instead of
        // counting as a miss.
        Assert.DoesNotContain(hits, hit => hit.hitted_player_id != boat.Id);
        return hits.Count > 0;
    }

    [Fact]
    public void A_submarine_launches_torpedoes_at_any_depth_and_fires_its_gun_at_the_surface_alone()
    {
        var fight = BeginStill(Deathmatch, Submarine);
        var boat = fight.Seats[0];
        Assert.Equal("sub_gun torpedo", Fired());
        Order(down: true);
        // The boat is tried halfway, after 15 frames, and again after 35, both going down and
        // coming up. The gun comes back only with the second try on the way up.
        Sail(15);
        Assert.Equal("torpedo", Fired());
        Sail(20);
        Assert.Equal("torpedo", Fired());
        Order(down: false);
        Sail(15);
        Assert.Equal("torpedo", Fired());
        Sail(20);
        Assert.Equal("sub_gun torpedo", Fired());
        Sink(fight, boat);
        Step(fight, 2);
        Assert.Equal("", Fired());
        StepUntil(fight, () => !boat.Body.IsDead());
        Assert.Equal("sub_gun torpedo", Fired());

        void Order(bool down) => boat.Helm.Hear(new PB_TN_AbilityCmd { type = ABILITY_TYPE.ABILITY_DIVING, param = down ? 1 : 0 });

        // His game goes on giving orders in each frame.
        void Sail(int frames)
        {
            for (; frames > 0; frames--)
            {
                SailAhead(fight, boat, gear: 0);
                Step(fight);
            }
        }

        string Fired()
        {
            // Loading first keeps the reload of an earlier try from hiding a gun. The types are
            // sorted, so the order of the guns aboard doesn't matter.
            fight.Gunnery.Load(boat);
            var fired = boat.Body.property.cannons.Where(gun => Accept(fight, boat, gun, boat.Body.GetPos() + new Vector2(0, 50)));
            return string.Join(' ', fired.Select(static gun => gun.type).Distinct().Order());
        }
    }

    [Theory]
    [InlineData(Battleship, ShipDB.GUN_CANNON), InlineData(Battleship, ShipDB.GUN_SUB)]
    [InlineData(Destroyer, ShipDB.GUN_TORPEDO), InlineData(Carrier, ShipDB.GUN_PLANE)]
    public void Each_weapon_hurts_the_enemy_s_airport_which_counts_for_its_captain_and_spares_the_own(int ship, string weapon)
    {
        var fight = BeginStill(Airport, ship);
        var airports = fight.World.GetAirportModeObj()!;
        var (first, second) = (airports.team1Airport, airports.team2Airport);
        foreach (var (seat, own, enemy) in ((Seat, AirportObj, AirportObj)[])[(fight.Seats[0], first, second), (fight.Seats[1], second, first)])
        {
            Assert.Equal([], Hurt(seat, own));
            Assert.Equal([enemy.id], Hurt(seat, enemy));
        }

        IEnumerable<uint> Hurt(Seat by, AirportObj airport)
        {
            // The ship is placed 70 units from the airport towards the middle of the map: for one
            // at (0, 350) the factor is 1 - 70 / 350 = 0.8, which gives (0, 280).
            Put(by, airport.GetPos() * (1 - 70 / airport.GetPos().Length()));
            fight.Gunnery.Load(by);
            told.Clear();
            Assert.True(Accept(fight, by, Gun(by, weapon), airport.GetPos()));
            // The airport starts whole, and its lowest points are followed frame by frame, so
            // points it may win back can't hide a loss.
            var (lowest, share, experience) = (airport.hp = airport.maxHp, by.Tally.Capture, by.Tally.Experience);
            for (var frame = 0; frame < 65; frame++)
            {
                Step(fight);
                lowest = Math.Min(lowest, airport.hp);
            }
            var isHit = Hits().Any();
            Assert.Equal((isHit, isHit, isHit), (airport.maxHp > lowest, by.Tally.Capture > share, by.Tally.Experience > experience));
            return Hits().Select(static hit => hit.hitted_player_id).Distinct();
        }
    }

    /// <summary>Two places with the smallest island or bank of the map between them.</summary>
    static (Vector2, Vector2) Across(Fight fight, string wall)
    {
        // Of the ways across a shape of this kind, those count whose ends are both free and whose
        // line really meets such a wall; the shortest is taken. If there is none, MinBy throws.
        var chart = Chart.Of(fight.Map);
        return fight.Outline.svgShapes.Where(drawn => drawn.userData == wall).Select(Beside)
            .Where(way => chart.IsFree(way.From) && chart.IsFree(way.To) && XBox2D.RayCastByUserData([wall], way.From, way.To))
            .MinBy(static way => Vector2.Distance(way.From, way.To));

        // The ends lie level with the middle of the shape's bounding box, 16 units beyond its
        // sides: a box from (10, 0) to (30, 8) gives (-6, 4) and (46, 4).
        static (Vector2 From, Vector2 To) Beside(SVGObject drawn)
        {
            var corners = drawn.shapes[0].Vertices;
            var (low, high) = (corners.Aggregate(Vector2.Min), corners.Aggregate(Vector2.Max));
            var (middle, beside) = ((low + high) / 2, new Vector2((high.X - low.X) / 2 + 16, 0));
            return (middle - beside, middle + beside);
        }
    }
}
