namespace Tessarn.Shared.Account;

/// <summary>
/// An account as the lobby server sends it; the field names are the keys of the reply. What every login reply carries is
/// declared as present, what may be missing as nullable. A new record begins with <c>new()</c>, since accounts that are kept
/// already lack it. Times are seconds of the server's clock.
/// </summary>
public partial record Player
{
    /// <summary>This login created the account.</summary>
    public bool isRookie;
    public string? teamId, roomId;
    public List<RegionServer>? serverList;
    public string id = null!, tag = null!, name = null!, region = null!, clan = null!, clanName = null!;
    public string? ipRegion, deviceRegion;
    public int gold, gem;
    /// <summary>Trophies.</summary>
    public int score;
    /// <summary>The league; 0 during the training.</summary>
    public int arena;
    /// <summary>Battles of the training that were fought. After the third it stands still.</summary>
    public int level;
    public int exp;
    /// <summary>Rank in the clan; -1 without one.</summary>
    public int job;
    public int renameTime;
    public Statistic statistic = null!;
    public string? gcId;
    public Social? social;
    public bool flagFilter, wordsFilter, controlTips, levelTips;
    public Dock dock = null!;
    public Bonus bonus = null!;
    public Achievement ach = null!;
    public Daily daily = null!;
    public Item item = null!;
    public List<string>? noticeIds;
    public List<RewardSlot>? reward;
    public ExtData extData = null!;
    public Festival? festivalEvent, festivalNotice;
    public SystemNotice? systemNotice;
    public PassInfo passport = null!;
    public ClientConfig clientConfig = null!;
    public List<int>? useShipIds;
    public Crew crew = null!;
    public Personal? personal;
    public CheckinDate? checkinDate;
    public int crystal, dust;
    /// <summary>Diamonds that were paid since the last login for seasons whose reward nobody had fetched.</summary>
    public int lateReward;
    public List<DonateNotice> tradeNotices = [], donateNotices = [];
    public List<Quest>? finishedQuest;
    public bool accountBindingWarning, deniedReplay, deniedRoom, deniedChallenge;
    /// <summary>What <see cref="roomId"/> is: 1 a custom room, 2 a clan challenge.</summary>
    public int teamMode;
    public bool giftMail, clearCache;
    public int gameGuide;
    /// <summary>Fifteen digits, one for each lesson.</summary>
    public string? gameNewGuide;
    public int lastRank, won;
}

public class Statistic
{
    /// <summary>The highest arena and trophies ever reached; they open the lobby's features.</summary>
    public int arena, score;
    public int games, donate, win, kill, mvp, clan, gameCenter;
    /// <summary>The next reward of the trophy road.</summary>
    public int road;
    public int lastScore, currentScore;
}

public class Social
{
    public string? saId, id;
    public int socialType;
    public bool hasConflict;
}

public partial class Dock
{
    public int current;
    /// <summary>By ship id.</summary>
    public List<Ship> ships = [];
}

public partial class Ship
{
    public int cooldown;
    public List<bool> active = [], pack = [];
    /// <summary>0 is not built.</summary>
    public int level;
    public List<int> modules = [];
    public int times, deckIdx;
}

public partial class Bonus
{
    public List<Chest> chests = [];
    public long gift, questTs;
    public int questCount;
}

public partial class Chest
{
    public int quality, arena;
    /// <summary>When the unlocking began; 0 when it has not.</summary>
    public long ts;
    public bool empty, mvp;
    public Festival? festival;
}

public partial class Festival
{
    public string name = "";
    public float plus;
    public string start = "", end = "";
}

public partial class SpecialChest
{
    public int arena, quality, gold, gem;
    public List<Reward> rewards = [];
}

public class PackContent
{
    public int gold, gem;
    public SpecialChest? chest;
}

public class Reward
{
    public int shipId, moduleIdx, count, gold;
}

/// <summary>Claimed steps of each achievement, 0 to 9.</summary>
public class Achievement
{
    public int timely, steady, arms, ever, trembling, combat, team, honors, written;

    /// <summary>So many steps and no more.</summary>
    public const int All = 9;

