using Tessarn.Game.Lobby.Chat;
using Tessarn.Game.Lobby.Root;
using Tessarn.Shared.Account;

namespace Tessarn.Workbench.Screens;

static partial class Open
{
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

    static void Give(List<DonateNotice> notices)
    {
        foreach (var (name, count) in new[] { ("Ines K", 5), ("Okonkwo", 2), ("Bram", 1) }) notices.Add(new() { from = name, fromName = name, shipId = 5, moduleIdx = 1, count = count });
    }
}
