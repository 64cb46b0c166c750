using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Notes;
using Tessarn.Game.Platform;

namespace Tessarn.Game.Flow;

/// <summary>What a battle's result changes.</summary>
public sealed partial class GameCore
{
    /// <summary>What the reward popup shows of a result, before the result is applied. Gold −1: the day's battle gold is used up.</summary>
    public readonly record struct Spoils(int Gold, bool AreSlotsFull, Chest? Chest);

    public Spoils SpoilsOf(RefreshInfoRes res)
    {
        var slot = res.bonus == null ? -1 : GetChestIndexByDiff(res.bonus);
        var gold = res.daily switch
        {
            null => 0,
            { battleReward: 0 } => -1,
            // What the finished quests paid is shown elsewhere.
            _ => Math.Max(0, Math.Max(0, res.gold - pd!.gold) - PaidFor(res.finishedQuest)),
        };
        return new(gold, res.bonus != null && slot == -1, slot == -1 ? null : res.bonus!.chests[slot]);
    }

    public void RefreshBattleResultData(RefreshInfoRes res)
    {
        var player = pd!;
        var spoils = SpoilsOf(res);
        var report = TalkingDataReport.Instance;
        report.PlayerGuideRecord(player.id, player.name, player.level, 0);
        report.PlayerBattleRecord(player.id, player.name,
            res.rank, res.mvp_score, res.kill, res.gameMode, res.team, res.map_id, res.win,
            res.battle_secs, res.ts, res.ship_id, res.ship_level, res.mvp);
        if (res.bonus != null)
        {
            News.Home.GCAnimationIndex = GetChestIndexByDiff(res.bonus);
            player.bonus = res.bonus;
        }
        (player.level, player.score) = (res.level, res.score);
        if (res.arena != 0)
        {
            News.League.arenaUp = res.arena - player.arena;
            player.arena = res.arena;
        }
        player.SetStatistic(res.statistic, null);
        player.gold = Math.Max(player.gold, res.gold);
        News.Bars.goldAddByBattle = Math.Max(0, spoils.Gold);
        if (res.daily != null)
        {
            News.Bars.goldAddByTask = GetFinishQuestsByDiff(res.finishedQuest);
            player.DailyChanged(res.daily);
        }
        player.item = res.item ?? player.item;
        player.dock = res.dock ?? player.dock;
        player.passport = res.passport ?? player.passport;
    }

    /// <summary>The slot that was empty and is filled now; −1 for none.</summary>
    public int GetChestIndexByDiff(Bonus bonus)
    {
        var own = pd!.bonus.chests;
        var slot = Math.Min(own.Count, bonus.chests.Count) - 1;
        while (slot >= 0 && !(own[slot].empty && !bonus.chests[slot].empty)) slot--;
        return slot;
    }

    static int PaidFor(List<Quest>? quests) => quests?.Sum(static quest => ShipOutsideDB.shipOutside!.taskInfo[quest.tid].rewards[quest.arena]) ?? 0;

    /// <summary>Lists the finished quests for their popup, and answers what they paid.</summary>
    public int GetFinishQuestsByDiff(List<Quest>? quests)
    {
        News.Tasks.finishedQuest = [.. quests ?? []];
        return PaidFor(quests);
    }
}
