using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Notes;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Shop;

// Parts of one ship. The window stays open after the purchase: the player watches them arrive.
public sealed partial class ShopPurchasePop
{
    const float FlightTime = 0.3f, Beat = 0.05f;

    public Table tableProp = null!;
    public EventTrigger btnMore = null!, btnGem = null!;
    public int w_s_index, w_p_index, w_left;

    Transform Info => itemBuyProp.Transform.Child<Transform>("ItemPropInfo");
    int Held => ShipPropNum(w_s_index, w_p_index);

    /// <param name="offer">The shop's row, which is paid in gold; −1 for a part of the ship's pack, which is paid in gems.</param>
    public void ShowItemProp(MasterControl mc, int s_index, int p_index, int count, int price, Action? after, int offer)
    {
        Begin(mc, itemBuyProp, after);
        (w_s_index, w_p_index, w_left) = (s_index, p_index, count);
        var (form, quality) = (itemBuyProp.Transform, Digits(ShipQuality(s_index)));
        form.Child<Label>("LabelPart").SetText(FontDB.SHOP_TITLE[ShopMenu.Parts]);
        form.Child<Label>("LabelSold").Text = "";
        Info.Object.Get<Sprite>()!.SpriteName = "shop_part_bg_" + quality;
        form.Child<Sprite>("Ground").SpriteName = "shop_part_bg_rect_" + quality;
        Info.Child<Label>("LabelShipName").SetText(ShipName(s_index));
        Info.Child<Label>("LabelPropName").SetText(ShipPropName(s_index, p_index));
        Info.Child<PartDisc>("ItemProp/SpritePropBg").Show(s_index, p_index);
        for (var i = 0; i < tableProp.Transform.ChildCount; i++)
        {
            var icon = tableProp.Transform.GetChild(i);
            icon.Object.Active = i < count;
            icon.Object.Get<Sprite>()!.SpriteName = "shop_part_bg_rect_" + quality;
            icon.Child<PartDisc>("SpritePB").Show(s_index, p_index);
        }
        tableProp.Reposition();
        var isPack = offer < 0;
        (btnMore.Object.Active, btnGem.Object.Active) = (!isPack, isPack);
        if (isPack) BindPrice(btnGem, price, Currency.Gems, () => RerodeviIO.BuyShipMsg(Bought, Owner.id, s_index, p_index));
        else BindPrice(btnMore, price, Currency.Gold, () => RerodeviIO.BuyModuleMsg(Bought, Owner.id, offer, count));
        RefreshPropData(Held, count);
        Run(CheckRefreshParts());
    }

    void Bought(BuyModuleRes reply)
    {
        if (!reply.success) return;
        var (gold, gem) = (Owner.gold, Owner.gem);
        Owner.UpdateModuleInfo(reply);
        TalkingDataReport.Instance.PlayerBuyPropRecord(Owner.id, Owner.name, gold, gem, Owner.gold, Owner.gem,
            gold - Owner.gold, w_s_index, w_p_index, w_left, TalkingDataReport.BUY_SUCCESS);
        if (!this.IsAlive()) return;
        btnMore.Object.Active = btnGem.Object.Active = false;
        itemBuyProp.Transform.Child<Label>("LabelSold").SetText("Sold Out");
        masterControl.RefreshNowPanelGemOrGold();
        callback?.Invoke();
        Restart(ModuleAnimation(), nameof(ModuleAnimation));
    }

    void RefreshPropData(int now, int left)
    {
        itemBuyProp.Transform.Child<Label>("LabelSurplus").Text = "x" + Digits(left);
        ShowUpgradeStatus(Info.Child<Transform>("ItemProp"), w_s_index, w_p_index, now);
    }

    /// <summary>The parts leave one after the other for the ship; count and bar follow. Their pictures come back grey.</summary>
    IEnumerator<Wait> ModuleAnimation()
    {
        AudioTools.Instance.PlayOE(OpenChestPop.e_list[ShipQuality(w_s_index)]);
        var icons = tableProp.Transform.Children.Where(static icon => icon.Object.Active).ToList();
        // With more parts than pictures each picture stands for several.
        var (now, step, left) = (Held - w_left, Math.Max(1, w_left / icons.Count), w_left);
        var goal = tableProp.Transform.ToLocal(Info.Child<Transform>("ItemProp").Position);
        for (var i = icons.Count - 1; i >= 0; i--)
        {
            TweenPosition.Begin(icons[i].Object, FlightTime, goal, Easing.EaseIn);
            TweenAlpha.Begin(icons[i].Object, FlightTime, 0, Easing.EaseIn);
            yield return Wait.Seconds(Beat);
            (now, left) = (now + step, i == 0 ? 0 : left - step);
            RefreshPropData(now, left);
            yield return Wait.Seconds(Beat);
        }
        RefreshPropData(Held, 0);
        yield return Wait.Seconds(FlightTime);
        foreach (var icon in icons)
        {
            icon.Object.Get<Sprite>()!.Alpha = 1;
            DisableSprite(icon, false);
        }
        tableProp.Reposition();
    }

    /// <summary>Clan mates may send parts meanwhile.</summary>
    IEnumerator<Wait> CheckRefreshParts()
    {
        for (; ; )
        {
            if (News.Shop.toRefresh)
            {
                News.Shop.toRefresh = false;
                ShowUpgradeStatus(Info.Child<Transform>("ItemProp"), w_s_index, w_p_index);
            }
            yield return Wait.NextFrame;
        }
    }
}
