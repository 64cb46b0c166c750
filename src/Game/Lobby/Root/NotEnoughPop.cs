using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Root;

/// <summary>Says that gems (3) or gold (4) are short and offers to make up for it.</summary>
public sealed class NotEnoughPop : BasePop
{
    const int Gems = 3;

    public Label labelTitle = null!, labelContent = null!, labelPrice = null!;
    public EventTrigger btnConfirm = null!, btnClose = null!, btnDisable = null!;
    public SceneObject price = null!;

    protected override string GetChildPoolName() => "NotEnoughPop";

    public void Show(MasterControl mc, int which, int gem, Action? ac)
    {
        SetMasterControl(mc, 3);
        var isGems = which == Gems;
        labelTitle.SetText(isGems ? "Not enough Diamonds" : "Not enough Gold");
        labelContent.SetText(isGems ? "You're out of Diamonds. Visit the Shop and get SOME MORE!" : "Make up the Gold required?");
        price.Active = !isGems;
        if (isGems) btnConfirm.Child<Label>("LabelBN").SetText("Go to Shop");
        else labelPrice.Text = AutoAddComma(gem);
        BtnBindChangeEvent(btnConfirm, () => Confirm(isGems, gem, ac), "ClickBtn");
        BtnBindChangeEvent(btnClose, Object.Destroy, "ClickBtn");
        WidgetBindHideSelf(btnDisable, Object);
        PopAnimation();
    }

    void Confirm(bool isGems, int gem, Action? ac)
    {
        if (isGems)
        {
            masterControl!.activeOP.OrNull()?.Destroy();
            masterControl.activeSP.OrNull()?.Destroy();
        }
        else if (masterControl!.player is { } player && player.gem < gem) ShowNotEnough(Gems, 0, null);
        else ac?.Invoke();
        Object.Destroy();
    }
}
