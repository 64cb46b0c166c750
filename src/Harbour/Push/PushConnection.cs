using System.Net.WebSockets;
using System.Text;
using System.Threading.Channels;

namespace Tessarn.Harbour.Push;

/// <summary>One client of the push channel. Its packets wait in a queue that a web socket empties, or one poll after the other.</summary>
public sealed class PushConnection(string sid, string? account, TimeProvider time)
{
    const char Separator = '\x1e';
    /// <summary>Packets for somebody who takes none: the game asks anew when it comes back.</summary>
    const int MostWaiting = 1000;

    readonly Channel<string> outgoing = Channel.CreateUnbounded<string>();
    readonly CancellationTokenSource closed = new();
    /// <summary>Ends a waiting poll when a web socket takes over.</summary>
    readonly CancellationTokenSource polling = new();

    public string Sid { get; } = sid;
    /// <summary>Who logged in with the cookie that came with the connection.</summary>
    public string? Account { get; } = account;
    /// <summary>The client has asked for events, and hears all of them from then on.</summary>
    public bool IsConnected { get; set; }
    public long LastHeard { get; private set; } = time.GetTimestamp();
    public bool IsClosed => closed.IsCancellationRequested;

    internal void Send(string packet)
    {
        outgoing.Writer.TryWrite(packet);
        if (outgoing.Reader.Count > MostWaiting) Close();
    }

    internal void Close()
    {
        outgoing.Writer.TryComplete();
        closed.Cancel();
    }

    /// <summary>Whatever has gathered, or the first packet that comes.</summary>
    internal async Task<string?> Poll(CancellationToken gone)
    {
        using var stop = CancellationTokenSource.CreateLinkedTokenSource(gone, closed.Token, polling.Token);
        try
        {
            if (!await outgoing.Reader.WaitToReadAsync(stop.Token)) return null;
        }
        catch (OperationCanceledException)
        {
            return IsClosed ? null : "6";
        }
        var packets = new StringBuilder();
        while (outgoing.Reader.TryRead(out var packet))
        {
            if (packets.Length > 0) packets.Append(Separator);
            packets.Append(packet);
        }
        return packets.ToString();
    }

    internal void Receive(string payload, Action<PushConnection, string> handle)
    {
        LastHeard = time.GetTimestamp();
        foreach (var packet in payload.Split(Separator)) handle(this, packet);
    }

    /// <summary>Carries the connection over a web socket until either side ends it.</summary>
    /// <param name="upgrade">The connection began by polling and moves here.</param>
    internal async Task Carry(WebSocket socket, bool upgrade, Action<PushConnection, string> handle)
    {
        var writing = upgrade ? null : Write(socket);
        var buffer = new byte[4096];
        var message = new MemoryStream();
        try
        {
            while (true)
            {
                var part = await socket.ReceiveAsync(buffer.AsMemory(), closed.Token);
                if (part.MessageType == WebSocketMessageType.Close) break;
                message.Write(buffer, 0, part.Count);
                if (message.Length > PushHub.MaxPayload) break;
                if (!part.EndOfMessage) continue;
                var packet = Encoding.UTF8.GetString(message.GetBuffer(), 0, (int)message.Length);
                message.SetLength(0);
                if (writing != null) Receive(packet, handle);
                else if (packet == "2probe")
                {
                    await socket.SendAsync("3probe"u8.ToArray(), WebSocketMessageType.Text, true, closed.Token);
                    polling.Cancel();
                }
                else if (packet == "5") writing = Write(socket);
            }
        }
        catch (Exception e) when (e is WebSocketException or OperationCanceledException) { }
        finally
        {
            Close();
        }
    }

    async Task Write(WebSocket socket)
    {
        try
        {
            await foreach (var packet in outgoing.Reader.ReadAllAsync(closed.Token))
                await socket.SendAsync(Encoding.UTF8.GetBytes(packet), WebSocketMessageType.Text, true, closed.Token);
        }
        catch (Exception e) when (e is WebSocketException or OperationCanceledException)
        {
            Close();
        }
    }
}
