using System.Globalization;
using Tessarn.Engine.Input;
using Tessarn.Game.Flow;
using Tessarn.Game.Platform.SignIn;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Dialogs;

namespace Tessarn.Game.Platform;

/// <summary>
/// The bridge in use. The edition that we ship signs in by an id that is made once for each data folder. The others wait for a
/// sign-in service of their shop; a stand-in answers for it.
/// </summary>
public sealed class AndroidProxy : PlatformProxy, IKeyTarget
{
    const float RetryPause = 2;
    const int PermissionHours = 48;

    bool isLogin, waitCheckLogin;
    ChannelUser? user;
    QUICK? bsdk;
    Action<string, string, string, string, string>? sdkLoginCallback;
    Action<string>? inputRes;
    string sdkId = "", chanelid = "";

    protected override void Wake()
    {
        Object.KeepAcrossScenes();
        Stage.Keyboard.Listen(this);
    }

    protected override void Destroyed() => Stage.Keyboard.Ignore(this);

    /// <summary>Where nothing else takes the back key, it leads out of the game, but not out of a battle: hands that fire would answer.</summary>
    bool IKeyTarget.KeyDown(Key key, bool repeat)
    {
        if (key != Key.Escape) return false;
        if (!repeat && GameCore.Instance.battle == null && !TipTools.HasDailog())
            TipTools.Ask(FontDB.WARNING_TITLE, FontDB.ASK_QUIT, Stage.Platform.Quit);
        return true;
    }

    public override void Init()
    {
        isLogin = waitCheckLogin = false;
        Stop(nameof(InitLater));
        Outlog.Debug(" game channel = " + GameConfig.GAME_CHANNEL);
        switch (GameConfig.GAME_CHANNEL)
        {
            case GameChannel.TEST or GameChannel.GOOGLEPLAY: Login?.Invoke(); break;
            case GameChannel.TAPTAP: new TapTapSDK(this).Login(OnTapTapLogin); break;
            case GameChannel.HWOVERSEA: new HWOverSea(this).Login(); break;
            default: YSDKLogin(); break;
        }
    }

    /// <summary>A service that fails at once must not be asked without end. Who signs in meanwhile is welcome.</summary>
    void Retry()
    {
        isLogin = false;
        Restart(InitLater(), nameof(InitLater));
    }

    IEnumerator<Wait> InitLater()
    {
        yield return Wait.Seconds(RetryPause);
        Init();
    }

    /// <summary>The channel service has answered. Whether that is true is asked elsewhere.</summary>
    public void QuickLoginResult(string result, ChannelUser? user, int channel)
    {
        if (result == LoginResult.LOGIN_SUCCESS && user != null)
        {
            (this.user, waitCheckLogin) = (user, true);
            bsdk!.LoginCheck(user);
            Outlog.Debug("login success");
        }
        else if (result is LoginResult.LOGOUT or LoginResult.LOGIN_FAILED)
        {
            JAVACallback("LoginFaild");
            (this.user, waitCheckLogin) = (null, false);
        }
    }

    protected override void FixedStep()
    {
        if (!waitCheckLogin || bsdk!.GetCheckLoginResult() is not (QUICK.Passed or QUICK.Failed)) return;
        waitCheckLogin = false;
        if (bsdk.GetCheckLoginResult() == QUICK.Failed)
        {
            JAVACallback("LoginFaild");
            return;
        }
        chanelid = bsdk.ChannelType.ToString(CultureInfo.InvariantCulture);
        Outlog.Debug("chanelid = " + chanelid);
        JAVACallback("LoginSuccess" + proxySplit + channelPairs.GetValueOrDefault(bsdk.ChannelType, chanelid) + user!.uid);
    }

    public override void LogOut() => bsdk?.Logout();

    public override void StartServices(Action<string, string, string, string, string> accountLink, Action ready)
    {
        sdkLoginCallback = accountLink;
        ready();
        if (GameConfig.GAME_CHANNEL != GameChannel.YJ || GameCore.Instance.pd is not { } player) return;
        // The player must get in whatever the service makes of the report.
        try { bsdk?.SetData(player.isRookie ? "createrole" : "loginGameRole", player, GameCore.Instance.GetPlayerTag()); }
        catch (Exception fault) { Outlog.Error("bsdk error, set role info ex " + fault.Message); }
    }

    public override List<string> GetUUID() => GameConfig.GAME_CHANNEL switch
    {
        GameChannel.TEST or GameChannel.GOOGLEPLAY => [LoginInfo.ANDROID + "_" + DeviceId.Get()],
        _ when sdkId.Length == 0 => [],
        GameChannel.YJ => [LoginInfo.YIJIE + "_" + sdkId],
        GameChannel.HWOVERSEA or GameChannel.TAPTAP => [sdkId],
        _ => [],
    };

