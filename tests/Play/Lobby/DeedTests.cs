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
    const string Yes = "PopCrewConfirm(Clone)/SpriteBg/BtnConfirm", CrewTab = "ContainerShip(Clone)/Left/ItemLeft/GridTitle/Crew";
    const string Pages = "CrewModule(Clone)/Titles/GridTitle/", Decks = Pages + "Allot", Files = Pages + "Archives", Chests = Pages + "Gain";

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
        SetDate(month: 7, day: 24);
        OpenTab("vip", "BtnShip", static p =>
            (p.passport.passport_level, p.passport.gold_pass, p.daily.statistic.battle) = (20, true, 3));
        foreach (var (open, anew) in new (string[], string[])[]
        {
            (["BtnBattle"], ["BtnShip", "BtnBattle"]),
            (["ItemCrown/BtnCrown", "GridTask/0/GetBtn"], [Escape, "ItemCrown/BtnCrown"]),
            ([Escape, "ItemSign/BtnSign", "PopSign(Clone)/SpriteBg/BtnGet"], [Escape, "ItemSign/BtnSign"]),
            ([Escape, "ItemVIP/BtnVIP", "PopVIP(Clone)/SpriteBg/ItemOwn/BtnClaim"], [Escape, "ItemVIP/BtnVIP"]),
            ([Escape, "BtnShop"], ["BtnShip", "BtnShop"]),
            (["BtnShip"], ["BtnBattle", "BtnShip"]),
            ([CrewTab, Chests, "GridOpen/2/BtnOpen", "PopCrewReward(Clone)/BtnConfirm"], [Decks, Chests]),
            (["BtnGlory"], ["BtnBattle", "BtnGlory"]),
        })
        {
            foreach (var key in open) Press(key);
            Later(Me.daily.refreshTs - GameTime.getTime() + 30);
            game.Play(15);
            var day = DateTimeOffset.FromUnixTimeSeconds(GameTime.getTime());
            IsAsOpenedAnew(anew, $"{day:ddd d MMM}, {string.Join(", ", open)}");
        }
    }

    [Fact]
    public void The_dock_follows_each_step_and_no_part_of_a_ship_is_ever_lost()
    {
        OpenTab("veteran", "BtnShip", static p =>
        {
            (p.gold, p.gem) = (1_000_000, 100_000);
            var lantern = p.dock.ships[Lantern];
            (lantern.level, lantern.active, lantern.modules) = (2, [false, false, false, false], [50, 50, 50, 50]);
            lantern.pack = [false, true, false, false];
        });
        Tap("Lantern/SpriteBg");
        var all = Parts();
        for (var part = 0; part < 4; part++)
        {
            Tap($"GridProp/{part}/SpritePropBB");
            Buy($"GridProp/{part}/SpritePropEB/BtnEnhance", $"GridProp/{part}/Progress/LabelValue");
            Shows("ItemInfo", part < 3 ? $"LabelNum {part + 1}/4 | BtnUpgrade -" : "LabelNum - | BtnUpgrade go_n");
            if (part == 3) continue;
            Assert.Equal(part + 1, Rows("Lamps").Count(static lamp => lamp.Object.Get<Sprite>()!.Color == Color.Palette["amber"]));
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
            var (price, gold) = (Number(Question + "BtnConfirm/TableCost/LabelCost"), Me.gold);
            var promised = Text(Question + "Well/TableGain/LabelNext");
            Assert.Equal(Text(figure), Text(Question + "Well/TableGain/LabelNow"));
            Both(p => p.gold = price - 1);
            Tap(Question + "BtnConfirm");
            Assert.Equal(price - 1, Me.gold);
            Tap("PopNotEnough(Clone)/SpriteBg/BtnClose");
            Both(p => p.gold = gold);
            Tap(Question + "BtnConfirm", 3);
            Assert.Equal((figure, gold - price, promised), (figure, Me.gold, Text(figure)));
            Assert.Equal(all, Parts());
            IsAsOpenedAnew(["BtnBackChoose", "Lantern/SpriteBg"], figure);
        }

        List<int> Parts()
        {
            Tap("BtnShipReset");
            var rows = Find("PopShipReset(Clone)")!.Get<ShipResetPop>()!.gridGet.Children;
            var parts = Me.dock.ships[Lantern].modules.Select((held, part) => held + NumberOf(rows[part].Read("LabelNum"))).ToList();
            Tap("PopShipReset(Clone)/SpriteBg/BtnCancel");
            return parts;
        }
    }

    [Fact]
    public void Crew_that_comes_is_shown_and_costs_what_stands_on_its_key()
    {
        OpenCrews();
        Press(Chests);
        for (var chest = 0; chest < 4; chest++)
            foreach (var isFirst in new[] { true, false })
            {
                var key = $"GridOpen/{chest}/BtnOpen";
                var isFree = game.Hand.Sees(key + "/LabelFree");
                Assert.Equal(chest == 2 && isFirst, isFree);
                var price = isFree ? 0 : Number(key + "/TablePrice/LabelGG");
                var (before, had) = (Owned, new Dictionary<string, int>(Me.item.crew));
                Press(key);
                Assert.Equal(chest < 2 ? new Gain(Gold: -price) : new(Gems: -price), Since(before));
                var come = Me.item.crew.SelectMany(one => Enumerable.Repeat(CrewDB.crewDic[one.Key], one.Value - had[one.Key])).ToList();
                Assert.Equal(GameDB.gameBase.SHOP.CREW[chest].cnt, come.Count);
                var cards = game.Stage.FindAny<CrewRewardPop>()!.gridReward.Transform.Children.Where(static card => card.Object.Active);
                Assert.Equal(come.Select(static one => $"{one.name} | crew_{one.man_id} | {one.GetViewLevel()}").Order(),
                    cards.Select(static card => $"{card.Read("LabelName")} | {card.Read("SpriteIcon")} | {card.Read("SpriteIcon/LabelLevel")}").Order());
                Press("PopCrewReward(Clone)/BtnConfirm");
                IsAsOpenedAnew([Files, Chests], $"{key}, {isFirst}");
            }
    }

    [Fact]
    public void Crew_that_goes_or_changes_places_is_shown_as_it_is()
    {
        const string Batch = "PopCrewBatch(Clone)/SpriteBg/";
        OpenCrews();
        Press(Files);
        Follow([Decks, Files],
            ["GridArchives/11", "PopCrewDeal(Clone)/SpriteBg/BtnBuy", Yes, Escape],
            ["GridArchives/21", "PopCrewDeal(Clone)/SpriteBg/BtnSell", Yes, Escape],
            ["BtnBatchSale", Batch + "GridLevel/0/SpriteBg", Batch + "BtnBatchSale"]);
        Press(Decks);
        Follow([Files, Decks],
            ["BtnUnloadAll", Yes],
            ["GridGray/3", "GridSelect/15", "ItemAllotSelect(Clone)/BtnClose"],
            ["GridGray/3", "ItemAllotChange(Clone)/BtnUnload", "ItemAllotSelect(Clone)/BtnClose"],
            ["GridGray/3", "GridSelect/15", "ItemAllotSelect(Clone)/BtnClose"],
            ["BtnUnloadAll", Yes]);
        Assert.All(Me.crew.decks[0].crews, Assert.Empty);
    }

    /// <summary>Three of each.</summary>
    void OpenCrews()
    {
        OpenTab("veteran", "BtnShip", static p =>
        {
            (p.gold, p.gem, p.dust, p.daily.crewTs) = (1_000_000, 100_000, 10_000, 0);
            p.item.crew = CrewDB.crewDic.Keys.ToDictionary(static key => key, static _ => 3);
        });
        Press(CrewTab);
    }
}
