using Tessarn.Game.Battle.Net;

namespace Tessarn.Harbour.Battle;

/// <summary>A record packed once for everybody who gets it.</summary>
sealed class Parcel
{
    readonly byte[] bytes;
    readonly int length;

    Parcel(MsgType id, NetPacket packet) => (Id, bytes, length) = (id, packet._bytes, packet._length);

    public MsgType Id { get; }
    public ReadOnlySpan<byte> Bytes => bytes.AsSpan(0, length);

    public static Parcel Of<T>(MsgType id, T record) where T : BattleRecord => new(id, NetPacket.Build(id, record));
    /// <summary>Links own what they send, so each gets a packet of its own.</summary>
    public NetPacket ToPacket() => new(bytes, length);
}

/// <summary>The frames that one player got, in the battle's own framing.</summary>
sealed class Recording
{
    readonly MemoryStream frames = new();

    public void Add(Parcel parcel)
    {
        // Talk and timing belong to the evening, not to the battle.
        if (parcel.Id is MsgType.MT_PB_TN_SC_GameplayPong or MsgType.MT_PB_TN_SC_SubGuns or MsgType.MT_PB_TN_SC_WarpMoveState or MsgType.MT_PB_TN_SC_AIState or MsgType.MT_PB_TN_SC_AIPath
            or MsgType.MT_PB_TN_ChatMsg or MsgType.MT_PB_TN_PlayerVoiceChat or MsgType.MT_PB_TN_PlayerLike or MsgType.MT_PB_TN_PlayerLeave or MsgType.MT_PB_TN_SC_Kickout) return;
        frames.Write(parcel.Bytes);
    }

    public byte[] ToArray() => frames.ToArray();
}
