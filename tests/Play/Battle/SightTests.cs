/*
 * Plays battles and holds what the client draws against what the battle itself counts: torpedoes,
 * shells, crates, map marks, aircraft and the bars over ships. A test sails first, because the
 * ships, the fight and the client's world it works with belong to that battle. It then puts ships
 * where it wants them, lets the clock run and compares. Fight and the seats' Body give the
 * servers' side of the matter; Seen, Clones and Battle.remoteWorld give the client's. Many checks
 * run inside the condition handed to PlayUntil, so that they hold at each step and not merely at
 * the end.
 */
using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Input;
using Tessarn.Engine.Physics;
using Tessarn.Engine.Scenes;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Battle.World.Effects;
using Tessarn.Game.Battle.World.Models;
using Tessarn.Game.Flow;
using Tessarn.Game.Ui;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Base;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Battle;

/// <summary>What runs, flies and floats is seen where it is, and no longer than it is there.</summary>
public sealed class SightTests : SeaTest
{
    /// <summary>
    /// One salvo is fired from either side in turn. At each step the scene must hold exactly as
    /// many clones of the right look as torpedoes run, each torpedo with a clone near it.
    /// </summary>
    [Fact]
    public void Torpedoes_are_seen_on_their_whole_way_and_tell_whose_they_are()
    {
        Sail(side: 2);
        // The tubes come from a destroyer, and both shooters send the same ones, so the two rounds
        // differ in the shooter and his side and not in the weapon.
        var tubes = Weapon(Fight.Seats.First(static seat => seat.Ship.ship_id == Destroyer));
        foreach (var (by, look) in new[] { (Mates[0], "torpedoFriend"), (Enemies[0], "torpedo") })
        {
            LayBeside(by, 20, 90);
            Send(by, tubes);
            var most = 0;
            // The condition checks and counts before it answers. It ends the run once torpedoes
            // have been seen and none is left; without the first half it would end at the very
            // start, when none runs yet. Headings are measured against the first torpedo alone,
            // which suits a salvo that runs nearly parallel: 0.3 between two directions of length
            // 1 is about 17 degrees.
            Game.PlayUntil(() =>
            {
                var running = Battle.remoteWorld!.torpedosObj;
                var seen = Clones(look).ToList();
                // Equal counts rule out a clone that outlives its torpedo, which the search for a
                // near one below would not notice.
                Assert.Equal(running.Count, seen.Count);
                foreach (var torpedo in running) Assert.Contains(seen, it => Vector2.Distance(FromAbove(it.Position), torpedo.GetPos()) < 8);
                // They point to where they run.
                foreach (var it in seen)
                    Assert.InRange(Vector2.Distance(Vector2.Normalize(running[0].box2d.GetLinearVelocity()), FromAbove(it.Forward)), 0, 0.3f);
                most = Math.Max(most, running.Count);
                return most > 0 && running.Count == 0;
            }, 30);
            // Had nothing been launched, the comparisons above would have passed on empty lists.
            // This tells such a run from a good one.
            Assert.True(most > 0);
            // The scene must be empty of this look before the next shooter's round.
            Assert.Null(Game.Stage.Find(look + "(Clone)"));
        }
    }

    /// <summary>
    /// The steps build on each other: the first salvo empties the guns, the reload is heard, others
    /// fire, and he can fire again only when his guns are ready. The enemy is moved several times,
    /// so each later step places her anew.
    /// </summary>
    [Fact]
    public void A_salvo_is_seen_to_fly_to_its_target()
    {
        Sail(side: 2);
        var enemy = Enemies[0];
        Put(Own, Own.Body.GetPos(), FromBow(40));
        // She lies 35 off, square to the bow, and he looks the same way, so his salvo has a target
        // straight in his view.
        Put(enemy, Own.Body.GetPos() + FromBow(90) * 35, FromBow(90));
        LookAt(FromBow(90));
        Game.Play(1);
        SeesHisSalvoHit(enemy);
        // He hears when the guns are loaded again.
        var guns = Own.Body.property.cannons.First(static gun => gun.type == ShipDB.GUN_CANNON);
        // Listening goes on for one longer than the cool-down, so the sound of the reload has to
        // fall within it.
        Assert.Contains("Ship_Reload", Sounds(guns.coolDown + 1));
        SeesWhoseShellsFly(enemy);
        FiresWhereHeLooks(enemy);

        // Whom the servers put right is soon seen where she is.
        Put(enemy, enemy.Body.GetPos() + FromBow(0) * 8, enemy.Body.box2d.bodyForward);
        // The enemy's body has just jumped 8 along the captain's bow. The client's ship may take
        // this long to follow, and must then be within 1 of it.
        Game.Play(6);
        Assert.InRange(Vector2.Distance(enemy.Body.GetPos(), Seen(enemy).GetPos()), 0, 1);
        // A ship goes out of sight, too.
        foreach (var (share, isSeen) in new[] { (0.9f, true), (1.1f, false), (0.9f, true) })
        {
            // At 0.9 of the lock distance she is seen, at 1.1 she is not. The third round brings
            // her back, which a ship that is hidden for good would not pass.
            LayBeside(enemy, 90, GameConfig.LockDis * share);
            Game.Play(1);
            var (hull, plate) = (Seen(enemy).shipTrans.Object.Get<Model>()!, Seen(enemy).shipUI!);
            // The share stands on both sides of the comparison so that a failure names the round
            // it came from.
            Assert.Equal((share, isSeen, isSeen), (share, hull.Presence > 0, plate.Object.IsActive));
        }
    }

