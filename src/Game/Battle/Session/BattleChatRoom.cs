using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Session;

/// <summary>The talk of one battle.</summary>
public sealed class BattleChatRoom(BatNet batNet, uint pid)
{
    /// <summary>Every line of the battle, the oldest first. No screen lists them.</summary>
    public readonly List<string> allChats = [];
    public readonly List<uint> leavePlayerIds = [];
    Action<uint, string>? showCurrentMsg;

    /// <summary>Lets a field send what was typed in it, when it loses the focus.</summary>
    public void InputAgent(TextInput input, Action<uint, string> showCurrentMsgCallback)
    {
        input.Limit = Rules.BattleLineLength;
        showCurrentMsg = showCurrentMsgCallback;
        input.onFocus.Add((field, hasFocus) =>
        {
            if (hasFocus) return;
            var text = TextTool.Instance.Filter(input.Value, out _).Trim();
            input.Value = "";
            if (text.Length > 0) SendMsg(text);
        });
    }

    /// <summary>Answers what sends a ready-made line; its text is a key that the receiver translates.</summary>
    public Action<string> GetSendCallback(Action<uint, string> showCurrentMsgCallback)
    {
        showCurrentMsg = showCurrentMsgCallback;
        return SendMsg;
    }

    void SendMsg(string text) => batNet.Send(new PB_TN_ChatMsg { player_id = pid, msg = text });

    public void AddChat(PB_TN_ChatMsg msg)
    {
        if (NameOf(msg.player_id) is not { } name)
        {
            Outlog.Debug("battleChatRoom addChat Exception : not found chat player the ID is " + msg.player_id);
            return;
        }
        allChats.Add($"{name} : {msg.msg}");
        showCurrentMsg?.Invoke(msg.player_id, msg.msg);
    }

    public void AddLeaveMsg(PB_TN_PlayerLeave msg)
    {
        if (NameOf(msg.player_id) is not { } name) return;
        Outlog.Debug("========================== PLAYER IS LEAVE :" + name);
        allChats.Add($"系统:{name}离开了。");
        if (!leavePlayerIds.Contains(msg.player_id)) leavePlayerIds.Add(msg.player_id);
    }

    static string? NameOf(uint player) => ReadyGameData.Instance.GetPlayerInfoById(player)?.prepare_info!.user_data.nickname;
}
