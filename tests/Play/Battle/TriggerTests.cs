using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Ocean;
using Tessarn.Engine.Input;
using Tessarn.Engine.Physics;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Controls;
using Tessarn.Game.Battle.Marks;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Battle.World.Models;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Base;
using Tessarn.Shared.Sim;
using Tessarn.Shared.Tables;
using Tessarn.Workbench;
using Xunit;

namespace Tessarn.Tests.Play.Battle;

/// <summary>What the captain's buttons do, and what his screen says of his weapons.</summary>
public sealed class TriggerTests : SeaTest
{
    const int Tempest = 10, Narwhal = 15;
    static readonly Key[] triggers = [Key.MouseLeft, Key.MouseRight, Key.Space];
    static readonly string[] bursts = ["Explosion_1", "Explosion_3", "paodan_inwater_big", "paodan_inwater_huge"];

    /// <summary>Main guns fire together, tubes and aircraft one mount at a time, secondary guns as long as the button is held.</summary>
    [Theory]
    [InlineData(Tempest), InlineData(Carrier), InlineData(Narwhal)]
    public void Each_button_hurts_the_enemy_with_its_own_weapon_and_the_plate_tells_when_that_may_fire_again(int ship)
    {
        Sail(side: 2, DeathmatchMap, ship);
        // A slow machine shows less, but all that its captain does.
        if (ship == Tempest) GameConfig.SetQuality(SceneDetail.Low);
        // Nobody shoots the aircraft down.
        foreach (var seat in Enemies) seat.Ship.df = 0;
        var (own, weapon, before) = (Own, ShipDB.pros[ship].weapon, Things());
        var enemies = Afloat;
        Assert.Distinct(Buttons.Where(static button => button.Object.IsActive).Select(static button => button.bg.SpriteName));
        Assert.Equal((true, true, true, ship == Narwhal), Controls);
        foreach (var (i, skill) in new[] { weapon.first, weapon.second, weapon.third }.Index())
        {
            if (skill == ShipDB.SKILL_DIVE) continue;
            var (type, line, mark, sound) = skill switch
            {
                ShipDB.SKILL_CANNON => (ShipDB.GUN_CANNON, "Cannon", "CriticHitMark", "Ship_Fire1"),
                ShipDB.SKILL_TORPEDO => (ShipDB.GUN_TORPEDO, "Torpedo", "TorpedoHitMark", "TorpedoLaunch"),
                ShipDB.SKILL_SUB => (ShipDB.GUN_SUB, "SubGun", "NormalHitMark", "SubGunFire"),
                _ => (ShipDB.GUN_PLANE, "Plane", "FighterHitMark", "fighterfly"),
            };
            // Only some of the main guns bear so far ahead.
            var bearing = ship == Narwhal ? 0 : type == ShipDB.GUN_CANNON ? 20 : 70;
            LayBeside(enemies[i], bearing);
            LookAt(enemies[i].Body.GetPos() - own.Body.GetPos());
            Game.Reach(() => Aimed().Contains(enemies[i].User.nickname), 5);
            if (type == ShipDB.GUN_TORPEDO) Assert.InRange(Vector2.Distance(FromBow(bearing), new(Hud.playerUI!.TorpedoCenter!.Forward.X, Hud.playerUI.TorpedoCenter.Forward.Z)), 0, 0.2f);
            Game.Reach(() => Reloading().Count == 0, 60);
            Game.Play(0.3f);
            if (type == ShipDB.GUN_TORPEDO) Assert.True(Hud.playerUI!.TorpedoCenter!.Object.IsActive);
            if (skill is ShipDB.SKILL_SUB or ShipDB.SKILL_PLANE_NEAR) Assert.True(Buttons[i].Transform.Find("fireGuide")!.Object.Active, "He isn't told that they reach her");
            Assert.Empty(Shown());
            Assert.EndsWith("_allow", Buttons[i].bg.SpriteName);
            var bright = Hud.playerUI!.guns.Count(cell => cell.full.Enabled && cell.full.SpriteName == (type == ShipDB.GUN_PLANE ? "ft" : type) + "_ready");
            var (dealt, told, nearest) = (own.Tally.Damage, new Dictionary<string, string>(), (Own: 1000f, Enemy: 1000f));
            Game.Stage.Keyboard.Press(triggers[i]);
            var heard = new HashSet<string>();
            Game.PlayUntil(Hear, type == ShipDB.GUN_SUB ? 1 : 0.6f);
            Assert.EndsWith("_fire", Buttons[i].bg.SpriteName);
            if (((PlayerController)Battle.pc).sgb is { powerBorder.Alpha: > 0 } heat) Assert.Equal((ShipDB.GUN_SUB, Buttons[i].Transform.Position.X), (type, heat.Transform.Position.X));
            Game.Stage.Keyboard.Release(triggers[i]);
            Game.Play(0.3f);
            foreach (var plane in Battle.remoteWorld!.planeObjs) Assert.Equal(skill == ShipDB.SKILL_PLANE_FAR ? 450 : 200, Vector2.Distance(own.Body.GetPos(), plane.GetFramePos(plane.total_fly_frame / 2)), 10f);
            var (mounts, marked) = (own.Body.property.cannons.Count(gun => gun.type == type && gun.Bears(bearing)), "");
            var left = Reloading();
            Assert.Equal((skill, type == ShipDB.GUN_CANNON ? mounts : type == ShipDB.GUN_SUB ? 0 : 1), (skill, left.Count));
            Assert.Equal((skill, type == ShipDB.GUN_SUB ? 0 : mounts), (skill, bright));
            if (type == ShipDB.GUN_CANNON) Assert.Equal("norGun_notFire", Buttons[i].bg.SpriteName);
            Assert.Equal(left, Shown(), static (server, shown) => Math.Abs(server - shown) <= 1);
            Assert.All(Hud.playerUI.guns.Where(static cell => cell.cdTime.Enabled), static cell => Assert.InRange(cell.FrontDrop.FillAmount, 0, 0.5f));
            Game.PlayUntil(() =>
            {
                var lines = Hud.killPanel.gridHit.Transform.Children.Where(static item => item.Object.IsActive).ToList();
                foreach (var it in lines) told[it.Object.Name] = it.Object.GetBelow<Label>()!.Text;
                if (Game.Stage.FindAny<TargetFrameUI>() is { center: { Alpha: > 0, SpriteName: var shown } }) marked = shown;
                foreach (var burst in bursts.SelectMany(Seen)) nearest = (MathF.Min(nearest.Own, Vector2.Distance(burst, own.Body.GetPos())), MathF.Min(nearest.Enemy, Vector2.Distance(burst, enemies[i].Body.GetPos())));
                Hear();
                return told.Count > 0 && lines.Count == 0;
            }, 12);
            Assert.Superset(new HashSet<string> { sound, type == ShipDB.GUN_TORPEDO ? "CannonHitWater" : "Explosion1" }, heard);
            Assert.Equal((mark, true), (marked, Game.Stage.FindAny<TargetFrameUI>() is not { center.Alpha: > 0 }));
            Assert.Equal([new(line, (own.Tally.Damage - dealt).ToString("N0"))], told);
            Assert.True(nearest is { Own: > 20, Enemy: < 20 }, $"{skill} bursts {nearest.Own} from the own ship, and {nearest.Enemy} from the enemy");
            LayBeside(enemies[i], 180, 250);

            bool Hear()
            {
                heard.UnionWith(Heard().Select(static sound => sound.Clip!.Name));
                return false;
            }
        }
        ReadsWhyNot(ship, enemies[0]);
        IsLeftAsBefore(before);
        KnowsWhatIsLoadedAfterComingBack(ship, enemies[0]);
    }

