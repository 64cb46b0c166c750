/*
 * Tests who may enter a clan, a team or a challenge room, and how members give and trade parts.
 * Several officers act on one world, so an order by one is checked through the answer, the account
 * or the clan of another. Expect names the refusal, with 0 for success, so a test also tells why a
 * door stayed shut. Members sets up the giver and the asker for the two tests about parts. Steps
 * follow one another closely: a limit is first set one too high and then lowered by one.
 */
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>Whom clans and teams let in, and what members and rivals may ask of each other.</summary>
public sealed class DoorTests : AccountTest
{
    /// <summary>
    /// The common ship and the league for the tests about parts. The rows of the request and
    /// donation tables are read for this league.
    /// </summary>
    const int Ship = 1, League = 9;

    [Fact]
    public async Task A_clan_lets_in_whom_its_door_is_open_to_and_nobody_else()
    {
        var (leader, guest, rival) = (await Officer("a"), await Officer("b"), await Officer("c"));
        var (clan, other) = (await harbour.Found(leader, "North Star"), await harbour.Found(rival, "Red Lead", ClanDoor.OnRequest));
        // Changes nothing but the trophies and the kind of door; the rest of the clan's form stays
        // the same each time.
        Task Open(int trophies, int door) => leader.Expect(0, "editClan", "North Star", "", "SE", "SE", "North Star", trophies, 2, door);
        harbour.Grant(guest, static p => p.score = 500);
        await Open(trophies: 0, ClanDoor.Closed);
        await guest.Expect(Refusal.ClanClosed, "joinClan", clan);
        // The guest has 500 trophies, so an open door at 501 refuses him just like a closed one.
        await Open(trophies: 501, ClanDoor.Open);
        await guest.Expect(Refusal.ClanClosed, "joinClan", clan);
        await Open(trophies: 500, ClanDoor.OnRequest);
        // A first request is answered with AlreadyAsked as well, the same as the second. It means
        // that the request is waiting, not that it failed.
        await guest.Expect(Refusal.AlreadyAsked, "joinClan", clan);
        await guest.Expect(Refusal.AlreadyAsked, "joinClan", clan);
        // The two flags are accepted and banned, so the guest is turned away and put on the clan's
        // blacklist.
        await leader.Expect(0, "confirmClan", guest.Id, clan, harbour.Ask(clan), false, true);
        await Open(trophies: 500, ClanDoor.Open);
        harbour.World.ClockOffset += 86400;
        // The door is open and his trophies suffice, and a day has passed, so it is the blacklist
        // that still keeps him out.
        await guest.Expect(Refusal.ClanClosed, "joinClan", clan);
        harbour.Change(() => harbour.World.Clans.Open(clan)!.blacklist.Add(new() { id = "pest" }));
        Assert.Equal([guest.Id, "pest"], (await leader.Do("listLegionBlacklist", clan)).Ids("players"));
        // Taking the guest off must leave the other entry, which was put there to show that the
        // list is not simply cleared.
        Assert.Equal("pest", (await leader.Do("removeFromLegionBlacklist", guest.Id)).Rows("players").Single().Text("id"));
        // The request to the second clan has to be waiting before he enters the first one, or the
        // late answer below would have nothing to answer.
        await guest.Expect(Refusal.AlreadyAsked, "joinClan", other);
        await guest.Expect(0, "joinClan", clan);
        // Whom one clan has taken the other comes too late for.
        await rival.Expect(0, "confirmClan", guest.Id, other, harbour.Ask(other), true, false);
        // The rival's yes is accepted as an order but moves nobody: the guest stays where he is,
        // the rival's clan still has its one member, and the request ends as overtime.
        Assert.Equal((clan, 1), (Kept(guest).clan, harbour.World.Clans.Find(other)!.members.Count));
        Assert.Equal(AskChallengeStatus.overtime, (AskChallengeStatus)harbour.Chat(other)[^1].Number("status"));
    }

