using Tessarn.Engine.Input;
using Tessarn.Engine.Scenes;
using Tessarn.Game.Lobby.Clan;
using Tessarn.Game.Notes;
using Tessarn.Game.Ui.Popups;
using Tessarn.Game.Ui.Windows;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>Clans are found, looked at, joined, founded and led; players are met.</summary>
public class ClanWindowTests : LobbyTest
{
    const string Window = "ClanWindow(Clone)/SpriteBg/", Player = "PlayerWindow(Clone)/SpriteBg/", Settings = "SettingWindow(Clone)/SpriteBg/Form/Shown/", Yes = "KTD-dailog/SpriteBg/BtnRetry";

    static ClanWindowMag Windows => ClanWindowMag.inst!;
    Clan OwnClan => Harbour.World.Clans.Find(Me.clan)!;

    void Begin(string account)
    {
        game = StartInLobby("--account", account);
        game.Play(2);
    }

    void Show(ClanWindowType type, string id)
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
        Harbour.Lobby.Do(() =>
        {
            var clan = ClanMembers.New(Harbour.World, name, "US");
            change?.Invoke(clan);
            id = clan.id;
        });
        return id;
    }

    [Fact]
    public void One_comes_back_to_what_one_saw_before_and_can_challenge_another_clan()
    {
        Begin("rich");
        var (own, other) = (Me.clan, NewClan("Salt Wind"));
        var (ines, bram) = (Member(ClanRank.ViceCommander), Member(ClanRank.Regular));
        Show(ClanWindowType.Clan, own);
        Assert.False(game.Hand.Sees(Window + "BackWindowBtn"));
        Show(ClanWindowType.Clan, other);
        Assert.Equal("Salt Wind", Text(Window + "Shown/NameLabel"));
        Tap(Window + "BackWindowBtn");
        Assert.Equal((Me.clanName, false), (Text(Window + "Shown/NameLabel"), game.Hand.Sees(Window + "BackWindowBtn")));

        Show(ClanWindowType.Player, ines);
        Show(ClanWindowType.Clan, other);
        Show(ClanWindowType.Player, bram);
        // Nobody gets deeper than two of a kind.
        Show(ClanWindowType.Clan, own);
        Assert.Equal([(ClanWindowType.Clan, own), (ClanWindowType.Player, ines), (ClanWindowType.Clan, own)], Windows.windowQueue.Select(static slot => (slot.type, slot.id)));
        game.Hand.Strike(Key.Escape);
        game.Play(1);
        Assert.Equal("Ines K", Text(Player + "Shown/NameLabel"));
        Tap(Player + "CloseWindowBtn");
        Tap(Window + "CloseWindowBtn");
        Assert.Null(Windows.curWindow);
        // Of a captain who has ended his account there is nothing to see.
        Show(ClanWindowType.Player, "gone");
        Assert.Null(Windows.curWindow);

        Show(ClanWindowType.Clan, other);
        foreach (var trophies in new[] { Rules.ChallengeTrophies - 1, News.Clan.myClanScore })
        {
            Assert.Empty(Harbour.World.Clans.Find(other)!.asks);
            News.Clan.myClanScore = trophies;
            Tap(Window + "Shown/RequestChallengeBtn");
            Assert.Equal(trophies < Rules.ChallengeTrophies ? $"Your legion needs {Rules.ChallengeTrophies} trophies to ask for a challenge." : "Sent!", game.Stage.FindAny<WarnTipModule>()!.labelWarn.PlainText);
            game.Stage.FindAny<WarnTipModule>()!.Object.DestroyNow();
        }
        Assert.Equal(own, Harbour.World.Clans.Find(other)!.asks.Single().from);
        Tap(Window + "CloseWindowBtn");

        // A captain's card leads to his legion.
        Show(ClanWindowType.Player, Harbour.World.Accounts.All.First(static account => account.player.name == "Halloran").Id);
        Tap("ClanSelectBtn");
        Assert.Equal(("Iron Tide", "Corsa Halloran Seo-yun Tamsin Grey Wiatr"), (Text(Window + "Shown/NameLabel"), string.Join(' ', game.Stage.FindAny<MemberRows>()!.boxes.Select(static row => row.baseMsg.name).Order(StringComparer.Ordinal))));
        // Others' captains are not his to promote.
        Show(ClanWindowType.Player, Harbour.World.Accounts.All.First(static account => account.player.name == "Wiatr").Id);
        Assert.Equal("Wiatr | - | - | - | -", Read("PlayerWindow(Clone)", "NameLabel DemoteBtn KickBtn PromoteBtn ProLeaderBtn"));
    }

    [Fact]
    public void Who_is_here_comes_first_and_the_own_row_is_in_view()
    {
        Begin("rich");
        Show(ClanWindowType.Clan, Me.clan);
        var list = game.Stage.FindAny<MemberRows>()!;
        // Trophies fall from 100 to 1; every second one is away.
        var ines = Member(ClanRank.ViceCommander);
        list.Fill([.. Enumerable.Range(1, 100).Select(place => new PlayerMember { id = place == 41 ? Me.id : place == 43 ? ines : "m" + place, region = "SE", score = 101 - place, status = place == 43 ? 2 : place % 2 })], Me.id);
        game.Play(0.1f);
        var rows = list.boxes.ConvertAll(static row => row.baseMsg.idx);
        Assert.Equal([1, 3, 5], rows[..3]);
        Assert.Equal([2, 4, 6], rows[50..53]);
        Assert.NotNull(list.boxes[20].baseBox);
        Assert.Null(list.boxes[0].baseBox);
        Assert.Equal(["online_logo", "inbattle_logo"], new[] { 20, 21 }.Select(row => Read(list.boxes[row].baseBox!.Transform, "OnlinePoint")));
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
        Begin("rich");
        Me.job = own;
        Show(ClanWindowType.Player, Member(other));
        var shown = game.Hand.Find(Player + "Shown/Keys").Transform.Children.Where(static key => key.Object.Active && key.Name != "EmailBtn");
        Assert.Equal(keys, string.Join(' ', shown.Select(static key => key.Name)));
        // Whoever sits in a team neither leaves the clan nor changes it.
        foreach (var isInTeam in new[] { false, true })
        {
            Me.teamId = isInTeam ? "somebody|1|" : null;
            Show(ClanWindowType.Clan, Me.clan);
            Assert.Equal((!isInTeam, !isInTeam && own is ClanRank.ViceCommander or ClanRank.Commander), (game.Hand.Sees(Window + "Shown/LeaveClanBtn"), game.Hand.Sees(Window + "Shown/ClanSettingBtn")));
        }
    }

    [Fact]
    public void A_commander_lifts_a_recruit_and_sends_one_away()
    {
        Begin("rich");
        var recruit = Member(ClanRank.Recruit);
        Show(ClanWindowType.Clan, Me.clan);
        Show(ClanWindowType.Player, recruit);
        Tap(Player + "Shown/Keys/PromoteBtn");
        Assert.Equal("Regular", Text(Player + "Shown/ClanSelectBtn/ClanJobLabel"));
        Assert.Equal(ClanRank.Regular, OwnClan.members[recruit].job);
        // The legion's window, to which he comes back, knows of it.
        Tap(Player + "CloseWindowBtn");
        Assert.Equal("Regular", Read(game.Stage.FindAny<MemberRows>()!.boxes.Single(row => row.baseMsg.id == recruit).baseBox!.Transform, "JobLabel"));
        Show(ClanWindowType.Player, recruit);
        foreach (var (key, isBlocked) in new[] { ("KickBtn", false), ("KbBtn", true) })
        {
            Tap(Player + "Shown/Keys/DemoteBtn");
            Tap(Player + "Shown/Keys/" + key);
            Tap(Yes);
            Assert.Null(Windows.curWindow);
            Assert.Equal((false, isBlocked), (OwnClan.members.ContainsKey(recruit), OwnClan.blacklist.Exists(outcast => outcast.id == recruit)));
            if (!isBlocked) Show(ClanWindowType.Player, recruit = Member(ClanRank.Regular));
        }
        // There is one commander: who names another is his deputy from then on.
        var next = Member(ClanRank.ViceCommander);
        Show(ClanWindowType.Player, next);
        Tap(Player + "Shown/Keys/ProLeaderBtn");
        Tap(Yes);
        Assert.Equal((ClanRank.Commander, ClanRank.ViceCommander, "Commander"), (OwnClan.members[next].job, OwnClan.members[Me.id].job, Text(Player + "Shown/ClanSelectBtn/ClanJobLabel")));
    }

    [Fact]
    public void Who_has_no_clan_asks_one_that_chooses_its_people_and_joins_one_that_is_open()
    {
        Begin("vip");
        Both(static player => player.statistic.score = ShipOutsideDB.shipOutside!.unlockMenu[1]);
        var (choosy, open) = (NewClan("North Light", static clan => clan.publish = 1), NewClan("Salt Wind"));
        foreach (var (clan, key) in new[] { (choosy, "ClanRequestJoinBtn"), (open, "JoinClanBtn") })
        {
            Show(ClanWindowType.Clan, clan);
            Tap(Window + "Shown/" + key);
            Tap(Yes, 2);
            Assert.Null(Windows.curWindow);
        }
        Assert.Equal(Me.id, Harbour.World.Clans.Find(choosy)!.asks.Single().from);
        Assert.Equal((open, "Salt Wind", true), (Me.clan, Me.clanName, Harbour.World.Clans.Find(open)!.members.ContainsKey(Me.id)));
    }

    [Fact]
    public void A_clan_is_founded_led_and_left()
    {
        OpenTab("rich", "BtnLegion", static player => (player.gold, player.gem) = (0, Rules.ClanPrice + Rules.ClanEditPrice - 1));
        var leagues = ShipOutsideDB.shipOutside!.arenaInfo;
        var old = Me.clan;
        Tap("InfoBtn");
        Tap(Window + "Shown/LeaveClanBtn");
        Tap(Yes, 2);
        Assert.DoesNotContain(Me.id, Harbour.World.Clans.Find(old)!.members.Keys);

        Tap("NoClanBtns/CreateBtn");
        foreach (var (trophies, reason) in new[] { (Rules.ClanTrophies - 1, $"You need {Rules.ClanTrophies} trophies to found a legion."), (Rules.ClanTrophies, "Your legion needs a name"), (Me.score, "Your legion needs a name") })
        {
            Me.score = trophies;
            Tap("CreatePanelView/CreateClanBtn", 0.3f);
            Assert.Equal((0, $"{reason} | go_d | -", reason), (Asked("createClan"), Read("CreatePanelView", "ReasonLabel CreateClanBtn CostLabel"), game.Stage.FindAny<WarnTipModule>()?.labelWarn.PlainText));
            game.Stage.FindAny<WarnTipModule>()?.Object.DestroyNow();
        }
        // A word that won't do can be mended.
        foreach (var (name, description, reason) in new[] { ("Shit Wind", "We sail.", "This name can't be used."), ("Salt Wind", "Shit!", "This description can't be used."), ("Salt Wind", "We sail.", "") })
        {
            Write("CreatePanelView/Form/NameInput", name);
            Write("CreatePanelView/Form/DescInput", description);
            Assert.Equal(reason, Read("CreatePanelView", "ReasonLabel"));
        }
        // A look at the others takes nothing away.
        Tap("NoClanBtns/ClanBtn");
        Tap("NoClanBtns/CreateBtn");
        // Each value goes round. One week is none of them: it would send people away who are on holiday.
        foreach (var (row, less, more) in new[] { ("RowType", "Closed, Invite only", "Closed, Open, Invite only"), ("RowRequired", $"{leagues[^1].arena}, {leagues[^2].arena}", $"{leagues[^1].arena}, {leagues[0].arena}"), ("RowAfk", "Weeks: 3, Weeks: 2, Weeks: 12", "Weeks: 2, Weeks: 3") })
            foreach (var (way, values) in new[] { ("Less", less), ("More", more) })
                foreach (var value in values.Split(", "))
                {
                    Tap($"{row}/{way}", 0.2f);
                    Assert.Equal(value, Text(row + "/LabelValue"));
                }
        Ask(2, "FR");
        Assert.Equal($"{Rules.ClanPrice} | FR | go_n", Read("CreatePanelView", "CostLabel BadgeIcon CreateClanBtn"));
        Tap("CreatePanelView/CreateClanBtn", 2);
        Assert.Equal((1, false), (Asked("createClan"), game.Hand.Sees("PopNotEnough(Clone)")));
        Assert.Equal(("Salt Wind", 1, 3, leagues[2].arena, "FR", 1), (OwnClan.name, OwnClan.publish, OwnClan.afk, OwnClan.requirement, OwnClan.region, OwnClan.members.Count));
        Assert.Equal(Rules.ClanEditPrice - 1, Me.gem);
        IsAsOpenedAnew(["BtnShop", "BtnLegion"], "a clan is founded");

        // What is free needs no gems, another name does.
        Tap("InfoBtn");
        Tap(Window + "Shown/ClanSettingBtn");
        foreach (var (name, price) in new[] { ("Salt Wind II", $"{Rules.ClanEditPrice}"), ("Salt Wind", "-"), ("Salt Wind II", $"{Rules.ClanEditPrice}") })
        {
            Write(Settings + "NameInput", name);
            Assert.Equal($"{name} | {price}", Read("SettingWindow(Clone)", "NameLabel SaveBtnLabel"));
        }
        Tap(Settings + "SaveSettingBtn");
        Tap("PopNotEnough(Clone)/SpriteBg/BtnClose");
        Write(Settings + "NameInput", "Salt Wind");
        Write(Settings + "DescInput", "We sail at dusk.");
        Ask(1, "FR");
        // Meanwhile another leader has changed something else.
        Harbour.Lobby.Do(() => (Harbour.World.Clans.Open(OwnClan).name, OwnClan.publish, OwnClan.afk) = ("Sea Wind", 2, 5));
        Tap(Settings + "SaveSettingBtn");
        Assert.Null(Windows.curWindow);
        Assert.Equal(("Sea Wind", 2, 5, "We sail at dusk.", leagues[3].arena, Rules.ClanEditPrice - 1), (OwnClan.name, OwnClan.publish, OwnClan.afk, OwnClan.description, OwnClan.requirement, Me.gem));
        Assert.Equal(("Sea Wind", "Sea Wind"), (Me.clanName, Text("Clan/ClanName")));
        Both(static player => player.gem = Rules.ClanEditPrice);
        Tap("InfoBtn");
        Tap(Window + "Shown/ClanSettingBtn");
        // Whoever only touches a field changes nothing.
        foreach (var field in new[] { "NameInput", "DescInput" }) Write(Settings + field, "");
        Assert.Equal($"Sea Wind | We sail at dusk. | Closed | {leagues[3].arena} | Weeks: 5 | France", Read("SettingWindow(Clone)", "NameLabel DescLabel RowType/LabelValue RowRequired/LabelValue RowAfk/LabelValue RowRegion/BtnRegion/LabelRegion"));
        // Another home has its price, too.
        Ask(0, "DE");
        Assert.Equal($"{Rules.ClanEditPrice}", Read("SettingWindow(Clone)", "SaveBtnLabel"));
        Write(Settings + "NameInput", "Salt Wind II");
        Tap(Settings + "SaveSettingBtn");
        Assert.Equal(("Salt Wind II", "Salt Wind II", "DE", 0), (OwnClan.name, Text("Clan/ClanName"), OwnClan.region, Me.gem));

        // So many leagues higher, and another home.
        void Ask(int leagues, string region)
        {
            for (; leagues > 0; leagues--) Tap("RowRequired/More");
            Tap("RowRegion/BtnRegion");
            var regions = game.Stage.FindAny<SelectRegionPop>()!.gridSR.Transform.Children;
            Assert.Equal(Read("RowRegion/BtnRegion", "SpriteRegion"), Read(regions.Single(static row => Read(row, "BtnSR") == SelectRegionPop.SELECT_PIC), "SpriteRegion"));
            Tap(regions.First(row => Read(row, "SpriteRegion") == region).Child<Transform>("BtnSR"));
        }
    }

    [Fact]
    public void Clans_are_found_by_name_and_by_what_they_ask_for()
    {
        game = StartInLobby("--account", "rich");
        NewClan("North Light", clan => clan.members[Newcomer(120)] = new());
        NewClan("North Star", clan => (clan.members[Newcomer(130)], clan.publish, clan.requirement, clan.region) = (new(), 2, 500, "FR"));
        game.Play(2);
        Tap("BtnLegion", 2);
        Tap("ClanBtns/SearchBtn");
        Assert.Equal("shop_menu_p | shop_menu_n", Read("ClanBtns", "SearchBtn ChatBtn"));
        // Whoever doesn't know what to look for is shown some.
        Assert.NotEmpty(Found());
        Write("SearchPanelView/Top/SearchInput", "north");
        Assert.Equal(["North Light", "North Star"], Found());
        Assert.Equal(["North Star | 1/100 | 0.01 | 130", "North Light | 1/100 | 0.01 | 120"], game.Stage.FindAny<ClanRows>()!.boxes.Select(static row => Read(row.baseBox!.Transform, "NameLabel MemberLabel Members ScoreLabel")));
        Tap(game.Stage.FindAny<ClanRows>()!.boxes[1].baseBox!.box.Transform);
        Assert.Equal("North Light", Text(Window + "Shown/NameLabel"));
        Press(Escape);

        // The own one stands out.
        Write("SearchPanelView/Top/SearchInput", Me.clanName);
        Assert.Equal($"Membox_s | {Me.clanName}", Read(game.Stage.FindAny<ClanRows>()!.boxes.Single().baseBox!.Transform, "Box NameLabel"));
        Write("SearchPanelView/Top/SearchInput", "north");

        Tap("AdSearchBtn");
        Tap("RowPointReq/More");
        Tap("SearchClanBtn");
        Assert.Equal(["North Star"], Found());
        Tap("AdSearchBtn");
        Tap("RowPointReq/Less");
        Tap("OpenOnly");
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
        Assert.Equal((1, "- | -"), (Found().Count(), Read("SearchPanelView", "Nothing Loadingbar")));
        // Whoever opens the filters again finds them as he has set them.
        Tap("AdSearchBtn");
        Tap("RowMaxMem/Less");
        Assert.Equal($"{few} | 99 | 0 | Any region", Read("SearchPanelView", "RowMinMem/LabelValue RowMaxMem/LabelValue RowPointReq/LabelValue RowRegion/BtnRegion/LabelRegion"));
        for (; few > 1; few--) Tap("RowMinMem/Less", 0.1f);
        Assert.Throws<InvalidOperationException>(() => game.Hand.Press("RowMinMem/Less"));
        Tap("OpenOnly");
        foreach (var region in new[] { "US", "FR" })
        {
            if (region == "FR") Tap("AdSearchBtn");
            Tap("RowRegion/BtnRegion");
            Tap(game.Stage.FindAny<SelectRegionPop>()!.gridSR.Transform.Children.First(row => Read(row, "SpriteRegion") == region).Child<Transform>("BtnSR"));
            Tap("SearchClanBtn");
            Assert.Equal(region == "FR" ? ["North Star"] : [], Found());
        }

        string Newcomer(int score)
        {
            var account = Harbour.World.Accounts.Add(Tessarn.Harbour.Lobby.Newcomer.New(Harbour.World, "US"));
            account.player.score = score;
            return account.Id;
        }

        IEnumerable<string> Found() => game.Stage.FindAny<ClanRows>()!.boxes.Select(static row => row.baseMsg.name).Order();
    }
}
