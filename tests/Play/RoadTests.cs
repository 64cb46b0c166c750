using Microsoft.AspNetCore.Http;
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Shared.Base;
using Xunit;

namespace Tessarn.Tests.Play;

public sealed class RoadTests : GameTest
{

    [Fact]
    public void The_road_leads_to_the_lobby_and_the_same_account_again()
    {
        var game = StartGame();
        game.Reach(() => game.Stage.SceneName == "NewLoading");
        game.Play(0.5f);
        var road = game.Stage.FindAny<LoadScene>()!;
        Assert.Equal("V" + GameConfig.MAIN_VERSION, road.version.Text);
        Assert.Matches("^Tip: .{9,}", road.labelTips.PlainText);
        Assert.InRange(road.progressLoad.Value, 0.1f, 0.2f);
        // A question that comes up here would lie over what follows.
        game.Hand.Strike(Key.Escape);
        Assert.Null(game.Question);
        game.ReachLobby();
        Assert.Equal(["/version.json", "/lobby/login", "/lobby/joinMatch"], Requests.Where(static r => !r.StartsWith("/socket.io")));
        Assert.Equal(CoreState.MAINUI, GameCore.Instance.state);
        Assert.InRange(game.Stage.Clock.Time, 7, 9);
        var (id, isNew) = (Me.id, Me.isRookie);

        game = StartGame();
        game.ReachLobby();
        Assert.Equal((id, true, false), (Me.id, isNew, Me.isRookie));
    }

    [Theory]
    [InlineData("/version.json"), InlineData("/lobby/login")]
    public async Task Servers_that_fall_silent_and_come_back_are_waited_for(string before)
    {
        var game = StartGame();
        var port = Harbour.Address.Port;
        Interfere((context, next) =>
        {
            if (context.Request.Path == before) context.Abort();
            return next();
        });
        game.Reach(() => game.Question != null);
        Assert.Equal("NewLoading", game.Stage.SceneName);
        await Harbour.DisposeAsync();
        await OpenHarbour(port);
        game.AnswerDialog();
        game.ReachLobby();
    }

    [Theory]
    [InlineData("nonsense"), InlineData("{\"maintenance\":false}"), InlineData(null)]
    public void A_broken_version_document_can_be_asked_for_again(string? document)
    {
        var game = StartGame();
        var isBroken = true;
        Interfere((context, next) =>
        {
            if (!isBroken || context.Request.Path != "/version.json") return next();
            if (document != null) return context.Response.WriteAsync(document);
            context.Response.StatusCode = 500;
            return Task.CompletedTask;
        });
        game.Reach(() => game.Question != null);
        isBroken = false;
        game.AnswerDialog();
        game.ReachLobby();
    }

    [Theory, InlineData("https://example.com/news"), InlineData("")]
    public void Who_comes_while_the_servers_rest_reads_why_and_is_led_on(string url)
    {
        Harbour.Maintenance = new() { title = "Dry dock", content = "We are back at noon.", confirm = "Go on", url = url };
        var game = StartGame();
        var recorder = new Recorder();
        game.Stage.Platform = recorder;
        game.Reach(() => game.Question != null);
        game.Play(0.5f);
        var texts = game.Hand.Find("KTDM-dailog").AllBelow<Label>().Where(static label => label.Object.IsActive);
        Assert.Equal(["Dry dock", "We are back at noon.", "Go on"], texts.Select(static label => label.PlainText));
        Harbour.Maintenance = null;
        game.AnswerDialog();
        if (url == "")
        {
            game.ReachLobby();
            return;
        }
        // Whoever has closed the page can open it again.
        game.Play(1);
        game.AnswerDialog();
        Assert.Equal([url, url], recorder.Told);
    }

    [Fact]
    public void An_answer_without_end_is_given_up_before_it_fills_the_memory()
    {
        var megabytes = 0;
        var game = StartGame();
        Interfere(async (context, next) =>
        {
            if (context.Request.Path != "/version.json" || megabytes > 0) await next();
            else for (var part = new byte[1 << 20]; !context.RequestAborted.IsCancellationRequested; megabytes++)
            {
                await context.Response.Body.WriteAsync(part);
                // Writing to a line that was given up takes no time, and the server hears of that a moment later.
                await Task.Delay(1);
            }
        });
        game.Reach(() => game.Question != null);
        game.AnswerDialog();
        game.ReachLobby();
        Assert.InRange(megabytes, 1, 500);
    }

