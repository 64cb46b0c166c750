using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.League;

/// <summary>Lists the leagues, from a board's info button.</summary>
public sealed class IntroducePop : BasePop
{
    public EventTrigger btnDisable = null!, btnClose = null!;
    public Label labelTitle = null!, labelLR = null!;
    public DivisionTable divisions = null!;

    public void Show(MasterControl mc, string title, bool isLegion)
    {
        SetMasterControl(mc, OverTab);
        labelTitle.SetText(title);
        labelLR.SetText(isLegion ? "Legion League levels" : "League levels");
        divisions.Show(isLegion);
        BindWaysOut(btnClose, btnDisable);
        PopAnimation();
    }
}
