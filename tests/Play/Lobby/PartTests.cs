using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Chat;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Ui;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>Parts that the members of a legion ask for, give and trade.</summary>
public sealed class PartTests : LegionTest
{
    [Fact]
    public void What_others_ask_for_stands_in_the_chat_with_what_one_has_of_it()
    {
        OpenLegion();
        Shows("N_ContainerClan(Clone)", $"ClanName {Me.clanName} | ClanIcon SE | ClanScore {Me.score + 5 * 4200} | ClanOnline 6/6");
        Gift.Transform.Shows("""
            NameLabel Bram | ShipName CURLEW | ShipPartName Main guns | PartIcon ship_CURLEW_1 | ReceivedLabel 0/6
            DonateBtn PromoteBtn | LabelDonate Donate
            """);
        Assert.StartsWith("34", Gift.Transform.Read("OwnLabel"));
        Trade.Transform.Shows("""
            NameLabel Okonkwo | ShipName BOREAS | ShipPartName Secondary guns | PartIcon ship_BOREAS_2 | ReceivedLabel 0/4
            DonateBtn YellowNBtn_n | LabelDonate Donate (x1) | Token s_tt_2
            """);
    }

    N_RequestBox Gift => Root.Object.AllBelow<N_RequestBox>().Find(static box => box is not N_TradeBox)!;
    N_TradeBox Trade => Root.Object.AllBelow<N_TradeBox>().Single();

    [Fact]
    public void Who_may_not_give_parts_now_learns_why_and_for_how_long()
    {
        const string Full = "CountdownDesc Resets in: | CountdownLabel 3h 5m";
        const string New = "CountdownDesc You can donate in: | CountdownLabel 2h 5m";
        const string Open = "CountdownDesc - | CountdownLabel -";
        OpenLegion(static p => p.daily.refreshTs = GameTime.getTime() + 11155);
        var (allowance, most, trades) = (Rules.DonationAllowance(Me.arena), GameDB.gameBase.DONATE[Me.arena][1], GameDB.gameBase.TRADE_LIMIT);

        Refuses(Gift, "You have donated all you can today.", Full, _ => Me.daily.donates = allowance);
        Refuses(Gift, "What is left of today's limit is enough for one-star parts only.", Open, _ => Me.daily.donates = allowance - 9);
        Refuses(Gift, "New members can't donate yet", New, static _ => Me.daily.donateTs = GameTime.getTime() + 7555);
        Refuses(Gift, "Not enough parts to donate", Open, static ask => Me.dock.ships[ask.shipId].modules[ask.index] = 0);
        Refuses(Gift, $"Your limit for this request: {most}", Open, ask => ask.receive.donate = most);
        Refuses(Gift, "You can't donate parts to yourself", Open, static ask => ask.id = Me.id);
        Refuses(Trade, "You have donated all you can today.", Full, _ => Me.daily.trades = trades);
        Refuses(Trade, "New members can't donate yet", New, static _ => Me.daily.donateTs = GameTime.getTime() + 7555);
        Refuses(Trade, "Not enough parts to donate", Open, static ask => Me.dock.ships[ask.shipId].modules[ask.index] = 0);

        (Me.daily.donates, Me.daily.trades) = (13, 4);
        foreach (var (box, used) in new[] { (Gift, $"13/{allowance}"), (Trade, $"4/{trades}") })
        {
            Tap(box.ownObj.Transform, 0.3f);
            box.Transform.Shows($"DonatedLabel {used} | DonatedTs 3h 5m");
            Tap("InfoBtn", 0.3f);
            Assert.False(box.hintDiag.Object.Active);
            Press(Escape);
        }
        Assert.Equal((0, 0), (Asked("donate"), Asked("trade")));

        // As long as something is so, the key is grey and says why.
        void Refuses(N_RequestBox box, string why, string countdown, Action<RequestMsg> change)
        {
            var ask = (RequestMsg)box.rawData!;
            var parts = Me.dock.ships[ask.shipId].modules;
            var before = (Me.daily.donates, Me.daily.trades, parts[ask.index], ask.id, ask.receive.donate);
            change(ask);
            game.Play(0.3f);
            Tap(box.donateBtn.Transform, 0.3f);
            box.Transform.Shows($"DonateBtn GrayNBtn_n | {countdown}");
            Assert.Equal(why, Warning);
            (Me.daily.donates, Me.daily.trades, parts[ask.index], ask.id, ask.receive.donate) = before;
            Me.daily.donateTs = 0;
        }
    }

