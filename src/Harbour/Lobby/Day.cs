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
        if (now < p.daily.refreshTs && p.daily.refreshTs <= now + 2 * 86400) return;

        var daily = p.daily;
        var week = Seasons.Week(now);
        if (daily.weekly.week >= week) (daily.weekly.week, daily.weekly.total) = ((int)week, daily.weekly.total + daily.statistic.total);
        else daily.weekly = new WeeklyTaskStat { week = (int)week, arena = p.arena };
        daily.statistic = new DailyTaskStat { arena = p.arena };
        daily.finish = [];
        (daily.donates, daily.trades, daily.battleReward, account.kicksToday, account.dayTurned) = (0, 0, PaidBattles, 0, now);
        daily.chestLimit = GameDB.gameBase.SHOP.CHEST.Keys.Where(static k => k.StartsWith("shop", StringComparison.Ordinal)).ToDictionary(static k => k, static _ => Rules.ChestStock);
        daily.modules = Offers(world, p);
        // The shop shows the second of two keys.
        daily.pack = new Packs { free = true, active = true, content = ["chest7", "chest" + world.Random.Next(7, 10)] };
        for (var i = 0; i < p.dock.ships.Count; i++) p.dock.ships[i].pack = [.. Enumerable.Range(0, Rules.ShipParts).Select(part => Missing(p, i, part) > 0)];
        if (!daily.checkin.active && daily.refreshTs > 0) daily.checkin.progress = (daily.checkin.progress + 1) % GameDB.gameBase.CHECKIN_REWARD.Count;
        daily.checkin.active = true;
        var today = DateTimeOffset.FromUnixTimeSeconds(now).UtcDateTime.Date;
        p.checkinDate = new CheckinDate
        {
            start = Date(today.AddDays(-daily.checkin.progress)),
            end = Date(today.AddDays(GameDB.gameBase.CHECKIN_REWARD.Count - 1 - daily.checkin.progress)),
        };
        daily.refreshTs = Seasons.DayEnd(now);
        if (world.Clans.Find(p.clan) is { } clan) ClanMembers.SendIdleAway(world, clan);
    }

    static string Date(DateTime day) => day.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    /// <summary>So many parts of a kind the ship can still use: no others are sold.</summary>
    static int Missing(Player p, int ship, int part) => Rules.PartsToTop(ship, p.dock.ships[ship].level) - p.dock.ships[ship].modules[part];

    /// <summary>Parts for gold. The better ones are rare in the low leagues.</summary>
    static List<ShopModule> Offers(World world, Player p)
    {
        var useful = new List<(int Ship, int Part, int Weight)>();
        for (var ship = 0; ship < ShipDB.LobbyShips; ship++)
            for (var part = 0; part < Rules.ShipParts; part++)
                if (Math.Min(p.arena + 9 - Rules.Quality(ship) * 3, 24) is > 0 and var weight && Missing(p, ship, part) > 0) useful.Add((ship, part, weight));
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
