using System.Numerics;
using Tessarn.Harbour;
using Tessarn.Shared.Sim;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Rooms.Battle;

/// <summary>At sea a ship does what its row in the table says.</summary>
public sealed class ShipRowTests : FightTest
{
    const int Level = 3, SonarReach = 50;
    /// <summary>The rudder gives a twentieth of the speed in radians, of which the water takes a sixth.</summary>
    const float TurnOfSpeed = 0.05f * 5 / 6;

    public static TheoryData<int> Ships()
    {
        Tables.Load();
        return [.. Enumerable.Range(0, ShipDB.LobbyShips)];
    }

    [Theory, MemberData(nameof(Ships))]
    public void A_ship_sails_turns_mends_and_hears_as_its_row_says(int ship)
    {
        var fight = BeginStill(0, 2, ship, Submarine);
        var (own, boat, row) = (fight.Seats[0], fight.Seats[3], ShipDB.pros[ship]);
        var body = own.Body;
        Assert.Equal(row.hp[Level], body.GetMaxHp());

        // Full ahead, half of the gears, hard over, and then let go.
        Near(row.speed, Sail(gear: 5).Speed);
        Near(row.speed * 3 / 5, Sail(gear: 3).Speed);
        var (speed, turn) = Sail(gear: 5, rudder: 5);
        // A fifth of the thrust goes into the tightest turn, and a ship drifts outwards in it.
        Assert.InRange(speed / row.speed * MathF.Sqrt(1 + turn * turn), 0.78f, 0.84f);
        Near(-row.speed * TurnOfSpeed, turn);
        Near(row.speed * TurnOfSpeed * 2 / 5, Sail(gear: 5, rudder: -2).Turn);
        (speed, turn) = Sail(gear: 0, rudder: 5);
        Assert.True(speed < row.speed * 0.02f && MathF.Abs(turn) < 0.01f, $"adrift at {speed}, turning by {turn}");

        // So many seconds mend a ship from the keel up.
        while (fight.Frame % 50 != 1) Step(fight);
        body.KillHp(row.hp[Level] / 2);
        var before = body.GetCurrentHp();
        Step(fight, 500);
        Near(row.hp[Level] * 50f / row.repair, body.GetCurrentHp() - before);

        fight.Depths.Order(boat, down: true);
        Step(fight, 35);
        Put(boat, body.GetPos() + new Vector2(0, SonarReach * row.sonar * 0.97f));
        Assert.True(Notices());
        Put(boat, body.GetPos() + new Vector2(0, SonarReach * row.sonar * 1.03f));
        Assert.False(Notices());

        bool Notices() { using var visit = fight.Enter(); return body.Notices(boat.Body); }

        (float Speed, float Turn) Sail(int gear, int rudder = 0)
        {
            Put(own, new(-200, -400));
            Board(own);
            for (var frame = 0; frame < 60; frame++)
            {
                SailAhead(fight, own, rudder, gear);
                Step(fight);
            }
            return (body.GetLinearSpeed(), body.box2d.GetAngularVelocitys());
        }
    }

    static void Near(float expected, float actual) => Assert.InRange(actual / expected, 0.98f, 1.02f);

    /// <summary>A ship that runs into another lies against its side, neither inside nor before it.</summary>
    [Theory, MemberData(nameof(Ships))]
    public void Hulls_are_as_long_and_wide_as_they_look(int ship)
    {
        var fight = BeginStill(0, 2, ship);
        var (own, other, row) = (fight.Seats[0], fight.Seats[1], ShipDB.pros[ship]);
        Put(own, new(-200, -400));
        Put(other, new(-200, -399 + (row.length + row.width) / 2), MathF.PI / 2);
        var nearest = float.MaxValue;
        for (var frame = 0; frame < 40; frame++)
        {
            SailAhead(fight, own, gear: 1);
            Step(fight);
            nearest = MathF.Min(nearest, other.Body.GetPos().Y - own.Body.GetPos().Y);
        }
        Assert.Equal((row.length + row.width) / 2, nearest, 0.3f);
    }
}
