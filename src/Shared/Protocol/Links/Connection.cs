namespace Tessarn.Shared.Protocol.Links;

public enum ConnectionType
{
    KCP_CONNECTION = 0,
    TCP_CONNECTION = 1,
}

public enum NetworkEvent
{
    Connected = 0,
    Disconnect = 1,
    RcvMsg = 2,
}

/// <summary>The transport of one link. It tells of itself through the callback only, with a message or a reason.</summary>
public abstract class Connection(Action<NetworkEvent, byte[], string> evHandler)
{
    protected readonly Action<NetworkEvent, byte[], string> evHandler = evHandler;

    public abstract void Connect(string host, ushort port, uint connectTimeout);
    public abstract ConnectionType GetConnType();
    /// <summary>A length of 0 stands for the whole array.</summary>
    public abstract void Send(byte[] buf, ushort length);
    public abstract void Update();
    public abstract void Close();
    public abstract void Disconnect();
    public abstract uint GetConv();
    public abstract uint GetErrConv();
    /// <summary>Nothing waits to be sent or, where the transport can tell, to be received over there.</summary>
    public abstract bool AllSent { get; }
    /// <summary>How much waits because the other side takes nothing in.</summary>
    public abstract int Unsent { get; }
    /// <summary>Milliseconds until the other side answers; 0 where the transport can't tell.</summary>
    public virtual int RoundTrip => 0;
}
