using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>What players see of each other, and where they gather.</summary>
public sealed class CompanyTests : AccountTest
{

    /// <summary>A clan with its founder and a member from another region, and somebody outside.</summary>
    async Task<(string Clan, Captain Founder, Captain Member, Captain Stranger)> Gather()
    {
        var (a, b, c) = (await Officer("a"), await Officer("b"), await Officer("c"));
        var id = await harbour.Found(a, "North Star", trophies: 7, description: "We sail at nine.", afk: 3);
        harbour.Grant(b, static p => (p.score, p.exp, p.name, p.region) = (400, 5, "Marlow", "US"));
        await b.Do("joinClan", id);
        harbour.Change(() =>
        {
            var own = harbour.World.Clans.Open(id)!;
            (own.donations, own.league.wins, own.league.lastRank) = (5, 2, 4);
            (own.members[b.Id].donate, own.members[b.Id].battle) = (6, 8);
        });
        return (id, a, b, c);
    }

    /// <summary>A row says of a player what his account does.</summary>
    void IsAsKept(Captain of, Variant row, string keys)
    {
        var kept = JSON.Fields(Kept(of)).ToDictionary(static member => member.Key, static member => JSON.Dump(member.Value, skipNull: true));
        foreach (var key in keys.Split(' ')) Assert.Equal($"{key} {kept[key]}", $"{key} {row[key]?.Element.GetRawText()}");
    }

    const string Row = "id name region score arena";

    [Fact]
    public async Task A_clan_s_card_and_the_list_of_its_members_tell_what_they_are()
    {
        var (id, a, b, c) = await Gather();
        var clan = (await c.Do("findClan", id)).Make<ClanInfo>();
        Assert.Equal(("North Star", "SE", "We sail at nine.", 7, 0, 3), (clan.name, clan.region, clan.description, clan.requirement, clan.publish, clan.afk));
        Assert.Equal((Rules.ClanTrophies + 400, 2, 5, 2, 4), (clan.score, clan.members, clan.donations, clan.won, clan.lastRank));

        await a.Listen();
        await harbour.Sail(b);
        var members = (await c.Do("listMembers", id)).Rows("players");
        // Here, and in a battle.
        Assert.Equal([(a.Id, 1), (b.Id, 2)], members.Select(static row => (row.Text("id"), row.Number("status"))));
        Assert.Equal([ClanRank.Commander, ClanRank.Recruit], members.Select(static row => row.Number("job")));
        var work = members.Select(static row => row["activeDegree"]!);
        Assert.Equal([(0, 0), (6, 8)], work.Select(static done => (done.Number("donate"), done.Number("battle"))));
        IsAsKept(b, members[1], Row + " level exp statistic");
    }

    [Fact]
    public async Task A_player_s_card_tells_who_he_is_and_what_he_owns_is_nobody_else_s_business()
    {
        var (_, _, b, c) = await Gather();
        IsAsKept(b, await c.Do("findPlayer", b.Id), Row + " tag clan clanName level job statistic dock");
        harbour.Grant(b, static p => p.dust = 5);
        foreach (var look in new[] { "findPlayer", "getPlayerInfo" })
        {
            var card = (await c.Do(look, b.Id)).Make<Player>();
            Assert.Equal((0, 0, 0, null, null, null), (card.gold, card.gem, card.dust, card.item, card.extData, card.daily));
        }
    }

