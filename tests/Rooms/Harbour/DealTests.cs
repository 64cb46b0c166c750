/*
 * Plays a captain's purchases, upgrades, crew, rewards, renames and decks against the harbour and
 * takes the expected amounts from the tables in shown. Each test boards its own captain, sets up
 * his account, sends an order and describes in a delegate what that order should change; the
 * answer supplies what cannot be known beforehand, such as drawn cards. Buy wraps this for
 * whatever has a price: first a coin short, then with the exact sum. State runs on from step to
 * step, and a setup made for a refusal is often what the next order builds on, so steps cannot be
 * reordered freely.
 */
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>What a captain pays and gets is what the game's windows show: nothing for one coin less, and nothing else changes.</summary>
public sealed class DealTests : AccountTest
{
    /// <summary>Some leagues up to the last, and a ship of each quality.</summary>
    static readonly int[] leagues = [1, 9, shown.arenaInfo.Count - 1], ships = [.. shown.shipsBase.Select(static (ship, id) => (ship.quality, id)).DistinctBy(static ship => ship.quality).Select(static ship => ship.id)];

    /// <summary>
    /// Goes from goods with a fixed content to chests, whose price also depends on the captain's
    /// league. Chance touches the chests alone, so theirs are the expectations here that read the
    /// answer.
    /// </summary>
    [Fact]
    public async Task The_shop_takes_and_gives_what_stands_on_its_shelves()
    {
        using var captain = await Captain.Aboard(harbour, "a+regular");
        // Gold is paid for in gems. Buy leaves 7 gold in the purse before the order, so the bought
        // gold must be added to what is there and not replace it.
        for (var i = 0; i < shown.shop.buyGold.Count; i++)
            await Buy(captain, GameOrders.Exchange, [i], (0, shown.shop.buyGold[i].gem), brings: (p, _) => p.gold += shown.shop.buyGold[i].gold);
        // The tokens of this kind start at 7 for the same reason: a pack of 10 would have to end
        // at 17, and a server that overwrote the count would be caught.
        for (var i = 0; i < shown.shop.buyTT.Count; i++)
            await Buy(captain, GameOrders.BuyTradeToken, [i], (0, shown.shop.buyTT[i].price), p => p.extData.trade_tokens[i] = 7, (p, _) => p.extData.trade_tokens[i] += shown.shop.buyTT[i].count);
        foreach (var ship in ships)
        {
            // The quality of the ship, not the ship itself, picks the row of the price tables,
            // which is why one ship of each quality is enough.
            var (quality, count) = (shown.shipsBase[ship].quality, 2);
            // The order names a ship and one of its four parts, here part 3. The ship has one part
            // of each kind beforehand, so the pack's count comes on top of 1, and the pack of that
            // part is then no longer on offer.
            await Buy(captain, GameOrders.BuyShip2, [ship, 3], (0, shown.shop.buyOffer.shipPack[quality].price), p => Lay(p, ship, 0, parts: 1), (p, _) =>
            {
                p.dock.ships[ship].modules[3] += shown.shop.buyOffer.shipPack[quality].count;
                p.dock.ships[ship].pack[3] = false;
            });
            // The pack for part 3 was used up by the purchase above. With 100,000 gems in hand the
            // refusal cannot come from the price.
            await Refuse(captain, GameOrders.BuyShip2, [ship, 3], static p => p.gem = 100_000);
            // What no ship can use any more is paid for.
            harbour.Grant(captain, p => Lay(p, ship, 0, parts: 10_000));
            // With 10,000 parts laid in, the pack adds none: its gems are still taken, and each
            // part in it is turned into gold at the overPartPrice of the quality. Part 2 is used
            // because the pack of part 3 is already gone.
            await Get(captain, GameOrders.BuyShip2, [ship, 2], (p, _) =>
            {
                var pack = shown.shop.buyOffer.shipPack[quality];
                (p.gem, p.gold, p.dock.ships[ship].pack[2]) = (p.gem - pack.price, p.gold + pack.count * shown.overPartPrice[quality], false);
            });
            // Slot 1 of the daily parts offers five of part 2 of this ship. Two are bought at
            // twice the single price in gold, so the ship goes from 1 to 3 parts and the slot from
            // 5 to 3.
            await Buy(captain, GameOrders.BuyModule, [1, count], (count * shown.shop.buyProp[quality].price, 0), p =>
            {
                Lay(p, ship, 0, parts: 1);
                p.daily.modules[1] = new() { shipId = ship, index = 2, baseCount = 5, count = 5 };
            }, (p, _) => (p.dock.ships[ship].modules[2], p.daily.modules[1].count) = (1 + count, 5 - count));
            // Three are left in the slot, so four are asked for, with gold enough that the stock
            // is what stands in the way.
            await Refuse(captain, GameOrders.BuyModule, [1, 5 - count + 1], static p => p.gold = 1_000_000);
        }
        foreach (var league in leagues)
        {
            // A chest may hold parts of any ship, so all of them are set to the same low stock
            // before it is opened, and the league that decides its content is set with them.
            harbour.Grant(captain, p =>
            {
                for (var ship = 0; ship < p.dock.ships.Count; ship++) Lay(p, ship, 0, parts: 1);
                (p.arena, p.daily.pack.free) = (league, true);
            });
            // Number 4 is the free daily pack here, while a won chest goes by its place among the
            // bonus chests. It unpacks as quality 0 and can be had until its free mark is cleared.
            await Get(captain, GameOrders.OpenChest, [4], (p, answer) =>
            {
                Unpack(p, answer, 0, league);
                p.daily.pack.free = false;
            });
            // Prices are listed by league. Chest7 is sold for gold and the others for gems, so the
            // pair given to Buy has its price on one side and zero on the other.
            foreach (var (chest, prices) in shown.shop.buyChest)
                await Buy(captain, GameOrders.BuyChest, [chest], chest == "chest7" ? (prices[league], 0) : (0, prices[league]), p =>
                {
                    // Puts the chest on today's offer and clears the record of bought ones.
                    // Without this, the purchase made for the previous league would still be on
                    // that record.
                    for (var ship = 0; ship < p.dock.ships.Count; ship++) Lay(p, ship, 0, parts: 1);
                    (p.arena, p.daily.pack.content, p.extData.pack) = (league, ["chest7", chest], []);
                }, (p, answer) =>
                {
                    // The last digit of the name is the quality of the chest: "chest7" unpacks as
                    // 7 and "shop2" as 2. Names beginning with "shop" use up one of their daily
                    // limit, the rest are noted with the refresh time of the day's offer.
                    Unpack(p, answer, chest[^1] - '0', league);
                    if (chest.StartsWith("shop")) p.daily.chestLimit[chest]--;
                    else p.extData.pack[chest] = [p.daily.refreshTs];
                });
        }
        // The limit of this chest is set to zero while the gems are plentiful, so the limit has to
        // be what refuses it.
        await Refuse(captain, GameOrders.BuyChest, ["shop2"], static p => (p.gem, p.daily.chestLimit["shop2"]) = (100_000, 0));
        // Chest8 has not been bought, but the day offers chest7 and chest9, and a chest outside
        // the offer is not sold.
        await Refuse(captain, GameOrders.BuyChest, ["chest8"], static p => (p.daily.pack.content, p.extData.pack) = (["chest7", "chest9"], []));
    }

