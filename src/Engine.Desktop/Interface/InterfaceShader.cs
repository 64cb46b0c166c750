using System.Numerics;
using Raylib_cs;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Widgets;

namespace Tessarn.Engine.Desktop.Interface;

/// <summary>
/// Draws textured corners with their colour. Marked ones stand on whole pixels. What is grey or fades at an edge has a
/// program of its own: nearly everything is neither, and is spared the work.
/// </summary>
sealed unsafe class InterfaceShader(Content content) : IDisposable
{
    readonly GpuProgram plain = new(content, "interface", "interface");
    readonly GpuProgram special = new(content, "interface", "interface", "SPECIAL");
    readonly GpuProgram behind = new(content, "interface", "interface", "BEHIND");
    GpuProgram? current;

    public void Begin(in Matrix4x4 worldToClip, Vector2 size)
    {
        plain.Use().Set("toClip", worldToClip).Set("pixels", size);
        behind.Use().Set("toClip", worldToClip).Set("pixels", size);
        special.Use().Set("toClip", worldToClip).Set("pixels", size);
        current = special;
        Rlgl.ActiveTextureSlot(0);
    }

    /// <summary>How what follows is shown.</summary>
    /// <param name="isGrey">Without colours, for what can't be used now.</param>
    /// <param name="edges">Where it fades: left, bottom, right and top pixel.</param>
    /// <param name="over">Over how many pixels; none for no fading.</param>
    public void Show(bool isGrey, Vector4 edges, Vector2 over)
    {
        var wanted = isGrey || over != default ? special : plain;
        if (current != wanted) (current = wanted).Use();
        if (wanted == plain) return;
        if (over == default) edges = new(-1e6f, -1e6f, 1e6f, 1e6f);
        special.Set("grey", isGrey ? 1 : 0).Set("box", edges).Set("fade", Vector2.Max(over, new(0.01f)));
    }

    /// <summary>What follows lays its colour over the blurred picture of what lies behind.</summary>
    public void ShowBehind() { if (current != behind) (current = behind).Use(); }

    /// <summary>Tells the bound arrays how corners are laid out.</summary>
    public static void Describe(int start)
    {
        // Position, texture point, colour and marks, as UiVertex holds them.
        var stride = sizeof(UiVertex);
        Rlgl.SetVertexAttribute(0, 3, Rlgl.FLOAT, false, stride, start);
        Rlgl.SetVertexAttribute(1, 2, Rlgl.FLOAT, false, stride, start + 12);
        Rlgl.SetVertexAttribute(2, 4, Rlgl.UNSIGNED_BYTE, true, stride, start + 20);
        Rlgl.SetVertexAttribute(3, 4, Rlgl.UNSIGNED_BYTE, true, stride, start + 24);
        for (uint i = 0; i < 4; i++) Rlgl.EnableVertexAttribute(i);
    }

    public void Dispose()
    {
        plain.Dispose();
        special.Dispose();
        behind.Dispose();
    }
}
