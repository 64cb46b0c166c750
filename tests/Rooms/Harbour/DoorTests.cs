using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>Whom clans and teams let in, and what members and rivals may ask of each other.</summary>
public sealed class DoorTests : AccountTest
{
    const int Ship = 1, League = 9;
    static readonly object[] none = [];

    [Fact]
    public async Task A_clan_lets_in_whom_its_door_is_open_to_and_nobody_else()
    {
        var (leader, guest, rival) = (await Officer("a"), await Officer("b"), await Officer("c"));
        var (clan, other) = (await Found(leader, "North Star"), await Found(rival, "Red Lead", publish: 1));
        Task Open(int trophies, int publish) => Expect(0, leader, "editClan", "North Star", "", "SE", "SE", "North Star", trophies, 2, publish);
        harbour.Grant(guest, static p => p.score = 500);
        await Open(trophies: 0, publish: 2);
        await Expect(Refusal.ClanClosed, guest, "joinClan", clan);
        await Open(trophies: 501, publish: 0);
        await Expect(Refusal.ClanClosed, guest, "joinClan", clan);
        await Open(trophies: 500, publish: 1);
        await Expect(Refusal.AlreadyAsked, guest, "joinClan", clan);
        await Expect(Refusal.AlreadyAsked, guest, "joinClan", clan);
        await Expect(0, leader, "confirmClan", guest.Id, clan, harbour.World.Clans.Find(clan)!.asks.Single().idx, false, true);
        await Open(trophies: 500, publish: 0);
        harbour.World.ClockOffset += 86400;
        await Expect(Refusal.ClanClosed, guest, "joinClan", clan);
        harbour.Lobby.Do(() => harbour.World.Clans.Open(clan)!.blacklist.Add(new() { id = "pest" }));
        Assert.Equal([guest.Id, "pest"], (await leader.Do("listLegionBlacklist", clan))["players"]!.Items.Select(static one => one["id"]!.ToString()));
        Assert.Equal("pest", (await leader.Do("removeFromLegionBlacklist", guest.Id))["players"]!.Items.Single()["id"]!.ToString());
        await Expect(Refusal.AlreadyAsked, guest, "joinClan", other);
        await Expect(0, guest, "joinClan", clan);
        // Whom one clan has taken the other comes too late for.
        await Expect(0, rival, "confirmClan", guest.Id, other, harbour.World.Clans.Find(other)!.asks.Single().idx, true, false);
        Assert.Equal((clan, 1), (Kept(guest).clan, harbour.World.Clans.Find(other)!.members.Count));
        Assert.Equal((int)AskChallengeStatus.overtime, JSON.Load(harbour.World.Clans.Find(other)!.lines[^1].text).Number("status"));
    }

    [Fact]
    public async Task A_team_lets_in_whose_league_is_near_and_who_has_the_ship()
    {
        var (leader, guest) = (await Officer("a"), await Officer("b"));
        await guest.Do("joinClan", await Found(leader, "North Star"));
        foreach (var (host, own, mayJoin) in new[] { (5, 3, true), (5, 7, true), (5, 2, false), (5, 8, false), (21, 10, true), (10, 9, true), (21, 9, false) })
        {
            foreach (var (captain, league) in new[] { (leader, host), (guest, own) }) harbour.Grant(captain, p => (p.arena, p.dock.ships[13].level) = (league, 0));
            var team = (await leader.Do("createTeam", "", 0, Ship, none, 0))["teamId"]!.ToString();
            Assert.False((await guest.Do("joinTeam", "", 13, 0, team, none, 0)).Succeeded());
            Assert.Equal((host, own, mayJoin), (host, own, (await guest.Do("joinTeam", "", Ship, 0, team, none, 0)).Succeeded()));
            await leader.Do("leaveTeam", 0, team);
            Assert.Equal(Refusal.TeamGone, (await guest.Do("getTeam", team)).Code());
            harbour.World.ClockOffset += 60;
        }
    }

    /// <summary>Two members with parts and tokens.</summary>
    async Task<(Captain Giver, Captain Asker, string Clan)> Members()
    {
        var (giver, asker) = (await Officer("a"), await Officer("b"));
        var clan = await Found(giver, "North Star");
        await asker.Do("joinClan", clan);
        foreach (var captain in captains)
            harbour.Grant(captain, static p => (p.arena, p.dock.ships[Ship].modules, p.extData.trade_tokens[0], p.daily.donateTs) = (League, [50, 50, 50, 50], 100, 0));
        return (giver, asker, clan);
    }

