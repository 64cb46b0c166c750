using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Shop;

// What stands on the shelves.
public sealed partial class ShopPanel
{
    static readonly Color pressed = new(0.5f, 0.5f, 0.5f);

    void DrawParts()
    {
        var offers = Owner.daily.modules;
        // Whose ships need nothing more is offered nothing.
        listMenu[ShopMenu.Parts]!.Object.Active = offers.Count > 0;
        var cards = Goods(ShopMenu.Parts, "ItemShopProp", offers.Count);
        for (var i = 0; i < cards.Count; i++) DrawPart(cards[i].Child<EventTrigger>("BtnProp"), i);
    }

    void DrawPart(EventTrigger card, int row)
    {
        var offer = Owner.daily.modules[row];
        var (ship, part) = (offer.shipId, offer.index);
        card.Object.Get<Sprite>()!.SpriteName = "shop_part_bg_" + Digits(ShipQuality(ship));
        card.Child<Label>("LabelShipName").SetText(ShipName(ship));
        card.Child<Label>("LabelPropName").SetText(ShipPropName(ship, part));
        card.Child<Label>("LabelNum").Text = "x" + Digits(offer.baseCount);
        ShowUpgradeStatus(card.Child<Transform>("ItemProp"), ship, part);
        card.Child<PartDisc>("ItemProp/SpritePropBg").Show(ship, part);
        var isSold = offer.count <= 0;
        card.Child<SceneObject>("SpriteSold").Active = isSold;
        if (isSold)
        {
            card.Child<Label>("LabelSold").SetText("Sold Out");
            card.Child<SceneObject>("TablePrice").Active = card.Child<SceneObject>("LabelSale").Active = false;
        }
        else
        {
            card.Child<Label>("LabelSold").Text = "";
            ShowPrice(card.Transform, PropPrice(ship, part, offer.count), PropOldPrice(ship, part, offer.count));
        }
        BtnBindScrollItemEvent(card, DISABLE_GRAY_COLOR, () =>
        {
            if (ShipPropReachLimit(ship, part, false)) ShowLabelWarn("Reach limit");
            else if (offer.count <= 0) ShowLabelWarn("Sold Out");
            else OpenPurchase(true)?.ShowItemProp(masterControl, ship, part, offer.count, PropPrice(ship, part, offer.count), DrawParts, row);
        });
    }

    void DrawChests()
    {
        var keys = Shop.buyChest.Keys.Where(static key => key.Contains("shop", StringComparison.Ordinal)).Reverse().ToList();
        var cards = Goods(ShopMenu.Chests, "ItemShopChest", keys.Count);
        for (var i = 0; i < cards.Count; i++)
        {
            cards[i].Object.Name = keys[i];
            DrawChest(cards[i].Child<EventTrigger>("BtnChest"), keys[i]);
        }
    }

    void DrawChest(EventTrigger card, string key)
    {
        var quality = Rules.ChestQuality(key);
        var (stock, price) = (Owner.daily.chestLimit.GetValueOrDefault(key), ChestPrice(key));
        card.Child<Label>("LabelName").SetText(ChestName(quality));
        card.Child<Sprite>("SpriteChest").SpriteName = ChestImg(quality);
        SetChestArenaImg(card.Child<Transform>("SpriteChest/SpriteArena"), Owner.arena, quality);
        card.Child<Label>("TablePrice/LabelPrice").Text = AutoAddComma(price);
        card.Child<Table>("TablePrice").Reposition();
        card.Child<Label>("SpriteSB/LabelStock").SetText(stock != 0 ? "Stock" : "");
        card.Child<Label>("SpriteSB/LabelNum").Text = stock != 0 ? $"{Digits(stock)}/{Digits(Rules.ChestStock)}" : "";
        card.Child<Label>("SpriteSB/LabelSL").SetText(stock != 0 ? "" : "Low Stocks");
        card.Child<Table>("SpriteSB").Reposition();
        BtnBindScrollItemEvent(card, pressed, () =>
        {
            if (stock == 0) ShowLabelWarn("Low Stocks");
            else OpenPurchase(true)?.ShowItemChest(masterControl, key, quality, price, Currency.Gems, DrawDay);
        });
    }

    void DrawGold()
    {
        var cards = Goods(ShopMenu.Gold, "ItemShopGold", Shop.buyGold.Count);
        for (var i = 0; i < cards.Count; i++)
        {
            var (row, offer, card) = (i, Shop.buyGold[i], cards[i].Child<EventTrigger>("BtnGold"));
            card.Child<Label>("LabelName").SetText(offer.name);
            card.Child<Picture>("SpriteGold").Path = "art/Chests#" + GemOrGoldImg(i, Currency.Gold);
            card.Child<Label>("LabelNum").Text = AutoAddComma(offer.gold);
            card.Child<Label>("LabelOriginal").Text = offer.gold != offer.original ? $"[s]{AutoAddComma(offer.original)}[/s]" : "";
            ShopPurchasePop.ShowValue(card.Child<Transform>("SpriteValue"), offer);
            card.Child<Label>("TablePrice/LabelPrice").Text = AutoAddComma(offer.gem);
            var price = card.Child<Table>("TablePrice");
            price.Reposition();
            // The badge takes the left of the foot.
            if (offer.gold != offer.original) price.Transform.LocalPosition += new Vector3(36, 0, 0);
            BtnBindScrollItemEvent(card, pressed, Buy);

            void Buy() => OpenPurchase(false)?.ShowItemGold(masterControl, row, card.Transform.Position, null);
        }
    }

    void DrawTokens()
    {
        var cards = Goods(ShopMenu.Tokens, "ItemShopTT", Math.Min(Shop.buyTT.Count, Owner.clientConfig.enableTradeStar));
        for (var i = 0; i < cards.Count; i++)
        {
            var (row, offer, card) = (i, Shop.buyTT[i], cards[i].Child<EventTrigger>("BtnTT"));
            card.Object.Get<Sprite>()!.SpriteName = "shop_part_bg_" + Digits(i);
            card.Child<Label>("LabelName").SetText(offer.name);
            card.Child<Sprite>("SpriteTT").SpriteName = "s_tt_" + Digits(i);
            card.Child<Label>("LabelNum").Text = AutoAddComma(offer.count);
            ShowPrice(card.Transform, offer.price, offer.old_price);
            BtnBindScrollItemEvent(card, pressed, Buy);

            void Buy() => OpenPurchase(false)?.ShowItemTT(masterControl, row, card.Transform.Position, null);
        }
    }
}
