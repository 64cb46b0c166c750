using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Tables;

namespace Tessarn.Shared.Sim;

/// <summary>What mounts fire, and how it flies: the servers decide by it, and the game draws it.</summary>
public static class Mounts
{
    /// <summary>What a mount of the ship table fires, as both ends of a battle call it.</summary>
    public static GUN_TYPE GetGunType(this CannonProperty gun) => gun.type switch
    {
        ShipDB.GUN_SUB => GUN_TYPE.GUN_SUB_GUN,
        ShipDB.GUN_TORPEDO => GUN_TYPE.GUN_TORPEDO,
        ShipDB.GUN_PLANE => GUN_TYPE.GUN_PLANE,
        _ => GUN_TYPE.GUN_HE_CANNON,
    };

    /// <summary>No button fires these, and no captain orders them.</summary>
    public static bool FiresByItself(this CannonProperty gun) => gun.type is ShipDB.GUN_ANTIAIR or ShipDB.GUN_ANTISUBMARINE;

    extension(GUN_TYPE type)
    {
        /// <summary>Torpedoes and aircraft leave along the view, and the servers tell of them. All other weapons throw shells at the aim.</summary>
        public bool IsLaunched => type is GUN_TYPE.GUN_TORPEDO or GUN_TYPE.GUN_PLANE;
    }

    /// <summary>
    /// Small shells fly low: land, ships and buildings stop them, and they burst in what they have met. Only the ship that fires is never
    /// in their way.
    /// </summary>
    /// <returns>How far such a shell gets.</returns>
    public static float FlyLow(this PhysicsShipObj by, Vector2 from, Vector2 way, float distance, out PhysicsShipObj? struck)
    {
        var first = XBox2D.FirstOn(from, from + way * distance, hit =>
            hit.Tag is not (XBox2D.LOW_WALL_DEF or XBox2D.AIR_WALL_DEF or XBox2D.TORPEDO_DEF)
            && (hit.Owner is not PhysicsShipObj ship || ship != by && !ship.IsDead() && !ship.IsSubmerged));
        struck = first?.Owner as PhysicsShipObj;
        return first is { } met ? distance * met.Fraction + 0.1f : distance;
    }

    /// <summary>So many frames after its salvo a shell counts. Each barrel has its own moment.</summary>
    public static int FramesToLand(this PhysicsShipObj by, int barrel, float distance) =>
        (int)MathF.Ceiling((SelfWorld.SalvoStagger * barrel + distance / by.property.bulletSpeedX) * GameConfig.PHYSIC_FRAME);
}
