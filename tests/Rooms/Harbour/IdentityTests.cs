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
        await using var harbour = await HarbourServer.Start(new HarbourOptions { Seed = 7, Neighbours = false, PlayTimeRules = true });
        using var captain = await Captain.Aboard(harbour, "a+vip");
        Variant? Ask(string route, string number = "")
        {
            var body = JSON.Dump(new Dictionary<string, object> { ["game_player_id"] = captain.Id, ["game_player_name"] = "Lin Hai", ["game_player_idcard"] = number });
            return JSON.Load(Encoding.UTF8.GetString(SecureTools.DecompressFileLZMA(PlayTime.Handle(harbour.World, harbour.Lobby, route, Encoding.UTF8.GetBytes(body), captain.Cookie.Split('=')[1]))!))["data"];
        }
        bool IsMinor() => Ask("onlinerule")!["online_data"] != null;
        async Task<bool> MayPlay() => (await captain.Do("joinMatch", Array.Empty<object>(), 0, "1.0.0")).Succeeded();

        Assert.False(await MayPlay());
        Ask("check", Identity.Number(DateTime.Today.AddYears(-18).AddDays(2)));
        Assert.True(await MayPlay() && IsMinor());
        harbour.World.ClockOffset += 3 * 86400;
        Assert.False(IsMinor());

        // Before the day was kept: a minor is asked once more, and gains no second hour by it.
        harbour.Lobby.Do(() => harbour.World.Accounts.Open(captain.Id)!.certificate = new() { pi = "p", day = PlayTime.Today(harbour.World.Now), seconds = 3000 });
        Assert.Null(Ask("find")!["identity_player"]);
        Assert.False(await MayPlay());
        Ask("check", Identity.Number(DateTime.Today.AddYears(-12)));
        Assert.Equal(3000, Ask("onlinerule")!["online_data"]!.Number("online_ts"));
        harbour.Lobby.Do(() => harbour.World.Accounts.Open(captain.Id)!.certificate = new() { isAdult = true });
        Assert.True(await MayPlay() && !IsMinor());
    }
}
