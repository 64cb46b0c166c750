using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>What players see of each other, and where they gather.</summary>
public sealed class CompanyTests : AccountTest
{
    static readonly object[] none = [];

    async Task<string> Found(Captain by, string name, string region = "SE", int trophies = 0, int publish = 0)
    {
        harbour.Grant(by, static p => (p.score, p.gem) = (Rules.ClanTrophies, 5000));
        return (await by.Do("createClan", name, "We sail at nine.", region, trophies, 3, publish))["clan"]!.ToString();
    }

    /// <summary>A clan with its founder and a member from another region, and somebody outside.</summary>
    async Task<(string Clan, Captain Founder, Captain Member, Captain Stranger)> Gather()
    {
        var (a, b, c) = (await Officer("a"), await Officer("b"), await Officer("c"));
        var id = await Found(a, "North Star", trophies: 7);
        harbour.Grant(b, static p => (p.score, p.exp, p.name, p.region) = (400, 5, "Marlow", "US"));
        await b.Do("joinClan", id);
        harbour.Lobby.Do(() =>
        {
            var own = harbour.World.Clans.Open(id)!;
            (own.donations, own.league.wins, own.league.lastRank) = (5, 2, 4);
            (own.members[b.Id].donate, own.members[b.Id].battle) = (6, 8);
        });
        return (id, a, b, c);
    }

