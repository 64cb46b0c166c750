using System.Numerics;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Harbour.Battle.Judges;

/// <summary>Submarines dive and come up; ships above drop their charges on them.</summary>
sealed class Depths(Fight fight) : IJudge
{
    const int DiveFrames = 30, DropPause = 30, FuseFrames = 7;
    const float DropReach = 30, ChargeFactor = 6;
    /// <summary>How much deeper a diving ship lies in each frame.</summary>
    const float Step = PhysicsShipObj.DIVE_DOWN_LIMIT / DiveFrames;

    readonly Dictionary<uint, int> dropped = [];
    readonly List<(int Due, Seat By, Seat On)> charges = [];
    readonly List<(Seat Seat, bool Down)> orders = [];

    public void Order(Seat seat, bool down) => orders.Add((seat, down));

    public void Decide(int frame)
    {
        foreach (var (seat, down) in orders) if (down) Dive(seat, frame); else Surface(seat, frame);
        orders.Clear();
        foreach (var seat in fight.Seats)
        {
            var ship = seat.Body;
            if (ship.IsDead()) continue;
            // A player who forgets the air is brought up by the crew.
            if (ship.CheckHasDiveSkill() && ship.oxygenFrames <= 0) Surface(seat, frame);
            var hasCharges = ship.property.basePro.weapon.passive.Contains(ShipDB.PASSIVE_DEPTH_BOMB);
            if (hasCharges && frame >= dropped.GetValueOrDefault(seat.Id)) Drop(seat, frame);
        }
        foreach (var (due, by, on) in charges)
            if (due == frame && !on.Body.IsDead())
                fight.Gunnery.Hit(by, on, on.Body.GetPos(), GUN_TYPE.GUN_DEPTH_BOMB, by.Ship.df * ChargeFactor, frame);
        charges.RemoveAll(c => c.Due <= frame);
    }

    void Drop(Seat seat, int frame)
    {
        foreach (var below in fight.Seats)
        {
            if (below.Team == seat.Team || below.Body.IsDead() || !below.Body.IsSubmerged) continue;
            if (Vector2.Distance(below.Body.GetPos(), seat.Body.GetPos()) > DropReach) continue;
            dropped[seat.Id] = frame + DropPause;
            charges.Add((frame + FuseFrames, seat, below));
            fight.Tell(new PB_TN_SC_DepthBomb { frame = (uint)frame, id = seat.Id });
            return;
        }
    }

    void Dive(Seat seat, int frame)
    {
        var ship = seat.Body;
        if (!ship.CheckHasDiveSkill() || ship.IsDead() || ship.diveStatus != DiveStatus.CAN_DOWN) return;
        if (ship.oxygenFrames > PhysicsShipObj.CAN_DIVE_DOWN_MIN_OXYGEN) Change(seat, PhysicsShipObj.DIVE_UP_LIMIT, Step, frame);
    }

    void Surface(Seat seat, int frame)
    {
        var ship = seat.Body;
        if (!ship.IsDead() && ship.IsSubmerged) Change(seat, PhysicsShipObj.DIVE_DOWN_LIMIT, -Step, frame);
    }

    void Change(Seat seat, float from, float step, int frame)
    {
        if (seat.Body.effects.Exists(static e => e.effect.type == EFFECT_TYPE.EFFECT_DIVING)) return;
        fight.Tell(Record(seat, from, step, DiveFrames, frame));
    }

    /// <summary>A dive or a rise from a depth on, by so much in each frame.</summary>
    public static PB_TN_SC_PlayerEffect Record(Seat seat, float from, float step, int left, int frame) => new()
    {
        frame = (uint)frame, player_id = seat.Id, src_player_id = seat.Id, type = EFFECT_TYPE.EFFECT_DIVING,
        param1 = from, param2 = step, left_frames = left, total_frames = DiveFrames,
    };
}