    [Fact]
    public async Task Boards_tell_of_players_and_clans_what_they_are_from_the_best_down()
    {
        var (id, _, b, c) = await Gather();
        IsAsKept(b, (await b.Do("getLeagueData")).Rows("players").First(row => row.Text("id") == b.Id), Row + " clan clanName");
        foreach (var (area, seen) in new[] { ("GLOBAL", 3), ("LOCAL", 1) })
        {
            var best = (await b.Do("listTopPlayer", area, 0)).Rows("players");
            Assert.Equal(seen, best.Count);
            IsAsKept(b, best.Single(row => row.Text("id") == b.Id), Row + " clan clanName");
        }

        var clan = (await c.Do("findClan", id)).Make<ClanInfo>();
        await harbour.Found(c, "Red Lead", region: "US");
        // One captain who is better than both of the others.
        harbour.Grant(c, static p => p.score = Rules.ClanTrophies + 500);
        foreach (var (area, best, place) in new[] { ("GLOBAL", "Red Lead, North Star", 1), ("LOCAL", "North Star", 0) })
        {
            var clans = await b.Do("listTopClan", area, 0);
            Assert.Equal(best, string.Join(", ", clans.Rows("clans").Select(static row => row["name"])));
            Assert.Equal((clan.members, clan.score, place), (clans.Number("members"), clans.Number("score"), clans.Number("rank")));
        }
        // The next season begins with the places of this one's end.
        harbour.World.ClockOffset += Seasons.MonthEnd(harbour.World.Now) - harbour.World.Now;
        var board = await b.Do("getClanLeagueData");
        Assert.Equal(["Red Lead 0", "North Star 1"], board.Rows("clans").Select(static row => $"{row["name"]} {row["lastRank"]}"));
        // For its league a clan's trophies count a tenth.
        Assert.Equal(Rules.ArenaOf(clan.score / 10), board.Number("llvl"));
    }

    [Fact]
    public async Task Whoever_looks_for_a_clan_finds_those_that_he_asks_for_and_is_offered_those_that_take_him()
    {
        var guest = await Officer("g");
        harbour.Grant(guest, static p => p.score = 500);
        await harbour.Found(await Officer("North Star"), "North Star", trophies: 500);
        await harbour.Found(await Officer("South Star"), "South Star", trophies: 501, region: "US");
        await harbour.Found(await Officer("Low Water"), "Low Water", ClanDoor.Closed);
        var leader = await Officer("Red Lead");
        var red = await harbour.Found(leader, "Red Lead", ClanDoor.OnRequest, region: "US");
        await (await Officer("m")).Do("joinClan", red);
        harbour.Change(() => ClanMembers.Enter(harbour.World, harbour.World.Clans.Open(red)!, harbour.World.Accounts.Open(guest.Id)!, ClanRank.Regular));
        // His own has two members, the others one.
        foreach (var (name, from, to, trophies, region, mayJoin, found) in new[]
        {
            ("", 1, 100, 0, "GLOBAL", false, "Low Water, North Star, Red Lead, South Star"),
            ("star", 1, 100, 0, "", false, "North Star, South Star"),
            ("", 2, 100, 0, "", false, "Red Lead"),
            ("", 1, 1, 0, "", false, "Low Water, North Star, South Star"),
            ("", 1, 100, 501, "", false, "South Star"),
            ("", 1, 100, 0, "US", false, "Red Lead, South Star"),
            ("", 1, 100, 0, "", true, "North Star, Red Lead"),
        })
            Assert.Equal(found, string.Join(", ", Names(await guest.Do("searchClan", name, from, to, trophies, region, mayJoin)).Order()));
        // Those from his own region come first.
        Assert.Equal(["North Star", "Red Lead"], Names(await guest.Do("listClan", 500, "SE")));

        await guest.Do("leaveClan");
        await Ask("South Star", Refusal.ClanClosed);
        await Ask("Low Water", Refusal.ClanClosed);
        await Ask("Red Lead", Refusal.AlreadyAsked);
        await Ask("North Star", 0);
        // Who has found a clan meanwhile stays in it, whatever another one answers.
        var other = harbour.World.Clans.Find(red)!;
        await leader.Expect(0, "confirmClan", guest.Id, red, other.asks[^1].idx, true, false);
        Assert.Equal(("North Star", false), (Kept(guest).clanName, other.members.ContainsKey(guest.Id)));

        Task Ask(string clan, int answer) => guest.Expect(answer, "joinClan", harbour.World.Clans.All.Single(c => c.name == clan).id);
        static IEnumerable<string> Names(Variant reply) => reply.Rows("clans").Select(static clan => clan.Text("name"));
    }

