using Tessarn.Game.Core;
using Tessarn.Game.Lobby.Server;

namespace Tessarn.Harbour.Lobby;

/// <summary>Ship parts between clan members: given for nothing, or for trade tokens.</summary>
static class Parts
{
    const long RequestSeconds = 25200, TradeSeconds = 86400;
    const int GoldForCommon = 5, GoldForRare = 100;

    public static Reply Ask(Request r)
    {
        var (ship, part) = (r.Index("shipId", r.Me.dock.ships.Count), r.Index("moduleIdx", 4));
        var quality = Rules.Quality(ship);
        var count = quality > 1 ? 0 : GameDB.gameBase.REQUEST[r.Me.arena][quality];
        Refusal.Unless(count > 0 && r.Now >= r.Me.daily.requestTs + RequestSeconds);
        r.Me.daily.requestTs = r.Now;
        return Open(r, new PartRequest { player = r.Me.id, shipId = ship, part = part, max = count, left = count, ts = r.Now });
    }

    public static Reply AskTrade(Request r)
    {
        var (ship, part) = (r.Index("shipId", r.Me.dock.ships.Count), r.Index("moduleIdx", 4));
        var (quality, trade) = (Rules.Quality(ship), GameDB.gameBase.REQUEST_TRADE[Rules.Quality(ship)]);
        Refusal.Unless(r.Me.extData.trade_tokens.GetValueOrDefault(quality) >= trade.count * trade.expense && r.Now >= r.Me.daily.tradeRequestTs + TradeSeconds);
        r.Me.daily.tradeRequestTs = r.Now;
        return Open(r, new PartRequest { player = r.Me.id, shipId = ship, part = part, max = trade.count, left = trade.count, isTrade = true, ts = r.Now });
    }

    static Reply Open(Request r, PartRequest request)
    {
        var clan = ClanMembers.Own(r);
        clan.requests.RemoveAll(q => !IsOpen(q, r.Now) || (q.player == request.player && q.isTrade == request.isTrade));
        clan.requests.Add(request);
        Chat.Add(r.World, clan, request.isTrade ? Chat.TradeRequested : Chat.PartRequested, r.Me.id, r.Me.name,
            new() { ["shipId"] = request.shipId, ["index"] = request.part, ["max"] = request.max });
        return new() { ["daily"] = r.Me.daily };
    }

    public static bool IsOpen(PartRequest q, long now) => q.left > 0 && q.ts + (q.isTrade ? TradeSeconds : RequestSeconds) > now;

    public static Reply Donate(Request r)
    {
        var count = r.Int("donateCount");
        var (clan, request) = Chosen(r, isTrade: false, count);
        var quality = Rules.Quality(request.shipId);
        var cost = count * Rules.DonationCost(quality);
        Refusal.Unless(r.Me.daily.donates + cost <= Rules.DonationAllowance(r.Me.arena)
            && request.given.GetValueOrDefault(r.Me.id) + count <= Rules.DonationLimit(r.Me.arena, quality));
        r.Me.daily.donates += cost;
        r.Me.EarnGold(count * (quality == 0 ? GoldForCommon : GoldForRare));
        Give(r.World, clan, request, r.Account, count);
        return new()
        {
            ["daily"] = r.Me.daily, ["dock"] = r.Me.dock, ["gold"] = r.Me.gold, ["statistic"] = r.Me.statistic,
            ["result"] = new Reply { ["success"] = true, ["donateCount"] = request.given[r.Me.id], ["requestCount"] = request.left, ["ts"] = r.Now },
        };
    }

    public static Reply Trade(Request r)
    {
        var count = r.Int("tradeCount");
        var (clan, request) = Chosen(r, isTrade: true, count);
        var quality = Rules.Quality(request.shipId);
        var trade = GameDB.gameBase.REQUEST_TRADE[quality];
        var buyer = r.World.Accounts.Open(request.player)!.player;
        Refusal.Unless(count % trade.once == 0 && r.Me.daily.trades < GameDB.gameBase.TRADE_LIMIT && buyer.extData.trade_tokens.GetValueOrDefault(quality) >= count * trade.expense);
        buyer.extData.trade_tokens[quality] -= count * trade.expense;
        r.Me.extData.trade_tokens[quality] = r.Me.extData.trade_tokens.GetValueOrDefault(quality) + count * trade.income;
        r.Me.daily.trades++;
        Give(r.World, clan, request, r.Account, count);
        return new()
        {
            ["extData"] = r.Me.extData, ["daily"] = r.Me.daily, ["dock"] = r.Me.dock, ["statistic"] = r.Me.statistic,
            ["result"] = new Reply { ["success"] = true, ["tradeCount"] = request.given[r.Me.id], ["requestCount"] = request.left, ["ts"] = r.Now },
        };
    }

    static (Clan, PartRequest) Chosen(Request r, bool isTrade, int count)
    {
        var clan = ClanMembers.Own(r);
        var request = clan.requests.Find(q => q.player == r.Text("targetId") && q.isTrade == isTrade && q.shipId == r.Int("shipId") && q.part == r.Int("moduleIdx"));
        Refusal.Unless(request != null && IsOpen(request, r.Now) && request.player != r.Me.id && r.Now >= r.Me.daily.donateTs);
        Refusal.Unless(count > 0 && count <= request!.left && count <= r.Me.dock.ships[request.shipId].modules[request.part]);
        return (clan, request!);
    }

    /// <summary>Moves the parts and tells the whole clan how far the request has got.</summary>
    public static void Give(World world, Clan clan, PartRequest request, Account giver, int count)
    {
        var (from, to) = (giver.player, world.Accounts.Open(request.player)!.player);
        from.dock.ships[request.shipId].modules[request.part] -= count;
        to.dock.ships[request.shipId].modules[request.part] += count;
        request.left -= count;
        request.given[from.id] = request.given.GetValueOrDefault(from.id) + count;
        from.statistic.donate += count;
        clan.donations += count;
        if (clan.members.TryGetValue(from.id, out var member)) member.donate += count;
        var quality = Rules.Quality(request.shipId);
        var news = new Reply
        {
            ["id"] = to.id, ["from"] = from.id, ["name"] = from.name, ["parts"] = to.dock.ships[request.shipId].modules[request.part], ["shipId"] = request.shipId,
            ["moduleIdx"] = request.part, ["realCount"] = count, ["count"] = request.left, ["ts"] = world.Now,
        };
        if (request.isTrade) (news["trade_tokens_key"], news["trade_tokens_value"]) = (quality, to.extData.trade_tokens.GetValueOrDefault(quality));
        world.Push(clan.members.Keys, request.isTrade ? "NEW_TRADE" : "NEW_DONATE", news);
        Post.Deliver(world, to.id, request.isTrade ? "TRADE" : "DONATE",
            new DonateNotice { from = from.id, fromName = from.name, shipId = request.shipId, moduleIdx = request.part, count = count, realCount = count });
    }

    public static Reply Donations(Request r) => new() { ["donates"] = Progress(r, isTrade: false) };
    public static Reply Trades(Request r) => new() { ["tradeRequests"] = Progress(r, isTrade: true) };

    static List<Reply> Progress(Request r, bool isTrade) => ClanMembers.Own(r).requests.Where(q => q.isTrade == isTrade).Select(q => new Reply
    {
        ["id"] = q.player, ["count"] = IsOpen(q, r.Now) ? q.left : 0, ["donate"] = isTrade ? 0 : q.given.GetValueOrDefault(r.Me.id), ["trade"] = isTrade ? q.given.GetValueOrDefault(r.Me.id) : 0, ["ts"] = q.ts,
    }).ToList();
}
