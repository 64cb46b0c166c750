namespace Tessarn.Shared.Account;

public class ClanList
{
    public List<ClanInfo>? clans;
}

/// <summary>Who may join a clan: everybody who is good enough, whoever is let in, or nobody.</summary>
public static class ClanDoor
{
    public const int Open = 0, OnRequest = 1, Closed = 2;
}

public class ClanInfo
{
    /// <summary>The place in a list that is shown; the screens set it.</summary>
    public int idx;
    public string id = "", name = "", tag = "";
    public int icon;
    public string region = "", description = "";
    /// <summary>Trophies needed to join.</summary>
    public int requirement;
    /// <summary>How one gets in: a <see cref="ClanDoor"/>.</summary>
    public int publish;
    public int location, score, members, donations, lastRank;
    /// <summary>Weeks without a sign of life that a member may have.</summary>
    public int afk;
    public int won;
    /// <summary>After an edit: the gems that the player has left.</summary>
    public int gem;
    /// <summary>Clans that have agreed to challenges.</summary>
    public List<string>? challenges;

    public static string GetPubType(int index) => index switch
    {
        ClanDoor.Open => "Open",
        ClanDoor.OnRequest => "Invite Only",
        ClanDoor.Closed => "Closed",
        _ => "",
    };
}

/// <summary>The player's place after founding, joining or leaving a clan.</summary>
public class MembershipRes : BaseRes
{
    /// <summary>The clan lets nobody in unasked: it has the request, and answers later.</summary>
    public int? errorCode;
    public int? job;
    public string? clan, clanName;
    /// <summary>After founding, which has its price.</summary>
    public int? gold, gem;
    public Statistic? statistic;
    public Daily? daily;
}

public class PlayerList
{
    public List<PlayerMember>? players;
}

public class PlayerMember
{
    public string id = "", name = "";
    public int level, exp;
    public string region = "";
    public int score, arena;
    public Activeness activeDegree = new();
    public Statistic statistic = new();
    public int job;
    /// <summary>The place by trophies, from 1; the member list sets it.</summary>
    public int idx;
    /// <summary>0 away, 1 here, anything else in battle.</summary>
    public int status;
}

public class Activeness
{
    public int donate, battle;
}

/// <summary>The clan's chat from a line on.</summary>
public class ChatLinesRes : BaseRes
{
    /// <summary>Each the JSON text of a <see cref="BaseMsg"/>.</summary>
    public List<string>? messages;
    /// <summary>The number of the last line.</summary>
    public int idx;
}

/// <summary>How far the clan's requests for parts have got: those for gifts, or those for trade tokens.</summary>
public class PartProgressRes : BaseRes
{
    public List<DonateReceive>? donates, tradeRequests;
    public long ts;
}

/// <summary>Parts have gone to a member who asked: for gold, or for trade tokens in <see cref="extData"/>.</summary>
public class PartHelpRes : BaseRes
{
    public int? gold;
    public ExtData? extData;
    public Daily? daily;
    public Dock? dock;
    public Statistic? statistic;
    public HelpedRequest? result;
}

/// <summary>How far the request has got.</summary>
public class HelpedRequest
{
    public bool success;
    /// <summary>What the player has given to it, as a gift or in trade.</summary>
    public int? donateCount, tradeCount;
    /// <summary>What it still lacks.</summary>
    public int? requestCount;
    public long ts;
}

public class CreateTeamRes : BaseRes
{
    public string? teamId;
}

public class ChallengeRes : BaseRes
{
    public string? roomId;
    public List<ClanInfo>? clans;
}

public class ClanBlacklistRes : BaseRes
{
    public List<BlacklistPlayer>? players;
}

public class BlacklistPlayer
{
    public string id = "", name = "", region = "";
}

public class ChallengeBlacklistRes : BaseRes
{
    public List<ChallengeBlacklistClan>? clans;
}

public class ChallengeBlacklistClan
{
    public string id = "", name = "", region = "";
}
