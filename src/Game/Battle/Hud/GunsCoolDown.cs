using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Battle.Hud;

/// <summary>One mount on the own plate: an outline while it can't fire, filling while it reloads, bright when it is ready.</summary>
public sealed class GunsCoolDown : Component
{
    const string Outline = "_empty", Loading = "_cd", Ready = "_ready";
    const float BlinkTime = 0.5f, DimAlpha = 0.55f;

    public Sprite mask = null!, full = null!, FrontDrop = null!, fullFx = null!;
    public Sprite? deadIcon;
    public Label cdTime = null!;
    /// <summary>The mount that it shows.</summary>
    public CannonObject cannon { get; private set; } = null!;
    bool lastCd;

    /// <summary>What the pictures of a kind of mount begin with.</summary>
    static string Prefix(string mount) => mount switch
    {
        ShipDB.GUN_AP or ShipDB.GUN_BURN => ShipDB.GUN_CANNON,
        ShipDB.GUN_PLANE => ShipDB.GUN_FIGHTER,
        _ => mount,
    };

    public static IEnumerable<string> PicturesOf(string mount) => new[] { Outline, Loading, Ready }.Select(suffix => Prefix(mount) + suffix);

    public void Init(CannonObject mount)
    {
        cannon = mount;
        var (type, outline) = (mount.property.type, Object.Get<Sprite>());
        var name = Prefix(type);
        mask.SpriteName = name + Outline;
        if (outline != null) outline.SpriteName = name + Outline;
        FrontDrop.SpriteName = fullFx.SpriteName = name + Loading;
        full.SpriteName = name + Ready;
        var isTurned = mount.property.flip && name == type;
        foreach (var part in new[] { outline, mask, FrontDrop, fullFx, full }) if (part != null) part.FlipX = part.FlipY = isTurned;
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
