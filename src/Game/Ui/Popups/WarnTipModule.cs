using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui.Popups;

/// <summary>A short warning that fades by itself and is used again for the next one.</summary>
public sealed class WarnTipModule : Component
{
    public Sprite spriteBg = null!;
    public Label labelWarn = null!;

    public void Show(string warn, params object?[]? obj)
    {
        labelWarn.SetText(warn, obj ?? []);
        PlayAnimation();
    }

    public void PlayAnimation()
    {
        spriteBg.Object.Get<TweenAlpha>()?.Destroy();
        spriteBg.Alpha = 1;
        TweenAlpha.Begin(spriteBg.Object, 1, 0, Easing.EaseOut).Delay = 2;
    }
}
