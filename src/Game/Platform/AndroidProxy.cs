using System.Globalization;
using Tessarn.Engine.Input;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Dialogs;

namespace Tessarn.Game.Platform;

/// <summary>
/// The bridge in use. A desktop has no shop's sign-in service beside the game: who plays is told by an id that is made
/// once for each data folder.
/// </summary>
public sealed class AndroidProxy : PlatformProxy, IKeyTarget
{
    bool isLogin;
    Action<string, string, string, string, string>? sdkLoginCallback;
    Action<string>? inputRes;
    string sdkId = "", chanelid = "";

    protected override void Wake()
    {
        Object.KeepAcrossScenes();
        Stage.Keyboard.Listen(this);
    }

    protected override void Destroyed() => Stage.Keyboard.Ignore(this);

    /// <summary>Where nothing else takes the back key, it leads out of the game.</summary>
    bool IKeyTarget.KeyDown(Key key, bool repeat)
    {
        if (key != Key.Escape) return false;
        if (!repeat && !TipTools.HasDailog()) TipTools.ShowDailog(FontDB.WARNING_TITLE, FontDB.ASK_QUIT, true, Stage.Platform.Quit, static () => { }, null);
        return true;
    }

    public override void Init()
    {
        isLogin = false;
        Outlog.Debug(" game channel = " + GameConfig.GAME_CHANNEL);
        Login?.Invoke();
    }

    public override void StartServices(Action<string, string, string, string, string> accountLink, Action ready)
    {
        sdkLoginCallback = accountLink;
        ready();
    }

    public override List<string> GetUUID() => GameConfig.GAME_CHANNEL switch
    {
        GameChannel.TEST or GameChannel.GOOGLEPLAY => [LoginInfo.ANDROID + "_" + DeviceId.Get()],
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
            case "LoginSuccess" when first == null: TipTools.ShowTip("not found player id", 5); break;
            case "LoginSuccess": SignedIn(first!); break;
            case "SDK_Login_Success" when first != null:
                sdkId = first;
                sdkLoginCallback?.Invoke(first, first, first, first, first);
                break;
            case "LoginFaild" or "InitFaild" or "UpdateFaild": Init(); break;
            case "change": Relogin?.Invoke(); break;
            case "GetInputText" when first != null: inputRes?.Invoke(first); break;
        }
    }

    void SignedIn(string id)
    {
        (sdkId, isLogin) = (id, true);
        Login?.Invoke();
    }

    public void OnHuaweiLogin(string id) => SignedIn(id);
    public void Login_HWOS(string json) => SignedIn(JSON.toClass<LoginData>(json).sdkId ?? "");

    public void OnTapTapLogin(string? id)
    {
        if (string.IsNullOrEmpty(id)) Stage.LoadScene("LoginChoose");
        else SignedIn(id);
    }

    /// <summary>The runtime permissions have been asked for.</summary>
    public void StartFromQuick() => GameMain.Instance?.InitGameSystem();

    public void ReStart()
    {
        TipTools.Reset();
        After(2, Init);
    }

    /// <summary>A desktop asks for no permissions; the start goes on at once.</summary>
    public override void CheckPermission() => StartFromQuick();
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

    /// <summary>A tag that names the script: Chinese is told apart by it.</summary>
    public override string GetLanguage()
    {
        var culture = CultureInfo.InstalledUICulture;
        while (culture.Name.StartsWith("zh-", StringComparison.Ordinal) && !culture.Name.StartsWith("zh-Han", StringComparison.Ordinal)) culture = culture.Parent;
        return culture.Name.Length > 0 ? culture.Name : "en";
    }

    public override void ShowInput(string hint, int maxLenth, Action<string> callback) => inputRes = callback;
    public override void SetDailogFont() { }
    public override void HideInput() { }
    public override void SendNotify(string content, int time, string timeStr) { }
    public override void WechatLogin() { }
    public override void InitWechat() { }
}

public sealed class LoginData
{
    public string? sdkId;
}
