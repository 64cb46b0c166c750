using System.Numerics;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using Tessarn.Shared.Tables;

namespace Tessarn.Tests.Rooms.Sim;

/// <summary>A small battle without a server: ships on open water or on a map, and the records that move them.</summary>
sealed class Sea : IDisposable
{
    readonly BattleContext.Visit visit;
    public readonly BattleContext Context = new();
    public readonly RemoteWorld World;

    /// <param name="ships">Ids of the table, the own ship first; every other one is an enemy.</param>
    public Sea(bool replay = false, int map = -1, params int[] ships)
    {
        visit = Context.Enter();
        if (map >= 0) Context.LoadMap(ShipDB.GetMapInfo(map)!);
        var players = ships.Select(static (ship, i) => Player((uint)i + 1, ship)).ToList();
        World = replay ? new ReplayWorld(players, 1000) : new RemoteWorld(players, 1000);
        for (var i = 0; i < ships.Length; i++) Activate((uint)i + 1, new(i * 60, 0));
        World.Init(0, 0);
    }

    public PhysicsShipObj this[uint id] => World.GetShipById(id)!;

    public static PB_TN_SC_PlayerInfo Player(uint id, int ship) => new()
    {
        player_id = id,
        prepare_info = new() { is_you = id == 1, team = id % 2 == 1 ? TEAM_TYPE.TEAM_1 : TEAM_TYPE.TEAM_2 },
        static_info = new()
        {
            user_data = new() { nickname = "Captain " + id },
            ship_data = new() { ship_id = (uint)ship, hp = 10000, speed = ShipDB.GetBaseProById(ship)?.speed ?? 0, repair = 100, torpedo_speed = 18, oxygen = 20 },
            crew_data = new(),
        },
    };

    public void Activate(uint id, Vector2 at, float angle = 0, uint drop = 0)
    {
        World.Add(new PB_TN_SC_PlayerInfo
        {
            player_id = id, frame = (uint)Math.Max(World.frame, 0), status = PLAYER_STATUS_TYPE.ACTIVE_PLAYER_STATUS,
            dynamic_info = new() { drop_hp = drop, exp = 100, ms = new() { x = at.X, y = at.Y, ang = angle } },
        });
        World.HandlePlayerStates(0, true);
    }

    /// <summary>One step of the server's frame, in which every ship gets the same gear and rudder.</summary>
    public void Step(int gear = 0, int turn = 0, int times = 1)
    {
        for (; times > 0; times--)
        {
            var bundle = new PB_TN_Actions();
            foreach (var ship in World.ships)
            {
                var action = new PB_TN_Action();
                action.usercmds.Add(new() { pid = ship.id, mode = USERCMD_MODE.USERCMD_MODE_1, forward = gear, turn = turn });
                bundle.actions.Add(action);
            }
            World.AddPlayerAction(World.frame, bundle);
            World.UpdateRemote(0.1f);
        }
    }

    public void Dispose() => visit.Dispose();
}
