using Tessarn.Harbour.Store;

namespace Tessarn.Harbour.Lobby;

public sealed class Clan : IRecord
{
    public string id = "", tag = "", name = "", region = "", description = "";
    /// <summary>Trophies needed to join.</summary>
    public int requirement;
    /// <summary>0 open, 1 by invitation, 2 closed.</summary>
    public int publish;
    /// <summary>Weeks without a sign of life that a member may have.</summary>
    public int afk;
    public int donations;
    public Dictionary<string, Member> members = [];
    public List<BlacklistPlayer> blacklist = [];
    public List<ChallengeBlacklistClan> challengeBlacklist = [];
    /// <summary>Clans that have agreed to challenges.</summary>
    public List<string> challenges = [];
    public List<ChatLine> lines = [];
    public int lastLine;
    public List<PartRequest> requests = [];
    public List<Ask> asks = [];
    public ClanSeason league = new();

    public string Id => id;

    /// <summary>Adds an open question; those that nobody has answered in time go.</summary>
    public void Put(Ask ask)
    {
        asks.RemoveAll(a => !a.IsOpen(ask.ts));
        asks.Add(ask);
    }

    public Account Leader(World world) => world.Accounts.Find(members.First(static m => m.Value.job == ClanRank.Commander).Key)!;

    public int Score(World world) => members.Keys.Sum(m => world.Accounts.Find(m)?.player.score ?? 0);

    /// <summary>0 until one of its members has fought a battle for it.</summary>
    public int LeagueLevel(World world) => members.Values.Any(static m => m.battle > 0) ? Rules.ClanLeagueOf(Score(world)) : 0;

    /// <summary>The clan as its window shows it.</summary>
    public ClanInfo Info(World world) => new()
    {
        id = id, name = name, tag = tag, region = region, description = description,
        requirement = requirement, publish = publish, afk = afk,
        members = members.Count, score = Score(world), donations = donations, lastRank = league.lastRank, won = league.wins,
    };
}

public class Member
{
    /// <summary>The code of the rank; see <see cref="ClanRank"/>.</summary>
    public int job;
    public int donate, battle;
    public long joined;
}

public class ChatLine
{
    public int idx;
    public string text = "";
}

public class PartRequest
{
    public string player = "";
    public int shipId, part, left;
    public bool isTrade;
    public long ts;
    public Dictionary<string, int> given = [];

    public bool IsOpen(long now) => left > 0 && ts + (isTrade ? GameConfig.TradeReqTime : GameConfig.RequestTime) > now;
}

/// <summary>An open question in the clan's chat: a player wants to join, or a clan wants a challenge.</summary>
public class Ask
{
    /// <summary>Its line here and, when a clan asks, the one in that clan's own chat.</summary>
    public int idx, askerIdx;
    public string from = "";
    public bool isChallenge;
    public long ts;

    public bool IsOpen(long now) => ts + GameConfig.AskTime > now;
}

public class ClanSeason
{
    public long endTime;
    public int wins, lastRank = -1;
    /// <summary>The league level of the season that ended at <see cref="closed"/>; its chest waits for every member of that time.</summary>
    public int chest;
    public long closed;
}