    /// <summary>
    /// Fires once and follows the shells until none is left, noting the greatest number at once,
    /// the nearest any came to the enemy and the time of the first damage. Then it works out from
    /// the damage how many of them struck.
    /// </summary>
    void SeesHisSalvoHit(Seat enemy)
    {
        Game.Hand.Strike(Key.MouseLeft);
        // The nearest starts at 1000 so that any real distance replaces it. A hitAt of 0 means
        // that nothing has been hit yet.
        var (most, nearest, hitAt) = (0, 1000f, 0.0);
        Game.PlayUntil(() =>
        {
            var shells = Seen("Bullet");
            // Only the first step with damage sets the time; later hits leave it alone.
            if (hitAt == 0 && Own.Tally.Damage > 0) hitAt = Game.Stage.Clock.Time;
            most = Math.Max(most, shells.Count);
            foreach (var shell in shells) nearest = MathF.Min(nearest, Vector2.Distance(shell, enemy.Body.GetPos()));
            return most > 0 && shells.Count == 0;
        }, 10);
        // The count is the greatest at any one step, so the shells of all his main guns must be in
        // the air together at some moment.
        Assert.Equal(Own.Body.property.cannons.Where(static gun => gun.type == ShipDB.GUN_CANNON).Sum(static gun => gun.gun_count), most);
        Assert.InRange(nearest, 0, 15);
        // They come down when they hit.
        Assert.InRange(Game.Stage.Clock.Time - hitAt, 0, 1.5);
        // At least every other strikes a ship that lies still.
        var dealt = Own.Tally.Damage;
        // One more blow with his ship's plain damage gives the measure of a single hit. The damage
        // of the salvo has to be noted before it, or this blow would count as part of it. With 9
        // shells, half is 4 in whole numbers, so the salvo must have done the work of 3.5 to 9.5
        // blows.
        Strike(Own, enemy, Own.Ship.damage);
        var byOne = Own.Tally.Damage - dealt;
        Assert.InRange(dealt / byOne, most / 2 - 0.5f, most + 0.5f);
    }

    /// <summary>What others fire has the colours of their sides.</summary>
    void SeesWhoseShellsFly(Seat enemy)
    {
        // The mate has to be one with the cannon skill, for he is to fire shells of the kind that
        // are looked for below.
        var mate = Mates.Find(static seat => seat.Body.HasSkill(ShipDB.SKILL_CANNON))!;
        foreach (var gunner in new[] { enemy, mate })
        {
            // The mate lies ahead and the enemy abeam, so the two gunners are not put on the same
            // spot.
            LayBeside(gunner, gunner == mate ? 0 : 90);
            gunner.Pilot.MayFire = true;
            // A shell more than 30 from its gunner has surely left the ship, so its tracer is
            // there to be looked at.
            Game.Reach(() => Seen("Bullet").Exists(shell => Vector2.Distance(shell, gunner.Body.GetPos()) > 30), 30);
            // He must cease fire here, or the wait for an empty sky at the end of the round might
            // not come to its end.
            gunner.Pilot.MayFire = false;
            Assert.Equal(SideColors.Of(gunner == mate), Game.Stage.FindAny<Tracer>()!.Color);
            // The next round takes whatever tracer it finds first. None of this gunner's may be
            // left by then, or the colour of the wrong side could be read.
            Game.Reach(() => Seen("Bullet").Count == 0, 10);
        }
    }