    /// <summary>A message from the native side: its name, then its fields.</summary>
    public void JAVACallback(string text)
    {
        var fields = text.Split(proxySplit);
        // What follows the name may be a sign-in id.
        Outlog.Debug("call = " + fields[0]);
        var first = fields.ElementAtOrDefault(1);
        switch (fields[0])
        {
            case "LoginSuccess" when Login == null || isLogin: Outlog.Debug("login is null . is logoin"); break;
            case "LoginSuccess": SignedIn(first); break;
            case "SDK_Login_Success" when first != null:
                sdkId = first;
                sdkLoginCallback?.Invoke(first, first, first, first, first);
                break;
            case "LoginFaild" or "InitFaild" or "UpdateFaild": Retry(); break;
            case "change": Relogin?.Invoke(); break;
            case "GetInputText" when first != null: inputRes?.Invoke(first); break;
        }
    }

    /// <summary>Without an id all players of an edition would share one account.</summary>
    void SignedIn(string? id)
    {
        if (string.IsNullOrEmpty(id))
        {
            TipTools.ShowTip("not found player id", 5);
            return;
        }
        Stop(nameof(InitLater));
        (sdkId, isLogin) = (id, true);
        Login?.Invoke();
    }

    public void OnHuaweiLogin(string id) => SignedIn(id);
    public void Login_HWOS(string json) => SignedIn(JSON.toClass<LoginData>(json).sdkId);

    public void OnTapTapLogin(string? id)
    {
        if (string.IsNullOrEmpty(id)) Stage.LoadScene("LoginChoose");
        else SignedIn(id);
    }

    /// <summary>The runtime permissions have been asked for.</summary>
    public void StartFromQuick() => Begin?.Invoke();

    public void QuickExit() => bsdk?.Exit();

    /// <summary>Signs in at the service behind the shops, whatever the edition.</summary>
    public void YSDKLogin()
    {
        isLogin = false;
        (bsdk ??= new(this)).Login();
    }

    public void ReStart()
    {
        TipTools.Reset();
        Retry();
    }

    /// <summary>A player is asked again only after two days. A desktop has nothing to ask, so the start goes on at once.</summary>
    public override void CheckPermission()
    {
        _ = long.TryParse(TessarnFileMgr.Instance.LoadPermissionTime(), NumberStyles.None, CultureInfo.InvariantCulture, out var asked);
        var now = DateTime.Now.Ticks;
        var hours = Math.Abs(now - asked) / TimeSpan.TicksPerHour;
        Outlog.Debug("permission time = " + hours);
        if (hours > PermissionHours) TessarnFileMgr.Instance.SavePermissionTime(now.ToString(CultureInfo.InvariantCulture));
        StartFromQuick();
    }

    public override bool HasPermission() => true;

    public override string GetBundleId() => LaunchSettings.Current.bundleId;
    public override string GetVersion() => GameConfig.MAIN_VERSION;
    public override string GetChanelId() => chanelid;
    public override string GetDeviceType() => "desktop " + (OperatingSystem.IsWindows() ? "windows" : OperatingSystem.IsMacOS() ? "macos" : "linux");
    public override float GetBatteryLevel() => Stage.Platform.BatteryLevel;
    public override bool GetBatteryStatus() => Stage.Platform.IsCharging;

    public override string GetCountry()
    {
        try { return new System.Globalization.RegionInfo(CultureInfo.InstalledUICulture.Name).TwoLetterISORegionName; }
        catch (ArgumentException) { return "BC"; }
    }

    public override string GetLanguage() => TagOf(CultureInfo.InstalledUICulture);

    /// <summary>A tag that names the script: Chinese is told apart by it.</summary>
    public static string TagOf(CultureInfo culture)
    {
        while (culture.Name.StartsWith("zh-", StringComparison.Ordinal) && !culture.Name.StartsWith("zh-Han", StringComparison.Ordinal))
            culture = culture.Parent;
        return culture.Name.Length > 0 ? culture.Name : "en";
    }

    public override void ShowInput(string hint, int maxLenth, Action<string> callback) => inputRes = callback;
    public override void SetDailogFont() { }
    public override void HideInput() { }
    public override void SendNotify(string content, int time, string timeStr) { }
    public override void InitWechat() { }

    /// <summary>Where the game knows no server that would take the code, the app fails.</summary>
    public override void WechatLogin() => After(0, () => Stage.Find(nameof(WechatSDK))?.Get<WechatSDK>()?.OnWechatLogin(
        LaunchSettings.Current.edition.wechat.Length > 0 ? "0;" + Person.IdAt("WeChat") : "-1"));
}
