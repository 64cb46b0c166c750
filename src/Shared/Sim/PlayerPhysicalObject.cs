using Tessarn.Shared.Protocol;

namespace Tessarn.Shared.Sim;

/// <summary>How a ship answers engine and rudder.</summary>
public sealed class PlayerPhysicalObject(float acceleration)
{
    public const int MAX_RHO_CMD = MoveCommand.MAX_RHO_CMD, MAX_THETA_CMD = 360;
    /// <summary>The greatest turn rate for each unit of top speed.</summary>
    public const float ANG_VEL_RATIO = 0.05f;
    /// <summary>Of the thrust, how much a ship loses in its tightest turn.</summary>
    const float TurnLoss = 0.2f;

    /// <summary>The last turn rate that the rudder asked for.</summary>
    public float angularVelocity { get; private set; }

    public float GetLineAccFactor(float crewAddSpeed, float captainAddtion)
        => acceleration + acceleration * 0.25f * crewAddSpeed * captainAddtion * GameConfig.CREW_ADD_FACTOR;

    public static float cmd2Rho(int cmd) => (float)cmd / MAX_RHO_CMD;
    public static float cmd2Theta(int cmd) => (float)cmd / MAX_THETA_CMD * MathF.PI * 2;

    /// <summary>a - b the short way round.</summary>
    public static float radianSubtract(float a, float b)
    {
        var (a1, b1) = (Positive(a), Positive(b));
        var (a2, b2) = (Half(a1), Half(b1));
        return MathF.Abs(a1 - b1) <= MathF.Abs(a2 - b2) ? a1 - b1 : a2 - b2;

        static float Positive(float x)
        {
            var rest = x - (int)(x / MathF.Tau) * MathF.Tau;
            return rest < 0 ? rest + MathF.Tau : rest;
        }

        static float Half(float x) => x > MathF.PI ? x - MathF.Tau : x;
    }

    /// <summary>The turn rate of a helmsman who comes to a heading within about a second and never swings past it.</summary>
    public static float getSmoothAngVel(float from, float to, float curVel, float dt)
    {
        var distance = radianSubtract(from, to);
        var x = 2 * dt;
        return (curVel - x * (2 * distance + curVel)) / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    }

    /// <summary>Steers for a heading: theta counts degrees from the right of the aim.</summary>
    public void ApplyCmd(int rho, int theta, float viewAng, float dt, XBox2D body, float crewAddSpeed, float captainAddtion)
    {
        var push = cmd2Rho(rho) * GetLineAccFactor(crewAddSpeed, captainAddtion);
        if (push == 0) return;
        var heading = MathSP.ClampRadian(cmd2Theta(theta - MAX_THETA_CMD / 4) + viewAng);
        var fastest = GetMaxAngular(body, crewAddSpeed, captainAddtion);
        Drive(body, push, Math.Clamp(getSmoothAngVel(body.GetAngle(), heading, body.GetAngularVelocitys(), dt), -fastest, fastest), fastest);
    }

    /// <summary>Steers by gear and rudder. In neutral a ship does not answer the rudder either.</summary>
    public void ApplyCmd1(int forward, int turn, float dt, XBox2D body, float crewAddSpeed, float captainAddtion)
    {
        var push = cmd2Rho(forward) * GetLineAccFactor(crewAddSpeed, captainAddtion);
        if (push == 0) return;
        var rudder = cmd2Rho(-turn);
        var fastest = GetMaxAngular(body, crewAddSpeed, captainAddtion);
        var limit = MathF.Abs(rudder) * fastest;
        angularVelocity = Math.Clamp(getSmoothAngVel(0, rudder * MathF.PI * 0.5f, body.GetAngularVelocitys(), dt), -limit, limit);
        Drive(body, push, angularVelocity, fastest);
    }

    /// <summary>The speed at which the water holds the full thrust.</summary>
    public float GetMaxSpeed(XBox2D body, float crewAddSpeed, float captainAddtion) => GetLineAccFactor(crewAddSpeed, captainAddtion) / body.GetLinearDamping();

    public float GetMaxAngular(XBox2D body, float crewAddSpeed, float captainAddtion) => GetMaxSpeed(body, crewAddSpeed, captainAddtion) * ANG_VEL_RATIO;

    static void Drive(XBox2D body, float push, float turnRate, float fastest)
    {
        body.SetAngularVelocity(turnRate);
        var turning = fastest > 0 ? MathF.Abs(turnRate / fastest) : 0;
        body.ApplyForce(body.bodyForward * (push * body.GetMass()) * (1 - TurnLoss * turning));
    }
}