    /// <summary>Though he aims at nobody.</summary>
    void FiresWhereHeLooks(Seat enemy)
    {
        // The enemy lies 250 astern while he looks 60 degrees off the bow, so his view has no
        // target in it.
        LayBeside(enemy, 180, 250);
        LookAt(FromBow(60));
        // His guns may still be loading after the earlier salvo, and a strike before they are
        // ready would not send the whole of it.
        Game.Reach(() => !Fight.Gunnery.Reloading(Own, Fight.Frame).Any(), 60);
        Game.Play(1);
        Game.Hand.Strike(Key.MouseLeft);
        // Directions are measured from the middle of the ship though the guns stand elsewhere on
        // her. Past 50 that makes little difference.
        Game.Reach(() => Seen("Bullet").Exists(shell => Vector2.Distance(shell, Own.Body.GetPos()) > 50), 5);
        // Shells spread, so each may stray: 0.4 between two directions of length 1 is about 23
        // degrees.
        foreach (var shell in Seen("Bullet"))
            Assert.InRange(Vector2.Distance(FromBow(60), Vector2.Normalize(shell - Own.Body.GetPos())), 0, 0.4f);
    }

    /// <summary>
    /// The shot is handed straight to the client's world instead of being fired by a gunner, so its
    /// aim and its reach are known exactly.
    /// </summary>
    [Fact]
    public void Small_shells_burst_in_the_first_ship_on_their_way_though_it_is_the_captain_s_own()
    {
        Sail(side: 1, DeathmatchMap);
        // Any other ship will do that has a gun of the small kind; SmallGun gives null for one
        // that has none.
        var gunner = Fight.Seats.First(seat => seat != Own && SmallGun(seat) != null);
        LayBeside(gunner, 90);
        Game.Play(1);
        var gun = SmallGun(gunner)!;
        var way = Own.Body.GetPos() - Geometry.GunPosition(gunner.Body, gun);
        var shot = new PB_TN_FireCmd { gun_id = (uint)gun.id, type = GUN_TYPE.GUN_SUB_GUN };
        // The shot is aimed at the captain's ship but to twice her distance: from 60 away it would
        // fly 120. If it bursts at her all the same, it was she who stopped it and not the end of
        // its way.
        shot.bullets.Add(new() { ang = Geometry.AngleTo(way), distance = 2 * way.Length() });
        Battle.remoteWorld!.addBullet!(shot, Battle.remoteWorld.GetShipById(gunner.Id)!, 0);
        Game.Reach(() => Bursts().Any(), 10);
        // Single also asks that there be one burst and no more. Half her length is as far from her
        // middle as a hit on her can lie.
        Assert.InRange(Vector2.Distance(Bursts().Single(), Own.Body.GetPos()), 0, Seen(Own).GetLength() / 2);

        static CannonProperty? SmallGun(Seat of) => of.Body.property.cannons.Find(static gun => gun.type == ShipDB.GUN_SUB);
    }

    /// <summary>
    /// Follows one crate by its place: there at first, gone when a ship has lain on it, and back on
    /// the same spot at full size.
    /// </summary>
    [Fact]
    public void A_crate_is_seen_until_somebody_has_taken_it_and_comes_back_as_large_as_before()
    {
        Sail(side: 2, DeathmatchMap);
        // Near gives nothing when no crate lies within 1000, and the test fails here in that case.
        // What it keeps is a place, so it can go on asking about it when the crate is gone.
        var crate = Fight.Crates.Near(Own.Body.GetPos(), 1000)!.Value;
        Assert.Contains(Seen("Armor"), place => Vector2.Distance(place, crate) < 1);
        // A clone without a mesh would lie in the right place and still show nothing.
        Assert.All(Clones("Armor"), static it => Assert.Contains(it.Object.AllBelow<Model>(), static model => model.Mesh != null));
        // To be on the spot is all it takes; nobody has to press or send anything.
        Put(Enemies[0], crate, Vector2.UnitY);
        Game.Play(1.5f);
        Assert.DoesNotContain(Seen("Armor"), place => Vector2.Distance(place, crate) < 20);
        // She is moved away because a ship still lying there could take the crate again as soon as
        // it came back.
        LayBeside(Enemies[0], 180, 250);
        Game.Reach(() => Seen("Armor").Exists(place => Vector2.Distance(place, crate) < 1), 50);
        Assert.All(Clones("Armor"), static it => Assert.Equal(Vector3.One, it.LocalScale));
    }

