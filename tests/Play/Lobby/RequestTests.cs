using System.Linq.Expressions;
using System.Reflection;
using System.Text.Json;
using Microsoft.AspNetCore.Http;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Platform;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Game.Ui.Popups;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Tessarn.Workbench;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

public sealed class RequestTests : GameTest
{

    DrivenGame InLobby(string account = "regular")
    {
        var game = StartInLobby("--account", account);
        game.Play(1);
        return game;
    }

    [Fact]
    public void Every_command_has_a_function_that_sends_what_the_table_names()
    {
        var game = InLobby();
        var sent = new List<(string Command, JsonElement Body)>();
        Interfere(async (context, next) =>
        {
            if (!context.Request.Path.StartsWithSegments("/lobby")) { await next(); return; }
            using var body = await JsonDocument.ParseAsync(context.Request.Body);
            var command = LobbyCommand.Find(context.Request.Path.Value!.Split('/')[^1])!;
            lock (sent) sent.Add((command.Name, body.RootElement.Clone()));
            const string reply = """{"success":false,"errorCode":13,"ts":1800000000}""";
            await (command.IsPlain ? context.Response.WriteAsync(reply) : Answer(context, reply));
        });

        var functions = typeof(RerodeviIO).GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.DeclaredOnly)
            .Where(static f => f.ReturnType == typeof(void) && f.Name is not ("SendMsg" or "HandleErrorCode" or "ShowBlock")).ToList();
        foreach (var function in functions)
        {
            var before = sent.Count;
            var given = function.GetParameters().ToDictionary(static p => p.Name!, static p => Sample(p.ParameterType, p.Position));
            function.Invoke(null, [.. given.Values]);
            game.Reach(() => sent.Count > before, fault: function.Name);
            // What bears a key's name goes under that key.
            foreach (var (name, value) in given)
                if (value is string or int or bool && sent[before].Body.TryGetProperty(name, out var there))
                    Assert.Equal((function.Name, name, $"{value}"), (function.Name, name, $"{there}"));
        }
        game.Play(1);