    [Fact]
    public async Task Parts_are_given_up_to_what_is_asked_owned_and_allowed_and_count_for_the_giver()
    {
        var (giver, asker, clan) = await Members();
        var (asked, most) = (shown.arenaRequest[League][0], Math.Min(shown.arenaRequest[League][0], shown.arenaDonate[League][0]));
        await asker.Do("request", Ship, 0);
        foreach (var (part, to, count) in new[] { (0, asker, 0), (0, asker, -1), (0, asker, most + 1), (1, asker, 1), (0, giver, 1) }) await Refuse(giver, "donate", [Ship, part, to.Id, count]);
        await Refuse(asker, "donate", [Ship, 0, asker.Id, 1]);
        await Refuse(giver, "trade", [asker.Id, 2, Ship, 0]);
        await Refuse(giver, "donate", [Ship, 0, asker.Id, 2], static p => p.dock.ships[Ship].modules[0] = 1);
        // Thirty times what one request may get is a day's allowance.
        await Refuse(giver, "donate", [Ship, 0, asker.Id, 2], static p => (p.dock.ships[Ship].modules[0], p.daily.donates) = (2, shown.arenaDonate[League][0] * 30 - 1));
        harbour.Grant(giver, static p => p.daily.donates--);
        var thanks = 0;
        await Get(giver, "donate", [Ship, 0, asker.Id, 2], (p, answer) =>
        {
            thanks = answer.Number("gold") - p.gold;
            (p.gold, p.dock.ships[Ship].modules[0]) = (answer.Number("gold"), 0);
            (p.statistic.donate, p.daily.donates) = (p.statistic.donate + 2, p.daily.donates + 2);
        });
        Assert.Equal(52, Kept(asker).dock.ships[Ship].modules[0]);
        Assert.Equal((2, 2, asked - 2), (harbour.World.Clans.Find(clan)!.donations, harbour.World.Clans.Find(clan)!.members[giver.Id].donate, (await asker.Do("listDonate", (object)none))["donates"]!.Items.Single().Number("count")));

        // One rare part brings its giver more gold than two common ones.
        var (rare, gold) = (shown.shipsBase.FindIndex(static ship => ship.quality == 1), Kept(giver).gold);
        harbour.Grant(giver, p => (p.dock.ships[rare].modules[0], p.daily.donates) = (1, 0));
        harbour.Grant(asker, static p => p.daily.requestTs = 0);
        await Expect(0, asker, "request", rare, 0);
        Assert.Equal(shown.arenaRequest[League][1], (await asker.Do("listDonate", (object)none))["donates"]!.Items.Single().Number("count"));
        // It takes ten times as much of the day's allowance.
        await Refuse(giver, "donate", [rare, 0, asker.Id, 1], static p => p.daily.donates = shown.arenaDonate[League][0] * 30 - 9);
        harbour.Grant(giver, static p => p.daily.donates--);
        await Expect(0, giver, "donate", rare, 0, asker.Id, 1);
        Assert.InRange(thanks, 1, Kept(giver).gold - gold - 1);
    }

    [Fact]
    public async Task Parts_are_traded_for_tokens_as_long_as_the_day_allows_and_stand_beside_the_gifts()
    {
        var (giver, asker, _) = await Members();
        await asker.Do("request", Ship, 0);
        await Expect(0, giver, "donate", Ship, 0, asker.Id, 2);
        await asker.Do("tradeRequest", Ship, 1);
        var (asked, trade) = (shown.arenaRequest[League][0], shown.tradeInfo[0]);
        await Refuse(giver, "trade", [asker.Id, trade.once - 1, Ship, 1]);
        await Refuse(giver, "trade", [asker.Id, trade.once, Ship, 1], static p => p.daily.trades = GameDB.gameBase.TRADE_LIMIT);
        harbour.Grant(giver, static p => p.daily.trades--);
        await Get(giver, "trade", [asker.Id, trade.once, Ship, 1], (p, _) =>
        {
            (p.dock.ships[Ship].modules[1], p.extData.trade_tokens[0]) = (50 - trade.once, 100 + trade.once * trade.income);
            (p.statistic.donate, p.daily.trades) = (p.statistic.donate + trade.once, p.daily.trades + 1);
        });
        Assert.Equal((50 + trade.once, 100 - trade.once * trade.expense), (Kept(asker).dock.ships[Ship].modules[1], Kept(asker).extData.trade_tokens[0]));
        // Both stand side by side, and each tells a member what he has given.
        foreach (var (captain, gift, sold) in new[] { (giver, 2, trade.once), (asker, 0, 0) })
        {
            var (gifts, trades) = ((await captain.Do("listDonate", (object)none))["donates"]!.Items.Single(), (await captain.Do("listTradeRequest", (object)none))["tradeRequests"]!.Items.Single());
            Assert.Equal((asked - 2, gift, trade.count - trade.once, sold), (gifts.Number("count"), gifts.Number("donate"), trades.Number("count"), trades.Number("trade")));
        }
    }

