using System.Globalization;
using Tessarn.Game.Core;
using Tessarn.Game.Lobby.Server;

namespace Tessarn.Harbour.Lobby;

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
            (season.chest, season.closed, season.lastRank, season.wins, season.endTime) = (Rules.ClanLeagueOf(ranked[rank].Score(world)), world.Now, rank, 0, Seasons.MonthEnd(world.Now));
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

    public static Reply TopPlayers(Request r)
    {
        var isLocal = r.Text("area") == "LOCAL";
        var all = r.World.Accounts.All.Where(a => a is { isDeleted: false, player.arena: > 0 } && (!isLocal || a.player.region == r.Me.region))
            .OrderByDescending(static a => a.player.score).ThenBy(static a => a.Id, StringComparer.Ordinal).ToList();
        var reply = Page(r, all.ConvertAll(static a => JSON.Dump(Row(a), skipNull: true)), "players", all.IndexOf(r.Account));
        (reply["region"], reply["lastRank"]) = (r.Me.region, r.Account.league.lastRank);
        return reply;
    }

    public static Reply TopClans(Request r)
    {
        var own = r.World.Clans.Find(r.Me.clan);
        var isLocal = r.Text("area") == "LOCAL";
        var all = Ranked(r.World).Where(c => !isLocal || c.region == (own?.region ?? r.Me.region)).ToList();
        var reply = Page(r, all.ConvertAll(c => JSON.Dump(c.Info(r.World), skipNull: true)), "clans", own == null ? -1 : all.IndexOf(own));
        if (own != null) (reply["region"], reply["lastRank"], reply["members"], reply["score"]) = (own.region, own.league.lastRank, own.members.Count, own.Score(r.World));
        return reply;
    }

    static Reply Page(Request r, List<string> rows, string name, int rank)
    {
        var page = Math.Max(0, r.Int("pageIdx"));
        return new()
        {
            [name] = rows.Skip(page * PageSize).Take(PageSize).ToList(), ["rank"] = rank, ["area"] = r.Text("area"), ["pageIdx"] = page, ["pageSize"] = PageSize,
            ["listVersion"] = DateTimeOffset.FromUnixTimeSeconds(r.Now).ToString("yyyy-MM-dd HH", CultureInfo.InvariantCulture),
        };
    }
}
