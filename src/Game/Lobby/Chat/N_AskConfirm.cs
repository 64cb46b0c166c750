using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.Chat;

/// <summary>How a question to the clan was answered, how the clan's own challenge stands, or a member's new name.</summary>
public sealed class N_AskConfirm : N_BaseBox
{
    public Label msgLabel = null!;

    public override void Init(BaseMsg msg, Action? remove)
    {
        base.Init(msg, remove);
        var news = (AskLegionMsg)msg;
        switch (msg.Kind)
        {
            case BaseMsgType.AskClan: AskForJoinLegion(news); break;
            case BaseMsgType.AskChallenge: AskForChallengeLegion(news); break;
            case BaseMsgType.PlayerRename: ShowPlayerRenameMsg(news); break;
        }
    }

    protected override void Widen(float more) { }

    void Show((string Text, bool IsGood) news, ClanWindowType about, string id)
    {
        msgLabel.Text = news.Text;
        N_SysBox.Show(box, msgLabel, news.IsGood);
        Opens(box, about, id);
    }

    public void AskForJoinLegion(AskLegionMsg answer) => Show(ClanTexts.OfJoining(answer), ClanWindowType.Player, answer.msg.id);

    public void AskForChallengeLegion(AskLegionMsg news)
    {
        var isOurs = news.msg.sourceId == Owner.clan;
        Show(ClanTexts.OfChallenge(news, isOurs), ClanWindowType.Clan, isOurs ? news.msg.targetId : news.msg.sourceId);
    }

    public void ShowPlayerRenameMsg(AskLegionMsg news) =>
        Show((ClanTexts.Say("MSG_RENAME", news.name, news.msg.sourceName), true), ClanWindowType.Player, news.id!);
}
