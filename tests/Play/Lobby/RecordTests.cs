/*
 * Tests the list of recorded battles from the lobby's menu down to the rows it shows. Two tests
 * put a battle straight into the account, open the window and compare its labels with a table of
 * expected text. The third answers the list request itself, so that it can choose the page, the
 * version and a failure, and then checks both the rows and the order of the requests. The account
 * must be filled before the window is opened.
 */
using System.Collections.Concurrent;
using Tessarn.Engine.Input;
using Tessarn.Game.Lobby.Home;
using Tessarn.Game.Services;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>The list of recorded battles.</summary>
public sealed class RecordTests : LobbyTest
{
    /// <summary>A battle that two legions have fought, two captains each.</summary>
    void Keep(int winner) => ChangeAccount(account => account.replays = [new()
    {
        // The assignment replaces the whole list, so one battle remains however often this is
        // called. The 7200 seconds are what the row later shows as "2h ago".
        battleId = "b1", winner = winner, timestamp = GameTime.getTime() - 7200, map = 3, gameMode = 3,
        team1 = Side("Night Watch", "SE", Anvil), team2 = Side("Iron Tide", "US", Lantern),
    }]);

    /// <summary>The second captain has the next ship, a level higher and with one more part enhanced.</summary>
    static ReplayTeam Side(string legion, string region, int ship) => new()
    {
        name = legion, region = region,
        players =
        [
            new() { name = $"{legion[0]}0", region = region, shipId = ship, shipLevel = 3, partsLvl = [1, 0, 0, 0] },
            new() { name = $"{legion[0]}1", region = region, shipId = ship + 1, shipLevel = 4, partsLvl = [1, 0, 0, 1] },
        ],
    };

    [Fact]
    public void A_recorded_battle_says_who_fought_and_how_it_went_until_it_has_been_watched()
    {
        // Opened before any battle is kept, so the list is empty and its notice can be read.
        OpenTab("vip", "MenuRecord");
        Assert.Equal("Your next battles are kept here.", Read("PopBattleRecord(Clone)", "LabelEmpty"));
        Press(Escape);
        // A watched battle shows VICTORY in place of the winner's task, while the loser keeps the
        // task and an empty result; winner 0 is a draw for both. The last case repeats winner 1
        // unwatched: neither side has a result, so the outcome isn't given away.
        foreach (var (winner, isSeen, first, second) in new[]
        {
            (1, true, "LabelResult VICTORY | LabelTeamA", "LabelResult | LabelTeamB STOP THE TRANSPORT"),
            (2, true, "LabelResult | LabelTeamA ESCORT THE TRANSPORT", "LabelResult VICTORY | LabelTeamB"),
            (0, true, "LabelResult DRAW | LabelTeamA", "LabelResult DRAW | LabelTeamB"),
            (1, false, "LabelResult | LabelTeamA ESCORT THE TRANSPORT", "LabelResult | LabelTeamB STOP THE TRANSPORT"),
        })
        {
            Keep(winner);
            // The ids have to be saved before the tap, since each round opens the window anew;
            // "b1" matches the battle's id.
            TessarnFileMgr.Instance.SaveViewRecord(isSeen ? ["b1"] : []);
            Tap("MenuRecord");
            Shows("ItemRecord(Clone)", $"""
                LabelMap {ShipDB.GetMapInfo(3)!.name} | LabelMode Escort Mode | LabelTime 2h ago | LabelView {(isSeen ? "Watched" : "")}
                TableRegionA/SpriteRegion SE | TableRegionA/LabelLegion Night Watch | TableRegionA/{first}
                TableRegionB/SpriteRegion US | TableRegionB/LabelLegion Iron Tide | TableRegionB/{second}
                """);
            Press(Escape);
        }
        // One that has got lost keeps nobody waiting.
        Tap("MenuRecord");
        Tap("ItemRecord(Clone)/ItemBottom/BtnGet", 2);
        Tap("PopBattleRecord(Clone)/SpriteBg/BtnClose");
        Assert.False(game.Hand.Sees("PopBattleRecord(Clone)"));
    }

