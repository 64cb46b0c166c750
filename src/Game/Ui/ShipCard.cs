using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui;

/// <summary>A ship on its card: which it is and how strong. What can be done with it is for the screen to say.</summary>
public sealed class ShipCard : Component
{
    public Sprite spriteShip = null!, spriteType = null!, spriteLv = null!;
    public Transform itemStar = null!;
    public Label labelShipName = null!, labelCP = null!;

    public void Show(int ship, int level, List<bool> active)
    {
        Object.Get<Sprite>()!.SpriteName = BasePanel.ShipChooseBg(ship);
        spriteShip.SpriteName = BasePanel.ShipImg(ship);
        spriteType.SpriteName = BasePanel.ShipTypeImg(ship);
        spriteLv.SpriteName = BasePanel.ShipLvImage(ship, level);
        BasePanel.SetShipStar(ship, itemStar);
        labelShipName.SetText(BasePanel.ShipName(ship));
        labelCP.Text = BasePanel.Digits(BasePanel.GetCurrentShipPower(active, ship, level));
    }
}
