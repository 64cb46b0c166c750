using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Controls;

/// <summary>The player's hands on the ship: steering, weapons and view.</summary>
public sealed class PlayerController : ButtonInterface, IBattleControls
{
    const string touchName = "DragTouch";

    /// <summary>The panels of the two ways to steer: four keys, and a wheel.</summary>
    public SceneObject arrowGo = null!, helmGo = null!;
    public FireBtn firstSkillBtn = null!, secondSkillBtn = null!, thirdSkillBtn = null!;
    public SubGunPower sgb = null!;
    public SceneObject itemOxygen = null!;
    public Sprite oxygenFore = null!;
    /// <summary>Where a drag turns the view.</summary>
    public Widget dragTouch = null!;
    public SceneObject touchHintTip = null!, dragHintTip = null!;
    public Sprite touchLeftTip = null!, touchRightTip = null!;
    Steering steering = null!;
    ViewShipObj? ship;
    float sumDrag;
    bool anyTouchHint, hasFixedView;
    string selectOrderName = "";

    /// <summary>
    /// Nobody steers, and the mouse clicks: before the first look at the sea, while a window waits for an answer, when the result is
    /// told, and in recordings. The session sets it; for its windows the interface has <see cref="hasWindow"/>.
    /// </summary>
    public bool pause { get => field || hasWindow; set; } = true;
    /// <summary>A window of the interface waits for an answer.</summary>
    public bool hasWindow;

    protected override void Wake()
    {
        var file = TessarnFileMgr.Instance;
        if (GameCore.Instance.pd is { IsNewcomer: true } && file.LoadRudder() != 0) file.SaveRudder(0);
        var hasWheel = file.LoadRudder() != 0;
        (helmGo.Active, arrowGo.Active) = (hasWheel, !hasWheel);
        steering = hasWheel ? new HelmController(helmGo.Transform, dragHintTip) : new ArrowController(arrowGo.Transform);
    }

    public void Init(IBattleView view, PhysicsShipObj ownShip)
    {
        if (view is not ViewWorld world || ownShip.viewObj is not ViewShipObj seen) return;
        ship = seen;
        Reset();
        foreach (var (button, skill) in Buttons)
        {
            button.Object.Active = skill != "";
            if (skill == "") continue;
            var isSubGun = skill == ShipDB.SKILL_SUB;
            if (isSubGun) sgb.StandOver(button);
            button.Init(skill, used => { if (!pause) world.DealSkillEvent(used); }, isSubGun ? world.DealStopSkillEvent : null);
        }
        sgb.Object.Active = ownShip.HasSkill(ShipDB.SKILL_SUB);
        itemOxygen.Active = ownShip.CheckHasDiveSkill();
    }

    IEnumerable<(FireBtn Button, string Skill)> Buttons => ship?.phyShip.property.basePro.weapon is not { } weapon ? [] :
    [
        (firstSkillBtn, weapon.first),
        (secondSkillBtn, weapon.second),
        (thirdSkillBtn, weapon.third),
    ];

    public void Reset()
    {
        steering.Reset();
        foreach (var button in new[] { firstSkillBtn, secondSkillBtn, thirdSkillBtn }) button.Reset();
        sumDrag = 0;
    }

    public void SetJoyStickEnable(bool enabled) => Object.Active = enabled;

    public void SetSubGun(PhysicsShipObj ownShip)
    {
        sgb.Reset();
        sgb.SetSubGun((ownShip.viewObj as ViewShipObj)?.SubGun);
        Object.Active = true;
    }

    public void InitArrowSpeed(float speed, float top) => steering.ChangeSpeed(speed, top);
    public void UpdateHelm(float speed, float top) { if (!pause) steering.Update(speed, top); }

    public PB_TN_UserCmd? GetUserCmd(PhysicsShipObj ownShip, float viewAng)
    {
        // A command counts from the bearing 0 by half a turn to either side.
        var angle = MathSP.ClampRadian(viewAng);
        if (angle > MathF.PI) angle -= MathF.Tau;
        return new()
        {
            mode = USERCMD_MODE.USERCMD_MODE_1,
            view_cmd = PlayerViewObject.viewAng2Cmd(angle),
            turn = steering.btnX,
            forward = steering.btnY,
        };
    }

    /// <summary>How far the view turns: a quick drag takes it up to twice as far.</summary>
    public float GetCameraViewMove(float dt)
    {
        if (pause || Camera.Main is not { } camera) return 0;
        // The same way of the hand turns as far in a small window as in a large one.
        const float width = GameConfig.baseRes;
        var way = 2 * sumDrag;
        sumDrag = 0;
        var quick = 1 + MathF.Min(dt > 0 ? MathF.Abs(way / dt) / width : 0, 1);
        var move = quick * Math.Clamp(way / width, -1, 1) * MathSP.GetHorizontalFov(camera) / 45;
        return Math.Clamp(move, -1, 1) * GameConfig.screenOffset;
    }

    /// <summary>Ten times a second: which weapons are ready, and how much air is left.</summary>
    public void ShowWeaponsAndAir()
    {
        if (ship == null) return;
        foreach (var (button, skill) in Buttons)
        {
            if (skill == ShipDB.SKILL_DIVE) button.RefreshDiveSkillBtnStatus(ship.currentDiveStatus);
            else if (skill != "") button.RefreshSkillBtnStatus(ship.CheckSkillCanUse(skill));
        }
        if (ship.phyShip.CheckHasDiveSkill()) oxygenFore.FillAmount = ship.GetOxygenProgress();
    }

    public void CheckSpecialSkillCanHit(string skill, bool canHit)
    {
        foreach (var (button, bound) in Buttons) if (bound == skill) button.fireGuide.Active = canHit;
    }

