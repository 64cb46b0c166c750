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

    public SceneObject? arrowGo, helmGo, touchHintTip, dragHintTip, itemOxygen;
    public FireBtn? firstSkillBtn, secondSkillBtn, thirdSkillBtn;
    public SubGunPower? sgb;
    public Sprite? touchLeftTip, touchRightTip, oxygenFore;
    public Widget? dragTouch;
    HelmController? arrow;
    ViewShipObj? ship;
    float sumDrag;
    bool anyTouchHint, hasFixedView;
    string selectOrderName = "";

    /// <summary>Nobody steers, and the mouse clicks: before the first look at the sea, while a window waits for an answer, when the result is told, and in recordings.</summary>
    public bool pause { get; set; } = true;

    protected override string GetChildPoolName() => "PlayerController";

    protected override void Start()
    {
        var file = TessarnFileMgr.Instance;
        if (GameCore.Instance.pd is { IsNewcomer: true } && file.LoadRudder() != 0) file.SaveRudder(0);
        if (file.LoadRudder() != 0 && helmGo != null)
        {
            helmGo.Active = true;
            if (arrowGo != null) arrowGo.Active = false;
            arrow = new HelmController(helmGo.Transform, dragHintTip, DisHelmPrompt);
        }
        else if (arrowGo != null)
        {
            arrowGo.Active = true;
            arrow = new ArrowController(arrowGo.Transform, DisHelmPrompt);
        }
    }

    public void Init(IBattleView view, PhysicsShipObj ownShip)
    {
        if (view is not ViewWorld world || ownShip.viewObj is not ViewShipObj seen) return;
        ship = seen;
        Reset();
        foreach (var (button, skill) in Buttons)
        {
            button.Object.Active = skill != "";
            if (skill == ShipDB.SKILL_SUB) sgb?.StandOver(button);
            if (skill != "") button.Init(skill, used => { if (!pause) world.DealSkillEvent(used); }, skill == ShipDB.SKILL_SUB ? world.DealStopSkillEvent : null);
        }
        if (sgb != null) sgb.Object.Active = ownShip.HasSkill(ShipDB.SKILL_SUB);
        if (itemOxygen != null) itemOxygen.Active = ownShip.CheckHasDiveSkill();
    }

    IEnumerable<(FireBtn Button, string Skill)> Buttons
    {
        get
        {
            if (ship?.phyShip.property.basePro.weapon is not { } weapon) yield break;
            if (firstSkillBtn != null) yield return (firstSkillBtn, weapon.first);
            if (secondSkillBtn != null) yield return (secondSkillBtn, weapon.second);
            if (thirdSkillBtn != null) yield return (thirdSkillBtn, weapon.third);
        }
    }

    public void Reset()
    {
        arrow?.Reset();
        foreach (var button in new[] { firstSkillBtn, secondSkillBtn, thirdSkillBtn }) button?.Reset();
        sumDrag = 0;
    }

    public void Stop() => arrow?.Reset();
    public void SetJoyStickEnable(bool enabled) => Object.Active = enabled;

    public void SetSubGun(PhysicsShipObj ownShip)
    {
        sgb?.Reset();
        sgb?.SetSubGun((ownShip.viewObj as ViewShipObj)?.SubGun);
        Object.Active = true;
    }

    public void InitArrowSpeed(float speed, float top) => arrow?.ChangeSpeed(speed, top);
    public void UpdateHelm(float speed, float top) { if (!pause) arrow?.Update(speed, top); }

    public PB_TN_UserCmd? GetUserCmd(PhysicsShipObj ownShip, float viewAng)
    {
        var angle = MathSP.ClampRadian(viewAng);
        if (angle > MathF.PI) angle -= MathSP.PI_2;
        return new() { view_cmd = PlayerViewObject.viewAng2Cmd(angle), mode = USERCMD_MODE.USERCMD_MODE_1, turn = arrow?.btnX ?? 0, forward = arrow?.btnY ?? 0 };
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
    public void UpdateSpeedFillAmount()
    {
        if (ship == null) return;
        foreach (var (button, skill) in Buttons)
        {
            if (skill == ShipDB.SKILL_DIVE) button.RefreshDiveSkillBtnStatus(ship.currentDiveStatus);
            else if (skill != "") button.RefreshSkillBtnStatus(ship.CheckSkillCanUse(skill));
        }
        if (oxygenFore != null && ship.phyShip.CheckHasDiveSkill()) oxygenFore.FillAmount = ship.GetOxygenProgress();
    }

    public void CheckSpecialSkillCanHit(string skill, bool canHit)
    {
        foreach (var (button, bound) in Buttons)
            if (bound == skill && button.Transform.Find("fireGuide")?.Object is { } hint) hint.Active = canHit;
    }

    public override void procTouchDown(SceneObject n) { if (!pause) arrow?.KeyDown(n.Name); }
    /// <summary>A key may be let go while a window is open.</summary>
    public override void procTouchUp(SceneObject n) => arrow?.KeyUp(n.Name);

    public override void procDrag(SceneObject n, Vector2 delta)
    {
        if (pause) return;
        if (n.Name == touchName) sumDrag += hasFixedView ? 0 : delta.X;
        else arrow?.procDrag(n.Name, delta);
    }

    public override void procDragEnd(SceneObject n) { if (n.Name != touchName) arrow?.SetAllowDrag(false); }

    public int GetArwState() => arrow?.GetArwState() ?? 0;
    public int GetHelmDrag() => arrow?.btnX ?? 0;

    // What the guided battle shows and hides.

    static void Show(Component? part, bool shown) { if (part.IsAlive()) part.Object.Active = shown; }
    static void Show(SceneObject? part, bool shown) { if (part.IsAlive()) part.Active = shown; }

    public void SetConditionGuideMode()
    {
        Show(arrowGo, false);
        Show(helmGo, false);
        foreach (var part in new Component?[] { firstSkillBtn, secondSkillBtn, thirdSkillBtn, dragTouch }) Show(part, false);
    }

    public void SetFreeGuideMode()
    {
        foreach (var part in new Component?[] { firstSkillBtn, secondSkillBtn, dragTouch }) Show(part, true);
        Show(thirdSkillBtn, false);
    }

    public void OpenTouch()
    {
        hasFixedView = false;
        Show(dragTouch, true);
    }

    /// <summary>The mouse fires already, and doesn't turn the view yet.</summary>
    public void FixView()
    {
        hasFixedView = true;
        Show(dragTouch, true);
    }

    public void ShowHelm() => Show(arrowGo, true);

    public void ShowHelmGuid(string hintMsg, string orderName)
    {
        Show(arrowGo, true);
        selectOrderName = orderName;
        if (hintMsg != "" && arrowGo?.Transform.Find(orderName) is { } key) Run(ShowPrompt(key, hintMsg));
    }

    public void DisHelm()
    {
        arrow?.ResetNotStop();
        Show(arrowGo, false);
        DisHelmGuid();
    }

    Transform? Selected(string child) => selectOrderName == "" ? null : arrowGo?.Transform.Find(selectOrderName + "/" + child);

    public void ShowHelmGuideHand(string orderName)
    {
        selectOrderName = orderName;
        Show(Selected("ItemHand")?.Object, true);
    }

    public void DisHelmGuideHand() => Show(Selected("ItemHand")?.Object, false);
    public void DisHelmGuid() => Show(Selected("ItemPrompt")?.Object, false);
    public void ShowPromptProgress(float p) => Selected("ItemPrompt")?.Child<ProgressBar>("SpriteFrame/ItemProgress").Value = p;

    public void GuideFirstSkill() { if (firstSkillBtn != null) Run(ShowPrompt(firstSkillBtn.Transform, "[F8EF8CFF]Press to Fire[-]")); }
    public void GuideSecondSkill() { if (secondSkillBtn != null) Run(ShowPrompt(secondSkillBtn.Transform, "[F8EF8CFF]Press to Lanuch[-]")); }
    public void CloseFirstSkillGuide() { if (firstSkillBtn != null) Run(HidePrompt(firstSkillBtn.Transform)); }
    public void CloseSecondSkillGuide() { if (secondSkillBtn != null) Run(HidePrompt(secondSkillBtn.Transform)); }
    public void ShowFirstSkillBtnVisible(bool b) => Show(firstSkillBtn, b);
    public void ShowSecondSkillBtnVisible(bool b) => Show(secondSkillBtn, b);

    public void ShowTouchTip(bool isLeft)
    {
        var tip = isLeft ? touchLeftTip : touchRightTip;
        tip?.Transform.Child<Label>("Label").SetText(isLeft ? "Slide Screen to Left" : "Slide Screen to Right");
        Show(tip, true);
    }

    public void DisTouchTip()
    {
        Show(touchLeftTip, false);
        Show(touchRightTip, false);
    }

    public void ShowTouchHint()
    {
        if (GameCore.Instance.pd is { IsNewcomer: false } player && GameConfig.guideRound >= player.statistic.win) Show(touchHintTip, true);
        anyTouchHint = true;
    }

    public void DisTouchHint()
    {
        if (anyTouchHint) Show(touchHintTip, false);
        anyTouchHint = false;
    }

    void DisHelmPrompt()
    {
        if (arrowGo?.Transform.Find("SpriteGuide") is { Object.IsActive: true } guide && guide.Find("SpritePrompt")?.Object.IsActive == true) Run(HidePrompt(guide));
    }

    /// <summary>A circle closes on a control, then a line and a text grow out of it.</summary>
    public static IEnumerator<Wait> ShowPrompt(Transform parent, string hint)
    {
        parent.Object.Active = true;
        if (parent.Find("ItemPrompt") is not { } prompt) yield break;
        prompt.Object.Active = true;
        var (frame, circle, line) = (prompt.Child<Transform>("SpriteFrame"), prompt.Child<Transform>("SpriteCircle"), prompt.Child<Transform>("SpriteLineV"));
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
        if (parent.Find("ItemPrompt") is not { } prompt) yield break;
        var bar = prompt.Child<ProgressBar>("SpriteFrame/ItemProgress");
        for (; bar.Value < 1; bar.Value = MathF.Min(bar.Value + 2.4f * bar.Clock.Delta, 1)) yield return Wait.FrameEnd;
        prompt.Object.Active = false;
    }
}
