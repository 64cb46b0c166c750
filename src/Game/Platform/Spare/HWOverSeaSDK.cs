using Tessarn.Game.Platform.SignIn;

namespace Tessarn.Game.Platform.Spare;

/// <summary>The shop of <see cref="HWOverSea"/> as the bridge would drive it: it signs in, and has nothing else to offer.</summary>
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
