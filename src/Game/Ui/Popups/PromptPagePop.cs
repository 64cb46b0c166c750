using Tessarn.Engine.Input;
using Tessarn.Game.Platform;

namespace Tessarn.Game.Ui.Popups;

/// <summary>Asks for consent at the first start. No lobby, no texts and no dialogs are there yet.</summary>
public sealed class PromptPagePop : BasePop
{
    public EventTrigger btnAgreement = null!, btnPrivacy = null!, btnCancel = null!, btnConfirm = null!;

    /// <param name="initGame">Not run here: the game starts once the machine's own questions are answered.</param>
    public void Show(Action showAgreement, Action showPrivacy, Action initGame)
    {
        BtnBindEvent(btnAgreement, showAgreement);
        BtnBindEvent(btnPrivacy, showPrivacy);
        BtnBindChangeEvent(btnCancel, Stage.Platform.Quit);
        BtnBindChangeEvent(btnConfirm, () =>
        {
            Object.Destroy();
            NativeMgr.Instance.CheckPermission();
        });
    }
}
