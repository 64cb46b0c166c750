/*
 * Tries deadlines and capacities of the harbour from both sides: the last second or place must be
 * granted, the next refused. The tests send commands as captains, move harbour.World.ClockOffset
 * instead of waiting, and grant parts, tokens and trophies first, so that a refusal comes from the
 * limit under test. From checks a wait, Crowd fills places without commands, and the checks of the
 * base class compare whole accounts. Steps within a test build on one another, because the clock
 * and the world carry over from one to the next.
 */
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>The last second, the last place and the last of a day's allowance are still the player's. What comes after is not.</summary>
public sealed class BoundTests : AccountTest
{
    /// <summary>
    /// Day is in seconds. Ship is the index of the ship whose parts are granted, asked for and
    /// traded throughout.
    /// </summary>
    const int Day = 86400, Ship = 1;

    /// <summary>Refused a second before, and granted then.</summary>
    async Task From(long seconds, Captain by, string command, params object?[] with)
    {
        // With 1000 seconds the command is refused at 999 and granted at 1000. The clock ends
        // exactly that many seconds later, so callers can add up waits. The refused try must not
        // start the wait again, or the second would fail too.
        harbour.World.ClockOffset += seconds - 1;
        Assert.False((await by.Do(command, with)).Succeeded(), $"{command} {JSON.Dump(with)} came too early");
        harbour.World.ClockOffset++;
        Assert.True((await by.Do(command, with)).Succeeded(), $"{command} {JSON.Dump(with)} was still refused");
    }

    [Fact]
    public async Task Who_has_to_wait_waits_as_long_as_he_is_told_and_not_a_second_more()
    {
        var (leader, guest) = (await Officer("a"), await Officer("b"));
        var clan = await harbour.Found(leader, "North Star", ClanDoor.OnRequest);
        // The ask is looked up anew at each call, since the guest's second request is not the one
        // that was turned down.
        Task Answer(bool isWelcome) => leader.Expect(0, "confirmClan", guest.Id, clan, harbour.Ask(clan), isWelcome, false);
        foreach (var captain in captains)
            harbour.Grant(captain, static p => (p.dock.ships[Ship].modules, p.extData.trade_tokens[0]) = ([50, 50, 50, 50], 100));
        await guest.Do("joinClan", clan);
        await Answer(isWelcome: false);
        // The wait is read from the account, which keeps the moment when the clan may be asked
        // again. The request that is granted here is the one the leader then accepts.
        await From(harbour.World.Accounts.Find(guest.Id)!.refusedBy[clan] - harbour.World.Now, guest, "joinClan", clan);
        await Answer(isWelcome: true);

        // The leader's request is made 1000 seconds before the guest's time as a new member is up.
        // It is therefore still young when the guest may donate, and by then 1000 seconds of the
        // leader's own wait have passed, which leaves RequestTime - 1000 for the next line but
        // one.
        harbour.World.ClockOffset += ClanMembers.NewMemberSeconds - 1000;
        await leader.Do("request", Ship, 0);
        await From(1000, guest, "donate", Ship, 0, leader.Id, 1);
        await From(GameConfig.RequestTime - 1000, leader, "request", Ship, 1);
        await leader.Do("tradeRequest", Ship, 0);
        await From(GameConfig.TradeReqTime, leader, "tradeRequest", Ship, 1);

        await leader.Do("kickMember", guest.Id, false);
        // Being sent away starts a wait of its own, counted from the kick.
        await From(GameConfig.CLAN_TS, guest, "joinClan", clan);
    }

