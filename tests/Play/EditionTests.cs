using System.Globalization;
using System.Net;
using Microsoft.AspNetCore.Http;
using Tessarn.Engine.Scenes;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Account;
using Tessarn.Game.Platform;
using Tessarn.Game.Platform.SignIn;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Harbour;
using Tessarn.Shared.Base;
using Tessarn.Workbench;
using Xunit;

namespace Tessarn.Tests.Play;

/// <summary>The editions that sign in by a service of their shop.</summary>
public class EditionTests : GameTest
{
    const string Play = "com.marnoxgame.tessarn.play", Huawei = "com.Marnox.tessarn.huawei";
    const string TapTap = "com.Marnox.tessarn.tt", AnyOther = "com.Marnox.tessarn.mi";

    static GameCore Core => GameCore.Instance;

    DrivenGame Start(string edition, string person, string data = "game")
    {
        var game = StartGame("--data", Path.Combine(DataFolder, data));
        (LaunchSettings.Current.bundleId, LaunchSettings.Current.person) = (edition, person);
        return game;
    }

    static void ToLobby(DrivenGame game)
    {
        game.Reach(() => game.IsInLobby || game.Stage.SceneName == "LoginChoose");
        if (game.Stage.SceneName == "LoginChoose")
        {
            game.Play(0.2f);
            if (!Core.agreement) game.Hand.Tap("Choose/Left/Privacy/Confirm");
            game.Hand.Tap("Choose/Left/Privacy/Normal");
        }
        game.ReachLobby();
        game.SkipNotices();
        game.Play(1);
    }

    static void SayYesTwice(DrivenGame game)
    {
        game.Reach(() => game.Question != null);
        for (var question = 0; question < 2; question++)
        {
            game.Play(0.5f);
            game.AnswerDialog("BtnRetry");
        }
    }

    [Theory]
    [InlineData(Play)]
    [InlineData(Huawei)]
    [InlineData(TapTap)]
    [InlineData(AnyOther)]
    public void Each_edition_reaches_the_lobby_and_finds_its_player_again(string edition)
    {
        ToLobby(Start(edition, "Ada"));
        var ada = Me.id;
        var game = Start(edition, "Ada");
        ToLobby(game);
        Assert.Equal(ada, Me.id);
        // Only some know social accounts.
        game.Hand.Tap("MenuSet");
        game.Play(1);
        Assert.Equal(edition == Play, game.Hand.Sees("BtnFB"));
        ToLobby(Start(edition, "Ben", "other"));
        Assert.NotEqual(ada, Me.id);
    }

    [Fact]
    public void A_sign_in_that_its_check_refuses_is_tried_again_after_a_pause()
    {
        var (refused, last) = (0, "");
        Interfere((context, next) =>
        {
            if (context.Request.Path != "/loginquicksdk") return next();
            last = context.Request.QueryString.Value!;
            return refused++ < 2 ? context.Response.WriteAsync("1 ") : next();
        });
        var game = Start(AnyOther, "Ada");
        LaunchSettings.Current.edition.shop = PlatformProxy.HW_CHANNEL;
        ToLobby(game);
        Assert.Equal(3, refused);
        Assert.Matches("^\\?token=[A-Za-z0-9%]+%3d&product_code=&uid=[0-9a-f]+&channel_code=24$", last);
        Assert.StartsWith("YJ_" + PlatformProxy.HW, Core.loginInfo!.gameId.gcId);
    }

    [Theory]
    [InlineData(-30, false)]
    [InlineData(30, false)]
    [InlineData(-50, true)]
    [InlineData(50, true)]
    public void Permissions_are_asked_for_again_after_two_days(int hours, bool again)
    {
        var game = Start(Play, "Ada");
        ToLobby(game);
        var asked = DateTime.Now.AddHours(hours).Ticks.ToString(CultureInfo.InvariantCulture);
        TessarnFileMgr.Instance.SavePermissionTime(asked);
        game.Stage.FindAny<AndroidProxy>()!.CheckPermission();
        Assert.Equal(again, TessarnFileMgr.Instance.LoadPermissionTime() != asked);
    }

    [Fact]
    public void Nobody_plays_without_an_id()
    {
        var game = Start(Huawei, "Ada");
        ToLobby(game);
        var (run, proxy) = (Core.Run, game.Stage.FindAny<AndroidProxy>()!);
        foreach (var message in new[] { "LoginSuccess", "LoginSuccess●", "LoginSuccess●B", "", "what●B" }) proxy.JAVACallback(message);
        proxy.Login_HWOS("{}");
        Assert.Equal(run, Core.Run);
        proxy.OnTapTapLogin(null);
        game.Reach(() => game.Stage.SceneName == "LoginChoose");
    }

    [Theory]
    [InlineData(Huawei)]
    [InlineData(AnyOther)]
    public void A_restart_before_the_sign_in_asks_the_service_again(string edition)
    {
        var game = Start(edition, "Ada");
        game.Reach(() => game.Stage.Find("Main") != null);
        Core.ReStart();
        ToLobby(game);
        Assert.True(Core.loginInfo!.gameId.gcId!.Length > 20);
    }

