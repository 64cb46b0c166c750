/*
 * Builds reproducible frames that cover the range of sizes, and compares the frames that arrived
 * with those sent, by count, order and bytes.
 */
using Tessarn.Shared.Protocol;

namespace Tessarn.Tests.Rooms.Protocol;

static class Frames
{
    /// <summary>From the smallest frame to the largest, each with a pattern of its own.</summary>
    public static List<NetPacket> OfAllSizes(int count) => [.. Enumerable.Range(0, count).Select(number =>
    {
        // Sizes rise evenly from 4 to 61442 bytes: a count of 3 gives 4, 30723 and 61442. A count
        // of 1 would divide by zero.
        var bytes = new byte[4 + (61442 - 4) * number / (count - 1)];
        new Random(number).NextBytes(bytes);
        BitConverter.TryWriteBytes(bytes, (ushort)bytes.Length);
        BitConverter.TryWriteBytes(bytes.AsSpan(2), (ushort)(400 + number));
        return new NetPacket(bytes, bytes.Length);
    })];

    public static void AssertSame(List<NetPacket> sent, List<NetPacket> arrived)
    {
        Assert.Equal(sent.Count, arrived.Count);
        for (var i = 0; i < sent.Count; i++) Assert.True(sent[i]._bytes.AsSpan().SequenceEqual(arrived[i]._bytes), $"frame {i} differs");
    }
}
