using System.Numerics;
using Tessarn.Engine.Input;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Sound;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Shop;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>Where the lobby's keys lead, and what a player finds on his way back.</summary>
public sealed class WayTests : LobbyTest
{
    const string Dock = "ContainerShip(Clone)/Left/ItemLeft/GridTitle/", Crews = "CrewModule(Clone)/Titles/GridTitle/", Beside = "beside it";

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
            (p.dock.ships[5].level, p.dock.ships[5].modules, p.item.crew, p.dock.ships[4].pack) = (0, [1, 0, 0, 0], new() { ["11"] = 2 }, [true, false, false, true]);
            p.daily.modules = [new() { shipId = 5, index = 1, baseCount = 4, count = 4 }];
        });
        foreach (var (screen, keys) in new (string[], string)[]
        {
            (["BtnBattle"], "ItemCrown/BtnCrown:PopTaskNew ItemAch/BtnAch:PopAch ItemSign/BtnSign:PopSign ItemVIP/BtnVIP:PopVIP ItemPass/BtnClaim:PopPass TableGet/Slot1/1/SpriteBg:PopGoldenChest MenuPlayerInfo:PlayerWindow MenuArena:PopLeagueReward MenuRecord:PopBattleRecord MenuEmail:PopEmail MenuSet:PopSet"),
            (["MenuSet"], "BtnLanguage:PopSelectRegion BtnCN:PopChangeName ItemBaseSet/BtnLink:PopLinkCode ItemBaseSet/BtnDelete:PopSetDelConfirm"),
            (["MenuAbout"], "BtnCredits:PopCredits"),
            ([Escape, "BtnShop"], "shop4/BtnChest:PopShopPurchase ItemShopProp(Clone)/BtnProp:PopShopPurchase"),
            (["BtnShip"], "Curlew/SpriteBg:PopBuild"),
            (["Lantern/SpriteBg"], "BtnShipReset:PopShipReset BtnShipPack:PopShipPack"),
            (["BtnBackChoose", Dock + "Crew", Crews + "Archives"], "GridArchives/11:PopCrewDeal BtnBatchSale:PopCrewBatch"),
            (["BtnGlory", "ItemRankUp(Clone)/BtnConfirm"], "ItemBoard(Clone)/Left/BtnInfo:PopIntroduce"),
            (["GridTitle/Rooms", "BtnPassword"], "BtnCreate:PopPassword"),
            (["BtnLegion"], "InfoBtn:ClanWindow RequestBtn:PopSelectRequest TradeBtn:PopSelectTradeReq"),
            (["ClanBtns/ChallengeBtn", "BtnCreate", Escape], "BtnCreate:PopSelectChallenge BtnBlacklist:PopChallengeBlacklist"),
        })
        {
            foreach (var key in screen) Press(key);
            game.Play(1);
            var before = Scene;
            foreach (var (key, name) in keys.Split(' ').Select(static key => (key.Split(':')[0], key.Split(':')[1])))
                foreach (var way in new[] { Escape, "its key", Beside })
                {
                    TapAloud(key, 0.5f);
                    var window = Find(name + "(Clone)");
                    Assert.True(window is { IsActive: true }, $"{key} doesn't open {name}");
                    Leave(window, way);
                    game.Play(0.7f);
                    Assert.False(window.IsAlive() && window.IsActive, $"{name} stays after {way}");
                    AreSame(Scene, before, $"{key}, {way}");
                }
        }
    }

    [Fact]
    public void Each_page_s_key_says_what_it_is_shows_that_page_alone_and_lights_up()
    {
        OpenTab("rich", "BtnShop");
        foreach (var (tab, keys, pages, names) in new[]
        {
            ("BtnShip", "ContainerShip(Clone)/Left/ItemLeft/GridTitle/", "Trade:ShipTradeModule Crew:CrewModule Ship:ShipModule Crew:CrewModule", "TRADE, CREW, SHIP, CREW"),
            ("", Crews, "Gain:ItemCrewGain Archives:ItemCrewArchives Allot:ItemCrewAllot", "Recruit crew, Crew list, Assign crew"),
            ("BtnGlory", "GridTitle/", "Rooms:RoomModule Players:RankModule My:LeagueModule Legions:RankModule Legion:LeagueModule", "Custom room, Top players, My league, Top legions, Legion league"),
            ("BtnLegion", "ClanBtns/", "SearchBtn:SearchPanelView ChallengeBtn:ChallengeModule ChatBtn:DownPanel", "Search, Challenge, Chat"),
            ("MenuSet", "PopSet(Clone)/SpriteBg/", "MenuServer:ItemServer MenuRudder:ItemRudder MenuAbout:ItemAbout MenuBaseSet:ItemBaseSet", "Server, Controls, About, System"),
        })
        {
            if (tab.Length > 0) Press(tab);
            var all = pages.Split(' ').Select(static page => page.Split(':')).ToList();
            Assert.Equal(names, string.Join(", ", all.Select(page => game.Hand.Find(keys + page[0]).AllBelow<Label>().Find(static label => label.Text != "")?.PlainText)));
            foreach (var page in all)
            {
                TapAloud(keys + page[0], 0.6f);
                Assert.Equal([page[1]], all.Select(static other => other[1]).Distinct().Where(other => game.Hand.Sees(other) || game.Hand.Sees(other + "(Clone)")));
                var key = game.Hand.Find(keys + page[0]);
                Assert.Single(key.Transform.Parent!.Children, other => other.Object.Get<Sprite>()?.SpriteName == key.Get<Sprite>()!.SpriteName);
                Assert.False(key.Get<Sprite>()!.SpriteName.EndsWith("_n", StringComparison.Ordinal), $"{page[0]} is dark, and the others shine");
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
                Press("BtnBattle");
                Press(tab);
                Press(counter);
                Assert.True(counter == "MenuGold" ? IsAt("MenuShopGold(Clone)") : game.Hand.Sees("ItemCrewArchives(Clone)"), $"{counter} doesn't lead there from {tab}");
            }
        // Whoever then comes by the tabs' own keys begins where they do.
        Press("BtnShop");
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
        Press("BtnOk");
        Assert.True(game.Hand.Sees("NoClanBtns") && Root.bottomMenu!.CheckIsLegion());

        bool IsAt(string section) => game.Stage.FindAny<ShopPanel>()?.scrollItem is { } list && MathF.Abs(list.Position - Math.Min(game.Hand.Find(section).Get<ShopSection>()!.Offset, list.Range)) < 1;
    }

    [Fact]
    public void Whoever_sits_in_a_room_stays_there_and_is_told_so_wherever_another_battle_begins()
    {
        OpenTab("rich", "BtnGlory");
        Press("GridTitle/Rooms");
        Press("BtnCreate");
        game.ReachLive(() => game.Hand.Sees("ItemInRoom"));
        foreach (var (tab, key, window) in new[]
        {
            ("BtnBattle", "BtnBattle", "PopMatch"), ("BtnBattle", "MenuRecord", "PopBattleRecord"), ("BtnLegion", "TeamMatchBtn", "PopMatch"), ("BtnLegion", "JoinBtn", "PopMatch"), ("ClanBtns/ChallengeBtn", "BtnCreate", "PopSelectChallenge"),
        })
        {
            if (game.Hand.Find(tab).Get<BoxCollider>()!.Enabled && !(tab == "BtnBattle" && Root.bottomMenu!.CheckIsBattle())) Press(tab);
            game.Stage.FindAny<WarnTipModule>()?.Object.DestroyNow();
            Tap(key, 0.5f);
            Assert.Equal(("You are already in a room or a team.", null), (game.Stage.FindAny<WarnTipModule>()?.labelWarn.PlainText, Find(window + "(Clone)")));
        }
        Press(NewLobby);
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
            player.gameNewGuide = "992519999999099";
            player.crew.decks[0].crews[0] = CrewDB.crewDic.Keys.First();
            foreach (var ship in player.dock.ships) (ship.active, ship.modules) = ([false, false, false, false], [0, 0, 0, 0]);
            var next = player.dock.ships[^1];
            next.level = 0;
            if (hasParts) next.modules = [99, 99, 99, 99];
        });
        Press(NewLobby);
        game.Play(2);
        Assert.Equal(button, Pointed());
        Assert.True(Me.CheckGuideFinish(GameConfig.GUIDE_CREW));
        Tap("BtnShip");
        Assert.NotEqual("BtnShip", Pointed());

        string Pointed() => Find("ItemGuide(Clone)") is { IsActive: true } hand ? hand.Transform.Parent!.Name : "";
    }

    [Fact]
    public void A_ship_can_be_seen_alone_and_from_all_sides_and_each_way_back_is_one_step()
    {
        OpenTab("rich", "BtnShip");
        game.Play(2);
        var list = Scene;
        Press("Lantern/SpriteBg");
        var (before, camera) = (Scene, Root.around!.Transform);
        game.Play(2);
        var rest = camera.Position;
        foreach (var way in new[] { "BtnBack", Escape })
        {
            Press("BtnFull");
            Assert.Equal((0, 0, false), (Root.topInfo!.Object.Get<Panel>()!.Alpha, Root.bottomMenu!.Object.Get<Panel>()!.Alpha, game.Hand.Find("ItemInfo").Get<Panel>()!.Alpha > 0));
            // She goes with the finger: whoever pulls her to the right or up sees more of her left or from below.
            foreach (var pull in new Vector2[] { new(400, 0), new(0, 100) })
            {
                var (place, right) = (camera.Position, camera.Right);
                game.Hand.Drag("WidgetView", pull);
                game.Play(2);
                var (aside, up) = (Vector3.Dot(camera.Position - place, right), camera.Position.Y - place.Y);
                Assert.True(pull.X > 0 ? aside < -1 && MathF.Abs(up) < 0.1f : up < -1 && MathF.Abs(aside) < 0.1f, $"Pulled by {pull}, the view goes {aside} aside and {up} up");
                IsInSight();
            }
            var sight = Root.around!.targetCam!.FieldOfView;
            Pinch();
            game.Stage.Pointers.Wheel(2);
            game.Play(1);
            Assert.True(Root.around.targetCam.FieldOfView < sight, "The wheel brings her no nearer");
            // However far one goes, she stays in sight.
            foreach (var side in new[] { 1, -1 })
            {
                for (var i = 0; i < 3; i++) game.Hand.Drag("WidgetView", new(0, 500 * side));
                game.Stage.Pointers.Wheel(40 * side);
                game.Play(2);
                Assert.InRange(Root.around.targetCam.FieldOfView, 20, 70);
                IsInSight();
            }
            Press(way);
            game.Play(1);
            Assert.Equal((1, 1, 1), (Root.topInfo.Object.Get<Panel>()!.Alpha, Root.bottomMenu.Object.Get<Panel>()!.Alpha, game.Hand.Find("ItemInfo").Get<Panel>()!.Alpha));
            AreSame(Scene, before, way);
            game.Play(2);
            Assert.True(Vector3.Distance(rest, camera.Position) < 0.5f, $"The ship stays turned: {Vector3.Distance(rest, camera.Position)}");
        }
        Press(Escape);
        AreSame(Scene[1..], list[1..], "the list");
        Press(Escape);
        Assert.Equal((true, true, Me.dock.current), (Root.bottomMenu!.CheckIsBattle(), Root.around.targetCam!.Enabled, Root.showCurrentIndex));
        // At home the view goes round by itself again.
        rest = camera.Position;
        game.Play(3);
        Assert.True(Vector3.Distance(rest, camera.Position) > 0.1f, "The view stands still");
        // Also straight home.
        foreach (var key in new[] { "BtnShip", "Lantern/SpriteBg", "BtnBattle" }) Press(key);
        Assert.Equal($"uShip_{Me.dock.current}", Scene[0]);

        void IsInSight() => Assert.True(camera.Position.Y > 0 && Root.around!.targetCam!.Darkness == 0 && Root.around!.targetCam!.WorldToViewport(Root.around.target.Position) is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 }, "The ship is out of sight");

        // Fingers that part bring her nearer, and take her back as they come together.
        void Pinch()
        {
            var (middle, sights) = (Picking.PlaceOf(game.Hand.Find("WidgetView"))!.Value, new List<float>());
            foreach (var (finger, side) in new[] { (0, -1), (1, 1) }) game.Stage.Pointers.Press(finger, middle + new Vector2(side * 100, 0));
            foreach (var (from, to) in new[] { (100, 100), (100, 200), (200, 100) })
            {
                for (var step = 1; step <= 10; step++)
                {
                    foreach (var (finger, side) in new[] { (0, -1), (1, 1) }) game.Stage.Pointers.Move(finger, middle + new Vector2(side * (from + (to - from) * step / 10), 0));
                    game.Play(0.03f);
                }
                game.Play(2);
                sights.Add(Root.around!.targetCam!.FieldOfView);
            }
            foreach (var (finger, side) in new[] { (0, -1), (1, 1) }) game.Stage.Pointers.Release(finger, middle + new Vector2(side * 100, 0));
            game.Play(0.1f);
            Assert.True(sights[1] < sights[0] - 5 && MathF.Abs(sights[2] - sights[0]) < 1, string.Join(' ', sights));
        }
    }

    /// <summary>Presses a key, which answers with a sound.</summary>
    void TapAloud(string key, float after)
    {
        foreach (var source in Effects())
        {
            source.Stop();
            source.Clip = null;
        }
        Tap(key, after);
        Assert.True(Effects().Exists(static source => source.Clip != null), $"{key} is silent");

        List<SoundSource> Effects() => game.Stage.FindAny<AudioManager>()!.Object.AllBelow<SoundSource>().FindAll(static source => source.Object.Name == "Effect");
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
        }
        else if (window.AllBelow<EventTrigger>().Find(static it => it.Object.Name is "BtnClose" or "BtnCancel" or "CloseWindowBtn") is { } key && (way != Beside || keepsStill.Contains(window.Name))) Tap(key.Transform, 0);
        else TapBeside();
    }
}
