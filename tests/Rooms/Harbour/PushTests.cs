using Tessarn.Harbour;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;
using ChatLine = Tessarn.Game.Lobby.Chat.ChatLine;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>A game fetches a screen anew only when it is told to. So everybody has to hear of all that changes on the own screens, whoever changes it.</summary>
public sealed class PushTests : SocialTest
{
    /// <summary>What a game knows of its player without asking: his clan, how many of it are there, his rank, since when he may give parts, and what others give him.</summary>
    sealed record Standing(string Clan, string ClanName, int Job, int Online, long GivesFrom, int Parts, int Bought, int Tokens);

    const int Ship = 1, Part = 0, Traded = 4;
    static readonly object[] none = [];

    readonly Dictionary<Captain, Standing> known = [];
    readonly Dictionary<(Captain, string News), string> shown = [];

    /// <summary>What stands on each screen, and the news that have it fetched anew.</summary>
    (string News, Func<Captain, Task<string>> Look)[] Screens =>
    [
        ("NEW_MSG", async c => (await c.Do("getChatMsg", Own(c).clan, 1)).ToString()),
        ("NEW_MAIL", static async c => (await c.Do("listMails")).ToString()),
        // A line of the chat puts up a request, and tells when a team gathers, sails or parts.
        ("NEW_DONATE NEW_TRADE NEW_MSG", static async c => $"{await c.Do("listDonate", (object)none)} {await c.Do("listTradeRequest", (object)none)}"),
        ("REFRESH_TEAM NEW_MSG", async c => (await c.Do("getTeams", harbour.World.Teams.All.Select(static t => t.id))).ToString()),
        ("CHALLENGE_REFRESH", static async c => (await c.Do("listChallengeRooms", "")).ToString()),
        ("ROOM_REFRESH", async c => Room.Of(harbour.World, c.Id) is { } room ? $"{await c.Do("getRoom", room.id)} {await c.Do("listRoomMsg", room.id, 0, 1)}" : ""),
    ];

    Player Own(Captain captain) => harbour.World.Accounts.Find(captain.Id)!.player;

    Standing Kept(Captain captain) => Own(captain) is var p
        ? new(p.clan, p.clanName, p.job, harbour.World.Clans.Find(p.clan)?.members.Keys.Count(harbour.World.IsOnline) ?? 0, p.daily.donateTs, p.dock.ships[Ship].modules[Part], p.dock.ships[Traded].modules[Part], p.extData.trade_tokens.GetValueOrDefault(Rules.Quality(Traded))) : null!;

    async Task<Captain> Aboard(string device, int trophies = 0)
    {
        var captain = await Officer(device);
        harbour.Grant(captain, p => p.score = trophies);
        await captain.Listen();
        return captain;
    }

    /// <summary>Time passes, or something changes that no player does: each looks at his screens anew.</summary>
    async Task Look(int seconds = 0)
    {
        harbour.World.ClockOffset += seconds;
        foreach (var captain in captains)
        {
            await captain.Hear(harbour);
            foreach (var (news, look) in Screens) shown[(captain, news)] = await look(captain);
            known[captain] = Kept(captain);
        }
    }

    async Task<Variant> Do(Captain by, string command, params object?[] arguments)
    {
        var reply = await by.Do(command, arguments);
        Assert.Contains(reply.Code(), new[] { 0, Refusal.AlreadyAsked });
        await AllAreTold(command, by);
        return reply;
    }

    async Task End(bool isWon)
    {
        battles.End(isWon);
        await AllAreTold("the battle's end");
    }

