using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Notes;
using Tessarn.Harbour;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

public sealed class PlayerTests : PlayTest
{
    /// <summary>As it stands on the wire: a mistake that game and server share would not show between the two.</summary>
    const string Login = """
        {"id":"p1","tag":"#0000000A","name":"Ada","region":"SE","clan":"","clanName":"","gold":300,"gem":20,"score":180,"arena":3,"level":3,"job":-1,
        "gameGuide":1234,"gameNewGuide":"",
        "statistic":{"arena":3,"score":180,"road":4},"dock":{"current":2,"ships":[
        {"level":0,"active":[false,false,false,false],"modules":[2,2,2,1]},{"level":0,"active":[false,false,false,false],"modules":[99,99,99,99]},
        {"level":1,"active":[true,false,false,false],"modules":[0,99,0,0]},{"level":1,"active":[true,true,true,true],"modules":[99,99,99,99]}]},
        "bonus":{"chests":[{"quality":0,"arena":0,"ts":0},{"empty":true}]},
        "item":{"crew":{"7":3,"9":1}},"crew":{"decks":[{"name":"","crews":["7","7"]},{"name":"","crews":["7","9"]}]},
        "extData":{"trade_tokens":{"0":5}},"nobody":"knows this","success":true,"ts":1800000000}
        """;

    readonly Player player;

    public PlayerTests()
    {
        ShipOutsideDB.shipOutside = Tables.Lobby;
        player = JSON.toClass<Player>(Login);
    }

    [Fact]
    public void A_login_reply_makes_the_account_and_its_marks()
    {
        Assert.Equal((300, 5, 0), (player.gold, player.extData.trade_tokens[0], player.donateNotices.Count));
        Assert.Equal((1, 1, 1), (player.GetNewShipNum(), player.GetShipEnhanceNum(), player.GetShipUpdateNum()));
        Assert.Equal(new() { ["7"] = 1 }, player.GetViewCrewDic());
    }

    [Fact]
    public void An_opened_chest_is_revealed_from_what_there_was_before()
    {
        var haul = player.UpdateOpenInfo(JSON.toClass<OpenChestRes>("""
            {"success":true,"ts":1800000000,"gold":350,"gem":27,
            "packContent":{"chest":{"quality":1,"gold":50,"gem":7,"rewards":[{"shipId":2,"moduleIdx":1,"count":3,"gold":0}]}},
            "dock":{"current":2,"ships":[{},{},{"modules":[0,102,0,0]}]}}
            """));
        Assert.Equal([("2|1", 99, 3), (OpenInfo.Gold, 300, 50), (OpenInfo.Gem, 20, 7)],
            haul.openInfos.Select(static info => (info.index, info.begin, info.count)));
        Assert.Equal((350, 102, true), (player.gold, player.dock.ships[2].modules[1], News.Ships.propHasChange));
        Assert.Equal(2, player.bonus.chests.Count);
    }

    [Fact]
    public void What_somebody_has_sent_of_one_part_is_told_as_one_delivery()
    {
        foreach (var (from, ship, part, count) in new[] { ("p2", 1, 0, 2), ("p2", 1, 1, 3), ("p2", 2, 0, 4), ("p3", 1, 0, 5), ("p2", 1, 0, 6) })
            player.AddDonateNotices(new() { from = from, shipId = ship, moduleIdx = part, count = 9, realCount = count });
        Assert.Equal([("p2", 1, 0, 8), ("p2", 1, 1, 3), ("p2", 2, 0, 4), ("p3", 1, 0, 5)],
            player.donateNotices.Select(static gift => (gift.from, gift.shipId, gift.moduleIdx, gift.count)));
    }

    [Fact]
    public void Lessons_are_remembered_and_old_accounts_keep_theirs()
    {
        player.CheckResetGameNewGuid();
        Assert.StartsWith("12340000", player.gameNewGuide);
        Assert.True(player.CheckGuideFinish("open"));
        Assert.False(player.CheckGuideFinish("crew"));
        Assert.False(player.CheckGuideFinish("build"));
        player.SetGameGuide("crew");
        player.SetGameGuide("battle");
        Assert.StartsWith("1234100000001", player.gameNewGuide);
        // Crews often come before a legion and a second ship, which have lessons of their own; older accounts had one digit for all.
        foreach (var (guide, others) in new[] { (player.gameNewGuide, false), ("123710000000000", true) })
        {
            player.gameNewGuide = guide;
            Assert.True(player.CheckGuideFinish("crew"));
            Assert.Equal((others, others), (player.CheckGuideFinish("legion"), player.CheckGuideFinish("build")));
        }
    }

    [Fact]
    public void Each_lesson_can_be_remembered_by_an_account_that_is_older_than_it()
    {
        player.gameNewGuide = "1";
        player.CheckResetGameNewGuid();
        Assert.Equal(GameConfig.GUIDE_CODE, player.gameNewGuide.Length);
        var names = typeof(GameConfig).GetFields().Where(static field => field.Name.StartsWith("GUIDE_", StringComparison.Ordinal));
        foreach (var lesson in names.Select(static field => field.GetValue(null)).OfType<string>())
        {
            player.SetGameGuide(lesson);
            Assert.True(player.CheckGuideFinish(lesson), lesson);
        }
    }

    [Fact]
    public void A_chest_counts_down_to_its_opening()
    {
        var now = GameTime.getTime();
        foreach (var (chest, left) in new (Chest, long)[]
        {
            // The first one of the training takes five seconds.
            (new(), 0), (new() { ts = now - 3 }, 2), (new() { ts = now - 5 }, -1),
            (new() { quality = 1, arena = 3, ts = now - 10 }, GameDB.gameBase.CHEST.OPEN_TIME[1] - 10),
            (new() { quality = 1, arena = 3, ts = now - 10, empty = true }, -1),
        })
            // The clock may strike between the two readings.
            Assert.InRange(chest.GetCountDownTime(), left - 1, left);
    }
}
