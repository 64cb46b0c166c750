using Tessarn.Harbour;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;
using ChatLine = Tessarn.Game.Lobby.Chat.ChatLine;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>
/// A game fetches a screen anew only when it is told to. So everybody has to hear of all that changes on the own screens, whoever changes it.
/// </summary>
public sealed class PushTests : SocialTest
{
    /// <summary>What a game knows of its player without asking: his clan and how many of it are there, what he may do, and what others give him.</summary>
    /// <param name="GivesFrom">Since when he may give parts.</param>
    sealed record Standing(string Clan, string ClanName, int Job, int Online, long GivesFrom, int Parts, int Bought, int Tokens);

    const int Ship = 1, Part = 0, Traded = 4;

    readonly Dictionary<Captain, Standing> known = [];
    readonly Dictionary<(Captain, string News), string> shown = [];

    /// <summary>What stands on each screen, and the news that have it fetched anew.</summary>
    (string News, Func<Captain, Task<string>> Look)[] Screens =>
    [
        ("NEW_MSG", async c => (await c.Do("getChatMsg", Kept(c).clan, 1)).ToString()),
        ("NEW_MAIL", static async c => (await c.Do("listMails")).ToString()),
        // A line of the chat puts up a request, and tells when a team gathers, sails or parts.
        ("NEW_DONATE NEW_TRADE NEW_MSG", static async c => $"{await c.Do("listDonate", (object)none)} {await c.Do("listTradeRequest", (object)none)}"),
        ("REFRESH_TEAM NEW_MSG", async c => (await c.Do("getTeams", harbour.World.Teams.All.Select(static t => t.id))).ToString()),
        ("CHALLENGE_REFRESH", static async c => (await c.Do("listChallengeRooms", "")).ToString()),
        ("ROOM_REFRESH", async c => Room.Of(harbour.World, c.Id) is { } room ? $"{await c.Do("getRoom", room.id)} {await c.Do("listRoomMsg", room.id, 0, 1)}" : ""),
    ];

    /// <summary>What a game that starts now would know.</summary>
    Standing Now(Captain captain)
    {
        var p = Kept(captain);
        var online = harbour.World.Clans.Find(p.clan)?.members.Keys.Count(harbour.World.IsOnline) ?? 0;
        var tokens = p.extData.trade_tokens.GetValueOrDefault(Rules.Quality(Traded));
        return new(p.clan, p.clanName, p.job, online, p.daily.donateTs, p.dock.ships[Ship].modules[Part], p.dock.ships[Traded].modules[Part], tokens);
    }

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
            known[captain] = Now(captain);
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
            var (before, now) = (known[captain], Now(captain));
            var told = await captain.Hear(harbour);
            foreach (var (news, argument) in told) known[captain] = Follow(captain, news, argument);
            // Of what he has done himself, the answer tells him the most.
            if (captain == by) known[captain] = now.Clan == before.Clan ? now with { Job = known[captain].Job, Online = known[captain].Online } : now;
            Assert.True(now == known[captain], $"{of}: the game of {captain.Device} knows\n{known[captain]} in place of\n{now}");

