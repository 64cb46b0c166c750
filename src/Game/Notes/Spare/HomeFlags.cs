namespace Tessarn.Game.Notes.Spare;

/// <summary>By these the home tab and the top bar were told what they see by themselves now.</summary>
public sealed class HomeFlags
{
    /// <summary>A popup that greets the player is open.</summary>
    public bool nameGuide, loginTP, warnBinding, hasFestival, hasLevelTips, recieveTrade, recieveDonate, review, showSign;
    /// <summary>A mark is to be counted anew.</summary>
    public bool achMarkRefresh, taskMarkRefresh, signMarkRefresh, passMarkRefresh, arenaMarkRefresh;
    /// <summary>The diamonds changed elsewhere.</summary>
    public bool gemSpecialRefresh;
}
