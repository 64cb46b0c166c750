namespace Tessarn.Game.Notes;

/// <summary>
/// What a chest held, beside what the player had before.
/// The account hands it out when it takes the chest in, and the reveal shows it.
/// </summary>
public sealed class ChestHaul
{
    public List<OpenInfo> openInfos = [];
    /// <summary>Things not yet revealed.</summary>
    public int count;
    /// <summary>Gold in place of parts that nobody needs any more.</summary>
    public int outGold;
}