    public override void procTouchDown(SceneObject n) { if (!pause) steering.KeyDown(n.Name); }
    /// <summary>A key may be let go while a window is open.</summary>
    public override void procTouchUp(SceneObject n) => steering.KeyUp(n.Name);

    public override void procDrag(SceneObject n, Vector2 delta)
    {
        if (pause) return;
        if (n.Name == touchName) sumDrag += hasFixedView ? 0 : delta.X;
        else steering.procDrag(n.Name);
    }

    public override void procDragEnd(SceneObject n) { if (n.Name != touchName) steering.SetAllowDrag(false); }

    public int GetArwState() => steering.GetArwState();
    public int GetHelmDrag() => steering.btnX;

    // What the guided battle shows and hides.

    public void SetConditionGuideMode()
    {
        arrowGo.Active = helmGo.Active = false;
        foreach (var part in new Component[] { firstSkillBtn, secondSkillBtn, thirdSkillBtn, dragTouch }) part.Object.Active = false;
    }

    public void SetFreeGuideMode()
    {
        foreach (var part in new Component[] { firstSkillBtn, secondSkillBtn, dragTouch }) part.Object.Active = true;
        thirdSkillBtn.Object.Active = false;
    }

    public void OpenTouch()
    {
        hasFixedView = false;
        dragTouch.Object.Active = true;
    }

    /// <summary>The mouse fires already, and doesn't turn the view yet.</summary>
    public void FixView()
    {
        hasFixedView = true;
        dragTouch.Object.Active = true;
    }

    public void ShowHelm() => arrowGo.Active = true;

    public void ShowHelmGuid(string hintMsg, string orderName)
    {
        ShowHelm();
        selectOrderName = orderName;
        Run(ShowPrompt(arrowGo.Transform.Child<Transform>(orderName), hintMsg));
    }

    public void DisHelm()
    {
        steering.ResetNotStop();
        arrowGo.Active = false;
        DisHelmGuid();
    }

    /// <summary>Each key has a hand that points at it, and a prompt.</summary>
    Transform? Selected(string part) => selectOrderName == "" ? null : arrowGo.Transform.Child<Transform>(selectOrderName + "/" + part);

    public void ShowHelmGuideHand(string orderName)
    {
        selectOrderName = orderName;
        Selected("ItemHand")?.Object.Active = true;
    }

    public void DisHelmGuideHand() => Selected("ItemHand")?.Object.Active = false;
    public void DisHelmGuid() => Selected("ItemPrompt")?.Object.Active = false;
    public void ShowPromptProgress(float p) => Selected("ItemPrompt")?.Child<ProgressBar>("SpriteFrame/ItemProgress").Value = p;

    public void GuideFirstSkill() => Run(ShowPrompt(firstSkillBtn.Transform, "[F8EF8CFF]Press to Fire[-]"));
    public void GuideSecondSkill() => Run(ShowPrompt(secondSkillBtn.Transform, "[F8EF8CFF]Press to Lanuch[-]"));
    public void CloseFirstSkillGuide() => Run(HidePrompt(firstSkillBtn.Transform));
    public void CloseSecondSkillGuide() => Run(HidePrompt(secondSkillBtn.Transform));
    public void ShowFirstSkillBtnVisible(bool b) => firstSkillBtn.Object.Active = b;
    public void ShowSecondSkillBtnVisible(bool b) => secondSkillBtn.Object.Active = b;

    public void ShowTouchTip(bool isLeft)
    {
        var tip = isLeft ? touchLeftTip : touchRightTip;
        tip.Child<Label>("Label").SetText(isLeft ? "Slide Screen to Left" : "Slide Screen to Right");
        tip.Object.Active = true;
    }

    public void DisTouchTip() => touchLeftTip.Object.Active = touchRightTip.Object.Active = false;

    public void ShowTouchHint()
    {
        if (GameCore.Instance.pd is { IsNewcomer: false } player && GameConfig.guideRound >= player.statistic.win) touchHintTip.Active = true;
        anyTouchHint = true;
    }

    public void DisTouchHint()
    {
        if (anyTouchHint) touchHintTip.Active = false;
        anyTouchHint = false;
    }

    /// <summary>A circle closes on a control, then a line and a text grow out of it.</summary>
    public static IEnumerator<Wait> ShowPrompt(Transform parent, string hint)
    {
        var prompt = parent.Child<Transform>("ItemPrompt");
        parent.Object.Active = prompt.Object.Active = true;
        var frame = prompt.Child<Transform>("SpriteFrame");
        var circle = prompt.Child<Transform>("SpriteCircle");
        var line = prompt.Child<Transform>("SpriteLineV");
        frame.Child<Label>("LabelPrompt").SetText(hint);
        frame.Child<ProgressBar>("ItemProgress").Value = 0;
        frame.LocalScale = new(1, 0, 1);
        circle.LocalScale = new(3, 3, 1);
        line.LocalScale = new(0, 1, 1);
        Grow(circle, Easing.EaseIn);
        yield return Wait.Seconds(0.2f);
        Grow(line, Easing.EaseIn);
        yield return Wait.Seconds(0.3f);
        Grow(frame, Easing.EaseInOut);

        static void Grow(Transform part, Easing easing) => TweenScale.Begin(part.Object, 0.3f, Vector3.One, easing);
    }

    static IEnumerator<Wait> HidePrompt(Transform parent)
    {
        var prompt = parent.Child<Transform>("ItemPrompt");
        var bar = prompt.Child<ProgressBar>("SpriteFrame/ItemProgress");
        for (; bar.Value < 1; bar.Value = MathF.Min(bar.Value + 2.4f * bar.Clock.Delta, 1)) yield return Wait.FrameEnd;
        prompt.Object.Active = false;
    }
}
