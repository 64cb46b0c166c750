namespace Tessarn.Engine.Widgets;

/// <summary>The canvas of a scene's interface: its children are measured in units, of which 1080 make two units of the world.</summary>
public sealed class UiRoot : Component
{
    public const float UnitInWorld = 2f / 1080;

    protected internal override void Wake() => Transform.LocalScale = new(UnitInWorld);
}
