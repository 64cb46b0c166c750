using System.Numerics;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using static Tessarn.Shared.Sim.Geometry;

namespace Tessarn.Harbour.Battle.Judges;

/// <summary>Aircraft: they fly out, drop their bomb on what crosses their way, and come home if the guns below let them.</summary>
sealed class Squadrons(Fight fight) : IJudge
{
    const uint FirstId = 500;
    public const float SpeedPerFrame = 2.5f;
    const float HitMargin = 3;
    /// <summary>
    /// The chance in a frame that air guns bring an aircraft down which is in their reach: a ship's for each point of its defence, a
    /// structure's as it is.
    /// </summary>
    const float ShipChance = 0.00004f, StructureChance = 0.018f;
    const uint LostAircraftReload = 50;

    sealed record Flight(Seat? By, TEAM_TYPE Team, float Damage, PB_TN_SC_Plane Launch)
    {
        public bool HasBombed;
        public int FallsAt = -1;
    }

    readonly List<PB_TN_SC_Planes> waiting = [];
    readonly List<Flight> flights = [];
    readonly List<(int Due, Flight By, Vector2 At, Seat? Victim)> bombs = [];
    uint lastId = FirstId;

    public void Launch(Seat by, PB_TN_FireCmd shot, CannonProperty gun)
    {
        var isFar = shot.sub_type == 1;
        var aim = shot.bullets.Count > 0 ? shot.bullets[0].ang : shot.ang;
        var from = by.Body.GetPos();
        var to = from + Direction(aim) * (isFar ? GameConfig.flyFarDis : GameConfig.flyNearDis);
        Send(by, by.Team, by.Id, from, to, (uint)gun.id, Math.Max(1, gun.gun_count), by.Ship.plane_damage);
    }

    /// <summary>Sends aircraft side by side. They belong to a ship, or to an airport.</summary>
    public void Send(Seat? by, TEAM_TYPE team, uint firedBy, Vector2 from, Vector2 to, uint gun, int count, float damage)
    {
        var way = to - from;
        var side = way.LengthSquared() > 0 ? Vector2.Normalize(new(way.Y, -way.X)) * 10 : Vector2.Zero;
        var launch = new PB_TN_SC_Planes();
        for (var i = 0; i < count; i++)
        {
            var offset = side * (i - (count - 1) / 2f);
            var plane = new PB_TN_SC_Plane
            {
                id = ++lastId, fire_player_id = firedBy, state = PLANE_STATE.PLANE_NORMAL, gun_id = gun, offset_x = offset.X, offset_y = offset.Y,
                start_x = from.X, start_y = from.Y, end_x = to.X, end_y = to.Y, back_x = from.X, back_y = from.Y,
                total_fly_frames = (uint)Math.Max(70, 2 * way.Length() / SpeedPerFrame),
            };
            launch.planes.Add(plane);
            flights.Add(new(by, team, damage, plane));
        }
        waiting.Add(launch);
    }

    public IEnumerable<NetPacket> Flying(int frame)
    {
        var all = new PB_TN_SC_Planes { frame = (uint)frame };
        foreach (var flight in flights)
        {
            if (fight.World.GetPlaneById(flight.Launch.id) is not { } plane) continue;
            // Whoever is told of an aircraft in a frame doesn't move it in that frame any more.
            var now = flight.Launch;
            (now.cur_fly_frames, now.state, now.back_x, now.back_y) = ((uint)plane.cur_fly_frame + 1, plane.pstate, plane.back.X, plane.back.Y);
            all.planes.Add(now);
        }
        if (all.planes.Count > 0) yield return NetPacket.Build(all);
    }

    public void Decide(int frame)
    {
        foreach (var launch in waiting)
        {
            launch.frame = (uint)frame;
            fight.Tell(launch);
        }
        waiting.Clear();
        for (var i = flights.Count - 1; i >= 0; i--) if (Follow(flights[i], frame)) flights.RemoveAt(i);
        foreach (var (due, by, at, victim) in bombs) if (due == frame) Fall(by, at, victim, frame);
        bombs.RemoveAll(b => b.Due <= frame);
    }