    [Fact]
    public async Task A_team_lets_in_who_has_the_ship_and_a_league_near_its_leader_s_or_at_the_top_as_his()
    {
        var (leader, guest) = (await Officer("a"), await Officer("b"));
        await guest.Do("joinClan", await harbour.Found(leader, "North Star"));
        const int Unbuilt = 13;
        // Two leagues apart is near enough: 5 takes 3 and 7 but not 2 and 8. From 10 upwards all
        // may sail together, so 21 and 10 fit while 21 and 9 do not.
        foreach (var (host, own, mayJoin) in new[]
        {
            (5, 3, true), (5, 7, true), (5, 2, false), (5, 8, false), (21, 10, true), (10, 21, true), (10, 9, true), (21, 9, false), (9, 12, false),
        })
        {
            harbour.Grant(leader, p => p.arena = host);
            harbour.Grant(guest, p => (p.arena, p.dock.ships[Unbuilt].level) = (own, 0));
            var team = await leader.OpenTeam(ship: Ship);
            // The unbuilt ship is tried first and for each pair, so that a fitting league does not
            // excuse it.
            Assert.False((await guest.JoinTeam(team, ship: Unbuilt)).Succeeded());
            // The leagues stand on both sides of the comparison so that a failure names the pair.
            Assert.Equal((host, own, mayJoin), (host, own, (await guest.JoinTeam(team, ship: Ship)).Succeeded()));
            await leader.Do("leaveTeam", 0, team);
            await guest.Expect(Refusal.TeamGone, "getTeam", team);
            harbour.World.ClockOffset += 60;
        }
    }

    /// <summary>Two members with parts and tokens.</summary>
    async Task<(Captain Giver, Captain Asker, string Clan)> Members()
    {
        var (giver, asker) = (await Officer("a"), await Officer("b"));
        var clan = await harbour.Found(giver, "North Star");
        await asker.Do("joinClan", clan);
        // Both get the same stock, so later counts can be written as 50 or 100 plus or minus what
        // changed hands.
        foreach (var captain in captains)
            harbour.Grant(captain, static p =>
            {
                p.dock.ships[Ship].modules = [50, 50, 50, 50];
                (p.arena, p.extData.trade_tokens[0], p.daily.donateTs) = (League, 100, 0);
            });
        return (giver, asker, clan);
    }

    [Fact]
    public async Task Parts_are_given_up_to_what_is_asked_owned_and_allowed_and_count_for_the_giver()
    {
        var (giver, asker, clan) = await Members();
        var asked = shown.arenaRequest[League][0];
        // One gift is bounded twice, by what was asked for and by what the league lets a member
        // give, and the smaller number holds.
        var most = Math.Min(asked, shown.arenaDonate[League][0]);
        await asker.Do("request", Ship, 0);
        // Refuses none, a negative count, one more than the bound, a part that was not asked for,
        // and a receiver who has not asked.
        foreach (var (part, to, count) in new[] { (0, asker, 0), (0, asker, -1), (0, asker, most + 1), (1, asker, 1), (0, giver, 1) })
            await Refuse(giver, "donate", [Ship, part, to.Id, count]);
        await Refuse(asker, "donate", [Ship, 0, asker.Id, 1]);
        // The part was asked for as a gift, and such a request cannot be served by a trade.
        await Refuse(giver, "trade", [asker.Id, 2, Ship, 0]);
        await Refuse(giver, "donate", [Ship, 0, asker.Id, 2], static p => p.dock.ships[Ship].modules[0] = 1);
        // Thirty times what one request may get is a day's allowance.
        var allowance = shown.arenaDonate[League][0] * 30;
        // One below the allowance leaves no room for two parts, though both are there. The next
        // line makes room for exactly two.
        await Refuse(giver, "donate", [Ship, 0, asker.Id, 2], p => (p.dock.ships[Ship].modules[0], p.daily.donates) = (2, allowance - 1));
        harbour.Grant(giver, static p => p.daily.donates--);
        var thanks = 0;
        await Get(giver, "donate", [Ship, 0, asker.Id, 2], (p, answer) =>
        {
            // The gold must be read before the next line overwrites p.gold, as the difference is
            // the giver's thanks and is compared further down.
            thanks = answer.Number("gold") - p.gold;
            (p.gold, p.dock.ships[Ship].modules[0]) = (answer.Number("gold"), 0);
            (p.statistic.donate, p.daily.donates) = (p.statistic.donate + 2, p.daily.donates + 2);
        });
        Assert.Equal(52, Kept(asker).dock.ships[Ship].modules[0]);
        var own = harbour.World.Clans.Find(clan)!;
        // The gift counts for the clan and for the member within it, and the open request shrinks
        // by the same two.
        Assert.Equal((2, 2, asked - 2), (own.donations, own.members[giver.Id].donate, await StillAsked()));

        // One rare part brings its giver more gold than two common ones.
        var (rare, gold) = (shown.shipsBase.FindIndex(static ship => ship.quality == 1), Kept(giver).gold);
        harbour.Grant(giver, p => (p.dock.ships[rare].modules[0], p.daily.donates) = (1, 0));
        // Clears the time of his last request so that he can ask again within the test.
        harbour.Grant(asker, static p => p.daily.requestTs = 0);
        await asker.Expect(0, "request", rare, 0);
        Assert.Equal(shown.arenaRequest[League][1], await StillAsked());
        // It takes ten times as much of the day's allowance.
        await Refuse(giver, "donate", [rare, 0, asker.Id, 1], p => p.daily.donates = allowance - 9);
        harbour.Grant(giver, static p => p.daily.donates--);
        await giver.Expect(0, "donate", rare, 0, asker.Id, 1);
        // The upper bound is the gold for the one rare part less one, and both ends count, so the
        // thanks for two common parts must be at least 1 and smaller than that.
        Assert.InRange(thanks, 1, Kept(giver).gold - gold - 1);

        // Single also checks that one request is listed, so the rare one must have taken the place
        // of the first.
        async Task<int> StillAsked() => (await asker.Do("listDonate", (object)none)).Rows("donates").Single().Number("count");
    }

