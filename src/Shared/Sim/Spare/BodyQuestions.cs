using Tessarn.Shared.Tables;

namespace Tessarn.Shared.Sim.Spare;

/// <summary>What ships and aircraft could be asked besides.</summary>
public static class BodyQuestions
{
    extension(PhysicsShipObj ship)
    {
        public Vector3 GetGizmosForward() => new(ship.box2d.bodyForward.X, 0, ship.box2d.bodyForward.Y);
    }

    extension(ShipProperty ship)
    {
        /// <summary>The reload time of what the ship launches, be it torpedoes or aircraft.</summary>
        public float torpedoCollDown => ship.cannons.Find(static gun => gun.type is ShipDB.GUN_TORPEDO or ShipDB.GUN_PLANE)?.coolDown ?? 0;
    }

    extension(PhysicsPlaneObj plane)
    {
        /// <summary>The aircraft of others may be drawn with less care.</summary>
        public bool fastmode => !plane.owner.isPlayer;
    }
}
