using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net.WebSockets;
using System.Text;
using Microsoft.AspNetCore.Http;
using SocketIOClient;
using SocketIOClient.Transport;
using Tessarn.Harbour;
using Tessarn.Harbour.Lobby;
using Tessarn.Harbour.Push;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

public sealed class HarbourTests : IDisposable
{
    /// <summary>Only what would never come takes so long.</summary>
    static readonly TimeSpan longest = TimeSpan.FromMinutes(1);

    readonly string folder = Directory.CreateTempSubdirectory("harbour").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    static async Task Until(Func<bool> condition)
    {
        for (var watch = Stopwatch.StartNew(); !condition(); await Task.Delay(5)) Assert.True(watch.Elapsed < longest);
    }

    Task<HarbourServer> Open() => HarbourServer.Start(new HarbourOptions { DataFolder = folder, Neighbours = false });

    [Fact]
    public async Task Accounts_sessions_and_repeated_requests_outlive_the_server()
    {
        var (id, cookie, left) = ("", "", 5000 - Tables.Lobby.shop.buyGold[0].gem);
        await using (var harbour = await Open())
        {
            using var captain = await Captain.Aboard(harbour, "a");
            (id, cookie) = (captain.Id, captain.Cookie);
            harbour.Grant(captain, static p => p.gem = 5000);
            Assert.Equal(left, (await captain.Do("exchange", 0)).Number("gem"));
        }
        await using (var harbour = await Open())
        {
            using var http = new HttpClient { BaseAddress = new(harbour.Address, "lobby/") };
            http.DefaultRequestHeaders.Add("Cookie", cookie);
            var body = new StringContent($$"""{"id":"{{id}}","exchangeIdx":0,"retry":true}""");
            var reply = Replies.Unpack(await (await http.PostAsync("exchange", body)).Content.ReadAsByteArrayAsync());
            Assert.Equal(left, reply.Number("gem"));
            using var captain = await Captain.Aboard(harbour, "a");
            Assert.Equal((id, left), (captain.Id, (await captain.Do("getPlayerAccount")).Number("gem")));
        }
    }

    [Fact]
    public async Task Whatever_a_captain_sees_in_the_lobby_he_sees_again_when_the_servers_have_started_anew()
    {
        object[] none = [];
        var (clock, room, code, before, gift) = ((TimeProvider?)null, "", "", new List<string>(), Notices.Gifts.Keys.First());
        for (var visit = 0; visit < 2; visit++)
        {
            await using var harbour = (await Open()).AtNoon();
            harbour.World.Clock = clock ??= harbour.World.Clock;
            using Captain captain = await Captain.Aboard(harbour, "a+rich"), friend = await Captain.Aboard(harbour, "b+veteran");
            if (visit == 0)
            {
                room = await captain.OpenRoom("4711");
                code = (await captain.Do("createCode", "")).Text("link_code");
                foreach (var (by, command, with) in new (Captain, string, object[])[]
                {
                    (friend, "joinRoom", [room, "4711"]), (captain, "changeRoomMember", [room, 1, 0]), (captain, "newRoomMsg", [room, "", "Ahoy", 1]),
                    (captain, "sendMail", [friend.Id, "Fair winds!", 5]), (friend, "reportSpan", [captain.Id]),
                    (friend, "signChest", [1]), (friend, "giftCode", ["", gift]), (friend, "renameDeck", [1, "Dawn"]), (friend, "request", [1, 0]),
                })
                    await by.Expect(0, command, with);
            }
            List<string> seen = [];
            foreach (var looker in new[] { captain, friend })
            {
                var clan = (await looker.Login()).Text("clan");
                foreach (var (screen, with) in new (string, object[])[]
                {
                    ("getPlayerInfo", [looker.Id]), ("listMails", []), ("listSpans", []),
                    ("listMembers", [clan]), ("findClan", [clan]), ("getChatMsg", [clan, 1]), ("listLegionBlacklist", [clan]), ("listChallenges", []),
                    ("listDonate", [none]), ("listTradeRequest", [none]), ("getTeams", [harbour.World.Teams.All.Select(static team => team.id)]),
                    ("getRoom", [room]), ("listRoomMsg", [room, 0, 1]), ("listRooms", [0]),
                    ("getLeagueData", []), ("getClanLeagueData", []), ("listTopPlayer", ["GLOBAL", 0]), ("listTopClan", ["GLOBAL", 0]),
                })
                    seen.Add($"{screen}: {await looker.Do(screen, with)}");
                seen.Add((await looker.Login()).ToString());
            }
            if (visit == 0)
            {
                before = seen;
                continue;
            }
            Assert.Equal(before, seen);
            await friend.Expect(Refusal.GiftTaken, "giftCode", "", gift);
            await friend.Expect(0, "getLinkDevicePlayer", code);
        }
    }

