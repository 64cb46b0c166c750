using Tessarn.Engine.Input;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Match;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Notes;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Shared.Base;
using Tessarn.Workbench.Screens;
using Xunit;

namespace Tessarn.Tests.Play;

/// <summary>The small screens beside the road.</summary>
public sealed class ScreenTests : GameTest
{
    [Fact]
    public void Developers_choose_their_servers_and_have_tools()
    {
        var game = StartGame("--mode", "DEV");
        game.Reach(() => game.Stage.SceneName == "ChooseServer");
        game.Play(0.1f);
        game.Hand.Tap("Servers/Test");
        game.ReachLobby();
        Assert.Equal((GameConfigMode.TEST, 300), (GameConfig.GAME_CONFIG_MODE, GameConfig.TradeReqTime));
        TipTools.ShowDebugToolsDailog();
        game.Hand.Tap("debugTools/AutoSendMsg");
        game.Play(2.5f);
        game.Hand.Tap("debugTools/AutoSendMsg");
        game.Hand.Tap("debugTools/Close");
        Assert.InRange(Asked("newChatMsg"), 1, 3);
        GameConfig.SHOWPROFILER = true;
        game.Play(1.2f);
        Assert.StartsWith("fps: 30", game.Stage.FindAny<DebugScreen>()!.label.Text);
        GameConfig.SHOWPROFILER = false;
        Assert.Null(game.Stage.FindAny<DebugScreen>());
    }

    [Fact]
    public void An_edition_with_a_privacy_policy_asks_before_it_signs_in()
    {
        var game = StartGame();
        LaunchSettings.Current.bundleId = "com.Marnox.tessarn.tt";
        game.Reach(() => game.Stage.SceneName == "LoginChoose");
        game.Play(0.1f);
        Assert.False(game.Stage.FindAny<LoginChoose>()!.manualAndPolicy.Active, "There is nothing to read");
        game.Hand.Tap("Choose/Left/Privacy/Confirm");
        Assert.True(TessarnFileMgr.Instance.LoadPrivacy());
        game.Hand.Tap("Choose/Left/Privacy/Normal");
        game.Reach(() => game.Stage.SceneName == "NewLoading");
    }

    /// <summary>Where there is only one way on, Enter and Escape go it, and nobody is asked whether to quit.</summary>
    [Fact]
    public void A_window_that_only_goes_on_does_so_by_enter_and_escape()
    {
        var game = StartInLobby("--account", "regular");
        foreach (var open in new Action<MasterControl>[]
        {
            Open.PopReward, Open.PopReceive, Open.PopCrewReward, Open.PopLevelPrompt, Open.PopIntroduce, Open.PopFestival,
        })
            foreach (var key in new[] { Key.Enter, Key.Escape })
            {
                open(game.Lobby);
                Assert.True(IsOpen());
                game.Play(4);
                game.Hand.Strike(key);
                game.Play(0.1f);
                if (key == Key.Enter) game.Hand.Strike(key);
                game.Play(0.4f);
                Assert.False(IsOpen(), $"{open.Method.Name} {key}");
                Assert.False(TipTools.HasDailog());
                Assert.True(game.IsInLobby);
                // An impatient hand doesn't end up in a battle.
                Assert.Null(game.Stage.FindAny<MatchPop>());

                bool IsOpen() => game.Stage.Find(open.Method.Name + "(Clone)") != null;
            }
    }

    [Fact]
    public void After_a_logout_a_saved_sign_in_is_asked_for_again()
    {
        var game = StartGame();
        LaunchSettings.Current.bundleId = "com.marnoxgame.tessarn.play";
        game.ReachLobby();
        Assert.False(LoginInfo.Load()!.needCreate);
        var id = Me.id;
        News.Room.hasNewNotice = true;
        // A hand shows him what to press next.
        game.Play(2);
        GameCore.Instance.Logout();
        game.Reach(() => game.Stage.SceneName == "LoginChoose");
        game.Play(0.1f);
        game.Hand.Tap("Choose/Left/LoginButtons/Guest");
        game.ReachLobby();
        Assert.Equal((id, false), (Me.id, News.Room.hasNewNotice));
    }

    [Fact]
    public void Escape_leads_home_and_then_asks_whether_to_leave_the_game()
    {
        var game = StartInLobby("--account", "regular");
        game.Play(1);
        game.Hand.Tap("BtnShop");
        game.Play(1);
        Assert.True(game.Lobby.bottomMenu!.CheckIsShop());
        game.Hand.Strike(Key.Escape);
        game.Play(1);
        Assert.Equal((true, false), (game.Lobby.bottomMenu.CheckIsBattle(), TipTools.HasDailog()));
        foreach (var (answer, leaves) in new[] { ("BtnCancel", false), ("BtnRetry", true) })
        {
            game.Hand.Strike(Key.Escape);
            game.Play(0.5f);
            game.AnswerDialog(answer, after: 0.5f);
            Assert.Equal(leaves, game.Stage.Platform.WantsToQuit);
        }
    }
}
