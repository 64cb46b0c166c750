using Tessarn.Harbour.Battle;
using Tessarn.Shared.Account;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>Who sails with whom, and when.</summary>
public sealed class MatchTests : SocialTest
{
    /// <summary>A battle that was left goes on for minutes.</summary>
    [Fact]
    public async Task Nobody_leaves_one_battle_after_another()
    {
        battles.HaveFought = true;
        using var captain = await Captain.Aboard(harbour, "a");
        for (var i = 0; i < 20; i++) await captain.Search();
        Assert.InRange(battles.Open.Count, 2, 6);
    }

    [Theory, InlineData(true, true, true), InlineData(false, false, false), InlineData(true, false, false)]
    public async Task A_new_captain_trains_three_times_and_enters_the_league_however_they_end(params bool[] ends)
    {
        using var captain = await Captain.Aboard(harbour, "a");
        const int training = 0;
        var open = GameDB.gameBase.ARENA.UNLOCK_MAPS[1].Where(static map => map != training).ToList();
        for (var battle = 1; battle <= 3; battle++)
        {
            var isWon = ends[battle - 1];
            Assert.Equal("WAIT", (await captain.Search()).Text("serverUrl"));
            harbour.World.ClockOffset += 5;
            Assert.Equal("127.0.0.1:8102", (await captain.Do("pollingMatch")).Text("serverUrl"));
            var order = battles.Open[^1].Order;
            Assert.Contains(order.Map, battle == 1 ? [training] : open);
            Assert.Equal(Wishes.ModeOf(ShipDB.GetMapInfo(order.Map)!), order.Mode);
            Assert.True((await captain.Do("getBattleResult"))["empty"]!.Make<bool>());
            battles.End(isWon);
            var result = await captain.Do("getBattleResult");
            Assert.Equal((isWon ? 1 : 0, battle, battle < 3 ? 0 : 1), (result.Number("win"), result.Number("level"), result.Number("arena")));
            Assert.Equal((battle == 3, true), (result.Number("score") >= GameDB.gameBase.ARENA.ARENA_LEVEL[0], result.Number("rank") >= 0));
            Assert.Equal(4 - ends[..battle].Count(static isWon => isWon), result["bonus"]!.Make<Bonus>().chests.Count(static c => c.empty));
            Assert.Equal("END", (await captain.Do("pollingMatch")).Text("serverUrl"));
            // Until then he stands on no list.
            Assert.Equal(battle < 3 ? -1 : 0, (await captain.Do("listTopPlayer", "GLOBAL", 0)).Number("rank"));
        }
        // Its season has just begun.
        var league = await captain.Do("getLeagueData");
        Assert.Equal((1, 0), (league.Number("llvl"), league.Number("leagueChest")));
        var replay = (await captain.Do("listReplays", 0)).Rows("replays")[0];
        Assert.Equal("AQID", (await captain.Do("getReplayContent", replay.Text("battleId"))).Text("replayContent"));
    }

    [Fact]
    public async Task Who_sails_alone_is_now_on_one_side_now_on_the_other()
    {
        var captain = await Officer("a");
        for (var battle = 0; battle < 8; battle++)
        {
            await harbour.Sail(captain);
            battles.End(isWon: true);
        }
        Assert.Equal([1, 2], battles.Open.Select(static b => b.Order.Captains.Single().Team).Distinct().Order());
    }

    [Theory]
    [InlineData(0, 1, 21), InlineData(0, 1, 6, 11, 16, 21), InlineData(3, 4, 4, 5, 5, 6, 6)]
    public async Task Up_to_five_who_press_together_sail_on_one_side_and_more_meet_each_other(int opponents, params int[] leagues)
    {
        var captains = new List<Captain>();
        foreach (var league in leagues)
        {
            captains.Add(await Officer($"{captains.Count}"));
            harbour.Grant(captains[^1], p => p.arena = league);
        }
        foreach (var captain in captains)
        {
            await captain.Search();
            await captain.Do("pollingMatch");
            if (captain == captains[0]) harbour.World.ClockOffset += 3;
        }
        harbour.World.ClockOffset += 3;
        foreach (var captain in captains) Assert.Equal("127.0.0.1:8102", (await captain.Do("pollingMatch")).Text("serverUrl"));
        var order = battles.Open.Single().Order;
        Assert.Equal(opponents, Math.Min(order.Captains.Count(static c => c.Team == 1), order.Captains.Count(static c => c.Team == 2)));
        Assert.Contains(order.Map, GameDB.gameBase.ARENA.UNLOCK_MAPS[leagues[0]]);
        // The computer's captains are a match for the best of them.
        Assert.Equal(leagues[^1], order.Arena);
        foreach (var captain in captains) captain.Dispose();
    }

