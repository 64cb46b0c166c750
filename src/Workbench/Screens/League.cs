/*
 * Opens the league and ranking pages of the hall, the rank and season chest views inside it, and
 * the league's windows. Pages are chosen by a HallMenu value through Hall, and views are shown
 * through InHall. The refused variants open the same pages while the player has no id.
 */
using Tessarn.Game.Lobby.League;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Lobby.Spare;
using Tessarn.Game.Services;

namespace Tessarn.Workbench.Screens;

static partial class Open
{
    public static void LeagueModule(MasterControl lobby)
    {
        // Saves the player's present arena before the page opens, so the stored league level and
        // the real one agree.
        TessarnFileMgr.Instance.SaveLeagueLv(lobby.player!.arena);
        Hall(lobby, HallMenu.MyLeague);
    }

    /// <summary>Without a legion.</summary>
    public static void LeagueModuleLegion(MasterControl lobby) => Hall(lobby, HallMenu.LegionLeague);
    public static void RankModule(MasterControl lobby) => Hall(lobby, HallMenu.TopPlayers);
    public static void RankModuleLegions(MasterControl lobby) => Hall(lobby, HallMenu.TopLegions);
    public static void LeagueModuleRefused(MasterControl lobby) => Refused(lobby, HallMenu.MyLeague);
    public static void RankModuleRefused(MasterControl lobby) => Refused(lobby, HallMenu.TopPlayers);
    public static void ItemRankUp(MasterControl lobby) =>
        InHall<RankUpView>(lobby, "ItemRankUp", static view => view.Show(16, 15, false, static () => { }));
    /// <summary>
    /// Uses the view of ItemRankUp; the arguments alone turn it round. Up goes from 16 to 15 and
    /// down from 12 to 13, so a lower number is the better rank.
    /// </summary>
    public static void ItemRankDown(MasterControl lobby) =>
        InHall<RankUpView>(lobby, "ItemRankUp", static view => view.Show(12, 13, true, static () => { }));
    /// <summary>
    /// The three numbers belong together: 13724 less the 612 crystals leaves the current score of
    /// 13112. Change one and the others must follow.
    /// </summary>
    public static void ItemChestOpen(MasterControl lobby)
    {
        (lobby.player!.crystal, lobby.player.statistic.lastScore, lobby.player.statistic.currentScore) = (612, 13724, 13112);
        InHall<SeasonChest>(lobby, "ItemChestOpen", static view => view.Show(15, false, static () => { }));
    }
    public static void ItemChestOpenLegion(MasterControl lobby) =>
        InHall<SeasonChest>(lobby, "ItemChestOpen", static view => view.Show(21, true, static () => { }));
    public static void PopLeagueReward(MasterControl lobby) => Make<LeagueRewardPop>(lobby).Show(lobby);
    public static void PopIntroduce(MasterControl lobby) =>
        Make<IntroducePop>(lobby).Show(lobby, "Climb up in the League competitions for even bigger reward!", false);
    public static void PopUnlockMap(MasterControl lobby) => Make<UnlockMapPop>(lobby).Show(lobby);

    /// <summary>The servers have no answer for it.</summary>
    static void Refused(MasterControl lobby, int page)
    {
        var (player, id) = (lobby.player!, lobby.player!.id);
        // The id is empty while the page asks, and comes back at Asking. Putting it back at once
        // could let the question go out with the real id.
        player.id = "";
        Hall(lobby, page);
        lobby.After(Asking, () => player.id = id);
    }
}
