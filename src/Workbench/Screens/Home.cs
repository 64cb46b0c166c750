/*
 * Shows the battle and hall tabs, the golden chest in its states, and the battle record. The tabs
 * go through Tab and the chest windows through Make, while single record rows stand alone. Chest
 * and guide states are made by changing the player before the window opens, and the records are
 * invented here from two sides of five captains.
 */
using Tessarn.Game.Lobby.Home;
using Tessarn.Game.Lobby.Root;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;

namespace Tessarn.Workbench.Screens;

static partial class Open
{
    public static void ContainerBattle(MasterControl lobby) => Tab(lobby, MasterControl.BATTLE_PANEL);
    /// <summary>The hand shows where the first chest is opened.</summary>
    public static void ContainerBattleFirst(MasterControl lobby)
    {
        // Must come before the tab is opened, so that the tab finds the guide state set here.
        HasHad(lobby.player!, GameConfig.GUIDE_CHEST_UNLOCK);
        ContainerBattle(lobby);
    }
    /// <summary>A season's reward has come by itself.</summary>
    public static void ContainerBattleNews(MasterControl lobby)
    {
        ContainerBattle(lobby);
        // Set only after the tab is open, and then told through the top bar, so the reward arrives
        // as news on a running screen.
        lobby.player!.lateReward = 200;
        lobby.topInfo!.TellLateReward();
    }
    public static void ContainerHall(MasterControl lobby) => Tab(lobby, MasterControl.HALL_PANEL);
    public static void PopGoldenChest(MasterControl lobby) => Make<GoldenChestPop>(lobby).ShowUnlock(lobby, 1, static () => { }, static () => { });
    public static void PopGoldenChestLocked(MasterControl lobby) =>
        Make<GoldenChestPop>(lobby, "PopGoldenChest").ShowLock(lobby, 2, static () => { });
    public static void PopGoldenChestWaiting(MasterControl lobby)
    {
        var chest = lobby.player!.bonus.chests[1];
        // A copy with the same quality and arena but the present time. The window shows a chest
        // that has just begun to wait, and the player's own chest keeps its time.
        var waiting = new Chest { quality = chest.quality, arena = chest.arena, ts = GameTime.getTime() };
        Make<GoldenChestPop>(lobby, "PopGoldenChest").ShowWait(lobby, 1, waiting, static () => { }, static () => { });
    }
    /// <summary>A beginner's first chest takes a few seconds.</summary>
    public static void PopGoldenChestFirst(MasterControl lobby)
    {
        HasHad(lobby.player!);
        // Unlike PopGoldenChestWaiting, this replaces the player's second chest itself, so player
        // and window share one object.
        var chest = lobby.player!.bonus.chests[1] = new() { ts = GameTime.getTime() };
        Make<GoldenChestPop>(lobby, "PopGoldenChest").ShowWait(lobby, 1, chest, static () => { }, static () => { });
    }
    public static void PopLimit(MasterControl lobby) => lobby.ShowLimit(true, null);
    public static void PopBattleRecord(MasterControl lobby) => lobby.topInfo!.ShowBattleRecord();
    public static void ItemRecord(MasterControl lobby) => Alone<RecordBox>(lobby).Show(Recorded, false, static () => { });
    public static void ItemRecordWatched(MasterControl lobby) => Alone<RecordBox>(lobby, "ItemRecord").Show(Recorded, true, static () => { });

    /// <summary>
    /// Built anew at each reading, so the battle always lies 5000 before the present time. The
    /// first side has won.
    /// </summary>
    static Replay Recorded => new()
    {
        battleId = "1", winner = 1, timestamp = GameTime.getTime() - 5000, map = 3, gameMode = 3,
        team1 = Side("Night Watch", "SE", 0), team2 = Side("Iron Tide", "US", 7),
    };

    /// <summary>
    /// Ship numbers go up in threes from the given start: 0, 3, 6, 9, 12 for one side and 7, 10,
    /// 13, 16, 19 for the other. The remainder keeps them below LobbyShips.
    /// </summary>
    static ReplayTeam Side(string clan, string region, int ship) => new()
    {
        name = clan, region = region,
        players =
        [
            .. Enumerable.Range(0, 5).Select(i => new ReplayPlayer
            {
                name = "Captain " + i, region = region, shipId = (ship + i * 3) % ShipDB.LobbyShips, shipLevel = 3, partsLvl = [1, 0, 1, 0],
            }),
        ],
    };
}
