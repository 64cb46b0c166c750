/*
 * Walks through the lobby by its keys and checks where each leads and whether the way back
 * restores what was there. A test opens a tab with a prepared player, presses on from screen to
 * screen, and compares names, alphas or camera values before and after. Scene is the yardstick for
 * the windows: it is taken before one opens and compared once that has been left. The later tests
 * turn and zoom the camera round the ship, with Pull and Pinch as gestures and IsInSight as the
 * limit that has to hold. Steps within a test build on each other, since each begins on the screen
 * where the one before ended.
 */
using System.Numerics;
using Tessarn.Engine.Input;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Sound;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Shop;
using Tessarn.Game.Services;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>Where the lobby's keys lead, and what a player finds on his way back.</summary>
public sealed class WayTests : LobbyTest
{
    /// <summary>
    /// Beginnings of paths, each with its closing slash, so that a key's name can be put straight
    /// behind them.
    /// </summary>
    const string Dock = "ContainerShip(Clone)/Left/ItemLeft/GridTitle/", Crews = "CrewModule(Clone)/Titles/GridTitle/";
    /// <summary>
    /// Words for the ways out that Leave understands. They are no names of keys in the lobby, and
    /// they also appear in the messages of failed checks.
    /// </summary>
    const string ItsKey = "its key", Beside = "beside it";

    /// <summary>They fill the screen, or nobody should lose them by a touch.</summary>
    static readonly string[] keepsStill = ["PopLeagueReward(Clone)", "PopPass(Clone)", "PopChangeName(Clone)", "PopShipPack(Clone)"];

    /// <summary>The ship in the showcase, the sea behind it and each picture and text.</summary>
    List<string> Scene => [Root.modelShip!.Transform.GetChild(0).Name, $"sea {Root.around!.targetCam!.Enabled}", .. Shown()];

    /// <summary>From a screen to the windows that its keys open, each left by Escape, by its own key and by a press beside it.</summary>
    [Fact]
    public void Each_key_opens_its_window_and_whoever_leaves_that_finds_all_as_it_was()
    {
        OpenTab("rich", "BtnShip", static p =>
        {
            (p.dock.ships[Lantern].pack, p.dock.ships[Curlew].level, p.dock.ships[Curlew].modules) = ([true, false, false, true], 0, [1, 0, 0, 0]);
            // GridArchives/11 below is the tile of this card.
            p.item.crew = new() { ["11"] = 2 };
            p.daily.modules = [new() { shipId = Curlew, index = 1, baseCount = 4, count = 4 }];
        });
        // Each entry is the key's path, a colon and the window's name without (Clone). The calls
        // follow one path through the lobby, so moving one changes where the next begins.
        Opens(["BtnBattle"], "ItemCrown/BtnCrown:PopTaskNew", "ItemAch/BtnAch:PopAch", "ItemSign/BtnSign:PopSign", "ItemVIP/BtnVIP:PopVIP",
            "ItemPass/BtnClaim:PopPass", "TableGet/Slot1/1/SpriteBg:PopGoldenChest", "MenuPlayerInfo:PlayerWindow", "MenuArena:PopLeagueReward",
            "MenuRecord:PopBattleRecord", "MenuEmail:PopEmail", "MenuSet:PopSet");
        Opens(["MenuSet"], "BtnLanguage:PopSelectRegion", "BtnCN:PopChangeName", "ItemBaseSet/BtnLink:PopLinkCode",
            "ItemBaseSet/BtnDelete:PopSetDelConfirm");
        Opens(["MenuAbout"], "BtnCredits:PopCredits");
        // The Escape leaves the settings, which the two calls before have kept open.
        Opens([Escape, "BtnShop"], "shop4/BtnChest:PopShopPurchase", "ItemShopProp(Clone)/BtnProp:PopShopPurchase");
        Opens(["BtnShip"], "Curlew/SpriteBg:PopBuild");
        Opens(["Lantern/SpriteBg"], "BtnShipReset:PopShipReset", "BtnShipPack:PopShipPack");
        Opens(["BtnBackChoose", Dock + "Crew", Crews + "Archives"], "GridArchives/11:PopCrewDeal", "BtnBatchSale:PopCrewBatch");
        Opens(["BtnGlory", "ItemRankUp(Clone)/BtnConfirm"], "ItemBoard(Clone)/Left/BtnInfo:PopIntroduce");
        Opens(["GridTitle/Rooms", "BtnPassword"], "BtnCreate:PopPassword");
        Opens(["BtnLegion"], "InfoBtn:ClanWindow", "RequestBtn:PopSelectRequest", "TradeBtn:PopSelectTradeReq");
        // BtnCreate is opened and left once on the way, so the picture to compare with is taken
        // after a first visit.
        Opens(["ClanBtns/ChallengeBtn", "BtnCreate", Escape], "BtnCreate:PopSelectChallenge", "BtnBlacklist:PopChallengeBlacklist");

        void Opens(string[] screen, params string[] keys)
        {
            foreach (var key in screen) Press(key);
            // Movements must have ended before the picture is taken, or every later comparison
            // would be made with a passing state.
            game.Play(1);
            // Taken once for all keys of the screen, so small changes can't add up unnoticed from
            // one window to the next.
            var before = Scene;
            foreach (var it in keys)
                foreach (var way in new[] { Escape, ItsKey, Beside })
                {
                    var (key, name) = (it.Split(':')[0], it.Split(':')[1]);
                    TapAloud(key, 0.5f);
                    var window = Find(name + "(Clone)");
                    Assert.True(window != null, $"{key} doesn't open {name}");
                    Leave(window, way);
                    game.Play(0.7f);
                    // Asks the very window that was opened and doesn't look for it by name again.
                    // The time played before lets it finish closing.
                    Assert.False(window.IsActive, $"{name} stays after {way}");
                    AreSame(Scene, before, $"{key}, {way}");
                }
        }
    }

