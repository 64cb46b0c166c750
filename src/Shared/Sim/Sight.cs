namespace Tessarn.Shared.Sim;

/// <summary>Who knows where another ship is. The small map, the scene and the robots all go by it.</summary>
public static class Sight
{
    static readonly string[] land = [XBox2D.NORMAL_WALL_DEF];

    extension(PhysicsShipObj ship)
    {
        /// <summary>Whether it sees another ship, or hears it under water. High land hides both.</summary>
        public bool Notices(PhysicsShipObj other)
        {
            var isNear = other.IsSubmerged ? ship.Hears(other) : Vector2.Distance(ship.GetPos(), other.GetPos()) < GameConfig.LockDis;
            return isNear && !XBox2D.RayCastByUserData(land, ship.GetPos(), other.GetPos());
        }

        /// <summary>Whether its sonar reaches another ship.</summary>
        public bool Hears(PhysicsShipObj other) => Vector2.Distance(ship.GetPos(), other.GetPos()) < GameConfig.SubVisiableDis * ship.property.basePro.sonar;
    }
}
