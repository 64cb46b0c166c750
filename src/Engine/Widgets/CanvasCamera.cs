namespace Tessarn.Engine.Widgets;

/// <summary>Fits the interface camera beside it to the canvas.</summary>
public sealed class CanvasCamera : CanvasFollower
{
    /// <summary>How far it stands before the canvas, so that rays from it meet the widgets.</summary>
    const float Distance = 2;

    protected internal override void Wake()
    {
        Transform.Position = Transform.Position with { Z = -Distance };
        base.Wake();
    }

    protected override void Fit()
    {
        if (Object.Get<Camera>() is not { } camera) return;
        camera.Orthographic = true;
        camera.HalfHeight = Stage.Display.Canvas.Y / Display.Design.Y;
        // The canvas stands in the middle of what the camera sees.
        (camera.Near, camera.Far) = (-10, 10);
    }
}
