namespace Tessarn.Game.Battle.Session;

/// <summary>A recorded battle, played through the same session.</summary>
public sealed class GameReplay : GameBattle
{
    public GameReplay(string data) { }
}
