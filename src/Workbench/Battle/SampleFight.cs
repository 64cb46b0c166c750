using Tessarn.Harbour.Battle;
using Tessarn.Harbour.Battle.Robots;
using Tessarn.Shared.Account;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Tables;

namespace Tessarn.Workbench.Battle;

/// <summary>A battle as the servers have it, without a game: one captain among robots.</summary>
static class SampleFight
{
    public static Fight On(MapInfo map)
    {
        var mode = (GAME_MODE)Wishes.ModeOf(map);
        var captain = new BattleCaptain(
            Id: "me", Team: 1, Choose: false, Name: "Me", Region: "SE", ClanName: "", Trophies: 0, Level: 3, Arena: 1, IsVip: false, Wins: 10,
            CurrentShip: 2, Ships: [new(ShipId: 2, Level: 3, Deck: 0, Active: [])], Decks: []);
        var order = new BattleOrder("sample", BattleKind.Normal, (int)mode, map.id, captain.Arena, [captain]);
        var fight = new Fight(Roster.Fill(order, mode, new(1)), map, mode, 1);
        Roster.Man(fight, order, mode);
        fight.Begin();
        return fight;
    }
}
