using System.Numerics;
using Tessarn.Harbour.Battle;
using Tessarn.Harbour.Battle.Judges.Modes;
using Tessarn.Shared.Account;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Rooms.Battle;

/// <summary>How each mode is won, lost and drawn, from either side.</summary>
public sealed class ModeRulesTests : FightTest
{
    const TEAM_TYPE One = TEAM_TYPE.TEAM_1, Two = TEAM_TYPE.TEAM_2, Nobody = TEAM_TYPE.TEAM_NEUTRAL;

    static TEAM_TYPE Other(TEAM_TYPE team) => team == One ? Two : One;

    /// <summary>How far a side is with what it is after.</summary>
    static int Progress(Fight fight, TEAM_TYPE side) => fight.World switch
    {
        { foothodObjs: [var point, ..] } => side == One ? point.percent : -point.percent,
        { assaultPointObjs: [var point, ..] } => point.curPoint * 1000 + point.curProgress,
        _ => fight.World.GetPayloadObj()!.m_curProgress,
    };

    /// <summary>So many ships of a side lie where they are needed, and so many enemies.</summary>
    void Hold(Fight fight, TEAM_TYPE side, int own, int enemies, int frames = 1)
    {
        for (; frames > 0 && !fight.IsOver; frames--)
        {
            Place(side, own);
            Place(Other(side), enemies);
            Step(fight);
        }

        // The others lie in a corner of the sea, each side in its own.
        void Place(TEAM_TYPE team, int there)
        {
            var (aim, away) = (fight.Mode.Objective(team)!.Value.At, team == One ? 1 : -1);
            foreach (var (i, seat) in Side(fight, team).Index())
                Put(seat, i < there ? aim + new Vector2(12 * away, i * 4 - 8) : new(480, -480 * away));
        }
    }

    [Theory]
    [InlineData(Capture, One), InlineData(Capture, Two), InlineData(Escort, One), InlineData(Assault, One)]
    public void More_ships_come_sooner_to_their_aim_one_enemy_stops_them_and_there_they_win(int mode, TEAM_TYPE side)
    {
        var fight = BeginStill(mode);
        Assert.Equal(0, Way(3, 0));
        Hold(fight, side, 0, 0, ModeRules.LockFrames);
        var (one, two) = (Way(1, 0), Way(2, 0));
        Assert.True(one > 0 && two > one, $"one ship {one}, two {two}");
        Assert.Equal(0, Way(3, 1));
        foreach (var seat in Side(fight, side)) Sink(fight, seat);
        Step(fight, 2);
        Assert.True(Way(3, 0) <= 0);
        Step(fight, 200);
        var before = fight.Frame;
        Hold(fight, side, 3, 0, 2500);
        Assert.Equal((side, true), (fight.Winner, fight.Frame < fight.TotalFrames - 1));
        AssertOrder(fight);

        int Way(int own, int enemies)
        {
            Hold(fight, side, own, enemies, 2);
            var (from, left) = (Progress(fight, side), TimeLeft(fight));
            Hold(fight, side, own, enemies, 10);
            // Once the aim is open its clock runs, whoever is there.
            if (fight.Frame > ModeRules.LockFrames) Assert.Equal(10, left - TimeLeft(fight));
            return Progress(fight, side) - from;
        }
    }

    /// <summary>The game reads off the scores who has won.</summary>
    static void AssertOrder(Fight fight)
    {
        var (one, two) = (fight.Result!.team1_score, fight.Result.team2_score);
        Assert.Equal(fight.Winner, one > two ? One : one < two ? Two : Nobody);
    }

    /// <summary>Nobody sinks, and the clock that all see runs out.</summary>
    [Theory]
    [InlineData(Deathmatch, Nobody, Nobody), InlineData(Deathmatch, One, One), InlineData(Deathmatch, Two, Two)]
    [InlineData(Capture, Nobody, Nobody), InlineData(Capture, One, One), InlineData(Capture, Two, Two)]
    [InlineData(Airport, Nobody, Nobody), InlineData(Airport, One, One), InlineData(Airport, Two, Two)]
    [InlineData(Escort, Nobody, Two), InlineData(Assault, Nobody, Two)]
    public void When_time_is_over_who_is_a_little_ahead_has_won(int mode, TEAM_TYPE ahead, TEAM_TYPE winner)
    {
        var fight = BeginStill(mode);
        var (one, two) = (ahead == One ? 1 : 0, ahead == Two ? 1 : 0);
        if (mode == Deathmatch && ahead != Nobody) Sink(fight, Side(fight, Other(ahead))[0]);
        if (mode == Capture)
            fight.World.foothodObjs[0].Refresh(new()
            {
                state = FOOTHOLD_STATE.FOOTHOLD_STATE_NONE, team1_score_frames = 500 + one * 12, team2_score_frames = 500 + two * 12,
            });
        while (!fight.IsOver)
        {
            // Aircraft of the airports strike both alike.
            if (fight.World.GetAirportModeObj() is { } airports)
                foreach (var airport in (AirportObj[])[airports.team1Airport, airports.team2Airport]) airport.hp = airport.maxHp - (airport.team == ahead ? 0 : 1000);
            Step(fight);
        }
        Assert.Equal(winner, fight.Winner);
        AssertOrder(fight);
        Assert.InRange(TimeLeft(fight), 0, 1);
    }

