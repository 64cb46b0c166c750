using ProtoBuf.Meta;

namespace Tessarn.Game.Battle.Net;

/// <summary>Records to bytes and back.</summary>
public static class Codec
{
    static readonly TypeModel model = RuntimeTypeModel.Default;

    public static byte[] Encode(BattleRecord record)
    {
        using var buffer = new MemoryStream();
        model.Serialize(buffer, record);
        return buffer.ToArray();
    }

    public static T Decode<T>(ReadOnlyMemory<byte> body) where T : BattleRecord, new() => (T)Decode(typeof(T), body);

    public static BattleRecord Decode(Type record, ReadOnlyMemory<byte> body)
    {
        try
        {
            return (BattleRecord)model.Deserialize(record, body);
        }
        catch (Exception e)
        {
            throw new InvalidDataException($"{body.Length} bytes are no {record.Name}: {e.Message}", e);
        }
    }

    /// <summary>A record of its own with the same fields present, lists and nested records included.</summary>
    public static T Copy<T>(T record) where T : BattleRecord, new() => Decode<T>(Encode(record));
}
