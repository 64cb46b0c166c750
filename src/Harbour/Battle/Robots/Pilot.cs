using System.Numerics;
using Tessarn.Harbour.Battle.Judges.Modes;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using static Tessarn.Shared.Sim.Geometry;

namespace Tessarn.Harbour.Battle.Robots;

/// <summary>How well a pilot does. Nobody aims true or sees everything at once.</summary>
/// <param name="Error">How far shells fall from where they should, in units for each 100 of distance.</param>
/// <param name="Reaction">Seconds until a new target is fired at.</param>
/// <param name="IsWary">Weaves under fire, and draws back when badly hurt.</param>
/// <param name="Lag">Seconds that an order to fire is on its way: the target sails on meanwhile.</param>
readonly record struct Skill(float Error, float Reaction, bool IsWary = false, float Lag = 0)
{
    public static readonly Skill Recruit = new(3.2f, 1.8f), Beatable = new(2.5f, 1.1f), Regular = new(2.2f, 1);
    public static readonly Skill Seasoned = new(1.2f, 0.6f, IsWary: true);
}

/// <summary>
/// Steers a ship as a person would: goes where it is needed, keeps off the land, leads its shots and misses some.
/// It has the same helm, guns and limits as everybody else.
/// </summary>
sealed class Pilot(Fight fight, Seat seat, ROBOT_TYPE role, Skill skill)
{
    const int ThinkFrames = 5, WayFrames = 30, HoldFireFrames = 80, StuckFrames = 30, DiveCalm = 120, UnderFireFrames = 50;
    const float Arrived = 14, CloseRange = 90, FightRange = 170, SiegeRange = 200, Edge = 430, Astern = 0.2f;
    /// <summary>With less than this share of its points a ship turns aside for a repair crate that is so near.</summary>
    const float BadlyHurt = 0.4f, Detour = 90;

    readonly Gunner gunner = new(fight, seat, skill);
    readonly List<Vector2> way = [];
    Vector2 goal, lastPlace;
    Seat? target;
    int targetSince, thinkAt, wayAt, stuck, lastHit = -1000, backUntil, side = 1;

    public bool MayMove = true, MayFire = true;

    PhysicsShipObj Ship => seat.Body;
    Chart Chart => Chart.Of(fight.Map);
    IEnumerable<Seat> Enemies => fight.Seats.Where(s => s.Team != seat.Team && !s.Body.IsDead());

    /// <summary>Gets off land. No command says so: all must be told where the ship is.</summary>
    public bool GoesAstern(int frame) => frame < backUntil;

    public void OnHit(int frame) => lastHit = frame;

    public void OnEnter(int frame)
    {
        way.Clear();
        target = null;
        (thinkAt, wayAt, stuck, backUntil) = (frame + fight.Random.Next(ThinkFrames), frame, 0, 0);
        side = fight.Random.Next(2) * 2 - 1;
    }

    public PB_TN_UserCmd Steer(int frame, List<PB_TN_FireCmd> shots, List<PB_TN_AbilityCmd> abilities)
    {
        var command = Helm.Idle(seat.Id, Ship.section);
        if (Ship.IsDead()) return command;
        if (frame >= thinkAt)
        {
            thinkAt = frame + ThinkFrames;
            Think(frame);
            if (Ship.CheckHasDiveSkill()) Breathe(frame, abilities);
        }
        var mark = ChooseMark();
        var aim = mark is { } aimedAt ? gunner.Aim(aimedAt) : Ship.box2d.GetAngle();
        if (MayMove) Sail(command, frame);
        var isAwake = frame > HoldFireFrames && frame - targetSince > skill.Reaction * GameConfig.PHYSIC_FRAME;
        if (MayFire && isAwake && mark is { } firedAt) gunner.Fire(firedAt, frame, shots);
        // A command tells the aim clockwise.
        command.view_cmd = PlayerViewObject.viewAng2Cmd(MathF.IEEERemainder(-aim, MathF.Tau));
        return command;
    }

    Mark? ChooseMark()
    {
        if (fight.Mode.Structure(seat.Team) is { } structure && CanBesiege && !IsPressed && Vector2.Distance(structure, Ship.GetPos()) < SiegeRange)
            return new(structure);
        return target is { Body: var enemy } && !enemy.IsDead() ? new(enemy.GetPos(), enemy) : null;
    }

    /// <summary>Torpedoes don't climb ashore: who has nothing else goes for the ships.</summary>
    bool CanBesiege => Ship.property.cannons.Any(static gun => gun.GetGunType() is GUN_TYPE.GUN_PLANE or GUN_TYPE.GUN_HE_CANNON);

