using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Input;
using Tessarn.Engine.Physics;
using Tessarn.Game.Battle.Marks;
using Tessarn.Game.Ui;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Base;
using Tessarn.Shared.Sim;
using Tessarn.Shared.Tables;
using Tessarn.Workbench;
using Xunit;

namespace Tessarn.Tests.Play.Battle;

/// <summary>At whom the captain's weapons aim, and where their shots go.</summary>
public sealed class AimTests : SeaTest
{
    /// <summary>Around the name of whom he aims at.</summary>
    TargetFrameUI Frame => Game.Stage.FindAny<TargetFrameUI>()!;

    /// <summary>Three enemies lie around the own ship, and the captain aims at one of them.</summary>
    List<Seat> SailAmongThree(int aimed)
    {
        Sail(side: 2, DeathmatchMap);
        // The frame comes with the rest of the interface.
        Game.Play(4);
        var enemies = Afloat;
        foreach (var (i, bearing) in new[] { 60, -60, 130 }.Index()) LayBeside(enemies[i], bearing);
        AimsAt(enemies[aimed].Body.GetPos() - Own.Body.GetPos(), enemies[aimed]);
        return enemies;
    }

    void AimsAt(Vector2 way, params Seat[] expected)
    {
        LookAt(way);
        Game.Play(1);
        Assert.Equal(expected.Select(static seat => seat.User.nickname), Aimed());
    }

    [Fact]
    public void The_aim_goes_to_whom_the_captain_looks_at_and_leaves_whom_he_has_sunk()
    {
        var enemies = SailAmongThree(aimed: 1);
        LayBeside(Mates[0], 0);
        foreach (var i in new[] { 1, 0, 2 })
        {
            AimsAt(enemies[i].Body.GetPos() - Own.Body.GetPos(), enemies[i]);
            var frame = UISys.CameraOf(Frame.Transform)!.WorldToScreen(Frame.Transform.Position);
            var ship = Camera.Main!.WorldToScreen(Seen(enemies[i]).shipTrans.Position);
            Assert.InRange(Vector2.Distance(frame.AsVector2(), ship.AsVector2()), 0, Game.Stage.Display.Width / 50f);
        }
        Strike(Own, enemies[2]);
        Game.Play(1);
        Assert.DoesNotContain(enemies[2].User.nickname, Aimed());
        AimsAt(FromBow(0));
        // Nothing leaves through the own ship.
        Assert.Equal("Torpedo is launched from the side", Refusal(Key.MouseRight));
        Assert.Empty(Battle.remoteWorld!.torpedosObj);
    }

    [Fact]
    public void Of_several_in_view_he_aims_at_the_one_in_the_middle_until_he_looks_elsewhere_or_she_is_out_of_sight()
    {
        var enemies = SailAmongThree(aimed: 0);
        LayBeside(enemies[2], 180, 100);
        LayBeside(enemies[1], 74, 120);
        LayBeside(enemies[0], 98, 120);
        AimsAt(FromBow(90), enemies[0]);
        LayBeside(enemies[1], 94, 120);
        AimsAt(FromBow(90), enemies[0]);
        AimsAt(FromBow(94), enemies[1]);
        LayBeside(enemies[0], 180, 150);
        LayBeside(enemies[1], 94, GameConfig.LockDis * 1.1f);
        var diver = Enemies.Find(static seat => seat.Body.CheckHasDiveSkill())!;
        LayBeside(diver, 94, 80);
        Game.Reach(() => diver.Body.IsSubmerged, 30);
        AimsAt(FromBow(94));
    }

    [Fact]
    public void Guns_follow_the_target_and_tubes_the_view_and_only_his_own_hits_are_marked()
    {
        var enemy = SailAmongThree(aimed: 2)[2];
        AimsAt(FromBow(146), enemy);
        Game.Play(10);
        foreach (var gun in Seen(Own).cannon.Where(static gun => gun.NeedShowUI()))
        {
            var way = gun.property.type == ShipDB.GUN_TORPEDO ? Battle.camFllow.GetCameraPlaneForward() : FromBow(130);
            Assert.InRange(Vector2.Distance(way, FromAbove(gun.trans.Forward)), 0, 0.1f);
        }
        Strike(Mates[1], enemy, 100);
        Assert.False(IsMarked());
        Strike(Own, enemy, 100);
        Assert.True(IsMarked());
        // Whoever is hit burns, once half of her is gone.
        Strike(Own, enemy, enemy.Body.GetMaxHp() * 0.6f);
        Game.Play(0.5f);
        Assert.Equal((true, false), (Burns(Seen(enemy)), Burns(Seen(Own))));

        bool IsMarked() => Game.PlayUntil(() => Frame.center.Alpha > 0, 1);
    }

