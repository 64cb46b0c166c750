using System.Net;
using System.Net.Sockets;

namespace Tessarn.Shared.Protocol.Links;

/// <summary>
/// A network inside the process, wound on by hand: the same seed and the same steps give the same battle.
/// It carries datagrams only, and treats them as badly as it is told to.
/// </summary>
public sealed class MemoryNetwork(int seed = 0) : Network
{
    readonly Random random = new(seed);
    readonly Dictionary<int, Port> ports = [];
    readonly PriorityQueue<(int To, IPEndPoint From, byte[] Bytes), (double Due, long Order)> underWay = new();
    readonly List<Func<bool>> steps = [];
    double time;
    long order;
    int nextPort = 50000;

    /// <summary>Shares of datagrams that are lost, come twice, or are overtaken by the next one.</summary>
    public double Loss, Doubles, Swaps;
    /// <summary>Milliseconds of way, and up to how many more by chance.</summary>
    public double Delay = 1, Jitter;
    /// <summary>Milliseconds in which the machine was asleep, and only its clock went on.</summary>
    public long Asleep;

    /// <summary>All that has been sent so far, lost or not.</summary>
    public long SentBytes { get; private set; }

    /// <summary>No socket is open and no link is being pumped.</summary>
    public bool IsQuiet => ports.Count == 0 && steps.Count == 0;

    public override long Now => (long)time + Asleep;
    public override IPAddress[] Resolve(string host) => [IPAddress.Loopback];
    public override Socket? OpenStream() => null;
    public override void Start(Action work) => work();
    public override void Repeat(Func<bool> step) { lock (steps) steps.Add(step); }

    public override IDatagrams OpenDatagrams(IPEndPoint local)
    {
        var port = new Port(this, new(IPAddress.Loopback, local.Port == 0 ? nextPort++ : local.Port));
        if (!ports.TryAdd(port.Local.Port, port)) throw new SocketException((int)SocketError.AddressAlreadyInUse);
        return port;
    }

    /// <summary>Lets the time pass, with everything that arrives and every link that is pumped in it.</summary>
    public void Advance(double milliseconds)
    {
        // A server may open a battle from a thread of its own.
        lock (steps) Pass(milliseconds);
    }

    void Pass(double milliseconds)
    {
        for (var end = time + milliseconds; time < end;)
        {
            var tick = Math.Floor(time / THREAD_TICK + 1) * THREAD_TICK;
            time = Math.Min(tick, end);
            while (underWay.TryPeek(out var datagram, out var when) && when.Due <= time)
            {
                underWay.Dequeue();
                if (ports.TryGetValue(datagram.To, out var port)) port.Arrived.Enqueue((datagram.From, datagram.Bytes));
            }
            for (var i = 0; time == tick && i < steps.Count;)
                if (steps[i]()) i++;
                else steps.RemoveAt(i);
        }
    }

    void Send(byte[] datagram, IPEndPoint from, IPEndPoint to)
    {
        SentBytes += datagram.Length;
        if (random.NextDouble() < Loss) return;
        for (var copies = random.NextDouble() < Doubles ? 2 : 1; copies > 0; copies--)
        {
            var due = time + Delay + Jitter * random.NextDouble();
            order += 2;
            underWay.Enqueue((to.Port, from, datagram), (due, random.NextDouble() < Swaps ? order + 3 : order));
        }
    }

    sealed class Port(MemoryNetwork network, IPEndPoint local) : IDatagrams
    {
        public readonly Queue<(IPEndPoint From, byte[] Bytes)> Arrived = new();
        public IPEndPoint Local => local;
        public void Send(ReadOnlySpan<byte> datagram, IPEndPoint to) => network.Send(datagram.ToArray(), local, to);

        public byte[]? Receive(out IPEndPoint? from)
        {
            var any = Arrived.TryDequeue(out var next);
            from = next.From;
            return any ? next.Bytes : null;
        }

        public void Dispose() => network.ports.Remove(local.Port);
    }
}
