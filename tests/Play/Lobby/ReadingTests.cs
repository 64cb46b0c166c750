using Tessarn.Engine.Graphics;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Challenges;
using Tessarn.Game.Lobby.Chat;
using Tessarn.Game.Lobby.Clan;
using Tessarn.Game.Lobby.League;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Rooms;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Lobby.Ships;
using Tessarn.Game.Lobby.Shop;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Popups;
using Tessarn.Game.Ui.Windows;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>What the lobby's rows, cards and windows say, held to the account and the tables. Whatever could stand in another's place has a figure of its own.</summary>
public sealed class ReadingTests : LobbyTest
{
    const string Window = "ClanWindow(Clone)/SpriteBg";

    World World => Harbour.World;
    Clan Own => World.Clans.Find(Me.clan)!;

    /// <summary>Each row of a list as it is read, from the top.</summary>
    List<string> Rows<T>(string parts) where T : Component => Root.Object.AllBelow<T>().ConvertAll(row => Read(row.Transform, parts));

    void Prepare(string name, Action<Player, Member> change) => Harbour.Lobby.Do(() =>
    {
        var player = World.Accounts.Open(World.Accounts.All.First(account => account.player.name == name))!.player;
        change(player, World.Clans.Open(player.clan)!.members[player.id]);
    });

    [Fact]
    public void A_legion_and_its_captains_are_told_by_their_own_figures()
    {
        OpenTab("rich", "BtnLegion");
        Both(static p => (p.name, p.region, p.score, p.arena) = ("Marlow", "SE", 12700, 21));
        Harbour.Lobby.Do(() => (World.Clans.Open(Own).requirement, Own.afk, Own.donations) = (900, 3, 77));
        Prepare("Ines K", static (p, member) =>
        {
            (p.score, p.arena, p.crew.caption.level, p.dock.current) = (4321, 13, 7, 5);
            (p.statistic.score, p.statistic.mvp, p.statistic.win, p.statistic.kill) = (5432, 17, 203, 999);
            (p.dock.ships[5].level, p.dock.ships[5].active) = (3, [true, false, false, false]);
            (member.donate, member.battle) = (12, 64);
        });
        Prepare("Okonkwo", static (p, member) => (p.score, p.arena, member.donate, member.battle) = (4111, 14, 9, 49));
        Prepare("Bram", static (p, _) => p.arena = 15);
        Tap("InfoBtn");
        Assert.Equal($"{Own.name} | {Own.tag} | Sweden | We sail at nine. Bring cruisers. | {12700 + 4321 + 4111 + 3 * 4200} | 77 | Invite only | 900 | Weeks: 3 | 6/100",
            Read(Window, "NameLabel TagLabel LocLabel DescLabel ScoreLabel DonationsLabel PubTypeLabel TrophiesReqLabel AfkLabel MemberLabel"));
        Assert.Equal(
        [
            "MemFirst | 1 | SE | Marlow | Commander | 0 | 86 | top_arena_21 | 12700", "MemSecond | 2 | FR | Ines K | Vice Commander | 12 | 64 | top_arena_13 | 4321",
            "MemThird | 3 | NL | Bram | Regular | 0 | 34 | top_arena_15 | 4200",
        ], Rows<MemberBox>("PosBack PosLabel LocIcon NameLabel JobLabel DonatedLabel BattleLabel ArenaIcon ScoreLabel")[..3]);
        Assert.Equal("online_logo", Rows<MemberBox>("OnlinePoint").Distinct().Single());
        Assert.Equal(["Marlow"], Root.Object.AllBelow<MemberBox>().FindAll(static row => row.box.SpriteName == "Membox_s").ConvertAll(static row => row.nameLabel.Text));

        Tap(game.Stage.FindAny<MemberRows>()!.Object.AllBelow<MemberBox>().Find(static box => box.nameLabel.Text == "Ines K")!.box.Transform);
        Assert.Equal($"Ines K | FR | Lv.7 | top_arena_13 | 4321 | 5432 | 17 | 203 | {Own.name} | Vice Commander | CURLEW | DD | ship_lv_3 | {Power(5, 3, 1)}",
            Read("PlayerWindow(Clone)", "NameLabel BadgeIcon LabelLevel ArenaIcon ScoreLabel HighestTrophiesLabel MvpLabel WinsLabel ClanNameLabel ClanJobLabel CurShip CurShipIcon CurShipLevelIcon CurShipPower"));
        Assert.Equal(ShipDB.pros[5].quality + 1, game.Stage.FindAny<PlayerWindowView>()!.itemStar.Children.Count(static star => star.Object.Active));
    }

    [Fact]
    public void Boards_say_what_a_season_is_worth_and_who_stands_where()
    {
        BeginInMay();
        Harbour.World.ClockOffset += 1800;
        OpenTab("rich", "BtnGlory");
        Both(static p => (p.name, p.region) = ("Marlow", "NO"));
        Prepare("Ines K", static (p, _) => (p.score, p.arena) = (4321, 13));
        Prepare("Halloran", static (p, _) => (p.score, p.arena) = (5000, 12));
        Prepare("Okonkwo", static (p, _) => (p.name, p.clanName, p.score) = ("Fuckshit", "Fuckshit", 4300));
        Harbour.Lobby.Do(() =>
        {
            (World.Accounts.Open(Me.id)!.league.wins, World.Accounts.Open(World.Accounts.All.First(static a => a.player.name == "Halloran"))!.league.wins) = (31, 7);
            (World.Clans.Open(Own).league.wins, World.Clans.Open(Own.challenges[0])!.league.wins) = (55, 44);
        });
        var (trophies, total, rivals) = (GameDB.gameBase.ARENA.ARENA_LEVEL, Me.score + 4321 + 4300 + 3 * 4200, 5000 + 4 * 4200);
        var legion = trophies.Count(least => least <= total / 10);
        string[] leagues = ["Bronze League", "Silver League", "Gold League", "Platinum League", "Diamond League", "Master League", "Grand Master League"];
        const string Banner = "LabelLeague LabelRange LabelTime Prize/SpriteIcon Prize/LabelNum Badge", Row = "SpriteMedal LabelRank SpriteRegion LabelName LabelClan LabelWins SpriteArena LabelScore", Self = "LabelRank SpriteRegion LabelName LabelClan SpriteArena LabelScore";

        Assert.Equal($"Welcome to your league! | Grand Master League III | {GameDB.gameBase.LEAGUE_REWARD["gem"][21]} | s_gem_0", Read("ItemRankUp(Clone)", "LabelTitle LabelLeague Prize/LabelNum Prize/SpriteIcon"));
        Tap("ItemRankUp(Clone)/BtnConfirm");
        Assert.Equal($"Grand Master League III | {trophies[20]}+ | 4d 11h | s_gem_0 | {GameDB.gameBase.LEAGUE_REWARD["gem"][21]} | art/Chests#top_arena_21", Read("ItemBoard(Clone)", Banner));
        Assert.Equal([$"MemFirst | 1 | NO | Marlow | {Own.name} | 31 | - | {Me.score}", "MemSecond | 2 | US | Halloran | Iron Tide | 7 | - | 5000", $"MemThird | 3 | FR | Ines K | {Own.name} | 0 | - | 4321"], Rows<BoardRow>(Row)[..3]);
        GameTime.timeDif -= 3600;
        game.Play(1.2f);
        Assert.Equal("4d 10h", Read("ItemBoard(Clone)", "LabelTime"));
        GameTime.timeDif += 3600;
        StandsOut("Marlow");
        Assert.Equal("******** | ********", Rows<BoardRow>("LabelName LabelClan")[3]);
        Leads(1, "PlayerWindow(Clone)", "Halloran");
        Assert.Equal(Enumerable.Range(0, 7).Select(division => $"{leagues[division]} | top_arena_{division * 3 + 1} | {trophies[division * 3]}+"), Divisions());

        // A legion needs ten times as much, and pays in gold.
        Tap("GridTitle/Legion");
        Assert.Equal($"{Level(legion)} | {GameDB.gameBase.CLAN_LEAGUE_REWARD["gold"][legion]} | s_gold_0", Read("ItemRankUp(Clone)", "LabelLeague Prize/LabelNum Prize/SpriteIcon"));
        Tap("ItemRankUp(Clone)/BtnConfirm");
        Assert.Equal($"{Level(legion)} | {10 * trophies[legion - 1]}~{10 * trophies[legion]} | 23d 11h | s_gold_0 | {GameDB.gameBase.CLAN_LEAGUE_REWARD["gold"][legion]} | art/Chests#top_arena_{legion}", Read("ItemBoard(Clone)", Banner));
        Assert.Equal([$"MemFirst | 1 | SE | {Own.name} | Members 6/100 | 55 | - | {total}", $"MemSecond | 2 | US | Iron Tide | Members 5/100 | 44 | - | {rivals}"], Rows<BoardRow>(Row));
        StandsOut(Own.name);
        Leads(1, "ClanWindow(Clone)", "Iron Tide");
        Assert.Equal(Enumerable.Range(0, 7).Select(division => $"{leagues[division]} | top_arena_{division * 3 + 1} | {(division == 0 ? 0 : 10 * trophies[division * 3])}+"), Divisions());

        Tap("GridTitle/Players");
        Tap("BtnGL");
        Assert.Equal($"1 | NO | Marlow | {Own.name} | top_arena_21 | {Me.score}", Read("SelfRank", Self));
        Assert.Equal("MemSecond | 2 | US | Halloran | Iron Tide | - | top_arena_12 | 5000", Rows<BoardRow>(Row)[1]);
        Prepare("Halloran", static (p, _) => (p.clan, p.clanName) = ("", ""));
        foreach (var _ in "12") Tap("BtnGL");
        Assert.Equal("MemSecond | 2 | US | Halloran |  | - | top_arena_12 | 5000", Rows<BoardRow>(Row)[1]);
        StandsOut("Marlow");
        Tap("GridTitle/Legions");
        Tap("BtnGL");
        Assert.Equal($"1 | SE | {Own.name} | Members 6/100 | - | {total}", Read("SelfRank", Self));
        Assert.Equal($"MemSecond | 2 | US | Iron Tide | Members 5/100 | - | - | {rivals}", Rows<BoardRow>(Row)[1]);
        StandsOut(Own.name);

        string Level(int league) => $"{leagues[(league - 1) / 3]} {new string('I', (league - 1) % 3 + 1)}";

        void StandsOut(string name) => Assert.Equal([name], Root.Object.AllBelow<BoardRow>().FindAll(static row => row.Object.Get<Sprite>()!.SpriteName == "Memboxself_n").ConvertAll(static row => row.labelName.PlainText));

        void Leads(int row, string window, string name)
        {
            Tap(Root.Object.AllBelow<BoardRow>()[row].Transform);
            Assert.Equal(name, Read(window, "NameLabel"));
            Press(Escape);
        }

        List<string> Divisions()
        {
            Tap("ItemBoard(Clone)/Left/BtnInfo");
            var shown = game.Hand.Find("PopIntroduce(Clone)/SpriteBg/Divisions/ItemLevel21").Transform.Children.Select(static row => Read(row, "LabelName SpriteArena LabelNum")).ToList();
            Press(Escape);
            return shown;
        }
    }

