using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Account;

/// <summary>Asks for the first time whether the account may go.</summary>
public sealed class SetDelConfirmPop : BasePop
{
    public Label labelTitle = null!, labelContent = null!;
    public EventTrigger btnDisable = null!, btnClose = null!, btnConfirm = null!, btnCancel = null!;

    protected override string GetChildPoolName() => "SetDelConfirmPop";

    public void Show(MasterControl mc, string title, string content, Action? cb)
    {
        SetMasterControl(mc, 2);
        labelTitle.SetText(title);
        labelContent.SetText(content);
        btnConfirm.Child<Label>("LabelBN").SetText("Confirm");
        btnCancel.Child<Label>("LabelBN").SetText("Cancel");
        BtnBindChangeEvent(btnConfirm, () =>
        {
            (Open("PopSetDelVerify") as SetDelVerifyPop)?.Show(mc, "DELETE_ACCOUNT", "DELETE_ACCOUNT_DESC2", cb);
            Object.Destroy();
        }, "ClickBtn");
        BtnBindChangeEvent(btnCancel, Object.Destroy, "ClickBtn");
        BtnBindChangeEvent(btnClose, Object.Destroy, "ClickBtn");
        WidgetBindHideSelf(btnDisable, Object);
        PopAnimation();
    }
}

/// <summary>Lets go only of an account whose captain types the word.</summary>
public sealed class SetDelVerifyPop : BasePop
{
    const string Word = "DELETE";

    public Label labelTitle = null!, labelContent = null!, labelWarn = null!;
    public EventTrigger btnDisable = null!, btnClose = null!, btnConfirm = null!, btnCancel = null!;
    /// <summary>The fields that take the word, in order.</summary>
    public Transform layout = null!;

    protected override string GetChildPoolName() => "SetDelVerifyPop";

    public void Show(MasterControl mc, string title, string content, Action? cb)
    {
        SetMasterControl(mc, 2);
        labelTitle.SetText(title);
        labelContent.SetText(content);
        labelWarn.Text = "";
        btnConfirm.Child<Label>("LabelBN").SetText("Confirm");
        btnCancel.Child<Label>("LabelBN").SetText("Cancel");
        foreach (var field in layout.Object.AllBelow<TextInput>()) field.onChange.Add(() => labelWarn.Text = "");
        BtnBindChangeEvent(btnConfirm, () =>
        {
            if (!CheckIsVerify()) { labelWarn.SetText("INPUT_ERROR"); return; }
            cb?.Invoke();
            Object.Destroy();
        }, "ClickBtn");
        BtnBindChangeEvent(btnCancel, Object.Destroy, "ClickBtn");
        BtnBindChangeEvent(btnClose, Object.Destroy, "ClickBtn");
        WidgetBindHideSelf(btnDisable, Object);
        PopAnimation();
    }

    public bool CheckIsVerify() => string.Concat(layout.Object.AllBelow<TextInput>().Select(static field => field.Value)).ToUpperInvariant() == Word;
}
