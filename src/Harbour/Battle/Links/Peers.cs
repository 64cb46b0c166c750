using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using Tessarn.Shared.Protocol.Links;

namespace Tessarn.Harbour.Battle.Links;

/// <summary>The server's end of a conversation: it shares the listener's socket and says goodbye.</summary>
sealed class KcpPeer : KcpConnection
{
    public static readonly byte[] Request = Encoding.ASCII.GetBytes(ASIO_KCP_CONNECT_PACKET);

    readonly IDatagrams socket;
    readonly IPEndPoint player;

    public KcpPeer(uint conv, IDatagrams socket, IPEndPoint player, Network network, Action<NetworkEvent, byte[], string> evHandler)
        : base(network, evHandler)
    {
        this.socket = socket;
        this.player = player;
        Begin(conv, socket, player);
    }

    /// <summary>What the listener has sorted out for this player.</summary>
    public Queue<byte[]> Arrived { get; } = new();

    public override void Update()
    {
        while (Arrived.TryDequeue(out var datagram)) OnData(datagram);
        base.Update();
    }

    public void Answer() => Say(ASIO_KCP_SEND_BACK_CONV_PACKET);
    public override void Close() => Say(ASIO_KCP_DISCONNECT_PACKET);
    void Say(string words) => socket.Send(Encoding.ASCII.GetBytes(words + GetConv()), player);
}

/// <summary>The server's end of a stream: it greets with a key and checks the answer.</summary>
sealed class TcpPeer(Network network, Action<NetworkEvent, byte[], string> evHandler) : TcpConnection(network, evHandler)
{
    public void Greet(Socket player) => Shake(player, socket =>
    {
        var greeting = RandomNumberGenerator.GetBytes(KHeaderLen + KPublicKeyLen);
        socket.Send(greeting);
        var answer = ReceiveAll(socket, KPrefixLen + 2 * KRandomLen).AsSpan();
        var random = answer.Slice(KPrefixLen, KRandomLen);
        if (!answer.StartsWith(Prefix) || !answer.EndsWith(Prove(random, greeting.AsSpan(KHeaderLen))))
            throw new IOException("The answer to the greeting is wrong");
    });
}
