using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using System.Text;
using Tessarn.Game.Battle.Session;
using Tessarn.Harbour;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Links;
using Tessarn.Shared.Protocol.Records;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>Servers that other machines reach. Two loopback addresses stand for two machines.</summary>
public sealed class SharingTests : IDisposable
{
    static readonly IPAddress here = IPAddress.Loopback, elsewhere = IPAddress.Parse("127.0.0.2");

    readonly string folder = Directory.CreateTempSubdirectory("shared").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    Task<HarbourServer> Open(bool isShared, IBattleHost? battles = null) =>
        HarbourServer.Start(new() { DataFolder = folder, Neighbours = false, Host = isShared ? here : null, Battles = battles });

    [Theory]
    [InlineData(ConnectionType.KCP_CONNECTION), InlineData(ConnectionType.TCP_CONNECTION)]
    public async Task A_seat_opens_only_to_the_machine_where_its_player_was_heard_last(ConnectionType type)
    {
        using var battles = new BattleServer(host: here, network: Network.Machine);
        await using var harbour = await Open(isShared: true, battles);
        using var captain = await Captain.Aboard(harbour, "a", elsewhere);
        await captain.Search();
        Assert.Equal($"127.0.0.1:{battles.Port}", (await captain.Do("pollingMatch")).Text("serverUrl"));

        Assert.IsType<PB_TN_SC_LoginFailed>(Enter());
        using var moved = await Captain.Aboard(harbour, "a", here);
        Assert.IsType<PB_TN_SC_LoginSucceed>(Enter());

        BattleRecord? Enter()
        {
            var link = new KVBattleNetworkMT("127.0.0.1", battles.Port, Network.Machine);
            BattleRecord? answer = null;
            link.AddConnectedListener(() => link.SendPacket(NetPacket.Build(new PB_TN_CS_Login { user_id = captain.Id })));
            link.AddHandleMsgListener((_, packet) => answer ??= Messages.Read(packet!));
            if (type == ConnectionType.KCP_CONNECTION) link.Connect();
            else link.Reconnect();
            SpinWait.SpinUntil(() => { link.Update(); Thread.Sleep(1); return answer != null; }, TimeSpan.FromSeconds(30));
            link.Disconnect();
            return answer;
        }
    }

    [Fact]
    public async Task A_game_is_told_the_address_by_which_it_asked()
    {
        await using var harbour = await Open(isShared: true);
        using var http = new HttpClient();
        http.DefaultRequestHeaders.Host = "harbour.example:7400";
        var version = JSON.Load(await http.GetStringAsync(new Uri(harbour.Address, "version.json")));
        Assert.Equal("http://harbour.example:7400/lobby/", version["server"]!.Text("logic"));
    }

    [Fact]
    public async Task Own_games_keep_their_door_when_the_servers_move_to_a_single_address()
    {
        int lastPort;
        await using (var own = await Open(isShared: false)) lastPort = own.Address.Port;
        using var battles = new BattleServer(host: elsewhere, network: Network.Machine);
        await using var harbour = await HarbourServer.Start(new() { Neighbours = false, Host = elsewhere, LastPort = lastPort, Battles = battles });
        Assert.Equal($"http://127.0.0.1:{lastPort}/", harbour.Address.ToString());
        using var captain = await Captain.Aboard(harbour, "a");
        await captain.Search();
        Assert.Equal($"127.0.0.2:{battles.Port}", (await captain.Do("pollingMatch")).Text("serverUrl"));
    }