    [Theory, InlineData(One), InlineData(Two)]
    public void Ten_sunk_ships_win_a_deathmatch_at_once_whoever_has_sunk_them(TEAM_TYPE side)
    {
        var fight = BeginStill(Deathmatch);
        var victims = Side(fight, Other(side));
        for (var sunk = 1; sunk <= 10; sunk++)
        {
            Assert.False(fight.IsOver);
            var victim = victims[sunk % victims.Length];
            StepUntil(fight, () => !victim.Body.IsDead());
            Sink(fight, victim, sunk % 2 == 0 ? null : Side(fight, side)[0]);
            Step(fight, 3);
            var match = fight.World.GetTeamdeathObj()!;
            Assert.Equal(side == One ? (sunk, 0) : (0, sunk), (match.team1Score, match.team2Score));
        }
        Assert.Equal((true, side), (fight.IsOver, fight.Winner));
        AssertOrder(fight);
    }

    /// <summary>Attackers come back sooner than defenders, and who holds the point later than who wants it.</summary>
    [Theory]
    [InlineData(Deathmatch, Nobody, Nobody), InlineData(Airport, Nobody, Nobody), InlineData(Capture, Nobody, Nobody)]
    [InlineData(Capture, One, Two), InlineData(Capture, Two, One), InlineData(Escort, Nobody, One), InlineData(Assault, Nobody, One)]
    public void A_sunk_ship_is_back_when_its_clock_says_so_and_sooner_where_time_runs_against_it(int mode, TEAM_TYPE holder, TEAM_TYPE sooner)
    {
        var fight = BeginStill(mode);
        if (holder != Nobody) Hold(fight, holder, 3, 0, 400);
        var (one, two) = (SecondsToReturn(One), SecondsToReturn(Two));
        Assert.Equal(sooner, one < two ? One : one > two ? Two : Nobody);

        int SecondsToReturn(TEAM_TYPE side)
        {
            var victim = Side(fight, side)[4].Body;
            Sink(fight, Side(fight, side)[4]);
            StepUntil(fight, victim.IsDead);
            var (told, from) = (victim.reBorn, fight.Frame);
            StepUntil(fight, () => !victim.IsDead());
            Assert.InRange(fight.Frame - from, told * 10 - 2, told * 10 + 2);
            Assert.Equal(victim.GetMaxHp(), victim.GetCurrentHp());
            Assert.InRange(told, 5, 20);
            return told;
        }
    }

    [Theory, InlineData(Escort), InlineData(Assault)]
    public void After_its_time_an_attack_goes_on_while_an_attacker_is_there_and_ends_soon_after_he_has_gone(int mode)
    {
        var fight = BeginStill(mode);
        while (TimeLeft(fight) > 0 && !fight.IsOver) Hold(fight, One, 0, 1);
        Hold(fight, One, 0, 1, 30);
        Hold(fight, One, 1, 1, 300);
        Hold(fight, One, 0, 1, 30);
        Hold(fight, One, 1, 1, 100);
        Assert.False(fight.IsOver);
        Hold(fight, One, 0, 1, 100);
        Assert.Equal((true, Two), (fight.IsOver, fight.Winner));
        AssertOrder(fight);
    }

    [Theory, InlineData(One), InlineData(Two)]
    public void Who_holds_the_point_wins_only_once_no_enemy_is_there_any_more(TEAM_TYPE side)
    {
        var fight = BeginStill(Capture);
        var point = fight.World.foothodObjs[0];
        Hold(fight, side, 1, 0, 500);
        // An enemy who only calls changes nothing.
        Hold(fight, side, 1, 1, 10);
        while (Count(side) < point.maxScore - 20 && !fight.IsOver) Hold(fight, side, 1, 0);
        Hold(fight, side, 1, 1, 300);
        // Even now it can be taken from him, and won back.
        Hold(fight, side, 0, 3, 80);
        Assert.Equal((false, Other(side)), (fight.IsOver, point.ScoringTeam));
        Hold(fight, side, 3, 0, 80);
        Hold(fight, side, 1, 0, 100);
        Assert.Equal((true, side), (fight.IsOver, fight.Winner));
        AssertOrder(fight);

        int Count(TEAM_TYPE team) => team == One ? point.team1Score : point.team2Score;
    }

