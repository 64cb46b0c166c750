using System.Globalization;
using Tessarn.Shared.Tables;

namespace Tessarn.Shared.Account;

/// <summary>In the order in which the lobby lists them, from below. What is ready can be claimed.</summary>
public enum TaskState { Over, UnderWay, Ready }

/// <summary>What the lobby's marks, timers and locks ask of the account.</summary>
public partial record Player
{
    public bool HasLegion() => !string.IsNullOrEmpty(clan);
    /// <summary>The first battle, which teaches to steer and fire, isn't fought yet: every way leads into it.</summary>
    public bool IsNewcomer => arena == 0 && level == 0;
    /// <summary>All battles of the training are fought. Chat, shop, post and the winners' stage are for these players alone.</summary>
    public bool IsTrained => arena > 0;
    /// <summary>Small map and captains' ranks are shown from the third battle on.</summary>
    public bool KnowsTheMap => IsTrained || level > 1;

    /// <summary>Steps of achievements that can be claimed.</summary>
    public int GetAchieveNum() => ShipOutsideDB.shipOutside!.achInfo.Count(info =>
    {
        if (AchieveValue(info.type) is not { } value || ach.Steps(info.type) is var claimed && claimed >= Achievement.All) return false;
        var steps = info.condition[claimed / 3];
        return claimed % 3 < steps.Count && value >= steps[claimed % 3];
    });

    /// <summary>What an achievement counts; null for one that cannot be claimed.</summary>
    public int? AchieveValue(string type) => type switch
    {
        GameConfig.ACH_TYPE_DONATE => statistic.donate,
        GameConfig.ACH_TYPE_ARENA => statistic.score,
        GameConfig.ACH_TYPE_SHIP => dock.ships.Where(static s => s.level > 0)
            .Sum(static s => (s.active.Count + 1) * (s.level - 1) + 1 + s.active.Count(static part => part)),
        GameConfig.ACH_TYPE_WIN => statistic.win,
        GameConfig.ACH_TYPE_KILL => statistic.kill,
        GameConfig.ACH_TYPE_MVP => statistic.mvp,
        GameConfig.ACH_TYPE_CLAN => statistic.clan,
        GameConfig.ACH_TYPE_WRITTEN => statistic.gameCenter,
        _ => null,
    };

    /// <summary>How far one of the day's tasks is.</summary>
    public TaskState StateOfTask(int index)
    {
        var quest = GameDB.gameBase.DAILY_PROGRESS[index];
        if ((daily.statistic.Count(quest.column) ?? 0) < quest.condition) return TaskState.UnderWay;
        return daily.finish.Contains(index) ? TaskState.Over : TaskState.Ready;
    }

    public int GetSignNum() => daily.checkin.active ? 1 : 0;
    public int GetVipNum() => extData.CheckVipCanClaim() ? 1 : 0;

    /// <summary>Ships ready for their next level.</summary>
    public int GetShipUpdateNum() => ShipsWhere(static (ship, steps) => ship.level > 0 && ship.level < steps.Count && !ship.active.Contains(false));

    /// <summary>Ships with a part that can be activated.</summary>
    public int GetShipEnhanceNum() => ShipsWhere(static (ship, steps) => ship.level > 0 && ship.level < steps.Count
        && ship.active.Zip(ship.modules).Any(slot => !slot.First && slot.Second >= steps[ship.level].count));

    /// <summary>Ships whose parts are all there to build them.</summary>
    public int GetNewShipNum() => ShipsWhere(static (ship, steps) => ship.level == 0 && ship.modules.TrueForAll(parts => parts >= steps[0].count));

    int ShipsWhere(Func<Ship, List<UpgradeInfo>, bool> condition) => dock.ships.Where((ship, i) => condition(ship, Rules.Steps(i))).Count();

    public string GetGoldStatus() => Bucket(gold);
    public string GetGemStatus() => Bucket(gem);
    static string Bucket(int amount) => amount switch { > 9999 => "4", >= 1000 => "3", > 200 => "2", 200 => "1", _ => "0" };

    /// <summary>The cards that are left over. Decks are alternatives: the one that uses most of a card counts.</summary>
    public Dictionary<string, int> GetViewCrewDic()
    {
        var used = crew.decks.SelectMany(GetTotalDic).GroupBy(static use => use.Key)
            .ToDictionary(static uses => uses.Key, static uses => uses.Max(static use => use.Value));
        var left = item.crew.Select(card => KeyValuePair.Create(card.Key, card.Value - used.GetValueOrDefault(card.Key)));
        return left.Where(static card => card.Value > 0).ToDictionary();
    }

    public Dictionary<string, int> GetTotalDic(Deck deck) => deck.crews.CountBy(static card => card).ToDictionary();
    public Dictionary<string, int> GetCrewDic() => item.crew;
    public int GetViewCrewQuality(string crewKey, Dictionary<string, int> viewCrewDic) => viewCrewDic.GetValueOrDefault(crewKey);
    public int GetCrewQuality(string crewKey) => item.crew.GetValueOrDefault(crewKey);
    public List<string> GetSelectLevelCrew(int level) => [.. GetViewCrewDic().Keys.Where(card => CrewDB.crewDic[card].level == level)];

    /// <param name="trophy">Below 0: the player's own best.</param>
    public bool CheckCrewOpen(int trophy) =>
        (trophy < 0 ? statistic.score : trophy) >= Rules.CrewTrophies || dust > 0 || item.crew.Values.Any(static count => count > 0);

    /// <summary>There is a card for the first place of the deck.</summary>
    public bool CheckHasGuideCrew() => item.crew.Any(static card => card.Value > 0 && CrewDB.crewDic[card.Key].color == 0);

