/*
 * Adds members to the tip, dialog, button and drag panel types, mostly thin access to their
 * fields. The scroll tip is the one with a sequence: ShowScrollTip sets up the label and its
 * tween, and the tween's end calls endScroll, which clears the flag and destroys the tip. That
 * flag is static, so one value serves all tips.
 */
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Game.Ui.Drag;

namespace Tessarn.Game.Ui.Spare;

/// <summary>What dialogs, notes and buttons could do besides.</summary>
public static class MoreDialogs
{
    static bool isScrolling;

    extension(TipTools)
    {
        public static bool scrollTipIsActive { get => isScrolling; set => isScrolling = value; }

        /// <summary>The next wait makes a ring of its own.</summary>
        public static void DestoryLoading() => Stage.Current.Find("loading")?.DestroyNow();
    }

    extension(BaseTips tip)
    {
        /// <summary>A line that runs across the screen once.</summary>
        public void ShowScrollTip(string txt)
        {
            var (label, run, width) = (tip.label, tip.postion, tip.Stage.Display.Canvas.X);
            var at = label.Transform.LocalPosition;
            label.Fit = LabelFit.Grow;
            label.Text = txt;
            label.Transform.LocalPosition = run.From = at with { X = width };
            // Counts one FontSize per character as the text's width: 10 characters at size 30 on a
            // canvas 800 wide run from 800 to -1100.
            run.To = at with { X = -(txt.Length * label.FontSize) - width };
            run.Duration = 20;
            run.OnFinished = tip.endScroll;
            run.PlayForward();
            tip.FadeIn();
        }

        public void endScroll()
        {
            TipTools.scrollTipIsActive = false;
            tip.Object.Destroy();
        }
    }

    extension(BaseDailog dialog)
    {
        public void ShowDisBtn() => dialog.disBtn.Active = true;
    }

    extension(Btn button)
    {
        public void SetEnable(bool b) => button.isEnable = b;
        public void SetExcept(bool b) => button.except = b;
    }

    extension(NDragPanel panel)
    {
        public NDragPanel GetPanelTarget() => panel;
    }
}