    [Theory, InlineData(One), InlineData(Two)]
    public void Who_loses_the_point_keeps_what_he_has_counted(TEAM_TYPE side)
    {
        var fight = BeginStill(Capture);
        var point = fight.World.foothodObjs[0];
        Hold(fight, side, 3, 0, 500);
        var counted = Math.Max(point.team1Score, point.team2Score);
        Hold(fight, side, 0, 3, 300);
        var (own, others) = side == One ? (point.team1Score, point.team2Score) : (point.team2Score, point.team1Score);
        Assert.Equal(Other(side), point.ScoringTeam);
        Assert.True(counted > 100 && own >= counted && others > 100, $"{counted}, then {own} and {others}");
    }

    [Fact]
    public void Who_takes_A_keeps_his_time_gets_more_and_comes_back_there_to_take_B()
    {
        var fight = BeginStill(Assault);
        var point = fight.World.assaultPointObjs[0];
        var (first, left) = (new Vector2(point.pointPosX, point.pointPosY), 0);
        while (point.curPoint == 0 && !fight.IsOver)
        {
            left = point.leftFrames;
            Hold(fight, One, 3, 0);
        }
        Assert.True(point.leftFrames > left + 600, $"{left}, then {point.leftFrames}");
        var second = new Vector2(point.pointPosX, point.pointPosY);
        Assert.NotEqual(first, second);
        // B is closed for a moment, and the clock stands.
        left = point.leftFrames;
        Hold(fight, One, 3, 0, 50);
        Assert.Equal((0, left), (point.curProgress, point.leftFrames));

        var (attacker, defender) = (Side(fight, One)[4], Side(fight, Two)[4]);
        foreach (var seat in (Seat[])[attacker, defender]) Sink(fight, seat);
        Step(fight, 2);
        StepUntil(fight, () => !attacker.Body.IsDead() && !defender.Body.IsDead());
        LiesBehind(fight, attacker, first, second);
        Assert.True(Vector2.Distance(defender.Body.GetPos(), first) > 100);
    }

    [Fact]
    public void What_nobody_stays_with_is_lost_again_down_to_the_last_stage()
    {
        foreach (var side in (TEAM_TYPE[])[One, Two])
        {
            var capture = BeginStill(Capture);
            Hold(capture, side, 1, 0, 260);
            Assert.True(Progress(capture, side) > 100);
            Hold(capture, side, 0, 0, 400);
            Assert.Equal((0, null), (Progress(capture, side), capture.World.foothodObjs[0].ScoringTeam));
        }

        var assault = BeginStill(Assault);
        while (Progress(assault, One) < 100 && !assault.IsOver) Hold(assault, One, 1, 0);
        Hold(assault, One, 0, 0, 100);
        Assert.Equal(80, Progress(assault, One));

        var escort = BeginStill(Escort);
        Hold(escort, One, 1, 1, 220);
        var payload = escort.World.GetPayloadObj()!;
        foreach (var stage in (int[])[0, payload.middlepoint])
        {
            Hold(escort, One, 1, 1);
            payload.Refresh(new()
            {
                id = payload.id, state = PAYLOAD_STATE.PAYLOAD_STATE_NONE, cur_progress = stage + 20, middle_point = payload.middlepoint, left_frames = 1000, rope_locked = true,
            });
            Hold(escort, One, 0, 0, 60);
            Assert.Equal(stage + 20, Progress(escort, One));
            Hold(escort, One, 0, 0, 100);
            Assert.Equal(stage, Progress(escort, One));
        }
    }

    [Theory, InlineData(One), InlineData(Two)]
    public void An_airport_in_ruins_ends_the_battle_at_once(TEAM_TYPE side)
    {
        var fight = BeginStill(Airport);
        var airports = fight.World.GetAirportModeObj()!;
        var (own, enemy) = side == One ? (airports.team1Airport, airports.team2Airport) : (airports.team2Airport, airports.team1Airport);
        (own.hp, enemy.hp) = (2, 1);
        Step(fight);
        Assert.False(fight.IsOver);
        enemy.hp = 0;
        Step(fight);
        Assert.Equal((true, side), (fight.IsOver, fight.Winner));
        AssertOrder(fight);
    }