    [Fact]
    public void Whoever_asks_for_a_part_sees_what_he_has_of_it_and_gets_no_more_than_he_can_use()
    {
        OpenLegion(static p =>
        {
            (p.daily.requestTs, p.dock.ships[Anvil].modules) = (0, [3, 9999, 5, 0]);
            BuildSome(p);
        });
        Tap("RequestBtn");
        var row = Offered("PopSelectRequest(Clone)", 0, 1).Single(static label => label.PlainText == "ANVIL").Transform.Parent!;
        var need = Rules.NextStep(Anvil, 3)!.count;
        row.Shows("LabelShipName ANVIL | SpriteType BB | SpriteLv ship_lv_3");
        row.Find("GridProp")!.Children.Shows($"""
            LabelPropName  | LabelLvInfo | Full | Plus
            Armour belt    | 3/{need}    | -    | dot_big
            Main guns      | 9999/{need} | box  | -
            Secondary guns | 5/{need}    | -    | dot_big
            Anti-air guns  | 0/{need}    | -    | dot_big
            """);
        Tap(row.Find("GridProp/1/BtnChoose")!, 0.3f);
        Assert.Equal((0, "You have all you need"), (Asked("request"), Warning));
        Tap(row.Find("GridProp/2/BtnChoose")!);
        HearAll(game);
        game.Play(2);
        Assert.Equal((1, false), (Asked("request"), game.Hand.Sees("PopSelectRequest(Clone)")));
        Rows<N_RequestBox>()[^1].Shows("NameLabel You | ShipName ANVIL | ShipPartName Secondary guns | PartIcon ship_ANVIL_2");
        // Once is enough for a while.
        Tap("RequestBtn");
        Assert.Equal((1, false), (Asked("request"), game.Hand.Sees("PopSelectRequest(Clone)")));
        Assert.Matches(@"^\d+h", Read("RequestBtn", "LabelTs"));
        // A trade can be asked for besides.
        Assert.Equal((true, false), (Waits("RequestBtn"), Waits("TradeBtn")));
        Later(6 * 3600);
        Assert.True(Waits("RequestBtn"));
        Later(2 * 3600);
        Assert.False(Waits("RequestBtn"));
    }

    [Fact]
    public void A_trade_is_asked_for_once_a_day_and_for_parts_whose_tokens_one_has()
    {
        var tokens = GameDB.gameBase.REQUEST_TRADE.ConvertAll(static kind => kind.count * kind.expense);
        OpenLegion(p =>
        {
            p.extData.trade_tokens = new() { [0] = tokens[0] - 1, [1] = tokens[1], [2] = tokens[2] - 1, [3] = tokens[3] + 1 };
            BuildSome(p);
        });
        Assert.False(Waits("TradeBtn"));
        Tap("TradeBtn");
        Rows("PopSelectTradeReq(Clone)/SpriteBg/Layout").Shows($"""
            LabelValue
            {tokens[0] - 1}/{tokens[0]}
            {tokens[1]}/{tokens[1]}
            {tokens[2] - 1}/{tokens[2]}
            {tokens[3] + 1}/{tokens[3]}
            0/{tokens[4]}
            """);
        var offered = Offered("PopSelectTradeReq(Clone)", 1, 3);
        Tap(offered[0].Transform.Parent!.Find("GridProp/2/BtnChoose")!);
        HearAll(game);
        game.Play(2);
        Assert.Equal((1, offered[0].PlainText), (Asked("tradeRequest"), Root.Object.AllBelow<N_TradeBox>()[^1].Transform.Read("ShipName")));
        Tap("TradeBtn");
        Assert.Equal((false, true), (game.Hand.Sees("PopSelectTradeReq(Clone)"), Waits("TradeBtn")));
        Later(8 * 3600);
        Assert.True(Waits("TradeBtn"));
        Later(17 * 3600);
        Assert.False(Waits("TradeBtn"));
    }

    /// <summary>Of most kinds one ship can use more parts, and another isn't built yet.</summary>
    static void BuildSome(Player p)
    {
        foreach (var (ship, level) in new[] { (0, 3), (1, 0), (2, 1), (4, 0), (5, 1) }) p.dock.ships[ship].level = level;
    }