    [Fact]
    public void A_second_device_is_asked_before_it_sails_as_the_first_one_s_captain()
    {
        ToLobby(Start(Play, "Ada"));
        var ada = Me.id;
        Assert.StartsWith("play", Core.loginInfo!.gameId.gcId);
        Assert.Null(Stage.Current.FindAny<GCenterPop>());
        var game = Start(Play, "Ada", "other");
        ToLobby(game);
        Assert.NotEqual(ada, Me.id);
        SayYesTwice(game);
        game.Reach(() => Core.pd?.id == ada);
        ToLobby(Start(Play, "Ada", "other"));
        Assert.Equal(ada, Me.id);
    }

    [Fact]
    public void A_social_account_is_linked_once_and_leads_back_from_another_device()
    {
        var game = Start(Play, "Ada");
        ToLobby(game);
        var ada = Me.id;
        SocialAccount.Instance.BindSocial(LoginInfo.FACEBOOK, null);
        game.Reach(Core.HasSocial);
        Assert.Equal((ada, LoginInfo.FACEBOOK), (Me.id, Me.social!.socialType));

        game = Start(Play, "Ada", "other");
        ToLobby(game);
        game.Reach(() => game.Question != null);
        TipTools.Reset();
        SocialAccount.Instance.BindSocial(LoginInfo.FACEBOOK, null);
        SayYesTwice(game);
        game.Reach(() => Core.pd?.id == ada);
        game.ReachLobby();

        Core.Logout();
        game.Reach(() => game.Stage.SceneName == "LoginChoose");
        game.Play(0.5f);
        Assert.False(game.Stage.FindAny<LoginChoose>()!.wechat.Object.IsActive);
        game.Hand.Tap("Choose/Left/LoginButtons/Facebook");
        game.Reach(() => Core.pd?.id == ada);
    }

    [Fact]
    public async Task Shared_servers_say_why_they_take_no_account_of_a_service_and_let_the_device_in()
    {
        ToLobby(Start(Play, "Ada"));
        Assert.Equal(LoginInfo.GAME_CENTER, Core.loginInfo!.loginType);
        await using var shared = await HarbourServer.Start(new() { Neighbours = false, Host = IPAddress.Loopback });
        var game = Start(Play, "Ada");
        LaunchSettings.Current.server = shared.Address.ToString();
        game.Reach(() => game.Stage.SceneName == "LoginChoose");
        game.Play(0.5f);
        Assert.Contains("--server", game.Question);
        game.AnswerDialog(after: 0.5f);
        game.Hand.Tap("Choose/Left/LoginButtons/Guest");
        game.ReachLobby();
        Assert.Single(shared.World.Accounts.All);
    }

    [Fact]
    public void A_player_made_by_a_social_sign_in_does_not_own_the_device()
    {
        var game = Start(Play, "Ada");
        ToLobby(game);
        var guest = Me.id;
        LaunchSettings.Current.person = "Ben";
        game.ReachLive(() => Harbour.World.IsOnline(guest));
        Core.Logout();
        game.Reach(() => game.Stage.SceneName == "LoginChoose");
        game.ReachLive(() => !Harbour.World.IsOnline(guest));
        game.Play(0.5f);
        game.Hand.Tap("Choose/Left/LoginButtons/Facebook");
        game.Reach(() => Core.pd is { } player && player.id != guest);
        Assert.True(Core.HasSocial());
        Assert.Equal(["unionId"], Harbour.World.Accounts.Find(Me.id)!.gameIds.Keys.Where(static kind => kind != "gcId"));
    }

    [Fact]
    public void WeChat_tells_in_two_steps_who_signs_in()
    {
        var asked = new List<string>();
        Interfere((context, next) =>
        {
            if (!context.Request.Path.StartsWithSegments("/sns")) return next();
            asked.Add(context.Request.Path.Value!);
            return context.Response.WriteAsync(asked.Count switch
            {
                1 => """{"errcode":40029}""",
                2 => """{"access_token":"t","openid":"o"}""",
                _ => """{"openid":"o","unionid":"u","nickname":"Ada"}""",
            });
        });
        var game = Start(Play, "Ada");
        ToLobby(game);
        LaunchSettings.Current.edition.wechat = Harbour.Address.ToString().TrimEnd('/');
        GameConfig.GAME_CHANNEL = GameChannel.APPSTORE;
        SocialAccount.Instance.Init();
        LoginInfo? found = null;
        SocialAccount.Instance.BindSocial(LoginInfo.WECHAT, info => found = info);
        game.Play(1);
        Assert.Null(found);
        Assert.Null(game.Stage.Find("loading"));
        SocialAccount.Instance.BindSocial(LoginInfo.WECHAT, info => found = info);
        game.Reach(() => found != null);
        Assert.Equal((LoginInfo.WECHAT, "o", "u"), (found!.loginType, found.gameId.openId, found.gameId.unionId));
        Assert.Equal(["/sns/oauth2/access_token", "/sns/oauth2/access_token", "/sns/userinfo"], asked);
    }

    sealed class Silent : SdkBehaviour
    {
        public int Ends;
        protected override void HandleTimeout() => Ends++;
        public void Return() => Paused(false);
    }

    [Fact]
    public void A_sign_in_without_an_answer_ends_15_seconds_after_the_return()
    {
        var game = StartInLobby();
        var service = new SceneObject("Service").Add<Silent>();
        service.EnableTimeout();
        game.Play(20);
        service.Return();
        game.Play(14);
        Assert.Equal(0, service.Ends);
        game.Play(20);
        Assert.Equal(1, service.Ends);
        service.EnableTimeout();
        service.Return();
        game.Play(14);
        service.DisableTimeout();
        game.Play(20);
        Assert.Equal(1, service.Ends);
    }
}
