/*
 * Follows the chests from their four places at home through unlocking, waiting and opening, and
 * checks how they hold up or let through the way to a battle. A test signs in, sets up chests
 * through Both or OpenTab, taps, and compares the player's data with what the labels and windows
 * say. A chest's ts is the time its unlocking began and 0 while it merely lies there; Opening
 * works back from the seconds left to such a time. Clocks count throughout, so the seconds played
 * between the steps are part of the tests.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Scenes;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Home;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Shop;
using Tessarn.Game.Notes;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>The chests that battles bring: their places at home, and the way from there to their end.</summary>
public sealed class ChestTests : LobbyTest
{
    /// <summary>
    /// The object named after the slot is there while a chest is shown in it, so null means an
    /// empty place.
    /// </summary>
    SceneObject? ChestIn(int slot) => Find($"TableGet/Slot{slot}/{slot}");

    [Fact]
    public void A_chest_is_unlocked_bought_free_and_opened()
    {
        EnterAs("rich");
        // Fills the modules of all ships, so that parts from the chest find no room and bring the
        // gold that outGold is about.
        Both(static p => p.dock.ships.ForEach(static ship => ship.modules = [999, 999, 999, 999]));
        var (gold, gem) = (Me.gold, Me.gem);
        game.Hand.Tap("TableGet/Slot1/1/SpriteBg");
        game.Play(1);
        game.Hand.Tap("PopGoldenChest(Clone)/SpriteBg/ItemUnlock/BtnUnlock");
        game.Play(1);
        Assert.True(Me.bonus.chests[1].ts > 0);
        Assert.NotNull(ChestIn(1));
        game.Hand.Tap("TableGet/Slot1/1/SpriteBg");
        game.Play(1);
        // The chest has barely begun to unlock, so opening it now costs gems.
        game.Hand.Tap("PopGoldenChest(Clone)/SpriteBg/ItemWait/BtnOpen");
        game.Play(2);
        Assert.True(Me.bonus.chests[1].empty && Me.gold > gold && Me.gem < gem);
        // Gold for parts that no ship has room for waits until everything has been seen.
        var outGold = Revealed.outGold;
        // Without this the comparisons below would hold even if no gold were kept back.
        Assert.True(outGold > 0);
        // With 1040 gold, 40 of it for parts, the bar has to read 1000 here and still after
        // PressThrough; the last 40 are counted up in the two seconds after that. The gems spent
        // show at once.
        Assert.Equal((Me.gold - outGold, Me.gem), Counted);
        PressThrough();
        Assert.Equal(Me.gold - outGold, Counted.Gold);
        game.Play(2);
        Assert.Equal(Me.gold, Counted.Gold);
    }

    [Fact]
    public void A_chest_tells_how_long_it_takes_and_who_has_no_place_for_the_next_one_what_he_misses()
    {
        OpenChests();
        // The hours follow from ChestsTake by quality: 3 takes 8h, 2 takes 3h, 4 takes 12h. The
        // last chest is being unlocked and shows its price instead: one hour at a gem for ten
        // minutes is 6.
        Rows("TableGet").Shows("""
            SpriteGC  | SpriteArena   | LabelLockTime | LabelOpenGem
            s_chest_3 | chest_arena_4 | 8h            | -
            s_chest_2 | chest_arena_2 | 3h            | -
            s_chest_4 | chest_arena_5 | 12h           | -
            s_chest_1 | chest_arena_3 | -             | 6
            """);
        Assert.NotEmpty(Read("TableGet/Slot3", "LabelWaitTime"));
        Assert.Equal(["Locked", "Locked", "Locked", "Open now"], States());
        // Both windows offer the same chest and differ in their title, which depends on the
        // rewarded battles left. The 3h chest costs 180 / 10 = 18, less than the 48 and 72 of the
        // others that wait.
        foreach (var (paidBattles, title) in new[] { (3, "Chest slots full"), (0, "Reward limit reached") })
        {
            Me.daily.battleReward = paidBattles;
            Tap("BtnBattle");
            // The cheapest of those that wait.
            Shows("PopLimit(Clone)", $"LabelTitle {title} | SpriteChest s_chest_2 | SpriteArena chest_arena_2 | LabelOpen Open now | LabelPrice 18");
            Press(Escape);
        }
        // Who doesn't mind sails all the same.
        Tap("BtnBattle");
        Tap("PopLimit(Clone)/SpriteBg/BtnConfirm");
        // Going on without opening must leave the four places full.
        Assert.True(game.Hand.Sees("PopMatch(Clone)") && Me.bonus.chests.TrueForAll(static chest => !chest.empty));
    }

    [Fact]
    public void Once_a_chest_is_ready_the_others_can_follow()
    {
        OpenChests();
        // A start 100,000 seconds ago lies further back than even the 12 hours of the slowest
        // chest, so this one is ready. The places are read after a new lobby has drawn them.
        Both(static p => (p.bonus.chests[1].empty, p.bonus.chests[3].ts) = (true, GameTime.getTime() - 100_000));
        Press(NewLobby);
        Assert.Equal(["Click to unlock", "Chest slot", "Click to unlock", "OPEN"], States());
    }

    /// <summary>Four of different kinds and leagues, the last of which is being opened.</summary>
    void OpenChests()
    {
        BeginInMay();
        OpenTab("vip", "BtnShip", static p => p.bonus.chests =
        [
            new() { quality = 3, arena = 4 }, new() { quality = 2, arena = 2 }, new() { quality = 4, arena = 5 },
            new() { quality = 1, arena = 3, ts = GameTime.getTime() },
        ]);
        ChestsTake(1, 3, 8, 12);
        // The lobby stands on the ship tab, so this tap goes to the tab with the chests; a further
        // one asks for a battle.
        Tap("BtnBattle");
    }

    /// <summary>What each place says of itself, in one of its labels.</summary>
    IEnumerable<string> States()
    {
        string[] labels = ["LabelEmpty", "LabelLock", "LabelUnlock", "LabelWait", "LabelOpen"];
        // Exactly one label of a place may say something. The check runs as the result is
        // enumerated, so a caller has to go through it.
        return Rows("TableGet").Select(slot => Assert.Single(labels.Select(slot.Read), static state => state is not ("-" or "")));
    }

    [Fact]
    public void Without_a_free_place_a_chest_is_opened_before_the_battle_a_ready_one_for_nothing()
    {
        EnterAs("rich");
        Both(static p =>
        {
            for (var slot = 0; slot < 4; slot++) p.bonus.chests[slot] = new() { quality = 2, arena = p.arena };
            p.bonus.chests[0] = Opening(quality: 3, left: -60, p.arena);
        });
        // Taken after the chests have been set, to show that opening the ready one leaves the gems
        // as they are.
        var gem = Me.gem;
        Tap("BtnBattle");
        Shows("PopLimit(Clone)", "LabelOpen OPEN | LabelPrice -");
        Tap("PopLimit(Clone)/SpriteBg/BtnOpen", 2);
        Assert.Equal((true, gem), (Me.bonus.chests[0].empty, Me.gem));
        // The battle waits until everything has been seen.
        Assert.NotNull(Find("PopOpenChest(Clone)"));
        Assert.Null(Find("PopMatch(Clone)"));
        PressThrough();
        game.Play(1);
        Assert.NotNull(Find("PopMatch(Clone)"));
        // Any other has its price.
        game.Reach(TipTools.HasDailog, 5);
        // Answers the dialog that the match brings up, so that BtnBattle can be pressed again.
        game.Hand.Strike(Key.Enter);
        game.Play(1);
        // Quality 1 takes the shortest time and is therefore the cheapest of the four, which makes
        // it the one that the window offers.
        Both(static p => p.bonus.chests[0] = new() { quality = 1, arena = p.arena });
        Tap("BtnBattle");
        // Read before the tap, because the window with the price is gone afterwards.
        var price = Number("PopLimit(Clone)/SpriteBg/BtnOpen/TablePrice/LabelPrice");
        Tap("PopLimit(Clone)/SpriteBg/BtnOpen", 2);
        Assert.Equal((true, gem - price), (Me.bonus.chests[0].empty, Me.gem));
    }

    /// <summary>A chest that has so many seconds left.</summary>
    static Chest Opening(int quality, int left, int arena) =>
        new() { quality = quality, arena = arena, ts = GameTime.getTime() - Rules.ChestSeconds(quality, isGuide: false) + left };

    [Fact]
    public void A_chest_that_waits_for_another_can_be_unlocked_as_soon_as_that_is_ready()
    {
        EnterAs("rich");
        Both(static p =>
        {
            for (var slot = 0; slot < 4; slot++) p.bonus.chests[slot] = new() { quality = 2, arena = p.arena };
            // Sets the start six seconds short of the full time, so that this chest gets ready
            // during the seven seconds played below.
            p.bonus.chests[0] = Opening(quality: 2, left: 6, p.arena);
        });
        (Root.activeMP as BattlePanel)!.RefreshGridLeftBottom();
        game.Play(0.5f);
        Tap("TableGet/Slot1/1/SpriteBg");
        Assert.NotNull(Find("PopGoldenChest(Clone)/SpriteBg/ItemLock"));
        game.Play(7);
        // The server's clock does not follow the seconds played, so it is moved on too; otherwise
        // the first chest would still be unlocking there. The window has stayed open and has to
        // change from ItemLock to ItemUnlock by itself.
        Harbour.World.ClockOffset += 60;
        Tap("PopGoldenChest(Clone)/SpriteBg/ItemUnlock/BtnUnlock");
        Assert.True(Me.bonus.chests[1].ts > 0);
    }

    [Fact]
    public void A_chest_whose_time_runs_out_says_so_to_who_waits_for_it()
    {
        EnterAs("rich");
        Both(static p => p.bonus.chests[0] = Opening(quality: 2, left: 604, p.arena));
        (Root.activeMP as BattlePanel)!.RefreshGridLeftBottom();
        var left = Left();
        Tap("TableGet/Slot0/0/SpriteBg");
        // The tap itself takes a second or two, which leaves 602 or 603 of the 604 seconds for the
        // first round below.
        Assert.InRange(left - Left(), 1, 2);
        // Ten minutes cost a diamond.
        foreach (var (time, price) in new[] { (@"^10m \ds$", "2"), (@"^9m \d+s$", "1") })
        {
            // A ten minutes just begun counts in full: about 603 seconds read "10m 3s" and cost 2,
            // and five seconds later about 598 read "9m 58s" and cost 1.
            Assert.Matches(time, Read("PopGoldenChest(Clone)", "ItemWait/TableTime/LabelTime"));
            Assert.Equal(price, Read("PopGoldenChest(Clone)", "ItemWait/BtnOpen/TablePrice/LabelPrice"));
            Assert.Equal(price, Read("TableGet/Slot0", "LabelOpenGem"));
            game.Play(5);
        }
        // About 592 seconds are left after both rounds, so this leaves some 12, and the end comes
        // while the game plays with the window open.
        Later(580);
        game.Play(15);
        Assert.Null(Find("PopGoldenChest(Clone)"));
        IsAsOpenedAnew(home);

        int Left() => NumberOf(Read("TableGet/Slot0", "LabelWaitTime"));
    }

    [Theory]
    [InlineData(null), InlineData(Refused)]
    public void An_opening_that_is_refused_or_lost_keeps_nobody_from_the_battle(string? answer)
    {
        EnterAs("rich");
        // Without an answer the connection is closed, otherwise the server's refusal is sent.
        // Either way the chest has to stay in its place and the opening must not count as still
        // going on.
        Interfere("openChest", context => answer == null ? Close(context) : Answer(context, answer));
        game.Hand.Tap("TableGet/Slot0/0/SpriteBg");
        game.Play(2);
        Assert.Equal((false, false), (OpenChestPop.isOpen, Me.bonus.chests[0].empty));
        // Whether a question comes up depends on the kind of failure, and an open one would stand
        // in the way of the Enter key below.
        if (game.Question != null) game.AnswerDialog(after: 0.5f);
        Assert.True(LeadsToBattle());
    }

    [Fact]
    public void No_battle_begins_until_a_chest_has_been_seen()
    {
        EnterAs("rich");
        game.Play(2);
        game.Hand.Tap("TableGet/Slot0/0/SpriteBg");
        // The values are taken from left to right, which matters: the request is looked for before
        // LeadsToBattle plays a second, in which the answer arrives. The next line then finds the
        // chest open.
        Assert.Equal((true, false), (HttpConnection.Instance.IsOnItsWay("openChest"), LeadsToBattle()));
        Assert.Equal((true, false), (OpenChestPop.isOpen, LeadsToBattle()));
        PressThrough();
        Assert.True(LeadsToBattle());
    }

    bool LeadsToBattle()
    {
        // Enter stands for the battle button here. The call plays a second and leaves the match
        // open if it comes, so it is more than a question.
        game.Hand.Strike(Key.Enter);
        game.Play(1);
        return Find("PopMatch(Clone)") != null;
    }

    [Fact]
    public void After_a_victory_the_gains_are_counted_up_and_the_chest_flies_into_its_place()
    {
        EnterAs("regular");
        foreach (var slot in new[] { 2, 0 })
        {
            GameCore.Instance.ToRerOdevi();
            // The gains are set once the old lobby is gone, so that the next one finds them when
            // it opens.
            game.Reach(() => game.Stage.SceneName == "NewLoading");
            (News.Bars.goldAddByBattle, News.Bars.scoreChangeByBattle, News.Home.GCAnimationIndex) = (100, 25, slot);
            // The player's totals already include the gains, as after a real battle. From 1000
            // gold this makes 1100; the bar has to start at 1000 and count up.
            Me.gold += 100;
            Me.score += 25;
            Me.bonus.chests[slot] = new() { quality = 2, arena = Me.arena };
            game.ReachLobby();
            game.Play(0.5f);
            Assert.Equal((Me.gold - 100, Me.score - 25), (Root.topInfo!.goldRecord, Root.topInfo.scoreRecord));
            game.Play(1);
            // A second and a half in, the player owns the chest but its place still looks empty,
            // because the chest is on its way there.
            Assert.Null(ChestIn(slot));
            game.Play(4);
            Assert.Equal((Me.gold, Me.score), (Root.topInfo!.goldRecord, Root.topInfo.scoreRecord));
            Assert.NotNull(ChestIn(slot));
            // The flying chest has to be gone once the one in the slot has taken its place.
            Assert.Null(Find("ItemGetChest(Clone)"));
        }
    }
}
