using Xunit;

namespace Tessarn.Tests.Rooms.Sim;

public class DetectionTests
{
    const int Destroyer = 2, Submarine = 13;

    [Theory]
    [InlineData(150, false, true)]
    [InlineData(350, false, false)]
    [InlineData(150, true, false)]
    [InlineData(30, true, true)]
    public void One_mate_who_notices_an_enemy_is_enough_and_a_recording_shows_it_anyway(float distance, bool isSubmerged, bool isShown)
    {
        foreach (var isRecording in new[] { false, true })
        {
            using var sea = new Sea(isRecording, ships: [Destroyer, Submarine, Destroyer]);
            sea.Activate(1, new(-400, 0));
            sea.Activate(2, new(distance, 0));
            sea.Activate(3, default);
            if (isSubmerged) sea[2].Active(new() { diving_depth = 5 });
            Assert.Equal(isShown || isRecording, sea.World.Shows(sea[2]));
            // The own side is known wherever it is, and a wreck to nobody.
            Assert.True(sea.World.Shows(sea[1]) && sea.World.Shows(sea[3]));
            sea[3].SetDead(10);
            Assert.Equal((isRecording, false), (sea.World.Shows(sea[2]), sea.World.Shows(sea[3])));
        }
    }

    [Fact]
    public void The_own_submarine_is_detected_only_under_water_and_near_an_enemy_who_is_afloat()
    {
        using var sea = new Sea(ships: [Submarine, Destroyer, Destroyer]);
        sea.Activate(2, new(30, 0));
        // A mate's sonar gives nobody away.
        sea.Activate(3, new(0, 30));
        Assert.False(sea.World.SelfIsDetectedOnDive());
        sea[1].Active(new() { diving_depth = 5 });
        Assert.True(sea.World.SelfIsDetectedOnDive());
        sea[2].SetDead(10);
        Assert.False(sea.World.SelfIsDetectedOnDive());
        sea.Activate(2, new(150, 0));
        Assert.False(sea.World.SelfIsDetectedOnDive());
    }
}
