using System.Text.RegularExpressions;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.League;
using Tessarn.Game.Lobby.Pass;
using Tessarn.Game.Lobby.Shop;
using Tessarn.Game.Lobby.Tasks;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>What is shown before a press, and what the player has after it, add up.</summary>
public sealed partial class PromiseTests : LobbyTest
{
    /// <summary>A card's price, usual or reduced.</summary>
    static int PriceOf(Transform card) => NumberOf((card.Find("LabelSale") is { Object.Active: true } sale ? sale : card.Child<Transform>("TablePrice/LabelPrice")).Object.Get<Label>()!.Text);

    [Fact]
    public void The_shop_s_cards_tell_what_a_purchase_costs_and_brings()
    {
        const string Purchase = "PopShopPurchase(Clone)/SpriteBg/";
        BeginInMay();
        OpenTab("vip", "BtnShop", static p => (p.gold, p.gem) = (1_000_000, 1_000_000));
        foreach (var (section, shelf, button, key) in new[]
        {
            (0, "MenuShopProp(Clone)", "BtnProp", "ItemBuyProp/BtnMore"), (2, "MenuShopChest(Clone)", "BtnChest", "ItemBuyChest/BtnChest"),
            (4, "MenuShopGold(Clone)", "BtnGold", "ItemBuyGold/BtnGold"), (6, "MenuShopTT(Clone)", "BtnTT", "ItemBuyTT/BtnTT"),
        })
            for (var i = 0; i < game.Hand.Find(shelf + "/GridItem").Transform.ChildCount; i++)
            {
                Root.ForwardShopItem(section);
                game.Play(1);
                var (card, before) = (game.Hand.Find(shelf + "/GridItem").Transform.GetChild(i).Child<Transform>(button), Owned);
                var (price, count) = (PriceOf(card), card.Find("LabelNum") is { } number ? NumberOf(number.Object.Get<Label>()!.Text) : 0);
                Tap(card);
                Assert.Equal(price, Number($"{Purchase}{key}/TablePrice/LabelPrice"));
                if (section == 0) Shows("PopShopPurchase(Clone)", $"LabelShipName {card.Read("LabelShipName")} | LabelPropName {card.Read("LabelPropName")} | LabelLvInfo {card.Read("LabelLvInfo")} | LabelSurplus x{count}");
                if (section == 4)
                {
                    // The larger bags hold more for the money.
                    var offer = ShipOutsideDB.shipOutside!.shop.buyGold[i];
                    var value = offer.gold > offer.original ? $"x{Math.Floor(10.0 * offer.gold / offer.original) / 10:0.##}" : "-";
                    card.Shows($"SpriteValue/LabelNum {value} | LabelOriginal {(value == "-" ? "" : $"{offer.original:#,0}")}");
                    Shows(Purchase + "ItemBuyGold", $"LabelNum x{count:#,0} | SpriteValue/LabelNum {value}");
                }
                if (section == 6) Shows(Purchase + "ItemBuyTT", $"LabelNum x{count} | SpriteGet {card.Read("SpriteTT")} | LabelTT {card.Read("LabelName")}");
                if (section == 2) count = Number(Purchase + "ItemBuyChest/TableDesc/SpriteTwo/LabelPartsNum");
                Tap(Purchase + key, 2);
                if (section == 2) Assert.EndsWith('#' + card.Read("SpriteChest"), game.Stage.FindAny<OpenChestPop>()!.closed.Path);
                var gold = section == 2 ? SeeChest(before) : 0;
                Assert.Equal(section switch { 0 => new(Gold: -price, Parts: count), 2 => new(gold, -price, Parts: count), 4 => new(count, -price), _ => new Gain(Gems: -price, Tokens: count) }, Since(before));
                // Only parts are watched as they arrive.
                Assert.Equal(section == 0, game.Hand.Sees("PopShopPurchase(Clone)"));
                if (section == 0)
                {
                    game.Play(1);
                    Assert.Equal(card.Read("LabelLvInfo"), Read("PopShopPurchase(Clone)", "LabelLvInfo"));
                    Press(Escape);
                }
                IsAsOpenedAnew(["BtnShip", "BtnShop"], $"{shelf}, {i}");
            }
    }

    [Fact]
    public void Each_day_s_cell_tells_what_it_gives_and_the_eighth_is_the_first_again()
    {
        BeginInMay();
        OpenTab("vip", "BtnShip", static p => (p.item.crew, p.dust) = ([], 0));
        Press(NewLobby);
        Tap("ItemSign/BtnSign");
        for (var day = 0; day < 8; day++)
        {
            var cell = game.Stage.FindAny<SignPop>()!.gridSign.GetChild(day % 7);
            var (count, icon, before) = (NumberOf(cell.Child<Label>("LabelNum").Text), cell.Child<Sprite>("SpriteIcon").SpriteName, Owned);
            Assert.Equal((1, $"Day {day % 7 + 1}"), (Mark("ItemSign/BtnSign"), cell.Child<Label>("SpriteTop/LabelDay").PlainText));
            // Today's stands out.
            Assert.Equal(cell, Assert.Single(cell.Parent!.Children, static one => one.Object.Get<Sprite>()!.SpriteName == "day_rewar_yellow"));
            Tap("PopSign(Clone)/SpriteBg/BtnGet", 3);
            Assert.Equal(0, Mark("ItemSign/BtnSign"));
            Assert.Equal(icon switch { "gold_icon" => new(count), "gem_icon" => new(Gems: count), "top_sailor_chip_logo" => new(Crystals: count), _ => new Gain() }, Since(before));
            // With the first crystals comes their counter.
            Assert.Equal(Me.dust > 0, game.Hand.Sees("MenuDebirs"));
            IsAsOpenedAnew([Escape, .. home, "ItemSign/BtnSign"], $"day {day}");
            Assert.Equal(day % 7 + 1, game.Stage.FindAny<SignPop>()!.gridSign.Children.Count(static one => one.Child<SceneObject>("SpriteSigned").Active));
            Later(86400);
        }
    }

    [Fact]
    public void Each_reward_of_the_pass_is_what_its_card_shows()
    {
        BeginInMay();
        OpenTab("regular", "ItemPass/BtnClaim", static p => (p.passport.passport_level, p.passport.gold_pass, p.passport.diamond_pass) = (PassDB.passRewards.Count - 1, true, true));
        for (var row = 0; row < PassDB.passRewards.Count; row++)
        {
            // No ship's parts turn to gold for want of room.
            Both(static p => p.dock.ships.ForEach(static ship => ship.modules = [0, 0, 0, 0]));
            var card = game.Stage.FindAny<PassPop>()!.gridReward.Transform.GetChild(row).Object.Get<PassCard>()!;
            var (count, picture, before) = (card.labelNum.Text, card.spriteIcon.SpriteName, Owned);
            Tap($"GridReward/{row}/BtnClaim", 3);
            if (picture.StartsWith("s_chest")) SeeChest(before);
            else Assert.Equal(picture == "reward_gold" ? new Gain(NumberOf(count)) : new(Gems: NumberOf(count)), Since(before));
            IsAsOpenedAnew([Escape, .. home, row < PassDB.passRewards.Count - 1 ? "ItemPass/BtnClaim" : "ItemPass/BtnNormal"], $"reward {row}");
        }
    }

    [Fact]
    public void The_trophy_road_gives_the_parts_that_it_names_up_to_its_end()
    {
        BeginInMay();
        OpenTab("vip", "MenuArena", static p => (p.statistic.arena, p.statistic.score) = (21, 12600));
        string? next = null;
        // In one of 22 leagues, of which 21 begin on the road, and on the way to the next.
        var (score, league, trophies) = ((float)Me.score, Me.arena, GameDB.gameBase.ARENA.ARENA_LEVEL);
        Shows("PopLeagueReward(Clone)", $"""
            ItemThumb/Flag/LabelNum {score} | ProgressReward {(league + (score - trophies[league - 1]) / (trophies[league] - trophies[league - 1])) / 21:0.##}
            """);
        // What he has come past is in colour.
        Assert.Equal(Enumerable.Range(0, 22).Select(stop => stop <= league), game.Stage.Find("PopLeagueReward(Clone)")!.AllBelow<RoadStop>().ConvertAll(static stop => !stop.spriteArena.Grey));
        // Between them lie the seas that open by themselves.
        game.Stage.Find("PopLeagueReward(Clone)")!.AllBelow<RoadStop>().Where(static stop => stop.spriteMap.Object.IsActive).Select(static stop => stop.Transform).Show("LabelName | SpriteMap", GameDB.gameBase.TROPHY_ROAD.Where(static stop => stop.category == "map").Select(static stop => $"{TextTool.Instance.Text(stop.desc + " Mode")} | map_{stop.desc.ToLowerInvariant()}"));
        Assert.Equal(trophies.Prepend(0), game.Stage.Find("PopLeagueReward(Clone)")!.AllBelow<RoadStop>().ConvertAll(static stop => NumberOf(stop.labelNum.Text)));
        // Above it lie the ships to which the parts belong.
        Assert.Equal(GameDB.gameBase.TROPHY_ROAD.Where(static stop => stop.category == "part").Select(static stop => ShipDB.pros[int.Parse(stop.desc.Split(',')[0])].name.ToUpperInvariant()).Distinct(),
            Root.Object.AllBelow<RoadShip>().Select(static ship => ship.labelShipName.PlainText));
        for (var stops = 0; ; stops++)
        {
            var stop = game.Stage.Find("PopLeagueReward(Clone)")!.AllBelow<RoadStop>().Find(static stop => stop.btnClaim.Object.Active);
            Assert.Equal(stop != null, game.Hand.Sees("MenuArena/SpriteMark"));
            Assert.Equal(next ?? stop?.Name, stop?.Name);
            next = game.Stage.Find("PopLeagueReward(Clone)")!.AllBelow<RoadStop>().SingleOrDefault(static stop => stop.spriteNext.IsActive)?.Name;
            if (stop == null)
            {
                Assert.Equal(GameDB.gameBase.TROPHY_ROAD.Count(static stop => stop.category == "part"), stops);
                break;
            }
            var had = Parts();
            var (part, picture) = (stop.labelName.PlainText, stop.spriteIcon.SpriteName);
            Tap(stop.btnClaim.Transform, 3);
            Assert.Equal((false, true), (stop.btnClaim.Object.Active, stop.spriteDone.IsActive));
            var (ship, slot) = Assert.Single(Parts().Keys, one => Parts()[one] != had[one]);
            Assert.Equal((part, picture, had[(ship, slot)] + 1), (TextTool.Instance.Text(BasePanel.ShipPropName(ship, slot)), BasePanel.ShipPropImg(ship, slot), Parts()[(ship, slot)]));
            IsAsOpenedAnew([Escape, "MenuArena"], $"stop {stops}");
        }

        static Dictionary<(int Ship, int Part), int> Parts() => Me.dock.ships.SelectMany(static (ship, i) => ship.modules.Select((count, part) => (i, part, count))).ToDictionary(static one => (one.i, one.part), static one => one.count);
    }

    [Fact]
    public void Every_star_of_every_medal_is_worth_what_stands_beside_it()
    {
        BeginInMay();
        OpenTab("rich", "ItemAch/BtnAch", static p =>
        {
            (p.ach, p.statistic.gameCenter, p.statistic.clan) = (new(), 1, 1);
            foreach (var type in GameDB.gameBase.ACHIEVEMENT.Keys) Set(p, type, GameDB.gameBase.ACHIEVEMENT[type][^1].condition);
        });
        Press(Escape);
        Press("ItemAch/BtnAch");
        for (var medal = 0; medal < 8; medal++)
            while (game.Stage.FindAny<AchPop>()!.gridAch.Transform.GetChild(medal).Object.Get<AchCard>() is { itemFinished.Active: false } card)
            {
                var (gems, before) = (NumberOf(card.labelGem.Text), Owned);
                Tap($"GridAch/{medal}/SpriteBg/ItemUnfinished/BtnAch", 5);
                Assert.Equal(new(Gems: gems), Since(before));
                IsAsOpenedAnew([Escape, .. home, "ItemAch/BtnAch"], $"medal {medal}");
                Assert.Equal(game.Stage.FindAny<AchPop>()!.Object.AllBelow<AchCard>().Count(static one => one.btnAch.Object.IsActive), Mark("ItemAch/BtnAch"));
            }
        // In the end each is of gold and has all its stars.
        Assert.All(game.Stage.FindAny<AchPop>()!.Object.AllBelow<AchCard>(), static card =>
            Assert.Equal(("glory_ach_star_bg_2", 3, false), (card.spriteStarBg.SpriteName, card.itemStar.Children.Count(static star => star.Object.Get<Sprite>()!.SpriteName == "glory_ach_star_2"), card.itemUnfinished.Active)));

        static void Set(Player p, string type, int value)
        {
            if (type == GameConfig.ACH_TYPE_DONATE) p.statistic.donate = value;
            if (type == GameConfig.ACH_TYPE_ARENA) p.statistic.score = value;
            if (type == GameConfig.ACH_TYPE_WIN) p.statistic.win = value;
            if (type == GameConfig.ACH_TYPE_KILL) p.statistic.kill = value;
            if (type == GameConfig.ACH_TYPE_MVP) p.statistic.mvp = value;
        }
    }

    [Fact]
    public void Quests_bring_their_points_and_the_points_the_gold_that_their_chests_have_named()
    {
        const string Open = "ItemCrown/BtnCrown";
        BeginInMay();
        OpenTab("vip", Open, static p => p.daily.statistic = new() { arena = 5, battle = 99, win = 99, mvp = 99, kill = 99, assist = 99, teamBattle = 99, module = 99, crew = 99, chest = 99 });
        string[] chests = [.. Enumerable.Range(0, 4).Select(static i => $"Reward_{i}/Icon"), .. Enumerable.Range(0, 4).Select(static i => $"StepRew_{i}/Reward")];
        var named = chests.Select(chest =>
        {
            game.Hand.Press(chest);
            var hint = Numbers().Matches(game.Stage.FindAny<TaskPopNew>()!.hintMsg.PlainText).Select(static number => int.Parse(number.Value)).ToList();
            game.Hand.Release();
            return (Points: hint[0], Gold: hint[1]);
        }).ToList();

        var (points, quests) = (0, 0);
        for (; game.Hand.Sees("GridTask/0/GetBtn"); quests++)
        {
            points += Number("GridTask/0/Reward");
            Tap("GridTask/0/GetBtn", 5);
            Assert.Equal((points, points), (Me.daily.statistic.total, Number("Liveness/LivenessValue")));
            MarkCounts();
            IsAsOpenedAnew([Escape, .. home, Open], $"quest {quests}");
            MarkCounts();
        }
        Assert.Equal(GameDB.gameBase.DAILY_PROGRESS.Count, quests);

        Press(Escape);
        // The rest of a busy week, to which today's points add what a step still lacks.
        const int Earlier = 310;
        Both(static p => p.daily.weekly.total = Earlier);
        Press(Open);
        for (var i = 0; i < chests.Length; i++)
        {
            var (before, isReached) = (Owned, named[i].Points <= points + (i < 4 ? 0 : Earlier));
            Tap(chests[i], 3);
            Assert.Equal((isReached ? named[i].Gold : 0, isReached), (Since(before).Gold, game.Hand.Sees(ChestOf(chests[i]) + "Mark")));
            MarkCounts();
            IsAsOpenedAnew([Escape, .. home, Open], chests[i]);
        }

        static string ChestOf(string picture) => picture[..(picture.IndexOf('/') + 1)];

        // On the home tab stands how much can be collected here.
        void MarkCounts() => Assert.Equal(Enumerable.Range(0, GameDB.gameBase.DAILY_PROGRESS.Count).Count(row => game.Hand.Sees($"GridTask/{row}/GetBtn")) + chests.Count(chest => game.Hand.Sees(ChestOf(chest) + "RedPoint")), Mark(Open));
    }

    [Fact]
    public void A_battle_s_chest_holds_as_many_parts_and_costs_as_much_as_its_window_says()
    {
        const string Chest = "PopGoldenChest(Clone)/SpriteBg/";
        BeginInMay();
        OpenTab("vip", "BtnShip", static p =>
        {
            p.gem = 100_000;
            p.bonus.chests = [new() { quality = 3, arena = 4 }, new() { quality = 1, arena = 2, mvp = true }, new() { quality = 4, arena = 5, festival = new() { name = "Regatta", plus = 1.5f } }, new() { quality = 0, arena = 1 }];
        });
        ChestsTake(1, 3, 8, 12);
        Tap("BtnBattle");
        // The first is unlocked, and the others wait for it: each can be paid for, and the first one costs less from hour to hour.
        Tap("TableGet/Slot0/0/SpriteBg");
        Shows(Chest.TrimEnd('/'), "LabelChest Golden Chest | ItemUnlock/BtnUnlock/LabelTime 8h");
        Tap(Chest + "ItemUnlock/BtnUnlock");
        IsAsOpenedAnew([NewLobby]);
        foreach (var (slot, name, form, gems) in new[] { (1, "Iron Chest", "ItemLock", 6), (2, "Captain Chest", "ItemLock", 72), (0, "Golden Chest", "ItemWait", 36), (3, "Training Chest", "ItemWait", 1) })
        {
            Tap($"TableGet/Slot{slot}/{slot}/SpriteBg");
            if (slot == 3)
            {
                Tap(Chest + "ItemUnlock/BtnUnlock");
                Tap("TableGet/Slot3/3/SpriteBg");
            }
            var (parts, price, before) = (Number(Chest + "TableDesc/SpriteTwo/LabelPartsNum"), Number($"{Chest}{form}/BtnOpen/TablePrice/LabelPrice"), Owned);
            var picture = game.Hand.Find(Chest + "SpriteChest").Get<Sprite>()!.SpriteName;
            Assert.Equal((name, gems, slot == 1), (Text(Chest + "LabelChest"), price, game.Hand.Sees(Chest + "SpriteChest/SpriteMvp")));
            Shows(Chest.TrimEnd('/'), slot == 2 ? "SpriteFestivalValue/LabelNum x1.5 | SpriteFestivalValue/LabelValue Regatta" : "SpriteFestivalValue -");
            Tap($"{Chest}{form}/BtnOpen", 2);
            Assert.EndsWith('#' + picture, game.Stage.FindAny<OpenChestPop>()!.closed.Path);
            Assert.EndsWith($"#top_arena_{Me.bonus.chests[slot].arena}", game.Stage.FindAny<OpenChestPop>()!.spriteArena.Path);
            Assert.Equal(slot == 1, game.Stage.FindAny<OpenChestPop>()!.mvpIcon.Active);
            Assert.Equal(new(SeeChest(before), -price, Parts: parts), Since(before));
            IsAsOpenedAnew([NewLobby], $"chest {slot}");
            if (slot == 2) Later(2 * 3600);
        }
    }

    [GeneratedRegex(@"\d+")]
    private static partial Regex Numbers();
}