    [Fact]
    public async Task Parts_are_traded_for_tokens_as_long_as_the_day_allows_and_stand_beside_the_gifts()
    {
        var (giver, asker, _) = await Members();
        await asker.Do("request", Ship, 0);
        await giver.Expect(0, "donate", Ship, 0, asker.Id, 2);
        await asker.Do("tradeRequest", Ship, 1);
        var (asked, trade) = (shown.arenaRequest[League][0], shown.tradeInfo[0]);
        // Parts are sold in lots of trade.once, and one less than a lot is refused.
        await Refuse(giver, "trade", [asker.Id, trade.once - 1, Ship, 1]);
        await Refuse(giver, "trade", [asker.Id, trade.once, Ship, 1], static p => p.daily.trades = GameDB.gameBase.TRADE_LIMIT);
        harbour.Grant(giver, static p => p.daily.trades--);
        // Tokens and the statistic count the parts, but the day's limit counts the trade as one,
        // however many parts it moves.
        await Get(giver, "trade", [asker.Id, trade.once, Ship, 1], (p, _) =>
        {
            (p.dock.ships[Ship].modules[1], p.extData.trade_tokens[0]) = (50 - trade.once, 100 + trade.once * trade.income);
            (p.statistic.donate, p.daily.trades) = (p.statistic.donate + trade.once, p.daily.trades + 1);
        });
        var buyer = Kept(asker);
        // The buyer pays by expense while the seller earns by income, so the two amounts are
        // worked out separately.
        Assert.Equal((50 + trade.once, 100 - trade.once * trade.expense), (buyer.dock.ships[Ship].modules[1], buyer.extData.trade_tokens[0]));
        // Both stand side by side, and each tells a member what he has given.
        foreach (var (captain, gift, sold) in new[] { (giver, 2, trade.once), (asker, 0, 0) })
        {
            var gifts = (await captain.Do("listDonate", (object)none)).Rows("donates").Single();
            var trades = (await captain.Do("listTradeRequest", (object)none)).Rows("tradeRequests").Single();
            Assert.Equal((asked - 2, gift), (gifts.Number("count"), gifts.Number("donate")));
            Assert.Equal((trade.count - trade.once, sold), (trades.Number("count"), trades.Number("trade")));
        }
    }

