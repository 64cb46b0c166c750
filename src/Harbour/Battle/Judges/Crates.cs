using System.Numerics;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Records;
using static Tessarn.Shared.Sim.Geometry;

namespace Tessarn.Harbour.Battle.Judges;

/// <summary>Repair crates drift where ships are hurt. The first ship that reaches one has it, and after a while there is another.</summary>
sealed class Crates(Fight fight) : IJudge
{
    const uint FirstId = 200;
    const int ReturnFrames = 450;
    const float Reach = 6;
    /// <summary>A crate mends a quarter of a ship, a part each second.</summary>
    const int Parts = 5, PartFrames = 10;
    const float PartShare = 0.05f;
    /// <summary>In between the payload's turns, so that each of its shots is seen.</summary>
    const int PartTurn = PartFrames / 2;

    sealed record Crate(uint Id, Vector2 At) { public bool IsAfloat; public int Due; }

    readonly List<Crate> crates = [.. fight.Outline.propSpots.Select(static (at, i) => new Crate(FirstId + (uint)i, at))];
    readonly Dictionary<Seat, int> mending = [];

    public void Decide(int frame)
    {
        foreach (var crate in crates)
            if (!crate.IsAfloat)
            {
                if (frame < crate.Due) continue;
                crate.IsAfloat = true;
                fight.Tell(Record(crate, PROP_STATE.PROP_BORN, frame));
            }
            else if (TakerOf(crate) is { } seat)
            {
                (crate.IsAfloat, crate.Due, mending[seat]) = (false, frame + ReturnFrames, Parts);
                fight.Tell(Record(crate, PROP_STATE.PROP_GET, frame, seat.Id));
            }
        if (frame % PartFrames != PartTurn) return;
        foreach (var (seat, parts) in mending)
        {
            if (parts == 0 || seat.Body.IsDead()) { mending.Remove(seat); continue; }
            mending[seat] = parts - 1;
            fight.Casualties.Change(seat, MathF.Round(seat.Body.GetMaxHp() * PartShare), frame);
        }
    }

    Seat? TakerOf(Crate crate)
    {
        foreach (var seat in fight.Seats)
            if (!seat.Body.IsDead() && !seat.Body.IsSubmerged && IsOnHull(seat.Body, crate.At, Reach)) return seat;
        return null;
    }

    static PB_TN_SC_PropInfo Record(Crate crate, PROP_STATE state, int frame, uint taker = 0) =>
        new() { frame = (uint)frame, id = crate.Id, state = state, type = PROP_TYPE.PROP_REPAIR, x = crate.At.X, y = crate.At.Y, pid = taker };

    /// <summary>The crates that somebody who comes now finds on the sea.</summary>
    public IEnumerable<NetPacket> Afloat(int frame) =>
        crates.Where(static c => c.IsAfloat).Select(c => NetPacket.Build(Record(c, PROP_STATE.PROP_BORN, frame)));

    /// <summary>The nearest crate within a distance.</summary>
    public Vector2? Near(Vector2 from, float distance)
    {
        Vector2? nearest = null;
        foreach (var crate in crates)
            if (crate.IsAfloat && Vector2.Distance(crate.At, from) is var way && way < distance) (nearest, distance) = (crate.At, way);
        return nearest;
    }
}