    /// <summary>
    /// Opens the same chest four times, with and without the two bonuses, to show that they
    /// multiply: 1, 2, 1.5 and, with both, 2 * 1.5 = 3 times the content.
    /// </summary>
    [Fact]
    public async Task A_chest_that_was_won_holds_twice_as_much_for_the_best_player_and_more_in_a_festival()
    {
        const int Quality = 2, League = 5;
        using var captain = await Captain.Aboard(harbour, "a+regular");
        foreach (var (isBest, plus) in new[] { (false, 1), (true, 1), (false, 1.5f), (true, 1.5f) })
        {
            harbour.Grant(captain, p =>
            {
                for (var ship = 0; ship < p.dock.ships.Count; ship++) Lay(p, ship, 0, parts: 1);
                // A festival is attached to the chest itself and is null when there is none, so a
                // factor of 1 is tested as a chest without a festival and not as one with a factor
                // of 1.
                p.bonus.chests[0] = new() { quality = Quality, arena = League, ts = 1, mvp = isBest, festival = plus > 1 ? new() { plus = plus } : null };
            });
            await Get(captain, GameOrders.OpenChest, [0], (p, answer) =>
            {
                // The chest's own quality and league are expected to count. Its place is kept and
                // marked empty with its time cleared; it is not removed from the list.
                Unpack(p, answer, Quality, League, (isBest ? 2 : 1) * plus);
                (p.bonus.chests[0].empty, p.bonus.chests[0].ts) = (true, 0);
            });
        }
    }

