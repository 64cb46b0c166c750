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
        using var leader = await Officer("a");
        using var other = await Officer("b");
        harbour.Grant(leader, static p => p.score = Rules.ClanTrophies);
        var clan = (await leader.Do("createClan", "North Star", "", "SE", 0, 2, 0))["clan"]!.ToString();
        await other.Do("joinClan", clan);
        var team = (await leader.Do("createTeam", "", 0, 1, Array.Empty<object>(), 0))["teamId"]!.ToString();
        Assert.Equal(Refusal.InRoomOrTeam, (await leader.Do("joinMatch", Array.Empty<object>(), 0, "1.0.0")).Code());
        harbour.World.ClockOffset += GameConfig.TeamBattleTime - 10;
        Assert.True((await leader.Do("teamMatch", team, 1, 0, "1.0.0")).Succeeded());
        // Whoever wants to leave now comes too late.
        Assert.True((await leader.Do("leaveTeam", 0, team))["isBattle"]!.Make<bool>());
        Assert.True((await other.Do("getTeam", team))["isBattle"]!.Make<bool>());
        Assert.Equal("127.0.0.1:8102", (await leader.Do("pollingMatch"))["serverUrl"]!.ToString());
        harbour.World.ClockOffset += GameConfig.TeamBattleTime - 50;
        var late = (await other.Do("createTeam", "", 0, 1, Array.Empty<object>(), 0))["teamId"]!.ToString();
        battles.End(isWon: false);
        var line = JSON.Load((await leader.Do("getChatMsg", clan, 1))["messages"]!.Items.Last().ToString());
        Assert.Equal(((int)BaseMsgType.BattleResult, 0), (line.Number("msgType"), line["msg"]!.Number("result")));
        // The losing side has its best player, too.
        Assert.True(line["msg"]!["players"]!.Items.Single()["mvp"]!.Make<bool>());
        // By the time that a team has expired its members may be in other battles.
        harbour.World.ClockOffset += GameConfig.TeamBattleTime;
        Assert.Equal(Refusal.TeamGone, (await other.Do("teamMatch", late, 1, 0, "1.0.0")).Code());
        Assert.True((await other.Do("joinMatch", Array.Empty<object>(), 0, "1.0.0")).Succeeded());
    }

    [Theory, InlineData(5, 7, true), InlineData(7, 5, true), InlineData(5, 8, false), InlineData(9, 12, false), InlineData(10, 21, true)]
    public async Task A_team_takes_who_is_near_its_leader_s_league_and_at_the_top_everybody(int leader, int mate, bool isTaken)
    {
        var (a, b) = (await Officer("a"), await Officer("b"));
        harbour.Grant(a, static p => p.score = Rules.ClanTrophies);
        await b.Do("joinClan", (await a.Do("createClan", "North Star", "", "SE", 0, 2, 0))["clan"]!.ToString());
        foreach (var (captain, league) in new[] { (a, leader), (b, mate) }) harbour.Grant(captain, p => p.arena = league);
        var team = (await a.Do("createTeam", "", 0, 1, Array.Empty<object>(), 0))["teamId"]!.ToString();
        Assert.Equal(isTaken, (await b.Do("joinTeam", "", 1, 0, team, Array.Empty<object>(), 0)).Succeeded());
    }

    [Fact]
    public async Task A_room_asks_for_its_password_and_sails_side_against_side()
    {
        using var host = await Officer("a");
        using var guest = await Officer("b");
        var room = (await host.Do("createRoom", "4711", Array.Empty<object>()))["roomId"]!.ToString();
        Assert.Equal("*", JSON.Load((await guest.Do("listRooms", 0))["rooms"]!.Items.Single().ToString())["password"]!.ToString());
        Assert.Equal(Refusal.WrongPassword, (await guest.Do("joinRoom", room, "1", Array.Empty<object>())).Code());
        Assert.True((await guest.Do("joinRoom", room, "4711", Array.Empty<object>())).Succeeded());
        Assert.Equal(Refusal.Failed, (await guest.Do("changeRoomMember", room, 0, 1)).Code());
        await host.Do("changeRoomMember", room, 1, 0);
        Assert.True((await host.Do("roomMatch", room, 0, "1.0.0")).Succeeded());
        Assert.Equal([(1, true), (2, true)], battles.Open[^1].Order.Captains.Select(static c => (c.Team, c.Choose)));
        Assert.Equal("127.0.0.1:8102", (await guest.Do("pollingMatch"))["serverUrl"]!.ToString());
        // Nobody is offered a room that has sailed.
        Assert.Empty((await guest.Do("listRooms", 0))["rooms"]!.Items);
        Assert.Equal([RoomAction.join, RoomAction.join, RoomAction.change, RoomAction.battle], (await guest.Do("listRoomMsg", room, 0, 1))["messages"]!.Items.Select(static m => (RoomAction)JSON.Load(m.ToString()).Number("action")));
        battles.End(isWon: false);
        Assert.True((await guest.Do("getBattleResult"))["isCustom"]!.Make<bool>());
        Assert.Empty(harbour.World.Rooms.All);
    }

    [Theory]
    [InlineData("4711", 0), InlineData("", Refusal.SideEmpty)]
    public async Task Friends_on_one_side_sail_against_computer_players_where_nobody_else_can_come(string password, int refusal)
    {
        using var host = await Officer("a");
        using var guest = await Officer("b");
        var room = (await host.Do("createRoom", password, Array.Empty<object>()))["roomId"]!.ToString();
        await guest.Do("joinRoom", room, password, Array.Empty<object>());
        Assert.Equal(refusal, (await host.Do("roomMatch", room, 0, "1.0.0")).Code());
    }

    [Fact]
    public async Task Who_was_sent_out_of_a_room_reads_no_further_until_he_is_back()
    {
        using var host = await Officer("a");
        using var guest = await Officer("b");
        await guest.Do("joinMatch", Array.Empty<object>(), 0, "1.0.0");
        var room = (await host.Do("createRoom", "", Array.Empty<object>()))["roomId"]!.ToString();
        await guest.Do("joinRoom", room, "", Array.Empty<object>());
        // With others he searches for no battle of his own.
        Assert.Equal("END", (await guest.Do("pollingMatch"))["serverUrl"]!.ToString());
        await host.Do("changeRoomMember", room, 1, (int)RoomHostOperate.kick);
        Assert.True((await host.Do("newRoomMsg", room, "", "Gone at last.", 0)).Succeeded());
        Assert.Equal([RoomAction.join, RoomAction.join, RoomAction.kick], await Read());
        await guest.Do("joinRoom", room, "", Array.Empty<object>());
        Assert.Equal([RoomAction.join, RoomAction.join, RoomAction.kick, RoomAction.chat, RoomAction.join], await Read());

        async Task<IEnumerable<RoomAction>> Read() => (await guest.Do("listRoomMsg", room, 0, 1))["messages"]!.Items.Select(static m => (RoomAction)JSON.Load(m.ToString()).Number("action"));
    }
}
