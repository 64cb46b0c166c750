namespace Tessarn.Game.Battle.Session;

/// <summary>
/// A battle that nobody sees, hears or steers: every member does what its interface does by itself. The game's own scene answers
/// them all; ArrowTests names what it misses.
/// </summary>
public sealed class BlankScene : IBattleView, IBattleControls, IBattleCamera, IBattleHud
{
    public static readonly BlankScene Instance = new();
}