        Assert.Equal(LobbyCommand.All.Select(static c => c.Name).Order(), sent.Select(static s => s.Command).Order());
        foreach (var (name, body) in sent)
        {
            var keys = LobbyCommand.Find(name)!.Keys;
            Assert.Equal([.. keys.Select(static k => k.Name), "version"], body.EnumerateObject().Select(static m => m.Name));
            Assert.All(keys, key => Assert.Contains(body.GetProperty(key.Name).ValueKind, Kinds(key.Kind)));
        }
    }

    static JsonValueKind[] Kinds(ValueKind kind) => kind switch
    {
        ValueKind.Text => [JsonValueKind.String],
        ValueKind.Bool => [JsonValueKind.True, JsonValueKind.False],
        ValueKind.List => [JsonValueKind.Array],
        ValueKind.Object => [JsonValueKind.Object],
        _ => [JsonValueKind.Number],
    };

    static object? Sample(Type type, int place) =>
        type == typeof(string) ? $"x{place}"
        : type == typeof(int) ? place
        : type == typeof(bool) ? place % 2 == 0
        : type == typeof(LoginInfo) ? GameCore.Instance.loginInfo
        : typeof(Delegate).IsAssignableFrom(type) ? Nothing(type)
        : Activator.CreateInstance(type);

    /// <summary>A callback of any kind, which does nothing.</summary>
    static Delegate Nothing(Type type)
    {
        var parameters = type.GetMethod("Invoke")!.GetParameters().Select(static p => Expression.Parameter(p.ParameterType));
        return Expression.Lambda(type, Expression.Empty(), parameters).Compile();
    }

    [Theory]
    [InlineData(true), InlineData(false)]
    public void A_purchase_whose_answer_is_lost_is_asked_for_again_and_made_once(bool isSweptAway)
    {
        var game = InLobby();
        var gems = Me.gem;
        var isLost = true;
        Interfere(async (context, next) =>
        {
            var answer = context.Response.Body;
            if (isLost && context.Request.Path.Value!.EndsWith("exchange")) context.Response.Body = new MemoryStream();
            await next();
            if (context.Response.Body != answer) context.Abort();
        });
        ExchangeRes? bought = null;
        // Whoever presses twice buys once.
        var answers = 0;
        foreach (var _ in "12") RerodeviIO.ExchangeMsg(reply => (bought, answers) = (reply, answers + 1), Me.id, 0);
        game.Reach(() => game.Question != null);
        isLost = false;
        if (isSweptAway) TipTools.Reset();
        else game.AnswerDialog();
        game.Reach(() => bought != null);
        game.Play(1);
        Assert.Equal((true, gems - GameDB.gameBase.SHOP.EXCHANGE[0].gem, 1), (bought!.success, bought.gem, answers));
    }

    [Fact]
    public void The_newest_progress_goes_out_and_every_end_is_told()
    {
        var game = InLobby();
        var finished = new List<string>();
        HttpConnection.Instance.RequestFinished += finished.Add;
        RerodeviIO.ChangeGuideMsg(null, Me.id, Progress('1'));
        game.Play(1 / 30f);
        RerodeviIO.ChangeGuideMsg(null, Me.id, Progress('2'));
        RerodeviIO.ChangeGuideMsg(null, Me.id, Progress('3'));
        Interfere("exchange", Close);
        RerodeviIO.ExchangeMsg(_ => Assert.Fail("A closed function answers nobody"), Me.id, 0);
        game.Reach(() => finished.Contains("exchange") && finished.Count(static order => order == "changeGuide") == 2);
        lock (Harbour.World.Gate) Assert.Equal(Progress('3'), Harbour.World.Accounts.Find(Me.id)!.player.gameNewGuide);

        static string Progress(char step) => new(step, GameConfig.GUIDE_CODE);
    }

    [Fact]
    public void On_a_weak_line_each_question_is_asked_once_more_and_only_then_is_the_game_over()
    {
        var game = InLobby();
        var (lost, answers, isDead) = (new List<string>(), 0, false);
        Interfere((context, next) =>
        {
            if (!context.Request.Path.StartsWithSegments("/lobby") || !isDead && lost.Contains(context.Request.Path.Value!)) return next();
            lost.Add(context.Request.Path.Value!);
            context.Abort();
            return Task.CompletedTask;
        });
        RerodeviIO.GetPlayerAccountMsg(_ => answers++, Me.id);
        // Whoever else wants to know the same hears it too.
        foreach (var _ in "12") RerodeviIO.GetMailsMsg(_ => answers++, Me.id);
        RerodeviIO.GetListRoomsMsg(_ => answers++, Me.id, 0);
        game.Reach(() => answers == 4 || TipTools.HasDailog());
        Assert.False(TipTools.HasDailog());
        isDead = true;
        lost.Clear();
        RerodeviIO.GetPlayerAccountMsg(_ => answers++, Me.id);
        game.Reach(static () => TipTools.HasEnded);
        Assert.Equal(2, lost.Count(static path => path == "/lobby/getPlayerAccount"));
    }

    [Fact]
    public void No_log_tells_what_somebody_else_could_sign_in_with()
    {
        var game = InLobby();
        var (console, log) = (Console.Error, new StringWriter());
        Console.SetError(log);
        try
        {
            GameConfig.GAME_CONFIG_MODE = GameConfigMode.DEV;
            Outlog.StartOutLog();
            RerodeviIO.LinkDevice(null, null, "K7Q2ZT");
            RerodeviIO.LoginMsg(static _ => { }, GameCore.Instance.loginInfo!);
            game.Play(2);
        }
        finally { Console.SetError(console); }
        Assert.Contains(GameOrders.Login, log.ToString());
        Assert.DoesNotContain(new[] { "K7Q2ZT", GameCore.Instance.loginInfo!.gameId.udId! }, log.ToString().Contains);
    }

    [Fact]
    public void What_the_server_refuses_is_told_to_the_player()
    {
        var game = InLobby();
        foreach (var _ in "12")
        {
            RerodeviIO.JoinRoomMsg(null, Me.id, "no such room", "");
            game.Reach(() => game.Stage.FindAny<WarnTipModule>() is { spriteBg.Alpha: 1, labelWarn.Text: "The room has closed." }, 5);
            // There is time to read it.
            foreach (var alpha in new[] { 1, 0 })
            {
                game.Play(1.8f);
                Assert.Equal(alpha, game.Stage.FindAny<WarnTipModule>()!.spriteBg.Alpha);
            }
        }
        foreach (var (reason, text) in new[]
        {
            (Refusal.TeamFull, "Team is already full!"), (Refusal.LeaveTeamFirst, "Leave your team first."),
            (Refusal.RefusedLately, "You were rejected or kicked out lately. Ask again later."),
            (Refusal.ClanFull, "Legion is full"), (Refusal.ClanGone, "This legion no longer exists."), (Refusal.LeaveClanFirst, "Leave your legion first."),
            (Refusal.KickInTeam, "This player is in a team and can't be kicked now."), (Refusal.KickLimit, "You can't kick more than 10 players a day."),
            (Refusal.RoomFull, "The room is full."), (Refusal.WrongPassword, "Wrong password."), (Refusal.SideEmpty, "Both sides need a player."),
            (Refusal.GiftUnknown, "There is no such gift code."), (Refusal.GiftUsedUp, "This gift code has been used up."),
            (Refusal.GiftTaken, "You have taken this gift already."),
            (Refusal.MailBlocked, "This player doesn't take your letters."), (Refusal.TooManyTries, "Too many tries. Wait a minute."),
        })
        {
            RerodeviIO.HandleErrorCode(reason);
            Assert.Equal(text, game.Stage.FindAny<WarnTipModule>()!.labelWarn.PlainText.Replace('\u00A0', ' '));
        }
        // Every other reason has words too, but for those that a window of their own tells.
        var silent = typeof(Refusal).GetFields().Where(static reason => reason.IsLiteral).Where(reason =>
        {
            var words = game.Stage.FindAny<WarnTipModule>()!.labelWarn;
            words.Text = "";
            RerodeviIO.HandleErrorCode((int)reason.GetRawConstantValue()!);
            return words.Text.Length == 0;
        }).Select(static reason => reason.Name);
        Assert.Equal(["LinkUnknown", "LinkSameAccount", "LinkSamePlatform", "Blocked", "OutsideAccount"], silent);
    }
}