            foreach (var (news, look) in Screens)
            {
                var screen = await look(captain);
                // In another clan all screens are new.
                var isFetched = now.Clan != before.Clan || told.Exists(one => news.Split(' ').Contains(one.Name));
                Assert.True(isFetched || screen == shown[(captain, news)], $"{of}: no {news} for {captain.Device}");
                shown[(captain, news)] = screen;
            }
        }
    }

    /// <summary>What the game knows after it has heard this.</summary>
    Standing Follow(Captain captain, string news, Variant? argument)
    {
        var before = known[captain];
        switch (news)
        {
            case PushEvents.ONLINE:
                return before with { Online = argument!.Make<int>() };
            case PushEvents.CLAN_CONFIRM:
                return before with
                {
                    Clan = argument!.Text("clan"), ClanName = argument!.Text("clanName"), Job = argument!.Number("job"), GivesFrom = argument!["donateTs"]!.Make<long>(),
                };
            case PushEvents.LEAGION_JOB:
                var job = argument!.Make<int>();
                return job >= 0 ? before with { Job = job } : before with { Clan = "", ClanName = "", Job = -1, Online = 0 };
            case PushEvents.NEW_DONATE when argument!.Text("id") == captain.Id:
                return before with { Parts = argument!.Number("parts") };
            case PushEvents.NEW_TRADE when argument!.Text("id") == captain.Id:
                var isOfThese = argument!.Number("trade_tokens_key") == Rules.Quality(Traded);
                return before with { Bought = argument!.Number("parts"), Tokens = isOfThese ? argument!.Number("trade_tokens_value") : -1 };
            case PushEvents.NEW_MSG:
                var lines = harbour.World.Clans.Find(before.Clan)?.lines.Select(static line => ChatLine.Read(line.text));
                var renamed = lines?.LastOrDefault(static line => line?.Kind == BaseMsgType.ReName) as SysMsg;
                return before with { ClanName = renamed?.msg.name ?? before.ClanName };
            default:
                return before;
        }
    }

    async Task<string> Found(Captain by, string name, int door = ClanDoor.Open)
    {
        var clan = await harbour.Found(by, name, door);
        await AllAreTold("createClan", by);
        return clan;
    }

    /// <summary>An officer answers the only one who asks to come in.</summary>
    Task Answer(Captain officer, string clan, Captain applicant, bool isAccepted, bool isBanned = false) =>
        Do(officer, "confirmClan", applicant.Id, clan, harbour.Ask(clan), isAccepted, isBanned);

    /// <summary>A clan answers the only other one that asks to fight it.</summary>
    Task AnswerChallenge(Captain officer, string from, bool isAccepted, bool isBanned = false) =>
        Do(officer, "confirmChallenge", from, harbour.World.Clans.Find(Kept(officer).clan)!.asks.Single().idx, isAccepted, isBanned);

    /// <summary>The clan's chat: what happened, who did it, whom or what it was about, and how it stands.</summary>
    List<string> Told(Captain member) => harbour.Chat(Kept(member).clan).ConvertAll(line =>
    {
        var about = line["msg"];
        var name = about is { IsObject: true } ? Letter(about["id"]) ?? (about["sourceName"] ?? about["name"])?.ToString() : about?.ToString();
        return $"{line.Kind()} {Letter(line["id"])} {name} {line["status"]}".TrimEnd();
    });

    /// <summary>Letters that wait for a player: what about, and from whom.</summary>
    async Task<List<string>> Letters(Captain captain) => (await captain.Do("listMails")).Rows("mails").ConvertAll(mail =>
    {
        var content = mail["content"]!;
        return $"{mail["category"]} {Letter(content["from"] ?? content["id"])} {content["msgType"] ?? content["realCount"]}";
    });

    /// <summary>A captain is called by the first letter of his device.</summary>
    string? Letter(Variant? id) => captains.Find(c => c.Id == id?.ToString())?.Device[..1];

    [Fact]
    public async Task Each_member_is_told_of_his_own_place_in_the_clan_and_chat_and_letters_tell_who_did_what_to_whom()
    {
        var (a, b, c, d) = (await Aboard("a", Rules.ClanTrophies), await Aboard("b"), await Aboard("c"), await Aboard("d"));
        harbour.Grant(a, static p => p.gem = 5000);
        await Look();
        var clan = await Found(a, "North Star", ClanDoor.OnRequest);
        foreach (var applicant in new[] { b, c, d })
        {
            await Do(applicant, "joinClan", clan);
            await Answer(officer: applicant == c ? b : a, clan, applicant, isAccepted: applicant != d, isBanned: applicant == d);
            if (applicant == b) for (var rank = 0; rank < 3; rank++) await Do(a, "promoteMember", b.Id);
        }
        await Do(b, "promoteMember", c.Id);
        await Do(c, "newChatMsg", "Ahoy");
        await Do(a, "editClan", "South Star", "", "SE", "SE", "North Star", 0, 2, 0);
        await Do(a, "rename", "Marlow", "SE");
        await Do(a, "promoteToLeader", b.Id);
        Assert.Equal((ClanRank.ViceCommander, ClanRank.Commander), (Kept(a).job, Kept(b).job));
        await Do(b, "leaveClan");
        await Do(a, "demoteMember", c.Id);
        await Do(a, "kickMember", c.Id, false);
        Assert.Equal(
        [
            "Join a",
            "AskClan b b 0", "AskClan a b 1", "Join b", "Promote a b", "Promote a b", "Promote a b",
            "AskClan c c 0", "AskClan b c 1", "Join c",
            "AskClan d d 0", "AskClan a d 5",
            "Promote b c", "Chat c Ahoy", "ReName a South Star", "PlayerRename a Marlow 0", "Leader b", "Leave b", "Leader a", "Demote a c", "Kick a c",
        ], Told(a));
        Assert.Equal([$"EMAIL b {(int)BaseMsgType.Leader}"], await Letters(a));
        Assert.Equal([$"EMAIL a {(int)BaseMsgType.Leader}"], await Letters(b));
        Assert.Equal([$"EMAIL a {(int)BaseMsgType.Kick}"], await Letters(c));
        Assert.Equal([$"EMAIL a {(int)BaseMsgType.AskClan}"], await Letters(d));
    }

    [Fact]
    public async Task Parts_and_letters_reach_whom_they_are_for_and_all_see_how_far_a_request_has_got()
    {
        var (a, b, c) = (await Aboard("a", Rules.ClanTrophies), await Aboard("b"), await Aboard("c"));
        foreach (var captain in captains)
            harbour.Grant(captain, static p =>
            {
                foreach (var ship in new[] { Ship, Traded }) p.dock.ships[ship].modules[Part] = 50;
                (p.extData.trade_tokens[Rules.Quality(Traded)], p.gem) = (40, 5000);
            });
        await Look();
        var clan = await Found(a, "North Star");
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
        var clan = await Found(a, "North Star");
        foreach (var member in new[] { b, c }) await Do(member, "joinClan", clan);

        var room = (await Do(a, "createRoom", "")).Text("roomId");
        foreach (var guest in new[] { b, c }) await Do(guest, "joinRoom", room, "");
        foreach (var speaker in captains) await Do(speaker, "newRoomMsg", room, "", "Ahoy", 1);
        await Do(a, "changeRoomMember", room, 1, (int)RoomHostOperate.change);
        await Do(a, "changeRoomMember", room, 3, (int)RoomHostOperate.close);
        await Do(a, "changeRoomMember", room, 2, (int)RoomHostOperate.kick);
        await Do(a, "leaveRoom", room);
        await Do(b, "newRoomMsg", room, "", "Alone", 1);
        await Do(b, "leaveRoom", room);

        var team = (await Do(a, "createTeam", "", 0, 1)).Text("teamId");
        foreach (var mate in new[] { b, c }) await Do(mate, "joinTeam", "", 1, 0, team, 0);
        await Do(b, "leaveTeam", 0, team);
        // They sail where the least of them may.
        foreach (var (mate, league) in new[] { (a, GameDB.gameBase.ARENA.UNLOCK_MAPS.Count - 1), (c, 1) }) harbour.Grant(mate, p => p.arena = league);
        await Do(a, "teamMatch", team, 0);
        Assert.Contains(battles.Open[^1].Order.Map, GameDB.gameBase.ARENA.UNLOCK_MAPS[1]);
        await End(isWon: true);
        var fought = harbour.Chat(clan)[^1]["msg"]!.Rows("players");
        Assert.Equal(["a True", "c False"], fought.Select(player => $"{Letter(player["user_id"])} {player["mvp"]?.Make<bool>() ?? false}"));

        await b.HangUp();
        captains.Remove(b);
        await AllAreTold("the end of a game");
        b.Dispose();
    }

    [Fact]
    public async Task Both_clans_are_told_of_a_challenge_from_the_ask_to_its_end()
    {
        var (a, b) = (await Aboard("a", Rules.ChallengeTrophies), await Aboard("b"));
        var (c, d) = (await Aboard("c"), await Aboard("d"));
        await Look();
        var (own, rival) = (await Found(a, "North Star"), await Found(c, "Red Lead"));
        await Do(b, "joinClan", own);
        await Do(d, "joinClan", rival);
        Assert.False((await a.Do("createChallengeRoom", rival)).Succeeded());
        await Do(a, "requestChallenge", rival);
        await AnswerChallenge(c, own, isAccepted: true);
        var room = (await Do(d, "createChallengeRoom", own)).Text("roomId");
        foreach (var captain in new[] { a, b, c }) await Do(captain, "joinChallengeRoom", room);
        await Do(b, "newRoomMsg", room, "", "Ahoy", 2);
        await Do(b, "leaveChallengeRoom", room);
        // Nor does who has left his clan go on to fight for it.
        await Do(b, "joinChallengeRoom", room);
        await Do(b, "leaveClan");
        Assert.DoesNotContain(b.Id, harbour.World.Rooms.Find(room)!.Members);
        await Do(d, "challengeRoomMatch", room);
        await End(isWon: false);
        string[] story =
        [
            "AskChallenge a North Star 0", "AskChallenge c North Star 1",
            "Challenge d Red Lead 0", "Challenge d Red Lead 1", "Challenge d Red Lead 3",
        ];
        foreach (var leader in new[] { a, c }) Assert.Equal(story, Told(leader).Where(static line => line.Contains("Challenge")));
        // The clan that had opened the room has lost.
        foreach (var clan in new[] { own, rival }) Assert.Equal(2, harbour.Chat(clan)[^1].Number("winner"));

        await Do(a, "requestChallenge", rival);
        await AnswerChallenge(c, own, isAccepted: false, isBanned: true);
        await a.Expect(Refusal.ClanClosed, "requestChallenge", rival);
        await Do(c, "removeFromChallengeBlacklist", own);
        await Do(a, "requestChallenge", rival);
    }
}
