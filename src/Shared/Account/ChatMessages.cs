namespace Tessarn.Shared.Account;

/// <summary>What a line of the clan's chat stream tells. Online comes with a push, never in the stream.</summary>
public enum BaseMsgType
{
    Chat, Join, Leave, Kick, Promote, Demote, Request, AskClan, TeamBattle, BattleResult, Leader, Clear, Delayed, Online, ReName,
    Gift, AskChallenge, Challenge, PlayerRename, ChallengeResult, Trade,
}

/// <summary>How a question to the clan was answered.</summary>
public enum AskChallengeStatus { create, accept, reject, overtime, notExist, rejectBlacklist }

/// <summary>How far a challenge between two clans has got.</summary>
public enum ChallengeBoxStatus { create, battle, cancel, over }

public enum TeamBattleStatus { CREATE, START, CANCEL }

/// <summary>A line of the clan's chat stream.</summary>
public class BaseMsg
{
    /// <summary>A <see cref="BaseMsgType"/>.</summary>
    public int msgType;
    /// <summary>Its number in the stream.</summary>
    public int idx;
    public string? id, name;
    public long ts, ttl;
    /// <summary>The line has left the chat.</summary>
    public bool destory;

    public BaseMsgType Kind => (BaseMsgType)msgType;
}

/// <summary>Something that a member says.</summary>
public class ChatMsg : BaseMsg
{
    public string msg = "";
    /// <summary>The member's rank at that time.</summary>
    public int job;
}

/// <summary>News about a member or the clan. By whom it was done stands in the line, to whom in here.</summary>
public class SysMsg : BaseMsg
{
    public SysPlayerInfo msg = new();
}

public class SysPlayerInfo
{
    public string id = "", name = "", region = "";
    public int job;
}

/// <summary>A player asks to join, or a clan asks for a challenge; the answers to both; the room of a challenge; a player's new name.</summary>
public class AskLegionMsg : BaseMsg
{
    public AskConfirmMsg msg = new();
    /// <summary>An <see cref="AskChallengeStatus"/>, or for a room a <see cref="ChallengeBoxStatus"/>.</summary>
    public int status;
    /// <summary>In an answer: the line that it answers.</summary>
    public int msgIdx;
    public string? roomId;
    /// <summary>1 the clan that had asked for the challenge, 2 the other one.</summary>
    public int winner;
}

public class AskConfirmMsg : ChallengeInfo
{
    public string id = "", name = "";
}

/// <summary>How the battle of a team went.</summary>
public class BattleResultMsg : BaseMsg
{
    public BattleRes msg = new();
    public string? teamId;
}

public class BattleRes
{
    public List<BattleResPlayer> players = [];
    /// <summary>1 victory, 0 defeat, 2 a draw.</summary>
    public int result;
}

public class BattleResPlayer
{
    public string user_id = "", name = "", region = "";
    public bool mvp;
    public float mvp_score;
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

    /// <summary>Takes in the one member of a new team.</summary>
    public void Init()
    {
        teamData = [];
        foreach (var (id, member) in leader ?? []) teamData[leaderId = id] = JSON.toClass<TeamPlayerMsg>(member);
    }

    /// <summary>The leader's id.</summary>
    public string GetRealTeamId() => IdPart(0);
    public string GetPassWord() => IdPart(2);
    string IdPart(int at) => teamId!.Contains('|') ? teamId.Split('|')[at] : teamId;

    public bool HasInTeam(string id) => teamData?.ContainsKey(id) ?? false;
    public int GetLeaderArena() => teamData?.GetValueOrDefault(leaderId ?? "")?.arena ?? 0;
    public void StartBattle(long since) => (isBattle, ts) = (true, since);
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
    public string? num;
}
