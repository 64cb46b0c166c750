using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Input;
using Tessarn.Engine.Ocean;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Controls;
using Tessarn.Game.Battle.Hud;
using Tessarn.Game.Battle.Marks;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Battle.World.Models;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Base;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Battle;

/// <summary>What the captain's buttons do, and what his screen says of his weapons.</summary>
public sealed class TriggerTests : SeaTest
{
    const int Tempest = 10, Narwhal = 15;
    static readonly Key[] triggers = [Key.MouseLeft, Key.MouseRight, Key.Space];

    static FireBtn[] Buttons => [Controls.firstSkillBtn!, Controls.secondSkillBtn!, Controls.thirdSkillBtn!];

    /// <summary>Which of three weapons he has at hand, and the gauge of a submarine's air.</summary>
    static string AtHand => Signs.Showing(
        ("first", Buttons[0].Object), ("second", Buttons[1].Object), ("third", Buttons[2].Object), ("air", Hud.pc.itemOxygen));

    /// <summary>A button lights up for whom its weapon reaches.</summary>
    static bool Reaches(FireBtn button) => button.Transform.Find("fireGuide")!.Object.Active;

    /// <summary>The fan on the sea, by which tubes are aimed.</summary>
    static Transform Fan => Hud.playerUI!.TorpedoCenter!;

    /// <summary>How long mounts still load as the servers have it, in whole seconds.</summary>
    List<int> Reloading() => [.. Fight.Gunnery.Reloading(Own, Fight.Frame).Select(static gun => (int)(gun.reload + 9) / 10).Order()];

    /// <summary>The gauges on the own plate that count down.</summary>
    static IEnumerable<GunsCoolDown> Loading => Hud.playerUI!.guns.Where(static cell => cell.cdTime.Enabled);

    /// <summary>The plate says the same as the servers.</summary>
    void KnowsWhatLoads()
    {
        var shown = Loading.Select(static cell => int.Parse(cell.cdTime.Text)).Order();
        Assert.Equal(Reloading(), shown, static (server, shown) => Math.Abs(server - shown) <= 1);
    }

    /// <summary>How a weapon tells of itself: its hits in a line that adds them up, by a mark on whom it hits, and by its sound.</summary>
    sealed record Signature(string Mount, string Line, string Mark, string Sound)
    {
        public static Signature Of(string skill) => skill switch
        {
            ShipDB.SKILL_CANNON => new(ShipDB.GUN_CANNON, "Cannon", "CriticHitMark", "Ship_Fire1"),
            ShipDB.SKILL_TORPEDO => new(ShipDB.GUN_TORPEDO, "Torpedo", "TorpedoHitMark", "TorpedoLaunch"),
            ShipDB.SKILL_SUB => new(ShipDB.GUN_SUB, "SubGun", "NormalHitMark", "SubGunFire"),
            _ => new(ShipDB.GUN_PLANE, "Plane", "FighterHitMark", "fighterfly"),
        };
    }

    [Theory]
    [InlineData(Tempest), InlineData(Carrier), InlineData(Narwhal)]
    public void Each_button_hurts_the_enemy_with_its_own_weapon_and_the_plate_tells_when_that_may_fire_again(int ship)
    {
        Sail(side: 2, DeathmatchMap, ship);
        // A slow machine shows less, but all that its captain does.
        if (ship == Tempest) GameConfig.SetQuality(SceneDetail.Low);
        // Nobody shoots the aircraft down.
        foreach (var seat in Enemies) seat.Ship.df = 0;
        var (weapon, before, enemies) = (ShipDB.pros[ship].weapon, Things(), Afloat);
        Assert.Equal(ship == Narwhal ? "first second third air" : "first second third", AtHand);
        Assert.Distinct(Buttons.Select(static button => button.bg.SpriteName));
        foreach (var (i, skill) in new[] { weapon.first, weapon.second, weapon.third }.Index())
        {
            if (skill == ShipDB.SKILL_DIVE) continue;
            // Only some of the main guns bear so far ahead.
            var bearing = ship == Narwhal ? 0 : skill == ShipDB.SKILL_CANNON ? 20 : 70;
            AimsAndIsLoaded(skill, Buttons[i], enemies[i], bearing);
            Fires(skill, i, enemies[i], bearing);
            LayBeside(enemies[i], 180, 250);
        }
        ReadsWhyNot(ship, enemies[0]);
        IsLeftAsBefore(before);
        KnowsWhatIsLoadedAfterComingBack(ship, enemies[0]);
    }

