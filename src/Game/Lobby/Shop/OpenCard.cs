using Tessarn.Engine.Widgets;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Shop;

/// <summary>One thing that a chest held.</summary>
public abstract class OpenCard : Component
{
    public Sprite frame = null!;
    public Label labelNum = null!;

    public abstract void Show(OpenInfo info);
}

public sealed class MoneyCard : OpenCard
{
    public Sprite spriteGold = null!;
    public Label labelName = null!;

    public override void Show(OpenInfo info)
    {
        Object.Active = true;
        var isGold = info.index == OpenInfo.Gold;
        frame.SpriteName = isGold ? "open_gold_bg" : "open_diamond_bg";
        spriteGold.SpriteName = isGold ? "chest_open_gold" : "chest_open_gem";
        labelName.SetText(FontDB.SHOP_TITLE[isGold ? ShopMenu.Gold : ShopMenu.Diamonds]);
        labelNum.Text = "+" + BasePanel.AutoAddComma(info.count);
    }
}

public sealed class PartCard : OpenCard
{
    public PartDisc spritePropBg = null!;
    public Label labelShipName = null!, labelPropName = null!;

    public override void Show(OpenInfo info)
    {
        Object.Active = true;
        frame.SpriteName = "open_prop_bg_" + BasePanel.Digits(BasePanel.ShipQuality(info.Ship));
        spritePropBg.Show(info.Ship, info.Part);
        labelShipName.SetText(BasePanel.ShipName(info.Ship));
        labelPropName.SetText(BasePanel.ShipPropName(info.Ship, info.Part));
        labelNum.Text = "x" + BasePanel.Digits(info.count);
    }
}
