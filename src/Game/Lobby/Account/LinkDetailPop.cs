using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;

namespace Tessarn.Game.Lobby.Account;

/// <summary>The account that leaves this device, beside the one that comes.</summary>
public sealed class LinkDetailPop : QuestionPop
{
    public Label labelDesc = null!;
    public Transform itemRemove = null!, itemKeep = null!;

    public void Show(MasterControl mc, LinkPlayer linkPlayer, string linkCode)
    {
        var words = TextTool.Instance;
        labelDesc.Text = $"{words.LanguageForUI("DLG_LINK_CONF_SUBTITLE1")}\n[ffa633ff]{words.LanguageForUI("DLG_LINK_CONF_SUBTITLE2")}[-]";
        InitPlayer(itemRemove, "BTN_REMOVE", Owner.name, Owner.region, Owner.gem, Owner.score, Owner.dock.GetShipsMaxLevel());
        InitPlayer(itemKeep, "BTN_KEEP", linkPlayer.name, linkPlayer.region, linkPlayer.gem, linkPlayer.score, linkPlayer.max_ship_lvl);
        Ask(mc, "DLG_LINK_TITLE", "BTN_LINK", () =>
        {
            Open<LinkConfirmPop>("PopLinkConfirm")?.Show(mc, linkCode);
            Object.Destroy();
        });
    }

    static void InitPlayer(Transform panel, string title, string name, string region, int diamond, int trophy, int maxLevel)
    {
        panel.Child<Label>("LabelTitle").SetText(title);
        panel.Child<Label>("LabelName").Text = name;
        panel.Child<Sprite>("SpriteRegion").SpriteName = GameConfig.FlagUIFilter("Flag", region);
        panel.Child<Label>("LabelDN").SetText(FontDB.SHOP_TITLE[ShopMenu.Diamonds]);
        panel.Child<Label>("LabelTN").SetText("TORPHIES");
        panel.Child<Label>("LabelSN").SetText(FontDB.LINK_TESSARN);
        panel.Child<Label>("LabelDV").Text = AutoAddComma(diamond);
        panel.Child<Label>("LabelTV").Text = AutoAddComma(trophy);
        panel.Child<Label>("LabelSV").Text = TextTool.Instance.LanguageForUI("Lv.") + Digits(maxLevel);
    }
}

/// <summary>The last question before this device changes its account.</summary>
public sealed class LinkConfirmPop : QuestionPop
{
    public Label labelDesc = null!;

    public void Show(MasterControl mc, string linkCode)
    {
        var texts = TextTool.Instance;
        labelDesc.Text = $"[ffa633ff]{texts.Text("DLG_LINK_CONF_CONTENT1", $"[ffffffff]{Markup.Strip(Owner.name)}[-]")}[-]\n\n"
            + texts.LanguageForUI("DLG_LINK_CONF_CONTENT2") + "\n" + texts.LanguageForUI("DLG_LINK_CONF_CONTENT3");
        Ask(mc, "DLG_LINK_TITLE", "BTN_LINK", () => RerodeviIO.LinkDevice(static _ => GameCore.Instance.ReStart(), Refused, linkCode));
    }

    void Refused(int error)
    {
        if (!this.IsAlive()) return;
        LinkCodePop.ShowRefusal(masterControl, error);
        Object.Destroy();
    }
}