    [Fact]
    public void Each_page_s_key_says_what_it_is_shows_that_page_alone_and_lights_up()
    {
        OpenTab("rich", "BtnShop");
        Press("BtnShip");
        // Crew stands here twice, so it is reached from Trade and from Ship. It also has to come
        // last, because the next call needs its page open.
        Leads(Dock, "Trade:TRADE:ShipTradeModule", "Crew:CREW:CrewModule", "Ship:SHIP:ShipModule", "Crew:CREW:CrewModule");
        Leads(Crews, "Gain:Recruit crew:ItemCrewGain", "Archives:Crew list:ItemCrewArchives", "Allot:Assign crew:ItemCrewAllot");
        Press("BtnGlory");
        Leads("GridTitle/", "Rooms:Custom room:RoomModule", "Players:Top players:RankModule", "My:My league:LeagueModule",
            "Legions:Top legions:RankModule", "Legion:Legion league:LeagueModule");
        Press("BtnLegion");
        Leads("ClanBtns/", "SearchBtn:Search:SearchPanelView", "ChallengeBtn:Challenge:ChallengeModule", "ChatBtn:Chat:DownPanel");
        Press("MenuSet");
        Leads("PopSet(Clone)/SpriteBg/", "MenuServer:Server:ItemServer", "MenuRudder:Controls:ItemRudder", "MenuAbout:About:ItemAbout",
            "MenuBaseSet:System:ItemBaseSet");

        // Each key with what stands on it and the page to which it leads.
        void Leads(string keys, params string[] pages)
        {
            // "Gain:Recruit crew:ItemCrewGain" gives the key Gain, the caption Recruit crew and
            // the page ItemCrewGain.
            var all = pages.Select(static page => page.Split(':')).Select(static page => (Key: page[0], Text: page[1], Page: page[2])).ToList();
            // All captions are read before the first tap, so they have to stand there together
            // whichever page is open.
            foreach (var (name, text, _) in all) Assert.Equal(text, Caption(game.Hand.Find(keys + name)));
            foreach (var (name, _, page) in all)
            {
                TapAloud(keys + name, 0.6f);
                // Two keys may share a page, as Players and Legions do with RankModule, and
                // Distinct keeps it from being counted twice. A page counts as open under its
                // plain name or with (Clone) behind it.
                var open = all.Select(static other => other.Page).Distinct().Where(other => game.Hand.Sees(other) || game.Hand.Sees(other + "(Clone)"));
                Assert.Equal([page], open);
                var key = game.Hand.Find(keys + name);
                var light = key.Get<Sprite>()!.SpriteName;
                // The pressed key must be the only one of its row with this sprite. That alone
                // would also hold if it were dark and all the others lit, so the ending of the
                // name is checked as well.
                Assert.Single(key.Transform.Parent!.Children, other => other.Object.Get<Sprite>()?.SpriteName == light);
                Assert.False(light.EndsWith("_n", StringComparison.Ordinal), $"{name} is dark, and the others shine");
            }
        }
    }