    public ref int Steps(string type)
    {
        switch (type)
        {
            case GameConfig.ACH_TYPE_DONATE: return ref timely;
            case GameConfig.ACH_TYPE_ARENA: return ref steady;
            case GameConfig.ACH_TYPE_SHIP: return ref arms;
            case GameConfig.ACH_TYPE_WIN: return ref ever;
            case GameConfig.ACH_TYPE_KILL: return ref trembling;
            case GameConfig.ACH_TYPE_MVP: return ref combat;
            case GameConfig.ACH_TYPE_CLAN: return ref team;
            case GameConfig.ACH_TYPE_ALL: return ref honors;
            case GameConfig.ACH_TYPE_WRITTEN: return ref written;
            default: throw new ArgumentException($"No medal is called \"{type}\"");
        }
    }
}

public partial record Daily
{
    public NewQuest? newQuest;
    public DailyTaskStat statistic = new();
    public WeeklyTaskStat weekly = new();
    public Packs pack = new();
    public Checkin checkin = new();
    public List<ShopModule> modules = [];
    public Dictionary<string, int> chestLimit = [];
    public List<int> finish = [];
    public long refreshTs, tradeRequestTs, requestTs, clanTs, donateTs;
    public int donates, trades;
    /// <summary>Battles that still pay gold today.</summary>
    public int battleReward;
    /// <summary>Seconds of unlocking that a gem buys.</summary>
    public int unitPrice;
    public long crewTs;
}

/// <summary>What counts for one day: midnight makes a new one.</summary>
public partial class DailyTaskStat
{
    public int battle, win, mvp, kill, assist, teamBattle, teamWin, module, crew, chest, festival, total, progress, arena;
}

public class WeeklyTaskStat
{
    public int week, progress, total, arena;
}

public class Packs
{
    public bool free, active;
    public List<string> content = [];
}

public class Checkin
{
    public bool active;
    public int progress;
}

public partial class NewQuest
{
    public List<Quest> quests = [];
    public long questTs, changeTs;
}

public class Quest
{
    public int tid, count, arena;
}

public class ShopModule
{
    public int baseCount, count, index, shipId;
}

public class Item
{
    public int repair;
    public Dictionary<string, int> crew = [];
}

public class RegionServer
{
    public string region = "";
    public List<Servers> servers = [];
}

public class Servers
{
    public string host = "";
    public int port;
}

public partial class ExtData
{
    public Dictionary<string, List<long>> pack = [];
    public Dictionary<int, int> trade_tokens = [];
    public VipInfo? vip;
}

public class VipInfo
{
    public long next_ts, expire_ts;
    public bool is_claimed;
}

public class RewardSlot
{
    public string title = "";
    public int gem, gold;
}

public class SystemNotice
{
    public string title = "", content = "", confirm = "";
    public string? url;
}

public partial class PassInfo
{
    public long next_ts;
    public bool gold_pass, diamond_pass;
    public List<bool> claims = [];
    public int passport_level, level_progress, kills_per_level;
}

public class ClientConfig
{
    public bool voiceChat;
    public int hearVolume, speakVolume;
    public bool enableTrade;
    public int enableTradeStar;
    public bool enableResetShip;
    public string productVersion = "";
    public int arenaLevel;
    public bool enableAccountTransfer, enableSysChat, enableSendMail;
    public List<int> syschatSelect = [], syschatBattle = [], syschatResult = [], crewSeries = [];
    public bool showGiftCode;
}

public partial class Crew
{
    public int current;
    public Caption caption = new();
    public List<Deck> decks = [];
    /// <summary>Draws since the last sure one, for the gold and the gem chest.</summary>
    public List<int>? rate;
}

public class Caption
{
    public int level, exp;
}

public class Deck
{
    public string name = "";
    public List<string> crews = [];
}

public class Personal
{
    public List<int> shipAllotCrewData = [];
}

public class CheckinDate
{
    public string start = "", end = "";
}

public class DonateNotice
{
    public string from = "", fromName = "";
    public int shipId, moduleIdx, count, realCount;
}

/// <summary>A letter as the mail window reads it.</summary>
public class LegionNotice
{
    public string id = "", name = "", clan = "", clanName = "", region = "", content = "";
    public int gem;
    public long ts;
    public int msgType;
}