    /// <summary>
    /// Takes one ship of each quality from unbuilt to its highest level. Every level after the
    /// build has two stages: the four parts are enhanced for parts and gold, and then the ship
    /// itself is raised for gold.
    /// </summary>
    [Fact]
    public async Task Each_step_of_a_ship_takes_its_parts_and_its_gold()
    {
        using var captain = await Captain.Aboard(harbour, "a+regular");
        foreach (var ship in ships)
            for (var level = 0; level < shown.upgrade[shown.shipsBase[ship].quality].Count; level++)
            {
                // The row at index level is the step from that level to the next. Row 0 is
                // therefore the build, and the number of rows is the highest level.
                var step = shown.upgrade[shown.shipsBase[ship].quality][level];
                if (level == 0)
                {
                    // Building takes step.count of each of the four parts, and exactly that many
                    // are there, so all four stocks must end at zero on level 1.
                    await Buy(captain, GameOrders.BuildShip, [ship], (step.gold, 0), p => Lay(p, ship, 0, step.count), (p, answer) => Grow(p, answer, 1, [0, 0, 0, 0]));
                    await Refuse(captain, GameOrders.BuildShip, [ship], p => Lay(p, ship, 0, step.count - 1));
                    continue;
                }
                // Parts 0 and 2 are enhanced in one order, which costs the step's gold twice.
                // Leaving out 1 and 3 shows that the order touches the named parts alone.
                await Buy(captain, GameOrders.UpgradeModule, [new[] { 0, 2 }, ship], (2 * step.gold, 0), p => Lay(p, ship, level, step.count), (p, answer) =>
                {
                    // The named parts have spent their stock and are marked, the other two keep
                    // step.count and stay unmarked. The level does not change yet.
                    Grow(p, answer, level, [0, step.count, 0, step.count], [true, false, true, false]);
                    p.daily.statistic.module += 2;
                });
                await Refuse(captain, GameOrders.UpgradeModule, [new[] { 2 }, ship], p => Lay(p, ship, level, step.count - 1));
                // Part 2 is not enhanced, and the 500 spare parts of each kind do not make up for
                // that.
                await Refuse(captain, GameOrders.UpgradeShip, [ship], p => Lay(p, ship, level, 500, [true, true, false, true]));
                // With all four enhanced the ship rises for gold alone: the three spare parts of
                // each kind are still there afterwards, and the marks are gone for the new level.
                await Buy(captain, GameOrders.UpgradeShip, [ship], (step.gold, 0), p => Lay(p, ship, level, 3, [true, true, true, true]), (p, answer) => Grow(p, answer, level + 1, [3, 3, 3, 3]));

                // Writes the ship's expected state into p: its level, its four stocks and its
                // marks, where leaving out enhanced stands for a ship just built or raised. It
                // also checks the crew that came with the answer and takes it over.
                void Grow(Player p, Variant answer, int to, List<int> parts, List<bool>? enhanced = null)
                {
                    // Lay gives all four parts the same stock, so the differing stocks have to be
                    // written after it.
                    Lay(p, ship, to, 0, enhanced);
                    p.dock.ships[ship].modules = parts;
                    // A whole ship needs no more packs.
                    if (to == shown.upgrade[shown.shipsBase[ship].quality].Count) p.dock.ships[ship].pack = [false, false, false, false];
                    // Each step teaches the captain something, and each of his levels opens a place in every deck.
                    var (before, crew) = (p.crew.caption.exp, answer["crew"]!.Make<Crew>());
                    // The gain in experience is not foretold, only that there is one. The level
                    // must be the number of thresholds reached: were they 0, 10 and 30, then 12
                    // points would make level 2, and each deck would have two places.
                    Assert.True(crew.caption.exp > before && crew.caption.level == shown.crewExp.Count(exp => exp <= crew.caption.exp) && crew.decks.TrueForAll(deck => deck.crews.Count == crew.caption.level));
                    p.crew = crew;
                }
            }
    }