    void ReadsWhyNot(int ship, Seat enemy)
    {
        foreach (var (trigger, bearing, why) in Refusals(ship))
        {
            LayBeside(enemy, bearing);
            LookAt(FromBow(bearing));
            Game.Play(3);
            var hint = "";
            for (var i = 0; i < 6 && hint != why; i++) hint = Refusal(trigger);
            Assert.Equal(why, hint);
            if (why.StartsWith("Torpedo")) Assert.False(Hud.playerUI!.TorpedoCenter!.Object.IsActive);
        }

        static (Key, float, string)[] Refusals(int ship) => ship switch
        {
            Tempest => [(Key.MouseLeft, 90, "Reloading..."), (Key.Space, 0, "Torpedo is launched from the side")],
            Carrier => [(Key.MouseLeft, 90, "Aircraft not ready")],
            _ => [(Key.MouseLeft, 90, "Torpedo has to be launched from the front or behind")],
        };
    }

    /// <summary>His line was lost for a moment.</summary>
    void KnowsWhatIsLoadedAfterComingBack(int ship, Seat enemy)
    {
        Game.Reach(() => Reloading().Count == 0, 60);
        // What is loaded fires meanwhile, and he isn't told to wait.
        foreach (var bearing in ship == Narwhal ? [0, 0] : new[] { ship == Tempest ? 20 : 70, 70 })
        {
            LayBeside(enemy, bearing);
            LookAt(enemy.Body.GetPos() - Own.Body.GetPos());
            Game.Play(1);
            Assert.EndsWith("_allow", Buttons[0].bg.SpriteName);
            var loading = Reloading().Count;
            Assert.Equal((bearing, ""), (bearing, Refusal(triggers[0])));
            Game.Play(0.5f);
            Assert.True(Reloading().Count > loading);
        }
        foreach (var trigger in triggers) Game.Hand.Strike(trigger);
        Game.Play(0.5f);
        GameCore.Instance.ReStart();
        Game.Play(1);
        TakeTheHelm();
        Assert.NotEmpty(Shown());
        Assert.Equal(Reloading(), Shown(), static (server, shown) => Math.Abs(server - shown) <= 1);
        var gauge = Hud.playerUI!.guns.Where(static cell => cell.cdTime.Enabled).MaxBy(static cell => int.Parse(cell.cdTime.Text))!;
        var filled = gauge.FrontDrop.FillAmount;
        Game.Play(0.5f);
        Assert.InRange(gauge.FrontDrop.FillAmount, filled + 1e-4f, 1);
    }

