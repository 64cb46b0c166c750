using Tessarn.Engine.Widgets;
using Tessarn.Game.Platform;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Dialogs;

namespace Tessarn.Game.Flow;

/// <summary>The developers' window over the running game.</summary>
public sealed class DebugToolsUI : ButtonInterface
{
    public Sprite autoBattleBtn = null!, autoSendMsgBtn = null!, autoClanBtn = null!, clearBtn = null!, bindWechatBtns = null!;

    protected override void Wake() => Init();

    public void Init() => SetBtnState();

    public void SetBtnState()
    {
        var auto = AutoDebug.Instance;
        Show(autoBattleBtn, auto.IsAutoBattle());
        Show(autoSendMsgBtn, auto.IsAutoMessage());
        Show(autoClanBtn, auto.IsAutoClan());
        Show(clearBtn, LoginInfo.Load() == null);
        Show(bindWechatBtns, GameCore.Instance.HasSocial());

        static void Show(Sprite button, bool isOn) => button.SpriteName = isOn ? "WhiteNBtn_n" : "YellowNBtn_n";
    }

    public override void procTouchUp(SceneObject n)
    {
        switch (n.Name)
        {
            case "AutoBattle": AutoDebug.Instance.SwitchAutoBattle(); break;
            case "AutoSendMsg": AutoDebug.Instance.SwitchAutoMessage(); break;
            case "AutoClanAction": AutoDebug.Instance.SwitchAutoClan(); break;
            case "TestCrash": AutoDebug.Instance.TestCrash(); break;
            case "ToLanServer": SetToLan(); break;
            case "Clear": GameCore.Instance.Logout(); break;
            case "Close": TipTools.DisposeDebugToolsDailog(); break;
        }
        SetBtnState();
    }

    public void SetToLan()
    {
        GameConfig.Init(GameConfigMode.LAN, GameConfig.MAIN_VERSION);
        GameConfig.CreateCheckURL();
        GameCore.Instance.SetStart();
    }
}
