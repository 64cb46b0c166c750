using System.Buffers.Binary;
using System.Net.Sockets;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Shared.Protocol;

/// <summary>
/// One framed message. Once queued it is never written again, so that one packet can go to many.
/// Ids 0 and 1 never travel: they tell the owner of a link that it is up, or gone and why.
/// </summary>
public sealed class NetPacket
{
    public const ushort Connected = 0, Disconnected = 1;

    public byte[] _bytes;
    public Socket? _peer;
    public ushort _length;
    public string _error = "";

    public NetPacket() : this(NetBitStream.max_body_length + NetBitStream.header_length) { }
    public NetPacket(int size) => _bytes = new byte[size];

    public NetPacket(ReadOnlySpan<byte> bytes, int length)
    {
        _bytes = bytes[..length].ToArray();
        _length = (ushort)length;
    }

    public NetPacket(NetBitStream stream) : this(stream.Length)
    {
        CopyBytes(stream);
        _peer = stream._socket;
    }

    public static NetPacket Build<T>(ushort msgid, T msg) where T : BattleRecord
    {
        var body = Codec.Encode(msg);
        var total = body.Length + NetBitStream.data_offset;
        if (total > ushort.MaxValue) throw new InvalidDataException($"{typeof(T).Name} of {body.Length} bytes does not fit a frame");
        var packet = new NetPacket(total);
        packet.SetIDOnly(msgid);
        packet.SetDataOnly(body, (ushort)body.Length);
        ConverterLength(packet._length).CopyTo(packet._bytes, 0);
        return packet;
    }

    /// <summary>The record has to be known by its own type: that names its number.</summary>
    public static NetPacket Build<T>(T msg) where T : BattleRecord, new() => Build((ushort)NumberOf<T>.Id, msg);

    /// <summary>A record and its number are named alike.</summary>
    static class NumberOf<T> where T : BattleRecord
    {
        public static readonly MsgType Id = Enum.Parse<MsgType>("MT_" + typeof(T).Name);
    }

    public void TOMSG<T>(out T msg) where T : BattleRecord
    {
        if (_bytes.Length < NetBitStream.data_offset) throw new InvalidDataException($"{_bytes.Length} bytes are no frame");
        msg = Codec.Decode<T>(_bytes.AsMemory(NetBitStream.data_offset));
    }

    public void TOID(out ushort msgid) => msgid = BinaryPrimitives.ReadUInt16LittleEndian(_bytes.AsSpan(NetBitStream.header_length));

    public void SetIDOnly(ushort msgid)
    {
        ConverterLength(msgid).CopyTo(_bytes, NetBitStream.header_length);
        _length = NetBitStream.data_offset;
    }

    public void SetDataOnly(byte[] data, ushort len)
    {
        data.AsSpan(0, len).CopyTo(_bytes.AsSpan(NetBitStream.data_offset));
        _length = (ushort)(len + NetBitStream.data_offset);
    }

    public void CopyBytes(NetBitStream stream)
    {
        if (_bytes.Length < stream.Length) _bytes = new byte[stream.Length];
        Buffer.BlockCopy(stream.BYTES, 0, _bytes, 0, stream.Length);
        _length = (ushort)stream.Length;
    }

    static byte[] ConverterLength(ushort value) => [(byte)value, (byte)(value >> 8)];
}
