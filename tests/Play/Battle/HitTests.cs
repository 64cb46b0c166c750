using System.Numerics;
using Tessarn.Engine.Input;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Protocol.Links;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Battle;

/// <summary>What is seen to hit has hit, and what has hit is seen to.</summary>
public sealed class HitTests : SeaTest
{
    static readonly string[][] shots = [["Bullet", "SmallBullet"], ["Explosion_1", "Explosion_3"], ["paodan_inwater_big", "paodan_inwater_huge"]];

    /// <summary>Plays on, and counts the shells that fly meanwhile, and all shots that end on steel or in the water.</summary>
    /// <param name="also">Is done in each frame.</param>
    (int Flown, int Hits, int Splashes) Watch(float seconds, Action? also = null)
    {
        var (count, known) = (new int[shots.Length], shots.SelectMany(static names => names).SelectMany(Clones).ToHashSet());
        Game.PlayUntil(() =>
        {
            also?.Invoke();
            var now = shots.Select(names => names.SelectMany(Clones).ToList()).ToList();
            for (var i = 0; i < count.Length; i++) count[i] += now[i].Count(it => !known.Contains(it));
            known = [.. now.SelectMany(static it => it)];
            return false;
        }, seconds);
        return (count[0], count[1], count[2]);
    }

    static CannonProperty? Gun(Seat of, GUN_TYPE type) => of.Body.property.cannons.Find(gun => gun.GetGunType() == type);

    /// <summary>No game is quite where the servers are: there a shell may miss a hull on which it lies here, or hit the one beside it.</summary>
    [Theory, InlineData(GUN_TYPE.GUN_HE_CANNON), InlineData(GUN_TYPE.GUN_SUB_GUN)]
    public void Shells_burst_on_the_enemies_that_the_servers_say_they_have_struck_and_on_no_others(GUN_TYPE type)
    {
        Sail(side: 2, DeathmatchMap, Battleship);
        var enemy = Afloat.Find(seat => Gun(seat, type) != null)!;
        var mate = Mates.Find(seat => !seat.Body.CheckHasDiveSkill() && Gun(seat, type) != null)!;
        LayBeside(enemy, 90);
        LayBeside(mate, 30);
        Game.Play(1);
        foreach (var (by, at) in new[] { (Own, enemy), (enemy, Own), (enemy, mate) })
            foreach (var (beside, isHit) in new[] { (-0.3f, true), (-0.3f, false), (0.3f, true), (0.3f, false) })
                Ends(by, at, beside, isHit, isHit);
        // Nothing harms a mate, but steel is steel.
        Ends(Own, mate, -0.3f, isTold: false, isSeen: true);
        // What flies low would meet her before it falls beside her.
        if (type == GUN_TYPE.GUN_HE_CANNON) Ends(Own, mate, 0.3f, isTold: false, isSeen: false);
        var diver = Enemies.Find(static seat => seat.Body.CheckHasDiveSkill())!;
        LayBeside(diver, 90, 40);
        Game.Reach(() => Seen(diver).phyShip.IsSubmerged);
        Ends(Own, diver, -0.3f, isTold: false, isSeen: false);
        // Over a slow line the servers hear late of what he fires.
        Assert.Equal((1, 1, 0), Fire(type, Own, enemy, -0.3f, isTold: true, late: 2));

        void Ends(Seat by, Seat at, float beside, bool isTold, bool isSeen)
        {
            var what = $"from {by.Id} to {at.Id}, {beside} beside her, {(isTold ? "a hit" : "a miss")}";
            Assert.Equal((what, (1, isSeen ? 1 : 0, isSeen ? 0 : 1)), (what, Fire(type, by, at, beside, isTold)));
        }
    }

    /// <summary>A shell flies over a ship and comes down so far from her side.</summary>
    /// <param name="isTold">Whether it hits her by the servers' word.</param>
    (int Flown, int Hits, int Splashes) Fire(GUN_TYPE type, Seat by, Seat at, float beside, bool isTold, int late = 0, Action? also = null)
    {
        var (world, gun, hull) = (Battle.remoteWorld!, Gun(by, type)!, at.Body);
        var from = Geometry.GunPosition(by.Body, gun);
        var over = Vector2.Normalize(hull.GetPos() - from);
        var way = hull.GetPos() + over * (hull.property.size.X / 2 + beside) - from;
        var shot = new PB_TN_FireCmd { gun_id = (uint)gun.id, type = type };
        shot.bullets.Add(new() { ang = Geometry.AngleTo(way), distance = way.Length() });
        var gunner = world.GetShipById(by.Id)!;
        var reach = type == GUN_TYPE.GUN_SUB_GUN ? gunner.FlyLow(from, Vector2.Normalize(way), way.Length(), out _) : way.Length();
        var counts = (by == Own ? world.GetLocalFrame() : world.frame) + gunner.FramesToLand(0, reach) + late;
        var known = Seen("paodan_inwater_big").ToHashSet();
        world.addBullet!(shot, gunner, 0);
        return Watch(2, () =>
        {
            also?.Invoke();
            // Water rises beside a ship, but above a boat that has dived.
            foreach (var splash in Seen("paodan_inwater_big").Where(known.Add)) Assert.Equal(hull.IsSubmerged, Geometry.IsOnHull(hull, splash));
            if (!isTold || Fight.Frame < counts) return;
            Strike(by, at, 1, type);
            isTold = false;
        });
    }

