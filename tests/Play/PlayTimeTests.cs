using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Harbour;
using Tessarn.Harbour.Battle;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Protocol.Links;
using Tessarn.Workbench;
using Xunit;

namespace Tessarn.Tests.Play;

public sealed class PlayTimeTests : GameTest
{
    const string Form = "RealNameCertification(Clone)/SpriteBg/";
    const string Adult = "11010519491231002x";
    const int Allowance = 3600;

    static readonly string minor = Identity.Number(DateTime.Today.AddYears(-12));
    readonly MemoryNetwork network = new(1) { Delay = 1 };
    BattleServer? battles;
    DrivenGame game = null!;

    public PlayTimeTests() => StartsAt = At(12, 0, 0);

    protected override HarbourOptions Servers => base.Servers with { PlayTimeRules = true, Battles = battles ??= new(network: network) };

    static DateTime At(int hour, int minute, int second) => DateTime.Today.Add(new(hour, minute, second)).ToUniversalTime();
    bool IsStopped => game.Stage.Find("KTDM-dailog") != null;
    Certificate Certificate => Harbour.World.Accounts.Find(Me.id)!.certificate!;

    void Begin(params string[] options)
    {
        game = StartGame(options);
        Network.Default = network;
    }

    void Identify(string number)
    {
        game.Reach(() => game.Stage.FindAny<CertificationUIScript>() != null);
        game.Play(0.5f);
        Write("FieldName", "Lin Hai");
        Write("FieldId", number);
        game.Hand.Tap(Form + "BtnConfirm");
    }

    void Write(string field, string text)
    {
        game.Hand.Find(Form + field).Get<TextInput>()!.Value = "";
        game.Hand.Tap(Form + field);
        game.Hand.Type(text);
    }

    /// <summary>The account has so many seconds left when the game asks.</summary>
    void Leave(int seconds) => Interfere((context, next) =>
    {
        if (context.Request.Path == "/player/onlinerule") Harbour.Change(() =>
        {
            var known = Harbour.World.Accounts.Open(Me.id)!.certificate!;
            (known.day, known.seconds) = (PlayTime.Today(Harbour.World.Now), Math.Max(known.seconds, Allowance - seconds));
        });
        return next();
    });

    [Fact]
    public void An_adult_shows_an_identity_once_and_is_left_alone()
    {
        StartsAt = At(23, 0, 0);
        Begin("--account", "rich");
        Identify("110105194912310021");
        game.Reach(() => game.Question != null);
        game.AnswerDialog(after: 0.5f);
        Identify(Adult);
        game.ReachLobby();
        game.Play(5);
        Assert.False(IsStopped);

        Begin("--account", "rich");
        game.ReachLobby();
        Assert.DoesNotContain("/player/check", Requests);
    }

    [Fact]
    public void A_minor_is_stopped_to_the_second_in_battle_and_can_t_wait_it_out()
    {
        Begin("--account", "veteran");
        Identify(minor);
        game.ReachLobby();
        Leave(40);
        Begin("--account", "veteran", "--battle", "capture");
        game.Reach(() => AntiAddiction.Instance.isLogin);
        var began = game.Stage.Clock.RealTime;
        game.Reach(() => IsStopped);
        Assert.Equal(CoreState.BATTLE, GameCore.Instance.state);
        Assert.InRange(game.Stage.Clock.RealTime - began, 39.8, 40.2);

        GameCore.Instance.ToRerOdevi();
        game.ReachLobby();
        game.Play(1);
        Assert.True(IsStopped);
        Assert.Equal(Allowance, Certificate.seconds);

        game.AnswerDialog();
        game.Reach(() => game.Stage.SceneName == "NewLoading");
        game.Reach(() => IsStopped);
        game.Play(20);
        Assert.Equal("NewLoading", game.Stage.SceneName);
    }

    [Theory]
    [InlineData(21, 59, 30, true), InlineData(22, 0, 0, false), InlineData(7, 59, 30, false), InlineData(8, 0, 0, true)]
    public void Nights_are_for_sleeping(int hour, int minute, int second, bool getsIn)
    {
        StartsAt = At(hour, minute, second);
        Begin("--account", "rich");
        Identify(minor);
        game.Reach(() => game.IsInLobby || IsStopped);
        Assert.Equal(getsIn, game.IsInLobby);
        if (hour != 21) return;
        game.Reach(() => IsStopped);
        Assert.Equal(At(22, 0, 0), game.Stage.Clock.UtcNow, TimeSpan.FromSeconds(1.1));
    }

    [Fact]
    public void Time_away_is_not_counted_and_a_new_start_gives_none_back()
    {
        Begin("--account", "rich");
        Identify(minor);
        game.ReachLobby();
        var before = AntiAddiction.Instance.stateInfo.onlineTime;
        GameCore.Instance.OnPuase(true);
        game.Play(30);
        Assert.Equal(before, AntiAddiction.Instance.stateInfo.onlineTime);
        GameCore.Instance.OnPuase(false);
        game.Play(10);
        var played = AntiAddiction.Instance.stateInfo.onlineTime;
        Assert.InRange(played, before + 9, before + 10);
        game.Stage.Clock.Scale = 2;
        game.Play(10);
        game.Stage.Clock.Scale = 1;
        Assert.InRange(AntiAddiction.Instance.stateInfo.onlineTime, played + 9, played + 11);
        played = AntiAddiction.Instance.stateInfo.onlineTime;

        GameCore.Instance.ReStart();
        game.Play(1);
        game.ReachLobby();
        Assert.Equal(played, AntiAddiction.Instance.rule!.online_data!.online_ts);
        Assert.Equal(played, Certificate.seconds);

        game.Play(5);
        game.Stage.Quit();
        // The game waits a second for the servers, and a busy machine may take longer.
        Assert.True(SpinWait.SpinUntil(() => Certificate.seconds == played + AntiAddiction.Instance.stateInfo.onlineTime, TimeSpan.FromMinutes(1)));
    }

    [Fact]
    public void A_service_that_refuses_lets_nobody_in()
    {
        Begin("--account", "rich");
        Interfere(static (context, next) =>
        {
            // A stranger's cookie: the lobby knows no such session.
            if (context.Request.Path == "/player/find") context.Request.Headers.Cookie = "harbour=stranger";
            return next();
        });
        game.Reach(() => IsStopped);
        Assert.Equal("NewLoading", game.Stage.SceneName);
    }
}
