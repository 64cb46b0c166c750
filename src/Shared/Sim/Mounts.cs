using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Tables;

namespace Tessarn.Shared.Sim;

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
}
