using Tessarn.Engine.Graphics;

namespace Tessarn.Engine.Desktop.Scene;

/// <summary>What a picture of one size is drawn in.</summary>
sealed class Frame : IDisposable
{
    public Frame(int width, int height, SceneDetail detail, bool isEnlarged)
    {
        (Width, Height) = (width, height);
        World = new(width, height, hasDepth: true);
        var isFull = detail == SceneDetail.Full;
        // At half the size, smoke would rub out the rigging before it.
        Air = isFull ? new(width, height) : new(width / 2, height / 2);
        var (x, y, layers) = isFull ? (width / 2, height / 2, 6) : (width / 4, height / 4, 5);
        // The smallest picture has one layer too; each further one is half as large.
        var glow = new List<DrawTarget> { new(x, y) };
        while (glow.Count < layers && y / 2 > 4)
        {
            (x, y) = (x / 2, y / 2);
            glow.Add(new(x, y));
        }
        Glow = [.. glow];
        // A small picture is cheap to smooth, and needs it most.
        if (detail > SceneDetail.Low || isEnlarged) Film = new(width, height, isBright: false);
        if (isEnlarged) Smooth = new(width, height, isBright: false);
        if (detail == SceneDetail.Low) return;
        Mirror = isFull ? new(width / 2, height / 2, hasDepth: true, hasMips: true) : new(width / 3, height / 3, hasDepth: true, hasMips: true);
    }

    public int Width { get; }
    public int Height { get; }
    public DrawTarget World { get; }
    /// <summary>Fire, smoke and water in the air.</summary>
    public DrawTarget Air { get; }
    public DrawTarget[] Glow { get; }
    /// <summary>The developed picture, before its edges are smoothed; none where that costs too much.</summary>
    public DrawTarget? Film { get; }
    /// <summary>The picture with smooth edges, where it is smaller than the window.</summary>
    public DrawTarget? Smooth { get; }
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