    /// <summary>A row says of a player what his account does.</summary>
    void Tells(Captain of, Variant row, string keys)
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
        await b.Do("joinMatch", none, 0, "1.0.0");
        harbour.World.ClockOffset += 5;
        await b.Do("pollingMatch");
        var members = (await c.Do("listMembers", id))["players"]!.Items.ToList();
        // Here, and in a battle.
        Assert.Equal([(a.Id, ClanRank.Commander, 1, 0, 0), (b.Id, ClanRank.Recruit, 2, 6, 8)], members.Select(static row =>
            (row["id"]!.ToString(), row.Number("job"), row.Number("status"), row["activeDegree"]!.Number("donate"), row["activeDegree"]!.Number("battle"))));
        Tells(b, members[1], Row + " level exp statistic");
    }

    [Fact]
    public async Task A_player_s_card_tells_who_he_is_and_what_he_owns_is_nobody_else_s_business()
    {
        var (_, _, b, c) = await Gather();
        Tells(b, await c.Do("findPlayer", b.Id), Row + " tag clan clanName level job statistic dock");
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
        Tells(b, (await b.Do("getLeagueData"))["players"]!.Items.First(row => row["id"]!.ToString() == b.Id), Row + " clan clanName");
        foreach (var (area, seen) in new[] { ("GLOBAL", 3), ("LOCAL", 1) })
        {
            var best = (await b.Do("listTopPlayer", area, 0))["players"]!.Items.Select(static row => JSON.Load(row.ToString())).ToList();
            Assert.Equal(seen, best.Count);
            Tells(b, best.Single(row => row["id"]!.ToString() == b.Id), Row + " clan clanName");
        }

        var clan = (await c.Do("findClan", id)).Make<ClanInfo>();
        await Found(c, "Red Lead", "US");
        // One captain who is better than both of the others.
        harbour.Grant(c, static p => p.score = Rules.ClanTrophies + 500);
        foreach (var (area, best, place) in new[] { ("GLOBAL", "Red Lead, North Star", 1), ("LOCAL", "North Star", 0) })
        {
            var clans = await b.Do("listTopClan", area, 0);
            Assert.Equal((clan.members, clan.score, best, place), (clans.Number("members"), clans.Number("score"), string.Join(", ", clans["clans"]!.Items.Select(static row => JSON.Load(row.ToString())["name"])), clans.Number("rank")));
        }
        // The next season begins with the places of this one's end.
        harbour.World.ClockOffset += Seasons.MonthEnd(harbour.World.Now) - harbour.World.Now;
        var board = await b.Do("getClanLeagueData");
        Assert.Equal(["Red Lead 0", "North Star 1"], board["clans"]!.Items.Select(static row => $"{row["name"]} {row["lastRank"]}"));
        // For its league a clan's trophies count a tenth.
        Assert.Equal(Rules.ArenaOf(clan.score / 10), board.Number("llvl"));
    }

    [Fact]
    public async Task Whoever_looks_for_a_clan_finds_those_that_he_asks_for_and_is_offered_those_that_take_him()
    {
        var guest = await Officer("g");
        harbour.Grant(guest, static p => p.score = 500);
        foreach (var (name, region, trophies, publish) in new[] { ("North Star", "SE", 500, 0), ("South Star", "US", 501, 0), ("Red Lead", "US", 0, 1), ("Low Water", "SE", 0, 2) })
            await Found(await Officer(name), name, region, trophies, publish);
        await (await Officer("m")).Do("joinClan", harbour.World.Clans.All.Single(static c => c.name == "Red Lead").id);
        harbour.Lobby.Do(() => ClanMembers.Enter(harbour.World, harbour.World.Clans.Open(harbour.World.Clans.All.Single(static c => c.name == "Red Lead").id)!, harbour.World.Accounts.Open(guest.Id)!, ClanRank.Regular));
        foreach (var (found, name, from, to, trophies, region, mayJoin) in new[]
        {
            ("Low Water, North Star, Red Lead, South Star", "", 1, 100, 0, "GLOBAL", false), ("North Star, South Star", "star", 1, 100, 0, "", false), ("Red Lead", "", 2, 100, 0, "", false),
            ("Low Water, North Star, South Star", "", 1, 1, 0, "", false), ("South Star", "", 1, 100, 501, "", false), ("Red Lead, South Star", "", 1, 100, 0, "US", false),
            ("North Star, Red Lead", "", 1, 100, 0, "", true),
        })
            Assert.Equal(found, Names(await guest.Do("searchClan", name, from, to, trophies, region, mayJoin), isSorted: true));
        // Those from his own region come first.
        Assert.Equal("North Star, Red Lead", Names(await guest.Do("listClan", 500, "SE")));
        await guest.Do("leaveClan");
        foreach (var (name, answer) in new[] { ("South Star", Refusal.ClanClosed), ("Low Water", Refusal.ClanClosed), ("Red Lead", Refusal.AlreadyAsked), ("North Star", 0) })
            await Expect(answer, guest, "joinClan", harbour.World.Clans.All.Single(c => c.name == name).id);
        // Who has found a clan meanwhile stays in it, whatever another one answers.
        var (other, leader) = (harbour.World.Clans.All.Single(static c => c.name == "Red Lead"), captains.Find(static captain => captain.Device.StartsWith("Red Lead"))!);
        await Expect(0, leader, "confirmClan", guest.Id, other.id, other.asks[^1].idx, true, false);
        Assert.Equal(("North Star", false), (Kept(guest).clanName, other.members.ContainsKey(guest.Id)));

        static string Names(Variant reply, bool isSorted = false) => string.Join(", ", reply["clans"]!.Items.Select(static c => c["name"]!.ToString()) is var names && isSorted ? names.Order() : names);
    }

    [Fact]
    public async Task Who_sits_in_a_room_leaves_it_before_he_goes_elsewhere()
    {
        var (leader, mate, other) = (await Officer("a"), await Officer("b"), await Officer("c"));
        await mate.Do("joinClan", await Found(leader, "North Star"));
        var (room, elsewhere) = (await Room(leader), await Room(other));
        await mate.Do("joinRoom", room, "", none);
        await Expect(Refusal.InRoomOrTeam, mate, "createRoom", "", none);
        await Expect(Refusal.InRoomOrTeam, mate, "joinRoom", elsewhere, "", none);
        await Expect(Refusal.InRoomOrTeam, mate, "createTeam", "", 0, 1, none, 0);
        await Expect(Refusal.InRoomOrTeam, mate, "joinMatch", none, 0, "1.0.0");
    }

    static async Task<string> Room(Captain host) => (await host.Do("createRoom", "", none))["roomId"]!.ToString();

    [Fact]
    public async Task Who_has_gathered_in_a_team_leaves_it_before_he_goes_elsewhere()
    {
        var (leader, mate, other) = (await Officer("a"), await Officer("b"), await Officer("c"));
        var (clan, elsewhere) = (await Found(leader, "North Star"), await Room(other));
        await mate.Do("joinClan", clan);
        foreach (var captain in new[] { leader, mate }) await captain.Do("joinMatch", none, 0, "1.0.0");
        var team = (await leader.Do("createTeam", "7315", 0, 1, none, 0))["teamId"]!.ToString();
        await Expect(Refusal.TeamGone, await Officer("d"), "joinTeam", "7315", 1, 0, team, none, 0);
        await Expect(Refusal.WrongPassword, mate, "joinTeam", "", 1, 0, team, none, 0);
        await Expect(0, mate, "joinTeam", "7315", 1, 0, team, none, 0);
        // They search no longer, each for himself.
        foreach (var captain in new[] { leader, mate }) Assert.Equal("END", (await captain.Do("pollingMatch"))["serverUrl"]!.ToString());
        await Expect(Refusal.LeaveTeamFirst, mate, "createRoom", "", none);
        await Expect(Refusal.LeaveTeamFirst, mate, "joinRoom", elsewhere, "", none);
        await Expect(Refusal.InRoomOrTeam, mate, "createTeam", "", 0, 1, none, 0);
        await Expect(Refusal.InRoomOrTeam, mate, "joinMatch", none, 0, "1.0.0");
        await Expect(Refusal.LeaveTeamFirst, mate, "leaveClan");
        await Expect(Refusal.LeaveTeamFirst, mate, "delAccount");
        await Expect(Refusal.KickInTeam, leader, "kickMember", mate.Id, false);
        await Expect(Refusal.TeamGone, mate, "teamMatch", team, 0, 0, "1.0.0");
        await Expect(Refusal.InRoomOrTeam, mate, "joinTeam", "7315", 1, 0, team, none, 0);
        await mate.Do("leaveTeam", 0, team);
        Assert.Equal([leader.Id], (await leader.Do("getTeam", team))["teamData"]!.Members.Select(static seat => seat.Key));
        await Expect(0, mate, "joinMatch", none, 0, "1.0.0");
        await Expect(0, leader, "kickMember", mate.Id, false);
        // Once the leader goes, the chat says that nobody can come any more.
        await leader.Do("leaveTeam", 0, team);
        var last = JSON.Load(harbour.World.Clans.Find(clan)!.lines[^1].text);
        Assert.Equal(((int)BaseMsgType.TeamBattle, (int)TeamBattleStatus.CANCEL, team), (last.Number("msgType"), last.Number("status"), last["teamId"]!.ToString()));
        await Expect(Refusal.LeaveClanFirst, leader, "joinClan", clan);
        await Expect(Refusal.LeaveClanFirst, leader, "createClan", "Red Lead", "", "SE", 0, 2, 0);
        await Expect(Refusal.NotInClan, leader, "kickMember", other.Id, false);
    }

    [Fact]
    public async Task The_host_of_a_room_says_who_sits_where_and_the_next_player_hosts_after_him()
    {
        var (host, b, c, d) = (await Officer("a"), await Officer("b"), await Officer("c"), await Officer("d"));
        var room = (await host.Do("createRoom", "", none))["roomId"]!.ToString();
        Task<Variant> Enter(Captain guest) => guest.Do("joinRoom", room, "", none);
        Task<Variant> Change(Captain by, int place, RoomHostOperate what) => by.Do("changeRoomMember", room, place, (int)what);
        async Task Sit(string places, Captain looks)
        {
            var seen = JSON.toClass<RoomInfo>((await looks.Do("getRoom", room))["room"]!.ToString());
            Assert.Equal(places, string.Concat(seen.players.Select(p => !p.IsTaken ? p.IsFree ? "." : "x" : captains.Find(captain => captain.Id == p.id)!.Device[..1] is var name && p.id == seen.leader ? name.ToUpperInvariant() : name)));
        }

        await Enter(b);
        Assert.False((await Change(b, 0, RoomHostOperate.kick)).Succeeded());
        Assert.False((await Change(host, 0, RoomHostOperate.close)).Succeeded());
        await Change(host, 2, RoomHostOperate.close);
        await Enter(c);
        await Sit("Abxc......", c);
        await Change(host, 1, RoomHostOperate.change);
        await Change(host, 2, RoomHostOperate.open);
        await Enter(d);
        await Sit("Ad.c.b....", d);
        await Change(host, 1, RoomHostOperate.kick);
        await Sit("A..c.b....", b);
        Assert.Null((await d.Do("getRoom", room))["room"]);
        Assert.False((await d.Do("newRoomMsg", room, "", "Ahoy", 1)).Succeeded());
        await host.Do("leaveRoom", room);
        await Sit("...C.b....", b);
        await Enter(host);
        await Sit("a..C.b....", b);
        await host.Do("leaveRoom", room);
        // A place that is shut sends away who sits there.
        await Change(c, 5, RoomHostOperate.close);
        await Sit("...C.x....", c);
        await c.Do("leaveRoom", room);
        Assert.Empty((await host.Do("listRooms", 0))["rooms"]!.Items);
        Assert.Equal(Refusal.RoomGone, (await Enter(b)).Code());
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

        harbour.Lobby.Do(() => { for (var letter = 1; letter <= 201; letter++) Post.Give(harbour.World, harbour.World.Accounts.Open(reader.Id)!, Kept(sender), $"{letter}", 0); });
        Assert.Equal(Enumerable.Range(2, 200), await Letters());
        var mails = harbour.World.Accounts.Find(reader.Id)!.mails;
        await reader.Do("removeMails", (object)mails.Skip(1).Select(static mail => mail.mailId).ToArray());
        Assert.Equal([2], await Letters());

        harbour.Grant(sender, static p => p.gem = 100);
        await reader.Do("reportSpan", sender.Id);
        Assert.Equal(Refusal.MailBlocked, (await sender.Do("sendMail", reader.Id, "3", 0)).Code());
        Assert.Equal(sender.Id, JSON.Load((await reader.Do("listSpans"))["spans"]!.Items.Single().ToString())["id"]!.ToString());
        await reader.Do("reportSpan", pest.Id);
        Assert.Equal(pest.Id, JSON.Load((await reader.Do("removeSpan", sender.Id))["spans"]!.Items.Single().ToString())["id"]!.ToString());
        await sender.Do("sendMail", reader.Id, "3", 0);
        Assert.Equal([2, 3], await Letters());
        await reader.Do("removeMails", (object)new[] { harbour.World.Accounts.Find(reader.Id)!.mails[^1].mailId });
        Assert.Equal([2], await Letters());
        // Only who is a VIP writes letters.
        await Refuse(sender, "sendMail", [reader.Id, "4", 0], static p => p.extData.vip = null);

        async Task<IEnumerable<int>> Letters() => (await reader.Do("listMails"))["mails"]!.Items.Select(static mail => int.Parse(JSON.Load(mail.ToString())["content"]!["content"]!.ToString()));
    }

    [Fact]
    public async Task Friends_fight_for_nothing_but_the_fun_of_it()
    {
        var (host, guest) = (await Officer("a"), await Officer("b"));
        var room = (await host.Do("createRoom", "", none))["roomId"]!.ToString();
        await guest.Do("joinRoom", room, "", none);
        await host.Do("changeRoomMember", room, 1, (int)RoomHostOperate.change);
        var before = captains.ConvertAll(captain => JSON.Dump(Kept(captain)));
        Assert.False((await guest.Do("roomMatch", room, 0, "1.0.0")).Succeeded());
        Assert.True((await host.Do("roomMatch", room, 0, "1.0.0")).Succeeded());
        battles.End(isWon: true);
        Assert.Equal(before, captains.ConvertAll(captain => JSON.Dump(Kept(captain))));
    }

    [Fact]
    public async Task Who_starts_the_game_anew_finds_himself_where_he_had_gathered_and_who_ends_his_account_is_nowhere()
    {
        var (leader, mate) = (await Officer("a"), await Officer("b"));
        var clan = await Found(leader, "North Star");
        await mate.Do("joinClan", clan);
        var room = (await leader.Do("createRoom", "", none))["roomId"]!.ToString();
        await mate.Do("joinRoom", room, "", none);
        var back = (await mate.Login()).Make<Player>();
        Assert.Equal((room, 1, null), (back.roomId, back.teamMode, back.teamId));
        foreach (var captain in captains) await captain.Do("leaveRoom", room);
        var team = (await leader.Do("createTeam", "", 0, 1, none, 0))["teamId"]!.ToString();
        await mate.Do("joinTeam", "", 1, 0, team, none, 0);
        back = (await mate.Login()).Make<Player>();
        Assert.Equal(("", 0, team), (back.roomId, back.teamMode, back.teamId));
        var seat = (await leader.Do("getTeam", team))["teamData"]![mate.Id]!;
        Assert.Equal((Kept(mate).name, 1, Kept(mate).dock.ships[1].level), (seat["name"]!.ToString(), seat.Number("shipId"), seat.Number("level")));
        await mate.Do("leaveTeam", 0, team);
        await leader.Do("leaveTeam", 0, team);

        room = (await mate.Do("createRoom", "", none))["roomId"]!.ToString();
        var (gone, code) = (mate.Id, (await mate.Do("createCode", ""))["link_code"]!.ToString());
        async Task<int> Ranked(string list, params object[] with) => (await leader.Do(list, with))["players"]!.Items.Count();
        Assert.Equal((2, 2), (await Ranked("getLeagueData"), await Ranked("listTopPlayer", "GLOBAL", 0)));
        Assert.True((await mate.Do("delAccount")).Succeeded());
        Assert.Equal((1, 1), (await Ranked("getLeagueData"), await Ranked("listTopPlayer", "GLOBAL", 0)));
        // Nobody moves into an account that has ended.
        await Expect(Refusal.LinkUnknown, leader, "linkDevice", "", code);
        Assert.Empty((await leader.Do("listRooms", 0))["rooms"]!.Items);
        Assert.Equal([leader.Id], (await leader.Do("listMembers", clan))["players"]!.Items.Select(static row => row["id"]!.ToString()));
        Assert.Equal("", (await leader.Do("findPlayer", gone))["id"]!.ToString());
        Assert.False((await leader.Do("sendMail", gone, "Ahoy", 0)).Succeeded());
    }

    [Fact]
    public async Task A_clan_s_chat_is_its_members_own_and_tells_who_speaks_and_who_was_let_go()
    {
        var (leader, idle, stranger) = (await Officer("a"), await Officer("b"), await Officer("c"));
        var clan = await Found(leader, "North Star");
        await Found(stranger, "Red Lead");
        await idle.Do("joinClan", clan);
        Assert.False((await leader.Do("newChatMsg", " ")).Succeeded());
        Assert.False((await stranger.Do("getChatMsg", clan, 1)).Succeeded());
        await leader.Do("newChatMsg", "Ahoy");
        await idle.Do("request", 1, 0);
        var all = (await leader.Do("getChatMsg", clan, 1)).Number("idx");
        var line = JSON.Load((await leader.Do("getChatMsg", clan, all - 1))["messages"]!.Items.First().ToString());
        Assert.Equal((leader.Id, Kept(leader).name, ClanRank.Commander, "Ahoy"), (line["id"]!.ToString(), line["name"]!.ToString(), line.Number("job"), line["msg"]!.ToString()));

        harbour.World.ClockOffset += 23 * 86400;
        await leader.Login();
        var last = JSON.Load((await leader.Do("getChatMsg", clan, all + 1))["messages"]!.Items.Single().ToString());
        Assert.Equal(((int)BaseMsgType.Clear, idle.Id, Kept(idle).name), (last.Number("msgType"), last["msg"]!["id"]!.ToString(), last["msg"]!["name"]!.ToString()));
        Assert.Equal((int)BaseMsgType.Kick, JSON.Load((await idle.Do("listMails"))["mails"]!.Items.Single().ToString())["content"]!.Number("msgType"));
        Assert.Empty((await leader.Do("listDonate", (object)none))["donates"]!.Items);

        // Old lines make place for new ones.
        harbour.Lobby.Do(() => { for (var said = 1; said <= 801; said++) Chat.Say(harbour.World, harbour.World.Clans.Open(clan)!, Kept(leader), $"{said}"); });
        Assert.Equal(Enumerable.Range(2, 800).Select(static said => $"{said}"), (await leader.Do("getChatMsg", clan, 1))["messages"]!.Items.Select(static said => JSON.Load(said.ToString())["msg"]!.ToString()));
    }

    [Fact]
    public async Task A_commander_who_goes_is_followed_by_the_highest_rank_and_among_equals_by_who_came_first()
    {
        var (a, b, c, d) = (await Officer("a"), await Officer("b"), await Officer("c"), await Officer("d"));
        var clan = await Found(a, "North Star");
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
        var clan = await Found(giver, "North Star");
        await asker.Do("joinClan", clan);
        foreach (var captain in captains)
            harbour.Grant(captain, p =>
            {
                (p.arena, p.extData.trade_tokens[0]) = (5, 100);
                foreach (var ship in new[] { Common, rare }) p.dock.ships[ship].modules[Part] = 50;
            });
        foreach (var (ship, count, gold, share) in new[] { (Common, 2, 10, 2), (rare, 1, 100, 10) })
        {
            await Expect(0, asker, "request", ship, Part);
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
        await Expect(0, asker, "tradeRequest", Common, Part);
        var (trade, sold) = (shown.tradeInfo[0], 2 * shown.tradeInfo[0].once);
        await Refuse(giver, "trade", [asker.Id, trade.once, Common, Part], static p => p.daily.trades = GameDB.gameBase.TRADE_LIMIT);
        harbour.Grant(giver, static p => p.daily.trades = 0);
        await Get(giver, "trade", [asker.Id, sold, Common, Part], (p, _) =>
        {
            (p.extData.trade_tokens[0], p.daily.trades, p.statistic.donate) = (100 + sold * trade.income, 2, p.statistic.donate + sold);
            p.dock.ships[Common].modules[Part] -= sold;
        });
        Assert.Equal((3 + sold, 3 + sold), ((await asker.Do("findClan", clan)).Number("donations"), (await asker.Do("listMembers", clan))["players"]!.Items.First()["activeDegree"]!.Number("donate")));
    }
}
