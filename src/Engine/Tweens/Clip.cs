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