    /// <summary>
    /// Buys each crew chest once at its price, then draws on to see the guarantee at work, and last
    /// makes and dismisses one card of each level. The draws rely on the first purchases having
    /// been counted.
    /// </summary>
    [Fact]
    public async Task Crew_costs_and_brings_what_its_chests_and_cards_say()
    {
        using var captain = await Captain.Aboard(harbour, "a+regular");
        for (var chest = 0; chest < shown.shop.gainCrew.Count; chest++)
        {
            var offer = shown.shop.gainCrew[chest];
            // An offer with a gold price is paid in gold and any other in gems, so the pair never
            // asks for both.
            await Buy(captain, GameOrders.BuyCrew, [chest], (offer.gold, offer.gold > 0 ? 0 : offer.gem), p => p.daily.crewTs = harbour.World.Now + 10, (p, answer) =>
            {
                var drawn = answer["crewContent"]!.Make<List<string>>();
                Assert.Equal(offer.cnt, drawn.Count);
                // The same card may be drawn twice in one chest, so each is counted singly,
                // starting from zero for a card he did not have.
                foreach (var card in drawn) p.item.crew[card] = p.item.crew.GetValueOrDefault(card) + 1;
                p.daily.statistic.crew += offer.cnt;
                // The small chests, 0 and 2, count their draws in rate[0] and rate[1]. The large
                // ones leave both counts alone.
                if (chest is 0 or 2) p.crew.rate![chest / 2]++;
            });
        }
        // A good one is guaranteed with each of the large chests, and with a small one when its count has come to the end.
        for (var draw = 0; draw < 60; draw++)
        {
            // The purse is filled anew before each draw, so that sixty draws cannot fail for lack
            // of money.
            harbour.Grant(captain, static p => (p.gold, p.gem) = (10_000, 1000));
            var (chest, crew) = (draw % 4, Kept(captain).crew);
            // A large chest is sure at once. For a small one the count runs in fives and the
            // purchase above was its first: draw 0 finds 4 left, draw 12 finds 1 and is sure, and
            // draw 16 starts again at 5.
            var left = chest % 2 == 1 ? 1 : chest == 0 ? crew.GetLowerTimes() : crew.GetHigherTimes();
            // The first ones were drawn above.
            if (chest % 2 == 0) Assert.Equal((draw, 5 - (draw / 4 + 1) % 5), (draw, left));
            var isSure = left == 1;
            var best = (await captain.Do(GameOrders.BuyCrew, chest))["crewContent"]!.Make<List<string>>().Max(static card => CrewDB.crewDic[card].level);
            // A sure draw must hold a card of level 1 or better from chests 0 and 1, and of level
            // 3 or better from chests 2 and 3. Other draws may bring anything.
            Assert.True(!isSure || best >= (chest < 2 ? 1 : 3), $"Draw {draw} from chest {chest} brings level {best}");
        }
        // Prices go by the level of a card, so the first card found of each level stands for all
        // of that level.
        foreach (var (card, price) in CrewDB.crewDic.DistinctBy(static card => card.Value.level).Select(static card => (card.Key, shown.crewPriceInfo[card.Value.level])))
        {
            // One grain of dust is missing. The nine cards set here stay for the next order, which
            // makes the tenth.
            await Refuse(captain, GameOrders.CreateCrew, [card], p => (p.dust, p.item.crew) = (price.create - 1, new() { [card] = 9 }));
            harbour.Grant(captain, p => p.dust = price.create);
            await Get(captain, GameOrders.CreateCrew, [card], (p, _) =>
            {
                (p.dust, p.item.crew[card]) = (0, 10);
                p.daily.statistic.crew++;
            });
            // Ten of a card are the most that can be made: the eleventh is refused although the
            // dust would do.
            await Refuse(captain, GameOrders.CreateCrew, [card], p => p.dust = 10_000);
            await Refuse(captain, GameOrders.DestroyCrew, [new Dictionary<string, int> { [card] = 11 }, Array.Empty<object>()]);
            // The dust is still the 10,000 from the refusal above. Three of the ten cards go at
            // the destroy price and seven remain; the empty array takes the place of the decks.
            await Get(captain, GameOrders.DestroyCrew, [new Dictionary<string, int> { [card] = 3 }, Array.Empty<object>()], (p, _) => (p.dust, p.item.crew[card]) = (10_000 + 3 * price.destroy, 7));
        }
    }

