/*
 * Plays quests, achievements, sign-in rewards and festivals in the lobby and compares windows,
 * account and requests. Most tests prepare the account in OpenTab's callback, press buttons and
 * let game time run. The tests around midnight move two clocks apart: Harbour.World.ClockOffset
 * for the server and GameTime.timeDif for the client. Their order matters, because the server has
 * to be in the new day while the client still shows the old one.
 */
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Tasks;
using Tessarn.Game.Services;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>Quests, achievements, the days' rewards and festivals, played by pressing buttons.</summary>
public sealed class TaskTests : LobbyTest
{
    TaskPopNew Quests => game.Stage.FindAny<TaskPopNew>()!;

    /// <summary>July begins with a festival. The third and the tenth are Wednesdays: their weeks go on.</summary>
    void SetDay(int july) => SetDate(month: 7, july);

    [Fact]
    public void A_quest_s_points_open_the_chest_that_they_reach_while_they_count_up()
    {
        // The first chest lacks a single point.
        OpenTab("vip", "ItemCrown/BtnCrown", static p => p.daily.statistic.total = GameDB.gameBase.DAILY_REWARD[0].progress - 1);
        // The cast to float keeps the bar's share from being an integer division, which would give
        // 0 below the last step.
        var (before, all) = (Me.daily.statistic.total, (float)GameDB.gameBase.DAILY_REWARD[^1].progress);
        var after = before + Number("GridTask/0/Reward");
        Assert.Equal(($"{before}", before / all, false), Shown());
        Tap("GridTask/0/GetBtn", 0.5f);
        Assert.Equal(after, Me.daily.statistic.total);
        // Half a second after the press the account has its points already, but the number shown
        // still stands at the old sum, and so the chest isn't ready either.
        Assert.Equal(($"{before}", false), (Quests.livenessValue.Text, IsReady()));
        game.Play(4);
        Assert.Equal(($"{after}", after / all, true), Shown());

        var (gold, dust) = (Me.gold, Me.dust);
        Tap("Reward_0/Icon", 3);
        // Gold must grow, while dust may stay as it was.
        Assert.True(Me.gold > gold && Me.dust >= dust);
        Assert.Equal((1, false), (Asked("dailyReward"), IsReady()));
        Assert.Equal(Me.gold, Counted.Gold);

        // One that is still shut tells what it will give, while it is pressed.
        game.Hand.Press("Reward_1/Icon");
        Assert.True(Quests.itemHint.Object.Active);
        game.Hand.Release();
        Assert.False(Quests.itemHint.Object.Active);
        Assert.Equal(1, Asked("dailyReward"));

        bool IsReady() => Quests.progress.Transform.Find("Reward_0/Task")!.Object.Active;
        (string Points, float Bar, bool IsReady) Shown() => (Quests.livenessValue.Text, Quests.progress.Value, IsReady());
    }

    [Fact]
    public void At_midnight_the_open_list_turns_over_and_nothing_of_yesterday_can_be_claimed()
    {
        // A Wednesday, so the week goes on and yesterday's points must still be found in it at the
        // end.
        SetDay(10);
        OpenTab("vip", "ItemCrown/BtnCrown", static p =>
        {
            var quest = GameDB.gameBase.DAILY_PROGRESS[0];
            (quest.column, quest.condition) = ("battle", 3);
            (p.daily.statistic.total, p.daily.statistic.battle) = (12, 3);
        });
        // Puts the server 10 seconds into the new day; the client's clock stays before midnight.
        Harbour.World.ClockOffset += Me.daily.refreshTs - GameTime.getTime() + 10;
        // Battles of yesterday.
        Tap("GridTask/0/GetBtn");
        // The request was made, yet it brought no points: the total is still 12.
        Assert.Equal((1, 12), (Asked("finishQuest"), Me.daily.statistic.total));
        // Now this clock has come to midnight as well.
        GameTime.timeDif -= Me.daily.refreshTs - GameTime.getTime() + 10;
        game.Play(15);
        Assert.Equal((0, "0", 0), (Me.daily.statistic.total, Quests.livenessValue.Text, Me.daily.finish.Count));
        // The 12 points of the old day have moved into the week's sum.
        Assert.Equal(12, Me.daily.weekly.total);
    }

