using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Ships;

/// <summary>Tells once how ships rise from level to level.</summary>
public sealed class LevelPromptPop : BasePop
{
    public EventTrigger btnDisable = null!, btnConfrim = null!;
    public Label labelTitle = null!, labelDesc = null!;
    public Transform gridLevel = null!;

    public override void Show(MasterControl mc)
    {
        SetMasterControl(mc, OverTab);
        labelTitle.SetText("TIPS_NEW_SHIP_LEVELS");
        labelDesc.SetText("TIPS_SIMPLFIELD_SHIP_LEVELS");
        for (var quality = 0; quality < gridLevel.ChildCount; quality++)
        {
            var row = gridLevel.GetChild(quality);
            row.Child<Label>("LabelShipName").SetText("{0} ship", TextTool.Instance.LanguageForUI(FontDB.SHIP_QUALITY[quality]));
            var stars = row.Child<Transform>("ItemStar");
            var ship = ShipDB.pros.FindIndex(p => p.quality == quality);
            row.Child<Sprite>("SpriteFirst").SpriteName = ShipLvImage(ship, 1);
            row.Child<Sprite>("SpriteTop").SpriteName = ShipLvImage(ship, Rules.TopLevel(ship));
            for (var star = 0; star < stars.ChildCount; star++) stars.GetChild(star).Object.Active = star <= quality;
        }
        WidgetBindHideSelf(btnDisable, Object);
        BtnBindChangeEvent(btnConfrim, Object.Destroy);
        PopAnimation();
    }
}
