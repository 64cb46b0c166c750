using System.Numerics;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Harbour.Battle.Judges.Modes;

/// <summary>Team 1 brings its payload to the end of the route before the time is over.</summary>
sealed class Escort(Fight fight) : ModeRules(fight)
{
    const uint Id = 100;
    const int FirstTime = 2200, MoreTime = 1400, LongRope = 80, AloneFrames = 80, ServiceFrames = 10;
    const float EscortRadius = PhysicsPayloadObj.EscortRadius, GunReach = 150, HealShare = 0.01f, GunPoints = 120;

    PAYLOAD_STATE state = PAYLOAD_STATE.PAYLOAD_STATE_LOCK;
    int progress, speed, locked = LockFrames, left = FirstTime, ropeLeft, escorts, alone;
    bool isRopeHeld = true, isPastMiddle;

    List<Vector2> Route => Fight.Outline.bezierEscorts ?? throw new InvalidDataException($"mapSVG/{Fight.Map.svg}.svg has no route");
    int Length => Math.Max(1, Route.Count);
    int Middle => Length / 2;
    PhysicsPayloadObj? Payload => Fight.World.GetPayloadObj();

    public override int TotalFrames => 5500;
    /// <summary>Whoever has the clock against him comes back sooner.</summary>
    public override int ReturnSeconds(TEAM_TYPE team) => team == TEAM_TYPE.TEAM_1 ? 8 : 17;

    /// <summary>Past the middle the escorts come back there: the way from their harbour is too long, and the end lies before the enemy's.</summary>
    public override PB_TN_MoveState Berth(Seat seat, int frame) =>
        seat.Team == TEAM_TYPE.TEAM_1 && isPastMiddle ? Casualties.Berth(Fight, seat, Route[Middle], Route[^1]) : base.Berth(seat, frame);

    public override (Vector2 At, float Radius)? Objective(TEAM_TYPE team) => Payload is { } it ? (it.GetPos(), EscortRadius) : null;
    public override TEAM_TYPE WinnerAtTheEnd() => progress >= Length ? TEAM_TYPE.TEAM_1 : TEAM_TYPE.TEAM_2;
    public override (uint Team1, uint Team2) Scores(TEAM_TYPE winner) =>
        winner == TEAM_TYPE.TEAM_1 ? (100u, 0u) : ((uint)(progress * 99L / Length), 100u);

    protected override Decision? Make(int frame) => Decision.Of(new PB_TN_SC_Payload
    {
        frame = (uint)frame, id = Id, lock_frames = locked, state = state, left_frames = left, cur_progress = progress, payload_vel = speed,
        team1_player_cnt = escorts, rope_full_frames = LongRope, rope_curr_frames = ropeLeft, rope_locked = isRopeHeld, middle_point = Middle,
    });

    protected override void Follow()
    {
        if (Payload is not { } payload) return;
        (progress, locked) = (payload.m_curProgress, payload.lockFrame);
        (left, ropeLeft) = (payload.leftFrame, payload.ropeCurFrame);
    }

    protected override bool Judge(int frame)
    {
        if (Payload is not { } payload) return false;
        var before = (state, speed, escorts, isRopeHeld, isPastMiddle);
        if (locked > 0) return false;
        escorts = Count(TEAM_TYPE.TEAM_1, payload.GetPos(), EscortRadius, attacks: true);
        var enemies = Count(TEAM_TYPE.TEAM_2, payload.GetPos(), EscortRadius, attacks: false);
        alone = escorts + enemies == 0 ? alone + 1 : 0;
        (state, speed) = (escorts > 0, enemies > 0) switch
        {
            (true, true) => (PAYLOAD_STATE.PAYLOAD_STATE_BOTH, 0),
            (true, false) => (PAYLOAD_STATE.PAYLOAD_STATE_TEAM1, 4 + Math.Min(3, escorts)),
            (false, true) => (PAYLOAD_STATE.PAYLOAD_STATE_TEAM2, 0),
            _ => (PAYLOAD_STATE.PAYLOAD_STATE_NONE, alone > AloneFrames && progress > (isPastMiddle ? Middle : 0) ? -1 : 0),
        };
        if (!isPastMiddle && progress >= Middle) (isPastMiddle, left) = (true, left + MoreTime);
        if (progress >= Length) Fight.Finish(TEAM_TYPE.TEAM_1);
        else if (left <= 0 && RopeIsOut(escorts > 0, LongRope, ref ropeLeft, ref isRopeHeld)) Fight.Finish(TEAM_TYPE.TEAM_2);
        if (frame % ServiceFrames == 0) Serve(payload.GetPos(), frame);
        return before != (state, speed, escorts, isRopeHeld, isPastMiddle);
    }

    /// <summary>The payload mends its escorts and fires at who comes near.</summary>
    void Serve(Vector2 at, int frame)
    {
        foreach (var seat in Fight.Seats)
        {
            var ship = seat.Body;
            var distance = Vector2.Distance(ship.GetPos(), at);
            if (ship.IsDead() || ship.IsSubmerged || distance > (seat.Team == TEAM_TYPE.TEAM_1 ? EscortRadius : GunReach)) continue;
            if (seat.Team != TEAM_TYPE.TEAM_1) Fight.Casualties.Change(seat, -GunPoints, frame);
            else if (ship.dropHp > 0) Fight.Casualties.Change(seat, MathF.Round(ship.GetMaxHp() * HealShare), frame);
        }
    }

    public override uint? AirGuns(TEAM_TYPE team, Vector2 at) =>
        team == TEAM_TYPE.TEAM_2 && Payload is { } it && Vector2.Distance(it.GetPos(), at) < GameConfig.AntiAirReach ? Id : null;
}