    /// <summary>Only the first ship of the side is where it is needed. Who keeps the others from their aim has defended.</summary>
    [Theory]
    [InlineData(Capture, One), InlineData(Capture, Two), InlineData(Escort, One), InlineData(Escort, Two), InlineData(Assault, One), InlineData(Assault, Two)]
    public void The_share_in_the_aim_and_the_experience_go_to_who_was_there(int mode, TEAM_TYPE side)
    {
        var fight = BeginStill(mode);
        Hold(fight, side, 1, 0, 240);
        fight.Finish(side);
        var defends = mode != Capture && side == Two;
        foreach (var (i, seat) in Side(fight, side).Index())
        {
            var (wasThere, score) = (i == 0, fight.Result!.player_scores.Single(score => score.player_id == seat.Id));
            var share = wasThere ? 1f : 0;
            Assert.Equal((i, share, share), (i, score.capture_percent, score.exp_percent));
            Assert.Equal((i, defends ? share : 0), (i, score.contain_percent));
            Assert.Equal((i, wasThere, wasThere), (i, score.mvp_score > 0, seat.Body.currentExp > 100));
        }
    }

    [Fact]
    public void Every_map_has_the_places_that_its_mode_is_about()
    {
        var me = Captain("me", new(Destroyer, 3, 0, []));
        foreach (var map in ShipDB.maps) Step(Open(Order(Wishes.ModeOf(map), me) with { Map = map.id }));
    }

    [Fact]
    public void The_transport_mends_its_escort_and_fires_at_the_enemies_that_come_near()
    {
        var fight = BeginStill(Escort, Submarine);
        var (at, ships) = (fight.World.GetPayloadObj()!.GetPos(), fight.Seats);
        const int Mate = 0, MateFarOff = 2, Submerged = 1, Enemy = 3, NextEnemy = 5, EnemyFarOff = 7;
        foreach (var seat in ships) seat.Body.KillHp(seat.Body.GetMaxHp() / 2);
        fight.Depths.Order(ships[Submerged], down: true);
        Step(fight, 35);
        foreach (var (ship, away) in ((int, float)[])[(Mate, 30), (Enemy, 45), (MateFarOff, 70), (Submerged, 100), (NextEnemy, 120), (EnemyFarOff, 200)])
            Put(ships[ship], at + Vector2.Normalize(-at) * away);
        Step(fight, 170);
        StepPastRepair(fight);
        int[] before = [.. ships.Select(static seat => seat.Body.GetCurrentHp())];
        Step(fight, 40);
        Assert.Equal((1, 0), (Change(Mate), Change(MateFarOff)));
        Assert.Equal((-1, -1), (Change(Enemy), Change(NextEnemy)));
        Assert.Equal((0, 0), (Change(Submerged), Change(EnemyFarOff)));

        int Change(int ship) => Math.Sign(ships[ship].Body.GetCurrentHp() - before[ship]);
    }

    [Theory, InlineData(Capture), InlineData(Escort), InlineData(Assault)]
    public void A_submarine_under_water_neither_wins_ground_nor_holds_it(int mode)
    {
        var fight = BeginStill(mode, Submarine);
        var (own, enemy) = (Side(fight, One)[0], Side(fight, Two)[0]);
        Hold(fight, One, 0, 0, 205);
        foreach (var boat in (Seat[])[own, enemy]) fight.Depths.Order(boat, down: true);
        Hold(fight, One, 0, 0, 35);
        Hold(fight, One, 1, 0, 10);
        Assert.Equal(0, Progress(fight, One));
        fight.Depths.Order(own, down: false);
        Hold(fight, One, 0, 0, 35);
        Hold(fight, One, 1, 1, 10);
        Assert.True(enemy.Body.IsSubmerged);
        Assert.True(Progress(fight, One) > 0);
    }

