using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Pass;

/// <summary>What a VIP has, for how long, and the day's diamonds to claim.</summary>
public sealed class VipPop : BasePop
{
    public Transform spriteTime = null!, itemOwn = null!;
    public Label labelDA = null!, labelDB = null!, labelDC = null!, labelDE = null!;
    public EventTrigger btnDisable = null!, btnClose = null!, btnClaim = null!;
    /// <summary>Stands where the claim would be for who is no VIP.</summary>
    public Label labelHow = null!;

    /// <summary>A new day of the VIP time is on its way.</summary>
    static bool isLoading => HttpConnection.Instance.IsOnItsWay(GameOrders.RefreshVipReward);

    public override void Show(MasterControl mc, bool isLogin)
    {
        SetMasterControl(mc, OverTab);
        InitUI();
        BindWaysOut(btnClose, btnDisable);
        BtnBindChangeEvent(btnClaim, Claim);
        PopAnimation();
        Run(DealRefresh());
    }

    void InitUI()
    {
        spriteTime.Child<Label>("LabelDesc").SetText("VIP_LEFTDAY");
        labelDA.SetText("VIP_DAILY", ShipOutsideDB.shipOutside!.vipRule.daily_diamond);
        labelDB.SetText("TIP_VIP_PERK1");
        labelDC.SetText("TIP_VIP_PERK2");
        labelDE.SetText("TIP_VIP_PERK3");
    }

    IEnumerator<Wait> DealRefresh()
    {
        for (; ; )
        {
            RefreshVipTime();
            RefreshClaimTime();
            yield return Wait.NextFrame;
        }
    }

    void RefreshVipTime()
    {
        var isVip = Owner.extData.CheckIsVip();
        spriteTime.Object.Active = isVip;
        labelHow.Object.Active = !isVip;
        if (isVip) spriteTime.Child<Label>("LabelTime").Text = RerodeviValue.Until(Owner.extData.vip!.expire_ts);
    }

    void RefreshClaimTime()
    {
        itemOwn.Object.Active = Owner.extData.CheckIsVip();
        if (!itemOwn.Object.Active) return;
        var canClaim = isLoading || !Owner.extData.CheckVipHasClaimed();
        BtnEnable(btnClaim, canClaim);
        var left = canClaim ? "" : RerodeviValue.Until(Owner.extData.vip!.next_ts);
        itemOwn.Child<Label>("ItemTime/LabelTime").Text = left.Length > 0 ? TextTool.Instance.LanguageForUI("Next in:") + left : "";
        itemOwn.Child<SceneObject>("ItemTime").Active = left.Length > 0;
    }

    void Claim() => RerodeviIO.ClaimVipRewardMsg(reply =>
    {
        if (!reply.success) return;
        Owner.ClaimVipRewardInfo(reply);
        if (reply.gem > 0) masterControl.OrNull()?.topInfo?.RefreshGem();
    }, Owner.id);
}
