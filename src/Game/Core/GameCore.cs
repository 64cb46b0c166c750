using Tessarn.Game.Lobby.Server;
using Tessarn.Game.Platform;

namespace Tessarn.Game.Core;

public enum CoreState { CLOSE, INIT, BATTLE, REPLAY, MAINUI, CHECK_VERSION }

/// <summary>Where the game stands: who plays, in which battle, and every change between login, lobby and battle.</summary>
public sealed partial class GameCore : KVSingleton<GameCore>
{
    public CoreState state;
    /// <summary>The signed-in player; null before the first login and after a logout.</summary>
    public Player? pd;
    public LoginInfo? loginInfo;
}
