using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Clan;

/// <summary>Founds a clan, under the flag that it will fly.</summary>
public sealed class CreatePanelView : BasePanel
{
    public ClanForm form = null!;
    public EventTrigger createClanBtn = null!;
    public Label createLabel = null!, reasonLabel = null!, costLabel = null!;
    public SceneObject price = null!, badge = null!;
    Action? founded;
    bool? isReady;

    /// <summary>What stands in the way.</summary>
    string? Reason => Owner.score < Rules.ClanTrophies ? "CREATE_LEGION_REQUEST" : form.Fault;

    public override void Show(MasterControl mc, Action? closed) => founded = closed;

    /// <summary>Once: what was written before is still there when one comes back from another page.</summary>
    protected override void Wake()
    {
        form.Begin(this);
        form.Fill("", "", Owner.region, 0, 0, form.Weeks);
        // The review edition has no flags of its own.
        if (GameConfig.GAME_CONFIG_MODE == GameConfigMode.REVIEW) badge.Active = false;
        costLabel.Text = Digits(Rules.ClanPrice);
        BtnBindChangeEvent(createClanBtn, Create);
        ShowState();
    }

    protected override void FixedStep() => ShowState();

    void ShowState()
    {
        var reason = Reason;
        if (isReady != (reason == null))
        {
            isReady = reason == null;
            // Slate, but it answers: a press tells the reason once more.
            ShowButton(createClanBtn, reason == null ? "go_n" : "go_d");
            createClanBtn.Object.Get<BoxCollider>()!.Enabled = true;
            reasonLabel.Color = Color.Palette["foam"];
            createLabel.Object.Active = price.Active = reason == null;
        }
        reasonLabel.SetText(reason ?? "", Rules.ClanTrophies);
        costLabel.Color = Color.Palette[Owner.gem >= Rules.ClanPrice ? "rust" : "enemy"];
    }

    void Create()
    {
        if (Reason is { } reason) ShowLabelWarn(reason, Rules.ClanTrophies);
        else Pay(Currency.Gems, Rules.ClanPrice, () => RerodeviIO.CreateClanMsg(Founded, form.Weeks, Owner.id,
            form.ClanName, form.Description, form.Region, form.Requirement, form.Type));
    }

    void Founded(MembershipRes reply)
    {
        Owner.CreateInitPlayer(reply);
        founded?.Invoke();
    }
}
