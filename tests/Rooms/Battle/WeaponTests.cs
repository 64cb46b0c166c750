/*
 * Fires the ships' weapons in staged fights and compares damage, reload, reach and targets with
 * the table, then does the same for the bonuses of crews and enhanced parts. A test mostly begins
 * a fight, places the ships, gives the order through Accept and steps the frames until the shot
 * has landed; Hits and told then show what happened. Accept can be given a later frame, so reloads
 * and heat are tried without stepping through the time between. Told has to be cleared wherever
 * earlier reports would be counted as well.
 */
using System.Numerics;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Base;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Rooms.Battle;

/// <summary>Each weapon does what its ship's row in the table says, to those whom it is meant for.</summary>
public sealed class WeaponTests : FightTest
{
    /// <summary>
    /// Level is the column of the row that the ships sail with, Away the distance of a target, and
    /// Seconds the time in which the slowest salvo must have landed.
    /// </summary>
    const int Level = 3, Away = 40, Seconds = 9;

    /// <summary>
    /// Makes one case for each kind of gun aboard a ship, however many guns of it she has. Air guns
    /// and depth charges are left out, for they fire without an order and have tests of their own.
    /// </summary>
    public static TheoryData<int, string> Weapons()
    {
        var weapons = new TheoryData<int, string>();
        for (var ship = 0; ship < ShipDB.LobbyShips; ship++)
            foreach (var type in ShipDB.pros[ship].guns.Select(static gun => gun.type).Distinct())
                if (type is not (ShipDB.GUN_ANTIAIR or ShipDB.GUN_ANTISUBMARINE)) weapons.Add(ship, type);
        return weapons;
    }

    [Theory, MemberData(nameof(Weapons))]
    public void A_salvo_takes_what_its_row_says_off_an_enemy_nothing_off_a_mate_and_comes_again_after_its_reload(int ship, string weapon)
    {
        var fight = BeginStill(Deathmatch, ship);
        var (own, enemy, mate, row) = (fight.Seats[0], fight.Seats[1], fight.Seats[2], ShipDB.pros[ship]);
        // The points are those of a single shell, torpedo or aircraft. Secondaries have no reload
        // here, as their heat limits them instead; the last case serves both main guns and
        // aircraft.
        var (points, reload) = weapon switch
        {
            ShipDB.GUN_SUB => (row.sub_damage[Level], 0),
            ShipDB.GUN_TORPEDO => (row.torpedo_damage[Level], row.torpedo_reload),
            _ => (row.damage[Level], row.reload),
        };
        // Nobody shoots the aircraft down on their way.
        TakeAirGuns([enemy]);
        var gun = Gun(own, weapon);
        Assert.Equal(0, Fire(mate));
        // Taken just before the shot, because the reload counts from this frame, while Fire itself
        // lets nine seconds pass.
        var fired = fight.Frame;
        // The sum is divided by the points of one hit and by the number in the salvo: three
        // torpedoes of 1000 that take 2900 together give 0.97, which passes. A count of 0 is
        // treated as 1.
        Assert.InRange(Fire(enemy) / (float)points / Math.Max(1, gun.gun_count), 0.95f, 1.05f);
        var ready = reload * GameConfig.PHYSIC_FRAME;
        // The early try must come first: once a shot is accepted, a new reload would begin and
        // spoil the other answer. Without a reload both tries succeed.
        Assert.Equal((reload == 0, true), (IsFiredAgain(ready - 5), IsFiredAgain(ready)));

        // What it takes off a ship that lies broadside ahead.
        long Fire(Seat target)
        {
            told.Clear();
            // The gun has just fired at the mate, so it is loaded again; otherwise the shot at the
            // enemy could be refused.
            fight.Gunnery.Load(own);
            Put(target, own.Body.GetPos() + own.Body.box2d.bodyForward * Away, own.Body.box2d.GetAngle() + MathF.PI / 2);
            Assert.True(Accept(fight, own, gun, target.Body.GetPos()));
            Step(fight, Seconds * GameConfig.PHYSIC_FRAME);
            // The target is moved astern to clear the place ahead for the next one.
            Put(target, own.Body.GetPos() - own.Body.box2d.bodyForward * Away);
            Assert.DoesNotContain(Hits(), hit => hit.hitted_player_id != target.Id);
            return Hits().Sum(static hit => hit.hitted_point);
        }

        // The frame is handed to Accept and not stepped to, so the fight itself stands still
        // between the two tries.
        bool IsFiredAgain(int after) => weapon == ShipDB.GUN_SUB || Accept(fight, own, gun, enemy.Body.GetPos(), fired + after);
    }

