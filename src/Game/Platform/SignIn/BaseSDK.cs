namespace Tessarn.Game.Platform.SignIn;

/// <summary>A sign-in service that stands for many shops, as the bridge drives it.</summary>
public abstract class BaseSDK
{
    public abstract void Login();
    public abstract void Logout();
    public abstract void Exit();
    /// <summary>Tells the service who plays.</summary>
    public abstract void SetData(string kind, Player player, string tag);
    public abstract void LoginCheck(ChannelUser? user);
    /// <summary>Nothing before the first check.</summary>
    public abstract string? GetCheckLoginResult();
}

/// <summary>How a sign-in through such a service went.</summary>
public static class LoginResult
{
    public const string LOGOUT = "0", LOGIN_SUCCESS = "1", LOGIN_FAILED = "2";
}
