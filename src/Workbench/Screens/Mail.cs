/*
 * Fills the mailbox with sample notices and letters and opens it on its different pages, and opens
 * the windows for writing a letter and for giving gems. Letters and notices are saved through
 * TessarnFileMgr before the window is made, in the form that Kept builds. The other variants open
 * the window first and then choose a page or change the player. Texts go through Written, which is
 * given English, Chinese and Arabic.
 */
using Tessarn.Game.Lobby.Mail;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;

namespace Tessarn.Workbench.Screens;

static partial class Open
{
    public static void PopEmail(MasterControl lobby)
    {
        TessarnFileMgr.Instance.SaveNoticeContents([new()
        {
            title = Written("The regatta has begun", "海上竞赛开始了", "انطلق سباق السفن"),
            url = "https://example.com",
            urlTitle = Written("Read more", "了解更多", "اقرأ المزيد"),
            content = Written(
                "Every chest that you win until Sunday carries the colours of the regatta and holds twice the crystals. Team battles count double.",
                "周日前赢得的宝箱都会换上竞赛配色，里面的水晶翻倍。组队战斗按两场计算。",
                "كل صندوق تربحه حتى يوم الأحد يحمل ألوان السباق وفيه ضعف البلورات. وتُحسب معارك الفرق مرتين."),
        }]);
        // One reading of the clock serves the four letters, so their ages keep their distance:
        // from 400000 for the first down to 300 for the last.
        var now = GameTime.getTime();
        TessarnFileMgr.Instance.SaveEmail([
            Kept(1, BaseMsgType.AskClan, new() { name = "Halloran", clan = "1", clanName = "Iron Tide", region = "US", ts = now - 400000 }),
            Kept(2, BaseMsgType.Leader, new() { name = "Ines_K", clan = "1", clanName = "Night Watch", region = "SE", ts = now - 200000 }),
            Kept(3, BaseMsgType.Gift, new()
            {
                id = "7", name = "Deepwater_77", region = "BR", ts = now - 9000, content = Written("Good battle!", "打得漂亮！", "معركة رائعة!"),
            }),
            Kept(4, BaseMsgType.Gift, new()
            {
                id = "8", name = "Ines_K", clan = "1", clanName = "Night Watch", region = "FR", ts = now - 300, gem = 60, content = Letter,
            }),
        ]);
        Make<EmailPop>(lobby).Show(lobby);
    }

    /// <summary>Gems have come while the player reads.</summary>
    public static void PopEmailGift(MasterControl lobby)
    {
        PopEmail(lobby);
        // The player's count drops by 500 and the top bar takes the lower number before the gift
        // is announced, so there is a gain to show when the gems come.
        lobby.player!.gem -= 500;
        lobby.topInfo!.RefreshGemNotPlay(lobby.player.gem);
        News.Mail.hasGiftMail = true;
    }

    public static void PopEmailRewards(MasterControl lobby)
    {
        Make<EmailPop>(lobby, "PopEmail").Show(lobby);
        // The rewards have to be on the player before the page for them is chosen in the next
        // step. One holds gems and gold, the other gems alone.
        lobby.player!.reward = [new() { title = "Welcome aboard", gem = 50, gold = 300 }, new() { title = "Welcome aboard", gem = 1200 }];
        lobby.Stage.FindAny<EmailPop>()!.SetNowSelect(EmailPop.BTN_AC);
    }

    public static void PopEmailCode(MasterControl lobby)
    {
        Make<EmailPop>(lobby, "PopEmail").Show(lobby);
        lobby.Stage.FindAny<EmailPop>()!.SetNowSelect(EmailPop.BTN_GIFT);
    }

    public static void PopGiveGifts(MasterControl lobby)
    {
        // Set before the letter is opened, so that the window finds gifts by mail allowed.
        lobby.player!.giftMail = true;
        lobby.WriteLetter("1", "Deepwater_77", null, null);
    }

    public static void PopGiveGiftsWritten(MasterControl lobby)
    {
        PopGiveGifts(lobby);
        // Looks for the window right after PopGiveGifts, which works only while WriteLetter puts
        // it on the stage at once.
        var letter = lobby.Stage.FindAny<GiveGiftsPop>()!;
        letter.labelInput.Value = Letter;
        letter.labelInput.IsSelected = true;
    }

    public static void PopGiftGem(MasterControl lobby) => Make<GiftGemPop>(lobby).Show(static _ => { }, 37000);

    /// <summary>A letter as the game keeps it.</summary>
    static string Kept(int id, BaseMsgType kind, LegionNotice letter)
    {
        // The kind is written into the letter before it is dumped, so the JSON carries it.
        letter.msgType = (int)kind;
        // With two dollar signs, single braces are plain text and double ones insert a value. The
        // letter goes in as a JSON object, not as a quoted string, while the id is quoted.
        return $$"""{"mailId":"{{id}}","category":"EMAIL","content":{{JSON.Dump(letter)}}}""";
    }
}
