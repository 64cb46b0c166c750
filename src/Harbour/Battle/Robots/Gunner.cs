using System.Numerics;
using Tessarn.Harbour.Battle.Judges;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using static Tessarn.Shared.Sim.Geometry;

namespace Tessarn.Harbour.Battle.Robots;

/// <summary>What a gunner is told to fire at.</summary>
/// <param name="Ship">Null for a structure ashore.</param>
readonly record struct Mark(Vector2 Place, PhysicsShipObj? Ship = null)
{
    /// <summary>Where it will be after some seconds.</summary>
    public Vector2 In(float seconds) => Ship == null ? Place : Place + Ship.box2d.GetLinearVelocity() * seconds;
}

/// <summary>Lays the guns of one ship, each when its turn has come. It misses as its skill has it.</summary>
sealed class Gunner(Fight fight, Seat seat, Skill skill)
{
    public const float TorpedoRange = 130;
    /// <summary>Robots stay so far within the reach of secondary guns and of the short flight.</summary>
    const float Margin = 10;
    const float SecondaryRange = GameConfig.SubGunRange - Margin, FarthestShell = 1000;
    /// <summary>Beyond this aircraft take the long flight, and how fast they come.</summary>
    const float FarFlight = GameConfig.flyNearDis - Margin, FlightSpeed = Squadrons.SpeedPerFrame * GameConfig.PHYSIC_FRAME;
    /// <summary>Secondary guns fire in turns and then rest: their barrels get hot.</summary>
    const int SecondaryCycle = 100, SecondaryBurst = 60, SecondaryTurn = 20, TurnBetweenGuns = 3;
    /// <summary>Of so many frames that allow a launch one is taken, so that ships don't all launch at once.</summary>
    const int TorpedoChances = 4, FlightChances = 6;
    /// <summary>
    /// How far a salvo falls from a structure, and the errors of single barrels, secondary guns and launches as shares of the ship's.
    /// </summary>
    const float ErrorAshore = 12, BarrelError = 0.35f, SecondaryError = 0.6f, LaunchError = 0.012f;
    /// <summary>Torpedoes are held back while a mate is so near to their way, in radians.</summary>
    const float MatesLane = 0.25f;

    PhysicsShipObj Ship => seat.Body;

    /// <summary>The way to where shells would meet the mark.</summary>
    public float Aim(Mark mark) => AngleTo(Lead(mark) - Ship.GetPos());

    Vector2 Lead(Mark mark) => mark.In(Vector2.Distance(Ship.GetPos(), mark.Place) / Ship.property.bulletSpeedX + skill.Lag);

    public void Fire(Mark mark, int frame, List<PB_TN_FireCmd> shots)
    {
        if (mark.Ship is { IsSubmerged: true }) return;
        var isAshore = mark.Ship == null;
        var (lead, aim) = (Lead(mark), Aim(mark));
        var distance = Vector2.Distance(lead, Ship.GetPos());
        var error = isAshore ? ErrorAshore : skill.Error * distance / 100;
        var hasSecondaryFired = false;
        foreach (var gun in Ship.property.cannons)
        {
            if (gun.FiresByItself() || !IsInArc(Ship, gun, aim)) continue;
            var type = gun.GetGunType();
            if (!Ship.IsAtSurface && type != GUN_TYPE.GUN_TORPEDO) continue;
            switch (type)
            {
                case GUN_TYPE.GUN_SUB_GUN:
                    if (isAshore || hasSecondaryFired || distance > SecondaryRange || !IsSecondarysTurn(gun, frame)) continue;
                    hasSecondaryFired = true;
                    shots.Add(Salvo(gun, type, 1, lead, error * SecondaryError));
                    break;
                case GUN_TYPE.GUN_TORPEDO:
                    if (isAshore || distance > TorpedoRange || !fight.Gunnery.IsReady(seat, gun, frame)) continue;
                    if (fight.Random.Next(TorpedoChances) > 0 || MatesAreAhead(aim, distance)) continue;
                    shots.Add(Launch(gun, type, mark.In(distance / Math.Max(1, seat.Ship.torpedo_speed))));
                    return;
                case GUN_TYPE.GUN_PLANE:
                    if (!fight.Gunnery.IsReady(seat, gun, frame) || !isAshore && fight.Random.Next(FlightChances) > 0) continue;
                    var flight = Launch(gun, type, mark.In(distance / FlightSpeed));
                    flight.sub_type = distance > FarFlight ? 1u : 0;
                    shots.Add(flight);
                    return;
                default:
                    if (fight.Gunnery.IsReady(seat, gun, frame)) shots.Add(Salvo(gun, type, Math.Max(1, gun.gun_count), lead, error));
                    break;
            }
        }
    }

    static bool IsSecondarysTurn(CannonProperty gun, int frame) =>
        frame % SecondaryCycle <= SecondaryBurst && (frame + gun.id * TurnBetweenGuns) % SecondaryTurn == 0;

    bool MatesAreAhead(float aim, float distance)
    {
        foreach (var mate in fight.MatesOf(seat))
        {
            var way = mate.Body.GetPos() - Ship.GetPos();
            if (way.Length() < distance && MathF.Abs(Turn(aim, AngleTo(way))) < MatesLane) return true;
        }
        return false;
    }

    PB_TN_FireCmd Salvo(CannonProperty gun, GUN_TYPE type, int count, Vector2 at, float error)
    {
        var shot = new PB_TN_FireCmd { pid = seat.Id, gun_id = (uint)gun.id, type = type, ang = AngleTo(at - Ship.GetPos()) };
        var from = GunPosition(Ship, gun);
        // The gunner errs once for the salvo, then each barrel a little for itself.
        var miss = new Vector2(Bell(), Bell()) * error;
        var farthest = type == GUN_TYPE.GUN_SUB_GUN ? GameConfig.SubGunRange : FarthestShell;
        for (var i = 0; i < count; i++)
        {
            var way = at + miss + new Vector2(Bell(), Bell()) * (error * BarrelError) - from;
            shot.bullets.Add(new() { ang = AngleTo(way), distance = Math.Min(way.Length(), farthest) });
        }
        return shot;
    }

    PB_TN_FireCmd Launch(CannonProperty gun, GUN_TYPE type, Vector2 at)
    {
        var angle = AngleTo(at - Ship.GetPos()) + Bell() * skill.Error * LaunchError;
        var shot = new PB_TN_FireCmd { pid = seat.Id, gun_id = (uint)gun.id, type = type, ang = angle };
        shot.bullets.Add(new() { ang = angle });
        return shot;
    }

    /// <summary>Most of it within one, rarely beyond two.</summary>
    float Bell() => (fight.Random.NextSingle() + fight.Random.NextSingle() + fight.Random.NextSingle() - 1.5f) * 1.4f;
}
