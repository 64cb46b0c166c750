/*
 * Runs client and server links over the machine's own UDP and TCP sockets, and checks that frames
 * arrive, that ends are reported and that no socket or work stays behind. WatchedNetwork passes
 * the calls on to Machine and keeps count, so IsQuiet tells when everything is closed; it can also
 * hold the clock, make sockets deaf or act in the midst of a link's work. The links work in the
 * background, so the tests pump client.Update, mostly through Run, until a condition holds, and
 * assert afterwards.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Harbour.Battle.Links;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Links;
using Tessarn.Shared.Protocol.Records;
using Xunit;

namespace Tessarn.Tests.Rooms.Protocol;

/// <summary>Whole links on real sockets, and what they leave behind.</summary>
public class SocketLinkTests
{
    readonly WatchedNetwork network = new();
    readonly List<string> heard = [];
    readonly List<NetPacket> received = [];

    /// <summary>The machine's network, with a list of what was opened and started on it.</summary>
    sealed class WatchedNetwork : Network
    {
        /// <summary>
        /// Keeps a question for each socket rather than the socket, since datagram and stream
        /// sockets tell in different ways that they are closed.
        /// </summary>
        readonly ConcurrentBag<Opened> open = [];
        readonly SemaphoreSlim steps = new(0);
        int running;

        sealed record Opened(Func<bool> IsClosed);

        public bool IsQuiet => running == 0 && open.All(socket => socket.IsClosed());
        /// <summary>Time that passes only when the test says so.</summary>
        public long? Time;
        /// <summary>No datagram arrives at a socket that is opened now.</summary>
        public bool IsDeaf;
        /// <summary>Is done whenever a link asks for the time, in the midst of its work.</summary>
        public Action? Asked;
        public override long Now
        {
            get
            {
                Asked?.Invoke();
                return Time ?? Machine.Now;
            }
        }

        public override IPAddress[] Resolve(string host) => Machine.Resolve(host);

        public override IDatagrams OpenDatagrams(IPEndPoint local)
        {
            var socket = Machine.OpenDatagrams(local);
            open.Add(new(() =>
            {
                try { return socket.Local == null; }
                catch (ObjectDisposedException) { return true; }
            }));
            // The flag is looked at once, on opening, so changing it later leaves this socket as
            // it is.
            return IsDeaf ? new Deaf(socket, this) : socket;
        }

        sealed class Deaf(IDatagrams socket, WatchedNetwork network) : IDatagrams
        {
            public IPEndPoint Local => socket.Local;
            public void Send(ReadOnlySpan<byte> datagram, IPEndPoint to) => socket.Send(datagram, to);

            public byte[]? Receive(out IPEndPoint? from)
            {
                // Whoever has knocked gives up five seconds later; nothing else is hurried.
                if (socket.Receive(out from) != null) network.Time = 5001;
                return null;
            }
            public void Dispose() => socket.Dispose();
        }

        public override Socket? OpenStream()
        {
            var socket = Machine.OpenStream()!;
            open.Add(new(() => socket.SafeHandle.IsClosed));
            return socket;
        }

        public override void Start(Action work)
        {
            // Counted before the work is handed over, or IsQuiet could be true before it has
            // begun. Work that throws would stay counted.
            Interlocked.Increment(ref running);
            Machine.Start(() =>
            {
                work();
                Interlocked.Decrement(ref running);
            });
        }

        public override void Repeat(Func<bool> step)
        {
            Interlocked.Increment(ref running);
            Machine.Repeat(() =>
            {
                var goesOn = step();
                steps.Release();
                if (goesOn) return true;
                Interlocked.Decrement(ref running);
                return false;
            });
        }

        /// <summary>Until the one link that runs here has been pumped from beginning to end.</summary>
        public void AwaitStep()
        {
            // Forgets steps that ended earlier. Of the two awaited next, the second surely began
            // after this call, so it could see whatever was sent before. With several links
            // running, the two steps might belong to different ones.
            while (steps.Wait(0)) { }
            // The first may have begun before.
            for (var i = 0; i < 2; i++) Assert.True(steps.Wait(TimeSpan.FromSeconds(Longest)));
        }
    }

    KVBattleNetworkMT Client(int port)
    {
        var client = new KVBattleNetworkMT("localhost", port, network);
        client.AddConnectedListener(() => heard.Add("connected"));
        client.AddNetErrListener(heard.Add);
        client.AddHandleMsgListener((id, packet) =>
        {
            if (id > 1) received.Add(packet);
            else if (id == 1) heard.Add(packet._error);
        });
        return client;
    }

    /// <summary>Only a machine with much else to do takes more than a moment.</summary>
    const double Longest = 60;

    static void Run(KVBattleNetworkMT client, double seconds, Func<bool> until)
    {
        // Returns without an error when the time is up, so the caller has to assert what it waited
        // for.
        for (var watch = Stopwatch.StartNew(); watch.Elapsed.TotalSeconds < seconds && !until(); Thread.Sleep(5)) client.Update();
    }

    [Theory]
    [InlineData(ConnectionType.KCP_CONNECTION)]
    [InlineData(ConnectionType.TCP_CONNECTION)]
    public void Frames_arrive_whole_and_in_order_both_ways(ConnectionType type)
    {
        var server = new BattleListener(0, network);
        // An empty datagram from a stranger comes first and must not disturb the listener.
        using (var guest = new UdpClient()) guest.Send([], 0, new(IPAddress.Loopback, server.Port));
        var client = Client(server.Port);
        // Connect speaks KCP and Reconnect TCP, as the check of link.Type below confirms.
        if (type == ConnectionType.KCP_CONNECTION) client.Connect();
        else client.Reconnect();
        BattleLink? link = null;
        Run(client, Longest, () => client.IsConnected() && (link ??= server.Accept()) != null);
        Assert.Equal(type, link!.Type);

        var frames = Frames.OfAllSizes(50);
        foreach (var frame in frames)
        {
            client.SendPacket(frame);
            link.Send(frame);
        }
        var atServer = new List<NetPacket>();
        Run(client, Longest, () =>
        {
            while (link.Receive() is { } packet) atServer.Add(packet);
            return atServer.Count == frames.Count && received.Count == frames.Count;
        });
        Frames.AssertSame(frames, atServer);
        Frames.AssertSame(frames, received);

        // From now on the server is disposed whenever a link asks for the time, so it closes in
        // the midst of a step, and perhaps more than once.
        network.Asked = server.Dispose;
        Run(client, Longest, () => heard.Count == 3 && network.IsQuiet);
        Assert.Equal(["connected", "Disconnected", type == ConnectionType.KCP_CONNECTION
            ? "conv:1 ErrConv:1, err:Disconnect by server"
            : "conv:0 ErrConv:0, err:The remote host shuts down the Socket connection with the Shutdown method."], heard);
        Assert.True(network.IsQuiet);
    }

    [Fact]
    public void Who_plays_over_a_stream_is_kept_as_long_as_he_says_something_and_for_a_minute_after()
    {
        // Set before the listener opens, so its links see no real time.
        network.Time = 0;
        using var server = new BattleListener(0, network);
        var client = Client(server.Port);
        client.Reconnect();
        BattleLink? link = null;
        Run(client, Longest, () => client.IsConnected() && (link ??= server.Accept()) != null);
        // Ten frames, 10 seconds apart, bring the clock to 100 seconds. That is beyond a minute,
        // so the link lives if the frames renew its term.
        for (var said = 0; said < 10; said++)
        {
            network.Time += 10_000;
            client.SendPacket(Frames.OfAllSizes(2)[0]);
            Run(client, Longest, () => link!.Receive() != null || !link.IsOpen);
            Assert.True(link!.IsOpen, $"After {network.Time / 1000} s: {link.Reason}");
        }
        Run(client, Longest, () =>
        {
            network.Time += 1000;
            return link!.Reason != "";
        });
        Assert.Equal("Silence", link!.Reason);
        // The last word came at 100 s, and a minute of silence has to follow it.
        Assert.True(network.Time > 160_000);
    }

    [Fact]
    public void A_region_that_is_deaf_to_datagrams_is_measured_over_a_stream()
    {
        (network.IsDeaf, network.Time) = (true, 0);
        using var server = new BattleListener(0, network);
        // The listener is open and stays deaf; the client's sockets will hear. The client's
        // greeting then moves the clock to 5001 ms, and the test has to turn to the stream.
        network.IsDeaf = false;
        var test = new TestNetwork("127.0.0.1", server.Port, "7", network);
        test.Connect();
        var links = new List<BattleLink>();
        for (var watch = Stopwatch.StartNew(); watch.Elapsed.TotalSeconds < Longest && !test.IsTestOver(); Thread.Sleep(5))
        {
            test.Update();
            if (server.Accept() is { } come) links.Add(come);
            foreach (var link in links) while (link.Receive() != null) link.Send(NetPacket.Build(new PB_Pong()));
        }
        Assert.Equal(5, test.GetPingSamples().Count);
    }

    [Fact]
    public void A_refused_stream_ends_in_one_notice()
    {
        // Nobody is expected to listen on port 1, so the system refuses the stream.
        var client = Client(1);
        client.Reconnect();
        Run(client, Longest, () => heard.Count == 2 && network.IsQuiet);
        Assert.Equal(["Disconnected", "conv:0 ErrConv:0, err:Connect Failed"], heard);
        Assert.True(network.IsQuiet);
    }

    [Fact]
    public void A_cancelled_stream_is_silent()
    {
        using var deaf = new TcpListener(IPAddress.Loopback, 0);
        deaf.Start();
        var client = Client(((IPEndPoint)deaf.LocalEndpoint).Port);
        client.Reconnect();
        // Pending tells that the client's stream has reached the listener, which doesn't accept
        // it. The client is thus cancelled before any greeting is answered.
        Run(client, Longest, deaf.Pending);
        client.Disconnect();
        Run(client, Longest, () => network.IsQuiet);
        Assert.Empty(heard);
        Assert.True(network.IsQuiet);
    }

    /// <summary>A stream may be cut anywhere; a header that lies ends it.</summary>
    [Fact]
    public void A_stream_in_pieces_gives_whole_frames()
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        var client = Client(((IPEndPoint)listener.LocalEndpoint).Port);
        client.Reconnect();
        using var server = listener.AcceptSocket();
        // Without this the system might join small pieces, and the cuts would be lost.
        server.NoDelay = true;
        server.Send(new byte[3]);
        // Nothing tells that half a greeting has been read.
        Thread.Sleep(20);
        server.Send(new byte[7]);
        // TCP may deliver the client's 18 bytes in parts, so they are counted; 0 means that it
        // hung up.
        for (var have = 0; have < 18;)
        {
            var count = server.Receive(new byte[18]);
            Assert.True(count > 0, "The client hung up: " + string.Join(", ", heard));
            have += count;
        }

        // Joined, the pieces hold frames of 10, 4 and 12 bytes, each led by its length, low byte
        // first. The first frame is cut right behind its length and again in its body; the third
        // piece ends it, holds the whole second frame and begins the third. The last piece claims
        // a length of 3, less than the 4 bytes of a header, and has to end the stream.
        foreach (var piece in new[] { "0A00", "3301010203", "04050604004F010C00", "3301", "0102030405060708", "03000000" })
        {
            // The last one has been read by then.
            network.AwaitStep();
            server.Send(Convert.FromHexString(piece));
        }
        // The connection, its end and the reason make three entries.
        Run(client, Longest, () => heard.Count == 3);
        Assert.Equal(["0A003301010203040506", "04004F01", "0C0033010102030405060708"], received.Select(frame => Convert.ToHexString(frame._bytes)));
        Assert.StartsWith("conv:0 ErrConv:0, err:A frame of", heard[^1]);
    }
}