    [Fact]
    public async Task Who_sits_in_a_room_leaves_it_before_he_goes_elsewhere()
    {
        var (leader, mate, other) = (await Officer("a"), await Officer("b"), await Officer("c"));
        await mate.Do("joinClan", await harbour.Found(leader, "North Star"));
        var (room, elsewhere) = (await leader.OpenRoom(), await other.OpenRoom());
        await mate.JoinRoom(room);
        await mate.Expect(Refusal.InRoomOrTeam, "createRoom", "");
        await mate.Expect(Refusal.InRoomOrTeam, "joinRoom", elsewhere, "");
        await mate.Expect(Refusal.InRoomOrTeam, "createTeam", "", 0, 1);
        await mate.Expect(Refusal.InRoomOrTeam, "joinMatch");
    }

    [Fact]
    public async Task Who_has_gathered_in_a_team_leaves_it_before_he_goes_elsewhere()
    {
        var (leader, mate, other) = (await Officer("a"), await Officer("b"), await Officer("c"));
        var (clan, elsewhere) = (await harbour.Found(leader, "North Star"), await other.OpenRoom());
        await mate.Do("joinClan", clan);
        foreach (var captain in new[] { leader, mate }) await captain.Search();
        var team = await leader.OpenTeam("7315");
        var stranger = await Officer("d");
        await stranger.Expect(Refusal.TeamGone, "joinTeam", "7315", 1, 0, team, 0);
        await mate.Expect(Refusal.WrongPassword, "joinTeam", "", 1, 0, team, 0);
        await mate.Expect(0, "joinTeam", "7315", 1, 0, team, 0);
        // They search no longer, each for himself.
        foreach (var captain in new[] { leader, mate }) Assert.Equal("END", (await captain.Do("pollingMatch")).Text("serverUrl"));
        await mate.Expect(Refusal.LeaveTeamFirst, "createRoom", "");
        await mate.Expect(Refusal.LeaveTeamFirst, "joinRoom", elsewhere, "");
        await mate.Expect(Refusal.InRoomOrTeam, "createTeam", "", 0, 1);
        await mate.Expect(Refusal.InRoomOrTeam, "joinMatch");
        await mate.Expect(Refusal.LeaveTeamFirst, "leaveClan");
        await mate.Expect(Refusal.LeaveTeamFirst, "delAccount");
        await leader.Expect(Refusal.KickInTeam, "kickMember", mate.Id, false);
        await mate.Expect(Refusal.TeamGone, "teamMatch", team, 0);
        await mate.Expect(Refusal.InRoomOrTeam, "joinTeam", "7315", 1, 0, team, 0);
        await mate.Do("leaveTeam", 0, team);
        Assert.Equal([leader.Id], (await leader.Do("getTeam", team))["teamData"]!.Members.Select(static seat => seat.Key));
        await mate.Expect(0, "joinMatch");
        await leader.Expect(0, "kickMember", mate.Id, false);
        // Once the leader goes, the chat says that nobody can come any more.
        await leader.Do("leaveTeam", 0, team);
        var last = harbour.Chat(clan)[^1];
        Assert.Equal((BaseMsgType.TeamBattle, TeamBattleStatus.CANCEL, team), (last.Kind(), (TeamBattleStatus)last.Number("status"), last.Text("teamId")));
        await leader.Expect(Refusal.LeaveClanFirst, "joinClan", clan);
        await leader.Expect(Refusal.LeaveClanFirst, "createClan", "Red Lead", "", "SE", 0, 2, 0);
        await leader.Expect(Refusal.NotInClan, "kickMember", other.Id, false);
    }

