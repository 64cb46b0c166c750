/*
 * Plays the lobby's top bar, its tab keys and its banner through the screen. Most tests sign in
 * with OpenTab or EnterAs, change the account or the News fields, let the game play on, and read
 * labels, sprites and marks back. The lengths given to game.Play matter: spending shows within a
 * tenth of a second while a gain is held back, so a reading taken at another moment finds another
 * figure. The last test calls the number helpers of TopInfo directly and needs no account.
 */
using System.Numerics;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>The bars above and below each screen: what they count, and how that follows what happens.</summary>
public sealed class BarTests : LobbyTest
{
    /// <summary>Each has a figure of its own, and the league one of 50 trophies over its border.</summary>
    [Fact]
    public void The_bar_counts_each_purse_for_itself()
    {
        // Entry 6 is the lower border of arena 7 and entry 7 the border above it. With 50 trophies
        // over the border, the progress is 50 divided by the distance between the two.
        var trophies = GameDB.gameBase.ARENA.ARENA_LEVEL;
        OpenTab("rich", "BtnShip", p =>
        {
            (p.name, p.controlTips) = ("Maximilian Wrenn", true);
            (p.gold, p.gem, p.dust, p.score, p.arena) = (1234, 56, 789, trophies[6] + 50, 7);
        });
        Press(NewLobby);
        game.Play(2);
        Shows("TopInfo", $"""
            MenuPlayerInfo/LabelName {Me.name} | MenuPlayerInfo/SpriteRegion {Me.region}
            ArenaIcon top_arena_7 | MenuArena/LabelNum {Me.score} | ProgressArena {50f / (trophies[7] - trophies[6]):0.##}
            MenuGold/LabelNum 1.23K | MenuGem/LabelNum 56 | MenuDebirs/LabelNum 789
            """);
        // A long name moves the league aside.
        var (captain, league) = (game.Hand.Find("MenuPlayerInfo").Transform, game.Hand.Find("MenuArena").Transform);
        // The label's position is its middle, so half its width is taken off to reach the left
        // edge, and the width of the text is added from there. The end of the name must come
        // before the league's icon, whose place is its own offset added to that of MenuArena.
        var name = captain.Child<Label>("LabelName");
        var nameEnds = captain.LocalPosition.X + name.Transform.LocalPosition.X - name.Width / 2 + name.WidthOf(name.Text);
        Assert.InRange(nameEnds, 300, league.LocalPosition.X + league.Child<Transform>("ArenaIcon").LocalPosition.X);
    }

    [Fact]
    public void Each_key_of_the_bars_says_what_it_is_and_leads_there()
    {
        // The order here is the order of the titles expected below.
        string[] tabs = ["BtnShop", "BtnLegion", "BtnGlory", "BtnShip"];
        OpenTab("rich", "BtnShip", static p => p.controlTips = true);
        Assert.Equal("HOME", Text("BtnBattle/LabelName"));
        Assert.Equal(["SHOP", "LEGION", "HALL", "SHIP"], tabs.Select(tab => Text(tab + "/LabelName")));
        // A sprite name ending in "_p" marks the open tab, and Assert.Single also fails when two
        // tabs carry it.
        Assert.Equal("BtnShip", Assert.Single(tabs, tab => game.Hand.Find(tab).Get<Sprite>()!.SpriteName.EndsWith("_p", StringComparison.Ordinal)));
        // Has to be unset before the lobby is looked at, or the marks on MenuSet and MenuRudder
        // would not be there to follow.
        TessarnFileMgr.Instance.SaveHasGuideRudder(false);
        Press(NewLobby);
        game.Play(2);
        // The same key read HOME while the ship tab was open, and reads BATTLE once the lobby
        // itself is.
        Assert.Equal("BATTLE", Text("BtnBattle/LabelName"));
        foreach (var (menu, screen) in new[]
        {
            ("MenuPlayerInfo", "PlayerWindow(Clone)/SpriteBg/Shown/NameLabel"), ("MenuArena", "PopLeagueReward(Clone)"),
            ("MenuRecord", "PopBattleRecord(Clone)"), ("MenuEmail", "PopEmail(Clone)"), ("MenuSet", "PopSet(Clone)"),
            ("MenuDebirs", "ItemCrewArchives(Clone)"), ("MenuGold", "MenuShopGold(Clone)"),
        })
        {
            Tap(menu);
            Assert.True(game.Hand.Sees(screen), menu);
            // Until one has looked at it, a mark leads to how ships are steered.
            if (menu == "MenuSet")
                foreach (var hasMark in new[] { true, false })
                {
                    // The first pass finds both marks; pressing MenuRudder takes them away
                    // together, so the second pass finds neither.
                    Assert.Equal((hasMark, hasMark), (game.Hand.Sees("MenuSet/SpriteMark"), game.Hand.Sees("MenuRudder/SpriteMark")));
                    Press("MenuRudder");
                }
            // These two lead to pages that are not closed with Escape. They stand last in the
            // list, so no window has to be reached from the lobby after them.
            if (menu is not ("MenuDebirs" or "MenuGold")) Press(Escape);
        }
    }

