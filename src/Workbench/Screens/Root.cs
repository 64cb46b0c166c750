using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Ui.Popups;
using Tessarn.Shared.Tables;

namespace Tessarn.Workbench.Screens;

static partial class Open
{
    public static void PanelLock(MasterControl lobby) => Tab(lobby, MasterControl.HALL_PANEL, tab =>
    {
        tab.Object.DestroyNow();
        lobby.AddLockPanel(MasterControl.HALL_PANEL);
    });
    public static void PanelLockCrew(MasterControl lobby) => InHall<LockPanel>(lobby, "PanelLock", static notice => notice.ShowLockCrew());
    public static void PanelLockRoom(MasterControl lobby) => InHall<LockPanel>(lobby, "PanelLock", static notice => notice.ShowLockRoom());
    public static void PanelLockClosed(MasterControl lobby) => InHall<LockPanel>(lobby, "PanelLock", static notice => notice.ShowCloseChallenge());
    public static void PopCrewConfirm(MasterControl lobby) =>
        Make<CrewConfirmPop>(lobby).Show(lobby, "Redundancy", "Are you sure about redundancy?", null);
    public static void PopNotEnough(MasterControl lobby) => Make<NotEnoughPop>(lobby).Show(lobby, Currency.Gold, 1200, null);
    public static void PopNotEnoughGems(MasterControl lobby) => Make<NotEnoughPop>(lobby, "PopNotEnough").Show(lobby, Currency.Gems, 0, null);
}
