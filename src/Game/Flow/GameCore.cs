using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Flow;

public enum CoreState { CLOSE, INIT, BATTLE, REPLAY, MAINUI, CHECK_VERSION }

/// <summary>Where the game stands: who plays, in which battle, and every change between login, lobby and battle.</summary>
public sealed partial class GameCore : KVSingleton<GameCore>
{
    /// <summary>A battle speaks for itself. What is set here holds while there is none.</summary>
    public CoreState state
    {
        get => battle switch { null => field, GameReplay => CoreState.REPLAY, _ => CoreState.BATTLE };
        set;
    }

    /// <summary>The signed-in player; null before the first login and after a logout.</summary>
    public Player? pd;
    public LoginInfo? loginInfo;
    /// <summary>The running battle or replay.</summary>
    public GameBattle? battle { get; private set; }

    /// <summary>Counts the starts of the login road: whatever was begun before the last one is void.</summary>
    public int Run { get; private set; }

    /// <summary>Fights the battle on the server that the match has named. A second call for it changes nothing.</summary>
    public void ToBattle()
    {
        if (state == CoreState.BATTLE) return;
        battle = new GameBattle(pd!.id);
    }

    public void ToReplay(string data)
    {
        ResetGameBattle();
        var replay = new GameReplay(data);
        battle = replay;
        LoadScene.OpenForReplay(replay.InitReplay);
    }

    /// <summary>Into a battle's scene, by way of the loading scene where that shows.</summary>
    public void EnterBattle(string scene)
    {
        if (Stage.Current.FindAny<LoadScene>() is { } loading) loading.ContinueTo(scene);
        else
        {
            ScreenShoot();
            Stage.Current.LoadScene(scene);
        }
    }

    /// <summary>Back to the lobby.</summary>
    public void ToRerOdevi()
    {
        Btn.globalSwitch = true;
        TipTools.CloseMaskLoading();
        HttpConnection.Instance.Init();
        DisBatResouce();
        LoadScene.OpenForLobby();
    }

    /// <summary>Begins again at the entry scene; player, settings and tables stay until the next login.</summary>
    public void ReStart()
    {
        Run++;
        AntiAddiction.Instance.End();
        TipTools.Reset();
        HttpConnection.Instance.Init();
        DisBatResouce();
        Stage.Current.LoadScene("NewLogin");
    }

    /// <summary>The scene that is open still plays this frame to its end: the player goes when it does.</summary>
    public void Logout()
    {
        Stage.Current.Present += Leave;

        void Leave()
        {
            Stage.Current.Present -= Leave;
            loginInfo!.logout = true;
            LoginInfo.Save(loginInfo);
            pd = null;
            ChangeAccount();
        }
    }

    /// <summary>
    /// Signs in anew as the saved record says, out of a battle too. The legion must not see the last player online, nor an answer find the
    /// next one.
    /// </summary>
    public void ChangeAccount()
    {
        TipTools.Reset();
        DisBatResouce();
        HttpConnection.Instance.Init();
        ChatSocket.Instance.Close();
        ToStart();
    }

    public void ResetGameBattle()
    {
        battle?.Dispose();
        battle = null;
    }

    /// <summary>Leaves the battle, with all that belongs to it.</summary>
    public void DisBatResouce()
    {
        ResetGameBattle();
        state = CoreState.MAINUI;
        AgoraSystem.Instance.LeaveBattle();
        AudioTools.Instance.StopBGM();
        AudioTools.Instance.Clear();
        PrefabManager.instance.OrNull()?.Dis();
    }

    /// <summary>The player was last seen at another device: a battle that runs is fought there.</summary>
    public bool isElsewhere;

    /// <summary>Says why the game begins again. Lobby and battle tell of another device in the same words.</summary>
    public void ConnectError(string tip)
    {
        isElsewhere = tip == FontDB.KICK_OFFLINE;
        TipTools.Tell(FontDB.WARNING_TITLE, tip, ReStart);
    }

    /// <summary>The game can't go on from here: the player is led back to the entry scene.</summary>
    public void ShowFault(Exception fault)
    {
        // The same fault may come in each frame until the player answers.
        if (TipTools.HasEnded) return;
        Outlog.Error("[MainMono] exception:" + fault.Message);
        Outlog.Error(fault.StackTrace ?? "");
        GameStatistics.LogException(fault);
        TipTools.Tell(FontDB.WARNING_TITLE, GameConfig.DEBUG ? fault.Message : FontDB.DATA_ERR, ReStart, singleMode: true);
    }

    public void Update()
    {
        RegionServerTestMgr.Instance.Update();
        battle?.Update();
    }

    public void FixedUpdate()
    {
        battle?.FixedUpdate();
        // A recording may run faster than the day.
        AntiAddiction.Instance.Update(Clock.FixedDelta / Stage.Current.Clock.Scale);
        NotificationSystem.Instance.Update(Clock.FixedDelta);
    }

    public void OnPuase(bool b)
    {
        if (b)
        {
            NotificationSystem.Instance.SendNotifications();
            AntiAddiction.Instance.Offline();
            if (pd != null) TalkingDataReport.Instance.PlayerOfflineRecord(pd);
            AgoraSystem.Instance.PauseAgora();
        }
        else
        {
            NotificationSystem.Instance.ClearAllNotifications();
            AntiAddiction.Instance.Online();
            AgoraSystem.Instance.ResumeAgora();
        }
    }

    public GameBattle? GetGameBattle() => battle;

    /// <summary>The battle's scene stands.</summary>
    public void StartBattle(IBattleControls pc, IBattleHud batUI, IBattleCamera camFllow, Func<RemoteWorld, IBattleView> newView) =>
        battle?.StartGame(pc, batUI, camFllow, newView);

    public void SendChatByCustom(TextInput input, Action<uint, string> show) => battle?.battleChatRoom?.InputAgent(input, show);
    public Action<string>? GetSendChatBySys(Action<uint, string> show) => battle?.battleChatRoom?.GetSendCallback(show);
    public List<uint>? GetBattleLeavePlayerIds() => battle?.battleChatRoom?.leavePlayerIds;

    /// <summary>The last picture of a scene, for the next one to show while it builds.</summary>
    public RenderTarget? ScreenShootTexture { get; private set; }

    public void ScreenShoot()
    {
        DestoryShoot();
        ScreenShootTexture = Stage.Current.Platform.Capture();
    }

    public RenderTarget? GetScreenShoot() => ScreenShootTexture;

    public void DestoryShoot()
    {
        ScreenShootTexture?.Release();
        ScreenShootTexture = null;
    }
}
