using System.Buffers.Binary;
using System.Net.Sockets;
using System.Text;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Shared.Protocol;

/// <summary>
/// One frame on its way: being received, being sent, or being read and written value by value.
/// Its layout is u16 total length, u16 message id, body, all little-endian. Battles send whole records: nothing but tests goes value by value.
/// </summary>
public sealed class NetBitStream
{
    public const ushort header_length = 2;
    public const ushort identifier_length = 2;
    public const ushort data_offset = 4;
    /// <summary>The most that may follow the length: id and body.</summary>
    public const ushort max_body_length = 61440;
    public const ushort BYTE_LEN = 1;
    public const ushort SHORT16_LEN = 2;
    public const ushort INT32_LEN = 4;
    public const ushort FLOAT_LEN = 4;

    byte[] _bytes;
    ushort _bodyLength;
    ushort _offset;
    public Socket? _socket;

    public NetBitStream() : this(new byte[max_body_length + header_length]) { }
    public NetBitStream(ushort bodyLength) : this(new byte[bodyLength + header_length]) => _bodyLength = bodyLength;
    public NetBitStream(byte[] bytes) => _bytes = bytes;

    public byte[] BYTES { get => _bytes; set => _bytes = value; }
    public ushort BodyLength => _bodyLength;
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

    public void EncodeHeader() => BinaryPrimitives.WriteUInt16LittleEndian(_bytes, (ushort)Length);

    public void BeginWrite(ushort msgid)
    {
        _bodyLength = 0;
        WriteUShort(msgid);
    }

    public void BeginRead(NetPacket packet, out ushort msgid)
    {
        Take(packet);
        _bodyLength = 0;
        ReadUShort(out msgid);
    }

    public void BeginRead2(NetPacket packet)
    {
        Take(packet);
        _bodyLength = identifier_length;
    }

    void Take(NetPacket packet)
    {
        packet._bytes.CopyTo(_bytes, 0);
        _socket = packet._peer;
    }

    public void Append(byte[] source, int sourceIndex, int selfIndex, int length)
    {
        Buffer.BlockCopy(source, sourceIndex, _bytes, selfIndex, length);
        _offset += (ushort)length;
    }

    /// <summary>The next bytes of the body, or nothing when they would pass its end: values then read as 0 and are not written.</summary>
    Span<byte> Next(int size)
    {
        if (_bodyLength + size > Math.Min(max_body_length, _bytes.Length - header_length)) return default;
        var next = _bytes.AsSpan(_bodyLength + header_length, size);
        _bodyLength += (ushort)size;
        return next;
    }

    public void WriteByte(byte value)
    {
        if (Next(BYTE_LEN) is [_, ..] room) room[0] = value;
    }

    public void ReadByte(out byte value) => value = Next(BYTE_LEN) is [var first, ..] ? first : (byte)0;

    public void WriteBool(bool value) => WriteByte(value ? (byte)'1' : (byte)'0');

    public void ReadBool(out bool value)
    {
        ReadByte(out var letter);
        value = letter == '1';
    }

    public void WriteShort(short value) => WriteUShort((ushort)value);

    public void ReadShort(out short value)
    {
        ReadUShort(out var bits);
        value = (short)bits;
    }

    public void WriteUShort(ushort value) => BinaryPrimitives.TryWriteUInt16LittleEndian(Next(SHORT16_LEN), value);
    public void ReadUShort(out ushort value) => BinaryPrimitives.TryReadUInt16LittleEndian(Next(SHORT16_LEN), out value);

    public void WriteInt(int value) => BinaryPrimitives.TryWriteInt32LittleEndian(Next(INT32_LEN), value);
    public void ReadInt(out int value) => BinaryPrimitives.TryReadInt32LittleEndian(Next(INT32_LEN), out value);

    public void WriteUInt(uint value) => BinaryPrimitives.TryWriteUInt32LittleEndian(Next(INT32_LEN), value);
    public void ReadUInt(out uint value) => BinaryPrimitives.TryReadUInt32LittleEndian(Next(INT32_LEN), out value);

    public void WriteFloat(float value) => BinaryPrimitives.TryWriteSingleLittleEndian(Next(FLOAT_LEN), value);
    public void ReadFloat(out float value) => BinaryPrimitives.TryReadSingleLittleEndian(Next(FLOAT_LEN), out value);

    public void WriteString(string value) => WriteBlock(Encoding.UTF8.GetBytes(value));
    public void ReadString(out string value) => value = ReadBlock() is { } block ? Encoding.UTF8.GetString(block) : "";

    public void WriteObject<T>(T value) where T : BattleRecord => WriteBlock(Codec.Encode(value));

    public void ReadObject<T>(out T? value) where T : BattleRecord => value = ReadBlock() is { } block ? Codec.Decode<T>(block) : null;

    void WriteBlock(byte[] block)
    {
        var room = Next(SHORT16_LEN + block.Length);
        if (room.IsEmpty) return;
        BinaryPrimitives.WriteUInt16LittleEndian(room, (ushort)block.Length);
        block.CopyTo(room[SHORT16_LEN..]);
    }

    byte[]? ReadBlock()
    {
        var start = _bodyLength;
        ReadUShort(out var length);
        if (_bodyLength > start && (length == 0 || !Next(length).IsEmpty)) return _bytes[(_bodyLength + header_length - length)..(_bodyLength + header_length)];
        _bodyLength = start;
        return null;
    }
}
