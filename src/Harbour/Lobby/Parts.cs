namespace Tessarn.Harbour.Lobby;

/// <summary>Ship parts between clan members: given for nothing, or for trade tokens.</summary>
static class Parts
{
    const int GoldForCommon = 5, GoldForRare = 100;

    public static DailyRes Ask(Request r)
    {
        var (ship, part) = (r.Index("shipId", r.Me.dock.ships.Count), r.Index("moduleIdx", Rules.ShipParts));
        var quality = Rules.Quality(ship);
        var count = quality > 1 ? 0 : GameDB.gameBase.REQUEST[r.Me.arena][quality];
        Refusal.Unless(count > 0 && r.Now >= r.Me.daily.requestTs + GameConfig.RequestTime);
        r.Me.daily.requestTs = r.Now;
        Open(r.World, ClanMembers.Own(r), r.Me, new PartRequest { shipId = ship, part = part, left = count });
        return new() { daily = r.Me.daily };
    }

    public static DailyRes AskTrade(Request r)
    {
        var (ship, part) = (r.Index("shipId", r.Me.dock.ships.Count), r.Index("moduleIdx", Rules.ShipParts));
        var (quality, trade) = (Rules.Quality(ship), GameDB.gameBase.REQUEST_TRADE[Rules.Quality(ship)]);
        Refusal.Unless(r.Now >= r.Me.daily.tradeRequestTs + GameConfig.TradeReqTime);
        Refusal.Unless(r.Me.extData.trade_tokens.GetValueOrDefault(quality) >= trade.count * trade.expense);
        r.Me.daily.tradeRequestTs = r.Now;
        Open(r.World, ClanMembers.Own(r), r.Me, new PartRequest { shipId = ship, part = part, left = trade.count, isTrade = true });
        return new() { daily = r.Me.daily };
    }

    /// <summary>Puts up a player's request in place of the last one of its kind.</summary>
    public static void Open(World world, Clan clan, Player by, PartRequest request)
    {
        (request.player, request.ts) = (by.id, world.Now);
        clan.requests.RemoveAll(q => !q.IsOpen(world.Now) || (q.player == by.id && q.isTrade == request.isTrade));
        clan.requests.Add(request);
        var line = new RequestMsg { shipId = request.shipId, index = request.part, max = request.left };
        Chat.Add(world, clan, request.isTrade ? BaseMsgType.Trade : BaseMsgType.Request, by, line);
    }

    public static PartHelpRes Donate(Request r)
    {
        var count = r.Int("donateCount");
        var (clan, request) = Chosen(r, isTrade: false, count);
        var quality = Rules.Quality(request.shipId);
        Refusal.Unless(count <= Rules.DonationsLeft(r.Me, quality, request.given.GetValueOrDefault(r.Me.id)));
        r.Me.daily.donates += count * Rules.DonationCost(quality);
        r.Me.EarnGold(count * (quality == 0 ? GoldForCommon : GoldForRare));
        Give(r.World, clan, request, r.Account, count);
        return new()
        {
            daily = r.Me.daily, dock = r.Me.dock, gold = r.Me.gold, statistic = r.Me.statistic,
            result = new() { success = true, donateCount = request.given[r.Me.id], requestCount = request.left, ts = r.Now },
        };
    }

    public static PartHelpRes Trade(Request r)
    {
        var count = r.Int("tradeCount");
        var (clan, request) = Chosen(r, isTrade: true, count);
        var quality = Rules.Quality(request.shipId);
        var trade = GameDB.gameBase.REQUEST_TRADE[quality];
        Refusal.Unless(count % trade.once == 0 && IsPaid(r.World, request, count));
        Refusal.Unless(r.Me.daily.trades + count / trade.once <= GameDB.gameBase.TRADE_LIMIT);
        r.Me.extData.trade_tokens[quality] = r.Me.extData.trade_tokens.GetValueOrDefault(quality) + count * trade.income;
        r.Me.daily.trades += count / trade.once;
        Give(r.World, clan, request, r.Account, count);
        return new()
        {
            extData = r.Me.extData, daily = r.Me.daily, dock = r.Me.dock, statistic = r.Me.statistic,
            result = new() { success = true, tradeCount = request.given[r.Me.id], requestCount = request.left, ts = r.Now },
        };
    }

