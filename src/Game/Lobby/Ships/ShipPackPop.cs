/*
 * Sells the parts of one ship's pack, with an entry for each child of gridOP. Show fills the
 * entries through RefreshCallback and starts CheckSoldOut. A touch goes through Buy and Pay to a
 * purchase popup, which is handed RefreshCallback to bring the entries up to date. CheckSoldOut
 * waits until nothing is on offer and that popup has gone, then fades this one out.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Ships;

/// <summary>Parts of one ship for gems, each once. When all are sold it goes by itself.</summary>
public sealed class ShipPackPop : BasePop
{
    public Sprite spriteBg = null!;
    public Transform gridOP = null!;
    public EventTrigger btnCancel = null!;
    public Label labelTitle = null!;
    int s_index;
    Action? callback;
    /// <summary>The purchase that was opened from here.</summary>
    SceneObject? itemBuyPart;

    Ship Ship => Owner.dock.ships[s_index];
    /// <summary>
    /// Chosen by the ship's quality, so ships of equal quality share price and count.
    /// </summary>
    ShipPack Pack => ShipOutsideDB.shipOutside!.shop.buyOffer.shipPack[ShipQuality(s_index)];

    public void Show(MasterControl mc, int shipIndex, Action? cb)
    {
        SetMasterControl(mc, OverTab);
        (s_index, callback) = (shipIndex, cb);
        labelTitle.SetText("Buy Parts");
        RefreshCallback();
        BtnBindChangeEvent(btnCancel, Object.Destroy);
        Run(CheckSoldOut());
    }

    public void RefreshCallback()
    {
        for (var part = 0; part < gridOP.ChildCount; part++)
            gridOP.GetChild(part).Object.Get<PackPart>()!.Show(s_index, part, Pack, Ship.CheckShipPartCanBuy(part));
        for (var part = 0; part < gridOP.ChildCount; part++)
        {
            // A copy for each turn of the loop. The handlers would otherwise share the loop's
            // variable and all ask for the part one past the last.
            var chosen = part;
            BtnBindScrollItemEvent(gridOP.GetChild(part).Object.Get<PackPart>()!.btnProp, DISABLE_GRAY_COLOR, () => Buy(chosen));
        }
    }

    void Buy(int part) => Pay(Currency.Gems, Pack.price, () =>
    {
        // Asked when Pay runs this action, not when the entry is drawn, so it goes by what the
        // player has at that moment.
        if (ShipPropReachLimit(s_index, part, false))
        {
            ShowLabelWarn("Reach limit");
            return;
        }
        var purchase = Open("PopShopPurchase");
        // Remembered so that CheckSoldOut does not close this popup under an open purchase. If
        // none opened it is null.
        itemBuyPart = purchase?.Object;
        ((IPartSale?)purchase)?.ShowItemProp(masterControl, s_index, part, Pack.count, Pack.price, RefreshCallback, -1);
    });

    IEnumerator<Wait> CheckSoldOut()
    {
        while (Ship.CheckShipHasPack() || itemBuyPart.IsAlive()) yield return Wait.NextFrame;
        // The popup is destroyed only when the fade has ended.
        TweenAlpha.Begin(spriteBg.Object, 1, 0, Easing.EaseOut).OnFinished = Object.Destroy;
    }

    /// <summary>
    /// Runs on both ways out, the cancel button and the fade, so the caller hears of either.
    /// </summary>
    protected override void Destroyed() => callback?.Invoke();
}

/// <summary>One part of the pack: what it is, how many come, and for how much.</summary>
public sealed class PackPart : Component
{
    public Sprite spriteBg = null!;
    public PartDisc disc = null!;
    public EventTrigger btnProp = null!;
    public Label labelShipName = null!, labelPropName = null!, labelNum = null!, labelPrice = null!, labelOld = null!;
    public Table tablePrice = null!;

    public void Show(int ship, int part, ShipPack pack, bool isOnOffer)
    {
        spriteBg.SpriteName = "part_soship_" + BasePanel.Digits(part);
        // A part that is no longer on offer loses only its button; its name, count and price stay.
        btnProp.Object.Active = isOnOffer;
        labelShipName.SetText(BasePanel.ShipName(ship));
        labelPropName.SetText(BasePanel.ShipPropName(ship, part));
        btnProp.Object.Get<Sprite>()!.SpriteName = "shop_part_bg_rect_" + BasePanel.Digits(BasePanel.ShipQuality(ship));
        disc.Show(ship, part);
        labelNum.Text = "x" + BasePanel.Digits(pack.count);
        labelPrice.Text = BasePanel.AutoAddComma(pack.price);
        // At 80 against an old price of 100 the new price is coloured and the old one is struck
        // through beside it. At equal prices it is white and stands alone.
        var isCheaper = pack.price < pack.old_price;
        labelPrice.Color = isCheaper ? Color.Palette["self"] : Color.White;
        labelOld.Object.Active = isCheaper;
        labelOld.Text = $"[s]{BasePanel.AutoAddComma(pack.old_price)}[/s]";
        // Comes last, as the texts and the hidden old price change what has to be arranged.
        tablePrice.Reposition();
    }
}