    [Fact]
    public async Task Shared_servers_know_only_devices_and_make_no_ready_accounts()
    {
        Dictionary<string, string> service = new() { ["gcId"] = "somebody" }, social = new() { ["openId"] = "somebody" };
        string veteran;
        await using (var own = await Open(isShared: false))
        {
            using var captain = await Captain.Aboard(own, "a+veteran");
            veteran = captain.Id;
            await captain.Do("bindGameCenter", "", service);
            using var regular = await Captain.Aboard(own, "a+regular");
        }
        using var battles = new BattleServer(host: here, network: Network.Machine);
        await using var harbour = await Open(isShared: true, battles);
        using var known = await Captain.Aboard(harbour, "a+veteran");
        Assert.Equal(veteran, known.Id);
        using var wisher = new Captain(harbour, "b+veteran");
        Assert.Equal(Refusal.Blocked, (await wisher.Login()).Code());
        using var fighter = await Captain.Aboard(harbour, "a@capture");
        Assert.Equal("END", (await fighter.Do("pollingMatch")).Text("serverUrl"));

        Assert.Equal(Refusal.OutsideAccount, (await known.Login(service, type: 1)).Code());
        await known.Expect(Refusal.Failed, "findGameCenter", service, "", "", "", "");
        await known.Expect(Refusal.Failed, "bindGameCenter", "", service);
        await known.Expect(Refusal.Failed, "findSocial", social, 2);
        await known.Expect(Refusal.Failed, "bindSocial", social, 2, 0);
    }

    [Fact]
    public async Task Each_machine_makes_few_accounts_and_guesses_at_few_codes_a_minute()
    {
        await using var harbour = await Open(isShared: true);
        // Friends who all begin at once must fit in.
        for (var i = 0; i < 20; i++) using (var captain = await Captain.Aboard(harbour, $"a{i}", elsewhere)) Assert.NotEmpty(captain.Id);
        using var crowd = new Captain(harbour, "a20", elsewhere);
        Assert.Equal(Refusal.Blocked, (await crowd.Login()).Code());
        using var neighbour = await Captain.Aboard(harbour, "b", here);
        Assert.NotEmpty(neighbour.Id);

        for (var i = 0; i < 6; i++)
        {
            using var guesser = await Captain.Aboard(harbour, $"a{i % 5}", elsewhere);
            Assert.Equal(i < 5 ? Refusal.LinkUnknown : Refusal.TooManyTries, (await guesser.Do("getLinkDevicePlayer", "AAAAAA")).Code());
        }
        await neighbour.Expect(Refusal.LinkUnknown, "getLinkDevicePlayer", "AAAAAA");
        harbour.World.ClockOffset += 60;
        using (var guesser = await Captain.Aboard(harbour, "a0", elsewhere)) await guesser.Expect(Refusal.LinkUnknown, "getLinkDevicePlayer", "AAAAAA");

        var room = await neighbour.OpenRoom("7315");
        for (var i = 0; i < 31; i++)
        {
            using var guesser = await Captain.Aboard(harbour, $"a{i % 5}", elsewhere);
            Assert.Equal(i < 30 ? Refusal.WrongPassword : Refusal.TooManyTries, (await guesser.JoinRoom(room, "0000")).Code());
        }
    }

    [Fact]
    public async Task A_player_who_never_stops_asking_is_refused_alone()
    {
        await using var harbour = await Open(isShared: true);
        using var captain = await Captain.Aboard(harbour, "a");
        using var other = await Captain.Aboard(harbour, "b");
        var ask = Encoding.UTF8.GetBytes($"{{\"id\":\"{captain.Id}\"}}");
        for (var i = 0; i < 1200; i++) harbour.Lobby.Handle("listMails", ask, captain.Cookie.Split('=')[1]);
        await captain.Expect(Refusal.TooManyTries, "listMails");
        await other.Expect(0, "listMails");

        using var impatient = await Captain.Aboard(harbour, "a", elsewhere);
        var login = Encoding.UTF8.GetBytes("""{"gameId":{},"loginType":0,"channel":0,"needCreate":false,"fps":60,"ctrMode":0}""");
        for (var i = 1; i < 600; i++) harbour.Lobby.Handle("login", login, null, caller: new("", elsewhere));
        Assert.Equal(Refusal.Blocked, (await impatient.Login()).Code());
        Assert.NotEmpty((await other.Login()).Text("id"));
    }

