using System.Numerics;

namespace Tessarn.Engine.Ocean;

/// <summary>Land that stands in the sea, with its middle where the object is. It is drawn where it first showed: it can't move.</summary>
public sealed class Island : Component
{
    public Terrain? Terrain;
    /// <summary>Ice instead of rock and grass.</summary>
    public bool IsFrozen;
    /// <summary>Trees, each with its foot, its height as the fourth value, and its kind in the <see cref="TreeBook"/>.</summary>
    public (Vector4 Place, int Kind)[] Trees = [];

    /// <summary>At a place of the world.</summary>
    public float HeightAt(float x, float z)
    {
        var middle = Transform.Position;
        return Terrain?.HeightAt(x - middle.X, z - middle.Z) ?? Terrain.Deep;
    }

    protected internal override void Wake() => Stage.Scenery.Islands.Add(this);
    protected internal override void Destroyed() => Stage.Scenery.Islands.Remove(this);
}
