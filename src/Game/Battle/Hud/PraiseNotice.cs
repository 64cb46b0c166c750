using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Battle.Hud;

/// <summary>Somebody likes how the player fought.</summary>
public sealed class PraiseNotice : Component
{
    public Sprite spriteBg = null!, spriteRegion = null!;
    public Label labelName = null!, labelMsg = null!;

    public void Show(ResultData from, bool isMate)
    {
        spriteBg.SpriteName = isMate ? "like_blue_bg" : "like_red_bg";
        (labelName.Text, labelName.Color, spriteRegion.SpriteName) = (from.name, SideColors.Of(isMate), from.country);
        labelMsg.SetText(isMate ? "Nice work." : "You are a respectable adversary.");
        Transform.LocalScale = new(1, 0, 1);
        TweenScale.Begin(Object, 0.3f, Vector3.One, Easing.EaseIn);
        var rise = TweenPosition.Begin(Object, 2, Transform.LocalPosition + new Vector3(0, 360, 0));
        (rise.Delay, rise.OnFinished) = (1, Object.Destroy);
        TweenAlpha.Begin(spriteBg.Object, 0.5f, 0).Delay = 2.5f;
    }
}
