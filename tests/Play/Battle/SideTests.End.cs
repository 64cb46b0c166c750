using System.Globalization;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Input;
using Tessarn.Game.Battle.Hud;
using Tessarn.Game.Battle.Marks;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Harbour.Battle;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Battle;

/// <summary>How a battle ends, and what it has brought.</summary>
public sealed partial class SideTests
{
    static readonly string[] banners = ["Victory", "Defeat", "Draw"];

    static (int Gold, int Trophies, int Chests) Purse => (Me.gold, Me.score, Me.bonus.chests.Count(static chest => !chest.empty));

    /// <summary>All in one game, one after the other.</summary>
    [Fact]
    public void Whatever_else_a_battle_ends_in_is_told_and_changes_no_more_than_that()
    {
        var music = Loops().ToList();
        EndsInADraw();
        WinsOnADayThatHasPaidAll();
        LosesAmongFriends();
        LeavesAndComesTooLateToReturn(music);
        NeverHearsWhoHasWon();
    }

    void EndsInADraw()
    {
        var before = Purse;
        Sail(side: 2, DeathmatchMap);
        var opening = Hud.startUI;
        Assert.Equal("name hint", Signs.Showing(("name", opening.mapName.Object), ("hint", opening.startHint.Object)));
        Assert.Equal("3", opening.TimeLeft.Text);
        // The table that he has open makes way.
        Game.Hand.Tap("ScoreBtn");
        Finish(TEAM_TYPE.TEAM_NEUTRAL);
        LearnsHowItEnds("DRAW", DeathmatchMap, before);
        Assert.True(Purse.Gold > before.Gold);
        Assert.True(Purse.Trophies > before.Trophies);
        Assert.Equal(before.Chests, Purse.Chests);
    }

    /// <summary>Nor is there room for a chest.</summary>
    void WinsOnADayThatHasPaidAll()
    {
        sample.Harbour.Change(() =>
        {
            foreach (var player in new[] { Me, sample.Harbour.World.Accounts.Open(Me.id)!.player })
            {
                player.daily.battleReward = 0;
                foreach (var chest in player.bonus.chests) chest.empty = false;
            }
        });
        var before = Purse;
        Sail(side: 1, DeathmatchMap);
        Strike(Own, Enemies[0]);
        Game.Play(1);
        // The question whether to quit makes way, too.
        Game.Hand.Strike(Key.Escape);
        Finish(Own.Team);
        LearnsHowItEnds("VICTORY", DeathmatchMap, before);
        Assert.Equal((before.Gold, before.Chests), (Purse.Gold, Purse.Chests));
        Assert.True(Purse.Trophies > before.Trophies);
    }

    void LosesAmongFriends()
    {
        var before = Purse;
        Open(side: 2, DeathmatchMap, Battleship, friendsSide: null, choose: false, BattleKind.Custom);
        TakeTheHelm();
        Strike(Enemies[0], Own);
        Game.Play(1);
        Finish(3 - Own.Team);
        LearnsHowItEnds("DEFEAT", DeathmatchMap, before, isAmongFriends: true);
        Assert.Equal(before, Purse);
        Assert.Equal(Battleship, Me.dock.current);
    }

    void LeavesAndComesTooLateToReturn(List<string> music)
    {
        Sail(side: 1, DeathmatchMap);
        Game.Hand.Strike(Key.Escape);
        Game.Play(1.5f);
        Game.Hand.Tap("SettingBorder(Clone)/Body/BtnConfirm");
        Game.ReachLobby();
        Game.Play(1);
        Assert.Equal(music, Loops());
        Fight.Finish(Own.Team);
        Game.Play(15);
        GameCore.Instance.ToBattle();
        Game.Reach(TipTools.HasDailog);
        Assert.Equal(TextTool.Instance.Text(FontDB.MATCH_FAILED), Game.Question);
        Game.AnswerDialog();
        Game.ReachLobby();
    }

    /// <summary>The servers fail before they have told it.</summary>
    void NeverHearsWhoHasWon()
    {
        Sail(side: 2, DeathmatchMap);
        Battle.remoteWorld!.Add(new PB_TN_SC_GameOver { frame = (uint)Battle.remoteWorld.frame + 10 });
        Game.ReachLobby();
    }