    [Fact]
    public async Task Who_has_played_since_before_a_table_grew_finds_a_place_for_what_is_new()
    {
        var road = GameDB.gameBase.TROPHY_ROAD;
        var nothingToClaim = road.FindIndex(static stop => stop.Part == null);
        await using (var harbour = await Open())
        {
            using var captain = await Captain.Aboard(harbour, "a");
            harbour.Grant(captain, p =>
            {
                p.dock.ships.RemoveAt(p.dock.ships.Count - 1);
                (p.passport.claims, p.statistic.road) = ([true], nothingToClaim);
            });
        }
        await using (var harbour = await Open())
        {
            harbour.World.ClockOffset = 86400;
            var id = harbour.World.Accounts.All.Single().Id;
            using Captain mate = new(harbour, "b"), captain = new(harbour, "a");
            await mate.Login();
            // Others may look at him before he comes back.
            foreach (var seen in new[] { await mate.Do("getPlayerInfo", id), await captain.Login() })
                Assert.Equal((id, ShipDB.LobbyShips), (seen.Text("id"), seen.Make<Player>().dock.ships.Count));
            var back = harbour.World.Accounts.Find(id)!.player;
            Assert.Equal([true, .. PassDB.passRewards.Skip(1).Select(static _ => false)], back.passport.claims);
            Assert.True(back.statistic.road > nothingToClaim && road[back.statistic.road].Part != null);
        }
    }

    [Fact]
    public async Task Servers_of_a_game_end_when_none_has_been_there_for_a_while()
    {
        var (linger, countdown) = (TimeSpan.FromSeconds(10), new Countdown());
        await using var harbour = await HarbourServer.Start(new HarbourOptions { Neighbours = false, EndWithoutGames = linger, Time = countdown });
        Expect(linger);
        using var http = new HttpClient();
        using (await http.GetStreamAsync(new Uri(harbour.Address, "game"))) Expect(Timeout.InfiniteTimeSpan);
        // The server hears a moment later that the game has left.
        Expect(linger);
        countdown.End();
        await harbour.Ended.WaitAsync(longest);

        void Expect(TimeSpan left)
        {
            Assert.True(countdown.Set.TryTake(out var set, longest));
            Assert.Equal(left, set);
        }
    }

    /// <summary>Time for one timer, which ends when the test says so.</summary>
    sealed class Countdown : TimeProvider, ITimer
    {
        /// <summary>What it was set to, in order.</summary>
        public BlockingCollection<TimeSpan> Set { get; } = [];
        public Action End { get; private set; } = static () => { };

        public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
        {
            End = () => callback(state);
            return this;
        }

        public bool Change(TimeSpan dueTime, TimeSpan period)
        {
            Set.Add(dueTime);
            return true;
        }

        public void Dispose() { }
        public ValueTask DisposeAsync() => default;
    }

    [Fact]
    public async Task The_version_document_leads_to_content_that_unpacks_to_its_checksum()
    {
        var content = Directory.CreateDirectory(Path.Combine(folder, "updates")).FullName;
        await File.WriteAllTextAsync(Path.Combine(content, "en"), "[{}]");
        await using var harbour = await HarbourServer.Start(new HarbourOptions { ContentFolder = content, Neighbours = false });
        using var http = new HttpClient();
        var version = JSON.Load(await http.GetStringAsync(new Uri(harbour.Address, "version.json?env=release&v=3.1.2")));
        Assert.False(version["maintenance"]!.Make<bool>());
        var shelf = version["resource"] + "and/";
        var list = JSON.Load(await http.GetStringAsync(shelf + "fileList"))["saveFile"]!.Make<Dictionary<string, string>>();
        var file = await http.GetByteArrayAsync(shelf + "en");
        Assert.Equal(list["en"], SecureTools.GenerateMD5(file));
        Assert.Equal("[{}]"u8.ToArray(), SecureTools.DecompressFileLZMA(file));
        Assert.Equal(System.Net.HttpStatusCode.NotFound, (await http.GetAsync(shelf + "..%2Fharbour.db")).StatusCode);
    }

