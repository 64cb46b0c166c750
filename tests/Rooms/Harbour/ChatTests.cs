using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>Chat and letters.</summary>
public sealed class ChatTests : SocialTest
{
    /// <summary>Each time is a line of the chat, which keeps 800.</summary>
    [Fact]
    public async Task Nobody_drowns_the_chat_by_promoting_and_demoting()
    {
        using var founder = await Officer("a");
        using var member = await Officer("b");
        harbour.Grant(founder, static p => p.score = Rules.ClanTrophies);
        await member.Do("joinClan", (await founder.Do("createClan", "North Star", "", "SE", 0, 0, 0))["clan"]!.ToString());
        for (var i = 0; i < 30; i++) Assert.Equal(0, (await founder.Do(i % 2 == 0 ? "promoteMember" : "demoteMember", member.Id)).Code());
        Assert.Equal(Refusal.TooManyTries, (await founder.Do("promoteMember", member.Id)).Code());
    }

    [Fact]
    public async Task Gems_in_a_letter_are_paid_for_once_and_not_sent_to_who_ignores_the_sender()
    {
        using var sender = await Officer("a");
        using var reader = await Officer("b");
        Assert.Equal(900 - 100 - Rules.Postage(100), (await sender.Do("sendMail", reader.Id, "Fair winds!", 100)).Number("gem"));
        Assert.Equal(1000, (await reader.Do("getPlayerAccount")).Number("gem"));
        await reader.Do("reportSpan", sender.Id);
        Assert.Equal(Refusal.MailBlocked, (await sender.Do("sendMail", reader.Id, "Fair winds!", 100)).Code());
        Assert.Equal(900 - 100 - Rules.Postage(100), (await sender.Do("getPlayerAccount")).Number("gem"));
    }

    [Theory]
    [InlineData("newChatMsg", 30, "Ahoy")]
    [InlineData("createRoom", 10, "", null)]
    [InlineData("joinClan", 10, "c00000000")]
    [InlineData("sendMail", 10, "", "", 0)]
    public async Task Nobody_asks_for_the_same_without_end(string command, int perMinute, params object?[] arguments)
    {
        using var captain = await Captain.Aboard(harbour, "a+rich");
        for (var times = 0; times < perMinute; times++) Assert.NotEqual(Refusal.TooManyTries, (await captain.Do(command, arguments)).Code());
        Assert.Equal(Refusal.TooManyTries, (await captain.Do(command, arguments)).Code());
        harbour.World.ClockOffset += 60;
        Assert.NotEqual(Refusal.TooManyTries, (await captain.Do(command, arguments)).Code());
    }

    [Fact]
    public async Task A_room_forgets_old_lines_but_not_who_came()
    {
        using var host = await Officer("a");
        using var guest = await Officer("b");
        var room = (await host.Do("createRoom", "", Array.Empty<object>()))["roomId"]!.ToString();
        await guest.Do("joinRoom", room, "", Array.Empty<object>());
        for (var line = 1; line <= 210; line++)
        {
            Assert.True((await host.Do("newRoomMsg", room, "", $"{line}", 1)).Succeeded());
            harbour.World.ClockOffset += 2;
        }
        Assert.Equal(["", "", .. Enumerable.Range(11, 200).Select(static line => $"{line}")], await Heard(0));
        Assert.Equal(["209", "210"], await Heard(210));

        async Task<IEnumerable<string>> Heard(int known)
        {
            var news = await guest.Do("listRoomMsg", room, known, 1);
            Assert.Equal(212, news.Number("total"));
            return news["messages"]!.Items.Select(static m => JSON.toClass<RoomNotice>(m.ToString()).message);
        }
    }
}
