using System.Numerics;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using Xunit;

namespace Tessarn.Tests.Rooms.Sim;

public class WorldTests
{
    const int Destroyer = 2;

    [Fact]
    public void Each_clock_moves_only_its_own_ships()
    {
        using var sea = new Sea(ships: [Destroyer, Destroyer]);
        var (own, other) = (sea[1], sea[2]);
        var sent = new List<PB_TN_UserCmd>();
        var poses = new List<int>();
        sea.World.sWorld.getUserCmd = static () => new() { mode = USERCMD_MODE.USERCMD_MODE_1, forward = 5 };
        sea.World.sWorld.sendCommand = (cmd, pose) => { sent.Add(cmd); if (pose != null) poses.Add(sent.Count); };

        sea.World.Update(3.05f);
        Assert.Equal((30, 0, 30), (sea.World.GetLocalFrame(), sea.World.frame, sent.Count));
        Assert.Equal([11, 21], poses);
        Assert.True(own.GetPos().Y > 10);
        Assert.Equal(new(60, 0), other.GetPos());
        Assert.Equal(30, sea.Context.RemoteStop);

        var was = own.GetPos();
        sea.Step(gear: 5, times: 10);
        Assert.Equal(was, own.GetPos());
        Assert.True(other.GetPos().Y > 1);
        Assert.True(own.GetLinearSpeed() > 5, "the own ship goes on as fast as before");

        var launched = new PB_TN_SC_Torpedo { id = 9, fire_player_id = 2, x = 150, line_vel_y = 10 };
        sea.World.Add(new PB_TN_SC_Torpedos { frame = (uint)sea.World.frame, torpedos = { launched } });
        sea.Step(gear: 5, times: 10);
        var (ship, torpedo) = (other.GetPos(), sea.World.torpedosObj.Single().GetPos());
        Assert.True(torpedo.Y > 5);
        sea.World.Update(1);
        Assert.Equal((ship, torpedo), (other.GetPos(), sea.World.torpedosObj.Single().GetPos()));
    }

    [Fact]
    public void Whatever_moves_is_shown_where_it_is_also_straight_ahead()
    {
        using var sea = new Sea(ships: [Destroyer, Destroyer]);
        sea.Context.Escorts = [.. Enumerable.Range(0, 100).Select(static i => new Vector2(-60, i))];
        sea.World.sWorld.getUserCmd = static () => new() { mode = USERCMD_MODE.USERCMD_MODE_1, forward = 5 };
        sea.World.Add(new PB_TN_SC_Payload { id = 100, state = PAYLOAD_STATE.PAYLOAD_STATE_TEAM1, payload_vel = 2, left_frames = 500 });
        sea.World.Add(new PB_TN_SC_Torpedos { torpedos = { new PB_TN_SC_Torpedo { id = 9, fire_player_id = 2, x = 150, line_vel_y = 10 } } });
        sea.Step(gear: 5, times: 10);
        sea.World.Update(1);
        Assert.All((BasePhysicsObject[])[sea[1], sea[2], sea.World.torpedosObj.Single(), sea.World.GetPayloadObj()!], static it =>
        {
            var shown = it.shipPosQueue!.LastOrDefault();
            Assert.Equal((it.GetPos(), it.GetRotation()), (new(shown.X, shown.Y), shown.Z));
            Assert.True(shown.Y > 1);
        });
    }

    /// <summary>Torpedoes and aircraft have records of their own.</summary>
    [Fact]
    public void The_shells_of_others_are_seen_barrel_after_barrel_whatever_gun_they_come_from()
    {
        using var sea = new Sea(ships: [Destroyer, Destroyer]);
        var seen = new List<(uint, GUN_TYPE, float)>();
        sea.World.addBullet = (shot, by, delay) => seen.Add((by.id, shot.type, delay));
        var command = new PB_TN_UserCmd { pid = 2, mode = USERCMD_MODE.USERCMD_MODE_1 };
        foreach (var type in (GUN_TYPE[])[GUN_TYPE.GUN_HE_CANNON, GUN_TYPE.GUN_SUB_GUN, GUN_TYPE.GUN_BURN_GUN, GUN_TYPE.GUN_TORPEDO, GUN_TYPE.GUN_PLANE])
            command.fire_cmds.Add(new() { type = type });
        sea.World.AddPlayerAction(0, new() { actions = { new PB_TN_Action { usercmds = { command } } } });
        sea.World.UpdateRemote(0.1f);
        Assert.Equal([(2, GUN_TYPE.GUN_HE_CANNON, 0), (2, GUN_TYPE.GUN_SUB_GUN, 0.1f), (2, GUN_TYPE.GUN_BURN_GUN, 0.2f)], seen);
    }

    [Fact]
    public void Events_of_a_frame_come_before_its_commands_and_never_later()
    {
        using var sea = new Sea(replay: true, ships: [Destroyer, Destroyer]);
        sea.World.Add(Hit(3, 500));
        sea.Step(times: 3);
        Assert.Equal(0, sea[2].dropHp);
        sea.Step();
        Assert.Equal(500, sea[2].dropHp);
        sea.World.Add(Hit(3, 500));
        sea.Step(times: 10);
        Assert.Equal(500, sea[2].dropHp);
    }

