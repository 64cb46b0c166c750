using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.Clan;

/// <summary>What the leaders of a clan may change about it. Another name or region costs gems.</summary>
public sealed class SettingWindowView : ClanWindowInterface
{
    const int PriceRoom = 20;

    public ClanForm form = null!;
    public EventTrigger saveSettingBtn = null!;
    public Label nameLabel = null!, descLabel = null!, saveLabel = null!, saveBtnLabel = null!, refLabel = null!;
    public SceneObject shown = null!, diamond = null!;
    ClanInfo? clanInfo;

    static bool MaySet => GameCore.Instance.HasClan() && JobAdapter.Instance.AllowSetting(Owner.job);
    bool NeedPay => clanInfo != null && (form.ClanName != clanInfo.name || form.Region != clanInfo.region);

    protected override void Wake()
    {
        base.Wake();
        BtnBindChangeEvent(saveSettingBtn, Save);
    }

    protected override void Load()
    {
        clanInfo = null;
        shown.Active = false;
        form.badgeIcon.Region = "";
        if (!MaySet) return;
        form.Begin(this);
        RerodeviIO.FindClanMsg(clan => { if (this.IsAlive() && clan.id == Owner.clan) Fill(clan); }, Owner.id, Owner.clan);
    }

    void Fill(ClanInfo clan)
    {
        clanInfo = clan;
        shown.Active = true;
        form.Fill(clan.name, clan.description, clan.region, clan.publish, clan.requirement, clan.afk);
        ShowState();
    }

    protected override void FixedStep() { if (clanInfo != null) ShowState(); }

    void ShowState()
    {
        (nameLabel.Text, descLabel.Text) = (form.ClanName, form.Description);
        var fault = form.Fault;
        refLabel.SetText(fault ?? "");
        BtnEnable(saveSettingBtn, fault == null);
        if (diamond.Active != NeedPay)
        {
            diamond.Active = NeedPay;
            saveLabel.Transform.LocalPosition += new Vector3(0, NeedPay ? PriceRoom : -PriceRoom, 0);
        }
        saveBtnLabel.Text = Digits(Rules.ClanEditPrice);
        saveBtnLabel.Color = Color.Palette[Owner.gem >= Rules.ClanEditPrice ? "rust" : "enemy"];
    }

    void Save()
    {
        if (clanInfo is not { } old || !MaySet)
        {
            ClanWindowMag.inst?.ClearWindow();
            if (GameCore.Instance.HasClan()) ShowLabelWarn("No permission");
        }
        else if (form.Fault is { } fault) ShowLabelWarn(fault);
        else Pay(Currency.Gems, NeedPay ? Rules.ClanEditPrice : 0, () => RerodeviIO.FindClanMsg(now => Send(old, now), Owner.id, old.id));
    }

    /// <summary>The command tells what name and region were; the rest another leader may have changed meanwhile, too.</summary>
    void Send(ClanInfo old, ClanInfo now)
    {
        var weeks = Wanted(form.Weeks, old.afk, now.afk);
        var type = Wanted(form.Type, old.publish, now.publish);
        var words = Wanted(form.Description, old.description, now.description);
        var trophies = Wanted(form.Requirement, old.requirement, now.requirement);
        RerodeviIO.EditClanMsg(Saved, weeks, Owner.id, form.ClanName, words, form.Region, trophies, type, old.name, old.region);

        static T Wanted<T>(T shown, T before, T now) => Equals(shown, before) ? now : shown;
    }

    void Saved(ClanInfo clan)
    {
        (Owner.clanName, Owner.gem) = (clan.name, clan.gem);
        ClanWindowMag.inst?.ClanEdited(clan.region);
        ClanWindowMag.inst?.ClearWindow();
    }
}
