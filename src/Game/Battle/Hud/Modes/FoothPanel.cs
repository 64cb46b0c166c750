using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Services;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Hud.Modes;

/// <summary>A point that is to be taken and held.</summary>
public sealed class FoothPanel : ModePanel
{
    public Label foothSelfPer = null!, foothEmyPer = null!, foothMsgHint = null!;
    public Sprite foothSelfPb = null!, foothEmyPb = null!, foothDrop = null!, foothIcon = null!, foothDropPb = null!, foothCenterFire = null!;
    public SceneObject foothUnlockFx = null!;
    /// <summary>As a share of the bar.</summary>
    const float EdgeWidth = 0.016f;
    FootholdObj? foothold;
    bool foothlocked = true;

    public void Init(FootholdObj fo, TEAM_TYPE selfTeam) => (foothold, selfTeamId) = (fo, selfTeam);

    public override void Refresh()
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
        var (own, enemy) = InViewersOrder(point.GetTeam1ScorePer(), point.GetTeam2ScorePer());
        Show(foothSelfPb, foothSelfPer, own, holder == selfTeamId);
        Show(foothEmyPb, foothEmyPer, enemy, holder != null && holder != selfTeamId);
        var (mates, enemies) = InViewersOrder(point.team1PlayerCount, point.team2PlayerCount);
        Hint(Contest(point, mates, enemies));

        foothDrop.Color = holder is { } side ? SideColor(side) : ViewFoothold.normalCol;
        foothDropPb.Color = point.CapturingTeam is { } taker ? SideColor(taker) : ViewFoothold.normalCol;
        foothDropPb.FillAmount = point.GetMeterPer();
        foothCenterFire.Object.Active = point.percent != 0 && point.vel != 0;
        foothCenterFire.Color = foothDropPb.Color;
        var isOvertime = point.scoreState is FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1_OVERTIME
            or FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM2_OVERTIME;
        ShowOvertime(isOvertime, point.ropeLocked, point.GetRopePercent());
        Hud.battleMap.UpdateControlPoint(holder == null ? foothDropPb.Color : foothDrop.Color, place);
    }

    void ShowLocked(FootholdObj point)
    {
        foothlocked = true;
        foothIcon.SpriteName = "CapLock";
        Say(foothMsgHint, "Unlocks in: {0}", FrameToTime(point.lockFrame));
        foothMsgHint.Alpha = 1;
        Show(foothSelfPb, foothSelfPer, 0, false);
        Show(foothEmyPb, foothEmyPer, 0, false);
        ShowOvertime(false, false, 0);
    }

    /// <summary>A bar is filled up to a bright edge. That of whoever scores is lit to its end, and its last seconds are heard.</summary>
    static void Show(Sprite bar, Label label, float share, bool isScoring)
    {
        var text = Percent(share);
        if (isScoring && text != label.Text && text is "97%" or "98%" or "99%") AudioTools.Instance.PlaySE("CountDown");
        (bar.FillAmount, label.Text) = (isScoring ? 1 : 0, text);
        bar.Transform.Child<Sprite>("Share").FillAmount = share;
        bar.Transform.Child<Sprite>("Edge").FillAmount = share > 0 ? share + EdgeWidth : 0;
    }

    const string Ours = "Dominating Point", Theirs = "Enemy is dominating Point";

    /// <summary>Whose ships are in the circle to take the point, or nothing: whoever holds it has the bar to tell so.</summary>
    string? Contest(FootholdObj point, int own, int enemy)
    {
        var isOurs = point.ScoringTeam == selfTeamId;
        if (own >= 1 && !isOurs) return Ours;
        return enemy >= 1 && (isOurs || point.ScoringTeam == null) ? Theirs : null;
    }

    void Hint(string? text)
    {
        if (text != null) foothMsgHint.SetText(text);
        foothMsgHint.Alpha = text != null ? 1 : 0;
    }

    public override void ShowFinal(PB_TN_SC_GameOver over)
    {
        if (foothold is not { } point || over.team1_score == over.team2_score) return;
        var winner = over.team1_score > over.team2_score ? TEAM_TYPE.TEAM_1 : TEAM_TYPE.TEAM_2;
        var rest = winner == TEAM_TYPE.TEAM_1 ? point.GetTeam2ScorePer() : point.GetTeam1ScorePer();
        var isOurs = winner == selfTeamId;
        Show(foothSelfPb, foothSelfPer, isOurs ? 1 : rest, isOurs);
        Show(foothEmyPb, foothEmyPer, isOurs ? rest : 1, !isOurs);
    }

    public override void HideMoving()
    {
        base.HideMoving();
        foothCenterFire.Object.Active = false;
        Hint(null);
    }
}
