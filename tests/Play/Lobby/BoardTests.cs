/*
 * Checks the boards of the hall against a small set of captains and two legions whose scores, wins
 * and names are fixed in OpenBoards. Each test calls it first, since the expected ranks, totals
 * and remaining times rest on those figures and on its clock. The tests then go from the own
 * league to the legion's league and to the lists of all, comparing rows as tables. StandsOut,
 * Leads and DivisionsBeginAt hold the checks that several boards share.
 */
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.League;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>What the hall's boards say, among a few captains whose figures all differ.</summary>
public sealed class BoardTests : LobbyTest
{
    const string Other = "Iron Tide";
    /// <summary>
    /// Each league has three divisions, so level 1 to 21 belongs to entry (level - 1) / 3.
    /// </summary>
    static readonly string[] leagues =
        ["Bronze League", "Silver League", "Gold League", "Platinum League", "Diamond League", "Master League", "Grand Master League"];

    /// <summary>
    /// The lower border of a level is the entry one below its number: level 21 begins at
    /// Trophies[20].
    /// </summary>
    static List<int> Trophies => GameDB.gameBase.ARENA.ARENA_LEVEL;
    /// <summary>
    /// The own legion's six members: Me, Ines K with 4321, Okonkwo with 4300, and three with 4200.
    /// A change to one of these scores in OpenBoards has to be made here too.
    /// </summary>
    int Total => Me.score + 4321 + 4300 + 3 * 4200;
    /// <summary>
    /// Halloran's 5000 and four members with 4200, which makes the five members shown for the other
    /// legion.
    /// </summary>
    static int Rivals => 5000 + 4 * 4200;

    /// <summary>Noon of a Wednesday in May, and half an hour.</summary>
    void OpenBoards()
    {
        BeginInMay();
        // From 12:30 on Wednesday to the midnight that begins Monday is 4 days and 11.5 hours,
        // shown as 4d 11h. Half an hour to spare keeps the seconds a test plays from changing the
        // hour.
        Harbour.World.ClockOffset += 1800;
        OpenTab("rich", "BtnGlory");
        Both(static p => (p.name, p.region) = ("Marlow", "NO"));
        // Ines K has the higher arena but the lower score, so Halloran standing above her shows
        // that the score decides the order.
        Change("Ines K", static (p, _) => (p.score, p.arena) = (4321, 13));
        Change("Halloran", static (p, _) => (p.score, p.arena) = (5000, 12));
        Change("Okonkwo", static (p, _) => (p.name, p.clanName, p.score) = ("Fuckshit", "Fuckshit", 4300));
        // Wins are set on the server's own records. The four numbers differ, so a row that took
        // another's wins would be noticed.
        Harbour.Change(() =>
        {
            (World.Accounts.Open(Me.id)!.league.wins, World.Accounts.Open(AccountOf("Halloran"))!.league.wins) = (31, 7);
            (World.Clans.Open(OwnClan).league.wins, World.Clans.Open(OwnClan.challenges[0])!.league.wins) = (55, 44);
        });
    }

    [Fact]
    public void A_league_s_board_says_what_its_season_is_worth_and_who_stands_where()
    {
        OpenBoards();
        // Rewards are indexed by the level itself, 21 here, while the borders are indexed one
        // lower.
        var prize = GameDB.gameBase.LEAGUE_REWARD["gem"][21];
        Shows("ItemRankUp(Clone)", $"""
            LabelTitle Welcome to your league! | LabelLeague Grand Master League III | Prize/LabelNum {prize} | Prize/SpriteIcon s_gem_0
            """);
        Tap("ItemRankUp(Clone)/BtnConfirm");
        Shows("ItemBoard(Clone)", $"""
            LabelLeague Grand Master League III | LabelRange {Trophies[20]}+ | LabelTime 4d 11h
            Prize/SpriteIcon s_gem_0 | Prize/LabelNum {prize} | Badge art/Chests#top_arena_21
            """);
        Rows<BoardRow>().Take(3).Shows($"""
            SpriteMedal | LabelRank | SpriteRegion | LabelName | LabelClan      | LabelWins | SpriteArena | LabelScore
            MemFirst    | 1         | NO           | Marlow    | {OwnClan.name} | 31        | -           | {Me.score}
            MemSecond   | 2         | US           | Halloran  | {Other}        | 7         | -           | 5000
            MemThird    | 3         | FR           | Ines K    | {OwnClan.name} | 0         | -           | 4321
            """);
        // Lowering timeDif by 3600 brings the season's end an hour nearer, and the label needs a
        // moment of play to follow. It is put back afterwards so that the rest runs on the usual
        // clock.
        GameTime.timeDif -= 3600;
        game.Play(1.2f);
        Assert.Equal("4d 10h", Read("ItemBoard(Clone)", "LabelTime"));
        GameTime.timeDif += 3600;
        StandsOut("Marlow");
        // With 4300 Okonkwo comes fourth. His name and his clan's both turn into asterisks, one
        // for each of the eight letters.
        Rows<BoardRow>()[3].Shows("LabelName ******** | LabelClan ********");
        Leads(1, "PlayerWindow(Clone)", "Halloran");
        DivisionsBeginAt(static division => Trophies[division * 3]);
    }

