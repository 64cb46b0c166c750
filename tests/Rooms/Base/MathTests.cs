using System.Numerics;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Timing;
using Tessarn.Shared.Base;
using Tessarn.Shared.Base.Spare;
using Xunit;

namespace Tessarn.Tests.Rooms.Base;

public class MathTests
{
    [Theory]
    [InlineData(190, -170), InlineData(-180, -180), InlineData(540, 180), InlineData(-190, 170)]
    public void Angles_stay_within_half_a_turn(float degrees, float expected) => Assert.Equal(expected, MathSP.ClampDegree180(degrees));

    [Theory]
    [InlineData(10, 30, 20), InlineData(30, 10, -20), InlineData(350, 10, 20), InlineData(10, 350, -20)]
    public void Turns_go_the_short_way(float from, float to, float turn)
    {
        Assert.Equal(turn, MathSP.DegreeDistance180(from, to), 0.001f);
        Assert.Equal(turn, MathSP.RadianToDegree(MathSP.RadianDistancePI(MathSP.DegreeToRadian(from), MathSP.DegreeToRadian(to))), 0.01f);
    }

    [Fact]
    public void Counter_clockwise_is_negative()
    {
        Assert.Equal(-90, MathSP.VectorAngle(Vector2.UnitX, Vector2.UnitY), 0.001f);
        Assert.Equal(new Vector3(0, 0, -1), MathSP.VectorRot(Vector3.UnitX, Vector3.UnitY, MathF.PI / 2), new Near());
        Assert.Equal(Vector3.UnitX, MathSP.VectorRot(Vector3.UnitX, Vector3.Zero, 1));
    }

    [Theory]
    [InlineData(1, 4, true), InlineData(1, 9, false), InlineData(1, -1, false), InlineData(3, 4, false), InlineData(-1, 4, false)]
    public void A_place_lies_between_four_sides_or_beyond_one_of_them(float x, float y, bool isOn)
    {
        Vector2 a = new(0, 0), b = new(2, 0), c = new(2, 8), d = new(0, 8), point = new(x, y);
        Assert.Equal((isOn, isOn), (MathSP.TestPoint(a, b, c, d, point), MathSP.TestPoint(d, c, b, a, point)));
    }

    [Theory, InlineData(60), InlineData(8)]
    public void What_follows_a_goal_comes_nearer_in_every_frame_and_never_passes_it(int frames)
    {
        float at = 0, speed = 0;
        for (var i = 0; i < 3 * frames; i++)
        {
            var before = at;
            at = MathSP.SmoothDamp(at, 10, ref speed, 1, 1f / frames);
            Assert.InRange(at, before + 1e-4f, 10);
            if (i == frames) Assert.InRange(at, 5, 8);
        }
        Assert.InRange(at, 9.5f, 10);
    }

    [Fact]
    public void No_gun_fires_twice_in_a_volley_and_a_share_of_nothing_is_nothing()
    {
        _ = new Stage(Clock.Driven(), new Content("none"));
        for (var volley = 0; volley < 20; volley++)
        {
            var guns = MathSP.GetRamdomArray(0, 4, 3);
            Assert.Equal((3, 3, true), (guns.Length, guns.Distinct().Count(), guns.All(static gun => gun is >= 0 and < 4)));
        }
        Assert.Equal([0, 1, 2, 3], MathSP.GetRamdomArray(0, 4, 6));
        Assert.Equal((0, 0.25f), (MathSP.Share(0, 0), MathSP.Share(1, 4)));
    }

    sealed class Near : IEqualityComparer<Vector3>
    {
        public bool Equals(Vector3 a, Vector3 b) => Vector3.Distance(a, b) < 1e-5f;
        public int GetHashCode(Vector3 v) => 0;
    }

    /// <summary>A ship that sails at 20 units a second, turns through north and dives, sampled ten times a second.</summary>
    [Theory]
    [InlineData(6), InlineData(3), InlineData(2), InlineData(3, 0.02f, -0.05f)]
    // A frame in which a sample ends before the next has come is a little shorter.
    [InlineData(6.3f, 0.2f)]
    public void A_sailing_ship_moves_steadily(float framesOfSample, float tolerance = 0.02f, float turn = 0.05f)
    {
        var stage = new Stage(Clock.Driven(), new Content("none"));
        var samples = new Queue<Vector4>();
        var pose = Vector3.Zero;
        float count = 0, time = 0;
        var change = Vector3.Zero;
        var depths = new Queue<Vector2>();
        float depth = 0, diveCount = 0, diveTime = 0, dive = 0;
        var frame = 0.1f / framesOfSample;
        for (var i = 0; i < 30 * framesOfSample; i++)
        {
            var sample = (int)(i / framesOfSample);
            if (i == 0 || sample > (int)((i - 1) / framesOfSample))
            {
                samples.Enqueue(new(sample * 2, 0, MathSP.ClampRadian((sample - 5) * turn), 0.1f));
                depths.Enqueue(new(sample * -2, 0.1f));
            }
            stage.Clock.Advance(frame);
            var (before, above) = (pose, depth);
            pose = MathSP.SmoothPosRotFrame(samples, pose, ref count, ref time, ref change, "Ship");
            depth = MathSP.SmoothDisFrame(depths, depth, ref diveCount, ref diveTime, ref dive);
            if (sample < 2) continue;
            Assert.Equal(20 * frame, pose.X - before.X, 20 * frame * tolerance);
            Assert.Equal(-20 * frame, depth - above, 20 * frame * tolerance);
            Assert.Equal(turn * 10 * frame, MathSP.RadianDistancePI(before.Z, pose.Z), 0.002f);
            Assert.True(samples.Count <= 3);
        }
    }

    [Fact]
    public void A_long_frame_never_shoots_past_the_newest_sample()
    {
        var stage = new Stage(Clock.Driven(), new Content("none"));
        var samples = new Queue<Vector4>([new(0, 0, 0, 0.1f), new(2, 0, 0, 0.1f)]);
        float count = 0, time = 0;
        var change = Vector3.Zero;
        stage.Clock.Advance(0.33);
        Assert.Equal(2, MathSP.SmoothPosRotFrame(samples, Vector3.Zero, ref count, ref time, ref change, "").X, 0.001f);
    }
}