    /// <summary>Button, fan and plate tell that he may fire.</summary>
    void AimsAndIsLoaded(string skill, FireBtn button, Seat enemy, float bearing)
    {
        var mount = Signature.Of(skill).Mount;
        var isTorpedo = mount == ShipDB.GUN_TORPEDO;
        LayBeside(enemy, bearing);
        LookAt(enemy.Body.GetPos() - Own.Body.GetPos());
        Game.Reach(() => Aimed().Contains(enemy.User.nickname), 5);
        if (isTorpedo) Assert.InRange(Vector2.Distance(FromBow(bearing), FromAbove(Fan.Forward)), 0, 0.2f);
        Game.Reach(() => Reloading().Count == 0, 60);
        Game.Play(0.3f);
        if (isTorpedo) Assert.True(Fan.Object.IsActive);
        if (skill is ShipDB.SKILL_SUB or ShipDB.SKILL_PLANE_NEAR) Assert.True(Reaches(button), "He isn't told that they reach her");
        Assert.Empty(Loading);
        Assert.EndsWith("_allow", button.bg.SpriteName);
        // Secondary guns have no gauges.
        var gauge = (mount == ShipDB.GUN_PLANE ? "ft" : mount) + "_ready";
        var ready = Hud.playerUI!.guns.Count(cell => cell.full.Enabled && cell.full.SpriteName == gauge);
        Assert.Equal((skill, mount == ShipDB.GUN_SUB ? 0 : MountsThatBear(mount, bearing)), (skill, ready));
    }

    int MountsThatBear(string mount, float bearing) => Own.Body.property.cannons.Count(gun => gun.type == mount && gun.Bears(bearing));

    /// <summary>Main guns fire together, tubes and aircraft one mount at a time, secondary guns as long as the button is held.</summary>
    void Fires(string skill, int place, Seat enemy, float bearing)
    {
        var (mount, line, mark, sound) = Signature.Of(skill);
        var (button, dealt) = (Buttons[place], Own.Tally.Damage);
        Game.Stage.Keyboard.Press(triggers[place]);
        var heard = Sounds(mount == ShipDB.GUN_SUB ? 1 : 0.6f);
        Assert.EndsWith("_fire", button.bg.SpriteName);
        // Only secondary guns grow hot, and tell it over their button.
        if (Controls.sgb is { powerBorder.Alpha: > 0 } heat)
            Assert.Equal((ShipDB.GUN_SUB, button.Transform.Position.X), (mount, heat.Transform.Position.X));
        Game.Stage.Keyboard.Release(triggers[place]);
        Game.Play(0.3f);
        foreach (var plane in Battle.remoteWorld!.planeObjs)
        {
            var turnsAt = Vector2.Distance(Own.Body.GetPos(), plane.GetFramePos(plane.total_fly_frame / 2));
            Assert.Equal(skill == ShipDB.SKILL_PLANE_FAR ? 450 : 200, turnsAt, 10f);
        }

        var fired = mount switch { ShipDB.GUN_CANNON => MountsThatBear(mount, bearing), ShipDB.GUN_SUB => 0, _ => 1 };
        Assert.Equal((skill, fired), (skill, Reloading().Count));
        if (mount == ShipDB.GUN_CANNON) Assert.Equal("norGun_notFire", button.bg.SpriteName);
        KnowsWhatLoads();
        Assert.All(Loading, static cell => Assert.InRange(cell.FrontDrop.FillAmount, 0, 0.5f));

        var (told, marked) = SeesItHit(skill, enemy, heard);
        Assert.Equal([new(line, (Own.Tally.Damage - dealt).ToString("N0"))], told);
        Assert.Equal(mark, marked);
        Assert.Superset(new HashSet<string> { sound, mount == ShipDB.GUN_TORPEDO ? "CannonHitWater" : "Explosion1" }, heard);
    }

