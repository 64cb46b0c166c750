namespace Tessarn.Shared.Account;

// Custom rooms and clan challenge rooms: ten places, 0 to 4 on one side and 5 to 9 on the other.

public enum TEAM_MODE { team, room, challenge }
public enum RoomPlayerStatus { noPlayer, hasPlayer, closeJoin }
public enum RoomHostOperate { change, kick, open, close }
public enum RoomAction { chat, join, leave, kick, close, change, battle }
public enum ChallengeStatus { join, battle, over }

public class ListRoomsRes : BaseRes
{
    /// <summary>Each the JSON text of a <see cref="RoomInfo"/>.</summary>
    public List<string>? rooms;
}

public class RoomIdRes : BaseRes
{
    public string? roomId;
    /// <summary>A <see cref="TEAM_MODE"/>.</summary>
    public int teamMode;
}

public class GetRoomRes : BaseRes
{
    /// <summary>The JSON text of a <see cref="RoomInfo"/>; absent when the player is in no room any more.</summary>
    public string? room;
}

public class GetRoomNoticeRes : BaseRes
{
    /// <summary>Each the JSON text of a <see cref="RoomNotice"/>.</summary>
    public List<string>? messages;
    public int chatIdx;
    /// <summary>How many notices the room has had; the next request starts from there.</summary>
    public int total;
}

public class RoomInfo
{
    public string roomId = "", leader = "";
    /// <summary>Not empty when the room asks for one.</summary>
    public string password = "";
    public List<RoomPlayer> players = [];
    /// <summary>When the room closes.</summary>
    public long ts;
    /// <summary>Absent in custom rooms.</summary>
    public ChallengeInfo? challengeInfo;
    /// <summary>A <see cref="ChallengeStatus"/>.</summary>
    public int challengeStatus;
    public int winner;
}

public class RoomPlayer
{
    public string id = "", name = "", clan = "", clanName = "", region = "";
    /// <summary>A <see cref="RoomPlayerStatus"/>.</summary>
    public int status;

    public bool IsFree => status == (int)RoomPlayerStatus.noPlayer;
    public bool IsTaken => status == (int)RoomPlayerStatus.hasPlayer;
}

/// <summary>The two clans of a challenge: the one that asked has the first five places.</summary>
public class ChallengeInfo
{
    public string targetId = "", targetName = "", targetRegion = "", sourceId = "", sourceName = "", sourceRegion = "";
}

public class RoomNotice
{
    public string id = "", name = "", message = "";
    public int memberIdx;
    /// <summary>A <see cref="RoomAction"/>.</summary>
    public int action;
}