    static async Task Register(SocketIO socket, string order, HarbourServer harbour, Captain captain)
    {
        await socket.ConnectAsync();
        await socket.EmitAsync(order, new { id = captain.Id });
        await Until(() => harbour.World.IsOnline(captain.Id));
    }

    [Theory]
    [InlineData(TransportProtocol.WebSocket, false)]
    [InlineData(TransportProtocol.Polling, false)]
    [InlineData(TransportProtocol.Polling, true)]
    public async Task The_push_channel_speaks_with_a_standard_client(TransportProtocol transport, bool upgrade)
    {
        await using var harbour = await HarbourServer.Start(new HarbourOptions { Neighbours = false });
        using var captain = await Captain.Aboard(harbour, "a");
        using var socket = new SocketIO(harbour.Address, new SocketIOOptions
        {
            Transport = transport, AutoUpgrade = upgrade, Reconnection = false, ExtraHeaders = new() { ["Cookie"] = captain.Cookie },
        });
        var heard = new BlockingCollection<(string Name, string Argument)>();
        socket.OnAny((name, response) => heard.Add((name, response.Count > 0 ? response.GetValue(0).GetRawText() : "")));
        await Register(socket, "REGISTER", harbour, captain);

        harbour.Change(() => harbour.World.Push(captain.Id, "CLAN_JOB", -1));
        harbour.Change(() => harbour.World.Push("somebody else", "NEW_MAIL"));
        harbour.Change(() => harbour.World.Push(captain.Id, "NEW_MAIL"));
        foreach (var expected in new[] { ("CLAN_JOB", "-1"), ("NEW_MAIL", "") })
        {
            Assert.True(heard.TryTake(out var next, longest));
            Assert.Equal(expected, next);
        }
        await socket.DisconnectAsync();
    }

    /// <summary>Each event looks through all of them.</summary>
    [Fact]
    public async Task Lines_that_were_left_are_not_kept_for_ever()
    {
        await using var harbour = await HarbourServer.Start(new HarbourOptions { Neighbours = false });
        using var http = new HttpClient { BaseAddress = harbour.Address };
        const string Channel = "/socket.io/?EIO=4&transport=polling";
        var first = await Call();
        // Whoever plays on several devices has one for each.
        for (var i = 0; i < 3; i++) await Call();
        Assert.True(await Answers(first));
        for (var i = 0; i < 30; i++) await Call();
        Assert.False(await Answers(first));
        Assert.True(await Answers(await Call()));

        async Task<string> Call() => JSON.Load((await http.GetStringAsync(Channel))[1..]).Text("sid");
        async Task<bool> Answers(string line) => (await http.PostAsync($"{Channel}&sid={line}", new StringContent("3"))).IsSuccessStatusCode;
    }

    /// <summary>A game hangs up when no ping has come for as long as it was told, and answers each as late as it may, or at once.</summary>
    [Theory]
    [InlineData(false), InlineData(true)]
    public async Task One_line_carries_all_news_for_as_long_as_its_game_answers(bool isSlow)
    {
        const string Player = "a";
        var tide = new Tide();
        using var hub = new PushHub(tide);
        var opened = JSON.Load((await Ask("GET"))[1..]);
        var line = "&sid=" + opened["sid"];
        var (interval, patience) = (opened.Number("pingInterval") / 1000, opened.Number("pingTimeout") / 1000);
        await Ask("POST", line, "40");
        for (var (second, pinged, owes) = (1, 0, false); second <= 600; second++)
        {
            tide.Pass();
            hub.Push(new HashSet<string> { Player }, "NEW_MSG", second);
            var told = (await Ask("GET", line)).Split('\x1e');
            Assert.True(told[^1] == $"42[\"NEW_MSG\",{second}]", $"After {second} seconds the game hears '{told[^1]}'");
            if (told.Contains("2")) (pinged, owes) = (second, true);
            Assert.True(second - pinged < interval + patience, $"After {second} seconds the game gives up the servers");
            if (!owes || isSlow && second - pinged < patience - 1) continue;
            await Ask("POST", line, "3");
            owes = false;
        }
        for (var silent = 0; silent <= 2 * interval + patience; silent++) tide.Pass();
        Assert.False(hub.IsOnline(Player));

        async Task<string> Ask(string method, string line = "", string said = "")
        {
            var (body, answer) = (Encoding.UTF8.GetBytes(said), new MemoryStream());
            var context = new DefaultHttpContext
            {
                Request = { Method = method, QueryString = new("?EIO=4&transport=polling" + line), Body = new MemoryStream(body), ContentLength = body.Length },
                Response = { Body = answer },
            };
            await hub.Serve(context, Player);
            return Encoding.UTF8.GetString(answer.ToArray());
        }
    }