    /// <summary>After each thing that happens, everybody's game shows what it would show if it were started anew.</summary>
    async Task AllAreTold(string of, Captain? by = null)
    {
        foreach (var captain in captains)
        {
            var (before, kept, told) = (known[captain], Kept(captain), await captain.Hear(harbour));
            foreach (var (news, argument) in told) known[captain] = Follow(captain, news, argument);
            // Of what he has done himself, the answer tells him the most.
            if (captain == by) known[captain] = kept.Clan == before.Clan ? kept with { Job = known[captain].Job, Online = known[captain].Online } : kept;
            Assert.True(kept == known[captain], $"{of}: the game of {captain.Device} knows\n{known[captain]} in place of\n{kept}");
            foreach (var (news, look) in Screens)
            {
                var now = await look(captain);
                // In another clan all screens are new.
                Assert.True(now == shown[(captain, news)] || kept.Clan != before.Clan || told.Exists(one => news.Split(' ').Contains(one.Name)), $"{of}: no {news} for {captain.Device}");
                shown[(captain, news)] = now;
            }
        }
    }

    Standing Follow(Captain captain, string news, Variant? argument)
    {
        var before = known[captain];
        return news switch
        {
            PushEvents.ONLINE => before with { Online = argument!.Make<int>() },
            PushEvents.CLAN_CONFIRM => before with { Clan = argument!["clan"]!.ToString(), ClanName = argument["clanName"]!.ToString(), Job = argument.Number("job"), GivesFrom = argument["donateTs"]!.Make<long>() },
            PushEvents.LEAGION_JOB => argument!.Make<int>() is >= 0 and var job ? before with { Job = job } : before with { Clan = "", ClanName = "", Job = -1, Online = 0 },
            PushEvents.NEW_DONATE when argument!["id"]!.ToString() == captain.Id => before with { Parts = argument.Number("parts") },
            PushEvents.NEW_TRADE when argument!["id"]!.ToString() == captain.Id => before with { Bought = argument.Number("parts"), Tokens = argument.Number("trade_tokens_key") == Rules.Quality(Traded) ? argument.Number("trade_tokens_value") : -1 },
            PushEvents.NEW_MSG when harbour.World.Clans.Find(before.Clan)?.lines.Select(static line => ChatLine.Read(line.text)).LastOrDefault(static line => line?.Kind == BaseMsgType.ReName) is SysMsg renamed =>
                before with { ClanName = renamed.msg.name },
            _ => before,
        };
    }

    async Task<string> Found(Captain by, string name, int publish) => (await Do(by, "createClan", name, "", "SE", 0, 2, publish))["clan"]!.ToString();

    /// <summary>The clan's chat: what happened, who did it, whom or what it was about, and how it stands.</summary>
    List<string> Told(Captain member) => [.. harbour.World.Clans.Find(Own(member).clan)!.lines.Select(line =>
    {
        var (said, about) = (JSON.Load(line.text), JSON.Load(line.text)["msg"]);
        return $"{(BaseMsgType)said.Number("msgType")} {Letter(said["id"])} {(about is { IsObject: true } ? Letter(about["id"]) ?? (about["sourceName"] ?? about["name"])?.ToString() : about)} {said["status"]}".TrimEnd();
    })];

    /// <summary>Letters that wait for a player: what about, and from whom.</summary>
    async Task<List<string>> Letters(Captain captain) => [.. (await captain.Do("listMails"))["mails"]!.Items.Select(mail => JSON.Load(mail.ToString())).Select(mail =>
        $"{mail["category"]} {Letter(mail["content"]!["from"] ?? mail["content"]!["id"])} {mail["content"]!["msgType"] ?? mail["content"]!["realCount"]}")];

    string? Letter(Variant? id) => captains.Find(c => c.Id == id?.ToString())?.Device[..1];

