using Tessarn.Engine.Input;
using Tessarn.Engine.Scenes;
using Tessarn.Game.Lobby.Clan;
using Tessarn.Game.Notes;
using Tessarn.Game.Ui.Popups;
using Tessarn.Game.Ui.Windows;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>Clans are found, looked at, joined, founded and led; players are met.</summary>
public class ClanWindowTests : LobbyTest
{
    const string Window = "ClanWindow(Clone)/SpriteBg/", Player = "PlayerWindow(Clone)/SpriteBg/";
    const string Settings = "SettingWindow(Clone)/SpriteBg/Form/Shown/";

    static ClanWindowMag Windows => ClanWindowMag.inst!;

    void OpenWindow(ClanWindowType type, string id)
    {
        Windows.OpenWindow(type, id);
        game.Play(1);
    }

    string Member(int job) => OwnClan.members.First(member => member.Value.job == job).Key;

    void Write(string field, string text)
    {
        game.Hand.Tap(field);
        game.Hand.Type(text);
        game.Hand.Strike(Key.Enter);
        game.Play(0.5f);
    }

    string NewClan(string name, Action<Clan>? change = null)
    {
        var id = "";
        Harbour.Change(() =>
        {
            var clan = ClanMembers.New(Harbour.World, name, "US");
            change?.Invoke(clan);
            id = clan.id;
        });
        return id;
    }

    [Fact]
    public void One_comes_back_to_what_one_saw_before()
    {
        EnterAs("rich");
        var (own, other) = (Me.clan, NewClan("Salt Wind"));
        var (ines, bram) = (Member(ClanRank.ViceCommander), Member(ClanRank.Regular));
        OpenWindow(ClanWindowType.Clan, own);
        Assert.False(game.Hand.Sees(Window + "BackWindowBtn"));
        OpenWindow(ClanWindowType.Clan, other);
        Assert.Equal("Salt Wind", Text(Window + "Shown/NameLabel"));
        Tap(Window + "BackWindowBtn");
        Assert.Equal((Me.clanName, false), (Text(Window + "Shown/NameLabel"), game.Hand.Sees(Window + "BackWindowBtn")));

        OpenWindow(ClanWindowType.Player, ines);
        OpenWindow(ClanWindowType.Clan, other);
        OpenWindow(ClanWindowType.Player, bram);
        // Nobody gets deeper than two of a kind.
        OpenWindow(ClanWindowType.Clan, own);
        Assert.Equal([(ClanWindowType.Clan, own), (ClanWindowType.Player, ines), (ClanWindowType.Clan, own)],
            Windows.windowQueue.Select(static slot => (slot.type, slot.id)));
        game.Hand.Strike(Key.Escape);
        game.Play(1);
        Assert.Equal("Ines K", Text(Player + "Shown/NameLabel"));
        Tap(Player + "CloseWindowBtn");
        Tap(Window + "CloseWindowBtn");
        Assert.Null(Windows.curWindow);
        // Of a captain who has ended his account there is nothing to see.
        OpenWindow(ClanWindowType.Player, "gone");
        Assert.Null(Windows.curWindow);
        // A captain's card leads to his legion.
        OpenWindow(ClanWindowType.Player, AccountOf("Halloran").Id);
        Tap("ClanSelectBtn");
        Assert.Equal("Iron Tide", Text(Window + "Shown/NameLabel"));
        var captains = game.Stage.FindAny<MemberRows>()!.boxes.Select(static row => row.baseMsg.name);
        Assert.Equal(["Corsa", "Halloran", "Seo-yun", "Tamsin Grey", "Wiatr"], captains.Order(StringComparer.Ordinal));
        // Others' captains are not his to promote.
        OpenWindow(ClanWindowType.Player, AccountOf("Wiatr").Id);
        Shows("PlayerWindow(Clone)", "NameLabel Wiatr | DemoteBtn - | KickBtn - | PromoteBtn - | ProLeaderBtn -");
    }

