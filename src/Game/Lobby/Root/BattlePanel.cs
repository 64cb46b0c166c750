namespace Tessarn.Game.Lobby.Root;

/// <summary>What the home tab is told before it opens.</summary>
public static class BattlePanel
{
    /// <summary>The chest slot that the last battle filled; −1 for none.</summary>
    public static int GCAnimationIndex = -1;
    /// <summary>The player has just signed in: the notices of the day are due.</summary>
    public static bool isLogin;
}
