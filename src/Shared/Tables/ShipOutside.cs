namespace Tessarn.Shared.Tables;

public static class ShipOutsideDB
{
    public static ShipOutside? shipOutside;

    public static void Init() => shipOutside = ResourceLoader.LoadConfig<ShipOutside>("shipOutsideConfig");
}

/// <summary>
/// What the lobby's screens read. The texts come from a table of their own, the figures are those of the game table and the ship table.
/// Whatever is new reads them there: <see cref="GameDB.gameBase"/>.
/// </summary>
public class ShipOutside
{
    /// <summary>By a festival's name in lower case: its lines of text, the title last.</summary>
    public Dictionary<string, List<string>> festival = [];
    public List<ShipCategory> shipsCategory = [];
    /// <summary>The ship categories in the order in which the dock lists them.</summary>
    public List<int> viewShip = [];
    public List<string> chestNames = [];
    public List<int> unlockMenu = [];
    public List<string> credits = [];
    public Dictionary<string, string> specialRegion = [];
    public List<string> cuRegion = [];
    public Dictionary<string, RegionInfo> region = [];
    public Dictionary<string, string> language = [];
    public List<AchievementInfo> achInfo = [];
    public List<string> promptInfo = [];
    public List<DailyTaskInfo> dailyTaskInfo = [];

    static GameBase Game => GameDB.gameBase;
    public int mailFee => Game.MAIL_FEE;
    public float mailFeeRate => Game.MAIL_FEE_RATE;
    public List<int> renameCost => Game.RENAME;
    public List<int> chestTime => Game.CHEST.OPEN_TIME;
    public List<List<UpgradeInfo>> upgrade => Game.UPGRADE;
    public List<List<int>> arenaDonate => Game.DONATE;
    public List<List<int>> arenaRequest => Game.REQUEST;
    public List<TaskInfo> taskInfo => Game.NEW_QUEST;
    public List<int> crewExp => Game.PLAYER_LEVEL;
    public List<CrewPrice> crewPriceInfo => Game.CREW_PRICE;
    public List<int> crewColorOrder => Game.CREW_QUEUE;
    public List<SignReward> signRewards => Game.CHECKIN_REWARD;
    public List<TaskReward> weeklyRewards => Game.WEEKLY_REWARD;
    public List<TaskReward> dailyRewards => Game.DAILY_REWARD;
    public Dictionary<string, List<int>> myleagueReward => Game.LEAGUE_REWARD;
    public Dictionary<string, List<int>> legionLeagueReward => Game.CLAN_LEAGUE_REWARD;
    public List<int> overPartPrice => Game.OVERFLOW_PRICE;
    public List<TrophyReward> trophyRewards => Game.TROPHY_ROAD;
    public List<TradeData> tradeInfo => Game.REQUEST_TRADE;
    public VipRule vipRule => Game.VIP_RULE;
    public Shop shop { get; } = new();

    // Laid out anew after each login.
    public List<ArenaProperty> arenaInfo = [];
    public List<DailyTask> dailyTask = [];
    public List<List<ChestInfo>> chest = [];
    public List<ShipBase> shipsBase = [];
    public List<List<ShipData>> allSD = [];
    public List<int> qualityOrderIds = [];

    public void InitSpecialData()
    {
        var g = Game;
        arenaInfo = [.. g.ARENA.ARENA_NAME.Select((name, i) => new ArenaProperty
        {
            name = name,
            arena = i == 0 ? 0 : g.ARENA.ARENA_LEVEL[i - 1],
            unlockMap = (i == 0 ? g.ARENA.UNLOCK_MAPS[0] : g.ARENA.UNLOCK_MAPS[i].Except(g.ARENA.UNLOCK_MAPS[i - 1])).FirstOrDefault(-1),
        })];
        dailyTask = [.. dailyTaskInfo.Select((info, i) => new DailyTask { info = info, data = g.DAILY_PROGRESS[i] })];
        chest = [.. g.CHEST.REWARD.Select(static arenas => arenas.ConvertAll(static r =>
        {
            var gold = (int)MathF.Round(r.gold);
            return new ChestInfo { min = gold, max = gold, count = r.count, quality = r.param };
        }))];

        var ships = ShipDB.pros.Take(ShipDB.LobbyShips).ToList();
        shipsBase = ships.ConvertAll(row => new ShipBase(row, ConvertCategory(row.ship_type)));
        allSD = ships.ConvertAll(static row => row.hp.Select((_, level) => new ShipData(row, level)).ToList());
        qualityOrderIds = [.. Enumerable.Range(0, ships.Count).OrderBy(i => shipsBase[i].quality)];
        RefreshAchInfo();
    }