    [Fact]
    public async Task Chests_and_all_that_a_day_brings_are_free_when_their_time_has_come_and_no_sooner()
    {
        var captain = await Officer("a");
        // A game's clock may be a second ahead.
        const int Lead = 1;
        for (var quality = 0; quality < 5; quality++)
        {
            // Without gems, an opening that succeeds cannot have been paid for. Both places are
            // filled anew in each round, which also clears the chest signed in the round before.
            harbour.Grant(captain, p =>
            {
                p.gem = 0;
                (p.bonus.chests[0], p.bonus.chests[1]) = (new() { quality = quality, arena = 1 }, new() { arena = 1 });
            });
            await Refuse(captain, "openChest", [0]);
            // Signing starts the wait. For a chest of T seconds, the second place is refused at T
            // - 2 and granted at T - 1, and the first chest then opens at that same moment.
            await captain.Do("signChest", 0);
            // One at a time.
            await From(shown.chestTime[quality] - Lead, captain, "signChest", 1);
            await captain.Expect(0, "openChest", 0);
            // The place is empty now, so it cannot be opened twice.
            await Refuse(captain, "openChest", [0]);
        }
        await captain.Login();
        harbour.Grant(captain, static p => (p.gem, p.gold) = (0, 0));
        foreach (var (command, with) in new (string, object?[])[] { ("openChest", [4]), ("getCheckinReward", []), ("buyCrew", [2]), ("claimVipReward", []) })
        {
            await captain.Expect(0, command, with);
            // What the first use brought is taken away again, so that money cannot pay for the
            // second.
            harbour.Grant(captain, static p => (p.gem, p.gold) = (0, 0));
            var now = harbour.World.Now;
            // The crew counts a day from the purchase, the VIP reward keeps its own next moment,
            // and the others wait for the end of the day. Twelve hours before that end, the crew
            // takes 86399 seconds and the chest 43200.
            var again = command switch
            {
                "buyCrew" => Day - Lead,
                "claimVipReward" => Kept(captain).extData.vip!.next_ts - now,
                _ => Seasons.DayEnd(now) - now,
            };
            await From(again, captain, command, with);
            harbour.Grant(captain, static p => (p.gem, p.gold) = (0, 0));
        }
        // Who has stayed away for days is given one day's.
        harbour.World.ClockOffset += 5 * Day;
        // Days missed do not add up: one claim succeeds and the next is refused at once.
        await captain.Expect(0, "claimVipReward");
        await Refuse(captain, "claimVipReward", []);
    }

    [Fact]
    public async Task What_stands_open_for_others_does_so_to_its_last_second()
    {
        var (leader, mate, rival) = (await Officer("a"), await Officer("b"), await Officer("c"));
        var (clan, other) = (await harbour.Found(leader, "North Star"), await harbour.Found(rival, "Red Lead", ClanDoor.OnRequest));
        await mate.Do("joinClan", clan);
        foreach (var member in new[] { leader, mate })
            harbour.Grant(member, static p =>
            {
                p.dock.ships[Ship].modules = [50, 50, 50, 50];
                (p.extData.trade_tokens[0], p.daily.donateTs) = (100, 0);
            });
        // The first case runs twice and uses up a guest each time, because the one who is let in
        // belongs to the other clan afterwards. The stack hands out "e" first, then "d".
        var guests = new Stack<Captain>([await Officer("d"), await Officer("e")]);
        // For how long each stands open, how it is opened, and who then makes use of it.
        var opened = new (Func<long> Seconds, Func<Task<(Captain, string, object?[])>> Open)[]
        {
            (static () => GameConfig.AskTime, async () =>
            {
                // The newest ask stands last in the list, so [^1] is the one just made.
                var guest = guests.Pop();
                await guest.Do("joinClan", other);
                return (rival, "confirmClan", [guest.Id, other, harbour.World.Clans.Find(other)!.asks[^1].idx, true, false]);
            }),
            (static () => GameConfig.AskTime, async () =>
            {
                await leader.Do("requestChallenge", other);
                return (rival, "confirmChallenge", [clan, harbour.World.Clans.Find(other)!.asks[^1].idx, false, false]);
            }),
            (static () => GameConfig.TeamBattleTime, async () => (mate, "joinTeam", ["", Ship, 0, await leader.OpenTeam(ship: Ship), 0])),
            (() => Left(harbour.World.Rooms.All.Max(static room => room.ts)), async () => (mate, "joinRoom", [await leader.OpenRoom(), ""])),
            (static () => GameConfig.RequestTime, async () =>
            {
                await leader.Do("request", Ship, 0);
                return (mate, "donate", [Ship, 0, leader.Id, 1]);
            }),
            (static () => GameConfig.TradeReqTime, async () =>
            {
                await leader.Do("tradeRequest", Ship, 0);
                return (mate, "trade", [leader.Id, shown.tradeInfo[0].once, Ship, 0]);
            }),
            (() => Left(harbour.World.Accounts.Find(leader.Id)!.link!.until), async () =>
            {
                var code = (await leader.Do("createCode", "")).Text("link_code");
                return (mate, "getLinkDevicePlayer", [code]);
            }),
        };
        foreach (var (seconds, open) in opened)
            foreach (var late in new[] { 0, 1 })
            {
                // A week that has ended takes trophies back.
                foreach (var captain in captains) harbour.Grant(captain, static p => (p.score, p.arena) = (Rules.ChallengeTrophies, 5));
                var (by, command, with) = await open();
                // The length is worked out only after opening, because a room's ts and a code's
                // until do not exist before. For T seconds, the early round moves the clock by T -
                // 1 and must succeed, the late one by T and must fail.
                harbour.World.ClockOffset += seconds() - 1 + late;
                // The command stands in both tuples so that a failure names it.
                Assert.Equal((command, late == 0), (command, (await by.Do(command, with)).Succeeded()));
                // Whoever got in makes room for the next time.
                harbour.World.ClockOffset += Day;
            }
        // What nobody has answered may be asked again.
        harbour.Grant(leader, static p => p.score = Rules.ChallengeTrophies);
        await leader.Expect(0, "requestChallenge", other);

        long Left(long until) => until - harbour.World.Now;
    }

