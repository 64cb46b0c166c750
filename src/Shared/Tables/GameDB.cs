using System.Globalization;

namespace Tessarn.Shared.Tables;

/// <summary>Prices, rewards and limits; client and server count with the same ones.</summary>
public static class GameDB
{
    public static GameBase gameBase = new();

    public static void Init() => gameBase = ResourceLoader.LoadConfig<GameBase>("game");
}

/// <summary>The game table. Lists without another note are indexed by arena or by ship quality.</summary>
public class GameBase
{
    public List<TrophyReward> TROPHY_ROAD = [];
    /// <summary>Nothing goes by it: PACK2 is what is sold.</summary>
    public List<ShipPack> PACK = [];
    public List<ShipPack> PACK2 = [];
    public List<TradeData> REQUEST_TRADE = [];
    /// <summary>Part trades a day.</summary>
    public int TRADE_LIMIT;
    /// <summary>By the number of earlier renames.</summary>
    public List<int> RENAME = [];
    public ChestData CHEST = new();
    public Dictionary<string, List<AchievementReward>> ACHIEVEMENT = [];
    /// <summary>Nothing goes by it: UPGRADE and SHOP.MODULE say how many parts a ship has use for.</summary>
    public List<int> OVERFLOW_COUNT = [];
    public ShopBaseData SHOP = new();
    /// <summary>Cumulative captain experience.</summary>
    public List<int> PLAYER_LEVEL = [];
    /// <summary>By ship quality, then by level; entry 0 is the build.</summary>
    public List<List<UpgradeInfo>> UPGRADE = [];
    /// <summary>Gold for a part that its ship has no use for.</summary>
    public List<int> OVERFLOW_PRICE = [];
    public List<List<int>> DONATE = [], REQUEST = [];
    /// <summary>Quests of earlier days, by number. Our servers give none: a day's quests are DAILY_PROGRESS.</summary>
    public List<TaskInfo> NEW_QUEST = [];
    public List<CrewPrice> CREW_PRICE = [];
    /// <summary>The colour of each place of a crew deck.</summary>
    public List<int> CREW_QUEUE = [];
    /// <summary>Nothing goes by it: ARENA.UNLOCK_MAPS opens maps, TROPHY_ROAD gives parts.</summary>
    public List<ArenaReward> ARENA_REWARDS = [];
    public List<SignReward> CHECKIN_REWARD = [];
    public List<TaskReward> WEEKLY_REWARD = [], DAILY_REWARD = [];
    public List<DailyTaskData> DAILY_PROGRESS = [];
    public Dictionary<string, List<int>> LEAGUE_REWARD = [], CLAN_LEAGUE_REWARD = [];
    public ArenaData ARENA = new();
    public VipRule VIP_RULE = new();
    public int MAIL_FEE;
    public float MAIL_FEE_RATE;
}

/// <summary>A stop of the trophy road: a "map" by its mode, or a "part" as ship and part number.</summary>
public class TrophyReward
{
    public string category = "", desc = "";

    /// <summary>The ship, and which part of it the stop gives; null for a stop that gives none.</summary>
    public (int Ship, int Part)? Part
    {
        get
        {
            if (category != "part") return null;
            var numbers = desc.Split(',').Select(static number => int.Parse(number, CultureInfo.InvariantCulture)).ToList();
            return (numbers[0], numbers[1]);
        }
    }
}

public class ShipPack
{
    public int count, price, old_price;
}

public class TradeData
{
    public int count, once, expense, income;
}

public class ChestData
{
    /// <summary>Seconds by chest quality.</summary>
    public List<int> OPEN_TIME = [];
    /// <summary>By chest quality, then by arena.</summary>
    public List<List<ChestReward>> REWARD = [];
}

public class ChestReward
{
    public float gold;
    public int count;
    /// <summary>By part quality: from 1 on a sure number of parts, below it the chance of one.</summary>
    public List<float> param = [];
    /// <summary>How many different parts the chest holds at least.</summary>
    public int min;
}

public class AchievementReward
{
    public int condition, gem;
}

public class ShopBaseData
{
    public List<CrewGainInfo> CREW = [];
    public Dictionary<string, List<int>> CHEST = [];
    public List<ShopPropInfo> MODULE = [];
    public List<ShopGoldInfo> EXCHANGE = [];
    public List<ShopTTInfo> BUY_TRADE_TOKEN = [];
}

public class ArenaReward
{
    public int map, ship;
}

public class SignReward
{
    public int gold, gem, dust;
}

public class TaskReward
{
    public int[] dust = [], gold = [];
    public int progress;
}

public class DailyTaskData
{
    public string column = "";
    public int value, condition;
}

public class ArenaData
{
    public List<string> ARENA_NAME = [];
    /// <summary>Trophies from arena 1 on.</summary>
    public List<int> ARENA_LEVEL = [];
    public List<List<int>> UNLOCK_MAPS = [];
}

public class VipRule
{
    public int daily_diamond;
    public long per_vip_duration_ts;
    /// <summary>Nothing goes by it.</summary>
    public VipDebug debug = new();
}

public class VipDebug
{
    public long per_day_ts, per_vip_duration_ts;
}
