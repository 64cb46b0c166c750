namespace Tessarn.Engine.Graphics;

/// <summary>A picture that a camera draws into and that materials and widgets can show.</summary>
public sealed class RenderTarget(int width, int height)
{
    public int Width => width;
    public int Height => height;
    /// <summary>Set when nobody needs the picture any more: the drawing side frees it.</summary>
    public bool IsReleased { get; private set; }
    public void Release() => IsReleased = true;
}