    /// <summary>Also from another page of the same tab.</summary>
    [Fact]
    public void Counters_and_notices_lead_from_everywhere_to_where_one_gets_what_is_missing()
    {
        OpenTab("rich", "BtnGlory");
        foreach (var tab in new[] { "BtnGlory", "BtnLegion", "BtnShop", "BtnShip" })
            foreach (var counter in new[] { "MenuGold", "MenuDebirs" })
            {
                // Each round starts from home, so the page to which the last counter led can't
                // pass for the result of this one.
                Press("BtnBattle");
                Press(tab);
                Press(counter);
                // The gold counter leads to a section within the shop's long list, so the place to
                // which it has scrolled is what counts. The other leads to a page of its own,
                // which only has to be seen.
                var isThere = counter == "MenuGold" ? IsAt("MenuShopGold(Clone)") : game.Hand.Sees("ItemCrewArchives(Clone)");
                Assert.True(isThere, $"{counter} doesn't lead there from {tab}");
            }
        // Whoever then comes by the tabs' own keys begins where they do.
        Press("BtnShop");
        // The counters had scrolled the shop down to the gold and opened the crew's archives. The
        // tabs' own keys must not bring him back there, but to the top of the list, to the ships
        // and to ItemCrewAllot.
        Assert.Equal(0, game.Stage.FindAny<ShopPanel>()!.scrollItem.Position);
        Press("BtnShip");
        Assert.True(game.Hand.Sees("ShipModule(Clone)"));
        Press(Dock + "Crew");
        Assert.True(game.Hand.Sees("ItemCrewAllot(Clone)"));
        Press(Dock + "Trade");
        Press("BtnForward");
        Assert.True(IsAt("MenuShopTT(Clone)"), "The shop doesn't begin with the tokens");

        (Me.clan, Me.clanName) = ("", "");
        Press("BtnGlory");
        Press("GridTitle/Legion");
        // Without a legion, the key on the page for legions takes him over to the legion tab,
        // where NoClanBtns waits for him.
        Press("BtnOk");
        Assert.True(game.Hand.Sees("NoClanBtns") && Root.bottomMenu!.CheckIsLegion());

        bool IsAt(string section)
        {
            if (game.Stage.FindAny<ShopPanel>()?.scrollItem is not { } list) return false;
            // A section near the end can't reach the top of the view, because the list stops at
            // its range: with an offset of 900 and a range of 700, the place to expect is 700.
            var place = Math.Min(game.Hand.Find(section).Get<ShopSection>()!.Offset, list.Range);
            return MathF.Abs(list.Position - place) < 1;
        }
    }

