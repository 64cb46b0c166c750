using System.Globalization;
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Shop;

/// <summary>
/// Where everything is bought that has a price in gold or gems:
/// parts, a chest, gold, trade tokens. One of its forms shows at a time.
/// </summary>
public sealed partial class ShopPurchasePop : BasePop, IPartSale
{
    const int LastUsualChest = 6;

    public EventTrigger btnDisable = null!, btnClose = null!;
    public SceneObject itemBuyProp = null!, itemBuyChest = null!, itemBuyGold = null!, itemBuyTT = null!;
    public int c_quality, c_price;
    Action? callback;

    void Begin(MasterControl mc, SceneObject form, Action? ac)
    {
        foreach (var one in new[] { itemBuyProp, itemBuyChest, itemBuyGold, itemBuyTT }) one.Active = one == form;
        SetMasterControl(mc, OverTab);
        callback = ac;
        BindWaysOut(btnClose, btnDisable);
        PopAnimation();
    }

    /// <summary>Writes the price on the button that spends it. Who lacks it is offered the way out, and nobody is asked.</summary>
    void BindPrice(EventTrigger button, int price, Currency currency, Action buy, string sound = ClickSound)
    {
        button.Child<Label>("TablePrice/LabelPrice").Text = AutoAddComma(price);
        button.Child<Table>("TablePrice").Reposition();
        BtnBindChangeEvent(button, () => Pay(currency, price, buy), sound);
    }

    public void ShowItemChest(MasterControl mc, string shopChestKey, int l_index, int p_price, Currency type, Action? ac)
    {
        Begin(mc, itemBuyChest, ac);
        (c_quality, c_price) = (l_index, p_price);
        var form = itemBuyChest.Transform;
        form.Child<Label>("LabelChest").SetText(ChestName(l_index));
        form.Child<Label>("LabelDesc").SetText("BUY_CHEST_WARNING");
        form.Child<Sprite>("Ground").Color = ChestPaint(l_index);
        form.Child<Sprite>("SpriteChest").SpriteName = ChestImg(l_index);
        SetChestArenaImg(form.Child<Transform>("SpriteChest/SpriteArena"), Owner.arena, l_index);
        form.Child<ChestContents>("TableDesc").Show(l_index, Owner.arena, false, 1);
        form.Child<Label>("TableDesc/SpriteFour/LabelProbability").SetText("PROBABILITY_PLUS");
        var button = form.Child<EventTrigger>("BtnChest");
        button.Child<Sprite>("TablePrice/SpritePrice").SpriteName = GemOrGoldIcon(type);
        BindPrice(button, p_price, type, () => RerodeviIO.BuyChestMsg(BuyChest, Owner.id, shopChestKey), "ChestOpen");
    }

    void BuyChest(BuyChestRes reply)
    {
        if (!reply.success) return;
        var (gold, gem, report, success) = (Owner.gold, Owner.gem, TalkingDataReport.Instance, TalkingDataReport.BUY_SUCCESS);
        var haul = Owner.UpdateBuyInfo(reply);
        if (c_quality > LastUsualChest)
            report.PlayerBuyGiftRecord(Owner.id, Owner.name, gold, gem, Owner.gold, Owner.gem,
                c_price, TalkingDataReport.PLAYER_GIFT_DS + Digits(c_quality), success);
        else report.PlayerBuyChestRecord(Owner.id, Owner.name, gem, Owner.gem, c_price, c_quality, ChestName(c_quality), success);
        if (!this.IsAlive()) return;
        callback?.Invoke();
        masterControl.OpenChestEffect(haul, masterControl.Transform, c_quality, TalkingDataReport.SHOP_CHEST, Owner.arena, c_price, false, "");
        Object.Destroy();
    }

    public void ShowItemGold(MasterControl mc, int l_index, Vector3 pos, Action? ac)
    {
        Begin(mc, itemBuyGold, ac);
        var (form, offer) = (itemBuyGold.Transform, ShipOutsideDB.shipOutside!.shop.buyGold[l_index]);
        form.Child<Label>("LabelGold").SetText(offer.name);
        form.Child<Label>("LabelGet").SetText("Buy {0}", TextTool.Instance.LanguageForUI(FontDB.SHOP_TITLE[ShopMenu.Gold]));
        form.Child<Label>("LabelNum").Text = "x" + AutoAddComma(offer.gold);
        form.Child<Picture>("SpriteGold").Path = "art/Chests#" + GemOrGoldImg(l_index, Currency.Gold);
        ShowValue(form.Child<Transform>("SpriteValue"), offer);
        BindPrice(form.Child<EventTrigger>("BtnGold"), offer.gem, Currency.Gems, () => RerodeviIO.ExchangeMsg(Exchanged, Owner.id, l_index));

        void Exchanged(ExchangeRes reply)
        {
            if (!reply.success) return;
            var (gold, gem) = (Owner.gold, Owner.gem);
            Owner.UpdateExchangeInfo(reply);
            TalkingDataReport.Instance.PlayerBuyGoldRecord(Owner.id, Owner.name, gold, gem, Owner.gold, Owner.gem,
                offer.gem, offer.name, TalkingDataReport.BUY_SUCCESS);
            Finish(static (bar, from) => bar.RefreshGold(from), pos);
        }
    }

    /// <summary>How many times as much one gets for the money.</summary>
    public static void ShowValue(Transform badge, ShopGoldInfo offer)
    {
        badge.Object.Active = offer.gold != offer.original;
        var times = MathF.Floor((float)offer.gold / offer.original * 10) / 10;
        badge.Child<Label>("LabelNum").Text = "x" + times.ToString(CultureInfo.InvariantCulture);
        badge.Child<Label>("LabelValue").SetText("VALUE");
    }

    public void ShowItemTT(MasterControl mc, int l_index, Vector3 pos, Action? ac)
    {
        Begin(mc, itemBuyTT, ac);
        var (form, offer) = (itemBuyTT.Transform, ShipOutsideDB.shipOutside!.shop.buyTT[l_index]);
        form.Child<Label>("LabelTT").SetText(offer.name);
        form.Child<Label>("LabelGet").SetText("Buy {0}", TextTool.Instance.LanguageForUI(FontDB.SHOP_TITLE[ShopMenu.Tokens]));
        form.Child<Label>("LabelNum").Text = "x" + AutoAddComma(offer.count);
        form.Child<Picture>("SpriteTT").Path = "art/Chests#s_tt_" + Digits(l_index);
        form.Child<Sprite>("SpriteGet").SpriteName = "s_tt_" + Digits(l_index);
        form.Child<Sprite>("Ground").SpriteName = "shop_part_bg_rect_" + Digits(l_index);
        BindPrice(form.Child<EventTrigger>("BtnTT"), offer.price, Currency.Gems, () => RerodeviIO.BuyTradeToken(Bought, Owner.id, l_index));

        void Bought(BuyTradeRes reply)
        {
            if (!reply.success) return;
            Owner.UpdateTradeInfo(reply);
            Finish((bar, from) => bar.RefreshTT(offer.count, l_index, from), pos);
        }
    }

    /// <summary>What was bought flies from the caller's button to where it is kept.</summary>
    void Finish(Action<TopInfo, List<Vector3>> fly, Vector3 from)
    {
        if (!this.IsAlive()) return;
        if (masterControl.topInfo is { } bar) fly(bar, [from]);
        callback?.Invoke();
        Object.Destroy();
    }
}
