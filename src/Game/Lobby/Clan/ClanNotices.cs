using Tessarn.Game.Core;
using Tessarn.Game.Lobby.Server;

namespace Tessarn.Game.Lobby.Clan;

/// <summary>The clan's chat.</summary>
public sealed class ChatMsgData : KVSingleton<ChatMsgData>
{
    public void Init(Player player, bool hasClan) { }
    public void Reset() { }
}

/// <summary>What the server pushed for the clan screens.</summary>
public sealed class PushMsgData : KVSingleton<PushMsgData>
{
    public void Init() { }
    public void AddNewMsg(BatAction action) { }
}

public static class ChallengeModule
{
    /// <summary>The push channel has to hear of the player's challenge room again.</summary>
    public static bool roomSocketConnect;
}
