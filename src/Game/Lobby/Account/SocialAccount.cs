using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Platform;
using Tessarn.Game.Platform.SignIn;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Dialogs;

namespace Tessarn.Game.Lobby.Account;

/// <summary>Signs in with a social account, or links the present game to one. One at a time.</summary>
public sealed class SocialAccount : KVSingleton<SocialAccount>
{
    FacebookSDK? facebook;
    WechatSDK? wechatSDK;
    Action<LoginInfo>? loginWithAccount;
    bool isRunning;

    public void Init()
    {
        if (!GameConfig.HasSocialAccounts()) return;
        facebook = Find<FacebookSDK>("SocailAccount");
        if (GameConfig.GAME_CHANNEL != GameChannel.APPSTORE) return;
        wechatSDK = Find<WechatSDK>(nameof(WechatSDK));
        wechatSDK.Init(OnWechatLogin);
    }

    static T Find<T>(string name) where T : Component, new()
    {
        if (Stage.Current.Find(name)?.Get<T>() is { } known) return known;
        var made = new SceneObject(name);
        made.KeepAcrossScenes();
        return made.Add<T>();
    }

    /// <summary>This edition has such a sign-in.</summary>
    public bool Has(int type) => Of(type) != null;

    SdkBehaviour? Of(int type) => type == LoginInfo.FACEBOOK ? facebook : wechatSDK;

    /// <param name="receiver">Takes the record to sign in with. Without one the account is linked to the present game.</param>
    public void BindSocial(int type, Action<LoginInfo>? receiver)
    {
        if (Of(type) is not { } service) return;
        (loginWithAccount, isRunning) = (receiver, true);
        TipTools.ShowMaskLoading();
        service.EnableTimeout();
        if (type == LoginInfo.FACEBOOK)
            facebook!.Login((success, userId, _) => Answered(success ? LoginInfo.CreateAccountByType(type, null, userId) : null));
        else NativeMgr.Instance.WechatLogin();
    }

    public void OnWechatLogin(bool success, string name, LoginInfo? info) => Answered(success ? info : null);

    void Answered(LoginInfo? info)
    {
        // An answer to what was given up would be linked to whoever plays by now.
        if (!isRunning) return;
        isRunning = false;
        TipTools.CloseMaskLoading();
        var receiver = loginWithAccount;
        loginWithAccount = null;
        if (info == null) return;
        if (receiver != null) receiver(info);
        else if (GameCore.Instance.pd != null) RerodeviIO.FindSocial(found => Link(info, found), info);
    }

    static void Link(LoginInfo info, Social found)
    {
        var core = GameCore.Instance;
        if (found.hasConflict) TipTools.Tell(FontDB.ALREADY_CONNECTED, FontDB.ALREADY_CONNECTED_HINT);
        else if (found.saId != null && core.IsSelfId(found.id!)) core.BindSocial(info, found);
        else if (found.saId != null) RerodeviIO.GetPlayerInfo(owner => core.OfferAccount(owner, () => Switch(info)), found.id!);
        else if (!core.HasSocial()) RerodeviIO.BindSocail(reply => { if (reply.social is { } social) core.BindSocial(info, social); }, info);
        else TipTools.Ask(FontDB.CHANGE_TITLE, FontDB.NEW_GAME_WARNING, () =>
        {
            info.needCreate = true;
            Switch(info);
        });
    }

    /// <summary>Goes on as whoever the social account belongs to.</summary>
    static void Switch(LoginInfo info)
    {
        LoginInfo.Save(info);
        GameCore.Instance.ChangeAccount();
    }
}
