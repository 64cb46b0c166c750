using System.Numerics;
using Tessarn.Engine.Input;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>Where the lobby's keys lead, and what a player finds on his way back.</summary>
public sealed class WayTests : LobbyTest
{
    const string Dock = "ContainerShip(Clone)/Left/ItemLeft/GridTitle/", Crews = "CrewModule(Clone)/Titles/GridTitle/", Beside = "beside it";

    /// <summary>They fill the screen, or nobody should lose them by a touch.</summary>
    static readonly string[] keepsStill = ["PopLeagueReward(Clone)", "PopPass(Clone)", "PopChangeName(Clone)"];

    /// <summary>The ship in the showcase, the sea behind it and each picture and text.</summary>
    List<string> Scene => [$"ship {Root.showCurrentIndex}, sea {Root.around!.targetCam!.Enabled}", .. Shown()];

    /// <summary>From a screen to the windows that its keys open, each left by Escape, by its own key and by a press beside it.</summary>
    [Fact]
    public void Each_key_opens_its_window_and_whoever_leaves_that_finds_all_as_it_was()
    {
        OpenTab("rich", "BtnShip", static p =>
        {
            (p.dock.ships[5].level, p.dock.ships[5].modules, p.item.crew) = (0, [1, 0, 0, 0], new() { ["11"] = 2 });
            p.daily.modules = [new() { shipId = 5, index = 1, baseCount = 4, count = 4 }];
        });
        foreach (var (screen, keys) in new (string[], string)[]
        {
            (["BtnBattle"], "ItemCrown/BtnCrown:PopTaskNew ItemAch/BtnAch:PopAch ItemSign/BtnSign:PopSign ItemVIP/BtnVIP:PopVIP ItemPass/BtnClaim:PopPass TableGet/Slot1/1/SpriteBg:PopGoldenChest MenuPlayerInfo:PlayerWindow MenuArena:PopLeagueReward MenuRecord:PopBattleRecord MenuEmail:PopEmail MenuSet:PopSet"),
            (["MenuSet"], "BtnLanguage:PopSelectRegion BtnCN:PopChangeName ItemBaseSet/BtnLink:PopLinkCode ItemBaseSet/BtnDelete:PopSetDelConfirm"),
            (["MenuAbout"], "BtnCredits:PopCredits"),
            ([Escape, "BtnShop"], "shop4/BtnChest:PopShopPurchase ItemShopProp(Clone)/BtnProp:PopShopPurchase"),
            (["BtnShip"], "Curlew/SpriteBg:PopBuild"),
            (["Lantern/SpriteBg"], "BtnShipReset:PopShipReset"),
            (["BtnBackChoose", Dock + "Crew", Crews + "Archives"], "GridArchives/11:PopCrewDeal BtnBatchSale:PopCrewBatch"),
            (["BtnGlory", "ItemRankUp(Clone)/BtnConfirm"], "ItemBoard(Clone)/Left/BtnInfo:PopIntroduce"),
            (["GridTitle/Rooms", "BtnPassword"], "BtnCreate:PopPassword"),
            (["BtnLegion"], "InfoBtn:ClanWindow RequestBtn:PopSelectRequest TradeBtn:PopSelectTradeReq"),
        })
        {
            foreach (var key in screen) Press(key);
            game.Play(1);
            var before = Scene;
            foreach (var (key, name) in keys.Split(' ').Select(static key => (key.Split(':')[0], key.Split(':')[1])))
                foreach (var way in new[] { Escape, "its key", Beside })
                {
                    Tap(key, 0.5f);
                    var window = Find(name + "(Clone)");
                    Assert.True(window is { IsActive: true }, $"{key} doesn't open {name}");
                    Leave(window, way);
                    game.Play(0.7f);
                    Assert.False(window.IsAlive() && window.IsActive, $"{name} stays after {way}");
                    AreSame(Scene, before, $"{key}, {way}");
                }
        }
        Assert.Empty(game.Faults);
    }

    void Leave(SceneObject window, string way)
    {
        // A field that is being written in takes the first Escape for itself.
        if (way == Escape && window.AllBelow<TextInput>().Exists(static field => field.IsSelected)) game.Hand.Strike(Key.Escape);
        if (way == Escape) game.Hand.Strike(Key.Escape);
        else if (window.AllBelow<EventTrigger>().Find(static it => it.Object.Name is "BtnClose" or "BtnCancel" or "CloseWindowBtn") is { } key && (way != Beside || keepsStill.Contains(window.Name))) Tap(key.Transform, 0);
        else
        {
            game.Stage.Pointers.Press(0, new Vector2(4, 500));
            game.Play(0.1f);
            game.Stage.Pointers.Release(0, new Vector2(4, 500));
        }
    }
}
