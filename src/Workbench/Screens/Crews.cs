/*
 * Leads to the crew pages and crew windows. The pages are reached in steps: Crews opens the ship
 * tab and its crew menu, Decks goes one level deeper to the deck page, and each runs the given
 * action once its page is there. The windows are made directly. Where a single crew member is
 * wanted, AnyCrew picks one that the player owns.
 */
using Tessarn.Game.Lobby.Crews;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;

namespace Tessarn.Workbench.Screens;

static partial class Open
{
    public static void CrewModule(MasterControl lobby) => Crews(lobby);
    public static void ItemCrewArchives(MasterControl lobby) => Crews(lobby, static crews => crews.ForwardSelectMenu(CrewMenu.Files));
    public static void ItemCrewGain(MasterControl lobby) => Crews(lobby, static crews => crews.ForwardSelectMenu(CrewMenu.Recruit));
    public static void ItemCrewGainWaiting(MasterControl lobby)
    {
        // The time is set ahead of now before the page opens, so that the page finds the player
        // still waiting.
        lobby.player!.daily.crewTs = GameTime.getTime() + 45296;
        ItemCrewGain(lobby);
    }
    public static void ItemCrewAllot(MasterControl lobby) => Decks(lobby);
    public static void ItemCrewAllotManned(MasterControl lobby)
    {
        var (player, deck) = (lobby.player!, lobby.player!.crew.decks[0]);
        deck.name = "Night watch";
        for (var place = 0; place < deck.crews.Count; place++)
        {
            // A place takes only crew of the colour that CREW_QUEUE gives for it. The player must
            // own at least one of that colour for a place that is filled, since the remainder
            // below can't be taken by zero.
            string[] fits = [.. player.item.crew.Keys.Where(key => CrewDB.crewDic[key].color == GameDB.gameBase.CREW_QUEUE[place])];
            // Places 4, 11, 18 and so on are left as they were, so the deck shows gaps. Elsewhere
            // the choice moves on every three places: 0 to 2 take the first that fits, 3 and 5 the
            // second, and it starts over when the list runs out.
            if (place % 7 != 4) deck.crews[place] = fits[place / 3 % fits.Length];
        }
        Decks(lobby);
    }
    public static void ItemCrewAllotFree(MasterControl lobby) => Decks(lobby, decks => decks.ShowAllotSelect(0));
    public static void ItemCrewAllotTaken(MasterControl lobby) => Decks(lobby, decks => decks.ShowAllotChange(0, AnyCrew(lobby)));
    public static void ItemCrewAllotReplace(MasterControl lobby) => Decks(lobby, decks => decks.ShowAllotReplace(0, AnyCrew(lobby)));
    public static void PopCrewRename(MasterControl lobby) => Make<CrewRenamePop>(lobby).Show(lobby, "Night watch", 0, static () => { });
    public static void PopCrewDeal(MasterControl lobby) => Make<CrewDealPop>(lobby).Show(lobby, AnyCrew(lobby), static () => { });
    public static void PopCrewBatch(MasterControl lobby) => Make<CrewBatchPop>(lobby).Show(lobby, static () => { });
    public static void PopCrewSaleDetail(MasterControl lobby) =>
        Make<CrewSaleDetailPop>(lobby).Show(lobby, [.. lobby.player!.GetSelectLevelCrew(0)], 0, static _ => { });
    /// <summary>
    /// Takes the 21st to 25th key in the table's order; a shorter table gives fewer.
    /// </summary>
    public static void PopCrewReward(MasterControl lobby) => Make<CrewRewardPop>(lobby).Show(lobby, [.. CrewDB.crewDic.Keys.Skip(20).Take(5)]);
    public static void PopCrewRewardOne(MasterControl lobby) => Make<CrewRewardPop>(lobby, "PopCrewReward").Show(lobby, ["55"]);

    /// <summary>
    /// The action runs inside the tab's callback, after the menu is chosen, because the module is
    /// looked up below the tab. Last throws if no CrewModule is there.
    /// </summary>
    static void Crews(MasterControl lobby, Action<CrewModule>? then = null) => Tab(lobby, MasterControl.SHIP_PANEL, tab =>
    {
        tab.ForwardSelectMenu(ShipMenu.Crews);
        then?.Invoke(tab.Object.AllBelow<CrewModule>().Last());
    });

    /// <summary>
    /// Expects the deck page as the first child of the crew module's content.
    /// </summary>
    static void Decks(MasterControl lobby, Action<CrewAllotModules>? then = null) =>
        Crews(lobby, crews => then?.Invoke(crews.itemContent.GetChild(0).Object.Get<CrewAllotModules>()!));

    /// <summary>
    /// Picks the first owned crew member of colour 0, and throws if the player has none.
    /// </summary>
    static string AnyCrew(MasterControl lobby) => lobby.player!.item.crew.Keys.First(static key => CrewDB.crewDic[key].color == 0);
}