    /// <summary>From the middle of the ship, 1 is at her side, her bow or her stern.</summary>
    [Theory]
    [InlineData(0, 0.95f, true), InlineData(0, 1.05f, false), InlineData(0, -0.95f, true), InlineData(0, -1.05f, false)]
    [InlineData(0.9f, 0.4f, true), InlineData(1.2f, 0.4f, false), InlineData(-1.2f, 0, false)]
    public void A_shell_hits_the_hull_on_which_it_falls(float across, float along, bool isHit)
    {
        var fight = BeginStill(Deathmatch, Battleship);
        const float course = 0.7f;
        var (own, enemy) = (fight.Seats[0], fight.Seats[1]);
        // The enemy lies on a slanting course, so that a hull measured along the axes of the map
        // would give wrong answers.
        Put(enemy, own.Body.GetPos() + own.Body.box2d.bodyForward * Away, course);
        var gun = Gun(own, ShipDB.GUN_CANNON);
        // Half the width and half the length: for a hull 4 wide and 20 long, 0.95 along falls 9.5
        // from the middle and hits, while 1.05 falls at 10.5 and misses.
        var hull = new Vector2(ShipDB.pros[Battleship].width, ShipDB.pros[Battleship].length) / 2;
        Assert.True(Accept(fight, own, gun, enemy.Body.GetPos() + Geometry.Turned(hull * new Vector2(across, along), course)));
        Step(fight, 20);
        Assert.Equal(isHit, enemy.Body.dropHp > 0);
    }

    [Theory]
    [InlineData(ShipDB.GUN_CANNON, true), InlineData(ShipDB.GUN_SUB, false)]
    public void Shells_of_the_main_guns_fly_over_a_ship_between_and_those_of_the_secondaries_do_not(string weapon, bool isHit)
    {
        var fight = BeginStill(Deathmatch, Battleship);
        var (own, enemy, mate) = (fight.Seats[0], fight.Seats[1], fight.Seats[2]);
        var gun = Gun(own, weapon);
        var (from, ahead, broadside) = (own.Body.GetPos(), own.Body.box2d.bodyForward, own.Body.box2d.GetAngle() + MathF.PI / 2);
        // The mate lies halfway on the same line, broadside like the enemy, so a flat shot can't
        // pass him. He loses nothing in either case: he only stops the shells of the secondaries.
        Put(enemy, from + ahead * 80, broadside);
        Put(mate, from + ahead * 40, broadside);
        Assert.True(Accept(fight, own, gun, enemy.Body.GetPos()));
        Step(fight, 20);
        Assert.Equal((isHit, 0), (enemy.Body.dropHp > 0, mate.Body.dropHp));
    }

    [Fact]
    public void Aircraft_for_the_long_way_reach_whom_the_others_don_t_and_take_twice_as_long_to_be_ready()
    {
        const int away = 260;
        foreach (var isFar in new[] { false, true })
        {
            var fight = BeginStill(Deathmatch, Carrier);
            var (own, enemy) = (fight.Seats[0], fight.Seats[1]);
            // Nobody keeps air guns, so an enemy without damage means that the aircraft didn't get
            // there, not that they were shot down.
            TakeAirGuns(fight.Seats);
            Put(own, new(-200, -400));
            Put(enemy, new(-200 + away, -400));
            var (gun, at) = (Gun(own, ShipDB.GUN_PLANE), enemy.Body.GetPos());
            // The order is accepted either way, even when 260 is too far for the ordinary flight;
            // the difference shows only in the damage.
            Assert.True(Accept(fight, own, gun, at, isFar: isFar));
            // With a reload of 30 seconds the deck is ready after 300 frames, or after 600 when
            // the flight before was a far one.
            var ready = fight.Frame + ShipDB.pros[Carrier].reload * GameConfig.PHYSIC_FRAME * (isFar ? 2 : 1);
            Assert.Equal((false, true), (Accept(fight, own, gun, at, ready - 5), Accept(fight, own, gun, at, ready)));
            Step(fight, 150);
            Assert.Equal(isFar, enemy.Body.dropHp > 0);
        }
    }