    /// <summary>Players have come earlier: each takes a place.</summary>
    void Crowd(int count, Action<World, Account> takesPlace) => harbour.Change(() =>
    {
        // Places are taken directly in the world, with new accounts that no captain plays.
        for (; count > 0; count--) takesPlace(harbour.World, harbour.World.Accounts.Add(Newcomer.New(harbour.World, "SE")));
    });

    [Fact]
    public async Task The_last_place_is_for_whoever_comes_first_and_the_next_one_is_told_why()
    {
        var (leader, first, second) = (await Officer("a"), await Officer("b"), await Officer("c"));
        async Task Fill(string command, int code, object?[] with)
        {
            // Needs exactly one free place: the first captain takes it, and the second must get
            // this very code.
            await first.Expect(0, command, with);
            await second.Expect(code, command, with);
        }
        var clan = await harbour.Found(leader, "North Star");
        // The leader and ClanCapacity - 2 recruits leave one place. The list shows the clan while
        // that is free and drops it once it is full.
        Crowd(Rules.ClanCapacity - 2, (world, member) => ClanMembers.Enter(world, world.Clans.Open(clan)!, member, ClanRank.Recruit));
        Assert.Single((await second.Do("listClan", 0, "SE")).Rows("clans"));
        await Fill("joinClan", Refusal.ClanFull, [clan]);
        Assert.Empty((await second.Do("listClan", 0, "SE")).Rows("clans"));
        // The ask is put straight into the clan, since joinClan would be refused. Accepting it
        // fails for want of room but must leave it there to be turned down.
        harbour.Change(() => ClanMembers.AskToJoin(harbour.World, harbour.World.Clans.Open(clan)!, Kept(second)));
        object?[] Ask(bool isWelcome) => [second.Id, clan, harbour.Ask(clan), isWelcome, false];
        await leader.Expect(Refusal.ClanFull, "confirmClan", Ask(isWelcome: true));
        await leader.Expect(0, "confirmClan", Ask(isWelcome: false));

        // Ten may be sent away in a day.
        var others = harbour.World.Clans.Find(clan)!.members.Keys.Where(id => id != leader.Id && id != first.Id);
        // The list is fixed before the first kick changes the members. Kicks 0 to 9 succeed, kick
        // 10 meets the limit, and kick 11, a day later, removes the first captain.
        List<string> recruits = [.. others.Take(11), first.Id];
        for (var kick = 0; kick < 12; kick++)
        {
            if (kick == 11) harbour.World.ClockOffset += Day;
            Assert.Equal((kick, kick == 10 ? Refusal.KickLimit : 0), (kick, (await leader.Do("kickMember", recruits[kick], false)).Code()));
        }
        harbour.World.ClockOffset += Day;
        foreach (var member in new[] { first, second }) await member.Do("joinClan", clan);

        var room = await leader.OpenRoom();
        var place = 1;
        // Leader, eight guests and the first captain make ten. The full name is needed because
        // Rooms alone would mean the namespace of these tests.
        Crowd(8, (world, guest) => Tessarn.Harbour.Lobby.Rooms.Sit(world, world.Rooms.Open(room)!, guest, place++));
        await Fill("joinRoom", Refusal.RoomFull, [room, ""]);
        foreach (var captain in new[] { leader, first }) await captain.Do("leaveRoom", room);

        foreach (var captain in captains) harbour.Grant(captain, static p => p.arena = 5);
        var team = await leader.OpenTeam(ship: Ship);
        // Leader, three mates and the first captain make five, so the second is one too many.
        Crowd(3, (world, mate) => Teams.Enter(world, world.Teams.Open(team)!, new() { account = mate.Id, shipId = 2 }));
        await Fill("joinTeam", Refusal.TeamFull, ["", Ship, 0, team, 0]);
    }
}
