using Tessarn.Game.Lobby.Clan;
using Tessarn.Game.Lobby.Root;

namespace Tessarn.Workbench.Screens;

static partial class Open
{
    /// <summary>For the first time: the tab explains itself.</summary>
    public static void N_ContainerClanFirst(MasterControl lobby)
    {
        lobby.player!.gameNewGuide = lobby.player.gameNewGuide!.Remove(3, 1).Insert(3, "0");
        Make<N_ClanPanel>(lobby, "N_ContainerClan").Init(lobby);
    }

    public static void N_ContainerClan(MasterControl lobby) => lobby.bottomMenu!.ForwardMenu(MasterControl.LEGION_PANEL);
}