    [Fact]
    public void A_battle_over_midnight_leads_into_the_new_day_with_its_dates()
    {
        SetDay(10);
        OpenTab("vip", "ItemSign/BtnSign");
        // Kept aside, since the new day overwrites refreshTs.
        var midnight = Me.daily.refreshTs;
        ChangeAccount(static account => account.lastBattle = new());
        Harbour.World.ClockOffset += midnight - Harbour.World.Now + 5;
        // The result is fetched while only the server has passed midnight; the client's clock
        // follows a second later.
        RerodeviIO.GetBattleResultMsg(GameCore.Instance.RefreshBattleResultData, Me.id, isLoad: false);
        game.Play(1);
        GameTime.timeDif -= midnight - GameTime.getTime() + 5;
        game.Play(3);
        // The next refresh lies one day, 86400 seconds, after the midnight just passed, and the
        // window that stayed open shows the new dates.
        Assert.Equal(("2030-07-11", midnight + 86400), (Me.checkinDate!.start, Me.daily.refreshTs));
        Assert.Contains("2030-07-11~", game.Stage.FindAny<SignPop>()!.labelTime.Text);
    }

    [Fact]
    public void A_medal_s_next_star_can_be_claimed_as_soon_as_the_last_one_has_fallen()
    {
        var stars = GameDB.gameBase.ACHIEVEMENT[GameConfig.ACH_TYPE_WIN];
        // He has won enough for the third star, and for nothing more.
        OpenTab("vip", "ItemAch/BtnAch", p => (p.statistic.win, p.ach.ever, p.clan) = (stars[2].condition, 1, ""));
        // Cards stand in the order of achInfo, so the medal's index there is also its child in the
        // grid.
        var place = ShipOutsideDB.shipOutside!.achInfo.FindIndex(static medal => medal.type == GameConfig.ACH_TYPE_WIN);
        var card = game.Stage.FindAny<AchPop>()!.gridAch.Transform.GetChild(place).Object.Get<AchCard>()!;
        var gems = Me.gem;
        // One star is claimed at the start, so two presses lead to 2 and then 3.
        foreach (var claimed in new[] { 2, 3 })
        {
            // While a star falls the button can't be pressed; it is waited for by its object and
            // its collider, for at most 8 seconds.
            game.Reach(() => card.btnAch.Object.Active && card.btnAch.Object.Get<BoxCollider>()!.Enabled, 8);
            game.Hand.Tap($"GridAch/{place}/SpriteBg/ItemUnfinished/BtnAch");
            game.Play(0.5f);
            Assert.Equal(claimed, Me.ach.ever);
        }
        game.Play(5);
        Assert.Equal(gems + stars[1].gem + stars[2].gem, Me.gem);
        // Three stars fill a stage, so the card moves on to II and counts towards the fourth star,
        // with all its stars empty again.
        card.Transform.Shows($"LabelStage II | LabelUp {stars[2].condition}/{stars[3].condition}");
        Assert.Equal("glory_ach_star_bg_1", card.spriteStarBg.SpriteName);
        Assert.All(card.itemStar.Children, static star =>
            Assert.Equal(("glory_ach_star_no", 1f), (star.Object.Get<Sprite>()!.SpriteName, star.Object.Get<Widget>()!.Alpha)));
    }

