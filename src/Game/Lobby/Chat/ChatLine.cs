using System.Text.Json;

namespace Tessarn.Game.Lobby.Chat;

/// <summary>How a line of the clan's stream is written.</summary>
public static class ChatLine
{
    /// <summary>A line that doesn't fit is passed over: the others still count.</summary>
    public static BaseMsg? Read(string text)
    {
        try
        {
            var line = JSON.Load(text);
            switch ((BaseMsgType)(line["msgType"]?.Make<int>() ?? -1))
            {
                case BaseMsgType.Chat: return line.Make<ChatMsg>();
                case BaseMsgType.Join or BaseMsgType.Leave or BaseMsgType.Kick or BaseMsgType.Clear:
                case BaseMsgType.Promote or BaseMsgType.Demote or BaseMsgType.Leader or BaseMsgType.ReName:
                    return line.Make<SysMsg>();
                case BaseMsgType.Request or BaseMsgType.Trade: return line.Make<RequestMsg>();
                case BaseMsgType.AskClan or BaseMsgType.AskChallenge or BaseMsgType.Challenge or BaseMsgType.PlayerRename:
                    return line.Make<AskLegionMsg>();
                case BaseMsgType.BattleResult: return line.Make<BattleResultMsg>();
                case BaseMsgType.TeamBattle:
                    var team = line.Make<TeamBattleMsg>();
                    if (team.status == (int)TeamBattleStatus.CREATE) team.Init();
                    return team;
                default: return null;
            }
        }
        catch (JsonException fault)
        {
            Outlog.Warn("A line of the chat can't be read: " + fault.Message);
            return null;
        }
    }
}