    [Fact]
    public async Task Each_member_is_told_of_his_own_place_in_the_clan_and_chat_and_letters_tell_who_did_what_to_whom()
    {
        var (a, b, c, d) = (await Aboard("a", Rules.ClanTrophies), await Aboard("b"), await Aboard("c"), await Aboard("d"));
        harbour.Grant(a, static p => p.gem = 5000);
        await Look();
        var clan = await Found(a, "North Star", publish: 1);
        foreach (var applicant in new[] { b, c, d })
        {
            await Do(applicant, "joinClan", clan);
            await Do(applicant == c ? b : a, "confirmClan", applicant.Id, clan, harbour.World.Clans.Find(clan)!.asks.Single().idx, applicant != d, applicant == d);
            if (applicant == b) for (var rank = 0; rank < 3; rank++) await Do(a, "promoteMember", b.Id);
        }
        await Do(b, "promoteMember", c.Id);
        await Do(c, "newChatMsg", "Ahoy");
        await Do(a, "editClan", "South Star", "", "SE", "SE", "North Star", 0, 2, 0);
        await Do(a, GameOrders.Rename, "Marlow", "SE");
        await Do(a, GameOrders.PromoteMemberLeader, b.Id);
        Assert.Equal((ClanRank.ViceCommander, ClanRank.Commander), (Own(a).job, Own(b).job));
        await Do(b, "leaveClan");
        await Do(a, "demoteMember", c.Id);
        await Do(a, "kickMember", c.Id, false);
        Assert.Equal(
        [
            "Join a", "AskClan b b 0", "AskClan a b 1", "Join b", "Promote a b", "Promote a b", "Promote a b", "AskClan c c 0", "AskClan b c 1", "Join c", "AskClan d d 0", "AskClan a d 5",
            "Promote b c", "Chat c Ahoy", "ReName a South Star", "PlayerRename a Marlow 0", "Leader b", "Leave b", "Leader a", "Demote a c", "Kick a c",
        ], Told(a));
        foreach (var (captain, letter) in new[] { (a, $"EMAIL b {(int)BaseMsgType.Leader}"), (b, $"EMAIL a {(int)BaseMsgType.Leader}"), (c, $"EMAIL a {(int)BaseMsgType.Kick}"), (d, $"EMAIL a {(int)BaseMsgType.AskClan}") })
            Assert.Equal([letter], await Letters(captain));
    }

    [Fact]
    public async Task Parts_and_letters_reach_whom_they_are_for_and_all_see_how_far_a_request_has_got()
    {
        var (a, b, c) = (await Aboard("a", Rules.ClanTrophies), await Aboard("b"), await Aboard("c"));
        foreach (var captain in captains) harbour.Grant(captain, static p => (p.dock.ships[Ship].modules[Part], p.dock.ships[Traded].modules[Part], p.extData.trade_tokens[Rules.Quality(Traded)], p.gem) = (50, 50, 40, 5000));
        await Look();
        var clan = await Found(a, "North Star", publish: 0);
        foreach (var member in new[] { b, c }) await Do(member, "joinClan", clan);
        // New members can't give yet.
        await Look(86400);
        await Do(b, "request", Ship, Part);
        await Do(a, "donate", Ship, Part, b.Id, 1);
        await Do(c, "donate", Ship, Part, b.Id, 2);
        await Do(c, "tradeRequest", Traded, Part);
        var sold = 2 * Tables.Lobby.tradeInfo[Rules.Quality(Traded)].once;
        await Do(b, "trade", c.Id, sold, Traded, Part);
        await Do(b, "sendMail", a.Id, "Fair winds!", 100);
        Assert.Equal([$"EMAIL b {(int)BaseMsgType.Gift}"], await Letters(a));
        Assert.Equal(["DONATE a 1", "DONATE c 2"], await Letters(b));
        Assert.Equal([$"TRADE b {sold}"], await Letters(c));
    }

