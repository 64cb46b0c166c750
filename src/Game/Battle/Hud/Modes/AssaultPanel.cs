using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Ui;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Hud.Modes;

/// <summary>Two points that are stormed one after the other.</summary>
public sealed class AssaultPanel : ModePanel
{
    public SceneObject itemAssaultTime = null!, itemAssaultDesc = null!, itemAssaultPoint = null!, itemAssaultContest = null!;
    public Label time = null!, desc = null!, count = null!, contest = null!;
    public Sprite begin = null!, beginBack = null!, finish = null!, finishBack = null!, progress = null!;
    public SceneObject locked = null!;
    AssaultPointObj? assaultPointObj;
    Color color;

    public void Init(AssaultPointObj point, TEAM_TYPE selfTeam)
    {
        (assaultPointObj, selfTeamId) = (point, selfTeam);
        color = IsAttacker ? ViewFoothold.emyFootholdCol : SideColors.Own;
        (begin.SpriteName, finish.SpriteName) = IsAttacker ? ("sword_logo", "bat_check") : ("shield_logo", "bat_cross");
        beginBack.Color = finishBack.Color = color;
    }

    static string NameOf(AssaultPointObj point) =>
        point.curPoint == GameConfig.ASSAULT_POINT_A ? GameConfig.ASSAULT_POINT_A_DESC : GameConfig.ASSAULT_POINT_B_DESC;

    public override void Refresh()
    {
        Hud.battleMap.ActiveControlPoint(assaultPointObj != null);
        itemAssaultPoint.Active = assaultPointObj != null;
        if (assaultPointObj is not { } point) return;
        Hud.battleMap.UpdateControlPoint(color, new(point.pointPosX, point.pointPosY));
        var isLocked = point.lockFrames > 0;
        var overtime = point.GetCurRopePercent();
        itemAssaultTime.Active = overtime == 0;
        itemAssaultDesc.Active = overtime == 0 && !Hud.isReplay;
        ShowOvertime(overtime > 0, point.ropeLocked, overtime);
        time.Text = FrameToTime(isLocked ? point.lockFrames : point.leftFrames);
        if (isLocked) desc.SetText(IsAttacker ? "PREPARE TO ATTACK" : "PREPARE YOUR DEFENSES");
        else Say(desc, IsAttacker ? "ATTACK OBJECTIVE {0}" : "DEFEND OBJECTIVE {0}", NameOf(point));

        var done = point.GetCurPointPercent();
        locked.Active = isLocked;
        begin.Object.Active = !isLocked && done < 1;
        finish.Object.Active = !isLocked && done >= 1;
        progress.FillAmount = isLocked ? 0 : done;

        var isContested = point.state == ASSAULT_STATE.ASSAULT_STATE_BOTH;
        itemAssaultContest.Active = isContested || point.state == ASSAULT_STATE.ASSAULT_STATE_TEAM1;
        count.Text = BasePanel.Digits(point.assaultPlayerCount);
        if (isContested) contest.SetText("CONTESTED");
        else contest.Text = "";
    }
}