    [Fact]
    public async Task Only_clans_that_have_agreed_fight_each_other_and_only_their_members_come()
    {
        var (own, rival, stranger) = (await Officer("a"), await Officer("b"), await Officer("c"));
        var (north, red) = (await Found(own, "North Star"), await Found(rival, "Red Lead"));
        async Task Answer(bool isAccepted, bool isBanned)
        {
            object?[] answer = [north, harbour.World.Clans.Find(red)!.asks.Single().idx, isAccepted, isBanned];
            await Expect(0, rival, "confirmChallenge", answer);
            await Expect(Refusal.AskAnswered, rival, "confirmChallenge", answer);
        }
        async Task Agreed(params string[] with) => Assert.Equal(with, (await own.Do("listChallenges"))["clans"]!.Items.Select(static clan => clan["id"]!.ToString()));

        await Expect(Refusal.ClanGone, own, "requestChallenge", north);
        harbour.Grant(own, static p => p.score = Rules.ChallengeTrophies - 1);
        await Expect(Refusal.ClanClosed, own, "requestChallenge", red);
        harbour.Grant(own, static p => p.score = Rules.ChallengeTrophies);
        await Expect(0, own, "requestChallenge", red);
        await Expect(Refusal.AlreadyAsked, own, "requestChallenge", red);
        await Answer(isAccepted: false, isBanned: true);
        await Expect(Refusal.ClanClosed, own, "requestChallenge", red);
        harbour.Lobby.Do(() => harbour.World.Clans.Open(red)!.challengeBlacklist.Add(new() { id = "pest" }));
        Assert.Equal([north, "pest"], (await rival.Do("listChallengeBlacklist", red))["clans"]!.Items.Select(static one => one["id"]!.ToString()));
        Assert.Equal("pest", (await rival.Do("removeFromChallengeBlacklist", north))["clans"]!.Items.Single()["id"]!.ToString());
        await Expect(0, own, "requestChallenge", red);
        await Agreed();
        await Expect(Refusal.ClanGone, own, "createChallengeRoom", red, none);
        await Answer(isAccepted: true, isBanned: false);
        var low = await Found(stranger, "Low Water");
        harbour.Lobby.Do(() => harbour.World.Clans.Open(north)!.challenges.Add(low));
        await Agreed(red, low);
        await Expect(0, own, "removeChallenge", low);
        await Agreed(red);

        var room = (await own.Do("createChallengeRoom", red, none))["roomId"]!.ToString();
        await Expect(Refusal.InRoomOrTeam, own, "createChallengeRoom", red, none);
        await Expect(Refusal.RoomGone, stranger, "joinChallengeRoom", room, none);
        await Expect(Refusal.RoomGone, rival, "joinRoom", room, "", none);
        foreach (var list in new object[][] { ["listChallengeRooms", ""], ["listRooms", 0] }) Assert.Empty((await stranger.Do((string)list[0], list[1]))["rooms"]!.Items);
        await Expect(0, rival, "joinChallengeRoom", room, none);
        await Expect(Refusal.InRoomOrTeam, rival, "joinChallengeRoom", room, none);
        var seen = JSON.toClass<RoomInfo>((await rival.Do("listChallengeRooms", ""))["rooms"]!.Items.Single().ToString());
        Assert.Equal((0, 5), (seen.players.FindIndex(p => p.id == own.Id), seen.players.FindIndex(p => p.id == rival.Id)));
        // Who leaves the clan leaves its place, too.
        await Expect(0, rival, "leaveClan");
        Assert.Equal([own.Id], JSON.toClass<RoomInfo>((await own.Do("getChallengeRoom", room))["room"]!.ToString()).players.Where(static p => p.IsTaken).Select(static p => p.id));
        await Agreed();
    }
}
