using System.Buffers;
using ProtoBuf.Meta;

namespace Tessarn.Shared.Protocol.Records;

/// <summary>Records to bytes and back.</summary>
public static class Codec
{
    static readonly TypeModel model = RuntimeTypeModel.Default;
    [ThreadStatic] static ArrayBufferWriter<byte>? buffer;

    public static byte[] Encode<T>(T record) where T : BattleRecord
    {
        buffer ??= new(1024);
        buffer.ResetWrittenCount();
        model.Serialize(buffer, record);
        return buffer.WrittenSpan.ToArray();
    }

    public static T Decode<T>(ReadOnlyMemory<byte> body) where T : BattleRecord
    {
        try
        {
            return model.Deserialize<T>(body);
        }
        catch (Exception e)
        {
            throw new InvalidDataException($"{body.Length} bytes are no {typeof(T).Name}: {e.Message}", e);
        }
    }

    /// <summary>A record of its own with the same fields present, lists and nested records included.</summary>
    public static T Copy<T>(T record) where T : BattleRecord => Decode<T>(Encode(record));
}
