/*
 * Checks what the harbour renews at the turn of a day, week or month, and that it recovers when
 * its clock has run ahead and is set back. The tests shift harbour.World.ClockOffset, let a
 * command such as a login or refreshShop bring the account up to date, and then read the answer or
 * the kept account. Grants beforehand leave used-up allowances or progress behind, so that a reset
 * can be told from a value that was never touched.
 */
using System.Text.RegularExpressions;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>What begins anew, and when.</summary>
public sealed class CalendarTests : AccountTest
{
    [Fact]
    public async Task Midnight_a_monday_and_the_first_of_a_month_begin_anew_what_is_theirs_and_nothing_else()
    {
        var captain = await Officer("a");
        // Made from the answer, so later grants do not change it. It shows how a fresh day has to
        // look.
        var begin = (await captain.Login()).Make<Player>();
        var (first, packs) = (begin.daily, begin.dock.ships.Select(static ship => string.Join(' ', ship.pack)).ToList());
        // Forty days in a row contain at least five Mondays and the first of a month, whatever day
        // the test starts on.
        for (var day = 0; day < 40; day++)
        {
            // Uses up what a day gives back, and sets the pass to values that must outlast
            // midnight.
            harbour.Grant(captain, static p =>
            {
                (p.daily.statistic, p.daily.finish) = (new() { total = 10, kill = 5, battle = 2, progress = 1 }, [1]);
                (p.daily.donates, p.daily.trades, p.daily.battleReward, p.daily.pack.free) = (4, 3, 0, false);
                foreach (var chest in p.daily.chestLimit.Keys) p.daily.chestLimit[chest] = 0;
                foreach (var ship in p.dock.ships) ship.pack = [false, false, false, false];
                (p.passport.passport_level, p.passport.level_progress, p.passport.claims[0]) = (3, 2, true);
            });
            // Read before midnight, because the day's total of 10 is added to the week when the
            // day closes.
            var week = Kept(captain).daily.weekly.total;
            harbour.World.ClockOffset += 86400;
            var now = (await captain.Login()).Make<Player>();
            var (daily, done) = (now.daily, now.daily.statistic);
            Assert.Equal((0, 0, 0, 0), (done.total, done.kill, done.battle, done.progress));
            Assert.Equal((0, 0, 0), (daily.donates, daily.trades, daily.finish.Count));
            Assert.Equal((first.battleReward, true), (daily.battleReward, daily.pack.free));
            Assert.Equal(first.chestLimit, daily.chestLimit);
            Assert.Equal(packs, now.dock.ships.Select(static ship => string.Join(' ', ship.pack)));
            // The chests of a day and a week are those of the league in which it begins.
            Assert.Equal((now.arena, now.arena), (done.arena, daily.weekly.arena));
            // No two of these five offers are for the same part of the same ship.
            Assert.Equal(5, daily.modules.DistinctBy(static offer => (offer.shipId, offer.index)).Count());
            // A gift that was not fetched is still there.
            Assert.Equal((first.checkin.progress, true), (daily.checkin.progress, daily.checkin.active));
            // Days are counted in UTC. The sign-in calendar starts as many days back as gifts have
            // been fetched: with a progress of 2 on the 10th it starts on the 8th, and it ends
            // with the last reward.
            var today = DateTimeOffset.FromUnixTimeSeconds(harbour.World.Now);
            var since = today.AddDays(-first.checkin.progress);
            Assert.Equal($"{since:yyyy-MM-dd}", now.checkinDate!.start);
            Assert.Equal($"{since.AddDays(shown.signRewards.Count - 1):yyyy-MM-dd}", now.checkinDate.end);
            // A week begins on Monday, and a season of the pass with the month.
            var (weekday, pass) = (today.DayOfWeek, now.passport);
            // After a Monday the week stands at 0, then at 10, 20 and so on up to 60 on Sunday,
            // and at 0 again. The weekday is in both tuples so that a failure names it.
            Assert.Equal((weekday, weekday == DayOfWeek.Monday ? 0 : week + 10), (weekday, daily.weekly.total));
            Assert.Equal((today.Day, today.Day == 1 ? (0, 0, false) : (3, 2, true)), (today.Day, (pass.passport_level, pass.level_progress, pass.claims[0])));
        }

        // Half of what stands above the last league goes back to the start of the next week, and is paid for.
        var top = shown.arenaInfo[^1].arena;
        // Of the 1000 above the last league 500 go, and each is paid with a crystal. The 7 held
        // before show that the payment is added to them.
        harbour.Grant(captain, p => (p.score, p.crystal) = (top + 1000, 7));
        // Lands on the exact end of the week, which already belongs to the next one.
        harbour.World.ClockOffset += Seasons.WeekEnd(harbour.World.Now) - harbour.World.Now;
        var begun = (await captain.Login()).Make<Player>();
        Assert.Equal((top + 500, 507), (begun.score, begun.crystal));
        Assert.Equal((top + 1000, top + 500), (begun.statistic.lastScore, begun.statistic.currentScore));
    }

