namespace Tessarn.Game.Platform.SignIn;

// Both report to the bridge, as the native side of such a service does.

public sealed class TapTapSDK(AndroidProxy proxy)
{
    public void Login(Action<string?> onLogin) => proxy.After(0, () => onLogin(Person.IdAt("TapTap")));
}

public sealed class HWOverSea(AndroidProxy proxy)
{
    public void Login() => proxy.After(0, () => proxy.Login_HWOS(JSON.Dump(new LoginData { sdkId = Person.IdAt("Huawei") })));
}

/// <summary>The same shop as the bridge would drive it: it signs in, and has nothing else to offer.</summary>
public sealed class HWOverSeaSDK(AndroidProxy proxy) : BaseSDK
{
    public override void Login()
    {
        Outlog.Debug("call login....");
        new HWOverSea(proxy).Login();
    }

    public override void LoginCheck(ChannelUser? user) { }
    public override void Logout() => throw new NotSupportedException();
    public override void Exit() => throw new NotSupportedException();
    public override void SetData(string kind, Player player, string tag) => throw new NotSupportedException();
    public override string GetCheckLoginResult() => throw new NotSupportedException();
}

public sealed class LoginData
{
    public string? sdkId;
}
