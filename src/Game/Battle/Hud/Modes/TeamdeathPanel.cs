using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Hud.Modes;

/// <summary>Team deathmatch: sunk ships against the goal.</summary>
public sealed class TeamdeathPanel : ModePanel
{
    public Label tdmTeamScoreLable = null!, tdmOpponentScoreLable = null!, tdmTargetScoreLable = null!, tdmTimeRemainingLable = null!;
    public Sprite tdmTeamPrg = null!, tdmOpponentPrg = null!;
    TeamdeathObj? tdmObj;

    public void Init(TeamdeathObj match, TEAM_TYPE selfTeam)
    {
        (tdmObj, selfTeamId) = (match, selfTeam);
        tdmTargetScoreLable.Text = BasePanel.Digits(match.targetScore);
    }

    public override void Refresh()
    {
        if (tdmObj is not { } match) return;
        var (own, other) = InViewersOrder(match.team1Score, match.team2Score);
        Show(own, tdmTeamScoreLable, tdmTeamPrg);
        Show(other, tdmOpponentScoreLable, tdmOpponentPrg);
        tdmTimeRemainingLable.Text = FrameToTime(match.GetRemainingFrame());

        void Show(int score, Label label, Sprite bar)
        {
            label.Text = BasePanel.Digits(score);
            var way = MathSP.Share(score, match.targetScore) - bar.FillAmount;
            bar.FillAmount += MathF.CopySign(MathF.Min(MathF.Abs(way), Clock.FixedDelta), way);
        }
    }
}
