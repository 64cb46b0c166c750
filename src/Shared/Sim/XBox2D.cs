using Tessarn.Engine.Physics;

namespace Tessarn.Shared.Sim;

/// <summary>One body of the battle's physics world, with the tag that tells ray casts what it is.</summary>
public sealed class XBox2D
{
    /// <summary>Every step of a battle is this long, whatever time it is played in.</summary>
    public const float DT = Clock.FixedDelta;

    public const string LOW_WALL_DEF = "LOW_WALL", NORMAL_WALL_DEF = "NORMAL_WALL", AIR_WALL_DEF = "AIR_WALL",
        PLAYER_DEF = "PLAYER", TORPEDO_DEF = "TORPEDO", PAYLOAD_DEF = "PAYLOAD", AIRPORT_DEF = "AIRPORT";

    public readonly b2BodyDef bodyDef;
    Vector2 tempLinearVelocity;
    float tempAngularVelocitys;

    public static PhysicsWorld b2dWorld => BattleContext.Current.World;

    /// <summary>A new, empty world for a new battle.</summary>
    public static void InitWorld() => BattleContext.Current.World = BattleContext.NewWorld();

    XBox2D(bool isDynamic, object? owner) => bodyDef = new(b2dWorld, isDynamic, owner);

    /// <summary>Land, shallows or border. Only the first outline of a drawn element is solid.</summary>
    public XBox2D(SVGObject wall) : this(false, null) => bodyDef.CreateFixture(wall.shapes[0], wall.userData, restitution: 0.2f);

    /// <summary>A ship lies outside the simulation until it is activated.</summary>
    public XBox2D(float drag, float angDrag, Vector2 size, PhysicsShipObj ship) : this(true, ship)
    {
        bodyDef.active = false;
        bodyDef.LinearDamping = drag;
        bodyDef.AngularDamping = angDrag;
        bodyDef.CreateFixture(Box(size), PLAYER_DEF);
    }

    public XBox2D(Vector2 size, Vector2 pos, Vector2 vel, float ang, PhysicsTorpedoObj torpedo) : this(true, torpedo)
    {
        bodyDef.LinearDamping = bodyDef.AngularDamping = 1;
        bodyDef.CreateFixture(Box(size), TORPEDO_DEF, isSensor: true);
        bodyDef.SetTransform(pos, ang);
        bodyDef.LinearVelocity = vel;
    }

    public XBox2D(Vector2 size, PhysicsPayloadObj payload) : this(false, payload) => bodyDef.CreateFixture(Box(size), PAYLOAD_DEF);

    public XBox2D(float radius, AirportObj airport) : this(false, airport) => bodyDef.CreateCircle(radius, AIRPORT_DEF);

    static b2PolygonShape Box(Vector2 size) => b2PolygonShape.Box(size.X / 2, size.Y / 2);

    public void SetTransform1(Vector2 pos, float rot) => bodyDef.SetTransform(pos, rot);
    public Vector2 GetPosition() => bodyDef.Position;
    public float GetAngle() => bodyDef.Angle;
    public Vector2 GetLinearVelocity() => bodyDef.LinearVelocity;
    public float GetLinearSpeed() => bodyDef.LinearVelocity.Length();
    public float GetAngularVelocitys() => bodyDef.AngularVelocity;
    public float GetMass() => bodyDef.Mass;
    public float GetLinearDamping() => bodyDef.LinearDamping;
    public void SetLinearVelocity(Vector2 velocity) => bodyDef.LinearVelocity = velocity;
    public void SetAngularVelocity(float w) => bodyDef.AngularVelocity = w;
    public void ApplyForce(Vector2 force) => bodyDef.ApplyForce(force);
    public Vector2 bodyForward => bodyDef.bodyForward;

    /// <summary>The velocity that a frozen body will go on with.</summary>
    public Vector2 GetTempLinearVel() => tempLinearVelocity;

    public void ResetVelocity()
    {
        (tempLinearVelocity, tempAngularVelocitys) = (Vector2.Zero, 0);
        SetLinearVelocity(Vector2.Zero);
        SetAngularVelocity(0);
    }

    /// <summary>Holds a body in its place for a step that belongs to others, then lets it go on as before.</summary>
    public void SetSleep(bool freeze)
    {
        if (freeze)
        {
            (tempLinearVelocity, tempAngularVelocitys) = (GetLinearVelocity(), GetAngularVelocitys());
            bodyDef.Stop();
        }
        else
        {
            SetLinearVelocity(tempLinearVelocity);
            SetAngularVelocity(tempAngularVelocitys);
        }
    }

    public static void RayCast(RayCastReport report, Vector2 p1, Vector2 p2) => b2dWorld.RayCast(report, p1, p2);

    /// <summary>What a way meets first, of all that counts.</summary>
    public static RayHit? FirstOn(Vector2 from, Vector2 to, Func<RayHit, bool> counts)
    {
        RayHit? first = null;
        RayCast((in RayHit hit) =>
        {
            if (hit.Fraction >= first?.Fraction || !counts(hit)) return -1;
            first = hit;
            return hit.Fraction;
        }, from, to);
        return first;
    }

    /// <summary>How much of a way lies before the first thing that stops it: 1 when nothing does.</summary>
    public static float FreeShare(Vector2 from, Vector2 to, Func<RayHit, bool> stops) => FirstOn(from, to, stops)?.Fraction ?? 1;

    /// <summary>Whether anything with one of these tags lies between two points.</summary>
    public static bool RayCastByUserData(string[] tags, Vector2 from, Vector2 to)
    {
        var met = false;
        RayCast((in RayHit hit) =>
        {
            if (!tags.Contains(hit.Tag)) return -1;
            met = true;
            return 0;
        }, from, to);
        return met;
    }
}
