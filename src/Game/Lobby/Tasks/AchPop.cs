using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Tasks;

/// <summary>The player's medals, each with the next thing to do for it.</summary>
public sealed class AchPop : BasePop
{
    /// <summary>The medal for another device or a sign-in account; the settings have the way there.</summary>
    const int BINDING_INDEX = 0;

    public EventTrigger btnDisable = null!, btnClose = null!;
    public Label labelTitle = null!;
    public Grid gridAch = null!;

    public override void Show(MasterControl mc)
    {
        SetMasterControl(mc, OverTab);
        labelTitle.SetText("Achievements");
        var medals = ShipOutsideDB.shipOutside!.achInfo;
        for (var i = 0; i < medals.Count; i++)
        {
            var card = mc.Create("ItemAch", gridAch.Transform)!;
            card.Name = Digits(i);
            card.Get<AchCard>()!.Show(medals[i], i, i == BINDING_INDEX ? GoToSettings : null);
        }
        gridAch.Reposition();
        BindWaysOut(btnClose, btnDisable);
        PopAnimation();
        mc.SwitchCamera(false);
    }

    protected override void Destroyed() => masterControl.OrNull()?.SwitchCamera(true);

    void GoToSettings()
    {
        if (Open("PopSet") is not { } settings) return;
        settings.Show(masterControl, ShowSelf);
        Object.Active = false;
    }

    /// <summary>The settings are closed; the account may have been linked there.</summary>
    public void ShowSelf()
    {
        if (!this.IsAlive() || !masterControl.IsAlive()) return;
        Object.Active = true;
        masterControl.SwitchCamera(false);
        gridAch.Transform.GetChild(BINDING_INDEX).Object.Get<AchCard>()!.Refresh(play: false);
    }
}
