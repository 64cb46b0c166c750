using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Tasks;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>Quests, achievements, the days' rewards and festivals, played by pressing buttons.</summary>
public sealed class TaskTests : LobbyTest
{
    TaskPopNew Quests => game.Stage.FindAny<TaskPopNew>()!;

    /// <summary>Noon of a day in July 2030, which begins with a festival. The third and the tenth are Wednesdays: their weeks go on.</summary>
    void SetDay(int july) => Harbour.World.ClockOffset += new DateTimeOffset(2030, 7, july, 12, 0, 0, default).ToUnixTimeSeconds() - Harbour.World.Now;

    [Fact]
    public void A_quest_s_points_open_the_chest_that_they_reach_while_they_count_up()
    {
        // The first chest lacks a single point.
        OpenTab("vip", "ItemCrown/BtnCrown", static p => p.daily.statistic.total = GameDB.gameBase.DAILY_REWARD[0].progress - 1);
        var (before, quest, all) = (Me.daily.statistic.total, Number("GridTask/0/Reward"), (float)GameDB.gameBase.DAILY_REWARD[^1].progress);
        bool IsReady() => Quests.progress.Transform.Find("Reward_0/Task")!.Object.Active;
        Assert.Equal(($"{before}", false, before / all), (Quests.livenessValue.Text, IsReady(), Quests.progress.Value));
        Tap("GridTask/0/GetBtn", 0.5f);
        Assert.Equal((before + quest, $"{before}", false), (Me.daily.statistic.total, Quests.livenessValue.Text, IsReady()));
        game.Play(4);
        Assert.Equal(($"{before + quest}", true, (before + quest) / all), (Quests.livenessValue.Text, IsReady(), Quests.progress.Value));

        var (gold, dust) = (Me.gold, Me.dust);
        Tap("Reward_0/Icon", 3);
        Assert.True(Me.gold > gold && Me.dust >= dust);
        Assert.Equal((1, false, Me.gold), (Asked("dailyReward"), IsReady(), game.Lobby.topInfo!.goldRecord));

        // One that is still shut tells what it will give, while it is pressed.
        game.Hand.Press("Reward_1/Icon");
        Assert.True(Quests.itemHint.Object.Active);
        game.Hand.Release();
        Assert.False(Quests.itemHint.Object.Active);
        Assert.Equal(1, Asked("dailyReward"));
    }

    [Fact]
    public void At_midnight_the_open_list_turns_over_and_nothing_of_yesterday_can_be_claimed()
    {
        SetDay(10);
        OpenTab("vip", "ItemCrown/BtnCrown", static p => (p.daily.statistic.total, p.daily.statistic.battle) = (12, GameDB.gameBase.DAILY_PROGRESS[1].condition));
        Harbour.World.ClockOffset += Me.daily.refreshTs - GameTime.getTime() + 10;
        // Battles of yesterday.
        Tap("GridTask/1/GetBtn");
        Assert.Equal((1, 12), (Asked("finishQuest"), Me.daily.statistic.total));
        // Now this clock has come to midnight as well.
        GameTime.timeDif -= Me.daily.refreshTs - GameTime.getTime() + 10;
        game.Play(15);
        Assert.Equal((0, "0", 0), (Me.daily.statistic.total, Quests.livenessValue.Text, Me.daily.finish.Count));
        Assert.Equal(12, Me.daily.weekly.total);
    }

    [Fact]
    public void A_battle_over_midnight_leads_into_the_new_day_with_its_dates()
    {
        SetDay(10);
        OpenTab("vip", "ItemSign/BtnSign");
        var midnight = Me.daily.refreshTs;
        Harbour.Lobby.Do(() => Harbour.World.Accounts.Open(Me.id)!.lastBattle = new());
        Harbour.World.ClockOffset += midnight - Harbour.World.Now + 5;
        RerodeviIO.GetBattleResultMsg(GameCore.Instance.RefreshBattleResultData, Me.id, isLoad: false);
        game.Play(1);
        GameTime.timeDif -= midnight - GameTime.getTime() + 5;
        game.Play(3);
        Assert.Equal(("2030-07-11", midnight + 86400), (Me.checkinDate!.start, Me.daily.refreshTs));
        Assert.Contains("2030-07-11~", game.Stage.FindAny<SignPop>()!.labelTime.Text);
    }

