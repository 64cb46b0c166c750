using System.Numerics;
using Tessarn.Engine.Graphics;

namespace Tessarn.Workbench.Bake.Ships;

/// <summary>Weapons that turn, each with its origin on the roller path and its muzzles towards +z.</summary>
static class Guns
{
    static Outline Of(float width, float length, params ReadOnlySpan<Vector2> starboard)
    {
        var points = new List<Vector2>();
        foreach (var point in starboard) points.Add(point * new Vector2(width, length));
        for (var i = starboard.Length - 1; i >= 0; i--) points.Add(starboard[i] * new Vector2(-width, length));
        return new([.. points]);
    }

    static Vector3 Raised(float degrees)
    {
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(degrees));
        return new(0, sin, cos);
    }

    /// <summary>A heavy turret: eight-sided, narrower and sloped in front, with its side's stripe on the roof.</summary>
    /// <param name="spread">Between two barrels.</param>
    public static Solid Turret(bool isSimple, int barrels, Vector3 size, float spread, float barrel, float caliber, float raised)
    {
        var solid = new Solid(isSimple);
        var (w, h, l) = (size.X, size.Y, size.Z);
        var foot = Of(w, l, new(0.27f, -0.56f), new(0.46f, -0.42f), new(0.5f, -0.06f), new(0.385f, 0.42f));
        var middle = foot.Select(p => new(p.X * 0.985f, p.Y > 0.3f * l ? p.Y - 0.05f * l : p.Y * 0.995f));
        var roof = Of(w, l, new(0.25f, -0.53f), new(0.425f, -0.40f), new(0.45f, -0.06f), new(0.33f, 0.24f));
        solid.Paint(Paints.Grey * 0.96f).Wall(foot, 0.25f, middle, 0.45f * h, false);
        solid.Wall(middle, 0.45f * h, roof, h, false);
        solid.Paint(Paints.Grey * 1.04f).Cap(roof, h);
        solid.Paint(Paints.Dark).Cap(foot, 0.25f, false);
        solid.Wall(Outline.Ring(0.42f * w, 18), -0.4f, Outline.Ring(0.42f * w, 18), 0.3f);

        solid.Paint(Paints.Gun, Surface.Fitting);
        solid.Box(new(-0.30f * w, h, -0.36f * l), new(-0.18f * w, h + 0.35f, -0.24f * l));
        solid.Box(new(0.18f * w, h, -0.36f * l), new(0.30f * w, h + 0.35f, -0.24f * l));
        solid.Box(new(-0.05f * w, h, 0.02f * l), new(0.05f * w, h + 0.5f, 0.12f * l));
        solid.Paint(Paints.White, Surface.SideColor).Box(new(-0.43f * w, h - 0.02f, -0.17f * l), new(0.43f * w, h + 0.06f, -0.05f * l));
        // The range finder looks out on both sides.
        solid.Paint(Paints.Grey).Tube(new(-0.62f * w, 0.66f * h, -0.3f * l), new(0.62f * w, 0.66f * h, -0.3f * l), 0.1f * h, 0.1f * h, 8, true, true);
        foreach (var side in Solid.Sides) solid.Block(new(side * 0.61f * w, 0.52f * h, -0.3f * l), new(0.1f * w, 0.3f * h, 0.12f * l));

        var way = Raised(raised);
        for (var i = 0; i < barrels; i++)
        {
            var root = new Vector3((i - (barrels - 1) / 2f) * spread, 0.48f * h, 0.3f * l);
            solid.Paint(Paints.Canvas * 0.75f, Surface.Fitting).Tube(root, root + way * (0.13f * l), caliber * 2.1f, caliber * 1.45f);
            solid.Paint(Paints.Gun, Surface.Fitting).Tube(root, root + way * (barrel * 0.42f), caliber * 1.28f, caliber * 1.16f, 10);
            solid.Tube(root + way * (barrel * 0.42f), root + way * (barrel * 0.97f), caliber * 1.02f, caliber * 0.72f, 10, false);
            solid.Tube(root + way * (barrel * 0.965f), root + way * barrel, caliber * 0.92f, caliber * 0.92f, 10, false);
            solid.Paint(Paints.Black, Surface.Fitting).Tube(root + way * (barrel - 0.02f), root + way * (barrel + 0.01f), caliber * 0.9f, caliber * 0.62f, 10);
        }
        return solid;
    }

    /// <summary>A light gun house.</summary>
    public static Solid Twin(bool isSimple, int barrels, Vector3 size, float spread, float barrel, float caliber, float raised)
    {
        var solid = new Solid(isSimple);
        var (w, h, l) = (size.X, size.Y, size.Z);
        var foot = Outline.House(w / 2, -0.5f * l, 0.42f * l, 0.12f * w, 0.28f * w, 2);
        var roof = Outline.House(w * 0.45f, -0.47f * l, 0.26f * l, 0.10f * w, 0.26f * w, 2);
        solid.Paint(Paints.Grey).Wall(foot, 0.2f, foot, 0.42f * h);
        solid.Wall(foot, 0.42f * h, roof, h);
        solid.Paint(Paints.Grey * 1.05f).Cap(roof, h);
        solid.Paint(Paints.Dark).Wall(Outline.Ring(0.4f * w, 12), -0.3f, Outline.Ring(0.4f * w, 12), 0.25f);
        solid.Paint(Paints.White, Surface.SideColor).Box(new(-0.4f * w, h - 0.02f, -0.16f * l), new(0.4f * w, h + 0.05f, -0.02f * l));
        solid.Paint(Paints.Gun, Surface.Fitting).Box(new(-0.12f * w, h, -0.40f * l), new(0.12f * w, h + 0.4f, -0.22f * l));
        var way = Raised(raised);
        for (var i = 0; i < barrels; i++)
        {
            var root = new Vector3((i - (barrels - 1) / 2f) * spread, 0.52f * h, 0.26f * l);
            solid.Paint(Paints.Canvas * 0.7f, Surface.Fitting).Tube(root, root + way * (0.2f * l), caliber * 2, caliber * 1.3f, 6);
            solid.Paint(Paints.Gun, Surface.Fitting).Tube(root, root + way * barrel, caliber * 1.1f, caliber * 0.75f);
            solid.Tube(root + way * (barrel - 0.35f), root + way * barrel, caliber * 0.95f, caliber * 0.95f);
        }
        return solid;
    }

    public static Solid Torpedoes(bool isSimple, int tubes)
    {
        const float gauge = 0.72f, high = 1.15f;
        var solid = new Solid(isSimple);
        solid.Paint(Paints.Dark).Tube(Vector3.Zero, new(0, 0.8f, 0), 1.3f, 1.3f, 12);
        for (var i = 0; i < tubes; i++)
        {
            var x = (i - (tubes - 1) / 2f) * gauge;
            solid.Paint(Paints.Grey).Tube(new(x, high, -3.8f), new(x, high, 4), 0.31f, 0.31f, 8, true, true);
            solid.Paint(Paints.Gun, Surface.Fitting).Tube(new(x, high, 1.2f), new(x, high, 1.5f), 0.36f, 0.36f);
        }
        solid.Paint(Paints.Grey).Box(new(-1.2f, 1.3f, -1.6f), new(1.2f, 2.6f, 0.2f), new(0.2f, 0.1f, 0.5f));
        solid.Paint(Paints.White, Surface.SideColor).Box(new(-0.9f, 2.58f, -1.3f), new(0.9f, 2.64f, -0.7f));
        return solid;
    }

    public static Solid DeckGun(bool isSimple)
    {
        var solid = new Solid(isSimple);
        solid.Paint(Paints.Gun, Surface.Fitting).Tube(Vector3.Zero, new(0, 1.1f, 0), 1, 0.7f, 10);
        solid.Block(new(0, 1, -0.3f), new(0.9f, 0.8f, 2.2f));
        var root = new Vector3(0, 1.5f, 0.4f);
        solid.Tube(root, root + new Vector3(0, 0.67f, 5.55f), 0.24f, 0.15f);
        solid.Paint(Paints.Grey, Surface.Fitting);
        foreach (var side in Solid.Sides) solid.Block(new(side * 0.9f, 0.8f, -0.15f), new(0.1f, 1.2f, 1.5f));
        solid.Paint(Paints.White, Surface.SideColor).Box(new(-0.4f, 1.8f, -1.2f), new(0.4f, 1.86f, -0.4f));
        return solid;
    }

    /// <summary>Four light barrels, in a round tub.</summary>
    public static Solid Quadruple(bool isSimple)
    {
        var solid = new Solid(isSimple);
        var (outer, inner) = (Outline.Ring(2.5f, 12), Outline.Ring(2.32f, 12));
        solid.Paint(Paints.Grey * 1.02f).Wall(outer, -0.3f, outer, 1.15f);
        solid.Wall(inner, 0, inner, 1.15f, true, true);
        solid.Rim(outer, inner, 1.15f);
        solid.Paint(Paints.Deck, Surface.SteelDeck).Cap(inner, 0.02f);
        solid.Paint(Paints.Gun, Surface.Fitting).Block(Vector3.Zero, new(1.1f, 0.8f, 1.1f));
        solid.Block(new(0, 0.7f, -0.1f), new(1.9f, 0.75f, 1.1f));
        foreach (var side in Solid.Sides) solid.Block(new(side, 0.6f, 0.45f), new(0.7f, 1.2f, 0.12f));
        foreach (var x in (ReadOnlySpan<float>)[-0.62f, -0.3f, 0.3f, 0.62f]) solid.Tube(new(x, 1.15f, 0.2f), new(x, 2.25f, 2.3f), 0.1f, 0.075f, 4);
        return solid;
    }

    /// <summary>One man's gun with its shield.</summary>
    public static Solid? Single(bool isSimple)
    {
        if (isSimple) return null;
        var solid = new Solid(false);
        solid.Paint(Paints.Gun, Surface.Fitting).Tube(Vector3.Zero, new(0, 1.1f, 0), 0.22f, 0.16f, 5);
        solid.Block(new(0, 0.75f, 0.15f), new(1.15f, 0.85f, 0.1f));
        solid.Tube(new(0, 1.25f, -0.3f), new(0, 1.75f, 1.5f), 0.08f, 0.06f, 4);
        return solid;
    }
}
