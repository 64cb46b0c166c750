namespace Tessarn.Game.Notes;

/// <summary>For the ship tab and its dock.</summary>
public sealed class ShipNews
{
    /// <summary>The menu with which the tab opens; −1 for none in particular.</summary>
    public int hasMenuOrder = -1;
    /// <summary>The fleet has changed: its marks and the dock are to be drawn anew.</summary>
    public bool propHasChange;
    /// <summary>A ship was just built or upgraded: the dock shows that first, and the next change doesn't draw it anew.</summary>
    public bool isBuildOrUpdate;
}
