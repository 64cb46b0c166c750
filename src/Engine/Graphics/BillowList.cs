using System.Numerics;

namespace Tessarn.Engine.Graphics;

/// <summary>One picture in the air.</summary>
/// <param name="Across">From its middle to its right edge.</param>
/// <param name="Up">From its middle to its upper edge.</param>
/// <param name="Frame">From 0 to 63 in the book; parts of frames blend.</param>
/// <param name="Color">Smoke and water in linear light with their opacity; glows and streaks with their brightness.</param>
/// <param name="Heat">How much a cloud shines by itself. For a streak, how much it covers.</param>
/// <param name="Softness">The distance in units over which it fades into what it touches.</param>
public readonly record struct Billow(
    BillowBook Book, Vector3 Middle, Vector3 Across, Vector3 Up, float Frame, Vector4 Color, float Heat, float Softness, bool IsFlipped);

/// <summary>A light of the moment, mirrored by the sea: gun flashes and fires.</summary>
public readonly record struct Flash(Vector3 Place, float Reach, Vector3 Color);

/// <summary>The pictures of a frame, seen by one camera, with the ways to place them.</summary>
public sealed class BillowList
{
    public List<Billow> All { get; } = [];
    public List<Flash> Flashes { get; } = [];
    /// <summary>Rings of foam: middle, radius and age from 0 to 1.</summary>
    public List<(Vector2 Middle, float Radius, float Age)> Rings { get; } = [];
    public Vector3 Eye { get; private set; }
    public Vector3 Forward { get; private set; }
    public Vector3 Right { get; private set; }
    public Vector3 CameraUp { get; private set; }
    public Vector3 Wind { get; set; } = new(0.5f, 0, 0.25f);

    public void Begin(Camera camera)
    {
        All.Clear();
        Flashes.Clear();
        Rings.Clear();
        (Eye, Forward, Right, CameraUp) = (camera.Transform.Position, camera.Transform.Forward, camera.Transform.Right, camera.Transform.Up);
    }

    /// <summary>Faces the camera.</summary>
    public void Add(
        BillowBook book, float frame, Vector3 middle, float halfWidth, float halfHeight, float turn, Vector4 color,
        float heat = 0, float softness = 1, bool flip = false)
    {
        var (sin, cos) = MathF.SinCos(turn);
        var (across, up) = (Right * cos + CameraUp * sin, CameraUp * cos - Right * sin);
        All.Add(new(book, middle, across * halfWidth, up * halfHeight, frame, color, heat, softness, flip));
    }

    /// <summary>Stands upright on its foot.</summary>
    public void Stand(
        BillowBook book, float frame, Vector3 foot, float halfWidth, float height, float lean, Vector4 color,
        float softness = 0.5f, bool flip = false)
    {
        var up = Vector3.Normalize(Vector3.UnitY + Right * lean);
        var across = Vector3.Normalize(Vector3.Cross(up, Forward));
        All.Add(new(book, foot + up * height / 2, across * halfWidth, up * height / 2, frame, color, 0, softness, flip));
    }

    /// <summary>Lies along a way, turned to the camera. A cloud has no thin side: seen from its end it is round.</summary>
    public void Along(
        BillowBook book, float frame, Vector3 from, Vector3 way, float halfWidth, Vector4 color, float heat, float softness, bool flip = false)
    {
        var middle = from + way / 2;
        var across = Vector3.Cross(way, middle - Eye);
        if (across.LengthSquared() < 1e-6f) across = Right;
        across = Vector3.Normalize(across);
        var seen = Vector3.Normalize(Vector3.Cross(Vector3.Normalize(middle - Eye), across));
        var length = Vector3.Dot(way, seen);
        var halfLength = MathF.Max(MathF.Abs(length) / 2, halfWidth * 0.8f);
        All.Add(new(book, middle, across * halfWidth, seen * (length < 0 ? -halfLength : halfLength), frame, color, heat, softness, flip));
    }

    public void Glow(Vector3 middle, float radius, Vector3 color) =>
        All.Add(new(BillowBook.Glow, middle, Right * radius, CameraUp * radius, 0, new(color, 1), 0, 0.5f, false));

    /// <summary>A bright line that is thickest at its end.</summary>
    /// <param name="opacity">How much it covers, for smoke; fire only adds its light.</param>
    public void Streak(Vector3 from, Vector3 to, float halfWidth, Vector3 color, float opacity = 0)
    {
        var (way, middle) = (to - from, (from + to) / 2);
        var across = Vector3.Cross(way, middle - Eye);
        if (across.LengthSquared() < 1e-8f) return;
        All.Add(new(BillowBook.Streak, middle, way / 2, Vector3.Normalize(across) * halfWidth, 0, new(color, 1), Heat: opacity, 0.2f, false));
    }
}
