/*
 * Takes the game from its entry scene to the main object, and holds the developers' server choice.
 * Start calls InitGameSystem directly or, in editions that display the privacy policy, leaves that
 * to the callback registered with NativeMgr. Two coroutines then follow each other: DelayInit
 * waits for the title and open dialogs, InitData restarts or creates the object named Main.
 * ChooseServer sets the server mode and joins the login road at SetStart.
 */
using Tessarn.Game.Lobby.Account;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Game.Flow;

/// <summary>The entry scene: brings the services up while the title picture shows, then the main object.</summary>
public sealed class GameMain : ButtonInterface
{
    public static GameMain? Instance;

    /// <summary>The sound of the start, by its name.</summary>
    public string startSe = "";
    /// <summary>
    /// Static, so the warning comes once per run of the program, though ReStart opens the entry
    /// scene anew.
    /// </summary>
    static bool hasWarned;
    public SceneObject? loginBg, bg;

    protected override void Start()
    {
        Instance = this;
        BringUpMachine();
        if (GameConfig.DisplayPrivacy()) NativeMgr.Instance.CheckPermission();
        else InitGameSystem();
    }

    public void InitGameSystem()
    {
        BringUpInterface();
        AudioTools.Instance.PlayOE(startSe);
        // DelayInit first waits 1.5 seconds, so the warning below is already open when it looks
        // for dialogs, and the road halts until that is closed.
        Run(DelayInit());
        if (!LaunchSettings.Current.IsForgetful || hasWarned) return;
        hasWarned = true;
        TipTools.Tell(FontDB.WARNING_TITLE, "NOTHING_IS_KEPT");
    }

    /// <summary>What every scene counts on, for one that is opened without the road.</summary>
    public static void BringUpAll()
    {
        BringUpMachine();
        BringUpInterface();
        // InitDB uses ShipOutsideDB.shipOutside without a null check, so this table comes first.
        ShipOutsideDB.Init();
        GameCore.Instance.InitDB();
    }

    static void BringUpMachine()
    {
        AudioTools.Instance.InitWithDefault();
        NativeMgr.Instance.Init();
        NativeMgr.Instance.SetBegin(static () => Instance?.InitGameSystem());
        GameConfig.DefineChannel();
        TessarnFileMgr.Instance.Init();
        SocialAccount.Instance.Init();
        Codec.Prepare();
    }

    /// <summary>
    /// Needs BringUpMachine first: InitLanguage may read the stored language through
    /// TessarnFileMgr.
    /// </summary>
    static void BringUpInterface()
    {
        TextTool.Instance.Init();
        TipTools.init();
        GameCore.Instance.InitLanguage();
        NativeMgr.Instance.SetDailogFont();
        NativeMgr.Instance.PreInitTapTap();
        GameConfig.CreateGameSetting(NativeMgr.Instance.GetDeviceType() ?? "");
        AudioTools.Instance.Init();
    }

    /// <summary>Goes on to the main object without the title's full time.</summary>
    public void Init() => Run(InitData());

    IEnumerator<Wait> DelayInit()
    {
        yield return Wait.Seconds(1.5f);
        // What a dialog says here would be swept away by the first battle.
        yield return Wait.Until(static () => !TipTools.HasDailog());
        Init();
    }

    IEnumerator<Wait> InitData()
    {
        yield return Wait.Seconds(1);
        // After a restart Main may still exist and is used again, which avoids a second one.
        // Through DelayInit this is reached after 2.5 seconds at the earliest, 1.5 plus 1.
        if (Stage.Find("Main") is { } main) main.Get<MainMono>()!.Restart();
        else ResourceLoader.CreateAndInitObject("Prefab/MainMono", null)!.Name = "Main";
    }

    public override void procTouchUp(SceneObject n)
    {
        if (n.Name != "Logout") return;
        CloseAll();
        NativeMgr.Instance.LogOut();
    }

    public void CloseAll()
    {
        foreach (var name in (string[])["QQ", "Wechat", "Start", "Logout"])
            if (FindChild(loginBg?.Transform, name) is { } button) button.Object.Active = false;
    }

    public static void ShowPrivacy() => Stage.Current.Platform.OpenAddress(FontDB.GetPrivacyURL());
    public static void ShowAgreement() => Stage.Current.Platform.OpenAddress(FontDB.GetAgreementURL());
}

/// <summary>Lets developers choose the servers.</summary>
public sealed class ChooseServer : ButtonInterface
{
    /// <summary>
    /// A name that isn't listed selects RELEASE. The road goes on at SetStart, because FirstStart
    /// would load this scene again while CHOOSE_SERVER is set.
    /// </summary>
    public override void procTouchUp(SceneObject n)
    {
        GameConfig.Init(n.Name switch
        {
            "Product" => GameConfigMode.ALPHA,
            "Develope" => GameConfigMode.DEV,
            "Lan" => GameConfigMode.LAN,
            "Test" => GameConfigMode.TEST,
            _ => GameConfigMode.RELEASE,
        }, GameConfig.MAIN_VERSION);
        GameConfig.CreateCheckURL();
        GameCore.Instance.SetStart();
    }
}