    /// <summary>His friends lost without him, and the battle paid those who stayed.</summary>
    [Theory]
    [InlineData("a", false), InlineData("a+vip", true)]
    public async Task Who_leaves_a_battle_has_lost_it_and_a_training_begins_anew(string device, bool isLost)
    {
        using var captain = await Captain.Aboard(harbour, device);
        await harbour.Sail(captain);
        // The battle stays open with its order and the callback that takes its result, so the test
        // can report the end itself.
        var ((order, finished), before) = (battles.Open.Single(), (await captain.Login()).Make<Player>());
        var own = order.Captains.Single();
        // His own team is reported as the winner, and he must still lose: HasStayed marks him as
        // gone.
        await finished(new(order.BattleId, Winner: own.Team, 240,
        [
            new(own.Id, own.Team, own.Name, own.Region, own.ClanName, 3, 1, 2, IsMvp: false, 310, own.CurrentShip, 1, 0, [], Replay: null, HasStayed: false),
        ]));
        var after = Kept(captain);
        // The plain device's battle is the training, which counts neither as a game nor against
        // the score. The other costs one game and some trophies.
        Assert.Equal((isLost ? 1 : 0, isLost), (after.statistic.games - before.statistic.games, after.score < before.score));
        Assert.Equal((before.level, before.gold, before.daily.battleReward), (after.level, after.gold, after.daily.battleReward));
        // Neither a win nor a chest comes of it in either case.
        Assert.Equal((before.statistic.win, 4), (after.statistic.win, after.bonus.chests.Count(static chest => chest.empty)));
    }

    [Fact]
    public async Task Leagues_close_their_week_for_everybody_and_lists_remember_the_day_before()
    {
        using var ahead = await Captain.Aboard(harbour, "a+vip");
        using var behind = await Captain.Aboard(harbour, "b+vip");
        harbour.Grant(ahead, static p => p.score += 10);
        // The league's wins belong to the account and not to the player, so they are set in the
        // world directly.
        harbour.Change(() => harbour.World.Accounts.Open(ahead.Id)!.league.wins = 7);
        // Ranks count from 0, and -1 stands for no earlier rank.
        Assert.Equal((1, -1), await Places());
        // Seven days cross the end of exactly one week, whatever day it is. The captain who was
        // ahead sends nothing afterwards, so his week has to be closed without him.
        harbour.World.ClockOffset += 7 * 86400;
        // With 20 against 10 the order turns around, and the remembered rank must still be the old
        // one.
        harbour.Grant(behind, static p => p.score += 20);
        Assert.Equal((0, 1), await Places());
        // Asked twice, because reading the list must not overwrite the rank of the day before.
        Assert.Equal((0, 1), await Places());
        var board = (await behind.Do("getLeagueData")).Rows("players").ToList();
        // The seven wins are gone, and the old ranks stay as 0 and 1. Sorting makes the order of
        // the rows irrelevant.
        Assert.Equal([(0, 0), (0, 1)], board.Select(static row => (row.Number("won"), row.Number("lastRank"))).Order());

        async Task<(int Now, int Before)> Places()
        {
            var list = await behind.Do("listTopPlayer", "GLOBAL", 0);
            return (list.Number("rank"), list.Number("lastRank"));
        }
    }

