/*
 * Tests the search for a battle by answering its two requests in place of the match service.
 * Search starts the game, queues the answers, takes over the requests and starts a MatchGame,
 * whose reports gather in heard. One test instead closes both requests before the game starts, and
 * so meets the login as well.
 */
using Tessarn.Engine.Input;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Match;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Shared.Base;
using Tessarn.Workbench;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>The search for a battle, against a match service that says what the test wants.</summary>
public sealed class MatchTests : GameTest
{
    readonly List<string> heard = [];
    readonly Queue<string> answers = [];

    /// <summary>Begins to search in the lobby. The last answer is given for good.</summary>
    DrivenGame Search(params string[] next)
    {
        var game = StartInLobby("--account", "regular");
        foreach (var answer in next) answers.Enqueue(answer);
        // The login polls the match service too, so its requests are cleared away before the
        // search is counted.
        Requests.Clear();
        Interfere((context, pass) =>
        {
            if (!IsSearch(context.Request.Path.Value!)) return pass();
            string answer;
            // Requests may come in on other threads, hence the lock. The last answer is only
            // peeked at and so repeats; with no answer queued, Peek would throw.
            lock (answers) answer = answers.Count > 1 ? answers.Dequeue() : answers.Peek();
            return Answer(context, $$"""{"serverUrl":"{{answer}}","success":true,"ts":{{GameTime.getTime()}}}""");
        });
        new MatchGame(Me.id, (answer, _) => heard.Add(answer)).StartMatch();
        return game;
    }

    static bool IsSearch(string request) => request is "/lobby/joinMatch" or "/lobby/pollingMatch";

    [Fact]
    public void A_search_asks_every_two_seconds_until_a_server_is_named()
    {
        var game = Search("WAIT", "WAIT", "WAIT", "127.0.0.1:4711");
        var began = game.Stage.Clock.Time;
        game.Reach(() => heard.Contains("127.0.0.1:4711"));
        // The first poll follows the join at once and the others come two seconds apart, so the
        // third falls at about four seconds.
        Assert.InRange(game.Stage.Clock.Time - began, 4, 5);
        // Four answers but three reports: the answer to the join isn't passed on.
        Assert.Equal(["WAIT", "WAIT", "127.0.0.1:4711"], heard);
        Assert.Equal(["/lobby/joinMatch", "/lobby/pollingMatch", "/lobby/pollingMatch", "/lobby/pollingMatch"], Requests.Where(IsSearch));
        Assert.Equal(("127.0.0.1", 4711), (GameConfig.SERVER, GameConfig.BAT_PORT));
        Assert.NotNull(GameCore.Instance.battle);
    }

    [Fact]
    public void Nobody_loses_sight_of_a_search_that_goes_on()
    {
        var game = Search("WAIT");
        game.Lobby.ShowMatchPop();
        game.Play(1);
        game.Hand.Strike(Key.Escape);
        HashSet<string> dots = [];
        for (var time = 0; time < 8; time++)
        {
            game.Play(0.5f);
            dots.Add(game.Stage.FindAny<MatchPop>()!.labelAction.Text);
        }
        var search = game.Stage.FindAny<MatchPop>()!;
        Assert.Equal(("Searching for opponent", true), (search.labelName.PlainText, dots.Count > 2));
        // There is something to read meanwhile.
        Assert.NotEqual("", search.labelTip.Text);
    }

    [Theory]
    [InlineData("somewhere"), InlineData("127.0.0.1:port"), InlineData(":4711")]
    public void An_address_that_is_none_ends_the_search(string address)
    {
        var game = Search("WAIT", address);
        game.Play(5);
        // The end is reported once, and the bad address itself never.
        Assert.Equal(["END"], heard);
        Assert.Null(GameCore.Instance.battle);
    }

    [Fact]
    public void A_search_ends_with_the_player_s_visit()
    {
        var game = Search("WAIT", "WAIT", "END");
        game.Reach(() => heard.Count == 1);
        GameCore.Instance.Logout();
        // Long enough for several more polls; the END that waits in the queue must not be heard.
        game.Play(6);
        Assert.Equal(["WAIT"], heard);
    }

    [Fact]
    public void A_match_service_that_is_closed_keeps_nobody_at_the_login_or_in_the_search()
    {
        // Set up before the start, so the login's own poll fails too.
        Interfere((context, pass) => IsSearch(context.Request.Path.Value!) ? Close(context) : pass());
        var game = StartInLobby("--account", "regular");
        game.Play(2);
        Agree();
        game.Hand.Tap("BtnBattle");
        game.Play(2);
        Agree();
        Assert.Null(game.Stage.FindAny<MatchPop>());
        // One request each from the login and the button: neither is tried again.
        Assert.Equal(["/lobby/pollingMatch", "/lobby/joinMatch"], Requests.Where(IsSearch));

        void Agree()
        {
            Assert.True(TipTools.HasDailog());
            game.Hand.Strike(Key.Enter);
            game.Play(0.5f);
            Assert.False(TipTools.HasDailog());
        }
    }
}