    /// <summary>Until the line that adds up the hits has gone.</summary>
    /// <param name="heard">Takes what sounds meanwhile.</param>
    (Dictionary<string, string> Lines, string Mark) SeesItHit(string skill, Seat enemy, HashSet<string> heard)
    {
        var (told, marked) = (new Dictionary<string, string>(), "");
        var (fromOwn, fromEnemy) = (1000f, 1000f);
        Game.PlayUntil(() =>
        {
            heard.UnionWith(Heard());
            var lines = Hud.killPanel.gridHit.Transform.Children.Where(static line => line.Object.IsActive).ToList();
            foreach (var line in lines) told[line.Object.Name] = line.Object.GetBelow<Label>()!.Text;
            if (Game.Stage.FindAny<TargetFrameUI>() is { center: { Alpha: > 0, SpriteName: var shown } }) marked = shown;
            foreach (var burst in Bursts())
            {
                fromOwn = MathF.Min(fromOwn, Vector2.Distance(burst, Own.Body.GetPos()));
                fromEnemy = MathF.Min(fromEnemy, Vector2.Distance(burst, enemy.Body.GetPos()));
            }
            return told.Count > 0 && lines.Count == 0;
        }, 12);
        Assert.True(fromOwn > 20, $"{skill} bursts {fromOwn} from the own ship");
        Assert.True(fromEnemy < 20, $"{skill} bursts {fromEnemy} from the enemy");
        Assert.False(Game.Stage.FindAny<TargetFrameUI>() is { center.Alpha: > 0 }, "The mark stays");
        return (told, marked);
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
            if (why.StartsWith("Torpedo")) Assert.False(Fan.Object.IsActive);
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
        Assert.NotEmpty(Loading);
        KnowsWhatLoads();
        var gauge = Loading.MaxBy(static cell => int.Parse(cell.cdTime.Text))!;
        var filled = gauge.FrontDrop.FillAmount;
        Game.Play(0.5f);
        Assert.InRange(gauge.FrontDrop.FillAmount, filled + 1e-4f, 1);
    }

    [Fact]
    public void Secondary_guns_fire_while_their_button_is_held_and_fall_silent_when_they_are_too_hot()
    {
        Sail(side: 1, DeathmatchMap, Tempest);
        var (heat, enemy) = (Controls.sgb!, Enemies[0]);
        var bearing = Own.Body.property.cannons.FindAll(static gun => gun.type == ShipDB.GUN_SUB && gun.Bears(90));
        LookAt(FromBow(90));
        ReadsWhetherTheyReach(enemy);

        var fired = new List<uint>();
        Battle.remoteWorld!.addBullet += (shot, ship, _) => { if (ship.isPlayer) fired.Add(shot.gun_id); };
        Assert.DoesNotContain("overHeat", Hold(3));
        // All that bear fire together.
        Assert.All(fired.Chunk(bearing.Count), static volley => Assert.Distinct(volley));
        var (fill, dealt) = (heat.cd.FillAmount, Own.Tally.Damage);
        Game.Play(4);
        Assert.InRange(heat.cd.FillAmount, 0.01f, fill - 0.01f);
        Assert.InRange(Own.Tally.Damage, 1, dealt * 1.5f);

        Assert.Contains("overHeat", Hold(12));
        Assert.True(heat.overHeat!.Enabled);
        // The alarm sounds once.
        Assert.DoesNotContain("overHeat", Sounds(1));
        Assert.Equal("Turrets Overheat", Refusal(Key.MouseRight));
        Assert.All(bearing, gun => Assert.True(fired.Count(id => id == gun.id) > 1, $"{gun.name} has stopped firing"));
        dealt = Own.Tally.Damage;
        Hold(5);
        Assert.Equal(dealt, Own.Tally.Damage);

        Game.Reach(() => !heat.overHeat.Enabled, 25);
        // A crew that has learnt it keeps them cool for longer.
        Battle.remoteWorld.selfShip.property.crewData.subgun_reload = Own.Crew.subgun_reload = 1000;
        Hold(16);
        Assert.True(Own.Tally.Damage > dealt);
        Assert.False(heat.overHeat.Enabled);

        // Plays with the button held, and until the last shells have landed.
        HashSet<string> Hold(float seconds)
        {
            Game.Stage.Keyboard.Press(Key.MouseRight);
            var heard = Sounds(seconds);
            Game.Stage.Keyboard.Release(Key.MouseRight);
            Game.Play(1.5f);
            return heard;
        }
    }