    [Fact]
    public void A_legion_with_enough_trophies_challenges_another()
    {
        EnterAs("rich");
        var other = NewClan("Salt Wind");
        OpenWindow(ClanWindowType.Clan, other);
        News.Clan.myClanScore = Rules.ChallengeTrophies - 1;
        Tap(Window + "Shown/RequestChallengeBtn");
        Assert.Equal($"Your legion needs {Rules.ChallengeTrophies} trophies to ask for a challenge.", Warning);
        Assert.Empty(World.Clans.Find(other)!.asks);
        News.Clan.myClanScore = Rules.ChallengeTrophies;
        Tap(Window + "Shown/RequestChallengeBtn");
        Assert.Equal("Sent!", Warning);
        Assert.Equal(Me.clan, World.Clans.Find(other)!.asks.Single().from);
    }

    [Fact]
    public void Who_is_here_comes_first_and_the_own_row_is_in_view()
    {
        EnterAs("rich");
        OpenWindow(ClanWindowType.Clan, Me.clan);
        var list = game.Stage.FindAny<MemberRows>()!;
        // Trophies fall from 100 to 1; every second one is away.
        var ines = Member(ClanRank.ViceCommander);
        list.Fill([.. Enumerable.Range(1, 100).Select(place => new PlayerMember
        {
            id = place == 41 ? Me.id : place == 43 ? ines : "m" + place,
            region = "SE",
            score = 101 - place,
            status = place == 43 ? 2 : place % 2,
        })], Me.id);
        game.Play(0.1f);
        var rows = list.boxes.ConvertAll(static row => row.baseMsg.idx);
        Assert.Equal([1, 3, 5], rows[..3]);
        Assert.Equal([2, 4, 6], rows[50..53]);
        Assert.NotNull(list.boxes[20].baseBox);
        Assert.Null(list.boxes[0].baseBox);
        Assert.Equal(["online_logo", "inbattle_logo"], new[] { 20, 21 }.Select(row => list.boxes[row].baseBox!.Transform.Read("OnlinePoint")));
        Tap(list.boxes[21].baseBox!.box.Transform);
        Assert.Equal("Ines K", Text(Player + "Shown/NameLabel"));
    }

    [Theory]
    [InlineData(ClanRank.Commander, ClanRank.ViceCommander, "DemoteBtn ProLeaderBtn")]
    [InlineData(ClanRank.Commander, ClanRank.Veteran, "DemoteBtn PromoteBtn")]
    [InlineData(ClanRank.Commander, ClanRank.Recruit, "KickBtn PromoteBtn KbBtn")]
    [InlineData(ClanRank.ViceCommander, ClanRank.ViceCommander, "")]
    [InlineData(ClanRank.ViceCommander, ClanRank.Veteran, "DemoteBtn")]
    [InlineData(ClanRank.ViceCommander, ClanRank.Regular, "DemoteBtn PromoteBtn")]
    [InlineData(ClanRank.Veteran, ClanRank.Recruit, "")]
    public void The_own_rank_gives_the_keys(int own, int other, string keys)
    {
        EnterAs("rich");
        Me.job = own;
        OpenWindow(ClanWindowType.Player, Member(other));
        var shown = game.Hand.Find(Player + "Shown/Keys").Transform.Children.Where(static key => key.Object.Active && key.Name != "EmailBtn");
        Assert.Equal(keys, string.Join(' ', shown.Select(static key => key.Name)));
        // Whoever sits in a team neither leaves the clan nor changes it.
        foreach (var isInTeam in new[] { false, true })
        {
            Me.teamId = isInTeam ? "somebody|1|" : null;
            OpenWindow(ClanWindowType.Clan, Me.clan);
            var mayChange = !isInTeam && own is ClanRank.ViceCommander or ClanRank.Commander;
            Assert.Equal((!isInTeam, mayChange), (game.Hand.Sees(Window + "Shown/LeaveClanBtn"), game.Hand.Sees(Window + "Shown/ClanSettingBtn")));
        }
    }