    [Fact]
    public void After_the_sign_in_festival_levels_and_day_come_one_after_the_other_and_go_with_their_button()
    {
        // Within the festival's dates, the first to the seventh.
        SetDay(3);
        // Started without going straight to the lobby, since the windows that open by themselves
        // are what is tested.
        game = StartGame("--account", "vip");
        game.Reach(() => game.Stage.Find("PopFestival(Clone)") != null);
        game.Play(1);
        // The sign-in window has to wait until those before it are closed.
        Assert.Null(game.Stage.Find("PopSign(Clone)"));
        Shows("PopFestival(Clone)", "LabelTitle The Grand Regatta | LabelTime Dates: 07.01-07.07");
        // The last line is left out here and expected as "+50%" below.
        var said = ShipOutsideDB.shipOutside!.festival["regatta"][..^1].Select(static line => TextTool.Instance.Text(line));
        var lines = game.Stage.FindAny<FestivalPop>()!.tableInfo.Transform.Children.Where(static line => line.Object.Active);
        Assert.Equal([.. said, "+50%"], lines.Select(static line => line.Object.Get<Label>()!.PlainText));
        Tap("PopFestival(Clone)/SpriteBg/BtnClose");
        Tap("PopLevelPrompt(Clone)/SpriteBg/BtnConfrim");
        var gold = Me.gold;
        Tap("PopSign(Clone)/SpriteBg/BtnGet", 3);
        Assert.Null(game.Stage.Find("PopSign(Clone)"));
        Assert.Equal((gold + GameDB.gameBase.CHECKIN_REWARD[0].gold, false), (Me.gold, Me.daily.checkin.active));

        Tap("ItemSign/BtnSign");
        var days = game.Stage.FindAny<SignPop>()!;
        Assert.Equal((false, "go_d"), (days.btnGet.Object.Get<BoxCollider>()!.Enabled, days.btnGet.Object.Get<Sprite>()!.SpriteName));
        Assert.Equal(1, Asked("getCheckinReward"));
    }

    [Fact]
    public void A_reward_is_counted_although_its_window_was_left_before_the_answer()
    {
        OpenTab("vip", "ItemSign/BtnSign");
        var gold = Me.gold + GameDB.gameBase.CHECKIN_REWARD[0].gold;
        // The window is destroyed when the request finishes, so the reward has to be counted
        // without it. Later requests find no window, hence the null check.
        HttpConnection.Instance.RequestFinished += _ => game.Stage.FindAny<SignPop>()?.Object.DestroyNow();
        game.Hand.Tap("PopSign(Clone)/SpriteBg/BtnGet");
        game.Play(4);
        Assert.Equal((gold, gold), (Me.gold, Counted.Gold));
    }

    [Fact]
    public void Quests_count_just_what_they_name()
    {
        BeginInMay();
        // The finished list holds indexes of quests, so the crew quest is looked up by its column.
        var crews = GameDB.gameBase.DAILY_PROGRESS.FindIndex(static quest => quest.column == "crew");
        OpenTab("vip", "BtnShip", p =>
        {
            p.daily.refreshTs = GameTime.getTime() + 11155;
            // Bit 0 of progress marks the day's first chest as claimed, and bit 1 of the week's
            // below marks the second one there.
            p.daily.statistic = new()
            {
                arena = 5, battle = 2, win = 3, kill = 4, assist = 1, mvp = 1, module = 1, crew = 1, total = 65, progress = 0b0001,
            };
            // The week holds 320 without today; with today's 65 the window has to show 385.
            p.daily.weekly = new() { arena = 5, total = 320, progress = 0b0010 };
            p.daily.finish = [crews];
        });
        Tap("BtnBattle");
        Tap("ItemCrown/BtnCrown");
        // Keyed by description, which therefore has to differ from quest to quest; a duplicate
        // would throw here.
        var rows = Rows("GridTask").ToDictionary(static row => row.Read("Desc"));
        Assert.Equal(GameDB.gameBase.DAILY_PROGRESS.Count, rows.Count);
        foreach (var quest in ShipOutsideDB.shipOutside!.dailyTask)
        {
            // Each counts the field that is called alike, but for the login.
            var counted = typeof(DailyTaskStat).GetField(quest.data.column)?.GetValue(Me.daily.statistic);
            // A column without a field of that name yields null and counts as 1, which is how the
            // login is done.
            var (done, all) = ((int)(counted ?? 1), quest.data.condition);
            var row = rows[TextTool.Instance.Text(quest.info.desc, all)];
            Assert.Equal($"x{quest.data.value}", row.Read("Reward"));
            // Unfinished quests show count and bar, so 2 of 3 would read "2/3" and 0.67. The crew
            // quest is already in the finished list and reads "Completed"; the other finished ones
            // can be claimed.
            row.Shows("Progress | Bar | GetBtn/Label",
                done < all ? $"{done}/{all} | {(float)done / all:0.##} | -"
                : quest.data.column == "crew" ? "Completed | - | -"
                : "- | - | Claim");
        }
        Shows("PopTaskNew(Clone)", "LivenessValue 65 | WeekTotal/Label 385 | LabelTime 3h 5m");
        foreach (var (i, step) in GameDB.gameBase.DAILY_REWARD.Index())
            ShowsChest($"Reward_{i}", $"Reward_{i}/Point/Label", step.progress, 65, isClaimed: i == 0);
        foreach (var (i, step) in GameDB.gameBase.WEEKLY_REWARD.Index())
            ShowsChest($"StepRew_{i}", $"StepRew_{i}", step.progress, 385, isClaimed: i == 1);

        // Points equal to the need are enough, but a claimed chest has only its mark and no red
        // point. The chest's name is compared along so that a failure tells which one it was.
        void ShowsChest(string chest, string label, int needs, int points, bool isClaimed)
        {
            Assert.Equal(needs, Number(label));
            var canBeClaimed = !isClaimed && points >= needs;
            Assert.Equal((chest, isClaimed, canBeClaimed), (chest, game.Hand.Sees(chest + "/Mark"), game.Hand.Sees(chest + "/RedPoint")));
        }
    }

