using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Input;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Home;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Lobby.Shop;
using Tessarn.Game.Notes;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>The lobby's frame and its home tab, played by pressing buttons.</summary>
public sealed class HomeTests : LobbyTest
{
    static readonly string[] tabs = ["BtnShop", "BtnLegion", "BtnGlory", "BtnShip", "BtnBattle"];

    [Fact]
    public void Drumming_on_the_tabs_never_shows_two_at_once_and_ends_with_the_last_one()
    {
        EnterAs("veteran");
        var dice = new Random(3);
        for (var press = 0; press < 60; press++)
        {
            var tab = dice.Next(tabs.Length);
            if (Root.bottomMenu!.m_index != tab) game.Hand.Tap(tabs[tab]);
            for (var frames = dice.Next(25); frames > 0; frames--)
            {
                game.Play(1 / 30f);
                var open = Root.Transform.Children.Count(static child => child.Object.Get<BasePanel>() is HallPanel or BattlePanel or LockPanel);
                Assert.InRange(open, 0, 1);
            }
        }
        game.Hand.Tap(tabs[Root.bottomMenu!.CheckIsHall() ? 4 : 2]);
        game.Play(1);
        Assert.IsType(Root.bottomMenu.CheckIsHall() ? typeof(HallPanel) : typeof(BattlePanel), Root.activeMP);
    }

    [Fact]
    public void Who_presses_before_the_lobby_has_chosen_a_tab_gets_that_tab_and_no_battle()
    {
        game = StartInLobby("--account", "veteran");
        game.Play(0.6f);
        Assert.Equal(-1, Root.bottomMenu!.m_index);
        Assert.False(Root.bottomMenu.btnBattle.Transform.Child<SceneObject>("Shine").Active);
        Tap("BtnBattle", 2);
        Assert.IsType<BattlePanel>(Root.activeMP);
        Assert.Null(Root.activeOP.OrNull());
    }

    [Fact]
    public void A_newcomer_finds_locks_with_what_opens_them()
    {
        EnterAs("training1");
        game.Hand.Tap("BtnGlory");
        game.Play(1);
        Shows("PanelLock(Clone)", $"LabelName HALL | LabelNum {ShipOutsideDB.shipOutside!.unlockMenu[2]}");
        Me.statistic.score = ShipOutsideDB.shipOutside.unlockMenu[2];
        game.Hand.Tap("BtnBattle");
        game.Play(1);
        game.Hand.Tap("BtnGlory");
        game.Play(1);
        Assert.IsType<HallPanel>(Root.activeMP);
    }

