using System.Collections.Frozen;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Shared.Protocol;

/// <summary>Which record belongs to which number.</summary>
public static class Messages
{
    delegate BattleRecord Reader(ReadOnlyMemory<byte> body);

    /// <summary>Each number is named after its record; the reserved ones have none.</summary>
    static readonly FrozenDictionary<ushort, Reader> readers = Enum.GetValues<MsgType>()
        .Select(static id => (Id: id, Record: Array.Find(Codec.Records, record => $"MT_{record.Name}" == id.ToString())))
        .Where(static message => message.Record != null)
        .ToFrozenDictionary(static message => (ushort)message.Id,
            static message => typeof(Codec).GetMethod(nameof(Codec.Decode))!.MakeGenericMethod(message.Record!).CreateDelegate<Reader>());

    /// <summary>The record of a frame; nothing when its number has none.</summary>
    /// <exception cref="InvalidDataException">The body is none of that record.</exception>
    public static BattleRecord? Read(NetPacket packet)
    {
        packet.TOID(out var id);
        return readers.TryGetValue(id, out var read) ? read(packet._bytes.AsMemory(NetBitStream.data_offset)) : null;
    }
}
