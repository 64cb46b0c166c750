using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui.Dialogs;

/// <summary>A short note that fades in and out.</summary>
public sealed class BaseTips : Component
{
    const float FadeTime = 0.3f;

    public Sprite border = null!;
    public Label label = null!;
    public TweenAlpha alpha = null!;
    /// <summary>For a line that runs across the screen.</summary>
    public TweenPosition postion = null!;

    protected override void Start() => border.Alpha = 0;

    public void ShowTip(string txt, float time)
    {
        label.Text = txt;
        FadeIn();
        dis(time);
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

    public void FadeIn()
    {
        alpha.Duration = FadeTime;
        alpha.PlayForward();
    }
}
