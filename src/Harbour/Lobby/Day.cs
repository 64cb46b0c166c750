using System.Globalization;

namespace Tessarn.Harbour.Lobby;

/// <summary>What begins anew at midnight (UTC), with the first request of a player after it.</summary>
static class Day
{
    const int PaidBattles = 20, ModuleRows = 5;
    static readonly int[] partsByQuality = [20, 10, 5, 2, 1];

    public static void Turn(World world, Account account)
    {
        var (p, now) = (account.player, world.Now);
        Seasons.DrawIn(world, account);
        Seasons.Turn(world, account);
        var daily = p.daily;
        // An end that lies farther off was set while the machine's clock ran ahead.
        if (now < daily.refreshTs && daily.refreshTs <= now + 2 * 86400) return;

        BeginTasks(p, (int)Seasons.Week(now));
        daily.battleReward = PaidBattles;
        daily.donates = daily.trades = account.kicksToday = 0;
        account.dayTurned = now;
        StockShop(world, p);
        CheckIn(p, now);
        daily.refreshTs = Seasons.DayEnd(now);
        if (world.Clans.Find(p.clan) is { } clan) ClanMembers.SendIdleAway(world, clan);
    }

    /// <summary>The day's tasks begin anew. What they have brought goes on counting for the week.</summary>
    static void BeginTasks(Player p, int week)
    {
        var daily = p.daily;
        if (daily.weekly.week < week) daily.weekly = new WeeklyTaskStat { week = week, arena = p.arena };
        else
        {
            daily.weekly.week = week;
            daily.weekly.total += daily.statistic.total;
        }
        daily.statistic = new DailyTaskStat { arena = p.arena };
        daily.finish = [];
    }

    static void StockShop(World world, Player p)
    {
        var chests = GameDB.gameBase.SHOP.CHEST.Keys.Where(static key => key.StartsWith("shop", StringComparison.Ordinal));
        p.daily.chestLimit = chests.ToDictionary(static key => key, static _ => Rules.ChestStock);
        p.daily.modules = Offers(world, p);
        // The shop shows the second of two keys.
        p.daily.pack = new Packs { free = true, active = true, content = ["chest7", "chest" + world.Random.Next(7, 10)] };
        foreach (var (id, ship) in p.dock.ships.Index())
            ship.pack = [.. Enumerable.Range(0, Rules.ShipParts).Select(part => Missing(p, id, part) > 0)];
    }

    /// <summary>The next day of the calendar comes once this one's reward was taken.</summary>
    static void CheckIn(Player p, long now)
    {
        var (checkin, days) = (p.daily.checkin, GameDB.gameBase.CHECKIN_REWARD.Count);
        var isFirstDay = p.daily.refreshTs == 0;
        if (!checkin.active && !isFirstDay) checkin.progress = (checkin.progress + 1) % days;
        checkin.active = true;
        var first = DateTimeOffset.FromUnixTimeSeconds(now).UtcDateTime.Date.AddDays(-checkin.progress);
        p.checkinDate = new CheckinDate { start = Date(first), end = Date(first.AddDays(days - 1)) };
    }

    static string Date(DateTime day) => day.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    /// <summary>So many parts of a kind the ship can still use: no others are sold.</summary>
    static int Missing(Player p, int ship, int part) => Rules.PartsToTop(ship, p.dock.ships[ship].level) - p.dock.ships[ship].modules[part];

    /// <summary>Parts for gold. The better ones are rare in the low leagues.</summary>
    static List<ShopModule> Offers(World world, Player p)
    {
        var useful = new List<(int Ship, int Part, int Weight)>();
        for (var ship = 0; ship < ShipDB.LobbyShips; ship++)
        {
            var weight = Math.Min(p.arena + 9 - Rules.Quality(ship) * 3, 24);
            for (var part = 0; part < Rules.ShipParts; part++)
                if (weight > 0 && Missing(p, ship, part) > 0) useful.Add((ship, part, weight));
        }
        var offers = new List<ShopModule>();
        while (offers.Count < ModuleRows && useful.Count > 0)
        {
            var at = 0;
            for (var rest = world.Random.Next(useful.Sum(static u => u.Weight)); rest >= useful[at].Weight; at++) rest -= useful[at].Weight;
            var (ship, part, _) = useful[at];
            useful.RemoveAt(at);
            var count = Math.Min(partsByQuality[Rules.Quality(ship)], Missing(p, ship, part));
            offers.Add(new ShopModule { shipId = ship, index = part, baseCount = count, count = count });
        }
        return offers;
    }
}
