namespace Tessarn.Harbour.Lobby;

/// <summary>What play has earned and the player collects.</summary>
static class Rewards
{
    public static GetRoadRewardRes TrophyRoad(Request r)
    {
        var (p, road) = (r.Me, r.Me.statistic.road);
        Refusal.Unless(road < GameDB.gameBase.TROPHY_ROAD.Count && p.statistic.arena >= road);
        var (ship, part) = GameDB.gameBase.TROPHY_ROAD[road].Part!.Value;
        p.dock.ships[ship].modules[part]++;
        p.statistic.road = Newcomer.Road(road + 1);
        return new() { dock = p.dock, statistic = p.statistic };
    }

    public static RefreshPassInfoRes Pass(Request r) => new() { passport = r.Me.passport };

    public static ClaimPassRewardRes ClaimPass(Request r)
    {
        var (p, pass) = (r.Me, r.Me.passport);
        var index = r.Index("passIdx", PassDB.passRewards.Count);
        var row = PassDB.passRewards[index];
        Refusal.Unless(pass.CanClaim(index));
        pass.claims[index] = true;
        ClaimPassRewardRes answer;
        if (row.reward.StartsWith("chest", StringComparison.Ordinal))
        {
            var chest = Chests.Roll(r.World, p, Rules.ChestQuality(row.reward), Math.Max(1, p.arena));
            answer = Chests.Opened<ClaimPassRewardRes>(r, new() { chest = chest });
        }
        else
        {
            if (row.reward == "gold") p.EarnGold(row.reward_cnt);
            else p.EarnGems(row.reward_cnt);
            answer = new() { gold = p.gold, gem = p.gem };
        }
        answer.passport = pass;
        return answer;
    }

    public static ClaimVipRewardRes Vip(Request r) => new() { gem = r.Me.gem, extData = r.Me.extData };

    public static ClaimVipRewardRes ClaimVip(Request r)
    {
        Refusal.Unless(r.Account.IsVip(r.Now) && !r.Me.extData.vip!.is_claimed);
        r.Me.extData.vip.is_claimed = true;
        r.Me.EarnGems(GameDB.gameBase.VIP_RULE.daily_diamond);
        return Vip(r);
    }

    public static GetCheckinRewardRes CheckIn(Request r)
    {
        var checkin = r.Me.daily.checkin;
        Refusal.Unless(checkin.active);
        // The day's number stays until midnight: the window marks it as taken.
        checkin.active = false;
        var reward = GameDB.gameBase.CHECKIN_REWARD[checkin.progress];
        r.Me.EarnGold(reward.gold);
        r.Me.EarnGems(reward.gem);
        r.Me.dust += reward.dust;
        return new() { gold = r.Me.gold, gem = r.Me.gem, dust = r.Me.dust, daily = r.Me.daily, checkinDate = r.Me.checkinDate };
    }

    public static GetPlayerRewardRes MailReward(Request r)
    {
        var rewards = r.Me.reward ??= [];
        var index = r.Index("rewardIdx", rewards.Count);
        r.Me.EarnGold(rewards[index].gold);
        r.Me.EarnGems(rewards[index].gem);
        rewards.RemoveAt(index);
        return new() { gold = r.Me.gold, gem = r.Me.gem, reward = rewards };
    }

    public static DailyRes FinishQuest(Request r)
    {
        var (daily, index) = (r.Me.daily, r.Index("idx", GameDB.gameBase.DAILY_PROGRESS.Count));
        Refusal.Unless(r.Me.StateOfTask(index) == TaskState.Ready);
        daily.finish.Add(index);
        daily.statistic.total += GameDB.gameBase.DAILY_PROGRESS[index].value;
        return new() { daily = daily };
    }

    public static QuestChestRes DailyChest(Request r)
    {
        var today = r.Me.daily.statistic;
        return QuestChest(r, GameDB.gameBase.DAILY_REWARD, today.total, today.arena, ref today.progress);
    }

    public static QuestChestRes WeeklyChest(Request r)
    {
        var week = r.Me.daily.weekly;
        return QuestChest(r, GameDB.gameBase.WEEKLY_REWARD, week.total + r.Me.daily.statistic.total, week.arena, ref week.progress);
    }

    static QuestChestRes QuestChest(Request r, List<TaskReward> rewards, int points, int arena, ref int claimed)
    {
        var index = r.Index("idx", rewards.Count);
        var reward = rewards[index];
        Refusal.Unless(points >= reward.progress && (claimed & 1 << index) == 0);
        claimed |= 1 << index;
        r.Me.EarnGold(reward.gold[arena]);
        r.Me.dust += reward.dust[arena];
        return new() { gold = r.Me.gold, dust = r.Me.dust, daily = r.Me.daily };
    }

    public static AchievementRes ClaimAchievement(Request r)
    {
        var (p, type) = (r.Me, r.Text("achType"));
        var reached = p.AchieveValue(type);
        Refusal.Unless(reached != null && GameDB.gameBase.ACHIEVEMENT.ContainsKey(type));
        var steps = GameDB.gameBase.ACHIEVEMENT[type];
        ref var claimed = ref p.ach.Steps(type);
        Refusal.Unless(claimed < Achievement.All);
        var step = steps[steps.Count == 1 ? 0 : claimed];
        Refusal.Unless(reached >= step.condition);
        // An achievement of one step is complete with it.
        claimed = steps.Count == 1 ? Achievement.All : claimed + 1;
        p.EarnGems(step.gem);
        return new() { level = p.level, exp = p.exp, gem = p.gem, ach = p.ach };
    }

    public static GiftCodeRes GiftCode(Request r)
    {
        r.Pace("gift", perMinute: 5);
        var code = r.Text("giftCode").Trim().ToUpperInvariant();
        Refusal.Unless(Notices.Gifts.TryGetValue(code, out var gift), Refusal.GiftUnknown);
        Refusal.Unless(!r.Account.usedGiftCodes.Contains(code), Refusal.GiftTaken);
        Refusal.Unless(gift.limit == 0 || r.World.Accounts.All.Count(a => a.usedGiftCodes.Contains(code)) < gift.limit, Refusal.GiftUsedUp);
        r.Account.usedGiftCodes.Add(code);
        r.Me.EarnGold(gift.gold);
        r.Me.EarnGems(gift.gem);
        var chest = gift.chest >= 0 ? Chests.Roll(r.World, r.Me, gift.chest, Math.Max(1, r.Me.arena)) : null;
        r.Me.passport.gold_pass |= gift.gold_pass;
        r.Me.passport.diamond_pass |= gift.diamond_pass;
        if (gift.vip > 0)
        {
            if (!r.Account.IsVip(r.Now)) r.Me.extData.vip = new VipInfo { next_ts = r.Now, expire_ts = r.Now };
            r.Me.extData.vip!.expire_ts += gift.vip * 86400L;
        }
        var answer = Chests.Opened<GiftCodeRes>(r, new() { gold = gift.gold, gem = gift.gem, chest = chest });
        (answer.extData, answer.passport) = (r.Me.extData, r.Me.passport);
        return answer;
    }
}
