using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;

namespace Tessarn.Shared.Protocol.Links;

/// <summary>
/// The fallback transport: a stream of frames, after a greeting with a key and an answer that proves both sides know the same sum.
/// </summary>
public class TcpConnection(Network network, Action<NetworkEvent, byte[], string> evHandler) : Connection(evHandler)
{
    protected const int KHeaderLen = 6, KPublicKeyLen = 4;
    protected const int KPrefixLen = 2, KRandomLen = 8;
    /// <summary>Frames taken at one update: one side that never stops must not keep the others waiting.</summary>
    const int MostFrames = 30;
    const int _sendTimeout = 10000, _revTimeout = 10000;

    Socket? _socket;
    readonly Queue<NetBitStream> _sendStreamQueue = new();
    volatile NetBitStream? _readStream;
    bool isAnnounced;

    /// <summary>What an answer starts with. Both ends take it from here.</summary>
    protected static ReadOnlySpan<byte> Prefix => "TN"u8;

    /// <summary>One byte for each random byte, from it and the greeting's key.</summary>
    protected static byte[] Prove(ReadOnlySpan<byte> random, ReadOnlySpan<byte> key)
    {
        var proof = new byte[random.Length];
        for (var i = 0; i < proof.Length; i++) proof[i] = (byte)((random[i] ^ key[i % KPublicKeyLen]) + i);
        return proof;
    }

    public override ConnectionType GetConnType() => ConnectionType.TCP_CONNECTION;
    public override uint GetConv() => 0;
    public override uint GetErrConv() => 0;
    public override bool AllSent => _socket == null || Unsent == 0;
    public override int Unsent => _sendStreamQueue.Count;

    public override void Connect(string host, ushort port, uint connectTimeout)
    {
        Socket socket;
        try
        {
            _socket = socket = network.OpenStream() ?? throw new SocketException((int)SocketError.NetworkUnreachable);
            Reach(socket, new(IPAddress.Parse(host), port), connectTimeout);
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException)
        {
            Close();
            evHandler(NetworkEvent.Disconnect, [], "Connect Failed");
            return;
        }
        Shake(socket, ConnectionCallback);
    }

    /// <summary>Waits on this thread alone: where a busy machine lets the thread pool wait, time would run out on a server that answers at once.</summary>
    static void Reach(Socket socket, IPEndPoint server, uint timeout)
    {
        socket.Blocking = false;
        try
        {
            socket.Connect(server);
        }
        catch (SocketException e) when (e.SocketErrorCode is SocketError.WouldBlock or SocketError.InProgress) { }
        List<Socket> reached = [socket], failed = [socket];
        Socket.Select(null, reached, failed, TimeSpan.FromMilliseconds(timeout));
        if (reached.Count + failed.Count == 0) throw new SocketException((int)SocketError.TimedOut);
        if (socket.GetSocketOption(SocketOptionLevel.Socket, SocketOptionName.Error) is int and not 0 and var error) throw new SocketException(error);
        socket.Blocking = true;
    }

    /// <summary>Runs one side of the handshake on a socket that may still block, then starts the stream of frames: the next update tells of it.</summary>
    protected void Shake(Socket socket, Action<Socket> handshake)
    {
        try
        {
            _socket = socket;
            socket.NoDelay = true;
            socket.ReceiveBufferSize = socket.SendBufferSize = NetBitStream.max_body_length;
            socket.SendTimeout = _sendTimeout;
            handshake(socket);
            socket.Blocking = false;
        }
        catch (Exception e)
        {
            evHandler(NetworkEvent.Disconnect, [], e.Message);
            return;
        }
        _readStream = new() { _socket = socket };
    }

    void ConnectionCallback(Socket socket)
    {
        var greeting = ReceiveAll(socket, KHeaderLen + KPublicKeyLen);
        var random = RandomNumberGenerator.GetBytes(KRandomLen);
        if (socket.Send([.. Prefix, .. random, .. Prove(random, greeting.AsSpan(KHeaderLen))]) < 1) throw new IOException("ConnectionCallback Send < 1");
    }

    /// <summary>All the bytes that a handshake asks for, however they are cut up, within one time-out.</summary>
    protected static byte[] ReceiveAll(Socket socket, int length)
    {
        var bytes = new byte[length];
        var end = Environment.TickCount64 + _revTimeout;
        for (var have = 0; have < length;)
        {
            socket.ReceiveTimeout = (int)Math.Max(1, end - Environment.TickCount64);
            var count = socket.Receive(bytes.AsSpan(have));
            if (count < 1) throw new IOException("ConnectionCallback Receive < 1");
            have += count;
        }
        return bytes;
    }

    public override void Send(byte[] buf, ushort length)
    {
        if (_readStream != null) _sendStreamQueue.Enqueue(new(length == 0 ? buf : buf[..length]));
    }

    public override void Update()
    {
        if (_readStream == null || _socket == null) return;
        if (!isAnnounced)
        {
            isAnnounced = true;
            evHandler(NetworkEvent.Connected, [], "");
        }
        try
        {
            UpdateSendStreamQueue(_socket);
            PollRecvStream(_socket, _readStream);
        }
        catch (Exception e)
        {
            evHandler(NetworkEvent.Disconnect, [], e.Message);
        }
    }

    void UpdateSendStreamQueue(Socket socket)
    {
        while (_sendStreamQueue.TryPeek(out var frame))
        {
            var count = socket.Send(frame.BYTES.AsSpan(frame.RecvOffset), SocketFlags.None, out var error);
            if (IsBusy(error)) return;
            frame.RecvOffset += (ushort)count;
            if (frame.RecvOffset == frame.BYTES.Length) _sendStreamQueue.Dequeue();
        }
    }

    void PollRecvStream(Socket socket, NetBitStream frame)
    {
        for (var frames = 0; _socket != null && frames < MostFrames;)
        {
            var end = frame.RecvOffset < NetBitStream.data_offset ? NetBitStream.data_offset : frame.Length;
            if (frame.RecvOffset < end)
            {
                var count = socket.Receive(frame.BYTES.AsSpan(frame.RecvOffset..end), SocketFlags.None, out var error);
                if (IsBusy(error)) return;
                if (count == 0) throw new IOException("The remote host shuts down the Socket connection with the Shutdown method.");
                frame.RecvOffset += (ushort)count;
                if (frame.RecvOffset == NetBitStream.data_offset) frame.DecodeHeader();
            }
            if (frame.RecvOffset < NetBitStream.data_offset || frame.RecvOffset < frame.Length) continue;
            frame.RecvOffset = 0;
            frames++;
            evHandler(NetworkEvent.RcvMsg, frame.BYTES[..frame.Length], "");
        }
    }

    /// <summary>A socket that cannot just now goes on at the next update; any other trouble ends the link.</summary>
    static bool IsBusy(SocketError error) => error switch
    {
        SocketError.Success => false,
        SocketError.WouldBlock or SocketError.IOPending or SocketError.NoBufferSpaceAvailable => true,
        _ => throw new SocketException((int)error),
    };

    public override void Close()
    {
        try
        {
            _socket?.Shutdown(SocketShutdown.Both);
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException) { }
        Drop();
    }

    public override void Disconnect()
    {
        try
        {
            if (_socket is { Connected: true } socket) socket.Shutdown(SocketShutdown.Receive);
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException)
        {
            Outlog.Debug("close socket error:" + e.Message);
        }
        Drop();
    }

    void Drop()
    {
        _socket?.Dispose();
        _socket = null;
        _readStream = null;
    }
}
