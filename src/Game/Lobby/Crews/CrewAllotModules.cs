namespace Tessarn.Game.Lobby.Crews;

public static class CrewAllotModules
{
    /// <summary>Colours of a crew's bonuses: against attacks, for defence, for the ship itself.</summary>
    public static readonly Color[] CREW_COLOR = [new(0.5f, 0.5f, 0.5f), Color.White, new(0.10588235f, 0.5176471f, 0.7647059f)];
}
