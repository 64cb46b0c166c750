using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Lobby.Ships;
using Tessarn.Game.Services;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;

namespace Tessarn.Workbench.Screens;

static partial class Open
{
    const int Ship = 9;

    public static void ContainerShip(MasterControl lobby) => Tab(lobby, MasterControl.SHIP_PANEL);
    /// <summary>A newcomer's first visit: he has one ship, and a hand shows him what to do with it.</summary>
    public static void ContainerShipFirst(MasterControl lobby)
    {
        Teach(lobby);
        ContainerShip(lobby);
    }

    /// <summary>The parts of a ship far down are complete.</summary>
    public static void ContainerShipReady(MasterControl lobby)
    {
        lobby.player!.dock.ships[OfLevel(lobby, 0)].modules = [99, 99, 99, 99];
        ContainerShip(lobby);
    }

    /// <summary>A ship at its top level, with more parts than it can use.</summary>
    public static void ContainerShipExcess(MasterControl lobby)
    {
        lobby.player!.dock.ships[Ship].modules = [8, 12, 0, 5];
        Tab(lobby, MasterControl.SHIP_PANEL, tab => tab.Object.AllBelow<ShipModule>().First().BuildShipAnimation(Ship));
    }

    public static void PopBuild(MasterControl lobby) => Make<BuildPop>(lobby).Show(lobby, OfLevel(lobby, 0), null);
    /// <summary>The parts of a ship of the rarest quality are complete.</summary>
    public static void PopBuildReady(MasterControl lobby)
    {
        var rarest = Enumerable.Range(0, ShipDB.LobbyShips).First(static ship => Rules.Quality(ship) == 4);
        var parts = Rules.NextStep(rarest, 0)!.count;
        (lobby.player!.dock.ships[rarest].level, lobby.player.dock.ships[rarest].modules) = (0, [parts, parts, parts, parts]);
        Make<BuildPop>(lobby, "PopBuild").Show(lobby, rarest, null);
    }
    public static void PopLevelPrompt(MasterControl lobby) => Make<LevelPromptPop>(lobby).Show(lobby);
    public static void PopPropUpgrade(MasterControl lobby) => Make<UpgradePop>(lobby).Show(lobby, OfLevel(lobby, 3), UpgradePop.Enhance, [0], null);
    public static void PopPropUpgradeFirst(MasterControl lobby)
    {
        Teach(lobby);
        Make<UpgradePop>(lobby, "PopPropUpgrade").Show(lobby, lobby.player!.dock.current, UpgradePop.Enhance, [0], null);
    }
    public static void PopShipPack(MasterControl lobby)
    {
        lobby.player!.dock.ships[Ship].pack = [true, true, true, true];
        Make<ShipPackPop>(lobby).Show(lobby, Ship, null);
    }
    public static void PopShipReset(MasterControl lobby) => Make<ShipResetPop>(lobby).Show(lobby, OfLevel(lobby, 3), static () => { });
    public static void ShipTradeModule(MasterControl lobby) =>
        Tab(lobby, MasterControl.SHIP_PANEL, static tab => tab.ForwardSelectMenu(ShipMenu.Tokens));

    /// <summary>Brings the player back to where parts are to be enhanced for the first time.</summary>
    static void Teach(MasterControl lobby)
    {
        var player = lobby.player!;
        HasHad(player, GameConfig.GUIDE_CHEST_OPEN);
        foreach (var ship in player.dock.ships) (ship.level, ship.active, ship.modules) = (0, [false, false, false, false], [0, 0, 0, 0]);
        player.dock.current = ShipDB.pros.FindIndex(static ship => ship is { quality: 0, ship_type: ShipDB.DESTROYER });
        var first = player.dock.ships[player.dock.current];
        (first.level, first.modules) = (1, [9, 0, 0, 0]);
    }

    static int OfLevel(MasterControl lobby, int level)
    {
        lobby.player!.dock.ships[Ship].level = level;
        return Ship;
    }
}