    [Fact]
    public void A_commander_lifts_a_recruit_and_sends_one_away()
    {
        EnterAs("rich");
        var recruit = Member(ClanRank.Recruit);
        OpenWindow(ClanWindowType.Clan, Me.clan);
        OpenWindow(ClanWindowType.Player, recruit);
        Tap(Player + "Shown/Keys/PromoteBtn");
        Assert.Equal("Regular", Text(Player + "Shown/ClanSelectBtn/ClanJobLabel"));
        Assert.Equal(ClanRank.Regular, OwnClan.members[recruit].job);
        // The legion's window, to which he comes back, knows of it.
        Tap(Player + "CloseWindowBtn");
        var row = game.Stage.FindAny<MemberRows>()!.boxes.Single(row => row.baseMsg.id == recruit);
        Assert.Equal("Regular", row.baseBox!.Transform.Read("JobLabel"));
        OpenWindow(ClanWindowType.Player, recruit);
        foreach (var (key, isBlocked) in new[] { ("KickBtn", false), ("KbBtn", true) })
        {
            Tap(Player + "Shown/Keys/DemoteBtn");
            Tap(Player + "Shown/Keys/" + key);
            game.AnswerDialog("BtnRetry", after: 1);
            Assert.Null(Windows.curWindow);
            Assert.Equal((false, isBlocked), (OwnClan.members.ContainsKey(recruit), OwnClan.blacklist.Exists(outcast => outcast.id == recruit)));
            if (!isBlocked) OpenWindow(ClanWindowType.Player, recruit = Member(ClanRank.Regular));
        }
        // There is one commander: who names another is his deputy from then on.
        var next = Member(ClanRank.ViceCommander);
        OpenWindow(ClanWindowType.Player, next);
        Tap(Player + "Shown/Keys/ProLeaderBtn");
        game.AnswerDialog("BtnRetry", after: 1);
        Assert.Equal((ClanRank.Commander, ClanRank.ViceCommander), (OwnClan.members[next].job, OwnClan.members[Me.id].job));
        Assert.Equal("Commander", Text(Player + "Shown/ClanSelectBtn/ClanJobLabel"));
    }

    [Fact]
    public void Who_has_no_clan_asks_one_that_chooses_its_people_and_joins_one_that_is_open()
    {
        EnterAs("vip");
        Both(static player => player.statistic.score = ShipOutsideDB.shipOutside!.unlockMenu[1]);
        var (choosy, open) = (NewClan("North Light", static clan => clan.publish = 1), NewClan("Salt Wind"));
        foreach (var (clan, key) in new[] { (choosy, "ClanRequestJoinBtn"), (open, "JoinClanBtn") })
        {
            OpenWindow(ClanWindowType.Clan, clan);
            Tap(Window + "Shown/" + key);
            game.AnswerDialog("BtnRetry", after: 2);
            Assert.Null(Windows.curWindow);
        }
        Assert.Equal(Me.id, Harbour.World.Clans.Find(choosy)!.asks.Single().from);
        Assert.Equal((open, "Salt Wind", true), (Me.clan, Me.clanName, Harbour.World.Clans.Find(open)!.members.ContainsKey(Me.id)));
    }

    /// <summary>Leaves the own legion, to found another one.</summary>
    void OpenFounding()
    {
        OpenTab("rich", "BtnLegion", static player => (player.gold, player.gem) = (0, Rules.ClanPrice + Rules.ClanEditPrice - 1));
        var old = Me.clan;
        Tap("InfoBtn");
        Tap(Window + "Shown/LeaveClanBtn");
        game.AnswerDialog("BtnRetry", after: 2);
        Assert.DoesNotContain(Me.id, World.Clans.Find(old)!.members.Keys);
        Tap("NoClanBtns/CreateBtn");
    }

    [Fact]
    public void Who_founds_a_legion_learns_what_it_still_lacks()
    {
        OpenFounding();
        foreach (var (trophies, reason) in new[]
        {
            (Rules.ClanTrophies - 1, $"You need {Rules.ClanTrophies} trophies to found a legion."),
            (Rules.ClanTrophies, "Your legion needs a name"),
            (Me.score, "Your legion needs a name"),
        })
        {
            Me.score = trophies;
            Tap("CreatePanelView/CreateClanBtn", 0.3f);
            Shows("CreatePanelView", $"ReasonLabel {reason} | CreateClanBtn go_d | CostLabel -");
            Assert.Equal((0, reason), (Asked("createClan"), Warning));
            ForgetWarning();
        }
        // A word that won't do can be mended.
        foreach (var (name, description, reason) in new[]
        {
            ("Shit Wind", "We sail.", "This name can't be used."),
            ("Salt Wind", "Shit!", "This description can't be used."),
            ("Salt Wind", "We sail.", ""),
        })
        {
            Write("CreatePanelView/Form/NameInput", name);
            Write("CreatePanelView/Form/DescInput", description);
            Assert.Equal(reason, Read("CreatePanelView", "ReasonLabel"));
        }
    }