    /// <summary>In whole seconds.</summary>
    List<int> Reloading() => [.. Fight.Gunnery.Reloading(Own, Fight.Frame).Select(static gun => (int)(gun.reload + 9) / 10).Order()];
    static List<int> Shown() => [.. Hud.playerUI!.guns.Where(static cell => cell.cdTime.Enabled).Select(static cell => int.Parse(cell.cdTime.Text)).Order()];

    [Fact]
    public void Secondary_guns_fire_while_their_button_is_held_and_fall_silent_when_they_are_too_hot()
    {
        Sail(side: 1, DeathmatchMap, Tempest);
        var heard = new HashSet<string>();
        var (heat, enemy) = (((PlayerController)Battle.pc).sgb!, Enemies[0]);
        LookAt(FromBow(90));
        foreach (var (away, said) in new[] { (GameConfig.LockDis + 50, ""), (GameConfig.SubGunRange + 20, "Target is Out of turrets' range"), (60, "") })
        {
            LayBeside(enemy, 90, away);
            Game.Play(3);
            Assert.Equal((away, said), (away, Refusal(Key.MouseRight)));
        }
        Assert.True(((PlayerController)Battle.pc).secondSkillBtn!.Transform.Find("fireGuide")!.Object.Active, "He isn't told that they reach her");
        var fired = new List<uint>();
        Battle.remoteWorld!.addBullet += (shot, ship, _) => { if (ship.isPlayer) fired.Add(shot.gun_id); };
        Hold(3);
        // All that bear fire together.
        Assert.All(fired.Chunk(Own.Body.property.cannons.Count(static gun => gun.type == ShipDB.GUN_SUB && gun.Bears(90))), static volley => Assert.Distinct(volley));
        var (fill, dealt) = (heat.cd.FillAmount, Own.Tally.Damage);
        Game.Play(4);
        Assert.InRange(heat.cd.FillAmount, 0.01f, fill - 0.01f);
        Assert.InRange(Own.Tally.Damage, 1, dealt * 1.5f);

        Assert.DoesNotContain("overHeat", heard);
        Hold(12);
        Assert.Contains("overHeat", heard);
        Assert.True(heat.overHeat!.Enabled);
        // The alarm sounds once.
        Assert.DoesNotContain("overHeat", Sounds(1));
        Assert.Equal("Turrets Overheat", Refusal(Key.MouseRight));
        // All that bear have gone on firing.
        Assert.All(Own.Body.property.cannons.Where(static gun => gun.type == ShipDB.GUN_SUB && gun.Bears(90)), gun => Assert.True(fired.Count(id => id == gun.id) > 1, gun.name));
        dealt = Own.Tally.Damage;
        Hold(5);
        Assert.Equal(dealt, Own.Tally.Damage);
        Game.Reach(() => !heat.overHeat.Enabled, 25);
        // A crew that has learnt it keeps them cool for longer.
        Battle.remoteWorld.selfShip.property.crewData.subgun_reload = Own.Crew.subgun_reload = 1000;
        Hold(16);
        Assert.Equal((true, false), (Own.Tally.Damage > dealt, heat.overHeat.Enabled));

        // They don't reach as far as the others.
        LayBeside(enemy, 90, (GameConfig.SubGunRange + GameConfig.LockDis) / 2);
        Game.Play(2);
        dealt = Own.Tally.Damage;
        Assert.Equal("Target is Out of turrets' range", Refusal(Key.MouseRight));
        Assert.False(((PlayerController)Battle.pc).secondSkillBtn!.Transform.Find("fireGuide")!.Object.Active);
        Game.Play(2);
        Assert.Equal(dealt, Own.Tally.Damage);

        void Hold(float seconds)
        {
            Game.Stage.Keyboard.Press(Key.MouseRight);
            heard = Sounds(seconds);
            Game.Stage.Keyboard.Release(Key.MouseRight);
            // The last shells land.
            Game.Play(1.5f);
        }
    }

