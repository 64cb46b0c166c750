using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Tweens;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Game.Battle.Marks;

/// <summary>The aim on the screen. It pulses while an enemy is locked, and a salvo at the top of the pulse is the closest.</summary>
public sealed class TargetFrameUI : Component
{
    const float targetedTime = 0.3f, targetedDisTime = 0.2f;
    static readonly Color tempC = new(1, 0.5f, 0), locked = new(1, 0, 0);

    public Sprite anim = null!, highLight = null!, center = null!;
    public float tweenTime = 1;
    public bool lockShip;
    Camera? cam;
    float tweenCount;

    public void Init() => cam = UISys.CameraOf(Transform);

    public void SetPosition(Vector3 scrPos)
    {
        if (!cam.IsAlive()) return;
        var at = cam.ScreenToWorld(scrPos with { Z = 0 });
        Transform.Position = at with { Z = Transform.Position.Z };
    }

    /// <summary>Up to 1 in the tween's time, and down again in the same.</summary>
    float tweenLerp => 1 - MathF.Abs(tweenCount / tweenTime - 1);

    /// <summary>How well the aim is: 1 for 0.4 s of every 2 s.</summary>
    public float GetTrueLerp() => MathF.Min(tweenLerp / GameConfig.forecastTargetArea, 1);

    public void FindTarget()
    {
        if (lockShip) return;
        lockShip = true;
        anim.Color = tempC;
    }

    public void LostTarget()
    {
        anim.Color = Color.White;
        lockShip = false;
    }

    public void TargetEnemy(GUN_TYPE type)
    {
        center.SpriteName = type switch
        {
            GUN_TYPE.GUN_PLANE => "FighterHitMark",
            GUN_TYPE.GUN_TORPEDO => "TorpedoHitMark",
            GUN_TYPE.GUN_HE_CANNON => "CriticHitMark",
            _ => "NormalHitMark",
        };
        center.Color = Color.White;
        center.Transform.LocalScale = Vector3.One;
        NSpringScale.Begin(center.Transform, targetedTime, new(0.5f), NSpringTween.TweenType.SpringBackEaseOut);
        NSpringAlpha.Begin(center.Transform, targetedDisTime, 0, targetedTime, NSpringTween.TweenType.EaseIn);
    }

    public void ResetTargetFrame()
    {
        (anim.Transform.LocalScale, anim.Color) = (Vector3.One, Color.White);
        highLight.Enabled = lockShip = false;
        NSpringScale.Begin(center.Transform, 0, Vector3.One, NSpringTween.TweenType.Linear);
        NSpringAlpha.Begin(center.Transform, 0, 0, NSpringTween.TweenType.Linear);
    }

    protected override void Step()
    {
        tweenCount = (tweenCount + Clock.Delta) % (2 * tweenTime);
        var lerp = GetTrueLerp();
        anim.Transform.LocalScale = new(lockShip ? 1.5f - 0.5f * lerp : 1);
        highLight.Enabled = lockShip && lerp >= 1;
        if (!lockShip) return;
        anim.Color = Color.Lerp(tempC, locked, lerp);
        highLight.Color = locked;
    }
}
