using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Tweens;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Hud;

/// <summary>The two switches of the voice chat: who speaks hears too.</summary>
public sealed class AgoraModules : BasePanel
{
    const string BTN_HEAR_ENABLED = "btn_hear_enabled", BTN_HEAR_DISABLE = "btn_hear_disable";
    const string BTN_SPEAK_ENABLED = "btn_speak_enabled", BTN_SPEAK_DISABLE = "btn_speak_disable";

    /// <summary>Seconds of the hint.</summary>
    const float GuideTime = 3, Fading = 0.3f;

    public EventTrigger btnHear = null!, btnSpeak = null!;

    SceneObject Hint => Child<SceneObject>("ItemGuide");
    static TessarnFileMgr Settings => TessarnFileMgr.Instance;

    protected override void Wake()
    {
        if (AgoraSystem.Instance.CanTalk)
        {
            BtnBindEvent(btnHear, () => Press(ToggleHear));
            BtnBindEvent(btnSpeak, () => Press(ToggleSpeak));
            Changed();
        }
        else (btnHear.Object.Active, btnSpeak.Object.Active) = (false, false);
        Hint.Active = false;
    }

    void Press(Action toggle)
    {
        var mayRecord = NativeMgr.Instance.HasPermission();
        Outlog.Debug($"[AgoraModules](BindBtnEvent)->Record {(mayRecord ? "is" : "not")} open");
        if (!mayRecord)
        {
            NativeMgr.Instance.CheckPermission();
            return;
        }
        toggle();
        Changed();
    }

    static void ToggleHear()
    {
        var hears = !Settings.LoadAgoraHear();
        Settings.SaveAgoraHear(hears);
        if (!hears) Settings.SaveAgoraSpeak(false);
    }

    static void ToggleSpeak()
    {
        var speaks = !Settings.LoadAgoraSpeak();
        Settings.SaveAgoraSpeak(speaks);
        if (speaks) Settings.SaveAgoraHear(true);
    }

    void Changed()
    {
        var (hears, speaks) = (Settings.LoadAgoraHear(), Settings.LoadAgoraSpeak());
        btnHear.Object.Get<Sprite>()!.SpriteName = hears ? BTN_HEAR_ENABLED : BTN_HEAR_DISABLE;
        btnSpeak.Object.Get<Sprite>()!.SpriteName = speaks ? BTN_SPEAK_ENABLED : BTN_SPEAK_DISABLE;
        AgoraManager.localHearOrSpeakChange = true;
        GameCore.Instance.battle?.batNet.SendAgoraState(ReadyGameData.Instance.playerId, hears, speaks);
    }

    /// <summary>Tells once that one can talk here.</summary>
    public void ShowItemGuide()
    {
        var isKnown = Settings.LoadAgoraGuide() || Settings.LoadAgoraHear();
        if (isKnown || !AgoraSystem.Instance.CanTalk) return;
        Hint.Active = true;
        Hint.Transform.Child<Label>("LabelDesc").SetText("Click to open Voice chat");
        NSpringAlphaPanel.Begin(Hint.Transform, Fading, 1, 0, GuideTime, NSpringTween.TweenType.Linear);
        Run(Hide());

        IEnumerator<Wait> Hide()
        {
            yield return Wait.Seconds(GuideTime + Fading);
            Hint.Active = false;
            Settings.SaveAgoraGuide(true);
        }
    }
}
