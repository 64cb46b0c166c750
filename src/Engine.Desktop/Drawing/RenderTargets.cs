using Tessarn.Engine.Graphics;

namespace Tessarn.Engine.Desktop.Drawing;

/// <summary>What the graphics card holds of the pictures that cameras draw for materials and widgets.</summary>
public sealed class RenderTargets : IDisposable
{
    readonly Dictionary<RenderTarget, GpuPicture> pictures = [];

    public GpuPicture this[RenderTarget target] =>
        pictures.TryGetValue(target, out var known) ? known : pictures[target] = new(target.Width, target.Height);

    /// <summary>Frees those that nobody needs any more.</summary>
    public void Clean()
    {
        foreach (var (target, picture) in pictures)
        {
            if (!target.IsReleased) continue;
            picture.Dispose();
            pictures.Remove(target);
        }
    }

    public void Dispose() { foreach (var picture in pictures.Values) picture.Dispose(); }
}
