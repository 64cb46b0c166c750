using System.Diagnostics;
using System.Globalization;
using System.Net.WebSockets;
using System.Text;
using System.Threading.Channels;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;

namespace Tessarn.Workbench.Crowd;

/// <summary>A player at the wire, who asks for what the game asks for, also when something is pushed to it.</summary>
sealed class Sailor(Uri server, Links links, Diary diary, int number) : IDisposable
{
    const int MostMsBetweenLines = 20_000;
    static readonly HttpClient http = new(new SocketsHttpHandler { UseCookies = false });

    readonly ClientWebSocket ear = new();
    readonly Channel<string> pushed = Channel.CreateUnbounded<string>();
    readonly Random random = new(number);
    string cookie = "none";
    Player me = null!;
    int heard;

    public string Id => me.id;
    public string Clan => me.clan;

    public async Task SignIn(string preset)
    {
        me = (await Ask(GameOrders.Login, new()
        {
            ["gameId"] = new Dictionary<string, string> { ["udId"] = $"crowd{number}+{preset}" }, ["loginType"] = 0, ["channel"] = 0,
            ["bundleId"] = "", ["deviceType"] = "", ["language"] = "en", ["needCreate"] = true, ["fps"] = 60, ["ctrMode"] = 0, ["region"] = "SE",
        })).Make<Player>();
        ear.Options.SetRequestHeader("Cookie", cookie);
        await ear.ConnectAsync(new($"ws://{server.Authority}/socket.io/?EIO=4&transport=websocket"), CancellationToken.None);
        _ = Listen();
        await Tell("40");
        await Tell($"42[\"{GameOrders.CheckIn}\"]");
    }

    Task Tell(string packet) => ear.SendAsync(Encoding.UTF8.GetBytes(packet), WebSocketMessageType.Text, true, CancellationToken.None);

    async Task Listen()
    {
        var buffer = new byte[4096];
        try
        {
            while (await ear.ReceiveAsync(buffer, CancellationToken.None) is { MessageType: WebSocketMessageType.Text, Count: var length })
                if (length == 1) await Tell("3");
                else pushed.Writer.TryWrite(Encoding.UTF8.GetString(buffer, 0, length));
        }
        catch (WebSocketException) { }
    }

    public async Task Join(string clan)
    {
        if (Clan == "") await Do(GameOrders.JoinClan, me.clan = clan);
    }

    /// <summary>Fills the command's keys in their order; "id" is the player's own.</summary>
    public Task<Variant> Do(string command, params object[] arguments)
    {
        var keys = LobbyCommand.Find(command)!.Keys;
        object[] values = keys.Count > arguments.Length ? [Id, .. arguments] : arguments;
        return Ask(command, keys.Zip(values).ToDictionary(static pair => pair.First.Name, static pair => pair.Second));
    }

    async Task<Variant> Ask(string command, Dictionary<string, object> body)
    {
        using var request = new HttpRequestMessage(HttpMethod.Post, new Uri(server, "lobby/" + command))
        {
            Content = new StringContent(JSON.Dump(body)),
            Headers = { { "Cookie", cookie } },
        };
        var begun = Stopwatch.GetTimestamp();
        using var response = await http.SendAsync(request);
        diary.Today.Commands.Add(Stopwatch.GetElapsedTime(begun));
        if (response.Headers.TryGetValues("Set-Cookie", out var cookies)) cookie = cookies.First().Split(';')[0];
        var reply = JSON.Load(Encoding.UTF8.GetString(SecureTools.DecompressFileLZMA(await response.Content.ReadAsByteArrayAsync())!));
        return reply["success"]!.Make<bool>() ? reply : throw new InvalidOperationException($"{command} was refused: {reply}");
    }

    /// <summary>Says something now and then, in the room or to the clan, and reads what the others say.</summary>
    public async Task Talk(string room, CancellationToken until)
    {
        var heardInRoom = 0;
        Task Pause() => Task.Delay(random.Next(MostMsBetweenLines), until);
        for (var pause = Pause(); !until.IsCancellationRequested;)
        {
            if (await Task.WhenAny(pause, pushed.Reader.WaitToReadAsync(until).AsTask()) == pause && !until.IsCancellationRequested)
            {
                if (random.Next(2) == 0) await Do(GameOrders.NewChatMsg, "Who sails with us tonight?");
                else await Do(GameOrders.NewRoomMsg, room, me.name, "Any moment now.", (int)TEAM_MODE.room);
                pause = Pause();
            }
            var news = new StringBuilder();
            while (pushed.Reader.TryRead(out var packet)) news.Append(packet);
            if (news.ToString().Contains(PushEvents.NEW_MSG, StringComparison.Ordinal))
                heard = (await Do(GameOrders.GetChatMsg, Clan, heard + 1))["idx"]!.Make<int>();
            if (news.ToString().Contains(PushEvents.ROOM_REFRESH, StringComparison.Ordinal))
                heardInRoom = (await Do(GameOrders.ListRoomMsg, room, heardInRoom, (int)TEAM_MODE.room))["total"]!.Make<int>();
        }
    }

    /// <summary>Fights the battle that waits, to its end or that of the evening.</summary>
    public async Task Fight(CancellationToken evening)
    {
        var address = (await Do(GameOrders.PollingMatch))["serverUrl"]!.ToString().Split(':');
        var voyage = new Voyage(me, diary);
        voyage.Begin(address[0], int.Parse(address[1], CultureInfo.InvariantCulture), links);
        if (await Task.WhenAny(voyage.Over, Task.Delay(Timeout.Infinite, evening)) == voyage.Over)
        {
            await voyage.Over;
            await Do(GameOrders.GetBattleResult);
        }
        voyage.End();
    }

    public void Dispose() => ear.Dispose();
}
