using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Hud;

/// <summary>What stands at the top of the screen: how far the battle's task is done. One for each kind of battle.</summary>
public abstract class ModePanel : Component
{
    /// <summary>The time that is added while a task is contested at the end.</summary>
    public Sprite? foothTimeAdd;
    protected TEAM_TYPE selfTeamId;

    protected BatUISource Hud => field ??= Object.GetAbove<BatUISource>()!;
    protected bool IsAttacker => selfTeamId == TEAM_TYPE.TEAM_1;
    protected Color SideColor(TEAM_TYPE team) => SideColors.Of(team == selfTeamId);

    protected void ShowOvertime(bool shown, bool isFull, float share)
    {
        if (foothTimeAdd == null) return;
        foothTimeAdd.Object.Active = shown;
        foothTimeAdd.FillAmount = isFull ? 1 : share;
    }

    /// <summary>The battle is over: what still runs stops.</summary>
    public virtual void HideMoving() => ShowOvertime(false, false, 0);

    static readonly NumberTexts times = new(3600, GameTime.MinutesSeconds), percents = new(101, "{0}%");

    /// <summary>Whole seconds, rounded up.</summary>
    public static string FrameToTime(int frame) => times[(int)MathF.Ceiling((float)frame / GameConfig.PHYSIC_FRAME)];

    protected static string Percent(float share) => share < 0.01f ? "" : percents[(int)(share * 100)];

    /// <summary>A text with a figure in it, which is made anew only with another figure.</summary>
    protected static void Say(Label label, string key, string figure)
    {
        if (label.keyText != key || label.valueObj is not [string shown] || shown != figure) label.SetText(key, figure);
    }

    /// <summary>A stop on a way pulses while it is close ahead.</summary>
    protected static void Pulse(Sprite stop)
    {
        TweenScale.Begin(stop.Object, 0.5f, new(1.5f));
        TweenAlpha.Begin(stop.Object, 0.5f, 0.5f).Repeat = Repeat.PingPong;
    }

