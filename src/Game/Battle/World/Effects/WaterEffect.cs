namespace Tessarn.Game.Battle.World.Effects;

/// <summary>Starts a ship's wake a moment after the ship has come, and ends it at once when it goes.</summary>
public sealed class WaterEffect : Component
{
    const float Delay = 0.33f;
    Wash? wash;

    protected override void Shown()
    {
        wash ??= Object.Get<Wash>();
        if (wash == null) return;
        wash.Enabled = false;
        After(Delay, () => wash.Enabled = true);
    }
}
