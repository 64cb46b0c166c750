using System.Net;
using System.Net.Sockets;

namespace Tessarn.Shared.Protocol.Links;

/// <summary>Everything a link asks of the world around it: the time, names, sockets and somebody who keeps it going.</summary>
public abstract class Network
{
    /// <summary>How often a running link is pumped.</summary>
    public const int THREAD_TICK = 5;
    /// <summary>
    /// In milliseconds. When nobody has asked for longer, the machine has slept. Until then the games of friends have gone on, and wait for it.
    /// </summary>
    const int LongestPause = 12_000;

    readonly Lock asking = new();
    long askedAt, asleep;

    public static Network Machine { get; } = new MachineNetwork();
    /// <summary>Where links go that are not told otherwise. A game without a window puts a <see cref="MemoryNetwork"/> here.</summary>
    public static Network Default { get; set; } = Machine;

    /// <summary>Milliseconds that only ever grow, whatever happens to the date.</summary>
    public abstract long Now { get; }

    /// <summary>The same without what the machine sleeps through, for whoever asks all the time: battles go on where they were.</summary>
    public long Awake
    {
        get
        {
            lock (asking)
            {
                var now = Now;
                asleep += Math.Max(0, now - askedAt - LongestPause);
                askedAt = now;
                return now - asleep;
            }
        }
    }

    public abstract IPAddress[] Resolve(string host);
    /// <summary>A socket for datagrams; port 0 picks a free one.</summary>
    public abstract IDatagrams OpenDatagrams(IPEndPoint local);
    /// <summary>A socket for a stream, or nothing where there are only datagrams.</summary>
    public abstract Socket? OpenStream();
    /// <summary>Runs work that may block, away from the caller.</summary>
    public abstract void Start(Action work);
    /// <summary>Runs a step every <see cref="THREAD_TICK"/> milliseconds until it answers false.</summary>
    public abstract void Repeat(Func<bool> step);
}

public interface IDatagrams : IDisposable
{
    IPEndPoint Local { get; }
    void Send(ReadOnlySpan<byte> datagram, IPEndPoint to);
    /// <summary>The next datagram that has come in, or nothing. Never waits.</summary>
    byte[]? Receive(out IPEndPoint? from);
}

class MachineNetwork : Network
{
    public override long Now => Environment.TickCount64;
    public override IPAddress[] Resolve(string host) => Dns.GetHostAddresses(host, AddressFamily.InterNetwork);
    public override IDatagrams OpenDatagrams(IPEndPoint local) => new UdpDatagrams(local);
    public override Socket? OpenStream() => new(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);

    /// <summary>A thread of its own: in the pool a link would wait behind whatever else the game has started, and hold it up.</summary>
    public override void Start(Action work) => new Thread(() => work()) { IsBackground = true, Name = "battle link" }.Start();

    public override void Repeat(Func<bool> step) => Start(() =>
    {
        while (step()) Thread.Sleep(THREAD_TICK);
    });
}

sealed class UdpDatagrams : IDatagrams
{
    /// <summary>Linux gives room for 92 full segments by default; a window has 128.</summary>
    const int Room = 1 << 20;
    /// <summary>On Windows a socket tells, in the place of the next datagram, that somebody it sent to has gone, unless it is told not to.</summary>
    const int ReportClosedPorts = unchecked((int)0x9800000C);

    readonly Socket socket = new(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp)
    {
        Blocking = false, ReceiveBufferSize = Room, SendBufferSize = Room,
    };
    readonly byte[] buffer = new byte[Kcp.Mtu * 2];

    public UdpDatagrams(IPEndPoint local)
    {
        try
        {
            if (OperatingSystem.IsWindows()) socket.IOControl(ReportClosedPorts, new byte[sizeof(int)], null);
            socket.Bind(local);
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }

    public IPEndPoint Local => (IPEndPoint)socket.LocalEndPoint!;

    /// <summary>A datagram that cannot go just now is lost, like others on the way.</summary>
    public void Send(ReadOnlySpan<byte> datagram, IPEndPoint to)
    {
        try
        {
            socket.SendTo(datagram, to);
        }
        catch (SocketException) { }
    }

    /// <summary>Polls, because an empty datagram counts as no bytes available and would block the ones behind it.</summary>
    public byte[]? Receive(out IPEndPoint? from)
    {
        from = null;
        if (!socket.Poll(0, SelectMode.SelectRead)) return null;
        try
        {
            EndPoint sender = new IPEndPoint(IPAddress.Any, 0);
            var length = socket.ReceiveFrom(buffer, ref sender);
            from = (IPEndPoint)sender;
            return buffer[..length];
        }
        catch (SocketException)
        {
            return null;
        }
    }

    public void Dispose() => socket.Dispose();
}