    [Fact]
    public void The_legion_s_mark_counts_each_thing_that_can_be_done_there()
    {
        OpenTab("rich", "BtnShop");
        // To ask for a gift, to ask for a trade, to read what is new, to look at a new rival.
        var now = GameTime.getTime();
        // A request time of now means he has just asked and must wait, while 0 lies long enough
        // back to ask again. The third case thus counts the trade and the new lines, which makes
        // 2, and the last counts all four.
        foreach (var (request, trade, hasLines, hasRival, mark) in new[]
        {
            (now, now, false, false, 0), (0, now, false, false, 1), (now, 0, true, false, 2), (0, 0, true, true, 4),
        })
        {
            // He may ask for a part, for a trade, and finds something new in the chat and a new rival.
            (Me.daily.requestTs, Me.daily.tradeRequestTs) = (request, trade);
            (News.Bars.hasNewMsg, News.Challenge.challengeListRefresh) = (hasLines, hasRival);
            game.Play(1.2f);
            Assert.Equal(mark, Mark("BtnLegion"));
        }
        // The last case left four things to do, so the mark can only fall to 0 because he has no
        // legion.
        Me.clan = "";
        game.Play(1.2f);
        Assert.Equal(0, Mark("BtnLegion"));
    }

    [Fact]
    public void Marks_of_what_falls_due_come_while_another_tab_is_open()
    {
        EnterAs("veteran");
        // The crew falls due in 5 seconds. After 1.1 seconds neither tab has a mark; 6 more
        // seconds pass that time, and the free pack then adds the shop's mark.
        Both(static p => (p.daily.pack.free, p.daily.crewTs) = (false, GameTime.getTime() + 5));
        game.Play(1.1f);
        Assert.Equal((false, false), Marks());
        game.Play(6);
        Both(static p => p.daily.pack.free = true);
        game.Play(1.1f);
        Assert.Equal((true, true), Marks());
        // They lead on from page to page, and come to whoever waits there.
        Both(static p => p.daily.crewTs = GameTime.getTime() + 5);
        Tap("BtnShip", 2);
        Assert.False(game.Hand.Sees("GridTitle/Crew/SpriteMark"));
        game.Play(6);
        const string Docks = "ContainerShip(Clone)/Left/ItemLeft/GridTitle", Crews = "CrewModule(Clone)/Titles/GridTitle";
        foreach (var (pages, waits) in new[] { (Docks, "Crew"), (Crews, "Gain") })
        {
            // Exactly one title on the page may carry a mark. Tapping it opens the page the next
            // pass looks at: Crew among the docks, then Gain among the crews.
            Assert.Equal([waits], Rows(pages).Where(static page => page.Find("SpriteMark")!.Object.IsActive).Select(static page => page.Name));
            Tap($"{pages}/{waits}");
        }

        (bool, bool) Marks() => (Mark("BtnShop"), Mark("BtnShip"));
        // Hides the inherited Mark, which gives a count, because here it only matters whether the
        // mark is shown.
        bool Mark(string tab) => game.Hand.Find(tab).Transform.Child<SceneObject>("SpriteMark").Active;
    }

    [Fact]
    public void The_counters_follow_the_account_and_a_gain_counts_when_it_has_landed()
    {
        EnterAs("regular");
        game.Play(5);
        // Gold is kept as a number from before the changes, and the figures expected below are
        // reckoned from it.
        var (bar, gold) = (Root.topInfo!, Me.gold);
        Me.gold -= 70;
        game.Play(0.1f);
        Assert.Equal((gold - 70, TopInfo.Short(gold - 70)), (bar.goldRecord, Text("MenuGold/LabelNum")));

        // The account has the 500 at once, but a second after RefreshGold the bar still leaves
        // them out.
        Me.gold += 500;
        bar.RefreshGold();
        game.Play(1);
        Assert.Equal(gold - 70, bar.goldRecord);
        // What is bought meanwhile is paid at once.
        Me.gold -= 30;
        game.Play(0.1f);
        Assert.Equal(gold - 100, bar.goldRecord);
        game.Play(1);
        Assert.Equal(gold + 400, bar.goldRecord);
    }

