using Tessarn.Shared.Protocol;

namespace Tessarn.Harbour.Battle;

/// <summary>The battle as it was sent to one player, for those who want to see it again. It goes on when the player has left.</summary>
/// <param name="log">What all are told: nearly everything, so it is kept once for all of them.</param>
sealed class Recording(MemoryStream log)
{
    /// <summary>What this player alone was told, and how long the log was then.</summary>
    readonly List<(int At, byte[] Packet)> own = [];
    int from = int.MaxValue;

    /// <summary>The player has followed the battle.</summary>
    public bool HasBegun => from < int.MaxValue;

    public void Keep(NetPacket packet) => own.Add(((int)log.Length, packet._bytes));

    /// <summary>From now on the player is told what all are.</summary>
    public void Begin() => from = (int)log.Length;

    public byte[] ToArray()
    {
        var whole = new MemoryStream();
        var at = from;
        foreach (var (place, packet) in own)
        {
            FollowLog(place);
            whole.Write(packet);
        }
        FollowLog((int)log.Length);
        return whole.ToArray();

        void FollowLog(int to)
        {
            if (to <= at) return;
            whole.Write(log.GetBuffer(), at, to - at);
            at = to;
        }
    }
}
