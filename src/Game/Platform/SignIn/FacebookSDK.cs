/*
 * Answers a login with the identity that Person gives, or with a failure when the inherited
 * timeout runs out.
 */
namespace Tessarn.Game.Platform.SignIn;

public sealed class FacebookSDK : SdkBehaviour
{
    Action<bool, string, string>? loginEvent;

    /// <summary>Tells success, user id and name.</summary>
    public void Login(Action<bool, string, string> receiver)
    {
        loginEvent = receiver;
        After(0, () => Report(true, Person.IdAt("Facebook"), Person.Name));
    }

    protected override void HandleTimeout() => Report(false, "", "");

    void Report(bool success, string userId, string userName)
    {
        DisableTimeout();
        var receiver = loginEvent;
        // Cleared before the call, so a second report reaches nobody and the receiver may start a
        // new login.
        loginEvent = null;
        receiver?.Invoke(success, userId, userName);
    }
}
