using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Match;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Dialogs;

namespace Tessarn.Game.Flow;

/// <summary>
/// The loading scene between login, lobby and replays, which has a door for each. Beyond it lies the lobby, or the battle that is found on
/// the way.
/// </summary>
public sealed class LoadScene : Component, IKeyTarget
{
    /// <summary>Runs once when the scene starts.</summary>
    static Action? actionBefore;
    static string forwardSceneName = "NewLogin";
    /// <summary>It is decided where the way leads.</summary>
    static bool canForward;
    /// <summary>The scene stays long enough for its tip to be read: before a login or a recording, but not on the way back to the lobby.</summary>
    public static bool TakesItsTime { get; private set; } = true;
    /// <summary>All is ready for the lobby. From each login until then it is not.</summary>
    public static bool IsSignedIn { get; private set; }

    /// <summary>How much of the bar is full before the next scene is asked for, and how much fills in a second.</summary>
    const float Waiting = 0.3f, Pace = 0.3f;
    const int ShortestStay = 5;

    public Picture textureBg = null!, titleBg = null!;
    public Label labelTips = null!, version = null!, gameTip = null!;
    public ProgressBar progressLoad = null!;
    public SceneObject sloganObject = null!;

    SceneLoad? load;
    bool isOnMatch, isStop;
    long startTime;

    /// <summary>A player signs in here: the scene waits for <see cref="SignedIn"/>, then asks whether he is in a battle.</summary>
    public static void OpenForLogin(Action begin)
    {
        IsSignedIn = false;
        Open(begin, isReturn: false);
    }

    public static void SignedIn() => IsSignedIn = true;

    /// <summary>Back to the lobby.</summary>
    public static void OpenForLobby() => Open(null, isReturn: true);

    /// <summary>To a recording, which names its scene once it has begun.</summary>
    public static void OpenForReplay(Action begin) => Open(begin, isReturn: false);

    static void Open(Action? before, bool isReturn)
    {
        (actionBefore, forwardSceneName, TakesItsTime, canForward) = (before, "NewOutside", !isReturn, isReturn);
        Stage.Current.LoadScene("NewLoading");
    }

    /// <summary>The way leads elsewhere: to a battle.</summary>
    public void ContinueTo(string scene)
    {
        forwardSceneName = scene;
        ContinueForward();
    }

    protected override void Wake()
    {
        TipTools.Reset();
        progressLoad.Value = 0;
        Stage.Keyboard.Listen(this);
    }

    /// <summary>A question that comes up here would lie over the battle or the lobby, and hands that still fire would answer it.</summary>
    bool IKeyTarget.KeyDown(Key key, bool repeat) => key == Key.Escape;

    protected override void Start()
    {
        InitUI();
        PlayLoading();
    }

    public void InitUI()
    {
        ShowMainBg();
        ShowLogo();
        ShowVersion();
        ShowTip();
    }

    public void ShowMainBg() => textureBg.Path = ResourceLoader.loadTexture("TextureBg/login_main") ?? "";

    public void ShowLogo()
    {
        var isChinese = TextTool.Instance.IsChinese();
        titleBg.Path = ResourceLoader.loadTexture(isChinese ? "TextureBg/gamelogo_ch" : "TextureBg/gamelogo_en") ?? "";
        sloganObject.Active = !isChinese;
    }

    public void ShowVersion() => version.Text = "V" + GameConfig.MAIN_VERSION + (GameConfig.GAME_CONFIG_MODE == GameConfigMode.RELEASE ? "" : "(d)");

    public void ShowTip()
    {
        if (ShipOutsideDB.shipOutside?.promptInfo is { Count: > 0 } tips) SetTip(tips[Stage.Random.Next(tips.Count)]);
    }

    public void SetTip(string tip) => labelTips.SetText("Tips:{0}", TextTool.Instance.LanguageForUI(tip));

    public void PlayLoading()
    {
        DealLoadingBefore();
        Run(LoadingAnimation());
        Run(LoadingScene());
    }