    [Fact]
    public void Whoever_sits_in_a_room_stays_there_and_is_told_so_wherever_another_battle_begins()
    {
        OpenTab("rich", "BtnGlory");
        Press("GridTitle/Rooms");
        Press("BtnCreate");
        game.ReachLive(() => game.Hand.Sees("ItemInRoom"));
        // In each row stand the tab to go to, the key that would begin something, and the window
        // that must not open.
        foreach (var (tab, key, window) in new[]
        {
            ("BtnBattle", "BtnBattle", "PopMatch"),
            ("BtnBattle", "MenuRecord", "PopBattleRecord"),
            ("BtnLegion", "TeamMatchBtn", "PopMatch"),
            ("BtnLegion", "JoinBtn", "PopMatch"),
            ("ClanBtns/ChallengeBtn", "BtnCreate", "PopSelectChallenge"),
        })
        {
            // At home the tab's own key would begin a battle, so it isn't pressed to get there. A
            // tab whose key is switched off is not pressed either.
            var isThere = tab == "BtnBattle" && Root.bottomMenu!.CheckIsBattle();
            if (!isThere && game.Hand.Find(tab).Get<BoxCollider>()!.Enabled) Press(tab);
            // Each row expects the same words, so a warning left from the row before would hide a
            // key that says nothing.
            ForgetWarning();
            Tap(key, 0.5f);
            Assert.Equal(("You are already in a room or a team.", null), (Warning, Find(window + "(Clone)")));
        }
        Press(NewLobby);
        // The game and the harbour must agree: his roomId has to be that of the only room in the
        // world.
        Assert.True(game.Hand.Sees("ItemInRoom") && Me.roomId == Harbour.World.Rooms.All.Single().id);
    }

    // He has had the lessons up to the crews', and has put a card on deck without one.
    [Theory]
    [InlineData(false, "")]
    [InlineData(true, "BtnShip")]
    public void The_hand_points_at_the_ships_when_one_can_be_built(bool hasParts, string button)
    {
        OpenTab("veteran", "BtnShop", player =>
        {
            player.TeachAllBut(GameConfig.GUIDE_SHIP_UPGRADE, GameConfig.GUIDE_SHIP_BUILD, GameConfig.GUIDE_CREW);
            player.crew.decks[0].crews[0] = CrewDB.crewDic.Keys.First();
            // All ships lose their parts and their active modules, so that none but the last, set
            // up below, can give the hand a reason to point.
            foreach (var ship in player.dock.ships) (ship.active, ship.modules) = ([false, false, false, false], [0, 0, 0, 0]);
            var next = player.dock.ships[^1];
            next.level = 0;
            // Only with these parts can the ship at level 0 be built. Without them no hand is
            // expected at all, which Pointed gives as an empty name.
            if (hasParts) next.modules = [99, 99, 99, 99];
        });
        Press(NewLobby);
        game.Play(2);
        Assert.Equal(button, Pointed());
        Assert.True(Me.CheckGuideFinish(GameConfig.GUIDE_CREW));
        Tap("BtnShip");
        // Once the tab is open the hand must have left its key, whether it went elsewhere or was
        // never there.
        Assert.NotEqual("BtnShip", Pointed());

        // The hand hangs below the thing it points at, so its parent's name tells which key is
        // meant.
        string Pointed() => Find("ItemGuide(Clone)")?.Transform.Parent!.Name ?? "";
    }

