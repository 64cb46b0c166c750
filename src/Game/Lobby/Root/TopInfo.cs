namespace Tessarn.Game.Lobby.Root;

/// <summary>What the lobby's top bar is told before it opens.</summary>
public static class TopInfo
{
    public static bool setMarkRefresh, emailMarkRefresh;
    /// <summary>Gold that the bar counts up when it opens.</summary>
    public static int goldAddByTask, goldAddByBattle;
    /// <summary>Trophies that the last battle has brought or cost.</summary>
    public static int scoreChangeByBattle;
}
