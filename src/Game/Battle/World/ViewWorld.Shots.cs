using Tessarn.Game.Battle.World.Effects;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.World;

/// <summary>Shells in the air, and what they do where they land. Hits are decided elsewhere: this only shows them.</summary>
partial class ViewWorld
{
    static readonly Quaternion upwards = Angles.FromEuler(new(-90, 0, 0));
    static bool IsHighQuality => GameConfig.GAME_SETTING == GameConfig.HI_DEVICE;

    /// <summary>From where the player follows the battle: the own ship, or what the camera hangs over where there is none.</summary>
    Vector2 Watching => selfShip.state == ObjectState.READY ? follow.Position : selfShip.phyShip.GetPos();
    bool IsFar(Vector2 place) => Vector2.Distance(place, Watching) >= GameConfig.FarGunDis;

    public void AddBullet(PB_TN_FireCmd cmd, PhysicsShipObj ship, float delay)
    {
        if (cmd.type == GUN_TYPE.GUN_PLANE || cmd.bullets.Count == 0 || Seen(ship)?.GetCannonById((int)cmd.gun_id) is not { } gun) return;
        var (mount, property) = (gun.trans, gun.property);
        var off = property.gunMuzzlePos;
        var muzzle = mount.Position + mount.Forward * off.Z + mount.Up * off.Y + mount.Right * off.X;
        var isHeavy = cmd.type is not (GUN_TYPE.GUN_SUB_GUN or GUN_TYPE.GUN_TORPEDO);
        if (ship.isPlayer && isHeavy) follow.ShakeCamera(GameConfig.FireShakePower, true, true);

        var aside = new Vector2(mount.Right.X, mount.Right.Z);
        if (Vector2.Dot(aside, ship.box2d.bodyForward) < 0) aside = -aside;
        var barrel = new Vector2(muzzle.X, muzzle.Z) + aside * (property.gun_dis * Math.Max(property.gun_count - 1, 0) / 2);
        var (origin, speed) = (gun.GetShipVec2(), cmd.type == GUN_TYPE.GUN_TORPEDO ? Vector2.Zero : ship.box2d.GetLinearVelocity());
        for (var i = 0; i < cmd.bullets.Count; i++)
        {
            // Each barrel has its own moment, and by then the ship has moved on.
            var wait = delay + i * SelfWorld.SalvoStagger;
            var start = barrel + speed * wait;
            ShowMuzzle(cmd.type, ship, mount, new(start.X, muzzle.Y, start.Y), property.gun_dis, wait, i == 0);
            Launch(cmd.bullets[i], start, origin, muzzle.Y, cmd.type, ship, wait, barrel: i);
            barrel -= aside * property.gun_dis;
        }
        PlayShot(cmd.type, ship, mount, property.gun_dis);
    }

    void Launch(PB_TN_SC_BulletInfo info, Vector2 from, Vector2 origin, float height, GUN_TYPE type, PhysicsShipObj ship, float wait, int barrel)
    {
        var way = Geometry.Direction(info.ang);
        var start = new Vector3(from.X, height, from.Y);
        if (type == GUN_TYPE.GUN_TORPEDO)
        {
            var throwing = 2 * ship.property.size.X;
            bullet.Add(new(type, ship.isPlayer, start, way, distance: throwing, speed: 4 * throwing, AddExplosion, delay: wait));
            return;
        }
        // Near shells fly flat, far ones the full arc.
        var near = ship.property.size.Y * GameConfig.FireNearRangeRate;
        var span = near * MathF.Max(GameConfig.FireFarRangeRate, 2) - near;
        var arc = Math.Clamp((info.distance - near) / span, 0, 1) * ship.property.bulletSpeedY;
        PhysicsShipObj? met = null;
        var reach = type == GUN_TYPE.GUN_SUB_GUN ? ship.FlyLow(origin, way, info.distance, out met) : info.distance;
        var lands = origin + way * reach;
        // The own ship is ahead of what is played: its shells are under way until the servers have spoken of the frame in which they count.
        var fired = ship.isPlayer ? world.GetLocalFrame() : world.frame;
        var told = ship.isPlayer ? Math.Clamp(world.remoteBuffFrame, fired - LongestHeld, fired) : fired;
        var counts = fired + ship.FramesToLand(barrel, reach);
        var seconds = (counts - told) * XBox2D.DT - barrel * SelfWorld.SalvoStagger;
        // They come down where their target is seen by then.
        var sails = met != null ? met.box2d.GetTempLinearVel() * seconds
            : ship.isPlayer && target is PhysicsShipObj aimed ? aimed.box2d.GetTempLinearVel() * ((world.frame - told) * XBox2D.DT)
            : Vector2.Zero;
        var flight = lands + sails - from;
        var distance = flight.Length();
        var direction = distance > 1e-5f ? flight / distance : way;
        var ground = LandingHeight(from + way * info.distance);
        ExplosionReport? landed = GameConfig.DEBUGEXPLOSION ? null : Follow(new(ship.id, ship.team, type, counts, lands, met));
        distance = MathF.Max(distance, 0.1f);
        bullet.Add(new(type, ship.isPlayer, start, direction, distance, speed: distance / seconds, landed, rise: arc, ground, delay: wait)
        {
            Color = SideColors.Of(ship.team == selfTeamId),
        });
    }

