using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Shared.Sim;

/// <summary>A team deathmatch: scores and a clock. Only the clock runs by itself.</summary>
public sealed class TeamdeathObj : IModeObject<PB_TN_SC_Teamdeath>
{
    public uint id { get; }
    public int curFrame { get; private set; }
    public int maxFrame { get; private set; }
    public int team1Score { get; private set; }
    public int team2Score { get; private set; }
    public int targetScore { get; private set; }

    public TeamdeathObj(PB_TN_SC_Teamdeath info)
    {
        id = info.id;
        Refresh(info);
    }

    public void Refresh(PB_TN_SC_Teamdeath info)
    {
        (curFrame, maxFrame) = (info.cur_frame, info.max_frame);
        (team1Score, team2Score, targetScore) = (info.team1score, info.team2score, info.target_score);
    }

    public void Update(int remoteFrame) => curFrame = Math.Min(curFrame + 1, maxFrame);
    public int GetRemainingFrame() => maxFrame - curFrame;
}