    [Fact]
    public void Guns_fire_when_they_are_told_and_not_again_by_themselves()
    {
        var fight = BeginStill(Deathmatch);
        var own = fight.Seats[0];
        var gun = Gun(own, ShipDB.GUN_CANNON);
        own.Helm.Hear(new PB_TN_FireCmd { gun_id = (uint)gun.id, type = gun.GetGunType(), bullets = { new() { distance = Away } } });
        // Two reloads are waited out, so a gun that went on by itself would have fired a second
        // time.
        for (var frame = 0; frame < 2 * own.Body.GetReloadFrames(gun, isFarFlight: false); frame++)
        {
            // The captain's orders go on without a word about firing, as they do in a game.
            SailAhead(fight, own, gear: 0);
            Step(fight);
        }
        Assert.Single(told.OfType<PB_TN_FireCmd>());
    }

    [Fact]
    public void Secondary_guns_run_hot_and_after_a_rest_they_fire_as_long_again()
    {
        // The most shots that a full store of power pays for when nothing comes back between them.
        const int pause = 5, rest = 400, most = SubGunHeat.S_MAX_POWER / SubGunHeat.expend;
        var fight = BeginStill(Deathmatch, Battleship);
        var own = fight.Seats[0];
        var gun = Gun(own, ShipDB.GUN_SUB);
        var first = Burst(fight.Frame);
        // Some power returns in the pauses of five frames, so a burst may be longer than that, but
        // not more than twice as long.
        Assert.InRange(first, most, 2 * most);
        // The second burst starts 400 frames after the first has ended: with 30 shots that is 30 *
        // 5 + 400 = 550 frames after the beginning.
        Assert.Equal(first, Burst(fight.Frame + first * pause + rest));

        // Counts the shots up to the first refusal, one in five frames. The limit of 200 ends the
        // count for a gun that never runs hot.
        int Burst(int from) => Enumerable.Range(0, 200).TakeWhile(i => Accept(fight, own, gun, own.Body.GetPos() + new Vector2(50, 0), from + i * pause)).Count();
    }

    [Fact]
    public void Aircraft_whose_ship_has_sunk_have_no_deck_to_come_back_to()
    {
        var fight = BeginStill(Deathmatch, Carrier);
        var own = fight.Seats[0];
        Assert.True(Accept(fight, own, Gun(own, ShipDB.GUN_PLANE), Vector2.Zero));
        Step(fight, 5);
        Sink(fight, own);
        Step(fight, 5);
        // This has to be checked first, since Assert.All also passes on an empty list.
        Assert.NotEmpty(fight.World.planeObjs);
        Assert.All(fight.World.planeObjs, static plane => Assert.True(plane.lost));
    }

    /// <summary>Aircraft of one side fly over a ship, an airport or the transport. Nobody else has air guns.</summary>
    [Theory]
    [InlineData("a ship", 2, true), InlineData("a ship", 1, false), InlineData("a ship far off", 2, false)]
    [InlineData("a wreck", 2, false), InlineData("a ship without air guns", 2, false)]
    [InlineData("the airport of team 1", 2, true), InlineData("the airport of team 1", 1, false), InlineData("the airport of team 1 far off", 2, false)]
    [InlineData("the airport of team 2", 1, true), InlineData("the airport of team 2", 2, false)]
    [InlineData("the transport", 2, true), InlineData("the transport", 1, false), InlineData("the transport far off", 2, false)]
    public void Air_guns_fire_at_the_enemy_s_aircraft(string guns, int team, bool areShotDown)
    {
        var mode = guns.Contains("airport") ? Airport : guns.Contains("transport") ? Escort : Deathmatch;
        var fight = BeginStill(mode, guns == "a ship without air guns" ? Destroyer : Cruiser);
        var (own, owner) = (fight.Seats[0], fight.Seats.First(seat => (int)seat.Team == team));
        // In a deathmatch the first ship keeps her air guns, as she is the one on trial. In the
        // other modes no ship keeps any, so only the airport or the transport can shoot.
        TakeAirGuns(fight.Seats.Skip(mode == Deathmatch ? 1 : 0));
        var (airports, transport) = (fight.World.GetAirportModeObj(), fight.World.GetPayloadObj());
        // The words about distance are cut off first, so a place near and far off share one case.
        // The second value is the number that must be named as the shooter.
        var (at, by) = guns.Replace(" far off", "") switch
        {
            "the airport of team 1" => (airports!.team1Airport.GetPos(), airports.team1Airport.id),
            "the airport of team 2" => (airports!.team2Airport.GetPos(), airports.team2Airport.id),
            "the transport" => (transport!.GetPos(), transport.id),
            _ => (own.Body.GetPos(), own.Id),
        };
        if (guns == "a wreck") Sink(fight, own);
        if (guns.EndsWith("far off")) at += new Vector2(0, 90);
        Step(fight, 2);
        told.Clear();
        for (var i = 0; i < 22; i++)
        {
            // 22 flights of five cross the place from 20 on one side to 20 on the other. They
            // carry no damage, so their bombs can't sink what is on trial.
            fight.Squadrons.Send(null, (TEAM_TYPE)team, owner.Id, at + new Vector2(20, 0), at - new Vector2(20, 0), gun: 0, count: 5, damage: 0);
            Step(fight, 5);
        }
        var states = told.OfType<PB_TN_SC_PlaneState>().ToList();
        var lost = states.FindAll(static plane => plane.state == PLANE_STATE.PLANE_DEAD);
        // Where aircraft fall, the expected shooter must be the only one named; elsewhere none may
        // fall.
        Assert.Equal(areShotDown ? [by] : [], lost.Select(static plane => plane.byID).Distinct());
        Assert.Distinct(lost.Select(static plane => plane.id));
        // Who falls drops no bomb any more.
        Assert.All(lost, plane =>
        {
            // What follows the report of the loss, in the order in which it was told.
            var later = states.SkipWhile(it => it != plane);
            Assert.DoesNotContain(later, it => it.id == plane.id && it.state == PLANE_STATE.PLANE_BOMB);
        });
        // A deck takes longer to be ready again.
        Assert.All(lost, static plane => Assert.True(plane.param > 0));
    }

