using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Shared.Sim;

/// <summary>
/// The assault: team 1 attacks point A, then B. One object serves both, it moves on.
/// Progress never falls behind the last phase that was completed.
/// </summary>
public sealed class AssaultPointObj : IModeObject<PB_TN_SC_AssaultPoint>
{
    public uint id { get; }
    public int lockFrames { get; private set; }
    public int leftFrames { get; private set; }
    public int curProgress { get; private set; }
    public int curPoint { get; private set; }
    public ASSAULT_STATE state { get; private set; }
    public int assaultPlayerCount { get; private set; }
    public bool ropeLocked { get; private set; }
    public int ropeCurFrames { get; private set; }
    public float pointPosX { get; private set; }
    public float pointPosY { get; private set; }
    /// <summary>The radius of the circle that counts.</summary>
    public float radian { get; private set; }
    int phaseFrames, ropeFullFrames, minProgress, maxProgress, assaultVel;

    public AssaultPointObj(PB_TN_SC_AssaultPoint info)
    {
        id = info.id;
        Refresh(info);
    }

    public void Refresh(PB_TN_SC_AssaultPoint info)
    {
        pointPosX = info.pos_x;
        pointPosY = info.pos_y;
        radian = info.radian;
        curPoint = info.cur_point;
        state = info.state;
        assaultPlayerCount = info.team1_player_cnt;
        assaultVel = info.assault_vel;
        curProgress = info.cur_progress;
        minProgress = info.min_progress;
        maxProgress = info.max_progress;
        phaseFrames = info.phase_frames;
        lockFrames = info.lock_frames;
        leftFrames = info.left_frames;
        ropeFullFrames = info.rope_full_frames;
        ropeCurFrames = info.rope_curr_frames;
        ropeLocked = info.rope_locked;
    }

    public float GetCurRopePercent() => MathSP.Share(ropeCurFrames, ropeFullFrames);

    /// <summary>Progress over both points.</summary>
    public float GetCurPointPercent() => curPoint is 0 or 1 ? (MathSP.Share(curProgress, maxProgress) + curPoint) * 0.5f : 0;

    public void Update(int remoteFrame)
    {
        if (state == ASSAULT_STATE.ASSAULT_STATE_LOCK) lockFrames--;
        else
        {
            if (assaultVel != 0)
            {
                curProgress = Math.Max(minProgress, Math.Min(curProgress + assaultVel, maxProgress));
                minProgress = phaseFrames > 0 ? curProgress / phaseFrames * phaseFrames : 0;
            }
            leftFrames = Math.Max(leftFrames - 1, 0);
        }
        if (!ropeLocked) ropeCurFrames = Math.Max(ropeCurFrames - 1, 0);
    }
}
