namespace Tessarn.Game.Notes;

/// <summary>For the clan tab and its chat.</summary>
public sealed class ClanNews
{
    public bool isGuideShow;
    public int myClanScore;
    /// <summary>Members who are here.</summary>
    public string onlineMemNum = "0";
    /// <summary>No team can be gathered now.</summary>
    public bool TeamBattleLock;
}
