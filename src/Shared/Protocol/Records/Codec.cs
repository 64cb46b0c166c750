using System.Buffers;
using System.Runtime.InteropServices;
using ProtoBuf.Meta;

namespace Tessarn.Shared.Protocol.Records;

/// <summary>Records to bytes and back.</summary>
public static class Codec
{
    public static readonly Type[] Records = [.. typeof(BattleRecord).Assembly.GetTypes().Where(static type => type.IsSubclassOf(typeof(BattleRecord)))];

    /// <summary>All of it at once, by whoever asks first: threads that meet in a half-built model wait for each other until they give up.</summary>
    static readonly Lazy<TypeModel> model = new(static () =>
    {
        var model = RuntimeTypeModel.Create();
        foreach (var record in Records) model.Add(record);
        model.CompileInPlace();
        return model;
    });
    [ThreadStatic] static ArrayBufferWriter<byte>? buffer;

    /// <summary>Takes a fifth of a second that nobody should wait for in a battle.</summary>
    public static void Prepare() => Task.Run(static () => model.Value);

    public static byte[] Encode<T>(T record) where T : BattleRecord
    {
        buffer ??= new(1024);
        buffer.ResetWrittenCount();
        model.Value.Serialize(buffer, record);
        return buffer.WrittenSpan.ToArray();
    }

    public static T Decode<T>(ReadOnlyMemory<byte> body) where T : BattleRecord
    {
        try
        {
            // A stream has an end, and no text can be longer than what is left of it.
            var bytes = MemoryMarshal.TryGetArray(body, out var array) ? array : body.ToArray();
            using var stream = new MemoryStream(bytes.Array!, bytes.Offset, bytes.Count, writable: false);
            return model.Value.Deserialize<T>(stream);
        }
        catch (Exception e)
        {
            throw new InvalidDataException($"{body.Length} bytes are no {typeof(T).Name}: {e.Message}", e);
        }
    }

    /// <summary>A record of its own with the same fields present, lists and nested records included.</summary>
    public static T Copy<T>(T record) where T : BattleRecord => Decode<T>(Encode(record));
}
