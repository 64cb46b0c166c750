using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui.Dialogs;

/// <summary>A short note that fades in and out, or a line that runs across the screen once.</summary>
public sealed class BaseTips : Component
{
    const float FadeTime = 0.3f;

    public Sprite border = null!;
    public Label label = null!;
    public TweenAlpha alpha = null!;
    public TweenPosition postion = null!;

    protected override void Start() => border.Alpha = 0;

    public void ShowTip(string txt, float time)
    {
        label.Text = txt;
        FadeIn();
        dis(time);
    }

    public void ShowScrollTip(string txt)
    {
        var width = Stage.Display.Canvas.X;
        var at = label.Transform.LocalPosition;
        Outlog.Debug($"{Stage.Display.Width} ==== {Stage.Display.Height}", Object);
        label.Fit = LabelFit.Grow;
        label.Text = txt;
        label.Transform.LocalPosition = at with { X = width };
        postion.From = at with { X = width };
        postion.To = at with { X = -(txt.Length * label.FontSize) - width };
        postion.Duration = 20;
        postion.OnFinished = endScroll;
        postion.PlayForward();
        FadeIn();
    }

    public void dis(float time)
    {
        Run(FadeOut());
        IEnumerator<Wait> FadeOut()
        {
            yield return Wait.Seconds(time);
            alpha.OnFinished = end;
            alpha.PlayReverse();
        }
    }

    public void end()
    {
        Outlog.Debug("over....", Object);
        Object.Destroy();
    }

    public void endScroll()
    {
        TipTools.scrollTipIsActive = false;
        Object.Destroy();
    }

    void FadeIn()
    {
        alpha.Duration = FadeTime;
        alpha.PlayForward();
    }
}
