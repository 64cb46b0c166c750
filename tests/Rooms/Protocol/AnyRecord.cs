using System.Collections.Concurrent;
using System.Reflection;
using ProtoBuf;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Tests.Rooms.Protocol;

/// <summary>The records as a list, for what must hold for each of them.</summary>
static class AnyRecord
{
    public static readonly Type[] All = [.. Codec.Records.OrderBy(type => type.Name, StringComparer.Ordinal)];

    static readonly ConcurrentDictionary<Type, (int Tag, Type Type)[]> known = new();
    static readonly MethodInfo thereAndBack = typeof(AnyRecord).GetMethod(nameof(DecodeAndEncode), BindingFlags.NonPublic | BindingFlags.Static)!;

    public static IEnumerable<(int Tag, Type Type)> Fields(Type record) =>
        from property in record.GetProperties()
        let member = property.GetCustomAttribute<ProtoMemberAttribute>()
        where member != null
        select (member.Tag, property.PropertyType is { IsGenericType: true } list ? list.GenericTypeArguments[0] : property.PropertyType);

    /// <summary>A body as a peer might write it: fields of the record in any number and order, some of them nested records.</summary>
    public static byte[] Write(Type record, Random random, int depth = 0)
    {
        var body = new List<byte>();
        var fields = known.GetOrAdd(record, static type => [.. Fields(type)]);
        for (var left = random.Next(depth == 0 ? 8 : 4); left > 0 && fields.Length > 0; left--)
        {
            var (tag, type) = fields[random.Next(fields.Length)];
            if (type == typeof(float)) { Key(5); body.AddRange(BitConverter.GetBytes(random.NextSingle())); }
            else if (type == typeof(string)) { Key(2); body.AddRange([2, (byte)'h', (byte)'i']); }
            else if (type.IsSubclassOf(typeof(BattleRecord)))
            {
                Key(2);
                var nested = depth < 4 ? Write(type, random, depth + 1) : [];
                Number(nested.Length);
                body.AddRange(nested);
            }
            else { Key(0); Number(random.Next(type.IsEnum ? 3 : 1000)); }

            void Key(int kind) => Number(tag << 3 | kind);
        }
        return [.. body];

        void Number(int value)
        {
            for (; value > 127; value >>= 7) body.Add((byte)(value | 128));
            body.Add((byte)value);
        }
    }

    /// <summary>Decodes a body as this record and encodes that again.</summary>
    public static Func<byte[], byte[]> ThereAndBack(Type record) => thereAndBack.MakeGenericMethod(record).CreateDelegate<Func<byte[], byte[]>>();

    static byte[] DecodeAndEncode<T>(byte[] body) where T : BattleRecord => Codec.Encode(Codec.Decode<T>(body));
}
