namespace Tessarn.Engine.Sound;

/// <summary>Adds up all that sounds. The device asks for it on a thread of its own, which never waits for the game.</summary>
public sealed class Mixer
{
    public const int Rate = 44100;

    readonly List<Voice> voices = [];

    /// <summary>A device plays what is mixed. Without one no clip needs its samples.</summary>
    public bool IsHeard { get; set; }

    internal void Add(Voice voice)
    {
        lock (voices)
        {
            // Nobody else clears up when no device asks for samples.
            if (!IsHeard) voices.RemoveAll(static v => v.IsEnding);
            voices.Add(voice);
        }
    }

    /// <summary>Fills the buffer with the next pairs of left and right samples.</summary>
    public void Mix(Span<float> output)
    {
        output.Clear();
        lock (voices)
        {
            foreach (var voice in voices) voice.AddTo(output);
            voices.RemoveAll(static v => v.IsOver);
        }
        // Many guns at once are loud, not torn.
        foreach (ref var sample in output) sample = MathF.Tanh(sample);
    }
}

/// <summary>One clip on its way through the mixer.</summary>
sealed class Voice(SoundClip clip, float delay)
{
    /// <summary>A sudden change of loudness clicks.</summary>
    const float GainStep = 1 / (0.005f * Mixer.Rate);
    /// <summary>So that the middle is as loud as the clip itself.</summary>
    const float Loudest = 1.4142135f;

    double position = -delay * Mixer.Rate;
    volatile float left, right, speed = 1;
    volatile bool isLoop, isEnding;
    float heardLeft = -1, heardRight;

    public bool IsOver { get; private set; }

    public void Set(float volume, float pan, float pitch, bool loop)
    {
        // Equal power: a sound that passes by does not dip in the middle.
        var angle = (Math.Clamp(pan, -1, 1) + 1) * MathF.PI / 4;
        left = volume * MathF.Cos(angle) * Loudest;
        right = volume * MathF.Sin(angle) * Loudest;
        (speed, isLoop) = (pitch, loop);
    }

    public bool IsEnding => isEnding;
    public void End() => isEnding = true;

    public void AddTo(Span<float> output)
    {
        if (clip.Samples is not { Length: > 2 } samples) { IsOver = isEnding; return; }
        var (toLeft, toRight) = isEnding ? (0, 0) : (left, right);
        if (heardLeft < 0) (heardLeft, heardRight) = (toLeft, toRight);
        var count = samples.Length / 2;
        for (var i = 0; i < output.Length; i += 2)
        {
            heardLeft += Math.Clamp(toLeft - heardLeft, -GainStep, GainStep);
            heardRight += Math.Clamp(toRight - heardRight, -GainStep, GainStep);
            if (position >= 0)
            {
                var at = (int)position;
                var next = at + 1 < count ? at + 1 : isLoop ? 0 : at;
                var part = (float)(position - at);
                output[i] += heardLeft * float.Lerp(samples[at * 2], samples[next * 2], part);
                output[i + 1] += heardRight * float.Lerp(samples[at * 2 + 1], samples[next * 2 + 1], part);
            }
            position += speed;
            if (position < count) continue;
            if (!isLoop) { IsOver = true; return; }
            position -= count;
        }
        IsOver = isEnding && heardLeft == 0 && heardRight == 0;
    }
}
