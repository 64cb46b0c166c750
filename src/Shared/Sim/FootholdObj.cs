using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Shared.Sim;

/// <summary>
/// A point to be captured and held. Its meter is positive on team 1's side, negative on team 2's.
/// </summary>
public sealed class FootholdObj : IModeObject<PB_TN_SC_Foothold>
{
    public uint id { get; }
    public readonly float x, y;
    /// <summary>The radius of the circle that counts.</summary>
    public readonly float radian;
    public readonly EFFECT_TYPE type;
    readonly int full, ropeFull, maxOvertimeScore;
    /// <summary>Frames of holding that win.</summary>
    public readonly int maxScore;

    public int percent { get; private set; }
    public int vel { get; private set; }
    public FOOTHOLD_STATE state { get; private set; }
    public FOOTHOLD_SCORE_STATE scoreState { get; private set; }
    public int team1Score { get; private set; }
    public int team2Score { get; private set; }
    public int team1PlayerCount { get; private set; }
    public int team2PlayerCount { get; private set; }
    public int lockFrame { get; private set; }
    public bool ropeLocked { get; private set; }
    public int ropeCurrentFrame { get; private set; }
    /// <summary>The scene has lost it: it leaves the battle.</summary>
    public bool isRemoving;

    public FootholdObj(PB_TN_SC_Foothold info)
    {
        id = info.id;
        x = info.pos_x;
        y = info.pos_y;
        radian = info.radian;
        type = info.type;
        ropeFull = info.rope_full_frames;
        maxScore = info.score_full_frames;
        maxOvertimeScore = info.score_overtime_frames;
        full = BattleContext.Current.FullMeter = info.full;
        Refresh(info);
    }

    public void Refresh(PB_TN_SC_Foothold info)
    {
        percent = info.current;
        vel = info.vel;
        state = info.state;
        scoreState = info.score_state;
        team1Score = info.team1_score_frames;
        team2Score = info.team2_score_frames;
        team1PlayerCount = info.team1_player_cnt;
        team2PlayerCount = info.team2_player_cnt;
        lockFrame = info.lock_frames;
        ropeLocked = info.rope_locked;
        ropeCurrentFrame = info.rope_curr_frames;
    }

    public float GetRopePercent() => MathSP.Share(ropeCurrentFrame, ropeFull);
    /// <summary>How far the meter has gone, to whichever side.</summary>
    public float GetMeterPer() => Math.Clamp(MathSP.Share(Math.Abs(percent), full), 0, 1);
    public float GetTeam1ScorePer() => MathSP.Share(team1Score, maxScore);
    public float GetTeam2ScorePer() => MathSP.Share(team2Score, maxScore);
    /// <summary>One team is alone on the point.</summary>
    public bool HasAddPercent() => state is FOOTHOLD_STATE.FOOTHOLD_STATE_TEAM1 or FOOTHOLD_STATE.FOOTHOLD_STATE_TEAM2;
    public bool HasAddScore() => scoreState is FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1 or FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM2;

    /// <summary>Who holds the point, be it in overtime or for good.</summary>
    public TEAM_TYPE? ScoringTeam => scoreState switch
    {
        FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_NONE => null,
        FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1 or FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1_OVERTIME
            or FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1_WIN => TEAM_TYPE.TEAM_1,
        _ => TEAM_TYPE.TEAM_2,
    };

    /// <summary>Who moves the meter, or holds the point while it rests.</summary>
    public TEAM_TYPE? CapturingTeam => percent > 0 ? TEAM_TYPE.TEAM_1 : percent < 0 ? TEAM_TYPE.TEAM_2 : ScoringTeam;

    public void Update(int remoteFrame)
    {
        var (team1Holds, team2Holds) = scoreState switch
        {
            FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1 or FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1_OVERTIME => (true, false),
            FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM2 or FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM2_OVERTIME => (false, true),
            _ => (false, false),
        };
        if (state == FOOTHOLD_STATE.FOOTHOLD_STATE_LOCK) lockFrame = Math.Max(lockFrame - 1, 0);
        if ((team1Holds || team2Holds) && !HasAddScore() && !ropeLocked) ropeCurrentFrame--;

        // Who holds the point can only lose it: the meter moves on the other team's side alone.
        percent = Math.Clamp(percent + vel, team2Holds ? 0 : -full, team1Holds ? 0 : full);

        if (scoreState == FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1) team1Score = Raised(team1Score, FOOTHOLD_STATE.FOOTHOLD_STATE_TEAM2);
        if (scoreState == FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM2) team2Score = Raised(team2Score, FOOTHOLD_STATE.FOOTHOLD_STATE_TEAM1);
    }

    /// <summary>The last frames of a win are not to be had while only the others are on the point.</summary>
    int Raised(int score, FOOTHOLD_STATE others) => Math.Min(score + 1, state == others ? maxOvertimeScore : maxScore);
}
