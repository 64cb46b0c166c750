using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Controls;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Flow;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Game.Battle.Hud;

/// <summary>How a battle opens, and how the player is talked to: an officer who waits for an answer or the deed, and the task at hand.</summary>
partial class BatUISource
{
    const float GirlAside = 200, TextAside = 300, SlideTime = 0.3f, ReadTime = 4, BelowPanel = -136;
    static readonly Color TaskColor = Color.FromRgb(0x28f6ff);

    public GameStartUI startUI = null!;
    /// <summary>Holds what the officer says and the task.</summary>
    public Transform guideTop = null!;
    public SceneObject guideTopBorder = null!, guideTextGirl = null!, guideTextDrop = null!, reloadMask = null!;
    public Label guideTopText = null!, guideTopIconText = null!, guideTopSideText = null!;
    public Widget guideMissionTip = null!;
    public Label guideMissionText = null!, guideSuccess = null!;
    public Sprite guideMissionPb = null!;
    /// <summary>Frames around what the officer speaks of; they come with the words.</summary>
    public Widget targetMask = null!, captureMask = null!, battleLevelMask = null!, battleLevelExpMask = null!;

    Action? guideCallback;
    bool allowGuideTouch, nextChangeText;
    /// <summary>What comes up with the officer's words.</summary>
    SceneObject? lastShowTopIcon;

    public void PlayStart(GAME_MODE mode, MapInfo map, Action<bool> aim) => startUI.PlayStart(mode, map.name, GameBattle.selfTeamId, this, aim);
    public void PlayReplayStart(GAME_MODE mode, MapInfo map) => startUI.PlayReplayStart(mode, map.name, GameBattle.selfTeamId);

    public IBattleGuide? CreateGuide(GameBattle battle) => new BattleGuide(pc, this, battle);

    /// <param name="isChange">The panel stands already: only its words change.</param>
    /// <param name="keepsPanel">More is to be said after the answer.</param>
    /// <param name="iconName">A picture of the panel that stands beside the words.</param>
    /// <param name="deed">An answer too, once the words have stood long enough to be read.</param>
    public void ShowTopGuideText(string text, string answer, Action answered,
        bool isChange = false, bool keepsPanel = false, float delay = 1, string? iconName = null, Func<bool>? deed = null)
    {
        var step = ++BattleGuide.guideStep;
        if (GameCore.Instance.pd is { } player) TalkingDataReport.Instance.PlayerGuideRecord(player.id, player.name, player.level, step);
        (allowGuideTouch, nextChangeText, guideCallback) = (false, keepsPanel, answered);
        if (lastShowTopIcon != null) lastShowTopIcon.Active = false;
        lastShowTopIcon = iconName == null ? null : guideTextDrop.Transform.Child<SceneObject>(iconName);
        (guideTopText.Text, guideTopIconText.Text) = ("", "");
        (lastShowTopIcon == null ? guideTopText : guideTopIconText).SetText(text);
        guideTopSideText.SetText(answer);
        guideTopText.Object.Active = guideTopIconText.Object.Active = false;
        guideTopSideText.Alpha = 0;
        if (!isChange) guideTopBorder.Active = false;
        var words = Restart(isChange ? Reveal() : SlideIn(delay), "prompt");
        if (deed != null) Run(AwaitDeed(deed, words), "prompt");
    }

    IEnumerator<Wait> SlideIn(float delay)
    {
        yield return Wait.Seconds(delay);
        guideTopBorder.Active = true;
        guideTextGirl.Active = guideTextDrop.Active = false;
        yield return Wait.Seconds(SlideTime);
        AudioTools.Instance.PlaySE("GuideFrame");
        Enter(guideTextGirl, GirlAside);
        yield return Wait.Seconds(SlideTime);
        Enter(guideTextDrop, TextAside);
        yield return Wait.Seconds(SlideTime);
        yield return Wait.Until(Run(Reveal()));

        static void Enter(SceneObject part, float aside)
        {
            part.Active = true;
            // A slide that was cut short has left it on its way.
            var place = part.Get<TweenPosition>() is { IsPlaying: true } slide ? slide.To : part.Transform.LocalPosition;
            part.Transform.LocalPosition = place - new Vector3(aside, 0, 0);
            TweenPosition.Begin(part, SlideTime, place, Easing.EaseInOut);
        }
    }

    IEnumerator<Wait> Reveal()
    {
        guideTopText.Object.Active = guideTopIconText.Object.Active = true;
        if (lastShowTopIcon != null) lastShowTopIcon.Active = true;
        foreach (var mask in new[] { targetMask, captureMask, battleLevelMask, battleLevelExpMask }) if (mask.Object.Active) mask.Alpha = 1;
        yield return Wait.FrameEnd;
        guideTopSideText.Alpha = 1;
        allowGuideTouch = true;
        yield return Wait.Seconds(ReadTime);
    }

    IEnumerator<Wait> AwaitDeed(Func<bool> deed, Sequence words)
    {
        yield return Wait.Until(deed);
        yield return Wait.Until(words);
        ResetTopGuideBorder();
    }

    /// <summary>The player has answered.</summary>
    void ResetTopGuideBorder()
    {
        if (!allowGuideTouch) return;
        allowGuideTouch = false;
        guideTopBorder.Active = nextChangeText;
        guideCallback?.Invoke();
    }

    /// <param name="task">Null for none.</param>
    public void SetGuideMissionTip(string? task, float delay = 0, bool showPb = false)
    {
        guideSuccess.Object.Active = false;
        guideMissionTip.Transform.LocalScale = Vector3.Zero;
        (guideMissionPb.Object.Active, guideMissionPb.FillAmount) = (showPb, 0);
        if (task == null)
        {
            TweenScale.Begin(guideMissionTip.Object, 0, Vector3.Zero);
            return;
        }
        AudioTools.Instance.PlaySE("GuideMission");
        guideMissionText.SetText(task);
        (guideMissionText.Color, guideMissionText.Transform.LocalScale) = (TaskColor, Vector3.Zero);
        guideMissionTip.Transform.LocalScale = new(0, 1, 0);
        TweenScale.Begin(guideMissionTip.Object, 0.3f, Vector3.One).Delay = delay;
        TweenScale.Begin(guideMissionText.Object, 0.3f, Vector3.One, Easing.BounceIn).Delay = delay + 0.2f;
    }

    public void FinishMissionTip()
    {
        guideMissionPb.Object.Active = false;
        AudioTools.Instance.PlaySE("GuideSuccess");
        guideMissionTip.Transform.LocalScale = Vector3.One;
        guideMissionText.Text = "";
        guideSuccess.SetText("Success");
        guideSuccess.Object.Active = true;
        var shrink = TweenScale.Begin(guideMissionTip.Object, 0.1f, Vector3.Zero);
        (shrink.Delay, shrink.OnFinished) = (1.5f, () => guideSuccess.Object.Active = false);
    }

    public void ShowReloadMask()
    {
        reloadMask.Active = true;
        Run(PlayerController.ShowPrompt(reloadMask.Transform, "Reloading..."));
    }

    public void HideMaskReload() => reloadMask.Active = false;

    public void SetGuideMode()
    {
        if (scoreBtn != null) scoreBtn.Active = false;
        ShowTop(false);
    }

    public void DisGuideMode() => ShowTop(true);

    /// <summary>Without the battle's panel the top belongs to the lesson.</summary>
    void ShowTop(bool shown)
    {
        topModeTrans.Object.Active = itemKillScore.Active = shown;
        guideTop.LocalPosition = new(0, shown ? BelowPanel : 0, 0);
    }
}
