using Tessarn.Game.Lobby.Root;

namespace Tessarn.Workbench.Screens;

static partial class Open
{
    public static void ClanPanelView(MasterControl lobby) => lobby.Create("ClanPanelView");
}