    /// <summary>
    /// Brings each medal one deed short of a step and then exactly to it, and collects it. The
    /// count of medals to collect must be 0 before and 1 after, so no other medal may have an open
    /// step meanwhile.
    /// </summary>
    [Fact]
    public async Task Each_medal_is_earned_by_its_own_deeds_and_pays_each_step_once()
    {
        using var captain = await Captain.Aboard(harbour, "a");
        // Says for each type of medal which number of the account it follows. For "arms" one
        // number stands for the whole growth of ship 2: 1 is the build, 2 to 5 enhance the four
        // parts of level 1, and 6 is level 2 with none enhanced, as (6 + 4) / 5 = 2 and (6 + 4) %
        // 5 = 0.
        var deeds = new Dictionary<string, Action<Player, int>>
        {
            ["written"] = static (p, times) => p.statistic.gameCenter = times, ["team"] = static (p, times) => p.statistic.clan = times, ["timely"] = static (p, parts) => p.statistic.donate = parts,
            ["steady"] = static (p, trophies) => p.statistic.score = trophies, ["ever"] = static (p, battles) => p.statistic.win = battles, ["trembling"] = static (p, ships) => p.statistic.kill = ships,
            ["combat"] = static (p, battles) => p.statistic.mvp = battles,
            // The build, and from there four parts and a step for each level.
            ["arms"] = static (p, steps) => Lay(p, 2, (steps + 4) / 5, 0, [.. Enumerable.Range(0, 4).Select(part => part < (steps + 4) % 5)]),
        };
        // A medal added to the table without a deed here fails at this line and cannot go
        // untested. "honors" is left out on purpose.
        Assert.Equal(deeds.Keys.Order(), shown.achInfo.Select(static medal => medal.type).Where(static type => type != "honors").Order());
        foreach (var (medal, reach) in deeds)
        {
            var info = shown.achInfo.Find(info => info.type == medal)!;
            // Conditions and gems are both tables of rows. They are flattened in the same order
            // and paired, so the two must have the same shape for a deed to meet its own gems.
            var steps = info.condition.SelectMany(static row => row).Zip(info.gem.SelectMany(static row => row)).ToList();
            // A medal whose pairs are all alike has a single step, and collecting it finishes the
            // medal at once.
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
                    // The account stores how many steps were collected, except that a medal with a
                    // single step is marked with Achievement.All.
                    p.ach.Steps(medal) = steps.Count == 1 ? Achievement.All : step + 1;
                });
            }
            // All steps are collected, so even a million deeds bring nothing more.
            await Refuse(captain, GameOrders.Achievement, [medal], p => reach(p, 1_000_000));
            // Puts the deeds back to one, so that the million does not run on into the next
            // medal's turn.
            harbour.Grant(captain, p => reach(p, 1));
        }
    }

    /// <summary>
    /// Climbs the pass level by level. Each reward is tried one level too early, without its crown,
    /// with exactly what it needs, and once more after it was paid.
    /// </summary>
    [Fact]
    public async Task Each_level_of_the_pass_gives_its_reward_once_to_who_has_its_crown()
    {
        using var captain = await Captain.Aboard(harbour, "a+regular");
        foreach (var (level, row) in PassDB.passRewards.Index())
        {
            object?[] claim = [level];
            // Crowns is a set of bits: 1 is the gold pass, 2 the diamond pass, 3 both.
            void Ready(Player p, int reached, int crowns)
            {
                for (var ship = 0; ship < p.dock.ships.Count; ship++) Lay(p, ship, 0, parts: 1);
                (p.passport.passport_level, p.passport.gold_pass, p.passport.diamond_pass) = (reached, (crowns & 1) > 0, (crowns & 2) > 0);
            }
            await Refuse(captain, GameOrders.ClaimPassReward, claim, p => Ready(p, level - 1, crowns: 3));
            // Gives him the crown that is not asked for: a reward of pass 1 is tried with 3 - 1 =
            // 2, the diamond pass alone. Rewards of pass 0 need no crown and cannot be refused for
            // one.
            if (row.pass > 0) await Refuse(captain, GameOrders.ClaimPassReward, claim, p => Ready(p, level, crowns: 3 - row.pass));
            harbour.Grant(captain, p => Ready(p, level, crowns: row.pass));
            // The lower levels were claimed in earlier rounds, so the next reward must be this
            // one. Claiming in another order would break this.
            Assert.Equal(level, Kept(captain).passport.NextReward());
            await Get(captain, GameOrders.ClaimPassReward, claim, (p, answer) =>
            {
                p.passport.claims[level] = true;
                // Whatever is neither gold nor diamond is a chest, with its quality in the last
                // digit of the name.
                if (row.reward == "gold") p.gold += row.reward_cnt;
                else if (row.reward == "diamond") p.gem += row.reward_cnt;
                else Unpack(p, answer, row.reward[^1] - '0', p.arena);
            });
            await Refuse(captain, GameOrders.ClaimPassReward, claim);
        }
    }

    /// <summary>
    /// Walks up the leagues in order. Stops with a part pay once, and the other stops must neither
    /// announce nor pay anything.
    /// </summary>
    [Fact]
    public async Task The_trophy_road_gives_each_part_that_it_shows_when_its_league_is_reached()
    {
        using var captain = await Captain.Aboard(harbour, "a+regular");
        harbour.Grant(captain, static p => (p.arena, p.statistic.arena) = (0, 0));
        foreach (var (league, stop) in shown.trophyRewards.Index())
        {
            // The highest league reached is still that of the previous round, so this part is not
            // due yet.
            if (stop.category == "part") await Refuse(captain, GameOrders.GetRoadReward, []);
            harbour.Grant(captain, p => p.statistic.arena = league);
            // Reads the account that a login sends, since the captain's own view must announce a
            // reward exactly where one can be fetched.
            Assert.Equal(stop.category == "part", (await captain.Login()).Make<Player>().CheckArenaRoadHasReward());
            if (stop.category == "part")
                await Get(captain, GameOrders.GetRoadReward, [], (p, answer) =>
                {
                    // The description begins with the ship and the part, separated by a comma:
                    // "4,2" would be part 2 of ship 4.
                    var (ship, part) = (int.Parse(stop.desc.Split(',')[0]), int.Parse(stop.desc.Split(',')[1]));
                    p.dock.ships[ship].modules[part]++;
                    p.statistic.road = answer["statistic"]!.Number("road");
                });
            await Refuse(captain, GameOrders.GetRoadReward, []);
        }
    }

    [Fact]
    public async Task What_a_day_a_week_and_a_season_have_earned_is_paid_once_as_its_window_shows()
    {
        using var captain = await Captain.Aboard(harbour, "a+vip");
        // The pattern for a reward that is earned: refused when reach is told false, paid when
        // told true, refused when asked again. The last refusal has no setup, because a fresh one
        // would wipe out the mark that it was paid.
        async Task Earn(string command, object?[] with, Action<Player, bool> reach, Action<Player, Variant> brings)
        {
            await Refuse(captain, command, with, p => reach(p, false));
            harbour.Grant(captain, p => reach(p, true));
            await Get(captain, command, with, brings);
            await Refuse(captain, command, with);
        }

        // A task names the counter it follows. Those whose column is not a field of DailyTaskStat
        // are passed over. The statistic is made new each time, so the total starts at zero and
        // one deed less than the condition must be refused.
        foreach (var (quest, task) in shown.dailyTask.Select(static task => task.data).Index())
            if (typeof(DailyTaskStat).GetField(task.column) is { } deeds)
                await Earn(GameOrders.finishQuest, [quest], (p, isDone) => deeds.SetValue(p.daily.statistic = new(), task.condition - (isDone ? 0 : 1)), (p, _) =>
                {
                    p.daily.finish.Add(quest);
                    p.daily.statistic.total += task.value;
                });
        // For a weekly reward five points are put on today and the rest on the week: 20 would be
        // 15 + 5, and 15 + 4 is refused. A daily one has all its points today. Both pay by the
        // league noted with the points, not by the captain's current one.
        foreach (var league in leagues)
            foreach (var (command, rewards) in new[] { (GameOrders.dailyReward, shown.dailyRewards), (GameOrders.weeklyReward, shown.weeklyRewards) })
                foreach (var (chest, reward) in rewards.Index())
                    await Earn(command, [chest], (p, isDone) =>
                    {
                        // Today counts for the week, too.
                        var today = command == GameOrders.weeklyReward ? 5 : reward.progress;
                        (p.daily.statistic, p.daily.weekly.total) = (new() { arena = league, total = today - (isDone ? 0 : 1) }, reward.progress - today);
                        (p.daily.weekly.arena, p.daily.weekly.progress) = (league, 0);
                    }, (p, _) =>
                    {
                        (p.gold, p.dust) = (p.gold + reward.gold[league], p.dust + reward.dust[league]);
                        // Paid chests are kept as bits, so chest 2 sets 1 << 2 = 4. The setup
                        // cleared the others, so the mark stands alone.
                        if (command == GameOrders.weeklyReward) p.daily.weekly.progress = 1 << chest;
                        else p.daily.statistic.progress = 1 << chest;
                    });
        // After the last gift comes the first.
        foreach (var reward in shown.signRewards.Append(shown.signRewards[0]))
        {
            await Get(captain, GameOrders.GetCheckinReward, [], (p, _) =>
            {
                (p.gold, p.gem, p.dust) = (p.gold + reward.gold, p.gem + reward.gem, p.dust + reward.dust);
                p.daily.checkin.active = false;
            });
            // The gift is given once a day. The clock moves on by a day and the captain logs in
            // again before he asks for the next one.
            harbour.World.ClockOffset += 86400;
            await captain.Login();
        }
        // Taken after the clock has been moved, because the expiry times below are measured from
        // it.
        var now = harbour.World.Now;
        // A membership that expires at this very moment no longer pays, while one with a second
        // left does.
        await Earn(GameOrders.ClaimVipReward, [], (p, isVip) => p.extData.vip = new() { expire_ts = now + (isVip ? 1 : 0), next_ts = now + 1 }, static (p, _) =>
        {
            p.gem += shown.vipRule.daily_diamond;
            p.extData.vip!.is_claimed = true;
        });
        // The reward in the middle is fetched, so that a mix-up of places would show in the
        // amounts and in the two that must remain.
        harbour.Grant(captain, static p => p.reward = [new() { gold = 1 }, new() { gold = 30, gem = 40 }, new() { gem = 2 }]);
        await Get(captain, GameOrders.GetPlayerReward, [1, "en"], static (p, _) =>
        {
            (p.gold, p.gem) = (p.gold + 30, p.gem + 40);
            p.reward!.RemoveAt(1);
        });
        // The league's chest is kept with the account in the world, apart from the player, and
        // zero means that there is none to fetch. Its gems go by the league, and the 50 crystals
        // turn into 50 gold.
        foreach (var league in leagues)
            await Earn(GameOrders.GetLeagueReward, [0], (p, isOver) => (p.crystal, harbour.World.Accounts.Open(p.id)!.league.chest) = (50, isOver ? league : 0),
                (p, _) => (p.gem, p.gold, p.crystal) = (p.gem + shown.myleagueReward["gem"][league], p.gold + 50, 0));
        // What he has by then stays his.
        foreach (var (code, gift) in Notices.Gifts.OrderByDescending(static gift => gift.Value.gold_pass))
        {
            // A negative chest means none. Days of membership are added to what is left, or to now
            // if it has run out: from now + 1, two days lead to now + 1 + 172,800. Gifts with the
            // gold pass come first, so later ones without it must not take it away.
            await Get(captain, GameOrders.GiftCode, ["", code], (p, answer) =>
            {
                if (gift.chest >= 0) Unpack(p, answer, gift.chest, p.arena);
                (p.gold, p.gem, p.extData.vip!.expire_ts) = (p.gold + gift.gold, p.gem + gift.gem, Math.Max(p.extData.vip.expire_ts, now) + gift.vip * 86400);
                (p.passport.gold_pass, p.passport.diamond_pass) = (p.passport.gold_pass || gift.gold_pass, p.passport.diamond_pass || gift.diamond_pass);
            });
            await Refuse(captain, GameOrders.GiftCode, ["", code]);
        }
    }

    [Fact]
    public async Task A_name_costs_more_each_time_and_spare_parts_bring_their_price()
    {
        using var captain = await Captain.Aboard(harbour, "a+regular");
        // Runs one round past the end of the list, to show that the last price holds from then on:
        // with three prices the fourth name costs the same as the third.
        for (var times = 0; times <= shown.renameCost.Count; times++)
        {
            var price = shown.renameCost[Math.Min(times, shown.renameCost.Count - 1)];
            // A free name cannot be a coin short, so the refusal is tried when there is a price.
            if (price > 0) await Refuse(captain, GameOrders.Rename, [$"Marlow {times}", "US"], p => p.gem = price - 1);
            harbour.Grant(captain, p => p.gem = price);
            await Get(captain, GameOrders.Rename, [$"Marlow {times}", "US"], (p, _) => (p.name, p.region, p.gem, p.renameTime) = ($"Marlow {times}", "US", 0, times + 1));
        }
        foreach (var ship in ships)
        {
            // Leaves out the build, as the ship already stands at level 1. What remains is the
            // number of each part it can still use on its way to the top.
            var (quality, need) = (shown.shipsBase[ship].quality, shown.upgrade[shown.shipsBase[ship].quality].Skip(1).Sum(static step => step.count));
            // Exactly what the ship needs is not spare, so there is nothing to sell.
            await Refuse(captain, GameOrders.SellModule, [ship], p => Lay(p, ship, 1, need));
            harbour.Grant(captain, p => p.dock.ships[ship].modules = [need - 1, need, need + 1, need + 5]);
            // Of need - 1, need, need + 1 and need + 5 the last two have 1 and 5 to spare. These
            // six bring gold, the stocks fall to need, and the lower two stay as they are.
            await Get(captain, GameOrders.SellModule, [ship], (p, _) => (p.dock.ships[ship].modules, p.gold) = ([need - 1, need, need, need], p.gold + 6 * shown.overPartPrice[quality]));
        }
    }

    /// <summary>
    /// The harbour does not refuse a deck with unfitting cards but leaves their places empty, so
    /// the expectation is the cleaned deck and not the one that was sent.
    /// </summary>
    [Fact]
    public async Task A_deck_takes_cards_that_are_there_each_in_a_place_of_its_colour()
    {
        using var captain = await Captain.Aboard(harbour, "a+regular");
        var cards = shown.crewColorOrder.Distinct().ToDictionary(static color => color, static color => CrewDB.crewDic.First(card => card.Value.color == color).Key);
        // Fitting repeats a card wherever its colour comes again, although he has just one of
        // each. For the colours red, blue, red it is the cards r, b, r, and r, b and an empty
        // place are what he may keep.
        List<string> empty = [.. shown.crewColorOrder.Select(static _ => "")], fitting = [.. shown.crewColorOrder.Select(color => cards[color])];
        harbour.Grant(captain, p =>
        {
            p.item.crew = cards.Values.ToDictionary(static card => card, static _ => 1);
            foreach (var deck in p.crew.decks) deck.crews = [.. empty];
        });
        // One of each colour is there, and its second place stays empty.
        List<string> taken = [.. fitting.Select((card, place) => fitting.IndexOf(card) == place ? card : "")];
        // Only one deck sails: the same card may serve in each.
        foreach (var deck in new[] { 1, 2 }) await Deploy(deck, fitting, taken);
        // Whoever is dismissed leaves his deck, too.
        await captain.Do(GameOrders.DestroyCrew, new Dictionary<string, int> { [fitting[0]] = 1 }, Kept(captain).crew.decks);
        // The dismissed card must have left the deck, and the other cards must still be there. The
        // second part would catch a server that empties the whole deck.
        Assert.Equal((false, true), (Kept(captain).crew.decks[1].crews.Contains(fitting[0]), Kept(captain).crew.decks[1].crews.Exists(static card => card != "")));
        // Every place gets a card that he owns but of another colour, so colour is what keeps them
        // all out.
        await Deploy(0, [.. shown.crewColorOrder.Select(color => cards.First(card => card.Key != color).Value)], empty);
        // An unknown name is dropped, and a list that is too short is filled up with empty places.
        await Deploy(1, ["Nobody"], empty);
        Assert.Equal("Hunters", (await captain.Do(GameOrders.RenameDeck, 2, "Hunters"))["name"]!.ToString());
        Assert.Equal("Hunters", Kept(captain).crew.decks[2].name);
        await Refuse(captain, GameOrders.RenameDeck, [2, " "]);

        // The order carries all decks at once. The others are sent as they are kept at that
        // moment, so a change to any of them would show as a difference.
        Task Deploy(int deck, List<string> crews, List<string> taken) => Get(captain, GameOrders.DeployCrews,
            [Kept(captain).crew.decks.Select((own, i) => new Deck { name = own.name, crews = i == deck ? crews : own.crews }).ToList()], (p, _) => p.crew.decks[deck].crews = taken);
    }

    /// <summary>
    /// Tries a purchase a coin short and then with the exact price. At least one side of the price
    /// must be above zero, or nothing would be missing in the first attempt. Ready runs before
    /// both, since the refused order must meet the same account as the paid one.
    /// </summary>
    async Task Buy(Captain captain, string command, object?[] with, (int Gold, int Gems) price, Action<Player>? ready = null, Action<Player, Variant>? brings = null)
    {
        // The purse is written after ready, so no setup can add the missing coin. The side without
        // a price stays at zero rather than falling below it.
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
        // Money is settled first and brings comes on top. For 100 gems that buy 500 gold the purse
        // goes from 7 gold and 100 gems to 507 and 0.
        await Get(captain, command, with, (p, answer) =>
        {
            (p.gold, p.gem) = (gold, gems);
            brings?.Invoke(p, answer);
        });
    }
}
