using System.Numerics;

namespace Tessarn.Engine.Sound;

/// <summary>Plays one clip at a time, flat or from the place of its object.</summary>
public sealed class SoundSource : Component
{
    public SoundClip? Clip;
    public bool Loop;
    public float Volume = 1, Pitch = 1;
    /// <summary>−1 left, 1 right.</summary>
    public float Pan;
    /// <summary>0 flat, 1 heard from where the object is.</summary>
    public float SpatialBlend;
    /// <summary>Up to the first distance the sound is as loud as it gets, from the second on it is silent.</summary>
    public float MinDistance = 10, MaxDistance = 500;

    /// <summary>
    /// How late a sound of the crowd may start, in seconds, and how much higher or lower: four guns are not one, four times as loud.
    /// </summary>
    const float Late = 0.03f, Bent = 0.05f;
    /// <summary>Not the game's own: what is heard must not change what happens.</summary>
    static readonly Random lot = new();

    Voice? voice;
    double startsAt;
    float bend = 1;

    /// <summary>Told by the clock: it holds without a sound device too.</summary>
    public bool IsPlaying { get; private set; }

    public void Play(float delay = 0)
    {
        Stop();
        if (Clip == null) return;
        IsPlaying = true;
        bend = 1;
        if (Clip.IsCrowd)
        {
            delay += Late * lot.NextSingle();
            bend += Bent * (lot.NextSingle() * 2 - 1);
        }
        startsAt = Clock.RealTime + delay;
        voice = new Voice(Clip, delay);
        Follow();
        Stage.Mixer.Add(voice);
    }

    public void Stop()
    {
        IsPlaying = false;
        voice?.End();
        voice = null;
    }

    protected internal override void Destroyed() => Stop();
    protected internal override void Hidden() => Stop();

    protected internal override void LateStep()
    {
        if (!IsPlaying) return;
        var length = Clip!.Length / Math.Max(0.01f, Pitch * bend);
        // One that stops looping still plays to its end.
        while (Loop && length > 0 && Clock.RealTime >= startsAt + length) startsAt += length;
        if (!Loop && Clock.RealTime >= startsAt + length) Stop();
        else Follow();
    }

    void Follow()
    {
        var (volume, pan) = (Volume, Pan);
        if (SpatialBlend > 0 && Camera.Main is { } camera)
        {
            var ear = camera.Ear.OrNull() ?? camera.Transform;
            var way = Transform.Position - ear.Position;
            var distance = way.Length();
            var near = 1 - Math.Clamp((distance - MinDistance) / (MaxDistance - MinDistance), 0, 1);
            volume *= float.Lerp(1, near * near, SpatialBlend);
            // Even a sound right beside reaches the other ear.
            if (distance > 0.001f) pan = float.Lerp(pan, Vector3.Dot(way / distance, ear.Right) * 0.8f, SpatialBlend);
        }
        voice!.Set(volume, pan, Pitch * bend, Loop);
    }
}
