/*
 * Runs the home tab: its entries, their marks, and the slide in and out. Init puts the three
 * groups off to the sides, binds the buttons, draws pass and chests, slides the groups in and, on
 * the first load, starts Welcome. HideSelf slides them out and destroys the panel at the end, and
 * Destroyed then settles gains that were not played. Owner.IsTrained decides between the entries
 * and a training progress bar.
 */
using System.Globalization;
using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Notes;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Home;

/// <summary>The home tab: the chests that battles have brought, and the ways to pass, quests, awards, daily reward and VIP.</summary>
public sealed partial class BattlePanel : BasePanel
{
    static readonly Vector3 leftAway = new(-520, 0, 0), rightAway = new(330, 0, 0), trainingAway = new(0, 500, 0), trainingPlace = new(0, 90, 0);
    const float SlideTime = 0.3f;

    public Transform itemTweenLT = null!, itemTweenLB = null!, itemTweenRT = null!, itemPass = null!, itemCrown = null!, itemAch = null!,
        itemSign = null!, itemVIP = null!, tableGet = null!, spriteTop = null!;
    Transform? training;

    static ShipOutside Table => ShipOutsideDB.shipOutside!;

    public override void Init(MasterControl mc)
    {
        // Untrained players see none of these entries; ShowTraining gives them the progress bar
        // instead.
        foreach (var entry in new[] { itemPass, itemCrown, itemAch, itemSign, itemVIP }) entry.Object.Active = Owner.IsTrained;
        (itemTweenLT.LocalPosition, itemTweenLB.LocalPosition, itemTweenRT.LocalPosition) = (leftAway, leftAway, rightAway);
        BindButtons(mc);
        if (!Owner.IsTrained) ShowTraining();
        RefreshPass();
        RefreshGridLeftBottom();
        // Zero is where the groups rest. They were moved away above, so this is the slide in, and
        // nothing has to follow it.
        Slide(Vector3.Zero, Vector3.Zero, null);
        if (!News.Home.isFirstLoad) return;
        // Cleared before Welcome starts, so that a panel built later does not tell the news again.
        News.Home.isFirstLoad = false;
        Run(Welcome());
    }

    void BindButtons(MasterControl mc)
    {
        // BtnNormal and BtnClaim open the same popup; RefreshPass shows one of the two at a time.
        Bind(itemPass, "BtnNormal", () => Open("PopPass", Transform)?.Show(mc));
        Bind(itemPass, "BtnClaim", () => Open("PopPass", Transform)?.Show(mc));
        Bind(itemCrown, "BtnCrown", () => Open("PopTaskNew", Transform)?.Show(mc));
        Bind(itemAch, "BtnAch", () => Open("PopAch", Transform)?.Show(mc));
        Bind(itemSign, "BtnSign", () => Open("PopSign", Transform)?.Show(mc, false));
        Bind(itemVIP, "BtnVIP", () => Open("PopVIP", Transform)?.Show(mc, false));

        void Bind(Transform entry, string name, Action open) =>
            BtnBindChangeEvent(EventTrigger.Get(entry.Child<SceneObject>(name)), open);
    }

    void ShowTraining()
    {
        training = masterControl.Create("ProgressGuide", spriteTop)?.Transform;
        // Without the bar the tab still works; HideSelf checks for it too.
        if (training == null) return;
        training.LocalPosition = trainingAway;
        // The cast keeps the fraction: level 2 with a limit of 5 gives 0.4, where a division of
        // whole numbers would give 0.
        training.Child<ProgressBar>("Progress").Value = (float)Owner.level / GameConfig.GUIDE_PROGRESS_LIMIT;
        training.Child<Label>("LabelInfo").Text = string.Create(CultureInfo.InvariantCulture, $"{Owner.level} / {GameConfig.GUIDE_PROGRESS_LIMIT}");
        TweenPosition.Begin(training.Object, SlideTime, trainingPlace, Easing.EaseIn);
    }

    void Slide(Vector3 left, Vector3 right, Action? done)
    {
        TweenPosition.Begin(itemTweenLT.Object, SlideTime, left, Easing.EaseIn);
        TweenPosition.Begin(itemTweenLB.Object, SlideTime, left, Easing.EaseIn);
        // The three tweens last equally long, so one of them is enough to carry the ending, and
        // done is called once.
        TweenPosition.Begin(itemTweenRT.Object, SlideTime, right, Easing.EaseIn).OnFinished = done;
    }

