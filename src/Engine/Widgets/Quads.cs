using System.Numerics;
using System.Runtime.InteropServices;

namespace Tessarn.Engine.Widgets;

/// <summary>A corner of an interface picture, ready for the graphics card.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct UiVertex
{
    /// <summary>Marks in <see cref="Page"/>: the grey look, corners that stand on whole pixels, and those that never do.</summary>
    public const uint Crisp = 0xff0000, Grey = 0x1000000, Free = 0x2000000, PageMask = 0xffff;
    /// <summary>In place of a texture page: what lies behind the panel, blurred.</summary>
    public const int Behind = 0xffff;

    public Vector3 Position;
    public Vector2 Uv;
    public uint Color;
    /// <summary>The texture page in the low half, marks in the high half.</summary>
    public uint Page;
}

/// <summary>The corners that one widget draws, four to a picture: lower left, lower right, upper right, upper left.</summary>
public sealed class Quads
{
    UiVertex[] vertices = [];

    public int Count { get; private set; }
    public ReadOnlySpan<UiVertex> Vertices => vertices.AsSpan(0, Count);
    public bool Grey;
    /// <summary>For slanting edges: their corners are not moved to whole pixels.</summary>
    public bool Free;
    /// <summary>How many times its own size the widget shows at: letters are drawn for it.</summary>
    public float Zoom { get; private set; } = 1;

    internal void Begin(float zoom) { Count = 0; Grey = Free = false; Zoom = zoom; }

    public void Add(Vector2 min, Vector2 max, Vector4 uv, int page, Color bottom, Color top)
    {
        var (low, high) = (Pack(bottom), Pack(top));
        Add(new(min, 0), new(max.X, min.Y, 0), new(max, 0), new(min.X, max.Y, 0),
            new(uv.X, uv.W), new(uv.Z, uv.W), new(uv.Z, uv.Y), new(uv.X, uv.Y), page, low, low, high, high);
    }

    public void Add(
        Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector2 uvA, Vector2 uvB, Vector2 uvC, Vector2 uvD, int page,
        uint colorA, uint colorB, uint colorC, uint colorD)
    {
        if (Count + 4 > vertices.Length) Array.Resize(ref vertices, Math.Max(8, vertices.Length * 2));
        var mark = (uint)page | (Grey ? UiVertex.Grey : 0) | (Free ? UiVertex.Free : 0);
        vertices[Count++] = new() { Position = a, Uv = uvA, Color = colorA, Page = mark };
        vertices[Count++] = new() { Position = b, Uv = uvB, Color = colorB, Page = mark };
        vertices[Count++] = new() { Position = c, Uv = uvC, Color = colorC, Page = mark };
        vertices[Count++] = new() { Position = d, Uv = uvD, Color = colorD, Page = mark };
    }

    public static uint Pack(Color color)
    {
        return Part(color.R) | Part(color.G) << 8 | Part(color.B) << 16 | Part(color.A) << 24;
        static uint Part(float part) => (uint)(Math.Clamp(part, 0, 1) * 255 + 0.5f);
    }
}
