using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui;

/// <summary>A part of a ship on a disc of the ship's quality.</summary>
public sealed class PartDisc : Component
{
    public Sprite spriteProp = null!;

    public void Show(int ship, int part)
    {
        Object.Get<Sprite>()!.SpriteName = "shop_part_bg_circle_" + BasePanel.Digits(BasePanel.ShipQuality(ship));
        spriteProp.SpriteName = BasePanel.ShipPropImg(ship, part);
    }
}