    bool Waits(string key) => game.Hand.Find(key).Get<Sprite>()!.SpriteName == "GrayNBtn_n";

    /// <summary>Each ship that he has of these kinds, and no other.</summary>
    List<Label> Offered(string window, params int[] qualities)
    {
        var names = game.Hand.Find(window).AllBelow<Label>().FindAll(static label => label.Object.Name == "LabelShipName");
        var ships = ShipDB.pros[..Me.dock.ships.Count].Where(ship => Me.dock.ships[ship.ship_id].level > 0 && qualities.Contains(ship.quality));
        Assert.Equal(ships.Select(static ship => ship.name.ToUpperInvariant()).Order(), names.Select(static label => label.PlainText).Order());
        return names;
    }

    [Fact]
    public void Parts_that_came_while_the_player_was_away_are_told_with_their_givers_and_their_price()
    {
        OpenTab("vip", "BtnShip", static p =>
        {
            p.dock.ships[Curlew].modules[1] = 20;
            // The part that came last is told, without what came of others.
            (string From, int Ship, int Part, int Count)[] gifts =
                [("Ines K", 5, 0, 4), ("Bram", 4, 1, 8), ("Ines K", 5, 1, 3), ("Okonkwo", 5, 1, 2), ("Ines K", 5, 1, 1), ("Ines K", 5, 1, 1)];
            foreach (var (from, ship, part, count) in gifts)
            {
                p.AddDonateNotices(new() { from = from, fromName = from, shipId = ship, moduleIdx = part, realCount = count });
                p.AddTradeNotices(new() { from = from, fromName = from, shipId = ship, moduleIdx = part, realCount = count });
            }
        });
        var price = 7 * GameDB.gameBase.REQUEST_TRADE[1].expense;
        foreach (var (window, token, paid) in new[] { ("PopReceive", "-", "-"), ("PopReceiveTrade", "s_tt_1", $"-{price}") })
        {
            Root.Create(window)!.Get<BasePanel>()!.Show(Root);
            game.Play(3);
            Shows(window + "(Clone)", $"""
                LabelShipName CURLEW | LabelPropName Main guns | SpriteProp ship_CURLEW_1 | ItemProp/LabelNum x7
                LabelLvInfo 20/{Rules.NextStep(Curlew, Me.dock.ships[Curlew].level)!.count} | ItemTrade/SpriteIcon {token} | ItemTrade/LabelNum {paid}
                """);
            Rows("GridReceive").Shows("""
                LabelNum | LabelName
                5x       | Ines K
                2x       | Okonkwo
                """);
            Press(Escape);
        }
    }

    [Fact]
    public void The_tokens_are_counted_by_kind_and_anew_when_one_has_been_taken()
    {
        OpenTab("veteran", "BtnShip", static p => p.extData.trade_tokens = new() { [0] = 34, [1] = 12, [2] = 1, [3] = 3, [4] = 7 });
        Tap("ContainerShip(Clone)/Left/ItemLeft/GridTitle/Trade");
        Rows("GridTT").Shows("""
            LabelName         | LabelNum  | SpriteTT
            One-Star Tokens   | Owned: 34 | s_tt_0
            Two-Star Tokens   | Owned: 12 | s_tt_1
            Three-Star Tokens | Owned: 1  | s_tt_2
            Four-Star Tokens  | Owned: 3  | s_tt_3
            Five-Star Tokens  | Owned: 7  | s_tt_4
            """);
        // Those of the legion take tokens for their parts.
        game.ReachLive(() => World.IsOnline(Me.id));
        OnServer(p =>
        {
            p.extData.trade_tokens[1] = 5;
            World.Push(p.id, PushEvents.NEW_TRADE, new DonateRevOp
            {
                id = p.id, from = "p1", name = "Wren", shipId = Curlew, moduleIdx = 1, parts = p.dock.ships[Curlew].modules[1] += 7, realCount = 7,
                trade_tokens_key = 1, trade_tokens_value = 5,
            });
        });
        HearAll(game);
        game.Play(2);
        Assert.Equal("Owned: 5", Rows("GridTT")[1].Read("LabelNum"));
    }
}
