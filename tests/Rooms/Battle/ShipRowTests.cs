/*
 * Sends the lobby ships through small fights and compares what they do with their row in
 * ShipDB.pros: speed and turning, guns, repair, sonar, torpedoes and hull. A test begins a fight
 * of its own, places ships with Put, lets frames pass with Step and then reads the bodies, so a
 * figure is right only after enough frames for the motion to settle. Ten frames make a second
 * here. Near accepts a figure within two hundredths of the expected one.
 */
using System.Numerics;
using Tessarn.Shared.Sim;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Rooms.Battle;

/// <summary>At sea a ship does what its row in the table says.</summary>
public sealed class ShipRowTests : FightTest
{
    /// <summary>
    /// Level picks a column of the row, as in hp[3] and df[3], so it has to be the level at which
    /// BeginStill sends the ships out.
    /// </summary>
    const int Level = 3, SonarReach = 50;
    /// <summary>The rudder gives a twentieth of the speed in radians, of which the water takes a sixth.</summary>
    const float TurnOfSpeed = 0.05f * 5 / 6;

    public static TheoryData<int> Ships() => [.. Enumerable.Range(0, ShipDB.LobbyShips)];

    [Theory, MemberData(nameof(Ships))]
    public void A_ship_sails_and_turns_as_its_row_says(int ship)
    {
        var fight = BeginStill(Deathmatch, ship);
        var (own, row) = (fight.Seats[0], ShipDB.pros[ship]);
        // Full ahead, half of the gears, hard over, and then let go.
        Near(row.speed, Sail(gear: 5).Speed);
        Near(row.speed * 3 / 5, Sail(gear: 3).Speed);
        var (speed, turn) = Sail(gear: 5, rudder: 5);
        // A fifth of the thrust goes into the tightest turn, and a ship drifts outwards in it.
        Assert.InRange(speed / row.speed * MathF.Sqrt(1 + turn * turn), 0.78f, 0.84f);
        // The turn has the opposite sign of the rudder. A row with a speed of 12 should turn by 12
        // * 0.0417 = 0.5 with the rudder hard over, and by 0.2 the other way at -2.
        Near(-row.speed * TurnOfSpeed, turn);
        Near(row.speed * TurnOfSpeed * 2 / 5, Sail(gear: 5, rudder: -2).Turn);
        (speed, turn) = Sail(gear: 0, rudder: 5);
        Assert.True(speed < row.speed * 0.02f && MathF.Abs(turn) < 0.01f, $"adrift at {speed}, turning by {turn}");

        (float Speed, float Turn) Sail(int gear, int rudder = 0)
        {
            // Each run starts from the same spot, and only the state after its 60th frame is
            // returned, so the time of gathering way doesn't count.
            Put(own, new(-200, -400));
            Board(own);
            for (var frame = 0; frame < 60; frame++)
            {
                SailAhead(fight, own, rudder, gear);
                Step(fight);
            }
            return (own.Body.GetLinearSpeed(), own.Body.box2d.GetAngularVelocitys());
        }
    }

    [Theory, MemberData(nameof(Ships))]
    public void A_ship_aims_mends_and_hears_as_its_row_says(int ship)
    {
        var fight = BeginStill(Deathmatch, ship, Submarine);
        var (boat, row, body) = (fight.Seats[3], ShipDB.pros[ship], fight.Seats[0].Body);
        Assert.Equal(row.hp[Level], body.GetMaxHp());

        // Guns at her side bear on that side.
        foreach (var gun in body.property.cannons.Where(static gun => MathF.Abs(gun.gunPos.X) > 0.3f))
        {
            // Only the sideways part of the gun's place is turned with the hull, so the vector
            // points straight out from her side on any course.
            var side = Geometry.Turned(new(gun.gunPos.X, 0), body.box2d.GetAngle());
            Assert.True(Geometry.IsInArc(body, gun, Geometry.AngleTo(side)), $"Gun {gun.id} doesn't bear");
        }
        // So many seconds mend a ship from the keel up.
        StepPastRepair(fight);
        // Half of her points are taken to leave room for mending. 500 frames are 50 seconds, so
        // with 10000 points and a repair of 250 she should win back 2000.
        body.KillHp(row.hp[Level] / 2);
        var before = body.GetCurrentHp();
        Step(fight, 500);
        Near(row.hp[Level] * 50f / row.repair, body.GetCurrentHp() - before);

        fight.Depths.Order(boat, down: true);
        Step(fight, 35);
        // No frame passes between placing the boat and asking, so it can't drift: with a sonar of
        // 1 it is heard at 48.5 and not at 51.5.
        Put(boat, body.GetPos() + new Vector2(0, SonarReach * row.sonar * 0.97f));
        Assert.True(body.Notices(boat.Body));
        Put(boat, body.GetPos() + new Vector2(0, SonarReach * row.sonar * 1.03f));
        Assert.False(body.Notices(boat.Body));
    }

