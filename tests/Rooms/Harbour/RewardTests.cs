using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>What play has earned is paid once, as its window shows.</summary>
public sealed class RewardTests : AccountTest
{
    /// <summary>Refused while a little is missing, paid then, and refused the next time.</summary>
    async Task Earn(Captain captain, string command, object?[] with, Action<Player, bool> reach, Action<Player, Variant> brings)
    {
        await Refuse(captain, command, with, p => reach(p, false));
        harbour.Grant(captain, p => reach(p, true));
        await Get(captain, command, with, brings);
        await Refuse(captain, command, with);
    }

    [Fact]
    public async Task Each_medal_is_earned_by_its_own_deeds_and_pays_each_step_once()
    {
        using var captain = await Captain.Aboard(harbour, "a");
        var deeds = new Dictionary<string, Action<Player, int>>
        {
            ["written"] = static (p, times) => p.statistic.gameCenter = times,
            ["team"] = static (p, times) => p.statistic.clan = times,
            ["timely"] = static (p, parts) => p.statistic.donate = parts,
            ["steady"] = static (p, trophies) => p.statistic.score = trophies,
            ["ever"] = static (p, battles) => p.statistic.win = battles,
            ["trembling"] = static (p, ships) => p.statistic.kill = ships,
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
                await Refuse(captain, "achievement", [medal], p => reach(p, deed - 1));
                Assert.Equal(0, Kept(captain).GetAchieveNum());
                harbour.Grant(captain, p => reach(p, deed));
                Assert.Equal(1, Kept(captain).GetAchieveNum());
                await Get(captain, "achievement", [medal], (p, _) =>
                {
                    p.gem += gems;
                    p.ach.Steps(medal) = steps.Count == 1 ? Achievement.All : step + 1;
                });
            }
            await Refuse(captain, "achievement", [medal], p => reach(p, 1_000_000));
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
            await Refuse(captain, "passportClaim", claim, p => Ready(p, level - 1, crowns: 3));
            if (row.pass > 0) await Refuse(captain, "passportClaim", claim, p => Ready(p, level, crowns: 3 - row.pass));
            harbour.Grant(captain, p => Ready(p, level, crowns: row.pass));
            Assert.Equal(level, Kept(captain).passport.NextReward());
            await Get(captain, "passportClaim", claim, (p, answer) =>
            {
                p.passport.claims[level] = true;
                if (row.reward == "gold") p.gold += row.reward_cnt;
                else if (row.reward == "diamond") p.gem += row.reward_cnt;
                else Unpack(p, answer, row.reward[^1] - '0', p.arena);
            });
            await Refuse(captain, "passportClaim", claim);
        }
    }

    [Fact]
    public async Task The_trophy_road_gives_each_part_that_it_shows_when_its_league_is_reached()
    {
        using var captain = await Captain.Aboard(harbour, "a+regular");
        harbour.Grant(captain, static p => (p.arena, p.statistic.arena) = (0, 0));
        foreach (var (league, stop) in shown.trophyRewards.Index())
        {
            if (stop.category == "part") await Refuse(captain, "getRoadRewards", []);
            harbour.Grant(captain, p => p.statistic.arena = league);
            Assert.Equal(stop.category == "part", (await captain.Login()).Make<Player>().CheckArenaRoadHasReward());
            if (stop.category == "part")
                await Get(captain, "getRoadRewards", [], (p, answer) =>
                {
                    var (ship, part) = (int.Parse(stop.desc.Split(',')[0]), int.Parse(stop.desc.Split(',')[1]));
                    p.dock.ships[ship].modules[part]++;
                    p.statistic.road = answer["statistic"]!.Number("road");
                });
            await Refuse(captain, "getRoadRewards", []);
        }
    }

    [Fact]
    public async Task Each_task_and_each_chest_of_a_day_and_a_week_is_paid_once()
    {
        using var captain = await Captain.Aboard(harbour, "a+vip");
        foreach (var (quest, task) in shown.dailyTask.Select(static task => task.data).Index())
            if (typeof(DailyTaskStat).GetField(task.column) is { } deeds)
                await Earn(captain, "finishQuest", [quest],
                    reach: (p, isDone) => deeds.SetValue(p.daily.statistic = new(), task.condition - (isDone ? 0 : 1)),
                    brings: (p, _) =>
                    {
                        p.daily.finish.Add(quest);
                        p.daily.statistic.total += task.value;
                    });
        foreach (var league in leagues)
        {
            foreach (var (chest, reward) in shown.dailyRewards.Index()) await Open("dailyReward", chest, reward, league);
            foreach (var (chest, reward) in shown.weeklyRewards.Index()) await Open("weeklyReward", chest, reward, league);
        }

        Task Open(string command, int chest, TaskReward reward, int league)
        {
            var isWeekly = command == "weeklyReward";
            // Today counts for the week, too.
            var today = isWeekly ? 5 : reward.progress;
            return Earn(captain, command, [chest],
                reach: (p, isDone) =>
                {
                    p.daily.statistic = new() { arena = league, total = today - (isDone ? 0 : 1) };
                    (p.daily.weekly.total, p.daily.weekly.arena, p.daily.weekly.progress) = (reward.progress - today, league, 0);
                },
                brings: (p, _) =>
                {
                    (p.gold, p.dust) = (p.gold + reward.gold[league], p.dust + reward.dust[league]);
                    if (isWeekly) p.daily.weekly.progress = 1 << chest;
                    else p.daily.statistic.progress = 1 << chest;
                });
        }
    }

    [Fact]
    public async Task Each_day_has_its_gift_and_after_the_last_comes_the_first()
    {
        using var captain = await Captain.Aboard(harbour, "a+vip");
        foreach (var reward in shown.signRewards.Append(shown.signRewards[0]))
        {
            await Get(captain, "getCheckinReward", [], (p, _) =>
            {
                (p.gold, p.gem, p.dust) = (p.gold + reward.gold, p.gem + reward.gem, p.dust + reward.dust);
                p.daily.checkin.active = false;
            });
            harbour.World.ClockOffset += 86400;
            await captain.Login();
        }
    }

    [Fact]
    public async Task A_VIP_s_day_a_gift_that_waits_and_a_season_are_paid_once()
    {
        using var captain = await Captain.Aboard(harbour, "a+vip");
        var now = harbour.World.Now;
        await Earn(captain, "claimVipReward", [],
            reach: (p, isVip) => p.extData.vip = new() { expire_ts = now + (isVip ? 1 : 0), next_ts = now + 1 },
            brings: static (p, _) =>
            {
                p.gem += shown.vipRule.daily_diamond;
                p.extData.vip!.is_claimed = true;
            });
        harbour.Grant(captain, static p => p.reward = [new() { gold = 1 }, new() { gold = 30, gem = 40 }, new() { gem = 2 }]);
        await Get(captain, "getPlayerReward", [1, "en"], static (p, _) =>
        {
            (p.gold, p.gem) = (p.gold + 30, p.gem + 40);
            p.reward!.RemoveAt(1);
        });
        foreach (var league in leagues)
            await Earn(captain, "getLeagueReward", [0],
                reach: (p, isOver) => (p.crystal, harbour.World.Accounts.Open(p.id)!.league.chest) = (50, isOver ? league : 0),
                brings: (p, _) => (p.gem, p.gold, p.crystal) = (p.gem + shown.myleagueReward["gem"][league], p.gold + 50, 0));
    }

    [Fact]
    public async Task A_gift_code_brings_what_it_says_once_and_what_he_has_by_then_stays_his()
    {
        using var captain = await Captain.Aboard(harbour, "a+vip");
        var now = harbour.World.Now;
        foreach (var (code, gift) in Notices.Gifts.OrderByDescending(static gift => gift.Value.gold_pass))
        {
            await Get(captain, "giftCode", ["", code], (p, answer) =>
            {
                if (gift.chest >= 0) Unpack(p, answer, gift.chest, p.arena);
                (p.gold, p.gem) = (p.gold + gift.gold, p.gem + gift.gem);
                p.extData.vip!.expire_ts = Math.Max(p.extData.vip.expire_ts, now) + gift.vip * 86400;
                p.passport.gold_pass |= gift.gold_pass;
                p.passport.diamond_pass |= gift.diamond_pass;
            });
            await Refuse(captain, "giftCode", ["", code]);
        }
    }

    [Fact]
    public async Task What_was_collected_is_gone()
    {
        using var captain = await Captain.Aboard(harbour, "a+vip");
        harbour.Grant(captain, static p => (p.daily.statistic.total, p.passport.gold_pass, p.passport.diamond_pass) = (1000, true, true));
        // Whoever is here has done this quest.
        var signIn = GameDB.gameBase.DAILY_PROGRESS.FindIndex(static quest => quest.column == "login");
        foreach (var (command, arguments) in new (string, object[])[]
        {
            ("finishQuest", [signIn]), ("dailyReward", [0]), ("weeklyReward", [0]), ("passportClaim", [0]), ("claimVipReward", []), ("getPlayerReward", [0, "en"]),
        })
        {
            await captain.Expect(0, command, arguments);
            await captain.Expect(Refusal.Failed, command, arguments);
        }
    }

    [Fact]
    public async Task A_gift_code_is_read_however_it_is_typed_and_its_days_as_a_VIP_begin_at_once()
    {
        using var captain = await Captain.Aboard(harbour, "a");
        var (code, gift) = Notices.Gifts.First(static gift => gift.Value.vip > 0);
        var gems = Kept(captain).gem + gift.gem;
        Assert.Equal(gems, (await captain.Do("giftCode", "", $" {code.ToLowerInvariant()} ")).Number("gem"));
        await captain.Expect(Refusal.GiftTaken, "giftCode", "", code);
        // Its days as a VIP begin at once.
        Assert.Equal(gems + shown.vipRule.daily_diamond, (await captain.Do("claimVipReward")).Number("gem"));
        await captain.Expect(Refusal.GiftUnknown, "giftCode", "", "NOSUCHCODE");
    }

    [Theory]
    [InlineData("en", "^[ -~]+$"), InlineData("zh", @"\p{IsCJKUnifiedIdeographs}"), InlineData("ar", @"\p{IsArabic}")]
    public async Task A_letter_tells_in_the_player_s_language_the_code_that_brings_the_pass(string language, string letters)
    {
        using var captain = await Captain.Aboard(harbour, "a");
        var all = (await captain.Login())["noticeIds"]!.Items.Select(static id => id.ToString()).ToList();
        var notices = (await captain.Do("getNoticeContent", language, all)).Rows("notices").ToList();
        Assert.Equal(all.Count, notices.DistinctBy(static notice => notice.Text("title")).Count());
        var code = Notices.Gifts.First(static gift => gift.Value is { gold_pass: true, diamond_pass: true }).Key;
        Assert.Matches(letters, notices.Select(static notice => notice.Text("content")).Single(letter => letter.Contains(code)));
        var pass = (await captain.Do("giftCode", "", code))["passport"]!.Make<PassInfo>();
        Assert.True(pass is { gold_pass: true, diamond_pass: true });
    }
}
