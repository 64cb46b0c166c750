using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Windows;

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
        spriteBg.Object.Get<TweenAlpha>()?.Remove();
        spriteBg.Alpha = 1;
        TweenAlpha.Begin(spriteBg.Object, 1, 0, Easing.EaseOut).Delay = 2;
    }
}

public static class WarnTips
{
    extension(TextTool texts)
    {
        /// <summary>What <see cref="BasePanel.ShowLabelWarn"/> shows. There is one for each parent; without one it is the lobby's root.</summary>
        public void ShowWarnTip(Transform? parent, string warn, params object?[] obj)
        {
            parent ??= ClanWindowMag.inst?.msgGrid.Transform.Parent?.Parent;
            if (!parent.IsAlive()) return;
            var tip = parent.Find("WarnTipModule")?.Object;
            if (tip == null)
            {
                tip = ResourceLoader.CreateAndInitObject("RerodeviPrefab/WarnTipModule", parent);
                if (tip == null) return;
                tip.Name = "WarnTipModule";
            }
            tip.Get<WarnTipModule>()?.Show(warn, obj);
        }
    }
}
