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

public sealed class LoginData
{
    public string? sdkId;
}
