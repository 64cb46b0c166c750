using System.Numerics;

namespace Tessarn.Engine.Graphics;

/// <summary>The picture that the game is drawn into, in pixels. The origin of all screen points is its lower left corner.</summary>
public sealed class Display
{
    /// <summary>The interface is laid out for this canvas; a window of another shape only adds to its longer side.</summary>
    public static readonly Vector2 Design = new(1920, 1080);

    public int Width { get; private set; } = 1920;
    public int Height { get; private set; } = 1080;
    /// <summary>Counts changes of the size.</summary>
    public int Version { get; private set; } = 1;

    public float Aspect => (float)Width / Height;
    /// <summary>Interface units from edge to edge.</summary>
    public Vector2 Canvas => Aspect >= Design.X / Design.Y ? new(Design.Y * Aspect, Design.Y) : new(Design.X, Design.X / Aspect);
    public float PixelsPerUnit => Height / Canvas.Y;

    public void Resize(int width, int height)
    {
        // A minimised window has no size; what is laid out stays as it is.
        if (width <= 0 || height <= 0 || width == Width && height == Height) return;
        (Width, Height) = (width, height);
        Version++;
    }
}