    [Fact]
    public void What_the_lobby_has_not_reckoned_yet_is_his_when_he_leaves_the_table()
    {
        var before = Purse;
        var account = sample.Harbour.World.Accounts.Find(Me.id)!;
        LastBattle? late = null;
        Sail(side: 1, DeathmatchMap);
        Finish(Own.Team);
        Game.Reach(() =>
        {
            sample.Harbour.Change(() => (late, account.lastBattle) = (account.lastBattle ?? late, null));
            Assert.Null(Game.Stage.FindAny<RewardPop>());
            return Game.Stage.FindAny<ScoreTotalPop>() != null;
        });
        Assert.Equal(before, Purse);
        sample.Harbour.Change(() => account.lastBattle = late);
        Game.Play(2);
        Game.Hand.Tap("PopScoreTotal(Clone)/BtnClose");
        Game.ReachLobby();
        Assert.Equal((account.player.gold, account.player.score, before.Chests + 1), Purse);
        Assert.True(Purse.Gold > before.Gold);
    }

    /// <summary>Banner, winners, reward and table agree, and he has what he was told.</summary>
    void LearnsHowItEnds(string end, int map, (int Gold, int Trophies, int Chests) before, bool isAmongFriends = false)
    {
        var room = Me.bonus.chests.ConvertAll(static chest => chest.empty);
        SeesWhoHasWon(end, map, isAmongFriends);
        SeesNothingOfTheFight(isAmongFriends);
        var told = (Result: "", Gold: "", Trophies: "", Chests: "");
        if (!isAmongFriends) GoOnToTheTable(reward => told = ReadsHisReward(reward, room));
        ReadsTheTable(end, map);
        TurnsTheTable();
        Game.Hand.Tap("PopScoreTotal(Clone)/BtnClose");
        Game.ReachLobby();
        if (isAmongFriends) return;

        var (gold, trophies, chests) = (Purse.Gold - before.Gold, Purse.Trophies - before.Trophies, Purse.Chests - before.Chests);
        Assert.Equal(end, told.Result);
        Assert.Equal(gold > 0 ? $"x{gold}" : "Reward limit reached", told.Gold);
        Assert.Equal($"{trophies:+0;-0}", told.Trophies);
        Assert.Equal(end != "VICTORY" ? "" : chests > 0 ? $"x{chests}" : "Chest slots full", told.Chests);
    }

    /// <summary>First a banner, then the winners, the best one before them: each stays long enough to be read.</summary>
    void SeesWhoHasWon(string end, int map, bool isAmongFriends)
    {
        var (banner, points, winners, heard) = ("", "", new Dictionary<string, Color>(), new HashSet<string>());
        var (bannerStays, winnersStay, bestShows) = (0f, 0f, 0f);
        // Set once the battle is over.
        var (isAiming, plates) = (true, 1);
        Game.Reach(() =>
        {
            if (Array.Find(banners, SeesBanner) is { } word) (banner, bannerStays) = (word.ToUpperInvariant(), bannerStays + Game.Stage.Clock.Delta);
            if (Battle.state == BattleState.READY_OVER) heard.UnionWith(Heard());
            if (Battle.state == BattleState.TO_OVER)
            {
                isAiming = Game.Stage.FindAny<TargetFrameUI>() != null;
                plates = Fight.Seats.Count(static seat => Seen(seat).shipUI is { Object.IsActive: true });
            }
            if (Hud.foothTrans.Object.IsActive) points = $"{Hud.foothTrans.foothSelfPer.Text} {Hud.foothTrans.foothEmyPer.Text}";
            if (Hud.overStage.Object.IsActive) winnersStay += Game.Stage.Clock.Delta;
            foreach (var name in Hud.overStage.shipNames)
                if (name is { Object.IsActive: true, Text: not "" }) winners.TryAdd(name.Text.Split('\n')[0], name.Color);
            bestShows = MathF.Max(bestShows, Hud.overStage.mvpName.Alpha);
            return Game.Stage.FindAny<RewardPop>() != null || isAmongFriends && Game.Stage.FindAny<ScoreTotalPop>() != null;
        });
        Assert.Equal(end, banner);
        Assert.InRange(bannerStays, 3, 6);
        Assert.Equal([$"Match{banner}"], heard.Where(static name => name.StartsWith("Match")), StringComparer.OrdinalIgnoreCase);
        Assert.Contains(end == "VICTORY" ? "VictoryBg" : "DefeatBg", heard);
        if (map == CaptureMap) Assert.Equal(end == "VICTORY", points.StartsWith("100%"));
        // Nobody aims or is aimed at any more.
        Assert.Equal((false, 0), (isAiming, plates));

        Assert.Equal(
            SeatsOf(isOurs: end != "DEFEAT").OrderBy(static seat => seat.User.nickname).Select(seat => (seat.User.nickname, ColorOf(seat))),
            winners.OrderBy(static it => it.Key).Select(static it => (it.Key, it.Value)));
        Assert.InRange(winnersStay, 5, 8);
        var (stage, best) = (Hud.overStage, Fight.SeatOf(Fight.Result!.winner_mvp)?.User);
        Assert.Equal((best?.nickname ?? "", best?.legion_name ?? ""), (stage.mvpName.Text, stage.mvpClanLabel.Text));
        Assert.Equal(1, bestShows);
        // He leads their line.
        Assert.StartsWith(stage.mvpName.Text, winners.Keys.First());
    }