    /// <summary>The game measures how hot secondary guns are, and the servers only hold back who fires faster than any game.</summary>
    [Fact]
    public void No_shot_of_secondary_guns_is_lost_however_fast_they_are_fired()
    {
        const int battle = 3000;
        Sail(side: 1, DeathmatchMap, Tempest);
        var gun = Own.Body.property.cannons.Find(static gun => gun.type == ShipDB.GUN_SUB)!;
        var begin = Fight.Frame;
        Try("held", static (_, _) => true);
        Try("held until they are nearly too hot", static (heat, _) => heat.usePower + SubGunHeat.expend < heat.GetMaxPower());
        for (var pause = 5; pause < 15; pause++) Try($"tapped every {pause} frames", (_, frame) => frame % pause == 0);

        void Try(string button, Func<SubGunObject, int, bool> isDown)
        {
            var heat = new SubGunObject((ViewShipObj)Battle.remoteWorld!.selfShip.viewObj!);
            var (fired, lost) = (0, 0);
            for (var frame = 0; frame < battle; frame++)
            {
                heat.Update();
                heat.needFire = isDown(heat, frame);
                heat.Fire();
                if (!heat.isFire) continue;
                fired++;
                if (!Accept(begin + frame)) lost++;
            }
            Assert.True(fired > 100);
            Assert.Equal((button, 0), (button, lost));
            begin += 2 * battle;
        }

        bool Accept(int frame)
        {
            using var visit = Fight.Enter();
            var shot = new PB_TN_FireCmd { pid = Own.Id, gun_id = (uint)gun.id, type = GUN_TYPE.GUN_SUB_GUN, bullets = { new() { distance = 50 } } };
            return Fight.Gunnery.Accept(Own, shot, frame, late: 0);
        }
    }

    /// <summary>Secondary guns don't reach as far as the others.</summary>
    void ReadsWhetherTheyReach(Seat enemy)
    {
        const string tooFar = "Target is Out of turrets' range";
        var (range, sight) = (GameConfig.SubGunRange, GameConfig.LockDis);
        foreach (var (away, said) in new[] { (sight + 50, ""), (range + 20, tooFar), (60, "") })
        {
            LayBeside(enemy, 90, away);
            Game.Play(3);
            var dealt = Own.Tally.Damage;
            Assert.Equal((away, said), (away, Refusal(Key.MouseRight)));
            Assert.Equal((away, away == 60), (away, Reaches(Buttons[1])));
            if (said == "") continue;
            Game.Play(2);
            Assert.Equal(dealt, Own.Tally.Damage);
        }
    }

    [Fact]
    public void A_newcomer_reads_that_his_torpedoes_spare_his_mates()
    {
        Sail(side: 2, DeathmatchMap);
        Assert.Equal("first second", AtHand);
        Me.statistic.win = 0;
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
            var isUnhurt = target.Body.GetCurrentHp() == target.Body.GetMaxHp();
            Assert.Equal((isMate, isMate), (isTold, isUnhurt));
            LayBeside(target, 180, 250);
            Game.Reach(static () => Battle.remoteWorld!.torpedosObj.Count == 0, 30);
            Game.Play(3);
        }

