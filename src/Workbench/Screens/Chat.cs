/*
 * Shows the clan tab with its chat in the states it can be in, and the windows for requests,
 * trades and donations. What the tab should find when it opens is set on the player beforehand.
 * What changes a tab already on the screen is handed to lobby.After with Asking or Filled, since
 * the boxes it needs come only later. The variants build on N_ContainerClan, so a change to that
 * one reaches them too.
 */
using Tessarn.Engine.Scenes;
using Tessarn.Game.Lobby.Chat;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;

namespace Tessarn.Workbench.Screens;

static partial class Open
{
    public static void N_ContainerClan(MasterControl lobby) => Tab(lobby, MasterControl.LEGION_PANEL);

    /// <summary>For the first time: the tab explains itself.</summary>
    public static void N_ContainerClanFirst(MasterControl lobby)
    {
        HasHad(lobby.player!, GameConfig.GUIDE_CHEST_OPEN, GameConfig.GUIDE_SHIP_ENHANCE);
        N_ContainerClan(lobby);
    }

    /// <summary>The player has no trades left today.</summary>
    public static void N_ContainerClanTraded(MasterControl lobby)
    {
        // Set to the limit before the tab opens, so that it finds the day's trades used up.
        lobby.player!.daily.trades = GameDB.gameBase.TRADE_LIMIT;
        N_ContainerClan(lobby);
    }

    /// <summary>The player has spoken.</summary>
    public static void N_ContainerClanOwn(MasterControl lobby)
    {
        N_ContainerClan(lobby);
        RerodeviIO.SendChatMsg(lobby.player!.id, Written("Good wind today.", "今天风向不错。", "الريح طيبة اليوم."));
        RerodeviIO.SendChatMsg(lobby.player.id, Letter);
    }

    /// <summary>Teams have come back: one has won, one has lost, and nobody won the last battle.</summary>
    public static void N_ContainerClanResults(MasterControl lobby)
    {
        N_ContainerClan(lobby);
        // The boxes are hung into the chat's own table, which has to be there first.
        lobby.After(Filled, () =>
        {
            var chat = lobby.Stage.FindAny<N_ChatPanelView>()!;
            // 1 is a win, 0 a loss and 2 a battle without a winner. The first captain is the best
            // player except in the last case, and the scores run from 9 down to 5.
            foreach (var result in new[] { 1, 0, 2 })
            {
                var players = captains[..5].Select((captain, place) =>
                    new BattleResPlayer { name = captain.Name, region = captain.Region, mvp = place == 0 && result != 2, mvp_score = 9 - place });
                var box = lobby.Create("N_Battleresbox", chat.table.Transform)!.Get<N_Battleresbox>()!;
                box.Init(new BattleResultMsg { msg = new() { result = result, players = [.. players] } }, null);
            }
            // Comes after the loop so that the scroll position takes the three new boxes into
            // account.
            chat.ReposionScroll();
        });
    }

    /// <summary>The player's team waits, and the bars rest.</summary>
    public static void N_ContainerClanWaiting(MasterControl lobby)
    {
        N_ContainerClan(lobby);
        lobby.After(Asking, lobby.DisableMenus);
    }

    /// <summary>A team has sailed: only who is in it still shows.</summary>
    public static void N_ContainerClanSailed(MasterControl lobby)
    {
        N_ContainerClan(lobby);
        // Changes the message behind the first team box found, not the box. It needs a team
        // message in the chat.
        lobby.After(Filled, () => ((TeamBattleMsg)lobby.Stage.FindAny<N_TeamBattleBox>()!.rawData!).isBattle = true);
    }

    /// <summary>The player has left a team: the bars can be used again.</summary>
    public static void N_ContainerClanLeft(MasterControl lobby)
    {
        // The bars are disabled at Asking and enabled at Filled, so this shows the right state
        // only while Filled comes later than Asking.
        N_ContainerClanWaiting(lobby);
        lobby.After(Filled, lobby.EnableMenus);
    }

    public static void ContainerClan(MasterControl lobby)
    {
        // This panel is made outside the tabs, so the tab that is showing is destroyed first;
        // OrNull lets the step pass when there is none.
        lobby.activeMP.OrNull()?.Object.Destroy();
        lobby.SwitchCamera(false);
        Make<N_ClanPanel>(lobby).Init(lobby);
    }

    public static void PopSelectRequest(MasterControl lobby) => Make<SelectRequestPop>(lobby).Show(null, lobby);
    public static void PopSelectTradeReq(MasterControl lobby) => Make<SelectTradeReqPop>(lobby).Show(null, lobby);

    public static void PopReceive(MasterControl lobby)
    {
        Give(lobby.player!.donateNotices);
        Make<ReceivePop>(lobby).Show(lobby);
    }

    public static void PopReceiveTrade(MasterControl lobby)
    {
        Give(lobby.player!.tradeNotices);
        Make<ReceiveTradePop>(lobby).Show(lobby);
    }

    /// <summary>
    /// Adds three notices to the list it is given, which is the player's own. Callers do this
    /// before Show, which gets only the lobby. The notices differ in sender and count, and share
    /// ship and module.
    /// </summary>
    static void Give(List<DonateNotice> notices)
    {
        foreach (var (name, count) in new[] { ("Ines K", 5), ("Okonkwo", 2), ("Bram", 1) })
            notices.Add(new() { from = name, fromName = name, shipId = 5, moduleIdx = 1, count = count });
    }
}
