using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Notes;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Spare;

/// <summary>Shows the newest map that the player's league has opened.</summary>
public sealed class UnlockMapPop : BasePop
{
    public EventTrigger btnDisable = null!, btnOk = null!;
    public Label labelTitle = null!, labelMap = null!, labelDesc = null!;
    public Picture textureMap = null!;

    public override void Show(MasterControl mc)
    {
        SetMasterControl(mc, OverTab);
        labelTitle.SetText("Map unlocks: ");
        // Few leagues open a map of their own.
        var newest = ShipOutsideDB.shipOutside!.arenaInfo.Take(Owner.arena + 1).Last(static league => league.unlockMap >= 0);
        if (ShipDB.GetMapInfo(newest.unlockMap) is { } map) SetMapInfo(map);
        WidgetBindHideSelf(btnDisable, Object);
        BtnBindChangeEvent(btnOk, Object.Destroy);
        PopAnimation();
    }

    void SetMapInfo(MapInfo map)
    {
        labelMap.SetText(map.name);
        labelDesc.SetText(map.mode + " Mode");
        textureMap.Path = ResourceLoader.loadMiniMapTexture(map.minimap) ?? "";
        textureMap.Size = map.SizeOn(textureMap.Width);
    }
}

/// <summary>Leagues that the last battle has brought or cost, until the top bar has shown them.</summary>
public sealed class ArenaPop : BasePop
{
    public static ref int arenaUp => ref News.League.arenaUp;
}
