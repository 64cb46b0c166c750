namespace Tessarn.Shared.Sim.Spare;

/// <summary>What ships and aircraft could be asked besides.</summary>
public static class BodyQuestions
{
    extension(PhysicsShipObj ship)
    {
        public Vector3 GetGizmosForward() => new(ship.box2d.bodyForward.X, 0, ship.box2d.bodyForward.Y);
    }

    extension(PhysicsPlaneObj plane)
    {
        /// <summary>The aircraft of others may be drawn with less care.</summary>
        public bool fastmode => !plane.owner.isPlayer;
    }
}
