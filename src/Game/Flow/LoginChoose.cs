using Tessarn.Engine.Widgets;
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
    public Label guest = null!, tips = null!, loginTxt = null!;
    public SceneObject loginButtons = null!, privacyButton = null!, ageIcon = null!, manualAndPolicy = null!, agree = null!, logout = null!;
    public Sprite normalBtn = null!;
    bool showPrivacyPolicy;

    protected override void Start()
    {
        Outlog.Debug("game channel = " + GameConfig.GetChannelName());
        showPrivacyPolicy = GameConfig.DisplayPrivacy();
        loginButtons.Active = !showPrivacyPolicy;
        foreach (var part in (SceneObject[])[privacyButton, ageIcon, manualAndPolicy, tips.Object]) part.Active = showPrivacyPolicy;
        logout.Active = showPrivacyPolicy && GameConfig.GAME_CHANNEL == GameChannel.TAPTAP;
        if (showPrivacyPolicy)
        {
            loginTxt.SetText("登 录");
            GameCore.Instance.SetPrivacyPolicy(TessarnFileMgr.Instance.LoadPrivacy());
        }
        guest.SetText("{0} Login", TextTool.Instance.LanguageForUI("Device"));
    }

    protected override void Step()
    {
        if (!showPrivacyPolicy) return;
        normalBtn.Grey = IsQuick() || !GameCore.Instance.agreement;
        agree.Active = GameCore.Instance.agreement;
    }

    public override void procTouchUp(SceneObject n)
    {
        Outlog.Debug("n.name = " + n.Name);
        switch (n.Name)
        {
            case "Normal" when !IsQuick(): ClickLoginBtn(); break;
            case "Guest":
                GameCore.Instance.loginInfo = LoginInfo.CreateAccount(LoginInfo.GUSET);
                GameCore.Instance.ToStart();
                break;
            case "Logout":
                NativeMgr.Instance.LogOut();
                TipTools.ShowDailog("提示", "成功退出当前账号，请重新登录", true, null, null, static () => { });
                break;
            case "Confirm": GameCore.Instance.SwitchPrivacyPolicy(); break;
            case "Policy": GameMain.ShowPrivacy(); break;
            case "Manual": GameMain.ShowAgreement(); break;
        }
    }

    public static bool IsQuick() => GameConfig.GAME_CHANNEL == GameChannel.YJ;

    public void ClickLoginBtn()
    {
        foreach (var part in (SceneObject[])[manualAndPolicy, logout, normalBtn.Object]) part.Active = false;
        GameCore.Instance.FirstStart();
    }
}