    [Fact]
    public async Task The_host_of_a_room_says_who_sits_where_and_the_next_player_hosts_after_him()
    {
        var (host, b, c, d) = (await Officer("a"), await Officer("b"), await Officer("c"), await Officer("d"));
        var room = await host.OpenRoom();
        Task<Variant> Change(Captain by, int place, RoomHostOperate what) => by.Do("changeRoomMember", room, place, (int)what);
        // Each by his letter, the host by a capital; "." is free and "x" shut.
        async Task Sit(string places, Captain looks)
        {
            var seen = JSON.toClass<RoomInfo>((await looks.Do("getRoom", room)).Text("room"));
            Assert.Equal(places, string.Concat(seen.players.Select(place =>
            {
                if (!place.IsTaken) return place.IsFree ? "." : "x";
                var letter = captains.Find(captain => captain.Id == place.id)!.Device[..1];
                return place.id == seen.leader ? letter.ToUpperInvariant() : letter;
            })));
        }

        await b.JoinRoom(room);
        Assert.False((await Change(b, 0, RoomHostOperate.kick)).Succeeded());
        Assert.False((await Change(host, 0, RoomHostOperate.close)).Succeeded());
        await Change(host, 2, RoomHostOperate.close);
        await c.JoinRoom(room);
        await Sit("Abxc......", c);
        await Change(host, 1, RoomHostOperate.change);
        await Change(host, 2, RoomHostOperate.open);
        await d.JoinRoom(room);
        await Sit("Ad.c.b....", d);
        await Change(host, 1, RoomHostOperate.kick);
        await Sit("A..c.b....", b);
        Assert.Null((await d.Do("getRoom", room))["room"]);
        Assert.False((await d.Do("newRoomMsg", room, "", "Ahoy", 1)).Succeeded());
        await host.Do("leaveRoom", room);
        await Sit("...C.b....", b);
        await host.JoinRoom(room);
        await Sit("a..C.b....", b);
        await host.Do("leaveRoom", room);
        // A place that is shut sends away who sits there.
        await Change(c, 5, RoomHostOperate.close);
        await Sit("...C.x....", c);
        await c.Do("leaveRoom", room);
        Assert.Empty((await host.Do("listRooms", 0)).Rows("rooms"));
        Assert.Equal(Refusal.RoomGone, (await b.JoinRoom(room)).Code());
    }

    [Fact]
    public async Task Letters_go_to_whom_they_may_and_stay_until_they_are_thrown_away()
    {
        var (sender, reader, pest) = (await Officer("a"), await Officer("b"), await Officer("c"));
        await Refuse(sender, "sendMail", [reader.Id, "", 0]);
        await Refuse(sender, "sendMail", [sender.Id, "Ahoy", 0]);
        await Refuse(sender, "sendMail", ["p00000000", "Ahoy", 0]);
        await Refuse(sender, "sendMail", [reader.Id, "Ahoy", -5]);
        var price = 40 + (int)Math.Max(shown.mailFee, shown.mailFeeRate * 40 + shown.mailFee);
        await Refuse(sender, "sendMail", [reader.Id, "Ahoy", 40], p => p.gem = price - 1);
        harbour.Grant(sender, p => p.gem = price);
        await Get(sender, "sendMail", [reader.Id, "Ahoy", 40], static (p, _) => p.gem = 0);
        Assert.Equal(940, Kept(reader).gem);

        harbour.Change(() =>
        {
            var to = harbour.World.Accounts.Open(reader.Id)!;
            for (var letter = 1; letter <= 201; letter++) Post.Give(harbour.World, to, Kept(sender), $"{letter}", 0);
        });
        Assert.Equal(Enumerable.Range(2, 200), await Letters());
        var mails = harbour.World.Accounts.Find(reader.Id)!.mails;
        await reader.Do("removeMails", (object)mails.Skip(1).Select(static mail => mail.mailId).ToArray());
        Assert.Equal([2], await Letters());

        harbour.Grant(sender, static p => p.gem = 100);
        await reader.Do("reportSpan", sender.Id);
        await sender.Expect(Refusal.MailBlocked, "sendMail", reader.Id, "3", 0);
        Assert.Equal(sender.Id, (await reader.Do("listSpans")).Rows("spans").Single().Text("id"));
        await reader.Do("reportSpan", pest.Id);
        Assert.Equal(pest.Id, (await reader.Do("removeSpan", sender.Id)).Rows("spans").Single().Text("id"));
        await sender.Do("sendMail", reader.Id, "3", 0);
        Assert.Equal([2, 3], await Letters());
        await reader.Do("removeMails", (object)new[] { harbour.World.Accounts.Find(reader.Id)!.mails[^1].mailId });
        Assert.Equal([2], await Letters());
        // Only who is a VIP writes letters.
        await Refuse(sender, "sendMail", [reader.Id, "4", 0], static p => p.extData.vip = null);

        async Task<IEnumerable<int>> Letters() => (await reader.Do("listMails")).Rows("mails").Select(static mail => int.Parse(mail["content"]!.Text("content")));
    }