    [Fact]
    public void Trophies_won_or_lost_lead_over_the_border_of_a_league()
    {
        EnterAs("regular");
        // Both cases cross the border in entry 4. The win goes from 20 below it to 5 above, from
        // league 4 to 5; the loss goes from 20 above it to 5 below, from league 5 to 4.
        foreach (var (change, leagues) in new[] { (25, 1), (-25, -1) })
        {
            // The result is set while the loading scene is up, so that the lobby already finds it
            // when it opens.
            GameCore.Instance.ToRerOdevi();
            game.Reach(() => game.Stage.SceneName == "NewLoading");
            (News.Bars.scoreChangeByBattle, News.League.arenaUp) = (change, leagues);
            var league = 5 + Math.Min(0, leagues);
            Both(p => (p.score, p.arena) = (GameDB.gameBase.ARENA.ARENA_LEVEL[4] + change / 5, league));
            game.ReachLobby();
            game.Play(0.5f);
            // Taking the change off again gives the figures from before the battle, which the bar
            // must still show at first.
            Shows("TopInfo", $"MenuArena/LabelNum {Me.score - change} | ArenaIcon top_arena_{Me.arena - leagues}");
            // Only the sign that fits may be seen: ArenaUp without ArenaDown after a win, and the
            // reverse after a loss.
            game.Reach(() => game.Hand.Sees("ArenaUp") == change > 0 && game.Hand.Sees("ArenaDown") == change < 0, 5,
                fault: $"{change} trophies don't show where they lead");
            game.Play(5);
            Shows("TopInfo", $"MenuArena/LabelNum {Me.score} | ArenaIcon top_arena_{Me.arena}");
            IsAsOpenedAnew([NewLobby], $"{change} trophies");
        }
    }

    [Fact]
    public void Whoever_leaves_home_early_finds_the_gains_in_the_bar()
    {
        EnterAs("regular");
        (News.Bars.goldAddByBattle, News.Bars.scoreChangeByBattle) = (100, 25);
        (News.League.arenaUp, News.Home.GCAnimationIndex) = (1, 0);
        // Tapped before the game plays on, so the gains have had no time to run their course at
        // home.
        game.Hand.Tap("BtnGlory");
        game.Play(1);
        Assert.Equal((Me.gold, Me.score), (Root.topInfo!.goldRecord, Root.topInfo.scoreRecord));
        // The news has to be used up as well: arenaUp goes from 1 back to 0, and GCAnimationIndex
        // from 0 to -1.
        Assert.Equal((0, -1), (News.League.arenaUp, News.Home.GCAnimationIndex));
    }

    [Fact]
    public void The_banner_tells_one_thing_at_a_time()
    {
        EnterAs("veteran");
        // The pushes are sent to a captain the server counts as online, so this wait comes before
        // them.
        game.ReachLive(() => Harbour.World.IsOnline(Me.id));
        Harbour.Change(() =>
        {
            // The name carries a colour code, and the banner must show it as plain " Wren ". The
            // second push is about his own team and must tell him nothing.
            Harbour.World.Push(Me.id, PushEvents.NEW_TEAM, new DonateRevOp { id = "p1", name = "[FF0000FF]Wren" });
            Harbour.World.Push(Me.id, PushEvents.NEW_TEAM, new DonateRevOp { id = Me.id, name = Me.name });
            Harbour.World.Push(Me.id, PushEvents.LEAGION_JOB, -1);
        });
        var banner = Root.topInfo!.receiveOnline;
        List<string> told = [];
        HearAll(game);
        game.Reach(() =>
        {
            // A hidden banner counts as an empty text, and a text is noted only when it differs
            // from the last. Two messages therefore make four entries: message, nothing, message,
            // nothing.
            var text = banner.Object.Active ? banner.Child<Label>("LabelDesc").Text : "";
            if (told.LastOrDefault("") != text) told.Add(text);
            return told.Count == 4;
        });
        // Which comes first is left to chance, and between them there is nothing.
        Assert.Single(told, static text => text.Contains(" Wren "));
        Assert.Single(told, static text => text.Contains("kicked out"));
        Assert.Equal(["", ""], told.Where(static text => text.Length == 0));
        // Of his own team he knows.
        game.Play(3);
        // Three seconds more would bring up a late message about his own team. The banner must
        // also be back at its starting place.
        Assert.False(banner.Object.Active);
        Assert.Equal(Vector3.Zero, banner.LocalPosition);
    }

    [Fact]
    public void Amounts_are_short_and_never_too_high()
    {
        // Thousands are cut and not rounded: 99,999 reads 99.99K, and 123,456 keeps a single
        // decimal as 123.4K.
        foreach (var (amount, shown) in new[]
        {
            (-5, "-5"), (999, "999"), (1000, "1K"), (1234, "1.23K"), (2100, "2.1K"), (99_999, "99.99K"), (123_456, "123.4K"),
            (2_500_000, "2.5M"), (99_999_999, "100M"), (2_100_000_000, "2.1B"),
        })
            Assert.Equal(shown, TopInfo.Short(amount));
        // Up to 20 there is one icon for each piece, and beyond that the number grows far more
        // slowly: 21 still gives 20, and 1000 and 1001 both give 50. A negative gain comes back
        // unchanged.
        foreach (var (gain, icons) in new[]
        {
            (-5, -5), (20, 20), (21, 20), (99, 33), (150, 35), (1000, 50), (1001, 50), (20_000, 100), (75_001, 150),
        })
            Assert.Equal(icons, TopInfo.GetMoveNum(gain));
    }
}