    [Fact]
    public async Task Where_players_meet_each_other_nobody_meets_who_is_far_above_him()
    {
        foreach (var (i, league) in new[] { 5, 4, 6, 20, 5, 4, 6 }.Index())
        {
            var captain = await Officer($"{i}");
            harbour.Grant(captain, p => p.arena = league);
            await captain.Search();
            harbour.World.ClockOffset++;
        }
        harbour.World.ClockOffset += 6;
        await captains[0].Do("pollingMatch");
        Assert.Equal([6, 1], battles.Open.Select(static b => b.Order.Captains.Count));
        Assert.Equal(captains[3].Id, battles.Open[1].Order.Captains.Single().Id);
    }

    [Theory, InlineData(true), InlineData(false)]
    public async Task Nobody_sails_beside_somebody_whom_he_has_blocked(bool isFirst)
    {
        var captain = await Officer("a");
        var blocked = await Officer("b");
        var friend = await Officer("c");
        await (isFirst ? captain : blocked).Do("reportSpan", (isFirst ? blocked : captain).Id);
        foreach (var one in new[] { captain, blocked, friend })
        {
            await one.Search();
            harbour.World.ClockOffset++;
        }
        harbour.World.ClockOffset += 6;
        await captain.Do("pollingMatch");
        Assert.Equal([[captain.Id, friend.Id], [blocked.Id]], battles.Open.Select(static b => b.Order.Captains.Select(static c => c.Id)));
    }

    [Theory]
    [InlineData(0), InlineData(-1)]
    public async Task Nobody_sails_who_quit_the_game_during_the_search_whatever_the_clock_is_set_to(int day)
    {
        var gone = await Officer("a");
        var captain = await Officer("b");
        await gone.Search();
        harbour.World.ClockOffset += 60;
        await captain.Search();
        harbour.AtNoon(day);
        harbour.World.ClockOffset += 5;
        await captain.Do("pollingMatch");
        Assert.Equal([captain.Id], battles.Open.Single().Order.Captains.Select(static c => c.Id));
        Assert.Equal("END", (await gone.Do("pollingMatch")).Text("serverUrl"));
    }

    [Fact]
    public async Task The_end_of_a_battle_that_was_left_does_not_hide_the_next()
    {
        using var captain = await Captain.Aboard(harbour, "a");
        for (var i = 0; i < 2; i++)
            harbour.Change(() =>
                harbour.World.Matches.Open(harbour.World, BattleKind.Custom, 2, [(harbour.World.Accounts.Open(captain.Id)!, 1)], choose: false));
        battles.End(isWon: false, battle: 0);
        Assert.Equal("127.0.0.1:8102", (await captain.Do("pollingMatch")).Text("serverUrl"));
        battles.End(isWon: true);
        Assert.Equal("END", (await captain.Do("pollingMatch")).Text("serverUrl"));
    }

    /// <summary>Otherwise the game of somebody who waits in a room is called back to the old battle, and the seat in the room bars every other one.</summary>
    [Fact]
    public async Task Who_left_a_battle_and_waits_in_a_room_is_not_called_back()
    {
        var captain = await Officer("a");
        await captain.Search();
        harbour.World.ClockOffset += 5;
        Assert.Equal("127.0.0.1:8102", (await captain.Do("pollingMatch")).Text("serverUrl"));
        await captain.OpenRoom();
        Assert.Equal("END", (await captain.Do("pollingMatch")).Text("serverUrl"));
    }

    [Fact]
    public async Task A_command_that_fails_opens_no_battle_and_ends_no_search()
    {
        var captain = await Officer("a");
        await captain.Search();
        harbour.Lobby.Do(() =>
        {
            harbour.World.Matches.Reserve(harbour.World, harbour.World.Accounts.Find(captain.Id)!, map: 2);
            throw new IOException("The disk is full");
        });
        Assert.Empty(battles.Open);
        Assert.Equal("WAIT", (await captain.Do("pollingMatch")).Text("serverUrl"));

        var room = await captain.OpenRoom("4711");
        await captain.Expect(Refusal.RoomGone, "challengeRoomMatch", room);
        Assert.Empty(battles.Open);
    }
}
