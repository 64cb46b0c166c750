/*
 * Plays what the player sees after an enhancement or an upgrade of the shown ship. Ask holds the
 * drawers still and opens the question; the answer comes back through ShowBtnEnhanceGuide, which
 * frees them and, after a success, calls UpgradeEvent. That starts named coroutines: one counts
 * the power, one empties the rings, and each figure that changes runs up in one of its own.
 * shownPower and shownFigures keep what the labels last showed, so a count that is cut short goes
 * on from there.
 */
using Tessarn.Engine.Tweens;

namespace Tessarn.Game.Lobby.Ships;

// What is seen when a part has been enhanced or the ship upgraded: figures run up, rings fill, the pennant falls.
public sealed partial class ShipModule
{
    /// <summary>Seconds that a figure takes to its new value, and how many of its rings empty in one.</summary>
    const float RunTime = 2 / 3f, RingPace = 2.4f;

    /// <summary>
    /// Indexed by part, in the order in which Figure picks armor, mDPS, sDPS and DF. A name of its
    /// own for each lets the four run side by side and be stopped one by one.
    /// </summary>
    static readonly string[] figureAnimations = ["PlayArmor", "PlayMDPS", "PlaySDPS", "PlayDF"];

    /// <summary>The parts' figures as they stand there, on their way to new ones too.</summary>
    readonly int[] shownFigures = new int[Parts];
    int shownPower;

    int Power => GetCurrentShipPower(Ship.active, nowIndex, Ship.level);

    void ShowPower(int power) => labelCP.Text = Digits(shownPower = power);

    void Ask(string which, List<int> module)
    {
        // Takes the hand away first; ShowBtnEnhanceGuide puts it back on the button if the lesson
        // is still due. Until then stopUpdate keeps Step from taking a touch on the question for
        // one beside the drawer.
        HideItemGuide();
        stopUpdate = true;
        Open<UpgradePop>("PopPropUpgrade")?.Show(masterControl, nowIndex, which, module, ShowBtnEnhanceGuide);
    }

    /// <summary>The question about a part or the ship has been answered.</summary>
    public void ShowBtnEnhanceGuide(string which, bool hasUpgrade)
    {
        // The answer can come after the tab has gone, when there are no drawers left to touch.
        if (!this.IsAlive()) return;
        stopUpdate = false;
        if (which == UpgradePop.Enhance && nowSelect != null) PutGuide(nowSelect.btnEnhance, new(0, 42, 0), LearnsEnhance);
        if (which == UpgradePop.Upgrade) PutGuide(spriteUB.btnUpgrade, new(0, 35, 0), LearnsUpgrade && IsLearnt(GameConfig.GUIDE_LEGION));
        if (hasUpgrade) UpgradeEvent(which);
    }

    public void UpgradeEvent(string which)
    {
        // The power is restarted under its name, and both ring animations are stopped before one
        // begins, so that two loops never empty the same ring at once.
        Restart(PlayPower(), "PlayPower");
        Stop("PlayPropEnhance");
        Stop("PlayPropUpdate");
        masterControl.topInfo?.RefreshCrewExp();
        if (which == UpgradePop.Enhance) Run(PlayPropEnhance(), "PlayPropEnhance");
        else
        {
            PlayLevelUp();
            Run(PlayPropUpdate(), "PlayPropUpdate");
        }
    }

    void StopAnimations()
    {
        // These must be the very names given to Run and Restart. ShowList calls this on each
        // change between list and ship, or a run begun for one ship would go on writing into the
        // drawers of the next.
        foreach (var name in (ReadOnlySpan<string>)["PlayPropEnhance", "PlayPropUpdate", "PlayPower", .. figureAnimations]) Stop(name);
    }

    public void PlayLevelUp()
    {
        spriteLv.SpriteName = ShipLvImage(nowIndex);
        // The badge starts at twice its size and shrinks onto its place in 0.3 seconds.
        spriteLv.Transform.LocalScale = new(2, 2, 1);
        TweenScale.Begin(spriteLv.Object, 0.3f, Vector3.One);
    }

