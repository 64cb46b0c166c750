namespace Tessarn.Engine.Widgets;

/// <summary>A widget that shows nothing: a place with a size, for touches and layouts.</summary>
public sealed class Area : Widget
{
    protected internal override void Build(Quads to, IPictures pictures) { }
}
