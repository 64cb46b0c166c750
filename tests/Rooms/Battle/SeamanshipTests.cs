/*
 * Puts ships into set places and checks over many frames how the computer's captains steer and
 * fire. A test begins a fight, takes firing or moving from seats that would blur the result, steps
 * on and then judges positions, speeds or the messages gathered in told. Averages and wide ranges
 * decide, not exact courses. Headings are in radians: 0 points to rising y, minus half pi to
 * rising x. Seats[0] and Seats[2] are mates, and Seats[1] is their enemy.
 */
using System.Numerics;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Base;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using Xunit;

namespace Tessarn.Tests.Rooms.Battle;

/// <summary>The computer's captains know their trade.</summary>
public sealed class SeamanshipTests : FightTest
{
    /// <summary>A corner of the sea without land, out of sight of the others.</summary>
    static readonly Vector2 corner = new(0, -450);

    [Theory]
    [InlineData(Cruiser, GUN_TYPE.GUN_HE_CANNON, 180), InlineData(Battleship, GUN_TYPE.GUN_SUB_GUN, 150)]
    [InlineData(Destroyer, GUN_TYPE.GUN_TORPEDO, 80), InlineData(Submarine, GUN_TYPE.GUN_TORPEDO, 100)]
    [InlineData(Carrier, GUN_TYPE.GUN_PLANE, 180), InlineData(Carrier, GUN_TYPE.GUN_PLANE, 260)]
    public void Who_sails_past_them_at_full_speed_is_hit_but_not_always(int ship, GUN_TYPE weapon, int away)
    {
        var fight = Begin(Deathmatch, ship);
        Restrain(fight, mayFire: static seat => seat.Id == 1);
        var (own, enemy) = (fight.Seats[0], fight.Seats[1]);
        Board(enemy);
        // Makes 24 passes of 150 frames. Both ships are put back at the start of each, so that one
        // lucky or spoilt pass does not decide.
        for (var frame = 0; frame < 3600; frame++)
        {
            if (frame % 150 == 0)
            {
                Put(own, corner, ship == Submarine ? 0 : 1);
                Put(enemy, corner + new Vector2(-60, away), -MathF.PI / 2);
            }
            SailAhead(fight, enemy);
            Step(fight);
            // Mended after each frame, so that the damage of many passes does not add up and sink
            // her.
            enemy.Body.AddHp(int.MaxValue, false);
        }
        var salvos = told.OfType<PB_TN_FireCmd>().Where(salvo => salvo.pid == own.Id && salvo.type == weapon).ToList();
        // Without a salvo the range below could be 0 to 0, and no hits at all would pass.
        Assert.True(salvos.Count > 0, "They never fire");
        // Torpedoes are counted without asking who fired them, as only he may fire. A salvo that
        // lists no bullets counts as one shot.
        var fired = weapon == GUN_TYPE.GUN_TORPEDO ? told.OfType<PB_TN_SC_Torpedos>().Sum(static salvo => salvo.torpedos.Count)
            : salvos.Sum(static salvo => Math.Max(1, salvo.bullets.Count));
        var hits = weapon == GUN_TYPE.GUN_TORPEDO ? told.OfType<PB_TN_SC_TorpedoState>().Count(static it => it.hitted_players.Count > 0)
            : told.OfType<PB_TN_SC_Explosion>().Count(it => it.type == weapon && it.hitted_players.Count > 0);
        // Asks for at least one hit in twenty salvos and for fewer hits than shots: 40 salvos of 3
        // shells need 2 to 118 hits.
        Assert.InRange(hits, 0.05f * salvos.Count, 0.99f * fired);
    }

