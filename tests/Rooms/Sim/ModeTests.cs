using System.Numerics;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using Xunit;

namespace Tessarn.Tests.Rooms.Sim;

public class ModeTests
{
    /// <summary>Who counts at the capture point: nobody, a side, or a side in its last seconds.</summary>
    const FOOTHOLD_SCORE_STATE Nobody = FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_NONE,
        One = FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1, OneLast = FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1_OVERTIME,
        Two = FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM2, TwoLast = FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM2_OVERTIME;

    [Theory]
    // The meter stops at the end, and on the holder's side at the middle.
    [InlineData(-990, -30, Nobody, FOOTHOLD_STATE.FOOTHOLD_STATE_TEAM2, 0, -1000, 0)]
    [InlineData(-20, 50, One, FOOTHOLD_STATE.FOOTHOLD_STATE_TEAM1, 0, 0, 1)]
    // The last frames are not to be had while only the others are there.
    [InlineData(0, 0, One, FOOTHOLD_STATE.FOOTHOLD_STATE_TEAM2, 891, 0, 891)]
    [InlineData(0, 0, One, FOOTHOLD_STATE.FOOTHOLD_STATE_NONE, 891, 0, 892)]
    [InlineData(0, 0, OneLast, FOOTHOLD_STATE.FOOTHOLD_STATE_NONE, 891, 0, 891)]
    public void A_capture_point_goes_on_by_the_rules(
        int meter, int vel, FOOTHOLD_SCORE_STATE holder, FOOTHOLD_STATE present, int score, int nextMeter, int nextScore)
    {
        using var visit = new BattleContext().Enter();
        var point = new FootholdObj(new()
        {
            full = 1000, current = meter, vel = vel, score_state = holder, state = present,
            team1_score_frames = score, score_full_frames = 900, score_overtime_frames = 891,
        });
        point.Update(0);
        Assert.Equal((nextMeter, nextScore), (point.percent, point.team1Score));
    }

    [Theory]
    [InlineData(5, Two, TEAM_TYPE.TEAM_1), InlineData(-5, One, TEAM_TYPE.TEAM_2)]
    [InlineData(0, One, TEAM_TYPE.TEAM_1), InlineData(0, TwoLast, TEAM_TYPE.TEAM_2), InlineData(0, Nobody, null)]
    public void A_point_shows_who_is_taking_it_and_then_who_holds_it(int meter, FOOTHOLD_SCORE_STATE holder, TEAM_TYPE? shown)
    {
        using var visit = new BattleContext().Enter();
        Assert.Equal(shown, new FootholdObj(new() { full = 1000, current = meter, score_state = holder }).CapturingTeam);
    }

    [Fact]
    public void An_assault_never_falls_behind_its_last_phase()
    {
        var point = new AssaultPointObj(new()
        {
            state = ASSAULT_STATE.ASSAULT_STATE_TEAM1, cur_progress = 250, assault_vel = 10, max_progress = 1000, phase_frames = 100,
        });
        point.Update(0);
        Assert.Equal(260, point.curProgress);
        point.Refresh(new()
        {
            state = ASSAULT_STATE.ASSAULT_STATE_NONE, cur_progress = 260, min_progress = 200, assault_vel = -50, max_progress = 1000, phase_frames = 100, cur_point = 1,
        });
        for (var i = 0; i < 3; i++) point.Update(0);
        Assert.Equal((200, 0.6f), (point.curProgress, point.GetCurPointPercent()));
    }

    [Theory]
    [InlineData(1000, 400, 50, 500)]
    [InlineData(1000, 501, 50, 651)]
    [InlineData(1000, 980, 50, 1000)]
    [InlineData(999, 499, 50, 499)]
    [InlineData(1000, 400, 51, 400)]
    public void An_airport_in_ruins_is_repaired_to_one_half(int max, int hp, int frame, int next)
    {
        using var visit = new BattleContext().Enter();
        var airports = new AirportModeObj(new() { max_hp = max, team1_hp = hp, repair = 150, team1_id = 101, team2_id = 102, max_frame = 10 });
        airports.Update(frame);
        Assert.Equal((next, true), (airports.team1Airport.hp, airports.team1Airport.validTarget));
        Assert.Null(airports.GetAirportById(7));
    }