    [Fact]
    public async Task A_new_day_brings_new_offers_and_moves_the_sign_in_on()
    {
        using var captain = await Captain.Aboard(harbour, "a");
        var gold = Kept(captain).gold;
        var signed = await captain.Do("getCheckinReward");
        // Fetching pays the first reward but leaves the progress at 0. Only the next day moves it
        // to 1, as checked below.
        Assert.Equal((gold + shown.signRewards[0].gold, 0), (signed.Number("gold"), signed["daily"]!.Make<Daily>().checkin.progress));
        await captain.Expect(Refusal.Failed, "getCheckinReward");
        var today = signed["daily"]!.Make<Daily>();
        Assert.True(today.refreshTs > harbour.World.Now);

        harbour.World.ClockOffset += 86400;
        var tomorrow = (await captain.Do("refreshShop", 0, "", "", "en", "SE"))["daily"]!.Make<Daily>();
        Assert.Equal((1, true, today.refreshTs + 86400), (tomorrow.checkin.progress, tomorrow.checkin.active, tomorrow.refreshTs));
    }

    [Fact]
    public async Task Who_buys_at_midnight_never_gets_what_stands_there_now()
    {
        using var captain = await Captain.Aboard(harbour, "a+veteran");
        // Shows that buying works before midnight. Offer 1 is left alone, so its later refusals
        // cannot mean that it was already bought.
        await captain.Expect(0, "buyModule", 0, 1);
        harbour.World.ClockOffset += 86400;
        // The player still sees yesterday's offers, so the purchase is refused rather than filled
        // from the new ones.
        await captain.Expect(Refusal.Failed, "buyModule", 1, 1);
        await captain.Do("refreshShop", 0, "", "", "en", "SE");
        // A purchase right after the refresh may still mean the old offer. It is refused too, and
        // ten seconds later it is accepted.
        await captain.Expect(Refusal.Failed, "buyModule", 1, 1);
        harbour.World.ClockOffset += 10;
        await captain.Expect(0, "buyModule", 1, 1);
    }

    [Fact]
    public async Task A_clock_that_ran_past_midnight_and_is_set_right_leaves_the_shop_open()
    {
        using var captain = await Captain.Aboard(harbour, "a+veteran");
        // The clock ends ten seconds after its start, which also gets past the short pause that
        // follows a refresh.
        foreach (var change in new[] { 86400, -86400, 10 })
        {
            harbour.World.ClockOffset += change;
            await captain.Do("refreshShop", 0, "", "", "en", "SE");
        }
        await captain.Expect(0, "buyModule", 0, 1);
    }