    [Theory, MemberData(nameof(Modes))]
    public void They_find_round_all_land_to_what_a_battle_is_about_and_stay_around_it_under_way(int mode)
    {
        const int seconds = 60;
        var fight = Begin(mode);
        foreach (var seat in fight.Seats) seat.Pilot.MayFire = false;
        Step(fight, 900);
        var there = new Dictionary<TEAM_TYPE, float> { [TEAM_TYPE.TEAM_1] = 0, [TEAM_TYPE.TEAM_2] = 0 };
        var way = new float[fight.Seats.Count];
        for (var second = 0; second < seconds; second++)
        {
            var before = fight.Seats.Select(static seat => seat.Body.GetPos()).ToList();
            Step(fight, GameConfig.PHYSIC_FRAME);
            foreach (var (i, seat) in fight.Seats.Index())
            {
                // Adds up to the average share of full speed: half speed for the whole minute
                // gives 60 times 0.5 / 60 = 0.5. The way is the straight line between two places a
                // second apart.
                way[i] += Vector2.Distance(before[i], seat.Body.GetPos()) / seat.Body.GetMaxSpeed() / seconds;
                // Three ships in place for 40 of the 60 seconds make 2 for their side.
                if (IsNeeded(seat)) there[seat.Team] += 1f / seconds;
            }
        }
        Assert.True(there.Values.Min() > 1.5f, $"On an average {string.Join(" and ", there.Values)} ships of each side are where they are needed");
        Assert.True(way.Average() > 0.4f, $"They make {way.Average():P0} of their speed");

        // The last message of these four kinds tells the aim. A payload's place is read from the
        // world at the moment of asking, and with airports each side looks to the other's. If no
        // such message has come, the aim is the nearest enemy, within 200.
        bool IsNeeded(Seat seat)
        {
            var own = seat.Body.GetPos();
            var aim = told.FindLast(static it => it is PB_TN_SC_Foothold or PB_TN_SC_AssaultPoint or PB_TN_SC_Payload or PB_TN_SC_Airport);
            var (at, radius) = aim switch
            {
                PB_TN_SC_Foothold point => (new Vector2(point.pos_x, point.pos_y), point.radian),
                PB_TN_SC_AssaultPoint point => (new Vector2(point.pos_x, point.pos_y), point.radian),
                PB_TN_SC_Payload => (fight.World.GetPayloadObj()!.GetPos(), 50),
                PB_TN_SC_Airport both when seat.Team == TEAM_TYPE.TEAM_1 => (new Vector2(both.team2_pos_x, both.team2_pos_y), 200),
                PB_TN_SC_Airport both => (new Vector2(both.team1_pos_x, both.team1_pos_y), 200),
                _ => (fight.Seats.Where(other => other.Team != seat.Team).Select(static other => other.Body.GetPos()).MinBy(at => Vector2.Distance(at, own)), 200),
            };
            return Vector2.Distance(at, own) < radius;
        }
    }

    /// <summary>Who lies still is soon a wreck.</summary>
    [Fact]
    public void Who_guards_an_airport_stays_under_way_while_no_enemy_comes()
    {
        var fight = Begin(Airport, Cruiser);
        Seat[] guards = [fight.Seats[2], fight.Seats[3]];
        // The guards are one of each side. The rest lie still, so that no attacker comes.
        foreach (var seat in fight.Seats) seat.Pilot.MayMove = guards.Contains(seat);
        Step(fight, 400);
        var way = new float[guards.Length];
        for (var frame = 0; frame < 300; frame++)
        {
            Step(fight);
            foreach (var (i, guard) in guards.Index()) way[i] += guard.Body.GetLinearSpeed() / guard.Body.GetMaxSpeed() / 300;
        }
        Assert.All(way, static share => Assert.InRange(share, 0.2f, 1.1f));
    }

    [Theory, InlineData(-4), InlineData(-1), InlineData(1), InlineData(4)]
    public void Who_finds_a_mate_in_his_way_passes_him_without_a_touch(float aside)
    {
        var fight = Begin(Deathmatch, Cruiser);
        Restrain(fight, mayMove: static seat => seat.Id == 1);
        // The enemies lie in a row beyond the mate, which gives him a reason to sail past.
        foreach (var (i, enemy) in Side(fight, TEAM_TYPE.TEAM_2).Index()) Put(enemy, new(180 + 12 * i, -430));
        var (own, mate, at) = (fight.Seats[0], fight.Seats[2], new Vector2(-180, -430 + aside));
        Put(own, new(-250, -430), -MathF.PI / 2);
        Put(mate, at, -MathF.PI / 2);
        Step(fight, 150);
        Assert.True(own.Body.GetPos().X > at.X + 20, $"He is at {own.Body.GetPos()}");
        // The mate may not move by himself, so a shift of more than 0.1 would come from a push.
        Assert.InRange(Vector2.Distance(at, mate.Body.GetPos()), 0, 0.1f);
    }

    /// <summary>There is no room to go round him.</summary>
    [Fact]
    public void Who_fights_an_enemy_in_a_corner_of_the_sea_stays_under_way_too()
    {
        var fight = Begin(Deathmatch, Cruiser);
        Restrain(fight, mayMove: static seat => seat.Id == 1);
        var own = fight.Seats[0];
        Put(own, new(250, -430));
        Put(fight.Seats[1], new(430, -430));
        var way = 0f;
        for (var frame = 0; frame < 1200; frame++)
        {
            Step(fight);
            // The first 600 frames are left out, so that the start from rest does not lower the
            // average.
            if (frame >= 600) way += own.Body.GetLinearSpeed() / own.Body.GetMaxSpeed() / 600;
        }
        Assert.InRange(way, 0.2f, 1.1f);
    }

