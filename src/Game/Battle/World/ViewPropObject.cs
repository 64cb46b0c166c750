using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.World;

/// <summary>Something that floats on the sea to be picked up.</summary>
public sealed class ViewPropObject : BaseObject
{
    const float Height = 2;

    public readonly SceneObject? propTrans;

    public ViewPropObject(PB_TN_SC_PropInfo pi)
    {
        id = pi.id;
        propTrans = PrefabManager.instance?.Create("Armor", new(pi.x, Height, pi.y), Quaternion.Identity);
        // The last one shrank on its way to a ship.
        if (propTrans != null) propTrans.Transform.LocalScale = Vector3.One;
    }
}
