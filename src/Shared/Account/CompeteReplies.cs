namespace Tessarn.Shared.Account;

// Replies about achievements, leagues, leaderboards and recorded battles.

public class AchievementRes : BaseRes
{
    public int level, exp, gem;
    public Achievement? ach;
}

/// <summary>One page of a leaderboard. A page shorter than the page size is the last; another version is another list.</summary>
public abstract class TopList : BaseRes
{
    /// <summary>The own place, counted from 0.</summary>
    public int rank, lastRank;
    public string? region, area;
    public int pageIdx, pageSize;
    public string? listVersion;
}

public class TopPlayers : TopList
{
    /// <summary>Each the JSON text of a <see cref="Player"/>.</summary>
    public List<string>? players;
}

public class TopClans : TopList
{
    /// <summary>Each the JSON text of a <see cref="ClanInfo"/>.</summary>
    public List<string>? clans;
    public int members, score;
}

/// <summary>A season's board.</summary>
public abstract class LeagueBoard : BaseRes
{
    /// <summary>The league's level; 0 before the first season.</summary>
    public int llvl;
    /// <summary>The level whose reward waits to be claimed; 0 for none.</summary>
    public int leagueChest;
    public long endTime;

    /// <summary>When the season's result is there to be asked for.</summary>
    public long ResultTime() => endTime + 5;
}

public class LeaguePlayers : LeagueBoard
{
    public List<Player>? players;
    public int score, arena, crystal;
    public Statistic? statistic;
}

public class LeagueClans : LeagueBoard
{
    public List<ClanInfo>? clans;
}

/// <summary>Whose league a reward is from.</summary>
public static class LeagueType
{
    public const int Player = 0, Clan = 1;
}

public class LeagueReward : BaseRes
{
    public int gold, gem, crystal;
}

public class ListReplaysRes : BaseRes
{
    public List<Replay>? replays;
    public int pageIdx, pageSize;
    public string? listVersion;
}

/// <summary>A recorded battle as the list shows it.</summary>
public class Replay
{
    public string battleId = "";
    public ReplayTeam team1 = new(), team2 = new();
    /// <summary>0 for a draw, otherwise the team.</summary>
    public int winner;
    public long timestamp;
    public int map, gameMode;
}

public class ReplayTeam
{
    public string name = "", region = "";
    public List<ReplayPlayer> players = [];
}

public class ReplayPlayer
{
    public string name = "", region = "";
    public int shipId, shipLevel;
    public List<int> partsLvl = [];
}

public class ReplayContentRes : BaseRes
{
    /// <summary>The battle's frames as Base64 text.</summary>
    public string? replayContent;
}
