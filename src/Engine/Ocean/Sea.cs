using System.Numerics;

namespace Tessarn.Engine.Ocean;

/// <summary>The sea and the sky over it. Turning its object turns sky, sun and light, not the waves.</summary>
public sealed class Sea : Component
{
    Waves? waves;

    /// <summary>The name of a weather.</summary>
    public string Look = "midday";
    /// <summary>What the eye rests on: there shadows are sharp.</summary>
    public Transform? Focus;
    public float FocusReach = 17;

    public Weather Weather => Weather.All.GetValueOrDefault(Look) ?? Weather.All["midday"];

    /// <summary>The waves of this moment. Only who looks at them pays for them.</summary>
    public Waves Waves
    {
        get
        {
            var cells = Stage.Scenery.Budget.WaveCells;
            if (waves?.Weather != Weather || waves.Swell.Cells != cells) waves = new(Weather, cells);
            waves.Update(Clock.Time);
            return waves;
        }
    }

    /// <summary>Of the drawn waves; level while nobody sees them.</summary>
    public float HeightAt(Vector3 point) => Stage.Scenery.IsSeen ? Waves.HeightAt(point.X, point.Z) : 0;

    protected internal override void Shown() => Stage.Scenery.Sea = this;
    protected internal override void Hidden() { if (Stage.Scenery.Sea == this) Stage.Scenery.Sea = null; }
    protected internal override void Destroyed() => Hidden();
}
