/*
 * Draws the chest places and keeps them up to date. RefreshGridLeftBottom rebuilds the places from
 * Chests; ShowChest works out a chest's state, binds its press and, if it is unlocking, starts
 * CountDown, which ends with another refresh. The place of a newly won chest stays empty until
 * Arrive has flown its picture there and cleared News.Home.GCAnimationIndex.
 */
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;

namespace Tessarn.Game.Lobby.Home;

// The places for chests: one unlocks at a time, the others wait for it.
public sealed partial class BattlePanel
{
    /// <summary>
    /// Separate keys for the two sequences, so that a refresh can stop the countdown without
    /// cutting off an arrival.
    /// </summary>
    const string Countdown = "countdown", Arrival = "arrival";
    /// <summary>A place keeps its own two children; the chest comes behind them.</summary>
    const int OwnChildren = 2;

    /// <summary>
    /// The popup last opened for a locked chest, kept so that CountDown can tell it that the way is
    /// free. It may have been closed by then, hence the OrNull there.
    /// </summary>
    GoldenChestPop? lockPop;
    bool isGCCD;
    /// <summary>The step of the guide that the hand shows, and where.</summary>
    string nowGuide = "";
    int nowGuideIndex = -1;

    List<Chest> Chests => Owner.bonus?.chests ?? [];

    public void RefreshGridLeftBottom()
    {
        // The countdown writes to a ChestItem that is destroyed below, so it is stopped first;
        // ShowChest starts a new one if a chest is still unlocking.
        Stop(Countdown);
        HideItemGuide();
        nowGuideIndex = -1;
        // Needed before the loop, because ShowChest uses it to tell a locked chest from one that
        // can be unlocked.
        isGCCD = Chests.Exists(static chest => chest.IsUnlocking());
        for (var i = 0; i < tableGet.ChildCount; i++)
        {
            var slot = tableGet.GetChild(i);
            slot.Object.Active = i < Chests.Count;
            // Copied to an array first, so that destroying children cannot disturb the walk over
            // them.
            foreach (var old in slot.Children.Skip(OwnChildren).ToArray()) old.Object.Destroy();
            slot.Child<Label>("LabelEmpty").SetText("Chest Slot");
            slot.Child<SceneObject>("SpriteBg").Active = true;
            if (i < Chests.Count && !Chests[i].empty && i != News.Home.GCAnimationIndex) ShowChest(i);
        }
    }

    void ShowChest(int index)
    {
        var (slot, chest) = (tableGet.GetChild(index), Chests[index]);
        if (Open<ChestItem>("ItemGoldenChest", slot) is not { } item) return;
        item.Object.Name = Digits(index);
        slot.Child<Label>("LabelEmpty").Text = "";
        slot.Child<SceneObject>("SpriteBg").Active = false;
        // The order of the tests matters. While chest 0 unlocks, isGCCD is true, so chest 0 is
        // Unlocking and a waiting chest 1 is Locked; once chest 0 is ready and none unlocks, chest
        // 1 becomes CanUnlock.
        var state = chest.IsReady() ? ChestState.Ready
            : chest.IsUnlocking() ? ChestState.Unlocking
            : isGCCD ? ChestState.Locked : ChestState.CanUnlock;
        item.Show(chest, state);
        BtnBindEvent(item.Touch, () => Press(index, state), state == ChestState.Ready ? "ChestOpen" : ClickSound);
        if (state == ChestState.Unlocking) Restart(CountDown(item, chest), Countdown);
        // The hand has nothing to point at on a chest that cannot be started or opened yet. While
        // no guide shows, a later chest replaces the step remembered from an earlier one.
        if (isGuideShow || state is ChestState.Locked or ChestState.Unlocking) return;
        nowGuide = state == ChestState.Ready ? GameConfig.GUIDE_CHEST_OPEN : GameConfig.GUIDE_CHEST_UNLOCK;
        nowGuideIndex = index;
        ShowGuide();
    }

    void Press(int index, ChestState state)
    {
        if (state == ChestState.Ready)
        {
            HideItemGuide();
            masterControl.OpenChest(index);
            return;
        }
        if (Open<GoldenChestPop>("PopGoldenChest", Transform) is not { } pop) return;
        if (state == ChestState.Locked)
        {
            lockPop = pop;
            pop.ShowLock(masterControl, index, RefreshGridLeftBottom);
            return;
        }
        HideItemGuide();
        if (state == ChestState.Unlocking) pop.ShowWait(masterControl, index, Chests[index], ShowGuide, RefreshGridLeftBottom);
        else pop.ShowUnlock(masterControl, index, ShowGuide, RefreshGridLeftBottom);
    }

    IEnumerator<Wait> CountDown(ChestItem item, Chest chest)
    {
        // An empty or missing text for the time left ends the loop.
        while (RerodeviValue.TimeLeft(chest) is { Length: > 0 } left)
        {
            item.Tick(left, RerodeviValue.GetGoldenChestCost(chest, Owner.daily.unitPrice));
            yield return Wait.Seconds(1);
        }
        if (!Owner.CheckGuideFinish(GameConfig.GUIDE_CHEST_UNLOCK))
        {
            HideItemGuide();
            Owner.FinishLesson(GameConfig.GUIDE_CHEST_UNLOCK);
        }
        // This refresh stops the countdown that is running it. The line after it still runs,
        // because an iterator can be left only at a yield, so no yield may be put between the two.
        RefreshGridLeftBottom();
        lockPop.OrNull()?.ChangeLockToUnlock();
    }

    // The hand

    public void ShowGuide()
    {
        // An index of -1 means that the last refresh found no chest for the hand.
        if (isGuideShow || nowGuideIndex < 0 || Owner.CheckGuideFinish(nowGuide)) return;
        ShowItemGuide(tableGet.GetChild(nowGuideIndex), new(nowGuide == GameConfig.GUIDE_CHEST_OPEN ? 0 : 100, 40, 0));
    }

    // A won chest arrives

    public void RefreshGetChest(int index) => Restart(Arrive(index), Arrival);

    IEnumerator<Wait> Arrive(int index)
    {
        yield return Wait.Seconds(0.3f);
        if (masterControl.Create("ItemGetChest", Transform)?.Transform is { } arriving)
        {
            ChestItem.ShowPicture(arriving.Child<Sprite>("SpriteChest"), Chests[index]);
            // Set on its place for a moment, just to read that spot in local coordinates for the
            // tween; then it goes to the centre, where the flight begins.
            arriving.Position = tableGet.GetChild(index).Position;
            // There stands a chest that has not begun to unlock.
            var target = arriving.LocalPosition + new Vector3(ChestItem.Waits, 0, 0);
            arriving.Position = masterControl.markCenter!.Position;
            arriving.LocalScale = Vector3.Zero;
            TweenScale.Begin(arriving.Object, 0.3f, Vector3.One, Easing.EaseIn);
            // Growing takes 0.3 s, so the chest rests at full size for another 0.3 s before it
            // flies.
            yield return Wait.Seconds(0.6f);
            TweenPosition.Begin(arriving.Object, 0.8f, target, Easing.EaseIn);
            yield return Wait.Seconds(0.8f);
            arriving.Object.Destroy();
        }
        // Until now its place was kept empty, whatever else has changed meanwhile.
        News.Home.GCAnimationIndex = -1;
        // Has to follow the reset above: with the index still set, the refresh would skip this
        // chest again.
        RefreshGridLeftBottom();
    }
}
