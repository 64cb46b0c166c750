/*
 * Copies server replies into the account's fields, one method per kind of reply. Objects and lists
 * are taken over only when the reply has them (`reply.x ?? x`), while plain numbers such as gold,
 * gem, dust and crystal can't be null and overwrite what was there. Money goes mostly through
 * SetMoney, and a new dock goes through ModuleChanged, which also raises a static flag on
 * ShipModule. Replies with chest content share TakeContent, and both lists of notices share Merge.
 */
using Tessarn.Game.Lobby.Root;

namespace Tessarn.Shared.Account;

/// <summary>How the account follows the server's replies: what a reply carries is the new state, what it leaves out stays.</summary>
public partial class Player
{
    public void UpdateNameInfo(ChangeNameRes reply) => (name, region, gem, renameTime) = (reply.name, reply.region, reply.gem, reply.renameTime);

    /// <summary>A reply without chests leaves none: the home screen shows no slots then.</summary>
    public void UpdateChestInfo(SignChestRes reply) => bonus = reply.bonus!;

    /// <summary>
    /// Gold and gem are left alone here; only dust is taken as a new total.
    /// </summary>
    public void UpdateCrewDealInfo(CrewDealRes reply)
    {
        item = reply.item ?? item;
        crew = reply.crew ?? crew;
        dust = reply.dust;
    }

    public void UpdateCrewBuyInfo(CrewBuyRes reply)
    {
        SetMoney(reply.gold, reply.gem);
        item = reply.item ?? item;
        crew = reply.crew ?? crew;
        daily = reply.daily ?? daily;
    }

    public void UpdateCrewDeployInfo(CrewDeployRes reply) => crew = reply.crew ?? crew;

    /// <summary>
    /// Changes the deck in place instead of replacing the crew, so deckIdx must be a valid index
    /// into the decks held now; otherwise the indexer throws.
    /// </summary>
    public void UpdateCrewDeckName(CrewRenameRes reply) => crew.decks[reply.deckIdx].name = reply.name;

    public void UpdateShopInfo(RefreshShopRes reply)
    {
        ModuleChanged(reply.dock);
        checkinDate = reply.checkinDate ?? checkinDate;
        daily = reply.daily ?? daily;
        festivalEvent = reply.festivalEvent ?? festivalEvent;
    }

    public void UpdateRechargeInfo(RechargeRes reply) => gem = reply.gem;
    public void UpdateExchangeInfo(ExchangeRes reply) => SetMoney(reply.gold, reply.gem);

    public void UpdateTradeInfo(BuyTradeRes reply)
    {
        gem = reply.gem;
        extData = reply.extData ?? extData;
    }

    public void UpdatePassInfo(RefreshPassInfoRes reply) => passport = reply.passport ?? passport;

    public void ClaimPassRewardInfo(ClaimPassRewardRes reply)
    {
        TakeContent(reply);
        passport = reply.passport ?? passport;
    }

    /// <summary>
    /// Takes only extData from the reply; ClaimVipRewardInfo calls this after taking the gem total
    /// from the same reply.
    /// </summary>
    public void UpdateVipInfo(ClaimVipRewardRes reply) => extData = reply.extData ?? extData;

    public void ClaimVipRewardInfo(ClaimVipRewardRes reply)
    {
        gem = reply.gem;
        UpdateVipInfo(reply);
    }

    public void UpdateModuleInfo(BuyModuleRes reply)
    {
        daily = reply.daily ?? daily;
        ModuleChanged(reply.dock);
        SetMoney(reply.gold, reply.gem);
    }

    public void UpdateOpenInfo(OpenChestRes reply)
    {
        TakeContent(reply);
        bonus = reply.bonus ?? bonus;
    }

    public void UpdateBuyInfo(BuyChestRes reply)
    {
        TakeContent(reply);
        extData = reply.extData ?? extData;
    }

    public void UpdatePlayerCheckinInfo(GetCheckinRewardRes reply)
    {
        SetMoney(reply.gold, reply.gem);
        dust = reply.dust;
        checkinDate = reply.checkinDate ?? checkinDate;
        daily = reply.daily ?? daily;
    }

