/*
 * Supplies the benchmarks of the network: encoding and decoding a record beside Google.Protobuf,
 * and carrying 10 MB over real loopback and over a simulated line with loss. Both carriers get a
 * connected pair from Meet, send whole frames of chat until the amount is reached, and then poll
 * the receiving link on the same thread. Carry reads a stopwatch, whereas CarryFar reads the
 * simulated network's clock, so its result doesn't hang on the machine's speed. BareMoveCmdExs is
 * the yardstick's message, written by hand against the library's interfaces.
 */
using System.Diagnostics;
using Google.Protobuf;
using Google.Protobuf.Collections;
using Google.Protobuf.Reflection;
using Tessarn.Game.Battle.Session;
using Tessarn.Harbour.Battle.Links;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Links;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Workbench.Measure;

static class NetBenchmarks
{
    const int Repeats = 200_000;
    const int Players = 10;

    /// <summary>
    /// An iterator: the records are built and compared when the first benchmark is asked for, and
    /// the measuring waits in lambdas until a benchmark calls them.
    /// </summary>
    public static IEnumerable<Benchmark> All()
    {
        var commands = Enumerable.Range(0, Players).Select(static pid =>
            MoveCommand.Pack(new() { pid = (uint)pid, mode = USERCMD_MODE.USERCMD_MODE_1, forward = 4, view_cmd = 300 - pid })).ToArray();
        var record = new PB_TN_MoveCmdExs();
        record.movecmds.AddRange(commands);
        var bare = new BareMoveCmdExs();
        bare.Commands.AddRange(commands);
        // A ratio means something only if both sides do the same work, so differing bytes stop
        // everything before a benchmark is handed out.
        if (!bare.ToByteArray().AsSpan().SequenceEqual(Codec.Encode(record))) throw new InvalidOperationException("The yardstick writes other bytes");

        yield return new("relayed commands, encoded and decoded", "Google.Protobuf", 3,
            () => Benchmark.Each(Repeats, () => Codec.Decode<PB_TN_MoveCmdExs>(Codec.Encode(record))),
            () => Benchmark.Each(Repeats, () => BareMoveCmdExs.Parser.ParseFrom(bare.ToByteArray())));

        // This yardstick is reckoned, not measured: the number of full windows in 10 MB, each
        // taken as 10 ms. A window of 1 MB, for example, would give 10 windows and 0.1 s.
        yield return new("10 MB over KCP on loopback", "a full window every 10 ms", 2,
            () => Carry(10_000_000),
            () => 10_000_000.0 / (Kcp.Window * Kcp.SegmentSize) * 0.010);

        // Goodput is the share of the lossless speed that must remain, and its inverse is the
        // limit on time: 0.55 allows 1.82 times as long, 0.3 allows 3.33 times.
        foreach (var (loss, goodput) in new[] { (0.05, 0.55), (0.2, 0.3) })
            yield return new($"10 MB with {loss * 100} % loss, 40 ms each way", "without loss", Math.Round(1 / goodput, 2),
                () => CarryFar(loss),
                static () => CarryFar(0));
    }

    /// <summary>The same over a far and poor line, in seconds of that line's own time.</summary>
    static double CarryFar(double loss) =>
        Enumerable.Range(0, 10).Average(seed => CarryFar(10_000_000, new MemoryNetwork(seed) { Delay = 40, Loss = loss }));

    /// <summary>
    /// Time moves only when Advance is called, which happens when nothing is left to receive. The
    /// result is therefore as coarse as those steps of 5. The clock is read after Meet, so
    /// connecting isn't counted.
    /// </summary>
    static double CarryFar(int bytes, MemoryNetwork network)
    {
        using var server = new BattleListener(0, network);
        var (client, link) = Meet(server, network, () => network.Advance(5));
        var begun = network.Now;
        var frame = NetPacket.Build(new PB_TN_ChatMsg { msg = new('x', 20_000) });
        // Whole frames are sent, so the last may go past the amount; the loop below ends as soon
        // as the amount itself has arrived.
        for (var left = bytes; left > 0; left -= frame._length) client.SendPacket(frame);
        for (var arrived = 0; arrived < bytes;)
            if (link.Receive() is { } packet) arrived += packet._length;
            else network.Advance(5);
        return (network.Now - begun) / 1000.0;
    }

