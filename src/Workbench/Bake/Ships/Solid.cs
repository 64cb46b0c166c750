using System.Numerics;
using Tessarn.Engine.Graphics;

namespace Tessarn.Workbench.Bake.Ships;

/// <summary>
/// Triangles under construction, in metres: x to starboard, y up, z to the bow. For corners a, b, c the product
/// (b − a) × (c − a) points outwards.
/// </summary>
sealed class Solid(bool isSimple)
{
    /// <param name="IsFine">A wire or a letter: too thin to be worth finer triangles for its shade.</param>
    public record struct Corner(Vector3 Place, Vector3 Normal, Vector2 Grain, Vector3 Color, Surface Surface, bool IsFine, float Openness);

    /// <summary>Port and starboard, as signs of x.</summary>
    public static ReadOnlySpan<int> Sides => [-1, 1];

    Vector3 color;
    Surface surface;
    bool isFine;

    /// <summary>Three for each triangle.</summary>
    public List<Corner> Corners { get; set; } = [];
    /// <summary>Made to be seen from afar: small things are left out.</summary>
    public bool IsSimple => isSimple;

    public Solid Paint(Vector3 color, Surface surface = Surface.Paint, bool isFine = false)
    {
        (this.color, this.surface, this.isFine) = (color, surface, isFine);
        return this;
    }

    /// <summary>Adds a finished part at a place, turned clockwise seen from above.</summary>
    public void Put(Solid? part, Vector3 at, float degrees = 0)
    {
        if (part == null) return;
        var turn = Matrix4x4.CreateRotationY(float.DegreesToRadians(degrees));
        foreach (var corner in part.Corners)
            Corners.Add(corner with { Place = Vector3.Transform(corner.Place, turn) + at, Normal = Vector3.TransformNormal(corner.Normal, turn) });
    }

    public void Triangle(Vector3 a, Vector3 b, Vector3 c)
    {
        var normal = Vector3.Cross(b - a, c - a);
        if (normal.LengthSquared() < 1e-12f) return;
        normal = Vector3.Normalize(normal);
        Smooth(a, b, c, normal, normal, normal);
    }

    public void Smooth(Vector3 a, Vector3 b, Vector3 c, Vector3 normalA, Vector3 normalB, Vector3 normalC)
    {
        var along = normalA + normalB + normalC;
        Smooth(a, b, c, normalA, normalB, normalC, GrainAt(a, along), GrainAt(b, along), GrainAt(c, along));
    }

    public void Smooth(Vector3 a, Vector3 b, Vector3 c, Vector3 normalA, Vector3 normalB, Vector3 normalC, Vector2 grainA, Vector2 grainB, Vector2 grainC)
    {
        Corners.Add(new(a, Vector3.Normalize(normalA), grainA, color, surface, isFine, 1));
        Corners.Add(new(b, Vector3.Normalize(normalB), grainB, color, surface, isFine, 1));
        Corners.Add(new(c, Vector3.Normalize(normalC), grainC, color, surface, isFine, 1));
    }

    /// <summary>Plates and planks run along the side that a surface turns to.</summary>
    static Vector2 GrainAt(Vector3 place, Vector3 normal)
    {
        var size = Vector3.Abs(normal);
        return size.Y > size.X && size.Y > size.Z ? new(place.X, place.Z) : size.X > size.Z ? new(place.Z, place.Y) : new(place.X, place.Y);
    }

