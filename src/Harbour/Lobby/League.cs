using System.Globalization;
using Tessarn.Harbour.Store;

namespace Tessarn.Harbour.Lobby;

/// <summary>Who stood where on a list of the best: at the first look of this day, and of the last day before with a look.</summary>
public sealed class Ranking : IRecord
{
    public string id = "";
    public long day;
    public Dictionary<string, int> places = [], before = [];

    public string Id => id;
}

/// <summary>Season boards and the lists of the best.</summary>
static class League
{
    const int BoardSize = 40, PageSize = 50;

    public static Reply Players(Request r)
    {
        var (p, league) = (r.Me, r.Account.league);
        return new()
        {
            ["llvl"] = league.level, ["leagueChest"] = league.chest, ["endTime"] = league.level > 0 ? league.endTime : Seasons.WeekEnd(r.Now), ["score"] = p.score, ["arena"] = p.arena,
            ["crystal"] = p.crystal, ["statistic"] = p.statistic, ["players"] = Board(r.World, r.Account).ConvertAll(static a => Row(a)),
        };
    }

    static Reply Row(Account a) => new()
    {
        ["id"] = a.player.id, ["name"] = a.player.name, ["region"] = a.player.region, ["clan"] = a.player.clan, ["clanName"] = a.player.clanName, ["won"] = a.league.wins,
        ["score"] = a.player.score, ["arena"] = a.player.arena, ["lastRank"] = a.league.lastRank,
    };

    /// <summary>The players nearest in trophies, best first.</summary>
    static List<Account> Board(World world, Account account) => account.league.level == 0 ? [] :
        [.. world.Accounts.All.Where(static a => a is { isDeleted: false, player.arena: > 0 }).OrderBy(a => Math.Abs(a.player.score - account.player.score)).Take(BoardSize)
            .OrderByDescending(static a => a.player.score).ThenBy(static a => a.Id, StringComparer.Ordinal)];

    public static int RankOf(World world, Account account) => Board(world, account).IndexOf(account);

    public static Reply Clans(Request r)
    {
        var own = ClanMembers.Own(r);
        TurnClans(r.World);
        return new()
        {
            ["llvl"] = Rules.ClanLeagueOf(own.Score(r.World)), ["clans"] = Ranked(r.World).Take(BoardSize).Select(c => c.Info(r.World)).ToList(),
            ["leagueChest"] = ClanChest(r, own), ["endTime"] = own.league.endTime,
        };
    }

    static int ClanChest(Request r, Clan own) => own.league.closed > Math.Max(r.Account.clanChestTaken, own.members[r.Me.id].joined) ? own.league.chest : 0;

    static IEnumerable<Clan> Ranked(World world) => world.Clans.All.OrderByDescending(c => c.Score(world)).ThenBy(static c => c.id, StringComparer.Ordinal);

    static void TurnClans(World world)
    {
        var ranked = Ranked(world).ToList();
        for (var rank = 0; rank < ranked.Count; rank++)
        {
            if (world.Now < ranked[rank].league.endTime) continue;
            var season = world.Clans.Open(ranked[rank]).league;
            (season.chest, season.closed, season.lastRank, season.wins, season.endTime) = (Rules.ClanLeagueOf(ranked[rank].Score(world)), season.endTime, rank, 0, Seasons.MonthEnd(world.Now));
        }
    }

    public static Reply Claim(Request r)
    {
        var p = r.Me;
        if (r.Int("leagueType") == 0)
        {
            Refusal.Unless(r.Account.league.chest > 0);
            p.EarnGems(GameDB.gameBase.LEAGUE_REWARD["gem"][r.Account.league.chest]);
            p.EarnGold(p.crystal);
            (p.crystal, r.Account.league.chest) = (0, 0);
        }
        else
        {
            var chest = ClanChest(r, ClanMembers.Own(r));
            Refusal.Unless(chest > 0);
            p.EarnGold(GameDB.gameBase.CLAN_LEAGUE_REWARD["gold"][chest]);
            r.Account.clanChestTaken = r.Now;
        }
        var reply = p.Balances();
        reply["crystal"] = p.crystal;
        return reply;
    }

    public static Reply TopPlayers(Request r) => Page(r, "players", r.Me.region, r.Me.id, region => r.World.Accounts.All
        .Where(a => a is { isDeleted: false, player.arena: > 0 } && (region == null || a.player.region == region))
        .OrderByDescending(static a => a.player.score).ThenBy(static a => a.Id, StringComparer.Ordinal).Select(static a => Row(a)));

    public static Reply TopClans(Request r)
    {
        var own = r.World.Clans.Find(r.Me.clan);
        var reply = Page(r, "clans", own?.region ?? r.Me.region, own?.id, region => Ranked(r.World).Where(c => region == null || c.region == region).Select(c => Reply.Of(c.Info(r.World))));
        if (own != null) (reply["members"], reply["score"]) = (own.members.Count, own.Score(r.World));
        return reply;
    }

    /// <param name="own">Whose place is told with the list.</param>
    /// <param name="best">All rows, best first; of a region or of the whole world.</param>
    static Reply Page(Request r, string kind, string region, string? own, Func<string?, IEnumerable<Reply>> best)
    {
        var local = r.Text("area") == "LOCAL" ? region : null;
        var rows = best(local).ToList();
        var places = rows.Select(static (row, place) => ((string)row["id"]!, place)).ToDictionary();
        var before = Before(r.World, $"{kind} {local}", places);
        foreach (var row in rows) row["lastRank"] = before.GetValueOrDefault((string)row["id"]!, -1);
        var page = Math.Max(0, r.Int("pageIdx"));
        return new()
        {
            [kind] = rows.Skip(page * PageSize).Take(PageSize).Select(static row => JSON.Dump(row, skipNull: true)).ToList(), ["region"] = region,
            ["rank"] = places.GetValueOrDefault(own ?? "", -1), ["lastRank"] = before.GetValueOrDefault(own ?? "", -1), ["area"] = r.Text("area"), ["pageIdx"] = page, ["pageSize"] = PageSize,
            ["listVersion"] = DateTimeOffset.FromUnixTimeSeconds(r.Now).ToString("yyyy-MM-dd HH", CultureInfo.InvariantCulture),
        };
    }

    /// <summary>The places of an earlier day: of the last one on which somebody looked.</summary>
    static Dictionary<string, int> Before(World world, string list, Dictionary<string, int> places)
    {
        var ranking = world.Rankings.Open(list) ?? world.Rankings.Add(new Ranking { id = list });
        if (ranking.day != world.Now / 86400) (ranking.day, ranking.places, ranking.before) = (world.Now / 86400, places, ranking.places);
        return ranking.before;
    }
}
