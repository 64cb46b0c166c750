using Tessarn.Shared.Account;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>Chat and letters.</summary>
public sealed class ChatTests : SocialTest
{
    /// <summary>Each time is a line of the chat, which keeps 800.</summary>
    [Fact]
    public async Task Nobody_drowns_the_chat_by_promoting_and_demoting()
    {
        var founder = await Officer("a");
        var member = await Officer("b");
        await member.Do("joinClan", await harbour.Found(founder, "North Star"));
        for (var i = 0; i < 30; i++) Assert.Equal(0, (await founder.Do(i % 2 == 0 ? "promoteMember" : "demoteMember", member.Id)).Code());
        await founder.Expect(Refusal.TooManyTries, "promoteMember", member.Id);
    }

    [Fact]
    public async Task Gems_in_a_letter_are_paid_for_once_and_not_sent_to_who_ignores_the_sender()
    {
        var sender = await Officer("a");
        var reader = await Officer("b");
        Assert.Equal(900 - 100 - Rules.Postage(100), (await sender.Do("sendMail", reader.Id, "Fair winds!", 100)).Number("gem"));
        Assert.Equal(1000, (await reader.Do("getPlayerAccount")).Number("gem"));
        await reader.Do("reportSpan", sender.Id);
        await sender.Expect(Refusal.MailBlocked, "sendMail", reader.Id, "Fair winds!", 100);
        Assert.Equal(900 - 100 - Rules.Postage(100), (await sender.Do("getPlayerAccount")).Number("gem"));
    }

    [Theory]
    [InlineData("newChatMsg", 30, "Ahoy")]
    [InlineData("createRoom", 10, "")]
    [InlineData("joinClan", 10, "c00000000")]
    [InlineData("sendMail", 10, "", "", 0)]
    public async Task Nobody_asks_for_the_same_without_end(string command, int perMinute, params object?[] arguments)
    {
        using var captain = await Captain.Aboard(harbour, "a+rich");
        for (var times = 0; times < perMinute; times++) Assert.NotEqual(Refusal.TooManyTries, (await captain.Do(command, arguments)).Code());
        await captain.Expect(Refusal.TooManyTries, command, arguments);
        harbour.World.ClockOffset += 60;
        Assert.NotEqual(Refusal.TooManyTries, (await captain.Do(command, arguments)).Code());
    }

    [Fact]
    public async Task A_room_forgets_old_lines_but_not_who_came()
    {
        var host = await Officer("a");
        var guest = await Officer("b");
        var room = await host.OpenRoom();
        await guest.JoinRoom(room);
        for (var line = 1; line <= 210; line++)
        {
            await host.Expect(0, "newRoomMsg", room, "", $"{line}", 1);
            harbour.World.ClockOffset += 2;
        }
        Assert.Equal(["", "", .. Enumerable.Range(11, 200).Select(static line => $"{line}")], await Heard(0));
        Assert.Equal(["209", "210"], await Heard(210));

        async Task<IEnumerable<string>> Heard(int known)
        {
            var news = await guest.Do("listRoomMsg", room, known, 1);
            Assert.Equal(212, news.Number("total"));
            return news.Rows("messages").Select(static m => m.Make<RoomNotice>().message);
        }
    }
}
