namespace Tessarn.Game.Ui;

/// <summary>The camera that goes round the showcased ship.</summary>
public class CameraRotateAround : Component
{
    public Transform? target;
    public bool stillControl;
    public float toRad, toHeight = 6, toFov = 40;
    public float minHeight = 2, maxHeight = 16, zoomMin = 24, zoomMax = 52;
    const float FadeTime = 0.5f;
    double shownAt;

    /// <summary>The ship's length and width.</summary>
    public Vector2 Size { get; set; } = new(20, 4);

    public void Around(float x_add, float y_add)
    {
        if (stillControl) return;
        toRad += x_add * 0.002f;
        toHeight = Math.Clamp(toHeight - y_add * 0.02f, minHeight, maxHeight);
    }

    public void Zoom(float z)
    {
        if (!stillControl) toFov = Math.Clamp(toFov - z * 0.05f, zoomMin, zoomMax);
    }

    protected override void Shown() => shownAt = Clock.Time;

    protected override void LateStep()
    {
        if (target == null || Object.Get<Camera>() is not { } camera) return;
        var (sin, cos) = MathF.SinCos(toRad);
        Transform.Position = target.Position + new Vector3(-sin * Size.X, toHeight, -cos * Size.X);
        Transform.Forward = target.Position + new Vector3(0, Size.X * 0.12f, 0) - Transform.Position;
        (camera.FieldOfView, camera.Darkness) = (toFov, 1 - Math.Clamp((float)(Clock.Time - shownAt) / FadeTime, 0, 1));
    }
}
