using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Chat;
using Tessarn.Game.Ui.Windows;
using Tessarn.Harbour;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>What others do while the player looks on. They play at the wire, as their games would.</summary>
public sealed class ClanmateTests : LobbyTest
{
    readonly Battles battles = new();

    protected override HarbourOptions Servers => base.Servers with { Battles = battles };

    string Mate(string name) => AccountOf(name).Id;

    Captain Aboard(string device, string name)
    {
        var captain = Captain.Aboard(Harbour, device + "+vip").Result;
        captain.Listen().Wait();
        Harbour.Grant(captain, p =>
        {
            (p.name, p.gem, p.score, p.arena) = (name, 5000, 4200, Rules.ArenaOf(4200));
            (p.dock.ships[Gannet].modules[0], p.dock.ships[Curlew].modules[1], p.dock.ships[Boreas].modules[2]) = (30, 30, 30);
        });
        return captain;
    }

    Variant Do(Captain who, string command, params object?[] arguments)
    {
        var reply = who.Do(command, arguments).Result;
        Assert.Contains(reply.Code(), new[] { 0, Refusal.AlreadyAsked });
        HearAll(game);
        return reply;
    }

    /// <summary>Opens the legion's tab beside a captain who leads it too.</summary>
    Captain OpenWithWren()
    {
        OpenTab("rich", "BtnLegion");
        var wren = Aboard("a", "Wren");
        Harbour.Change(() => ClanMembers.Enter(World, OwnClan, World.Accounts.Open(wren.Id)!, ClanRank.ViceCommander));
        HearAll(game);
        game.Play(3);
        return wren;
    }

    /// <summary>After what another captain does, the tab is as if it were opened anew.</summary>
    Variant Seen(Captain who, string command, params object?[] arguments)
    {
        var reply = Do(who, command, arguments);
        game.Play(2);
        IsAsOpenedAnew(["BtnShop", "BtnLegion"], command);
        return reply;
    }

    [Fact]
    public void Whoever_comes_gives_rises_or_goes_the_legion_s_tab_is_as_if_opened_anew()
    {
        using var wren = OpenWithWren();
        using var tarn = Aboard("b", "Tarn");
        Seen(wren, "newChatMsg", "Ahoy");
        Seen(tarn, "joinClan", Me.clan);
        foreach (var ask in OwnClan.asks.ToList()) Seen(wren, "confirmClan", ask.from, Me.clan, ask.idx, ask.from == tarn.Id, false);
        Seen(wren, "promoteMember", tarn.Id);
        Seen(wren, "demoteMember", tarn.Id);
        Harbour.Grant(tarn, static p => p.daily.donateTs = 0);
        Seen(wren, "request", 1, 0);
        Seen(tarn, "donate", 1, 0, wren.Id, 2);
        Seen(wren, "donate", 5, 1, Mate("Bram"), 1);
        Seen(wren, "trade", Mate("Okonkwo"), 1, 7, 2);
        Seen(wren, "editClan", "South Star", "", "US", "SE", Me.clanName, 0, 2, 0);
        Seen(tarn, "rename", "Marlow", "SE");
        Seen(wren, "kickMember", tarn.Id, false);
        var lines = game.Stage.FindAny<N_ChatPanelView>()!.table.Object.AllBelow<Label>().Where(static label => label.Object.Name == "MsgLabel");
        Assert.Equal(
        [
            "Ahoy",
            "Quill asks to join. Rejected by Wren.",
            "Tarn asks to join. Accepted by Wren.",
            "Tarn joined the legion",
            "Tarn was promoted by Wren",
            "Tarn was demoted by Wren",
            "Wren changed the legion's details",
            "Tarn is now called Marlow",
            "Marlow was kicked out of the legion by Wren",
        ], lines.Select(static label => label.PlainText).SkipWhile(static line => line != "Ahoy"));
    }