    /// <summary>
    /// Asks the small map directly, with ships and walls set up by hand, who is visible at which
    /// distance, behind which wall and at which depth.
    /// </summary>
    [Fact]
    public void The_map_shows_the_enemies_that_the_team_sees_or_hears()
    {
        Sail(side: 1, CaptureMap, Submarine);
        var (map, world) = (Hud.battleMap, Battle.remoteWorld!);
        // The enemy must be able to dive, as the last two questions are asked of her under water.
        var enemy = world.ships.Find(static ship => ship.team != GameBattle.selfTeamId && ship.CheckHasDiveSkill())!;

        Assert.True(IsSeen(150));
        Assert.False(IsSeen(GameConfig.LockDis + 10));
        // A low wall hides nobody; a normal one at the same distance does.
        Assert.True(IsSeen(150, XBox2D.LOW_WALL_DEF));
        Assert.False(IsSeen(150, XBox2D.NORMAL_WALL_DEF));
        // From here on she is dived, and nothing brings her up again. The questions about a
        // surfaced enemy therefore have to come first. Dived, she is lost at 150 but still noticed
        // at 20.
        enemy.Active(new() { diving_depth = 5 });
        Assert.False(IsSeen(150));
        Assert.True(IsSeen(20));

        bool IsSeen(float distance, string? wall = null)
        {
            // A new physics world for each question keeps the wall of the last one out of the
            // next.
            XBox2D.InitWorld();
            if (wall != null) new b2BodyDef(XBox2D.b2dWorld, false, null).CreateFixture(b2PolygonShape.Box(1, 50), wall);
            // The sides lie opposite each other on one line, each ship at the place of her side.
            // For a distance of 150 the enemies lie at 75 and the own side at -75, with the wall
            // between them.
            foreach (var ship in world.ships) ship.box2d.SetTransform1(new(ship.team == enemy.team ? distance / 2 : -distance / 2, 0), 0);
            // The list is read only after a refresh, since it would otherwise still tell of the
            // former places.
            map.Refresh();
            return map.visiableShipObj.Contains((int)enemy.id);
        }
    }

    /// <summary>
    /// Launches aircraft with no enemy ahead, reads the hint and then watches each marked plane
    /// step by step: where it is on the screen, whether it flies forwards and whether its ring
    /// points the same way.
    /// </summary>
    [Fact]
    public void Aircraft_fly_out_below_the_clock_and_whoever_sends_them_at_nobody_reads_that_they_return()
    {
        // As a share of the screen's height, counted upwards.
        const float underTheClock = 0.86f;
        Sail(side: 2, DeathmatchMap, Carrier);
        Game.Play(6);
        // Those on deck need no mark.
        Assert.Empty(Marks());
        Game.Hand.Strike(Key.MouseLeft);
        var hint = Hud.killPanel.msgHint;
        Game.Reach(() => hint.Object.IsActive, 1);
        Assert.Equal("No enemy ahead: aircraft will return", hint.keyText);
        // Keeps where each plane was at the step before, to tell which way it has moved.
        var (marks, places) = (0, new Dictionary<Transform, Vector3>());
        // The condition never holds, so the watch lasts its whole 7 and the checks run at every
        // step of it.
        Game.PlayUntil(() =>
        {
            foreach (var mark in Marks())
            {
                marks++;
                var plane = mark.Transform.Parent!;
                var seen = Camera.Main!.WorldToViewport(plane.Position);
                Assert.True(seen is { X: > 0.2f and < 0.8f, Y: > 0.2f and < underTheClock, Z: > 0 }, seen.ToString());
                // A plane seen for the first time has no former place and is given its present
                // one, which makes its way zero.
                var way = plane.Position - places.GetValueOrDefault(plane, plane.Position);
                // Ways under 0.05 are let through. They say little of a direction, and a way of
                // length zero cannot be normalised: the result is no number and would fail the
                // comparison.
                Assert.True(way.Length() < 0.05f || Vector3.Dot(Vector3.Normalize(way), plane.Forward) > 0, "It flies tail first");
                Assert.True(Vector3.Dot(plane.Forward, mark.Transform.Forward) > 0, "Its ring points back");
                places[plane] = plane.Position;
            }
            return false;
        }, 7);
        // This counts marks and steps together, not planes: 5 planes watched for 30 steps make
        // 150. Without it, a sky without marks would pass.
        Assert.True(marks > 150);

        IEnumerable<FighterLine> Marks() => Game.Stage.Scenery.Billows.OfType<FighterLine>().Where(static line => line.IsRunning);
    }

