using System.Buffers.Binary;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Game.Battle.Session;

/// <summary>A recorded battle: the frames that the server sent to one player, one behind the other.</summary>
public sealed class ReplayData
{
    readonly Queue<NetPacket> allPacket = new();

    /// <summary>The last frame of the battle; 0 when the recording does not tell.</summary>
    public int endFrame { get; }

    public ReplayData(string base64)
    {
        var data = new byte[base64.Length];
        if (!Convert.TryFromBase64String(base64, data, out var length)) Outlog.Warn("The replay is no Base64 text");
        Outlog.Debug("start read replayData, the length is:" + length);
        try
        {
            for (var rest = data.AsSpan(0, length); TakeFrame(ref rest) is { } packet; allPacket.Enqueue(packet))
            {
                packet.TOID(out var id);
                if (id != (ushort)MsgType.MT_PB_TN_SC_GameOver) continue;
                packet.TOMSG(out PB_TN_SC_GameOver over);
                endFrame = (int)over.frame;
            }
        }
        catch (InvalidDataException fault)
        {
            Outlog.Warn("The replay ends with a broken result: " + fault.Message);
        }
    }

    /// <summary>The next whole frame. A broken or cut one ends the recording.</summary>
    static NetPacket? TakeFrame(ref Span<byte> rest)
    {
        if (rest.Length < NetBitStream.data_offset) return null;
        var length = BinaryPrimitives.ReadUInt16LittleEndian(rest);
        if (length < NetBitStream.data_offset || length > rest.Length) return null;
        var packet = new NetPacket(rest, length);
        rest = rest[length..];
        return packet;
    }

    public NetPacket? GetPacket() => allPacket.TryDequeue(out var packet) ? packet : null;
}