    float LandingHeight(Vector2 place) => airportMode?.AirportAt(place) != null ? ViewAirport.Height + 1 : 0;

    void ShowMuzzle(GUN_TYPE type, PhysicsShipObj ship, Transform mount, Vector3 muzzle, float barrelsApart, float wait, bool isFirst)
    {
        // The player's own guns are what he watches all evening.
        var isShown = ship.isPlayer || IsHighQuality && type != GUN_TYPE.GUN_SUB_GUN && !IsFar(new(mount.Position.X, mount.Position.Z));
        if (!isShown || type == GUN_TYPE.GUN_TORPEDO) return;
        var isSmall = type == GUN_TYPE.GUN_SUB_GUN;
        if (PrefabManager.instance?.Create(isSmall ? "FireSmokeSmall" : "FireSmoke", muzzle, mount.Rotation)?.GetBelow<GunBlast>() is { } blast)
        {
            var speed = ship.box2d.GetLinearVelocity();
            blast.Momentum = new(speed.X, 0, speed.Y);
            if (!isSmall) blast.Size = BlastOfCalibre * barrelsApart;
            blast.Play(wait);
        }
        if (!isFirst || !ship.isPlayer || isSmall) return;
        var before = muzzle + 3 * mount.Forward;
        var wave = PrefabManager.instance?.Create("ShockWaveWater", before with { Y = PrefabManager.SeaHeight }, mount.Rotation);
        wave?.GetBelow<PressureRing>()?.Play(wait);
    }

    /// <summary>
    /// The bigger the calibre, the further apart the barrels, the larger the blast and the deeper the gun: cruisers' stand so far apart.
    /// </summary>
    const float MiddleCalibre = 0.235f, BlastOfCalibre = 3;

    void PlayShot(GUN_TYPE type, PhysicsShipObj ship, Transform mount, float barrelsApart)
    {
        var (name, volume) = type switch
        {
            GUN_TYPE.GUN_SUB_GUN => ("SubGunFire", 1f),
            GUN_TYPE.GUN_TORPEDO => ("TorpedoLaunch", ship.isPlayer ? 1 : 0.6f),
            _ when IsFar(new(mount.Position.X, mount.Position.Z)) => ("Ship_Fire1Far", 0.3f),
            _ => ("Ship_Fire1", ship.isPlayer ? 1 : 0.3f),
        };
        var calibre = MathF.Max(barrelsApart, 0.01f);
        var pitch = type is GUN_TYPE.GUN_SUB_GUN or GUN_TYPE.GUN_TORPEDO ? 1 : Math.Clamp(MathF.Sqrt(MiddleCalibre / calibre), 0.75f, 1.25f);
        AudioTools.Instance.PlaySE(name, mount.Object, 0, false, volume, GameConfig.SEPLAYERTAG + ship.id, pitch);
    }