    bool Follow(Flight flight, int frame)
    {
        if (fight.World.GetPlaneById(flight.Launch.id) is not { } plane) return false;
        if (flight.FallsAt == frame || plane.over || plane.cur_fly_frame >= plane.total_fly_frame)
        {
            Change(flight, PLANE_STATE.PLANE_DISMISS, frame);
            return true;
        }
        if (flight.FallsAt > 0) return false;
        if (flight.By?.Body.IsDead() == true && !plane.lost)
        {
            Change(flight, PLANE_STATE.PLANE_LOST, frame);
            return false;
        }
        if (ShotDownBy(plane, flight.Team) is { } guns)
        {
            flight.FallsAt = frame + PhysicsPlaneObj.FallFrames;
            Change(flight, PLANE_STATE.PLANE_DEAD, frame, guns);
            return false;
        }
        if (!flight.HasBombed && plane.cur_fly_frame < plane.total_fly_frame / 2) Look(flight, plane, frame);
        return false;
    }

    void Look(Flight flight, PhysicsPlaneObj plane, int frame)
    {
        var mark = plane.GetFramePos(plane.cur_fly_frame + PhysicsPlaneObj.FallFrames);
        Seat? victim = null;
        foreach (var seat in fight.Seats)
        {
            if (seat.Team == flight.Team || seat.Body.IsDead() || seat.Body.IsSubmerged) continue;
            // The ship sails on while the bomb falls.
            var there = mark - seat.Body.box2d.GetLinearVelocity() * (PhysicsPlaneObj.FallFrames * XBox2D.DT);
            if (IsOnHull(seat.Body, there, HitMargin)) { victim = seat; break; }
        }
        if (victim == null && !fight.Mode.IsStructure(flight.Team, mark)) return;
        flight.HasBombed = true;
        Change(flight, PLANE_STATE.PLANE_BOMB, frame);
        bombs.Add((frame + PhysicsPlaneObj.FallFrames, flight, mark, victim));
    }

    void Fall(Flight flight, Vector2 at, Seat? victim, int frame)
    {
        if (victim == null) fight.Mode.Strike(flight.Team, flight.By, at, GUN_TYPE.GUN_PLANE, flight.Damage, frame);
        else if (!victim.Body.IsDead())
        {
            var hit = fight.Casualties.Blame(flight.By, victim, GUN_TYPE.GUN_PLANE, flight.Damage, frame);
            fight.Gunnery.Add(flight.Launch.fire_player_id, at, GUN_TYPE.GUN_PLANE, frame, hit);
        }
    }

    uint? ShotDownBy(PhysicsPlaneObj plane, TEAM_TYPE team)
    {
        foreach (var seat in fight.Seats)
        {
            var ship = seat.Body;
            if (seat.Team == team || ship.IsDead() || ship.IsSubmerged) continue;
            if (!ship.property.basePro.weapon.passive.Contains(ShipDB.PASSIVE_AIR_GUN)) continue;
            var isInReach = Vector2.Distance(ship.GetPos(), plane.curPos) < GameConfig.AntiAirReach;
            if (isInReach && fight.Random.NextSingle() < seat.Ship.df * ShipChance) return seat.Id;
        }
        return fight.Mode.AirGuns(team, plane.curPos) is { } structure && fight.Random.NextSingle() < StructureChance ? structure : null;
    }

    void Change(Flight flight, PLANE_STATE state, int frame, uint by = 0) => fight.Tell(new PB_TN_SC_PlaneState
    {
        frame = (uint)frame, id = flight.Launch.id, gun_id = flight.Launch.gun_id, byID = by,
        state = state, param = state == PLANE_STATE.PLANE_DEAD ? LostAircraftReload : 0,
    });
}