    [Fact]
    public async Task Whoever_sits_in_a_room_or_sees_a_team_gather_is_told_of_each_who_comes_speaks_moves_and_goes()
    {
        var (a, b, c) = (await Aboard("a", Rules.ClanTrophies), await Aboard("b"), await Aboard("c"));
        await Look();
        var clan = await Found(a, "North Star", publish: 0);
        foreach (var member in new[] { b, c }) await Do(member, "joinClan", clan);

        var room = (await Do(a, "createRoom", "", none))["roomId"]!.ToString();
        foreach (var guest in new[] { b, c }) await Do(guest, "joinRoom", room, "", none);
        foreach (var speaker in captains) await Do(speaker, "newRoomMsg", room, "", "Ahoy", 1);
        await Do(a, "changeRoomMember", room, 1, (int)RoomHostOperate.change);
        await Do(a, "changeRoomMember", room, 3, (int)RoomHostOperate.close);
        await Do(a, "changeRoomMember", room, 2, (int)RoomHostOperate.kick);
        await Do(a, "leaveRoom", room);
        await Do(b, "newRoomMsg", room, "", "Alone", 1);
        await Do(b, "leaveRoom", room);

        var team = (await Do(a, "createTeam", "", 0, 1, none, 0))["teamId"]!.ToString();
        foreach (var mate in new[] { b, c }) await Do(mate, "joinTeam", "", 1, 0, team, none, 0);
        await Do(b, "leaveTeam", 0, team);
        // They sail where the least of them may.
        foreach (var (mate, league) in new[] { (a, GameDB.gameBase.ARENA.UNLOCK_MAPS.Count - 1), (c, 1) }) harbour.Grant(mate, p => p.arena = league);
        await Do(a, "teamMatch", team, 0, 0, "1.0.0");
        Assert.Contains(battles.Open[^1].Order.Map, GameDB.gameBase.ARENA.UNLOCK_MAPS[1]);
        await End(isWon: true);
        Assert.Equal(["a True", "c False"], JSON.Load(harbour.World.Clans.Find(clan)!.lines[^1].text)["msg"]!["players"]!.Items.Select(player => $"{Letter(player["user_id"])} {player["mvp"]?.Make<bool>() ?? false}"));

        await b.HangUp();
        captains.Remove(b);
        await AllAreTold("the end of a game");
        b.Dispose();
    }

    [Fact]
    public async Task Both_clans_are_told_of_a_challenge_from_the_ask_to_its_end()
    {
        var (a, b, c, d) = (await Aboard("a", Rules.ChallengeTrophies), await Aboard("b"), await Aboard("c", Rules.ClanTrophies), await Aboard("d"));
        await Look();
        foreach (var (founder, member, name) in new[] { (a, b, "North Star"), (c, d, "Red Lead") }) await Do(member, "joinClan", await Found(founder, name, publish: 0));
        var (own, rival) = (Own(a).clan, Own(c).clan);
        Assert.False((await a.Do("createChallengeRoom", rival, none)).Succeeded());
        await Do(a, "requestChallenge", rival);
        await Do(c, "confirmChallenge", own, harbour.World.Clans.Find(rival)!.asks.Single().idx, true, false);
        var room = (await Do(d, "createChallengeRoom", own, none))["roomId"]!.ToString();
        foreach (var captain in new[] { a, b, c }) await Do(captain, "joinChallengeRoom", room, none);
        await Do(b, "newRoomMsg", room, "", "Ahoy", 2);
        await Do(b, "leaveChallengeRoom", room);
        // Nor does who has left his clan go on to fight for it.
        await Do(b, "joinChallengeRoom", room, none);
        await Do(b, "leaveClan");
        Assert.DoesNotContain(b.Id, harbour.World.Rooms.Find(room)!.Members);
        await Do(d, "challengeRoomMatch", room, 0, "1.0.0");
        await End(isWon: false);
        foreach (var leader in new[] { a, c }) Assert.Equal(["AskChallenge a North Star 0", "AskChallenge c North Star 1", "Challenge d Red Lead 0", "Challenge d Red Lead 1", "Challenge d Red Lead 3"], Told(leader).Where(static line => line.Contains("Challenge")));
        // The clan that had opened the room has lost.
        foreach (var clan in new[] { own, rival }) Assert.Equal(2, JSON.Load(harbour.World.Clans.Find(clan)!.lines[^1].text).Number("winner"));

        await Do(a, "requestChallenge", rival);
        await Do(c, "confirmChallenge", own, harbour.World.Clans.Find(rival)!.asks.Single().idx, false, true);
        Assert.Equal(Refusal.ClanClosed, (await a.Do("requestChallenge", rival)).Code());
        await Do(c, "removeFromChallengeBlacklist", own);
        await Do(a, "requestChallenge", rival);
    }
}
