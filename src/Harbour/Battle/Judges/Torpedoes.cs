using System.Numerics;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using static Tessarn.Shared.Sim.Geometry;

namespace Tessarn.Harbour.Battle.Judges;

/// <summary>Launches torpedoes and ends them: on a hull, on land, or when their way is done.</summary>
sealed class Torpedoes(Fight fight) : IJudge
{
    const uint FirstId = 1000;
    const int LaunchFrames = 3;
    const float Fan = 3 * MathF.PI / 180, FirstSpeed = 0.6f, Reach = 1.2f;

    sealed record Fish(uint Id, Seat By, Vector2 Start) { public Vector2 Last = Start; }

    readonly List<(int Due, Seat By, PB_TN_FireCmd Shot, CannonProperty Gun)> tubes = [];
    readonly List<Fish> running = [];
    uint lastId = FirstId;

    public void Launch(Seat by, PB_TN_FireCmd shot, CannonProperty gun, int frame) => tubes.Add((frame + LaunchFrames, by, shot, gun));

    /// <summary>The torpedoes under way, for somebody who comes now.</summary>
    public IEnumerable<NetPacket> Running(int frame)
    {
        if (running.Count == 0) yield break;
        var all = new PB_TN_SC_Torpedos { frame = (uint)frame };
        foreach (var fish in running)
            if (fight.World.GetTorpedoById(fish.Id) is { } body)
                all.torpedos.Add(Record(fish.Id, fish.By, body.GetPos(), body.box2d.GetAngle(), body.box2d.GetLinearVelocity()));
        yield return NetPacket.Build(all);
    }

    static PB_TN_SC_Torpedo Record(uint id, Seat by, Vector2 at, float angle, Vector2 velocity) =>
        new() { id = id, fire_player_id = by.Id, x = at.X, y = at.Y, ang = angle, line_vel_x = velocity.X, line_vel_y = velocity.Y };

    public void Decide(int frame)
    {
        for (var i = running.Count - 1; i >= 0; i--) if (IsDone(running[i], frame)) running.RemoveAt(i);
        foreach (var (due, by, shot, gun) in tubes) if (due <= frame) Release(by, shot, gun, frame);
        tubes.RemoveAll(t => t.Due <= frame);
    }

    void Release(Seat by, PB_TN_FireCmd shot, CannonProperty gun, int frame)
    {
        var salvo = new PB_TN_SC_Torpedos { frame = (uint)frame };
        var aim = shot.bullets.Count > 0 ? shot.bullets[0].ang : shot.ang;
        var clear = 2 * by.Body.property.size.X;
        for (var i = 0; i < gun.gun_count; i++)
        {
            var angle = aim + (i - (gun.gun_count - 1) / 2f) * Fan;
            var way = Direction(angle);
            var at = GunPosition(by.Body, gun) + way * clear;
            salvo.torpedos.Add(Record(++lastId, by, at, angle, way * (by.Ship.torpedo_speed * FirstSpeed)));
            running.Add(new(lastId, by, at));
        }
        fight.Tell(salvo);
    }

    bool IsDone(Fish fish, int frame)
    {
        if (fight.World.GetTorpedoById(fish.Id) is not { } body) return true;
        var (from, now) = (fish.Last, body.GetPos());
        if (now == from) return false;
        fish.Last = now;
        var first = XBox2D.FirstOn(from, now, hit =>
            hit.Tag != XBox2D.TORPEDO_DEF && (hit.Owner is not PhysicsShipObj ship || ship != fish.By.Body && !ship.IsDead()));
        if (first is not { } hit)
        {
            if (Vector2.Distance(fish.Start, now) < BattleContext.Sight * Reach) return false;
            fight.Tell(new PB_TN_SC_TorpedoState { frame = (uint)frame, id = fish.Id, state = TORPEDO_STATE.TORPEDO_DIMISS, x = now.X, y = now.Y });
            return true;
        }
        var at = Vector2.Lerp(from, now, hit.Fraction);
        var end = new PB_TN_SC_TorpedoState { frame = (uint)frame, id = fish.Id, state = TORPEDO_STATE.TORPEDO_EXPLOSION, x = at.X, y = at.Y };
        var points = fish.By.Ship.torpedo_damage;
        if (hit.Owner is PhysicsShipObj met && met.team != fish.By.Team && fight.SeatOf(met.id) is { } victim)
            end.hitted_players.Add(fight.Casualties.Blame(fish.By, victim, GUN_TYPE.GUN_TORPEDO, points, frame));
        else if (fight.Mode.StrikeStructure(fish.By, hit.Owner, GUN_TYPE.GUN_TORPEDO, points, frame) is { } struck) end.hitted_players.Add(struck);
        fight.Tell(end);
        return true;
    }
}
