namespace Tessarn.Game.Platform;

/// <summary>What the rest of the game asks the machine.</summary>
public sealed class NativeMgr : KVSingleton<NativeMgr>
{
    PlatformProxy? proxy;

    public void Init()
    {
        if (proxy.IsAlive()) return;
        var made = ResourceLoader.CreateAndInitObject("TL-Prefabs/AndroidProxy", null)!;
        made.Name = nameof(PlatformProxy);
        proxy = made.Get<PlatformProxy>();
    }

    public void SetCallback(Action login, Action reLogin)
    {
        proxy!.SetLogin(login);
        proxy.SetRelogin(reLogin);
        proxy.Init();
    }

    public void SetBegin(Action begin) => proxy!.Begin = begin;

    /// <summary>A service answers a moment later, whatever scene shows by then.</summary>
    internal void Answer(Action answer) => proxy!.After(0, answer);

    public void Reset() => proxy!.Init();
    public void SetDailogFont() => proxy?.SetDailogFont();
    public void CheckPermission() => proxy!.CheckPermission();
    public bool HasPermission() => proxy!.HasPermission();
    public void InitWechat() => proxy!.InitWechat();
    public void WechatLogin() => proxy!.WechatLogin();
    public void HideInput() => proxy!.HideInput();
    public string? GetChanelId() => proxy!.GetChanelId();
    public string? GetDeviceType() => proxy!.GetDeviceType();
    public List<string> GetUUID() => proxy!.GetUUID() ?? [];
    public bool GetBatteryStatus() => proxy!.GetBatteryStatus();
    public float GetBatteryLevel() => Math.Clamp(proxy!.GetBatteryLevel(), 0, 1);
    public string GetVersion() => GameConfig.MAIN_VERSION;
    public string GetBundleId() => proxy?.GetBundleId() ?? PackageName.GetName();
    public string GetLanguage() => proxy?.GetLanguage() ?? "zh-Hans";

    /// <summary>The player's region, as the flags and leagues know it.</summary>
    public string GetCountry()
    {
        var country = proxy?.GetCountry() ?? "BC";
        return ShipOutsideDB.shipOutside?.specialRegion.GetValueOrDefault(country) ?? country;
    }

    /// <summary>Once after each login.</summary>
    public void StartServices(Action<string, string, string, string, string> accountLink, Action ready) => proxy!.StartServices(accountLink, ready);

    public void LogOut() => proxy!.LogOut();
    public void YSDKLogin() => (proxy as AndroidProxy)?.YSDKLogin();

    // Nothing to be done for the services that this edition signs in with.
    public void PreInitTapTap() { }
    public void ShowInput(string hint, int maxLenth, Action<string> res) { }
}
