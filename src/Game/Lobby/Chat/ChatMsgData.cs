namespace Tessarn.Game.Lobby.Chat;

/// <summary>The clan's chat.</summary>
public sealed class ChatMsgData : KVSingleton<ChatMsgData>
{
    public void Init(Player player, bool hasClan) { }
    public void Reset() { }
}
