using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Account;

/// <summary>Asks before the account goes or changes. Every way but one leads back.</summary>
public abstract class QuestionPop : BasePop
{
    public Label labelTitle = null!;
    public EventTrigger btnDisable = null!, btnClose = null!, btnCancel = null!, btnConfirm = null!;

    protected void Ask(MasterControl mc, string title, string deed, Action confirm)
    {
        SetMasterControl(mc, OverPopup);
        labelTitle.SetText(title);
        btnConfirm.Child<Label>("LabelBN").SetText(deed);
        BtnBindChangeEvent(btnConfirm, confirm);
        BtnBindChangeEvent(btnCancel, Object.Destroy);
        BindWaysOut(btnClose, btnDisable);
        PopAnimation();
    }
}
