using System.Collections.Concurrent;
using System.Net;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Links;

namespace Tessarn.Harbour.Battle.Links;

/// <summary>One player's link as the server holds it. Frames in and out at any time, from any thread.</summary>
public sealed class BattleLink
{
    /// <summary>Players say something every second, and never say goodbye.</summary>
    const int LongestSilence = 60000;
    /// <summary>How long the last words may take to arrive before the link is cut.</summary>
    const int LastWords = 1000;
    /// <summary>What may wait for a player who takes nothing in, and of one who never stops talking, before the link ends.</summary>
    const int MostWaiting = 5000;
    /// <summary>What one player may say in a round. Reading takes its time, for some bodies more than for others.</summary>
    const int MostBytes = 4000, MostFrames = 200;
    /// <summary>No game says more at a time.</summary>
    const int LongestFrame = 2000;

    readonly Network network;
    readonly NetworkClient client;
    readonly ConcurrentQueue<NetPacket> received = new(), toSend = new();
    long heardAt, cutAt = long.MaxValue;

    internal BattleLink(ConnectionType type, IPAddress from, Network network, Func<Action<NetworkEvent, byte[], string>, Connection> transport)
    {
        (From, this.network) = (from, network);
        heardAt = network.Awake;
        client = new(type, network);
        client.SetOnAddRecvPacketListener(Take);
        client.SetGetSendPacketListener(() => toSend.TryDequeue(out var packet) ? packet : null);
        client.Accept(transport);
    }

    /// <summary>The player's machine.</summary>
    public IPAddress From { get; }
    public bool IsOpen => !client.IsClosed();
    public ConnectionType Type => client.GetConnectionType();
    /// <summary>Milliseconds until the player's game answers, by the server's own clock.</summary>
    public int RoundTrip => client.RoundTrip;
    /// <summary>Why the link ended, once it has.</summary>
    public string Reason { get; private set; } = "";

    /// <summary>The next frame from the player, or none. What arrived before the end can still be read after it.</summary>
    public NetPacket? Receive() => received.TryDequeue(out var packet) ? packet : null;

    /// <summary>What the player has said since the last round, as far as one round goes.</summary>
    public IEnumerable<NetPacket> Listen()
    {
        var bytes = 0;
        for (var frames = 0; frames < MostFrames && bytes < MostBytes && Receive() is { } packet; frames++)
        {
            bytes += packet._bytes.Length;
            if (packet._bytes.Length <= LongestFrame) yield return packet;
        }
    }

    public void Send(NetPacket packet) => toSend.Enqueue(packet);
    /// <summary>Sends what is still to be sent, then ends the link.</summary>
    public void Close() => Interlocked.CompareExchange(ref cutAt, network.Awake + LastWords, long.MaxValue);

    void Take(NetPacket packet)
    {
        heardAt = network.Awake;
        packet.TOID(out var id);
        if (id == NetPacket.Disconnected) Reason = packet._error;
        else if (id != NetPacket.Connected) received.Enqueue(packet);
    }

    internal void Pump()
    {
        try
        {
            client.Update();
        }
        catch (Exception e)
        {
            client.NotifyDisconnect(e.Message);
        }
        var now = network.Awake;
        var close = Volatile.Read(ref cutAt);
        if (now - heardAt > LongestSilence) client.NotifyDisconnect("Silence");
        else if (client.Unsent > MostWaiting || received.Count > MostWaiting) client.NotifyDisconnect("Too much waits");
        else if (close < long.MaxValue && (now > close || toSend.IsEmpty && client.AllSent)) End();
    }

    internal void End() => client.Close();
}
