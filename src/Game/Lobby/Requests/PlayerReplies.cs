using Tessarn.Game.Notes;

namespace Tessarn.Game.Lobby.Requests;

/// <summary>How the account follows the server's replies: what a reply carries is the new state, what it leaves out stays.</summary>
public static class PlayerReplies
{
    extension(Player player)
    {
        public void UpdateNameInfo(ChangeNameRes reply) =>
            (player.name, player.region, player.gem, player.renameTime) = (reply.name, reply.region, reply.gem, reply.renameTime);

        /// <summary>A reply without chests leaves none: the home screen shows no slots then.</summary>
        public void UpdateChestInfo(SignChestRes reply) => player.bonus = reply.bonus!;

        public void UpdateCrewDealInfo(CrewDealRes reply)
        {
            player.item = reply.item ?? player.item;
            player.crew = reply.crew ?? player.crew;
            player.dust = reply.dust;
            player.DailyChanged(reply.daily);
        }

        public void UpdateCrewBuyInfo(CrewBuyRes reply)
        {
            player.SetMoney(reply.gold, reply.gem);
            player.item = reply.item ?? player.item;
            player.crew = reply.crew ?? player.crew;
            player.DailyChanged(reply.daily);
        }

        public void UpdateCrewDeployInfo(CrewDeployRes reply) => player.crew = reply.crew ?? player.crew;

        public void UpdateCrewDeckName(CrewRenameRes reply) => player.crew.decks[reply.deckIdx].name = reply.name;

        public void UpdateShopInfo(RefreshShopRes reply)
        {
            player.ModuleChanged(reply.dock);
            player.checkinDate = reply.checkinDate ?? player.checkinDate;
            player.daily = reply.daily ?? player.daily;
            player.festivalEvent = reply.festivalEvent ?? player.festivalEvent;
        }

        public void UpdateRechargeInfo(RechargeRes reply) => player.gem = reply.gem;
        public void UpdateExchangeInfo(ExchangeRes reply) => player.SetMoney(reply.gold, reply.gem);

        public void UpdateTradeInfo(BuyTradeRes reply)
        {
            player.gem = reply.gem;
            player.extData = reply.extData ?? player.extData;
        }

        public void UpdatePassInfo(RefreshPassInfoRes reply) => player.passport = reply.passport ?? player.passport;

        public ChestHaul ClaimPassRewardInfo(ClaimPassRewardRes reply)
        {
            player.passport = reply.passport ?? player.passport;
            return player.TakeContent(reply);
        }

        public void UpdateVipInfo(ClaimVipRewardRes reply) => player.extData = reply.extData ?? player.extData;

        public void ClaimVipRewardInfo(ClaimVipRewardRes reply)
        {
            player.gem = reply.gem;
            player.UpdateVipInfo(reply);
        }

        public void UpdateModuleInfo(BuyModuleRes reply)
        {
            player.DailyChanged(reply.daily);
            player.ModuleChanged(reply.dock);
            player.SetMoney(reply.gold, reply.gem);
        }

        public ChestHaul UpdateOpenInfo(OpenChestRes reply)
        {
            player.bonus = reply.bonus ?? player.bonus;
            return player.TakeContent(reply);
        }

        public ChestHaul UpdateBuyInfo(BuyChestRes reply)
        {
            player.extData = reply.extData ?? player.extData;
            return player.TakeContent(reply);
        }

        /// <summary>A gift may be days of the pass alone: then there are no new totals.</summary>
        public ChestHaul UpdateGift(GiftCodeRes reply)
        {
            player.passport = reply.passport ?? player.passport;
            if (reply.packContent == null) return new();
            player.extData = reply.extData ?? player.extData;
            return player.TakeContent(reply);
        }

        public void UpdatePlayerCheckinInfo(GetCheckinRewardRes reply)
        {
            player.SetMoney(reply.gold, reply.gem);
            player.dust = reply.dust;
            player.checkinDate = reply.checkinDate ?? player.checkinDate;
            player.DailyChanged(reply.daily);
        }

        public void UpdatePlayerRewardInfo(GetPlayerRewardRes reply)
        {
            player.SetMoney(reply.gold, reply.gem);
            player.RewardChanged(reply.reward);
        }

        public void UpdateLeagueRewardInfo(LeagueReward reply)
        {
            player.SetMoney(reply.gold, reply.gem);
            player.crystal = reply.crystal;
        }

        public void UpdateLeagueDataInfo(LeaguePlayers reply)
        {
            player.statistic = reply.statistic ?? player.statistic;
            player.crystal = reply.crystal;
        }

        public void UpdateLeagueArenaInfo(int p_score, int p_arena) => (player.score, player.arena) = (p_score, p_arena);

        public void UpdateSellModule(UpgradeShipRes reply)
        {
            player.gold = reply.gold;
            player.ModuleChanged(reply.dock);
        }

