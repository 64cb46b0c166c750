using System.Numerics;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Rooms.Battle;

/// <summary>The computer's captains play as people would.</summary>
public sealed class RobotTests : FightTest
{
    /// <summary>A row of sea without land.</summary>
    static readonly Vector2 open = new(-200, -450);

    [Fact]
    public void They_fire_only_at_whom_they_can_see_after_a_moment_and_over_no_mate_s_deck_with_torpedoes()
    {
        var fight = Begin(Deathmatch);
        Restrain(fight, mayFire: static seat => seat.Id == 1);
        var (own, mate, enemy) = (fight.Seats[0], fight.Seats[2], fight.Seats[1]);
        var quietFrames = 0;
        Assert.Equal("", Fired(new(0, 450), new(300, 450)));
        quietFrames = 0;
        Assert.Equal("GUN_HE_CANNON", Fired(open + new Vector2(160, 0), new(300, 450)));
        Assert.InRange(quietFrames, 10, 30);
        // And all see at whom.
        Assert.Equal(Geometry.AngleTo(Vector2.UnitX), own.Body.GetViewAngle(), 0.1f);
        Assert.Equal("GUN_HE_CANNON GUN_TORPEDO", Fired(open + new Vector2(80, 0), new(300, 450)));
        Assert.Equal("GUN_HE_CANNON", Fired(open + new Vector2(80, 0), open + new Vector2(40, 0)));

        string Fired(Vector2 enemyAt, Vector2 mateAt)
        {
            fight.Gunnery.Load(own);
            told.Clear();
            for (var frame = 0; frame < 120; frame++)
            {
                foreach (var (seat, at) in ((Seat, Vector2)[])[(own, open), (enemy, enemyAt), (mate, mateAt)]) Put(seat, at);
                Step(fight);
                if (!told.OfType<PB_TN_FireCmd>().Any()) quietFrames++;
            }
            var shots = told.OfType<PB_TN_FireCmd>().Where(shot => shot.pid == own.Id).ToList();
            foreach (var shot in shots) Assert.True(Geometry.IsInArc(own.Body, Gun(own, shot.gun_id), shot.ang), $"Gun {shot.gun_id} doesn't bear");
            return string.Join(' ', shots.Select(static shot => shot.type).Distinct().Order());
        }
    }

    [Fact]
    public void They_sail_ships_like_the_player_s_and_the_same_on_both_sides()
    {
        for (var ship = 0; ship < ShipDB.LobbyShips; ship++)
        {
            var seats = Open(Deathmatch, Captain("me", new(ship, 4, 0, []))).Seats;
            foreach (var seat in seats)
            {
                Assert.InRange(ShipDB.pros[seat.Choice.ShipId].quality - ShipDB.pros[ship].quality, -1, 1);
                Assert.Equal(4, seat.Choice.Level);
                // Nor do the captains stand far above or below him.
                Assert.InRange((int)seat.User.trophy, 31, 169);
                Assert.InRange((int)seat.User.level, 2, 4);
            }
            Assert.Equal(Side(seats, TEAM_TYPE.TEAM_1), Side(seats, TEAM_TYPE.TEAM_2));
        }

        static IEnumerable<int> Side(IEnumerable<Seat> seats, TEAM_TYPE team) =>
            seats.Where(seat => seat.Team == team).Select(static seat => seat.Choice.ShipId);
    }

    /// <summary>An enemy lies near him, and another a little farther off on the other side.</summary>
    [Theory, InlineData("has dived"), InlineData("is whole")]
    public void They_leave_who_has_dived_or_is_whole_for_who_can_be_sunk(string other)
    {
        var fight = Open(Deathmatch, Captain("me", new(Submarine, 3, 0, [])), Captain("mate", new(Cruiser, 3, 0, [])));
        Restrain(fight);
        var (own, near, far) = (fight.Seats[2], fight.Seats[1], fight.Seats[3]);
        foreach (var seat in fight.Seats) Put(seat, new(450, (seat.Team == TEAM_TYPE.TEAM_1 ? 200 : -450) + 20 * seat.Id));
        Put(own, open);
        Put(near, open - new Vector2(40, 0));
        Put(far, open + new Vector2(80, 0));
        Board(near);
        if (other == "has dived") fight.Depths.Order(near, down: true);
        else far.Body.KillHp(far.Body.GetMaxHp() * 9 / 10);
        Step(fight, 60);
        Assert.Equal(other == "has dived", near.Body.IsSubmerged);
        Assert.Equal(Geometry.AngleTo(Vector2.UnitX), own.Body.GetViewAngle(), 0.1f);
    }