    /// <summary>Something ended somewhere: a hit when the servers say so or it lies on a target, a splash when not.</summary>
    public void AddExplosion(PB_TN_SC_Explosion explosion, bool self, float height)
    {
        var place = new Vector2(explosion.x, explosion.y);
        var isHit = explosion.hitted_players.Count > 0
            || !GameConfig.DEBUGEXPLOSION && explosion.type != GUN_TYPE.GUN_DEPTH_BOMB && targets.Exists(it => Contains(it, place));
        ShowExplosion(place, explosion.type, self, explosion.fire_player_id, isHit, height);
    }

    public bool TestSelfExplosionPoint(float x, float y, TEAM_TYPE team) => targets.Exists(it => it.team == team && Contains(it, new(x, y)));

    /// <summary>What strikes a hull ends right at its skin, and by then she has sailed on a little.</summary>
    const float Skin = 0.5f;

    static bool Contains(TargetableObj it, Vector2 place, float skin = Skin)
    {
        if (it is not PhysicsShipObj ship) return Vector2.DistanceSquared(it.GetPos(), place) < AirportObj.HIT_CIRCLE * AirportObj.HIT_CIRCLE;
        return Seen(ship)?.state != ObjectState.DEAD && Geometry.IsOnHull(ship, place, skin);
    }

    void ShowExplosion(Vector2 place, GUN_TYPE type, bool self, uint firedBy, bool isHit, float height)
    {
        var distance = Vector2.Distance(place, Watching);
        var isFar = distance >= GameConfig.FarGunDis;
        if (IsHighQuality || !isFar || self)
        {
            var (effect, sound, volume) = Look(type, isHit, isFar);
            if (type != GUN_TYPE.GUN_AIR_DEFENSE && airportMode?.AirportAt(place) != null) height = ViewAirport.Height + 1;
            var burstsOnDeck = isHit && type is not (GUN_TYPE.GUN_NONE or GUN_TYPE.GUN_TORPEDO or GUN_TYPE.GUN_AIR_DEFENSE);
            var struck = burstsOnDeck ? ships.Find(ship => Contains(ship.phyShip, place)) : null;
            var made = PrefabManager.instance?.Create(effect, struck?.DeckAt(place) ?? new(place.X, height, place.Y), upwards);
            if (struck != null && made?.GetBelow<Explosion>() is { } fire) fire.Momentum = struck.Speed;
            var pitch = isHit ? PitchOfSteel(type, place) : 1;
            if (sound != null) AudioTools.Instance.PlaySE(sound, made, 0, false, volume, GameConfig.SEPLAYERTAG + firedBy, pitch);
        }
        if (selfShip.state != ObjectState.ALIVE) return;
        var near = 3 * selfShip.GetLength();
        if (type is GUN_TYPE.GUN_NONE or GUN_TYPE.GUN_SUB_GUN or GUN_TYPE.GUN_AIR_DEFENSE or GUN_TYPE.GUN_DEPTH_BOMB || distance >= near) return;
        follow.ShakeCamera(GameConfig.ExplosionShakePower * (1 - distance / near), false, false);
    }

    /// <summary>The own hull rings deep and long, light shells tinkle.</summary>
    float PitchOfSteel(GUN_TYPE type, Vector2 place)
    {
        if (type == GUN_TYPE.GUN_SUB_GUN) return 1.4f;
        return Contains(selfShip.phyShip, place) ? 0.75f : 1.1f;
    }

    static (string Effect, string? Sound, float Volume) Look(GUN_TYPE type, bool isHit, bool isFar)
    {
        const string hitsWater = "CannonHitWater";
        var isInAir = type == GUN_TYPE.GUN_AIR_DEFENSE;
        if (type == GUN_TYPE.GUN_NONE) return ("TorpedoSplash", null, 0);
        if (type == GUN_TYPE.GUN_TORPEDO) return ("paodan_inwater_big", hitsWater, 1);
        if (!isHit && !isInAir) return (type == GUN_TYPE.GUN_PLANE ? "paodan_inwater_huge" : "paodan_inwater_big", hitsWater, 1);
        var name = type switch
        {
            GUN_TYPE.GUN_BURN_CANNON => "Explosion_2",
            GUN_TYPE.GUN_AIR_DEFENSE => "Explosion_4",
            GUN_TYPE.GUN_SUB_GUN => "Explosion_3",
            _ => "Explosion_1",
        };
        if (isFar && !isInAir) name += "_LOD";
        return (name, isFar ? "Explosion1Far" : "Explosion1", type == GUN_TYPE.GUN_SUB_GUN ? 0.5f : 1);
    }

