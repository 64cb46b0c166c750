/*
 * Measures two costs of a ten-ship battle: a server tick against a fixed share of time, and a step
 * of the player's world against its physics alone. All is an iterator that builds the second world
 * when that benchmark is asked for, and keeps the battle context entered until the caller moves
 * on. A benchmark therefore has to be run before the next one is fetched. Play and StepAlone work
 * in turn on the same world, each starting from where the other left the ships.
 */
using Tessarn.Harbour;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using Tessarn.Shared.Tables;
using Tessarn.Workbench.Battle;

namespace Tessarn.Workbench.Measure;

static class BattleBenchmarks
{
    const int Ticks = 1000, Map = 1;
    /// <summary>A core that carries a hundred battles has this long for a tick of each.</summary>
    const double Share = 0.1 / 100;

    public static IEnumerable<Benchmark> All()
    {
        Tables.Load();
        // The yardstick is a constant, not a measurement: 0.1 s over a hundred battles is 1 ms,
        // and the limit of 1 allows no more than that.
        yield return new("a tick of a ten-ship battle with all its robots", "its share of a core that carries a hundred", 1,
            Fight,
            static () => Share);

        using var visit = new BattleContext().Enter();
        var (world, commands) = AtSea();
        yield return new("a step of the player's world, both clocks", "the bare physics step of that world", 4,
            () => Play(world, commands),
            () => StepAlone(world));
    }

    /// <summary>A battle's busy first minutes.</summary>
    static double Fight()
    {
        // Each round gets a new fight, built before the watch starts, so setting it up does not
        // count.
        var fight = SampleFight.On(ShipDB.GetMapInfo(Map)!);
        return Benchmark.Each(Ticks, () => fight.Step());
    }

    static (RemoteWorld, PB_TN_Actions) AtSea()
    {
        BattleContext.Current.LoadMap(ShipDB.GetMapInfo(Map)!);
        var commands = new PB_TN_Actions();
        var players = new List<PB_TN_SC_PlayerInfo>();
        // Odd ids go to team 1 and even ids to team 2, five ships a side; player 1 is the one at
        // this screen.
        for (var i = 1u; i <= 10; i++)
        {
            players.Add(new()
            {
                player_id = i,
                prepare_info = new() { is_you = i == 1, team = i % 2 == 1 ? TEAM_TYPE.TEAM_1 : TEAM_TYPE.TEAM_2 },
                static_info = new() { user_data = new(), crew_data = new(), ship_data = new() { ship_id = i, hp = 50000, speed = 9, repair = 300 } },
            });
            var action = new PB_TN_Action();
            action.usercmds.Add(new() { pid = i, mode = USERCMD_MODE.USERCMD_MODE_1, forward = 5, turn = 3 });
            commands.actions.Add(action);
        }
        var world = new RemoteWorld(players, int.MaxValue);
        // Sets the ships in a row 40 apart: id 1 at x = -180, id 10 at x = 180.
        foreach (var ship in world.ships) ship.Active(new() { ms = new() { x = ship.id * 40 - 220, y = -380 } });
        world.sWorld.getUserCmd = static () => new() { mode = USERCMD_MODE.USERCMD_MODE_1, forward = 5, turn = 3 };
        world.Init(0, 0);
        return (world, commands);
    }

    static double Play(RemoteWorld world, PB_TN_Actions commands) => Benchmark.Each(Ticks, () =>
    {
        // The same commands are handed in again under the world's current frame.
        world.AddPlayerAction(world.frame, commands);
        world.Update(0.1f);
        // Nobody looks on, so nobody takes the poses out.
        foreach (var ship in world.ships) ship.shipPosQueue!.Clear();
    });

    /// <summary>The same ships under way, and nothing but the physics.</summary>
    static double StepAlone(RemoteWorld world) => Benchmark.Each(Ticks, () =>
    {
        foreach (var ship in world.ships)
        {
            // Speeds are set anew before every step, so the physics has moving bodies to work on
            // throughout the thousand steps.
            ship.box2d.SetLinearVelocity(ship.box2d.bodyForward * 8);
            ship.box2d.SetAngularVelocity(-0.3f);
        }
        XBox2D.b2dWorld.Step();
    });
}