    [Fact]
    public void A_ship_can_be_seen_alone_and_each_way_back_is_one_step()
    {
        OpenTab("rich", "BtnShip");
        game.Play(2);
        // Two pictures are kept, one of the list and one of the single ship, as each step back has
        // its own state to restore.
        var list = Scene;
        Press("Lantern/SpriteBg");
        var before = Scene;
        game.Play(2);
        // Taken after two seconds of rest, as the camera's place to which both ways back must
        // return.
        var rest = View.Position;
        foreach (var way in new[] { "BtnBack", Escape })
        {
            Press("BtnFull");
            // The numbers are compared exactly, so a bar that has only half faded fails too.
            Assert.Equal((0, 0, 0), BarsAndSheet());
            // A strong turn on purpose: leaving the full view has to undo it, to within half a
            // unit of the resting place.
            game.Hand.Drag("WidgetView", new(400, 500));
            Press(way);
            game.Play(1);
            Assert.Equal((1, 1, 1), BarsAndSheet());
            AreSame(Scene, before, way);
            game.Play(2);
            var turned = Vector3.Distance(rest, View.Position);
            Assert.True(turned < 0.5f, $"The ship stays turned: {turned}");
        }
        Press(Escape);
        // The first entry, the ship's name, is left out, so only the sea and the pictures and
        // texts have to match the list from before.
        AreSame(Scene[1..], list[1..], "the list");
        Press(Escape);
        Assert.True(Root.bottomMenu!.CheckIsBattle());
        // Home means that the sea's camera is on and that the showcase holds his current ship, no
        // longer the one he looked at.
        Assert.Equal((true, Me.dock.current), (Root.around!.targetCam!.Enabled, Root.showCurrentIndex));
        // At home the view goes round by itself again.
        rest = View.Position;
        game.Play(3);
        Assert.True(Vector3.Distance(rest, View.Position) > 0.1f, "The view stands still");
        // Also straight home.
        foreach (var key in new[] { "BtnShip", "Lantern/SpriteBg", "BtnBattle" }) Press(key);
        // The model's name ends in the ship's index, so with a current ship of 2 it has to be
        // uShip_2 and not the Lantern's.
        Assert.Equal($"uShip_{Me.dock.current}", Scene[0]);

        (float, float, float) BarsAndSheet() => (AlphaOf(Root.topInfo!.Object), AlphaOf(Root.bottomMenu!.Object), AlphaOf(game.Hand.Find("ItemInfo")));
        static float AlphaOf(SceneObject part) => part.Get<Panel>()!.Alpha;
    }

    [Fact]
    public void A_ship_turns_with_the_finger_comes_nearer_and_never_leaves_the_picture()
    {
        OpenTab("rich", "BtnShip");
        Press("Lantern/SpriteBg");
        game.Play(2);
        Press("BtnFull");
        // Whoever pulls her to the right or up sees more of her left or from below.
        var (aside, up) = Pull(new(400, 0));
        Assert.True(aside < -1 && MathF.Abs(up) < 0.1f, $"Pulled to the right, the view goes {aside} aside and {up} up");
        (aside, up) = Pull(new(0, 100));
        Assert.True(up < -1 && MathF.Abs(aside) < 0.1f, $"Pulled up, the view goes {aside} aside and {up} up");

        Pinch();
        var camera = Root.around!.targetCam!;
        var sight = camera.FieldOfView;
        game.Stage.Pointers.Wheel(2);
        game.Play(1);
        // The wheel narrows the field of view, so a smaller angle means a nearer ship.
        Assert.True(camera.FieldOfView < sight, "The wheel brings her no nearer");
        // However far one goes, she stays in sight.
        foreach (var side in new[] { 1, -1 })
        {
            // Three drags of 500 and a turn of the wheel by 40 push well towards one end. The
            // second round goes the other way with both, so the two ends are tried in turn.
            for (var i = 0; i < 3; i++) game.Hand.Drag("WidgetView", new(0, 500 * side));
            game.Stage.Pointers.Wheel(40 * side);
            game.Play(2);
            Assert.InRange(camera.FieldOfView, 20, 70);
            IsInSight();
        }
    }

    /// <summary>The camera that goes round the ship.</summary>
    Transform View => Root.around!.Transform;

    /// <summary>How far the view then goes to its right and up.</summary>
    (float Aside, float Up) Pull(Vector2 way)
    {
        // Both are taken before the drag, since the camera's right turns along with it. The way
        // aside is measured along the old direction: a move of (-3, 0, 0) with right at (1, 0, 0)
        // gives -3.
        var (place, right) = (View.Position, View.Right);
        game.Hand.Drag("WidgetView", way);
        game.Play(2);
        IsInSight();
        return (Vector3.Dot(View.Position - place, right), View.Position.Y - place.Y);
    }

