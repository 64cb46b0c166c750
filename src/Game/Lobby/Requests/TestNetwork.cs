using System.Collections.Concurrent;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Links;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Game.Lobby.Requests;

/// <summary>A short link to one server that sends a ping, waits for the answer, and does so a few times.</summary>
public sealed class TestNetwork(string serverIp, int port, string userID, Network network)
{
    const long TIME_OUT = 10000;
    const int SAMPLE_COUNT = 5;
    const int MAX_RECON_COUNT = 1;

    readonly ConcurrentQueue<NetPacket> recvPackets = new(), sendPackets = new();
    readonly List<int> pingSamples = [];
    NetworkClient? client;
    long startedAt, sendTS;
    int sampleCount, reconnectCount;
    bool isConnected, isTestOver;

    public bool IsTestOver() => isTestOver;
    public IReadOnlyCollection<int> GetPingSamples() => pingSamples;

    public void Connect()
    {
        startedAt = network.Now;
        reconnectCount = 0;
        Open(ConnectionType.KCP_CONNECTION);
    }

    void Reconnect()
    {
        reconnectCount++;
        Open(ConnectionType.TCP_CONNECTION);
    }

    void Open(ConnectionType type)
    {
        client = new(type, network);
        client.SetOnAddRecvPacketListener(AddRecvPacket);
        client.SetGetSendPacketListener(GetSendPacket);
        client.Connect(serverIp, port);
    }

    void TryReconnect()
    {
        if (reconnectCount < MAX_RECON_COUNT) Reconnect();
        else SetTestOver();
    }

    public void Update()
    {
        if (isTestOver) return;
        try
        {
            client?.Update();
            while (recvPackets.TryDequeue(out var revPacket)) Handle(revPacket);
        }
        catch (Exception)
        {
            SetTestOver();
        }
        if (sampleCount >= SAMPLE_COUNT || network.Now - startedAt >= TIME_OUT) SetTestOver();
    }

    void Handle(NetPacket packet)
    {
        packet.TOID(out var id);
        switch (id)
        {
            case NetPacket.Connected:
                isConnected = true;
                SendPing();
                break;
            case NetPacket.Disconnected:
                isConnected = false;
                TryReconnect();
                break;
            case (ushort)MsgType.MT_PB_Pong:
                if (++sampleCount < SAMPLE_COUNT) SendPing();
                break;
        }
    }

    void SendPing() => AddSendPacket(NetPacket.Build(new PB_Ping { user_data = userID }));

    void AddSendPacket(NetPacket packet)
    {
        if (isConnected) sendPackets.Enqueue(packet);
    }

    /// <summary>The clock starts when the transport takes the ping, and stops when the answer comes out of it.</summary>
    NetPacket? GetSendPacket()
    {
        if (!sendPackets.TryDequeue(out var packet)) return null;
        sendTS = network.Now;
        return packet;
    }

    void AddRecvPacket(NetPacket packet)
    {
        packet.TOID(out var id);
        if (id == (ushort)MsgType.MT_PB_Pong) pingSamples.Add((int)(network.Now - sendTS));
        recvPackets.Enqueue(packet);
    }

    void SetTestOver()
    {
        Close();
        isTestOver = true;
    }

    public void Close()
    {
        isConnected = false;
        client?.Disconnect();
        client = null;
    }
}
