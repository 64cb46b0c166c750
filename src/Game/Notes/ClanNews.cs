namespace Tessarn.Game.Notes;

/// <summary>For the clan tab and its chat.</summary>
public sealed class ClanNews
{
    public int myClanScore;
    /// <summary>Members who are here.</summary>
    public string onlineMemNum = "0";
}
