using Tessarn.Engine.Widgets;

namespace Tessarn.Engine.Tweens;

/// <summary>Moves the parts of a template by key frames, all on one clock. The <see cref="Track"/>s that stand beside it say what moves.</summary>
public sealed class Clip : Component
{
    public bool IsLooping;
    /// <summary>Begins anew each time its object is shown.</summary>
    public bool PlaysAtOnce;

    List<Track> tracks = [];

    /// <summary>Seconds, up to the last key.</summary>
    public float Length { get; private set; }
    public float Time { get; private set; }
    public bool IsPlaying { get; private set; }

    /// <summary>Goes on from where it stands; from the start when it has ended.</summary>
    public void Play()
    {
        if (Time >= Length) Rewind();
        IsPlaying = true;
    }

    /// <summary>Everything stays where it is.</summary>
    public void Stop() => IsPlaying = false;

    public void Rewind() => Sample(0);

    /// <summary>Puts everything where it is at that time.</summary>
    public void Sample(float time)
    {
        Time = time;
        foreach (var track in tracks) track.Show(time);
    }

    protected internal override void Wake()
    {
        tracks = [.. Object.Components.OfType<Track>()];
        Length = tracks.Select(static track => track.Length).Append(0).Max();
    }

    protected internal override void Shown()
    {
        if (!PlaysAtOnce) return;
        Rewind();
        Play();
    }

    protected internal override void Hidden() => Stop();

    protected internal override void LateStep()
    {
        if (!IsPlaying) return;
        var to = Time + Clock.Delta;
        var isOver = to >= Length && (!IsLooping || Length == 0);
        IsPlaying = !isOver;
        Sample(isOver ? Length : to > Length ? to % Length : to);
    }
}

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
