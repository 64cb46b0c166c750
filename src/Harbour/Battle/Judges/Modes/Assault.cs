using System.Numerics;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Harbour.Battle.Judges.Modes;

/// <summary>Team 1 takes point A, then point B, each against the clock.</summary>
sealed class Assault(Fight fight) : ModeRules(fight)
{
    const uint Id = 100;
    const int Full = 240, Phase = 80, FirstTime = 1800, MoreTime = 1300, SecondLock = 100;

    ASSAULT_STATE state = ASSAULT_STATE.ASSAULT_STATE_LOCK;
    int point, progress, floor, speed, locked = LockFrames, left = FirstTime, ropeLeft, attackers;
    bool isRopeHeld = true;

    readonly MapPlace first = Place(fight, "assaultA"), second = Place(fight, "assaultB");
    MapPlace Where => point == 0 ? first : second;
    AssaultPointObj? Known => Fight.World.assaultPointObjs.Find(static o => o.id == Id);

    public override int TotalFrames => 5500;
    public override int ReturnSeconds(TEAM_TYPE team) => team == TEAM_TYPE.TEAM_1 ? 12 : 16;

    /// <summary>Attackers who have taken A come back there: the way from their harbour to B is too long.</summary>
    public override PB_TN_MoveState Berth(Seat seat, int frame) =>
        seat.Team == TEAM_TYPE.TEAM_1 && point == 1 ? Casualties.Berth(Fight, seat, first.Position, second.Position) : base.Berth(seat, frame);

    public override (Vector2 At, float Radius)? Objective(TEAM_TYPE team) => (Where.Position, Where.Radius);
    public override TEAM_TYPE WinnerAtTheEnd() => TEAM_TYPE.TEAM_2;
    public override (uint Team1, uint Team2) Scores(TEAM_TYPE winner) =>
        winner == TEAM_TYPE.TEAM_1 ? (100u, 0u) : ((uint)((point * Full + progress) * 99L / (2 * Full)), 100u);

    protected override Decision? Make(int frame) => Decision.Of(new PB_TN_SC_AssaultPoint
    {
        frame = (uint)frame, id = Id, lock_frames = locked, left_frames = left,
        state = state, cur_progress = progress, assault_vel = speed, team1_player_cnt = attackers,
        rope_full_frames = RopeFrames, rope_curr_frames = ropeLeft, rope_locked = isRopeHeld, cur_point = point,
        min_progress = floor, max_progress = Full, phase_frames = Phase, pos_x = Where.Position.X, pos_y = Where.Position.Y, radian = Where.Radius,
    });

    protected override void Follow()
    {
        if (Known is { } known) (progress, locked, left, ropeLeft) = (known.curProgress, known.lockFrames, known.leftFrames, known.ropeCurFrames);
    }

    protected override bool Judge(int frame)
    {
        if (Known == null) return false;
        var before = (state, speed, attackers, isRopeHeld, point);
        floor = progress / Phase * Phase;
        if (locked > 0) return false;
        attackers = Count(TEAM_TYPE.TEAM_1, Where.Position, Where.Radius, attacks: true);
        var defenders = Count(TEAM_TYPE.TEAM_2, Where.Position, Where.Radius, attacks: false);
        (state, speed) = (attackers > 0, defenders > 0) switch
        {
            (true, true) => (ASSAULT_STATE.ASSAULT_STATE_BOTH, 0),
            (true, false) => (ASSAULT_STATE.ASSAULT_STATE_TEAM1, Math.Min(3, attackers)),
            (false, true) => (ASSAULT_STATE.ASSAULT_STATE_TEAM2, -1),
            _ => (ASSAULT_STATE.ASSAULT_STATE_NONE, -1),
        };
        if (progress >= Full) Take();
        else if (left <= 0 && RopeIsOut(attackers > 0, RopeFrames, ref ropeLeft, ref isRopeHeld)) Fight.Finish(TEAM_TYPE.TEAM_2);
        return before != (state, speed, attackers, isRopeHeld, point);
    }

    void Take()
    {
        if (point == 1)
        {
            Fight.Finish(TEAM_TYPE.TEAM_1);
            return;
        }
        (point, progress, floor, speed, locked, left, ropeLeft, isRopeHeld) = (1, 0, 0, 0, SecondLock, left + MoreTime, 0, true);
        state = ASSAULT_STATE.ASSAULT_STATE_LOCK;
    }
}
