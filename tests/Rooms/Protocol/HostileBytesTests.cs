/*
 * Feeds damaged and lying input to the record decoders and to Kcp. The record tests build bodies,
 * by hand or by spoiling written ones, and pass them to Decodes, which turns the outcome into true
 * or false and lets any exception but InvalidDataException fail the test. Both rely on the records
 * table, whose indexes match AnyRecord.All. The datagram test stands apart and works on a pair of
 * Kcp ends.
 */
using Tessarn.Shared.Protocol.Links;
using Xunit;

namespace Tessarn.Tests.Rooms.Protocol;

/// <summary>Whatever a peer sends, a frame decodes or fails with an error that says so, quickly and in little memory.</summary>
public class HostileBytesTests
{
    const int Frames = 200_000;
    const long MostMemory = 20_000_000;

    static readonly (string Name, Func<byte[], byte[]> ThereAndBack)[] records = [.. AnyRecord.All.Select(type => (type.Name, AnyRecord.ThereAndBack(type)))];

    /// <summary>Whether the body decodes. Any other end than a record or the one error is a fault.</summary>
    static bool Decodes((string Name, Func<byte[], byte[]> ThereAndBack) record, byte[] body)
    {
        // The counter belongs to the current thread, so what the other parallel bodies allocate
        // isn't charged here.
        var before = GC.GetAllocatedBytesForCurrentThread();
        try
        {
            record.ThereAndBack(body);
            return true;
        }
        catch (InvalidDataException)
        {
            return false;
        }
        finally
        {
            var memory = GC.GetAllocatedBytesForCurrentThread() - before;
            Assert.True(memory < MostMemory, $"{memory} bytes of memory for {body.Length} of {record.Name}: {Convert.ToHexString(body.AsSpan(0, Math.Min(64, body.Length)))}");
        }
    }

    static byte[] Many(params byte[] pattern)
    {
        // Rounded down to whole patterns, so no body ends in the midst of one: three bytes give
        // 61437, not 61438.
        var body = new byte[61438 / pattern.Length * pattern.Length];
        for (var i = 0; i < body.Length; i++) body[i] = pattern[i % pattern.Length];
        return body;
    }

    /// <summary>Short bodies that claim to be long, and long ones of nothing but empty, unknown or nested fields.</summary>
    [Fact]
    public void Every_record_bears_the_worst_bodies()
    {
        Parallel.For(0, records.Length, at =>
        {
            var record = records[at];
            // Fields that a record doesn't know are all alike to it.
            foreach (var tag in AnyRecord.Fields(AnyRecord.All[at]).Select(static field => field.Tag).Append(31))
            {
                // A key is the field number times eight plus wire type 2, which a length follows.
                // From 16 on it takes two bytes: 31 gives FA 01.
                var key = tag < 16 ? new[] { (byte)(tag << 3 | 2) } : [(byte)(tag << 3 | 0x82), (byte)(tag >> 4)];
                Decodes(record, Many([.. key, 0]));
                // Lengths from 2^31 - 4 up to 2^64 - 1, with two bytes behind them, so decoding
                // has to fail.
                foreach (var length in new[] { "FFFFFFFF07", "FCFFFFFF07", "FFFFFFFF0F", "FFFFFFFFFFFFFFFF7F", "FFFFFFFFFFFFFFFFFF01" })
                    Assert.False(Decodes(record, [.. key, .. Convert.FromHexString(length), 1, 2]), $"{record.Name} {tag} {length}");
            }
            Assert.False(Decodes(record, Many(0xFB, 0x01)), "groups without an end");
            Decodes(record, Many(0xF8, 0x01, 1));
            // Twelve bytes that once asked for two gigabytes.
            Decodes(record, Convert.FromHexString("0C006A017A016A80FEFFFF07"));
        });
    }

    [Fact]
    public void Spoilt_frames_each_end_in_an_error_or_a_record()
    {
        var ends = new int[2];
        Parallel.For(0, 100, part =>
        {
            // A seed for each part keeps the bodies the same however the threads are scheduled.
            var random = new Random(part);
            for (var i = 0; i < Frames / 100; i++)
            {
                var at = random.Next(records.Length);
                var body = AnyRecord.Write(AnyRecord.All[at], random);
                for (var spoilt = random.Next(3); spoilt > 0 && body.Length > 0; spoilt--) body[random.Next(body.Length)] = (byte)random.Next(256);
                Interlocked.Increment(ref ends[Decodes(records[at], body) ? 1 : 0]);
            }
        });
        // Both ends must come up more than 40,000 times in 200,000, or the spoiling would be too
        // harsh or too mild to tell much.
        Assert.All(ends, count => Assert.True(count > Frames / 5, $"{ends[0]} errors, {ends[1]} records"));
    }

    [Fact]
    public void Spoilt_datagrams_hurt_no_conversation()
    {
        var random = new Random(5);
        var whole = new List<byte[]>();
        var (speaker, listener) = (new Kcp(1, datagram => whole.Add(datagram.ToArray())), new Kcp(1, _ => { }));
        for (uint now = 0; now < 2000; now += 5)
        {
            speaker.Send(new byte[random.Next(3000)]);
            speaker.Update(now);
            listener.Send([1]);
            listener.Update(now);
            foreach (var datagram in whole)
                for (var copy = 0; copy < 20; copy++)
                {
                    // The first four bytes hold the conversation and stay whole, so the listener
                    // can't turn the datagram away for them. The damage adds up, since the twenty
                    // copies share one array.
                    for (var i = 0; i < 3; i++) datagram[random.Next(4, 24)] = (byte)random.Next(256);
                    listener.Input(datagram.AsSpan(0, random.Next(datagram.Length + 1)), now);
                    while (listener.Receive() is { } message) Assert.InRange(message.Length, 0, Kcp.Window * Kcp.Mtu);
                }
            whole.Clear();
        }
    }
}
