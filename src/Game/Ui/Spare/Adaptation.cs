using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui.Spare;

/// <summary>Stretches a background drawn for one shape of screen until it covers another.</summary>
public sealed class UIBackgroundAdjustor : Component
{
    public float standard_width = 576, standard_height = 1024;

    protected override void Wake()
    {
        var drawn = standard_width / standard_height;
        var screen = Stage.Display.Aspect;
        Transform.LocalScale = drawn < screen ? new(screen / drawn, 1, 1) : new(1, drawn / screen, 1);
    }
}

/// <summary>Widens a flat camera on screens narrower than the layout.</summary>
public sealed class UICameraAdjustor : Component
{
    public float standard_width = 576, standard_height = 1024;
    public float device_width, device_height;

    protected override void Wake()
    {
        (device_width, device_height) = (Stage.Display.Width, Stage.Display.Height);
        var screen = device_width / device_height;
        var drawn = standard_width / standard_height;
        if (screen < drawn && Object.Get<Camera>() is { } camera) camera.HalfHeight = drawn / screen;
    }
}

/// <summary>Widens a flat camera on screens wider than the interface's canvas, where its root asks for the full screen.</summary>
public sealed class FullScreenAdapat : Component
{
    public Camera? camera;
    public bool adaptFullScreen;

    protected override void Start()
    {
        if (camera is not { Orthographic: true } || Object.GetAbove<UiRoot>() == null) return;
        var drawn = Display.Design.X / Display.Design.Y;
        if (!adaptFullScreen) camera.HalfHeight = 1;
        else if (Stage.Display.Aspect > drawn) camera.HalfHeight = Stage.Display.Aspect / drawn;
    }
}

/// <summary>Looks at a fixed point from a distance and a height of its own.</summary>
public sealed class CameraLookAt : Component
{
    public Vector3 lookAtPos;
    public float lookDis = 30, lookHeight = 10, lookView = 30, lookYaw;

    protected override void Step()
    {
        var (sin, cos) = MathF.SinCos(lookYaw * MathF.PI / 180);
        Transform.EulerAngles = new(lookView, lookYaw, 0);
        Transform.Position = new(lookAtPos.X - lookDis * sin, lookHeight, lookAtPos.Z - lookDis * cos);
    }
}

/// <summary>Drifts to a point on its target's axis and keeps looking at the target.</summary>
public sealed class CameraUI : Component
{
    public SceneObject? target;
    public float ZoomSpeed = -40;
    public Vector3 vli;

    protected override void Step()
    {
        if (!target.IsAlive()) return;
        var goal = Vector3.Transform(new Vector3(0, 0, ZoomSpeed), target.Transform.Rotation);
        Transform.Position = MathSP.SmoothDamp(Transform.Position, goal, ref vli, 0.3f, Clock.Delta);
        Transform.Forward = target.Transform.Position - Transform.Position;
    }
}

// Names that templates may carry; they do nothing.
public sealed class ClanUI : Component;
public sealed class DockUI : Component;
public sealed class ShopUI : Component;
public sealed class VideoUI : Component;
