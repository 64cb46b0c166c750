using Tessarn.Engine.Graphics;

namespace Tessarn.Engine.Desktop.Scene;

/// <summary>All that a picture of one size is drawn in.</summary>
sealed class SceneBuffers : IDisposable
{
    /// <param name="isEnlarged">The window is larger.</param>
    public SceneBuffers(int width, int height, SceneBudget budget, bool isEnlarged)
    {
        (Width, Height) = (width, height);
        World = new(width, height, hasDepth: true);
        Air = new(width / budget.AirPart, height / budget.AirPart);
        var (x, y) = (width / budget.GlowPart, height / budget.GlowPart);
        // The smallest picture has one layer too; each further one is half as large.
        var glow = new List<DrawTarget> { new(x, y) };
        while (glow.Count < budget.GlowLayers && y / 2 > 4)
        {
            (x, y) = (x / 2, y / 2);
            glow.Add(new(x, y));
        }
        Glow = [.. glow];
        // A small picture is cheap to smooth, and needs it most.
        if (budget.HasSmoothEdges || isEnlarged) Film = new(width, height, isBright: false);
        if (isEnlarged) Smooth = new(width, height, isBright: false);
        if (budget.MirrorPart > 0) Mirror = new(width / budget.MirrorPart, height / budget.MirrorPart, hasDepth: true, hasMips: true);
    }

    public int Width { get; }
    public int Height { get; }
    public DrawTarget World { get; }
    /// <summary>Fire, smoke and water in the air.</summary>
    public DrawTarget Air { get; }
    /// <summary>What shines into its surroundings, each half as large as the one before.</summary>
    public DrawTarget[] Glow { get; }
    /// <summary>The developed picture, before its edges are smoothed; none where that costs too much.</summary>
    public DrawTarget? Film { get; }
    /// <summary>The picture with smooth edges, where it is smaller than the window.</summary>
    public DrawTarget? Smooth { get; }
    /// <summary>What the water mirrors.</summary>
    public DrawTarget? Mirror { get; }

    public void Dispose()
    {
        World.Dispose();
        Air.Dispose();
        Film?.Dispose();
        Smooth?.Dispose();
        Mirror?.Dispose();
        foreach (var target in Glow) target.Dispose();
    }
}
