using Tessarn.Engine.Graphics;

namespace Tessarn.Engine.Desktop;

/// <summary>The canvases behind the pictures that cameras draw for materials and widgets.</summary>
public sealed class RenderTargets : IDisposable
{
    readonly Dictionary<RenderTarget, Canvas> canvases = [];

    public Canvas this[RenderTarget target] => canvases.TryGetValue(target, out var known) ? known : canvases[target] = new(target.Width, target.Height);

    /// <summary>Frees those that nobody needs any more.</summary>
    public void Clean()
    {
        foreach (var (target, canvas) in canvases)
        {
            if (!target.IsReleased) continue;
            canvas.Dispose();
            canvases.Remove(target);
        }
    }

    public void Dispose() { foreach (var canvas in canvases.Values) canvas.Dispose(); }
}
