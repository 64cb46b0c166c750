using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Timing;
using Tessarn.Shared.Sim;
using Xunit;

namespace Tessarn.Tests.Rooms.Sim;

public class PacingTests
{
    static readonly Content none = new("/none");

    [Theory]
    // server, own, remote, buffered frame and round trip; then the length of an own and of a remote step, and the bars of the sign
    [InlineData(100, 101, 97, 99, 180, 0.1, 0.1, 3)]
    [InlineData(100, 95, 90, 94, 400, 0.058, 0.071, 2)]
    [InlineData(100, 121, 105, 105, 10, 1, 0.5, 3)]
    [InlineData(100, 56, 97, 97, 10, 0.02, 0.1, 3)]
    [InlineData(100, 100, 97, 97, 3000, 0.05, 0.1, 0)]
    public void The_next_second_is_played_in_as_many_steps_as_are_missing(int server, int own, int remote, int buffered, int ping, double ownStep, double remoteStep, int bars)
    {
        var stage = new Stage(Clock.Driven(), none);
        var sync = new SyncManager();
        sync.SendPing(static () => { });
        stage.Clock.Advance(ping / 1000.0);
        sync.RecvPong(true, server, own, remote, buffered);
        Assert.Equal((ownStep, remoteStep), (Math.Round(sync.GetLocalUpdateDt(), 3), Math.Round(sync.GetRemoteUpdateDt(), 3)));
        Assert.Equal((ping, bars), (sync.GetPing(), sync.GetNetLevel()));
    }

    [Fact]
    public void Eleven_silent_turns_end_the_link()
    {
        _ = new Stage(Clock.Driven(), none);
        var sync = new SyncManager();
        var sent = 0;
        for (var i = 0; i < 11; i++) sync.SendPing(() => sent++);
        Assert.Equal((1, false), (sent, sync.IsNeedDisconnect()));
        sync.SendPing(() => sent++);
        Assert.True(sync.IsNeedDisconnect());
        // The next battle begins with a line of its own.
        sync.Init();
        sync.SendPing(() => sent++);
        Assert.Equal((2, false), (sent, sync.IsNeedDisconnect()));
        for (var i = 0; i < 11; i++) sync.SendPing(() => sent++);
        Assert.True(sync.IsNeedDisconnect());
        sync.RecvPong(false, 0, 0, 0, 0);
        sync.SendPing(() => sent++);
        Assert.Equal((3, false), (sent, sync.IsNeedDisconnect()));
    }

    [Fact]
    public void One_late_answer_moves_the_estimate_little()
    {
        var smoother = new Smoother();
        smoother.Sample(100);
        Assert.Equal("RTT:100, RTTS:100, RTTD:50, RTO:200", smoother.ToString());
        smoother.Sample(500);
        Assert.Equal((200f, 112.5f), (smoother.RTT, smoother.RTTS));
    }
}