    [Fact]
    public async Task A_clock_that_ran_ahead_for_a_while_stops_nothing_and_pays_nothing()
    {
        using var captain = await Captain.Aboard(harbour, "a+veteran");
        // More than a year ahead, so that a date written now and left uncorrected lies far outside
        // the ranges checked below.
        harbour.World.ClockOffset += 400 * 86400;
        var offer = (await captain.Login()).Make<Player>().daily.pack.content[1];
        // The commands from here on leave dates of many kinds in the account: a chest's wait, the
        // crew's, the VIP reward's and a bought offer's. The gift code is chosen for its VIP days,
        // without which there would be no reward to claim.
        await captain.Expect(0, "signChest", 1);
        await captain.Expect(0, "buyCrew", 2);
        await captain.Expect(0, "giftCode", "", Notices.Gifts.First(static gift => gift.Value.vip > 0).Key);
        await captain.Expect(0, "claimVipReward");
        harbour.Grant(captain, static p => (p.gold, p.gem) = (1_000_000, 100_000));
        await captain.Expect(0, "buyChest", offer);
        await captain.Do("getClanLeagueData");
        // Progress that must survive the correction: the pass as it is, and the day's 70, which
        // must turn up once in the week.
        harbour.Grant(captain, static p => (p.passport.passport_level, p.passport.claims[0], p.daily.statistic.total) = (5, true, 70));

        harbour.World.ClockOffset -= 400 * 86400;
        var back = (await captain.Login()).Make<Player>();
        var now = harbour.World.Now;
        // From here on each date may lie at most one period ahead: a day, a week of 7 days or a
        // month of up to 31.
        Assert.InRange(back.daily.refreshTs, now, now + 86400);
        Assert.True(back.daily is { pack.free: true, checkin.active: true, weekly.total: 70 } && back.daily.crewTs <= now + 86400);
        // A chest that was signed stays signed, as its ts is not 0, but its moment is no longer in
        // the future.
        Assert.InRange(back.bonus.chests[1].ts, 1, now);
        Assert.Equal((5, true), (back.passport.passport_level, back.passport.claims[0]));
        Assert.InRange(back.passport.next_ts, now, now + 31 * 86400);
        Assert.InRange(back.extData.vip!.next_ts, now, now + 86400);
        Assert.InRange(back.extData.pack[offer][0], now, now + 86400);
        Assert.InRange((await captain.Do("getLeagueData"))["endTime"]!.Make<long>(), now, now + 7 * 86400);
        Assert.InRange((await captain.Do("getClanLeagueData"))["endTime"]!.Make<long>(), now, now + 31 * 86400);
    }
    /// <summary>Of all that an account remembers, nothing lies farther off than a right clock could have put it.</summary>
    [Fact]
    public async Task What_was_refused_while_the_clock_ran_ahead_is_open_again_as_soon_as_ever()
    {
        var (leader, guest) = (await Officer("a"), await Officer("b"));
        harbour.World.ClockOffset += 400 * 86400;
        var clan = await harbour.Found(leader, "North Star", ClanDoor.OnRequest);
        await guest.Do("joinClan", clan);
        // Leaves a refusal dated by the fast clock, as the code created next leaves its own end.
        await leader.Expect(0, "confirmClan", guest.Id, clan, harbour.Ask(clan), false, false);
        await guest.Do(GameOrders.CREATE_CODE, "");

        harbour.World.ClockOffset -= 400 * 86400;
        // Logging in brings the dates back, so both captains do it before anything is checked.
        foreach (var captain in captains) await captain.Login();
        var (kept, soon) = (JSON.Dump(harbour.World.Accounts.Find(guest.Id)!), harbour.World.Now + 31 * 86400);
        // Finds names followed by a number of exactly ten digits, the length of a present time in
        // Unix seconds, also when it stands first in a list. From "until":1900000000 it takes the
        // name and the number. Comparing with an empty text makes a failure show the fields that
        // lie too far off.
        var farOff = Regex.Matches(kept, @"""([^""\\]+)"":\[?(\d{10})\b").Where(it => long.Parse(it.Groups[2].Value) > soon);
        Assert.Equal("", string.Join(' ', farOff));
        // A season's chest is for those who were there before its end.
        Assert.InRange(harbour.World.Clans.Find(clan)!.members[leader.Id].joined, 1, harbour.World.Now);
        // Even if the wait was counted afresh from the corrected clock, it is over now, and the
        // new request must reach the clan.
        harbour.World.ClockOffset += ClanMembers.RefusedSeconds;
        await guest.Do("joinClan", clan);
        Assert.Single(harbour.World.Clans.Find(clan)!.asks);
    }
}
