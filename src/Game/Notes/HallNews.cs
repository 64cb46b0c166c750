namespace Tessarn.Game.Notes;

/// <summary>For the hall tab.</summary>
public sealed class HallNews
{
    public bool hasJoinOrLeaveLegion;
    /// <summary>The mark of the leagues is to be looked at anew.</summary>
    public bool leagueMarkHasRefresh;
}
