namespace Tessarn.Game.Lobby.Chat;

/// <summary>The clan's chat.</summary>
public sealed class ChatMsgData : KVSingleton<ChatMsgData>
{
    public void Init(Player player, bool hasClan) { }
    public void Reset() { }
}

public static class ChallengeModule
{
    /// <summary>The push channel has to hear of the player's challenge room again.</summary>
    public static bool roomSocketConnect;
    /// <summary>The player's challenge room, or the list of them, has news.</summary>
    public static bool hasNewNotice, listRoomsRefresh;
}
