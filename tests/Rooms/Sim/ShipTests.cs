using Tessarn.Game.Battle.Net;
using Tessarn.Game.Battle.Sim;
using Xunit;

namespace Tessarn.Tests.Rooms.Sim;

public class ShipTests
{
    [Fact]
    public void A_ship_reaches_its_top_speed_and_turns_with_the_rudder()
    {
        using var sea = new Sea(replay: true, ships: [2]);
        var ship = sea[1];
        sea.Step(gear: 5, times: 100);
        Assert.Equal(ship.GetMaxSpeed(), ship.GetLinearSpeed(), 0.01);
        Assert.True(ship.GetPos().Y > 60);

        sea.Step(gear: 5, turn: 5, times: 30);
        Assert.True(ship.GetRotation() > 0.5f, "starboard rudder turns clockwise");
        Assert.True(ship.GetPos().X > 5);
    }
}
