using ProtoBuf;

namespace Tessarn.Game.Battle.Net;

/// <summary>
/// What all records of the battle protocol share. A field the sender left out reads as 0, false or "",
/// and fields of a newer peer are kept and written back.
/// </summary>
public abstract class BattleRecord : Extensible
{
    /// <summary>Both sides of the link number their enumerations alike, so a stranger means a broken body.</summary>
    protected static E Known<E>(E value) where E : struct, Enum
        => Enum.IsDefined(value) ? value : throw new InvalidDataException($"{value:D} is no {typeof(E).Name}");
}
