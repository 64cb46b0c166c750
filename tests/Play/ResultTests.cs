using Tessarn.Game.Flow;
using Tessarn.Game.Notes;
using Tessarn.Shared.Account;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play;

/// <summary>What a battle was worth, as the reward popup shows it and as the player then owns it.</summary>
public sealed class ResultTests : PlayTest
{
    static readonly Chest none = new() { empty = true }, old = new() { quality = 1 }, won = new() { quality = 3, arena = 2 };

    public ResultTests()
    {
        ShipOutsideDB.shipOutside = new();
        GameDB.gameBase = new() { NEW_QUEST = [new() { rewards = [40, 50] }] };
        GameCore.Instance.pd = new() { gold = 100, arena = 2, bonus = new() { chests = [old, none, none, old] }, daily = new(), statistic = new() };
    }

    static RefreshInfoRes Result(int gold, int battleReward, params Chest[] chests) => new()
    {
        gold = gold, score = 130, arena = 3, level = 4, daily = new() { battleReward = battleReward },
        bonus = chests.Length == 0 ? null : new() { chests = [.. chests] },
        finishedQuest = [new() { tid = 0, arena = 1 }], item = new(), dock = new(), passport = new(), statistic = new(),
    };

    [Theory, InlineData(0), InlineData(2), InlineData(3)]
    public void Gold_chest_and_quests_are_told_apart_whichever_place_the_chest_takes(int place)
    {
        Me.bonus.chests = [none, old, none, none];
        var result = Result(400, 5, [.. Me.bonus.chests.Select((chest, i) => i == place ? won : chest)]);
        Assert.Equal(new(250, false, won), GameCore.Instance.SpoilsOf(result));
        GameCore.Instance.RefreshBattleResultData(result);
        Assert.Equal((400, 130, 3, 4), (Me.gold, Me.score, Me.arena, Me.level));
        Assert.Equal((50, 250), (News.Bars.goldAddByTask, News.Bars.goldAddByBattle));
        Assert.Equal((1, place), (News.League.arenaUp, News.Home.GCAnimationIndex));
        Assert.Equal([result.bonus, result.daily, result.item, result.dock, result.passport, result.statistic],
            new object?[] { Me.bonus, Me.daily, Me.item, Me.dock, Me.passport, Me.statistic });
    }

    [Fact]
    public void A_full_row_of_chests_and_a_used_up_day_are_said_and_gold_never_falls()
    {
        var result = Result(60, 0, old, none, none, old);
        Assert.Equal(new(-1, true, null), GameCore.Instance.SpoilsOf(result));
        GameCore.Instance.RefreshBattleResultData(result);
        Assert.Equal((100, 0), (Me.gold, News.Bars.goldAddByBattle));
    }
}
