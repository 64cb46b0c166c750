using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Account;

// What the home tab has to say after a login or a battle. It waits until the popup is gone.

/// <summary>News from the servers, with a way to a page.</summary>
public sealed class LoginThirdPartyPop : BasePop
{
    public Label labelTitle = null!, labelDesc = null!;
    public EventTrigger btnDisable = null!, btnClose = null!, btnFB = null!;

    public override void Show(MasterControl mc)
    {
        SetMasterControl(mc, OverTab);
        var notice = Owner.systemNotice!;
        labelTitle.SetText(notice.title);
        labelDesc.SetText(notice.content);
        btnFB.Child<Label>("LabelBN").SetText(notice.confirm);
        BtnBindChangeEvent(btnFB, () =>
        {
            if (!string.IsNullOrEmpty(notice.url)) Stage.Platform.OpenAddress(notice.url);
            Object.Destroy();
        });
        BindWaysOut(btnClose, btnDisable);
        PopAnimation();
    }
}

/// <summary>The account hangs on this device alone.</summary>
public sealed class GCenterPop : BasePop
{
    public Label labelTitle = null!, labelInfo = null!;
    public EventTrigger btnDisable = null!, btnClose = null!, btnAccept = null!;

    public override void Show(MasterControl mc)
    {
        SetMasterControl(mc, OverTab);
        labelTitle.SetText("Lost Account");
        labelInfo.SetText("Save your game by connecting it to Game Center.");
        BtnBindChangeEvent(btnAccept, Object.Destroy);
        BtnBindChangeEvent(btnClose, Object.Destroy);
        PopAnimation();
    }
}

/// <summary>Asks for a word in the shop that sells the game.</summary>
public sealed class EvaluatePop : BasePop
{
    public Label labelTitle = null!, labelInfo = null!;
    public EventTrigger btnDisable = null!, btnClose = null!, btnAccept = null!, btnRefuse = null!;

    public override void Show(MasterControl mc)
    {
        SetMasterControl(mc, OverTab);
        labelTitle.SetText("Review");
        labelInfo.SetText("How\u00A0you\u00A0feel\u00A0about\u00A0this\u00A0game?");
        BtnBindChangeEvent(btnAccept, () =>
        {
            Stage.Platform.OpenAddress(LaunchSettings.Current.ReviewPage);
            Object.Destroy();
        });
        BtnBindChangeEvent(btnRefuse, Object.Destroy);
        BtnBindChangeEvent(btnClose, Object.Destroy);
        PopAnimation();
    }
}
