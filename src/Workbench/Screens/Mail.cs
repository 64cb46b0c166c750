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
        TessarnFileMgr.Instance.SaveNoticeContents([new() { title = Written("The regatta has begun", "海上竞赛开始了", "انطلق سباق السفن"), url = "https://example.com", urlTitle = Written("Read more", "了解更多", "اقرأ المزيد"),
            content = Written("Every chest that you win until Sunday carries the colours of the regatta and holds twice the crystals. Team battles count double.",
                "周日前赢得的宝箱都会换上竞赛配色，里面的水晶翻倍。组队战斗按两场计算。", "كل صندوق تربحه حتى يوم الأحد يحمل ألوان السباق وفيه ضعف البلورات. وتُحسب معارك الفرق مرتين.") }]);
        var now = GameTime.getTime();
        TessarnFileMgr.Instance.SaveEmail([
            Kept(1, new() { name = "Halloran", clan = "1", clanName = "Iron Tide", region = "US", ts = now - 400000, msgType = (int)BaseMsgType.AskClan }),
            Kept(2, new() { name = "Ines_K", clan = "1", clanName = "Night Watch", region = "SE", ts = now - 200000, msgType = (int)BaseMsgType.Leader }),
            Kept(3, new() { id = "7", name = "Deepwater_77", region = "BR", ts = now - 9000, msgType = (int)BaseMsgType.Gift, content = Written("Good battle!", "打得漂亮！", "معركة رائعة!") }),
            Kept(4, new() { id = "8", name = "Ines_K", clan = "1", clanName = "Night Watch", region = "FR", ts = now - 300, msgType = (int)BaseMsgType.Gift, gem = 60, content = Letter }),
        ]);
        Make<EmailPop>(lobby).Show(lobby);
    }

    /// <summary>Gems have come while the player reads.</summary>
    public static void PopEmailGift(MasterControl lobby)
    {
        PopEmail(lobby);
        lobby.player!.gem -= 500;
        lobby.topInfo!.RefreshGemNotPlay(lobby.player.gem);
        News.Mail.hasGiftMail = true;
    }

    public static void PopEmailRewards(MasterControl lobby)
    {
        Make<EmailPop>(lobby, "PopEmail").Show(lobby);
        lobby.player!.reward = [new() { title = "Welcome aboard", gem = 50, gold = 300 }, new() { title = "Welcome aboard", gem = 1200 }];
        lobby.Stage.FindAny<EmailPop>()!.SetNowSelect(1);
    }

    public static void PopEmailCode(MasterControl lobby)
    {
        Make<EmailPop>(lobby, "PopEmail").Show(lobby);
        lobby.Stage.FindAny<EmailPop>()!.SetNowSelect(2);
    }

    public static void PopGiveGifts(MasterControl lobby)
    {
        lobby.player!.giftMail = true;
        News.Mail.receiver = "Deepwater_77";
        Make<GiveGiftsPop>(lobby).Show(lobby, "1", null);
    }

    public static void PopGiveGiftsWritten(MasterControl lobby)
    {
        PopGiveGifts(lobby);
        var letter = lobby.Stage.FindAny<GiveGiftsPop>()!;
        letter.labelInput.Value = Letter;
        letter.labelInput.IsSelected = true;
    }

    public static void PopGiftGem(MasterControl lobby) => Make<GiftGemPop>(lobby).Show(static _ => { }, 37000);

    static string Letter => Written(
        "Take these for the cruiser you are building. See you on the strait tonight, and bring the torpedoes! We gather at eight behind the lighthouse, destroyers sail first.",
        "这些给你正在建造的巡洋舰。今晚海峡见，记得带上鱼雷！我们八点在灯塔后面集合，驱逐舰先走，你守住左翼。",
        "خذ هذه للطراد الذي تبنيه. نلتقي الليلة في المضيق، ولا تنس الطوربيدات! نجتمع عند الثامنة خلف المنارة، والمدمرات تبحر أولاً.");

    /// <summary>What somebody who speaks the player's language would write.</summary>
    static string Written(string english, string chinese, string arabic) => TextTool.Instance.currentLanguage switch { "zh" => chinese, "ar" => arabic, _ => english };

    static string Kept(int id, LegionNotice letter) => $$"""{"mailId":"{{id}}","category":"EMAIL","content":{{JSON.Dump(letter)}}}""";
}
