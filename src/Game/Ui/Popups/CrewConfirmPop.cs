/*
 * Fills a confirmation popup in the lobby root's second slot; confirming runs the callback and
 * then destroys the popup, while the other ways out only destroy it.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;

namespace Tessarn.Game.Ui.Popups;

/// <summary>Asks before something is done that can't be taken back.</summary>
public sealed class CrewConfirmPop : BasePop
{
    public Label labelTitle = null!, labelContent = null!;
    public EventTrigger btnDisable = null!, btnClose = null!, btnConfirm = null!;
    public Action? callback;

    public void Show(MasterControl mc, string title, string content, Action? cb, bool isLoss = true)
    {
        SetMasterControl(mc, OverPopup);
        callback = cb;
        labelTitle.SetText(title);
        labelContent.SetText(content);
        ShowButton(btnConfirm, isLoss ? "key_danger_n" : "key_amber_n");
        // Reads the field at the press, so a callback assigned after Show is the one that runs;
        // null just closes.
        BtnBindChangeEvent(btnConfirm, () => { callback?.Invoke(); Object.Destroy(); });
        BindWaysOut(btnClose, btnDisable);
        PopAnimation();
    }
}
