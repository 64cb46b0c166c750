namespace Tessarn.Game.Notes;

/// <summary>For the home tab.</summary>
public sealed class HomeNews
{
    /// <summary>The player has just signed in: the notices of the day are due.</summary>
    public bool isLogin;
    /// <summary>The lobby has just opened: the tab tells one after the other what has happened.</summary>
    public bool isFirstLoad;
    /// <summary>The list of recorded battles was left to watch one.</summary>
    public bool continueShowRecord;
    /// <summary>The chest slot that the last battle filled; −1 for none.</summary>
    public int GCAnimationIndex = -1;
}
