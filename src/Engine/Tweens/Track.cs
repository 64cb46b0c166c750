using Tessarn.Engine.Widgets;

namespace Tessarn.Engine.Tweens;

/// <summary>What a clip does to one part; what has no key frames is left alone. Turns are in degrees.</summary>
public sealed class Track : Component
{
    /// <summary>Unset for the clip's own object.</summary>
    public Transform? Of;
    public Curve? X, Y, Z, Pitch, Yaw, Roll, Scale, Alpha, FieldOfView;
    /// <summary>Above a half the part is switched on.</summary>
    public Curve? Active;
    public Gradient? Color;

    internal float Length
    {
        get
        {
            Curve?[] curves = [X, Y, Z, Pitch, Yaw, Roll, Scale, Alpha, FieldOfView, Active];
            return Math.Max(Color?.Length ?? 0, curves.Max(static curve => curve?.Length ?? 0));
        }
    }

    internal void Show(float time)
    {
        var part = Of ?? Transform;
        if (!part.IsAlive()) return;
        var at = part.LocalPosition;
        part.LocalPosition = new(X?.At(time) ?? at.X, Y?.At(time) ?? at.Y, Z?.At(time) ?? at.Z);
        if ((Pitch ?? Yaw ?? Roll) != null) part.LocalRotation = Angles.FromEuler(Pitch?.At(time) ?? 0, Yaw?.At(time) ?? 0, Roll?.At(time) ?? 0);
        if (Scale != null) part.LocalScale = new(Scale.At(time));
        if (Color != null && part.Object.Get<Widget>() is { } widget) widget.Color = Color.At(time);
        if (Alpha != null) TweenAlpha.Set(part.Object, Alpha.At(time));
        if (FieldOfView != null && part.Object.Get<Camera>() is { } camera) camera.FieldOfView = FieldOfView.At(time);
        if (Active != null) part.Object.Active = Active.At(time) > 0.5f;
    }
}
