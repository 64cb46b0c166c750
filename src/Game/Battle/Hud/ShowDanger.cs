using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui.Tweens;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Battle.Hud;

/// <summary>The screen's edges redden when the own ship is hit, the more the worse it stands; arrows tell from where, and where land is.</summary>
public sealed class ShowDanger : Component
{
    /// <summary>Nothing shows of the edges while their alpha is 0.</summary>
    public Widget edge = null!, arrow = null!, teArrow = null!;
    public Sprite teIcon = null!;
    bool showsTerrain;

    protected override void Wake() => edge.Alpha = arrow.Alpha = teArrow.Alpha = 0;

    /// <param name="ang">Degrees on the screen, towards the attacker.</param>
    /// <param name="hpLerp">What is left of the ship's life.</param>
    public void Show(float ang, float hpLerp)
    {
        edge.Color = SideColors.Enemy with { A = edge.Alpha };
        if (edge.Alpha < 1 - hpLerp) NSpringAlpha.BeginBack(edge.Transform, 1, 1 - hpLerp, 1, 0, 1, NSpringTween.TweenType.EaseOut);
        else NSpringAlpha.Begin(edge.Transform, 1, 0, 2, NSpringTween.TweenType.EaseIn);
        NSpringAlpha.BeginBack(arrow.Transform, 0.5f, 1, 1, 0, 1, NSpringTween.TweenType.EaseInOut);
        arrow.Transform.EulerAngles = new(0, 0, ang);
    }

    public void ShowDark()
    {
        edge.Color = Color.Black with { A = edge.Alpha };
        NSpringAlpha.BeginBack(edge.Transform, 1, 0.97f, 1, 0, 1, NSpringTween.TweenType.EaseOut);
    }

    /// <param name="ang">Degrees on the screen, towards the land.</param>
    public void ShowTerrainArrow(float ang)
    {
        if (!showsTerrain) NSpringAlpha.Begin(teArrow.Transform, 0.5f, 1, NSpringTween.TweenType.Linear);
        showsTerrain = true;
        teArrow.Transform.EulerAngles = new(0, 0, ang);
        teIcon.Transform.LocalEulerAngles = new(0, 0, -teArrow.Transform.LocalEulerAngles.Z);
    }

    public void CloseTerrainArrow()
    {
        if (showsTerrain) NSpringAlpha.Begin(teArrow.Transform, 0.2f, 0, NSpringTween.TweenType.Linear);
        showsTerrain = false;
    }
}