    public void UpdatePlayerRewardInfo(GetPlayerRewardRes reply)
    {
        SetMoney(reply.gold, reply.gem);
        RewardChanged(reply.reward);
    }

    public void UpdateLeagueRewardInfo(LeagueReward reply)
    {
        SetMoney(reply.gold, reply.gem);
        crystal = reply.crystal;
    }

    public void UpdateLeagueDataInfo(LeaguePlayers reply)
    {
        statistic = reply.statistic ?? statistic;
        crystal = reply.crystal;
    }

    /// <summary>
    /// Sets the current trophies and league only. The highest ones are kept in statistic and don't
    /// move here.
    /// </summary>
    public void UpdateLeagueArenaInfo(int p_score, int p_arena) => (score, arena) = (p_score, p_arena);

    /// <summary>
    /// Takes the same reply type as UpdateShipInfo, but only its gold and dock: gem, crew and daily
    /// stay as they were.
    /// </summary>
    public void UpdateSellModule(UpgradeShipRes reply)
    {
        gold = reply.gold;
        ModuleChanged(reply.dock);
    }

    public void UpdateShipInfo(UpgradeShipRes reply)
    {
        SetMoney(reply.gold, reply.gem);
        crew = reply.crew ?? crew;
        daily = reply.daily ?? daily;
        ModuleChanged(reply.dock);
    }

    public void UpdateAchievements(AchievementRes reply)
    {
        gem = reply.gem;
        ach = reply.ach ?? ach;
    }

    public void UpdateRoomBattleData(RefreshInfoRes reply) => ModuleChanged(reply.dock);

    public void UpdateRoadInfo(GetRoadRewardRes reply)
    {
        statistic = reply.statistic ?? statistic;
        ModuleChanged(reply.dock);
    }

    public void SetStatistic(Statistic? p_statistic, Achievement? p_ach)
    {
        statistic = p_statistic ?? statistic;
        ach = p_ach ?? ach;
    }

    /// <summary>
    /// Without a dock nothing happens, and the flag stays as it is. Any dock that arrives raises
    /// it, even one with the same content, since nothing is compared.
    /// </summary>
    public void ModuleChanged(Dock? p_dock)
    {
        if (p_dock == null) return;
        dock = p_dock;
        ShipModule.propHasChange = true;
    }

    /// <summary>
    /// Null keeps the old rewards, but an empty list counts as news: it replaces them and asks for
    /// the mark's refresh.
    /// </summary>
    public void RewardChanged(List<RewardSlot>? p_reward)
    {
        if (p_reward == null) return;
        reward = p_reward;
        TopInfo.emailMarkRefresh = true;
    }

    public void ClearTradeNotices() => tradeNotices.Clear();
    public void ClearDonateNotices() => donateNotices.Clear();
    public void AddTradeNotices(DonateNotice tn) => Merge(tradeNotices, tn);
    public void AddDonateNotices(DonateNotice dn) => Merge(donateNotices, dn);

    /// <summary>Deliveries of one part by one sender are shown as one.</summary>
    static void Merge(List<DonateNotice> notices, DonateNotice notice)
    {
        // Sender, ship and part must all match. Two deliveries with realCount 2 and then 3 leave
        // one entry with count 5.
        if (notices.Find(n => n.from == notice.from && n.shipId == notice.shipId && n.moduleIdx == notice.moduleIdx) is { } known)
        {
            known.count += notice.realCount;
            return;
        }
        // The first notice is itself put in the list, and its count is overwritten by realCount,
        // so that later deliveries add to the right start.
        notice.count = notice.realCount;
        notices.Add(notice);
    }

    /// <summary>
    /// Both values are new totals, not amounts to add: with 100 gold held, a reply of 150 leaves
    /// 150.
    /// </summary>
    void SetMoney(int newGold, int newGem) => (gold, gem) = (newGold, newGem);

    void TakeContent(ContentRes reply)
    {
        // The reveal counts up from what the player had, so it comes before the new totals.
        reply.packContent?.chest?.SetOpenInfo(gold, gem, dock);
        SetMoney(reply.gold, reply.gem);
        ModuleChanged(reply.dock);
        daily = reply.daily ?? daily;
    }
}
