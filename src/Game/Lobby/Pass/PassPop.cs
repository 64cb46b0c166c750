using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Pass;

/// <summary>The season's rewards, one for each level that sunk ships bring.</summary>
public sealed class PassPop : BasePop
{
    const int CardsInView = 6;

    public SceneObject passContent = null!, passLoading = null!;
    public Label labelTitle = null!, labelTime = null!;
    public EventTrigger btnClose = null!;
    public ScrollView scrollReward = null!;
    public Grid gridReward = null!;
    public Transform itemLevel = null!;

    /// <summary>A new season is on its way.</summary>
    static bool isLoading => HttpConnection.Instance.IsOnItsWay(GameOrders.GetPassInfo);
    static PassInfo Pass => Owner.passport;
    static List<PassReward> Rewards => PassDB.passRewards;

    public override void Show(MasterControl mc)
    {
        SetMasterControl(mc, OverTab);
        InitUI();
        BtnBindChangeEvent(btnClose, Object.Destroy);
        PopAnimation();
        Run(Watch());
    }

    void InitUI()
    {
        labelTitle.SetText("PASS");
        itemLevel.Child<Label>("LabelName").SetText("Kill");
        for (var i = 0; i < Rewards.Count; i++)
        {
            var row = i;
            var card = masterControl.Create("ItemPassReward", gridReward.Transform)!;
            card.Name = Digits(row);
            var reward = card.Get<PassCard>()!;
            BtnBindChangeEvent(reward.btnClaim, () => Claim(row));
            BtnBindScrollItemEvent(reward.spriteLock, ENABLED_COLOR, () => TellWhyLocked(row));
        }
        gridReward.Reposition();
        passContent.Active = passLoading.Active = false;
    }

    void TellWhyLocked(int row) => ShowLabelWarn(Pass.CheckUnlockPass(Rewards[row].pass) ? "GET_MORE_KILL_UNLOCK" : "PASS_HOW");

    IEnumerator<Wait> Watch()
    {
        for (; ; )
        {
            CheckInLoading();
            RefreshTime();
            yield return Wait.NextFrame;
        }
    }

    void CheckInLoading()
    {
        if (isLoading == passLoading.Active && isLoading != passContent.Active) return;
        (passLoading.Active, passContent.Active) = (isLoading, !isLoading);
        if (isLoading) return;
        Refresh();
        JumpToTarget();
    }

    void Refresh()
    {
        for (var row = 0; row < Rewards.Count; row++) Card(row).Show(row);
        ShowPassLevel(itemLevel);
    }

    PassCard Card(int row) => gridReward.Transform.GetChild(row).Object.Get<PassCard>()!;

    void RefreshTime() =>
        labelTime.Text = isLoading ? "" : TextTool.Instance.LanguageForUI("PASS_END") + RerodeviValue.Until(Pass.next_ts);

    /// <summary>What can be claimed next comes second, so that one sees what was and what follows.</summary>
    void JumpToTarget()
    {
        var target = Pass.NextReward() is >= 0 and var next ? next : Pass.passport_level;
        var cells = Math.Max(Math.Min(target - 1, Rewards.Count - CardsInView), 0);
        scrollReward.SpringTo(scrollReward.Position = Math.Min(cells * gridReward.CellWidth, scrollReward.Range));
    }

    void Claim(int row) => RerodeviIO.ClaimPassReward((reply, _) => Claimed(row, reply), Owner.id, row);

    void Claimed(int row, ClaimPassRewardRes reply)
    {
        if (!reply.success) return;
        var haul = Owner.ClaimPassRewardInfo(reply);
        if (!masterControl.IsAlive()) return;
        var chest = PassCard.ChestOf(row);
        if (chest is { } quality)
            masterControl.OpenChestEffect(haul, masterControl.Transform, quality, TalkingDataReport.PASS_CHEST, -1, 0, false, "");
        if (!this.IsAlive()) return;
        List<Vector3> from = [Card(row).spriteIcon.Transform.Position];
        if (Rewards[row].reward == "gold") masterControl.topInfo!.RefreshGold(from);
        else if (chest == null) masterControl.topInfo!.RefreshGem(from);
        Refresh();
        Card(row).PlayClaimed();
    }
}