    /// <summary>
    /// The two rows differ in the captain's side and in whose ship is sunk in the second half, an
    /// enemy's or a mate's.
    /// </summary>
    [Theory, InlineData(1, true), InlineData(2, false)]
    public void Bars_flames_and_soot_tell_how_much_of_a_ship_is_left(int side, bool isEnemySunk)
    {
        Sail(side, DeathmatchMap);
        Seat[] watched = [Own, Enemies[0]];
        // Flames have to start somewhere between 0.7 and 0.45 of the life. The shares must fall
        // from round to round, because LeaveHer can only take life away.
        foreach (var (life, burns) in new[] { (0.7f, false), (0.45f, true) })
        {
            foreach (var seat in watched) LeaveHer(seat, life);
            Game.Play(1.5f);
            foreach (var seat in watched)
            {
                var (isOwn, ship, bar) = (seat == Own, Seen(seat), Seen(seat).shipUI!.lifeBar);
                // His own bar is read from its picture and the enemy's from its numbers. Soot is
                // asked of his own ship alone, at half of what is lost: 0.15 with 0.7 left and
                // 0.275 with 0.45. The enemy's must stay at 0.
                Assert.Equal((isOwn, life, burns), (isOwn, life, Burns(ship)));
                // The crew mends her all the while. Bars that nobody sees stand still.
                Assert.Equal(life, isOwn ? bar.lifeBar.FillAmount : (float)bar.curLife / bar.maxLife, 0.05f);
                Assert.Equal(isOwn ? (1 - life) / 2 : 0, Soot(ship), 0.03f);
            }
        }
        // So they do while another lies sunk.
        var others = Battle.remoteWorld!.ships.Select(ship => Fight.SeatOf(ship.id)!).Except(watched).ToList();
        // With isEnemySunk true this finds a ship that is not ours, otherwise one that is. The
        // watched ones are left out above, as they must stay afloat.
        var sunk = others.Find(seat => IsOurs(seat) != isEnemySunk)!;
        Strike(others.Find(seat => seat.Team != sunk.Team)!, sunk);
        Game.Play(1);
        // Each takes a blow of 15 hundredths of her full life from the other side. The comparison
        // below allows 5, so a bar that had stood still would be found out.
        foreach (var seat in watched) Strike(others.Find(other => other.Team != seat.Team)!, seat, seat.Body.GetMaxHp() * 0.15f);
        Game.Play(1);
        foreach (var seat in watched) Assert.Equal(seat.Body.GetCurrentHp(), Seen(seat).shipUI!.lifeBar.curLife, seat.Body.GetMaxHp() * 0.05f);
    }

    /// <summary>What was lost out of sight is no hit any more.</summary>
    [Fact]
    public void Whoever_comes_into_sight_shows_at_once_how_much_is_left_of_her()
    {
        // The order matters: she goes out of sight, loses half her life there and then returns.
        // Hit in plain view, she would rightly show a fresh loss.
        Sail(side: 1, DeathmatchMap);
        var enemy = Afloat[0];
        LayBeside(enemy, 90, GameConfig.LockDis * 1.1f);
        Game.Play(1);
        LeaveHer(enemy, 0.5f);
        Game.Play(1);
        LayBeside(enemy, 90);
        IsSeenWithHalf();
        // To a captain who comes back to the battle all ships come into sight.
        GameCore.Instance.ReStart();
        // After the restart the captain has to be back at sea before any ship can be looked for.
        Game.Reach(IsAtSea);
        IsSeenWithHalf();

        // Waits until her plate is up, then wants the bar at half and no trace of a fresh loss on
        // it. It looks her up by her seat each time, so it serves before and after the restart.
        void IsSeenWithHalf()
        {
            Game.Reach(() => Seen(enemy).shipUI!.Object.IsActive);
            Game.Play(0.2f);
            var bar = Seen(enemy).shipUI!.lifeBar;
            Assert.Equal(0.5f, bar.lifeBar.FillAmount, 0.05f);
            Assert.Equal(0, bar.recoverDrop!.Alpha);
        }
    }

    /// <param name="share">Of the life that a whole ship has.</param>
    void LeaveHer(Seat seat, float share)
    {
        const GUN_TYPE gun = GUN_TYPE.GUN_HE_CANNON;
        // A whole life of 1000 with 700 left and a share of 0.45 makes a loss of 250. The share
        // must be below what she has left, since the loss becomes an unsigned number and cannot be
        // negative.
        var (whole, lost) = (seat.Body.GetMaxHp(), seat.Body.GetCurrentHp() - share * seat.Body.GetMaxHp());
        var hit = new PB_TN_SC_HittedPlayer { hitted_player_id = seat.Id, hitted_point = (uint)lost, max_point = (uint)whole, type = gun };
        // The hit is handed in for the present frame and the fight is let go at the end of the
        // statement. Callers play on for a while before they look at the result.
        using (Fight.Enter()) Fight.Gunnery.Add(0, seat.Body.GetPos(), gun, Fight.Frame, hit);
    }
}