    [Fact]
    public void No_shell_comes_through_land_and_who_lies_beside_it_in_plain_sight_is_aimed_at()
    {
        var enemies = SailAmongThree(aimed: 2);
        var land = new b2BodyDef(XBox2D.b2dWorld, false, null);
        land.CreateFixture(b2PolygonShape.Box(5, 5), XBox2D.NORMAL_WALL_DEF);
        land.SetTransform((Own.Body.GetPos() + enemies[2].Body.GetPos()) / 2, 0);
        Game.Play(1);
        Assert.Empty(Aimed());
        Assert.False(Shines());
        LayBeside(enemies[0], 146, 120);
        AimsAt(FromBow(130), enemies[0]);
        LayBeside(enemies[0], 60);
        Game.Play(1);
        land.Remove();
        Game.Play(1);
        Assert.Equal(enemies[2].User.nickname, Assert.Single(Aimed()));
        Assert.True(Shines());

        // The frame, again and again, as long as somebody is aimed at.
        bool Shines() => Game.PlayUntil(() => Frame.highLight.Enabled, 3);
    }

    [Fact]
    public void Whoever_is_sunk_carries_a_skull_in_place_of_his_name_until_he_is_back()
    {
        var enemies = SailAmongThree(aimed: 0);
        Seat[] sunk = [Mates[0], enemies[0]];
        foreach (var (i, seat) in sunk.Index()) LayBeside(seat, i * 10);
        LookAt(FromBow(0));
        Strike(enemies[1], Mates[0]);
        Strike(Own, enemies[0]);
        Game.Play(1.5f);
        Assert.All(sunk, static seat => Assert.Equal("skull", Plate(seat)));
        Game.Play(3);
        Assert.All(sunk, static seat => Assert.Equal((true, ""), (seat.Body.IsDead(), Plate(seat))));
        var view = Battle.camFllow.curRotAngle;
        Game.Reach(() => sunk.All(static seat => !seat.Body.IsDead()));
        Game.Play(0.5f);
        Assert.Equal(view, Battle.camFllow.curRotAngle, 0.01f);
        foreach (var (i, seat) in sunk.Index()) LayBeside(seat, i * 10);
        Game.Play(1.5f);
        Assert.All(sunk, static seat => Assert.Equal("name", Plate(seat)));

        static string Plate(Seat of)
        {
            if (Seen(of).shipUI is not { } plate) return "";
            var skull = plate.deadIcon!;
            return Signs.Showing(("skull", skull.Alpha > 0 ? skull.Object : null), ("name", plate.infoWidget!.Object));
        }
    }

    /// <summary>Whoever aims at where she is now hits nothing.</summary>
    [Fact]
    public void Salvoes_meet_a_ship_that_sails_across()
    {
        Sail(side: 2, DeathmatchMap, Battleship);
        var (helmsman, enemy) = (new Helmsman(Game), Afloat.MinBy(static seat => seat.Body.property.size.Y)!);
        foreach (var other in Enemies) LayBeside(other, 180, 300);
        Assert.InRange(Fire(), -5, 3);
        for (var salvoes = 0; Own.Tally.Damage == 0 && salvoes < 3; salvoes++) Fire();
        Assert.True(Own.Tally.Damage > 0);

        // How far ahead of her middle the shells come down.
        float Fire()
        {
            var (seen, ahead) = (Bursts().ToHashSet(), new List<float>());
            LayBeside(enemy, 90, 180);
            enemy.Pilot.MayMove = true;
            Game.Reach(() =>
            {
                var way = Vector2.Normalize(enemy.Body.GetPos() - Own.Body.GetPos());
                var speed = enemy.Body.box2d.GetLinearVelocity();
                var across = MathF.Abs(speed.X * way.Y - speed.Y * way.X);
                return helmsman.LookAt(way) && across > 8 && Frame is { highLight.Enabled: true } && Seen(Own).cdReadyFire();
            }, 60);
            Game.Hand.Strike(Key.MouseLeft);
            Game.PlayUntil(() =>
            {
                ahead.AddRange(Bursts().Where(seen.Add).Select(burst => Vector2.Dot(burst - Seen(enemy).GetPos(), enemy.Body.box2d.bodyForward)));
                return false;
            }, 5);
            return ahead.Order().ElementAt(ahead.Count / 2);
        }
    }

    [Fact]
    public void Guns_find_the_enemy_s_airport_and_spare_the_own_one()
    {
        Sail(side: 2, AirportMap);
        var airports = Battle.remoteWorld!.GetAirportModeObj()!;
        foreach (var (airport, isEnemy) in new[] { (airports.team2Airport, false), (airports.team1Airport, true) })
        {
            var (place, life) = (airport.GetPos(), airport.hp);
            var open = OpenWay(place);
            Put(Own, place + open * 120, new(open.Y, -open.X));
            LookAt(place - Own.Body.GetPos());
            Game.Play(1);
            var seen = Game.Stage.Find("Airport_" + airport.team)!;
            Assert.Equal(place, FromAbove(seen.Transform.Position));
            Assert.Equal((isEnemy, isEnemy), (Battle.viWorld.AllowFire, seen.GetBelow<AirportUI>()!.isFront));
            Game.Hand.Strike(Key.MouseLeft);
            Assert.Equal(isEnemy, Game.PlayUntil(() => airport.hp < life, 6));
        }

        // On which nothing lies between a ship and the place.
        static Vector2 OpenWay(Vector2 place)
        {
            var ways = Enumerable.Range(0, 36).Select(static i => Vector2.Transform(Vector2.UnitX, Matrix3x2.CreateRotation(i * MathF.PI / 18)));
            return ways.First(way => XBox2D.FreeShare(place + way * 130, place + way * 60, static hit => hit.Tag != null) >= 1);
        }
    }
}