    protected static void Rest(Sprite stop, Color color)
    {
        TweenScale.Begin(stop.Object, 0.5f, Vector3.One);
        TweenAlpha.Begin(stop.Object, 0, 1);
        stop.Color = color;
    }
}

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

    public void Refresh()
    {
        if (tdmObj is not { } match) return;
        var (own, other) = selfTeamId == TEAM_TYPE.TEAM_1 ? (match.team1Score, match.team2Score) : (match.team2Score, match.team1Score);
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

/// <summary>A ship that is escorted along its route.</summary>
public sealed class EscortPanel : ModePanel
{
    static readonly Color GoalColor = Color.FromRgb(0xffeb04);

    public Label escortTime = null!, escortMission = null!, escortSpeedNum = null!, escortCapHint = null!, escortLockTime = null!, escortLockMsg = null!;
    public Sprite escortShip = null!, escortPbDrop = null!, escortPbFront = null!, escortMidIcon = null!, escortEndIcon = null!;
    public SceneObject escortSpeed = null!, escortBackSpeed = null!, escortLockIcon = null!, escortPbBar = null!, escortTimeAnim = null!, escortTimeAddFxAnim = null!;
    public Grid escortSpeedGrid = null!;
    public List<SceneObject> escortSpeeds = [];
    PhysicsPayloadObj? payload;
    float midPointLerp = 0.5f;
    bool midWarning, endWarning;
    int lastEscortTime;

    public void Init(PhysicsPayloadObj phyPayload, TEAM_TYPE selfTeam)
    {
        (payload, selfTeamId, lastEscortTime) = (phyPayload, selfTeam, phyPayload.leftFrame);
        escortMission.SetText(IsAttacker ? "ESCORT THE PAYLOAD" : "STOP THE PAYLOAD");
        escortLockMsg.SetText(IsAttacker ? "PREPARE TO ESCORT" : "PREPARE TO STOP");
        escortShip.Color = escortPbFront.Color = SideColor(TEAM_TYPE.TEAM_1);
        escortPbDrop.Color = SideColor(TEAM_TYPE.TEAM_2) with { A = 0.313f };
        (escortMidIcon.Color, escortEndIcon.Color) = (Color.White, GoalColor);
        midPointLerp = Math.Clamp((float)phyPayload.middlepoint / Math.Max(1, BattleContext.Current.Escorts?.Count ?? 1), 0, 1);
        MoveTo(escortMidIcon, midPointLerp);
        MoveTo(escortEndIcon, 1);
        escortCapHint.Text = "";
        escortTime.Text = FrameToTime(phyPayload.leftFrame);
        foreach (var part in new[] { escortSpeed, escortMission.Object, escortTimeAnim, escortLockIcon, escortPbBar, escortTimeAddFxAnim }) part.Active = false;
        ShowOvertime(false, false, 0);
    }

    void MoveTo(Widget mark, float share) =>
        mark.Transform.LocalPosition = mark.Transform.LocalPosition with { X = (share - 0.5f) * escortPbFront.Width };

    /// <param name="place">Where the payload is seen.</param>
    public void Refresh(Vector2 place)
    {
        Hud.battleMap.ActiveControlPoint(payload != null);
        if (payload is not { } ship) return;
        Hud.battleMap.UpdateControlPoint(ship.team1Count <= 0 ? ViewFoothold.normalCol : SideColor(TEAM_TYPE.TEAM_1), place);
        var isLocked = ship.lockFrame > 0;
        var isOvertime = !isLocked && ship.ropeCurFrame > 0;
        escortLockIcon.Active = isLocked;
        escortPbBar.Active = !isLocked;
        escortTimeAnim.Active = !isLocked && !isOvertime;
        escortMission.Object.Active = !isLocked && !isOvertime && !Hud.isReplay;
        escortLockMsg.Object.Active = !Hud.isReplay;
        ShowOvertime(isOvertime, ship.locked, ship.GetRopePercent());
        if (isLocked) escortLockTime.Text = FrameToTime(ship.lockFrame);
        else ShowTime(ship.leftFrame);
        ShowWay(MathSP.Share(ship.m_curProgress, ship.m_totalProgress));
        var isContested = ship.payloadState == PAYLOAD_STATE.PAYLOAD_STATE_BOTH;
        if (isContested) escortCapHint.SetText("CONTESTED");
        else escortCapHint.Text = "";
        ShowSpeed(ship, isContested);
    }

    /// <summary>Time that was won by a checkpoint lights up.</summary>
    void ShowTime(int frames)
    {
        escortTime.Text = FrameToTime(frames);
        if (frames > lastEscortTime)
        {
            escortTimeAddFxAnim.Active = true;
            if (escortTimeAddFxAnim.Get<Widget>() is { } light) light.Alpha = 1;
            TweenAlpha.Begin(escortTimeAddFxAnim, 1.5f, 0, Easing.EaseIn).OnFinished = () => escortTimeAddFxAnim.Active = false;
        }
        lastEscortTime = frames;
    }

    void ShowWay(float done)
    {
        done = Math.Clamp(done, 0, 1);
        escortPbFront.FillAmount = done;
        MoveTo(escortShip, done);
        if (!midWarning && done < midPointLerp && done > 0.9f * midPointLerp)
        {
            Pulse(escortMidIcon);
            midWarning = true;
        }
        else if (midWarning && done > midPointLerp)
        {
            Rest(escortMidIcon, SideColor(TEAM_TYPE.TEAM_1));
            midWarning = false;
        }
        if (endWarning || done is <= 0.9f or >= 1) return;
        Pulse(escortEndIcon);
        endWarning = true;
    }

    void ShowSpeed(PhysicsPayloadObj ship, bool isContested)
    {
        var isRollingBack = ship is { vel: < 0, m_curProgress: > 0 };
        escortBackSpeed.Active = isRollingBack;
        escortSpeed.Active = !isRollingBack && ship.team1Count > 0;
        if (!escortSpeed.Active) return;
        for (var i = 0; i < escortSpeeds.Count; i++) escortSpeeds[i].Active = !isContested && i < ship.team1Count;
        escortSpeedNum.Text = BasePanel.Digits(ship.team1Count);
        escortSpeedGrid.Reposition();
    }

    public void ShowFinal()
    {
        if (payload is not { } ship || ship.m_curProgress < ship.m_totalProgress) return;
        if (endWarning) Rest(escortEndIcon, SideColor(TEAM_TYPE.TEAM_1));
        endWarning = false;
    }

    public override void HideMoving()
    {
        base.HideMoving();
        escortTimeAnim.Active = escortMission.Object.Active = escortSpeed.Active = escortBackSpeed.Active = false;
        escortCapHint.Text = "";
    }
}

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

    public void Refresh()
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
        else Say(desc, IsAttacker ? "ATTACK OBJECTIVE {0}" : "DEFEND OBJECTIVE {0}", point.curPoint == 0 ? "A" : "B");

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

/// <summary>Two airports, each to be bombarded by the other side.</summary>
public sealed class AirportPanel : ModePanel
{
    public Label airportTime = null!, myAirportHP = null!, otherAirportHP = null!;
    public Sprite myAirportBar = null!, otherAirportBar = null!;
    static readonly NumberTexts shares = new(101, "{0,3}");
    AirportModeObj? airportMode;

    public void Init(AirportModeObj ap, TEAM_TYPE selfTeam) => (airportMode, selfTeamId) = (ap, selfTeam);

    public void Refresh()
    {
        if (airportMode is not { } mode) return;
        airportTime.Text = FrameToTime(mode.GetRemainingFrame());
        var (own, other) = selfTeamId == TEAM_TYPE.TEAM_1 ? (mode.team1Airport, mode.team2Airport) : (mode.team2Airport, mode.team1Airport);
        Show(own, myAirportHP, myAirportBar);
        Show(other, otherAirportHP, otherAirportBar);

        static void Show(AirportObj airport, Label label, Sprite bar)
        {
            var percent = airport.GetAirportHPPercent();
            (label.Text, bar.FillAmount) = (shares[percent], percent / 100f);
        }
    }
}