    [Fact]
    public void A_recorded_battle_tells_each_captain_s_ship_as_she_sailed()
    {
        EnterAs("vip");
        Keep(winner: 1);
        Tap("MenuRecord");
        string[] captains = ["A/Player0", "A/Player1", "B/Player0", "B/Player1"];
        // Rows follow the order of the captains above. Power takes the ship, her level and the
        // enhancement: parts [1, 0, 0, 1] of the second captain give 2.
        captains.Select(captain => game.Hand.Find("ItemRecord(Clone)/ItemTeam" + captain).Transform).Shows($"""
            LabelName | SpriteRegion | LabelShipName | SpriteLv  | LabelCP
            N0        | SE           | ANVIL         | ship_lv_3 | {Power(Anvil, 3, 1)}
            N1        | SE           | GANNET        | ship_lv_4 | {Power(Gannet, 4, 2)}
            I0        | US           | LANTERN       | ship_lv_3 | {Power(Lantern, 3, 1)}
            I1        | US           | CURLEW        | ship_lv_4 | {Power(Curlew, 4, 2)}
            """);
    }

    [Fact]
    public void Recorded_battles_come_page_by_page_and_begin_anew_when_the_list_has_changed()
    {
        EnterAs("veteran");
        // The handler below reads both variables at each request, so changing them between scrolls
        // changes the next answer.
        var (version, isLost) = ("a", false);
        // Each page that is asked for, with the version of the list.
        var asked = new ConcurrentQueue<string>();
        Interfere("listReplays", async context =>
        {
            var page = JSON.Load(await new StreamReader(context.Request.Body).ReadToEndAsync())["pageIdx"]!.Make<int>();
            asked.Enqueue(page + version);
            // Ids join version, page and index, as in "a03". Page 2 has one row, fewer than the
            // page size of 4, and so ends the list.
            var replays = Enumerable.Range(0, page == 2 ? 1 : 4).Select(i => new Replay { battleId = $"{version}{page}{i}", map = 1, gameMode = 1 });
            ListReplaysRes reply = new() { success = !isLost, pageIdx = page, pageSize = 4, listVersion = version, replays = [.. replays] };
            // Cuts off the closing brace to append one more field to the object.
            await Answer(context, JSON.Dump(reply)[..^1] + ",\"ts\":1}");
        });
        Tap("MenuRecord", 2);
        var list = game.Stage.FindAny<BattleRecordPop>()!.wrapRecord;
        Assert.Equal(["a00", "a01", "a02", "a03"], list.boxes.ConvertAll(static row => ((Replay)row.baseMsg).battleId));
        // The failed answer adds no rows, and the next scroll asks for the same page again, hence
        // "1a" twice.
        isLost = true;
        ToTheEnd();
        isLost = false;
        ToTheEnd();
        Assert.Equal(8, list.boxes.Count);
        // Page 2 now comes back with version "b" while the rows are of "a": they are dropped and
        // page 0 is fetched within the same scroll.
        version = "b";
        ToTheEnd();
        Assert.Equal(["b00", "b01", "b02", "b03"], list.boxes.ConvertAll(static row => ((Replay)row.baseMsg).battleId));
        // After the last one nobody asks for more.
        for (var time = 0; time < 4; time++) ToTheEnd();
        // Four rows, four and one: two of the four scrolls load pages 1 and 2, and the other two
        // send nothing.
        Assert.Equal(9, list.boxes.Count);
        Assert.Equal(["0a", "1a", "1a", "2b", "0b", "1b", "2b"], asked);

        void ToTheEnd()
        {
            ((ITouchTarget)list).Scrolled(100);
            game.Play(1);
            ((ITouchTarget)list).Scrolled(-100);
            game.Play(1);
        }
    }
}
