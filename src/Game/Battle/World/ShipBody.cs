using Tessarn.Game.Battle.World.Effects;
using Tessarn.Game.Battle.World.Models;
using Tessarn.Game.Ui;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.World;

/// <summary>
/// The scene object of a ship with all that hangs on it. One recipe builds every ship: its mounts come by name from the same
/// table that the simulation reads, so that picture and physics cannot part.
/// </summary>
public sealed class ShipBody : Component
{
    /// <summary>Enemies wear darker, warmer paint, so that they read from afar.</summary>
    static readonly Vector3 enemyPaint = new(0.66f, 0.60f, 0.57f);

    /// <summary>The dazzle paint of each quality, the same as on its card.</summary>
    static readonly (Vector4 First, Vector4 Second)[] paints =
    [
        (Shard(0x8fa3ae, 0.55f), Shard(0x8fa3ae, 0.35f)),
        (Shard(0x0f4534, 0.8f), Shard(0x0f4534, 0.5f)),
        (Shard(0x14306e, 0.8f), Shard(0x14306e, 0.5f)),
        (Shard(0x2f1a73, 0.8f), Shard(0xb294f5, 0.8f)),
        (Shard(0x1b2d38, 0.85f), Shard(0xf7a63c, 0.85f)),
    ];

    readonly List<Model> models = [];
    (Vector4 First, Vector4 Second) paint;
    /// <summary>Width and length.</summary>
    Vector2 size;
    float presence = 1;
    /// <summary>How much of the hull breaks the surface: deep down a submarine leaves no foam.</summary>
    float afloat = 1;
    bool isOwn;
    Waterline waterline = null!;
    AnimateFlag flag = null!;
    Wash? wash;
    BowSpray? spray;

    public ShipMatController Materials { get; private set; } = null!;
    public ParticlesController Particles { get; private set; } = null!;
    public ShipBurnEmitSys Burning { get; private set; } = null!;
    /// <summary>On the own ship, the fan on the sea that shows where torpedoes or aircraft would go.</summary>
    public Transform? AimFan { get; private set; }

    static Vector4 Shard(uint color, float strength) => new(Color.FromRgb(color).ToLinear(), strength);

    public static ShipBody Build(ShipBasePro ship, bool isOwn, Transform? parent) => Stage.Current.Build(() =>
    {
        var body = new SceneObject("uShip_" + ship.ship_id, parent).Add<ShipBody>();
        body.Make(ship, isOwn);
        return body;
    });

    void Make(ShipBasePro ship, bool isOwn)
    {
        (this.isOwn, size) = (isOwn, new(ship.width, ship.length));
        var model = ShipModels.Of(ship);
        paint = paints[Math.Clamp(ship.quality, 0, paints.Length - 1)];
        var hull = Add(Object, isOwn ? model.Hull : model.Simple, model.Simple);
        hull.DarkBand = model.DarkBand;
        waterline = Object.Add<Waterline>();
        (waterline.Length, waterline.Beam) = (ship.length, ship.width);
        foreach (var gun in ship.guns)
        {
            var mount = new SceneObject(gun.name, Transform);
            mount.Transform.LocalPosition = gun.gunPos;
            mount.Transform.LocalEulerAngles = new(0, -gun.default_ang, 0);
            if (model.Guns.TryGetValue(gun.type, out var turret)) Add(mount, isOwn ? turret.Mesh : turret.Simple, turret.Simple);
        }
        Materials = Object.Add<ShipMatController>();
        Particles = Object.Add<ParticlesController>();
        Burning = Object.Add<ShipBurnEmitSys>();
        AddWater(ship);
        AddSmoke(model, ship);
        AddFire(ship);
        flag = New("flagShip", model.Flag.AsVector3()).Add<AnimateFlag>();
        (flag.length, flag.isClose) = (model.Flag.W, isOwn);
        models.Add(flag.Object.Add<Model>());
        if (ShipProperty.HasSkill(ship.weapon, ShipDB.SKILL_DIVE)) AddDive(ship);
        if (isOwn) AddAim(ship);
    }

    SceneObject New(string name, Vector3 place)
    {
        var made = new SceneObject(name, Transform);
        made.Transform.LocalPosition = place;
        return made;
    }

    Model Add(SceneObject to, Mesh mesh, Mesh simple)
    {
        var model = to.Add<Model>();
        (model.Mesh, model.Simple) = (mesh, simple);
        (model.FirstShard, model.SecondShard) = paint;
        models.Add(model);
        return model;
    }

    void AddWater(ShipBasePro ship)
    {
        var water = New("WaterEffect", Vector3.Zero);
        wash = water.Add<Wash>();
        (wash.Length, wash.Beam, wash.Strength) = (ship.length, ship.width, 0);
        spray = New("BowSpray", new(0, 0, ship.length * 0.47f)).Add<BowSpray>();
        (spray.Beam, spray.Length, spray.PlaysAtOnce) = (ship.width, ship.length, false);
        spray.Object.Add<ParticleBase>();
        water.Add<WaterEffect>();
    }

    void AddSmoke(ShipModel model, ShipBasePro ship)
    {
        foreach (var funnel in model.Funnels)
        {
            var smoke = New("FunnelSmoke", funnel).Add<Smoke>();
            (smoke.Color, smoke.Opacity, smoke.Density) = (new(0.03f, 0.031f, 0.033f), 0.045f, 10);
            (smoke.Life, smoke.Rise, smoke.Size) = (3.5f, 0.9f, ship.width * 0.17f);
            smoke.PlaysAtOnce = false;
            smoke.Object.Add<ParticleBase>();
        }
    }

