namespace Tessarn.Game.Notes;

/// <summary>For the crew screen.</summary>
public sealed class CrewNews
{
    /// <summary>The page with which it opens; −1 for none in particular.</summary>
    public int hasOrder = -1;
}
