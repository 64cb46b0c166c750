using Tessarn.Engine.Tweens;

namespace Tessarn.Game.Battle.World.Models;

/// <summary>An aircraft. In the air it is drawn larger than life: nobody would see it otherwise.</summary>
public sealed class Fighter : Component
{
    const float Airborne = 3;

    public string Kind = "";
    public Transform fighterBody = null!;
    /// <summary>None for one that falls.</summary>
    public FighterLine? arrow;
    Model? model;
    Color side = Color.White;

    protected override void Wake()
    {
        var look = ShipModels.Of(Kind);
        model = fighterBody.Object.Add<Model>();
        (model.Mesh, model.Simple, model.SideColor) = (look.Hull, look.Simple, side);
    }

    public void ShowSide(Color color)
    {
        side = color;
        if (model != null) model.SideColor = color;
        arrow?.SetColor(color);
    }

    public void ShowMark(bool shown) { if (arrow != null) arrow.Object.Active = shown; }

    /// <param name="seconds">How long the change takes.</param>
    public void Fly(float seconds) => Resize(Airborne, seconds);
    public void Rest(float seconds = 0) => Resize(1, seconds);
    void Resize(float size, float seconds) => TweenScale.Begin(fighterBody.Object, seconds, new(size));
}

/// <summary>
/// What an aircraft is seen by from afar, in the colour of its side: lights and trails at its wing tips, and a thin line down to the ring
/// on the sea whose tip shows where it flies.
/// </summary>
public sealed class FighterLine : BillowSource
{
    static readonly MarkShape ring = MarkShape.Ring(1, 0.22f, 0.15f);
    static readonly MarkShape tip = MarkShape.Line([new(-0.55f, 1.15f), new(0, 1.75f), new(0.55f, 1.15f)], 0.24f, 100);
    static readonly MarkShape shape = new([.. ring.Corners, .. tip.Corners]);
    const float NearSize = 2, SizeByDistance = 0.03f;
    const float WingTip = 0.5f, TrailLength = 9, LeastLight = 0.08f, LightByDistance = 0.008f;

    SeaMark? circle;
    Fighter? fighter;
    Color color = Color.White;

    protected override void Wake()
    {
        base.Wake();
        fighter = Transform.Parent?.Object.Get<Fighter>();
        circle = Object.Add<SeaMark>();
        (circle.Shape, circle.Color) = (shape, color);
    }

    public void SetColor(Color side)
    {
        color = side;
        if (circle != null) circle.Color = side;
    }

    protected override void LateStep()
    {
        if (Transform.Parent is not { } target || Camera.Main is not { } camera) return;
        Transform.Position = target.Position with { Y = PrefabManager.SeaHeight };
        Transform.Forward = target.Forward with { Y = 0 };
        Transform.LocalScale = new(NearSize + SizeByDistance * Vector3.Distance(camera.Transform.Position, target.Position));
    }

    public override void Fill(BillowList list)
    {
        if (fighter?.Transform is not { } target) return;
        var (light, size) = (color.ToLinear(), LeastLight + LightByDistance * Vector3.Distance(list.Eye, target.Position));
        // A dark rim holds the light together before a bright sky.
        list.Streak(Transform.Position, target.Position, size * 1.2f, Vector3.Zero, 0.7f);
        list.Streak(Transform.Position, target.Position, size * 0.6f, light * 10, 1);
        for (var side = -1; side <= 1; side += 2)
        {
            var tip = target.Position + target.Right * (side * WingTip * fighter.fighterBody.LocalScale.X);
            list.Streak(tip - target.Forward * TrailLength, tip, size * 0.45f, light * 6, 0.9f);
            list.Glow(tip, size * 2, light * 5);
        }
    }
}
