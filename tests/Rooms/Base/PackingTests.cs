using System.Buffers.Binary;
using Tessarn.Shared.Base;
using Xunit;

namespace Tessarn.Tests.Rooms.Base;

public class PackingTests
{
    [Fact]
    public void Only_a_whole_stream_of_a_bearable_size_is_unpacked()
    {
        var packed = SecureTools.CompressLZMA("a text, a text and a text"u8);
        Assert.Equal("a text, a text and a text"u8.ToArray(), SecureTools.DecompressFileLZMA(packed));
        Assert.Null(SecureTools.DecompressFileLZMA(packed[..^9]));
        foreach (var size in (long[])[-1, 10_240_000, long.MaxValue])
        {
            BinaryPrimitives.WriteInt64LittleEndian(packed.AsSpan(5), size);
            Assert.Null(SecureTools.DecompressFileLZMA(packed));
        }
    }
}
