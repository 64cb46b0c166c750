using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Shared.Sim;

/// <summary>A torpedo. It runs where it points until the server tells its end.</summary>
public sealed class PhysicsTorpedoObj : BasePhysicsObject
{
    public static readonly Vector2 size = new(0.135f, 3);

    public readonly uint firePlayerId;
    public readonly TEAM_TYPE fireTeamId;
    readonly float acc;

    public PhysicsTorpedoObj(uint id, Vector2 pos, Vector2 vel, float ang, PhysicsShipObj firedBy)
    {
        this.id = id;
        (firePlayerId, fireTeamId, acc) = (firedBy.id, firedBy.team, firedBy.property.torpedo_acc);
        allowCreatePos = true;
        box2d = new(size, pos, vel, ang, this);
    }

    public void Update() => box2d.ApplyForce(box2d.bodyForward * (box2d.GetMass() * acc));
}