    [Fact]
    public void Whoever_gathers_for_a_battle_sails_or_comes_back_the_legion_s_tab_is_as_if_opened_anew()
    {
        using var wren = OpenWithWren();
        var team = World.Teams.All.Single().id;
        Seen(wren, "joinTeam", "", 1, 0, team, 0);
        Seen(wren, "leaveTeam", 0, team);
        team = Seen(wren, "createTeam", "", 0, 1)["teamId"]!.ToString();
        Seen(wren, "teamMatch", team, 0);
        var sailed = Root.Object.AllBelow<N_TeamBattleBox>()[^1];
        sailed.Transform.Shows("BattleHint Battle in progress | JoinBtn -");
        Assert.Equal(["Wren"], sailed.slots.FindAll(static seat => seat.Object.Active).ConvertAll(static seat => seat.nameLabel.Text));
        battles.End(isWon: true);
        HearAll(game);
        game.Play(2);
        Assert.DoesNotContain("Battle in progress", Root.Object.AllBelow<N_TeamBattleBox>().Select(static box => box.Transform.Read("BattleHint")));
        IsAsOpenedAnew(["BtnShop", "BtnLegion"], "the battle's end");
        Seen(wren, "createChallengeRoom", OwnClan.challenges.Single());

        // On another tab a mark says that there is something to read, until that has been read.
        Press("BtnShop");
        var before = Mark("BtnLegion");
        Do(wren, "newChatMsg", "Who sails?");
        game.Play(1.5f);
        Assert.Equal(before + 1, Mark("BtnLegion"));
        Press("BtnLegion");
        Press("BtnShop");
        game.Play(1);
        Assert.Equal(before, Mark("BtnLegion"));
    }

    /// <summary>From its own page, and from another tab.</summary>
    [Theory, InlineData(""), InlineData("BtnShip")]
    public void Whoever_sits_in_a_room_sails_as_soon_as_its_host_wants(string tab)
    {
        OpenTab("rich", "BtnGlory");
        using var wren = Aboard("a", "Wren");
        var room = Do(wren, "createRoom", "")["roomId"]!.ToString();
        Press("GridTitle/Rooms");
        Press("ItemRoom(Clone)/BtnJoin");
        game.ReachLive(() => game.Hand.Sees("ItemInRoom"));
        Do(wren, "changeRoomMember", room, 1, (int)RoomHostOperate.change);
        if (tab != "") Press(tab);
        Do(wren, "roomMatch", room);
        IsSailing();
        Assert.Null(Me.roomId);
    }

    [Fact]
    public void Whoever_leads_a_duel_sails_with_the_others()
    {
        OpenTab("rich", "BtnLegion");
        foreach (var key in new[] { "ClanBtns/ChallengeBtn", "BtnCreate", "ItemChallengeLegion(Clone)/BtnChallenge" }) Press(key);
        game.ReachLive(() => game.Hand.Sees("ItemInRoom/BtnBattle"));
        Harbour.Change(() => Rooms.Sit(World, World.Rooms.Open(Me.roomId!)!, World.Accounts.Find(Mate("Halloran"))!, 5));
        Press("ItemInRoom/BtnBattle");
        IsSailing();
    }

    /// <summary>Who has no place for another chest is asked first, and whoever calls one team off can gather the next.</summary>
    [Fact]
    public void Whoever_leads_a_team_sails_with_it()
    {
        OpenTab("rich", "BtnLegion");
        Both(static player => player.bonus.chests.ForEach(static chest => chest.empty = false));
        Gather();
        Tap(Root.Object.AllBelow<N_TeamBattleBox>()[^1].leaveBtn.Transform);
        game.AnswerDialog("BtnRetry", after: 2);
        Gather();
        Tap(Root.Object.AllBelow<N_TeamBattleBox>()[^1].battleBtn.Transform);
        IsSailing();

        void Gather()
        {
            Press("TeamMatchBtn");
            Press("PopLimit(Clone)/SpriteBg/BtnConfirm");
            HearAll(game);
            game.Play(2);
            Rows<N_TeamBattleBox>()[^1].Shows("JoinBtn - | BattleBtn/LabelName BATTLE | LeaveBtn/LabelName Leave");
        }
    }

