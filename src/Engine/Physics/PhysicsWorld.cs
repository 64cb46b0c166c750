using System.Numerics;
using nkast.Aether.Physics2D.Dynamics;
using AetherVector = nkast.Aether.Physics2D.Common.Vector2;

namespace Tessarn.Engine.Physics;

/// <summary>What a ray met: the fixture's tag and, where its body has one, the object it belongs to.</summary>
public readonly record struct RayHit(string Tag, object? Owner, Vector2 Point, Vector2 Normal, float Fraction);

/// <summary>Answers -1 to look past a fixture, 0 to stop, its fraction to clip the ray there, 1 to go on.</summary>
public delegate float RayCastReport(in RayHit hit);

/// <summary>A flat world without gravity that moves in steps of one fixed length.</summary>
public sealed class PhysicsWorld(float stepLength)
{
    internal readonly World World = new(AetherVector.Zero);
    RayCastReportFixtureDelegate? answer;
    RayCastReport? asked;

    public float StepLength => stepLength;

    public void Step()
    {
        World.Step(stepLength);
        World.ClearForces();
    }

    /// <summary>Reports fixtures in no particular order. A ray that begins inside a fixture does not meet it.</summary>
    public void RayCast(RayCastReport report, Vector2 from, Vector2 to)
    {
        if (from == to) return;
        var outer = asked;
        asked = report;
        World.RayCast(answer ??= Answer, from.ToAether(), to.ToAether());
        asked = outer;
    }

    float Answer(Fixture fixture, AetherVector point, AetherVector normal, float fraction)
        => asked!(new((string)fixture.Tag, fixture.Body.Tag, point.ToNumerics(), normal.ToNumerics(), fraction));
}

static class VectorConversions
{
    public static AetherVector ToAether(this Vector2 v) => new(v.X, v.Y);
    public static Vector2 ToNumerics(this AetherVector v) => new(v.X, v.Y);
}