    [Fact]
    public void A_legion_s_league_takes_ten_times_as_much_and_pays_in_gold()
    {
        OpenBoards();
        Tap("ItemRankUp(Clone)/BtnConfirm");
        Tap("GridTitle/Legion");
        // Counts the borders that a tenth of the total has reached. If nine are reached, the level
        // is 9, and its range runs from ten times Trophies[8] to ten times Trophies[9].
        var level = Trophies.Count(least => least <= Total / 10);
        var (league, prize) = (NameOf(level), GameDB.gameBase.CLAN_LEAGUE_REWARD["gold"][level]);
        Shows("ItemRankUp(Clone)", $"LabelLeague {league} | Prize/LabelNum {prize} | Prize/SpriteIcon s_gold_0");
        Tap("ItemRankUp(Clone)/BtnConfirm");
        Shows("ItemBoard(Clone)", $"""
            LabelLeague {league} | LabelRange {10 * Trophies[level - 1]}~{10 * Trophies[level]} | LabelTime 23d 11h
            Prize/SpriteIcon s_gold_0 | Prize/LabelNum {prize} | Badge art/Chests#top_arena_{level}
            """);
        Rows<BoardRow>().Shows($"""
            SpriteMedal | LabelRank | SpriteRegion | LabelName      | LabelClan     | LabelWins | SpriteArena | LabelScore
            MemFirst    | 1         | SE           | {OwnClan.name} | Members 6/100 | 55        | -           | {Total}
            MemSecond   | 2         | US           | {Other}        | Members 5/100 | 44        | -           | {Rivals}
            """);
        StandsOut(OwnClan.name);
        Leads(1, "ClanWindow(Clone)", Other);
        // The lowest division is expected to begin at 0, whatever the first border is.
        DivisionsBeginAt(static division => division == 0 ? 0 : 10 * Trophies[division * 3]);

        // Level 9 gives entry 2 and three strokes, Gold League III; level 4 gives entry 1 and one
        // stroke, Silver League I.
        static string NameOf(int level) => $"{leagues[(level - 1) / 3]} {new string('I', (level - 1) % 3 + 1)}";
    }

    [Fact]
    public void The_lists_of_all_players_and_legions_show_the_own_place_besides()
    {
        const string Columns = "SpriteMedal | LabelRank | SpriteRegion | LabelName | LabelClan | LabelWins | SpriteArena | LabelScore";
        OpenBoards();
        Tap("GridTitle/Players");
        Tap("BtnGL");
        Shows("SelfRank", $"""
            LabelRank 1 | SpriteRegion NO | LabelName Marlow | LabelClan {OwnClan.name} | SpriteArena top_arena_21 | LabelScore {Me.score}
            """);
        Rows<BoardRow>().Skip(1).Take(1).Shows(Columns, [$"MemSecond | 2 | US | Halloran | {Other} | - | top_arena_12 | 5000"]);
        // Without a legion, the row must show an empty clan and not the former name.
        Change("Halloran", static (p, _) => (p.clan, p.clanName) = ("", ""));
        // One tap for each character: away from this list and back to it, so that it shows
        // Halloran as he is now.
        foreach (var _ in "12") Tap("BtnGL");
        Rows<BoardRow>().Skip(1).Take(1).Shows(Columns, ["MemSecond | 2 | US | Halloran | | - | top_arena_12 | 5000"]);
        StandsOut("Marlow");
        Tap("GridTitle/Legions");
        Tap("BtnGL");
        Shows("SelfRank", $"""
            LabelRank 1 | SpriteRegion SE | LabelName {OwnClan.name} | LabelClan Members 6/100 | SpriteArena - | LabelScore {Total}
            """);
        // Only Halloran's own account was changed above, so his former legion still counts five
        // members and his 5000.
        Rows<BoardRow>().Skip(1).Take(1).Shows(Columns, [$"MemSecond | 2 | US | {Other} | Members 5/100 | - | - | {Rivals}"]);
        StandsOut(OwnClan.name);
    }

    void StandsOut(string name)
    {
        var rows = Root.Object.AllBelow<BoardRow>();
        // The own row is told by its background sprite. Assert.Single fails when no row has it and
        // also when a second one does.
        Assert.Equal(name, Assert.Single(rows, static row => row.Object.Get<Sprite>()!.SpriteName == "Memboxself_n").labelName.PlainText);
    }

    void Leads(int row, string window, string name)
    {
        // Rows count from 0, so row 1 is second place. Escape closes the window again, leaving the
        // board free for the next step.
        Tap(Rows<BoardRow>()[row]);
        Assert.Equal(name, Read(window, "NameLabel"));
        Press(Escape);
    }

    void DivisionsBeginAt(Func<int, int> trophies)
    {
        Tap("ItemBoard(Clone)/Left/BtnInfo");
        // Each league is listed by its first division. Gold is entry 2, which gives the icon
        // top_arena_7 and, on a player's board, the border Trophies[6].
        var divisions = leagues.Select((league, division) => $"{league} | top_arena_{division * 3 + 1} | {trophies(division)}+");
        Rows("PopIntroduce(Clone)/SpriteBg/Divisions/ItemLevel21").Shows("LabelName | SpriteArena | LabelNum", divisions);
        Press(Escape);
    }
}