    /// <summary>His orders reach the servers late, and so does their word reach him.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void A_salvo_that_a_hitch_or_the_line_has_held_up_is_seen_to_hit_all_the_same(bool isHitch)
    {
        Sail(side: 2, DeathmatchMap, Battleship);
        LayBeside(Afloat[0], 90);
        LookAt(FromBow(90));
        Game.Play(2);
        var network = (MemoryNetwork)Network.Default;
        if (isHitch)
        {
            network.Advance(1000);
            Game.Stage.Frame(1);
            Game.Play(0.1f);
        }
        else network.Loss = 1;
        Game.Hand.Strike(Key.MouseLeft);
        Game.Play(0.5f);
        network.Loss = 0;
        var (_, hits, splashes) = Watch(3);
        Assert.True(hits > splashes, $"{hits} hits and {splashes} splashes");
    }

    [Fact]
    public void A_shell_is_seen_to_fly_until_it_bursts_on_the_hull()
    {
        Sail(side: 2, DeathmatchMap, Battleship);
        LayBeside(Afloat[0], 90);
        Game.Play(1);
        var (ship, seen, flew, ends) = (Seen(Afloat[0]).phyShip, Bursts().ToHashSet(), 0d, new List<(double After, bool IsOnHull)>());
        Fire(GUN_TYPE.GUN_HE_CANNON, Own, Afloat[0], 1.5f, isTold: true, also: () =>
        {
            if (Clones("Bullet").Any()) flew = Game.Stage.Clock.Time;
            foreach (var at in Bursts().Where(seen.Add)) ends.Add((Game.Stage.Clock.Time - flew, Geometry.IsOnHull(ship, at, 0.5f)));
        });
        var (after, isOnHull) = Assert.Single(ends);
        Assert.InRange(after, 0, 0.05);
        Assert.True(isOnHull);
    }

    [Fact]
    public void Every_small_shell_that_the_captain_sees_fly_counts()
    {
        Sail(side: 2, DeathmatchMap, Carrier);
        LayBeside(Enemies[0], 90);
        LookAt(FromBow(90));
        Game.Play(2);
        Game.Stage.Keyboard.Press(Key.Space);
        var end = Game.Stage.Clock.Time + 6;
        var (flown, hits, splashes) = Watch(8, () => { if (Game.Stage.Clock.Time > end) Game.Stage.Keyboard.Release(Key.Space); });
        var dealt = Own.Tally.Damage;
        // Luck gives each hit a twentieth, or takes it.
        const int many = 20;
        for (var i = 0; i < many; i++) Strike(Own, Enemies[0], Own.Ship.sub_damage, GUN_TYPE.GUN_SUB_GUN);
        Assert.InRange((float)many * dealt / (Own.Tally.Damage - dealt), 0.96f * flown, 1.04f * flown);
        Assert.Equal((flown, 0), (hits, splashes));
    }

    [Fact]
    public void Bombs_burst_on_the_ship_that_they_were_dropped_over()
    {
        Sail(side: 1, DeathmatchMap, Carrier, friendsSide: 2);
        var enemy = Enemies.Find(static seat => Gun(seat, GUN_TYPE.GUN_PLANE) != null)!;
        LayBeside(enemy, 90, 100);
        // What is shot down falls into the sea.
        foreach (var seat in Fight.Seats) seat.Ship.df = 0;
        Send(enemy, Weapon(enemy));
        SeesBombs(enemy);
        LookAt(FromBow(90));
        Game.Play(1);
        Game.Hand.Strike(Key.MouseLeft);
        SeesBombs(Own);

        void SeesBombs(Seat by)
        {
            var before = by.Tally.Damage;
            var (_, hits, splashes) = Watch(8);
            Assert.Equal((by == Own, true, true, 0), (by == Own, by.Tally.Damage > before, hits > 0, splashes));
        }
    }

    [Fact]
    public void The_transport_s_shells_burst_on_the_ships_that_lose_points_by_them_though_they_sail_on()
    {
        Sail(side: 2, EscortMap);
        var (transport, mate) = (Fight.World.payloadObj[0].GetPos(), Mates[0]);
        foreach (var (seat, away) in new[] { (Own, 120), (mate, -120) }) Put(seat, transport + Vector2.UnitX * away, Vector2.UnitY);
        mate.Pilot.MayMove = true;
        Game.Stage.Keyboard.Press(Key.W);
        Game.Reach(() => Own.Body.GetLinearSpeed() > 6 && mate.Body.GetLinearSpeed() > 6);
        foreach (var seat in new[] { Own, mate })
        {
            using (Fight.Enter()) Fight.Casualties.Change(seat, -1, Fight.Frame);
            Assert.Equal((seat == Own, (1, 1, 0)), (seat == Own, Watch(2)));
        }
    }
}
