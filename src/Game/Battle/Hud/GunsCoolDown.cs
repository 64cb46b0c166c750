using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Battle.Hud;

/// <summary>One mount on the own plate: an outline while it can't fire, filling while it reloads, bright when it is ready.</summary>
public sealed class GunsCoolDown : Component
{
    const float BlinkTime = 0.5f, DimAlpha = 0.55f;

    public Sprite mask = null!, full = null!, FrontDrop = null!, fullFx = null!;
    public Sprite? deadIcon;
    public Label cdTime = null!;
    /// <summary>The mount that it shows.</summary>
    public CannonObject cannon { get; private set; } = null!;
    bool lastCd;

    public void Init(CannonObject mount)
    {
        cannon = mount;
        var type = cannon.property.type;
        if (type is ShipDB.GUN_AP or ShipDB.GUN_BURN) SetName(ShipDB.GUN_CANNON, false);
        else if (type == ShipDB.GUN_PLANE) SetName(ShipDB.GUN_FIGHTER, false);
        else SetName(type, cannon.property.flip);
    }

    void SetName(string name, bool isflip)
    {
        var outline = Object.Get<Sprite>();
        mask.SpriteName = name + "_empty";
        if (outline != null) outline.SpriteName = name + "_empty";
        FrontDrop.SpriteName = fullFx.SpriteName = name + "_cd";
        full.SpriteName = name + "_ready";
        foreach (var part in new[] { outline, mask, FrontDrop, fullFx, full }) if (part != null) part.FlipX = part.FlipY = isflip;
    }

    public void Refresh()
    {
        var isLoading = cannon.cd;
        if (isLoading && !lastCd) TweenAlpha.Begin(FrontDrop.Object, BlinkTime, DimAlpha).Repeat = Repeat.PingPong;
        if (!isLoading && lastCd) Burst();
        lastCd = FrontDrop.Enabled = cdTime.Enabled = isLoading;
        // A loaded mount that does not bear on the aim looks as if it were empty.
        full.Enabled = !isLoading && cannon.allowFire;
        mask.Enabled = !full.Enabled;
        if (deadIcon != null) deadIcon.Object.Active = isLoading && cannon.isDead;
        if (!isLoading) return;
        FrontDrop.FillAmount = cannon.GetCdScale();
        cdTime.Text = BasePanel.Digits(cannon.GetRemaingTime());
    }

    /// <summary>The reload has ended.</summary>
    void Burst()
    {
        TweenAlpha.Begin(FrontDrop.Object, 0, 1);
        fullFx.Transform.LocalScale = Vector3.One;
        fullFx.Object.Active = true;
        fullFx.Alpha = 1;
        TweenScale.Begin(fullFx.Object, 1, new(2), Easing.EaseIn);
        TweenAlpha.Begin(fullFx.Object, 1, 0).OnFinished = () => fullFx.Object.Active = false;
    }
}