    [Fact]
    public async Task Friends_fight_for_nothing_but_the_fun_of_it()
    {
        var (host, guest) = (await Officer("a"), await Officer("b"));
        var room = await host.OpenRoom();
        await guest.JoinRoom(room);
        await host.Do("changeRoomMember", room, 1, (int)RoomHostOperate.change);
        var before = captains.ConvertAll(captain => JSON.Dump(Kept(captain)));
        Assert.False((await guest.Do("roomMatch", room)).Succeeded());
        await host.Expect(0, "roomMatch", room);
        battles.End(isWon: true);
        Assert.Equal(before, captains.ConvertAll(captain => JSON.Dump(Kept(captain))));
    }

    [Fact]
    public async Task Who_starts_the_game_anew_finds_himself_where_he_had_gathered()
    {
        var (leader, mate) = (await Officer("a"), await Officer("b"));
        var clan = await harbour.Found(leader, "North Star");
        await mate.Do("joinClan", clan);
        var room = await leader.OpenRoom();
        await mate.JoinRoom(room);
        var back = (await mate.Login()).Make<Player>();
        Assert.Equal((room, 1, null), (back.roomId, back.teamMode, back.teamId));
        foreach (var captain in captains) await captain.Do("leaveRoom", room);
        var team = await leader.OpenTeam();
        await mate.JoinTeam(team);
        back = (await mate.Login()).Make<Player>();
        Assert.Equal(("", 0, team), (back.roomId, back.teamMode, back.teamId));
        var seat = (await leader.Do("getTeam", team))["teamData"]![mate.Id]!;
        Assert.Equal((Kept(mate).name, 1, Kept(mate).dock.ships[1].level), (seat.Text("name"), seat.Number("shipId"), seat.Number("level")));
    }

    [Fact]
    public async Task Who_ends_his_account_is_nowhere_any_more()
    {
        var (leader, mate) = (await Officer("a"), await Officer("b"));
        var clan = await harbour.Found(leader, "North Star");
        await mate.Do("joinClan", clan);
        await mate.OpenRoom();
        var (gone, code) = (mate.Id, (await mate.Do("createCode", "")).Text("link_code"));
        Assert.Equal((2, 2), (await Ranked("getLeagueData"), await Ranked("listTopPlayer", "GLOBAL", 0)));
        await mate.Expect(0, "delAccount");

        Assert.Equal((1, 1), (await Ranked("getLeagueData"), await Ranked("listTopPlayer", "GLOBAL", 0)));
        // Nobody moves into an account that has ended.
        await leader.Expect(Refusal.LinkUnknown, "linkDevice", "", code);
        Assert.Empty((await leader.Do("listRooms", 0)).Rows("rooms"));
        Assert.Equal([leader.Id], (await leader.Do("listMembers", clan)).Ids("players"));
        Assert.Equal("", (await leader.Do("findPlayer", gone)).Text("id"));
        Assert.False((await leader.Do("sendMail", gone, "Ahoy", 0)).Succeeded());

        async Task<int> Ranked(string list, params object[] with) => (await leader.Do(list, with)).Rows("players").Count;
    }

    [Fact]
    public async Task A_clan_s_chat_is_its_members_own_and_tells_who_speaks_and_who_was_let_go()
    {
        var (leader, idle, stranger) = (await Officer("a"), await Officer("b"), await Officer("c"));
        var clan = await harbour.Found(leader, "North Star");
        await harbour.Found(stranger, "Red Lead");
        await idle.Do("joinClan", clan);
        Assert.False((await leader.Do("newChatMsg", " ")).Succeeded());
        Assert.False((await stranger.Do("getChatMsg", clan, 1)).Succeeded());
        await leader.Do("newChatMsg", "Ahoy");
        await idle.Do("request", 1, 0);
        var all = (await leader.Do("getChatMsg", clan, 1)).Number("idx");
        var line = (await leader.Do("getChatMsg", clan, all - 1)).Rows("messages")[0];
        Assert.Equal("Ahoy", line.Text("msg"));
        Assert.Equal((leader.Id, Kept(leader).name, ClanRank.Commander), (line.Text("id"), line.Text("name"), line.Number("job")));

        harbour.World.ClockOffset += 23 * 86400;
        await leader.Login();
        var last = (await leader.Do("getChatMsg", clan, all + 1)).Rows("messages").Single();
        var about = last["msg"]!;
        Assert.Equal((BaseMsgType.Clear, idle.Id, Kept(idle).name), (last.Kind(), about.Text("id"), about.Text("name")));
        Assert.Equal((int)BaseMsgType.Kick, (await idle.Do("listMails")).Rows("mails").Single()["content"]!.Number("msgType"));
        Assert.Empty((await leader.Do("listDonate", (object)none)).Rows("donates"));

        // Old lines make place for new ones.
        harbour.Change(() =>
        {
            var own = harbour.World.Clans.Open(clan)!;
            for (var said = 1; said <= 801; said++) Chat.Say(harbour.World, own, Kept(leader), $"{said}");
        });
        var left = (await leader.Do("getChatMsg", clan, 1)).Rows("messages");
        Assert.Equal(Enumerable.Range(2, 800).Select(static said => $"{said}"), left.Select(static said => said.Text("msg")));
    }

