namespace Tessarn.Game.Lobby.Shell;

public static class HallPanel
{
    /// <summary>The mark of the leagues is to be looked at anew.</summary>
    public static bool leagueMarkHasRefresh;
}