    [Theory]
    [InlineData(Destroyer, 20, true, true), InlineData(Destroyer, 40, true, false), InlineData(Destroyer, 20, false, false)]
    [InlineData(Cruiser, 20, true, false)]
    public void Depth_charges_hurt_an_enemy_who_dives_close_by_every_three_seconds(int hunter, float away, bool dives, bool isHurt)
    {
        var fight = BeginStill(Deathmatch, hunter, Submarine);
        var (own, boat, mate) = (fight.Seats[0], fight.Seats[3], fight.Seats[2]);
        // The enemies are sent far away, so that only the boat, which is brought back below, can
        // be hit.
        foreach (var enemy in Side(fight, TEAM_TYPE.TEAM_2)) Put(enemy, new(0, 400));
        foreach (var seat in (Seat[])[boat, mate])
            if (dives) fight.Depths.Order(seat, down: true);
        Step(fight, 35);
        // Boat and mate lie equally far off on opposite sides, so a mate who stays unhurt is
        // spared for his side and not for his distance.
        Put(boat, own.Body.GetPos() + new Vector2(away, 0));
        Put(mate, own.Body.GetPos() - new Vector2(away, 0));
        var seen = new HashSet<uint>();
        fight.World.showDepthBomb = by => seen.Add(by);
        told.Clear();
        Step(fight, 60);
        // 60 frames are six seconds, which makes two charges at one in three seconds.
        Assert.Equal(isHurt ? 2 : 0, Hits().Count());
        Assert.Equal((isHurt, isHurt), (told.OfType<PB_TN_SC_DepthBomb>().Any(it => it.id == own.Id), seen.Contains(own.Id)));
        Assert.Equal(0, mate.Body.dropHp);
        // A charge takes six times the df of the row, give or take a twentieth: a df of 50 gives
        // 300, and 285 to 315 pass.
        var points = ShipDB.pros[hunter].df[Level] * 6;
        foreach (var hit in Hits()) Assert.InRange(hit.hitted_point, 0.95 * points, 1.05 * points);
        // A wreck drops none.
        Sink(fight, own);
        Step(fight, 10);
        told.Clear();
        Step(fight, 60);
        Assert.Empty(Hits());
    }

