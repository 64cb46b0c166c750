using ProtoBuf;

namespace Tessarn.Shared.Protocol.Records;

/// <summary>
/// What all records of the battle protocol share. A field the sender left out reads as 0, false or "",
/// and fields of a newer peer are kept and written back.
/// </summary>
public abstract class BattleRecord : IExtensible
{
    UnknownFields? unknownFields;

    IExtension? IExtensible.GetExtensionObject(bool createIfMissing) => createIfMissing ? unknownFields ??= new() : unknownFields;

    /// <summary>Both sides of the link number their enumerations alike, so a stranger means a broken body.</summary>
    protected static E Known<E>(E value) where E : struct, Enum
        => Enum.IsDefined(value) ? value : throw new InvalidDataException($"{value:D} is no {typeof(E).Name}");

    /// <summary>Grows in place: the library's own store copies itself for each field, a gigabyte for one hostile frame.</summary>
    sealed class UnknownFields : IExtension
    {
        readonly MemoryStream fields = new();
        int kept;

        public Stream BeginAppend() => fields;

        public void EndAppend(Stream stream, bool commit)
        {
            if (commit) kept = (int)fields.Length;
            else fields.SetLength(kept);
        }

        public Stream BeginQuery() => new MemoryStream(fields.GetBuffer(), 0, kept, writable: false);
        public void EndQuery(Stream stream) { }
        public int GetLength() => kept;
    }
}
