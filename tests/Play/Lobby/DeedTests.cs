using Tessarn.Engine.Graphics;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Crews;
using Tessarn.Game.Lobby.Ships;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>After whatever a captain does, and whatever midnight does, the screen that he is on is as if he had just opened it.</summary>
public sealed class DeedTests : LobbyTest
{
    const string Yes = "PopCrewConfirm(Clone)/SpriteBg/BtnConfirm";

    /// <summary>One deed after the other, each given by what is pressed for it.</summary>
    void Follow(string[] anew, params string[][] deeds)
    {
        foreach (var deed in deeds)
        {
            foreach (var key in deed) Press(key);
            IsAsOpenedAnew(anew, string.Join(", ", deed));
        }
    }

    /// <summary>Wednesday first: Sunday's midnight ends the leagues' week, and the last one the month with its season.</summary>
    [Fact]
    public void Midnight_turns_over_whatever_is_open()
    {
        Harbour.World.ClockOffset += new DateTimeOffset(2030, 7, 24, 12, 0, 0, default).ToUnixTimeSeconds() - Harbour.World.Now;
        OpenTab("vip", "BtnShip", static p => (p.passport.passport_level, p.passport.gold_pass, p.daily.statistic.battle) = (20, true, 3));
        foreach (var (open, anew) in new (string[], string[])[]
        {
            (["BtnBattle"], ["BtnShip", "BtnBattle"]),
            (["ItemCrown/BtnCrown", "GridTask/0/GetBtn"], [Escape, "ItemCrown/BtnCrown"]),
            ([Escape, "ItemSign/BtnSign", "PopSign(Clone)/SpriteBg/BtnGet"], [Escape, "ItemSign/BtnSign"]),
            ([Escape, "ItemVIP/BtnVIP", "PopVIP(Clone)/SpriteBg/ItemOwn/BtnClaim"], [Escape, "ItemVIP/BtnVIP"]),
            ([Escape, "BtnShop"], ["BtnShip", "BtnShop"]),
            (["BtnShip"], ["BtnBattle", "BtnShip"]),
            (["ContainerShip(Clone)/Left/ItemLeft/GridTitle/Crew", "CrewModule(Clone)/Titles/GridTitle/Gain", "GridOpen/2/BtnOpen", "PopCrewReward(Clone)/BtnConfirm"], ["CrewModule(Clone)/Titles/GridTitle/Allot", "CrewModule(Clone)/Titles/GridTitle/Gain"]),
            (["BtnGlory"], ["BtnBattle", "BtnGlory"]),
        })
        {
            foreach (var key in open) Press(key);
            Later(Me.daily.refreshTs - GameTime.getTime() + 30);
            game.Play(15);
            IsAsOpenedAnew(anew, $"{DateTimeOffset.FromUnixTimeSeconds(GameTime.getTime()):ddd d MMM}, {string.Join(", ", open)}");
        }
    }

    [Fact]
    public void The_dock_follows_each_step_and_no_part_of_a_ship_is_ever_lost()
    {
        const int Lantern = 4;
        OpenTab("veteran", "BtnShip", static p =>
        {
            (p.gold, p.gem) = (1_000_000, 100_000);
            (p.dock.ships[Lantern].level, p.dock.ships[Lantern].active, p.dock.ships[Lantern].modules, p.dock.ships[Lantern].pack) = (2, [false, false, false, false], [50, 50, 50, 50], [false, true, false, false]);
        });
        Tap("Lantern/SpriteBg");
        var all = Parts();
        for (var part = 0; part < 4; part++)
        {
            Tap($"GridProp/{part}/SpritePropBB");
            Buy($"GridProp/{part}/SpritePropEB/BtnEnhance", $"GridProp/{part}/Progress/LabelValue");
            Shows("ItemInfo", part < 3 ? $"LabelNum {part + 1}/4 | BtnUpgrade -" : "LabelNum - | BtnUpgrade go_n");
            if (part < 3) Assert.Equal(part + 1, game.Hand.Find("Lamps").Transform.Children.Count(static lamp => lamp.Object.Get<Sprite>()!.Color == Color.Palette["amber"]));
        }
        Buy("BtnUpgrade", "LabelCP");
        foreach (var key in new[] { "BtnShipPack", "GridOP/1/BtnProp", "PopShopPurchase(Clone)/SpriteBg/ItemBuyProp/BtnGem", Escape }) Press(key);
        IsAsOpenedAnew(["BtnBackChoose", "Lantern/SpriteBg"], "a part from its pack");

        void Buy(string key, string figure)
        {
            const string Question = "PopPropUpgrade(Clone)/SpriteBg/";
            var cost = Read(key, "LabelPrice");
            Tap(key);
            Assert.Equal(cost, Text(Question + "BtnConfirm/TableCost/LabelCost"));
            var (price, promised, gold) = (Number(Question + "BtnConfirm/TableCost/LabelCost"), Text(Question + "Well/TableGain/LabelNext"), Me.gold);
            Assert.Equal(Text(figure), Text(Question + "Well/TableGain/LabelNow"));
            Both(p => p.gold = price - 1);
            Tap(Question + "BtnConfirm");
            Assert.Equal(price - 1, Me.gold);
            Tap("PopNotEnough(Clone)/SpriteBg/BtnClose");
            Both(p => p.gold = gold);
            Tap(Question + "BtnConfirm", 3);
            Assert.Equal((gold - price, promised), (Me.gold, Text(figure)));
            Assert.Equal(all, Parts());
            IsAsOpenedAnew(["BtnBackChoose", "Lantern/SpriteBg"], figure);
        }

        List<int> Parts()
        {
            Tap("BtnShipReset");
            var rows = Find("PopShipReset(Clone)")!.Get<ShipResetPop>()!.gridGet.Children.Take(4);
            var parts = rows.Select(static (row, part) => Me.dock.ships[Lantern].modules[part] + NumberOf(row.Child<Label>("LabelNum").Text)).ToList();
            Tap("PopShipReset(Clone)/SpriteBg/BtnCancel");
            return parts;
        }
    }

