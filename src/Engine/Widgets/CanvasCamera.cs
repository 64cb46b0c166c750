namespace Tessarn.Engine.Widgets;

/// <summary>Fits the interface camera beside it to the canvas, whatever the window's shape.</summary>
public sealed class CanvasCamera : Component
{
    int fittedTo;

    /// <summary>How far it stands before the canvas, so that rays from it meet the widgets.</summary>
    const float Distance = 2;

    protected internal override void Wake()
    {
        Transform.Position = Transform.Position with { Z = -Distance };
        Fit();
    }

    protected internal override void Step() { if (fittedTo != Stage.Display.Version) Fit(); }

    void Fit()
    {
        fittedTo = Stage.Display.Version;
        if (Object.Get<Camera>() is not { } camera) return;
        camera.Orthographic = true;
        camera.HalfHeight = Stage.Display.Canvas.Y / Display.Design.Y;
        // The canvas stands in the middle of what the camera sees.
        (camera.Near, camera.Far) = (-10, 10);
    }
}
