using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Account;

/// <summary>A captain's new name and home. A newcomer is asked for the first one and can't go on without it.</summary>
public sealed class ChangeNamePop : BasePop
{
    public EventTrigger btnDisable = null!, btnRegion = null!, btnConfirm = null!, btnClose = null!;
    public Label labelTitle = null!, labelPU = null!, labelPC = null!, labelCost = null!, labelContinue = null!;
    public TextInput labelInput = null!;
    public Sprite spriteCost = null!;
    public int cost;
    /// <summary>The field had the focus, and what was typed has not been judged since.</summary>
    public bool isCheck;
    /// <summary>The word filter had something against the name.</summary>
    public bool replaceName;
    public string keys = "", lastInput = "";
    public Action? callback;

    bool IsFirstName => callback != null;

    public override void Show(MasterControl mc, Action? closed)
    {
        SetMasterControl(mc, OverPopup);
        (callback, isCheck) = (closed, false);
        keys = GameConfig.FLAG_FILTER ? "CN" : Owner.region;
        labelInput.Limit = Rules.NameLength;
        labelInput.onFocus.Add(NameInputState);
        labelInput.onSubmit.Add(BtnConfirmEvent);
        InitUI();
        BtnsBindEvent();
        PopAnimation();
        // What a newcomer is called until he says it is no name to fall back on.
        lastInput = IsFirstName ? "" : Owner.name;
        labelInput.Value = "";
    }

    void InitUI()
    {
        btnClose.Object.Active = !IsFirstName;
        var prices = ShipOutsideDB.shipOutside!.renameCost;
        cost = IsFirstName ? 0 : prices[Math.Min(Owner.renameTime, prices.Count - 1)];
        spriteCost.Object.Active = cost != 0;
        if (cost == 0) labelCost.SetText("OK");
        else labelCost.Text = AutoAddComma(cost);
        labelTitle.SetText(IsFirstName ? "NAME_FIRST" : "Change Name");
        labelPU.SetText(IsFirstName ? "NAME_FIRST_FIELD" : "Input your new name:");
        labelPC.SetText("Select your region:");
        ShowRegion();
        btnRegion.Object.Active = labelPC.Object.Active = !GameConfig.FLAG_FILTER && GameConfig.GAME_CONFIG_MODE != GameConfigMode.REVIEW;
        labelInput.IsSelected = true;
        Run(CheckInput());
    }

    void ShowRegion()
    {
        btnRegion.Child<Label>("LabelBN").SetText(ShipOutsideDB.shipOutside!.region.GetValueOrDefault(keys)?.name ?? keys);
        btnRegion.Child<Sprite>("SpriteRegion").SpriteName = keys;
    }

    void BtnsBindEvent()
    {
        if (!IsFirstName) btnDisable.onPress.Add(NativeMgr.Instance.HideInput);
        BtnBindChangeEvent(btnClose, Object.Destroy);
        BtnBindChangeEvent(btnRegion, ChooseRegion);
        BtnBindChangeEvent(btnConfirm, BtnConfirmEvent);
    }

    void ChooseRegion() => Open<SelectRegionPop>("PopSelectRegion")?.Show((region, _) =>
    {
        keys = region;
        ShowRegion();
    }, "Region", keys);

    /// <summary>A press begins a new name; who leaves without one finds the old again.</summary>
    public void NameInputState(SceneObject field, bool selected)
    {
        if (selected) (lastInput, labelInput.Value) = (labelInput.Value, "");
        else if (labelInput.Value.Length == 0) labelInput.Value = lastInput;
        else AndroidRes(labelInput.Value);
    }

    public void AndroidRes(string text) => labelInput.Value = TextTool.Instance.Filter(text, out replaceName).Trim();

    IEnumerator<Wait> CheckInput()
    {
        while (true)
        {
            yield return Wait.FrameEnd;
            if (labelInput.IsSelected)
            {
                // What is typed now hasn't been judged yet.
                if (!isCheck) ShowButton(btnConfirm, "go_n");
                isCheck = true;
            }
            else if (isCheck)
            {
                isCheck = false;
                ShowVerdict();
            }
        }
    }

    bool IsRefused => replaceName || HasShortName();
    public bool HasShortName() => labelInput.Value.Length < Rules.ShortestName;

    void ShowVerdict()
    {
        labelContinue.SetText(HasShortName() ? "Name is too short" : replaceName ? "Name contains illegal characters." : "");
        ShowButton(btnConfirm, IsRefused ? "go_d" : "go_n");
    }

    public void BtnConfirmEvent()
    {
        labelInput.IsSelected = false;
        if (IsRefused)
        {
            Run(AskAgain());
            return;
        }
        var name = labelInput.Value;
        Pay(Currency.Gems, cost, () =>
        {
            if (cost != 0 && name == Owner.name && keys == Owner.region) ProcSameName();
            else RerodeviIO.RenameMsg(IsRenameSuccess, Owner.id, name, keys);
        });
    }

    /// <summary>Once the verdict shows, the next name can be typed.</summary>
    IEnumerator<Wait> AskAgain()
    {
        yield return Wait.FrameEnd;
        labelInput.IsSelected = true;
    }

    public void ProcSameName()
    {
        callback?.Invoke();
        Object.Destroy();
    }

    public void IsRenameSuccess(ChangeNameRes reply)
    {
        if (!reply.success) return;
        Owner.UpdateNameInfo(reply);
        Owner.FinishLesson(GameConfig.GUIDE_CHANGE_NAME);
        if (masterControl.IsAlive())
        {
            masterControl.topInfo!.RefreshName();
            masterControl.RefreshNowPanelGemOrGold();
        }
        if (this.IsAlive()) ProcSameName();
    }

    protected override void Back() { if (!IsFirstName) base.Back(); }
}