    bool SeesBanner(string word) => Game.Hand.Sees(word + "EndAnim(Clone)");

    /// <summary>Nothing of it lies over what it has brought, and the mouse is free to click.</summary>
    void SeesNothingOfTheFight(bool isAmongFriends)
    {
        Game.Play(0.1f);
        Assert.False(Game.Stage.Platform.HoldsMouse);
        Assert.Equal("", Signs.Showing(
            ("task", Hud.topModeTrans.Object), ("controls", Hud.uiPanel), ("warnings", Hud.warnings), ("winners", Hud.overStage.Object),
            ("goal", Game.Stage.FindAny<FoothView>()?.Object)));
        Assert.DoesNotContain(banners, SeesBanner);
        Assert.Null(Game.Stage.FindAny<SettingBorder>());
        if (!isAmongFriends) Assert.Null(Game.Stage.FindAny<ScoreTotalPop>());
    }

    /// <param name="room">Which slots were free for a chest.</param>
    (string Result, string Gold, string Trophies, string Chests) ReadsHisReward(RewardPop reward, List<bool> room)
    {
        Assert.NotEqual("", reward.labelContinue.Text);
        var chests = Shown(reward.itemChest);
        var hasChest = chests == "x1";
        Assert.Equal(hasChest && Fight.Result!.winner_mvp == Own.Id, reward.spriteMvp.Object.IsActive);
        if (hasChest)
        {
            var won = Me.bonus.chests.Where((chest, i) => room[i] && !chest.empty).Single();
            Assert.Equal(BasePanel.ChestImg(won.quality), reward.spriteChest.SpriteName);
        }
        return (reward.labelResult.Text, Shown(reward.itemGold), Shown(reward.itemCup), chests);

        static string Shown(RewardItem item) => item.Object.IsActive && item.Transform.LocalScale.X > 0.9f ? item.labelNum.Text : "";
    }