        static bool IsTold() => Hud.killPanel.msgHint is { Object.IsActive: true, Alpha: > 0, keyText: FontDB.TEAMMATES_SAFE };
    }

    [Fact]
    public void An_aircraft_that_was_shot_down_is_counted_by_the_one_and_missed_by_the_other()
    {
        Sail(side: 2, DeathmatchMap, Carrier);
        var (carrier, before) = (Enemies.Find(static seat => seat.Ship.ship_id == Carrier)!, Things());
        LookAt(FromBow(70));
        SeesHowFarAircraftReach(carrier);
        var gauge = LosesAircraftTo(carrier);
        ShootsDownThoseOf(carrier, gauge);
        IsLeftAsBefore(before);
        foreach (var ship in new[] { Own, carrier })
            foreach (var aircraft in Seen(ship).runway!.runwayTrans.Children)
                Assert.Equal((true, SideColors.Of(IsOurs(ship))), (aircraft.Object.Active, aircraft.Object.GetBelow<Model>()!.SideColor));

        // The next ones are not lost.
        LetOnlyFire(Mates[0]);
        Game.Reach(() => !Loading.Any(), 90);
        Game.Hand.Strike(Key.MouseLeft);
        Game.Play(1);
        Assert.Equal((true, false), (gauge.cdTime.Enabled, gauge.deadIcon!.Object.IsActive));
        // Whoever comes back from the ground waits for none.
        Strike(carrier, Own);
        Game.Reach(() => Own.Body.IsDead());
        Game.Reach(() => !Own.Body.IsDead());
        Game.Play(1);
        Assert.Equal(Reloading().Count, Loading.Count());
    }

    /// <summary>The fan on the sea lights up for whom the far flight reaches, the button for whom the near one does.</summary>
    void SeesHowFarAircraftReach(Seat enemy)
    {
        foreach (var (away, far, near) in new[] { (600, false, false), (230, true, false), (60, true, true) })
        {
            LayBeside(enemy, 70, away);
            Game.Play(1);
            Assert.Equal((away, far, near), (away, Fan.Object.Get<SeaMark>()!.Color.A > 0.7f, Reaches(Buttons[0])));
        }
    }

    /// <returns>The gauge of one that was lost.</returns>
    GunsCoolDown LosesAircraftTo(Seat carrier)
    {
        LetOnlyFire(carrier);
        Game.Hand.Strike(Key.MouseLeft);
        var flak = 0;
        Game.Reach(() =>
        {
            foreach (var line in Game.Stage.Scenery.Billows.OfType<FighterLine>().Where(static line => line.IsRunning))
                Assert.Equal(SideColors.Own, line.Object.Get<SeaMark>()!.Color);
            foreach (var place in Seen("AirGunBullet"))
            {
                flak++;
                // Nobody shoots at his own side's.
                Assert.True(Vector2.Distance(place, carrier.Body.GetPos()) < Vector2.Distance(place, Own.Body.GetPos()));
            }
            return Hud.playerUI!.guns.Exists(static cell => cell.deadIcon is { Object.IsActive: true });
        }, 15);
        Assert.True(flak > 0);
        Game.Play(0.3f);
        var gauge = Hud.playerUI!.guns.Find(static cell => cell.deadIcon!.Object.IsActive)!;
        var longest = Fight.Gunnery.Reloading(Own, Fight.Frame).Max(static gun => gun.reload) / 10;
        Assert.True(int.Parse(gauge.cdTime.Text) > longest + 2, "A lost one takes no longer than the others");
        Assert.False(Hud.killPanel.plhitGo.Active);
        return gauge;
    }

    /// <summary>What others lose costs him nothing.</summary>
    void ShootsDownThoseOf(Seat carrier, GunsCoolDown gauge)
    {
        LetOnlyFire(Own);
        var (wait, since, count) = (int.Parse(gauge.cdTime.Text), Fight.Frame, Hud.killPanel.plhitGo);
        Send(carrier, Weapon(carrier));
        Game.Reach(() => count.Active, 15);
        Game.Play(1);
        Assert.Equal(wait - (Fight.Frame - since) / 10f, int.Parse(gauge.cdTime.Text), 1.5f);
        Assert.StartsWith("X", count.GetBelow<Label>()!.Text);
    }

    /// <summary>At aircraft: nobody else hits any, and he misses none.</summary>
    void LetOnlyFire(Seat by) { foreach (var seat in Fight.Seats) seat.Ship.df = seat == by ? 25_000u : 0; }

    [Fact]
    public void A_submarine_dives_and_rises_at_its_button_and_knows_its_air_and_others_who_are_near()
    {
        Sail(side: 1, DeathmatchMap, Narwhal);
        var (air, enemy) = (Controls.oxygenFore!, Enemies.Find(static seat => seat.Body.CheckHasDiveSkill())!);
        // So far that no mate comes near enough to hear her.
        LayBeside(enemy, 90, 280);
        foreach (var seat in Enemies) if (seat != enemy) Strike(Own, seat);
        Assert.Equal(1, air.FillAmount);
        DivesWhileHeFires(enemy);
        HearsAndIsHeard(enemy);
        var left = air.FillAmount;
        Assert.InRange(left, 0.1f, 0.95f);
        Rises();
        Assert.True(air.FillAmount > left);
        ComesUpWhenTheAirHasGone();

        // Nobody listens for whom he has sunk.
        LayBeside(enemy, 90, 20);
        Game.Reach(() => air.FillAmount > 0.6f, 60);
        Game.Hand.Strike(Key.MouseRight);
        Game.Reach(() => Hud.detectedHint.Active, 10);
        Strike(enemy, Own);
        Game.Play(1);
        Assert.Equal((true, false), (Own.Body.IsDead(), Hud.detectedHint.Active));
    }

    /// <summary>What tells a submarine of another one that dives: a warning, her name, and her shape in the water.</summary>
    static string Detected(Seat enemy)
    {
        var shape = Seen(enemy).shipTrans.Object.Get<ShipMatController>()!.subRender!;
        return Signs.Showing(("warning", Hud.detectedHint), ("name", Seen(enemy).shipUI!.Object), ("shape", shape.Object));
    }

    /// <summary>His guns fall silent though he holds their button.</summary>
    void DivesWhileHeFires(Seat enemy)
    {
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
        Assert.True(Own.Body.IsSubmerged);
        Assert.All(new[] { Own, enemy }, static diver => Assert.InRange(Seen(diver).shipTrans.Position.Y, -5, -1));
        Assert.Equal("dive_can_up", Buttons[1].bg.SpriteName);
        Assert.True(Controls.oxygenFore!.Object.IsActive);
        Assert.Null(Game.Stage.FindAny<TargetFrameUI>());
        Assert.Equal("Diving cannot use turrets", Refusal(Key.Space));
    }

    void HearsAndIsHeard(Seat enemy)
    {
        Assert.Equal("", Detected(enemy));
        LayBeside(enemy, 90, 20);
        Game.Play(1);
        Assert.Equal("warning name shape", Detected(enemy));
        Assert.Equal("BATTLE_DETECTED", Hud.detectedHint.GetBelow<Label>()!.keyText);
        LayBeside(Mates.Find(static seat => seat.Body.property.basePro.weapon.passive.Contains(ShipDB.PASSIVE_DEPTH_BOMB))!, 90, 40);
        Game.Reach(() => Seen("DepthBomb").Count > 0, 5, fault: "Depth charges fall unseen");
    }

    void Rises()
    {
        Game.Hand.Strike(Key.MouseRight);
        Game.Play(5);
        Assert.False(Own.Body.IsSubmerged);
        Assert.InRange(Seen(Own).shipTrans.Position.Y, -0.7f, 0.7f);
        Assert.Equal(("dive_can_down", false), (Buttons[1].bg.SpriteName, Hud.detectedHint.Active));
        Assert.NotNull(Game.Stage.FindAny<TargetFrameUI>());
    }

    /// <summary>And she stays there.</summary>
    void ComesUpWhenTheAirHasGone()
    {
        Game.Hand.Strike(Key.MouseRight);
        Game.Play(5);
        Assert.True(Own.Body.IsSubmerged);
        Game.Reach(() => !Own.Body.IsSubmerged, 200);
        Assert.False(Game.PlayUntil(() => Own.Body.IsSubmerged, 12), "She dives again by herself");
    }
}
