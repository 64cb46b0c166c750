using Tessarn.Game.Battle.World.Effects;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Game.Battle.World;

/// <summary>The visible flight of one shot, from its muzzle to where it lands. It knows nothing of the simulation.</summary>
public sealed class Ballistic
{
    /// <summary>A flight this close to its end has landed.</summary>
    const float Landing = 0.01f;

    readonly GUN_TYPE type;
    readonly bool isSelf;
    readonly ExplosionReport? expCallBack;
    readonly Vector3 sourcePos, ballisticDir;
    readonly float costTime, delayTime;
    /// <summary>Straight to a point, or else along an arc.</summary>
    readonly bool dirMode;
    readonly Vector3 destPos;
    readonly float defaultDis, curVx, gravity;
    float curVy, pastTime, delayCount;
    Vector2 lastPos;
    Vector3 curBullet;
    SceneObject? bulletInst;

    public bool isFiring { get; private set; } = true;
    /// <summary>The side's colour, for shells that glow.</summary>
    public Color Color { get; init; } = Color.White;

    Ballistic(GUN_TYPE type, bool isSelf, Vector3 from, Vector3 direction, float time, float delay, ExplosionReport? landed)
    {
        (this.type, this.isSelf, expCallBack) = (type, isSelf, landed);
        (sourcePos, curBullet, ballisticDir) = (from, from, direction);
        (costTime, delayTime) = (time, delay);
    }

    /// <summary>Flies straight to a point in a given time.</summary>
    public Ballistic(GUN_TYPE type, bool isSelf, Vector3 from, Vector3 to, float time, ExplosionReport? landed)
        : this(type, isSelf, from, (to - from).Length() > 1e-5f ? Vector3.Normalize(to - from) : Vector3.Zero, time, 0, landed)
    {
        (dirMode, destPos) = (true, to);
    }

    /// <summary>Flies an arc over a distance.</summary>
    /// <param name="rise">How high: 0 for a flat flight.</param>
    /// <param name="ground">The height of the landing point.</param>
    /// <param name="delay">Seconds until it shows.</param>
    public Ballistic(GUN_TYPE type, bool isSelf, Vector3 from, Vector2 way, float distance, float speed, ExplosionReport? landed,
        float rise = 0, float ground = 0, float delay = 0)
        : this(type, isSelf, from, new(way.X, 0, way.Y), distance / speed, delay, landed)
    {
        (defaultDis, curVx) = (distance, speed);
        if (costTime <= Landing) return;
        gravity = 2 * (from.Y + costTime * rise) / (costTime * costTime);
        curVy = (costTime * costTime * gravity / 2 - (from.Y - ground)) / costTime;
    }

    /// <summary>What a landed shot counts as: a torpedo that was thrown into the water has hit nothing yet.</summary>
    GUN_TYPE LandedType => type == GUN_TYPE.GUN_TORPEDO && !dirMode ? GUN_TYPE.GUN_NONE : type;

    string Template => type switch
    {
        GUN_TYPE.GUN_AP_CANNON => "APBullet",
        GUN_TYPE.GUN_TORPEDO => "torpedoBullet",
        GUN_TYPE.GUN_SUB_GUN => "SmallBullet",
        GUN_TYPE.GUN_BURN_CANNON => "BurnBullet",
        GUN_TYPE.GUN_AIR_DEFENSE => "AirGunBullet",
        GUN_TYPE.GUN_DEPTH_BOMB => "DepthBomb",
        _ => "Bullet",
    };

    public void BulletUpdate(float dt)
    {
        if (!isFiring) return;
        if (bulletInst == null && !Appear(dt)) return;
        pastTime += dt;
        if (dirMode) FlyStraight();
        else if (costTime - pastTime > Landing) FlyArc(dt);
        else Land(new(sourcePos.X + ballisticDir.X * defaultDis, 0, sourcePos.Z + ballisticDir.Z * defaultDis));
    }

    /// <summary>Shows the shell once its delay is over. It moves from the next frame on.</summary>
    bool Appear(float dt)
    {
        delayCount += dt;
        if (delayCount < delayTime) return false;
        bulletInst = PrefabManager.instance?.Create(Template, sourcePos, Quaternion.Identity);
        if (bulletInst == null) return true;
        bulletInst.Transform.Forward = ballisticDir;
        if (bulletInst.GetBelow<Tracer>() is { } tracer) tracer.Color = Color;
        return false;
    }

    void FlyStraight()
    {
        curBullet = Vector3.Lerp(sourcePos, destPos, costTime > 0 ? Math.Clamp(pastTime / costTime, 0, 1) : 1);
        if (bulletInst.IsAlive()) bulletInst.Transform.Position = curBullet;
        if (pastTime >= costTime) Land(curBullet);
    }

    void FlyArc(float dt)
    {
        lastPos = new(lastPos.X + curVx * dt, lastPos.Y + curVy * dt - gravity * dt * dt / 2);
        curVy -= gravity * dt;
        var next = sourcePos + ballisticDir * lastPos.X + new Vector3(0, lastPos.Y, 0);
        var heading = next - curBullet;
        // A torpedo is thrown flat.
        if (type == GUN_TYPE.GUN_TORPEDO) heading.Y = 0;
        curBullet = next;
        if (!bulletInst.IsAlive()) return;
        bulletInst.Transform.Position = next;
        bulletInst.Transform.Forward = heading;
    }

    void Land(Vector3 place)
    {
        curBullet = place;
        isFiring = false;
        expCallBack?.Invoke(PrefabManager.ExplosionAt(place, LandedType), isSelf, PrefabManager.HeightOf(place, type));
    }

    public void Dispose()
    {
        PrefabManager.instance?.Destory(bulletInst);
        bulletInst = null;
    }
}
