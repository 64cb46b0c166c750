using System.Numerics;
using Tessarn.Harbour.Battle.Rules.Modes;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using static Tessarn.Harbour.Battle.Rules.Geometry;

namespace Tessarn.Harbour.Battle.Robots;

/// <summary>How well a pilot does. Nobody aims true or sees everything at once.</summary>
/// <param name="Error">How far shells fall from where they should, in units for each 100 of distance.</param>
/// <param name="Reaction">Seconds until a new target is fired at.</param>
/// <param name="IsWary">Weaves under fire, and draws back when badly hurt.</param>
/// <param name="Lag">Seconds that an order to fire is on its way: the target sails on meanwhile.</param>
readonly record struct Skill(float Error, float Reaction, bool IsWary = false, float Lag = 0)
{
    public static readonly Skill Recruit = new(3.2f, 1.8f), Beatable = new(2.5f, 1.1f), Regular = new(2.2f, 1), Veteran = new(0.9f, 0.6f, true);
}

/// <summary>
/// Steers a ship as a person would: goes where it is needed, keeps off the land, leads its shots and misses some.
/// It has the same helm, guns and limits as everybody else.
/// </summary>
sealed class Pilot(Fight fight, Seat seat, ROBOT_TYPE role, Skill skill)
{
    const int ThinkFrames = 5, WayFrames = 30, HoldFireFrames = 80, StuckFrames = 30, DiveCalm = 120, UnderFireFrames = 50;
    const float TorpedoRange = 130, CloseRange = 90, FightRange = 170, SecondaryRange = 190, SiegeRange = 200, Edge = 430;
    /// <summary>With less than this share of its points a ship turns aside for a repair crate that is so near.</summary>
    const float BadlyHurt = 0.4f, Detour = 90;

    readonly List<Vector2> way = [];
    Vector2 goal, lastPlace;
    Seat? target;
    int targetSince, thinkAt, wayAt, stuck, lastHit = -1000, backUntil, side = 1;
    float aim;

    public bool MayMove = true, MayFire = true;