    [Fact]
    public void Whoever_follows_a_team_sails_with_it_also_after_a_restart()
    {
        using var wren = OpenWithWren();
        var team = Do(wren, "createTeam", "", 0, 1)["teamId"]!.ToString();
        game.Play(2);
        Rows<N_TeamBattleBox>()[^1].Shows("JoinBtn/LabelName JOIN | BattleBtn - | LeaveBtn -");
        Tap(Root.Object.AllBelow<N_TeamBattleBox>()[^1].joinBtn.Transform);
        Rows<N_TeamBattleBox>()[^1].Shows("JoinBtn - | BattleBtn - | LeaveBtn/LabelName Leave");
        // He is led back to the team, whatever was said since, and nothing else leads away from it.
        Harbour.Change(() =>
        {
            for (var line = 0; line < 20; line++) Chat.Say(World, World.Clans.Open(OwnClan), World.Accounts.Find(wren.Id)!.player, "Come!");
        });
        Press(NewLobby);
        game.Play(2);
        Assert.True(Root.bottomMenu!.CheckIsLegion());
        Assert.False(Picking.IsCovered(Root.Object.AllBelow<N_TeamBattleBox>()[^1].leaveBtn.Object));
        foreach (var key in new[] { "BtnShop", "MenuSet" }) Assert.Throws<InvalidOperationException>(() => game.Hand.Press(key));
        Do(wren, "teamMatch", team, 0);
        IsSailing();
    }

    void IsSailing() => game.Reach(() => GameCore.Instance.battle != null, 10, fault: "The others sail alone");

    /// <summary>Somebody asks to join, and a legion asks for a duel.</summary>
    [Theory]
    [InlineData(false, ClanRank.Veteran), InlineData(true, ClanRank.ViceCommander)]
    public void Who_asks_the_legion_is_answered_by_those_who_may_and_as_their_key_says(bool isDuel, int least)
    {
        OpenTab("rich", "BtnLegion");
        using var wren = Aboard("a", "Wren");
        Harbour.Grant(wren, static p => p.score = Rules.ChallengeTrophies);
        var clan = isDuel ? Do(wren, "createClan", "North Star", "", "SE", 0, 2, 1)["clan"]!.ToString() : "";
        foreach (var (key, isIn, isShutOut) in new[] { ("RefuseBtn", false, false), ("ConfirmBtn", true, false), ("ForbidBtn", false, true) })
        {
            Harbour.Change(() =>
            {
                World.Clans.Open(OwnClan).challenges.Clear();
                if (isDuel) return;
                ClanMembers.Remove(World, World.Accounts.Open(wren.Id)!);
                ClanMembers.AskToJoin(World, World.Clans.Open(OwnClan), World.Accounts.Find(wren.Id)!.player);
            });
            if (isDuel) Do(wren, "requestChallenge", Me.clan);
            HearAll(game);
            game.Play(2);
            var ask = Root.Object.AllBelow<N_AskBox>()[^1];
            Assert.Equal(isDuel ? "North Star challenges your legion." : "Wren asks to join.", ask.Transform.Read("MsgLabel"));
            Tap(ask.box.Transform);
            Assert.Equal("Wren", Read("PlayerWindow(Clone)", "NameLabel"));
            Press(Escape);
            foreach (var (rank, mayAnswer) in new[] { (ClanRank.Below(least), false), (least, true) })
            {
                Both(player => player.job = rank);
                game.Play(1);
                Assert.Equal((rank, mayAnswer), (rank, ask.Transform.Read(key) != "GrayNBtn_n"));
                Assert.Equal((rank, rank is ClanRank.ViceCommander or ClanRank.Commander), (rank, game.Hand.Sees("ClanBtns/BlacklistBtn")));
                Tap(ask.Transform.Find("Box/" + key)!);
                HearAll(game);
                Assert.Equal((rank, !mayAnswer), (rank, OwnClan.asks.Exists(it => it.from == (isDuel ? clan : wren.Id))));
            }
            Assert.Equal((key, isIn), (key, isDuel ? OwnClan.challenges.Contains(clan) : OwnClan.members.ContainsKey(wren.Id)));
            var isListed = isDuel ? OwnClan.challengeBlacklist.Exists(it => it.id == clan) : OwnClan.blacklist.Exists(it => it.id == wren.Id);
            Assert.Equal((key, isShutOut), (key, isListed));
        }
    }

    /// <summary>What another captain does is told in a banner, wherever the player is.</summary>
    void Reads(string text, Captain who, string command, params object?[] arguments)
    {
        Do(who, command, arguments);
        game.Reach(() => game.Hand.Sees("ReceiveOnline"), 5, fault: $"{command}: nothing is told");
        Assert.Equal(text, Text("ReceiveOnline/LabelDesc"));
        game.Play(4);
    }

