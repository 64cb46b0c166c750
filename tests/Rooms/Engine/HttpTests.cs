using System.Net;
using System.Net.Sockets;
using System.Text;
using Tessarn.Engine.Http;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Timing;
using Xunit;

namespace Tessarn.Tests.Rooms.Engine;

public sealed class HttpTests
{
    // What the server says before it falls silent.
    [Theory]
    [InlineData("", HttpState.TimedOut)]
    [InlineData("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nall", HttpState.TimedOut)]
    [InlineData("HTTP/1.1 404 Not Found\r\nContent-Length: 3\r\n\r\nall", HttpState.Finished)]
    [InlineData("", HttpState.Aborted)]
    public void Whatever_a_server_does_a_request_ends_and_says_how(string said, HttpState expected)
    {
        using var stage = new Stage(Clock.Driven(), new Content("none"));
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        var answer = Answer();
        var told = new List<HttpState>();
        // Who gets an answer has time enough for it.
        var timeout = TimeSpan.FromSeconds(expected == HttpState.TimedOut ? 0.2 : 60);
        var request = new HttpRequest($"http://{server.LocalEndpoint}/", ended => told.Add(ended.State)) { Timeout = timeout }.Send();
        if (expected == HttpState.Aborted) request.Abort();
        stage.Frame(0.1);
        Assert.Equal([expected], told);
        if (expected != HttpState.Finished) Assert.Null(request.Response);
        else Assert.Equal((404, "all", false), (request.Response!.Status, request.Response.Text, request.Response.IsSuccess));
        // The line stays open until here: one that nobody holds is closed as garbage.
        GC.KeepAlive(answer);

        async Task<Socket> Answer()
        {
            var line = await server.AcceptSocketAsync();
            await line.SendAsync(Encoding.ASCII.GetBytes(said));
            return line;
        }
    }

    [Fact]
    public void A_server_gets_all_that_is_sent_and_knows_the_game_again()
    {
        using var stage = new Stage(Clock.Driven(), new Content("none"));
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        var asked = new List<string>();
        _ = Answer();
        for (var i = 0; i < 2; i++)
        {
            var request = new HttpRequest($"http://{server.LocalEndpoint}/")
            {
                Body = "Ahoy"u8.ToArray(), ContentType = "text/hail", Header = ("Key", "7"),
            }.Send();
            stage.Frame(0.1);
            Assert.Equal(HttpState.Finished, request.State);
            Assert.All(["POST / ", "Content-Type: text/hail\r\n", "Key: 7\r\n"], line => Assert.Contains(line, asked[i]));
        }
        Assert.Equal([false, true], asked.Select(static text => text.Contains("ship=Wren")));
        Assert.Contains("ship=Wren", HttpRequest.CookiesFor(new($"http://{server.LocalEndpoint}/")));

        async Task Answer()
        {
            while (true)
            {
                using var line = await server.AcceptSocketAsync();
                var (text, part, size) = ("", new byte[1000], 1);
                for (; size > 0 && !text.EndsWith("Ahoy"); text += Encoding.ASCII.GetString(part, 0, size)) size = await line.ReceiveAsync(part);
                asked.Add(text);
                await line.SendAsync("HTTP/1.1 200 OK\r\nSet-Cookie: ship=Wren\r\nConnection: close\r\nContent-Length: 0\r\n\r\n"u8.ToArray());
            }
        }
    }
}
