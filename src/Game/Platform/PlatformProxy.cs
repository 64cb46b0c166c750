namespace Tessarn.Game.Platform;

/// <summary>The game's door to the machine and to the sign-in service of its edition.</summary>
public abstract class PlatformProxy : Component
{
    public const int HW_CHANNEL = 24;
    public const string HW = "C826E32D4F9C1C68", MI = "DD72FEA8BCEE13F4", YYB = "D74620B09C2CD765";
    /// <summary>Parts the fields of a message from the native side.</summary>
    public static readonly char proxySplit = '\u25CF';

    /// <summary>What each shop's user ids begin with.</summary>
    public readonly Dictionary<int, string> channelPairs = new() { [15] = MI, [17] = "5EFCB428547E62B1", [23] = "164B940D82A0EC42", [HW_CHANNEL] = HW, [32] = YYB };
    public Action? Login, Relogin;
    /// <summary>The game starts with it, as soon as the permissions have been asked for.</summary>
    public Action? Begin;

    public abstract void SetDailogFont();
    public virtual void SetLogin(Action login) => Login = login;
    public virtual void SetRelogin(Action relogin) => Relogin = relogin;
    /// <summary>Starts the sign-in; its end is told through <see cref="Login"/>.</summary>
    public abstract void Init();
    public abstract void HideInput();
    public abstract string? GetChanelId();
    public abstract void ShowInput(string hint, int maxLenth, Action<string> callback);
    public abstract string? GetCountry();
    public abstract string? GetLanguage();
    public abstract string? GetBundleId();
    public abstract string? GetVersion();
    public abstract void SendNotify(string content, int time, string timeStr);
    public abstract List<string>? GetUUID();
    public abstract float GetBatteryLevel();
    public abstract bool GetBatteryStatus();
    public abstract void StartServices(Action<string, string, string, string, string> accountLink, Action ready);
    public abstract string? GetDeviceType();
    public virtual void CheckPermission() { }
    public virtual bool HasPermission() => false;
    public virtual void LogOut() { }
    public abstract void WechatLogin();
    public abstract void InitWechat();
}
