using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Hud.Modes;

/// <summary>A point that is to be taken and held.</summary>
public sealed class FoothPanel : ModePanel
{
    public Label foothSelfPer = null!, foothEmyPer = null!, foothMsgHint = null!;
    public Sprite foothSelfPb = null!, foothEmyPb = null!, foothDrop = null!, foothIcon = null!, foothDropPb = null!, foothCenterFire = null!;
    public SceneObject foothUnlockFx = null!;
    FootholdObj? foothold;
    bool foothlocked = true;

    public void Init(FootholdObj fo, TEAM_TYPE selfTeam) => (foothold, selfTeamId) = (fo, selfTeam);

    public void Refresh()
    {
        Hud.battleMap.ActiveControlPoint(foothold != null);
        if (foothold is not { } point) return;
        var place = new Vector2(point.x, point.y);
        if (point.lockFrame >= 1)
        {
            ShowLocked(point);
            Hud.battleMap.UpdateControlPoint(ViewFoothold.normalCol, place);
            return;
        }
        if (foothlocked) foothUnlockFx.Restart();
        foothlocked = false;
        foothIcon.SpriteName = "CapFlag";

        var holder = point.ScoringTeam;
        var isTeam1 = selfTeamId == TEAM_TYPE.TEAM_1;
        var (own, enemy) = isTeam1 ? (point.GetTeam1ScorePer(), point.GetTeam2ScorePer()) : (point.GetTeam2ScorePer(), point.GetTeam1ScorePer());
        Show(foothSelfPb, foothSelfPer, own, SideColors.Own, holder == selfTeamId);
        Show(foothEmyPb, foothEmyPer, enemy, SideColors.Enemy, holder != null && holder != selfTeamId);
        Hint(Contest(point, isTeam1 ? point.team1PlayerCount : point.team2PlayerCount, isTeam1 ? point.team2PlayerCount : point.team1PlayerCount));

        foothDrop.Color = holder is { } side ? SideColor(side) : ViewFoothold.normalCol;
        foothDropPb.Color = point.CapturingTeam is { } taker ? SideColor(taker) : ViewFoothold.normalCol;
        foothDropPb.FillAmount = Math.Clamp(MathSP.Share(MathF.Abs(point.percent), GameConfig.MAX_FOOTHOLD), 0, 1);
        foothCenterFire.Object.Active = point.percent != 0 && point.vel != 0;
        foothCenterFire.Color = foothDropPb.Color;
        ShowOvertime(point.scoreState is FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1_OVERTIME or FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM2_OVERTIME, point.ropeLocked, point.GetRopePercent());
        Hud.battleMap.UpdateControlPoint(holder == null ? foothDropPb.Color : foothDrop.Color, place);
    }

    void ShowLocked(FootholdObj point)
    {
        foothlocked = true;
        foothIcon.SpriteName = "CapLock";
        Say(foothMsgHint, "Unlocks in: {0}", FrameToTime(point.lockFrame));
        foothMsgHint.Alpha = 1;
        (foothSelfPb.FillAmount, foothEmyPb.FillAmount, foothSelfPer.Text, foothEmyPer.Text) = (0, 0, "", "");
        ShowOvertime(false, false, 0);
    }

    /// <summary>The bar of whoever scores is lit, and its last seconds are heard.</summary>
    static void Show(Sprite bar, Label label, float share, Color color, bool isScoring)
    {
        var text = Percent(share);
        if (isScoring && text != label.Text && text is "97%" or "98%" or "99%") AudioTools.Instance.PlaySE("CountDown");
        (bar.FillAmount, label.Text, label.Color) = (isScoring ? 1 : 0, text, isScoring ? Color.Black : color);
    }

    const string Ours = "Dominating Point", Theirs = "Enemy is dominating Point";

    /// <summary>What to say of the point, or nothing.</summary>
    string? Contest(FootholdObj point, int own, int enemy)
    {
        if (point.ScoringTeam is { } holder) return holder == selfTeamId ? enemy >= 1 ? Theirs : null : own >= 1 ? Ours : null;
        if (own >= 1 && enemy >= 1) return Ours;
        return point.CapturingTeam is { } taker ? taker == selfTeamId ? Ours : Theirs : null;
    }

    void Hint(string? text)
    {
        if (text != null) foothMsgHint.SetText(text);
        foothMsgHint.Alpha = text != null ? 1 : 0;
    }

    public void ShowFinal(PB_TN_SC_GameOver over)
    {
        if (foothold is not { } point || over.team1_score == over.team2_score) return;
        var winner = over.team1_score > over.team2_score ? TEAM_TYPE.TEAM_1 : TEAM_TYPE.TEAM_2;
        var rest = Percent(winner == TEAM_TYPE.TEAM_1 ? point.GetTeam2ScorePer() : point.GetTeam1ScorePer());
        var isOurs = winner == selfTeamId;
        (foothSelfPb.FillAmount, foothSelfPer.Text, foothSelfPer.Color) = isOurs ? (1, "100%", Color.Black) : (0, rest, SideColors.Own);
        (foothEmyPb.FillAmount, foothEmyPer.Text, foothEmyPer.Color) = isOurs ? (0, rest, SideColors.Enemy) : (1, "100%", Color.Black);
    }

    public override void HideMoving()
    {
        base.HideMoving();
        foothCenterFire.Object.Active = false;
        Hint(null);
    }
}
