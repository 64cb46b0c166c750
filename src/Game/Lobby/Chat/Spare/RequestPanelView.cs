/*
 * Narrows the message rows to requests: KindOf gives null for other kinds.
 */
namespace Tessarn.Game.Lobby.Chat.Spare;

/// <summary>The members' wishes alone.</summary>
public sealed class RequestPanelView : MessageRows
{
    protected override string? KindOf(BaseMsg msg) => msg.Kind == BaseMsgType.Request ? base.KindOf(msg) : null;
}