    [Fact]
    public async Task A_machine_that_never_pauses_leaves_the_others_their_threads()
    {
        const int Lines = 200;
        await using var harbour = await Open(isShared: true);
        using var captain = await Captain.Aboard(harbour, "a", elsewhere);
        var (count, areAllIn) = (0, new TaskCompletionSource());
        harbour.Interfere = (_, next) =>
        {
            if (Interlocked.Increment(ref count) == Lines) areAllIn.SetResult();
            return next();
        };
        // The lobby is busy with something else meanwhile.
        var work = Task.Factory.StartNew(() => harbour.Change(() => areAllIn.Task.Wait(TimeSpan.FromSeconds(30))), TaskCreationOptions.LongRunning);
        var flood = Enumerable.Range(0, Lines).Select(_ => captain.Do("getPlayerAccount")).ToList();
        await work;
        Assert.Equal(Lines, count);
        Assert.All(await Task.WhenAll(flood), static reply => Assert.Equal(0, reply.Code()));
    }

    // Another machine, and the rest of a battle that comes over slow lines from behind the same router.
    [Theory]
    [InlineData("127.0.0.2", 40), InlineData("127.0.0.1", 9)]
    public void Streams_that_never_answer_keep_nobody_else_out(string machine, int count)
    {
        using var battles = new BattleServer(host: IPAddress.Any, network: Network.Machine);
        var silent = Enumerable.Range(0, count).Select(_ => Stranger(battles, IPAddress.Parse(machine))).ToList();
        // A greeting is given up after ten.
        Assert.True(ComesIn(battles.Port, ConnectionType.TCP_CONNECTION, seconds: 9));
        foreach (var socket in silent) socket.Dispose();
    }

    [Fact]
    public async Task Streams_that_come_and_go_leave_the_others_their_time()
    {
        using var battles = new BattleServer(host: IPAddress.Any, network: Network.Machine);
        using var evening = new CancellationTokenSource();
        var crowd = Enumerable.Range(0, 4).Select(_ => Task.Factory.StartNew(ComeAndGo, TaskCreationOptions.LongRunning)).ToList();
        // A busy machine may take longer than a game waits, but not twice.
        var isIn = ComesIn(battles.Port, ConnectionType.KCP_CONNECTION, seconds: 9) || ComesIn(battles.Port, ConnectionType.KCP_CONNECTION, seconds: 9);
        await evening.CancelAsync();
        await Task.WhenAll(crowd);
        Assert.True(isIn);

        void ComeAndGo()
        {
            while (!evening.IsCancellationRequested) Stranger(battles, elsewhere).Close(0);
        }
    }

    [Fact]
    public void The_fiftieth_who_comes_and_goes_gets_in_as_the_first_did()
    {
        using var battles = new BattleServer(host: IPAddress.Any, network: Network.Machine);
        for (var guest = 1; guest <= 50; guest++) Assert.True(ComesIn(battles.Port, ConnectionType.TCP_CONNECTION, seconds: 30), $"Guest {guest} stays outside");
    }