    [Fact]
    public void Each_airport_sends_aircraft_at_the_nearest_enemy_at_the_surface()
    {
        var fight = BeginStill(Airport, Submarine);
        var airports = fight.World.GetAirportModeObj()!;
        var (first, second) = (airports.team1Airport, airports.team2Airport);
        TakeAirGuns(fight.Seats);
        Step(fight, 260 - fight.Frame);
        foreach (var side in (TEAM_TYPE[])[One, Two]) fight.Depths.Order(Side(fight, side)[0], down: true);
        Step(fight, 35);
        // Each enemy lies a little farther off than the one before, towards the middle.
        foreach (var (airport, enemies) in ((AirportObj, Seat[])[])[(first, Side(fight, Two)), (second, Side(fight, One))])
            foreach (var (i, seat) in enemies.Index()) Put(seat, airport.GetPos() * (1 - (70 + 50 * i) / airport.GetPos().Length()));
        // Mates who lie nearer are left in peace.
        Put(fight.Seats[8], first.GetPos() * 0.9f);
        Put(fight.Seats[9], second.GetPos() * 0.9f);
        told.Clear();
        Step(fight, 80);
        var struck = told.OfType<PB_TN_SC_Explosion>().SelectMany(static it => it.hitted_players.Select(hit => (it.fire_player_id, hit.hitted_player_id)));
        Assert.Equal([(first.id, Side(fight, Two)[1].Id), (second.id, Side(fight, One)[1].Id)], struck.Distinct().Order());
        // Others follow in half a minute.
        told.Clear();
        Step(fight, 300);
        Assert.Equal([first.id, second.id], told.OfType<PB_TN_SC_Planes>().Select(static launch => launch.planes[0].fire_player_id));
        // Where no ship is left they fly over the other airport.
        Step(fight, 895 - fight.Frame);
        foreach (var seat in fight.Seats) Sink(fight, seat);
        told.Clear();
        Step(fight, 10);
        Assert.Equal([second, first], told.OfType<PB_TN_SC_Planes>().Select(launch => Last(launch.planes[1])));

        // The last airport on an aircraft's way.
        AirportObj? Last(PB_TN_SC_Plane plane)
        {
            var (from, to) = (new Vector2(plane.start_x, plane.start_y), new Vector2(plane.end_x, plane.end_y));
            return Enumerable.Range(0, 100).Select(i => airports.AirportAt(Vector2.Lerp(from, to, i / 100f))).Last(static it => it != null);
        }
    }

    [Fact]
    public void A_target_of_the_training_lies_still_and_falls_at_the_third_hit_or_the_first_torpedo()
    {
        foreach (var (type, most) in ((GUN_TYPE, int)[])[(GUN_TYPE.GUN_HE_CANNON, 3), (GUN_TYPE.GUN_TORPEDO, 1)])
        {
            var fight = Open(Training, Captain("me", new(Destroyer, 0, 0, [])));
            Step(fight);
            var (own, target) = (fight.Seats[0], fight.Seats[1]);
            var at = target.Body.GetPos();
            Step(fight, 200);
            Assert.InRange(Vector2.Distance(at, target.Body.GetPos()), 0, 0.1f);
            Assert.Empty(told.OfType<PB_TN_FireCmd>());
            for (var hits = 0; hits < most; hits++)
            {
                Assert.False(target.Body.IsDead());
                Hit(fight, own, target, 10, type);
                Hit(fight, target, own, 10, type);
                Step(fight, 2);
            }
            Assert.Equal((true, false), (target.Body.IsDead(), own.Body.IsDead()));
        }
    }

    [Fact]
    public void A_lesson_has_its_target_on_the_side_that_it_names_and_the_last_one_begins_before_the_point_that_is_to_be_taken()
    {
        var fight = Open(Training, Captain("me", new(Destroyer, 0, 0, [])));
        Step(fight);
        var (own, target) = (fight.Seats[0].Body, fight.Seats[1].Body);
        foreach (var (lesson, isLeft) in ((int, bool)[])[(1, true), (2, false)])
        {
            Sink(fight, fight.Seats[1]);
            Step(fight, 2);
            Assert.True(target.IsDead());
            Begin(lesson);
            Assert.False(target.IsDead());
            var left = Geometry.Turned(own.box2d.bodyForward, MathF.PI / 2);
            Assert.Equal((lesson, isLeft), (lesson, Vector2.Dot(left, target.GetPos() - own.GetPos()) > 0));
        }
        Begin(7);
        var point = fight.World.foothodObjs.Single();
        var way = fight.Mode.Objective(One)!.Value.At - own.GetPos();
        Assert.InRange(way.Length(), 60, 200);
        Assert.True(Vector2.Dot(Vector2.Normalize(way), own.box2d.bodyForward) > 0.9f);
        Assert.Equal((0, null), (point.team1PlayerCount, point.ScoringTeam));

        void Begin(int lesson)
        {
            ((Training)fight.Mode).Report(lesson);
            Step(fight, 5);
        }
    }

    static int TimeLeft(Fight fight) => fight.World switch
    {
        { teamdeathObjs: [var match] } => match.GetRemainingFrame(),
        { airportModeObjs: [var airports] } => airports.GetRemainingFrame(),
        { assaultPointObjs: [var point] } => point.leftFrames,
        { payloadObj: [var payload] } => payload.leftFrame,
        _ => fight.TotalFrames - fight.Frame,
    };
}
