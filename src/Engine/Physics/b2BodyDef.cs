using System.Numerics;
using nkast.Aether.Physics2D.Collision.Shapes;
using nkast.Aether.Physics2D.Dynamics;

namespace Tessarn.Engine.Physics;

/// <summary>One body of a world.</summary>
public sealed class b2BodyDef
{
    readonly Body body;
    readonly PhysicsWorld world;

    /// <param name="owner">The object that ray casts find behind this body.</param>
    public b2BodyDef(PhysicsWorld world, bool isDynamic, object? owner)
    {
        this.world = world;
        body = world.World.CreateBody(bodyType: isDynamic ? BodyType.Dynamic : BodyType.Static);
        // A resting body would fall asleep at its own moment on each machine.
        body.SleepingAllowed = false;
        body.Tag = owner;
    }

    public bool active { get => body.Enabled; set => body.Enabled = value; }
    public Vector2 Position => body.Position.ToNumerics();
    public float Angle => body.Rotation;
    public float Mass => body.Mass;
    public Vector2 LinearVelocity { get => body.LinearVelocity.ToNumerics(); set => body.LinearVelocity = value.ToAether(); }
    public float AngularVelocity { get => body.AngularVelocity; set => body.AngularVelocity = value; }

    public float LinearDamping { get; set { field = value; body.LinearDamping = Implicit(value); } }
    public float AngularDamping { get; set { field = value; body.AngularDamping = Implicit(value); } }

    /// <summary>
    /// The library takes a share of the speed before a push, which leaves a driven body 10 % short of push ÷ damping.
    /// This share makes its result v ÷ (1 + dt × damping).
    /// </summary>
    float Implicit(float damping) => damping / (1 + world.StepLength * damping);

    public void SetTransform(Vector2 position, float angle) => body.SetTransform(position.ToAether(), angle);

    public void CreateFixture(b2PolygonShape shape, string tag, bool isSensor = false, float restitution = 0)
    {
        foreach (var piece in shape.Pieces) Add(piece, tag, isSensor, restitution);
    }

    public void CreateCircle(float radius, string tag) => Add(new CircleShape(radius, b2PolygonShape.Density), tag);

    void Add(Shape shape, string tag, bool isSensor = false, float restitution = 0)
    {
        var fixture = body.CreateFixture(shape);
        (fixture.Tag, fixture.IsSensor, fixture.Restitution) = (tag, isSensor, restitution);
    }

    public void ApplyForce(Vector2 force) => body.ApplyForce(force.ToAether());

    /// <summary>Takes all motion out of the body, forces included.</summary>
    public void Stop() => body.ResetDynamics();

    /// <summary>The direction of the body's own +y.</summary>
    public Vector2 bodyForward
    {
        get
        {
            var (sin, cos) = MathF.SinCos(body.Rotation);
            return new(-sin, cos);
        }
    }

    public void Remove() => world.World.Remove(body);
}
