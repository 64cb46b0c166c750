using System.Numerics;
using System.Text.Json;
using Tessarn.Harbour;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Tessarn.Shared.Tables.Spare;
using Xunit;

namespace Tessarn.Tests.Rooms.Base;

public class TableTests
{
    [Fact]
    public void A_mount_gets_its_arcs_from_pairs_unless_it_turns_all_round()
    {
        var gun = new CannonProperty { type = "cannon", pos = [1, 2, 3], muzzle_pos = [0, 0.5f, 2], rotate = [180, 140], range = [0, 45, 180, 30] };
        gun.Init();
        Assert.Equal([new Vector2(0, 45), new Vector2(180, 30)], gun.ranges);
        Assert.Equal((180f, 140f, new Vector3(1, 2, 3)), (gun.default_ang, gun.limit_rot, gun.gunPos));
        gun.type = "air_gun";
        gun.Init();
        Assert.Equal((0f, 180f, new Vector2(0, 180)), (gun.default_ang, gun.limit_rot, gun.ranges.Single()));
    }

    [Fact]
    public void A_battle_may_change_its_copy_of_a_ship()
    {
        var whole = new JsonSerializerOptions { IncludeFields = true };
        foreach (var row in ShipDB.pros)
            Assert.Equal(JsonSerializer.Serialize(row, whole), JsonSerializer.Serialize(ShipDB.GetBaseProById(row.ship_id), whole));
        var ship = ShipDB.GetBaseProById(2)!;
        ship.guns[0].coolDown = 99;
        ship.weapon.passive.Clear();
        Assert.NotEqual(99, ShipDB.GetBaseProById(2)!.guns[0].coolDown);
        Assert.NotEmpty(ShipDB.pros[2].weapon.passive);
        Assert.Null(ShipDB.GetBaseProById(99));
    }

    [Fact]
    public void The_lobby_sees_the_ships_of_its_captains_and_each_arena_with_a_map_it_opens()
    {
        var (lobby, open) = (Tables.Lobby, GameDB.gameBase.ARENA.UNLOCK_MAPS);
        var own = ShipDB.LobbyShips;
        Assert.Equal((own, own, own), (lobby.shipsBase.Count, lobby.allSD.Count, lobby.qualityOrderIds.Count));
        for (var i = 1; i < open.Count; i++)
        {
            var opened = open[i].Except(open[i - 1]).ToList();
            Assert.Contains(lobby.arenaInfo[i].unlockMap, opened.Count == 0 ? [-1] : opened);
        }
        Assert.Equal([0, .. GameDB.gameBase.ARENA.ARENA_LEVEL], lobby.arenaInfo.Select(static a => a.arena));
        var levels = GameDB.gameBase.PLAYER_LEVEL;
        Assert.Equal((levels[0], levels[2] - levels[1], 0), (lobby.GetViewCrewExp(0), lobby.GetViewCrewExp(2), lobby.GetViewCrewExp(levels.Count)));
    }

    /// <summary>A chest shows its dearest card last.</summary>
    [Fact]
    public void One_card_is_worth_at_least_ten_of_the_next_common_kind() =>
        Assert.All(GameConfig.CARD_VALUES.Zip(GameConfig.CARD_VALUES.Skip(1)), static kinds => Assert.True(kinds.Second >= 10 * kinds.First, $"{kinds}"));

    [Fact]
    public void Crew_bonuses_count_double_and_losses_not_at_all()
    {
        var sums = new List<int>(new int[10]);
        new ArchivesProp { gun_reload = 3, speed = -1 }.AddUpProp(sums);
        new ArchivesProp { gun_reload = 2, repair = 1 }.AddUpProp(sums);
        Assert.Equal([10, 0, 0, 0, 0, 0, 0, 0, 2, 0], sums);
    }
}