    /// <summary>Lays out the game table's conditions and rewards in stages of three steps. What is done once stands at each step.</summary>
    public void RefreshAchInfo()
    {
        const int Stages = 3, StepsOfStage = 3;
        foreach (var achievement in achInfo)
        {
            if (!GameDB.gameBase.ACHIEVEMENT.TryGetValue(achievement.type, out var steps)) continue;
            if (steps.Count == 1) steps = [.. Enumerable.Repeat(steps[0], Stages * StepsOfStage)];
            achievement.condition = InStages(steps.Select(static step => step.condition));
            achievement.gem = InStages(steps.Select(static step => step.gem));
        }

        static List<List<int>> InStages(IEnumerable<int> figures) => [.. figures.Chunk(StepsOfStage).Select(static stage => stage.ToList())];
    }

    public int ConvertCategory(string shipType) => shipType switch
    {
        ShipDB.CRUISER => 1,
        ShipDB.DESTROYER => 2,
        ShipDB.AIRCRAFT => 3,
        ShipDB.SUBMARINE => 4,
        _ => 0,
    };

    /// <summary>The lines that pass, and the one that stays.</summary>
    public (string Passing, string Last) GetCredits(Func<string, string> translate) =>
        (string.Concat(credits.SkipLast(1).Select(line => translate(line) + "\n\n")), translate(credits.LastOrDefault() ?? ""));
}

public class ShipCategory
{
    public string name = "", img = "";
}

/// <summary>The parts of each kind and the gold that a level takes.</summary>
public class UpgradeInfo
{
    public int count, gold;
}

public class CrewGainInfo
{
    public int gold, gem, crystal, cnt;
    /// <summary>Chance by crew level.</summary>
    public List<float> quality = [];
}

public class ShopPropInfo
{
    public int price, old_price;
    /// <summary>How many parts a ship at its top level keeps.</summary>
    public int max;
}

public class ShopGoldInfo
{
    public int gold, original, gem;
    public string name = "";
}

public class ShopTTInfo
{
    public int count, price, old_price;
    public string name = "";
}

public class AchievementInfo
{
    public string name = "", type = "";
    /// <summary>By stage and step, out of ACHIEVEMENT of the game table.</summary>
    public List<List<int>> condition = [], gem = [];
    /// <summary>By stage.</summary>
    public List<string> info = [];
}

public class TaskInfo
{
    public string category = "", shipType = "";
    public int shipQuality, count;
    public List<int> rewards = [];
    public string image = "", info = "";
}

public class RegionInfo
{
    public string name = "";
    public int zone;
}

/// <summary>Dust to hire a crew card, and dust for letting it go.</summary>
public class CrewPrice
{
    public int create, destroy;
}

public class DailyTaskInfo
{
    public string title = "", desc = "";
}

public class ArenaProperty
{
    public string name = "";
    /// <summary>Trophies needed.</summary>
    public int arena;
    /// <summary>The map that it opens; -1 for none.</summary>
    public int unlockMap;
}

public class DailyTask
{
    public DailyTaskInfo info = new();
    public DailyTaskData data = new();
}

public class ChestInfo
{
    public int min, max, count;
    public List<float> quality = [];
}

public class Shop
{
    static ShopBaseData Goods => GameDB.gameBase.SHOP;
    public List<CrewGainInfo> gainCrew => Goods.CREW;
    public List<ShopPropInfo> buyProp => Goods.MODULE;
    public Dictionary<string, List<int>> buyChest => Goods.CHEST;
    public List<ShopGoldInfo> buyGold => Goods.EXCHANGE;
    public List<ShopTTInfo> buyTT => Goods.BUY_TRADE_TOKEN;
    public ShopOfferInfo buyOffer { get; } = new();
}

public class ShopOfferInfo
{
    public List<ShipPack> shipPack => GameDB.gameBase.PACK2;
}

/// <summary>A ship's row, as the lobby reads it.</summary>
public class ShipBase(ShipBasePro row, int category)
{
    public int category { get; } = category;
    public string name => row.name;
    public int quality => row.quality;
    public float width => row.width;
    public float length => row.length;
    public float speed => row.speed;
    public int baseLevel => row.std_level;
    public List<string> part => row.part;
}

/// <summary>What a ship's row says of one level.</summary>
public class ShipData(ShipBasePro row, int level)
{
    public int armor => row.hp[level];
    public int DPS => row.DPS[level];
    public int mDPS => row.mDPS[level];
    public int sDPS => row.sDPS[level];
    public int PR => row.PR[level];
    public int DF => row.df[level];
}