    [Fact]
    public async Task Only_clans_that_have_agreed_fight_each_other_and_only_their_members_come()
    {
        var (own, rival, stranger) = (await Officer("a"), await Officer("b"), await Officer("c"));
        var (north, red) = (await harbour.Found(own, "North Star"), await harbour.Found(rival, "Red Lead"));
        // Gives the same answer twice, because a request can be answered once and the second
        // attempt must be told so.
        async Task Answer(bool isAccepted, bool isBanned)
        {
            object?[] answer = [north, harbour.Ask(red), isAccepted, isBanned];
            await rival.Expect(0, "confirmChallenge", answer);
            await rival.Expect(Refusal.AskAnswered, "confirmChallenge", answer);
        }
        async Task Agreed(params string[] with) => Assert.Equal(with, (await own.Do("listChallenges")).Ids("clans"));

        // A clan cannot challenge itself, and its own id is treated like that of a clan that does
        // not exist.
        await own.Expect(Refusal.ClanGone, "requestChallenge", north);
        harbour.Grant(own, static p => p.score = Rules.ChallengeTrophies - 1);
        await own.Expect(Refusal.ClanClosed, "requestChallenge", red);
        harbour.Grant(own, static p => p.score = Rules.ChallengeTrophies);
        await own.Expect(0, "requestChallenge", red);
        await own.Expect(Refusal.AlreadyAsked, "requestChallenge", red);
        await Answer(isAccepted: false, isBanned: true);
        await own.Expect(Refusal.ClanClosed, "requestChallenge", red);
        harbour.Change(() => harbour.World.Clans.Open(red)!.challengeBlacklist.Add(new() { id = "pest" }));
        Assert.Equal([north, "pest"], (await rival.Do("listChallengeBlacklist", red)).Ids("clans"));
        Assert.Equal("pest", (await rival.Do("removeFromChallengeBlacklist", north)).Rows("clans").Single().Text("id"));
        // Being taken off the blacklist is enough to ask again. The request alone is no agreement
        // yet, so the list stays empty and no room can be made.
        await own.Expect(0, "requestChallenge", red);
        await Agreed();
        await own.Expect(Refusal.ClanGone, "createChallengeRoom", red);
        await Answer(isAccepted: true, isBanned: false);
        var low = await harbour.Found(stranger, "Low Water");
        // Puts a second clan straight into the list, so that the removal below has one entry to
        // take and one to leave.
        harbour.Change(() => harbour.World.Clans.Open(north)!.challenges.Add(low));
        await Agreed(red, low);
        await own.Expect(0, "removeChallenge", low);
        await Agreed(red);

        var room = (await own.Do("createChallengeRoom", red)).Text("roomId");
        await own.Expect(Refusal.InRoomOrTeam, "createChallengeRoom", red);
        // A challenge room is hidden from outsiders as if it were gone. Even the rival cannot
        // enter through the ordinary joinRoom, and the stranger sees it in neither list.
        await stranger.Expect(Refusal.RoomGone, "joinChallengeRoom", room);
        await rival.Expect(Refusal.RoomGone, "joinRoom", room, "");
        Assert.Empty((await stranger.Do("listChallengeRooms", "")).Rows("rooms"));
        Assert.Empty((await stranger.Do("listRooms", 0)).Rows("rooms"));
        await rival.Expect(0, "joinChallengeRoom", room);
        await rival.Expect(Refusal.InRoomOrTeam, "joinChallengeRoom", room);
        var seen = (await rival.Do("listChallengeRooms", "")).Rows("rooms").Single().Make<RoomInfo>();
        // The maker of the room takes place 0 and the first guest from the other clan place 5.
        Assert.Equal((0, 5), (seen.players.FindIndex(p => p.id == own.Id), seen.players.FindIndex(p => p.id == rival.Id)));
        // Who leaves the clan leaves its place, too.
        await rival.Expect(0, "leaveClan");
        // This answer carries the room as JSON text within a field, unlike the list above, so it
        // is parsed separately.
        seen = JSON.toClass<RoomInfo>((await own.Do("getChallengeRoom", room)).Text("room"));
        Assert.Equal([own.Id], seen.players.Where(static p => p.IsTaken).Select(static p => p.id));
        // The rival was the sole member of his clan, and once he has left, the agreement with it
        // is gone too.
        await Agreed();
    }
}
