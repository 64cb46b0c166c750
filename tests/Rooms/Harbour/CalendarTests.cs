using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>What begins anew, and when.</summary>
public sealed class CalendarTests : AccountTest
{
    [Fact]
    public async Task Midnight_a_monday_and_the_first_of_a_month_begin_anew_what_is_theirs_and_nothing_else()
    {
        var captain = await Officer("a");
        var begin = (await captain.Login()).Make<Player>();
        var (first, packs) = (begin.daily, begin.dock.ships.Select(static ship => string.Join(' ', ship.pack)).ToList());
        for (var day = 0; day < 40; day++)
        {
            harbour.Grant(captain, static p =>
            {
                (p.daily.statistic, p.daily.finish) = (new() { total = 10, kill = 5, battle = 2, progress = 1 }, [1]);
                (p.daily.donates, p.daily.trades, p.daily.battleReward, p.daily.pack.free) = (4, 3, 0, false);
                foreach (var chest in p.daily.chestLimit.Keys) p.daily.chestLimit[chest] = 0;
                foreach (var ship in p.dock.ships) ship.pack = [false, false, false, false];
                (p.passport.passport_level, p.passport.level_progress, p.passport.claims[0]) = (3, 2, true);
            });
            var week = Kept(captain).daily.weekly.total;
            harbour.World.ClockOffset += 86400;
            var (now, today) = ((await captain.Login()).Make<Player>(), DateTimeOffset.FromUnixTimeSeconds(harbour.World.Now));
            Assert.Equal((0, 0, 0, 0), (now.daily.statistic.total, now.daily.statistic.kill, now.daily.statistic.battle, now.daily.statistic.progress));
            Assert.Equal((0, 0, first.battleReward, true, 0), (now.daily.donates, now.daily.trades, now.daily.battleReward, now.daily.pack.free, now.daily.finish.Count));
            Assert.Equal(first.chestLimit, now.daily.chestLimit);
            Assert.Equal(packs, now.dock.ships.Select(static ship => string.Join(' ', ship.pack)));
            // The chests of a day and a week are those of the league in which it begins.
            Assert.Equal((now.arena, now.arena), (now.daily.statistic.arena, now.daily.weekly.arena));
            Assert.Equal(5, now.daily.modules.DistinctBy(static offer => (offer.shipId, offer.index)).Count());
            // A gift that was not fetched is still there.
            Assert.Equal((first.checkin.progress, true), (now.daily.checkin.progress, now.daily.checkin.active));
            Assert.Equal($"{today.AddDays(-first.checkin.progress):yyyy-MM-dd} {today.AddDays(shown.signRewards.Count - 1 - first.checkin.progress):yyyy-MM-dd}", $"{now.checkinDate!.start} {now.checkinDate.end}");
            Assert.Equal((today.DayOfWeek, today.DayOfWeek == DayOfWeek.Monday ? 0 : week + 10), (today.DayOfWeek, now.daily.weekly.total));
            Assert.Equal((today.Day, today.Day == 1 ? (0, 0, false) : (3, 2, true)), (today.Day, (now.passport.passport_level, now.passport.level_progress, now.passport.claims[0])));
        }

        // Half of what stands above the last league goes back to the start of the next week, and is paid for.
        var top = shown.arenaInfo[^1].arena;
        harbour.Grant(captain, p => (p.score, p.crystal) = (top + 1000, 7));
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
        await captain.Do("joinMatch", Array.Empty<object>(), 0, "1.0.0");
        harbour.World.ClockOffset += 5;
        await captain.Do("pollingMatch");
        var ((order, finished), before) = (battles.Open.Single(), (await captain.Login()).Make<Player>());
        var own = order.Captains.Single();
        await finished(new(order.BattleId, own.Team, 240, [new(own.Id, own.Team, own.Name, own.Region, own.ClanName, 3, 1, 2, false, 310, own.CurrentShip, 1, 0, [], null, HasStayed: false)]));
        var after = Kept(captain);
        Assert.Equal((isLost ? 1 : 0, isLost), (after.statistic.games - before.statistic.games, after.score < before.score));
        Assert.Equal((before.level, before.gold, before.daily.battleReward, before.statistic.win, 4), (after.level, after.gold, after.daily.battleReward, after.statistic.win, after.bonus.chests.Count(static chest => chest.empty)));
    }
}
