/*
 * Shows the parts that others have given or sold to the player, counting them up giver by giver.
 * Show hands one of the owner's notice lists to Open, which settles on one part, fills in the
 * window and starts the CountUp coroutine. CountUp moves now and add, the shared state, and has
 * ShowCount draw them after each step. The two sealed classes choose the list, the speed of the
 * count and, for trades, the price line; their Destroyed clears the list they showed.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Chat;

/// <summary>Tells which parts have come since the last visit, and from whom.</summary>
public abstract class PartReceiptPop : BasePop
{
    public EventTrigger btnDisable = null!, btnClose = null!;
    public Transform widgetDrag = null!, itemProp = null!;
    public Grid gridReceive = null!;
    public Label labelName = null!, labelDesc = null!;
    /// <summary>Parts that the player has, and those that have come, as far as they are counted.</summary>
    protected int now, add;
    protected int s_index, p_index;

    /// <summary>
    /// The list must not be empty, as its last notice chooses the ship and part; notices about
    /// other parts are left out. With 20 parts owned and notices of 5 and 3 for that part, now
    /// starts at 12 and add at 0.
    /// </summary>
    protected void Open(MasterControl mc, List<DonateNotice> notices)
    {
        SetMasterControl(mc, OverTab);
        BindWaysOut(btnClose, btnDisable);
        labelName.SetText("Parts Received!");
        labelDesc.SetText("From:");
        (s_index, p_index) = (notices[^1].shipId, notices[^1].moduleIdx);
        var from = notices.FindAll(notice => notice.shipId == s_index && notice.moduleIdx == p_index);
        // Some may have been used since.
        now = Math.Max(0, ShipPropNum(s_index, p_index) - from.Sum(static notice => notice.count));
        var quality = Digits(ShipQuality(s_index));
        itemProp.Object.Get<Sprite>()!.SpriteName = "open_prop_bg_" + quality;
        itemProp.Child<Sprite>("SpritePropBg").SpriteName = "shop_part_bg_circle_" + quality;
        itemProp.Child<Sprite>("SpriteProp").SpriteName = ShipPropImg(s_index, p_index);
        itemProp.Child<Label>("LabelShipName").SetText(ShipName(s_index));
        itemProp.Child<Label>("LabelPropName").SetText(ShipPropName(s_index, p_index));
        ShowCount();
        PopAnimation();
        // Stays off until CountUp is through with its last giver.
        widgetDrag.Object.Active = false;
        Run(CountUp(from));
    }

    protected virtual void ShowCount()
    {
        itemProp.Child<Label>("LabelNum").Text = "x" + Digits(add);
        ShowUpgradeStatus(itemProp, s_index, p_index, now);
    }

    /// <summary>How many seconds the parts of one giver are counted.</summary>
    protected abstract float CountTime(DonateNotice notice);

    IEnumerator<Wait> CountUp(List<DonateNotice> notices)
    {
        yield return Wait.Seconds(0.3f);
        foreach (var notice in notices)
        {
            if (ResourceLoader.CreateAndInitObject("RerodeviPrefab/ItemReceive", gridReceive.Transform) is { } row)
            {
                row.Transform.Child<Label>("LabelNum").Text = Digits(notice.count) + "x";
                row.Transform.Child<Label>("LabelName").Text = TextTool.Instance.Filter(notice.fromName, out _);
            }
            gridReceive.Reposition();
            yield return Wait.Seconds(0.1f);
            // Shares are reckoned from the values before this giver, so that cut-off fractions
            // don't add up from frame to frame.
            var before = (now, add);
            foreach (var share in Clock.Through(CountTime(notice)))
            {
                // Of 7 parts, a share of 0.5 counts 3; all 7 are there only when the share reaches
                // 1.
                var counted = (int)(notice.count * share);
                (now, add) = (before.now + counted, before.add + counted);
                ShowCount();
                yield return Wait.NextFrame;
            }
        }
        widgetDrag.Object.Active = true;
    }
}

public sealed class ReceivePop : PartReceiptPop
{
    public override void Show(MasterControl mc) => Open(mc, Owner.donateNotices);
    /// <summary>
    /// Thirty parts a second: 45 parts take 1.5 seconds.
    /// </summary>
    protected override float CountTime(DonateNotice notice) => notice.count / 30f;
    protected override void Destroyed() => Owner.ClearDonateNotices();
}

/// <summary>Parts that were paid for: it also tells the price.</summary>
public sealed class ReceiveTradePop : PartReceiptPop
{
    public Transform itemTrade = null!;

    public override void Show(MasterControl mc) => Open(mc, Owner.tradeNotices);
    protected override float CountTime(DonateNotice notice) => 0;
    protected override void Destroyed() => Owner.ClearTradeNotices();

    /// <summary>
    /// Open calls this before the count begins, so the price starts from an add of 0 and grows with
    /// it: 4 parts at an expense of 5 give 20.
    /// </summary>
    protected override void ShowCount()
    {
        base.ShowCount();
        var quality = ShipQuality(s_index);
        itemTrade.Child<Sprite>("SpriteIcon").SpriteName = "s_tt_" + Digits(quality);
        itemTrade.Child<Label>("LabelNum").Text = "-" + Digits(add * ShipOutsideDB.shipOutside!.tradeInfo[quality].expense);
    }
}