    /// <summary>Time that passes by the second, for one timer.</summary>
    sealed class Tide : TimeProvider, ITimer
    {
        Action ring = static () => { };
        long now, due, every;

        public override long TimestampFrequency => 1;
        public override long GetTimestamp() => now;

        public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
        {
            ring = () => callback(state);
            Change(dueTime, period);
            return this;
        }

        public bool Change(TimeSpan dueTime, TimeSpan period)
        {
            (due, every) = (now + (long)dueTime.TotalSeconds, (long)period.TotalSeconds);
            return true;
        }

        public void Pass()
        {
            if (++now != due) return;
            due += every;
            ring();
        }

        public void Dispose() { }
        public ValueTask DisposeAsync() => default;
    }

    static SocketIO Line(HarbourServer harbour, Captain of) =>
        new(harbour.Address, new SocketIOOptions { Transport = TransportProtocol.WebSocket, ExtraHeaders = new() { ["Cookie"] = of.Cookie } });

    [Fact]
    public async Task Nobody_drowns_the_clan_in_news_of_himself()
    {
        await using var harbour = await HarbourServer.Start(new HarbourOptions { Neighbours = false });
        using var leader = await Captain.Aboard(harbour, "a+veteran");
        using var member = await Captain.Aboard(harbour, "b");
        await member.Expect(0, "joinClan", (await leader.Login()).Text("clan"));
        using var own = Line(harbour, leader);
        var (news, isOver) = (0, new TaskCompletionSource());
        own.On("ONLINE", _ => news++);
        own.On("NEW_MAIL", _ => isOver.TrySetResult());
        await Register(own, "CHECK_IN", harbour, leader);

        using var noisy = new ClientWebSocket();
        noisy.Options.SetRequestHeader("Cookie", member.Cookie);
        await noisy.ConnectAsync(new UriBuilder(harbour.Address) { Scheme = "ws", Path = "/socket.io/", Query = "EIO=4&transport=websocket" }.Uri, default);
        await Say("40", "42[\"CHECK_IN\"]");
        await Until(() => harbour.World.IsOnline(member.Id));
        await Say([.. Enumerable.Repeat("42[\"CHECK_IN\"]", 300), "41"]);
        await Until(() => !harbour.World.IsOnline(member.Id));
        harbour.Change(() => harbour.World.Push(leader.Id, "NEW_MAIL"));
        await isOver.Task.WaitAsync(longest);
        Assert.InRange(news, 1, 50);

        Task Say(params string[] packets) => noisy.SendAsync(Encoding.UTF8.GetBytes(string.Join('\x1e', packets)), WebSocketMessageType.Text, true, default);
    }

    [Fact]
    public async Task A_line_of_chat_reaches_the_clan_at_once()
    {
        await using var harbour = await HarbourServer.Start(new HarbourOptions { Neighbours = false });
        using var speaker = await Captain.Aboard(harbour, "a+veteran");
        using var listener = await Captain.Aboard(harbour, "b");
        var clan = (await speaker.Login()).Text("clan");
        await listener.Expect(0, "joinClan", clan);
        using var socket = Line(harbour, listener);
        var heard = new TaskCompletionSource();
        socket.On("NEW_MSG", _ => heard.TrySetResult());
        await Register(socket, "CHECK_IN", harbour, listener);

        await speaker.Do("newChatMsg", "Bring cruisers.");
        // Told at once, however busy the machine is: nobody would look so often.
        for (var looks = 0; !heard.Task.IsCompleted; looks++)
        {
            Assert.InRange(looks, 0, 500);
            await listener.Do("getPlayerAccount");
        }
        Assert.Contains("Bring cruisers.", (await listener.Do("getChatMsg", clan, 1)).Rows("messages")[^1].ToString());
    }
}
