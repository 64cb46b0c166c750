using Tessarn.Engine.Graphics;

namespace Tessarn.Engine.Desktop;

/// <summary>Draws one kind of thing, for any camera.</summary>
public interface IPainter : IDisposable
{
    /// <summary>Brings what it keeps on the graphics card up to date; once a frame, with no target bound.</summary>
    void Prepare();

    /// <summary>Draws what a camera sees over what is there. The target is bound, and needn't be so afterwards.</summary>
    void Paint(Camera camera, GpuPicture target);
}
