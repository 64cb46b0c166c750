/*
 * Lays out the sign-in scene in one of two forms, chosen once in Start by whether the edition
 * displays the privacy policy. Without the policy, the buttons for the sign-in services show, and
 * a finished social sign-in goes on to GameCore.ToStart. With it, Step keeps the login button in
 * line with GameCore.agreement, and a press goes through GameCore.FirstStart, which checks the
 * agreement itself.
 */
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Account;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Dialogs;

namespace Tessarn.Game.Flow;

/// <summary>
/// Where a player says how to sign in: after a logout, when a login was refused, and in some editions to agree to the
/// privacy policy first.
/// </summary>
public sealed class LoginChoose : ButtonInterface
{
    public Label guest = null!, wechat = null!, facebook = null!, tips = null!, accept = null!, loginTxt = null!;
    public SceneObject loginButtons = null!, privacyButton = null!, ageIcon = null!, manualAndPolicy = null!, agree = null!, logout = null!;
    public Sprite normalBtn = null!;
    /// <summary>Its number at the service that stands for many shops.</summary>
    const int TencentStore = 32;
    bool showPrivacyPolicy;

    protected override void Start()
    {
        Outlog.Debug("game channel = " + GameConfig.GetChannelName());
        showPrivacyPolicy = GameConfig.DisplayPrivacy();
        loginButtons.Active = !showPrivacyPolicy;
        foreach (var part in (SceneObject[])[privacyButton, ageIcon]) part.Active = showPrivacyPolicy;
        // Under the policy the two forms exclude each other: with pages to open, manualAndPolicy
        // and tips show; without pages, accept takes their place.
        var hasPages = LaunchSettings.Current.pages.Length > 0;
        accept.Object.Active = !hasPages;
        manualAndPolicy.Active = tips.Object.Active = showPrivacyPolicy && hasPages;
        logout.Active = showPrivacyPolicy && (GameConfig.GAME_CHANNEL == GameChannel.TAPTAP || LaunchSettings.Current.edition.shop == TencentStore);
        if (showPrivacyPolicy)
        {
            loginTxt.SetText("登 录");
            GameCore.Instance.SetPrivacyPolicy(TessarnFileMgr.Instance.LoadPrivacy());
        }
        foreach (var (caption, service) in new[] { (guest, "Device"), (wechat, "WeChat"), (facebook, "Facebook") })
            caption.SetText("{0} Login", TextTool.Instance.LanguageForUI(service));
        // The caption's parent is switched, so the whole button goes when the service is not
        // there, not just its text.
        wechat.Transform.Parent!.Object.Active = SocialAccount.Instance.Has(LoginInfo.WECHAT);
        facebook.Transform.Parent!.Object.Active = SocialAccount.Instance.Has(LoginInfo.FACEBOOK);
    }

    /// <summary>
    /// The agreement lives in GameCore and outlasts this scene, so its state is read anew at each
    /// step instead of being kept here.
    /// </summary>
    protected override void Step()
    {
        if (!showPrivacyPolicy) return;
        normalBtn.Grey = !GameCore.Instance.agreement;
        agree.Active = GameCore.Instance.agreement;
    }

    public override void procTouchUp(SceneObject n)
    {
        Outlog.Debug("n.name = " + n.Name);
        switch (n.Name)
        {
            case "Normal": ClickLoginBtn(); break;
            case "Guest":
                GameCore.Instance.loginInfo = LoginInfo.CreateAccount(LoginInfo.GUSET);
                GameCore.Instance.ToStart();
                break;
            case "Wechat": SocialAccount.Instance.BindSocial(LoginInfo.WECHAT, BindCallback); break;
            case "Facebook": SocialAccount.Instance.BindSocial(LoginInfo.FACEBOOK, BindCallback); break;
            case "Logout":
                NativeMgr.Instance.LogOut();
                TipTools.Tell("提示", "成功退出当前账号，请重新登录");
                break;
            case "Confirm": GameCore.Instance.SwitchPrivacyPolicy(); break;
            case "Policy": GameMain.ShowPrivacy(); break;
            case "Manual": GameMain.ShowAgreement(); break;
        }
    }

    /// <summary>
    /// Saving must come before ToStart, which loads the record again in the APPSTORE and GOOGLEPLAY
    /// editions. The needCreate mark stays set until LoginFinish clears it.
    /// </summary>
    static void BindCallback(LoginInfo info)
    {
        info.needCreate = true;
        LoginInfo.Save(info);
        GameCore.Instance.ToStart();
    }

    /// <summary>
    /// Hides the parts first, so they can't be pressed again while the next scene loads. Without an
    /// agreement FirstStart loads LoginChoose anew, and Start lays the parts out again.
    /// </summary>
    public void ClickLoginBtn()
    {
        foreach (var part in (SceneObject[])[manualAndPolicy, logout, normalBtn.Object]) part.Active = false;
        GameCore.Instance.FirstStart();
    }
}
