namespace Tessarn.Shared.Account;

/// <summary>A line of the clan's chat stream.</summary>
public class BaseMsg
{
    public int msgType;
    /// <summary>Its number in the stream.</summary>
    public int idx;
    public string? id, name;
    public long ts, ttl;
    /// <summary>The line has left the chat.</summary>
    public bool destory;
}

/// <summary>A member asks for ship parts, as a gift or for trade tokens.</summary>
public class RequestMsg : BaseMsg
{
    public int shipId, index, max;
    public DonateReceive receive = new();
}

/// <summary>How far a request for parts has got.</summary>
public class DonateReceive
{
    /// <summary>The player who asked.</summary>
    public string? id;
    /// <summary>Parts that are still missing.</summary>
    public int count;
    /// <summary>Parts from the signed-in player.</summary>
    public int donate, trade;
    public long ts;
}

/// <summary>An invitation to a team battle, and the team itself when the server answers with it.</summary>
public class TeamBattleMsg : BaseMsg
{
    public bool success;
    public string? teamId;
    public int msgIdx, status;
    public TeamPlayerList? msg;
    public Dictionary<string, string>? leader;
    public Dictionary<string, TeamPlayerMsg>? teamData;
    public int matchRegion;
    public bool isBattle, needUpdate, hasPlayerJoin, hasPlayerLeave;
    public string? leaderId;
}

public class TeamPlayerList
{
    public List<string>? players;
}

public class TeamPlayerMsg
{
    public string? name;
    public int shipId;
    public string? region;
    public int level, arena, idx;
    public List<bool>? active;
}

public class TeamBattleMsgList
{
    public List<TeamBattleMsg>? teams;
}

/// <summary>How many of the clan are here. It comes with a push, never in the stream.</summary>
public class OnlineMsg : BaseMsg
{
    public const int Kind = 13;

    public string? num;
}
