using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Tweens;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Game.Battle.Hud;

/// <summary>How a battle opens: the sea's name, what the team is there for, three seconds, and the interface comes up.</summary>
public sealed class GameStartUI : Component
{
    const int delayTime = 3;
    const float Flourish = 0.9f;

    public Label TimeLeft = null!, mapName = null!, startHint = null!;
    public Widget backdrop = null!;
    /// <summary>What fades in.</summary>
    public List<Panel> panels = [];
    Action<bool>? aimset;

    protected override void Wake() => Show(false);

    void Show(bool shown) => TimeLeft.Object.Active = mapName.Object.Active = startHint.Object.Active = backdrop.Object.Active = shown;

    /// <param name="aim">Shows or hides the aim.</param>
    public void PlayStart(GAME_MODE mode, string map, TEAM_TYPE team, BatUISource hud, Action<bool> aim)
    {
        aimset = aim;
        aim(false);
        Open(mode, map, team);
        if (GameCore.Instance.pd is not { } player || ModeTexts.Of(mode, team).Lesson is not { } lesson || player.CheckGuideFinish(lesson.Key))
        {
            ShowPanel();
            return;
        }
        player.FinishLesson(lesson.Key);
        hud.ShowTopGuideText(lesson.Welcome, "I got it.", Hint, keepsPanel: true, delay: 1.5f, deed: OnceRead);

        void Hint() => hud.ShowTopGuideText(lesson.Hint, "I got it.", ShowPanelNoCount, isChange: true, deed: OnceRead);
        // The battle has begun, and whoever doesn't answer needs the interface too.
        static bool OnceRead() => true;
    }

    public void PlayReplayStart(GAME_MODE mode, string map, TEAM_TYPE team)
    {
        Open(mode, map, team);
        ShowPanel();
    }

    void Open(GAME_MODE mode, string map, TEAM_TYPE team)
    {
        foreach (var panel in panels) panel.Alpha = 0;
        mapName.SetText(map);
        startHint.SetText(ModeTexts.Of(mode, team).Aim);
    }

    void ShowPanel()
    {
        Show(true);
        mapName.Alpha = startHint.Alpha = backdrop.Alpha = 1;
        if (GameConfig.GAME_CONFIG_MODE != GameConfigMode.REVIEW) AudioTools.Instance.PlaySE("StartCountDown");
        FadeIn(delayTime);
        NSpringCountDown.Begin(TimeLeft.Transform, delayTime, CountDownEnd);
    }

    void ShowPanelNoCount()
    {
        FadeIn(0);
        CountDownEnd();
    }

    void FadeIn(float delay)
    {
        foreach (var panel in panels) TweenAlpha.Begin(panel.Object, 1, 1, Easing.EaseIn).Delay = delay;
    }

    void CountDownEnd()
    {
        TimeLeft.Object.Active = false;
        After(Flourish, () =>
        {
            aimset?.Invoke(true);
            aimset = null;
            foreach (var part in new[] { mapName.Object, startHint.Object, backdrop.Object })
                TweenAlpha.Begin(part, 0.5f, 0).OnFinished = () => part.Active = false;
        });
    }
}
