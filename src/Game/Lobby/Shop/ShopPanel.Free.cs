using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;

namespace Tessarn.Game.Lobby.Shop;

// The first place: a free chest a day, and once that is opened a special offer.
public sealed partial class ShopPanel
{
    /// <summary>Background, then the letters' colours from top to bottom, by the chest's quality.</summary>
    static (string Ground, Color Top, Color Bottom) OfferLook(int quality) => quality switch
    {
        7 => ("shop_bg_threestar", Color.FromRgb(0xE79FE7), Color.FromRgb(0x9D60A3)),
        8 => ("shop_bg_fourstar", Color.FromRgb(0xEBD0A2), Color.FromRgb(0xB09A73)),
        9 => ("shop_bg_fivestar", Color.FromRgb(0xFF8989), Color.FromRgb(0xC45858)),
        _ => ("shop_bg_common", Color.FromRgb(0xBAEEFF), Color.FromRgb(0x3CA0BA)),
    };

    void DrawFree()
    {
        var pack = Owner.daily.pack;
        if (pack.free) DrawFreeChest();
        else if (pack.content.Count > 0) DrawOffer(pack.content.ElementAtOrDefault(1) ?? "");
    }

    Transform Replace(int title, string ground, string sign, string template)
    {
        var section = listMenu[ShopMenu.Free]!;
        section.Show(title, "");
        section.Transform.Child<Sprite>("SpriteName/Head").SpriteName = ground;
        section.spriteNB.SpriteName = sign;
        section.Clear();
        return masterControl.Create(template, section.gridItem)!.Transform;
    }

    void DrawFreeChest()
    {
        var banner = Replace(ShopMenu.Free, "shop_daily_bg", "shop_namedaily_bg", "ItemFC").Child<EventTrigger>("SpriteBg");
        banner.Child<Label>("LabelName").SetText("Free Chest");
        banner.Child<Label>("BtnOpen/LabelOpen").SetText("OPEN");
        SetChestArenaImg(banner.Child<Transform>("SpriteChest/SpriteArena"), Owner.arena, 0);
        BtnBindScrollItemEvent(banner, banner.Child<Transform>("SpriteSelect"), OpenFree, "ChestOpen");
        BtnBindChangeEvent(banner.Child<EventTrigger>("BtnOpen"), OpenFree, "ChestOpen");
    }

    void OpenFree() => masterControl.OpenChest(Rules.FreeChest, opened: () =>
    {
        if (!this.IsAlive()) return;
        DrawFree();
        masterControl.bottomMenu?.RefreshTip(Lobby.Root.MasterControl.SHOP_PANEL);
    });

    void DrawOffer(string key)
    {
        if (!key.Contains("chest", StringComparison.Ordinal) || Owner.extData.CheckOfferHasBuy(key))
        {
            Replace(ShopMenu.Offer, "shop_offer_bg", "shop_nameoffer_bg", "ItemSO").Child<Label>("SpriteBg/LabelName").SetText("Sold Out");
            return;
        }
        var quality = Rules.ChestQuality(key);
        var card = Replace(ShopMenu.Offer, "shop_offer_bg", "shop_nameoffer_bg", "ItemShopOC").Child<EventTrigger>("BtnOffer");
        var (ground, top, bottom) = OfferLook(quality);
        card.Object.Get<Picture>()!.Path = "art/large/Fleet#" + ground;
        var name = card.Child<Label>("LabelName");
        name.SetText(ChestName(quality));
        (name.GradientTop, name.GradientBottom) = (top, bottom);
        card.Child<Label>("SpriteRate/LabelNum").Text = "X2";
        card.Child<Label>("SpriteRate/LabelRate").SetText("VALUE");
        card.Child<Sprite>("SpriteChest").SpriteName = ChestImg(quality);
        SetChestArenaImg(card.Child<Transform>("SpriteChest/SpriteArena"), Owner.arena, quality);
        var (price, currency) = (ChestPrice(key), quality == Rules.GoldChest ? Currency.Gold : Currency.Gems);
        card.Child<Label>("BtnBuy/TablePrice/LabelPrice").Text = AutoAddComma(price);
        card.Child<Sprite>("BtnBuy/TablePrice/SpriteGem").SpriteName = GemOrGoldIcon(currency);
        card.Child<Table>("BtnBuy/TablePrice").Reposition();
        BtnBindScrollItemEvent(card, card.Child<Transform>("SpriteSelect"), Buy);
        BtnBindChangeEvent(card.Child<EventTrigger>("BtnBuy"), Buy);

        void Buy() => OpenPurchase(true)?.ShowItemChest(masterControl, key, quality, price, currency, DrawDay);
    }
}
