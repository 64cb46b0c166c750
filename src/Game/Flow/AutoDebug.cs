using Tessarn.Game.Battle.World;
using Tessarn.Game.Lobby.Chat;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;

namespace Tessarn.Game.Flow;

/// <summary>Plays by itself while nobody watches: battle after battle, or a line of chat a second.</summary>
public sealed class AutoDebug : KVSingleton<AutoDebug>
{
    const float BetweenBattles = 5, TogetherFor = 3;

    bool AutoBattle, AutoMessage, AutoClan;
    MasterControl? mc;
    int sendMsgStartIndex;

    public bool IsAutoBattle() => AutoBattle;
    public bool IsAutoMessage() => AutoMessage;
    public bool IsAutoClan() => AutoClan;

    public void SwitchAutoBattle()
    {
        AutoBattle = !AutoBattle;
        ToBattle();
    }

    public void SwitchAutoMessage()
    {
        AutoMessage = !AutoMessage;
        if (AutoMessage) Test_SendChatMsg();
    }

    public void SwitchAutoClan()
    {
        AutoClan = !AutoClan;
        if (AutoClan) CreateTeam();
    }

    /// <summary>Every return to the lobby leads to the next battle.</summary>
    public void SetMasterControl(MasterControl mcc)
    {
        mc = mcc;
        ToBattle();
    }

    public void ToBattle() { if (AutoBattle) MainMono.Instance!.DelayInvoke(ChangeToStartBattle, BetweenBattles); }

    public void ChangeToStartBattle() { if (mc?.player is { } player) RerodeviIO.JoinMatchMsg(BottomMenu.IsChangeShipSuccess, player.id); }

    /// <summary>The scoreboard shows: the battle is over.</summary>
    public void LeaveBattle() { if (AutoBattle) MainMono.Instance!.DelayInvoke(GameCore.Instance.ToRerOdevi, BetweenBattles); }

    public void Test_SendChatMsg() { if (AutoMessage) MainMono.Instance!.DelayInvoke(Test_Sends, 1, "Test Msg " + sendMsgStartIndex++); }

    public void Test_Sends(string s)
    {
        RerodeviIO.SendChatMsg(GameCore.Instance.pd!.id, s);
        Test_SendChatMsg();
    }

    /// <summary>Sets the showcased ship on fire.</summary>
    public void TestCrash() => Stage.Current.Find("ModelShip")?.Transform.Children.FirstOrDefault()?.Object.Get<ShipBurnEmitSys>()?.BurnSet(0.5f);

    /// <summary>Founds a team in the clan and leaves it again, over and over.</summary>
    public void CreateTeam()
    {
        if (!AutoClan || GameCore.Instance.pd == null) return;
        TeamBattle.Create("", () => { if (GameCore.Instance.HasInTeam()) MainMono.Instance!.DelayInvoke(LeaveTeam, TogetherFor); });
    }

    void LeaveTeam() => Stage.Current.FindAny<N_ChatPanelView>()?.GetSelfTeamBattleBorder()?.Object.Get<N_TeamBattleBox>()!.AutoLeaveTeam(CreateTeam);
}
