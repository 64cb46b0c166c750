using Tessarn.Game.Battle.Session;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;

namespace Tessarn.Game.Lobby.Match;

/// <summary>The scene between the lobby and the sea: first the ships are chosen, then a poster shows who meets whom while the battle loads.</summary>
public sealed class ChooseShip : Component, IShipChoice
{
    const string Selection = "SelectShip";

    /// <summary>The camera that shows the chosen ship.</summary>
    public SceneObject showcase = null!;

    protected override void Wake() => ShowShipSelect();

    void ShowShipSelect()
    {
        AudioTools.Instance.PlayOE("MatchChooseShip");
        if (ResourceLoader.CreateAndInitObject("RerodeviPrefab/PanelSelectShip", Transform) is { } panel) panel.Name = Selection;
    }

    public void ShowBattleInfoPop(ResultTable players, string scene)
    {
        Transform.Find(Selection)?.Object.Destroy();
        AudioTools.Instance.PlayOE("BattleStart");
        // The poster hides the sea, and the machine has a battle to load.
        After(BattleInfoPop.ClashTime, () => showcase.Active = false);
        var poster = ResourceLoader.CreateAndInitObject("RerodeviPrefab/PopBattleInfo", Transform)?.Get<BattleInfoPop>();
        poster?.Show(players.Self, players.Enemy, LoadBattleScene, scene);
    }

    /// <summary>The battle's first frames show the poster's last picture.</summary>
    void LoadBattleScene() => GameCore.Instance.ScreenShoot();
}
