using System.Numerics;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using Xunit;

namespace Tessarn.Tests.Rooms.Sim;

public class PhysicsShipTests
{
    const int Destroyer = 2, Submarine = 13;

    [Fact]
    public void A_ship_reaches_its_top_speed_and_turns_with_the_rudder()
    {
        using var sea = new Sea(replay: true, ships: Destroyer);
        var ship = sea[1];
        sea.Step(gear: 5, times: 100);
        Assert.Equal(ship.GetMaxSpeed(), ship.GetLinearSpeed(), 0.01);
        Assert.True(ship.GetPos().Y > 60);

        sea.Step(gear: 5, turn: 5, times: 30);
        Assert.True(ship.GetRotation() > 0.5f, "starboard rudder turns clockwise");
        Assert.True(ship.GetPos().X > 5);
        sea.Step(gear: 5);
        Assert.Equal(0, ship.GetAngularVel());
    }

    [Theory]
    [InlineData(90, 0, 0)]
    [InlineData(0, 0, -MathF.PI / 2)]
    [InlineData(180, 0, MathF.PI / 2)]
    [InlineData(90, -500, MathF.PI / 2)]
    public void A_heading_counts_from_the_right_of_the_aim(int theta, int view, float heading)
    {
        using var sea = new Sea(replay: true, ships: Destroyer);
        for (var i = 0; i < 150; i++)
        {
            sea[1].Move(new() { rho = 5, theta = theta, view_cmd = view }, 0.1f, false);
            sea.Context.World.Step();
        }
        Assert.Equal(0, PlayerPhysicalObject.radianSubtract(heading, sea[1].box2d.GetAngle()), 0.01);
    }

    [Fact]
    public void A_sunk_ship_loses_a_gear_with_each_step()
    {
        using var sea = new Sea(ships: Destroyer);
        var last = new PB_TN_UserCmd { mode = USERCMD_MODE.USERCMD_MODE_1, forward = 5 };
        int[] gears = [.. Enumerable.Range(0, 7).Select(_ => { sea[1].Move(last, 0.1f, true); return last.forward; })];
        Assert.Equal([4, 3, 2, 1, 0, 0, 0], gears);
    }

    [Fact]
    public void Hit_points_stay_between_none_and_all_and_grow_with_the_captain()
    {
        using var sea = new Sea(ships: Destroyer);
        var ship = sea[1];
        ship.KillHp(99999999);
        Assert.Equal((0, false), (ship.GetCurrentHp(), ship.IsDead()));
        ship.SetExp(300);
        Assert.Equal((11000, 1000), (ship.GetMaxHp(), ship.GetCurrentHp()));
        ship.AddHp(int.MaxValue, true);
        Assert.Equal(11000, ship.GetCurrentHp());

        ship.SetExp(750);
        Assert.Equal((5, 1f), (ship.GetCaptainLevel(), ship.GetCaptainExpPercent()));
        ship.SetExp(250);
        Assert.Equal((2, 0.5f), (ship.GetCaptainLevel(), ship.GetCaptainExpPercent()));
    }

    [Fact]
    public void A_captain_s_name_colours_no_other_words()
    {
        using var visit = new BattleContext().Enter();
        var told = Sea.Player(1, Destroyer);
        (told.static_info!.user_data.nickname, told.static_info.user_data.legion_name) = ("[FF0000]Ann[-]", "[00FF00]Gulls");
        var ship = new PhysicsShipObj(told).property;
        Assert.Equal(("Ann", "Gulls"), (ship.nickName, ship.legion));
    }

    [Fact]
    public void A_dive_takes_a_submarine_out_of_aim_and_uses_its_air()
    {
        using var sea = new Sea(replay: true, ships: Submarine);
        var ship = sea[1];
        sea.Step(times: 70);
        Assert.Equal(200, ship.oxygenFrames);
        sea.World.Add(Dive(1));
        sea.Step(times: 29);
        Assert.Equal((DiveStatus.DOWN_PROGRESS, true), (ship.diveStatus, ship.validTarget));
        sea.Step(times: 2);
        Assert.Equal((DiveStatus.CAN_UP, false, 30f), (ship.diveStatus, ship.validTarget, ship.diveDepth));
        Assert.InRange(ship.oxygenFrames, 165, 172);

        sea.World.Add(Dive(-1));
        sea.Step(times: 31);
        Assert.Equal((DiveStatus.CAN_DOWN, true, 0f), (ship.diveStatus, ship.validTarget, ship.diveDepth));

        PB_TN_SC_PlayerEffect Dive(int speed) => new()
        {
            player_id = 1, frame = (uint)sea.World.frame, type = EFFECT_TYPE.EFFECT_DIVING, param1 = ship.diveDepth, param2 = speed, left_frames = 30, total_frames = 30,
        };
    }

    [Fact]
    public void The_aim_survives_its_way_as_a_whole_number()
    {
        var view = new PlayerViewObject();
        foreach (var (command, angle) in new[] { (1000, MathF.PI), (-1000, MathF.PI), (500, -MathF.PI / 2), (PlayerViewObject.viewAng2Cmd(0.5f), -0.4995f) })
        {
            view.ApplyCmd(command);
            Assert.Equal(angle, view.angle, 0.0001);
        }
        view.ResetView(7);
        Assert.Equal(0.7168f, view.angle, 0.0001);
    }

    [Fact]
    public void Walls_stop_ships_and_rays_tell_what_they_meet()
    {
        using var sea = new Sea(replay: true, ships: Destroyer);
        // An island lies sixty units ahead.
        var land = new ParseSVG("""
            <svg><rect fill="#FF0000" x="-0.5" y="-0.5" width="1" height="1"/><path fill="#00FFFF" d="M-50-60h100v-40h-100z"/></svg>
            """);
        foreach (var wall in land.svgShapes) _ = new XBox2D(wall);
        sea.Step(gear: 5, times: 200);
        Assert.InRange(sea[1].GetPos().Y, 40, 60);
        Vector2 from = new(30, 0), to = new(30, 300);
        Assert.True(XBox2D.RayCastByUserData([XBox2D.NORMAL_WALL_DEF], from, to));
        Assert.False(XBox2D.RayCastByUserData([XBox2D.LOW_WALL_DEF], from, to));
        Assert.False(XBox2D.RayCastByUserData([], from, to));
    }

    /// <summary>Also where frames take long.</summary>
    [Theory]
    [InlineData(0.1f), InlineData(2)]
    public void The_hull_rocks_without_an_end(float step)
    {
        using var sea = new Sea(ships: Destroyer);
        Assert.Equal(Vector3.Zero, sea[1].GetRockPos(true));
        var poses = Enumerable.Range(0, 2000).Select(_ => sea[1].GetRockPos(false, step)).ToList();
        Assert.All(poses, static p => Assert.True(float.IsFinite(p.X + p.Y + p.Z)));
        Assert.True(poses[1000..].Max(static p => p.X) > 0 && poses[1000..].Min(static p => p.X) < 0);
    }
}
