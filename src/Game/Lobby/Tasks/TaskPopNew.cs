using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Tasks;

/// <summary>
/// The day's quests. Each one that is claimed adds points; the points of the day and of the week open chests, also while they are
/// still counting up.
/// </summary>
public sealed partial class TaskPopNew : BasePop
{
    /// <summary>Seconds until a claimed quest's points have all been counted, at most so many for each, and how long they fly before.</summary>
    const float CountTime = 2, PointTime = 1 / 30f, Flight = 1;
    const int MostStars = 20;

    public EventTrigger btnDisable = null!, btnClose = null!;
    public Label labelTitle = null!, labelTime = null!, livenessValue = null!;
    public Transform gridTask = null!;
    public ProgressBar progress = null!;
    /// <summary>Today's points as they are shown, and as they are.</summary>
    public int curTotal, toTotal;
    public long lastRefreshTs;
    float count;
    /// <summary>The points are on their way up.</summary>
    public bool isChanging;

    static ShipOutside Table => ShipOutsideDB.shipOutside!;
    static Daily Today => Owner.daily;

    public override void Show(MasterControl mc)
    {
        SetMasterControl(mc, OverTab);
        lastRefreshTs = Today.refreshTs;
        labelTitle.SetText("Quest");
        BindWaysOut(btnClose, btnDisable);
        SwitchHintMsg(null, "");
        ShowChanging(isForce: true);
        PopAnimation();
        RefreshEachTime();
        mc.SwitchCamera(false);
    }

    protected override void Destroyed() => masterControl.OrNull()?.SwitchCamera(true);

    void ShowChanging(bool isForce) => Restart(TaskUpdateChanging(isForce), nameof(TaskUpdateChanging));

    /// <param name="isForce">Shows everything as it is at once; otherwise the points that were just won are counted up.</param>
    IEnumerator<Wait> TaskUpdateChanging(bool isForce)
    {
        toTotal = Today.statistic.total;
        ShowQuests();
        if (!isForce && !isChanging) yield return Wait.Seconds(Flight);
        isChanging = true;
        if (isForce) curTotal = toTotal;
        ShowPoints(isWhole: true);
        var (before, gain) = (curTotal, toTotal - curTotal);
        if (gain > 0)
            foreach (var share in Clock.Through(Math.Min(CountTime, gain * PointTime)))
            {
                yield return Wait.FrameEnd;
                curTotal = before + (int)(gain * share);
                ShowPoints(isWhole: false);
            }
        isChanging = false;
    }

    /// <summary>A quest is over: its points fly to the day's.</summary>
    void BindTaskGet(EventTrigger button, int index, Transform stars) => BtnBindChangeEvent(button, () => RerodeviIO.FinishQuestMsg(daily =>
    {
        var gained = daily.statistic.total - Today.statistic.total;
        Owner.DailyChanged(daily);
        if (!this.IsAlive()) return;
        if (gained > 0)
            UIRevRes.ShowLivenessRev(Math.Min(gained, MostStars), stars.Position, livenessValue.Transform.Position, Object, 160, 0.8f, 0.2f);
        ShowChanging(isForce: false);
    }, Owner.id, index));

    void RewardUpdate(QuestChestRes reply, Transform chest)
    {
        Owner.UpdateQuestChest(reply);
        if (masterControl.OrNull()?.topInfo is { } bar)
        {
            bar.RefreshGold([chest.Position]);
            bar.RefreshDebirs([chest.Position]);
        }
        if (this.IsAlive()) ShowChanging(isForce: true);
    }

    void RefreshEachTime() => labelTime.Text = HttpConnection.Instance.IsOnItsWay(GameOrders.RefreshShop) ? "" : RerodeviValue.Until(Today.refreshTs);

    protected override void FixedStep()
    {
        if ((count += Clock.FixedDelta) >= 1)
        {
            count--;
            RefreshEachTime();
            // The day is over: what it has left can't be claimed any more.
            if (GameTime.getTime() >= lastRefreshTs && lastRefreshTs == Today.refreshTs)
                foreach (var row in gridTask.Children) row.Child<SceneObject>("GetBtn").Active = false;
        }
        if (lastRefreshTs == Today.refreshTs) return;
        lastRefreshTs = Today.refreshTs;
        ShowChanging(isForce: true);
    }
}