    [Theory, InlineData(Submarine), InlineData(15)]
    public void A_submarine_stays_down_while_its_air_lasts_comes_up_by_itself_and_dives_again_with_new_air(int ship)
    {
        var fight = BeginStill(Deathmatch, ship);
        var (boat, body) = (fight.Seats[0], fight.Seats[0].Body);
        Assert.Equal(DiveStatus.DOWN_PROGRESS, Dive());
        var down = fight.Frame;
        StepUntil(fight, () => body.diveStatus == DiveStatus.UP_PROGRESS);
        // Four points of ballast are a second.
        var air = ShipDB.pros[ship].df[Level] * 10 / 4;
        // A df of 80 gives 80 * 10 / 4 = 200 frames, and 185 to 205 are accepted.
        Assert.InRange(fight.Frame - down, air - 15, air + 5);
        StepUntil(fight, () => body.IsAtSurface);
        // Just after surfacing the order is refused, as there is no new air yet; 15 frames later
        // the same order is taken.
        Assert.Equal(DiveStatus.CAN_DOWN, Dive());
        Step(fight, 15);
        Assert.Equal(DiveStatus.DOWN_PROGRESS, Dive());

        DiveStatus Dive()
        {
            fight.Depths.Order(boat, down: true);
            Step(fight, 2);
            return body.diveStatus;
        }
    }

    [Theory, MemberData(nameof(Ships))]
    public void Torpedoes_run_as_fast_as_the_row_says_and_somewhat_farther_than_ships_see(int ship)
    {
        var fight = BeginStill(Deathmatch, ship);
        var (own, row) = (fight.Seats[0], ShipDB.pros[ship]);
        if (own.Body.property.cannons.Find(static gun => gun.type == ShipDB.GUN_TORPEDO) is not { } tube) return;
        Put(own, OpenLane());
        Assert.True(Accept(fight, own, tube, own.Body.GetPos() + Vector2.UnitX * 400));
        Step(fight, 5);
        // The torpedo is held on to here because the list is empty by the end, when its last
        // position is still needed to measure the run.
        var torpedo = fight.World.torpedosObj[0];
        Assert.Equal(tube.gun_count, fight.World.torpedosObj.Count);
        Step(fight, 60);
        Near(row.torpedo_speed, torpedo.box2d.GetLinearSpeed());
        // They spread.
        foreach (var (one, next) in fight.World.torpedosObj.Zip(fight.World.torpedosObj.Skip(1)))
            Assert.InRange(Vector2.Distance(one.GetPos(), next.GetPos()), 2, 15);
        // Who crosses their wake is safe.
        Put(fight.Seats[1], own.Body.GetPos() + new Vector2(25, 0));
        StepUntil(fight, () => fight.World.torpedosObj.Count == 0);
        Assert.Empty(Hits());
        Assert.InRange(Vector2.Distance(torpedo.GetPos(), own.Body.GetPos()), BattleContext.Sight, 1.3f * BattleContext.Sight);

        // Tries the heights from -450 to 440 in steps of ten and takes the first from which seven
        // rays, ending up to 30 to either side, meet nothing over 400. Without such a lane First
        // throws.
        Vector2 OpenLane()
        {
            return Enumerable.Range(-45, 90).Select(static i => new Vector2(-200, i * 10))
                .First(static at => Enumerable.Range(-3, 7).All(i => XBox2D.FirstOn(at, at + new Vector2(400, i * 10), static _ => true) == null));
        }
    }

    [Fact]
    public void Secondary_guns_reach_two_kilometres_and_the_main_guns_as_far_as_ships_see()
    {
        var fight = BeginStill(Deathmatch, Battleship);
        Assert.True(IsFired(ShipDB.GUN_SUB, away: 195));
        Assert.False(IsFired(ShipDB.GUN_SUB, away: 205));
        Assert.True(IsFired(ShipDB.GUN_CANNON, BattleContext.Sight));

        bool IsFired(string weapon, float away)
        {
            Step(fight, 10);
            var own = fight.Seats[0];
            var gun = Gun(own, weapon);
            return Accept(fight, own, gun, Geometry.GunPosition(own.Body, gun) + Vector2.UnitX * away);
        }
    }

    /// <summary>
    /// Comparing the ratio lets negative figures pass too, while a wrong sign fails. The expected
    /// figure must not be zero.
    /// </summary>
    static void Near(float expected, float actual) => Assert.InRange(actual / expected, 0.98f, 1.02f);

    /// <summary>A ship that runs into another lies against its side, neither inside nor before it.</summary>
    [Theory, MemberData(nameof(Ships))]
    public void Hulls_are_as_long_and_wide_as_they_look(int ship)
    {
        var fight = BeginStill(Deathmatch, ship);
        var (own, other, row) = (fight.Seats[0], fight.Seats[1], ShipDB.pros[ship]);
        Put(own, new(-200, -400));
        // The other lies broadside, one unit beyond touching: hulls 20 long and 4 wide touch at 12
        // between their middles and start at 13.
        Put(other, new(-200, -399 + (row.length + row.width) / 2), MathF.PI / 2);
        var nearest = float.MaxValue;
        for (var frame = 0; frame < 40; frame++)
        {
            SailAhead(fight, own, gear: 1);
            Step(fight);
            nearest = MathF.Min(nearest, other.Body.GetPos().Y - own.Body.GetPos().Y);
        }
        Assert.Equal((row.length + row.width) / 2, nearest, 0.3f);
    }
}