    [Fact]
    public void Who_has_left_a_legion_can_found_his_own()
    {
        OpenFounding();
        Write("CreatePanelView/Form/NameInput", "Salt Wind");
        // A look at the others takes nothing away.
        Tap("NoClanBtns/ClanBtn");
        Tap("NoClanBtns/CreateBtn");
        var leagues = ShipOutsideDB.shipOutside!.arenaInfo;
        GoesRound("RowType/Less", "Closed", "Invite only");
        GoesRound("RowType/More", "Closed", "Open", "Invite only");
        GoesRound("RowRequired/Less", $"{leagues[^1].arena}", $"{leagues[^2].arena}");
        GoesRound("RowRequired/More", $"{leagues[^1].arena}", $"{leagues[0].arena}");
        // One week is none of them: it would send people away who are on holiday.
        GoesRound("RowAfk/Less", "Weeks: 3", "Weeks: 2", "Weeks: 12");
        GoesRound("RowAfk/More", "Weeks: 2", "Weeks: 3");
        Ask(2, "FR");
        Shows("CreatePanelView", $"CostLabel {Rules.ClanPrice} | BadgeIcon FR | CreateClanBtn go_n");
        Tap("CreatePanelView/CreateClanBtn", 2);
        Assert.Equal((1, false), (Asked("createClan"), game.Hand.Sees("PopNotEnough(Clone)")));
        Assert.Equal(("Salt Wind", "FR", 1), (OwnClan.name, OwnClan.region, OwnClan.members.Count));
        Assert.Equal((1, 3, leagues[2].arena), (OwnClan.publish, OwnClan.afk, OwnClan.requirement));
        Assert.Equal(Rules.ClanEditPrice - 1, Me.gem);
        IsAsOpenedAnew(["BtnShop", "BtnLegion"], "a clan is founded");

        // What stands beside an arrow each time that it is pressed.
        void GoesRound(string arrow, params string[] values)
        {
            foreach (var value in values)
            {
                Tap(arrow, 0.2f);
                Assert.Equal(value, Text(arrow.Split('/')[0] + "/LabelValue"));
            }
        }
    }

    /// <summary>The own legion's settings. One who wants to join needs the trophies of the third league.</summary>
    void OpenSettings(int gems)
    {
        EnterAs("rich");
        Both(player => (player.gem, player.clanName) = (gems, "Salt Wind"));
        Harbour.Change(() =>
        {
            World.Clans.Open(OwnClan);
            (OwnClan.name, OwnClan.region) = ("Salt Wind", "FR");
            (OwnClan.publish, OwnClan.afk, OwnClan.requirement) = (1, 3, ShipOutsideDB.shipOutside!.arenaInfo[2].arena);
        });
        Tap("BtnLegion");
        Tap("InfoBtn");
        Tap(Window + "Shown/ClanSettingBtn");
    }

    [Fact]
    public void What_is_changed_of_a_clan_leaves_what_others_have_changed()
    {
        OpenSettings(gems: 0);
        Write(Settings + "DescInput", "We sail at dusk.");
        Ask(1, "FR");
        // Meanwhile another leader has changed something else.
        Harbour.Change(() => (World.Clans.Open(OwnClan).name, OwnClan.publish, OwnClan.afk) = ("Sea Wind", 2, 5));
        Tap(Settings + "SaveSettingBtn");
        Assert.Null(Windows.curWindow);
        var required = ShipOutsideDB.shipOutside!.arenaInfo[3].arena;
        Assert.Equal(("Sea Wind", 2, 5), (OwnClan.name, OwnClan.publish, OwnClan.afk));
        Assert.Equal(("We sail at dusk.", required), (OwnClan.description, OwnClan.requirement));
        Assert.Equal(("Sea Wind", "Sea Wind"), (Me.clanName, Text("Clan/ClanName")));
        Tap("InfoBtn");
        Tap(Window + "Shown/ClanSettingBtn");
        // Whoever only touches a field changes nothing.
        foreach (var field in new[] { "NameInput", "DescInput" }) Write(Settings + field, "");
        Shows("SettingWindow(Clone)", $"""
            NameLabel Sea Wind | DescLabel We sail at dusk. | RowRegion/BtnRegion/LabelRegion France
            RowType/LabelValue Closed | RowRequired/LabelValue {required} | RowAfk/LabelValue Weeks: 5
            """);
    }

