using System.Globalization;
using Tessarn.Game.Lobby.Chat;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Notes;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Dialogs;

namespace Tessarn.Game.Flow;

/// <summary>What the lobby's screens ask of the account, and its teams, rooms and clan.</summary>
public sealed partial class GameCore
{
    Action<string?>? switchMenuUIEnable;
    Action<bool>? topUI;
    Action? showMatchPop;

    public void SetSwitchMenuUIListenner(Action<string?> menu, Action<bool> top, Action matchPop) =>
        (switchMenuUIEnable, topUI, showMatchPop) = (menu, top, matchPop);

    public void SetTeamId(string? id)
    {
        pd!.teamId = id;
        switchMenuUIEnable?.Invoke(id);
    }

    public void JoinTeam(string id) => SetTeamId(id);
    public void LeaveTeam(string? tid) { if (HasInTeam() && (tid == null || tid == pd!.teamId)) SetTeamId(null); }
    public bool HasInTeam() => !string.IsNullOrEmpty(pd?.teamId);
    public bool HasInTeam(string tid) => HasInTeam() && pd!.teamId == tid;
    public void StartTeamBattle(string tid) { if (HasInTeam(tid)) ReadyToBattle(); }

    public void ReadyToBattle()
    {
        TipTools.Reset();
        AudioTools.Instance.PlayOE("BattleStart");
        SetTeamId(null);
        showMatchPop?.Invoke();
    }

    public bool CheckInRoom() => pd is { deniedRoom: false, teamMode: 1, roomId.Length: > 0 };
    public bool CheckInChallenge() => pd is { deniedChallenge: false, teamMode: 2, roomId.Length: > 0 };
    public bool HasClan() => pd!.HasLegion();
    public bool ClanIsOpen() => pd!.statistic.score >= ShipOutsideDB.shipOutside!.unlockMenu[1];

    public void SocketConnected(bool b) { if (b) JoinRoom(); }

    /// <summary>Tells the push channel who is there; it has to hear it again after each connection.</summary>
    public void JoinRoom()
    {
        if (pd == null) return;
        var own = new Dictionary<string, string> { ["id"] = pd.id };
        ChatSocket.Instance.SendMsg(GameOrders.Register, own);
        if (pd.HasLegion()) ChatSocket.Instance.SendMsg(GameOrders.CheckIn, own);
        if (CheckInRoom()) News.Room.roomSocketConnect = true;
        if (CheckInChallenge()) News.Challenge.roomSocketConnect = true;
    }

    public void JoinClan() => topUI?.Invoke(false);

    public void LeaveClan()
    {
        ChatMsgData.Instance.Reset();
        ChatSocket.Instance.SendMsg(GameOrders.CheckOut, new Dictionary<string, string> { ["id"] = pd!.id });
        pd.clan = pd.clanName = "";
        pd.job = -1;
        SetTeamId(null);
        topUI?.Invoke(false);
    }

    public void BindSocial(LoginInfo info, Social social)
    {
        loginInfo = info;
        pd!.social = social;
        pd.statistic.gameCenter = 1;
        pd.accountBindingWarning = false;
        LoginInfo.Save(info);
    }

    public bool HasSocial() => pd?.social != null;
    public bool IsSelfId(string id) => id == pd!.id;

    /// <summary>The player's number as others can type it.</summary>
    public string GetPlayerTag() =>
        Math.Abs((long)int.Parse(pd!.tag.AsSpan(1), NumberStyles.HexNumber, CultureInfo.InvariantCulture)).ToString(CultureInfo.InvariantCulture);

    public void SetPrivacyPolicy(bool b) => agreement = b;

    public void SwitchPrivacyPolicy()
    {
        agreement = !agreement;
        TessarnFileMgr.Instance.SavePrivacy(agreement);
    }

    /// <summary>How many parts of a kind the player has, and out of how many while the ship still needs them.</summary>
    public string DonateShipPropInfoNew(int s_index, int p_index) => BasePanel.DonateShipPropInfoNew(s_index, p_index);
}
