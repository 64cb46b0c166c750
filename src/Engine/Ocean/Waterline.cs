namespace Tessarn.Engine.Ocean;

/// <summary>
/// Where a hull lies in the sea. Its object stands amidships on the water line. Waves longer than a hull lift it, shorter ones
/// would uncover its keel and wash over its decks: beside it the water keeps to this line.
/// </summary>
public sealed class Waterline : Component
{
    public float Length = 19, Beam = 2;
    /// <summary>From a hull that the sea has closed over to one that floats.</summary>
    public float Afloat = 1;

    protected internal override void Wake() => Stage.Scenery.Waterlines.Add(this);
    protected internal override void Destroyed() => Stage.Scenery.Waterlines.Remove(this);
}