    public override void HideSelf()
    {
        // Takes as long as the slide below, whose end destroys the panel, so the bar is out of the
        // way by then.
        if (training != null) TweenPosition.Begin(training.Object, SlideTime, trainingAway, Easing.EaseInOut);
        Slide(leftAway, rightAway, Object.Destroy);
    }

    /// <summary>Whoever leaves before the last battle's gains have been played finds them in the bar.</summary>
    protected override void Destroyed()
    {
        // Copied before the reset, because the bar's refresh below depends on them. The reset
        // comes before the check for the bar, so the news is cleared even when the bar is already
        // gone.
        var (league, score) = (News.League.arenaUp, News.Bars.scoreChangeByBattle);
        (News.Home.GCAnimationIndex, News.League.arenaUp, News.Bars.scoreChangeByBattle) = (-1, 0, 0);
        News.Bars.goldAddByBattle = News.Bars.goldAddByTask = 0;
        if (masterControl.OrNull()?.topInfo.OrNull() is not { } bar) return;
        if (league != 0) bar.RefreshArena();
        if (score == 0) return;
        bar.RefreshScoreNotPlay(-1);
        bar.RefreshScoreProgress(0);
    }

    /// <summary>
    /// A change of gold or gems redraws the chest places, which also restarts a running countdown.
    /// </summary>
    public override void RefreshGoldOrGemStatus() => RefreshGridLeftBottom();

    public override void ShowCountDown()
    {
        // The entries are hidden for untrained players, so there is nothing to mark.
        if (!Owner.IsTrained) return;
        ShowMark(itemAch, "BtnAch", Owner.GetAchieveNum());
        ShowMark(itemSign, "BtnSign", Owner.GetSignNum());
        ShowMark(itemVIP, "BtnVIP", Owner.GetVipNum());
        ShowMark(itemCrown, "BtnCrown", CountQuests());
        RefreshPass();
    }

    void ShowMark(Transform entry, string button, int count)
    {
        entry.Child<Label>(button + "/SpriteMark/LabelMark").Text = count > 0 ? Digits(count) : "";
        entry.Child<SceneObject>(button + "/SpriteMark").Active = count > 0;
    }

    /// <summary>What can be collected: quests that are done, and steps that the day's and the week's points have reached.</summary>
    int CountQuests()
    {
        var daily = Owner.daily;
        var quests = Enumerable.Range(0, Table.dailyTask.Count).Count(i => Owner.StateOfTask(i) == TaskState.Ready);
        var (today, week) = (daily.statistic, daily.weekly);
        // The week's steps are measured with today's points on top: 120 for the week and 30 today
        // reach a step at 150.
        var chests = Steps(Table.dailyRewards, today.total, today.progress) + Steps(Table.weeklyRewards, today.total + week.total, week.progress);
        return quests + chests;

        // Bit i of taken is set once step i has been collected. With 50 points, steps at 20, 40
        // and 60 and taken 1, step 0 is collected, step 2 is out of reach, and the count is 1.
        static int Steps(List<TaskReward> steps, int points, int taken) =>
            steps.Where((step, i) => points >= step.progress && (taken >> i & 1) == 0).Count();
    }

    void RefreshPass()
    {
        var isLoading = HttpConnection.Instance.IsOnItsWay(GameOrders.GetPassInfo);
        // A negative number means no reward to claim. While the pass is loading it is not asked at
        // all, and the loading sign inside BtnNormal shows.
        var canClaim = !isLoading && Owner.passport.NextReward() >= 0;
        itemPass.Child<SceneObject>("BtnNormal").Active = !canClaim;
        itemPass.Child<SceneObject>("BtnClaim").Active = canClaim;
        itemPass.Child<SceneObject>("BtnNormal/Content").Active = !isLoading;
        itemPass.Child<SceneObject>("BtnNormal/Loading").Active = isLoading;
        if (!isLoading) ShowPassLevel(itemPass.Child<Transform>("BtnNormal/Content"));
    }
}
