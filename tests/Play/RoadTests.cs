using Tessarn.Game.Core;
using Xunit;

namespace Tessarn.Tests.Play;

public sealed class RoadTests : GameTest
{
    const string Ok = "SpriteBg/BtnConfirm";

    static bool IsInLobby(DrivenGame game) => game.Stage.SceneName == "NewOutside";
    static bool Asks(DrivenGame game) => game.Stage.Find("KTD-dailog") != null;

    [Fact]
    public void The_road_leads_to_the_lobby_and_the_same_account_again()
    {
        var game = StartGame();
        Assert.True(game.PlayUntil(() => IsInLobby(game)));
        Assert.Equal(["/version.json", "/lobby/login", "/lobby/joinMatch"], Requests.Where(static r => !r.StartsWith("/socket.io")));
        Assert.Equal(CoreState.MAINUI, GameCore.Instance.state);
        Assert.InRange(game.Stage.Clock.Time, 7, 9);
        var (id, isNew) = (GameCore.Instance.pd!.id, GameCore.Instance.pd.isRookie);
        Assert.Empty(game.Faults);

        game = StartGame();
        Assert.True(game.PlayUntil(() => IsInLobby(game)));
        Assert.Equal((id, true, false), (GameCore.Instance.pd!.id, isNew, GameCore.Instance.pd.isRookie));
    }

    [Theory]
    [InlineData("/version.json"), InlineData("/lobby/login")]
    public async Task Servers_that_fall_silent_and_come_back_are_waited_for(string before)
    {
        var game = StartGame();
        var port = Harbour.Address.Port;
        Harbour.Interfere = (context, next) =>
        {
            if (context.Request.Path == before) context.Abort();
            return next();
        };
        Assert.True(game.PlayUntil(() => Asks(game) || game.Stage.Find("KTDM-dailog") != null));
        Assert.Equal("NewLoading", game.Stage.SceneName);
        await Harbour.DisposeAsync();
        await OpenHarbour(port);
        game.Hand.Tap((Asks(game) ? "KTD-dailog/" : "KTDM-dailog/") + Ok);
        Assert.True(game.PlayUntil(() => IsInLobby(game)));
        Assert.Empty(game.Faults);
    }

    [Theory]
    [InlineData("nonsense"), InlineData("{\"maintenance\":false}"), InlineData(null)]
    public void A_broken_version_document_can_be_asked_for_again(string? document)
    {
        var game = StartGame();
        var isBroken = true;
        Harbour.Interfere = (context, next) =>
        {
            if (!isBroken || context.Request.Path != "/version.json") return next();
            if (document != null) return Microsoft.AspNetCore.Http.HttpResponseWritingExtensions.WriteAsync(context.Response, document);
            context.Response.StatusCode = 500;
            return Task.CompletedTask;
        };
        Assert.True(game.PlayUntil(() => Asks(game)));
        isBroken = false;
        game.Hand.Tap("KTD-dailog/" + Ok);
        Assert.True(game.PlayUntil(() => IsInLobby(game)));
    }
}
