using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>Rooms and teams, in which friends gather.</summary>
public sealed class RoomTests : SocialTest
{
    [Fact]
    public async Task A_clan_hears_of_a_team_s_battle_also_when_others_gather_before_its_end()
    {
        var leader = await Officer("a");
        var other = await Officer("b");
        var clan = await harbour.Found(leader, "North Star");
        await other.Do("joinClan", clan);
        var team = await leader.OpenTeam();
        Assert.Equal(Refusal.InRoomOrTeam, (await leader.Search()).Code());
        harbour.World.ClockOffset += GameConfig.TeamBattleTime - 10;
        await leader.Expect(0, "teamMatch", team, 1);
        // Whoever wants to leave now comes too late.
        Assert.True((await leader.Do("leaveTeam", 0, team))["isBattle"]!.Make<bool>());
        Assert.True((await other.Do("getTeam", team))["isBattle"]!.Make<bool>());
        Assert.Equal("127.0.0.1:8102", (await leader.Do("pollingMatch")).Text("serverUrl"));
        harbour.World.ClockOffset += GameConfig.TeamBattleTime - 50;
        var late = await other.OpenTeam();
        battles.End(isWon: false);
        var line = (await leader.Do("getChatMsg", clan, 1)).Rows("messages")[^1];
        Assert.Equal(((int)BaseMsgType.BattleResult, 0), (line.Number("msgType"), line["msg"]!.Number("result")));
        // The losing side has its best player, too.
        Assert.True(line["msg"]!.Rows("players").Single()["mvp"]!.Make<bool>());
        // By the time that a team has expired its members may be in other battles.
        harbour.World.ClockOffset += GameConfig.TeamBattleTime;
        await other.Expect(Refusal.TeamGone, "teamMatch", late, 1);
        Assert.Equal(0, (await other.Search()).Code());
    }

    [Fact]
    public async Task A_room_asks_for_its_password_and_sails_side_against_side()
    {
        var host = await Officer("a");
        var guest = await Officer("b");
        var room = await host.OpenRoom("4711");
        Assert.Equal("*", (await guest.Do("listRooms", 0)).Rows("rooms").Single().Text("password"));
        await guest.Expect(Refusal.WrongPassword, "joinRoom", room, "1");
        Assert.Equal(0, (await guest.JoinRoom(room, "4711")).Code());
        await guest.Expect(Refusal.Failed, "changeRoomMember", room, 0, 1);
        await host.Do("changeRoomMember", room, 1, 0);
        await host.Expect(0, "roomMatch", room);
        Assert.Equal([(1, true), (2, true)], battles.Open[^1].Order.Captains.Select(static c => (c.Team, c.Choose)));
        Assert.Equal("127.0.0.1:8102", (await guest.Do("pollingMatch")).Text("serverUrl"));
        // Nobody is offered a room that has sailed.
        Assert.Empty((await guest.Do("listRooms", 0)).Rows("rooms"));
        Assert.Equal([RoomAction.join, RoomAction.join, RoomAction.change, RoomAction.battle], await Read(guest, room));
        battles.End(isWon: false);
        Assert.True((await guest.Do("getBattleResult"))["isCustom"]!.Make<bool>());
        Assert.Empty(harbour.World.Rooms.All);
    }

    [Theory]
    [InlineData("4711", 0), InlineData("", Refusal.SideEmpty)]
    public async Task Friends_on_one_side_sail_against_computer_players_where_nobody_else_can_come(string password, int refusal)
    {
        var host = await Officer("a");
        var guest = await Officer("b");
        var room = await host.OpenRoom(password);
        await guest.JoinRoom(room, password);
        Assert.Equal(refusal, (await host.Do("roomMatch", room)).Code());
    }

    [Fact]
    public async Task Who_was_sent_out_of_a_room_reads_no_further_until_he_is_back()
    {
        var host = await Officer("a");
        var guest = await Officer("b");
        await guest.Search();
        var room = await host.OpenRoom();
        await guest.JoinRoom(room);
        // With others he searches for no battle of his own.
        Assert.Equal("END", (await guest.Do("pollingMatch")).Text("serverUrl"));
        await host.Do("changeRoomMember", room, 1, (int)RoomHostOperate.kick);
        await host.Expect(0, "newRoomMsg", room, "", "Gone at last.", 0);
        Assert.Equal([RoomAction.join, RoomAction.join, RoomAction.kick], await Read(guest, room));
        await guest.JoinRoom(room);
        Assert.Equal([RoomAction.join, RoomAction.join, RoomAction.kick, RoomAction.chat, RoomAction.join], await Read(guest, room));
    }

    /// <summary>What has happened in a room, as a guest reads it there.</summary>
    static async Task<IEnumerable<RoomAction>> Read(Captain guest, string room) =>
        (await guest.Do("listRoomMsg", room, 0, 1)).Rows("messages").Select(static line => (RoomAction)line.Number("action"));
}