    public void DealLoadingBefore()
    {
        gameTip.Object.Active = TakesItsTime && TextTool.Instance.IsChinese();
        startTime = GameTime.GetLocalTime();
        var before = actionBefore;
        actionBefore = null;
        before?.Invoke();
        // The way of a newcomer leads into battle, whatever was planned: the lobby must not load meanwhile.
        if (IsNewcomer && GameCore.Instance.state != CoreState.REPLAY) canForward = false;
    }

    IEnumerator<Wait> LoadingScene()
    {
        while (progressLoad.Value < Waiting || !canForward) yield return Wait.FixedStep;
        load = Stage.LoadSceneInBackground(forwardSceneName);
    }

    IEnumerator<Wait> LoadingAnimation()
    {
        while (progressLoad.Value < Waiting)
        {
            progressLoad.Value += Pace * Clock.Delta;
            yield return Wait.FrameEnd;
        }
        while (!IsSignedIn || RegionServerTestMgr.Instance.IsTesting()) yield return Wait.Seconds(0.1f);
        CheckMatch();
        while (load == null || load.Progress < 0.8f)
        {
            if (!isStop) progressLoad.Value += 0.001f;
            yield return Wait.Seconds(0.1f);
        }
        while (load.Progress < 0.9f)
        {
            if (progressLoad.Value < load.Progress) progressLoad.Value += Pace * Clock.Delta;
            yield return Wait.FrameEnd;
        }
        while (progressLoad.Value < 0.99f)
        {
            progressLoad.Value += Pace * Clock.Delta;
            yield return Wait.FrameEnd;
        }
        GameCore.Instance.ScreenShoot();
        TextTool.Instance.Clear();
        if (TakesItsTime) CheckCanForwardByLimitTime();
        else AllowSceneActive();
    }

    static bool IsNewcomer => GameCore.Instance.pd is { IsNewcomer: true };

    /// <summary>
    /// A running battle is entered again at once, and a newcomer's first one begins here. A replay needs no match. Who was sent away
    /// because he fights elsewhere comes to the lobby: two devices would take the ship from each other for ever.
    /// </summary>
    void CheckMatch()
    {
        var core = GameCore.Instance;
        if (core.state == CoreState.REPLAY) return;
        if (IsNewcomer) Search().StartMatch();
        else if (core.isElsewhere) ContinueForward();
        else if (!canForward) ConnectToBattle();
        core.isElsewhere = false;
    }

    public void ConnectToBattle() => Search().StartPolling();

    MatchGame Search() => new(GameCore.Instance.pd!.id, MatchResult);

    public void CheckCanForwardByLimitTime()
    {
        var stayed = GameTime.GetLocalTime() - startTime;
        if (stayed >= ShortestStay) AllowSceneActive();
        else MainMono.Instance!.DelayInvoke(AllowSceneActive, ShortestStay - stayed);
    }

    public void AllowSceneActive()
    {
        if (!this.IsAlive()) return;
        progressLoad.Value = 1;
        load!.Activate();
    }

    public void MatchResult(string res, int remain)
    {
        if (!this.IsAlive()) return;
        if (res == MatchGame.MatchResult_End)
        {
            forwardSceneName = "NewOutside";
            if (!isOnMatch)
            {
                ContinueForward();
                return;
            }
            isStop = true;
            ShowServerFullDailog();
        }
        else if (res == MatchGame.MatchResult_Wait)
        {
            if (!isOnMatch) ShowPanelSearch();
            isOnMatch = true;
        }
        else DestroyPanelSearch();
    }

    public void ShowServerFullDailog() =>
        TipTools.Tell(FontDB.WARNING_TITLE, FontDB.BAT_SERVER_FULL, IsNewcomer ? GameCore.Instance.ReStart : ContinueForward);

    public void ContinueForward()
    {
        isStop = false;
        canForward = true;
    }

    public void ShowPanelSearch()
    {
        if (!GameCore.Instance.pd!.IsTrained || ResourceLoader.CreateAndInitObject("RerodeviPrefab/PanelSearch", Transform) is not { } panel) return;
        panel.Name = "PanelSearch";
        panel.Get<SearchOpponentPanel>()?.Show();
    }

    public void DestroyPanelSearch() => Transform.Find("PanelSearch")?.Object.DestroyNow();
}