    static PB_TN_SC_Explosion Hit(uint frame, uint points) => new()
    {
        frame = frame, fire_player_id = 1, type = GUN_TYPE.GUN_HE_CANNON,
        hitted_players = { new PB_TN_SC_HittedPlayer { hitted_player_id = 2, hitted_point = points } },
    };

    [Fact]
    public void A_ship_sinks_counts_down_and_returns()
    {
        using var sea = new Sea(replay: true, ships: [Destroyer, Destroyer]);
        var told = new List<string>();
        sea.World.shipDead = (victim, killer) => told.Add($"{killer?.id} sank {victim?.id}");
        sea.World.showDanger = (_, killer, _, _, _, restored) => told.Add($"{killer} repaired {restored}");
        sea.World.playKillSE = index => told.Add("sound " + index);
        sea.World.showAllKill = told.Add;
        var sunk = new PB_TN_SC_BattleEvent { frame = 0, dst_pid = 2, reborn_secs = 5 };
        sunk.infos.Add(new() { src_pid = 1, type_mask = 2 | 8, cnt = 12, reward = 1000 });
        sunk.infos.Add(new() { src_pid = -1 });
        sea[1].KillHp(1300);
        sea.World.Add(sunk);
        sea.Step(times: 26);
        // The ship lacked 1300 points, and has mended 500 by itself.
        Assert.Equal(["1 sank 2", "1 repaired 800", "sound 10", "Team Kill", "-1 repaired 0"], told);
        Assert.Equal((true, 3, 1, 1, 0), (sea[2].IsDead(), sea[2].reBorn, sea[2].deadCount, sea[1].killCount, sea[1].dropHp));

        sea.Activate(2, new(0, 100));
        Assert.Equal((false, -1, 1), (sea[2].IsDead(), sea[2].reBorn, sea[2].deadCount));
        Assert.Equal(new(0, 100), sea[2].GetPos());
    }

    [Fact]
    public void Ships_mend_by_themselves_every_five_seconds()
    {
        using var sea = new Sea(replay: true, ships: [Destroyer, Destroyer]);
        sea[2].KillHp(5000);
        sea.Step(times: 101);
        Assert.Equal(5000 - 3 * 500, sea[2].dropHp);
    }

    /// <summary>Those of before did that, and recordings keep it.</summary>
    [Theory, InlineData("crate"), InlineData("reward")]
    public void Whoever_the_servers_mend_in_the_moment_of_his_last_point_sails_on(string by)
    {
        using var sea = new Sea(replay: true, ships: [Destroyer, Destroyer]);
        var crate = new PB_TN_SC_PlayerEffect { frame = 1, player_id = 2, type = EFFECT_TYPE.EFFECT_PAYLOAD, left_frames = 1, param2 = 800 };
        var reward = new PB_TN_SC_BattleEventInfo { src_pid = 2, type_mask = 2, reward = 800 };
        sea.World.Add(Hit(1, 10000));
        sea.World.Add(by == "crate" ? crate : new PB_TN_SC_BattleEvent { frame = 1, dst_pid = 1, infos = { reward } });
        sea.Step(times: 2);
        Assert.Equal((false, 800), (sea[2].IsDead(), sea[2].GetCurrentHp()));
        // His crew goes on mending.
        sea.Step(times: 50);
        Assert.Equal(800 + 500, sea[2].GetCurrentHp());
    }

    [Fact]
    public void A_correction_sets_the_own_ship_right_and_leaves_its_speed()
    {
        using var sea = new Sea(ships: [Destroyer, Destroyer]);
        sea[1].box2d.SetLinearVelocity(new(0, 5));
        sea.World.Add(new PB_TN_SC_PlayerInfo
        {
            player_id = 2, frame = 0, status = PLAYER_STATUS_TYPE.CORRECT_PLAYER_STATUS,
            dynamic_info = new() { section = 4, ms = new() { x = 7, y = 8, ang = 1, line_vel_x = 3 } },
        });
        sea.Step();
        Assert.Equal((new Vector2(7, 8), new Vector2(0, 5), 4u), (sea[1].GetPos(), sea[1].box2d.GetLinearVelocity(), sea[1].section));
    }

