using Tessarn.Game.Services;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Session;

/// <summary>One player's row of a battle: as it was when the row was made, with the ship to ask for what goes on changing.</summary>
public sealed class ResultData(PhysicsShipObj ship, long winMvp, long lossMvp, PB_TN_SC_PlayerScore? pScore, GAME_MODE mode, string map)
{
    public readonly PhysicsShipObj pShip = ship;
    public readonly PB_TN_SC_PlayerScore? pScore = pScore;
    public readonly GAME_MODE mode = mode;
    public readonly string map = map;
    public readonly TEAM_TYPE team = ship.team;
    public readonly bool isMvp = ship.id == winMvp || ship.id == lossMvp;
    /// <summary>The player whose battle it is, not his side.</summary>
    public bool isSelf { get; init; }
    public readonly string name = ship.property.nickName, country = ship.property.country, legion = ship.property.legion;
    public readonly string type = ship.property.basePro.ship_type, shipName = ship.property.basePro.name;
    public readonly int shipId = ship.property.shipId, shipLv = ship.property.shipLv, captionLevel = ship.GetCaptainLevel();
    public readonly int killNum = ship.killCount, deadNum = ship.deadCount;
    /// <summary>Assists.</summary>
    public readonly int score = ship.assistCount;
    public readonly bool disconnect = ship.disconnect;

    /// <summary>Who liked this player, and whom this player liked.</summary>
    public readonly List<uint> byLikes = [], toLikes = [];
    /// <summary>On the own row: those whose like has not been told yet.</summary>
    public readonly HashSet<uint> untoldLikes = [];

    public uint GetId() => pShip.id;
    public float GetMvpScore() => pScore?.mvp_score ?? 0;

    public ModeTexts Texts => ModeTexts.Of(mode, team);
    public string GetTeamDesc() => Texts.Task;

    public void AddToLike(uint id)
    {
        if (!toLikes.Contains(id)) toLikes.Add(id);
    }

    public void AddByLike(uint id)
    {
        if (byLikes.Contains(id)) return;
        byLikes.Add(id);
        if (isSelf) untoldLikes.Add(id);
    }
}