    /// <summary>All else is free.</summary>
    [Fact]
    public void Another_name_or_home_of_a_clan_costs_what_its_key_says()
    {
        OpenSettings(gems: Rules.ClanEditPrice - 1);
        var price = $"{Rules.ClanEditPrice}";
        foreach (var (name, cost) in new[] { ("Salt Wind II", price), ("Salt Wind", "-"), ("Salt Wind II", price) })
        {
            Write(Settings + "NameInput", name);
            Shows("SettingWindow(Clone)", $"NameLabel {name} | SaveBtnLabel {cost}");
        }
        Tap(Settings + "SaveSettingBtn");
        Tap("PopNotEnough(Clone)/SpriteBg/BtnClose");
        Both(static player => player.gem = Rules.ClanEditPrice);
        Write(Settings + "NameInput", "Salt Wind");
        Ask(0, "DE");
        Assert.Equal(price, Read("SettingWindow(Clone)", "SaveBtnLabel"));
        Write(Settings + "NameInput", "Salt Wind II");
        Tap(Settings + "SaveSettingBtn");
        Assert.Equal(("Salt Wind II", "DE", 0), (OwnClan.name, OwnClan.region, Me.gem));
        Assert.Equal("Salt Wind II", Text("Clan/ClanName"));
    }

    /// <summary>So many leagues higher, and another home.</summary>
    void Ask(int leagues, string region)
    {
        for (; leagues > 0; leagues--) Tap("RowRequired/More");
        Tap("RowRegion/BtnRegion");
        var regions = game.Stage.FindAny<SelectRegionPop>()!.gridSR.Transform.Children;
        var chosen = regions.Single(static row => row.Read("BtnSR") == SelectRegionPop.SELECT_PIC);
        Assert.Equal(Read("RowRegion/BtnRegion", "SpriteRegion"), chosen.Read("SpriteRegion"));
        Choose(region);
    }

    /// <summary>Among the regions that are open, however far down the list has it.</summary>
    void Choose(string region)
    {
        var regions = game.Stage.FindAny<SelectRegionPop>()!;
        var row = regions.gridSR.Transform.Children.First(row => row.Read("SpriteRegion") == region);
        regions.listRegions.Position = Math.Clamp(-row.LocalPosition.Y, 0, regions.listRegions.Range);
        Tap(row.Child<Transform>("BtnSR"));
    }

    [Fact]
    public void Clans_are_found_by_name()
    {
        OpenSearch();
        // Whoever doesn't know what to look for is shown some.
        Assert.NotEmpty(Found());
        Write("SearchPanelView/Top/SearchInput", "north");
        Assert.Equal(["North Light", "North Star"], Found());
        game.Stage.FindAny<ClanRows>()!.boxes.Select(static row => row.baseBox!.Transform).Shows("""
            NameLabel   | MemberLabel | Members | ScoreLabel
            North Star  | 1/100       | 0.01    | 130
            North Light | 1/100       | 0.01    | 120
            """);
        Tap(game.Stage.FindAny<ClanRows>()!.boxes[1].baseBox!.box.Transform);
        Assert.Equal("North Light", Text(Window + "Shown/NameLabel"));
        Press(Escape);

        // The own one stands out.
        Write("SearchPanelView/Top/SearchInput", Me.clanName);
        game.Stage.FindAny<ClanRows>()!.boxes.Single().baseBox!.Transform.Shows($"Box Membox_s | NameLabel {Me.clanName}");
    }

