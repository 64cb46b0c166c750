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
    const string Purchase = "PopShopPurchase(Clone)/SpriteBg/";
    /// <summary>The sections of the shop.</summary>
    const int Parts = 0, Chests = 2, Gold = 4, Tokens = 6;

    /// <summary>A card's price, usual or reduced.</summary>
    static int PriceOf(Transform card)
    {
        var price = card.Find("LabelSale") is { Object.Active: true } sale ? sale : card.Child<Transform>("TablePrice/LabelPrice");
        return NumberOf(price.Object.Get<Label>()!.Text);
    }

    /// <summary>Buys each card of a shelf in the shop. What is seen in its window tells the gain.</summary>
    void BuyAll(int section, string shelf, string button, string key, Func<Transform, int, Gain> see)
    {
        for (var i = 0; i < game.Hand.Find(shelf + "/GridItem").Transform.ChildCount; i++)
        {
            Root.ForwardShopItem(section);
            game.Play(1);
            var card = game.Hand.Find(shelf + "/GridItem").Transform.GetChild(i).Child<Transform>(button);
            var (price, before) = (PriceOf(card), Owned);
            Tap(card);
            Assert.Equal(price, Number($"{Purchase}{key}/TablePrice/LabelPrice"));
            var gain = see(card, i);
            Tap(Purchase + key, 2);
            if (section == Chests)
            {
                Assert.EndsWith('#' + card.Read("SpriteChest"), game.Stage.FindAny<OpenChestPop>()!.closed.Path);
                // How much gold it holds is only known when it is open.
                gain = gain with { Gold = SeeChest(before) };
            }
            Assert.Equal(section == Parts ? gain with { Gold = -price } : gain with { Gems = -price }, Since(before));
            // Only parts are watched as they arrive.
            Assert.Equal(section == Parts, game.Hand.Sees("PopShopPurchase(Clone)"));
            if (section == Parts)
            {
                game.Play(1);
                Assert.Equal(card.Read("LabelLvInfo"), Read("PopShopPurchase(Clone)", "LabelLvInfo"));
                Press(Escape);
            }
            IsAsOpenedAnew(["BtnShip", "BtnShop"], $"{shelf}, {i}");
        }
    }

    [Fact]
    public void The_shop_s_cards_tell_what_a_purchase_costs_and_brings()
    {
        BeginInMay();
        OpenTab("vip", "BtnShop", static p => (p.gold, p.gem) = (1_000_000, 1_000_000));
        BuyAll(Parts, "MenuShopProp(Clone)", "BtnProp", "ItemBuyProp/BtnMore", (card, _) =>
        {
            var count = Count(card);
            foreach (var part in new[] { "LabelShipName", "LabelPropName", "LabelLvInfo" })
                Assert.Equal(card.Read(part), Read("PopShopPurchase(Clone)", part));
            Assert.Equal($"x{count}", Read("PopShopPurchase(Clone)", "LabelSurplus"));
            return new(Parts: count);
        });
        BuyAll(Chests, "MenuShopChest(Clone)", "BtnChest", "ItemBuyChest/BtnChest", (_, _) =>
            new(Parts: Number(Purchase + "ItemBuyChest/TableDesc/SpriteTwo/LabelPartsNum")));
        BuyAll(Gold, "MenuShopGold(Clone)", "BtnGold", "ItemBuyGold/BtnGold", (card, i) =>
        {
            // The larger bags hold more for the money.
            var (count, offer) = (Count(card), ShipOutsideDB.shipOutside!.shop.buyGold[i]);
            var value = offer.gold > offer.original ? $"x{Math.Floor(10.0 * offer.gold / offer.original) / 10:0.##}" : "-";
            card.Shows($"SpriteValue/LabelNum {value} | LabelOriginal {(value == "-" ? "" : $"{offer.original:#,0}")}");
            Shows(Purchase + "ItemBuyGold", $"LabelNum x{count:#,0} | SpriteValue/LabelNum {value}");
            return new(Gold: count);
        });
        BuyAll(Tokens, "MenuShopTT(Clone)", "BtnTT", "ItemBuyTT/BtnTT", (card, _) =>
        {
            var count = Count(card);
            Shows(Purchase + "ItemBuyTT", $"LabelNum x{count} | SpriteGet {card.Read("SpriteTT")} | LabelTT {card.Read("LabelName")}");
            return new(Tokens: count);
        });

        static int Count(Transform card) => NumberOf(card.Read("LabelNum"));
    }

    [Fact]
    public void Each_day_s_cell_tells_what_it_gives_and_after_the_last_comes_the_first_again()
    {
        BeginInMay();
        OpenTab("vip", "BtnShip", static p => (p.item.crew, p.dust) = ([], 0));
        Press(NewLobby);
        Tap("ItemSign/BtnSign");
        var last = GameDB.gameBase.CHECKIN_REWARD.Count;
        for (var day = 1; day <= last + 1; day++)
        {
            var days = game.Stage.FindAny<SignPop>()!.gridSign.Children;
            var place = day > last ? 1 : day;
            var today = days[place - 1];
            Assert.Equal($"Day {place}", today.Read("SpriteTop/LabelDay"));
            Assert.Equal(today, Assert.Single(days, static one => one.Object.Get<Sprite>()!.SpriteName == "day_rewar_yellow"));
            var (count, before) = (NumberOf(today.Read("LabelNum")), Owned);
            var gain = today.Read("SpriteIcon") switch
            {
                "gold_icon" => new(Gold: count),
                "gem_icon" => new(Gems: count),
                "top_sailor_chip_logo" => new(Crystals: count),
                _ => new Gain(),
            };
            Assert.Equal(1, Mark("ItemSign/BtnSign"));
            Tap("PopSign(Clone)/SpriteBg/BtnGet", 3);
            Assert.Equal(0, Mark("ItemSign/BtnSign"));
            Assert.Equal(gain, Since(before));
            // With the first crystals comes their counter.
            Assert.Equal(Me.dust > 0, game.Hand.Sees("MenuDebirs"));
            IsAsOpenedAnew([Escape, .. home, "ItemSign/BtnSign"], $"day {day}");
            var signed = game.Stage.FindAny<SignPop>()!.gridSign.Children.Count(static one => one.Child<SceneObject>("SpriteSigned").Active);
            Assert.Equal(place, signed);
            Later(86400);
        }
    }

    [Fact]
    public void Each_reward_of_the_pass_is_what_its_card_shows()
    {
        BeginInMay();
        EnterAs("regular");
        var last = PassDB.passRewards.Count - 1;
        Both(p => (p.passport.passport_level, p.passport.gold_pass, p.passport.diamond_pass) = (last, true, true));
        // Once a second the home tab looks whether there is something to claim.
        game.Play(1.1f);
        Tap("ItemPass/BtnClaim");
        for (var row = 0; row <= last; row++)
        {
            // No ship's parts turn to gold for want of room.
            Both(static p => p.dock.ships.ForEach(static ship => ship.modules = [0, 0, 0, 0]));
            var card = game.Stage.FindAny<PassPop>()!.gridReward.Transform.GetChild(row).Object.Get<PassCard>()!;
            var (count, picture, before) = (card.labelNum.Text, card.spriteIcon.SpriteName, Owned);
            Tap($"GridReward/{row}/BtnClaim", 3);
            if (picture.StartsWith("s_chest")) SeeChest(before);
            else Assert.Equal(picture == "reward_gold" ? new Gain(NumberOf(count)) : new(Gems: NumberOf(count)), Since(before));
            IsAsOpenedAnew([Escape, .. home, row < last ? "ItemPass/BtnClaim" : "ItemPass/BtnNormal"], $"reward {row}");
        }
    }

    [Fact]
    public void The_trophy_road_tells_of_leagues_seas_and_ships()
    {
        OpenTab("vip", "MenuArena", static p => (p.statistic.arena, p.statistic.score) = (21, 12600));
        // In one of 22 leagues, of which 21 begin on the road, and on the way to the next.
        var (score, league, trophies) = ((float)Me.score, Me.arena, GameDB.gameBase.ARENA.ARENA_LEVEL);
        var toNext = (score - trophies[league - 1]) / (trophies[league] - trophies[league - 1]);
        Shows("PopLeagueReward(Clone)", $"ItemThumb/Flag/LabelNum {score} | ProgressReward {(league + toNext) / 21:0.##}");
        Assert.Equal(trophies.Prepend(0), Stops.ConvertAll(static stop => NumberOf(stop.labelNum.Text)));
        // What he has come past is in colour.
        Assert.Equal(Enumerable.Range(0, 22).Select(stop => stop <= league), Stops.ConvertAll(static stop => !stop.spriteArena.Grey));
        // Between them lie the seas that open by themselves.
        var seas = OnRoad("map").Select(static sea => $"{TextTool.Instance.Text(sea + " Mode")} | map_{sea.ToLowerInvariant()}");
        Stops.FindAll(static stop => stop.spriteMap.Object.IsActive).Select(static stop => stop.Transform).Shows("LabelName | SpriteMap", seas);
        // Above it lie the ships to which the parts belong.
        var ships = OnRoad("part").Select(static part => ShipDB.pros[int.Parse(part.Split(',')[0])].name.ToUpperInvariant()).Distinct();
        Assert.Equal(ships, Root.Object.AllBelow<RoadShip>().Select(static ship => ship.labelShipName.PlainText));
    }

    [Fact]
    public void The_trophy_road_gives_the_parts_that_it_names_up_to_its_end()
    {
        BeginInMay();
        OpenTab("vip", "MenuArena", static p => (p.statistic.arena, p.statistic.score) = (21, 12600));
        string? next = null;
        var stops = 0;
        for (; Stops.Find(static stop => stop.btnClaim.Object.Active) is { } stop; stops++)
        {
            Assert.True(game.Hand.Sees("MenuArena/SpriteMark"));
            Assert.Equal(next ?? stop.Name, stop.Name);
            next = Stops.SingleOrDefault(static stop => stop.spriteNext.IsActive)?.Name;
            var (part, picture, had) = (stop.labelName.PlainText, stop.spriteIcon.SpriteName, Owned.Parts);
            Tap(stop.btnClaim.Transform, 3);
            Assert.Equal((false, true), (stop.btnClaim.Object.Active, stop.spriteDone.IsActive));
            var has = Owned.Parts;
            var place = Assert.Single(Enumerable.Range(0, has.Count), part => has[part] != had[part]);
            Assert.Equal(had[place] + 1, has[place]);
            var name = TextTool.Instance.Text(BasePanel.ShipPropName(place / 4, place % 4));
            Assert.Equal((name, BasePanel.ShipPropImg(place / 4, place % 4)), (part, picture));
            IsAsOpenedAnew([Escape, "MenuArena"], $"stop {stops}");
        }
        Assert.Equal(OnRoad("part").Count(), stops);
        Assert.Null(next);
        Assert.False(game.Hand.Sees("MenuArena/SpriteMark"));
    }

    List<RoadStop> Stops => game.Hand.Find("PopLeagueReward(Clone)").AllBelow<RoadStop>();
    static IEnumerable<string> OnRoad(string category) =>
        GameDB.gameBase.TROPHY_ROAD.Where(stop => stop.category == category).Select(static stop => stop.desc);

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
            while (Cards()[medal] is { itemFinished.Active: false } card)
            {
                var (gems, before) = (NumberOf(card.labelGem.Text), Owned);
                Tap($"GridAch/{medal}/SpriteBg/ItemUnfinished/BtnAch", 5);
                Assert.Equal(new(Gems: gems), Since(before));
                IsAsOpenedAnew([Escape, .. home, "ItemAch/BtnAch"], $"medal {medal}");
                Assert.Equal(Cards().Count(static one => one.btnAch.Object.IsActive), Mark("ItemAch/BtnAch"));
            }
        // In the end each is of gold and has all its stars.
        Assert.All(Cards(), static card =>
        {
            var stars = card.itemStar.Children.Count(static star => star.Object.Get<Sprite>()!.SpriteName == "glory_ach_star_2");
            Assert.Equal(("glory_ach_star_bg_2", 3, false), (card.spriteStarBg.SpriteName, stars, card.itemUnfinished.Active));
        });

        List<AchCard> Cards() => game.Stage.FindAny<AchPop>()!.Object.AllBelow<AchCard>();

        static void Set(Player p, string type, int value)
        {
            if (type == GameConfig.ACH_TYPE_DONATE) p.statistic.donate = value;
            if (type == GameConfig.ACH_TYPE_ARENA) p.statistic.score = value;
            if (type == GameConfig.ACH_TYPE_WIN) p.statistic.win = value;
            if (type == GameConfig.ACH_TYPE_KILL) p.statistic.kill = value;
            if (type == GameConfig.ACH_TYPE_MVP) p.statistic.mvp = value;
        }
    }

    const string Quests = "ItemCrown/BtnCrown";
    static readonly string[] daily = ["Reward_0", "Reward_1", "Reward_2", "Reward_3"], weekly = ["StepRew_0", "StepRew_1", "StepRew_2", "StepRew_3"];

    /// <summary>On the home tab stands how much can be collected among the quests, which are open.</summary>
    void QuestsAreCounted()
    {
        var done = Enumerable.Range(0, GameDB.gameBase.DAILY_PROGRESS.Count).Count(row => game.Hand.Sees($"GridTask/{row}/GetBtn"));
        var chests = daily.Concat(weekly).Count(chest => game.Hand.Sees(chest + "/RedPoint"));
        Assert.Equal(done + chests, Mark(Quests));
    }

    [Fact]
    public void Each_quest_brings_its_points()
    {
        BeginInMay();
        OpenTab("vip", Quests, static p =>
        {
            p.daily.statistic = new() { arena = 5 };
            foreach (var quest in GameDB.gameBase.DAILY_PROGRESS)
                typeof(DailyTaskStat).GetField(quest.column)?.SetValue(p.daily.statistic, 99);
        });
        var (points, quests) = (0, 0);
        for (; game.Hand.Sees("GridTask/0/GetBtn"); quests++)
        {
            points += Number("GridTask/0/Reward");
            Tap("GridTask/0/GetBtn", 5);
            Assert.Equal((points, points), (Me.daily.statistic.total, Number("Liveness/LivenessValue")));
            QuestsAreCounted();
            IsAsOpenedAnew([Escape, .. home, Quests], $"quest {quests}");
            QuestsAreCounted();
        }
        Assert.Equal(GameDB.gameBase.DAILY_PROGRESS.Count, quests);
    }

    [Fact]
    public void The_points_open_chests_with_as_much_gold_as_they_have_named()
    {
        BeginInMay();
        OpenTab("vip", Quests, static p => p.daily.statistic = new() { arena = 5 });
        var named = daily.Concat(weekly).ToDictionary(static chest => chest, Hint);
        Press(Escape);
        // Late in a busy week, whose last chest is still out of reach.
        const int Today = 100, Earlier = 310;
        Both(static p => (p.daily.statistic.total, p.daily.weekly.total) = (Today, Earlier));
        Press(Quests);
        foreach (var (chest, (needed, gold)) in named)
        {
            var before = Owned;
            var isReached = needed <= (weekly.Contains(chest) ? Today + Earlier : Today);
            Tap(Picture(chest), 3);
            Assert.Equal((chest, isReached ? gold : 0), (chest, Since(before).Gold));
            Assert.Equal(isReached, game.Hand.Sees(chest + "/Mark"));
            QuestsAreCounted();
            IsAsOpenedAnew([Escape, .. home, Quests], chest);
        }

        // One that is shut says from how many points on it gives how much.
        (int Points, int Gold) Hint(string chest)
        {
            game.Hand.Press(Picture(chest));
            var hint = Numbers().Matches(game.Stage.FindAny<TaskPopNew>()!.hintMsg.PlainText);
            game.Hand.Release();
            return (int.Parse(hint[0].Value), int.Parse(hint[1].Value));
        }

        static string Picture(string chest) => chest + (daily.Contains(chest) ? "/Icon" : "/Reward");
    }

    [Fact]
    public void A_battle_s_chest_holds_as_many_parts_and_costs_as_much_as_its_window_says()
    {
        const string Window = "PopGoldenChest(Clone)/SpriteBg";
        BeginInMay();
        OpenTab("vip", "BtnShip", static p =>
        {
            p.gem = 100_000;
            p.bonus.chests =
            [
                new() { quality = 3, arena = 4 },
                new() { quality = 1, arena = 2, mvp = true },
                new() { quality = 4, arena = 5, festival = new() { name = "Regatta", plus = 1.5f } },
                new() { quality = 0, arena = 1 },
            ];
        });
        ChestsTake(1, 3, 8, 12);
        Tap("BtnBattle");
        // The first is unlocked, and the others wait for it: each can be paid for, and the first one costs less from hour to hour.
        Tap("TableGet/Slot0/0/SpriteBg");
        Shows(Window, "LabelChest Golden Chest | ItemUnlock/BtnUnlock/LabelTime 8h");
        Tap(Window + "/ItemUnlock/BtnUnlock");
        IsAsOpenedAnew([NewLobby]);
        Opens(1, "Iron Chest", "ItemLock", 6);
        Opens(2, "Captain Chest", "ItemLock", 72);
        Later(2 * 3600);
        Opens(0, "Golden Chest", "ItemWait", 36);
        Tap("TableGet/Slot3/3/SpriteBg");
        Tap(Window + "/ItemUnlock/BtnUnlock");
        Opens(3, "Training Chest", "ItemWait", 1);

        void Opens(int slot, string name, string form, int gems)
        {
            Tap($"TableGet/Slot{slot}/{slot}/SpriteBg");
            Shows(Window, $"LabelChest {name} | {form}/BtnOpen/TablePrice/LabelPrice {gems}");
            Assert.Equal(slot == 1, game.Hand.Sees(Window + "/SpriteChest/SpriteMvp"));
            Shows(Window, slot == 2 ? "SpriteFestivalValue/LabelNum x1.5 | SpriteFestivalValue/LabelValue Regatta" : "SpriteFestivalValue -");
            var (parts, picture, before) = (Number(Window + "/TableDesc/SpriteTwo/LabelPartsNum"), Read(Window, "SpriteChest"), Owned);
            Tap($"{Window}/{form}/BtnOpen", 2);
            var chest = game.Stage.FindAny<OpenChestPop>()!;
            Assert.EndsWith('#' + picture, chest.closed.Path);
            Assert.EndsWith($"#top_arena_{Me.bonus.chests[slot].arena}", chest.spriteArena.Path);
            Assert.Equal(slot == 1, chest.mvpIcon.Active);
            Assert.Equal(new(SeeChest(before), -gems, Parts: parts), Since(before));
            IsAsOpenedAnew([NewLobby], $"chest {slot}");
        }
    }

    [GeneratedRegex(@"\d+")]
    private static partial Regex Numbers();
}