    public void TargetMark(PB_TN_SC_Explosion explosion)
    {
        if (explosion.hitted_players.Count > 0 && explosion.fire_player_id == selfShip.id) targetFrame?.TargetEnemy(explosion.type);
    }

    public void UpdateBurn(PB_TN_SC_Explosion explosion)
    {
        foreach (var hit in explosion.hitted_players) GetShipById(hit.hitted_player_id)?.UpdateShipBurn();
    }

    /// <summary>A ship throws a depth charge over its side.</summary>
    public void TouchOffAntisubmarine(uint id)
    {
        if (GetShipById(id) is not { } ship || ship.phyShip.IsDead() || !Has(ship, ShipDB.PASSIVE_DEPTH_BOMB)) return;
        if (ship.GetRandomAntisubmarineGunForFire() is not { } launcher) return;
        var (sin, cos) = MathF.SinCos(MathSP.DegreeToRadian(ship.shipTrans.EulerAngles.Y));
        var way = launcher.trans.LocalPosition.X > 0 ? new Vector2(cos, -sin) : new Vector2(-cos, sin);
        var reach = ship.GetWidth() / 2;
        var speed = reach / GameConfig.AntisubmarineGunInterval;
        var from = launcher.trans.Position;
        bullet.Add(new(GUN_TYPE.GUN_DEPTH_BOMB, ship.isPlayer, from, way, distance: reach, speed, AddExplosion, delay: GameConfig.airGunTime));
    }

    static bool Has(ViewShipObj ship, string passive) => ship.phyShip.property.basePro.weapon.passive.Contains(passive);

    public void AddPayloadBullet(uint id)
    {
        if (payload == null || payload.isEmptyTF() || GetShipById(id) is not { } ship) return;
        var from = payload.GetNearestFirePoint(ship.shipTrans.Position);
        var speed = ship.phyShip.property.bulletSpeedX;
        var way = ship.GetPos() - new Vector2(from.X, from.Z);
        // She sails on while the shell flies.
        way += ship.phyShip.box2d.GetTempLinearVel() * (way.Length() / speed);
        if (way.Length() < 0.1f) return;
        if (IsHighQuality) PrefabManager.instance?.Create("FireSmokeSmall", from, Angles.FromEuler(new(0, ViewShipObj.GetFireAng(way), 0)));
        var shot = new Shot(By: 0, TEAM_TYPE.TEAM_1, GUN_TYPE.GUN_SUB_GUN, world.frame, Lands: default) { Struck = ship.phyShip };
        bullet.Add(new(GUN_TYPE.GUN_SUB_GUN, ship.isPlayer, from, Vector2.Normalize(way), distance: way.Length(), speed, Follow(shot))
        {
            Color = SideColors.Of(selfTeamId == TEAM_TYPE.TEAM_1),
        });
    }

    void FireAtAircraft(ViewShipObj ship)
    {
        var twin = ship.phyShip;
        if (twin.IsDead() || twin.IsSubmerged || !Has(ship, ShipDB.PASSIVE_AIR_GUN)) return;
        if (NearestAircraft(ship.GetPos(), twin.team) is not { } at) return;
        if (ship.GetRandomAirGunForFire() is { } gun) FireFlak(gun.trans.Position, at, ship.isPlayer);
    }

    void FireAtAircraft(ViewPayloadObj escorted)
    {
        if (NearestAircraft(escorted.GetPos(), TEAM_TYPE.TEAM_1) is not { } at) return;
        if (escorted.GetRandomAirGunForFire() is { } gun) FireFlak(gun.Position, at, false);
    }

    void FireAtAircraft(AirportObj airport)
    {
        if (NearestAircraft(airport.GetPos(), airport.team, AirportObj.AirGunReach) is not { } at) return;
        if (airport.GetRandomAirGun(out var gun)) FireFlak(gun, at, false);
    }

    void FireFlak(Vector3 from, Vector3 at, bool isSelf) =>
        bullet.Add(new(GUN_TYPE.GUN_AIR_DEFENSE, isSelf, from, at, time: GameConfig.airGunTime, AddExplosion));
}
