/*
 * Lists the player's ships with their parts and reports the one that is chosen. Each subclass has
 * a Show that calls Choose with a test for the quality; Choose builds a row for each ship that
 * passes, and ShowShip fills its cells. A press leads to Take, which tells the action and destroys
 * the popup. The trade popup first counts tokens, because its test reads the list filled by that.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Chat;

/// <summary>Lets the player choose the part to ask the clan for.</summary>
public abstract class PartChoicePop : BasePop
{
    public EventTrigger btnHide = null!, btnClose = null!;
    public Label labelTitle = null!, labelWarn = null!;
    public Grid gridSR = null!;
    public Transform itemEmpty = null!;
    Action<int, int>? action;

    protected static ShipOutside Tables => ShipOutsideDB.shipOutside!;

    /// <param name="ac">Hears the ship and its part.</param>
    protected void Choose(Action<int, int>? ac, MasterControl mc, Predicate<int> hasQuality)
    {
        SetMasterControl(mc, OverTab);
        action = ac;
        labelTitle.SetText("Select a Part to Request");
        labelWarn.SetText("TRADE_REQUIRED");
        BindWaysOut(btnClose, btnHide);
        // Ships at level 0 are left out, as are those whose quality fails the test. The rows keep
        // the order of qualityOrderIds.
        foreach (var ship in Tables.qualityOrderIds.Where(ship => ShipLv(ship) > 0 && hasQuality(ShipQuality(ship))))
            if (ResourceLoader.CreateAndInitObject("RerodeviPrefab/ItemRequest", gridSR.Transform) is { } row) ShowShip(row.Transform, ship);
        gridSR.Reposition();
        // Counts what is in the grid after the loop, so the notice also appears when no row could
        // be made. The grid has to start without children.
        itemEmpty.Object.Active = gridSR.Transform.ChildCount == 0;
        PopAnimation();
    }

    void ShowShip(Transform row, int ship)
    {
        var quality = Digits(ShipQuality(ship));
        row.Child<Label>("LabelShipName").SetText(ShipName(ship));
        row.Child<Sprite>("ItemType/SpriteType").SpriteName = ShipTypeImg(ship);
        row.Child<Sprite>("SpriteLv").SpriteName = ShipLvImage(ship);
        row.Child<Sprite>("SpritePlace").SpriteName = "ship_place_" + quality;
        row.Child<Sprite>("SpriteShip").SpriteName = ShipImg(ship);
        var parts = row.Child<Transform>("GridProp");
        for (var p = 0; p < Owner.dock.ships[ship].modules.Count; p++)
        {
            // Cells are found by position, so the row needs at least as many as the ship has
            // modules. The copy of p is for the press later on: the loop's own variable would by
            // then stand at the count, 4 for a ship with four modules.
            var (cell, part) = (parts.GetChild(p), p);
            var back = cell.Child<Sprite>("SpriteBB");
            back.SpriteName = "shop_part_bg_rect_" + quality;
            cell.Child<Label>("LabelPropName").SetText(ShipPropName(ship, p));
            cell.Child<Sprite>("SpriteBB/SpriteProp").SpriteName = ShipPropImg(ship, p);
            cell.Child<Sprite>("SpriteBB/SpritePropBg").SpriteName = "shop_part_bg_circle_" + quality;
            ShowUpgradeStatus(back.Transform, ship, p);
            var isFull = ShipPropReachLimit(ship, p, false);
            cell.Child<Transform>("Full").Object.Active = isFull;
            if (isFull) cell.Child<Sprite>("SpriteBB/SpriteFore").Color = Color.Palette["ice"];
            // A full part loses its plus but keeps its key, so that a press can explain why it is
            // refused.
            cell.Child<Transform>("BtnChoose/Plus").Object.Active = !isFull;
            BtnBindScrollItemEvent(cell.Child<EventTrigger>("BtnChoose"), new Color(0.85f, 0.85f, 0.85f), () => Take(ship, part));
        }
    }

    void Take(int ship, int part)
    {
        // Asked again at the press, since full cells can be pressed too and the limit may have
        // been reached while the popup was open.
        if (ShipPropReachLimit(ship, part, false))
        {
            ShowLabelWarn("Reach limit");
            return;
        }
        action?.Invoke(ship, part);
        Object.Destroy();
    }
}

/// <summary>For a gift: members give only common parts.</summary>
public sealed class SelectRequestPop : PartChoicePop
{
    /// <summary>
    /// Lets qualities 0 and 1 through.
    /// </summary>
    public void Show(Action<int, int>? ac, MasterControl mc) => Choose(ac, mc, static quality => quality <= 1);
}

/// <summary>For a trade: parts of those qualities whose tokens suffice.</summary>
public sealed class SelectTradeReqPop : PartChoicePop
{
    public Transform layout = null!;
    /// <summary>
    /// Filled by ShowTokens and read by Choose, so the counters must be gone through first.
    /// </summary>
    readonly List<int> canSelectQuality = [];

    public void Show(Action<int, int>? ac, MasterControl mc)
    {
        // The smaller count wins: five kinds and four counters give four, and neither list is read
        // past its end.
        var kinds = Math.Min(Tables.shop.buyTT.Count, layout.ChildCount);
        for (var quality = 0; quality < kinds; quality++) ShowTokens(layout.GetChild(quality), quality);
        layout.Object.Get<Layout>()?.Reposition();
        Choose(ac, mc, canSelectQuality.Contains);
    }

    void ShowTokens(Transform counter, int quality)
    {
        // A quality that is not enabled is hidden, and the test below then keeps it from being
        // chosen even with enough tokens.
        counter.Object.Active = quality < Owner.clientConfig.enableTradeStar;
        var trade = Tables.tradeInfo[quality];
        var (owned, need) = (Owner.extData.trade_tokens.GetValueOrDefault(quality), trade.expense * trade.count);
        // With an expense of 2 and a count of 5 the need is 10: 10 tokens suffice, while 9 show as
        // 9/10 in the other colour and leave the quality out. A quality missing from trade_tokens
        // counts as 0.
        if (owned >= need && counter.Object.Active) canSelectQuality.Add(quality);
        counter.Child<Sprite>("SpriteIcon").SpriteName = "s_tt_" + Digits(quality);
        counter.Child<Label>("LabelValue").Text = $"{(owned < need ? "[FF9A94FF]" : "[F2F8FAFF]")}{Digits(owned)}[-]/{Digits(need)}";
    }
}
