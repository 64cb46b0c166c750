namespace Tessarn.Engine.Ocean;

/// <summary>Light that lies on the water and moves with the waves: rings, routes and aims.</summary>
public sealed class SeaMark : Component
{
    public MarkShape? Shape;
    public Color Color = Color.White;

    protected internal override void Wake() => Stage.Scenery.Marks.Add(this);
    protected internal override void Destroyed() => Stage.Scenery.Marks.Remove(this);
}