    [Fact]
    public void The_payload_follows_its_route_to_the_last_point()
    {
        using var sea = new Sea(replay: true, map: 3, ships: 2);
        var route = sea.Context.Escorts!;
        sea.World.Add(new PB_TN_SC_Payload { id = 100, state = PAYLOAD_STATE.PAYLOAD_STATE_TEAM1, cur_progress = 100, payload_vel = 3, left_frames = 5 });
        sea.Step();
        var payload = sea.World.GetPayloadObj()!;
        Assert.Equal((103, route[103]), (payload.m_curProgress, payload.GetPos()));
        var along = Vector2.Normalize(route[104] - route[103]);
        Assert.True(Vector2.Dot(along, payload.box2d.bodyForward) > 0.999f);
        payload.Refresh(new() { state = PAYLOAD_STATE.PAYLOAD_STATE_TEAM1, cur_progress = route.Count - 1, payload_vel = 4 });
        payload.Update(0);
        Assert.Equal((route.Count, route[^1]), (payload.m_curProgress, payload.GetPos()));
    }

    /// <summary>The bar of the last seconds stands still meanwhile.</summary>
    [Theory, InlineData(true, 40), InlineData(false, 37)]
    public void Overtime_runs_only_while_nobody_stands_by(bool standsBy, int left)
    {
        using var sea = new Sea(replay: true, map: 3, ships: 2);
        var payload = new PhysicsPayloadObj(new() { rope_full_frames = 100, rope_curr_frames = 40, rope_locked = standsBy });
        var assault = new AssaultPointObj(new() { rope_full_frames = 100, rope_curr_frames = 40, rope_locked = standsBy });
        FootholdObj Point(FOOTHOLD_SCORE_STATE holder) =>
            new(new() { full = 1000, score_state = holder, rope_full_frames = 100, rope_curr_frames = 40, rope_locked = standsBy });
        var (one, two) = (Point(OneLast), Point(TwoLast));
        for (var i = 0; i < 3; i++)
        {
            payload.Update(i);
            assault.Update(i);
            one.Update(i);
            two.Update(i);
        }
        var share = left / 100f;
        Assert.Equal((share, share), (payload.GetRopePercent(), assault.GetCurRopePercent()));
        Assert.Equal((share, share), (one.GetRopePercent(), two.GetRopePercent()));
    }

    [Fact]
    public void An_aircraft_flies_out_and_back_to_where_its_ship_is_then()
    {
        using var sea = new Sea(replay: true, ships: [12, 2]);
        var plane = new PhysicsPlaneObj(new() { end_y = 100, total_fly_frames = 100, offset_x = 5 }, sea[1]);
        var bombs = new List<Vector3>();
        plane.bomb = bombs.Add;
        var phases = new Dictionary<FighterState, int>();
        sea[1].box2d.SetTransform1(new(40, 0), 0);
        for (var i = 0; i < 100; i++)
        {
            if (i == 41) plane.ApplyState(PLANE_STATE.PLANE_BOMB);
            var before = plane.curPos;
            plane.Update(false);
            if (plane.fstate != FighterState.ReadyBack)
            {
                // With its nose ahead, in the simulation and in the picture.
                var (way, nose) = (plane.curPos - before, plane.GetFighterForward());
                Assert.True(Vector2.Dot(plane.GetCurForward(), way) > 0, $"{plane.fstate}");
                Assert.True(Vector2.Dot(new(nose.X, nose.Z), way) > 0, $"{plane.fstate}");
            }
            phases[plane.fstate] = phases.GetValueOrDefault(plane.fstate) + 1;
            if (plane.cur_fly_frame == 50) Assert.Equal(new(5, 100), plane.curPos);
        }
        Assert.All(phases.Values, static frames => Assert.Equal(20, frames));
        Assert.Equal([new Vector3(5, 0, 100)], bombs);
        Assert.Equal(new(45, 0), plane.curPos);
        Assert.Equal(Vector2.Lerp(plane.GetFramePos(1), plane.GetFramePos(2), 0.5f), plane.GetTickPos(150));

        var hop = new PhysicsPlaneObj(new() { total_fly_frames = 41 }, sea[1]);
        Assert.True(float.IsFinite(hop.flyLerp + hop.GetDirFlyState() + new PhysicsPlaneObj(new(), sea[1]).curPos.X));
    }
}