    IEnumerator<Wait> PlayPower()
    {
        // With 1200 shown and a goal of 1500, a share of 0.5 shows 1350. With a goal of 1000 the
        // start is 1000 as well, so a loss appears at once.
        var goal = Power;
        // Only a gain is counted.
        var from = Math.Min(shownPower, goal);
        foreach (var share in Clock.Through(RunTime))
        {
            ShowPower(from + (int)((goal - from) * share));
            yield return Wait.FrameEnd;
        }
    }

    IEnumerator<Wait> PlayPropEnhance()
    {
        // Without an open drawer there is nothing to animate, and the parts are only drawn anew.
        if (nowSelect is not { } drawer)
        {
            RefreshItemUpgrade(false);
            yield break;
        }
        // Cleared before the others are refreshed, so that none of them is taken for the open one
        // and Step leaves this drawer alone while it closes.
        nowSelect = null;
        var part = drawer.part;
        // Whoever is quick has stopped the ring of the part before.
        for (var other = 0; other < Parts; other++) if (other != part) RefreshDrawer(Drawer(other), false);
        // Its handlers go at once, since the part could otherwise be chosen again while its ring
        // is still emptying.
        drawer.Forget();
        drawer.Burst();
        yield return Wait.Seconds(0.3f);
        drawer.PullTo(PartDrawer.Shut, 0.1f, Easing.EaseOut);
        drawer.progress.labelAdd.Text = "";
        // Runs beside this coroutine: the figure takes 2/3 of a second, while a full ring at 2.4 a
        // second is empty after about 0.42.
        ProgressAnimation(part, Figure(part).Now + Figure(part).Enhance);
        drawer.labelLvInfo.Text = ShipPropInfo(nowIndex, part);
        while (drawer.progressProp.Value > 0)
        {
            drawer.progressProp.Value -= RingPace * Clock.Delta;
            yield return Wait.FrameEnd;
        }
        ShowUpgradeStatus(drawer.Transform, nowIndex, part);
        drawer.ShowDone(true);
        // Only now, with the check in place, do the prices and the upgrade block follow; after the
        // last part this brings up the upgrade button.
        RefreshCanUpdate();
        RefreshUB();
    }

    IEnumerator<Wait> PlayPropUpdate()
    {
        RefreshUB();
        for (var part = 0; part < Parts; part++) Drawer(part).Burst();
        yield return Wait.Seconds(0.3f);
        for (var part = 0; part < Parts; part++)
        {
            Drawer(part).progress.labelAdd.Text = "";
            // The goal is the plain figure of the level now reached, without any enhancement.
            ProgressAnimation(part, Figure(part).Now);
        }
        // The first ring serves as the clock for all of them, as they lose the same amount in each
        // frame.
        while (Drawer(0).progressProp.Value > 0)
        {
            for (var part = 0; part < Parts; part++) Drawer(part).progressProp.Value -= RingPace * Clock.Delta;
            yield return Wait.FrameEnd;
        }
        // The figures are still running here. Passing false leaves them alone, because only a
        // first showing calls SetShipProgress.
        RefreshItemUpgrade(false);
    }

    void ProgressAnimation(int part, int goal) => Restart(RunUp(part, goal), figureAnimations[part]);

    IEnumerator<Wait> RunUp(int part, int goal)
    {
        // Visible only during the run. If the run is stopped halfway, the mark stays on until the
        // next run ends or SetShipProgress hides it.
        var running = Drawer(part).progress.spriteTween;
        running.Active = true;
        var from = Math.Min(shownFigures[part], goal);
        foreach (var share in Clock.Through(RunTime))
        {
            ShowFigure(part, from + (int)((goal - from) * share));
            yield return Wait.FrameEnd;
        }
        running.Active = false;
    }

    void ShowFigure(int part, int value)
    {
        var bar = Drawer(part).progress;
        // Remembered on each step, so a run that replaces this one starts from the figure on the
        // screen.
        shownFigures[part] = value;
        bar.labelValue.Text = Digits(value);
        bar.progressNow.Value = (float)value / Figure(part).Max;
    }
}
