namespace Tessarn.Shared.Tables;

public static class ShipOutsideDB
{
    public static ShipOutside? shipOutside;

    public static void Init()
    {
        shipOutside = ResourceLoader.LoadConfig<ShipOutside>("shipOutsideConfig");
        shipOutside.SetPromptInfoCount();
    }
}

/// <summary>
/// What the lobby's screens read. The texts come from a table of their own; the figures are taken over from the game table
/// and the ship table after each login. They are changed there, and whatever is new reads them there: <see cref="GameDB.gameBase"/>.
/// </summary>
public class ShipOutside
{
    public int mailFee;
    public float mailFeeRate;
    public int promptInfoCount;
    public List<int> renameCost = [];
    /// <summary>By a festival's name in lower case: its lines of text, the title last.</summary>
    public Dictionary<string, List<string>> festival = [];
    public List<ShipCategory> shipsCategory = [];
    /// <summary>The ship categories in the order in which the dock lists them.</summary>
    public List<int> viewShip = [];
    public List<int> qualityOrderIds = [];
    public List<ShipBase> shipsBase = [];
    public List<List<int>> arenaDonate = [], arenaRequest = [];
    public List<string> chestNames = [];
    public List<int> chestTime = [];
    public List<List<UpgradeInfo>> upgrade = [];
    public List<List<ChestInfo>> chest = [];
    public Shop shop = new();
    public List<List<ShipData>> allSD = [];
    public List<int> unlockMenu = [];
    public List<string> credits = [];
    public Dictionary<string, string> specialRegion = [];
    public List<string> cuRegion = [];
    public Dictionary<string, RegionInfo> region = [];
    public Dictionary<string, string> language = [];
    public List<AchievementInfo> achInfo = [];
    public List<ArenaProperty> arenaInfo = [];
    public List<TaskInfo> taskInfo = [];
    public List<string> promptInfo = [];
    public List<int> crewExp = [];
    public List<CrewPrice> crewPriceInfo = [];
    public List<int> crewColorOrder = [];
    public List<ArenaReward> arenaRewards = [];
    public List<SignReward> signRewards = [];
    public List<TaskReward> weeklyRewards = [], dailyRewards = [];
    public List<DailyTaskInfo> dailyTaskInfo = [];
    public List<DailyTask> dailyTask = [];
    public Dictionary<string, List<int>> myleagueReward = [], legionLeagueReward = [];
    public List<int> overPartPrice = [];
    public List<TrophyReward> trophyRewards = [];
    public List<TradeData> tradeInfo = [];
    public VipRule vipRule = new();

    public void SetPromptInfoCount() => promptInfoCount = promptInfo.Count;

    public void InitSpecialData()
    {
        var g = GameDB.gameBase;
        mailFee = g.MAIL_FEE;
        mailFeeRate = g.MAIL_FEE_RATE;
        renameCost = g.RENAME;
        chestTime = g.CHEST.OPEN_TIME;
        upgrade = g.UPGRADE;
        arenaDonate = g.DONATE;
        arenaRequest = g.REQUEST;
        crewExp = g.PLAYER_LEVEL;
        crewPriceInfo = g.CREW_PRICE;
        crewColorOrder = g.CREW_QUEUE;
        arenaRewards = g.ARENA_REWARDS;
        signRewards = g.CHECKIN_REWARD;
        weeklyRewards = g.WEEKLY_REWARD;
        dailyRewards = g.DAILY_REWARD;
        myleagueReward = g.LEAGUE_REWARD;
        legionLeagueReward = g.CLAN_LEAGUE_REWARD;
        overPartPrice = g.OVERFLOW_PRICE;
        trophyRewards = g.TROPHY_ROAD;
        tradeInfo = g.REQUEST_TRADE;
        vipRule = g.VIP_RULE;
        taskInfo = g.NEW_QUEST;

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
        shop = new Shop
        {
            gainCrew = g.SHOP.CREW,
            buyProp = g.SHOP.MODULE,
            buyChest = new(g.SHOP.CHEST),
            buyGold = g.SHOP.EXCHANGE,
            buyTT = g.SHOP.BUY_TRADE_TOKEN,
            buyOffer = new ShopOfferInfo { shipPack = g.PACK2 },
        };

        var ships = ShipDB.pros.Take(ShipDB.LobbyShips).ToList();
        shipsBase = ships.ConvertAll(p => new ShipBase
        {
            name = p.name,
            quality = p.quality,
            category = ConvertCategory(p.ship_type),
            width = p.width,
            length = p.length,
            speed = p.speed,
            baseLevel = p.std_level,
            part = p.part,
        });
        allSD = ships.ConvertAll(static p => p.hp.Select((hp, i) => new ShipData
        {
            armor = hp,
            DPS = p.DPS[i],
            mDPS = p.mDPS[i],
            sDPS = p.sDPS[i],
            PR = p.PR[i],
            DF = p.df[i],
        }).ToList());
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

    /// <summary>The experience that one captain level takes.</summary>
    public int GetViewCrewExp(int level) => level switch
    {
        0 => crewExp[0],
        > 0 when level < crewExp.Count => crewExp[level] - crewExp[level - 1],
        _ => 0,
    };

    /// <summary>Part of the loading road; the tips need nothing done.</summary>
    public void AddOrChangePromptInfo() { }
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
    public List<CrewGainInfo> gainCrew = [];
    public List<ShopPropInfo> buyProp = [];
    public ShopOfferInfo buyOffer = new();
    public Dictionary<string, List<int>> buyChest = [];
    public List<ShopGoldInfo> buyGold = [];
    public List<ShopTTInfo> buyTT = [];
}

public class ShopOfferInfo
{
    public List<ShipPack> shipPack = [];
}

public class ShipBase
{
    public string name = "";
    public int quality, category;
    public float width, length, speed;
    public int baseLevel;
    public List<string> part = [];
}

public class ShipData
{
    public int armor, DPS, mDPS, sDPS, PR, DF;
}