    /// <summary>Each lies with half her hull on another island, and the enemy beyond it.</summary>
    [Fact]
    public void Who_lies_aground_gets_free()
    {
        var fight = Begin(Deathmatch);
        foreach (var seat in fight.Seats) seat.Pilot.MayFire = false;
        var shores = fight.Outline.svgShapes.Where(static it => it.shapes.Count > 0).Select(static it => it.shapes[0].Vertices);
        var islands = shores.Where(static shore => shore.All(static at => MathF.Max(MathF.Abs(at.X), MathF.Abs(at.Y)) < 440));
        // Zip ends with the shorter list, so the count is checked below. ToList matters as well:
        // it makes Put run, and only once for each ship.
        var aground = fight.Seats.Zip(islands, static (seat, shore) =>
        {
            var isSouth = seat.Team == TEAM_TYPE.TEAM_1;
            // Team 1 gets the southernmost point of the shore and heads north, the other the
            // northernmost and heads south, so the island lies ahead of each.
            var at = isSouth ? shore.MinBy(static at => at.Y) : shore.MaxBy(static at => at.Y);
            Put(seat, at, isSouth ? 0 : MathF.PI);
            return (seat, at);
        }).ToList();
        Assert.Equal(fight.Seats.Count, aground.Count);
        StepUntil(fight, AllHaveGotFree);

        bool AllHaveGotFree()
        {
            // Who has once been more than 25 away is struck off for good, so the ships need not be
            // free at the same time.
            aground.RemoveAll(static it => Vector2.Distance(it.at, it.seat.Body.GetPos()) > 25);
            return aground.Count == 0;
        }
    }

    /// <summary>
    /// One case takes the crate, and the two others each change one thing: twice the distance, or a
    /// ship less hurt.
    /// </summary>
    [Theory]
    [InlineData(0.3f, 60, true), InlineData(0.3f, 120, false), InlineData(0.7f, 60, false)]
    public void Who_is_badly_hurt_turns_aside_for_a_crate_that_is_near(float points, float away, bool takesIt)
    {
        var fight = Begin(Deathmatch, Cruiser);
        Restrain(fight, mayMove: static seat => seat.Id == 1);
        var own = fight.Seats[0];
        Step(fight, 5);
        // The crates are known from the messages of the first steps. Single demands that exactly
        // one lies in this part of the sea.
        var crate = told.OfType<PB_TN_SC_PropInfo>().Single(static it => it is { x: > 0, y: < -100 });
        Put(own, new(crate.x, crate.y + away));
        // Takes away what is beyond the wanted share: with points at 0.3 she loses 70 of 100 and
        // keeps 30.
        fight.Casualties.Change(own, -own.Body.GetMaxHp() * (1 - points), fight.Frame);
        Step(fight, 200);
        Assert.Equal(takesIt, told.OfType<PB_TN_SC_PropInfo>().Any(it => it.pid == own.Id));
    }

    [Theory]
    [InlineData(Destroyer, false), InlineData(Destroyer, true), InlineData(Carrier, false), InlineData(Carrier, true)]
    public void They_besiege_an_airport_until_an_enemy_comes_near(int ship, bool isNear)
    {
        var fight = Begin(Airport, ship);
        Restrain(fight, mayFire: static seat => seat.Id == 1);
        var (own, enemy) = (fight.Seats[0], fight.Seats[1]);
        Step(fight, 5);
        var airport = fight.World.GetAirportModeObj()!.team2Airport;
        var ahead = Vector2.Normalize(-airport.GetPos());
        // The enemies are sent off first and one is brought back after that if isNear; the other
        // order would undo it.
        foreach (var other in Side(fight, TEAM_TYPE.TEAM_2)) Put(other, new(-400, other.Id * 20));
        Put(own, airport.GetPos() + ahead * 150, Geometry.AngleTo(ahead) + MathF.PI / 2);
        // At 100 she is nearer to him than the airport, which is 150 away.
        if (isNear) Put(enemy, own.Body.GetPos() + ahead * 100);
        Step(fight, 400);
        var struck = told.OfType<PB_TN_SC_Explosion>().Where(it => it.fire_player_id == own.Id).SelectMany(static it => it.hitted_players);
        // Exactly one target may have been struck: an empty list fails, and so does a single hit
        // on anything else.
        Assert.Equal([isNear ? enemy.Id : airport.id], struck.Select(static it => it.hitted_player_id).Distinct());
    }
}