    /// <summary>
    /// Brings both ends together by turns on one thread, with pause letting time pass: a sleep on
    /// the machine's network, an Advance on the simulated one. It has no time limit and returns
    /// only when both ends are ready.
    /// </summary>
    static (KVBattleNetworkMT Client, BattleLink Link) Meet(BattleListener server, Network network, Action pause)
    {
        var client = new KVBattleNetworkMT("localhost", server.Port, network);
        client.Connect();
        while (true)
        {
            client.Update();
            // Accept is asked second on purpose: a link taken while the client was still
            // unconnected would be lost when the condition failed.
            if (client.IsConnected() && server.Accept() is { } link) return (client, link);
            pause();
        }
    }

    /// <summary>Seconds from the first byte sent to the last one arrived, on a link as a battle has it.</summary>
    static double Carry(int bytes)
    {
        using var server = new BattleListener(0, Network.Machine);
        var (client, link) = Meet(server, Network.Machine, static () => Thread.Sleep(1));

        // Started after Meet, so connecting stays out, but before the frame is built, so that is
        // counted.
        var watch = Stopwatch.StartNew();
        var frame = NetPacket.Build(new PB_TN_ChatMsg { msg = new('x', 50_000) });
        for (var left = bytes; left > 0; left -= frame._length) client.SendPacket(frame);
        for (var arrived = 0; arrived < bytes;)
            if (link.Receive() is { } packet) arrived += packet._length;
            else Pause(client);
        var seconds = watch.Elapsed.TotalSeconds;
        client.Disconnect();
        return seconds;
    }

    /// <summary>
    /// Gives the client its turn while the receiving loop has nothing. The sleep may last longer
    /// than a millisecond, depending on the system's timer.
    /// </summary>
    static void Pause(KVBattleNetworkMT client)
    {
        client.Update();
        Thread.Sleep(1);
    }

    /// <summary>The same record as the other library's compiler writes it.</summary>
    sealed class BareMoveCmdExs : IMessage<BareMoveCmdExs>, IBufferMessage
    {
        public static readonly MessageParser<BareMoveCmdExs> Parser = new(() => new());
        /// <summary>
        /// A tag is the field number times 8 plus the wire type, so 8 is field 1 as a plain varint.
        /// With this tag the codec writes each number with a tag of its own.
        /// </summary>
        static readonly FieldCodec<uint> codec = FieldCodec.ForUInt32(8);
        public readonly RepeatedField<uint> Commands = [];

        public MessageDescriptor Descriptor => throw new NotSupportedException();
        /// <summary>
        /// ToByteArray makes its array this long, so it must agree with what InternalWriteTo
        /// writes; both use the same codec.
        /// </summary>
        public int CalculateSize() => Commands.CalculateSize(codec);
        /// <summary>
        /// The raw calls here and in WriteTo come back to InternalMergeFrom and InternalWriteTo,
        /// because the class is an IBufferMessage.
        /// </summary>
        public void MergeFrom(CodedInputStream input) => input.ReadRawMessage(this);
        public void WriteTo(CodedOutputStream output) => output.WriteRawMessage(this);
        public void InternalWriteTo(ref WriteContext output) => Commands.WriteTo(ref output, codec);

        public void InternalMergeFrom(ref ParseContext input)
        {
            // Tag 0 means the end of the input. Field 1 is taken unpacked (8) or packed (10, wire
            // type 2); any other field is read past and dropped.
            while (input.ReadTag() is var tag and not 0)
                if (tag is 8 or 10) Commands.AddEntriesFrom(ref input, codec);
                else UnknownFieldSet.MergeFieldFrom(null, ref input);
        }

        public void MergeFrom(BareMoveCmdExs other) => Commands.Add(other.Commands);
        public BareMoveCmdExs Clone() => new() { Commands = { Commands } };
        public bool Equals(BareMoveCmdExs? other) => other != null && Commands.Equals(other.Commands);
    }
}
