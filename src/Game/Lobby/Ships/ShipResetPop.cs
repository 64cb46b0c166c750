using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Ships;

/// <summary>Asks before a ship is taken apart, and shows what comes back.</summary>
public sealed class ShipResetPop : BasePop
{
    public EventTrigger btnDisable = null!, btnConfirm = null!, btnCancel = null!;
    public Label labelTitle = null!, labelDesc = null!, labelGetName = null!;
    public ShipCard itemShip = null!;
    public Sprite spriteSide = null!;
    public Transform gridGet = null!;
    int s_index;
    Action callback = null!;

    public void Show(MasterControl mc, int shipIndex, Action cb)
    {
        SetMasterControl(mc, OverTab);
        (s_index, callback) = (shipIndex, cb);
        labelTitle.SetText("TESSARN_RESET");
        labelDesc.SetText("TESSARN_RESET_DESC");
        labelGetName.SetText("TESSARN_RESET_GET");
        var ship = Owner.dock.ships[s_index];
        itemShip.Show(s_index, ship.level, ship.active);
        spriteSide.SpriteName = "shop_part_bg_rect_" + Digits(ShipQuality(s_index));
        InitGridGet(ship);
        WidgetBindHideSelf(btnDisable, Object);
        BtnBindChangeEvent(btnCancel, Object.Destroy);
        BtnBindChangeEvent(btnConfirm, () => RerodeviIO.ResetShipMsg(ResetShip, Owner.id, s_index));
        PopAnimation();
    }

    /// <summary>A row for each part; the last one is for the gold.</summary>
    void InitGridGet(Ship ship)
    {
        var quality = Digits(ShipQuality(s_index));
        for (var part = 0; part < gridGet.ChildCount - 1; part++)
        {
            var row = gridGet.GetChild(part);
            row.Child<Label>("LabelShipName").SetText(ShipName(s_index));
            row.Child<Label>("LabelPropName").SetText(ShipPropName(s_index, part));
            row.Child<Sprite>("SpritePart").SpriteName = "shop_part_bg_rect_" + quality;
            row.Child<PartDisc>("Disc").Show(s_index, part);
            row.Child<Label>("LabelNum").Text = "x" + Digits(Rules.PartsBack(s_index, ship, part));
        }
        var gold = gridGet.GetChild(gridGet.ChildCount - 1);
        gold.Child<Label>("LabelName").SetText(FontDB.SHOP_TITLE[ShopMenu.Gold]);
        gold.Child<Label>("LabelNum").Text = "x" + AutoAddComma(Rules.GoldBack(s_index, ship));
    }

    void ResetShip(UpgradeShipRes reply)
    {
        if (!reply.success) return;
        Owner.UpdateShipInfo(reply);
        if (this.IsAlive()) callback();
        masterControl.topInfo?.RefreshGold();
        Object.Destroy();
    }
}