    [Fact]
    public void Crew_that_comes_goes_or_changes_places_is_shown_as_it_is()
    {
        const string Pages = "CrewModule(Clone)/Titles/GridTitle/", Decks = Pages + "Allot", Files = Pages + "Archives", Chests = Pages + "Gain";
        OpenTab("veteran", "BtnShip", static p =>
        {
            (p.gold, p.gem, p.dust, p.daily.crewTs) = (1_000_000, 100_000, 10_000, 0);
            p.item.crew = CrewDB.crewDic.Keys.ToDictionary(static key => key, static _ => 3);
        });
        Press("ContainerShip(Clone)/Left/ItemLeft/GridTitle/Crew");
        Press(Chests);
        for (var chest = 0; chest < 4; chest++)
            foreach (var isFirst in new[] { true, false })
            {
                var key = $"GridOpen/{chest}/BtnOpen";
                var isFree = game.Hand.Sees(key + "/LabelFree");
                Assert.Equal(chest == 2 && isFirst, isFree);
                var (before, had, price) = (Owned, new Dictionary<string, int>(Me.item.crew), isFree ? 0 : Number(key + "/TablePrice/LabelGG"));
                Press(key);
                Assert.Equal((before.Gold - (chest < 2 ? price : 0), before.Gems - (chest < 2 ? 0 : price), had.Values.Sum() + (chest % 2 == 0 ? 1 : 5)), (Me.gold, Me.gem, Me.item.crew.Values.Sum()));
                Assert.Equal(Me.item.crew.SelectMany(one => Enumerable.Repeat($"{CrewDB.crewDic[one.Key].name} | crew_{CrewDB.crewDic[one.Key].man_id} | {CrewDB.crewDic[one.Key].GetViewLevel()}", one.Value - had[one.Key])).Order(),
                    game.Stage.FindAny<CrewRewardPop>()!.gridReward.Transform.Children.Where(static cell => cell.Object.Active).Select(static cell => $"{cell.Read("LabelName")} | {cell.Read("SpriteIcon")} | {cell.Read("SpriteIcon/LabelLevel")}").Order());
                Press("PopCrewReward(Clone)/BtnConfirm");
                IsAsOpenedAnew([Files, Chests], $"{key}, {isFirst}");
            }
        Press(Files);
        Follow([Decks, Files], ["GridArchives/11", "PopCrewDeal(Clone)/SpriteBg/BtnBuy", Yes, Escape], ["GridArchives/21", "PopCrewDeal(Clone)/SpriteBg/BtnSell", Yes, Escape],
            ["BtnBatchSale", "PopCrewBatch(Clone)/SpriteBg/GridLevel/0/SpriteBg", "PopCrewBatch(Clone)/SpriteBg/BtnBatchSale"]);
        Press(Decks);
        Follow([Files, Decks], ["BtnUnloadAll", Yes], ["GridGray/3", "GridSelect/15", "ItemAllotSelect(Clone)/BtnClose"], ["GridGray/3", "ItemAllotChange(Clone)/BtnUnload", "ItemAllotSelect(Clone)/BtnClose"],
            ["GridGray/3", "GridSelect/15", "ItemAllotSelect(Clone)/BtnClose"], ["BtnUnloadAll", Yes]);
        Assert.All(Me.crew.decks[0].crews, Assert.Empty);
    }
}