    /// <summary>Rest, then each of ten bonuses of a crew alone: what it betters, and nothing else.</summary>
    [Fact]
    public void Each_bonus_of_a_crew_betters_its_own_figure_alone_and_more_under_a_captain_who_has_risen()
    {
        const int bonus = 400;
        (string Name, PB_TN_SC_CrewData Crew)[] bonuses =
        [
            ("main guns", new() { gun_reload = bonus }), ("secondary guns", new() { subgun_reload = bonus }),
            ("torpedoes", new() { torpedo_reload = bonus }), ("aircraft", new() { plane_reload = bonus }),
            ("armour against shells", new() { gun_defense = bonus }), ("against secondaries", new() { subgun_defense = bonus }),
            ("against torpedoes", new() { torpedo_defense = bonus }), ("against bombs", new() { plane_defense = bonus }),
            ("repair", new() { repair = bonus }), ("speed", new() { speed = bonus }),
        ];
        // Figures returns its ten values in the order of the bonuses above, and the loops compare
        // them by index. A new bonus therefore needs its figure at the same place.
        var bare = Figures(new());
        for (var i = 0; i < bare.Length; i++)
        {
            var (name, crew) = bonuses[i];
            var now = Figures(crew);
            for (var other = 0; other < bare.Length; other++)
            {
                // A bonus must lower its own figure by more than a twentieth and leave the others
                // exactly equal, which works only because Hurt rounds away the chance in its hits.
                var isRight = other == i ? now[other] < bare[other] * 0.95 : now[other] == bare[other];
                Assert.True(isRight, $"The bonus for {name} takes {bonuses[other].Name} from {bare[other]} to {now[other]}");
            }
            var later = Figures(crew, experience: 500)[i];
            Assert.True(later < now[i], $"The bonus for {name} is worth {now[i]}, and {later} under a captain of the highest level");
        }

        // Less is better in each: times, hits, and the reciprocals of shots and speed.
        float[] Figures(PB_TN_SC_CrewData crew, int experience = 100)
        {
            var fight = Begin(Deathmatch, Cruiser, crew);
            Step(fight);
            var (own, enemy) = (fight.Seats[0], fight.Seats[1]);
            own.Body.SetExp(experience);
            return
            [
                Reload(ShipDB.GUN_CANNON), 1f / Burst(), Reload(ShipDB.GUN_TORPEDO), Reload(ShipDB.GUN_PLANE),
                Hurt(GUN_TYPE.GUN_HE_CANNON), Hurt(GUN_TYPE.GUN_SUB_GUN), Hurt(GUN_TYPE.GUN_TORPEDO), Hurt(GUN_TYPE.GUN_PLANE),
                own.Body.GetRepair(), 1 / own.Body.GetMaxSpeed(),
            ];

            // The gun is made up, with a cooldown of 20 for each type, so differences come from
            // the crew and not from the ship's own guns.
            float Reload(string type) => own.Body.GetReload(new() { type = type, coolDown = 20 }, isFarFlight: false);
            // Chance has its share in a hit, but not in many.
            float Hurt(GUN_TYPE type)
            {
                const int hits = 400;
                var points = Enumerable.Range(0, hits).Sum(_ => (float)fight.Casualties.Blame(enemy, own, type, 1000, fight.Frame).hitted_point);
                // The mean is rounded to steps of 20 points: 987 and 975 both become 49. So the
                // small drift of chance over 400 hits seldom shows, while a real bonus does.
                return MathF.Round(points / hits / 20);
            }
            // Counts the shots until the secondary gun is too hot. More shots are better, so the
            // caller takes the reciprocal.
            int Burst()
            {
                var gun = Gun(own, ShipDB.GUN_SUB);
                return Enumerable.Range(0, 200).TakeWhile(i => Accept(fight, own, gun, own.Body.GetPos() + new Vector2(50, 0), fight.Frame + i * 5)).Count();
            }
        }
    }

    [Fact]
    public void Each_enhanced_part_of_each_ship_betters_its_own_figure_and_none_as_much_as_the_next_level()
    {
        const int parts = 4;
        for (var id = 0; id < ShipDB.LobbyShips; id++)
        {
            var row = ShipDB.pros[id];
            // The next level is the upper bound for an enhanced part, so the rows must reach one
            // level beyond Level.
            var (bare, next) = (Figures(Level), Figures(Level + 1));
            for (var part = 0; part < parts; part++)
            {
                var now = Figures(Level, part);
                for (var i = 0; i < parts; i++)
                {
                    // With 10000 hp now and 12000 at the next level, a better hull must lie
                    // strictly between the two, and the other three figures must not move.
                    var isRight = i == part ? now[i] > bare[i] && now[i] < next[i] : now[i] == bare[i];
                    Assert.True(isRight, $"{row.name} with {row.part[part]}: {row.part[i]} from {bare[i]} to {now[i]}");
                }
            }

            // Without a part, -1 matches no index, so none of the four flags is set.
            uint[] Figures(int level, int part = -1)
            {
                var ship = Shipyard.Build(new(id, level, 0, [.. Enumerable.Range(0, parts).Select(i => i == part)]));
                // Ships differ in their first and second weapon, so the table decides whether
                // torpedoes or guns supply the figure.
                var first = row.weapon.first == ShipDB.SKILL_TORPEDO ? ship.torpedo_damage : ship.damage;
                var second = row.weapon.second == ShipDB.SKILL_TORPEDO ? ship.torpedo_damage : ship.sub_damage;
                // The order has to be that of the flags handed to Build, because a part and its
                // figure are matched by index.
                return [ship.hp, first, second, ship.df];
            }
        }
    }
}
