/*
 * Answers each platform question with a fixed value and finishes sign-in and service start within
 * the call itself, without waiting for anything.
 */
namespace Tessarn.Game.Platform.Spare;

/// <summary>The door where the machine has nothing to say: the player is in at once.</summary>
public sealed class IOSProxy : PlatformProxy
{
    /// <summary>
    /// The receiver must be set through SetLogin beforehand; with none set, the call does nothing
    /// and isn't repeated later.
    /// </summary>
    public override void Init() => Login?.Invoke();
    /// <summary>
    /// Calls ready before returning and never accountLink, so no account is linked here.
    /// </summary>
    public override void StartServices(Action<string, string, string, string, string> accountLink, Action ready) => ready();

    public override string GetChanelId() => "";
    public override string GetVersion() => "";
    public override string GetBundleId() => "";
    public override string GetCountry() => "";
    public override string? GetDeviceType() => null;
    public override string? GetLanguage() => null;
    public override List<string>? GetUUID() => null;
    public override float GetBatteryLevel() => 1;
    public override bool GetBatteryStatus() => false;

    /// <summary>
    /// The callback is dropped, so Relogin isn't set by this call.
    /// </summary>
    public override void SetRelogin(Action relogin) { }
    public override void SetDailogFont() { }
    public override void HideInput() { }
    public override void ShowInput(string hint, int maxLenth, Action<string> callback) { }
    public override void SendNotify(string content, int time, string timeStr) { }
    public override void InitWechat() { }
    public override void WechatLogin() { }
}