    [Fact]
    public void Clans_are_found_by_what_they_ask_for()
    {
        OpenSearch();
        Write("SearchPanelView/Top/SearchInput", "north");
        Tap("AdSearchBtn");
        Tap("RowPointReq/More");
        Tap("SearchClanBtn");
        Assert.Equal(["North Star"], Found());
        Tap("AdSearchBtn");
        Tap("RowPointReq/Less");
        Assert.True(Knob() < 0, "The knob lies under the choice that doesn't hold");
        Tap("OpenOnly");
        Assert.True(Knob() > 0, "The knob stays where it was");
        Tap("SearchClanBtn");
        Assert.Equal(["North Light"], Found());
        // Closed filters don't count; held arrows run on.
        Write("SearchPanelView/Top/SearchInput", "north");
        Assert.Equal(["North Light", "North Star"], Found());
        Tap("AdSearchBtn");
        game.Hand.Press("RowMinMem/More");
        game.Hand.Wait(1);
        game.Hand.Release();
        var few = Number("RowMinMem/LabelValue");
        Assert.InRange(few, 10, 12);
        Tap("SearchClanBtn");
        Assert.Empty(Found());
        Assert.True(game.Hand.Sees("SearchPanelView/Nothing"));
        Write("SearchPanelView/Top/SearchInput", "star");
        Assert.Single(Found());
        Shows("SearchPanelView", "Nothing - | Loadingbar -");
        // Whoever opens the filters again finds them as he has set them.
        Tap("AdSearchBtn");
        Tap("RowMaxMem/Less");
        Shows("SearchPanelView", $"""
            RowMinMem/LabelValue {few} | RowMaxMem/LabelValue 99 | RowPointReq/LabelValue 0 | RowRegion/BtnRegion/LabelRegion Any region
            """);
        for (; few > 1; few--) Tap("RowMinMem/Less", 0.1f);
        Assert.Throws<InvalidOperationException>(() => game.Hand.Press("RowMinMem/Less"));
        Tap("OpenOnly");
        foreach (var region in new[] { "US", "FR" })
        {
            if (region == "FR") Tap("AdSearchBtn");
            Tap("RowRegion/BtnRegion");
            Choose(region);
            Tap("SearchClanBtn");
            Assert.Equal(region == "FR" ? ["North Star"] : [], Found());
        }

        float Knob() => game.Hand.Find("OpenOnly/SpriteSelect").Transform.LocalPosition.X;
    }

    /// <summary>Two whose names begin alike.</summary>
    void OpenSearch()
    {
        game = StartInLobby("--account", "rich");
        NewClan("North Light", clan => clan.members[Newcomer(120)] = new());
        NewClan("North Star", clan => (clan.members[Newcomer(130)], clan.publish, clan.requirement, clan.region) = (new(), 2, 500, "FR"));
        game.Play(2);
        Tap("BtnLegion", 2);
        Tap("ClanBtns/SearchBtn");
        Shows("ClanBtns", "SearchBtn shop_menu_p | ChatBtn shop_menu_n");

        string Newcomer(int score)
        {
            var account = Harbour.World.Accounts.Add(Tessarn.Harbour.Lobby.Newcomer.New(Harbour.World, "US"));
            account.player.score = score;
            return account.Id;
        }
    }

    IEnumerable<string> Found() => game.Stage.FindAny<ClanRows>()!.boxes.Select(static row => row.baseMsg.name).Order();

    [Fact]
    public void A_legion_and_its_captains_are_told_by_their_own_figures()
    {
        OpenTab("rich", "BtnLegion");
        Both(static p => (p.name, p.region, p.score, p.arena) = ("Marlow", "SE", 12700, 21));
        Harbour.Change(() => (World.Clans.Open(OwnClan).requirement, OwnClan.afk, OwnClan.donations) = (900, 3, 77));
        Change("Ines K", static (p, member) =>
        {
            (p.score, p.arena, p.crew.caption.level, p.dock.current) = (4321, 13, 7, 5);
            (p.statistic.score, p.statistic.mvp, p.statistic.win, p.statistic.kill) = (5432, 17, 203, 999);
            (p.dock.ships[Curlew].level, p.dock.ships[Curlew].active) = (3, [true, false, false, false]);
            (member.donate, member.battle) = (12, 64);
        });
        Change("Okonkwo", static (p, member) => (p.score, p.arena, member.donate, member.battle) = (4111, 14, 9, 49));
        Change("Bram", static (p, _) => p.arena = 15);
        Tap("InfoBtn");
        Shows("ClanWindow(Clone)", $"""
            NameLabel {OwnClan.name} | TagLabel {OwnClan.tag} | LocLabel Sweden | DescLabel We sail at nine. Bring cruisers.
            ScoreLabel {12700 + 4321 + 4111 + 3 * 4200}
            DonationsLabel 77 | PubTypeLabel Invite only | TrophiesReqLabel 900 | AfkLabel Weeks: 3 | MemberLabel 6/100
            """);
        Rows<MemberBox>().Take(3).Shows("""
            PosBack   | PosLabel | LocIcon | NameLabel | JobLabel       | DonatedLabel | BattleLabel | ArenaIcon    | ScoreLabel
            MemFirst  | 1        | SE      | Marlow    | Commander      | 0            | 86          | top_arena_21 | 12700
            MemSecond | 2        | FR      | Ines K    | Vice Commander | 12           | 64          | top_arena_13 | 4321
            MemThird  | 3        | NL      | Bram      | Regular        | 0            | 34          | top_arena_15 | 4200
            """);
        Assert.All(Rows<MemberBox>(), static row => Assert.Equal("online_logo", row.Read("OnlinePoint")));
        var highlighted = Root.Object.AllBelow<MemberBox>().FindAll(static row => row.box.SpriteName == "Membox_s");
        Assert.Equal(["Marlow"], highlighted.ConvertAll(static row => row.nameLabel.Text));

        Tap(Root.Object.AllBelow<MemberBox>().Find(static box => box.nameLabel.Text == "Ines K")!.box.Transform);
        Shows("PlayerWindow(Clone)", $"""
            NameLabel Ines K | BadgeIcon FR | LabelLevel Lv.7 | ClanNameLabel {OwnClan.name} | ClanJobLabel Vice Commander
            ArenaIcon top_arena_13 | ScoreLabel 4321 | HighestTrophiesLabel 5432 | MvpLabel 17 | WinsLabel 203
            CurShip CURLEW | CurShipIcon DD | CurShipLevelIcon ship_lv_3 | CurShipPower {Power(Curlew, 3, 1)}
            """);
        var stars = game.Stage.FindAny<PlayerWindowView>()!.itemStar.Children.Count(static star => star.Object.Active);
        Assert.Equal(ShipDB.pros[Curlew].quality + 1, stars);
    }