    [Fact]
    public void A_medal_s_next_star_can_be_claimed_as_soon_as_the_last_one_has_fallen()
    {
        // He has won enough for the third star, and for nothing more.
        OpenTab("vip", "ItemAch/BtnAch", static p => (p.statistic.win, p.ach.ever, p.clan) = (GameDB.gameBase.ACHIEVEMENT[GameConfig.ACH_TYPE_WIN][2].condition, 1, ""));
        var stars = GameDB.gameBase.ACHIEVEMENT[GameConfig.ACH_TYPE_WIN];
        var card = game.Stage.FindAny<AchPop>()!.gridAch.Transform.GetChild(5).Object.Get<AchCard>()!;
        var gems = Me.gem;
        foreach (var claimed in new[] { 2, 3 })
        {
            Assert.True(game.PlayUntil(() => card.btnAch.Object.Active && card.btnAch.Object.Get<BoxCollider>()!.Enabled, 8));
            game.Hand.Tap("GridAch/5/SpriteBg/ItemUnfinished/BtnAch");
            game.Play(0.5f);
            Assert.Equal(claimed, Me.ach.ever);
        }
        game.Play(5);
        Assert.Equal(("II", $"{stars[2].condition}/{stars[3].condition}", "glory_ach_star_bg_1", gems + stars[1].gem + stars[2].gem), (card.labelStage.Text, card.labelUp.Text, card.spriteStarBg.SpriteName, Me.gem));
        Assert.All(card.itemStar.Children, static star => Assert.Equal(("glory_ach_star_no", 1f), (star.Object.Get<Sprite>()!.SpriteName, star.Object.Get<Widget>()!.Alpha)));
    }

    [Fact]
    public void After_the_sign_in_festival_levels_and_day_come_one_after_the_other_and_go_with_their_button()
    {
        SetDay(3);
        game = StartGame("--account", "vip");
        Assert.True(game.PlayUntil(() => game.Stage.Find("PopFestival(Clone)") != null));
        game.Play(1);
        Assert.Null(game.Stage.Find("PopSign(Clone)"));
        Assert.Equal("The Grand Regatta | Dates: 07.01-07.07", Read("PopFestival(Clone)", "LabelTitle LabelTime"));
        Assert.Equal([.. ShipOutsideDB.shipOutside!.festival["regatta"][..^1].Select(static line => TextTool.Instance.Text(line)), "+50%"],
            game.Stage.FindAny<FestivalPop>()!.tableInfo.Transform.Children.Where(static line => line.Object.Active).Select(static line => line.Object.Get<Label>()!.PlainText));
        Tap("PopFestival(Clone)/SpriteBg/BtnClose");
        Assert.Equal(["One star | ship_lv_8", "Two stars | ship_lv_9", "Three stars | ship_lv_10", "Four stars | ship_lv_11", "Five stars | ship_lv_12"], Levels().Select(static row => Read(row, "LabelShipName SpriteTop")));
        Assert.Equal([1, 2, 3, 4, 5], Levels().Select(static row => row.Child<Transform>("ItemStar").Children.Count(static star => star.Object.Active)));
        Tap("PopLevelPrompt(Clone)/SpriteBg/BtnConfrim");
        var gold = Me.gold;
        Tap("PopSign(Clone)/SpriteBg/BtnGet", 3);
        Assert.Null(game.Stage.Find("PopSign(Clone)"));
        Assert.Equal((gold + GameDB.gameBase.CHECKIN_REWARD[0].gold, false, false), (Me.gold, Me.daily.checkin.active, News.Home.showSign));

        Tap("ItemSign/BtnSign");
        var days = game.Stage.FindAny<SignPop>()!;
        Assert.Equal((false, "go_d"), (days.btnGet.Object.Get<BoxCollider>()!.Enabled, days.btnGet.Object.Get<Sprite>()!.SpriteName));
        Assert.Equal(1, Asked("getCheckinReward"));

        IReadOnlyList<Transform> Levels() => game.Hand.Find("PopLevelPrompt(Clone)/SpriteBg/GridLevel").Transform.Children;
    }

    [Fact]
    public void A_reward_is_counted_although_its_window_was_left_before_the_answer()
    {
        OpenTab("vip", "ItemSign/BtnSign");
        var gold = Me.gold + GameDB.gameBase.CHECKIN_REWARD[0].gold;
        HttpConnection.Instance.RequestFinished += _ => game.Stage.FindAny<SignPop>()?.Object.DestroyNow();
        game.Hand.Tap("PopSign(Clone)/SpriteBg/BtnGet");
        game.Play(4);
        Assert.Equal((gold, gold), (Me.gold, game.Lobby.topInfo!.goldRecord));
    }
}
