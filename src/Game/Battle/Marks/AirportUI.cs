using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Battle.Marks;

/// <summary>The sign over an airport.</summary>
public sealed class AirportUI : InWorld3D
{
    public Sprite icon = null!;

    public void SetIconColor(Color clr) => icon.Color = clr;
    public void SetUIFront(bool val) => isFront = val;
}