    [Fact]
    public void Whoever_is_let_in_or_sent_away_is_told_so_each_time()
    {
        OpenTab("vip", "BtnShip");
        using var wren = Aboard("a", "Wren");
        Harbour.Grant(wren, static p => p.score = Rules.ClanTrophies);
        var clan = Do(wren, "createClan", "North Star", "", "SE", 0, 2, 1)["clan"]!.ToString();
        for (var time = 0; time < 2; time++)
        {
            Both(static player => player.daily.clanTs = 0);
            Harbour.Change(() => ClanMembers.AskToJoin(World, World.Clans.Open(clan)!, World.Accounts.Find(Me.id)!.player));
            Press("BtnGlory");
            Press("GridTitle/Legion");
            Reads("You joined the legion", wren, "confirmClan", Me.id, clan, World.Clans.Find(clan)!.asks.Single().idx, true, false);
            // The board stays as it is from then on.
            var asked = Asked("getClanLeagueData");
            game.Play(3);
            Assert.Equal(asked, Asked("getClanLeagueData"));
            IsAsOpenedAnew(["BtnShip", "BtnGlory", "GridTitle/Legion"]);

            ClanWindowMag.inst!.OpenWindow(ClanWindowType.Clan, clan);
            Reads("You were kicked out of the legion", wren, "kickMember", Me.id, false);
            Assert.Null(ClanWindowMag.inst.curWindow);
            Assert.True(game.Hand.Sees("ItemNoLegion(Clone)"));
            Press("BtnShip");
            Assert.Equal(("", -1), (Me.clan, Me.job));
        }
    }

    [Fact]
    public void Whoever_is_given_parts_or_called_to_sail_is_told_so_on_every_tab()
    {
        using var wren = OpenWithWren();
        using var tarn = Aboard("b", "Tarn");
        Both(static p => (p.daily.modules, p.extData.trade_tokens[0]) = ([new() { shipId = Gannet, index = 0, baseCount = 4, count = 4 }], 20));
        Harbour.Change(() =>
        {
            ClanMembers.Enter(World, OwnClan, World.Accounts.Open(tarn.Id)!, ClanRank.Regular);
            Parts.Open(World, OwnClan, World.Accounts.Find(Me.id)!.player, new() { shipId = Gannet, part = 0, left = 6 });
            Parts.Open(World, OwnClan, World.Accounts.Find(Me.id)!.player, new() { shipId = Gannet, part = 0, left = 6, isTrade = true });
        });
        Press("BtnShip");
        Reads("Wren sent you 1 x Armour belt (GANNET)", wren, "donate", 1, 0, Me.id, 1);
        Reads("Tarn sent you 2 x Armour belt (GANNET)", tarn, "donate", 1, 0, Me.id, 2);
        Reads("Tarn sent you 4 x Armour belt (GANNET)", tarn, "trade", Me.id, 4, 1, 0);
        IsAsOpenedAnew(["BtnShop", "BtnShip"]);
        Press("BtnShop");
        Reads("Wren sent you 2 x Armour belt (GANNET)", wren, "trade", Me.id, 2, 1, 0);
        IsAsOpenedAnew(["BtnShip", "BtnShop"]);
        Press("BtnShip");
        Reads("Legion member Tarn has launched a team battle. Join in!", tarn, "createTeam", "", 0, 1);
    }

    [Theory, InlineData("BtnLegion"), InlineData("BtnShop")]
    public void What_the_legion_writes_during_a_battle_is_marked_after_it_wherever_one_sailed_from(string tab)
    {
        OpenTab("rich", tab);
        var silent = Sail(isWritten: false);
        Press(tab);
        Assert.Equal(silent + 1, Sail(isWritten: true));

        int Sail(bool isWritten)
        {
            game.Stage.LoadScene("");
            game.Play(0.1f);
            if (isWritten) Harbour.Change(() => Chat.Say(World, World.Clans.Open(OwnClan), AccountOf("Bram").player, "Fair winds!"));
            HearAll(game);
            Press(NewLobby);
            game.Play(1);
            return Mark("BtnLegion");
        }
    }
}