    /// <summary>The best of each side stand first.</summary>
    void ReadsTheTable(string end, int map)
    {
        var (table, result) = (Table, Fight.Result!);
        Assert.Equal((end, ShipDB.GetMapInfo(map)!.name), (table.labelResult.Text, table.labelMap.keyText));
        var date = DateTime.Parse(table.labelDate.Text, CultureInfo.InvariantCulture);
        Assert.InRange((Game.Stage.Clock.UtcNow.ToLocalTime() - date).TotalSeconds, 0, 60);
        var length = TimeSpan.ParseExact(table.labelTime.Text, "mm\\:ss", CultureInfo.InvariantCulture);
        Assert.InRange(length.TotalSeconds, Fight.Frame / 10 - 1, Fight.Frame / 10 + 1);
        foreach (var (half, isOurs) in new[] { (table.itemSelf, true), (table.itemEnemy, false) })
        {
            Assert.Equal(Told(map, TeamOf(isOurs)).Task, half.labelTask.keyText);
            Assert.True(half.headScore.Object.Active);
            Assert.NotEqual("", half.headDefense.Text);
            var seats = SeatsOf(isOurs).OrderByDescending(static seat => seat.Tally.MvpScore).ThenByDescending(IsBest)
                .ThenBy(static seat => seat.User.nickname, StringComparer.CurrentCulture).ToList();
            var rows = half.Object.AllBelow<ScoreRow>();
            Assert.Equal(seats.Select(static seat => seat.User.nickname), rows.Select(static row => row.labelName.Text));
            // The longest bar is that of who has done most.
            Assert.Equal(seats.Exists(static seat => seat.Tally.Damage >= 1), rows.Exists(static row => row.bars[0].Value == 1));
            foreach (var (seat, row) in seats.Zip(rows)) ReadsTheRow(row, seat, result.player_scores.Find(score => score.player_id == seat.Id)!);
        }

        bool IsBest(Seat seat) => seat.Id == result.winner_mvp || seat.Id == result.loser_mvp;
    }

    void ReadsTheRow(ScoreRow row, Seat seat, PB_TN_SC_PlayerScore score)
    {
        var (result, ship) = (Fight.Result!, Design(seat));
        Assert.Equal((seat.User.legion_name, seat.User.country), (row.labelClan.Text, row.spriteRegion.SpriteName));
        Assert.Equal((ship.name, ship.ship_type), (row.labelShipName.keyText, row.spriteType.SpriteName));
        Assert.Equal(BasePanel.ShipLvImage((int)seat.Ship.ship_id, (int)seat.Ship.level), row.spriteLv.SpriteName);
        Assert.Equal(ShipUI.LevelImage(seat.Body.GetCaptainLevel()), row.spriteLevel.SpriteName);
        var deeds = seat.Tally;
        Assert.Equal(($"{deeds.Kills}", $"{deeds.Deaths}", $"{deeds.Assists}"), (row.labelElim.Text, row.labelDead.Text, row.labelAssist.Text));
        Assert.Equal(score.mvp_score.ToString("F1", CultureInfo.InvariantCulture), row.labelScore.Text);

        uint[] points = [score.damage_point, score.capture_point, score.contain_point, score.exp_point];
        float[] shares = [score.damage_percent, score.capture_percent, score.contain_percent, score.exp_percent];
        Assert.Equal(points.Select(static figure => $"{figure}"), row.points.Select(static part => part.Text));
        Assert.Equal(shares.Select(Percent), row.shares.Select(static part => part.Text));

        Assert.Equal("list_player_" + (seat == Own ? "self" : IsOurs(seat) ? "blue" : "red"), row.spriteScoreBg.SpriteName);
        var medal = seat.Id == result.winner_mvp ? "total_mvp_logo" : seat.Id == result.loser_mvp ? "total_mvp_d_logo" : "";
        Assert.Equal(medal, row.spriteMvp.Object.IsActive ? row.spriteMvp.SpriteName : "");

        static string Percent(float share) => share.ToString("P1", CultureInfo.InvariantCulture).Replace(" %", "%");
    }

    /// <summary>Its key shows the shares in place of the sinkings, and these again.</summary>
    void TurnsTheTable()
    {
        foreach (var showsShares in new[] { true, false })
        {
            Game.Hand.Tap("PopScoreTotal(Clone)/BtnSwitch");
            foreach (var half in new[] { Table.itemSelf, Table.itemEnemy })
            {
                Assert.Equal((showsShares, !showsShares), (half.headPercent.Active, half.headKDA.Active));
                foreach (var row in half.Object.AllBelow<ScoreRow>())
                    Assert.Equal((showsShares, !showsShares), (row.itemPercent.Active, row.itemKDA.Active));
            }
        }
    }
}
