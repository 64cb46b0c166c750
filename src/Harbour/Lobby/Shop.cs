namespace Tessarn.Harbour.Lobby;

static class Shop
{
    /// <summary>Seconds after midnight in which a purchase may still mean yesterday's row.</summary>
    const int NewDay = 10;

    public static RefreshShopRes Refresh(Request r) => new()
    {
        daily = r.Me.daily, dock = r.Me.dock, checkinDate = r.Me.checkinDate, festivalEvent = Seasons.Festival(r.Now),
    };

    public static BuyModuleRes BuyParts(Request r)
    {
        Refusal.Unless(r.Now - r.Account.dayTurned >= NewDay);
        var offer = r.Me.daily.modules[r.Index("shopModuleIdx", r.Me.daily.modules.Count)];
        var count = r.Int("shopModuleCount");
        Refusal.Unless(count > 0 && count <= offer.count);
        r.Me.PayGold((long)count * GameDB.gameBase.SHOP.MODULE[Rules.Quality(offer.shipId)].price);
        offer.count -= count;
        r.Me.AddParts(offer.shipId, offer.index, count);
        return Bought(r);
    }

    public static BuyModuleRes BuyPack(Request r)
    {
        var shipId = r.Index("shipId", r.Me.dock.ships.Count);
        var part = r.Index("shopModuleIdx", Rules.ShipParts);
        var (ship, pack) = (r.Me.dock.ships[shipId], GameDB.gameBase.PACK2[Rules.Quality(shipId)]);
        Refusal.Unless(ship.pack[part]);
        r.Me.PayGems(pack.price);
        ship.pack[part] = false;
        r.Me.AddParts(shipId, part, pack.count);
        return Bought(r);
    }

    public static BuyChestRes BuyChest(Request r)
    {
        var key = r.Text("chestId");
        Refusal.Unless(GameDB.gameBase.SHOP.CHEST.TryGetValue(key, out var prices));
        var (quality, price) = (Rules.ChestQuality(key), prices[r.Me.arena]);
        if (key.StartsWith("shop", StringComparison.Ordinal))
        {
            Refusal.Unless(r.Me.daily.chestLimit.GetValueOrDefault(key) > 0);
            r.Me.PayGems(price);
            r.Me.daily.chestLimit[key]--;
        }
        else
        {
            Refusal.Unless(r.Me.daily.pack.content.ElementAtOrDefault(1) == key);
            Refusal.Unless(!r.Me.extData.pack.TryGetValue(key, out var until) || until[0] <= r.Now);
            if (quality == Rules.GoldChest) r.Me.PayGold(price);
            else r.Me.PayGems(price);
            r.Me.extData.pack[key] = [r.Me.daily.refreshTs];
        }
        var answer = Chests.Opened<BuyChestRes>(r, new() { chest = Chests.Roll(r.World, r.Me, quality, r.Me.arena) });
        answer.extData = r.Me.extData;
        return answer;
    }

    public static ExchangeRes Exchange(Request r)
    {
        var offer = GameDB.gameBase.SHOP.EXCHANGE[r.Index("exchangeIdx", GameDB.gameBase.SHOP.EXCHANGE.Count)];
        r.Me.PayGems(offer.gem);
        r.Me.EarnGold(offer.gold);
        return new() { gold = r.Me.gold, gem = r.Me.gem };
    }

    public static BuyTradeRes BuyTradeTokens(Request r)
    {
        var kind = r.Index("tradeTokenIdx", GameDB.gameBase.SHOP.BUY_TRADE_TOKEN.Count);
        var offer = GameDB.gameBase.SHOP.BUY_TRADE_TOKEN[kind];
        r.Me.PayGems(offer.price);
        r.Me.extData.trade_tokens[kind] = r.Me.extData.trade_tokens.GetValueOrDefault(kind) + offer.count;
        return new() { gem = r.Me.gem, extData = r.Me.extData };
    }

    static BuyModuleRes Bought(Request r) => new() { gold = r.Me.gold, gem = r.Me.gem, daily = r.Me.daily, dock = r.Me.dock };
}