    [Fact]
    public void Who_looks_for_a_legion_learns_why_one_is_out_of_reach_and_how_else_to_get_in()
    {
        game = StartInLobby("--account", "rich");
        // Who comes online is told which legion he belongs to.
        game.ReachLive(() => World.IsOnline(Me.id));
        HearAll(game);
        var (own, other) = (Me.clan, NewClan("Salt Wind"));

        // Without a legion of his own.
        Finds("", -1, static _ => { }, "JoinClanBtn/LabelName Join");
        Finds("", -1, static clan => clan.publish = 1, "ClanRequestJoinBtn/LabelName Ask to join");
        Finds("", -1, static clan => clan.publish = 2, "HintMsg This legion is closed.");
        Finds("", -1, static clan => clan.requirement = 20000, "HintMsg Trophies needed to join: 20000 | JoinClanBtn/LabelName Join");
        Finds("", -1, Crowd, "HintMsg Legion is full | JoinClanBtn/LabelName Join");
        Finds("", -1, static _ => Me.daily.clanTs = GameTime.getTime() + 3600,
            "HintMsg You were kicked out. Wait a while before you join another legion. | JoinClanBtn/LabelName Join");
        // With one.
        Finds(own, ClanRank.Veteran, static _ => { }, "");
        Finds(own, ClanRank.ViceCommander, static _ => { }, "RequestChallengeBtn/LabelName Challenge");
        Finds(own, ClanRank.ViceCommander, clan => clan.challenges.Add(own), "");

        void Finds(string ownClan, int job, Action<Clan> change, string shown)
        {
            (Me.clan, Me.job) = (ownClan, job);
            Harbour.Change(() =>
            {
                var clan = World.Clans.Open(other)!;
                (clan.requirement, clan.publish) = (0, 0);
                clan.members.Clear();
                change(clan);
            });
            OpenWindow(ClanWindowType.Clan, other);
            // What isn't named doesn't show.
            string[] parts = ["HintMsg", "JoinClanBtn/LabelName", "ClanRequestJoinBtn/LabelName", "LeaveClanBtn/LabelName", "RequestChallengeBtn/LabelName"];
            var there = parts.Select(part => $"{part} {Read("ClanWindow(Clone)", part)}").Where(static part => !part.EndsWith(" -"));
            Assert.Equal(shown, string.Join(" | ", there));
            Assert.False(game.Hand.Sees("ClanSettingBtn"));
            Press(Escape);
        }

        void Crowd(Clan clan)
        {
            while (clan.members.Count < 100) clan.members[World.Accounts.Add(Newcomer.New(World, "US")).Id] = new();
        }
    }
}
