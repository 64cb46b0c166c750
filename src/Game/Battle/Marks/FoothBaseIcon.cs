using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Battle.Marks;

/// <summary>The parts of a point's mark at the edge of the screen.</summary>
public sealed class FoothBaseIcon : Component
{
    public Sprite fill = null!;
    public Transform foothArrow = null!;
    public Sprite foothDir = null!;
    public Label foothHint = null!;
    public Sprite foothIcon = null!;
}

/// <summary>The ring on the sea around a point, with the light over it where there is one, in its owner's colour.</summary>
public sealed class FoothView : Component
{
    public SeaMark? ring;

    protected override void Wake()
    {
        ring ??= Object.GetBelow<SeaMark>();
        if (ring != null) ring.Shape ??= MarkShape.Ring(GameConfig.baseFoothRadius, 0.8f);
    }

    public void SetColor(Color color)
    {
        if (ring != null) ring.Color = color;
        if (Object.Get<Beacon>() is { } light) light.Color = color;
    }
}
