/*
 * Plays clan challenges and clan blacklists by pressing buttons in a driven lobby, while the other
 * clan acts directly on the server's world. A test opens a page of the clan, changes the world
 * inside Harbour.Change and waits with game.ReachLive until the view has caught up. A challenge
 * room comes about in two ways: OpenByRival makes it on the server, OpenChallenge by the account's
 * own taps. Places 0 to 4 and winner 1 belong to the clan that asked, so the view has to turn
 * things round when the account's clan is the one asked.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Challenges;
using Tessarn.Game.Lobby.Chat;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>
/// Clan against clan, and whom a clan has shut out, played by pressing buttons. The account leads a clan whose challenge another one has accepted.
/// </summary>
public sealed class ChallengeTests : LobbyTest
{
    /// <summary>
    /// Row ends with a slash so that a button's name can follow directly; Waiting and Over name the
    /// row itself and get their slash where they are used.
    /// </summary>
    const string Row = "ItemChallengeLegion(Clone)/", Waiting = "ItemChallengeWait(Clone)", Over = "ItemChallengeOver(Clone)";
    const string Sure = "PopCrewConfirm(Clone)/SpriteBg/BtnConfirm";

    /// <summary>Seconds that a challenge waits here.</summary>
    const long Open = 600;

    /// <summary>
    /// Looked up anew at each use, because a new lobby brings another module. Without an open page
    /// the result is null in spite of the mark.
    /// </summary>
    ChallengeModule View => game.Stage.FindAny<ChallengeModule>()!;
    /// <summary>
    /// Single throws unless the clan has exactly one challenge entry, so this cannot be used once a
    /// second clan has been added or the last one deleted.
    /// </summary>
    Clan Rival => World.Clans.Find(OwnClan.challenges.Single())!;
    /// <summary>
    /// Leaves out the account itself, so the clan needs another member. The tests count on getting
    /// the same captain again: one call seats him and a later one compares his name.
    /// </summary>
    Account AnyOf(Clan clan) => World.Accounts.Find(clan.members.Keys.First(id => id != Me.id))!;

    void OpenPage(string page, Action<Player>? change = null)
    {
        OpenTab("rich", "BtnLegion", change);
        Tap("ClanBtns/" + page);
    }

    /// <summary>A challenge that somebody of the other clan has opened.</summary>
    Room OpenByRival()
    {
        // Set within the callback, so the return below relies on Harbour.Change having run it
        // before coming back.
        Room room = null!;
        Harbour.Change(() =>
        {
            room = Rooms.New(World, AnyOf(Rival).Id, "", Duel(Rival, OwnClan));
            // The driven game's clock runs ahead of the server's.
            room.ts = GameTime.getTime() + Open;
            // Place 0 is the first of the asking clan's five, and here the rival asks.
            Rooms.Sit(World, room, AnyOf(Rival), 0);
        });
        return room;
    }

    /// <summary>What the first has asked of the second.</summary>
    static ChallengeInfo Duel(Clan source, Clan target) => new()
    {
        sourceId = source.id, sourceName = source.name, sourceRegion = source.region,
        targetId = target.id, targetName = target.name, targetRegion = target.region,
    };

    /// <summary>The account opens a challenge of its own, and sits in its room.</summary>
    void OpenChallenge()
    {
        Tap("BtnCreate");
        Tap(Row + "BtnChallenge");
        // The tap alone is not enough, as the room comes from the server. Callers read Me.roomId
        // straight after this wait.
        game.ReachLive(() => View.itemInRoom.Active);
    }

    [Fact]
    public void Who_opens_a_challenge_leads_its_room_sees_captains_come_and_can_talk()
    {
        OpenPage("ChallengeBtn");
        Assert.True(game.Hand.Sees("ClanBtns/ChallengeBtn/SpriteMark"));
        Tap("BtnCreate");
        // The mark goes out when the list is opened, before a challenge has been sent.
        Assert.False(game.Hand.Sees("ClanBtns/ChallengeBtn/SpriteMark"));
        Shows(Row.TrimEnd('/'), $"LabelClan {Rival.name} | SpriteRegion {Rival.region}");
        Tap(Row + "BtnChallenge");
        // The battle button sets the opener apart; a captain who joins from the asked clan does
        // not get it, as a later test checks.
        game.ReachLive(() => View.itemInRoom.Active && View.btnBattle.Object.Active);
        Shows("ItemInRoom", $"""
            TeamSource/LabelTeamName {OwnClan.name} | TeamSource/Flag/ClanFlag {OwnClan.region} | FreeSource Free places are filled when you start.
            TeamTarget/LabelTeamName {Rival.name} | TeamTarget/Flag/ClanFlag {Rival.region} | FreeTarget -
            """);

        // Place 5 is the first of the asked clan's five, so the captain has to turn up under
        // Target. The wait above has made sure that Me.roomId is set.
        Harbour.Change(() => Rooms.Sit(World, World.Rooms.Open(Me.roomId!)!, AnyOf(Rival), 5));
        game.ReachLive(() => Find("Target")!.AllBelow<Label>().Any(label => label.Text == AnyOf(Rival).player.name));
        game.Hand.Tap("ItemInRoom/BtnChat");
        game.Hand.Type("Good luck!");
        game.Hand.Strike(Key.Enter);
        game.ReachLive(() => IsSaid("Good luck!"));
        // Whoever turns to something else has said what he has written.
        game.Hand.Type("Fair winds!");
        TapBeside();
        game.ReachLive(() => IsSaid("Fair winds!"));

        // Compares the end of the line, so that whatever the chat puts before the spoken words
        // does not matter.
        bool IsSaid(string text) => View.wrapNotice.boxes.Exists(row => row.baseMsg is string line && line.EndsWith(text, StringComparison.Ordinal));
    }

    [Fact]
    public void Who_sits_in_a_challenge_is_told_so_wherever_another_battle_begins_until_he_leaves()
    {
        OpenPage("ChallengeBtn");
        OpenChallenge();
        // A room without a ChallengeInfo is an ordinary one. It gives the list of rooms a row
        // whose BtnJoin can be pressed.
        Harbour.Change(() => Rooms.Sit(World, Rooms.New(World, AnyOf(Rival).Id, ""), AnyOf(Rival), 0));
        // The order matters, since some ways begin where the one before has ended: the row with
        // BtnJoin is in the list that GridTitle/Rooms opened, and JoinBtn is pressed from the
        // clan's chat.
        foreach (var way in new string[][]
        {
            ["BtnBattle", "BtnBattle"], ["MenuRecord"], ["BtnGlory", "GridTitle/Rooms", "BtnCreate"], ["ItemRoom(Clone)/BtnJoin"],
            ["BtnLegion", "ClanBtns/ChatBtn", "TeamMatchBtn"], ["JoinBtn"],
        })
        {
            foreach (var key in way)
            {
                // Forgetting before each press means that the warning checked below comes from the
                // last key of the way.
                ForgetWarning();
                Press(key);
            }
            Assert.True(Warning == "You are already in a room or a team.", $"{way[^1]} says {Warning}");
        }
        // After a restart he is led back to it.
        Press(NewLobby);
        Assert.False(game.Hand.Sees("ClanBtns/ChallengeBtn/SpriteMark"));
        // No tab is opened after the restart, so finding this button shows that the lobby went to
        // the room by itself.
        Tap("ItemInRoom/BtnLeave");
        game.ReachLive(() => View.itemOutRoom.Active && string.IsNullOrEmpty(Me.roomId));
    }

    [Fact]
    public void The_asked_clan_sees_itself_on_the_left_and_a_lost_battle_as_its_defeat()
    {
        OpenPage("ChallengeBtn");
        game.ReachLive(() => View.itemEmpty.Object.Active);
        var room = OpenByRival();
        game.ReachLive(() => Find(Waiting) != null && !View.itemEmpty.Object.Active);
        // The account's clan is the target of this duel and still has to fill TeamAlly, while the
        // rival in place 0 becomes the first of GridEnemy.
        Assert.Equal(OwnClan.name, Read(Waiting, "TeamAlly/LabelTeamName"));
        Assert.Equal(AnyOf(Rival).player.name, Rows(Waiting + "/SpriteBg/GridEnemy")[0].Read("ItemHasPlayer/LabelPlayerName"));

        Tap(Waiting + "/SpriteBg/BtnJoin");
        game.ReachLive(() => View.itemInRoom.Active);
        Assert.Equal((Me.id, false), (World.Rooms.Find(room.id)!.places[5].id, View.btnBattle.Object.Active));

        Tap("ItemInRoom/BtnLeave");
        // The result is set by hand and Refresh passes it on. Winner 1 is the clan that asked,
        // here the rival, so the account's clan reads DEFEAT.
        Harbour.Change(() =>
        {
            (room.status, room.winner) = (ChallengeStatus.over, 1);
            Challenges.Refresh(World, room);
        });
        game.ReachLive(() => Find(Over) != null);
        Assert.Equal("DEFEAT", Text(Over + "/SpriteBg/ItemResult/LabelDefeat"));
    }

    [Fact]
    public void A_challenge_that_nobody_begins_in_time_is_gone_and_so_is_its_room()
    {
        OpenPage("ChallengeBtn");
        OpenByRival();
        game.ReachLive(() => Find(Waiting) != null);
        var left = Read(Waiting, "LabelTime");
        game.Play(2);
        Assert.NotEqual(left, Read(Waiting, "LabelTime"));
        // Lets the 600 seconds run out at once instead of playing them. The server's clock is not
        // touched, so the game has to notice the end by its own.
        GameTime.timeDif -= Open;
        game.Reach(() => View.tableRoom.boxes.Count == 0 && View.itemEmpty.Object.Active);

        // The new end is reckoned from the shifted clock, so this challenge has its full 600
        // seconds again.
        OpenByRival();
        game.ReachLive(() => View.tableRoom.boxes.Count == 1);
        game.Play(0.1f);
        Tap(Waiting + "/SpriteBg/BtnJoin");
        game.ReachLive(() => View.itemInRoom.Active);
        GameTime.timeDif -= Open;
        // This time the account sits in the room when the time runs out, so its roomId has to be
        // cleared as well.
        game.Reach(() => View.itemOutRoom.Active && string.IsNullOrEmpty(Me.roomId));
    }

    [Fact]
    public void Only_leaders_take_a_clan_off_the_list_and_the_last_one_leaves_a_line()
    {
        OpenPage("ChallengeBtn");
        // A second entry is needed so that the first deletion leaves a row and the next one leaves
        // the empty line.
        Harbour.Change(() => World.Clans.Open(OwnClan.id)!.challenges.Add(ClanMembers.New(World, "Paper Lanterns", "SE").id));
        var rank = Me.job;
        Tap("BtnCreate");
        // Lowered after the list has opened, so that the delete button can still be pressed and is
        // seen to ask nothing.
        Me.job = ClanRank.Veteran;
        Tap(Row + "BtnDelete");
        Assert.Equal((null, false), (Find("PopCrewConfirm(Clone)"), game.Hand.Sees("BtnBlacklist")));

        Me.job = rank;
        // This is the view's own list and shrinks as clans go, while names is a copy taken
        // beforehand.
        var rows = game.Stage.FindAny<SelectChallengePop>()!.wrapChallengeLegion.boxes;
        var names = rows.ConvertAll(static row => ((ClanInfo)row.baseMsg).name);
        // The last row goes first: of two names, names[..1] leaves the first one, then names[..0]
        // leaves none.
        foreach (var left in new[] { 1, 0 })
        {
            Tap(rows[^1].baseBox!.Transform.Find("BtnDelete")!);
            Tap(Sure);
            game.ReachLive(() => rows.Count == left);
            Assert.Equal(names[..left], rows.Select(static row => row.baseBox!.Transform.Read("LabelClan")));
        }
        Assert.True(game.Hand.Sees("PopSelectChallenge(Clone)/SpriteBg/ItemEmpty"));
        Assert.Empty(OwnClan.challenges);
    }

    [Fact]
    public void Whoever_sails_with_a_team_is_told_to_stay_with_it()
    {
        OpenPage("ChallengeBtn");
        // Written into the player by hand; no team is made on the server.
        Me.teamId = "somebody|1|";
        Tap("BtnCreate");
        Assert.Null(Find("PopSelectChallenge(Clone)"));
        Assert.Equal("ROOM_MATCH_ERROR", Find("WarnTipModule")!.AllBelow<Label>().Single().Key);
        OpenByRival();
        game.ReachLive(() => Find(Waiting) != null);
        Tap(Waiting + "/SpriteBg/BtnJoin");
        // No request to join has gone out, so it is the game that turns him back and not the
        // server.
        Assert.Equal(0, Asked("joinChallengeRoom"));
    }

    [Fact]
    public void Who_is_sent_out_of_the_clan_leaves_its_challenge_and_all_its_lists()
    {
        OpenPage("ChallengeBtn");
        OpenChallenge();
        // Fetched before the removal, because Me.roomId is emptied by it and could not lead to the
        // room afterwards.
        var room = World.Rooms.Find(Me.roomId!)!;
        Tap("ClanBtns/SearchBtn");
        Tap("ClanBtns/ChallengeBtn");
        game.ReachLive(() => View.itemInRoom.Active);
        Harbour.Change(() =>
        {
            ClanMembers.Remove(World, World.Accounts.Open(Me.id)!);
            World.Push(Me.id, PushEvents.LEAGION_JOB, -1);
        });
        game.ReachLive(() => string.IsNullOrEmpty(Me.clan) && game.Stage.FindAny<ChallengeModule>() == null);
        // He sat there alone, so his leaving ends the room.
        Assert.True(room.isGone);
        game.ReachLive(() => string.IsNullOrEmpty(Me.roomId));
    }

    /// <summary>
    /// Both lists go through the same steps. The captains' list is expected to hold an entry
    /// already, the clans' list gets one here. There must be just one in the list tested, since a
    /// single deletion has to leave it empty.
    /// </summary>
    [Theory]
    [InlineData("BlacklistBtn", "ItemClanBlacklist(Clone)")]
    [InlineData("ChallengeBtn", "ItemChallengeBlacklist(Clone)")]
    public void Whom_a_leader_takes_off_a_blacklist_is_gone_from_it_here_and_there(string page, string row)
    {
        OpenTab("rich", "BtnLegion");
        Harbour.Change(() => World.Clans.Open(OwnClan).challengeBlacklist.Add(new() { id = Rival.id, name = Rival.name, region = "NO" }));
        Tap("ClanBtns/" + page);
        if (page == "ChallengeBtn") Tap("BtnBlacklist");
        game.ReachLive(() => Find(row) != null);
        var isChallenge = page == "ChallengeBtn";
        var (name, region) = isChallenge ? (Rival.name, "NO") : (OwnClan.blacklist[0].name, OwnClan.blacklist[0].region);
        Shows(row, $"LabelName {name} | SpriteRegion {region}");
        Tap(row + "/SpriteBg");
        Assert.Equal(name, Read(isChallenge ? "ClanWindow(Clone)" : "PlayerWindow(Clone)", "NameLabel"));
        Press(Escape);
        var rank = Me.job;
        // With the lower rank the button is pressed in vain. The rank has to be put back before
        // the deletion that counts.
        Me.job = ClanRank.Veteran;
        Tap(row + "/SpriteBg/BtnDelete");
        Assert.Null(Find("PopCrewConfirm(Clone)"));
        Me.job = rank;
        Tap(row + "/SpriteBg/BtnDelete");
        Tap(Sure);
        var view = game.Stage.FindAny<BlacklistView>()!;
        game.ReachLive(() => view.itemEmpty.Active && view.tableList.boxes.Count == 0);
        Assert.Empty(isChallenge ? OwnClan.challengeBlacklist : OwnClan.blacklist);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void In_the_chat_each_clan_stands_on_the_left_and_reads_its_own_end_of_a_challenge(bool hasAsked)
    {
        OpenTab("rich", "BtnLegion");
        // Winner 1 is the clan that asked, 2 the one asked, 0 a draw, which is written in
        // LabelDefeat. With hasAsked false and winner 2 the account's clan was asked and has won,
        // so it reads VICTORY. The texts stand in the order of the four labels read below.
        foreach (var (status, winner, shown) in new[]
        {
            (ChallengeBoxStatus.create, 0, "Waiting for captains | - | - | -"),
            (ChallengeBoxStatus.battle, 0, "- | Battle in progress | - | -"),
            (ChallengeBoxStatus.over, hasAsked ? 1 : 2, "- | - | VICTORY | "),
            (ChallengeBoxStatus.over, hasAsked ? 2 : 1, "- | - |  | DEFEAT"),
            (ChallengeBoxStatus.over, 0, "- | - |  | DRAW"),
        })
        {
            Harbour.Change(() =>
            {
                // The rival opens the room in both cases, so the sides can follow from the
                // ChallengeInfo alone.
                var room = Rooms.New(World, AnyOf(Rival).Id, "", hasAsked ? Duel(OwnClan, Rival) : Duel(Rival, OwnClan));
                (room.ts, room.winner) = (GameTime.getTime() + Open, winner);
                Challenges.Tell(World, room, AnyOf(Rival).player, status);
            });
            HearAll(game);
            game.Play(2);
            // Each round adds a box, and the newest is the last one once HearAll has brought the
            // game up to date.
            var box = Rows<N_ChallengeBox>()[^1];
            box.Shows($"TeamAlly/SpriteFlag {OwnClan.region} | TeamAlly/LabelTeamName {OwnClan.name}");
            box.Shows($"TeamEnemy/SpriteFlag {Rival.region} | TeamEnemy/LabelTeamName {Rival.name}");
            box.Shows("LabelReady | LabelBattle | LabelWin | LabelDefeat", shown);
        }
    }

    [Fact]
    public void Nobody_is_waited_for_in_vain_and_the_chat_leads_to_the_challenges()
    {
        OpenTab("rich", "BtnLegion");
        var room = OpenByRival();
        Harbour.Change(() => Challenges.Tell(World, room, AnyOf(Rival).player, ChallengeBoxStatus.create));
        game.ReachLive(() => Waits());
        // OpenByRival set the end 600 seconds ahead, so this reaches it. The server tells nothing
        // more, and the box has to stop waiting by itself.
        Later(Open);
        Assert.False(Waits());
        Tap(Root.Object.AllBelow<N_ChallengeBox>()[^1].btnChallenge.Transform);
        Assert.NotNull(View);

        bool Waits() => Root.Object.AllBelow<N_ChallengeBox>().Exists(static box => box.Transform.Read("LabelReady") == "Waiting for captains");
    }

    [Theory, InlineData(true), InlineData(false)]
    public void Of_two_legions_the_own_one_stands_on_the_left_with_its_captains_and_its_own_end(bool hasAsked)
    {
        OpenPage("ChallengeBtn");
        // Neither clan is on the server; the id alone ties the first one to the account.
        Clan own = new() { id = Me.clan, name = "Night Watch", region = "SE" }, other = new() { id = "c1", name = "Iron Tide", region = "US" };
        var duel = hasAsked ? Duel(own, other) : Duel(other, own);
        // Winner -1 marks a battle that still goes on and picks the status below. The second value
        // is how many of its five places each side has filled.
        foreach (var (winner, captains, end) in new[]
        {
            (-1, 5, "LabelWin - | LabelDefeat - | LabelBattle Battle in progress"),
            (hasAsked ? 1 : 2, 5, "LabelWin VICTORY | LabelDefeat | LabelBattle -"),
            (hasAsked ? 2 : 1, 3, "LabelWin | LabelDefeat DEFEAT | LabelBattle -"),
            (0, 4, "LabelWin | LabelDefeat DRAW | LabelBattle -"),
        })
        {
            var status = winner < 0 ? ChallengeStatus.battle : ChallengeStatus.over;
            View.ShowRooms([new()
            {
                roomId = "r1", challengeStatus = (int)status, winner = winner, challengeInfo = duel,
                players = [.. Enumerable.Range(0, 10).Select(seat => Sits(seat, seat % 5 < captains))],
            }]);
            game.Play(0.5f);
            Shows(Over, "TeamAlly/SpriteFlag SE | TeamAlly/LabelTeamName Night Watch | TeamEnemy/SpriteFlag US | TeamEnemy/LabelTeamName Iron Tide");
            Shows(Over, end);
            // With hasAsked false, seat 7 is on the asked side, so Sits calls it "Watch 2" and it
            // has to stand third in GridAlly. With 3 captains the names expected are "Watch 0" to
            // "Watch 2" and two dashes.
            foreach (var (side, name) in new[] { ("GridAlly", "Watch"), ("GridEnemy", "Tide") })
            {
                var names = Enumerable.Range(0, 5).Select(seat => seat < captains ? $"{name} {seat}" : "-");
                Assert.Equal(names, Rows($"{Over}/SpriteBg/{side}").Select(static seat => seat.Read("LabelPlayerName")));
            }
        }

        // The first five sit on the side of who has asked.
        RoomPlayer Sits(int seat, bool isTaken) => new()
        {
            id = $"p{seat}", name = $"{(seat < 5 == hasAsked ? "Watch" : "Tide")} {seat % 5}", region = "FR",
            status = (int)(isTaken ? RoomPlayerStatus.hasPlayer : RoomPlayerStatus.noPlayer),
        };
    }
}
