using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>What the shop has on its shelves, and what it takes for it.</summary>
public sealed class ShopTests : AccountTest
{
    [Fact]
    public async Task Gold_and_tokens_cost_and_bring_what_stands_on_their_shelves()
    {
        using var captain = await Captain.Aboard(harbour, "a+regular");
        foreach (var (i, offer) in shown.shop.buyGold.Index())
            await Buy(captain, "exchange", [i], (0, offer.gem), brings: (p, _) => p.gold += offer.gold);
        foreach (var (i, offer) in shown.shop.buyTT.Index())
            await Buy(captain, "buyTradeToken", [i], (0, offer.price),
                ready: p => p.extData.trade_tokens[i] = 7,
                brings: (p, _) => p.extData.trade_tokens[i] += offer.count);
    }

    [Fact]
    public async Task Packs_and_parts_cost_and_bring_what_stands_on_their_shelves()
    {
        using var captain = await Captain.Aboard(harbour, "a+regular");
        foreach (var ship in ships)
        {
            const int count = 2;
            var quality = shown.shipsBase[ship].quality;
            var pack = shown.shop.buyOffer.shipPack[quality];
            await Buy(captain, "buyShip2", [ship, 3], (0, pack.price), p => Lay(p, ship, 0, parts: 1), (p, _) =>
            {
                p.dock.ships[ship].modules[3] += pack.count;
                p.dock.ships[ship].pack[3] = false;
            });
            await Refuse(captain, "buyShip2", [ship, 3], static p => p.gem = 100_000);
            // What no ship can use any more is paid for.
            harbour.Grant(captain, p => Lay(p, ship, 0, parts: 10_000));
            await Get(captain, "buyShip2", [ship, 2], (p, _) =>
            {
                (p.gem, p.gold) = (p.gem - pack.price, p.gold + pack.count * shown.overPartPrice[quality]);
                p.dock.ships[ship].pack[2] = false;
            });
            await Buy(captain, "buyModule", [1, count], (count * shown.shop.buyProp[quality].price, 0), p =>
            {
                Lay(p, ship, 0, parts: 1);
                p.daily.modules[1] = new() { shipId = ship, index = 2, baseCount = 5, count = 5 };
            }, (p, _) => (p.dock.ships[ship].modules[2], p.daily.modules[1].count) = (1 + count, 5 - count));
            await Refuse(captain, "buyModule", [1, 5 - count + 1], static p => p.gold = 1_000_000);
        }
    }

    [Fact]
    public async Task Chests_cost_what_stands_on_their_shelves_and_hold_what_their_windows_promise()
    {
        using var captain = await Captain.Aboard(harbour, "a+regular");
        foreach (var league in leagues)
        {
            harbour.Grant(captain, p =>
            {
                for (var ship = 0; ship < p.dock.ships.Count; ship++) Lay(p, ship, 0, parts: 1);
                (p.arena, p.daily.pack.free) = (league, true);
            });
            await Get(captain, "openChest", [4], (p, answer) =>
            {
                Unpack(p, answer, 0, league);
                p.daily.pack.free = false;
            });
            foreach (var (chest, prices) in shown.shop.buyChest)
                await Buy(captain, "buyChest", [chest], chest == "chest7" ? (prices[league], 0) : (0, prices[league]), p =>
                {
                    for (var ship = 0; ship < p.dock.ships.Count; ship++) Lay(p, ship, 0, parts: 1);
                    (p.arena, p.daily.pack.content, p.extData.pack) = (league, ["chest7", chest], []);
                }, (p, answer) =>
                {
                    Unpack(p, answer, chest[^1] - '0', league);
                    if (chest.StartsWith("shop")) p.daily.chestLimit[chest]--;
                    else p.extData.pack[chest] = [p.daily.refreshTs];
                });
        }
        await Refuse(captain, "buyChest", ["shop2"], static p => (p.gem, p.daily.chestLimit["shop2"]) = (100_000, 0));
        await Refuse(captain, "buyChest", ["chest8"], static p => (p.daily.pack.content, p.extData.pack) = (["chest7", "chest9"], []));
    }

    [Theory]
    [InlineData("new", 5), InlineData("veteran", 5), InlineData("rich", 0)]
    public async Task The_shelf_offers_only_what_ships_can_use(string account, int offers)
    {
        using var captain = await Captain.Aboard(harbour, "a+" + account);
        var (specials, most, needed) = (new HashSet<string>(), new SortedDictionary<int, int>(), new SortedSet<int>());
        for (var day = 0; day < 40; day++)
        {
            var p = (await captain.Login()).Make<Player>();
            specials.Add(p.daily.pack.content[1]);
            foreach (var offer in p.daily.modules)
            {
                var (quality, ship) = (Rules.Quality(offer.shipId), p.dock.ships[offer.shipId]);
                most[quality] = Math.Max(most.GetValueOrDefault(quality), offer.count);
                Assert.InRange(offer.count, 1, Rules.PartsToTop(offer.shipId, ship.level) - ship.modules[offer.index]);
            }
            Assert.All(p.dock.ships, (ship, id) => Assert.Equal(ship.modules.Select(parts => parts < Rules.PartsToTop(id, ship.level)), ship.pack));
            Assert.Equal(offers, p.daily.modules.DistinctBy(static o => (o.shipId, o.index)).Count());
            needed.UnionWith(p.dock.ships.Index().Where(static ship => ship.Item.pack.Contains(true)).Select(static ship => Rules.Quality(ship.Index)));
            harbour.World.ClockOffset += 86400;
        }
        // A newcomer sees nothing of the rarest yet.
        Assert.Equal(needed.Where(quality => quality < 3 || account != "new"), most.Keys);
        // The rarer the fewer.
        Assert.Equal(most.Values.Distinct().OrderDescending(), most.Values);
        // Each of them has its day.
        Assert.Equal(["chest7", "chest8", "chest9"], specials.Order());
    }

    [Fact]
    public async Task Gems_stand_in_for_missing_gold()
    {
        using var captain = await Captain.Aboard(harbour, "a");
        var (small, large) = (shown.shop.gainCrew[0], shown.shop.gainCrew[2]);
        // 500 missing gold are 30 gems.
        harbour.Grant(captain, p => (p.gold, p.gem) = (small.gold - 500, 36));
        var bought = await captain.Do("buyCrew", 0);
        Assert.Equal((0, 6), (bought.Number("gold"), bought.Number("gem")));
        await captain.Expect(Refusal.Failed, "buyCrew", 0);
        // Larger sums cost less.
        Assert.Equal([60, 500, 4500], ((int[])[1000, 10_000, 100_000]).Select(GameConfig.GetGoldToGem));
        // Once a day the gem chest is free, and it holds a card for the first place of the deck.
        var free = await captain.Do("buyCrew", 2);
        Assert.Equal(6, free.Number("gem"));
        Assert.Equal(small.cnt + large.cnt, free["item"]!.Make<Item>().crew.Values.Sum());
    }
}
