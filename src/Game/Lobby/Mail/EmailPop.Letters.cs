using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.Mail;

// What lies in the inbox.
partial class EmailPop
{
    void AddNotice(NoticeContent notice)
    {
        var row = Row("ItemEN");
        // They come in the player's language.
        row.Child<Label>("LabelTitle").Text = notice.title ?? "";
        row.Child<Label>("LabelContent").Text = notice.content ?? "";
        var open = row.Child<EventTrigger>("BtnURL");
        open.Object.Active = !string.IsNullOrEmpty(notice.url);
        open.Child<Label>("LabelBN").Text = notice.urlTitle ?? "";
        BtnBindChangeEvent(open, () => Stage.Platform.OpenAddress(notice.url!));
    }

    void AddLetter(LegionNotice letter)
    {
        switch ((BaseMsgType)letter.msgType)
        {
            case BaseMsgType.Kick or BaseMsgType.Clear:
                AddLegionLetter(letter, "You've been kicked out from the legion", "Sorry, we made a decision to kick you out from the legion");
                break;
            case BaseMsgType.AskClan:
                AddLegionLetter(letter, "Join request rejected", "{0} has rejected your join request", TextTool.Instance.Filter(letter.name, out _));
                break;
            case BaseMsgType.Leader:
                AddLegionLetter(letter, "You have been promoted", "{0} has been promoted to Leader", TextTool.Instance.LanguageForUI("You"));
                break;
            case BaseMsgType.Gift: AddGift(letter); break;
        }
    }

    void AddLegionLetter(LegionNotice letter, string title, string text, params object?[] values)
    {
        var row = Row("ItemEM");
        row.Child<Label>("ItemTopInfo/LabelTitle").SetText(title);
        row.Child<Label>("LabelContent").SetText(text, values);
        // Who was decided about by the legion as a whole reads its name alone.
        var isFromLegion = (BaseMsgType)letter.msgType is BaseMsgType.Leader or BaseMsgType.Clear;
        ShowSender(row, row.Child<Transform>("Foot/ItemNC"), letter, isFromLegion);
    }

    void AddGift(LegionNotice letter)
    {
        var row = Row("ItemEG");
        row.Child<Label>("ItemTopInfo/LabelTitle").SetText("MAIL_WITHOUT_GIFT");
        row.Child<Label>("LabelContent").Text = TextTool.Instance.Filter(letter.content, out _);
        var foot = row.Child<Transform>("Foot");
        foot.Child<SceneObject>("ItemGiftInfo").Active = letter.gem > 0;
        foot.Child<Label>("ItemGiftInfo/LabelName").SetText("MAIL_WITH_GIFT");
        foot.Child<Label>("ItemGiftInfo/TableGift/LabelGift").Text = Digits(letter.gem);
        ShowSender(row, foot.Child<Transform>("ItemSenderInfo/ItemNC"), letter, isFromLegion: false);
        var sender = foot.Child<EventTrigger>("ItemSenderInfo/BtnPlayerInfo");
        BtnBindChangeEvent(sender, () => ClanWindowMag.inst?.OpenWindow(ClanWindowType.Player, letter.id));
        BtnBindChangeEvent(foot.Child<EventTrigger>("BtnReport"), () => AskToReport(letter.id));
    }

    static void ShowSender(Transform row, Transform names, LegionNotice letter, bool isFromLegion)
    {
        row.Child<Label>("ItemTopInfo/LabelTime").Text = RerodeviValue.TimeFormat(letter.ts);
        row.Child<Sprite>("Stamp/Paper/SpriteRegion").SpriteName = GameConfig.FlagUIFilter("Flag", letter.region);
        var (name, legion) = (names.Child<Label>("LabelName"), names.Child<Label>("LabelClan"));
        name.Text = isFromLegion ? "" : TextTool.Instance.Filter(letter.name, out _);
        ShowNC(legion.Transform, name.Transform, TextTool.Instance.Filter(letter.clanName, out _), string.IsNullOrEmpty(letter.clanName));
        if (isFromLegion) legion.Transform.LocalPosition = Vector3.Zero;
    }

    void AskToReport(string sender) => AskToConfirm("Mark As Junk Mail", "Mark as junk mail and delete all mails from the sender.", () =>
        RerodeviIO.GetReportSpanMsg(reply =>
        {
            if (!reply.success) return;
            MailSystem.Drop(letter => letter.msgType == (int)BaseMsgType.Gift && letter.id == sender);
            if (this.IsAlive()) SetNowSelect(BTN_EMAIL);
        }, Owner.id, sender));
}
