using System.Text;
using Tessarn.Harbour;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Base;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

public sealed class IdentityTests
{
    [Fact]
    public async Task Who_shows_an_identity_may_play_and_comes_of_age()
    {
        await using var harbour = (await HarbourServer.Start(new HarbourOptions { Seed = 7, Neighbours = false, PlayTimeRules = true })).AtNoon();
        using var captain = await Captain.Aboard(harbour, "a+vip");
        using var other = await Captain.Aboard(harbour, "b+vip");
        Variant? Ask(string route, string number = "", int played = 0, Captain? of = null)
        {
            var body = JSON.Dump(new Dictionary<string, object>
            {
                ["game_player_id"] = (of ?? captain).Id, ["game_player_name"] = "Lin Hai", ["game_player_idcard"] = number, ["bt"] = 0, ["online_duration"] = played,
            });
            var session = captain.Cookie.Split('=')[1];
            return Replies.Unpack(PlayTime.Handle(harbour.World, harbour.Lobby, route, Encoding.UTF8.GetBytes(body), session))["data"];
        }
        Variant Today() => Ask("onlinerule")!["online_data"]!;
        bool IsMinor() => Ask("onlinerule")!["online_data"] != null;
        async Task<bool> MayPlay() => (await captain.Search()).Succeeded();

        Assert.False(await MayPlay());
        var number = Identity.Number(DateTime.Today.AddYears(-18).AddDays(3));
        // A slip of the pen is no identity.
        Ask("check", number[..^1] + (number[^1] == '1' ? '2' : '1'));
        Assert.False(await MayPlay());
        Ask("check", number);
        Assert.True(await MayPlay() && IsMinor());
        // Nor does anybody grow older by his father's, or play on somebody else's time.
        Ask("check", Identity.Number(DateTime.Today.AddYears(-40)));
        Assert.True(IsMinor());
        Assert.Null(Ask("find", of: other));
        // Each report counts from the visit's begin, and the day's visits together.
        foreach (var (played, today) in new[] { (600, 600), (900, 1500) })
        {
            foreach (var seconds in new[] { played / 2, played }) Ask("loginout", played: seconds);
            Assert.Equal((today, 3600), (Today().Number("online_ts"), Today().Number("cur_day_online_limit_ts")));
        }
        harbour.World.ClockOffset += 86400;
        Assert.Equal(0, Today().Number("online_ts"));
        harbour.World.ClockOffset += 3 * 86400;
        Assert.False(IsMinor());

        // Before the day was kept: a minor is asked once more, and gains no second hour by it.
        harbour.Change(() =>
            harbour.World.Accounts.Open(captain.Id)!.certificate = new() { pi = "p", day = PlayTime.Today(harbour.World.Now), seconds = 3000 });
        Assert.Null(Ask("find")!["identity_player"]);
        Assert.False(await MayPlay());
        Ask("check", Identity.Number(DateTime.Today.AddYears(-12)));
        Assert.Equal(3000, Today().Number("online_ts"));
        harbour.Change(() => harbour.World.Accounts.Open(captain.Id)!.certificate = new() { isAdult = true });
        Assert.True(await MayPlay() && !IsMinor());
    }
}