    void IsInSight()
    {
        var camera = Root.around!.targetCam!;
        // In the viewport, 0 to 1 spans the picture both ways, so (0.5, 0.5) is its middle. Z must
        // be above 0 as well, because a point behind the camera could also fall within these
        // bounds.
        var place = camera.WorldToViewport(Root.around.target.Position);
        Assert.True(View.Position.Y > 0 && camera.Darkness == 0, "The view is under water or dark");
        Assert.True(place is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 }, $"The ship is out of sight: {place}");
    }

    /// <summary>Fingers that part bring the ship nearer, and take her back as they come together.</summary>
    void Pinch()
    {
        var middle = Picking.PlaceOf(game.Hand.Find("WidgetView"))!.Value;
        game.Stage.Pointers.Press(0, At(-100));
        game.Stage.Pointers.Press(1, At(100));
        // The three run from left to right and depend on it. The first holds the fingers still and
        // gives the angle at rest, the second parts them from 100 to 200, and the third starts at
        // 200, where that one ended.
        var (rest, near, back) = (Sight(100, 100), Sight(100, 200), Sight(200, 100));
        game.Stage.Pointers.Release(0, At(-100));
        game.Stage.Pointers.Release(1, At(100));
        game.Play(0.1f);
        // Parting must narrow the view by more than 5 degrees, and coming together must bring it
        // back to within 1.
        Assert.True(near < rest - 5 && MathF.Abs(back - rest) < 1, $"She is seen within {rest}, {near} and {back} degrees");

        Vector2 At(int aside) => middle + new Vector2(aside, 0);

        // After the fingers have gone from here to there, each so far from the middle.
        float Sight(int from, int to)
        {
            for (var step = 1; step <= 10; step++)
            {
                // Whole numbers, so the product has to come before the division: from 100 to 200
                // the first step gives 110, while step / 10 by itself would stay 0 until the last.
                var apart = from + (to - from) * step / 10;
                game.Stage.Pointers.Move(0, At(-apart));
                game.Stage.Pointers.Move(1, At(apart));
                // Time passes only after both fingers have moved, so the game sees them equally
                // far from the middle at each step.
                game.Play(0.03f);
            }
            game.Play(2);
            return Root.around!.targetCam!.FieldOfView;
        }
    }

    /// <summary>Presses a key, which answers with a sound.</summary>
    void TapAloud(string key, float after)
    {
        // A source keeps its clip after it has played, so all are emptied first. Whatever clip is
        // found afterwards comes from this tap, even if the sound is already over.
        foreach (var source in Effects())
        {
            source.Stop();
            source.Clip = null;
        }
        Tap(key, after);
        Assert.True(Effects().Exists(static source => source.Clip != null), $"{key} is silent");

        // Looked up anew at each call, so a source that the tap itself brings forth is found too.
        // Sounds from objects with other names don't count.
        List<SoundSource> Effects() =>
            game.Stage.FindAny<AudioManager>()!.Object.AllBelow<SoundSource>().FindAll(static source => source.Object.Name == "Effect");
    }

    void Leave(SceneObject window, string way)
    {
        // A field that is being written in takes the first Escape for itself.
        if (way == Escape && window.AllBelow<TextInput>().Exists(static field => field.IsSelected)) game.Hand.Strike(Key.Escape);
        if (way == Escape)
        {
            game.Hand.Strike(Key.Escape);
            // Who holds the key a moment too long loses nothing else.
            game.Stage.Keyboard.Press(Key.Escape, repeat: true);
            return;
        }
        // The first key with one of these names is taken as the window's own, and the result is
        // null if it has none.
        var key = window.AllBelow<EventTrigger>().Find(static it => it.Object.Name is "BtnClose" or "BtnCancel" or "CloseWindowBtn");
        // A press beside is also the way out for a window without such a key, while the windows in
        // keepsStill are left by their key even when Beside is asked for. So PopPass goes by its
        // key both times, if it has one. No time is played here, as the caller does that.
        if (key != null && (way == ItsKey || keepsStill.Contains(window.Name))) Tap(key.Transform, 0);
        else TapBeside();
    }
}
