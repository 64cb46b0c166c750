using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Mail;

/// <summary>Writes a letter to another captain, with diamonds in it or without.</summary>
public sealed class GiveGiftsPop : BasePop
{
    public EventTrigger btnDisable = null!, btnClose = null!, btnGift = null!, btnModify = null!, btnDelete = null!, btnSend = null!;
    public Label labelTitle = null!, labelOwn = null!, labelTo = null!, labelReceiver = null!, labelGift = null!, labelPostage = null!,
        labelCost = null!;
    public Table tableTo = null!;
    public Transform itemHead = null!;
    public TextInput labelInput = null!;
    public Sprite spriteRegion = null!;
    public SceneObject spriteGift = null!, itemHasGift = null!, itemNoGift = null!;
    /// <summary>The diamonds in the letter.</summary>
    public int sendGem;
    Action? callback;
    string targetId = "";

    /// <param name="name">As whom the letter greets that captain.</param>
    public void Show(Action? cb, string targetId, string name = "")
    {
        (callback, this.targetId) = (cb, targetId);
        labelTitle.SetText("MAIL_WRITE");
        labelTo.SetText("MAIL_TO");
        labelReceiver.Text = name;
        tableTo.Reposition();
        if (TextDirection.RunsToLeft(labelTo.Text)) Sheet.Mirror(itemHead);
        labelInput.Limit = Rules.LetterLength;
        labelInput.Child<Label>("LabelHint").SetText("MAIL_INPUT_TIPS");
        spriteRegion.SpriteName = GameConfig.FlagUIFilter("Flag", Owner.region);
        BtnBindChangeEvent(btnGift, ChooseGift);
        BtnBindChangeEvent(btnModify, ChooseGift);
        BtnBindChangeEvent(btnDelete, () => GetGiftGem(0));
        BtnBindChangeEvent(btnSend, Send);
        BindWaysOut(btnClose, btnDisable);
        GetGiftGem(0);
    }

    /// <summary>Whoever opened it comes back, also when the letter was sent.</summary>
    protected override void Back()
    {
        callback?.Invoke();
        Object.Destroy();
    }

    void ChooseGift() => Open<GiftGemPop>("PopGiftGem", Transform.Parent)?.Show(GetGiftGem, sendGem);

    void GetGiftGem(int gem)
    {
        sendGem = gem;
        spriteGift.Active = Owner.giftMail;
        (itemHasGift.Active, itemNoGift.Active) = (gem > 0, gem == 0);
        labelGift.Text = AutoAddComma(gem);
        labelPostage.SetText("MAIL_POSTAGE", AutoAddComma(Rules.Postage(gem)));
        labelCost.Text = AutoAddComma(gem + Rules.Postage(gem));
    }

    protected override void Step()
    {
        labelOwn.Text = AutoAddComma(Owner.gem);
        BtnEnable(btnSend, (sendGem > 0 || !string.IsNullOrWhiteSpace(labelInput.Value)) && Rules.Postage(sendGem) + sendGem <= Owner.gem);
    }

    void Send() => RerodeviIO.SendMailMsg(reply =>
    {
        if (!reply.success) return;
        Owner.UpdateRechargeInfo(reply);
        ShowLabelWarn("MAIL_SUCCESS");
        if (this.IsAlive()) Back();
    }, Owner.id, targetId, TextTool.Instance.Filter(labelInput.Value, out _).Trim(), sendGem);
}
