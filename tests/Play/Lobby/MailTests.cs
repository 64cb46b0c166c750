/*
 * Plays the lobby's mail window by simulated taps, drags and typing, and compares what the rows
 * show, what is saved on the device and what the harbour's account holds. A letter waits in the
 * account's mails until the game fetches it, and leaves the account once it is saved on the
 * device. A test first starts the game or opens a tab, then changes data through helpers such as
 * Both and ChangeAccount, and lets time pass before it looks. Saved letters have to be in place
 * before MenuEmail is tapped, because the rows are made from them.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Clan;
using Tessarn.Game.Lobby.Mail;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Game.Ui.Windows;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Tessarn.Workbench.Screens;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>Letters, rewards, gift codes and blocked senders, played by pressing buttons.</summary>
public sealed class MailTests : LobbyTest
{
    /// <summary>
    /// The paths end in a slash so that a child's name can be put straight behind them.
    /// </summary>
    const string Mail = "PopEmail(Clone)/SpriteBg/", Sheets = Mail + "ScrollMail/TableMail/";
    const string Letter = "PopGiveGifts(Clone)/SpriteBg/", Gift = "PopGiftGem(Clone)/SpriteBg/";

    /// <summary>
    /// Looked up at each use, because the window is closed and opened again within a test. Its rows
    /// are letters, rewards or blocked captains, depending on the page.
    /// </summary>
    Transform Table => game.Hand.Find(Sheets.TrimEnd('/')).Transform;
    /// <summary>What others have written; above it stands what the harbour master has put up.</summary>
    IEnumerable<Transform> Letters() => Table.Children.Where(static row => row.Name != "ItemEN(Clone)");

    /// <summary>As a letter is kept on this device.</summary>
    static string Kept(string id, LegionNotice letter) => $$"""{"mailId":"{{id}}","category":"EMAIL","content":{{JSON.Dump(letter)}}}""";

    /// <summary>A letter from somebody, so many seconds old.</summary>
    static string Old(long age, string id = "old", string text = "") =>
        Kept(id, new() { id = "x", region = "SE", ts = GameTime.getTime() - age, msgType = (int)BaseMsgType.Gift, content = text });

    /// <summary>Wren writes to the player, and turns him away from a legion.</summary>
    void HearFromWren(int gems) => Harbour.Change(() =>
    {
        // Two letters leave here, a gift and then a refusal, so callers wait for the saved count
        // to grow by two.
        var wren = World.Accounts.Add(Newcomer.New(World, "SE"));
        wren.player.name = "Wren";
        Post.Give(World, World.Accounts.Open(Me.id)!, wren.player, "Fair winds!", gems);
        Post.Deliver(World, Me.id, "EMAIL", new LegionNotice
        {
            id = wren.Id, name = "Wren", clanName = "Low Water", region = "SE", ts = World.Now, msgType = (int)BaseMsgType.AskClan,
        });
    });

    [Fact]
    public void Letters_are_kept_for_a_week_and_those_with_diamonds_bring_them_at_once()
    {
        game = StartInLobby("--account", "veteran");
        // The veteran has a letter of his own coming. It must have arrived before the saved list
        // is emptied, or it would spoil the counts below.
        game.ReachLive(() => Harbour.World.IsOnline(Me.id) && TessarnFileMgr.Instance.LoadEmail().Count == 1);
        TessarnFileMgr.Instance.SaveEmail([]);
        TessarnFileMgr.Instance.SaveHasEmail(false);
        // Waiting rewards light the same mark as letters do, so they have to go before its absence
        // means anything.
        Both(static p => p.reward = []);
        game.Play(2);
        var gem = Me.gem;
        Assert.False(game.Hand.Sees("MenuEmail/SpriteMark"));
        // Nobody can read this one, and it must not stop the others.
        ChangeAccount(static account => account.mails.Add(new() { mailId = "broken", category = "EMAIL", content = "[1]" }));
        HearFromWren(gems: 60);
        // Two letters are saved although three were waiting: the broken one is dropped, yet it
        // leaves the account with the others. The 60 diamonds are credited before the window has
        // been opened.
        game.ReachLive(() => TessarnFileMgr.Instance.LoadEmail().Count == 2 && OwnAccount.mails.Count == 0 && Me.gem == gem + 60);
        const int Week = 7 * 86400;
        // Two letters are just over a week old and one is a minute short of it, which leaves the
        // test that minute to get to the window.
        TessarnFileMgr.Instance.SaveEmail([Old(Week + 1, "old0"), Old(Week + 2, "old1"), Old(Week - 60, "old2"), .. TessarnFileMgr.Instance.LoadEmail()]);

        game.Play(1);
        Assert.True(game.Hand.Sees("MenuEmail/SpriteMark"));
        Tap("MenuEmail");
        // Rows run from the last saved letter to the first: Wren's refusal, Wren's gift, then
        // old2. With old0 and old1 gone, three of the five are left.
        Assert.Equal(["ItemEM(Clone)", "ItemEG(Clone)", "ItemEG(Clone)"], Letters().Select(static letter => letter.Name));
        var letter = Table.Children.First(static row => row.Name == "ItemEG(Clone)");
        letter.Shows("LabelContent Fair winds! | Foot/ItemGiftInfo + | Foot/ItemGiftInfo/TableGift/LabelGift 60");
        // The drag scrolls the table so that the foot of the gift's sheet can be reached. The path
        // below finds the first ItemEG row, which is Wren's and not old2.
        game.Hand.Drag(Sheets + "ItemEM(Clone)", new(0, 400));
        game.Play(1);
        Tap(Sheets + "ItemEG(Clone)/Foot/ItemSenderInfo/BtnPlayerInfo");
        Assert.Equal("Wren", Read("PlayerWindow(Clone)", "NameLabel"));
        Press(Escape);
    }

    [Fact]
    public void Who_is_blocked_writes_no_more_until_he_is_forgiven()
    {
        game = StartInLobby("--account", "veteran");
        game.ReachLive(() => World.IsOnline(Me.id) && TessarnFileMgr.Instance.LoadEmail().Count == 1);
        // One letter a day old replaces what was saved, so with Wren's two there are three.
        TessarnFileMgr.Instance.SaveEmail([Old(86400)]);
        Both(static p => p.reward = []);
        HearFromWren(gems: 0);
        game.ReachLive(() => TessarnFileMgr.Instance.LoadEmail().Count == 3 && OwnAccount.mails.Count == 0);
        Tap("MenuEmail");
        game.Hand.Drag(Sheets + "ItemEM(Clone)", new(0, 400));
        game.Play(1);
        // The old letter is an ItemEG row too, so Wren's is picked by its text and not by its
        // path.
        Tap(Letters().Single(static letter => letter.Read("LabelContent") == "Fair winds!").Find("Foot/BtnReport")!);
        Tap("PopCrewConfirm(Clone)/SpriteBg/BtnConfirm");
        // What he did for the legion is told all the same.
        Assert.Equal(["ItemEG(Clone)", "ItemEM(Clone)"], Letters().Select(static letter => letter.Name).Order());
        // The gift letter is gone from the device as well, not just from the table.
        Assert.Equal(2, MailSystem.Load().Count);

        // Quill goes in front of Wren and was blocked an hour earlier, yet the page below shows
        // Wren first.
        ChangeAccount(account => account.ignored.Insert(0, new() { id = "p0", name = "Quill", region = "US", ts = Harbour.World.Now - 3600 }));
        // Who goes back at once finds letters there, and nobody else.
        var mail = game.Stage.FindAny<EmailPop>()!;
        var letters = Table.ChildCount;
        // Page 3 is the blacklist and page 0 the inbox, as the captions below confirm. No frame
        // passes between the two calls, so whatever the blacklist brings comes when the inbox is
        // already chosen again, and must add no row to it.
        mail.SetNowSelect(3);
        mail.SetNowSelect(0);
        game.Play(1);
        Assert.Equal((letters, false), (Table.ChildCount, game.Hand.Sees(Sheets + "ItemEB(Clone)")));
        var pages = Rows(Mail + "GridMenu").Select(static key => Caption(key.Object));
        Assert.Equal(["Inbox", "Rewards", "Gift code", "Blacklist"], pages);
        Tap(Mail + "GridMenu/Blacklist");
        // Each round compares the list and then forgives the captain in the first row: Wren, then
        // Quill. The third round finds nobody and taps nothing.
        foreach (var left in new string[][] { ["Wren | SE", "Quill | US"], ["Quill | US"], [] })
        {
            Table.Children.Shows("LabelName | SpriteRegion", left);
            Assert.Equal(left.Length, OwnAccount.ignored.Count);
            // The note about an empty list must stay hidden as long as somebody is listed, and the
            // loading sign must be gone in every round.
            Shows("PopEmail(Clone)", $"LabelEmpty {(left.Length > 0 ? "-" : "You have blocked nobody")} | ItemLoading -");
            if (left.Length > 0) Tap(Sheets + "ItemEB(Clone)/BtnRemove");
        }
        // There is nothing new in the next lobby.
        Press(NewLobby);
        Assert.False(game.Hand.Sees("MenuEmail/SpriteMark"));
    }

    [Fact]
    public void A_letter_is_laid_out_from_the_side_on_which_it_begins()
    {
        const string Arabic = "معركة رائعة!";
        game = StartInLobby("--account", "veteran");
        // Sixty times 13 characters make 780, enough to wrap over many lines and stretch the
        // sheet.
        var longText = string.Concat(Enumerable.Repeat("Good battle! ", 60));
        TessarnFileMgr.Instance.SaveEmail([Old(0, "0", "Good battle!"), Old(0, "1", Arabic), Old(0, "2", longText)]);
        game.Play(2);
        Tap("MenuEmail");
        var letters = Table.Children.Where(static row => row.Name == "ItemEG(Clone)").ToList();
        // Makes sure that the right-to-left case is among the rows, with its text as it was saved;
        // otherwise the loop could pass without testing it.
        Assert.Single(letters, static letter => letter.Child<Label>("LabelContent").Text == Arabic);
        foreach (var letter in letters)
        {
            var text = letter.Child<Label>("LabelContent");
            // Y grows upwards, so a text below the top of its sheet has a negative Y. A text 100
            // high at -40 ends 140 below the top, and that must be less than the height of the
            // sheet.
            var (end, sheet) = (text.Height - text.Transform.LocalPosition.Y, letter.Object.Get<Widget>()!.Height);
            Assert.True(end < sheet, "The text runs out of its sheet");
            // The sender sits deeper in the tree, so its position is first brought into the
            // letter's own space and then negated, to be measured downwards like the end of the
            // text.
            var sender = -letter.ToLocal(letter.Child<Transform>("Foot/ItemSenderInfo/ItemNC").Position).Y;
            Assert.True(end < sender && sender < sheet, "Its sender doesn't stand below the text");
            var title = letter.Child<Label>("ItemTopInfo/LabelTitle");
            var isBeforeStamp = title.Transform.Position.X < letter.Child<Transform>("Stamp").Position.X;
            // The Arabic letter has its title to the right of the stamp and aligned right; the
            // other two are the mirror image.
            Assert.Equal(text.Text == Arabic ? (false, Align.Right) : (true, Align.Left), (isBeforeStamp, title.Align));
        }
    }

    [Fact]
    public void Rewards_fill_the_counters()
    {
        const string Mark = "MenuEmail/SpriteMark", PageMark = Mail + "GridMenu/Rewards/SpriteMark";
        OpenTab("veteran", "MenuEmail", static player => player.reward =
            [new() { title = "Welcome aboard", gold = 300, gem = 50 }, new() { title = "Welcome aboard", gem = 7 }]);
        // Taken before anything is collected; both sums below are measured from here.
        var before = Owned;
        Assert.True(game.Hand.Sees(PageMark));
        Tap(Mail + "GridMenu/Rewards");
        // The second reward goes first, which shows that a button pays out its own row: 7 diamonds
        // and no gold.
        Tap(Table.GetChild(1).Find("BtnGet")!, 3);
        Assert.Equal(new(Gems: 7), Since(before));
        Assert.Equal(1, Table.ChildCount);
        // One reward is still waiting, so the mark in the menu stays until that is taken too.
        Assert.True(game.Hand.Sees(Mark));
        Tap(Sheets + "ItemER(Clone)/BtnGet", 3);
        // Both rewards together: 300 gold, and 50 + 7 diamonds.
        Assert.Equal(new(Gold: 300, Gems: 57), Since(before));
        Assert.Equal(0, Table.ChildCount);
        Assert.False(game.Hand.Sees(PageMark));
        Assert.False(game.Hand.Sees(Mark));
        Assert.Equal((Me.gold, Me.gem), (game.Lobby.topInfo!.goldRecord, game.Lobby.topInfo.gemRecord));
        Assert.Equal("No rewards are waiting", Read("PopEmail(Clone)", "LabelEmpty"));
        Tap(Mail + "GridMenu/Code");
        // The code page has no list, so the note about emptiness has to disappear when the page
        // changes.
        Assert.Equal("-", Read("PopEmail(Clone)", "LabelEmpty"));
    }

    /// <summary>His team may sail meanwhile.</summary>
    [Fact]
    public void A_gift_is_the_players_even_if_its_lobby_has_gone_before_it_comes()
    {
        OpenTab("veteran", "MenuEmail");
        Tap(Mail + "GridMenu/Code");
        // The field takes what is typed as soon as its page opens, without a tap. Small letters
        // will do, though the gift is listed in capitals.
        game.Hand.Type("fairwind");
        var before = Me.gem;
        // Pressed but not yet released: the request goes out only on release, which lets the
        // change of scene be ordered in between.
        game.Hand.Press(Mail + "ItemGift/BtnConfirm");
        // It goes with the frame in which he lets go of the key: no answer comes before the next one.
        game.Stage.LoadScene("NewOutside");
        game.Hand.Release();
        game.Play(2);
        // One request went out, and its diamonds reached the player although the window that asked
        // was gone.
        Assert.Equal((1, before + Notices.Gifts["FAIRWIND"].gem), (Asked("giftCode"), Me.gem));
    }

    [Fact]
    public void A_gift_code_brings_what_it_stands_for()
    {
        OpenTab("veteran", "MenuEmail", static player => player.reward = []);
        Tap(Mail + "GridMenu/Code");
        game.Hand.Type(" 12345 ");
        Tap(Mail + "ItemGift/BtnConfirm");
        // Five digits between blanks are not sent at all. With three more typed behind them the
        // code is asked for, this time by Enter.
        Assert.Equal(0, Asked("giftCode"));
        Tap(Mail + "ItemGift/SpriteUN");
        game.Hand.Type("678");
        game.Hand.Strike(Key.Enter);
        game.Play(1);
        Assert.Equal(1, Asked("giftCode"));

        var field = game.Hand.Find(Mail + "ItemGift/SpriteUN").Get<TextInput>()!;
        // Emptied by hand, or the next code would be typed behind the rejected one.
        field.Value = "";
        var (before, gift) = (Owned, Notices.Gifts["FAIRWIND"]);
        Tap(Mail + "ItemGift/SpriteUN");
        game.Hand.Type("fairwind");
        Tap(Mail + "ItemGift/BtnConfirm", 2);
        // It counts when the chest has been seen.
        var top = game.Lobby.topInfo!;
        // The player already owns the gift here, while the counters still show the state without
        // it. Gold is reckoned back from what he has now and not from the earlier amount, because
        // it may have grown meanwhile.
        Assert.Equal((Me.gold - gift.gold, before.Gems), (top.goldRecord, top.gemRecord));
        SeeChest(before with { Gold = before.Gold + gift.gold });
        game.Play(3);
        var gain = Since(before);
        // Diamonds must match exactly; gold only has to have grown by at least the gift.
        Assert.Equal((gift.gem, true), (gain.Gems, gain.Gold >= gift.gold));
        Assert.Equal((Me.gold, Me.gem), (top.goldRecord, top.gemRecord));
        Assert.Equal("", field.Value);
        Tap(Mail + "ItemGift/SpriteUN");
        game.Hand.Type("fullsail");
        game.Hand.Strike(Key.Enter);
        game.Play(2);
        // This code brings both passes. The pattern also fails if there is no passport.
        Assert.True(Me.passport is { gold_pass: true, diamond_pass: true });
    }

    [Fact]
    public void A_letter_costs_its_postage_and_no_diamond_more_than_there_are()
    {
        game = StartInLobby("--account", "vip");
        var (fee, share) = (GameDB.gameBase.MAIL_FEE, GameDB.gameBase.MAIL_FEE_RATE);
        // Postage is a fixed fee plus a share of the diamonds sent. With a fee of 100 and a share
        // of 0.1, for instance, 2,000 diamonds would cost 300 postage and 2,300 in all.
        var (postage, all) = ((int)(fee + 2000 * share), (int)(2000 + fee + 2000 * share));
        // One diamond short of the whole price, so the gift itself can be put in but the letter
        // can't be sent.
        Both(player => (player.gem, player.giftMail) = (all - 1, true));
        var friend = "";
        Harbour.Change(() => friend = World.Accounts.Add(Newcomer.New(World, "SE")).Id);
        var closed = 0;
        Open.PopGiveGifts(game.Lobby);
        game.Stage.FindAny<GiveGiftsPop>()!.Show(() => closed++, friend);
        // Nothing is written or put in yet, so there is nothing to send.
        Assert.False(CanSend());
        // Diamonds that were put in can be taken out again.
        Tap(Letter + "SpriteGift/ItemNoGift/BtnGift");
        foreach (var key in new[] { "BtnUp", "BtnConfirm" }) Tap(Gift + key);
        Tap(Letter + "SpriteGift/ItemHasGift/BtnDelete");
        // With the gift taken out, the price falls back to the bare fee.
        Shows("PopGiveGifts(Clone)", $"LabelGift - | LabelCost {fee}");
        Tap(Letter + "SpriteGift/ItemNoGift/BtnGift");
        // No more than he has.
        foreach (var key in new[] { "BtnUp", "BtnUp", "BtnUp", "BtnConfirm", "BtnDown" }) Tap(Gift + key);
        // The third step up went beyond what he has, so BtnConfirm left the window open, and
        // BtnDown brought the amount back to 2,000.
        Shows("PopGiftGem(Clone)", $"LabelNum 2,000 / 100,000 | LabelDesc Postage: {share * 100:0}%");
        Tap(Gift + "BtnConfirm");
        Shows("PopGiveGifts(Clone)", $"ItemHasGift/LabelGift 2,000 | LabelPostage Postage: {postage} | BtnSend/LabelCost {all:#,0}");
        Assert.False(CanSend());
        // Who looks at them again finds them there.
        Tap(Letter + "SpriteGift/ItemHasGift/BtnModify");
        // Confirmed without a change: had the window begun again at nothing, the gift would be
        // lost and the letter below would arrive without its 2,000.
        Tap(Gift + "BtnConfirm");
        // The missing diamond is added, so he has exactly the price and ends with none.
        Both(player => player.gem = all);
        Assert.True(CanSend());
        Tap(Letter + "BtnSend");
        Assert.Equal((0, 1), (Me.gem, closed));
        // The receiver gets the full 2,000, since postage comes on top and is not taken out of the
        // gift. On the server the content is JSON text and has to be parsed.
        Assert.Equal(2000, JSON.Load(Harbour.World.Accounts.Find(friend)!.mails.Single().content)["gem"]!.Make<int>());

        bool CanSend()
        {
            // The window needs a moment to bring the button in line with the diamonds before its
            // collider tells whether it can be pressed.
            game.Play(0.1f);
            return game.Hand.Find(Letter + "BtnSend").Get<BoxCollider>()!.Enabled;
        }
    }

    [Fact]
    public void A_letter_that_can_t_be_kept_here_stays_on_the_server()
    {
        game = StartInLobby("--account", "veteran");
        game.ReachLive(() => TessarnFileMgr.Instance.LoadEmail().Count == 1 && OwnAccount.mails.Count == 0);
        ChangeAccount(account => Post.Give(World, account, Newcomer.New(World, "SE").player, "Fair winds!", 0));
        // Saving goes through a file of this name, and a directory standing in its place makes the
        // writing fail.
        var obstacle = Directory.CreateDirectory(Path.Combine(DataFolder, TessarnFileMgr.ConstSavePath + ".new"));
        Fetch();
        // The new letter is neither saved nor taken from the account, so nothing is lost by the
        // failure.
        Assert.Equal((1, 1), (MailSystem.Load().Count, OwnAccount.mails.Count));
        obstacle.Delete();
        Fetch();
        // The next fetch brings the same letter again, and only now does it leave the account.
        Assert.Equal((2, 0), (MailSystem.Load().Count, OwnAccount.mails.Count));

        void Fetch()
        {
            MailSystem.Instance.GetMails();
            game.Play(2);
        }
    }

    [Fact]
    public void Where_nothing_can_be_kept_the_game_says_so_once_and_letters_stay_on_the_server()
    {
        // A file stands where a parent folder is needed, so the data folder asked for below can't
        // be created.
        var obstacle = Path.Combine(Directory.CreateDirectory(DataFolder).FullName, "file");
        File.WriteAllText(obstacle, "");
        game = StartGame("--account", "veteran", "--data", Path.Combine(obstacle, "game"));
        // The folder the game really uses, which is not the one asked for. It is noted here so
        // that it can be deleted at the end, even after a failed assertion.
        var folder = LaunchSettings.Current.DataFolder;
        try
        {
            game.Reach(TipTools.HasDailog, 5);
            game.Play(10);
            // However long he waits, the game stays at the login until the message is answered.
            Assert.Equal("NewLogin", game.Stage.SceneName);
            game.Hand.Strike(Key.Enter);
            // The second start gets to the lobby without another answer. The letter is there
            // again, once and not twice, and still on the server.
            for (var start = 0; start < 2; start++)
            {
                game.ReachLobby();
                game.Play(2);
                Assert.Equal((1, 1), (MailSystem.Load().Count, OwnAccount.mails.Count));
                GameCore.Instance.ReStart();
                game.Reach(() => game.Stage.SceneName == "NewLogin");
            }
        }
        finally { Directory.Delete(folder, recursive: true); }
    }

    [Fact]
    public void Letters_and_rewards_say_from_whom_they_come_and_what_they_bring()
    {
        OpenTab("vip", "BtnShip", static p => p.reward =
            [new() { title = "Welcome aboard", gem = 50, gold = 300 }, new() { title = "Welcome aboard", gem = 1200 }]);
        // What the harbour master has put up is new to him.
        Assert.True(TessarnFileMgr.Instance.LoadHasEmail());
        Tap("MenuEmail");
        // A label that isn't shown reads as a dash, so only texts longer than one character count
        // as notices.
        Assert.Equal(Me.noticeIds!.Count, Table.Children.Count(static letter => letter.Read("LabelContent").Length > 1));
        Press(Escape);
        var now = GameTime.getTime();
        TessarnFileMgr.Instance.SaveNoticeContents(
        [
            new() { title = "Regatta", content = "Sail!", url = "https://example.com", urlTitle = "Read more" },
            new() { title = "Calm", content = "Rest." },
        ]);
        // There are two gifts, one with diamonds and one without, to see the diamonds shown and
        // left out.
        BaseMsgType[] kinds = [BaseMsgType.Kick, BaseMsgType.AskClan, BaseMsgType.Leader, BaseMsgType.Clear, BaseMsgType.Gift, BaseMsgType.Gift];
        // Letter 5 is 5 * 3600 + 1800 = 19,800 seconds old and reads "5h 30m ago". The text holds
        // as long as the window opens within a minute.
        TessarnFileMgr.Instance.SaveEmail([.. kinds.Select((kind, i) => Kept($"{i}", new()
        {
            id = $"p{i}", name = $"Captain {i}", clan = "c1", clanName = $"Legion {i}", region = i % 2 == 0 ? "SE" : "US",
            ts = now - 3600 * i - 1800, msgType = (int)kind, content = $"Ahoy {i}", gem = i == 5 ? 60 : 0,
        }))]);
        Tap("MenuEmail");
        // Notices come first, then the letters from the last saved to the first, whatever their
        // age. An empty cell is a label without text, a dash one that isn't shown.
        Table.Children.Shows("""
            LabelTitle                        | LabelContent                             | LabelTime  | SpriteRegion | ItemNC/LabelName | ItemNC/LabelClan | LabelGift | BtnURL/LabelBN
            Regatta                           | Sail!                                    | -          | -            | -                | -                | -         | Read more
            Calm                              | Rest.                                    | -          | -            | -                | -                | -         | -
            A letter for you                  | Ahoy 5                                   | 5h 30m ago | US           | Captain 5        | Legion 5         | 60        | -
            A letter for you                  | Ahoy 4                                   | 4h 30m ago | SE           | Captain 4        | Legion 4         | -         | -
            You were kicked out of the legion | Sorry, we decided to let you go.         | 3h 30m ago | US           |                  | Legion 3         | -         | -
            You have been promoted            | New Commander: You                       | 2h 30m ago | SE           |                  | Legion 2         | -         | -
            Join request rejected             | Captain 1 has rejected your join request | 1h 30m ago | US           | Captain 1        | Legion 1         | -         | -
            You were kicked out of the legion | Sorry, we decided to let you go.         | 30m ago    | SE           | Captain 0        | Legion 0         | -         | -
            """);
        var recorder = new Recorder();
        // The recorder takes the platform's place and notes the address instead of opening it.
        game.Stage.Platform = recorder;
        Tap("ItemEN(Clone)/BtnURL");
        Assert.Equal(["https://example.com"], recorder.Told);
        Tap(Mail + "GridMenu/Rewards");
        Table.Children.Shows("""
            ItemProduct/LabelNum | ItemProduct/SpriteIcon | ItemGold/LabelNum | ItemGold/SpriteIcon
            50                   | gem_icon               | 300               | gold_icon
            1200                 | gem_icon               | -                 | -
            """);
    }

    [Fact]
    public void A_letter_from_a_captain_s_card_goes_to_that_captain()
    {
        const string Card = "PlayerWindow(Clone)", Write = Card + "/SpriteBg/Shown/Keys/EmailBtn";
        OpenTab("rich", "BtnLegion");
        Account ines = null!;
        // The account is held on to, so that what arrives in its mails can be read directly below.
        Harbour.Change(() => (ines = World.Accounts.Open(AccountOf("Ines K"))!).isComputer = false);
        Tap("InfoBtn");
        Tap(Root.Object.AllBelow<MemberBox>().Find(static box => box.nameLabel.Text == "Ines K")!.box.Transform);
        // Whoever thinks better of it is back at the card.
        Tap(Write);
        Tap(Letter + "BtnClose");
        // Closing the window sends nothing and leads back to the same card.
        Assert.Equal((0, "Ines K"), (Asked("sendMail"), Read(Card, "NameLabel")));
        Tap(Write);
        Shows("PopGiveGifts(Clone)", $"LabelReceiver Ines K | LabelOwn 1,000,000 | LabelCost {GameDB.gameBase.MAIL_FEE}");
        Tap(Letter + "Field");
        game.Hand.Type("Ahoy!");
        Tap(Letter + "BtnSend");
        var letter = JSON.toClass<LegionNotice>(ines.mails.Single().content);
        Assert.Equal((Me.name, Me.clanName, "Ahoy!"), (letter.name, letter.clanName, letter.content));
        // Without diamonds in it, a letter costs the fee alone.
        Assert.Equal(1_000_000 - GameDB.gameBase.MAIL_FEE, Me.gem);
        Assert.Equal(("Ines K", Me.gem), (Read(Card, "NameLabel"), Root.topInfo!.gemRecord));
        Both(static p => p.extData.vip = null);
        // The wait is short so that the warning is still on the screen when it is read.
        Tap(Write, 0.3f);
        Assert.Null(Find("PopGiveGifts(Clone)"));
        Assert.Equal("Only VIP captains send letters.", Warning);
        // Nobody writes to himself.
        ClanWindowMag.inst!.OpenWindow(ClanWindowType.Player, Me.id);
        game.Play(1);
        Shows(Card, $"NameLabel {Me.name} | EmailBtn -");
    }
}