    [Fact]
    public async Task A_commander_who_goes_is_followed_by_the_highest_rank_and_among_equals_by_who_came_first()
    {
        var (a, b, c, d) = (await Officer("a"), await Officer("b"), await Officer("c"), await Officer("d"));
        var clan = await harbour.Found(a, "North Star");
        foreach (var member in new[] { b, c, d })
        {
            await member.Do("joinClan", clan);
            harbour.World.ClockOffset++;
        }
        await a.Do("promoteMember", d.Id);
        foreach (var (gone, next) in new[] { (a, d), (d, b), (b, c) })
        {
            await gone.Do("leaveClan");
            Assert.Equal((next.Device, ClanRank.Commander), (next.Device, Kept(next).job));
        }
    }

    [Fact]
    public async Task Whoever_helps_with_parts_is_thanked_for_each_of_them_as_long_as_the_day_allows_more()
    {
        const int Common = 1, Part = 0;
        var rare = shown.shipsBase.FindIndex(static ship => ship.quality == 1);
        var (giver, asker) = (await Officer("a"), await Officer("b"));
        var clan = await harbour.Found(giver, "North Star");
        await asker.Do("joinClan", clan);
        foreach (var captain in captains)
            harbour.Grant(captain, p =>
            {
                (p.arena, p.extData.trade_tokens[0]) = (5, 100);
                foreach (var ship in new[] { Common, rare }) p.dock.ships[ship].modules[Part] = 50;
            });
        foreach (var (ship, count, gold, share) in new[] { (Common, 2, 10, 2), (rare, 1, 100, 10) })
        {
            await asker.Expect(0, "request", ship, Part);
            await Refuse(giver, "donate", [ship, Part, asker.Id, count], p => p.daily.donates = Rules.DonationAllowance(p.arena) - share + 1);
            harbour.Grant(giver, static p => p.daily.donates = 0);
            await Get(giver, "donate", [ship, Part, asker.Id, count], (p, _) =>
            {
                (p.gold, p.daily.donates, p.statistic.donate) = (p.gold + gold, share, p.statistic.donate + count);
                p.dock.ships[ship].modules[Part] -= count;
            });
            harbour.World.ClockOffset += GameConfig.RequestTime;
        }
        await giver.Login();
        await asker.Expect(0, "tradeRequest", Common, Part);
        var (trade, sold) = (shown.tradeInfo[0], 2 * shown.tradeInfo[0].once);
        await Refuse(giver, "trade", [asker.Id, trade.once, Common, Part], static p => p.daily.trades = GameDB.gameBase.TRADE_LIMIT);
        harbour.Grant(giver, static p => p.daily.trades = 0);
        await Get(giver, "trade", [asker.Id, sold, Common, Part], (p, _) =>
        {
            (p.extData.trade_tokens[0], p.daily.trades, p.statistic.donate) = (100 + sold * trade.income, 2, p.statistic.donate + sold);
            p.dock.ships[Common].modules[Part] -= sold;
        });
        var (ofClan, ofGiver) = (await asker.Do("findClan", clan), (await asker.Do("listMembers", clan)).Rows("players")[0]["activeDegree"]!);
        Assert.Equal((3 + sold, 3 + sold), (ofClan.Number("donations"), ofGiver.Number("donate")));
    }
}
