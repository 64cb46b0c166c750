using Tessarn.Engine.Scenes;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Match;
using Tessarn.Game.Lobby.Root;
using Tessarn.Harbour.Battle;
using Tessarn.Harbour.Battle.Robots;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Workbench.Screens;

static partial class Open
{
    const int Strait = 3, Squall = 8;

    public static void PopMatch(MasterControl lobby) => lobby.ShowMatchPop();

    public static void PanelSelectShip(MasterControl lobby)
    {
        EnterRoom(lobby.player!);
        lobby.Stage.LoadScene("ChooseShip");
    }

    public static void PopBattleInfo(MasterControl lobby)
    {
        PanelSelectShip(lobby);
        MainMono.Instance!.DelayInvoke(static () =>
        {
            var choice = Stage.Current.FindAny<ChooseShip>()!;
            choice.Transform.Find("SelectShip")!.Object.Destroy();
            ResourceLoader.CreateAndInitObject("RerodeviPrefab/PopBattleInfo", choice.Transform)!.Get<BattleInfoPop>()!
                .Show([.. Fleet(TEAM_TYPE.TEAM_1)], [.. Fleet(TEAM_TYPE.TEAM_2)], static () => { }, "NewOutside");
        }, Standing);
    }

    /// <summary>A room as the battle server tells of it: one mate is ready, one has chosen nothing yet.</summary>
    static void EnterRoom(Player player)
    {
        var ships = player.dock.ships.Select(static (ship, id) => new CaptainShip(id, ship.level, 0, [])).Where(static ship => ship.Level > 0);
        var decks = player.crew.decks.Select(static _ => new PB_TN_SC_CrewData { gun_reload = 9, speed = 36 });
        var captain = new BattleCaptain(
            player.id, Team: 1, Choose: true, player.name, player.region, player.clanName, Trophies: player.score, player.level, player.arena,
            IsVip: true, Wins: 10, CurrentShip: Squall, [.. ships], [.. decks]);
        var order = new BattleOrder("sample", BattleKind.Normal, (int)GAME_MODE.GM_Escort, Strait, player.arena, [captain]);
        var seats = Roster.Fill(order, GAME_MODE.GM_Escort, new(1));
        foreach (var seat in seats) (seat.HasConfirmed, seat.HasChosen, seat.Voice.speak) = (seat.Id is 3 or 5, seat.Id != 9, seat.Id == 5);
        var room = ReadyGameData.Instance;
        room.Init();
        foreach (var seat in seats) room.AddPlayerInfo(new() { player_id = seat.Id, prepare_info = seat.Introduce(seats[0]) });
        room.SetPrePareGameInfo(new() { mode = GAME_MODE.GM_Escort, map_id = Strait, prepare_frames = 240 });
    }
}
