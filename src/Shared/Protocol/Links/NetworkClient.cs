using System.Buffers.Binary;

namespace Tessarn.Shared.Protocol.Links;

/// <summary>
/// One link: finds the server, drives its transport and cuts what arrives into frames. It ends once, with one notice
/// or, when its owner closed it, with none.
/// </summary>
public sealed class NetworkClient(ConnectionType type, Network network)
{
    const int CONNECT_TIMEOUT = 5000;

    readonly ConnectionType CONNTYPE = type;
    /// <summary>Held while the transport works, so that nothing arrives any more once the link is closed.</summary>
    readonly Lock pumping = new();
    Connection? connection;
    Action<NetPacket> onAddRecvPacket = _ => { };
    Func<NetPacket?> getSendPacket = () => null;
    volatile bool isClosed;

    public void SetOnAddRecvPacketListener(Action<NetPacket> onAddPacket) => onAddRecvPacket = onAddPacket;
    public void SetGetSendPacketListener(Func<NetPacket?> getPacket) => getSendPacket = getPacket;
    public ConnectionType GetConnectionType() => CONNTYPE;
    public string GetConnTypeStr() => CONNTYPE == ConnectionType.KCP_CONNECTION ? "KCP" : "TCP";
    public bool IsClosed() => isClosed;
    public uint GetConv() => connection?.GetConv() ?? 0;
    public uint GetErrConv() => connection?.GetErrConv() ?? 0;
    public bool AllSent => connection?.AllSent ?? true;
    public int Unsent => connection?.Unsent ?? 0;
    public int RoundTrip => connection?.RoundTrip ?? 0;

    public void Connect(string address, int remotePort) => network.Start(() =>
    {
        try
        {
            var host = network.Resolve(address).FirstOrDefault();
            if (host == null) NotifyDisconnect("Don't have valid IP Address");
            else if (Open() is { } opened)
            {
                opened.Connect(host.ToString(), (ushort)remotePort, CONNECT_TIMEOUT);
                if (isClosed) opened.Close();
            }
        }
        catch (ArgumentException e)
        {
            NotifyDisconnect("DNS:ERROR:" + e.Message);
        }
        catch (Exception e)
        {
            NotifyDisconnect(e.Message);
        }
    });

    /// <summary>Takes over a link that the other side has opened.</summary>
    public void Accept(Func<Action<NetworkEvent, byte[], string>, Connection> transport) => connection = transport(OnData);

    Connection? Open()
    {
        lock (pumping)
        {
            if (isClosed) return null;
            return connection = CONNTYPE == ConnectionType.KCP_CONNECTION ? new KcpConnection(network, OnData) : new TcpConnection(network, OnData);
        }
    }

    public void Update()
    {
        lock (pumping)
        {
            if (connection == null) return;
            while (getSendPacket() is { } packet) connection.Send(packet._bytes, 0);
            connection.Update();
        }
    }

    public void Send(byte[] bytes, ushort length) => connection?.Send(bytes, length);

    public void Close() => End(connection => connection.Close());
    public void Disconnect() => End(connection => connection.Disconnect());

    void End(Action<Connection> how)
    {
        isClosed = true;
        lock (pumping)
        {
            if (connection != null) how(connection);
            connection = null;
        }
    }

    public void NotifyDisconnect(string msg)
    {
        lock (pumping)
        {
            if (isClosed) return;
            Close();
            PushPacket(NetPacket.Disconnected, msg);
        }
    }

    public void PushPacket(ushort msgid, string exception)
    {
        var notice = new NetPacket(NetBitStream.data_offset) { _error = exception };
        notice.SetIDOnly(msgid);
        onAddRecvPacket(notice);
    }

    public void OnData(NetworkEvent ev, byte[] bytes, string err)
    {
        if (isClosed) return;
        switch (ev)
        {
            case NetworkEvent.Connected:
                PushPacket(NetPacket.Connected, "");
                break;
            case NetworkEvent.Disconnect:
                NotifyDisconnect($"conv:{GetConv()} ErrConv:{GetErrConv()}, err:{err}");
                break;
            case NetworkEvent.RcvMsg:
                Split(bytes);
                break;
        }
    }

    /// <summary>A message holds one frame or several, back to back.</summary>
    void Split(byte[] message)
    {
        for (var start = 0; start < message.Length && !isClosed;)
        {
            var left = message.AsSpan(start);
            if (left.Length < NetBitStream.data_offset)
            {
                NotifyDisconnect("byte.length < dataOffset:" + GetConv());
                return;
            }
            var length = BinaryPrimitives.ReadUInt16LittleEndian(left);
            if (length is < NetBitStream.data_offset or > NetBitStream.max_body_length + NetBitStream.header_length || length > left.Length)
            {
                NotifyDisconnect("decode pack exception:" + GetConv());
                return;
            }
            onAddRecvPacket(new(left, length));
            start += length;
        }
    }
}
