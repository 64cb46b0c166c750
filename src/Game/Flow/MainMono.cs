using System.Globalization;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Flow;

/// <summary>The one object that outlives every scene: it drives the game's state and keeps its delayed calls.</summary>
public sealed class MainMono : Component
{
    public static MainMono? Instance;

    bool fillsScreen;

    protected override bool StepsFirst => true;

    protected override void Start()
    {
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.DefaultThreadCurrentUICulture =
            CultureInfo.CurrentCulture = CultureInfo.CurrentUICulture = CultureInfo.GetCultureInfo("en-US");
        Object.KeepAcrossScenes();
        Instance = this;
        GameConfig.Init(LaunchSettings.Current.mode, GameConfig.MAIN_VERSION);
        GameConfig.REAL_FRAME = TessarnFileMgr.Instance.LoadRealFPS();
        Stage.Platform.FrameRate = GameConfig.REAL_FRAME;
        Stage.Platform.FillsScreen = fillsScreen = TessarnFileMgr.Instance.LoadFullScreen();
        Stage.Platform.StaysAwake = true;
        BugReport.Instance.Init();
        ReportFile.Instance.Init();
        GameCore.Instance.Init();
        HttpConnection.Instance.Init();
        Stage.SceneChanged += AtlasMgr.Instance.ClearAtlas;
    }

    protected override void Step()
    {
        if (fillsScreen != Stage.Platform.FillsScreen) TessarnFileMgr.Instance.SaveFullScreen(fillsScreen = Stage.Platform.FillsScreen);
        try
        {
            GameCore.Instance.Update();
            HttpConnection.Instance.Update();
        }
        catch (Exception fault) { GameCore.Instance.ShowFault(fault); }
    }

    protected override void FixedStep() => GameCore.Instance.FixedUpdate();

    protected override void Paused(bool paused)
    {
        Stage.Platform.StaysAwake = !paused;
        GameCore.Instance.OnPuase(paused);
    }

    protected override void Quitting()
    {
        ChatSocket.Instance.Close();
        if (GameCore.Instance.pd is { } player) TalkingDataReport.Instance.PlayerOfflineRecord(player);
        AgoraSystem.Instance.LeaveChannel();
        AntiAddiction.Instance.Quit();
    }

    /// <summary>The entry scene plays again and finds the game running.</summary>
    public void Restart()
    {
        GameCore.Instance.InitLanguage();
        GameCore.Instance.ToStart();
    }

    /// <summary>Calls the action once, later. It outlives the scene and the caller, so it must bear that both are gone.</summary>
    public void DelayInvoke(Action cb, float time) => After(time, cb);
    public void DelayInvoke(Action<string> cb, float time, string arg) => After(time, () => cb(arg));
}
