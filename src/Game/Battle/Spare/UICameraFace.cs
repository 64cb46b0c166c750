using Tessarn.Game.Battle.Marks;

namespace Tessarn.Game.Battle.Spare;

/// <summary>Keeps a single widget readable, as <see cref="ShipUIMag"/> does with the plates.</summary>
public sealed class UICameraFace : Readable
{
    protected override void LateStep() { if (Facing is { } camera) Place(Transform, camera, Vector3.Distance(camera.Transform.Position, Transform.Position)); }
}
