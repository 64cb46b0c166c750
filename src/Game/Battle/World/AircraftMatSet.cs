namespace Tessarn.Game.Battle.World;

/// <summary>The aim fan's colours: whether an enemy lies in its lane, and whether a shot would reach.</summary>
public sealed class AircraftMatSet : Component
{
    public SeaMark? render;
    public bool isFire, isNear;
    public Color aimLight = new(1, 1, 0.33333334f), baseColor = new(0, 1, 0.33333334f);

    protected override void Wake() => render ??= Object.Get<SeaMark>();

    public void SetAimRender(bool fire, bool near) => (isFire, isNear) = (fire, near);

    public void SetRender(bool targeted)
    {
        if (render == null) return;
        render.Color = (isFire && !isNear ? aimLight : baseColor).Fade(targeted || isFire ? 0.9f : 0.5f);
    }
}
