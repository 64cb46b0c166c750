namespace Tessarn.Shared.Account;

/// <summary>What every reply of the lobby carries. The field names are the keys of the reply.</summary>
public class BaseRes
{
    public string? id;
    public bool success;
}

/// <summary>Why and until when an account is locked.</summary>
public class BlockedInfo
{
    /// <summary>The message when the player has gone on at another device.</summary>
    public const string Elsewhere = "Account Logged In Elsewhere";
    public long end_ts;
    public string message = "";
}

public class NoticeContent : BaseRes
{
    public string? title, content, urlTitle, url;
}

public class JoinMatchRes : BaseRes
{
    public string? serverUrl;
    public int current, count;
}

public class PollingMatchRes : BaseRes
{
    public string? serverUrl;
    public int remain;
}

/// <summary>The end of a battle as the lobby counts it; what did not change is absent.</summary>
public class RefreshInfoRes : BaseRes
{
    public Bonus? bonus;
    public Statistic? statistic;
    public Daily? daily;
    public Item? item;
    public Dock? dock;
    public PassInfo? passport;
    public int gold, crystal, arena, level, score;
    /// <summary>Trophies won or lost.</summary>
    public int rank;
    /// <summary>1 victory, 0 defeat, anything else a draw.</summary>
    public int win;
    public int kill;
    public bool empty, hasNext;
    public int battle_crystal;
    public float mvp_score;
    public long ts, battle_secs;
    public int ship_id, ship_level, gameMode, map_id, team;
    public bool mvp;
    public List<Quest>? finishedQuest;
    public bool isCustom;
}