    [Fact]
    public void A_newcomer_meets_worse_gunners_but_not_where_players_fight_each_other()
    {
        // Chance has its share in one battle, but less in several.
        int[] ships = [Battleship, Cruiser, Destroyer];
        Assert.InRange(ships.Sum(ship => Harm(Newcomer(ship))) / ships.Sum(ship => Harm(Veteran(ship))), 0.1f, 0.95f);
        var foe = Newcomer(Battleship) with { Id = "foe", Team = 2 };
        Assert.Equal(Harm(Veteran(Battleship), foe), Harm(Newcomer(Battleship), foe));
        // Nor for who takes one along.
        var friend = Veteran(Battleship) with { Id = "friend" };
        Assert.Equal(Harm(Veteran(Battleship), friend), Harm(Veteran(Battleship), friend with { Wins = 0 }));

        static BattleCaptain Newcomer(int ship) => Veteran(ship) with { Wins = 0 };
        float Harm(params BattleCaptain[] captains) => Side(UnderFire(0, captains), TEAM_TYPE.TEAM_2).Sum(static seat => seat.Tally.Damage);
    }

    /// <summary>Friends understand each other, which counts where there is more to do than to sink ships.</summary>
    [Fact]
    public void Each_friend_who_comes_along_brings_a_better_gunner_on_the_other_side()
    {
        var fight = UnderFire(1, Veteran(Battleship), Veteran(Battleship) with { Id = "friend" });
        Assert.InRange(Miss(fight.Seats[1]) / Miss(fight.Seats[3]), 1.4f, 4);

        // How far from their mark his shells fall.
        float Miss(Seat gunner)
        {
            var falls = from shot in told.OfType<PB_TN_FireCmd>()
                where shot.pid == gunner.Id
                from shell in shot.bullets
                select Geometry.GunPosition(gunner.Body, Gun(gunner, shot.gun_id)) + Geometry.Direction(shell.ang) * shell.distance;
            return falls.Average(static at => Vector2.Distance(open, at));
        }
    }

    static BattleCaptain Veteran(int ship) => Captain("me", new(ship, 3, 0, []));

    /// <summary>Five enemies fire at a ship that lies still.</summary>
    Fight UnderFire(int mode, params BattleCaptain[] captains)
    {
        var fight = Open(mode, captains);
        Restrain(fight, mayFire: static seat => seat.Team == TEAM_TYPE.TEAM_2);
        foreach (var (i, seat) in Side(fight, TEAM_TYPE.TEAM_2).Index()) Put(seat, open + new Vector2(230 + 12 * i, 0));
        var own = fight.Seats[0];
        foreach (var mate in Side(fight, TEAM_TYPE.TEAM_1)) Put(mate, new(mate.Id * 20, 450));
        Put(own, open);
        for (var frame = 0; frame < 2900; frame++)
        {
            own.Body.AddHp(int.MaxValue, false);
            Step(fight);
        }
        return fight;
    }

    [Fact]
    public void A_submarine_that_is_hit_goes_down_and_comes_up_when_it_is_left_alone()
    {
        var fight = Begin(Deathmatch, Submarine);
        var (own, enemy) = (fight.Seats[0], fight.Seats[1]);
        Restrain(fight);
        Step(fight, 100);
        Assert.Equal(DiveStatus.CAN_DOWN, own.Body.diveStatus);
        Hit(fight, enemy, own, 10);
        Step(fight, 45);
        Assert.Equal(DiveStatus.CAN_UP, own.Body.diveStatus);
        Step(fight, 130);
        Assert.Equal(DiveStatus.CAN_DOWN, own.Body.diveStatus);
    }
}
