/*
 * Plays the lobby's shop by pressing buttons and compares three things: what the windows show,
 * what the account holds and which requests were made. A test opens the shop with OpenShop or
 * OpenTab, whose callback prepares the account first, then taps objects by their path and reads
 * labels back. The helpers not defined here, such as Tap, Both, Asked and Revealed, are inherited.
 * Game time passes only as far as the tests play it, so the waits between the presses are part of
 * what is tested.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Shop;
using Tessarn.Game.Notes;
using Tessarn.Game.Ui;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>The shop, its purchases and the chests that they open, played by pressing buttons.</summary>
public sealed class ShopTests : LobbyTest
{
    /// <summary>
    /// Purchase ends in a slash and takes a child's name directly; Reveal and Shortfall are bare
    /// names, so a path below them brings its own slash.
    /// </summary>
    const string Purchase = "PopShopPurchase(Clone)/SpriteBg/", Reveal = "PopOpenChest(Clone)", Shortfall = "PopNotEnough(Clone)";
    /// <summary>
    /// Both are indexes, into dock.ships and into a ship's modules. OpenShop puts the same pair on
    /// offer, so what a test sets there is what the first offer counts.
    /// </summary>
    const int Ship = 9, Guns = 2;

    ShopPanel Shop => game.Stage.FindAny<ShopPanel>()!;
    /// <summary>
    /// Looked up anew at each use, so that no test holds on to a grid that has been rebuilt
    /// meanwhile.
    /// </summary>
    Transform Parts => Find("MenuShopProp(Clone)")!.Transform.Child<Transform>("GridItem");

    /// <summary>
    /// Child 0 belongs to daily.modules[0], which is the offer that OpenShop lays down.
    /// </summary>
    void TapPart(float after = 1) => Tap(Parts.GetChild(0).Child<Transform>("BtnProp"), after);

    /// <summary>
    /// The fixed state is written first and the test's own change last, so a test can override any
    /// of it, as the one with the finished ship does with level and modules.
    /// </summary>
    void OpenShop(Action<Player>? change = null) => OpenTab("veteran", "BtnShop", p =>
    {
        p.dock.ships[Ship].level = 1;
        p.dock.ships[Ship].modules = [0, 0, 0, 0];
        // With count equal to baseCount the whole lot of 12 is unsold; a count of 0 would be shown
        // as sold out.
        p.daily.modules[0] = new() { shipId = Ship, index = Guns, baseCount = 12, count = 12 };
        change?.Invoke(p);
    });

    [Fact]
    public void Parts_are_paid_in_gold_and_arrive_while_one_watches()
    {
        OpenShop();
        // Taken before the first press, since the purchase changes the gold. The lot is sold as a
        // whole, hence 12 times the price for one part of this ship's quality.
        var (gold, price) = (Me.gold, 12 * ShipOutsideDB.shipOutside!.shop.buyProp[BasePanel.ShipQuality(Ship)].price);
        TapPart();
        // What the legion sends meanwhile counts here too.
        game.ReachLive(() => Harbour.World.IsOnline(Me.id));
        // The server's count and the pushed gift name the same 3 parts, so the window that is
        // already open has to show them without being opened again.
        OnServer(p =>
        {
            p.dock.ships[Ship].modules[Guns] = 3;
            DonateRevOp gift = new() { id = p.id, from = "p1", name = "Wren", shipId = Ship, moduleIdx = Guns, parts = 3, realCount = 3 };
            Harbour.World.Push(p.id, PushEvents.NEW_DONATE, gift);
        });
        HearAll(game);
        game.Play(2);
        Assert.StartsWith("3/", Read("PopShopPurchase(Clone)", "LabelLvInfo"));
        Shows(Purchase + "ItemBuyProp", $"LabelSurplus x12 | BtnMore/TablePrice/LabelPrice {BasePanel.AutoAddComma(price)}");
        Tap(Purchase + "ItemBuyProp/BtnMore", 3);
        // 3 given and 12 bought make 15, and the gold falls by exactly the price that was shown.
        Assert.Equal((gold - price, 15), (Me.gold, Me.dock.ships[Ship].modules[Guns]));
        Assert.Equal(Me.gold, Counted.Gold);
        Shows("PopShopPurchase(Clone)", "LabelSurplus x0 | LabelSold Sold out | BtnMore -");
        Assert.StartsWith("15/", Read("PopShopPurchase(Clone)", "LabelLvInfo"));
        Tap(Purchase + "BtnClose");
        // Sold out: neither another window nor another question.
        TapPart();
        Assert.Equal((null, "Sold out"), (Find("PopShopPurchase(Clone)"), Warning));
        // The one request is the purchase from above; the press on the empty offer adds none.
        Assert.Equal(1, Asked("buyModule"));
        // Nobody pays for more than his ship can take.
        Both(static p => (p.daily.modules[0].count, p.dock.ships[Ship].modules[Guns]) = (12, 9999));
        // The lot is back at 12, so this warning can only come from the 9999 parts owned and not
        // from an empty offer.
        TapPart();
        Assert.Equal((null, "You have all you need"), (Find("PopShopPurchase(Clone)"), Warning));
    }

    [Fact]
    public void Missing_money_is_told_before_the_server_is_asked()
    {
        // Too little of either currency, so that neither the purchase itself nor the exchange of
        // diamonds for gold can succeed.
        OpenShop(static p => (p.gold, p.gem) = (0, 10));
        TapPart();
        Tap(Purchase + "ItemBuyProp/BtnMore");
        Tap(Shortfall + "/SpriteBg/BtnGo");
        // Ten diamonds don't make up for it: the same window says so, and offers nothing more.
        Assert.False(Find(Shortfall)!.Transform.Child<SceneObject>("SpriteBg/BtnGo").Active);
        Tap(Shortfall + "/SpriteBg/BtnClose");
        Tap(Purchase + "BtnClose");
        Tap("shop4/BtnChest");
        Tap(Purchase + "ItemBuyChest/BtnChest");
        Assert.NotNull(Find(Shortfall));
        // Both purchases have to end on the client: no request was made, and no chest counts as
        // open.
        Assert.Equal((0, 0, false), (Asked("buyModule"), Asked("buyChest"), OpenChestPop.isOpen));
    }

    [Fact]
    public void The_free_chest_shows_card_by_card_what_it_held_and_leaves_its_place_to_the_offer()
    {
        OpenShop();
        Assert.True(game.Hand.Sees("BtnShop/SpriteMark"));
        // Only a moment passes, so that the next wait catches the reveal at its beginning, with
        // its count still full.
        Tap("ItemFC(Clone)/SpriteBg/BtnOpen", 0.1f);
        game.Reach(() => Find(Reveal) != null, 5);
        var haul = Revealed;
        var cards = haul.count;
        Assert.True(OpenChestPop.isOpen && cards > 1);
        // Neither while the chest drops nor later does a press lose a card.
        game.Play(0.3f);
        game.Hand.Strike(Key.Escape);
        game.Play(4);
        // The Escape struck while the chest drops takes nothing: after four seconds only the first
        // card, the gold, has left the count.
        Assert.Equal(cards - 1, haul.count);
        Shows(Reveal, $"TableGold/LabelDesc Your gold: | TableGold/LabelGold {Me.gold:#,0}");
        // Card 0 is the gold that already lies open. With four cards the loop leaves 2, 1 and 0,
        // and the label reads "2", "1" and, at zero, is hidden ("-").
        for (var card = 1; card < cards; card++)
        {
            // Its key leads on, and so does any other place.
            Tap(Reveal + (card % 2 == 0 ? "/BtnGo" : "/BtnNext"), 4);
            var left = cards - 1 - card;
            Assert.Equal((left, left > 0 ? $"{left}" : "-"), (haul.count, Read(Reveal, "SpriteCount/LabelCount")));
            // Money has no ship and no part to be counted, so only the other cards are checked
            // against the account.
            if (haul.openInfos[card] is { IsMoney: false } info) TellsTheCount(info);
        }
        // After the last card one press brings the summary, with a child for every card including
        // the gold; the next press closes the window.
        Tap(Reveal + "/BtnGo", 2);
        Assert.Equal(cards, Find("GridGet")!.Transform.ChildCount);
        Tap(Reveal + "/BtnGo");
        Assert.Equal((null, false), (Find(Reveal), OpenChestPop.isOpen));
        // The mark on the shop's button was there while the free chest waited, and has to go with
        // it.
        Assert.Equal((true, false), (game.Hand.Sees("ItemShopOC(Clone)"), game.Hand.Sees("BtnShop/SpriteMark")));
    }

    /// <summary>
    /// Compares with the account as it is after the chest, so the number on the card must already
    /// include the parts it brought.
    /// </summary>
    void TellsTheCount(OpenInfo info)
    {
        var said = Read(Reveal, "ItemProp/SpriteInfoBack/LabelLvInfo");
        var isEnough = BasePanel.ShipPropReachLimit(info.Ship, info.Part, true);
        // The word borders keep a count of 5 from being found inside 15.
        Assert.Matches(isEnough ? "all you need" : $@"\b{Me.dock.ships[info.Ship].modules[info.Part]}\b", said);
    }

    [Fact]
    public void Whoever_is_in_a_hurry_skips_through_a_chest()
    {
        OpenShop();
        Tap("ItemFC(Clone)/SpriteBg/BtnOpen", 0);
        // Waits for the gold to appear, so that the next press falls into the time in which it
        // still counts up.
        game.Reach(() => game.Hand.Sees(Reveal + "/SpriteFrame/ItemGold/TableGold"), 5);
        // What counts up is at its end at once.
        Tap(Reveal + "/BtnGo", 0.1f);
        Assert.Equal($"{Me.gold:#,0}", Read(Reveal, "TableGold/LabelGold"));
        // Waits for the effect to come and then to go; a wait for "-" alone could be over before
        // it had begun.
        game.Reach(() => Read(Reveal, "ShowParticle") == "+", 5);
        game.Reach(() => Read(Reveal, "ShowParticle") == "-", 5);
        Tap(Reveal + "/BtnGo", 0.1f);
        var haul = Revealed;
        TellsTheCount(haul.openInfos[1]);
        // The bound of 30 presses makes a window that won't close fail at the assertion below,
        // where it would otherwise loop for ever.
        for (var press = 0; press < 30 && Find(Reveal) != null; press++) Tap(Reveal + "/BtnGo", 0.2f);
        // The last card leaves a count of 0, and -1 is reached only when the reveal is left
        // behind.
        Assert.Equal((null, false, -1), (Find(Reveal), OpenChestPop.isOpen, haul.count));
    }

    [Fact]
    public void Parts_on_offer_count_what_a_bought_chest_has_brought()
    {
        OpenShop(static p => p.gem = 100000);
        // Set on the server alone: the client can learn of these 3 parts only from the answer to
        // the purchase.
        OnServer(static p => p.dock.ships[Ship].modules[Guns] = 3);
        Tap("shop4/BtnChest");
        Tap(Purchase + "ItemBuyChest/BtnChest", 2);
        // A lower bound, because what the chest holds is left to chance; 3 is what was there
        // before.
        Assert.True(Me.dock.ships[Ship].modules[Guns] >= 3);
        // The offer's label must follow although a chest was bought and not this part.
        Assert.Equal(BasePanel.ShipPropInfo(Ship, Guns), Parts.GetChild(0).Read("LabelLvInfo"));
    }

    [Fact]
    public void What_a_finished_ship_has_left_over_is_counted()
    {
        // Index 2 is Guns, the part on offer. At the top level no next step needs it, so the label
        // names just the 4 owned and the bar stays empty.
        OpenShop(static p => (p.dock.ships[Ship].level, p.dock.ships[Ship].modules) = (Rules.TopLevel(Ship), [0, 0, 4, 0]));
        Parts.GetChild(0).Shows("LabelLvInfo Owned: 4 | ProgressProp 0");
        // Whose ships need nothing more is offered nothing.
        Both(static p => p.daily.modules.Clear());
        // Leaving the tab and coming back has the shop drawn from the changed account.
        Press("BtnShip");
        Press("BtnShop");
        Assert.Equal((false, true), (game.Hand.Sees("MenuShopProp(Clone)"), game.Hand.Sees("MenuShopChest(Clone)")));
    }

    [Fact]
    public void A_refused_purchase_changes_nothing_and_can_be_tried_again()
    {
        OpenShop();
        Refuse("buyModule", "buyChest");
        // The whole account as text, so that a change to any field that is dumped shows up, and
        // not only one to the money.
        var before = JSON.Dump(Me);
        TapPart();
        Tap(Purchase + "ItemBuyProp/BtnMore", 2);
        // The window still offers its button, so the purchase can be tried again.
        Assert.NotNull(Find(Purchase + "ItemBuyProp/BtnMore"));
        Tap(Purchase + "BtnClose");
        Tap("shop3/BtnChest");
        Tap(Purchase + "ItemBuyChest/BtnChest", 2);
        Assert.Equal(before, JSON.Dump(Me));
        Assert.Equal((1, 1), (Asked("buyModule"), Asked("buyChest")));
        Assert.Equal((null, false), (Find(Reveal), OpenChestPop.isOpen));
    }

    [Fact]
    public void A_new_day_takes_away_what_is_no_longer_sold_and_nothing_else()
    {
        OpenShop();
        // Yesterday's traces: the free chest is taken and 3 are left of shop2. Both have to be
        // gone once the day turns.
        Both(static p => (p.daily.pack.free, p.daily.chestLimit["shop2"]) = (false, 3));
        Tap("BtnShip");
        Tap("BtnShop");
        TapPart();
        // One day in seconds, on the server's clock.
        Harbour.World.ClockOffset += 86400;
        (Me.daily.refreshTs, Me.gold) = (0, 0);
        // The client's own day has run out too, with its refresh time at 0, and its gold is gone.
        // The press must therefore end in the new day, which closes the window, and not in the
        // question for missing money.
        Tap(Purchase + "ItemBuyProp/BtnMore", 0);
        game.Reach(() => Find("PopShopPurchase(Clone)") == null, 10);
        Assert.Null(Find(Shortfall));
        // The first offer is compared with the account's new list, since what the new day sells
        // isn't known beforehand.
        Assert.Equal(BasePanel.ShipName(Me.daily.modules[0].shipId), Parts.GetChild(0).Child<Label>("BtnProp/LabelShipName").Key);
        Assert.Equal((true, "20/20"), (game.Hand.Sees("ItemFC(Clone)"), Read("shop2", "LabelNum")));
        // Today's stays open.
        TapPart(3);
        Assert.NotNull(Find("PopShopPurchase(Clone)"));
    }

    [Fact]
    public void The_day_s_offer_is_paid_in_what_stands_on_its_key()
    {
        OpenTab("vip", "BtnShip", static p => (p.gold, p.gem, p.daily.pack.free) = (100_000, 100_000, false));
        // One chest is paid in gold and two in diamonds, so a key that ignores its currency fails
        // in one case or the other.
        foreach (var (key, currency) in new[] { ("chest7", "gold_icon"), ("chest8", "gem_icon"), ("chest9", "gem_icon") })
        {
            // The second entry of the pack names the chest on offer; the free one counts as taken,
            // so that the offer stands in its place.
            Both(p => p.daily.pack.content[1] = key);
            Tap("BtnShop");
            var (price, before) = (GameDB.gameBase.SHOP.CHEST[key][Me.arena], Owned);
            Shows("ItemShopOC(Clone)", $"LabelPrice {price:#,0} | SpriteGem {currency}");
            Tap("ItemShopOC(Clone)/BtnOffer/BtnBuy");
            Shows(Purchase + "ItemBuyChest/BtnChest", $"LabelPrice {price:#,0} | SpritePrice {currency}");
            Tap(Purchase + "ItemBuyChest/BtnChest", 2);
            // The price comes off the one currency and the other stays. SeeChest then gets what
            // was owned after paying but before the chest's content.
            before = currency == "gold_icon" ? before with { Gold = before.Gold - price } : before with { Gems = before.Gems - price };
            SeeChest(before);
            // Only diamonds are compared outright, as a chest brings gold of its own.
            Assert.Equal(before.Gems, Me.gem);
            Tap("BtnShip");
        }
    }

    [Fact]
    public void Others_lead_to_a_section_of_the_shop()
    {
        // Begins on another tab, so the order to go to a section has to open the shop as well.
        OpenTab("veteran", "BtnGlory");
        Root.ForwardShopItem(4);
        game.Play(3);
        var list = Shop.scrollItem;
        Assert.InRange(list.Position, 300, list.Range);
        Root.ForwardShopItem(5);
        game.Reach(() => list.Position == 0, 5);
        Root.ForwardShopItem(3);
        game.Play(1);
        // The order is used up (-1) once the list stands at its section.
        Assert.Equal((0, -1), (list.Position, News.Shop.hasOrder));
        // What is for sale can be pulled along, and isn't bought by that.
        game.Hand.Drag("shop4/BtnChest", new(0, 200));
        // A pull of 200 need move the list by only a little more than 150, and no purchase window
        // may have opened under the finger.
        Assert.Equal((true, null), (list.Position > 150, Find("PopShopPurchase(Clone)")));
    }

    [Fact]
    public void Escape_while_a_purchase_is_on_its_way_loses_nothing_of_it()
    {
        OpenShop();
        var gems = Me.gem;
        Tap("shop4/BtnChest");
        // Pressed through the hand directly, so that Escape follows before any time is played and
        // the answer can arrive.
        game.Hand.Tap(Purchase + "ItemBuyChest/BtnChest");
        game.Hand.Strike(Key.Escape);
        game.Play(2);
        Assert.NotNull(Find(Reveal));
        Assert.True(Me.gem < gems);
        Assert.Equal(Me.gem, Counted.Gems);
    }

    [Fact]
    public void The_shop_says_what_is_sold_how_much_of_it_is_left_and_until_when()
    {
        BeginInMay();
        OpenTab("vip", "BtnShip", static p =>
        {
            // 11155 seconds are 3 hours, 5 minutes and 55 seconds. All three sections show "3h
            // 5m", and the 55 seconds are room for the time played until then.
            p.daily.refreshTs = GameTime.getTime() + 11155;
            p.daily.modules =
            [
                new() { shipId = Petrel, index = 2, baseCount = 14, count = 14 },
                new() { shipId = Curlew, index = 0, baseCount = 9, count = 0 },
                new() { shipId = Halcyon, index = 1, baseCount = 3, count = 3 },
            ];
            (p.dock.ships[Petrel].modules[2], p.dock.ships[Curlew].modules[0], p.dock.ships[Halcyon].modules[1]) = (5, 3, 0);
            // What this part needs it has had.
            p.dock.ships[Curlew].active[0] = true;
            // 3, 0 and 1 left give the three forms below: "3/20", "Out of stock" and "1/20".
            p.daily.chestLimit = new() { ["shop2"] = 3, ["shop3"] = 0, ["shop4"] = 1 };
            // The first of these parts costs what it always does, the last one less.
            var prices = GameDB.gameBase.SHOP.MODULE;
            (prices[0].old_price, prices[3].old_price) = (prices[0].price, prices[3].price + 100);
        });
        // The first tab was the ships', so the shop is drawn only now, from the account and the
        // prices set above.
        Tap("BtnShop");
        new[] { "Free", "Prop", "Chest" }.Select(section => game.Hand.Find($"MenuShop{section}(Clone)").Transform).Shows("""
            SpriteName/LabelTitle | LabelDesc                | LabelTime
            Free gift             | Next in:                 | 3h 5m
            Parts                 | New parts will appear in | 3h 5m
            Chests                | Stock will be full in    | 3h 5m
            """);
        var (shop, league, need) = (GameDB.gameBase.SHOP, $"chest_arena_{Me.arena}", Rules.NextStep(Petrel, Me.dock.ships[Petrel].level)!.count);
        var parts = Rows("MenuShopProp(Clone)/GridItem");
        // Only the first part has a need to show: 5 owned of the next step's count. The part
        // already built in shows its bare 3 and a full bar.
        parts.Shows($"""
            LabelShipName | LabelPropName | SpriteProp     | LabelNum | LabelLvInfo | ProgressProp
            PETREL        | Torpedo tubes | ship_PETREL_2  | x14      | 5/{need}    | {5f / need:0.##}
            CURLEW        | Hull plating  | ship_CURLEW_0  | x9       | 3           | 1
            HALCYON       | Main guns     | ship_HALCYON_1 | x3       | 0           | 0
            """);
        // An old price equal to the new one is no sale, so the first row has a plain price. The
        // last is 100 cheaper for each of its 3 parts and shows both sums, 300 apart. A sold-out
        // row shows no price.
        parts.Shows($"""
            TablePrice/LabelPrice       | LabelSale                      | LabelOld                           | LabelSold
            {14 * shop.MODULE[0].price} | -                              | -                                  |
            -                           | -                              | -                                  | Sold out
            -                           | {3 * shop.MODULE[3].price:#,0} | {3 * shop.MODULE[3].old_price:#,0} |
            """);
        Rows("MenuShopChest(Clone)/GridItem").Shows($"""
            LabelName     | SpriteChest | SpriteArena | LabelNum | LabelSL      | TablePrice/LabelPrice
            Silver Chest  | s_chest_2   | {league}    | 3/20     |              | {shop.CHEST["shop2"][Me.arena]}
            Golden Chest  | s_chest_3   | {league}    |          | Out of stock | {shop.CHEST["shop3"][Me.arena]}
            Captain Chest | s_chest_4   | {league}    | 1/20     |              | {shop.CHEST["shop4"][Me.arena]}
            """);
        Tap("shop3/BtnChest", 0.3f);
        Assert.Equal((null, "Out of stock"), (Find("PopShopPurchase(Clone)"), Warning));
    }

    [Fact]
    public void A_chest_says_of_each_kind_of_parts_how_many_it_holds_or_how_likely_they_are()
    {
        OpenTab("vip", "BtnShop", static p => p.daily.chestLimit = new() { ["shop4"] = 1 });
        Tap("shop4/BtnChest");
        var held = GameDB.gameBase.CHEST.REWARD[4][Me.arena];
        Shows("PopShopPurchase(Clone)", $"LabelChest Captain Chest | LabelPartsNum x{held.count}");
        for (var quality = 1; quality <= 4; quality++)
        {
            // From 1 upwards the value is a number of parts, below 1 a likelihood: 2 reads "x2"
            // with no percentage, 0.25 reads "25%" with no number. Both casts cut off and don't
            // round.
            var chance = held.param[quality];
            var (count, percent) = chance >= 1 ? ($"x{(int)chance}", "-") : ("-", $"{(int)(chance * 100)}%");
            Shows("PopShopPurchase(Clone)", $"TableContain/Q{quality}/LabelPartsNum {count} | TableProbability/Q{quality}/LabelPartsNum {percent}");
        }
    }

    [Fact]
    public void The_free_chest_makes_room_for_an_offer_and_that_is_there_once()
    {
        BeginInMay();
        OpenTab("vip", "BtnShop", static p => p.gem = 100_000);
        var before = Owned;
        Tap("ItemFC(Clone)/SpriteBg/BtnOpen", 2);
        SeeChest(before);
        // Read only after the free chest is gone, because the offer takes its place then.
        var (key, price) = (Me.daily.pack.content[1], Number("ItemShopOC(Clone)/BtnOffer/BtnBuy/TablePrice/LabelPrice"));
        Shows("MenuShopFree(Clone)", $"""
            SpriteName/LabelTitle Special offer | LabelName Ocean Chest | SpriteChest s_chest_8 | SpriteGem gem_icon
            BtnBuy/TablePrice/LabelPrice {GameDB.gameBase.SHOP.CHEST[key][Me.arena]}
            """);
        Tap("ItemShopOC(Clone)/BtnOffer/BtnBuy");
        // Taken again, since the free chest has changed what is owned.
        before = Owned;
        Tap("PopShopPurchase(Clone)/SpriteBg/ItemBuyChest/BtnChest", 2);
        SeeChest(before);
        Assert.Equal(before.Gems - price, Me.gem);
        Shows("MenuShopFree(Clone)", "SpriteName/LabelTitle Special offer | LabelName Sold out");
    }
}
