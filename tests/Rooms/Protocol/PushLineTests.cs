/*
 * Checks that BestSocket calls again after losing its line, and keeps a line on which the servers
 * speak. Each test puts its own handler into harbour.Interfere, which counts the calls and plays
 * the servers by hand with Say. Reaches then runs the game's end until the line is up and the
 * test's condition holds, or a minute has passed.
 */
using System.Diagnostics;
using System.Net.WebSockets;
using System.Text;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Timing;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Harbour;
using Xunit;

namespace Tessarn.Tests.Rooms.Protocol;

/// <summary>The game's end of the line on which the servers speak first.</summary>
public sealed class PushLineTests
{
    /// <summary>
    /// Socket.IO packets as text: the opening, the accepted connection and a ping.
    /// </summary>
    const string Greeting = """0{"sid":"a","upgrades":[],"pingInterval":25000,"pingTimeout":20000}""", Welcome = """40{"sid":"a"}""", Ping = "2";

    /// <summary>How far the first call comes.</summary>
    public enum Step { Asked, Accepted, Greeted, Answered, Up }

    /// <param name="isSilent">The servers don't hang up, but nothing comes from them any more.</param>
    [Theory]
    [InlineData(Step.Asked, false), InlineData(Step.Asked, true)]
    [InlineData(Step.Accepted, false), InlineData(Step.Accepted, true)]
    [InlineData(Step.Greeted, false), InlineData(Step.Greeted, true)]
    [InlineData(Step.Answered, false), InlineData(Step.Answered, true)]
    [InlineData(Step.Up, false), InlineData(Step.Up, true)]
    public async Task Wherever_a_line_is_lost_the_game_calls_again(Step last, bool isSilent)
    {
        await using var harbour = await HarbourServer.Start(new() { Neighbours = false });
        var calls = 0;
        harbour.Interfere = async (context, next) =>
        {
            if (++calls > 1)
            {
                await next();
                return;
            }
            // Steps are compared by their order in the enum, and each takes in the ones before it.
            if (last > Step.Asked) await Speak(await context.WebSockets.AcceptWebSocketAsync());
            // Holds the request open until the game hangs up; ContinueWith swallows the
            // cancellation. Without the wait the handler returns and the line is cut.
            if (isSilent) await Task.Delay(Timeout.Infinite, context.RequestAborted).ContinueWith(static _ => { });
        };
        // Only a silent line has to be given up.
        var patience = isSilent ? TimeSpan.FromSeconds(1) : TimeSpan.FromHours(1);
        // With an hour's patience the second call has to come from the hang-up itself, as Reaches
        // gives up after a minute.
        Assert.True(Reaches(harbour, patience, () => calls > 1));

        async Task Speak(WebSocket line)
        {
            if (last >= Step.Greeted) await Say(line, Greeting);
            // Waits for the game's answer to the greeting, so that the line isn't lost before it.
            if (last >= Step.Answered) await line.ReceiveAsync(new byte[100], default);
            if (last >= Step.Up) await Say(line, Welcome);
        }
    }

    [Fact]
    public async Task A_line_stays_for_as_long_as_the_servers_speak()
    {
        await using var harbour = await HarbourServer.Start(new() { Neighbours = false });
        var (patience, calls, isOver) = (TimeSpan.FromSeconds(4), 0, false);
        harbour.Interfere = async (context, _) =>
        {
            calls++;
            using var line = await context.WebSockets.AcceptWebSocketAsync();
            await Say(line, Greeting);
            await Say(line, Welcome);
            // Pings for 6 seconds, longer than the patience of 4, so the line lasts if they count
            // as signs of life.
            for (var spoken = Stopwatch.StartNew(); spoken.Elapsed < 1.5 * patience; await Task.Delay(200)) await Say(line, Ping);
            isOver = true;
        };
        Assert.True(Reaches(harbour, patience, () => isOver));
        Assert.Equal(1, calls);
    }

    static Task Say(WebSocket line, string packet) => line.SendAsync(Encoding.UTF8.GetBytes(packet), WebSocketMessageType.Text, true, default);

    /// <summary>Calls these servers, until the line is up and that has come about.</summary>
    static bool Reaches(HarbourServer harbour, TimeSpan patience, Func<bool> condition)
    {
        using var stage = new Stage(Clock.Driven(), new Content("none"));
        var (isUp, comesAbout) = (false, false);
        var line = new BestSocket(new(harbour.Address, "socket.io/")) { LongestCall = patience, LongestSilence = patience };
        line.ConnectServer(() => isUp = true, static () => { }, static _ => { });
        // The limit of a minute is real time, while the stage is handed its time frame by frame.
        for (var waited = Stopwatch.StartNew(); !comesAbout && waited.Elapsed < TimeSpan.FromMinutes(1); Thread.Sleep(5))
        {
            stage.Frame(0.01);
            comesAbout = isUp && condition();
        }
        line.Close();
        return comesAbout;
    }
}