    public bool CheckCrewHaveFreeGain() => GameTime.getTime() >= daily.crewTs;
    public bool CheckRoomHasOpen() => statistic.score >= Rules.CrewTrophies;
    public bool CheckArenaRoadHasReward() => clientConfig.arenaLevel >= statistic.road && statistic.arena >= statistic.road;
}

public partial record Daily
{
    public bool CheckIsRefresh() => GameTime.getTime() >= refreshTs;

    /// <summary>Seconds to the next day of the shop; -1 when it has come.</summary>
    public long GetFreeCountDownTime() => refreshTs - GameTime.getTime() is >= 0 and var left ? left : -1;
}

public partial class DailyTaskStat
{
    /// <summary>How much of today there is of what a quest counts; null for what none can count.</summary>
    public int? Count(string column) => column switch
    {
        "login" => 1,
        "battle" => battle,
        "win" => win,
        "mvp" => mvp,
        "kill" => kill,
        "assist" => assist,
        "teamBattle" => teamBattle,
        "teamWin" => teamWin,
        "module" => module,
        "crew" => crew,
        "chest" => chest,
        "festival" => festival,
        _ => null,
    };
}

public partial class NewQuest
{
    /// <summary>Seconds to the next quests: always 0, since nobody waits for them any more.</summary>
    public long GetCrownCountDownTime() => 0;
}

public partial class Ship
{
    public bool CheckShipHasPack() => pack?.Contains(true) ?? false;
    public bool CheckShipPartCanBuy(int p_index) => pack?.ElementAtOrDefault(p_index) ?? false;

    /// <summary>Parts that came in a delivery.</summary>
    /// <param name="value">How many there are now.</param>
    public void AddModule(int m_index, int value, int realCount) => modules[m_index] = value;
}

public partial class Dock
{
    public int GetActiveCount(int s_index) => ships[s_index].active.Count(static part => part);
    public int GetShipsMaxLevel() => ships.Select(static s => s.level).DefaultIfEmpty().Max();
    public int GetCurrentDeck() => ships[current].deckIdx;

    public Dictionary<string, string> GetShipsData() => ships.Select(static (ship, i) => (ship, i)).Where(static s => s.ship.level > 0)
        .ToDictionary(static s => ShipOutsideDB.shipOutside!.shipsBase[s.i].name, static s => s.ship.level.ToString(CultureInfo.InvariantCulture));
}

public partial class Bonus
{
    public Dictionary<string, string> GetChestsData() => chests.Where(static c => !c.empty).CountBy(static c => c.quality)
        .ToDictionary(static c => ShipOutsideDB.shipOutside!.chestNames[c.Key], static c => c.Value.ToString(CultureInfo.InvariantCulture));
}

public partial class Chest
{
    /// <summary>Seconds until the chest opens; 0 before the unlocking, -1 when it can be opened or is gone.</summary>
    public long GetCountDownTime()
    {
        if (empty) return -1;
        if (ts <= 0) return ts;
        return ts + Rules.ChestSeconds(quality, isGuide: arena == 0) - GameTime.getTime() is > 0 and var left ? left : -1;
    }

    public bool IsUnlocking() => GetCountDownTime() > 0;
    public bool IsReady() => !empty && GetCountDownTime() < 0;
}

public partial class Festival
{
    public string GetSEDate()
    {
        var (from, to) = (start.Split('-'), end.Split('-'));
        return $" {from[1]}.{from[2]}-{to[1]}.{to[2]}";
    }
}

public partial class ExtData
{
    /// <param name="value">How many there are now.</param>
    public void AddTrade(int tradeKey, int value) => trade_tokens[tradeKey] = value;

    public bool CheckIsVip() => vip != null && GameTime.getTime() < vip.expire_ts;
    public bool CheckVipCanClaim() => CheckIsVip() && !vip!.is_claimed;
    public bool CheckVipHasClaimed() => CheckIsVip() && vip!.is_claimed && vip.next_ts >= GameTime.getTime();
    public bool CheckVipIsRefresh() => CheckIsVip() && GameTime.getTime() >= vip!.next_ts;
    public bool CheckOfferHasBuy(string key) => pack.TryGetValue(key, out var times) && GameTime.getTime() < times[0];
}

public partial class Crew
{
    /// <summary>One draw in so many from a small chest is sure to bring a good card; each one from a big chest is.</summary>
    public const int SureDraw = 5;
    /// <summary>The chest that is free once a day.</summary>
    public const int FreeChest = 2;

    /// <summary>The levels of that card.</summary>
    public static (int Lowest, int Highest) SureLevels(int chest) => chest < FreeChest ? (1, 3) : (3, 4);

    public bool CheckHasAllot() => decks.Exists(static deck => deck.crews.Exists(static card => !string.IsNullOrEmpty(card)));
    public int GetLowerTimes() => DrawsLeft(0);
    public int GetHigherTimes() => DrawsLeft(1);
    int DrawsLeft(int kind) => SureDraw - (rate == null ? 0 : rate[kind] % SureDraw);
}

public partial class PassInfo
{
    public bool CheckPassIsRefresh() => GameTime.getTime() >= next_ts;
    public bool CheckUnlockPass(int pass) => pass switch { 0 => true, 1 => gold_pass, 2 => diamond_pass, _ => false };

    /// <summary>A level's reward has been reached, with the pass that it takes.</summary>
    public bool IsOpen(int row) => row <= passport_level && CheckUnlockPass(PassDB.passRewards[row].pass);
    public bool CanClaim(int row) => IsOpen(row) && !claims[row];

    /// <summary>The first reward that can be claimed; −1 while there is none.</summary>
    public int NextReward() => Enumerable.Range(0, PassDB.passRewards.Count).FirstOrDefault(CanClaim, -1);
}
