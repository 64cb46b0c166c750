using System.Reflection;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Tests.Rooms.Protocol;

/// <summary>The records as a list, for what must hold for each of them.</summary>
static class AnyRecord
{
    public static readonly Type[] All = [.. typeof(BattleRecord).Assembly.GetTypes().Where(type => type.IsSubclassOf(typeof(BattleRecord))).OrderBy(type => type.Name, StringComparer.Ordinal)];

    static readonly MethodInfo thereAndBack = typeof(AnyRecord).GetMethod(nameof(DecodeAndEncode), BindingFlags.NonPublic | BindingFlags.Static)!;

    /// <summary>Decodes a body as this record and encodes that again.</summary>
    public static Func<byte[], byte[]> ThereAndBack(Type record) => thereAndBack.MakeGenericMethod(record).CreateDelegate<Func<byte[], byte[]>>();

    static byte[] DecodeAndEncode<T>(byte[] body) where T : BattleRecord => Codec.Encode(Codec.Decode<T>(body));
}
