using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Root;

/// <summary>Says that gems or gold are short. Gems can make up for gold.</summary>
public sealed class NotEnoughPop : BasePop
{
    const string NOT_ENOUGH_GEM = "not_enough_gem_icon", NOT_ENOUGH_GOLD = "not_enough_gold_icon";

    public EventTrigger btnDisable = null!, btnBg = null!, btnClose = null!, btnGo = null!;
    public Sprite spriteIcon = null!;
    public SceneObject tablePrice = null!;
    public Label labelTitle = null!, labelInfo = null!;
    public Transform texts = null!;

    /// <param name="gem">What the missing gold costs.</param>
    public void Show(MasterControl mc, Currency which, int gem, Action? ac)
    {
        SetMasterControl(mc, OverAll);
        var isGems = which == Currency.Gems;
        spriteIcon.SpriteName = isGems ? NOT_ENOUGH_GEM : NOT_ENOUGH_GOLD;
        labelTitle.SetText(isGems ? "Not enough Diamonds" : "Not enough Gold");
        labelInfo.SetText(isGems ? "You're out of Diamonds. Visit the Shop and get SOME MORE!" : "Make up the Gold required?");
        btnGo.Object.Active = !isGems;
        // Without the button they stand in the middle.
        if (isGems) texts.LocalPosition = new(0, -64, 0);
        else
        {
            tablePrice.Transform.Child<Label>("LabelPrice").Text = AutoAddComma(gem);
            tablePrice.Get<Table>()!.Reposition();
            BtnBindChangeEvent(btnGo, () => MakeUp(gem, ac));
        }
        BindWaysOut(btnClose, btnDisable);
        PopAnimation();
    }

    void MakeUp(int gem, Action? ac)
    {
        if (Owner.gem < gem) ShowNotEnough(Currency.Gems, 0, null);
        else ac?.Invoke();
        Object.Destroy();
    }
}
