/*
 * Draws the quest rows and the chests that points open. TaskUpdateChanging calls ShowQuests once,
 * then ShowPoints for all chests, and then again on each frame while curTotal climbs. ShowChest
 * uses the chest's own "Task" mark as its memory of what was last drawn, so those frames touch
 * only chests whose state has changed. A chest is bound either to a claim, whose reply goes to
 * RewardUpdate and redraws everything, or to a hint shown while it is pressed.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;

namespace Tessarn.Game.Lobby.Tasks;

// What stands in the window: the quests, and the chests of the day and the week.
public sealed partial class TaskPopNew
{
    /// <summary>The bar never looks full: there is always another day.</summary>
    const float FullBar = 0.99f;
    /// <summary>
    /// The hint's height above its chest, and half the width within which it must stay.
    /// </summary>
    const float HintAbove = 150, HalfCanvas = 960;

    public Transform weeklyLiveness = null!, itemHint = null!;
    public Label hintMsg = null!;

    /// <param name="index">Names the quest to the server.</param>
    public readonly record struct DailyTaskStatus(int index, TaskState status, int total, DailyTask task);

    /// <summary>
    /// The index is the quest's place in the table, taken before ShowQuests sorts. It must travel
    /// with the quest, because the row number no longer matches it and the claim sends it to the
    /// server.
    /// </summary>
    DailyTaskStatus StatusOf(DailyTask task, int index) => new(index, Owner.StateOfTask(index), masterControl.GetTaskTotal(task.data.column), task);

    void ShowQuests()
    {
        // The order of the TaskState values decides which quests come first; the sort is stable,
        // so quests of equal status keep the table's order.
        var quests = Table.dailyTask.Select(StatusOf).OrderByDescending(static quest => quest.status).ToList();
        // Rows are kept between calls and only missing ones are created, so ShowQuest must set
        // again whatever an earlier quest may have left in a row.
        for (var i = gridTask.ChildCount; i < quests.Count; i++) masterControl.Create("ItemTaskNew", gridTask)!.Name = Digits(i);
        gridTask.Object.Get<Layout>()!.Reposition();
        for (var i = 0; i < quests.Count; i++) ShowQuest(gridTask.GetChild(i), quests[i]);
    }

    void ShowQuest(Transform row, DailyTaskStatus quest)
    {
        var (info, data) = (quest.task.info, quest.task.data);
        row.Child<Label>("Title").SetText(info.title);
        row.Child<Label>("Desc").SetText(info.desc, data.condition);
        row.Child<Label>("Reward").Text = "x" + Digits(data.value);
        var canClaim = quest.status == TaskState.Ready;
        row.Child<SceneObject>("GetBtn").Active = canClaim;
        row.Child<SceneObject>("Progress").Active = !canClaim;
        row.Child<SceneObject>("Bar").Active = quest.status == TaskState.UnderWay;
        row.Child<Widget>("Edge").Color = Color.Palette[canClaim ? "amber" : "ice"];
        row.Object.Get<Widget>()!.Alpha = quest.status == TaskState.Over ? 0.6f : 1;
        row.Child<Label>("Progress/ProgressTitle").SetText(quest.status == TaskState.UnderWay ? "Progress" : "");
        var progressLabel = row.Child<Label>("Progress");
        if (canClaim) BindTaskGet(row.Child<EventTrigger>("GetBtn"), quest.index, row.Child<Transform>("Reward/RewardIcon"));
        else if (quest.status == TaskState.Over) progressLabel.SetText("Completed");
        else
        {
            // The text is capped, so 7 of 5 reads "5/5". The cast below keeps the fraction: 3 of 5
            // fills the bar to 0.6 instead of 0.
            progressLabel.Text = $"{Digits(Math.Min(quest.total, data.condition))}/{Digits(data.condition)}";
            row.Child<ProgressBar>("Bar").Value = (float)quest.total / data.condition;
        }
    }

    /// <summary>Shows the points so far, and the chests that they have just reached.</summary>
    /// <param name="isWhole">All chests, whether anything has changed or not.</param>
    void ShowPoints(bool isWhole)
    {
        var (today, week) = (Today.statistic, Today.weekly);
        livenessValue.Text = Digits(curTotal);
        // Measured against the last daily chest, so the table must not be empty and its highest
        // threshold must stand last. If that is 100, 50 points give 0.5, and 100 or more give
        // 0.99.
        progress.Value = Math.Min(FullBar, (float)curTotal / Table.dailyRewards[^1].progress);
        // Adds the points as shown, not toTotal, so the week's number and chests climb together
        // with the day's: 200 and a count that stands at 30 make 230.
        var weekTotal = week.total + curTotal;
        weeklyLiveness.Child<Label>("WeekTotal/Label").Text = Digits(weekTotal);
        for (var i = 0; i < Table.dailyRewards.Count; i++)
        {
            // The scene must have a child with this name for each reward in the table; the same
            // goes for the weekly ones below.
            var at = progress.Transform.Child<Transform>("Reward_" + Digits(i));
            ShowChest(new(at, Table.dailyRewards[i], i, curTotal, today.progress, today.arena, IsWeekly: false), isWhole);
        }
        for (var i = 0; i < Table.weeklyRewards.Count; i++)
        {
            var at = weeklyLiveness.Child<Transform>("StepRew_" + Digits(i));
            ShowChest(new(at, Table.weeklyRewards[i], i, weekTotal, week.progress, week.arena, IsWeekly: true), isWhole);
        }
    }

    /// <param name="Claimed">A bit for each chest.</param>
    readonly record struct PointChest(Transform At, TaskReward Reward, int Index, int Points, int Claimed, int Arena, bool IsWeekly)
    {
        /// <summary>
        /// Claimed 5 is binary 101: chests 0 and 2 are claimed, chest 1 is not. The parentheses
        /// matter, as == binds more tightly than &amp;.
        /// </summary>
        public bool IsClaimed => (Claimed >> Index & 1) == 1;
        public bool IsReached => Points >= Reward.progress;
    }

    void ShowChest(PointChest chest, bool isWhole)
    {
        var ready = chest.At.Child<SceneObject>("Task");
        var canClaim = chest.IsReached && !chest.IsClaimed;
        // While points count up this runs on each frame, and a chest that needs no change is left
        // alone. A claimed chest that isn't marked ready would be skipped too, which is why a
        // redraw after a claim has to be whole.
        if (!isWhole && ready.Active == canClaim) return;
        var hops = !isWhole && canClaim;
        ready.Active = canClaim;
        chest.At.Child<SceneObject>("RedPoint").Active = canClaim;
        chest.At.Child<SceneObject>("Mark").Active = chest.IsClaimed;
        var button = chest.At.Child<EventTrigger>(chest.IsWeekly ? "Reward" : "Icon");
        var picture = button.Object.Get<Sprite>()!;
        picture.Grey = chest.IsClaimed;
        picture.Color = Color.FromRgb(canClaim ? 0xFFFFFFu : 0x8FA6B4u);
        if (chest.IsWeekly) chest.At.Object.Get<Label>()!.SetText("[C6FF00]{0}[-] Collect", chest.Reward.progress);
        else
        {
            chest.At.Child<Label>("Point/Label").Text = Digits(chest.Reward.progress);
            chest.At.Child<Widget>("Point").Color = chest.IsReached ? Color.Palette["amber"] : Color.FromRgb(0x33607A);
            chest.At.Child<Label>("Point/Label").Color = Color.Palette[chest.IsReached ? "rust" : "ice"];
        }
        // A finger that still holds the chest can't take its hint away any more.
        if (hops) SwitchHintMsg(null, "");
        // Chests are drawn many times and BindRewardHint adds handlers, so the old ones must go
        // first. Otherwise hints would pile up, and one would remain on a chest that can now be
        // claimed. A claimed chest gets no new handler.
        Unbind(button);
        if (canClaim) BindChestOpen(button, chest);
        else if (!chest.IsClaimed) BindRewardHint(button, chest);
        if (hops) Hop(button.Transform);
    }

    /// <summary>The bar has just come to this chest.</summary>
    static void Hop(Transform chest)
    {
        // Set at once to 1.2, from where the tween brings it back to 1.
        chest.LocalScale = new(1.2f, 1.2f, 1);
        Engine.Tweens.TweenScale.Begin(chest.Object, 0.4f, Vector3.One, Engine.Tweens.Easing.BounceOut);
    }

    void BindChestOpen(EventTrigger button, PointChest chest) => BtnBindEvent(button, () =>
    {
        // The button goes along so that RewardUpdate can let the coins start from this chest.
        void Opened(QuestChestRes reply) => RewardUpdate(reply, button.Transform);
        if (chest.IsWeekly) RerodeviIO.WeeklyRewardMsg(Opened, Owner.id, chest.Index);
        else RerodeviIO.DailyRewardMsg(Opened, Owner.id, chest.Index);
    });

    void BindRewardHint(EventTrigger button, PointChest chest)
    {
        // The amount depends on the arena stored with the day or the week, so gold needs an entry
        // for that arena.
        button.onPress.Add(() => SwitchHintMsg(chest.At, chest.IsWeekly
            ? "Weekly active reach [f1a83a]{0}[-] point can receive [f1a83a]{1}[-] gold coins."
            : "Daily active reach [f1a83a]{0}[-] point can receive [f1a83a]{1}[-] gold coins.",
            chest.Reward.progress, chest.Reward.gold[chest.Arena]));
        button.onRelease.Add(() => SwitchHintMsg(null, ""));
    }

    /// <summary>Tells above a chest what it will give, while it is pressed.</summary>
    void SwitchHintMsg(Transform? chest, string text, params object[] values)
    {
        // No chest means hide; the text is then ignored.
        itemHint.Object.Active = chest != null;
        if (chest == null) return;
        hintMsg.SetText(text, values);
        // The chest's local position only has meaning under its parent, hence the way through the
        // parent to world space. The clamp below works in the hint's own local space and so has to
        // come after.
        itemHint.Position = chest.Parent!.ToWorld(chest.LocalPosition + new Vector3(0, HintAbove, 0));
        // A hint 400 wide gives an edge of 760, so its X stays between −760 and 760.
        var edge = HalfCanvas - MathF.Ceiling(itemHint.Object.Get<Widget>()!.Width / 2);
        itemHint.LocalPosition = itemHint.LocalPosition with { X = Math.Clamp(itemHint.LocalPosition.X, -edge, edge) };
    }
}