    void AddFire(ShipBasePro ship)
    {
        var place = new Vector3(0, ship.length * 0.05f, -ship.length * 0.08f);
        var fire = New("BurnFire", place).Add<Flames>();
        (fire.Size, fire.PlaysAtOnce) = (ship.width * 0.42f, false);
        var smoke = New("BurnSmoke", place).Add<Smoke>();
        (smoke.Size, smoke.Heat, smoke.PlaysAtOnce) = (ship.width * 0.45f, 11, false);
        (Burning.pSysFire, Burning.pSysSmoke) = (fire, smoke);
    }

    void AddDive(ShipBasePro ship)
    {
        foreach (var name in new[] { "SubmarineDive", "SubmarineDiveUp" })
        {
            var boiling = New(name, Vector3.Zero);
            var water = boiling.Add<SinkingWater>();
            (water.Along, water.Across, water.Size) = (ship.length * 0.45f, ship.width * 0.7f, 0.7f);
            boiling.Active = false;
        }
        var marker = New("SubmarineMark", Vector3.Zero);
        var mark = marker.Add<SeaMark>();
        mark.Shape = MarkShape.Hull(ship.length, ship.width);
        marker.Active = false;
        Materials.subRender = marker.Transform;
    }

    void AddAim(ShipBasePro ship)
    {
        var fan = New("TorpedoCenter", Vector3.Zero);
        var mark = fan.Add<SeaMark>();
        (mark.Shape, mark.Color) = (MarkShape.Fan(ship.length * 4.5f, 24), Color.Palette["self"].Fade(0.7f));
        fan.Add<AircraftMatSet>();
        fan.Active = false;
        AimFan = fan.Transform;
    }

    /// <summary>Paints the marks by which the sides are told apart.</summary>
    public void ShowSide(bool isFriend)
    {
        var color = SideColors.Of(isFriend);
        foreach (var model in models) (model.SideColor, model.Paint) = (color, isFriend ? Vector3.One : enemyPaint);
        Materials.SetMatColor(color);
    }

    /// <summary>Flies the flag of a country.</summary>
    public void ShowFlag(string country) => flag.SetFlag(country);

    /// <param name="speed">As a share of the top speed.</param>
    public void SetEmit(bool isMoving, float speed)
    {
        Particles.SetEmit(isMoving, isOwn);
        var strength = isMoving ? Math.Clamp(speed, 0, 1) * presence * afloat : 0;
        if (wash != null) wash.Strength += (strength - wash.Strength) * MathF.Min(1, Clock.Delta * 1.5f);
        if (spray != null) spray.Speed = strength;
    }

    /// <summary>Puts the ship where it belongs, lying on the waves that are drawn, or they would wash over its decks.</summary>
    /// <param name="depth">How far a submarine is under water: deep down the sea is calm.</param>
    public void Lie(Vector3 place, Vector3 turn, float depth = 0)
    {
        // At speed the stern digs in by so many degrees.
        const float rollsWith = 0.4f, calmBelow = 2, awashBelow = 0.4f, squats = 0.8f;
        var share = afloat = Math.Clamp(1 - depth / calmBelow, 0, 1);
        waterline.Afloat = Math.Clamp(1 - depth / awashBelow, 0, 1);
        if (share > 0 && Stage.Scenery.Sea is { } sea)
        {
            var (sin, cos) = MathF.SinCos(MathSP.DegreeToRadian(turn.Y));
            var (ahead, across) = (new Vector3(sin, 0, cos), new Vector3(cos, 0, -sin) * (size.X / 2));
            var (lift, rise) = AlongKeel(sea, place, ahead);
            turn.X -= (MathSP.RadianToDegree(MathF.Atan(rise)) + squats * (wash?.Strength ?? 0)) * share;
            turn.Z += MathSP.RadianToDegree(MathF.Atan2(sea.HeightAt(place + across) - sea.HeightAt(place - across), size.X)) * rollsWith * share;
            place.Y += lift * share;
        }
        (Transform.Position, Transform.EulerAngles) = (place, turn);
    }

    /// <summary>
    /// The mean height of the waves under the ship, and how steeply they rise ahead. Two waves under its ends alone would throw a
    /// long hull about.
    /// </summary>
    (float Lift, float Rise) AlongKeel(Sea sea, Vector3 place, Vector3 ahead)
    {
        const int stations = 7;
        var apart = size.Y * 0.8f / (stations - 1);
        var (sum, leans, spread) = (0f, 0f, 0f);
        for (var i = 0; i < stations; i++)
        {
            var off = (i - stations / 2) * apart;
            var height = sea.HeightAt(place + ahead * off);
            (sum, leans, spread) = (sum + height, leans + height * off, spread + off * off);
        }
        return (sum / stations, leans / spread);
    }

    /// <summary>The sea closes over a hull that goes down.</summary>
    public void Founder(float seconds) => waterline.Afloat = MathF.Max(0, 1 - seconds);

    /// <summary>From gone to whole: ships fade in at the end of sight.</summary>
    public void SetPresence(float share)
    {
        if (share == presence) return;
        if (share == 0 != (presence == 0)) foreach (var source in Object.AllBelow<BillowSource>()) source.Enabled = share > 0;
        waterline.Enabled = share > 0;
        presence = share;
        foreach (var model in models) model.Presence = share;
    }

    public void ShowEdge(float share) { foreach (var model in models) model.Edge = share; }

    /// <summary>Starts an effect on the ship anew.</summary>
    public void Restart(string child)
    {
        if (Transform.Find(child)?.Object is { } effect) effect.Restart();
    }
}
