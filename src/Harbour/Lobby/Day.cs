using System.Globalization;

namespace Tessarn.Harbour.Lobby;

/// <summary>What begins anew at midnight (UTC), with the first request of a player after it.</summary>
static class Day
{
    const int PaidBattles = 20, ChestStock = 20, ModuleRows = 5;
    static readonly int[] partsByQuality = [20, 10, 5, 2, 1];

    public static void Turn(World world, Account account)
    {
        var (p, now) = (account.player, world.Now);
        Seasons.Turn(world, account);
        if (now < p.daily.refreshTs) return;

        var daily = p.daily;
        var week = Seasons.Week(now);
        if (daily.weekly.week == week) daily.weekly.total += daily.statistic.total;
        else daily.weekly = new WeeklyTaskStat { week = (int)week, arena = p.arena };
        daily.statistic = new DailyTaskStat { arena = p.arena };
        daily.finish = [];
        (daily.donates, daily.trades, daily.battleReward, account.kicksToday, account.dayTurned) = (0, 0, PaidBattles, 0, now);
        daily.chestLimit = GameDB.gameBase.SHOP.CHEST.Keys.Where(static k => k.StartsWith("shop", StringComparison.Ordinal)).ToDictionary(static k => k, static _ => ChestStock);
        daily.modules = Offers(world, p.arena);
        // The shop shows the second of two keys.
        daily.pack = new Packs { free = true, active = true, content = ["chest7", "chest" + world.Random.Next(7, 10)] };
        // No part is sold that its ship has no use for.
        for (var i = 0; i < p.dock.ships.Count; i++) p.dock.ships[i].pack = [.. p.dock.ships[i].modules.Select(count => count < Rules.PartsToTop(i, p.dock.ships[i].level))];
        if (!daily.checkin.active && daily.refreshTs > 0) daily.checkin.progress = (daily.checkin.progress + 1) % GameDB.gameBase.CHECKIN_REWARD.Count;
        daily.checkin.active = true;
        var today = DateTimeOffset.FromUnixTimeSeconds(now).UtcDateTime.Date;
        p.checkinDate = new CheckinDate
        {
            start = Date(today.AddDays(-daily.checkin.progress)),
            end = Date(today.AddDays(GameDB.gameBase.CHECKIN_REWARD.Count - 1 - daily.checkin.progress)),
        };
        daily.refreshTs = (now / 86400 + 1) * 86400;
        if (world.Clans.Find(p.clan) is { } clan) ClanMembers.SendIdleAway(world, clan);
    }

    static string Date(DateTime day) => day.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    /// <summary>Parts for gold. The better ones are rare in the low leagues.</summary>
    static List<ShopModule> Offers(World world, int arena)
    {
        var offers = new List<ShopModule>();
        while (offers.Count < ModuleRows)
        {
            var (ship, part) = (world.Random.Next(ShipDB.LobbyShips), world.Random.Next(Rules.ShipParts));
            var quality = Rules.Quality(ship);
            if (world.Random.Next(24) > arena + 8 - quality * 3 || offers.Exists(o => o.shipId == ship && o.index == part)) continue;
            var count = partsByQuality[quality];
            offers.Add(new ShopModule { shipId = ship, index = part, baseCount = count, count = count });
        }
        return offers;
    }
}

/// <summary>Longer turns: the pass by the month, the leagues by the week, the festival.</summary>
static class Seasons
{
    /// <summary>Above this a new season takes back half of the trophies and pays for them.</summary>
    const int ResetFrom = 5000;

    /// <summary>Weeks begin on Monday; 1970 began on a Thursday.</summary>
    public static long Week(long now) => (now / 86400 + 3) / 7;
    public static long WeekEnd(long now) => ((Week(now) + 1) * 7 - 3) * 86400;

    public static long MonthEnd(long now)
    {
        var day = DateTimeOffset.FromUnixTimeSeconds(now);
        return new DateTimeOffset(day.Year, day.Month, 1, 0, 0, 0, TimeSpan.Zero).AddMonths(1).ToUnixTimeSeconds();
    }

    public static void Turn(World world, Account account)
    {
        var (p, now) = (account.player, world.Now);
        if (now >= p.passport.next_ts)
        {
            p.passport.claims = [.. PassDB.passRewards.Select(static _ => false)];
            (p.passport.passport_level, p.passport.level_progress, p.passport.next_ts) = (0, 0, MonthEnd(now));
        }
        if (p.extData.vip is { } vip && now < vip.expire_ts && now >= vip.next_ts)
        {
            vip.is_claimed = false;
            vip.next_ts += ((now - vip.next_ts) / 86400 + 1) * 86400;
        }
        if (account.league is { level: > 0 } league && now >= league.endTime) CloseWeek(world);
    }

    /// <summary>A league's week ends for everybody at once: their places come from the same board.</summary>
    static void CloseWeek(World world)
    {
        var due = world.Accounts.All.Where(a => a is { isDeleted: false, league.level: > 0 } && world.Now >= a.league.endTime).Select(a => (a, League.RankOf(world, a))).ToList();
        foreach (var (account, rank) in due)
        {
            var (p, league) = (world.Accounts.Open(account).player, account.league);
            // A reward that nobody has fetched is paid before the next one takes its place.
            if (league.chest > 0) p.EarnGems(GameDB.gameBase.LEAGUE_REWARD["gem"][league.chest]);
            (league.chest, league.wins, league.endTime, league.lastRank) = (league.level, 0, WeekEnd(world.Now), rank);
            p.statistic.lastScore = p.score;
            if (p.score > ResetFrom)
            {
                var lost = (p.score - ResetFrom) / 2;
                p.score -= lost;
                p.crystal += lost;
                p.arena = Rules.ArenaOf(p.score);
            }
            p.statistic.currentScore = p.score;
            league.level = p.arena;
        }
    }

    /// <summary>The regatta fills the first week of July.</summary>
    public static Festival? Festival(long now)
    {
        var day = DateTimeOffset.FromUnixTimeSeconds(now);
        return day is { Month: 7, Day: <= 7 } ? new Festival { name = "Regatta", plus = 1.5f, start = $"{day.Year}-07-01", end = $"{day.Year}-07-07" } : null;
    }
}
