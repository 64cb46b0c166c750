using Tessarn.Engine.Http;
using Tessarn.Game.Services;

namespace Tessarn.Game.Platform.SignIn;

/// <summary>The service's app gives a code; its web servers tell who that is.</summary>
public sealed class WechatSDK : SdkBehaviour
{
    Action<bool, string, LoginInfo?>? loginCallback;

    static EditionSettings Edition => LaunchSettings.Current.edition;

    /// <summary>Tells success, name and the record to sign in with.</summary>
    public void Init(Action<bool, string, LoginInfo?> receiver)
    {
        loginCallback = receiver;
        NativeMgr.Instance.InitWechat();
    }

    /// <summary>The app's answer: a status, and after ";" the code.</summary>
    public void OnWechatLogin(string message)
    {
        DisableTimeout();
        if (message.Split(';') is not ["0", { Length: > 0 } code, ..])
        {
            Fail();
            Outlog.Debug("user cancel or login failed.");
            return;
        }
        Ask($"/sns/oauth2/access_token?appid={Uri.EscapeDataString(Edition.wechatId)}&secret={Uri.EscapeDataString(Edition.wechatSecret)}"
            + $"&code={Uri.EscapeDataString(code)}&grant_type=authorization_code", AskWhoItIs);
    }

    void AskWhoItIs(WechatProfile access)
    {
        var (token, openid) = (Uri.EscapeDataString(access.access_token ?? ""), Uri.EscapeDataString(access.openid ?? ""));
        Ask($"/sns/userinfo?access_token={token}&openid={openid}", person =>
        {
            var info = LoginInfo.CreateAccountByType(LoginInfo.WECHAT, person.openid, person.unionid);
            loginCallback?.Invoke(true, person.nickname ?? "", info);
        });
    }

    protected override void HandleTimeout() => Fail();

    void Fail() => loginCallback?.Invoke(false, "", null);

    // Neither the question nor the answer may be logged: they carry the secret and the token.
    void Ask(string question, Action<WechatProfile> then) => new HttpRequest(Edition.wechat + question, finished =>
    {
        // A refusal comes with status 200 too, and names nobody.
        if (finished.Response is { Status: 200 } answer && Read(answer.Text) is { openid.Length: > 0 } profile) then(profile);
        else Fail();
    }).Send();

    static WechatProfile? Read(string text)
    {
        try { return JSON.toClass<WechatProfile>(text); }
        catch (System.Text.Json.JsonException) { return null; }
    }
}

public sealed class WechatProfile
{
    public string? access_token, openid, unionid, nickname;
}
