using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using Tessarn.Shared.Protocol.Links;

namespace Tessarn.Harbour.Battle.Links;

/// <summary>The server's end: one port number for UDP and TCP, and a <see cref="BattleLink"/> for everybody who comes in.</summary>
public sealed class BattleListener : IDisposable
{
    /// <summary>Within this time a second request is a repeat of the first; later it is somebody new on a port used again.</summary>
    const int Repeats = 30000;
    /// <summary>
    /// In one round from all and from one sender, and greetings that are under way at a time: whoever floods one door must not close the others.
    /// The ten players of a battle may all come from behind one router.
    /// </summary>
    const int MostDatagrams = 20000, MostOfSender = 200, MostGreetings = 32, MostGreetingsOfMachine = 12;

    readonly Network network;
    readonly IDatagrams datagrams;
    readonly Socket? stream;
    readonly ConcurrentQueue<BattleLink> accepted = new();
    readonly ConcurrentQueue<BattleLink> shaking = new();
    readonly List<BattleLink> links = [];
    readonly Dictionary<IPEndPoint, Player> players = [];
    /// <summary>How much each sender has said in this round.</summary>
    readonly Dictionary<IPEndPoint, int> said = [];
    readonly Guests greeted = new(MostGreetingsOfMachine);
    uint lastConv;
    int greetings;
    volatile bool isOver;

    sealed record Player(BattleLink Link, KcpPeer Peer, long Since);

    /// <summary>Port 0 picks a free one, and without a host only this machine is heard.</summary>
    public BattleListener(int port = 0, Network? network = null, IPAddress? host = null)
    {
        this.network = network ?? Network.Default;
        (datagrams, stream) = Bind(new(host ?? IPAddress.Loopback, port));
        Port = datagrams.Local.Port;
        this.network.Repeat(Pump);
    }

    /// <summary>A port that is free for UDP may be taken for TCP: when any will do, another one is tried.</summary>
    (IDatagrams, Socket?) Bind(IPEndPoint local)
    {
        for (var tries = local.Port == 0 ? 10 : 1; ; tries--)
        {
            var datagrams = network.OpenDatagrams(local);
            var stream = network.OpenStream();
            try
            {
                stream?.Bind(datagrams.Local);
                stream?.Listen();
                return (datagrams, stream);
            }
            catch (SocketException)
            {
                stream?.Dispose();
                datagrams.Dispose();
                if (tries == 1) throw;
            }
        }
    }

    public int Port { get; }

    /// <summary>The next one who has come in, or nobody.</summary>
    public BattleLink? Accept() => accepted.TryDequeue(out var link) ? link : null;

    /// <summary>Ends at the next pump, with every link that is still open.</summary>
    public void Dispose() => isOver = true;

    bool Pump()
    {
        // Whoever ends it during a round ends it with the next one: this one may have passed the links already.
        var ends = isOver;
        said.Clear();
        for (var i = 0; i < MostDatagrams && datagrams.Receive(out var from) is { } datagram; i++)
            if ((said[from!] = said.GetValueOrDefault(from!) + 1) <= MostOfSender) Sort(datagram, from!);
        for (var i = 0; i < MostGreetings && Volatile.Read(ref greetings) < MostGreetings; i++)
        {
            if (stream?.Poll(0, SelectMode.SelectRead) != true) break;
            Greet(stream);
        }
        while (shaking.TryDequeue(out var link)) Add(link);
        foreach (var link in links)
            if (ends) link.End();
            else link.Pump();
        links.RemoveAll(link => !link.IsOpen);
        foreach (var (from, player) in players)
            if (!player.Link.IsOpen) players.Remove(from);
        if (!ends) return true;

        stream?.Dispose();
        datagrams.Dispose();
        return false;
    }

    void Sort(byte[] datagram, IPEndPoint from)
    {
        var player = players.GetValueOrDefault(from);
        if (datagram.AsSpan().SequenceEqual(KcpPeer.Request))
        {
            if (player == null || network.Now - player.Since > Repeats)
            {
                player?.Link.End();
                player = players[from] = Open(from);
            }
            player.Peer.Answer();
        }
        else player?.Peer.Arrived.Enqueue(datagram);
    }

    Player Open(IPEndPoint from)
    {
        KcpPeer peer = null!;
        var link = new BattleLink(ConnectionType.KCP_CONNECTION, from.Address, network, onData => peer = new(++lastConv, datagrams, from, network, onData));
        Add(link);
        return new(link, peer, network.Now);
    }

    void Greet(Socket stream)
    {
        Socket socket;
        try
        {
            socket = stream.Accept();
        }
        catch (SocketException)
        {
            return;
        }
        var from = ((IPEndPoint)socket.RemoteEndPoint!).Address;
        if (!greeted.Enter(from))
        {
            socket.Dispose();
            return;
        }
        TcpPeer peer = null!;
        var link = new BattleLink(ConnectionType.TCP_CONNECTION, from, network, onData => peer = new(network, onData));
        Interlocked.Increment(ref greetings);
        network.Start(() =>
        {
            try { peer.Greet(socket); }
            finally
            {
                greeted.Leave(from);
                Interlocked.Decrement(ref greetings);
            }
            shaking.Enqueue(link);
        });
    }

    void Add(BattleLink link)
    {
        if (!link.IsOpen) return;
        links.Add(link);
        accepted.Enqueue(link);
    }
}
