/*
 * Opens the clan windows through the shared ClanWindowMag, and the search and creation pages
 * through Page. ClanWindowMag.inst must be set by then, and the player needs a clan for the
 * windows that show one.
 */
using Tessarn.Game.Lobby.Chat;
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
        PlayerWindow(lobby);
        // The member list arrives in a callback, so the player's own window shows until then. The
        // clan must have a recruit, or there is no id to open.
        RerodeviIO.ListMemberMsg(static members =>
        {
            var recruit = members!.Find(static member => member.job == ClanRank.Recruit)!;
            Windows.OpenWindow(ClanWindowType.Player, recruit.id);
        }, lobby.player!.id, lobby.player.clan);
    }

    public static void ClanWindow(MasterControl lobby) => Windows.OpenWindow(ClanWindowType.Clan, lobby.player!.clan);

    public static void SettingWindow(MasterControl lobby) => Windows.OpenWindow(ClanWindowType.Setting, lobby.player!.clan);
    public static void SearchPanelView(MasterControl lobby) => Page(lobby, ClanPanelType.Search);
    public static void CreatePanelView(MasterControl lobby)
    {
        var (player, clan) = (lobby.player!, lobby.player!.clan);
        // The creation page is opened as for a player without a clan; the callback puts the clan
        // back, so later screens still find it.
        player.clan = "";
        Page(lobby, ClanPanelType.Create, () => player.clan = clan);
    }

    static ClanWindowMag Windows => ClanWindowMag.inst!;
}
