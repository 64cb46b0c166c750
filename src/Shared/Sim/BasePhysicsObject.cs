using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Shared.Sim;

/// <summary>A battle object with a body in the physics world.</summary>
public abstract class BasePhysicsObject : BaseObject
{
    public XBox2D box2d = null!;
    /// <summary>The last pose sample written.</summary>
    protected Vector4 prePos;

    public Vector2 GetPos() => box2d.GetPosition();
    /// <summary>Radians, clockwise: the sense of the presentation.</summary>
    public float GetRotation() => -box2d.GetAngle();
    public void SetSleep(bool freeze) => box2d.SetSleep(freeze);

    /// <summary>Tells the presentation where the last step led. An object that stands still tells nothing.</summary>
    public virtual void CreatePosInQueue(float dt)
    {
        if (!allowCreatePos) return;
        var samples = shipPosQueue ??= new();
        var at = GetPos();
        if (at.X == prePos.X && at.Y == prePos.Y) return;
        samples.Enqueue(prePos = new(at, GetRotation(), dt));
    }
}

public enum TargetType { TARGETTYPE_SHIP, TARGETTYPE_STRUCTURE }

/// <summary>An object that can be shot at.</summary>
public abstract class TargetableObj(TEAM_TYPE team, bool isPlayer, TargetType tarType) : BasePhysicsObject
{
    public readonly TEAM_TYPE team = team;
    public readonly TargetType tarType = tarType;
    /// <summary>The local player's own ship.</summary>
    public readonly bool isPlayer = isPlayer;
    /// <summary>Whether it may be aimed at just now.</summary>
    public bool validTarget;
}
