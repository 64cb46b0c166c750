using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Shared.Sim;

/// <summary>The room before the battle: who plays, with which ships, on which map. Later messages change its records in place.</summary>
public sealed class ReadyGameData
{
    /// <summary>The room of the battle that this thread is in.</summary>
    public static ReadyGameData Instance => BattleContext.Current.Room;

    public List<PB_TN_SC_PlayerInfo> playerInfos { get; private set; } = [];
    /// <summary>Null until the server has told it.</summary>
    public PB_TN_SC_PrepareGameInfo? gameInfo { get; private set; }
    public TEAM_TYPE myTeam { get; private set; }
    /// <summary>Seconds to choose a ship in.</summary>
    public float chooseShipTime { get; private set; }
    /// <summary>The own number in this battle.</summary>
    public uint playerId { get; private set; }

    public void Init() => (playerInfos, gameInfo) = ([], null);

    /// <summary>Told twice, a player only gets the ship that was chosen.</summary>
    public void AddPlayerInfo(PB_TN_SC_PlayerInfo info)
    {
        if (GetPlayerInfoById(info.player_id) is { } known)
        {
            known.static_info = info.static_info;
            return;
        }
        playerInfos.Add(info);
        if (info.prepare_info is { is_you: true } self) (playerId, myTeam) = (info.player_id, self.team);
    }

    public void UpdatePlayerInfo(PB_TN_PlayerShipSelect select)
    {
        if (GetPlayerInfoById(select.player_id)?.prepare_info is not { } player) return;
        player.ship_select = select;
        if (select.ship_data is { } chosen && player.ship_datas.Find(s => s.ship_id == chosen.ship_id) is { } ship) ship.deck_idx = chosen.deck_idx;
    }

    /// <summary>True the first time in this room.</summary>
    public bool SetPrePareGameInfo(PB_TN_SC_PrepareGameInfo info)
    {
        var isFirst = gameInfo == null;
        gameInfo = info;
        chooseShipTime = info.prepare_frames / 10f;
        return isFirst;
    }

    /// <summary>A replay is seen by the player whom it was recorded for: the first one told.</summary>
    public void SetPrePareGameInfoForReplay(PB_TN_SC_PrepareGameInfo info)
    {
        gameInfo = info;
        foreach (var player in playerInfos) player.prepare_info!.is_you = player == playerInfos[0];
        if (playerInfos is [var first, ..]) (playerId, myTeam) = (first.player_id, first.prepare_info!.team);
    }

    public int GetTeamRealPlayerCnt(TEAM_TYPE team) => playerInfos.Count(p => p.prepare_info!.team == team && p.prepare_info.type == PLAYER_TYPE.IS_PLAYER);
    public PB_TN_SC_PlayerInfo? GetPlayerInfoById(uint id) => playerInfos.Find(p => p.player_id == id);
    public List<PB_TN_SC_PlayerInfo> GetSelfPlayerList() => playerInfos.FindAll(p => p.prepare_info!.team == myTeam);
    public List<PB_TN_SC_PlayerInfo> GetEmyPlayerList() => playerInfos.FindAll(p => p.prepare_info!.team != myTeam);
}
