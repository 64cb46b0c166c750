namespace Tessarn.Game.Lobby.Root;

public static class HallPanel
{
    /// <summary>The mark of the leagues is to be looked at anew.</summary>
    public static bool leagueMarkHasRefresh;
}