    [Fact]
    public void Medals_count_just_what_they_name()
    {
        // For each medal the progress and the stars claimed. The ship medal's 12 come from Petrel
        // at level 3 with one active part, while the other ships are set to level 0.
        var ever = new Dictionary<string, (int Done, int Claimed)>
        {
            [GameConfig.ACH_TYPE_DONATE] = (164, 3), [GameConfig.ACH_TYPE_ARENA] = (370, 2), [GameConfig.ACH_TYPE_SHIP] = (5 * 2 + 1 + 1, 1),
            [GameConfig.ACH_TYPE_WIN] = (512, 6), [GameConfig.ACH_TYPE_KILL] = (96, 2), [GameConfig.ACH_TYPE_MVP] = (51, 4),
        };
        OpenTab("vip", "ItemAch/BtnAch", static p =>
        {
            (p.statistic.donate, p.statistic.score, p.statistic.win, p.statistic.kill, p.statistic.mvp) = (164, 370, 512, 96, 51);
            // The claimed stars repeat the second numbers of the table above and must be changed
            // together with them.
            p.ach = new() { timely = 3, steady = 2, arms = 1, ever = 6, trembling = 2, combat = 4 };
            p.dock.ships.ForEach(static ship => ship.level = 0);
            (p.dock.ships[Petrel].level, p.dock.ships[Petrel].active) = (3, [false, true, false, false]);
        });
        // Cards and medals are paired by position.
        foreach (var (medal, card) in ShipOutsideDB.shipOutside!.achInfo.Zip(Rows("GridAch")))
        {
            if (!ever.TryGetValue(medal.type, out var career)) continue;
            // The number of claimed stars is also the index of the next one. Three make a stage: 6
            // claimed give 6 / 3 = 2, shown as "III", and 4 give 1, shown as "II".
            var (step, stage) = (GameDB.gameBase.ACHIEVEMENT[medal.type][career.Claimed], career.Claimed / 3);
            card.Shows($"""
                LabelAchName {TextTool.Instance.Text(medal.name)} | LabelStage {new string('I', stage + 1)}
                LabelAchInfo {TextTool.Instance.Text(medal.info[stage], step.condition)} | LabelGem {step.gem} | LabelUp {career.Done}/{step.condition}
                """);
        }
    }
}
