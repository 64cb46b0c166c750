using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Ui.Windows;
using Tessarn.Shared.Account;

namespace Tessarn.Workbench.Screens;

static partial class Open
{
    public static void ClanPanelView(MasterControl lobby) => lobby.Create("ClanPanelView");

    public static void PlayerWindow(MasterControl lobby) => Windows.OpenWindow(ClanWindowType.Player, lobby.player!.id);
    /// <summary>Somebody whom the Commander may lift or send away.</summary>
    public static void PlayerWindowRecruit(MasterControl lobby)
    {
        ClanWindow(lobby);
        RerodeviIO.ListMemberMsg(static members => Windows.OpenWindow(ClanWindowType.Player, members!.Find(static member => member.job == ClanRank.Recruit)!.id), lobby.player!.id, lobby.player.clan);
    }

    public static void ClanWindow(MasterControl lobby) => Windows.OpenWindow(ClanWindowType.Clan, lobby.player!.clan);

    static ClanWindowMag Windows => ClanWindowMag.inst!;
}