    [Fact]
    public void Who_looks_for_a_legion_learns_why_one_is_out_of_reach_and_how_else_to_get_in()
    {
        game = StartInLobby("--account", "rich");
        // Who comes online is told which legion he belongs to.
        Assert.True(game.Await(() => World.IsOnline(Me.id)));
        HearAll(game);
        var (own, other) = (Me.clan, "");
        Harbour.Lobby.Do(() => other = ClanMembers.New(World, "Salt Wind", "US").id);
        foreach (var (clan, job, change, shown) in new (string, int, Action<Clan>, string)[]
        {
            ("", -1, static _ => { }, "- | Join | - | - | -"), ("", -1, static c => c.publish = 1, "- | - | Ask to join | - | -"), ("", -1, static c => c.publish = 2, "This legion is closed. | - | - | - | -"),
            ("", -1, static c => c.requirement = 20000, "Trophies needed to join: 20000 | Join | - | - | -"), ("", -1, c => { while (c.members.Count < 100) c.members[World.Accounts.Add(Newcomer.New(World, "US")).Id] = new(); }, "Legion is full | Join | - | - | -"),
            ("", -1, static _ => Me.daily.clanTs = GameTime.getTime() + 3600, "You were kicked out. Wait a while before you join another legion. | Join | - | - | -"),
            (own, ClanRank.Veteran, static _ => { }, "- | - | - | - | -"), (own, ClanRank.ViceCommander, static _ => { }, "- | - | - | - | Challenge"),
            (own, ClanRank.ViceCommander, c => c.challenges.Add(own), "- | - | - | - | -"),
        })
        {
            (Me.clan, Me.job) = (clan, job);
            Harbour.Lobby.Do(() =>
            {
                var c = World.Clans.Open(other)!;
                (c.requirement, c.publish) = (0, 0);
                c.members.Clear();
                change(c);
            });
            ClanWindowMag.inst!.OpenWindow(ClanWindowType.Clan, other);
            game.Play(1);
            Assert.Equal(shown, Read(Window, "HintMsg JoinClanBtn/LabelName ClanRequestJoinBtn/LabelName LeaveClanBtn/LabelName RequestChallengeBtn/LabelName"));
            Assert.False(game.Hand.Sees("ClanSettingBtn"));
            Press(Escape);
        }
    }

    [Fact]
    public void The_dock_tells_each_ship_s_state_and_what_each_part_does_and_lacks()
    {
        const int Anvil = 0, Petrel = 2, Lantern = 4, Curlew = 5, Boreas = 7, Squall = 8;
        OpenTab("veteran", "BtnShip", static p =>
        {
            Set(Curlew, 0, [2, 3, 1, 0]);
            Set(Anvil, 0, [2, 3, 4, 5]);
            Set(Boreas, 2, [0, 0, 0, 0]);
            Set(Lantern, 3, [12, 5, 7, 9], 3);
            Set(Squall, 2, [0, 0, 0, 0], 0, 1, 2, 3);
            Set(Petrel, Rules.TopLevel(Petrel), [0, 0, 0, 1]);
            p.dock.ships[Curlew].pack = [true, false, true, false];
            (Rules.NextStep(Curlew, 0)!.count, Rules.NextStep(Anvil, 0)!.count, Rules.NextStep(Lantern, 3)!.count) = (2, 2, 12);

            void Set(int ship, int level, List<int> parts, params int[] enhanced) =>
                (p.dock.ships[ship].level, p.dock.ships[ship].modules, p.dock.ships[ship].active, p.dock.ships[ship].pack) = (level, parts, [.. Enumerable.Range(0, 4).Select(enhanced.Contains)], [false, false, false, false]);
        });
        Assert.Equal(
            new[] { "DESTROYER DD", "CRUISER CA", "BATTLESHIP BB", "CARRIER CV", "SUBMARINE SS" }.Select(static kind => $"{kind[..^3]}: {string.Join(' ', ShipDB.pros[..^2].Where(ship => ship.ship_type == kind[^2..]).OrderBy(static ship => ship.quality).Select(static ship => ship.name))}"),
            game.Stage.FindAny<ShipModule>()!.gridQuality.Transform.Children.Select(static kind => $"{Read(kind, "LabelQuality")}: {string.Join(' ', kind.Object.AllBelow<ShipCell>().Select(static cell => cell.Object.Name))}"));
        foreach (var (ship, shown) in new[]
        {
            (Curlew, "2/4 | - | box | - | - | icon_part"), (Anvil, "4/4 | frame | - | - | - | -"), (Boreas, "- | - | - | - | - | -"), (Lantern, "- | - | - | white | - | -"), (Squall, "- | - | - | white | - | -"), (Petrel, "- | - | - | - | MAX | -"),
        })
        {
            var (row, level) = (ShipDB.pros[ship], Me.dock.ships[ship].level);
            Assert.Equal($"{row.name.ToUpperInvariant()} | {row.ship_type} | ship_lv_{Math.Max(level, 1)} | {Power(ship, level, Me.dock.ships[ship].active.Count(static part => part))} | {shown}", Read(row.name, "LabelShipName SpriteType SpriteLv LabelCP SpriteBuild/LabelProp SpriteCan Veil SpriteUpgrade SpriteMax SpritePack"));
            Assert.Equal(row.quality + 1, game.Hand.Find($"{row.name}/SpriteBg/ItemStar").Transform.Children.Count(static star => star.Object.Active));
        }
        Assert.Equal("ANVIL", Text("LabelToBuild"));
        Tap("BtnToBuild");
        Assert.Equal("ANVIL", Read("PopBuild(Clone)", "LabelShipName"));
        Press(Escape);

        Tap("Lantern/SpriteBg");
        Assert.Equal($"LANTERN | Cruiser | CA | ship_lv_3 | 1/4 | {Power(Lantern, 3, 1)}", Read("ItemInfo", "LabelShipName LabelTypeName SpriteType SpriteLv LabelNum LabelCP"));
        var lantern = ShipDB.pros[Lantern];
        foreach (var (part, name, figures, count) in new[] { (0, "Armour belt", lantern.hp, "12/12 | 1"), (1, "Main guns", lantern.mDPS, "5/12 | 0.42"), (2, "Secondary guns", lantern.sDPS, "7/12 | 0.58"), (3, "Anti-air guns", lantern.df, "- | 1") })
        {
            var (now, gain) = (figures[3], (int)MathF.Ceiling((figures[4] - figures[3]) * 0.8f));
            Assert.Equal($"{name} | {(part == 3 ? now + gain : now)} | {(part == 0 ? $"+{gain}" : "")} | {count} | ship_LANTERN_{part}", Read($"GridProp/{part}", "Progress/LabelName LabelValue LabelAdd LabelLvInfo ProgressProp SpriteProp"));
            // A bar is full at the best that a cruiser can come to.
            var best = (float)ShipOutsideDB.shipOutside!.allSD.Where(static (_, ship) => ShipDB.pros[ship].ship_type == ShipDB.CRUISER).Select(static levels => levels[^1]).Max(top => part switch { 0 => top.armor, 1 => top.mDPS, 2 => top.sDPS, _ => top.DF });
            Assert.Equal($"{(part == 3 ? now + gain : now) / best:0.##} | {(part is 0 or 3 ? now + gain : now) / best:0.##}", Read($"GridProp/{part}", "ProgressNow ProgressAdd"));
        }

        // What can be enhanced now stands out.
        Assert.Equal([Color.Palette["gain"], Color.Palette["amber"], Color.Palette["amber"], Color.Palette["ice"]], Enumerable.Range(0, 4).Select(part => game.Hand.Find($"GridProp/{part}").Get<PartDrawer>()!.progressProp.Foreground!.Color));

        // Whichever was looked at before, each is shown as if she were the first.
        Dictionary<string, List<string>> first = [];
        foreach (var ship in "Lantern Lantern Squall Petrel Lantern Petrel Squall Lantern".Split(' '))
        {
            Press(Escape);
            Tap(ship + "/SpriteBg");
            Assert.Equal("uShip_" + ShipDB.pros.Find(row => row.name == ship)!.ship_id, Assert.Single(Root.modelShip!.Transform.Children).Name);
            var shown = Enumerable.Range(0, 4).Select(part => Read($"GridProp/{part}", "Progress/LabelName LabelValue LabelAdd LabelLvInfo SpriteArrow SpriteOpen")).Append(Read("ItemInfo", "LabelShipName LabelTypeName SpriteType SpriteLv LabelCP LabelTop LabelNum BtnUpgrade BtnShipPack")).ToList();
            if (!first.TryAdd(ship, shown)) AreSame(shown, first[ship], ship);
            // Large or small, she fills half of the view from left to right, and none of her is cut off in a narrow window.
            foreach (var (width, share) in new[] { (1080, 0.45f), (1920, 0.5f) })
            {
                game.Stage.Display.Resize(width, 1080);
                game.Play(0.1f);
                var (stern, bow) = (Place(-0.5f), Place(0.5f));
                Assert.True(stern > 0 && bow < 1 && bow - stern > share, $"{ship} lies from {stern} to {bow} in a window of {width}");
            }
            // She alone has a part left over.
            Assert.Equal(ship == "Petrel", game.Hand.Sees("BtnSell"));
            if (ship == "Lantern") Tap("GridProp/0/SpritePropBB", 0.3f);

            float Place(float length) => Root.around!.targetCam!.WorldToViewport(Root.modelShip.Transform.Position + Root.modelShip.Transform.Forward * ShipDB.pros.Find(row => row.name == ship)!.length * length).X;
        }

        Press("BtnBackChoose");
        Tap("Curlew/SpriteBg");
        Assert.Equal($"CURLEW | Destroyer | 2/4 | Some parts are still missing. | - | ship_CURLEW_2", Read("PopBuild(Clone)", "LabelShipName LabelTypeName LabelProp LabelInfo BtnBuild SpriteHooked"));
        Assert.Equal(["Hull plating | 2/2 | 1 | dot | -", "Main guns | 3/2 | 1 | dot | -", "Torpedo tubes | 1/2 | 0.5 | - | box", "Depth charges | 0/2 | 0 | - | box"],
            game.Hand.Find("SpritePB").Transform.Children.Select(static part => Read(part, "LabelPropName LabelLvInfo ProgressProp SpriteDone SpriteVeil")));
        Tap("PopBuild(Clone)/SpriteBg/BtnPack");
        var pack = GameDB.gameBase.PACK2[ShipDB.pros[Curlew].quality];
        Assert.Equal([$"CURLEW | Hull plating | x{pack.count} | {pack.price} | {pack.old_price}", "- | - | - | - | -", $"CURLEW | Torpedo tubes | x{pack.count} | {pack.price} | {pack.old_price}", "- | - | - | - | -"],
            game.Hand.Find("GridOP").Transform.Children.Select(static part => Read(part, "LabelShipName LabelPropName LabelNum LabelPrice LabelOld")));
        // Nobody pays for what his ship can't take.
        Both(static p => p.dock.ships[Curlew].modules[0] = 9999);
        Tap("PopShipPack(Clone)/SpriteBg/GridOP/0/BtnProp", 0.3f);
        Assert.Equal((null, "You have all you need"), (Find("PopShopPurchase(Clone)"), game.Stage.FindAny<WarnTipModule>()?.labelWarn.PlainText));
        Tap("PopShipPack(Clone)/SpriteBg/GridOP/2/BtnProp");
        Assert.Equal($"Torpedo tubes | {pack.price}", Read("PopShopPurchase(Clone)", "LabelPropName ItemBuyProp/BtnGem/TablePrice/LabelPrice"));
    }