    [Theory]
    [InlineData("""{"success":true,"ts":1,"gold":"much"}""")]
    [InlineData("{")]
    [InlineData("""{"success":true,"ts":1,"id":"x","finishedQuest":[{"tid":-1}]}""")]
    public void An_answer_that_the_game_can_t_use_leads_back_to_its_start(string answer)
    {
        var game = StartGame();
        AnswerTheFirst("login", answer);
        game.Reach(() => game.Question != null);
        game.AnswerDialog();
        game.ReachLobby();
        // Such an answer is a fault, and told.
        game.Faults.Clear();
    }

    [Fact]
    public void Whoever_is_refused_a_match_waits_in_the_lobby()
    {
        var game = StartGame();
        Refuse("joinMatch");
        game.ReachLobby();
    }

    /// <summary>The last visit ended in the middle of a search.</summary>
    [Theory, InlineData("127.0.0.1:4711"), InlineData("END")]
    public void Who_comes_back_while_a_battle_is_looked_for_waits_for_it_on_the_way(string end)
    {
        var game = StartGame("--account", "regular");
        Interfere("pollingMatch", context => Answer(context, Server(Asked("pollingMatch") < 3 ? "WAIT" : end)));
        game.Reach(() => game.Hand.Sees("PanelSearch"));
        if (end == "END")
        {
            game.Reach(() => game.Question != null);
            game.AnswerDialog();
            game.ReachLobby();
        }
        else
        {
            game.Reach(() => GameCore.Instance.battle != null);
            Assert.False(game.Hand.Sees("PanelSearch"));
        }
    }

    /// <summary>There is no lobby for him yet.</summary>
    [Fact]
    public void A_newcomer_who_finds_no_battle_begins_anew_until_there_is_one()
    {
        var game = StartGame();
        var answers = new Queue<string>(["WAIT", "END", "WAIT", "127.0.0.1:4711"]);
        Interfere((context, next) => context.Request.Path.Value switch
        {
            "/lobby/joinMatch" => Answer(context, """{"success":true,"ts":1}"""),
            "/lobby/pollingMatch" => Answer(context, Server(answers.Dequeue())),
            _ => next(),
        });
        game.Reach(() => game.Question != null);
        game.AnswerDialog();
        game.Reach(() => game.Stage.SceneName == "NewLogin");
        game.Reach(() => GameCore.Instance.battle != null);
    }

    [Fact]
    public void Who_can_t_keep_anything_on_this_computer_is_told_so_once_before_he_plays()
    {
        // A file stands where the folder should be.
        var game = StartGame("--data", Path.Combine(typeof(RoadTests).Assembly.Location, "game"));
        game.Reach(() => game.Question != null);
        Assert.StartsWith("Nothing can be saved on this computer.", game.Question);
        game.Play(5);
        Assert.Equal("NewLogin", game.Stage.SceneName);
        game.AnswerDialog();
        game.ReachLobby();
        GameCore.Instance.ReStart();
        game.Reach(() => !game.IsInLobby);
        game.ReachLobby();
        Directory.Delete(LaunchSettings.Current.DataFolder, recursive: true);
    }

    [Fact]
    public void Whoever_is_shut_out_reads_why()
    {
        var game = StartGame("--account", "blocked");
        game.Reach(() => game.Question != null);
        Assert.Equal("This account rests for a year.", game.Question);
    }

    [Fact]
    public async Task An_address_at_which_nobody_answers_is_named_and_tried_again()
    {
        var port = Harbour.Address.Port;
        await Harbour.DisposeAsync();
        var game = StartGame();
        game.Reach(() => game.Question != null);
        Assert.Contains(Harbour.Address.ToString(), game.Question);
        await OpenHarbour(port);
        game.AnswerDialog();
        game.ReachLobby();
    }

    [Fact]
    public void Servers_that_can_t_keep_a_new_captain_say_so_and_are_asked_again()
    {
        var game = StartGame();
        AnswerTheFirst("login", """{"success":false,"errorCode":13,"ts":1}""");
        game.Reach(() => game.Question != null);
        Assert.Equal("NewLoading", game.Stage.SceneName);
        game.AnswerDialog();
        game.ReachLobby();
    }

    /// <summary>Who asks again is answered by the servers.</summary>
    void AnswerTheFirst(string command, string answer) =>
        Interfere((context, next) => context.Request.Path == "/lobby/" + command && Asked(command) == 1 ? Answer(context, answer) : next());

    /// <summary>What the search for a battle answers.</summary>
    static string Server(string address) => $$"""{"success":true,"serverUrl":"{{address}}","ts":1}""";
}
