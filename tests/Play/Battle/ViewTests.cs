using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Ocean;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Timing;
using Tessarn.Game.Battle.Spare;
using Tessarn.Game.Battle.World;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Battle;

/// <summary>From where the captain looks at his battle.</summary>
public sealed class ViewTests : SeaTest
{
    [Fact]
    public void The_view_stands_over_land_behind_the_ship_and_sees_ship_and_horizon()
    {
        Sail(side: 2, DeathmatchMap, Carrier);
        var (camera, own, isHigh) = (Game.Stage.FindAny<CameraFllow>()!, Battle.remoteWorld!.selfShip, false);
        // A cliff, 9 units behind the ship's middle.
        Raise(height: 8, away: 9);
        Game.Play(0.05f);
        Game.PlayUntil(() =>
        {
            var place = camera.Transform.Position;
            var ground = Game.Stage.Scenery.GroundAt(place.X, place.Z);
            isHigh |= ground > 5;
            Assert.True(place.Y >= ground);
            return false;
        }, 3);
        Assert.True(isHigh);
        Assert.InRange(HeightOf(own.GetPos()), 0.2f, 0.5f);
        var horizon = camera.Position + camera.GetCameraPlaneForward() * 3000;
        Assert.InRange(HeightOf(horizon), 0.5f, 0.85f);

        // Of a place on the sea, in the picture.
        float HeightOf(Vector2 place) => camera.Object.Get<Camera>()!.WorldToViewport(new(place.X, 0, place.Y)).Y;
    }

    [Fact]
    public void The_view_comes_before_a_cliff_that_it_cant_look_over_and_climbs_over_other_ships()
    {
        Sail(side: 2, CaptureMap);
        var (camera, own) = (Game.Stage.FindAny<CameraFllow>()!, Battle.remoteWorld!.selfShip);
        var cliff = Raise(height: 40, away: 4);
        for (var i = 0; i < 30; i++)
        {
            Game.Play(0.01f);
            Assert.True(Game.Stage.Scenery.GroundAt(camera.Position.X, camera.Position.Y) < camera.Transform.Position.Y - 0.9f);
            Assert.True(Vector2.Distance(camera.Position, own.GetPos()) < 5);
        }

        cliff.DestroyNow();
        Game.Play(2);
        var (open, hull) = (camera.Transform.Position, ShipBody.Build(ShipDB.GetBaseProById(100)!, false, null));
        Assert.True(Vector2.Distance(camera.Position, own.GetPos()) > 6);
        hull.Lie(open with { Y = 0 }, default);
        Game.Play(0.01f);
        Assert.True(camera.Transform.Position.Y > hull.Object.Get<Model>()!.Mesh!.Box.High.Y);
        hull.Object.DestroyNow();
        Game.Play(0.01f);
        Assert.Equal(open.Y, camera.Transform.Position.Y, 0.5f);
    }

    /// <summary>Lays a round rock behind the ship, steep on all sides.</summary>
    /// <param name="away">Units between its edge and the ship's middle.</param>
    SceneObject Raise(float height, float away)
    {
        const int size = 64, radius = size / 2;
        var own = Battle.remoteWorld!.selfShip.GetPos();
        var middle = own + Vector2.Normalize(Game.Stage.FindAny<CameraFllow>()!.Position - own) * (away + radius);
        var rock = new SceneObject("Rock").Add<Island>();
        rock.Transform.Position = new(middle.X, 0, middle.Y);
        var places = Enumerable.Range(0, size * size).Select(static i => new Vector2(i % size - radius + 0.5f, i / size - radius + 0.5f));
        rock.Terrain = new(size, size, [.. places.Select(place => place.Length() < radius ? height : -2)], new float[size * size]);
        return rock.Object;
    }

    [Fact]
    public void The_view_follows_the_mouse_in_the_same_time_and_as_far_at_any_frame_rate()
    {
        var looks = new[] { 30, 20, 60 }.Select(fps =>
        {
            // Each test begins with 30.
            if (fps != 30) Begin("vip", fps: fps);
            Sail(side: 2, CaptureMap);
            return (Quick: Turn(0.5f, fps), Slow: Turn(2, fps));
        }).ToList();
        Assert.InRange(looks.Max(static look => look.Quick.Time) - looks.Min(static look => look.Quick.Time), 0, 1 / 20f);
        // A quick hand turns it further.
        Assert.All(looks, static look => Assert.True(look is { Quick.Angle: > 0.3f and < 0.4f, Slow.Angle: > 0.2f and < 0.3f }, $"{look}"));

        // By the same way of the hand.
        (double Time, float Angle) Turn(float seconds, int fps)
        {
            var (stage, camera) = (Game.Stage, Battle.camFllow);
            var (from, begin, way) = (camera.curRotAngle, stage.Clock.Time, new List<(double Time, float Angle)>());
            Game.PlayUntil(() =>
            {
                way.Add((stage.Clock.Time - begin, camera.curRotAngle - from));
                if (way[^1].Time < seconds - 0.5 / fps) stage.Pointers.Turn(new(600 / seconds / fps, 0));
                return false;
            }, seconds + 1.5f);
            return way.First(at => at.Angle > 0.9f * way[^1].Angle);
        }
    }

    [Fact]
    public void A_following_camera_comes_to_rest_behind_its_target()
    {
        var stage = new Stage(Clock.Driven(), Content.Default());
        var ship = new SceneObject("Ship").Transform;
        (ship.Position, ship.EulerAngles) = (new(100, 0, 50), new(0, 90, 0));
        var camera = new SceneObject("Camera").Add<SmoothFllow>();
        camera.target = ship;
        for (var i = 0; i < 300; i++) stage.Frame(1 / 30.0);
        Assert.Equal(0, Vector3.Distance(new(80, 5, 50), camera.Transform.Position), 0.2f);
    }
}