    [Fact]
    public void Each_of_the_crew_is_told_by_name_worth_and_number_and_each_way_to_more_by_its_chances()
    {
        const string Pages = "CrewModule(Clone)/Titles/GridTitle/", Storm = "15";
        OpenTab("veteran", "BtnShip", static p =>
        {
            (p.item.crew, p.crew.caption.level, p.crew.rate, p.daily.crewTs) = (new() { ["11"] = 2, ["51"] = 3, [Storm] = 4 }, 4, [2, 4], GameTime.getTime() + 7555);
            p.crew.decks = [.. Enumerable.Range(0, 5).Select(static i => new Deck { name = i == 1 ? "Dawn" : "", crews = i == 0 ? ["11", "51", "", Storm] : ["", "", "", ""] })];
            p.extData.trade_tokens = new() { [0] = 34, [1] = 12, [2] = 1, [3] = 3, [4] = 7 };
        });
        TessarnFileMgr.Instance.SaveCrewDecks(Me.crew.decks);
        // Screens show each bonus twice.
        CrewDB.crewDic["11"].prop = new() { gun_reload = 1, subgun_reload = 2, torpedo_reload = 3, plane_reload = 4, gun_defense = 5, subgun_defense = 6, torpedo_defense = 7, plane_defense = 8, repair = 9, speed = 10 };
        (CrewDB.crewDic["51"].prop, CrewDB.crewDic[Storm].prop) = (new() { speed = 20 }, new() { speed = 300, repair = 40 });
        Tap("ContainerShip(Clone)/Left/ItemLeft/GridTitle/Crew");
        Assert.Equal(
        [
            "Main gun reload: | +2", "Secondary reload: | +4", "Torpedo reload: | +6", "Aircraft reload: | +8", "Against main guns: | +10", "Against secondaries: | +12", "Against torpedoes: | +14", "Against aircraft: | +16",
            "Repair: | +98", "Speed: | +660",
        ], game.Hand.Find("ItemCrewProperty(Clone)/ItemProperty/GridValue").Transform.Children.Select(static row => Read(row, "LabelName LabelValue")));
        Tap("ItemDecks/BtnSelect");
        Assert.Equal(["Deck 1", "Dawn", "Deck 3", "Deck 4", "Deck 5"], game.Hand.Find("GridDeck").Transform.Children.Select(static row => Read(row, "LabelName")));

        Tap(Pages + "Archives");
        Assert.Equal(["crew_1 | 1 | Ida Storm | Owned: 2 | -", "crew_5 | 1 | Lena Quayle | Owned: 3 | -", "crew_9 | 1 | Greta Holm | Owned: 0 | box"],
            new[] { "11", "51", "91" }.Select(key => Read("GridArchives/" + key, "SpriteIcon SpriteIcon/LabelLevel LabelName LabelObtained SpriteNotObtained")));
        Assert.Equal(["+40", "-"], game.Hand.Find("GridArchives/51/GridValue").Transform.Children.Select(static row => Read(row, "LabelValue")));
        foreach (var (list, button, fits) in new (string, int, Func<CrewArchives, bool>)[] { ("GridType", 3, static c => c.color == 2), ("GridLevel", 3, static c => c is { color: 2, level: 2 }), ("GridType", 0, static c => c.level == 2), ("GridLevel", 5, static c => c.level == 4) })
        {
            Tap(game.Hand.Find(list).Transform.GetChild(button));
            Assert.Equal(CrewDB.crewDic.Where(card => fits(card.Value)).Select(static card => card.Key), game.Hand.Find("GridArchives").Transform.Children.Where(static card => card.Object.Active).Select(static card => card.Name));
            LiesInOrder(Root.Object);
        }
        Tap("GridArchives/" + Storm);
        var price = GameDB.gameBase.CREW_PRICE[4];
        Assert.Equal($"crew_1 | 5 | Ida Storm | Owned: 4 | {price.create:#,0} | {price.destroy}", Read("PopCrewDeal(Clone)", "SpriteIcon SpriteIcon/LabelLevel LabelName LabelObtained BtnBuy/TablePrice/LabelPrice BtnSell/TablePrice/LabelPrice"));
        Assert.Equal(["Speed: | +600", "Repair: | +80"], game.Hand.Find("PopCrewDeal(Clone)/SpriteBg/GridValue").Transform.Children.Select(static row => Read(row, "LabelName LabelValue")));
        Press(Escape);

        Tap(Pages + "Gain");
        Assert.Equal(
        [
            "Recruit 3 more for a guaranteed level 2–4 | Recruit 1 | gold_icon | -", "Crew of level 2–4 guaranteed | Recruit 5 | gold_icon | -",
            "Recruit 1 more for a guaranteed level 4–5 | Recruit 1 | gem_icon | Free in 2h 5m", "Crew of level 4–5 guaranteed | Recruit 5 | gem_icon | -",
        ], game.Hand.Find("GridOpen").Transform.Children.Select(static chest => Read(chest, "LabelDesc BtnOpen/LabelBN SpriteGG LabelCountdown")));
        foreach (var (grid, chest) in new[] { ("GridPL", 0), ("GridPR", 2) })
            Assert.Equal(GameDB.gameBase.SHOP.CREW[chest].quality.Select(static chance => $"{MathF.Round(chance * 100)}%"), game.Hand.Find(grid).Transform.Children.Select(static level => Read(level, "LabelChance")));

        Tap("ContainerShip(Clone)/Left/ItemLeft/GridTitle/Trade");
        Assert.Equal(["One-Star Tokens | Owned: 34 | s_tt_0", "Two-Star Tokens | Owned: 12 | s_tt_1", "Three-Star Tokens | Owned: 1 | s_tt_2", "Four-Star Tokens | Owned: 3 | s_tt_3", "Five-Star Tokens | Owned: 7 | s_tt_4"],
            game.Hand.Find("GridTT").Transform.Children.Select(static kind => Read(kind, "LabelName LabelNum SpriteTT")));
        // Those of the legion take tokens for their parts.
        Assert.True(game.Await(() => World.IsOnline(Me.id)));
        OnServer(p =>
        {
            p.extData.trade_tokens[1] = 5;
            World.Push(p.id, PushEvents.NEW_TRADE, new DonateRevOp { id = p.id, from = "p1", name = "Wren", shipId = 5, moduleIdx = 1, parts = p.dock.ships[5].modules[1] += 7, realCount = 7, trade_tokens_key = 1, trade_tokens_value = 5 });
        });
        HearAll(game);
        game.Play(2);
        Assert.Equal("Owned: 5", Read(game.Hand.Find("GridTT").Transform.GetChild(1), "LabelNum"));
    }

    [Fact]
    public void The_shop_says_what_is_sold_how_much_of_it_is_left_and_until_when()
    {
        BeginInMay();
        OpenTab("vip", "BtnShip", static p =>
        {
            (p.gold, p.gem, p.dock.ships[2].modules, p.daily.refreshTs) = (100_000, 100_000, [1, 2, 5, 8], GameTime.getTime() + 11155);
            // What this part needs it has had.
            p.dock.ships[5].active[0] = true;
            p.daily.modules = [new() { shipId = 2, index = 2, baseCount = 14, count = 14 }, new() { shipId = 5, index = 0, baseCount = 9, count = 0 }, new() { shipId = 6, index = 1, baseCount = 3, count = 3 }];
            p.daily.chestLimit = new() { ["shop2"] = 3, ["shop3"] = 0, ["shop4"] = 1 };
        });
        Tap("BtnShop");
        var (shop, league) = (GameDB.gameBase.SHOP, $"chest_arena_{Me.arena}");
        Assert.Equal(["Free gift | Next in:  | 3h 5m", "Parts | New parts will appear in | 3h 5m", "Chests | Stock will be full in | 3h 5m"],
            new[] { "Free", "Prop", "Chest" }.Select(section => Read($"MenuShop{section}(Clone)", "SpriteName/LabelTitle LabelDesc LabelTime")));
        var need = Rules.NextStep(2, Me.dock.ships[2].level)!.count;
        Assert.Equal(
        [
            $"PETREL | Torpedo tubes | ship_PETREL_2 | x14 | 5/{need} | {14 * shop.MODULE[0].price} | - | - | ", "CURLEW | Hull plating | ship_CURLEW_0 | x9 | 3 | - | - | - | Sold out",
            $"HALCYON | Main guns | ship_HALCYON_1 | x3 | 0 | - | {3 * shop.MODULE[3].price:#,0} | {3 * shop.MODULE[3].old_price:#,0} | ",
        ], Cards("Prop").Select(static card => Read(card, "LabelShipName LabelPropName SpriteProp LabelNum LabelLvInfo TablePrice/LabelPrice LabelSale LabelOld LabelSold")));
        Assert.Equal([$"5/{need} | {5f / need:0.##}", "3 | 1", "0 | 0"], Cards("Prop").Select(static card => Read(card, "LabelLvInfo ProgressProp")));
        Assert.Equal([$"Silver Chest | s_chest_2 | {league} | 3/20 |  | {shop.CHEST["shop2"][Me.arena]}", $"Golden Chest | s_chest_3 | {league} |  | Out of stock | {shop.CHEST["shop3"][Me.arena]}", $"Captain Chest | s_chest_4 | {league} | 1/20 |  | {shop.CHEST["shop4"][Me.arena]}"],
            Cards("Chest").Select(static card => Read(card, "LabelName SpriteChest SpriteArena LabelNum LabelSL TablePrice/LabelPrice")));
        Tap("shop3/BtnChest", 0.3f);
        Assert.Equal((null, "Out of stock"), (Find("PopShopPurchase(Clone)"), game.Stage.FindAny<WarnTipModule>()?.labelWarn.PlainText));
        Tap("shop4/BtnChest");
        var held = GameDB.gameBase.CHEST.REWARD[4][Me.arena];
        Assert.Equal($"Captain Chest | x{held.count}", Read("PopShopPurchase(Clone)", "LabelChest LabelPartsNum"));
        Assert.Equal(held.param.Skip(1).Select(static sure => sure >= 1 ? $"x{(int)sure} | -" : $"- | {(int)(sure * 100)}%"),
            Enumerable.Range(1, 4).Select(quality => Read("PopShopPurchase(Clone)", $"TableContain/Q{quality}/LabelPartsNum TableProbability/Q{quality}/LabelPartsNum")));
        Press(Escape);

        // The free chest makes room for an offer, and that is there once.
        var before = Owned;
        Tap("ItemFC(Clone)/SpriteBg/BtnOpen", 2);
        SeeChest(before);
        var (key, price) = (Me.daily.pack.content[1], Number("ItemShopOC(Clone)/BtnOffer/BtnBuy/TablePrice/LabelPrice"));
        Assert.Equal($"Special offer | Ocean Chest | s_chest_8 | gem_icon | {shop.CHEST[key][Me.arena]}", Read("MenuShopFree(Clone)", "SpriteName/LabelTitle LabelName SpriteChest SpriteGem BtnBuy/TablePrice/LabelPrice"));
        Tap("ItemShopOC(Clone)/BtnOffer/BtnBuy");
        before = Owned;
        Tap("PopShopPurchase(Clone)/SpriteBg/ItemBuyChest/BtnChest", 2);
        SeeChest(before);
        Assert.Equal((before[1] - price, "Special offer | Sold out"), (Me.gem, Read("MenuShopFree(Clone)", "SpriteName/LabelTitle LabelName")));

        IReadOnlyList<Transform> Cards(string section) => game.Hand.Find($"MenuShop{section}(Clone)/GridItem").Transform.Children;
    }

