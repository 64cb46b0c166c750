using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.Chat;

/// <summary>A player asks to join, or another clan asks for a challenge: members of sufficient rank answer here.</summary>
public sealed class N_AskBox : N_BaseBox
{
    public Label msgLabel = null!;
    public EventTrigger confirmBtn = null!, refuseBtn = null!, forbidBtn = null!;
    public bool hasAuthority;
    ClanAsk ask = null!;

    public override void Init(BaseMsg msg, Action? remove)
    {
        base.Init(msg, remove);
        ask = new((AskLegionMsg)msg);
        msgLabel.Text = ask.Text;
        Opens(box, ClanWindowType.Player, msg.id);
        Bind(confirmBtn, isAccepted: true, isBlocked: false);
        Bind(refuseBtn, isAccepted: false, isBlocked: false);
        Bind(forbidBtn, isAccepted: false, isBlocked: true);
        SetAuthority(ask.MayAnswer);
    }

    void Bind(EventTrigger btn, bool isAccepted, bool isBlocked) => BtnBindEvent(btn, () => ask.Answer(isAccepted, isBlocked, () =>
    {
        confirmBtn.Enabled = refuseBtn.Enabled = forbidBtn.Enabled = false;
        SetAuthority(hasAuthority);
    }));

    void SetAuthority(bool has)
    {
        hasAuthority = has;
        SetBtnAuthority(confirmBtn, "PromoteBtn");
        SetBtnAuthority(refuseBtn, "DemoteBtn");
        SetBtnAuthority(forbidBtn, "DemoteBtn");
    }

    void SetBtnAuthority(EventTrigger btn, string normal) =>
        btn.Object.Get<Sprite>()!.SpriteName = hasAuthority && btn.Enabled ? normal : "GrayNBtn_n";

    /// <summary>The player's rank may change while the question stands.</summary>
    public override void N_FixedUpdate() { if (ask.MayAnswer != hasAuthority) SetAuthority(!hasAuthority); }
}