    /// <summary>An enemy so near comes before everything else.</summary>
    bool IsPressed => target is { Body: var enemy } && !enemy.IsDead() && Vector2.Distance(enemy.GetPos(), Ship.GetPos()) < FightRange;

    /// <summary>What the enemy is after: somebody has to stay with it.</summary>
    Vector2? Home => role == ROBOT_TYPE.ROBOT_KILLER ? fight.Mode.Structure(ModeRules.Against(seat.Team)) : null;

    void Think(int frame)
    {
        var best = Choose();
        if (best != target) (target, targetSince) = (best, frame);
        var wish = Destination(frame);
        goal = Vector2.Clamp(wish, new(-Edge), new(Edge));
        // Cornered, it goes round the other way.
        if (goal != wish && Vector2.Distance(goal, Ship.GetPos()) < Arrived) side = -side;
        if (frame < wayAt) return;
        wayAt = frame + WayFrames + fight.Random.Next(10);
        Chart.FindWay(Ship.GetPos(), goal, way);
    }

    Seat? Choose()
    {
        Seat? best = null;
        var least = float.MaxValue;
        var objective = fight.Mode.Objective(seat.Team);
        foreach (var other in Enemies)
        {
            if (!Ship.Notices(other.Body)) continue;
            var distance = Vector2.Distance(other.Body.GetPos(), Ship.GetPos());
            // Killers finish the weak; everybody likes to stay on a target, and to help his mates with theirs.
            if (role == ROBOT_TYPE.ROBOT_KILLER) distance *= 0.4f + (float)other.Body.GetCurrentHp() / other.Body.GetMaxHp();
            if (other == target) distance *= 0.7f;
            if (fight.MatesOf(seat).Any(mate => mate.Pilot.target == other)) distance *= 0.6f;
            if (objective is { } place) distance += Math.Max(0, Vector2.Distance(other.Body.GetPos(), place.At) - place.Radius * 2) * 0.6f;
            if (other.Body.IsSubmerged) distance += 200;
            if (distance < least) (best, least) = (other, distance);
        }
        return best;
    }

    Vector2 Destination(int frame)
    {
        var here = Ship.GetPos();
        var health = (float)Ship.GetCurrentHp() / Ship.GetMaxHp();
        if (health < BadlyHurt && fight.Crates.Near(here, Detour) is { } crate && Chart.IsClear(here, crate)) return crate;
        var objective = fight.Mode.Objective(seat.Team);
        // Round the middle, each at its own place: a ship that stands still is soon a wreck.
        if (role != ROBOT_TYPE.ROBOT_KILLER && objective is { } ring)
            return ring.At + Direction(seat.Id * 1.3f + frame / 90 * side) * (ring.Radius * 0.6f);
        if (skill.IsWary && health < 0.35f && objective == null && Enemies.MinBy(s => Vector2.DistanceSquared(s.Body.GetPos(), here)) is { } threat)
            return here + Vector2.Normalize(here - threat.Body.GetPos()) * 100;
        if (target is { Body: var enemy })
        {
            var kind = Ship.property.basePro.ship_type;
            // A submarine's tubes are in its bow: it runs in until they are empty.
            if (kind == ShipDB.SUBMARINE && HasTorpedoes(frame)) return enemy.GetPos() + enemy.box2d.GetLinearVelocity() * 3;
            var way = here - enemy.GetPos();
            var distance = way.Length();
            var range = kind switch { ShipDB.SUBMARINE => CloseRange / 2, ShipDB.DESTROYER => CloseRange, _ => FightRange };
            // Circle the enemy at fighting range with the broadside to it.
            var around = Turned(distance > 1 ? way / distance : Vector2.UnitY, side * 0.6f);
            return enemy.GetPos() + around * range;
        }
        if (Home is { } home) return home + Direction(seat.Id * 1.3f) * FightRange + Direction(frame / 90 * side) * 60;
        if (role == ROBOT_TYPE.ROBOT_SWARM && fight.MatesOf(seat).FirstOrDefault() is { } mate) return mate.Body.GetPos() + Direction(seat.Id) * 40;
        if (objective is { } place) return place.At + Direction(seat.Id * 1.3f) * place.Radius;
        // The whole side goes for one ship: many guns on few sink more than one on one.
        var fleet = fight.Seats.Where(s => s.Team == seat.Team && !s.Body.IsDead()).Select(static s => s.Body.GetPos()).ToList();
        var middle = fleet.Aggregate(Vector2.Zero, static (sum, at) => sum + at) / fleet.Count;
        return Enemies.MinBy(s => Vector2.DistanceSquared(s.Body.GetPos(), middle))?.Body.GetPos() ?? Vector2.Zero;
    }