    public void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d)
    {
        Triangle(a, b, c);
        Triangle(a, c, d);
    }

    /// <summary>Seen from both sides.</summary>
    public void Sheet(Vector3 a, Vector3 b, Vector3 c, Vector3 d)
    {
        Quad(a, b, c, d);
        Quad(a, d, c, b);
    }

    /// <param name="narrower">How much the top is drawn in: at the sides, astern and ahead.</param>
    public void Box(Vector3 low, Vector3 high, Vector3 narrower = default)
    {
        var (x0, x1, z0, z1) = (low.X + narrower.X, high.X - narrower.X, low.Z + narrower.Y, high.Z - narrower.Z);
        Vector3 a = low, b = new(high.X, low.Y, low.Z), c = new(high.X, low.Y, high.Z), d = new(low.X, low.Y, high.Z);
        Vector3 e = new(x0, high.Y, z0), f = new(x1, high.Y, z0), g = new(x1, high.Y, z1), h = new(x0, high.Y, z1);
        Quad(e, h, g, f);
        Quad(a, b, c, d);
        Quad(a, e, f, b);
        Quad(b, f, g, c);
        Quad(c, g, h, d);
        Quad(d, h, e, a);
    }

    /// <param name="foot">The middle of its lower side.</param>
    public void Block(Vector3 foot, Vector3 size, Vector3 narrower = default) =>
        Box(foot - new Vector3(size.X / 2, 0, size.Z / 2), foot + new Vector3(size.X / 2, size.Y, size.Z / 2), narrower);

    /// <summary>A wall between two outlines of as many points, smooth where its corner is shallow.</summary>
    /// <param name="isInner">The wall is seen from inside.</param>
    /// <param name="hasPanes">The grain runs along the wall in metres and from 0 to 1 up it.</param>
    public void Wall(Outline low, float from, Outline high, float to, bool isSmooth = true, bool isInner = false, bool hasPanes = false)
    {
        var count = low.Points.Length;
        Vector3 Low(int i) => new(low.Points[i % count].X, from, low.Points[i % count].Y);
        Vector3 High(int i) => new(high.Points[i % count].X, to, high.Points[i % count].Y);
        var normals = new Vector3[count];
        for (var i = 0; i < count; i++)
        {
            var across = Vector3.Cross(High(i + 1) - Low(i), Low(i + 1) - High(i));
            normals[i] = across.LengthSquared() < 1e-12f ? Vector3.UnitY : Vector3.Normalize(across);
        }
        var run = 0f;
        for (var i = 0; i < count; i++)
        {
            var (a, b, c, d) = (Low(i), Low(i + 1), High(i + 1), High(i));
            var length = Vector3.Distance(a, b);
            if (length < 1e-4f) continue;
            var (first, second) = (Blend(normals[i], normals[(i + count - 1) % count]), Blend(normals[i], normals[(i + 1) % count]));
            var (ga, gb, gc, gd) = hasPanes ? (new Vector2(run, 0), new Vector2(run + length, 0), new Vector2(run + length, 1), new Vector2(run, 1))
                : (GrainAt(a, normals[i]), GrainAt(b, normals[i]), GrainAt(c, normals[i]), GrainAt(d, normals[i]));
            run += length;
            if (isInner)
            {
                Smooth(a, b, c, -first, -second, -second, ga, gb, gc);
                Smooth(a, c, d, -first, -second, -first, ga, gc, gd);
                continue;
            }
            Smooth(a, c, b, first, second, second, ga, gc, gb);
            Smooth(a, d, c, first, first, second, ga, gd, gc);
        }

        Vector3 Blend(Vector3 own, Vector3 next) => isSmooth && Vector3.Dot(own, next) > 0.7f ? own + next : own;
    }

    /// <summary>Closes an outline that is nearly convex.</summary>
    public void Cap(Outline outline, float height, bool facesUp = true)
    {
        var middle = outline.Middle;
        for (var i = 0; i < outline.Points.Length; i++)
        {
            var (a, b) = (outline.Points[i], outline.Points[(i + 1) % outline.Points.Length]);
            Vector3 first = new(a.X, height, a.Y), second = new(b.X, height, b.Y), hub = new(middle.X, height, middle.Y);
            if (facesUp) Triangle(hub, second, first);
            else Triangle(hub, first, second);
        }
    }

    /// <summary>The top of a wall that has a thickness.</summary>
    public void Rim(Outline outer, Outline inner, float height)
    {
        for (var i = 0; i < outer.Points.Length; i++)
        {
            var next = (i + 1) % outer.Points.Length;
            Vector3 At(Vector2 point) => new(point.X, height, point.Y);
            Quad(At(outer.Points[i]), At(inner.Points[i]), At(inner.Points[next]), At(outer.Points[next]));
        }
    }

    public void Prism(Outline outline, float from, float to, bool hasFloor = false)
    {
        Wall(outline, from, outline, to);
        Cap(outline, to);
        if (hasFloor) Cap(outline, from, facesUp: false);
    }

    /// <summary>A round bar that may grow thinner. From afar it has fewer sides, or is left out.</summary>
    public void Tube(Vector3 from, Vector3 to, float radius, float endRadius, int sides = 8, bool isClosed = true, bool hasFoot = false)
    {
        var thickest = MathF.Max(radius, endRadius);
        if (isSimple)
        {
            if (thickest < 0.075f) return;
            sides = sides > 10 ? 8 : sides > 4 ? 5 : 3;
            hasFoot &= thickest >= 0.7f;
            isClosed &= thickest >= 0.7f || radius >= 0.4f;
        }
        else if (thickest < 0.3f) sides = Math.Min(sides, 6);
        var way = Vector3.Normalize(to - from);
        var side = Vector3.Normalize(Vector3.Cross(way, MathF.Abs(way.Y) > 0.9f ? Vector3.UnitX : Vector3.UnitY));
        var up = Vector3.Cross(side, way);
        for (var i = 0; i < sides; i++)
        {
            Vector3 Out(int k) { var (sin, cos) = MathF.SinCos(MathF.Tau * k / sides); return side * cos + up * sin; }
            var (one, two) = (Out(i), Out(i + 1));
            Vector3 a = from + one * radius, b = from + two * radius, c = to + two * endRadius, d = to + one * endRadius;
            Smooth(a, c, b, one, two, two);
            Smooth(a, d, c, one, one, two);
            if (isClosed && endRadius > 0.001f) Triangle(to, c, d);
            if (hasFoot) Triangle(from, a, b);
        }
    }

    public void Bar(Vector3 from, Vector3 to, float radius) => Tube(from, to, radius, radius, sides: 4, isClosed: false);
}