    /// <summary>Submarines would dive.</summary>
    List<Seat> Afloat => Enemies.FindAll(static seat => !seat.Body.CheckHasDiveSkill());

    /// <summary>Three enemies lie around the own ship, and the captain aims at one of them.</summary>
    List<Seat> SailAmongThree(int aimed)
    {
        Sail(side: 2, DeathmatchMap);
        // The frame comes with the rest of the interface.
        Game.Play(4);
        var enemies = Afloat;
        LieAround(enemies);
        AimsAt(enemies[aimed].Body.GetPos() - Own.Body.GetPos(), enemies[aimed]);
        return enemies;
    }

    void LieAround(List<Seat> enemies) { foreach (var (i, bearing) in new[] { 60, -60, 130 }.Index()) LayBeside(enemies[i], bearing); }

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
            var aim = Game.Stage.FindAny<TargetFrameUI>()!;
            Assert.InRange(Vector2.Distance(UISys.CameraOf(aim.Transform)!.WorldToScreen(aim.Transform.Position).AsVector2(), Camera.Main!.WorldToScreen(Seen(enemies[i]).shipTrans.Position).AsVector2()), 0, Game.Stage.Display.Width / 50f);
        }
        Strike(Own, enemies[2]);
        Game.Play(1);
        Assert.DoesNotContain(enemies[2].User.nickname, Aimed());
        AimsAt(FromBow(0));
        // Nothing leaves through the own ship.
        Assert.Equal(("Torpedo is launched from the side", 0), (Refusal(Key.MouseRight), Battle.remoteWorld!.torpedosObj.Count));
    }

    [Fact]
    public void Of_several_in_view_he_aims_at_the_one_in_the_middle_until_he_looks_elsewhere_or_she_is_out_of_sight()
    {
        var enemies = SailAmongThree(aimed: 0);
        foreach (var (i, bearing, away) in new[] { (2, 180, 100), (1, 74, 120), (0, 98, 120) }) LayBeside(enemies[i], bearing, away);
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
        Assert.All(Seen(Own).cannon.Where(static gun => gun.NeedShowUI()), gun => Assert.InRange(Vector2.Distance(gun.property.type == ShipDB.GUN_TORPEDO ? Battle.camFllow.GetCameraPlaneForward() : FromBow(130), new(gun.trans.Forward.X, gun.trans.Forward.Z)), 0, 0.1f));
        foreach (var (by, isHit) in new[] { (Mates[1], false), (Own, true) })
        {
            Strike(by, enemy, 100);
            Assert.Equal((isHit, isHit), (isHit, Game.PlayUntil(() => Game.Stage.FindAny<TargetFrameUI>()!.center.Alpha > 0, 1)));
        }
        // Whoever is hit burns, once half of her is gone.
        Strike(Own, enemy, enemy.Body.GetMaxHp() * 0.6f);
        Game.Play(0.5f);
        Assert.Equal((true, false), (Burns(Seen(enemy)), Burns(Seen(Own))));
    }

    [Fact]
    public void No_shell_comes_through_land_and_who_lies_beside_it_in_plain_sight_is_aimed_at()
    {
        var enemies = SailAmongThree(aimed: 2);
        var land = new b2BodyDef(XBox2D.b2dWorld, false, null);
        land.CreateFixture(b2PolygonShape.Box(5, 5), XBox2D.NORMAL_WALL_DEF);
        land.SetTransform((Own.Body.GetPos() + enemies[2].Body.GetPos()) / 2, 0);
        Game.Play(1);
        Assert.Equal((0, false), (Aimed().Count(), Shines()));
        LayBeside(enemies[0], 146, 120);
        AimsAt(FromBow(130), enemies[0]);
        LayBeside(enemies[0], 60);
        Game.Play(1);
        land.Remove();
        Game.Play(1);
        Assert.Equal((enemies[2].User.nickname, true), (Assert.Single(Aimed()), Shines()));

        // The frame, again and again, as long as somebody is aimed at.
        bool Shines() => Game.PlayUntil(() => Game.Stage.FindAny<TargetFrameUI>()!.highLight.Enabled, 3);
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

        static string Plate(Seat of) => Seen(of).shipUI is { } plate ? Signs.Showing(("skull", plate.deadIcon!.Alpha > 0 ? plate.deadIcon.Object : null), ("name", plate.infoWidget!.Object)) : "";
    }

    [Fact]
    public void A_newcomer_reads_that_his_torpedoes_spare_his_mates()
    {
        Sail(side: 2, DeathmatchMap);
        Assert.Equal((true, true, false, false), Controls);
        GameCore.Instance.pd!.statistic.win = 0;
        foreach (var (target, isMate) in new[] { (Mates[0], true), (Enemies[0], false) })
        {
            LayBeside(target, 70, 40);
            LookAt(FromBow(70));
            Game.Play(1);
            Game.Hand.Strike(Key.MouseLeft);
            Assert.False(Game.PlayUntil(IsTold, 2), "He reads it of his guns");
            Game.Hand.Strike(Key.MouseRight);
            Game.Reach(static () => Battle.remoteWorld!.torpedosObj.Count > 0, 5);
            var isTold = false;
            Game.PlayUntil(() => (isTold |= IsTold()) || Battle.remoteWorld!.torpedosObj.Count == 0, 20);
            Game.Play(0.2f);
            Assert.Equal((isMate, isMate), (isTold, target.Body.GetCurrentHp() == target.Body.GetMaxHp()));
            LayBeside(target, 180, 250);
            Game.Play(3);
        }

        static bool IsTold() => Hud.killPanel.msgHint is { Object.IsActive: true, Alpha: > 0, keyText: FontDB.TEAMMATES_SAFE };
    }

    /// <summary>Whoever aims at where she is now hits nothing.</summary>
    [Fact]
    public void Salvoes_meet_a_ship_that_sails_across()
    {
        Sail(side: 2, DeathmatchMap, Battleship);
        var (helmsman, enemy, salvoes) = (new Helmsman(Game), Enemies.Where(static seat => !seat.Body.CheckHasDiveSkill()).MinBy(static seat => seat.Body.property.size.Y)!, 0);
        foreach (var other in Enemies) LayBeside(other, 180, 300);
        Assert.InRange(Fire(), -1.5f, 6);
        while (Own.Tally.Damage == 0 && salvoes++ < 3) Fire();
        Assert.True(Own.Tally.Damage > 0);

        // How far ahead of her middle the shells come down.
        float Fire()
        {
            var (seen, ahead) = (new HashSet<Vector2>(bursts.SelectMany(Seen)), new List<float>());
            LayBeside(enemy, 90, 180);
            enemy.Pilot.MayMove = true;
            Game.Reach(() =>
            {
                var (way, speed) = (Vector2.Normalize(enemy.Body.GetPos() - Own.Body.GetPos()), enemy.Body.box2d.GetLinearVelocity());
                return helmsman.LookAt(way) && MathF.Abs(speed.X * way.Y - speed.Y * way.X) > 8 && Game.Stage.FindAny<TargetFrameUI>() is { highLight.Enabled: true } && Seen(Own).cdReadyFire();
            }, 60);
            Game.Hand.Strike(Key.MouseLeft);
            Game.PlayUntil(() =>
            {
                foreach (var burst in bursts.SelectMany(Seen)) if (seen.Add(burst)) ahead.Add(Vector2.Dot(burst - Seen(enemy).GetPos(), enemy.Body.box2d.bodyForward));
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
            var open = Enumerable.Range(0, 36).Select(i => Vector2.Transform(Vector2.UnitX, Matrix3x2.CreateRotation(i * MathF.PI / 18))).First(way => XBox2D.FreeShare(place + way * 130, place + way * 60, static hit => hit.Tag != null) >= 1);
            Put(Own, place + open * 120, new(open.Y, -open.X));
            LookAt(place - Own.Body.GetPos());
            Game.Play(1);
            var seen = Game.Stage.Find("Airport_" + airport.team)!;
            Assert.Equal((isEnemy, isEnemy), (Battle.viWorld.AllowFire, seen.GetBelow<AirportUI>()!.isFront));
            Assert.Equal(airport.GetPos(), new(seen.Transform.Position.X, seen.Transform.Position.Z));
            Game.Hand.Strike(Key.MouseLeft);
            Assert.Equal((isEnemy, isEnemy), (isEnemy, Game.PlayUntil(() => airport.hp < life, 6)));
        }
    }

    [Fact]
    public void An_aircraft_that_was_shot_down_is_counted_by_the_one_and_missed_by_the_other()
    {
        Sail(side: 2, DeathmatchMap, Carrier);
        var (carrier, before) = (Enemies.Find(static seat => seat.Ship.ship_id == Carrier)!, Things());
        LookAt(FromBow(70));
        // The fan on the sea lights up for whom the far flight reaches, the button for whom the near one does.
        foreach (var (away, far, near) in new[] { (600, false, false), (230, true, false), (60, true, true) })
        {
            LayBeside(carrier, 70, away);
            Game.Play(1);
            Assert.Equal((away, far, near), (away, Hud.playerUI!.TorpedoCenter!.Object.Get<SeaMark>()!.Color.A > 0.7f, Buttons[0].Transform.Find("fireGuide")!.Object.Active));
        }
        Guard(carrier);
        Game.Hand.Strike(Key.MouseLeft);
        var flak = 0;
        Game.Reach(() =>
        {
            flak += Seen("AirGunBullet").Count;
            Assert.All(Game.Stage.Scenery.Billows.OfType<FighterLine>().Where(static line => line.IsRunning), static line => Assert.Equal(SideColors.Own, line.Object.Get<SeaMark>()!.Color));
            // Nobody shoots at his own side's.
            Assert.All(Seen("AirGunBullet"), place => Assert.True(Vector2.Distance(place, carrier.Body.GetPos()) < Vector2.Distance(place, Own.Body.GetPos())));
            return Hud.playerUI!.guns.Exists(static cell => cell.deadIcon is { Object.IsActive: true });
        }, 15);
        Assert.True(flak > 0);
        Game.Play(0.3f);
        var cell = Hud.playerUI!.guns.Find(static cell => cell.deadIcon!.Object.IsActive)!;
        Assert.True(int.Parse(cell.cdTime.Text) > Fight.Gunnery.Reloading(Own, Fight.Frame).Max(static gun => gun.reload) / 10 + 2);
        Assert.False(Hud.killPanel.plhitGo.Active);

        Guard(Own);
        var (wait, since) = (int.Parse(cell.cdTime.Text), Fight.Frame);
        Send(carrier, Weapon(carrier));
        Game.Reach(static () => Hud.killPanel.plhitGo.Active, 15);
        Game.Play(1);
        // What others lose costs him nothing.
        Assert.Equal(wait - (Fight.Frame - since) / 10f, int.Parse(cell.cdTime.Text), 1.5f);
        Assert.Equal("X", Hud.killPanel.plhitGo.GetBelow<Label>()!.Text[..1]);
        IsLeftAsBefore(before);
        foreach (var ship in new[] { Own, carrier })
            Assert.All(Seen(ship).runway!.runwayTrans.Children, aircraft => Assert.Equal((true, SideColors.Of(ship == Own)), (aircraft.Object.Active, aircraft.Object.GetBelow<Model>()!.SideColor)));

        // The next ones are not lost, and whoever comes back from the ground waits for none.
        Guard(Mates[0]);
        Game.Reach(() => !Hud.playerUI.guns.Exists(static cell => cell.cdTime.Enabled), 90);
        Game.Hand.Strike(Key.MouseLeft);
        Game.Play(1);
        Assert.Equal((true, false), (cell.cdTime.Enabled, cell.deadIcon!.Object.IsActive));
        Strike(carrier, Own);
        Game.Reach(() => Own.Body.IsDead());
        Game.Reach(() => !Own.Body.IsDead());
        Game.Play(1);
        Assert.Equal(Fight.Gunnery.Reloading(Own, Fight.Frame).Count(), Hud.playerUI.guns.Count(static cell => cell.cdTime.Enabled));

        // Nobody else hits any, and he misses none.
        void Guard(Seat by) { foreach (var seat in Fight.Seats) seat.Ship.df = seat == by ? 25_000u : 0; }
    }

    [Fact]
    public void A_submarine_dives_and_rises_at_its_button_and_knows_its_air_and_others_who_are_near()
    {
        Sail(side: 1, DeathmatchMap, Narwhal);
        var (ship, air, enemy) = (Own.Body, ((PlayerController)Battle.pc).oxygenFore!, Enemies.Find(static seat => seat.Body.CheckHasDiveSkill())!);
        var (plate, mark) = (Seen(enemy).shipUI!.Object, Seen(enemy).shipTrans.Object.Get<ShipMatController>()!.subRender!.Object);
        // So far that no mate comes near enough to hear her.
        LayBeside(enemy, 90, 280);
        foreach (var seat in Enemies) if (seat != enemy) Strike(Own, seat);
        Assert.Equal(1, air.FillAmount);
        var shots = 0;
        Battle.remoteWorld!.addBullet += (_, by, _) => shots += by.isPlayer ? 1 : 0;
        Game.Stage.Keyboard.Press(Key.Space);
        Game.Play(1);
        Assert.True(shots > 0);
        Game.Hand.Strike(Key.MouseRight);
        using (Fight.Enter()) Fight.Depths.Order(enemy, true);
        Game.Play(4);
        shots = 0;
        Game.Play(1);
        Assert.Equal(0, shots);
        Game.Stage.Keyboard.Release(Key.Space);
        Assert.All(new[] { Own, enemy }, static diver => Assert.InRange(Seen(diver).shipTrans.Position.Y, -5, -1));
        Assert.Equal((true, "dive_can_up", true, false, false, false), (ship.IsSubmerged, Buttons[1].bg.SpriteName, air.Object.IsActive, Hud.detectedHint.Active, plate.IsActive, mark.IsActive));
        Assert.Null(Game.Stage.FindAny<TargetFrameUI>());
        Assert.Equal("Diving cannot use turrets", Refusal(Key.Space));
        LayBeside(enemy, 90, 20);
        Game.Play(1);
        Assert.Equal((true, "BATTLE_DETECTED", true, true), (Hud.detectedHint.Active, Hud.detectedHint.GetBelow<Label>()!.keyText, plate.IsActive, mark.IsActive));
        var left = air.FillAmount;
        Assert.InRange(left, 0.1f, 0.95f);
        LayBeside(Mates.Find(static seat => seat.Body.property.basePro.weapon.passive.Contains(ShipDB.PASSIVE_DEPTH_BOMB))!, 90, 40);
        Game.Reach(() => Seen("DepthBomb").Count > 0, 5, fault: "Depth charges fall unseen");

        Game.Hand.Strike(Key.MouseRight);
        Game.Play(5);
        Assert.InRange(Seen(Own).shipTrans.Position.Y, -0.7f, 0.7f);
        Assert.Equal((false, "dive_can_down", false), (ship.IsSubmerged, Buttons[1].bg.SpriteName, Hud.detectedHint.Active));
        Assert.NotNull(Game.Stage.FindAny<TargetFrameUI>());
        Assert.True(air.FillAmount > left);

        // Whoever has run out of it comes up, and stays there.
        Game.Hand.Strike(Key.MouseRight);
        Game.Play(5);
        Assert.True(ship.IsSubmerged);
        Game.Reach(() => !ship.IsSubmerged, 200);
        Assert.False(Game.PlayUntil(() => ship.IsSubmerged, 12), "She dives again by herself");

        // Nobody listens for whom he has sunk.
        LayBeside(enemy, 90, 20);
        Game.Reach(() => air.FillAmount > 0.6f, 60);
        Game.Hand.Strike(Key.MouseRight);
        Game.Reach(() => Hud.detectedHint.Active, 10);
        Strike(enemy, Own);
        Game.Play(1);
        Assert.Equal((true, false), (ship.IsDead(), Hud.detectedHint.Active));
    }

    /// <summary>Three weapons, and the air of a submarine.</summary>
    static (bool, bool, bool, bool) Controls => (Buttons[0].Object.IsActive, Buttons[1].Object.IsActive, Buttons[2].Object.IsActive, Hud.pc.itemOxygen!.IsActive);

    static FireBtn[] Buttons => Battle.pc is PlayerController { firstSkillBtn: { } first, secondSkillBtn: { } second, thirdSkillBtn: { } third } ? [first, second, third] : [];

    /// <summary>What the captain reads when he presses a button; empty if it does its work.</summary>
    string Refusal(Key trigger)
    {
        var before = Hud.killPanel.msgHint.Object.IsActive;
        Game.Stage.Keyboard.Press(trigger);
        var heard = Sounds(0.2f);
        Game.Stage.Keyboard.Release(trigger);
        Game.Play(0.2f);
        var why = Hud.killPanel.msgHint is { Object.IsActive: true, Alpha: > 0 } hint ? hint.keyText : "";
        // It is heard, too, save what he reads while the guns go on.
        if (!before && why is not ("" or "Target is Out of turrets' range")) Assert.Contains("TouchWarn", heard);
        return why;
    }
}
