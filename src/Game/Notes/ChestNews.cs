namespace Tessarn.Game.Notes;

/// <summary>For the window that reveals a chest.</summary>
public sealed class ChestNews
{
    /// <summary>A chest is being opened or revealed: no battle starts meanwhile.</summary>
    public bool isOpen;
    public List<OpenInfo> openInfos = [];
    /// <summary>Things not yet revealed.</summary>
    public int count;
    /// <summary>Gold in place of parts that nobody needs any more.</summary>
    public int outGold;
}