    bool HasTorpedoes(int frame) =>
        Ship.property.cannons.Any(gun => gun.GetGunType() == GUN_TYPE.GUN_TORPEDO && fight.Gunnery.IsReady(seat, gun, frame));

    void Sail(PB_TN_UserCmd command, int frame)
    {
        var here = Ship.GetPos();
        if (GiveWay(here) is { } aside) { Head(command, AngleTo(aside), inTurns: 1); return; }
        while (way.Count > 1 && (Vector2.Distance(here, way[0]) < 18 || Chart.IsClear(here, way[1]))) way.RemoveAt(0);
        if (way.Count == 0) return;
        var to = way[0] - here;
        if (way.Count == 1 && to.Length() < Arrived) return;
        stuck = Vector2.DistanceSquared(here, lastPlace) < 0.04f ? stuck + 1 : 0;
        lastPlace = here;
        if (stuck > StuckFrames) (stuck, backUntil, wayAt, side) = (0, frame + 25, frame, -side);
        var heading = AngleTo(to) + Avoid(here);
        if (skill.IsWary && frame - lastHit < UnderFireFrames && to.Length() > 40) heading += MathF.Sin(frame * 0.12f) * 0.7f;
        if (GoesAstern(frame))
        {
            // A ship aground turns hard until its bow is free. No gear goes astern, and with land in its hull it would never get off.
            heading = Ship.box2d.GetAngle() + side * 2;
            Ship.box2d.SetTransform1(here - Ship.box2d.bodyForward * Astern, Ship.box2d.GetAngle());
        }
        Head(command, heading, inTurns: 3);
    }

    /// <param name="inTurns">The gear while the bow points far off.</param>
    void Head(PB_TN_UserCmd command, float heading, int inTurns)
    {
        var off = Turn(Ship.box2d.GetAngle(), heading);
        // The rudder counts clockwise.
        command.turn = (int)MathF.Round(Math.Clamp(-off / 0.5f, -1, 1) * MoveCommand.MAX_RHO_CMD);
        command.forward = MathF.Abs(off) > 1.5f ? inTurns : MoveCommand.MAX_RHO_CMD;
    }

    /// <summary>A player goes first: where to turn for whoever would come near him, or lie in his way; null for who keeps clear anyway.</summary>
    Vector2? GiveWay(Vector2 here)
    {
        const float ahead = 8, room = 10;
        var own = Ship.box2d.GetLinearVelocity();
        foreach (var player in fight.MatesOf(seat))
        {
            if (!player.IsSteeredByPlayer) continue;
            var (from, speed) = (here - player.Body.GetPos(), player.Body.box2d.GetLinearVelocity());
            var least = (Ship.property.size.Y + player.Body.property.size.Y) / 2 + room;
            // This ship may sail on, or come to rest.
            if (Nearest(from, own - speed) > least && Nearest(from, -speed) > least) continue;
            var across = Turned(player.Body.box2d.bodyForward, MathF.PI / 2);
            return Vector2.Dot(across, from + own) > 0 ? across : -across;
        }
        return null;

        static float Nearest(Vector2 from, Vector2 drift)
        {
            var seconds = -Vector2.Dot(from, drift) / MathF.Max(drift.LengthSquared(), 0.01f);
            return (from + drift * Math.Clamp(seconds, 0, ahead)).Length();
        }
    }

    /// <summary>Keeps clear of other ships: who is close ahead is passed on the other side.</summary>
    float Avoid(Vector2 here)
    {
        foreach (var other in fight.Seats)
        {
            if (other == seat || other.Body.IsDead()) continue;
            var way = other.Body.GetPos() - here;
            var distance = way.Length();
            if (distance > Ship.property.size.Y + 14) continue;
            var bearing = Turn(Ship.box2d.GetAngle(), AngleTo(way));
            if (MathF.Abs(bearing) < 1) return bearing > 0 ? -0.8f : 0.8f;
        }
        return 0;
    }

    /// <summary>A submarine goes down when it is hurt or closes in, and comes up for air and quiet.</summary>
    void Breathe(int frame, List<PB_TN_AbilityCmd> abilities)
    {
        var isClose = target != null && Vector2.Distance(target.Body.GetPos(), Ship.GetPos()) < Gunner.TorpedoRange * 1.4f;
        var isHunted = isClose || frame - lastHit < DiveCalm;
        var dives = Ship.diveStatus == DiveStatus.CAN_DOWN && isHunted && Ship.oxygenFrames > Ship.GetMaxOxygenByFrame() / 2;
        var surfaces = Ship.diveStatus == DiveStatus.CAN_UP && (Ship.oxygenFrames < 60 || !isHunted);
        if (dives || surfaces) abilities.Add(new() { type = ABILITY_TYPE.ABILITY_DIVING, param = dives ? 1 : 0 });
    }
}
