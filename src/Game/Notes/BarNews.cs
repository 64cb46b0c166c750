namespace Tessarn.Game.Notes;

/// <summary>For the top bar and the tab bar.</summary>
public sealed class BarNews
{
    /// <summary>Gold that the bar counts up when it opens.</summary>
    public int goldAddByTask, goldAddByBattle;
    /// <summary>Trophies that the last battle has brought or cost.</summary>
    public int scoreChangeByBattle;
    /// <summary>A mark is to be looked at anew.</summary>
    public bool setMarkRefresh, emailMarkRefresh;
    /// <summary>The clan wrote while its tab was closed.</summary>
    public bool hasNewMsg;
}