    [Fact]
    public void Who_clicks_twice_to_come_home_begins_no_battle()
    {
        EnterAs("regular");
        Tap("BtnShop");
        Tap("BtnBattle", 0.1f);
        Tap("BtnBattle");
        Assert.Null(Find("PopMatch(Clone)"));
        Tap("BtnBattle");
        Assert.NotNull(Find("PopMatch(Clone)"));
        // Where there is none to be had, he learns that and stays, and can ask again.
        foreach (var time in new[] { 1, 2 })
        {
            game.Reach(TipTools.HasDailog, 5);
            game.Hand.Strike(Key.Enter);
            game.Play(1);
            Assert.Null(Find("PopMatch(Clone)"));
            if (time == 1) Tap("BtnBattle");
        }
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Who_has_closed_the_last_battle_s_table_and_goes_on_begins_no_other(bool byKey)
    {
        EnterAs("regular");
        var button = Root.bottomMenu!.btnBattle;
        var place = Picking.PlaceOf(button.Object)!.Value;
        GameCore.Instance.ToRerOdevi();
        game.Play(0.1f);
        for (var inLobby = 0; inLobby < 6; inLobby += game.IsInLobby ? 1 : 0)
        {
            if (byKey) game.Hand.Strike(Key.Enter);
            else game.Stage.Pointers.Press(0, place);
            game.Play(0.1f);
            if (!byKey) game.Stage.Pointers.Release(0, place);
            game.Play(0.4f);
            Assert.Null(Find("PopMatch(Clone)"));
        }
        game.Play(1.2f);
        if (byKey) game.Hand.Strike(Key.Enter);
        else Tap("BtnBattle");
        game.Play(1);
        Assert.NotNull(Find("PopMatch(Clone)"));
    }

    [Fact]
    public void A_quiet_lobby_asks_the_server_for_nothing_but_what_has_run_out()
    {
        EnterAs("veteran");
        // He has just changed his legion.
        News.Hall.hasJoinOrLeaveLegion = true;
        game.Play(5);
        Requests.Clear();
        game.Play(60);
        Assert.Empty(AskedOfLobby());
        Me.daily.refreshTs = Me.passport.next_ts = 1;
        game.Play(20);
        Assert.Equal(["/lobby/passportShow", "/lobby/refreshShop"], AskedOfLobby());
        Assert.False(HttpConnection.Instance.IsOnItsWay("refreshShop") || HttpConnection.Instance.IsOnItsWay("passportShow"));

        // What the servers have closed is told once and rests from then on.
        Requests.Clear();
        Interfere(static (context, next) => context.Request.Path.StartsWithSegments("/lobby") ? Close(context) : next());
        Me.daily.refreshTs = Me.passport.next_ts = 1;
        Both(static p => p.extData.vip = new() { next_ts = 1, expire_ts = GameTime.getTime() + 86400 });
        game.Play(5);
        while (TipTools.HasDailog())
        {
            game.Hand.Strike(Key.Enter);
            game.Play(0.5f);
        }
        game.Play(30);
        Assert.False(TipTools.HasDailog());
        Assert.Equal(["/lobby/passportShow", "/lobby/refreshShop", "/lobby/refreshVipReward"], AskedOfLobby());

        IEnumerable<string> AskedOfLobby() => Requests.Where(static request => request.StartsWith("/lobby/")).Order();
    }

    [Fact]
    public void Whose_clock_runs_ahead_of_the_servers_asks_for_the_new_season_only_now_and_then()
    {
        EnterAs("veteran");
        Both(p => p.passport.next_ts = Harbour.World.Now + 20);
        Requests.Clear();
        game.Play(60);
        Assert.InRange(Asked("passportShow"), 1, 6);
    }

    [Fact]
    public void What_has_happened_is_told_one_thing_after_the_other()
    {
        game = StartGame("--account", "veteran");
        game.ReachLobby();
        var recorder = new Recorder();
        game.Stage.Platform = recorder;
        Me.systemNotice = new() { title = "Regatta", content = "All hands!", confirm = "OK", url = "https://example.com" };
        Me.accountBindingWarning = Me.levelTips = Me.daily.checkin.active = true;
        DonateNotice gift = new() { from = "p1", fromName = "Wren", shipId = Sextant, moduleIdx = 1, count = 2, realCount = 2 };
        (Me.tradeNotices, Me.donateNotices, Me.festivalNotice) = ([gift], [gift], null);
        (News.Bars.goldAddByBattle, News.Home.continueShowRecord) = (100, true);
        string[] notices = ["PopLoginTP", "PopGC", "PopLevelPrompt", "PopReceiveTrade", "PopReceive", "PopSign"];
        foreach (var notice in notices)
        {
            game.Reach(() => Find(notice + "(Clone)") != null, 5, fault: notice + " is missing");
            game.Play(1);
            Assert.Equal([notice], notices.Where(name => Find(name + "(Clone)") != null));
            Assert.Equal(Me.gold - 100, Root.topInfo!.goldRecord);
            if (notice == "PopLoginTP") Shows("PopLoginTP(Clone)", "LabelTitle Regatta | LabelDesc All hands! | BtnFB/LabelBN OK");
            if (notice == "PopLevelPrompt") TellsTheLevels();
            if (notice == "PopLoginTP") game.Hand.Tap("PopLoginTP(Clone)/SpriteBg/BtnFB");
            else game.Hand.Strike(Key.Escape);
        }
        game.Play(4);
        Assert.Equal((Me.gold, false), (Root.topInfo!.goldRecord, News.Home.isLogin));
        Assert.Equal(["https://example.com"], recorder.Told);
        // He was watching a recorded battle.
        Assert.True(game.Hand.Sees("PopBattleRecord(Clone)"));
        // After the next battle all that is old.
        Me.accountBindingWarning = false;
        Press(NewLobby);
        game.Play(4);
        Assert.DoesNotContain([.. notices, "PopBattleRecord"], name => Find(name + "(Clone)") != null);

        // The rarer a ship, the more levels she has.
        void TellsTheLevels()
        {
            string[] stars = ["One star", "Two stars", "Three stars", "Four stars", "Five stars"];
            var levels = stars.Select(static (name, i) => $"{name} | ship_lv_1 | ship_lv_{GameDB.gameBase.UPGRADE[i].Count}");
            Rows("GridLevel").Shows("LabelShipName | SpriteFirst | SpriteTop", levels);
            var rarity = Rows("GridLevel").Select(static row => row.Child<Transform>("ItemStar").Children.Count(static star => star.Object.Active));
            Assert.Equal([1, 2, 3, 4, 5], rarity);
        }
    }

    [Fact]
    public void Whoever_presses_where_the_hand_points_learns_the_lobby_step_by_step()
    {
        OpenTab("regular", "BtnShop", static p =>
        {
            (p.gold, p.dust, p.item.crew) = (1_000_000, 100, []);
            (p.gameNewGuide, p.statistic.score) = (new('0', GameConfig.GUIDE_CODE), Rules.CrewTrophies);
            p.bonus.chests[0] = new() { quality = 0, arena = 0 };
            // The first ship lacks a single part for her next level, and another one can be built.
            (p.dock.ships[Petrel].active, p.dock.ships[Petrel].modules) = ([false, true, true, true], [99, 0, 0, 0]);
            p.dock.ships[Curlew].modules = [99, 99, 99, 99];
        });
        Press(NewLobby);
        List<string> pressed = [];
        for (var step = 0; step < 40 && pressed.LastOrDefault() != "Crew"; step++)
        {
            game.Play(2);
            if (Find("ItemGuide(Clone)") is not { } hand)
            {
                // He has a new ship before him, and goes back when he has seen enough.
                Press(Escape);
                continue;
            }
            pressed.Add(PressWhereItPoints(hand));
            // Whoever thinks better of the first chest is led there again.
            if (pressed.Count == 1) Press(Escape);
            // There are no battles here.
            if (game.Question != null) game.Hand.Strike(Key.Enter);
        }
        Assert.Equal(
        [
            "Slot0", "Slot0", "BtnUnlock", "Slot0", "BtnShip", "Petrel", "Disc", "BtnEnhance", "BtnConfirm", "BtnBattle", "BtnBattle",
            "BtnLegion", "BtnContinue", "BtnShip", "Curlew", "BtnBuild", "Petrel", "BtnUpgrade", "BtnConfirm", "Crew",
        ], pressed);
        // None of it is taught again.
        string[] lessons =
        [
            GameConfig.GUIDE_CHEST_OPEN, GameConfig.GUIDE_SHIP_ENHANCE, GameConfig.GUIDE_LEGION,
            GameConfig.GUIDE_SHIP_BUILD, GameConfig.GUIDE_SHIP_UPGRADE,
        ];
        Assert.All(lessons, static lesson => Assert.True(Me.CheckGuideFinish(lesson), lesson));
        Assert.Equal((1, 1, 2), (Me.dock.ships[Curlew].level, Asked("upgradeModule"), Asked("buildShip") + Asked("upgradeShip")));
        // The light in which a new ship has shone is gone.
        Assert.Equal((false, 0), (Root.grayUnlock!.isPlaying, Root.grayUnlock.Object.Get<Camera>()!.Shine));
        // At the next sign-in he still knows all this.
        var known = "";
        OnServer(p => known = p.gameNewGuide);
        Assert.Equal(Me.gameNewGuide, known);
    }

    /// <returns>What it points at.</returns>
    string PressWhereItPoints(SceneObject hand)
    {
        var goal = hand.Transform.Parent!;
        var name = goal.Name;
        Assert.True(hand.Get<Panel>()!.Depth > goal.Object.GetAbove<Panel>()!.Depth, $"The hand lies behind {name}");
        // Not the key itself is pressed: the hand has to lie on it.
        var place = Picking.CameraOf(hand)!.WorldToScreen(goal.Position).AsVector2();
        game.Stage.Pointers.Press(0, place);
        game.Play(0.1f);
        game.Stage.Pointers.Release(0, place);
        game.Play(1);
        PressThrough();
        return name;
    }

    [Fact]
    public void A_template_that_makes_another_screen_is_told_as_a_fault_and_stays_shut()
    {
        EnterAs("regular");
        Assert.Null(Root.Open<LimitPop>("PopPassword"));
        game.Play(0.1f);
        Assert.Null(Find("PopPassword(Clone)"));
        Assert.Contains("has no LimitPop", Assert.Single(game.Faults));
        game.Faults.Clear();
    }

    [Fact]
    public void What_is_not_open_yet_says_what_opens_it()
    {
        EnterAs("training1");
        Shows("ProgressGuide(Clone)", "Progress 0.33 | LabelInfo 1 / 3");
        Assert.DoesNotContain(new[] { "ItemPass", "ItemCrown", "ItemAch", "ItemSign", "ItemVIP", "MenuRecord", "MenuEmail" }, game.Hand.Sees);
        foreach (var (tab, name, place) in new[] { ("BtnShop", "SHOP", 0), ("BtnLegion", "LEGION", 1), ("BtnGlory", "HALL", 2) })
        {
            Assert.Equal((tab, 0), (tab, Mark(tab)));
            Tap(tab);
            Assert.Equal("lock_bottom", Read(tab, "SpriteIcon"));
            Shows("PanelLock(Clone)", $"LabelName {name} | LabelDesc Unlocks at | LabelNum {ShipOutsideDB.shipOutside!.unlockMenu[place]}");
        }
        // What he wanted there is forgotten by the time that it opens.
        Tap("MenuGold");
        Assert.True(game.Hand.Sees("PanelLock(Clone)"));
        Both(static p => (p.statistic.score, p.arena) = (Rules.CrewTrophies - 1, 5));
        Tap("BtnBattle");
        Tap("BtnShop");
        Assert.Equal(0, game.Stage.FindAny<ShopPanel>()!.scrollItem.Position);
    }

    [Fact]
    public void Rooms_open_with_trophies_and_crews_with_the_first_crystals_too()
    {
        const string Pages = "ContainerShip(Clone)/Left/ItemLeft/GridTitle/";
        EnterAs("training1");
        Both(static p => (p.statistic.score, p.arena) = (Rules.CrewTrophies - 1, 5));
        Tap("BtnGlory");
        Tap("GridTitle/Rooms");
        Shows("PanelLock(Clone)", $"LabelName Custom room | LabelDesc Unlocks at | LabelNum {Rules.CrewTrophies}");
        Tap("BtnShip");
        Tap(Pages + "Crew");
        Shows("PanelLock(Clone)", "LabelName CREW | LabelDesc Unlocks with the first crystals from your quests | LabelNum -");
        foreach (var (crystals, trophies) in new[] { (1, 0), (0, Rules.CrewTrophies) })
        {
            Both(p => (p.dust, p.statistic.score) = (crystals, trophies));
            Tap(Pages + "Ship");
            Tap(Pages + "Crew");
            Assert.True(game.Hand.Sees("CrewModule(Clone)"));
        }
        Tap("BtnGlory");
        Tap("GridTitle/Rooms");
        Assert.True(game.Hand.Sees("RoomModule(Clone)"));
    }
}
