using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>Commands: each is there, is carried out once, and only for whom it belongs to.</summary>
public sealed class LobbyTests : AccountTest
{
    [Fact]
    public void Every_command_of_the_table_is_carried_out() =>
        Assert.Equal(LobbyCommand.All.Select(static c => c.Name).Where(static n => n != GameOrders.Login).Order(), Commands.All.Keys.Order());

    [Fact]
    public void Every_command_answers_with_the_record_that_the_game_reads() => Assert.All(Commands.All, static command =>
        Assert.Equal(LobbyCommand.Find(command.Key)!.Reply, command.Value.Method.ReturnType));

    [Fact]
    public async Task A_repeated_request_gets_the_first_answer_and_buys_once()
    {
        using var captain = await Captain.Aboard(harbour, "a");
        harbour.Grant(captain, static p => p.gem = 5000);
        var price = shown.shop.buyGold[0].gem;
        var body = new Dictionary<string, object?> { ["id"] = captain.Id, ["exchangeIdx"] = 0, ["version"] = "3.1.2" };
        var first = await captain.Send("exchange", body);
        body["retry"] = true;
        Assert.Equal(first.ToString(), (await captain.Send("exchange", body)).ToString());
        Assert.Equal(5000 - price, (await captain.Do("getPlayerAccount")).Number("gem"));

        // Whoever goes on has read the answer: the same request later is a new one.
        var last = (await captain.Do("buyShip2", 1, 0)).Number("gem");
        Assert.Equal(last - price, (await captain.Send("exchange", body)).Number("gem"));
    }

    [Fact]
    public async Task Each_device_of_an_account_repeats_its_own_request()
    {
        using var captain = await Captain.Aboard(harbour, "a");
        using var second = await Captain.Aboard(harbour, "b");
        await Link(second, captain);
        Assert.Equal(captain.Id, (await second.Login()).Text("id"));
        harbour.Grant(captain, static p => p.gem = 5000);
        var price = shown.shop.buyGold[0].gem;
        var (body, key) = (new Dictionary<string, object?> { ["id"] = captain.Id, ["exchangeIdx"] = 0 }, "lost");
        var bought = (await captain.Send("exchange", body, key)).Number("gem");
        await second.Login();
        Assert.Equal(bought - price, (await second.Do("exchange", 0)).Number("gem"));
        // What the first fetches beside it has an answer of its own.
        await captain.Expect(0, "changeGuide", new string('1', GameConfig.GUIDE_CODE));
        // Also a game that was started anew meanwhile, again and again: the other device stays signed in.
        for (var start = 0; start < 10; start++) await captain.Login();
        Assert.Equal(bought, (await captain.Send("exchange", new(body) { ["retry"] = true }, key)).Number("gem"));
        foreach (var device in new[] { captain, second }) Assert.Equal(bought - price, (await device.Do("getPlayerAccount")).Number("gem"));
    }

    [Theory]
    [InlineData("""{"id":"@","exchangeIdx":"0"}""")]
    [InlineData("""{"id":"@","exchangeIdx":0,"gold":5}""")]
    [InlineData("""{"id":"@","exchangeIdx":99999999999}""")]
    [InlineData("""{"id":"@","exchangeIdx":-1}""")]
    [InlineData("""{"id":"@"}""")]
    [InlineData("""{"id":"p00000001","exchangeIdx":0}""")]
    public async Task A_request_that_does_not_fit_changes_nothing(string body)
    {
        using var captain = await Captain.Aboard(harbour, "a");
        var arguments = JSON.Load(body.Replace("@", captain.Id)).Members.ToDictionary(static m => m.Key, static m => (object?)m.Value);
        Assert.Equal(Refusal.Failed, (await captain.Send("exchange", arguments)).Code());
        Assert.Equal(200, (await captain.Do("getPlayerAccount")).Number("gem"));
    }

    [Fact]
    public async Task Nobody_acts_without_a_session()
    {
        using var captain = await Captain.Aboard(harbour, "a");
        using var stranger = new Captain(harbour, "b");
        Assert.Equal(Refusal.Failed, (await stranger.Send("exchange", new() { ["id"] = captain.Id, ["exchangeIdx"] = 0 })).Code());
    }
}