    PhysicsShipObj Ship => seat.Body;
    Chart Chart => Chart.Of(fight.Map);
    IEnumerable<Seat> Enemies => fight.Seats.Where(s => s.Team != seat.Team && !s.Body.IsDead());
    IEnumerable<Seat> Mates => fight.Seats.Where(s => s != seat && s.Team == seat.Team && !s.Body.IsDead());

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
        var besieged = fight.Mode.Structure(seat.Team) is { } structure && CanBesiege && Vector2.Distance(structure, Ship.GetPos()) < SiegeRange && !IsPressed ? structure : (Vector2?)null;
        var mark = besieged ?? (target is { Body: var enemy } && !enemy.IsDead() ? Lead(enemy) : null);
        aim = mark is { } at ? AngleTo(at - Ship.GetPos()) : Ship.box2d.GetAngle();
        if (MayMove) Sail(command, frame);
        if (MayFire && frame > HoldFireFrames && frame - targetSince > skill.Reaction * GameConfig.PHYSIC_FRAME)
        {
            if (besieged is { } airport) Besiege(airport, frame, shots);
            else if (target != null) Fire(frame, shots);
        }
        // A command tells the aim clockwise.
        command.view_cmd = PlayerViewObject.viewAng2Cmd(MathF.IEEERemainder(-aim, MathF.Tau));
        return command;
    }

    /// <summary>Torpedoes don't climb ashore: who has nothing else goes for the ships.</summary>
    bool CanBesiege => Ship.property.cannons.Any(static gun => (GUN_TYPE)gun.GetGunType() is GUN_TYPE.GUN_PLANE or GUN_TYPE.GUN_HE_CANNON);

    /// <summary>An enemy so near comes before everything else.</summary>
    bool IsPressed => target is { Body: var enemy } && !enemy.IsDead() && Vector2.Distance(enemy.GetPos(), Ship.GetPos()) < FightRange;

    /// <summary>What the enemy is after: somebody has to stay with it.</summary>
    Vector2? Home => role == ROBOT_TYPE.ROBOT_KILLER ? fight.Mode.Structure(ModeRules.Against(seat.Team)) : null;

    void Think(int frame)
    {
        var best = Choose();
        if (best != target) (target, targetSince) = (best, frame);
        goal = Vector2.Clamp(Destination(frame), new(-Edge), new(Edge));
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
            var distance = Vector2.Distance(other.Body.GetPos(), Ship.GetPos());
            var hidden = other.Body.IsSubmerged;
            if (distance > (hidden ? Fight.Sonar * Ship.property.basePro.sonar : Fight.Sight) || XBox2D.RayCastByUserData([XBox2D.NORMAL_WALL_DEF], Ship.GetPos(), other.Body.GetPos())) continue;
            // Killers finish the weak; everybody likes to stay on a target.
            var astray = objective is { } place ? Math.Max(0, Vector2.Distance(other.Body.GetPos(), place.At) - place.Radius * 2) * 0.6f : 0;
            var isFoughtByMates = Mates.Any(mate => mate.Pilot.target == other);
            var value = astray + distance * (role == ROBOT_TYPE.ROBOT_KILLER ? 0.4f + (float)other.Body.GetCurrentHp() / other.Body.GetMaxHp() : 1) * (other == target ? 0.7f : 1) * (isFoughtByMates ? 0.6f : 1) + (hidden ? 200 : 0);
            if (value < least) (best, least) = (other, value);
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
        if (role != ROBOT_TYPE.ROBOT_KILLER && objective is { } ring) return ring.At + Direction(seat.Id * 1.3f + frame / 90 * side) * (ring.Radius * 0.6f);
        if (skill.IsWary && health < 0.35f && objective == null && Enemies.MinBy(s => Vector2.DistanceSquared(s.Body.GetPos(), here)) is { } threat)
            return here + Vector2.Normalize(here - threat.Body.GetPos()) * 100;
        if (target is { Body: var enemy })
        {
            // A submarine's tubes are in its bow: it runs in until they are empty.
            if (Ship.property.basePro.ship_type == ShipDB.SUBMARINE && Ship.property.cannons.Any(gun => (GUN_TYPE)gun.GetGunType() == GUN_TYPE.GUN_TORPEDO && fight.Gunnery.IsReady(seat, gun, frame)))
                return enemy.GetPos() + enemy.box2d.GetLinearVelocity() * 3;
            var way = here - enemy.GetPos();
            var distance = way.Length();
            var range = Ship.property.basePro.ship_type switch { ShipDB.SUBMARINE => CloseRange / 2, ShipDB.DESTROYER => CloseRange, _ => FightRange };
            // Circle the enemy at fighting range with the broadside to it.
            var around = Turned(distance > 1 ? way / distance : Vector2.UnitY, side * 0.6f);
            return enemy.GetPos() + around * range;
        }
        if (Home is { } home) return home + Direction(seat.Id * 1.3f) * FightRange;
        if (role == ROBOT_TYPE.ROBOT_SWARM && Mates.FirstOrDefault() is { } mate) return mate.Body.GetPos() + Direction(seat.Id) * 40;
        if (objective is { } place) return place.At + Direction(seat.Id * 1.3f) * place.Radius;
        // The whole side goes for one ship: many guns on few sink more than one on one.
        var fleet = fight.Seats.Where(s => s.Team == seat.Team && !s.Body.IsDead()).Select(static s => s.Body.GetPos()).ToList();
        var middle = fleet.Aggregate(Vector2.Zero, static (sum, at) => sum + at) / fleet.Count;
        return Enemies.MinBy(s => Vector2.DistanceSquared(s.Body.GetPos(), middle))?.Body.GetPos() ?? Vector2.Zero;
    }

    void Sail(PB_TN_UserCmd command, int frame)
    {
        var here = Ship.GetPos();
        while (way.Count > 1 && (Vector2.Distance(here, way[0]) < 18 || Chart.IsClear(here, way[1]))) way.RemoveAt(0);
        if (way.Count == 0) return;
        var to = way[0] - here;
        if (way.Count == 1 && to.Length() < 14) return;
        stuck = Vector2.DistanceSquared(here, lastPlace) < 0.04f ? stuck + 1 : 0;
        lastPlace = here;
        if (stuck > StuckFrames) (stuck, backUntil, wayAt, side) = (0, frame + 25, frame, -side);
        var heading = AngleTo(to) + Avoid(here);
        if (skill.IsWary && frame - lastHit < UnderFireFrames && to.Length() > 40) heading += MathF.Sin(frame * 0.12f) * 0.7f;
        // A ship aground turns hard until its bow is free.
        if (frame < backUntil) heading = Ship.box2d.GetAngle() + side * 2;
        var off = Turn(Ship.box2d.GetAngle(), heading);
        // The rudder counts clockwise.
        command.turn = (int)MathF.Round(Math.Clamp(-off / 0.5f, -1, 1) * MoveCommand.MAX_RHO_CMD);
        command.forward = MathF.Abs(off) > 1.5f ? 3 : MoveCommand.MAX_RHO_CMD;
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

    Vector2 Lead(PhysicsShipObj enemy)
    {
        var at = enemy.GetPos();
        var flight = Vector2.Distance(Ship.GetPos(), at) / Ship.property.bulletSpeedX;
        return at + enemy.box2d.GetLinearVelocity() * (flight + skill.Lag);
    }

    void Fire(int frame, List<PB_TN_FireCmd> shots)
    {
        var enemy = target!.Body;
        if (enemy.IsDead()) return;
        var mark = Lead(enemy);
        var distance = Vector2.Distance(mark, Ship.GetPos());
        var error = skill.Error * distance / 100;
        if (enemy.IsSubmerged) return;
        var secondaries = 0;
        foreach (var gun in Ship.property.cannons)
        {
            if (gun.type is ShipDB.GUN_ANTIAIR or ShipDB.GUN_ANTISUBMARINE || !IsInArc(Ship, gun, aim)) continue;
            var type = (GUN_TYPE)gun.GetGunType();
            if (!Ship.IsAtSurface && type != GUN_TYPE.GUN_TORPEDO) continue;
            switch (type)
            {
                case GUN_TYPE.GUN_SUB_GUN:
                    // They fire in turns, with a rest: their barrels get hot.
                    if (distance > SecondaryRange || frame % 100 > 60 || (frame + gun.id * 3) % 20 != 0 || secondaries++ > 0) continue;
                    shots.Add(Salvo(gun, type, 1, mark, error * 0.6f));
                    break;
                case GUN_TYPE.GUN_TORPEDO:
                    if (distance > TorpedoRange || !fight.Gunnery.IsReady(seat, gun, frame) || fight.Random.Next(4) > 0 || MatesAreAhead(distance)) continue;
                    var run = distance / Math.Max(1, seat.Ship.torpedo_speed);
                    shots.Add(Straight(gun, type, AngleTo(enemy.GetPos() + enemy.box2d.GetLinearVelocity() * run - Ship.GetPos())));
                    return;
                case GUN_TYPE.GUN_PLANE:
                    if (!fight.Gunnery.IsReady(seat, gun, frame) || fight.Random.Next(6) > 0) continue;
                    var plane = Straight(gun, type, AngleTo(enemy.GetPos() + enemy.box2d.GetLinearVelocity() * (distance / 25) - Ship.GetPos()));
                    plane.sub_type = distance > 190 ? 1u : 0;
                    shots.Add(plane);
                    return;
                default:
                    if (fight.Gunnery.IsReady(seat, gun, frame)) shots.Add(Salvo(gun, type, Math.Max(1, gun.gun_count), mark, error));
                    break;
            }
        }
    }

    void Besiege(Vector2 airport, int frame, List<PB_TN_FireCmd> shots)
    {
        foreach (var gun in Ship.property.cannons)
            if ((GUN_TYPE)gun.GetGunType() == GUN_TYPE.GUN_PLANE && fight.Gunnery.IsReady(seat, gun, frame))
            {
                var flight = Straight(gun, GUN_TYPE.GUN_PLANE, AngleTo(airport - Ship.GetPos()));
                flight.sub_type = Vector2.Distance(airport, Ship.GetPos()) > 190 ? 1u : 0;
                shots.Add(flight);
                return;
            }
            else if ((GUN_TYPE)gun.GetGunType() == GUN_TYPE.GUN_HE_CANNON && gun.type == ShipDB.GUN_CANNON && IsInArc(Ship, gun, aim) && fight.Gunnery.IsReady(seat, gun, frame))
                shots.Add(Salvo(gun, GUN_TYPE.GUN_HE_CANNON, Math.Max(1, gun.gun_count), airport, 12));
    }

    bool MatesAreAhead(float distance)
    {
        foreach (var mate in Mates)
        {
            var way = mate.Body.GetPos() - Ship.GetPos();
            if (way.Length() < distance && MathF.Abs(Turn(aim, AngleTo(way))) < 0.25f) return true;
        }
        return false;
    }

    PB_TN_FireCmd Salvo(CannonProperty gun, GUN_TYPE type, int count, Vector2 mark, float error)
    {
        var shot = new PB_TN_FireCmd { pid = seat.Id, gun_id = (uint)gun.id, type = type, ang = aim };
        var from = GunPosition(Ship, gun);
        // The gunner errs once for the salvo, then each barrel a little for itself.
        var miss = new Vector2(Bell(), Bell()) * error;
        for (var i = 0; i < count; i++)
        {
            var way = mark + miss + new Vector2(Bell(), Bell()) * (error * 0.35f) - from;
            shot.bullets.Add(new() { ang = AngleTo(way), distance = Math.Min(way.Length(), type == GUN_TYPE.GUN_SUB_GUN ? GameConfig.SubGunRange : 1000) });
        }
        return shot;
    }

    PB_TN_FireCmd Straight(CannonProperty gun, GUN_TYPE type, float angle)
    {
        angle += Bell() * skill.Error * 0.012f;
        var shot = new PB_TN_FireCmd { pid = seat.Id, gun_id = (uint)gun.id, type = type, ang = angle };
        shot.bullets.Add(new() { ang = angle });
        return shot;
    }

    /// <summary>Most of it within one, rarely beyond two.</summary>
    float Bell() => (fight.Random.NextSingle() + fight.Random.NextSingle() + fight.Random.NextSingle() - 1.5f) * 1.4f;

    /// <summary>A submarine goes down when it is hurt or closes in, and comes up for air and quiet.</summary>
    void Breathe(int frame, List<PB_TN_AbilityCmd> abilities)
    {
        var isHunted = frame - lastHit < DiveCalm || target != null && Vector2.Distance(target.Body.GetPos(), Ship.GetPos()) < TorpedoRange * 1.4f;
        var dives = Ship.diveStatus == DiveStatus.CAN_DOWN && isHunted && Ship.oxygenFrames > Ship.GetMaxOxygenByFrame() / 2;
        var surfaces = Ship.diveStatus == DiveStatus.CAN_UP && (Ship.oxygenFrames < 60 || !isHunted);
        if (dives || surfaces) abilities.Add(new() { type = ABILITY_TYPE.ABILITY_DIVING, param = dives ? 1 : 0 });
    }
}