    [Fact]
    public void Quests_and_medals_count_just_what_they_name()
    {
        var today = new Dictionary<string, int> { ["login"] = 1, ["battle"] = 2, ["win"] = 3, ["kill"] = 4, ["assist"] = 1, ["mvp"] = 1, ["module"] = 1, ["crew"] = 1, ["chest"] = 0, ["teamBattle"] = 0 };
        var ever = new Dictionary<string, (int Done, int Claimed)>
        {
            [GameConfig.ACH_TYPE_DONATE] = (164, 3), [GameConfig.ACH_TYPE_ARENA] = (370, 2), [GameConfig.ACH_TYPE_SHIP] = (5 * 2 + 1 + 1, 1), [GameConfig.ACH_TYPE_WIN] = (512, 6), [GameConfig.ACH_TYPE_KILL] = (96, 2), [GameConfig.ACH_TYPE_MVP] = (51, 4),
        };
        BeginInMay();
        OpenTab("vip", "BtnShip", p =>
        {
            var quests = GameDB.gameBase.DAILY_PROGRESS;
            p.daily.statistic = new() { arena = 5, battle = 2, win = 3, kill = 4, assist = 1, mvp = 1, module = 1, crew = 1, total = 65, progress = 0b0001 };
            (p.daily.refreshTs, p.daily.finish, p.daily.weekly) = (GameTime.getTime() + 11155, [quests.FindIndex(static quest => quest.column == "crew")], new() { total = 320, progress = 0b0010, arena = 5 });
            (p.statistic.donate, p.statistic.score, p.statistic.win, p.statistic.kill, p.statistic.mvp) = (164, 370, 512, 96, 51);
            p.ach = new() { timely = 3, steady = 2, arms = 1, ever = 6, trembling = 2, combat = 4 };
            p.dock.ships.ForEach(static ship => ship.level = 0);
            (p.dock.ships[2].level, p.dock.ships[2].active) = (3, [false, true, false, false]);
        });
        Tap("BtnBattle");
        Tap("ItemCrown/BtnCrown");
        Assert.Equal(ShipOutsideDB.shipOutside!.dailyTask.Select(quest =>
        {
            var (done, all) = (today[quest.data.column], quest.data.condition);
            return $"{TextTool.Instance.Text(quest.info.desc, all)} | x{quest.data.value} | {(done < all ? $"{done}/{all} | {(float)done / all:0.##} | -" : quest.data.column == "crew" ? "Completed | - | -" : "- | - | Claim")}";
        }).Order(), game.Hand.Find("GridTask").Transform.Children.Select(static row => Read(row, "Desc Reward Progress Bar GetBtn/Label")).Order());
        Assert.Equal("65 | 385 | 3h 5m", Read("PopTaskNew(Clone)", "LivenessValue WeekTotal/Label LabelTime"));
        foreach (var (chests, steps, points, claimed) in new[] { ("Reward_", GameDB.gameBase.DAILY_REWARD, 65, 0), ("StepRew_", GameDB.gameBase.WEEKLY_REWARD, 385, 1) })
            for (var i = 0; i < steps.Count; i++)
                Assert.Equal((steps[i].progress, i == claimed, i != claimed && points >= steps[i].progress),
                    (Number($"{chests}{i}{(claimed == 0 ? "/Point/Label" : "")}"), game.Hand.Sees($"{chests}{i}/Mark"), game.Hand.Sees($"{chests}{i}/RedPoint")));

        Press(Escape);
        Tap("ItemAch/BtnAch");
        foreach (var (medal, card) in ShipOutsideDB.shipOutside.achInfo.Zip(game.Hand.Find("GridAch").Transform.Children))
        {
            if (!ever.TryGetValue(medal.type, out var career)) continue;
            var (step, stage) = (GameDB.gameBase.ACHIEVEMENT[medal.type][career.Claimed], career.Claimed / 3);
            Assert.Equal($"{TextTool.Instance.Text(medal.name)} | {new string('I', stage + 1)} | {TextTool.Instance.Text(medal.info[stage], step.condition)} | {step.gem} | {career.Done}/{step.condition}", Read(card, "LabelAchName LabelStage LabelAchInfo LabelGem LabelUp"));
        }
    }

    [Fact]
    public void A_chest_tells_how_long_it_takes_and_who_has_no_place_for_the_next_one_what_he_misses()
    {
        BeginInMay();
        OpenTab("vip", "BtnShip", static p =>
        {
            p.bonus.chests = [new() { quality = 3, arena = 4 }, new() { quality = 2, arena = 2 }, new() { quality = 4, arena = 5 }, new() { quality = 1, arena = 3, ts = GameTime.getTime() }];
            p.extData.vip = new() { expire_ts = GameTime.getTime() + 2_000_000, next_ts = GameTime.getTime() + 40_000, is_claimed = true };
        });
        ChestsTake(1, 3, 8, 12);
        Tap("BtnBattle");
        Assert.Equal(["s_chest_3 | chest_arena_4 | 8h | -", "s_chest_2 | chest_arena_2 | 3h | -", "s_chest_4 | chest_arena_5 | 12h | -", "s_chest_1 | chest_arena_3 | - | 6"],
            game.Hand.Find("TableGet").Transform.Children.Select(static slot => Read(slot, "SpriteGC SpriteArena LabelLockTime LabelOpenGem")));
        Assert.NotEmpty(Read("TableGet/Slot3", "LabelWaitTime"));
        Assert.Equal(["Locked", "Locked", "Locked", "Open now"], States());
        Tap("ItemVIP/BtnVIP");
        Assert.Equal($"23d 3h | {GameDB.gameBase.VIP_RULE.daily_diamond} diamonds every day | Next in: 11h 6m | -", Read("PopVIP(Clone)", "SpriteTime/LabelTime LabelDA ItemTime/LabelTime LabelHow"));
        Press(Escape);
        foreach (var (paidBattles, title) in new[] { (3, "Chest slots full"), (0, "Reward limit reached") })
        {
            Me.daily.battleReward = paidBattles;
            Tap("BtnBattle");
            // The cheapest of those that wait.
            Assert.Equal($"{title} | s_chest_2 | chest_arena_2 | Open now | 18", Read("PopLimit(Clone)", "LabelTitle SpriteChest SpriteArena LabelOpen LabelPrice"));
            Press(Escape);
        }
        // Who doesn't mind sails all the same.
        Tap("BtnBattle");
        Tap("PopLimit(Clone)/SpriteBg/BtnConfirm");
        Assert.True(game.Hand.Sees("PopMatch(Clone)") && Me.bonus.chests.TrueForAll(static chest => !chest.empty));

        // Once the last one is ready, the others can follow.
        Both(static p => (p.bonus.chests[1].empty, p.bonus.chests[3].ts) = (true, GameTime.getTime() - 100_000));
        Press(NewLobby);
        Assert.Equal(["Click to unlock", "Chest slot", "Click to unlock", "OPEN"], States());

        List<string> States() => [.. game.Hand.Find("TableGet").Transform.Children.Select(static slot => Read(slot, "LabelEmpty LabelLock LabelUnlock LabelWait LabelOpen").Replace(" | ", "").Replace("-", ""))];
    }

    [Fact]
    public void Letters_rewards_and_recorded_battles_say_from_whom_and_how_they_went()
    {
        OpenTab("vip", "BtnShip", static p => p.reward = [new() { title = "Welcome aboard", gem = 50, gold = 300 }, new() { title = "Welcome aboard", gem = 1200 }]);
        // What the harbour master has put up is new to him.
        Assert.True(TessarnFileMgr.Instance.LoadHasEmail());
        Tap("MenuEmail");
        Assert.Equal(Me.noticeIds!.Count, Letters("LabelContent").Count(static text => text.Length > 1));
        Press(Escape);
        var now = GameTime.getTime();
        TessarnFileMgr.Instance.SaveNoticeContents([new() { title = "Regatta", content = "Sail!", url = "https://example.com", urlTitle = "Read more" }, new() { title = "Calm", content = "Rest." }]);
        TessarnFileMgr.Instance.SaveEmail([.. new[] { BaseMsgType.Kick, BaseMsgType.AskClan, BaseMsgType.Leader, BaseMsgType.Clear, BaseMsgType.Gift, BaseMsgType.Gift }.Select((kind, i) =>
        {
            var letter = new LegionNotice { id = $"p{i}", name = $"Captain {i}", clan = "c1", clanName = $"Legion {i}", region = i % 2 == 0 ? "SE" : "US", ts = now - 3600 * i - 1800, msgType = (int)kind, content = $"Ahoy {i}", gem = i == 5 ? 60 : 0 };
            return $$"""{"mailId":"{{i}}","category":"EMAIL","content":{{JSON.Dump(letter)}}}""";
        })]);
        Tap("MenuEmail");
        Assert.Equal(
        [
            "Regatta | Sail! | - | - | - | - | - | Read more", "Calm | Rest. | - | - | - | - | - | -",
            "A letter for you | Ahoy 5 | 5h 30m ago | US | Captain 5 | Legion 5 | 60 | -", "A letter for you | Ahoy 4 | 4h 30m ago | SE | Captain 4 | Legion 4 | - | -",
            "You were kicked out of the legion | Sorry, we decided to let you go. | 3h 30m ago | US |  | Legion 3 | - | -", "You have been promoted | New Commander: You | 2h 30m ago | SE |  | Legion 2 | - | -",
            "Join request rejected | Captain 1 has rejected your join request | 1h 30m ago | US | Captain 1 | Legion 1 | - | -", "You were kicked out of the legion | Sorry, we decided to let you go. | 30m ago | SE | Captain 0 | Legion 0 | - | -",
        ], Letters("LabelTitle LabelContent LabelTime SpriteRegion ItemNC/LabelName ItemNC/LabelClan LabelGift BtnURL/LabelBN"));
        var recorder = new Recorder();
        game.Stage.Platform = recorder;
        Tap("ItemEN(Clone)/BtnURL");
        Assert.Equal(["https://example.com"], recorder.Told);
        Tap("PopEmail(Clone)/SpriteBg/GridMenu/Rewards");
        Assert.Equal(["50 | gem_icon | 300 | gold_icon", "1200 | gem_icon | - | -"], Letters("ItemProduct/LabelNum ItemProduct/SpriteIcon ItemGold/LabelNum ItemGold/SpriteIcon"));
        Press(Escape);

        Tap("MenuRecord");
        Assert.Equal("Your next battles are kept here.", Read("PopBattleRecord(Clone)", "LabelEmpty"));
        Press(Escape);
        foreach (var (winner, isSeen, first, second) in new[] { (1, true, "VICTORY | ", " | STOP THE TRANSPORT"), (2, true, " | ESCORT THE TRANSPORT", "VICTORY | "), (0, true, "DRAW | ", "DRAW | "), (1, false, " | ESCORT THE TRANSPORT", " | STOP THE TRANSPORT") })
        {
            Harbour.Lobby.Do(() => World.Accounts.Open(Me.id)!.replays = [new() { battleId = "b1", winner = winner, timestamp = now - 7200, map = 3, gameMode = 3, team1 = Side("Night Watch", "SE", 0), team2 = Side("Iron Tide", "US", 4) }]);
            TessarnFileMgr.Instance.SaveViewRecord(isSeen ? ["b1"] : []);
            Tap("MenuRecord");
            Assert.Equal($"{ShipDB.GetMapInfo(3)!.name} | Escort Mode | 2h ago | {(isSeen ? "Watched" : "")} | SE | Night Watch | {first} | US | Iron Tide | {second}",
                Read("ItemRecord(Clone)", "LabelMap LabelMode LabelTime LabelView TableRegionA/SpriteRegion TableRegionA/LabelLegion TableRegionA/LabelResult LabelTeamA TableRegionB/SpriteRegion TableRegionB/LabelLegion TableRegionB/LabelResult LabelTeamB"));
            // Each captain with the ship that sailed, at its level and with its enhanced parts.
            Assert.Equal([$"N0 | SE | ANVIL | ship_lv_3 | {Power(0, 3, 1)}", $"N1 | SE | GANNET | ship_lv_4 | {Power(1, 4, 2)}", $"I0 | US | LANTERN | ship_lv_3 | {Power(4, 3, 1)}", $"I1 | US | CURLEW | ship_lv_4 | {Power(5, 4, 2)}"],
                new[] { "A/Player0", "A/Player1", "B/Player0", "B/Player1" }.Select(captain => Read("ItemRecord(Clone)/ItemTeam" + captain, "LabelName SpriteRegion LabelShipName SpriteLv LabelCP")));
            Press(Escape);
        }
        // One that has got lost keeps nobody waiting.
        Tap("MenuRecord");
        Tap("ItemRecord(Clone)/ItemBottom/BtnGet", 2);
        Tap("PopBattleRecord(Clone)/SpriteBg/BtnClose");
        Assert.False(game.Hand.Sees("PopBattleRecord(Clone)"));

        List<string> Letters(string parts) => [.. game.Hand.Find("TableMail").Transform.Children.Select(row => Read(row, parts))];

        static ReplayTeam Side(string legion, string region, int ship) => new()
        {
            name = legion, region = region, players = [.. Enumerable.Range(0, 2).Select(i => new ReplayPlayer { name = $"{legion[0]}{i}", region = region, shipId = ship + i, shipLevel = 3 + i, partsLvl = [1, 0, 0, i] })],
        };
    }

    /// <summary>A ship's power, to which each enhanced part adds a fifth of the way to the next level.</summary>
    static int Power(int ship, int level, int enhanced) =>
        ShipDB.pros[ship].PR is var power && level + 1 < power.Count ? power[level] + enhanced * ((power[level + 1] - power[level] + 4) / 5) : power[level];

    [Fact]
    public void Who_may_not_give_parts_now_learns_why_and_for_how_long()
    {
        const string Full = "Resets in:  | 3h 5m", New = "You can donate in:  | 2h 5m";
        OpenTab("rich", "BtnLegion", static p => p.daily.refreshTs = GameTime.getTime() + 11155);
        Assert.True(game.Await(() => game.Stage.FindAny<N_ChatPanelView>()!.sendBtn.Object.Active));
        game.Play(2);
        Assert.Equal($"{Me.clanName} | SE | {Me.score + 5 * 4200} | 6/6", Read("N_ContainerClan(Clone)", "ClanName ClanIcon ClanScore ClanOnline"));
        var (gift, trade, allowance) = (Root.Object.AllBelow<N_RequestBox>().Find(static box => box is not N_TradeBox)!, Root.Object.AllBelow<N_TradeBox>().Single(), Rules.DonationAllowance(Me.arena));
        var most = GameDB.gameBase.DONATE[Me.arena][1];
        Assert.Equal("Bram | CURLEW | Main guns | ship_CURLEW_1 | 0/6 | PromoteBtn | Donate", Read(gift.Transform, "NameLabel ShipName ShipPartName PartIcon ReceivedLabel DonateBtn LabelDonate"));
        Assert.StartsWith("34", Read(gift.Transform, "OwnLabel"));
        Assert.Equal("Okonkwo | BOREAS | Secondary guns | ship_BOREAS_2 | 0/4 | YellowNBtn_n | Donate (x1) | s_tt_2", Read(trade.Transform, "NameLabel ShipName ShipPartName PartIcon ReceivedLabel DonateBtn LabelDonate Token"));
        foreach (var (box, change, shown, why) in new (N_RequestBox, Action<Player, RequestMsg>, string, string)[]
        {
            (gift, (p, _) => p.daily.donates = allowance, Full, "You have donated all you can today."), (gift, (p, _) => p.daily.donates = allowance - 9, "- | -", "What is left of today's limit is enough for one-star parts only."), (gift, static (p, _) => p.daily.donateTs = GameTime.getTime() + 7555, New, "New members can't donate yet"),
            (gift, static (p, _) => p.dock.ships[5].modules[1] = 0, "- | -", "Not enough parts to donate"), (gift, (_, ask) => ask.receive.donate = most, "- | -", $"Your limit for this request: {most}"), (gift, static (p, ask) => ask.id = p.id, "- | -", "You can't donate parts to yourself"),
            (trade, static (p, _) => p.daily.trades = GameDB.gameBase.TRADE_LIMIT, Full, "You have donated all you can today."), (trade, static (p, _) => p.daily.donateTs = GameTime.getTime() + 7555, New, "New members can't donate yet"), (trade, static (p, _) => p.dock.ships[7].modules[2] = 0, "- | -", "Not enough parts to donate"),
        })
        {
            var ask = (RequestMsg)box.rawData!;
            var (donates, trades, parts, other, given) = (Me.daily.donates, Me.daily.trades, Me.dock.ships[ask.shipId].modules[ask.index], ask.id, ask.receive.donate);
            change(Me, ask);
            game.Play(0.3f);
            Tap(box.donateBtn.Transform, 0.3f);
            Assert.Equal($"GrayNBtn_n | {shown} | {why}", $"{Read(box.Transform, "DonateBtn CountdownDesc CountdownLabel")} | {game.Stage.FindAny<WarnTipModule>()!.labelWarn.PlainText}");
            (Me.daily.donates, Me.daily.trades, Me.daily.donateTs, Me.dock.ships[ask.shipId].modules[ask.index], ask.id, ask.receive.donate) = (donates, trades, 0, parts, other, given);
        }
        (Me.daily.donates, Me.daily.trades) = (13, 4);
        foreach (var (box, used) in new[] { (gift, $"13/{allowance}"), (trade, $"4/{GameDB.gameBase.TRADE_LIMIT}") })
        {
            Tap(box.ownObj.Transform, 0.3f);
            Assert.Equal(used + " | 3h 5m", Read(box.Transform, "DonatedLabel DonatedTs"));
            Tap("InfoBtn", 0.3f);
            Assert.False(box.hintDiag.Object.Active);
            Press(Escape);
        }
        Assert.Equal((0, 0), (Asked("donate"), Asked("trade")));
    }

    [Fact]
    public void Whoever_asks_for_a_part_sees_what_he_has_of_it_and_gets_no_more_than_he_can_use()
    {
        const int Anvil = 0, Gannet = 1, Petrel = 2, Lantern = 4, Curlew = 5;
        OpenTab("rich", "BtnLegion", static p =>
        {
            (p.daily.requestTs, p.dock.ships[Anvil].level, p.dock.ships[Anvil].modules) = (0, 3, [3, 9999, 5, 0]);
            // Some have just been built, others not yet.
            (p.dock.ships[Gannet].level, p.dock.ships[Petrel].level, p.dock.ships[Lantern].level, p.dock.ships[Curlew].level) = (0, 1, 0, 1);
        });
        Assert.True(game.Await(() => game.Stage.FindAny<N_ChatPanelView>()!.sendBtn.Object.Active));
        Tap("RequestBtn");
        var row = Offered("PopSelectRequest(Clone)", 0, 1).Single(static label => label.PlainText == "ANVIL").Transform.Parent!;
        var need = Rules.NextStep(Anvil, 3)!.count;
        Assert.Equal("ANVIL | BB | ship_lv_3", Read(row, "LabelShipName SpriteType SpriteLv"));
        Assert.Equal([$"Armour belt | 3/{need} | - | dot_big", $"Main guns | 9999/{need} | box | -", $"Secondary guns | 5/{need} | - | dot_big", $"Anti-air guns | 0/{need} | - | dot_big"],
            row.Find("GridProp")!.Children.Select(static part => Read(part, "LabelPropName LabelLvInfo Full Plus")));
        Tap(row.Find("GridProp/1/BtnChoose")!, 0.3f);
        Assert.Equal((0, "You have all you need"), (Asked("request"), game.Stage.FindAny<WarnTipModule>()!.labelWarn.PlainText));
        Tap(row.Find("GridProp/2/BtnChoose")!);
        HearAll(game);
        game.Play(2);
        Assert.Equal((1, false), (Asked("request"), game.Hand.Sees("PopSelectRequest(Clone)")));
        Assert.Equal("You | ANVIL | Secondary guns | ship_ANVIL_2", Read(Root.Object.AllBelow<N_RequestBox>()[^1].Transform, "NameLabel ShipName ShipPartName PartIcon"));
        // Once is enough for a while.
        Tap("RequestBtn");
        Assert.Equal((1, false), (Asked("request"), game.Hand.Sees("PopSelectRequest(Clone)")));

        // A trade can be asked for besides, of those kinds of parts for which there are enough tokens.
        var tokens = GameDB.gameBase.REQUEST_TRADE.ConvertAll(static kind => kind.count * kind.expense);
        Both(p => p.extData.trade_tokens = new() { [0] = tokens[0] - 1, [1] = tokens[1], [2] = tokens[2] - 1, [3] = tokens[3] + 1 });
        Assert.Equal((true, false), (Waits("RequestBtn"), Waits("TradeBtn")));
        Assert.Matches(@"^\d+h", Read("RequestBtn", "LabelTs"));
        Tap("TradeBtn");
        Assert.Equal([$"{tokens[0] - 1}/{tokens[0]}", $"{tokens[1]}/{tokens[1]}", $"{tokens[2] - 1}/{tokens[2]}", $"{tokens[3] + 1}/{tokens[3]}", $"0/{tokens[4]}"],
            game.Hand.Find("PopSelectTradeReq(Clone)/SpriteBg/Layout").Transform.Children.Select(static kind => Read(kind, "LabelValue")));
        var offered = Offered("PopSelectTradeReq(Clone)", 1, 3);
        Tap(offered[0].Transform.Parent!.Find("GridProp/2/BtnChoose")!);
        HearAll(game);
        game.Play(2);
        Assert.Equal((1, offered[0].PlainText), (Asked("tradeRequest"), Read(Root.Object.AllBelow<N_TradeBox>()[^1].Transform, "ShipName")));
        Tap("TradeBtn");
        Assert.Equal((false, true), (game.Hand.Sees("PopSelectTradeReq(Clone)"), Waits("TradeBtn")));
        // A gift can be asked for again after seven hours, a trade after a day.
        foreach (var (hours, waits) in new[] { (6, (true, true)), (2, (false, true)), (17, (false, false)) })
        {
            Later(hours * 3600);
            Assert.Equal(waits, (Waits("RequestBtn"), Waits("TradeBtn")));
        }

        bool Waits(string key) => game.Hand.Find(key).Get<Sprite>()!.SpriteName == "GrayNBtn_n";

        // Each ship that he has of these kinds.
        List<Label> Offered(string window, params int[] qualities)
        {
            var names = game.Hand.Find(window).AllBelow<Label>().FindAll(static label => label.Object.Name == "LabelShipName");
            Assert.Equal(Me.dock.ships.Zip(ShipDB.pros).Where(ship => qualities.Contains(ship.Second.quality) && ship.First.level > 0).Select(static ship => ship.Second.name.ToUpperInvariant()).Order(), names.Select(static label => label.PlainText).Order());
            return names;
        }
    }

    [Fact]
    public void Parts_that_came_while_the_player_was_away_are_told_with_their_givers_and_their_price()
    {
        OpenTab("vip", "BtnShip", static p =>
        {
            p.dock.ships[5].modules[1] = 20;
            // The part that came last is told, without what came of others.
            foreach (var add in new Action<DonateNotice>[] { p.AddDonateNotices, p.AddTradeNotices })
                foreach (var (from, ship, part, count) in new[] { ("Ines K", 5, 0, 4), ("Bram", 4, 1, 8), ("Ines K", 5, 1, 3), ("Okonkwo", 5, 1, 2), ("Ines K", 5, 1, 1), ("Ines K", 5, 1, 1) })
                    add(new() { from = from, fromName = from, shipId = ship, moduleIdx = part, realCount = count });
        });
        foreach (var (window, price) in new[] { ("PopReceive", "- | -"), ("PopReceiveTrade", $"s_tt_1 | -{7 * GameDB.gameBase.REQUEST_TRADE[1].expense}") })
        {
            Root.Create(window)!.Get<BasePanel>()!.Show(Root);
            game.Play(3);
            Assert.Equal($"CURLEW | Main guns | ship_CURLEW_1 | x7 | 20/{Rules.NextStep(5, Me.dock.ships[5].level)!.count} | {price}", Read(window + "(Clone)", "LabelShipName LabelPropName SpriteProp ItemProp/LabelNum LabelLvInfo ItemTrade/SpriteIcon ItemTrade/LabelNum"));
            Assert.Equal(["5x | Ines K", "2x | Okonkwo"], game.Hand.Find("GridReceive").Transform.Children.Select(static row => Read(row, "LabelNum LabelName")));
            Press(Escape);
        }
    }

    [Fact]
    public void The_legion_s_news_say_who_did_what_to_whom_and_a_press_leads_to_him()
    {
        OpenTab("rich", "BtnLegion");
        Assert.True(game.Await(() => game.Stage.FindAny<N_ChatPanelView>()!.sendBtn.Object.Active));
        var (bram, tide) = (World.Accounts.All.First(static a => a.player.name == "Bram").Id, Own.challenges.Single());
        SysMsg About(string name) => new() { msg = new() { id = bram, name = name } };
        AskLegionMsg Wish(AskChallengeStatus status) => new() { status = (int)status, msgIdx = -1, msg = new() { id = bram, name = "Bram" } };
        AskLegionMsg Duel(AskChallengeStatus status, bool isOurs) => new()
        {
            status = (int)status, msgIdx = -1, msg = isOurs ? new() { sourceId = Me.clan, sourceName = Me.clanName, targetId = tide, targetName = "Iron Tide" } : new() { sourceId = tide, sourceName = "Iron Tide", targetId = Me.clan, targetName = Me.clanName },
        };
        var told = new (BaseMsgType Kind, BaseMsg Line, string Text)[]
        {
            (BaseMsgType.Join, new SysMsg(), "good: Ines K joined the legion"), (BaseMsgType.Leave, new SysMsg(), "bad: Ines K quit the legion"), (BaseMsgType.Kick, About("Bram"), "bad: Bram was kicked out of the legion by Ines K"),
            (BaseMsgType.Promote, About("Bram"), "good: Bram was promoted by Ines K"), (BaseMsgType.Demote, About("Bram"), "bad: Bram was demoted by Ines K"), (BaseMsgType.Leader, new SysMsg(), "good: New Commander: Ines K"), (BaseMsgType.Clear, new SysMsg(), "bad: Ines K was kicked out of the legion"),
            (BaseMsgType.AskClan, Wish(AskChallengeStatus.rejectBlacklist), "bad: Bram asks to join. Rejected and blocked by Ines K."), (BaseMsgType.AskClan, Wish(AskChallengeStatus.overtime), "bad: Bram asks to join. Bram has joined another legion."),
            (BaseMsgType.AskChallenge, Duel(AskChallengeStatus.create, true), "good: Ines K challenged Iron Tide"), (BaseMsgType.AskChallenge, Duel(AskChallengeStatus.accept, true), "good: Iron Tide answered: Accept"), (BaseMsgType.AskChallenge, Duel(AskChallengeStatus.reject, true), "bad: Iron Tide answered: Reject"),
            (BaseMsgType.AskChallenge, Duel(AskChallengeStatus.accept, false), "good: Iron Tide challenges your legion. Accepted by Ines K."), (BaseMsgType.AskChallenge, Duel(AskChallengeStatus.reject, false), "bad: Iron Tide challenges your legion. Rejected by Ines K."), (BaseMsgType.AskChallenge, Duel(AskChallengeStatus.rejectBlacklist, false), "bad: Iron Tide challenges your legion. Rejected and blocked by Ines K."),
        };
        Harbour.Lobby.Do(() =>
        {
            var ines = World.Accounts.All.First(static a => a.player.name == "Ines K").player;
            foreach (var (kind, line, _) in told) Chat.Add(World, World.Clans.Open(Own), kind, ines, line);
        });
        HearAll(game);
        game.Play(6);
        var boxes = Root.Object.AllBelow<N_BaseBox>().FindAll(static box => box is N_SysBox or N_AskConfirm)[^told.Length..];
        Assert.Equal(told.Select(static one => one.Text), boxes.Select(static box => $"{(Read(box.Transform, "Box") == "SysMsgGood" ? "good" : "bad")}: {Read(box.Transform, "MsgLabel")}"));
        Leads(boxes[3].box, "Bram");
        // Whoever asked whom, the news of a duel lead to the other legion.
        foreach (var duel in new[] { boxes[^6], boxes[^1] })
        {
            Tap(duel.box.Transform);
            Assert.Equal("Iron Tide", Read("ClanWindow(Clone)", "NameLabel"));
            Press(Escape);
        }

        Harbour.Lobby.Do(() =>
        {
            foreach (var (name, job) in new[] { ("Ines K", ClanRank.ViceCommander), ("Bram", ClanRank.Regular), ("Okonkwo", ClanRank.Veteran), (Me.name, ClanRank.Commander) })
            {
                var mate = World.Accounts.All.First(a => a.player.name == name && a.player.clan == Me.clan).player;
                mate.job = job;
                Chat.Say(World, World.Clans.Open(Own), mate, $"Ahoy from {name}!");
            }
        });
        HearAll(game);
        game.Play(2);
        Assert.Equal(["Ines K | Vice Commander | Ahoy from Ines K!", "Bram | Regular | Ahoy from Bram!", "Okonkwo | Veteran | Ahoy from Okonkwo!", $"You | Commander | Ahoy from {Me.name}!"], Rows<N_ChatBox>("NameLabel IdentityLabel MsgLabel")[^4..]);
        Leads(Root.Object.AllBelow<N_ChatBox>()[^3].nameLabel, "Bram");

        void Leads(Component line, string name)
        {
            Tap(line.Transform);
            Assert.Equal(name, Read("PlayerWindow(Clone)", "NameLabel"));
            Press(Escape);
        }
    }

    [Theory, InlineData(true), InlineData(false)]
    public void Of_two_legions_the_own_one_stands_on_the_left_with_its_captains_and_its_own_end(bool hasAsked)
    {
        OpenTab("rich", "BtnLegion");
        Tap("ClanBtns/ChallengeBtn");
        ChallengeInfo duel = hasAsked ? new() { sourceId = Me.clan, sourceName = "Night Watch", sourceRegion = "SE", targetId = "c1", targetName = "Iron Tide", targetRegion = "US" }
            : new() { sourceId = "c1", sourceName = "Iron Tide", sourceRegion = "US", targetId = Me.clan, targetName = "Night Watch", targetRegion = "SE" };
        foreach (var (winner, captains, end) in new[] { (-1, 5, "- | - | Battle in progress"), (hasAsked ? 1 : 2, 5, "VICTORY |  | -"), (hasAsked ? 2 : 1, 3, " | DEFEAT | -"), (0, 4, " | DRAW | -") })
        {
            game.Stage.FindAny<ChallengeModule>()!.ShowRooms([new()
            {
                roomId = "r1", challengeStatus = (int)(winner < 0 ? ChallengeStatus.battle : ChallengeStatus.over), winner = winner, challengeInfo = duel,
                players = [.. Enumerable.Range(0, 10).Select(seat => new RoomPlayer { id = $"p{seat}", name = $"{(seat < 5 == hasAsked ? "Watch" : "Tide")} {seat % 5}", region = "FR", status = (int)(seat % 5 < captains ? RoomPlayerStatus.hasPlayer : RoomPlayerStatus.noPlayer) })],
            }]);
            game.Play(0.5f);
            Assert.Equal($"SE | Night Watch | US | Iron Tide | {end}", Read("ItemChallengeOver(Clone)", "TeamAlly/SpriteFlag TeamAlly/LabelTeamName TeamEnemy/SpriteFlag TeamEnemy/LabelTeamName LabelWin LabelDefeat LabelBattle"));
            foreach (var (side, name) in new[] { ("GridAlly", "Watch"), ("GridEnemy", "Tide") })
                Assert.Equal(Enumerable.Range(0, 5).Select(seat => seat < captains ? $"{name} {seat}" : "-"), game.Hand.Find("ItemChallengeOver(Clone)/SpriteBg/" + side).Transform.Children.Select(static seat => Read(seat, "LabelPlayerName")));
        }
    }

    [Fact]
    public void A_room_shows_in_the_list_and_from_within_who_sits_where_and_what_happens()
    {
        OpenTab("rich", "BtnGlory");
        Tap("ItemRankUp(Clone)/BtnConfirm");
        Account Of(string name) => World.Accounts.All.First(account => account.player.name == name);
        Room room = null!;
        Harbour.Lobby.Do(() =>
        {
            var wren = World.Accounts.Add(Newcomer.New(World, "US"));
            wren.player.name = "Wren";
            room = Tessarn.Harbour.Lobby.Rooms.New(World, wren.Id, "0042");
            foreach (var (captain, place) in new[] { (wren, 6), (Of("Ines K"), 2), (Of("Okonkwo"), 3) }) Tessarn.Harbour.Lobby.Rooms.Sit(World, room, captain, place);
            (room.places[9].status, room.ts) = ((int)RoomPlayerStatus.closeJoin, World.Now + 779);
        });
        Tap("GridTitle/Rooms", 2);
        var row = Root.Object.AllBelow<RoomRow>().Single();
        Assert.Equal("US | Wren |  | 3/9 | icon_lock", Read(row.Transform, "SpriteRegion LabelName LabelClan LabelNum SpriteLock"));
        // A sailor for each place: free, on the left or the right side, or none where it is shut.
        Assert.Equal("..LL..R..-", string.Concat(row.gridSailor.Children.Select(static sailor => !sailor.Object.Active ? '-' : sailor.Object.Get<Sprite>()!.Color is var color && color == SideColors.Own ? 'L' : color == SideColors.Enemy ? 'R' : '.')));

        Tap("ItemRoom(Clone)/BtnJoin");
        foreach (var digit in "0042") Tap("PopPassword(Clone)/SpriteBg/GridNum/" + digit, 0.1f);
        Tap("PopPassword(Clone)/SpriteBg/BtnJoin", 2);
        const string Free = "team_logo_open | - | - | - | -";
        Assert.Equal([$"- | {Me.region} | {Me.name} | {Me.clanName} | -", Free, $"- | FR | Ines K | {Me.clanName} | -", $"- | NG | Okonkwo | {Me.clanName} | -", Free, Free, "- | US | Wren |  | icon_host", Free, Free, "team_logo_close | - | - | - | -"],
            Rows<RoomSeat>("SpriteStatus SpriteRegion LabelName LabelClan SpriteHost"));
        Assert.StartsWith("12m ", Text("ItemInRoom/Top/LabelCountdown"));
        Harbour.Lobby.Do(() =>
        {
            foreach (var (action, place, line) in new[] { (RoomAction.join, 1, ""), (RoomAction.leave, 1, ""), (RoomAction.kick, 7, ""), (RoomAction.chat, 2, "Port!"), (RoomAction.chat, 7, "Starboard!") }) World.Rooms.Open(room.id)!.Note(action, "p0", "Quill", place, line);
            World.Push(Me.id, PushEvents.ROOM_REFRESH);
        });
        HearAll(game);
        game.Play(2);
        var lines = game.Stage.FindAny<RoomModule>()!.wrapNotice.boxes.ConvertAll(static line => (string)line.baseMsg);
        Assert.Equal(["Quill joined", "Quill left", "Quill was kicked", "Quill : Port!", "Quill : Starboard!"], lines[^5..].Select(Markup.Strip));
        Assert.Equal((true, true), (lines[^2].Contains(Markup.Open(SideColors.Own)), lines[^1].Contains(Markup.Open(SideColors.Enemy))));
    }

    [Fact]
    public void The_bars_count_each_purse_for_itself_and_lead_to_what_they_show()
    {
        OpenTab("rich", "BtnShip", static p => (p.name, p.gold, p.gem, p.dust, p.score, p.arena, p.controlTips) = ("Maximilian Wrenn", 1234, 56, 789, GameDB.gameBase.ARENA.ARENA_LEVEL[6] + 50, 7, true));
        Assert.Equal("HOME", Text("BtnBattle/LabelName"));
        string[] tabs = ["BtnShop", "BtnLegion", "BtnGlory", "BtnShip"];
        Assert.Equal(("SHOP LEGION HALL SHIP", "BtnShip"), (string.Join(' ', tabs.Select(tab => Text(tab + "/LabelName"))), Assert.Single(tabs, tab => game.Hand.Find(tab).Get<Sprite>()!.SpriteName.EndsWith("_p", StringComparison.Ordinal))));
        TessarnFileMgr.Instance.SaveHasGuideRudder(false);
        Press(NewLobby);
        game.Play(2);
        Assert.Equal("BATTLE", Text("BtnBattle/LabelName"));
        var trophies = GameDB.gameBase.ARENA.ARENA_LEVEL;
        // A long name moves the league aside.
        var (captain, league) = (game.Hand.Find("MenuPlayerInfo").Transform, game.Hand.Find("MenuArena").Transform);
        Assert.InRange(captain.Child<Label>("LabelName") is var name ? captain.LocalPosition.X + name.Transform.LocalPosition.X - name.Width / 2 + name.WidthOf(name.Text) : 0, 300, league.LocalPosition.X + league.Child<Transform>("ArenaIcon").LocalPosition.X);
        Assert.Equal($"{Me.name} | {Me.region} | top_arena_7 | {Me.score} | {50f / (trophies[7] - trophies[6]):0.##} | 1.23K | 56 | 789",
            Read("TopInfo", "MenuPlayerInfo/LabelName MenuPlayerInfo/SpriteRegion ArenaIcon MenuArena/LabelNum ProgressArena MenuGold/LabelNum MenuGem/LabelNum MenuDebirs/LabelNum"));
        foreach (var (menu, screen) in new[]
        {
            ("MenuPlayerInfo", "PlayerWindow(Clone)/SpriteBg/Shown/NameLabel"), ("MenuArena", "PopLeagueReward(Clone)"), ("MenuRecord", "PopBattleRecord(Clone)"), ("MenuEmail", "PopEmail(Clone)"), ("MenuSet", "PopSet(Clone)"), ("MenuDebirs", "ItemCrewArchives(Clone)"), ("MenuGold", "MenuShopGold(Clone)"),
        })
        {
            Tap(menu);
            Assert.True(game.Hand.Sees(screen), menu);
            // Until one has looked at it, a mark leads to how ships are steered.
            if (menu == "MenuSet")
                foreach (var hasMark in new[] { true, false })
                {
                    Assert.Equal((hasMark, hasMark), (game.Hand.Sees("MenuSet/SpriteMark"), game.Hand.Sees("MenuRudder/SpriteMark")));
                    Press("MenuRudder");
                }
            if (menu is not ("MenuDebirs" or "MenuGold")) Press(Escape);
        }
        // One for each that can be done there: to ask for a gift, to ask for a trade, to read what is new, to look at a new rival.
        var now = GameTime.getTime();
        foreach (var (request, trade, hasLines, hasRival, mark) in new[] { (now, now, false, false, 0), (0, now, false, false, 1), (now, 0, true, false, 2), (0, 0, true, true, 4) })
        {
            (Me.daily.requestTs, Me.daily.tradeRequestTs, News.Bars.hasNewMsg, News.Challenge.challengeListRefresh) = (request, trade, hasLines, hasRival);
            game.Play(1.2f);
            Assert.Equal(mark, Mark("BtnLegion"));
        }
        Me.clan = "";
        game.Play(1.2f);
        Assert.Equal(0, Mark("BtnLegion"));
    }

    [Fact]
    public void What_is_not_open_yet_says_what_opens_it()
    {
        game = StartInLobby("--account", "training1");
        game.Play(2);
        Assert.Equal("0.33 | 1 / 3", Read("ProgressGuide(Clone)", "Progress LabelInfo"));
        Assert.DoesNotContain(new[] { "ItemPass", "ItemCrown", "ItemAch", "ItemSign", "ItemVIP", "MenuRecord", "MenuEmail" }, game.Hand.Sees);
        foreach (var (tab, name, place) in new[] { ("BtnShop", "SHOP", 0), ("BtnLegion", "LEGION", 1), ("BtnGlory", "HALL", 2) })
        {
            Assert.Equal((tab, 0), (tab, Mark(tab)));
            Tap(tab);
            Assert.Equal($"lock_bottom | {name} | Unlocks at | {ShipOutsideDB.shipOutside!.unlockMenu[place]}", $"{Read(tab, "SpriteIcon")} | {Read("PanelLock(Clone)", "LabelName LabelDesc LabelNum")}");
        }
        // What he wanted there is forgotten by the time that it opens.
        Tap("MenuGold");
        Assert.True(game.Hand.Sees("PanelLock(Clone)"));
        Both(static p => (p.statistic.score, p.arena) = (Rules.CrewTrophies - 1, 5));
        Tap("BtnBattle");
        Tap("BtnShop");
        Assert.Equal(0, game.Stage.FindAny<ShopPanel>()!.scrollItem.Position);
        Tap("BtnBattle");
        Tap("BtnGlory");
        Tap("GridTitle/Rooms");
        Assert.Equal($"Custom room | Unlocks at | {Rules.CrewTrophies}", Read("PanelLock(Clone)", "LabelName LabelDesc LabelNum"));
        Tap("BtnShip");
        Tap("ContainerShip(Clone)/Left/ItemLeft/GridTitle/Crew");
        Assert.Equal("CREW | Unlocks with the first crystals from your quests | -", Read("PanelLock(Clone)", "LabelName LabelDesc LabelNum"));
        // Or with as many trophies as the rooms.
        foreach (var (crystals, trophies) in new[] { (1, 0), (0, Rules.CrewTrophies) })
        {
            Both(p => (p.dust, p.statistic.score) = (crystals, trophies));
            Tap("ContainerShip(Clone)/Left/ItemLeft/GridTitle/Ship");
            Tap("ContainerShip(Clone)/Left/ItemLeft/GridTitle/Crew");
            Assert.True(game.Hand.Sees("CrewModule(Clone)"));
        }
        Tap("BtnGlory");
        Tap("GridTitle/Rooms");
        Assert.True(game.Hand.Sees("RoomModule(Clone)"));
    }

    [Fact]
    public void A_letter_from_a_captain_s_card_goes_to_that_captain()
    {
        OpenTab("rich", "BtnLegion");
        Account ines = null!;
        Harbour.Lobby.Do(() => (ines = World.Accounts.Open(World.Accounts.All.First(static a => a.player.name == "Ines K"))!).isComputer = false);
        Tap("InfoBtn");
        Tap(Root.Object.AllBelow<MemberBox>().Find(static box => box.nameLabel.Text == "Ines K")!.box.Transform);
        // Whoever thinks better of it is back at the card.
        Tap("PlayerWindow(Clone)/SpriteBg/Shown/Keys/EmailBtn");
        Tap("PopGiveGifts(Clone)/SpriteBg/BtnClose");
        Assert.Equal((0, "Ines K"), (Asked("sendMail"), Read("PlayerWindow(Clone)", "NameLabel")));
        Tap("PlayerWindow(Clone)/SpriteBg/Shown/Keys/EmailBtn");
        Assert.Equal($"Ines K | 1,000,000 | {GameDB.gameBase.MAIL_FEE}", Read("PopGiveGifts(Clone)", "LabelReceiver LabelOwn LabelCost"));
        Tap("PopGiveGifts(Clone)/SpriteBg/Field");
        game.Hand.Type("Ahoy!");
        Tap("PopGiveGifts(Clone)/SpriteBg/BtnSend");
        var letter = JSON.toClass<LegionNotice>(ines.mails.Single().content);
        Assert.Equal((Me.name, Me.clanName, "Ahoy!", 1_000_000 - GameDB.gameBase.MAIL_FEE), (letter.name, letter.clanName, letter.content, Me.gem));
        Assert.Equal(("Ines K", Me.gem), (Read("PlayerWindow(Clone)", "NameLabel"), Root.topInfo!.gemRecord));
        Both(static p => p.extData.vip = null);
        Tap("PlayerWindow(Clone)/SpriteBg/Shown/Keys/EmailBtn", 0.3f);
        Assert.Equal((null, "Only VIP captains send letters."), (Find("PopGiveGifts(Clone)"), game.Stage.FindAny<WarnTipModule>()?.labelWarn.PlainText));
        // Nobody writes to himself.
        ClanWindowMag.inst!.OpenWindow(ClanWindowType.Player, Me.id);
        game.Play(1);
        Assert.Equal($"{Me.name} | -", Read("PlayerWindow(Clone)", "NameLabel EmailBtn"));
    }

    [Fact]
    public void A_team_shows_who_sits_in_it_which_leagues_it_takes_and_how_it_came_back()
    {
        OpenTab("rich", "BtnLegion", static p => (p.arena, p.score) = (7, 600));
        Assert.True(game.Await(() => Root.Object.AllBelow<N_TeamBattleBox>().Count > 0 && game.Stage.FindAny<N_ChatPanelView>()!.sendBtn.Object.Active));
        game.Play(2);
        var team = Root.Object.AllBelow<N_TeamBattleBox>().Single();
        Assert.Equal(["Ines K | FR | -", "Okonkwo | NG | -", "- | - | seat_empty", "- | - | seat_empty", "- | - | seat_empty"], team.slots.Select(static slot => Read(slot.Transform, "NameLabel FlagIcon EmptyIcon")));
        Assert.Equal("top_arena_15 | Local | Free places are filled when you start.", Read(team.Transform, "SpriteTeamArena LocalLabel FreeHint"));
        // The key says at once that this one is beyond his league.
        Assert.True(team.joinBtn.Object.Get<Sprite>()!.Grey);
        Assert.StartsWith("9m ", Read(team.Transform, "TimeRemainLabel"));
        Tap(team.switchBtn.Transform, 0.3f);
        Assert.Equal(TextTool.Instance.Text("GLOBAL_MATCH_TIPS_1"), game.Stage.FindAny<WarnTipModule>()!.labelWarn.PlainText);
        // Another one takes on the whole world.
        Harbour.Lobby.Do(() =>
        {
            var bram = World.Accounts.All.First(static account => account.player.name == "Bram").Id;
            Teams.Post(World, World.Clans.Open(Own), new() { id = bram + "|1|", leader = bram, matchRegion = GameConfig.MATCH_GLOBAL, seats = [new() { account = bram, shipId = 2 }] }, TeamBattleStatus.CREATE);
        });
        HearAll(game);
        game.Play(2);
        Assert.Equal("Global", Read(Root.Object.AllBelow<N_TeamBattleBox>()[^1].Transform, "LocalLabel"));
        Tap(team.slots[1].Transform);
        Assert.Equal("Okonkwo", Read("PlayerWindow(Clone)", "NameLabel"));
        Press(Escape);
        // Up to two leagues away from the leader's, and all from Platinum on.
        var leader = ((TeamBattleMsg)team.rawData!).teamData!.Values.Single(static captain => captain.name == "Ines K");
        foreach (var (hers, own, canJoin) in new[] { (7, 4, false), (7, 5, true), (7, 9, true), (7, 10, false), (15, 9, false), (15, 10, true), (15, 21, true) })
        {
            (leader.arena, Me.arena) = (hers, own);
            Assert.Equal((hers, own, canJoin), (hers, own, team.CheckCanJoinByArenaGap()));
        }
        // Nobody sits in two.
        foreach (var other in new[] { "somebody|1|", "" })
        {
            Me.teamId = other;
            game.Play(0.3f);
            Assert.Equal(other == "", team.joinBtn.Object.Get<BoxCollider>()!.Enabled);
        }
        Me.arena = 7;
        Tap(team.joinBtn.Transform, 0.3f);
        Assert.EndsWith("Diamond League I,Diamond League II,Diamond League III,Master League I,Master League II", game.Stage.FindAny<WarnTipModule>()!.labelWarn.PlainText);

        foreach (var (result, shown) in new[] { (0, "DEFEAT | - | Ines K | FR | Okonkwo | Bram"), (1, "VICTORY | total_mvp_logo | Bram | NL | Ines K | Okonkwo"), (2, "DRAW | - | Ines K | FR | Okonkwo | Bram") })
        {
            Harbour.Lobby.Do(() => Chat.Add(World, World.Clans.Open(Own), BaseMsgType.BattleResult, Me, new BattleResultMsg
            {
                msg = new() { result = result, players = [Sailed("Okonkwo", 5), Sailed("Bram", 3, result == 1), Sailed("Ines K", 9)] },
            }));
            HearAll(game);
            game.Play(2);
            Assert.Equal(shown, Read(Root.Object.AllBelow<N_Battleresbox>()[^1].Transform, "ResLabel MvpSprite Slot0/NameLabel Slot0/FlagIcon Slot1/NameLabel Slot2/NameLabel"));
        }
        foreach (var slot in Root.Object.AllBelow<N_Battleresbox>()[^1].slots.Take(3))
        {
            Tap(slot.Transform);
            Assert.Equal(slot.nameLabel.Text, Read("PlayerWindow(Clone)", "NameLabel"));
            Press(Escape);
        }
        foreach (var (status, shown) in new[] { (ChallengeBoxStatus.create, "Waiting for captains | - | -"), (ChallengeBoxStatus.battle, "- | Battle in progress | -"), (ChallengeBoxStatus.over, "- | - | VICTORY") })
        {
            Harbour.Lobby.Do(() => Chat.Add(World, World.Clans.Open(Own), BaseMsgType.Challenge, Me, new AskLegionMsg
            {
                status = (int)status, roomId = $"{status}", ttl = GameTime.getTime() + 900, winner = 1, msg = new() { sourceId = Me.clan, sourceName = "Night Watch", sourceRegion = "SE", targetId = "c1", targetName = "Iron Tide", targetRegion = "US" },
            }));
            HearAll(game);
            game.Play(2);
            Assert.Equal(shown, Read(Root.Object.AllBelow<N_ChallengeBox>()[^1].Transform, "LabelReady LabelBattle LabelWin"));
        }
        // Nobody is waited for in vain.
        Later(900);
        Assert.DoesNotContain("Waiting for captains", Root.Object.AllBelow<N_ChallengeBox>().Select(static box => Read(box.Transform, "LabelReady")));
        Tap(Root.Object.AllBelow<N_ChallengeBox>()[^1].btnChallenge.Transform);
        Assert.NotNull(game.Stage.FindAny<ChallengeModule>());

        BattleResPlayer Sailed(string name, float score, bool isBest = false)
        {
            var captain = World.Accounts.All.First(account => account.player.name == name).player;
            return new() { user_id = captain.id, name = name, region = captain.region, mvp = isBest, mvp_score = score };
        }
    }
}
