using Microsoft.AspNetCore.Http;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Services;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Workbench;
using Xunit;

namespace Tessarn.Tests.Play;

/// <summary>The lobby's two queues, against servers that answer as they should not.</summary>
public sealed class QueueTests : GameTest
{
    readonly List<string> bodies = [];
    DrivenGame game = null!;

    /// <summary>In the lobby, with the next answers to "findPlayer" replaced by these statuses; 0 breaks the connection off.</summary>
    void Begin(params int[] statuses)
    {
        game = StartInLobby();
        var left = new Queue<int>(statuses);
        Interfere(async (context, next) =>
        {
            if (context.Request.Path == "/lobby/findPlayer")
            {
                context.Request.EnableBuffering();
                var body = await new StreamReader(context.Request.Body, leaveOpen: true).ReadToEndAsync();
                lock (bodies) bodies.Add(body);
                context.Request.Body.Position = 0;
                if (left.TryDequeue(out var status))
                {
                    if (status == 0) { context.Abort(); return; }
                    context.Response.StatusCode = status;
                    if (status != 503) return;
                }
            }
            await next();
        });
    }

    int Ask(bool showLoading)
    {
        var answers = 0;
        RerodeviIO.SendMsg(GameOrders.GetUserInfo, _ => answers++, showLoading, RerodeviIO.Pack("id", Me.id));
        game.Play(1);
        return answers;
    }

    [Fact]
    public void A_lost_command_is_sent_again_when_the_player_says_so()
    {
        Begin(0);
        Assert.Equal(0, Ask(showLoading: true));
        Assert.Equal(TextTool.Instance.Text(FontDB.SERVER_BUSY), game.Question);
        game.AnswerDialog(after: 1);
        Assert.Equal(2, bodies.Count);
        Assert.Equal(bodies[0][..^1] + ",\"retry\":true}", bodies[1]);
        Assert.Null(game.Question);
        Assert.Equal(1, Ask(showLoading: true));
    }

    [Fact]
    public void In_the_background_it_is_sent_again_once_and_then_the_game_restarts()
    {
        Begin(0, 0);
        Assert.Equal(0, Ask(showLoading: false));
        Assert.Equal((2, TextTool.Instance.Text(FontDB.SERVER_BUSY)), (bodies.Count, game.Question));
        game.AnswerDialog();
        game.Reach(() => game.Stage.SceneName == "NewLogin");
        game.ReachLobby();
    }

    [Theory]
    [InlineData(404, 1, FontDB.DIS_MODLE)]
    [InlineData(500, 0, FontDB.DATA_ERR, true)]
    [InlineData(500, 0, FontDB.DATA_ERR, true, false)]
    [InlineData(503, 1, null)]
    public void Each_status_has_its_answer(int status, int answers, string? text, bool isTheEnd = false, bool showLoading = true)
    {
        Begin(status);
        Assert.Equal(answers, Ask(showLoading));
        Assert.Equal((TextTool.Instance.LanguageForUI(text), isTheEnd), (game.Question, game.Hand.Sees("KTDM-dailog")));
    }

    // Who asks for whom, who is asked for, and whose answers come.
    [Theory]
    [InlineData(true, "1 2 1", "1", "1")]
    [InlineData(false, "1 2 1 3", "2 1 3", "2 1 1 3")]
    public void A_command_that_waits_already_is_not_asked_for_twice(bool showLoading, string asked, string sent, string answered)
    {
        Begin();
        var answers = new List<string>();
        foreach (var id in asked.Split(' '))
            RerodeviIO.SendMsg(GameOrders.GetUserInfo, _ => answers.Add(id), showLoading, RerodeviIO.Pack("id", id));
        game.Play(1);
        Assert.Equal(sent, string.Join(' ', bodies.Select(static body => JSON.Load(body)["id"])));
        Assert.Equal(answered, string.Join(' ', answers));
    }

    [Fact]
    public void What_was_asked_for_before_a_restart_finds_nobody()
    {
        Begin();
        var answers = 0;
        foreach (var showLoading in new[] { true, false, true })
        {
            var command = showLoading ? GameOrders.GetUserInfo : GameOrders.GetPlayerAccount;
            RerodeviIO.SendMsg(command, _ => answers++, showLoading, RerodeviIO.Pack("id", Me.id));
        }
        game.Stage.Frame(0.01);
        GameCore.Instance.ReStart();
        game.Reach(() => game.Stage.SceneName == "NewLogin");
        game.ReachLobby();
        Assert.Equal((0, null), (answers, game.Question));
    }

    [Fact]
    public void Every_line_of_chat_is_sent()
    {
        game = StartInLobby();
        for (var i = 0; i < 3; i++) RerodeviIO.SendChatMsg(Me.id, "Ready?");
        game.Play(1);
        Assert.Equal(3, Asked("newChatMsg"));
    }
}