    static (Clan, PartRequest) Chosen(Request r, bool isTrade, int count)
    {
        var clan = ClanMembers.Own(r);
        var (player, ship, part) = (r.Text("targetId"), r.Int("shipId"), r.Int("moduleIdx"));
        var request = clan.requests.Find(q => q.isTrade == isTrade && q.player == player && q.shipId == ship && q.part == part);
        Refusal.Unless(request != null && request.IsOpen(r.Now) && request.player != r.Me.id && r.Now >= r.Me.daily.donateTs);
        Refusal.Unless(count > 0 && count <= request.left && count <= r.Me.dock.ships[request.shipId].modules[request.part]);
        return (clan, request);
    }

    /// <summary>Whether whoever asked has the trade tokens for so many parts; gifts cost none.</summary>
    public static bool IsPaid(World world, PartRequest request, int count)
    {
        var tokens = world.Accounts.Find(request.player)!.player.extData.trade_tokens;
        return !request.isTrade || tokens.GetValueOrDefault(Rules.Quality(request.shipId)) >= Price(request, count);
    }

    static int Price(PartRequest request, int count) => count * GameDB.gameBase.REQUEST_TRADE[Rules.Quality(request.shipId)].expense;

    /// <summary>Moves the parts, takes the tokens for them, and tells the whole clan how far the request has got.</summary>
    public static void Give(World world, Clan clan, PartRequest request, Account giver, int count)
    {
        var (from, to) = (world.Accounts.Open(giver).player, world.Accounts.Open(request.player)!.player);
        from.dock.ships[request.shipId].modules[request.part] -= count;
        to.dock.ships[request.shipId].modules[request.part] += count;
        request.left -= count;
        request.given[from.id] = request.given.GetValueOrDefault(from.id) + count;
        from.statistic.donate += count;
        world.Clans.Open(clan).donations += count;
        if (clan.members.TryGetValue(from.id, out var member)) member.donate += count;
        var news = new DonateRevOp
        {
            id = to.id, from = from.id, name = from.name, ts = world.Now,
            shipId = request.shipId, moduleIdx = request.part, parts = to.dock.ships[request.shipId].modules[request.part],
            realCount = count, count = request.left,
        };
        if (request.isTrade)
        {
            var (tokens, quality) = (to.extData.trade_tokens, Rules.Quality(request.shipId));
            tokens[quality] -= Price(request, count);
            (news.trade_tokens_key, news.trade_tokens_value) = (quality, tokens[quality]);
        }
        world.Push(clan.members.Keys, request.isTrade ? PushEvents.NEW_TRADE : PushEvents.NEW_DONATE, news);
        Post.Deliver(world, to.id, request.isTrade ? "TRADE" : "DONATE", new DonateNotice
        {
            from = from.id, fromName = from.name, shipId = request.shipId, moduleIdx = request.part, count = count, realCount = count,
        });
    }

    public static PartProgressRes Donations(Request r) => new() { donates = Progress(r, isTrade: false) };
    public static PartProgressRes Trades(Request r) => new() { tradeRequests = Progress(r, isTrade: true) };

    static List<DonateReceive> Progress(Request r, bool isTrade)
    {
        return [.. ClanMembers.Seen(r).requests.Where(q => q.isTrade == isTrade).Select(Row)];

        DonateReceive Row(PartRequest request)
        {
            var given = request.given.GetValueOrDefault(r.Me.id);
            return new()
            {
                id = request.player, ts = request.ts, count = request.IsOpen(r.Now) ? request.left : 0,
                donate = isTrade ? 0 : given, trade = isTrade ? given : 0,
            };
        }
    }
}
