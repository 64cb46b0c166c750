using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>What a captain pays and gets is what the game's windows show: nothing for one coin less, and nothing else changes.</summary>
public sealed class DealTests : AccountTest
{
    /// <summary>A ship of each quality.</summary>
    static readonly int[] ships = [.. shown.shipsBase.Select(static (ship, id) => (ship.quality, id)).DistinctBy(static ship => ship.quality).Select(static ship => ship.id)];

    [Fact]
    public async Task The_shop_takes_and_gives_what_stands_on_its_shelves()
    {
        using var captain = await Captain.Aboard(harbour, "a+regular");
        for (var i = 0; i < shown.shop.buyGold.Count; i++)
            await Buy(captain, GameOrders.Exchange, [i], (0, shown.shop.buyGold[i].gem), brings: (p, _) => p.gold += shown.shop.buyGold[i].gold);
        for (var i = 0; i < shown.shop.buyTT.Count; i++)
            await Buy(captain, GameOrders.BuyTradeToken, [i], (0, shown.shop.buyTT[i].price), p => p.extData.trade_tokens[i] = 7, (p, _) => p.extData.trade_tokens[i] += shown.shop.buyTT[i].count);
        foreach (var ship in ships)
        {
            var (quality, count) = (shown.shipsBase[ship].quality, 2);
            await Buy(captain, GameOrders.BuyShip2, [ship, 3], (0, shown.shop.buyOffer.shipPack[quality].price), p => Lay(p, ship, 0, parts: 1), (p, _) =>
            {
                p.dock.ships[ship].modules[3] += shown.shop.buyOffer.shipPack[quality].count;
                p.dock.ships[ship].pack[3] = false;
            });
            await Buy(captain, GameOrders.BuyModule, [1, count], (count * shown.shop.buyProp[quality].price, 0), p =>
            {
                Lay(p, ship, 0, parts: 1);
                p.daily.modules[1] = new() { shipId = ship, index = 2, baseCount = 5, count = 5 };
            }, (p, _) => (p.dock.ships[ship].modules[2], p.daily.modules[1].count) = (1 + count, 5 - count));
        }
        foreach (var league in new[] { 1, 9, 21 })
            foreach (var (chest, prices) in shown.shop.buyChest)
                await Buy(captain, GameOrders.BuyChest, [chest], chest == "chest7" ? (prices[league], 0) : (0, prices[league]), p =>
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

    [Fact]
    public async Task Each_step_of_a_ship_takes_its_parts_and_its_gold()
    {
        using var captain = await Captain.Aboard(harbour, "a+regular");
        foreach (var ship in ships)
            for (var level = 0; level < shown.upgrade[shown.shipsBase[ship].quality].Count; level++)
            {
                var step = shown.upgrade[shown.shipsBase[ship].quality][level];
                if (level == 0)
                {
                    await Buy(captain, GameOrders.BuildShip, [ship], (step.gold, 0), p => Lay(p, ship, 0, step.count), (p, answer) => Grow(p, answer, 1, [0, 0, 0, 0]));
                    await Refuse(captain, GameOrders.BuildShip, [ship], p => Lay(p, ship, 0, step.count - 1));
                    continue;
                }
                await Buy(captain, GameOrders.UpgradeModule, [new[] { 0, 2 }, ship], (2 * step.gold, 0), p => Lay(p, ship, level, step.count), (p, answer) =>
                {
                    Grow(p, answer, level, [0, step.count, 0, step.count], [true, false, true, false]);
                    p.daily.statistic.module += 2;
                });
                await Refuse(captain, GameOrders.UpgradeModule, [new[] { 2 }, ship], p => Lay(p, ship, level, step.count - 1));
                await Refuse(captain, GameOrders.UpgradeShip, [ship], p => Lay(p, ship, level, 500, [true, true, false, true]));
                await Buy(captain, GameOrders.UpgradeShip, [ship], (step.gold, 0), p => Lay(p, ship, level, 3, [true, true, true, true]), (p, answer) => Grow(p, answer, level + 1, [3, 3, 3, 3]));

                void Grow(Player p, Variant answer, int to, List<int> parts, List<bool>? enhanced = null)
                {
                    Lay(p, ship, to, 0, enhanced);
                    p.dock.ships[ship].modules = parts;
                    // A whole ship needs no more packs.
                    if (to == shown.upgrade[shown.shipsBase[ship].quality].Count) p.dock.ships[ship].pack = [false, false, false, false];
                    p.crew = answer["crew"]!.Make<Crew>();
                }
            }
    }

    [Fact]
    public async Task Crew_costs_and_brings_what_its_chests_and_cards_say()
    {
        using var captain = await Captain.Aboard(harbour, "a+regular");
        for (var chest = 0; chest < shown.shop.gainCrew.Count; chest++)
        {
            var offer = shown.shop.gainCrew[chest];
            await Buy(captain, GameOrders.BuyCrew, [chest], (offer.gold, offer.gold > 0 ? 0 : offer.gem), p => p.daily.crewTs = harbour.World.Now + 10, (p, answer) =>
            {
                var drawn = answer["crewContent"]!.Make<List<string>>();
                Assert.Equal(offer.cnt, drawn.Count);
                foreach (var card in drawn) p.item.crew[card] = p.item.crew.GetValueOrDefault(card) + 1;
                p.daily.statistic.crew += offer.cnt;
                if (chest is 0 or 2) p.crew.rate![chest / 2]++;
            });
        }
        foreach (var (card, price) in CrewDB.crewDic.DistinctBy(static card => card.Value.level).Select(static card => (card.Key, shown.crewPriceInfo[card.Value.level])))
        {
            await Refuse(captain, GameOrders.CreateCrew, [card], p => (p.dust, p.item.crew) = (price.create - 1, new() { [card] = 9 }));
            harbour.Grant(captain, p => p.dust = price.create);
            await Get(captain, GameOrders.CreateCrew, [card], (p, _) =>
            {
                (p.dust, p.item.crew[card]) = (0, 10);
                p.daily.statistic.crew++;
            });
            await Refuse(captain, GameOrders.CreateCrew, [card], p => p.dust = 10_000);
            await Refuse(captain, GameOrders.DestroyCrew, [new Dictionary<string, int> { [card] = 11 }, Array.Empty<object>()]);
            await Get(captain, GameOrders.DestroyCrew, [new Dictionary<string, int> { [card] = 3 }, Array.Empty<object>()], (p, _) => (p.dust, p.item.crew[card]) = (10_000 + 3 * price.destroy, 7));
        }
    }

    [Fact]
    public async Task Each_medal_is_earned_by_its_own_deeds_and_pays_each_step_once()
    {
        using var captain = await Captain.Aboard(harbour, "a");
        var deeds = new Dictionary<string, Action<Player, int>>
        {
            ["written"] = static (p, times) => p.statistic.gameCenter = times, ["team"] = static (p, times) => p.statistic.clan = times, ["timely"] = static (p, parts) => p.statistic.donate = parts,
            ["steady"] = static (p, trophies) => p.statistic.score = trophies, ["ever"] = static (p, battles) => p.statistic.win = battles, ["trembling"] = static (p, ships) => p.statistic.kill = ships,
            ["combat"] = static (p, battles) => p.statistic.mvp = battles,
            // The build, and from there four parts and a step for each level.
            ["arms"] = static (p, steps) => Lay(p, 2, (steps + 4) / 5, 0, [.. Enumerable.Range(0, 4).Select(part => part < (steps + 4) % 5)]),
        };
        Assert.Equal(deeds.Keys.Order(), shown.achInfo.Select(static medal => medal.type).Where(static type => type != "honors").Order());
        foreach (var (medal, reach) in deeds)
        {
            var info = shown.achInfo.Find(info => info.type == medal)!;
            var steps = info.condition.SelectMany(static row => row).Zip(info.gem.SelectMany(static row => row)).ToList();
            if (steps.Distinct().Count() == 1) steps = steps[..1];
            foreach (var (step, (deed, gems)) in steps.Index())
            {
                await Refuse(captain, GameOrders.Achievement, [medal], p => reach(p, deed - 1));
                Assert.Equal(0, Kept(captain).GetAchieveNum());
                harbour.Grant(captain, p => reach(p, deed));
                Assert.Equal(1, Kept(captain).GetAchieveNum());
                await Get(captain, GameOrders.Achievement, [medal], (p, _) =>
                {
                    p.gem += gems;
                    p.ach.Steps(medal) = steps.Count == 1 ? Achievement.All : step + 1;
                });
            }
            await Refuse(captain, GameOrders.Achievement, [medal], p => reach(p, 1_000_000));
            harbour.Grant(captain, p => reach(p, 1));
        }
    }

    [Fact]
    public async Task Each_level_of_the_pass_gives_its_reward_once_to_who_has_its_crown()
    {
        using var captain = await Captain.Aboard(harbour, "a+regular");
        foreach (var (level, row) in PassDB.passRewards.Index())
        {
            object?[] claim = [level];
            void Ready(Player p, int reached, int crowns)
            {
                for (var ship = 0; ship < p.dock.ships.Count; ship++) Lay(p, ship, 0, parts: 1);
                (p.passport.passport_level, p.passport.gold_pass, p.passport.diamond_pass) = (reached, (crowns & 1) > 0, (crowns & 2) > 0);
            }
            await Refuse(captain, GameOrders.ClaimPassReward, claim, p => Ready(p, level - 1, crowns: 3));
            if (row.pass > 0) await Refuse(captain, GameOrders.ClaimPassReward, claim, p => Ready(p, level, crowns: 3 - row.pass));
            harbour.Grant(captain, p => Ready(p, level, crowns: row.pass));
            Assert.Equal(level, Kept(captain).passport.NextReward());
            await Get(captain, GameOrders.ClaimPassReward, claim, (p, answer) =>
            {
                p.passport.claims[level] = true;
                if (row.reward == "gold") p.gold += row.reward_cnt;
                else if (row.reward == "diamond") p.gem += row.reward_cnt;
                else Unpack(p, answer, row.reward[^1] - '0', p.arena);
            });
            await Refuse(captain, GameOrders.ClaimPassReward, claim);
        }
    }

    [Fact]
    public async Task The_trophy_road_gives_each_part_that_it_shows_when_its_league_is_reached()
    {
        using var captain = await Captain.Aboard(harbour, "a+regular");
        harbour.Grant(captain, static p => (p.arena, p.statistic.arena) = (0, 0));
        foreach (var (league, stop) in shown.trophyRewards.Index())
        {
            if (stop.category == "part") await Refuse(captain, GameOrders.GetRoadReward, []);
            harbour.Grant(captain, p => p.statistic.arena = league);
            Assert.Equal(stop.category == "part", (await captain.Login()).Make<Player>().CheckArenaRoadHasReward());
            if (stop.category == "part")
                await Get(captain, GameOrders.GetRoadReward, [], (p, answer) =>
                {
                    var (ship, part) = (int.Parse(stop.desc.Split(',')[0]), int.Parse(stop.desc.Split(',')[1]));
                    p.dock.ships[ship].modules[part]++;
                    p.statistic.road = answer["statistic"]!.Number("road");
                });
            await Refuse(captain, GameOrders.GetRoadReward, []);
        }
    }

    async Task Buy(Captain captain, string command, object?[] with, (int Gold, int Gems) price, Action<Player>? ready = null, Action<Player, Variant>? brings = null)
    {
        await Refuse(captain, command, with, p =>
        {
            ready?.Invoke(p);
            (p.gold, p.gem) = (Math.Max(0, price.Gold - 1), Math.Max(0, price.Gems - 1));
        });
        // Just enough of what it costs, and some of the other, to which something may be added.
        var (gold, gems) = (price.Gold > 0 ? 0 : 7, price.Gems > 0 ? 0 : 7);
        harbour.Grant(captain, p =>
        {
            ready?.Invoke(p);
            (p.gold, p.gem) = (price.Gold + gold, price.Gems + gems);
        });
        await Get(captain, command, with, (p, answer) =>
        {
            (p.gold, p.gem) = (gold, gems);
            brings?.Invoke(p, answer);
        });
    }
}