    [Fact]
    public void Torpedoes_run_until_the_server_ends_them()
    {
        using var sea = new Sea(replay: true, ships: [Destroyer, Destroyer]);
        var explosions = new List<PB_TN_SC_Explosion>();
        sea.World.addExplosion = explosions.Add;
        var own = new PB_TN_SC_Torpedo { id = 9, fire_player_id = 1, x = 0, y = 20, ang = -MathF.PI / 2, line_vel_x = 10 };
        var nobodys = new PB_TN_SC_Torpedo { id = 10, fire_player_id = 77 };
        sea.World.Add(new PB_TN_SC_Torpedos { frame = 0, torpedos = { own, nobodys } });
        sea.Step(times: 31);
        var torpedo = Assert.Single(sea.World.torpedosObj);
        Assert.InRange(torpedo.GetPos().X, 40, 54);
        Assert.Equal(20, torpedo.GetPos().Y, 0.01);

        var hit = new PB_TN_SC_HittedPlayer { hitted_player_id = 2, hitted_point = 700 };
        sea.World.Add(new PB_TN_SC_TorpedoState { id = 9, frame = 31, x = 60, hitted_players = { hit } });
        sea.World.Add(new PB_TN_SC_TorpedoState { id = 99, frame = 31 });
        sea.Step();
        Assert.Empty(sea.World.torpedosObj);
        Assert.Equal(700, sea[2].dropHp);
        Assert.Equal((1u, GUN_TYPE.GUN_TORPEDO), (Assert.Single(explosions).fire_player_id, explosions[0].type));
    }

    [Fact]
    public void The_end_comes_with_the_frame_that_the_server_names()
    {
        using var sea = new Sea(ships: Destroyer);
        sea.World.Add(new PB_TN_SC_GameOver { frame = 3 });
        sea.World.Init(5, 0);
        sea.Step(times: 3);
        Assert.False(sea.World.GameIsOver());
        sea.World.UpdateRemote(0.1f);
        Assert.Equal((true, true), (sea.World.GameIsOver(), sea.World.sWorld.GameIsOver()));
    }

    [Fact]
    public void A_mate_who_is_away_has_his_sign_until_he_is_back()
    {
        using var sea = new Sea(ships: [Destroyer, Destroyer]);
        var told = new List<(uint, bool)>();
        sea.World.showDisconnectIcon = (id, isAway) => told.Add((id, isAway));
        sea.World.Add(new PB_TN_SC_PlayerInfo { player_id = 2, frame = 99, status = PLAYER_STATUS_TYPE.ROBOT_MANAGED_PLAYER_STATUS });
        sea.World.Add(new PB_TN_SC_PlayerInfo { player_id = 2, frame = 99, status = PLAYER_STATUS_TYPE.RECONNECT_PLAYER_STATUS });
        sea.Step();
        // Who comes to a battle in which he is away sees it too.
        sea.World.Add(new PB_TN_SC_PlayerInfo
        {
            player_id = 2, frame = (uint)sea.World.frame, status = PLAYER_STATUS_TYPE.ACTIVE_PLAYER_STATUS, dynamic_info = new() { managed = true },
        });
        sea.Step();
        Assert.Equal([(2u, true), (2u, false), (2u, true)], told);
    }

    [Fact]
    public void The_room_tells_friend_from_foe_and_player_from_computer()
    {
        using var visit = new BattleContext().Enter();
        var room = ReadyGameData.Instance;
        for (var id = 1u; id <= 5; id++)
        {
            var player = Sea.Player(id, Destroyer);
            (player.prepare_info!.is_you, player.prepare_info.type) = (id == 2, id < 4 ? PLAYER_TYPE.IS_PLAYER : PLAYER_TYPE.IS_ROBOT);
            room.AddPlayerInfo(player);
        }
        Assert.Equal((2u, TEAM_TYPE.TEAM_2), (room.playerId, room.myTeam));
        Assert.Equal((2, 1), (room.GetTeamRealPlayerCnt(TEAM_TYPE.TEAM_1), room.GetTeamRealPlayerCnt(TEAM_TYPE.TEAM_2)));
        Assert.Equal([2u, 4u], room.GetSelfPlayerList().Select(static it => it.player_id));
        Assert.Equal([1u, 3u, 5u], room.GetEmyPlayerList().Select(static it => it.player_id));
        room.UpdatePlayerInfo(new() { player_id = 4, state = SHIP_SELECT_STATE.SHIP_SELECT_STATE_CONFIRM });
        var ready = room.playerInfos.Where(static it => it.prepare_info!.ship_select?.state == SHIP_SELECT_STATE.SHIP_SELECT_STATE_CONFIRM);
        Assert.Equal([4u], ready.Select(static it => it.player_id));
    }

    [Fact]
    public void Old_and_empty_bundles_do_not_stop_the_battle()
    {
        using var sea = new Sea(replay: true, ships: Destroyer);
        sea.World.AddPlayerAction(-5, new());
        for (var frame = 0; frame < 3; frame++) sea.World.AddPlayerAction(frame, new());
        for (var i = 0; i < 3; i++) sea.World.UpdateRemote(0.1f);
        Assert.Equal(3, sea.World.frame);
    }

    [Fact]
    public void The_own_ship_is_found_wherever_it_stands_in_the_list()
    {
        using var visit = new BattleContext().Enter();
        var world = new RemoteWorld([Sea.Player(2, Destroyer), Sea.Player(3, 999), Sea.Player(1, Destroyer)], 10);
        Assert.Equal((1u, 2), (world.selfShip.id, world.ships.Count));
        Assert.Equal([2u], world.emyTeam.Select(static s => s.id));
    }
}