    static Socket Stranger(BattleServer battles, IPAddress machine)
    {
        var socket = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp) { LingerState = new(true, 0) };
        socket.Bind(new IPEndPoint(machine, 0));
        socket.Connect(here, battles.Port);
        return socket;
    }

    static bool ComesIn(int port, ConnectionType type, int seconds, string host = "127.0.0.1")
    {
        var (link, isIn) = (new KVBattleNetworkMT(host, port, Network.Machine), false);
        link.AddConnectedListener(() => isIn = true);
        if (type == ConnectionType.KCP_CONNECTION) link.Connect();
        else link.Reconnect();
        SpinWait.SpinUntil(() => { link.Update(); Thread.Sleep(1); return isIn; }, TimeSpan.FromSeconds(seconds));
        link.Disconnect();
        return isIn;
    }

    [Fact]
    public void Each_option_does_what_it_says_and_leaves_the_others_alone()
    {
        var (own, all, one) = (new HarbourOptions { DataFolder = Moorings.DefaultFolder }, IPAddress.Any, IPAddress.Parse("192.168.0.5"));
        foreach (var (line, expected, battles) in new[]
        {
            ("", own, 0),
            ("--port 9000", own with { Port = 9000 }, 0),
            ("--data here", own with { DataFolder = "here" }, 0),
            ("--content there", own with { ContentFolder = "there" }, 0),
            ("--play-time-rules --port 9000 --content there", own with { PlayTimeRules = true, Port = 9000, ContentFolder = "there" }, 0),
            ("--host 0.0.0.0", own with { Host = all, Port = 7400 }, 7401),
            ("--host 192.168.0.5 --data here", own with { Host = one, Port = 7400, DataFolder = "here" }, 7401),
            ("--port 9000 --content there --host 0.0.0.0 --data here", own with { Host = all, Port = 9000, DataFolder = "here", ContentFolder = "there" }, 9001),
        })
        {
            var read = HarbourOptions.Read(line.Split(' ', StringSplitOptions.RemoveEmptyEntries));
            Assert.Equal((line, expected, battles), (line, read, read.BattlePort));
        }
    }

    // Where friends come in, and who hears them there.
    [Theory]
    [InlineData("", "127.0.0.1", "127.0.0.1")]
    [InlineData("--host 0.0.0.0", "127.0.0.1", "0.0.0.0")]
    [InlineData("--host 127.0.0.2", "127.0.0.2", "127.0.0.2")]
    public async Task Lobby_news_and_battles_open_to_other_machines_together_or_not_at_all(string option, string door, string listening)
    {
        var ports = Enumerable.Range(0, 1000).Select(static _ => Random.Shared.Next(20000, 30000));
        var port = ports.First(static port => ListenersAt(port) == "" && ListenersAt(port + 1) == "");
        using var servers = new OwnProcess(folder, [.. option.Split(' ', StringSplitOptions.RemoveEmptyEntries), "--port", $"{port}"]);
        if (option.EndsWith(door)) Assert.Equal($"Friends play with --server {door}:{port}", servers.Hear());
        using var friend = new Captain(new Uri($"http://{door}:{port}/"), "a", IPAddress.Parse(door));
        await friend.Login();
        await friend.Listen();
        await friend.Search();
        var battles = (await friend.Do("pollingMatch")).Text("serverUrl").Split(':');
        if (option != "") Assert.Equal([door, $"{port + 1}"], battles);
        Assert.Equal((listening, $"{listening} {listening}"), (ListenersAt(port), ListenersAt(int.Parse(battles[1]))));
        foreach (var type in new[] { ConnectionType.KCP_CONNECTION, ConnectionType.TCP_CONNECTION })
            Assert.True(ComesIn(int.Parse(battles[1]), type, seconds: 60, battles[0]), $"No battle over {type}");
    }

    static string ListenersAt(int port)
    {
        var machine = IPGlobalProperties.GetIPGlobalProperties();
        var places = machine.GetActiveTcpListeners().Concat(machine.GetActiveUdpListeners());
        return string.Join(' ', places.Where(place => place.Port == port).Select(static place => place.Address));
    }

    [Theory]
    [InlineData("--host", "harbour"), InlineData("--host", "7400"), InlineData("--host", "::1"), InlineData("--host")]
    [InlineData("--port", "65535"), InlineData("--hots", "0.0.0.0")]
    [InlineData("--host", "0.0.0.0", "--end-with-games"), InlineData("--play-time-rules", "--host", "0.0.0.0")]
    public void A_slip_is_refused(params string[] options) => Assert.Throws<ArgumentException>(() => HarbourOptions.Read(options));
}