        public void UpdateShipInfo(UpgradeShipRes reply)
        {
            player.SetMoney(reply.gold, reply.gem);
            player.crew = reply.crew ?? player.crew;
            player.DailyChanged(reply.daily);
            player.ModuleChanged(reply.dock);
        }

        public void UpdateAchievements(AchievementRes reply)
        {
            player.gem = reply.gem;
            player.ach = reply.ach ?? player.ach;
        }

        public void UpdateRoomBattleData(RefreshInfoRes reply) => player.ModuleChanged(reply.dock);

        public void UpdateRoadInfo(GetRoadRewardRes reply)
        {
            player.statistic = reply.statistic ?? player.statistic;
            player.ModuleChanged(reply.dock);
        }

        public void UpdateQuestChest(QuestChestRes reply)
        {
            player.gold = reply.gold;
            player.dust = reply.dust;
            player.DailyChanged(reply.daily);
        }

        /// <summary>The player has founded, joined or left a clan.</summary>
        public void CreateInitPlayer(MembershipRes reply)
        {
            player.job = reply.job ?? player.job;
            player.clan = reply.clan ?? player.clan;
            player.clanName = reply.clanName ?? player.clanName;
            player.SetMoney(reply.gold ?? player.gold, reply.gem ?? player.gem);
            player.SetStatistic(reply.statistic, null);
            player.DailyChanged(reply.daily);
        }

        public void UpdatePartHelp(PartHelpRes reply)
        {
            player.gold = reply.gold ?? player.gold;
            player.extData = reply.extData ?? player.extData;
            player.SetStatistic(reply.statistic, null);
            player.ModuleChanged(reply.dock);
            player.DailyChanged(reply.daily);
        }

        public void SetStatistic(Statistic? p_statistic, Achievement? p_ach)
        {
            player.statistic = p_statistic ?? player.statistic;
            player.ach = p_ach ?? player.ach;
        }

        public void ModuleChanged(Dock? p_dock)
        {
            if (p_dock == null) return;
            player.dock = p_dock;
            News.Ships.propHasChange = true;
        }

        /// <summary>
        /// After midnight any reply may be the first to tell of the new day.
        /// The old one's end stays: the lobby still has to ask for offers, dates and festivals.
        /// </summary>
        public void DailyChanged(Daily? p_daily)
        {
            if (p_daily == null) return;
            p_daily.refreshTs = Math.Min(p_daily.refreshTs, player.daily.refreshTs);
            player.daily = p_daily;
        }

        public void RewardChanged(List<RewardSlot>? p_reward)
        {
            if (p_reward == null) return;
            player.reward = p_reward;
            News.Bars.emailMarkRefresh = true;
        }

        public void ClearTradeNotices() => player.tradeNotices.Clear();
        public void ClearDonateNotices() => player.donateNotices.Clear();
        public void AddTradeNotices(DonateNotice tn) => Merge(player.tradeNotices, tn);
        public void AddDonateNotices(DonateNotice dn) => Merge(player.donateNotices, dn);

        void SetMoney(int newGold, int newGem) => (player.gold, player.gem) = (newGold, newGem);

        /// <returns>What there is to reveal: nothing where no chest came.</returns>
        ChestHaul TakeContent(ContentRes reply)
        {
            // The reveal counts up from what the player had, so it comes before the new totals.
            var haul = reply.packContent?.chest?.SetOpenInfo(player.gold, player.gem, player.dock) ?? new();
            player.SetMoney(reply.gold, reply.gem);
            player.ModuleChanged(reply.dock);
            player.DailyChanged(reply.daily);
            return haul;
        }
    }

    extension(SpecialChest chest)
    {
        /// <summary>What the chest adds to what the player has until then.</summary>
        public ChestHaul SetOpenInfo(int p_gold, int p_gem, Dock p_dock)
        {
            var infos = chest.rewards.ConvertAll(r =>
                new OpenInfo(r.shipId + "|" + r.moduleIdx, p_dock.ships[r.shipId].modules[r.moduleIdx], r.count, r.gold));
            if (chest.gold > 0) infos.Add(new(OpenInfo.Gold, p_gold, chest.gold, 0));
            if (chest.gem > 0) infos.Add(new(OpenInfo.Gem, p_gem, chest.gem, 0));
            return new() { openInfos = infos, count = infos.Count, outGold = chest.rewards.Sum(static r => r.gold) };
        }
    }

    /// <summary>Deliveries of one part by one sender are shown as one.</summary>
    static void Merge(List<DonateNotice> notices, DonateNotice notice)
    {
        if (notices.Find(n => n.from == notice.from && n.shipId == notice.shipId && n.moduleIdx == notice.moduleIdx) is { } known)
        {
            known.count += notice.realCount;
            return;
        }
        notice.count = notice.realCount;
        notices.Add(notice);
    }
}
