using System.Buffers.Binary;
using System.Net.Sockets;

namespace Tessarn.Shared.Protocol;

/// <summary>
/// One frame on its way: being received, or being sent. Its layout is u16 total length, u16 message id, body, all little-endian.
/// </summary>
public sealed class NetBitStream
{
    public const ushort header_length = 2;
    public const ushort identifier_length = 2;
    public const ushort data_offset = 4;
    /// <summary>The most that may follow the length: id and body.</summary>
    public const ushort max_body_length = 61440;

    byte[] _bytes;
    ushort _bodyLength;
    ushort _offset;
    public Socket? _socket;

    public NetBitStream() : this(new byte[max_body_length + header_length]) { }
    public NetBitStream(ushort bodyLength) : this(new byte[bodyLength + header_length]) => _bodyLength = bodyLength;
    public NetBitStream(byte[] bytes) => _bytes = bytes;

    public byte[] BYTES { get => _bytes; set => _bytes = value; }
    public ushort BodyLength { get => _bodyLength; internal set => _bodyLength = value; }
    public int Length => _bodyLength + header_length;
    /// <summary>How much of the frame has come in, or gone out, so far.</summary>
    public ushort RecvOffset { get => _offset; set => _offset = value; }

    public void DecodeHeader()
    {
        var total = BinaryPrimitives.ReadUInt16LittleEndian(_bytes);
        if (total < data_offset) throw new InvalidDataException($"A frame of {total} bytes has no room for its header");
        if (total > _bytes.Length) throw new InvalidDataException($"A frame of {total} bytes is longer than {_bytes.Length}");
        _bodyLength = (ushort)(total - header_length);
    }
}
