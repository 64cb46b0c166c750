using System.Numerics;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Harbour.Battle.Judges.Modes;

/// <summary>Take the point, then hold it until the count is full.</summary>
class Capture(Fight fight) : ModeRules(fight)
{
    protected const uint Id = 100;
    const int Full = 1000, FallSpeed = 3, MostHelpers = 3;
    /// <summary>What each ship adds to the meter in a frame.</summary>
    protected virtual int TakeSpeed => 6;
    protected virtual int FullScore => 1200;
    int OvertimeScore => FullScore - 9;

    FOOTHOLD_STATE state = FOOTHOLD_STATE.FOOTHOLD_STATE_LOCK;
    FOOTHOLD_SCORE_STATE holder;
    int meter, speed, ropeLeft, score1, score2, ships1, ships2;
    bool isRopeHeld;
    protected int locked = LockFrames;

    protected FootholdObj? Point => Fight.World.foothodObjs.Find(static o => o.id == Id);
    protected readonly MapPlace Where = Place(fight, "capture");

    public override int TotalFrames => 4500;
    public override (Vector2 At, float Radius)? Objective(TEAM_TYPE team) => (Where.Position, Where.Radius);
    /// <summary>Whoever holds the point comes back late: otherwise the first to take it would keep it.</summary>
    public override int ReturnSeconds(TEAM_TYPE team)
    {
        var owner = Point?.ScoringTeam ?? TEAM_TYPE.TEAM_NEUTRAL;
        return owner == TEAM_TYPE.TEAM_NEUTRAL ? base.ReturnSeconds(team) : owner == team ? 20 : 6;
    }

    public override TEAM_TYPE WinnerAtTheEnd() => Ahead(score1, score2);

    public override (uint Team1, uint Team2) Scores(TEAM_TYPE winner)
    {
        var (one, two) = ((uint)(score1 * 100 / FullScore), (uint)(score2 * 100 / FullScore));
        // A win in overtime may come before the count is full.
        return winner switch
        {
            TEAM_TYPE.TEAM_1 => (Math.Max(one, two + 1), two),
            TEAM_TYPE.TEAM_2 => (one, Math.Max(two, one + 1)),
            _ => (one, two),
        };
    }

    protected override Decision? Make(int frame) => Decision.Of(new PB_TN_SC_Foothold
    {
        frame = (uint)frame, id = Id, name = "A", type = EFFECT_TYPE.EFFECT_SCORE,
        pos_x = Where.Position.X, pos_y = Where.Position.Y, radian = Where.Radius,
        lock_frames = locked, state = state, full = Full, current = meter, vel = speed, team1_player_cnt = ships1, team2_player_cnt = ships2,
        score_state = holder, team1_score_frames = score1, team2_score_frames = score2,
        score_full_frames = FullScore, score_overtime_frames = OvertimeScore,
        rope_full_frames = RopeFrames, rope_curr_frames = ropeLeft, rope_locked = isRopeHeld,
    });

    protected override void Follow()
    {
        if (Point is not { } point) return;
        (meter, score1, score2) = (point.percent, point.team1Score, point.team2Score);
        (locked, ropeLeft) = (point.lockFrame, point.ropeCurrentFrame);
    }

    protected override bool Judge(int frame)
    {
        // Nobody has been told of the point yet: that comes first.
        if (Point is not { } point) return true;
        var before = (state, holder, speed, ships1, ships2, isRopeHeld);
        ships1 = Count(TEAM_TYPE.TEAM_1, Where.Position, Where.Radius, attacks: point.ScoringTeam != TEAM_TYPE.TEAM_1);
        ships2 = Count(TEAM_TYPE.TEAM_2, Where.Position, Where.Radius, attacks: point.ScoringTeam != TEAM_TYPE.TEAM_2);
        if (locked == 0)
        {
            state = (ships1 > 0, ships2 > 0) switch
            {
                (true, true) => FOOTHOLD_STATE.FOOTHOLD_STATE_BOTH,
                (true, false) => FOOTHOLD_STATE.FOOTHOLD_STATE_TEAM1,
                (false, true) => FOOTHOLD_STATE.FOOTHOLD_STATE_TEAM2,
                _ => FOOTHOLD_STATE.FOOTHOLD_STATE_NONE,
            };
            Take();
            Hold();
        }
        return before != (state, holder, speed, ships1, ships2, isRopeHeld);
    }

    void Take()
    {
        speed = state switch
        {
            FOOTHOLD_STATE.FOOTHOLD_STATE_TEAM1 => TakeSpeed * Math.Min(MostHelpers, ships1),
            FOOTHOLD_STATE.FOOTHOLD_STATE_TEAM2 => -TakeSpeed * Math.Min(MostHelpers, ships2),
            FOOTHOLD_STATE.FOOTHOLD_STATE_BOTH => 0,
            _ => -Math.Sign(meter) * FallSpeed,
        };
        // What nobody holds stops at nothing instead of swinging past it.
        if (state == FOOTHOLD_STATE.FOOTHOLD_STATE_NONE && Math.Abs(meter) <= FallSpeed) (meter, speed) = (0, 0);
        if (meter >= Full) Change(FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1);
        if (meter <= -Full) Change(FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM2);

        void Change(FOOTHOLD_SCORE_STATE to) => (holder, meter, speed, ropeLeft, isRopeHeld) = (to, 0, 0, 0, false);
    }

    void Hold()
    {
        if (holder == FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_NONE) return;
        var isOne = holder is FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1 or FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1_OVERTIME;
        var (score, enemies) = isOne ? (score1, ships2) : (score2, ships1);
        isRopeHeld = enemies > 0;
        if (holder is FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1 or FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM2)
        {
            if (score >= FullScore) Win(isOne);
            else if (score >= OvertimeScore && enemies > 0)
            {
                holder = isOne ? FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1_OVERTIME : FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM2_OVERTIME;
                ropeLeft = RopeFrames;
            }
        }
        else if (ropeLeft <= 0) Win(isOne);
    }

    void Win(bool isOne)
    {
        holder = isOne ? FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1_WIN : FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM2_WIN;
        Fight.Finish(isOne ? TEAM_TYPE.TEAM_1 : TEAM_TYPE.TEAM_2);
    }
}
