namespace Tessarn.Engine.Graphics;

/// <summary>Something that puts pictures into the air, told anew for each frame.</summary>
public abstract class BillowSource : Component
{
    public abstract void Fill(BillowList list);

    protected internal override void Wake() => Stage.Scenery.Billows.Add(this);
    protected internal override void Destroyed() => Stage.Scenery.Billows.Remove(this);
}
