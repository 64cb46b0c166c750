using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Dialogs;

namespace Tessarn.Game.Lobby.Account;

// The first page: what is switched at once, the language, and who is signed in.
public sealed partial class SetPop
{
    const int WeChat = LoginInfo.WECHAT, Facebook = LoginInfo.FACEBOOK;
    public const string CHAT_LOGIN_PIC = "wechat_login_n", FB_LOGIN_PIC = "facebook_login_n", CHAT_LOGGED_PIC = "wechat_logout_n",
        FB_LOGGED_PIC = "wechat_logout_n";
    /// <summary>Between the two sign-in buttons; one alone stands in the middle.</summary>
    const float SocialPitch = 316;

    static AudioTools Audio => AudioTools.Instance;

    void BindSwitches()
    {
        Switch(btnMusic, "Music", "On", "Off", Audio.BmgOn, static isOn => { if (isOn) Audio.OpenBgm(); else Audio.CloseBgm(); });
        Switch(btnSFX, "Sound effects", "On", "Off", Audio.SeOn, static isOn => { if (isOn) Audio.OpenSe(); else Audio.CloseSe(); });
        Switch(btnServer, "Matchmaking", "Local", "Global", Owner.CheckIsLocal, isLocal =>
        {
            Owner.SetMatchRegion(isLocal ? GameConfig.MATCH_LOCAL : GameConfig.MATCH_GLOBAL);
            ShowLabelWarn(isLocal ? "GLOBAL_MATCH_OFF" : "GLOBAL_MATCH_ON");
        });
        Switch(btnFrame, FontDB.SET_FRAME, FontDB.SET_FRAME_H, FontDB.SET_FRAME_M, static () => Files.LoadRealFPS() != GameConfig.MEDIUM_FPS, isHigh =>
        {
            Files.SaveRealFPS(isHigh ? GameConfig.HIGH_FPS : GameConfig.MEDIUM_FPS);
            Stage.Platform.FrameRate = GameConfig.REAL_FRAME = Files.LoadRealFPS();
        });
        if (Owner.statistic.arena >= 1) return;
        DisableSprite(btnServer.Transform, false);
        btnServer.Object.Get<BoxCollider>()!.Enabled = false;
    }

    static void Switch(TwoWaySwitch button, string name, string first, string second, Func<bool> isFirst, Action<bool> choose)
    {
        button.labelDesc.SetText(name);
        button.labelOn.SetText(first);
        button.labelOff.SetText(second);
        button.Show(isFirst, choose);
    }

    public void AskChangeLanguage(string key, string value)
    {
        if (key != Texts.currentLanguage) TipTools.Ask(FontDB.WARNING_TITLE, "CHANGE LANGUAGE", Change);

        void Change()
        {
            if (this.IsAlive()) btnLanguage.Child<Label>("LabelBN").Text = value;
            Texts.SetLanguage(key);
            Files.SaveChangeLanguage(true);
            GameCore.Instance.ReStart();
        }
    }

    /// <summary>Name and sign-in may change in windows over this one, and in others beside the game.</summary>
    IEnumerator<Wait> CheckAccountBindRefesh()
    {
        while (true)
        {
            RefreshAccountBind();
            yield return Wait.Seconds(0.5f);
        }
    }

    public void RefreshAccountBind()
    {
        labelPlayer.Text = Owner.name;
        spriteRegion.SpriteName = GameConfig.FlagUIFilter("Flag", Owner.region);
        if (!GameConfig.HasSocialAccounts()) HideLoginBind();
        else if (Owner.social is { socialType: (WeChat or Facebook) and var type }) ShowSignedIn(type);
        else SetDefaultBtn();
        DisableWechatForGooglePlay();
    }

    public void HideLoginBind()
    {
        labelBindDesc.Text = "";
        btnChat.Object.Active = btnFB.Object.Active = false;
    }

    void ShowSignedIn(int type)
    {
        labelBindDesc.SetText("Logged in to {0}", Texts.LanguageForUI(type == WeChat ? "WeChat" : "Facebook"));
        btnChat.Object.Active = type == WeChat;
        btnFB.Object.Active = type == Facebook;
        ShowSocial(type == WeChat ? btnChat : btnFB, type == WeChat ? CHAT_LOGGED_PIC : FB_LOGGED_PIC, 0, "Log out");
    }

    public void SetDefaultBtn()
    {
        labelBindDesc.Text = "";
        btnChat.Object.Active = btnFB.Object.Active = true;
        var isAlone = GameConfig.GAME_CHANNEL == GameChannel.GOOGLEPLAY;
        ShowSocial(btnChat, CHAT_LOGIN_PIC, -SocialPitch / 2, "{0} Login", Texts.LanguageForUI("WeChat"));
        ShowSocial(btnFB, FB_LOGIN_PIC, isAlone ? 0 : SocialPitch / 2, "{0} Login", Texts.LanguageForUI("Facebook"));
    }

    static void ShowSocial(EventTrigger button, string picture, float x, string caption, params object[] values)
    {
        var sprite = button.Object.Get<Sprite>()!;
        // One that is held keeps its pressed face.
        if (sprite.SpriteName != picture.Replace("_n", "_p", StringComparison.Ordinal)) sprite.SpriteName = picture;
        button.Transform.LocalPosition = button.Transform.LocalPosition with { X = x };
        button.Child<Label>("LabelBN").SetText(caption, values);
    }

    /// <summary>Its shop has no WeChat.</summary>
    public void DisableWechatForGooglePlay()
    {
        if (GameConfig.GAME_CHANNEL != GameChannel.GOOGLEPLAY) return;
        btnChat.Object.Active = false;
        if (Owner.social is { socialType: WeChat }) labelBindDesc.Text = "";
    }

    static void SignInOrOut(int type)
    {
        if (GameCore.Instance.HasSocial()) GameCore.Instance.Logout();
        else SocialAccount.Instance.BindSocial(type, null);
    }
}
