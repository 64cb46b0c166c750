namespace Tessarn.Engine.Sound;

/// <summary>Adds up all that sounds. The device asks for it on a thread of its own, which never waits for the game.</summary>
public sealed class Mixer
{
    public const int Rate = 44100;
    /// <summary>Above this the sum is rounded off, so that it is never torn.</summary>
    const float Untouched = 0.8f;

    readonly List<Voice> voices = [];
    readonly List<Speech> speeches = [];
    readonly Crowd crowd = new();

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

    public void Add(Speech speech) { lock (voices) speeches.Add(speech); }
    public void Remove(Speech speech) { lock (voices) speeches.Remove(speech); }

    /// <summary>Fills the buffer with the next pairs of left and right samples.</summary>
    public void Mix(Span<float> output)
    {
        output.Clear();
        lock (voices)
        {
            foreach (var voice in voices) if (!voice.IsCrowd) voice.AddTo(output);
            crowd.AddTo(output, voices);
            voices.RemoveAll(static v => v.IsOver);
            foreach (var speech in speeches) speech.AddTo(output);
        }
        foreach (ref var sample in output)
        {
            var over = MathF.Abs(sample) - Untouched;
            if (over > 0) sample = MathF.CopySign(Untouched + (1 - Untouched) * MathF.Tanh(over / (1 - Untouched)), sample);
        }
    }
}

/// <summary>
/// Guns, hits and splashes share one limit and are turned down as a whole, so that warnings stand over them. It looks one
/// short block ahead: a sudden change of loudness would be heard as a click.
/// </summary>
sealed class Crowd
{
    const float Limit = 0.5f;
    const int Block = 64;
    /// <summary>All the way back within half a second.</summary>
    const float Recovery = 2f * Block / Mixer.Rate;

    float[] playing = new float[Block * 2], coming = new float[Block * 2];
    int played = Block * 2;
    /// <summary>At the beginning and at the end of the block that plays.</summary>
    float from = 1, to = 1;

    public void AddTo(Span<float> output, List<Voice> voices)
    {
        for (var i = 0; i < output.Length; i += 2, played += 2)
        {
            if (played == playing.Length) Next(voices);
            var gain = from + (to - from) * played / playing.Length;
            output[i] += playing[played] * gain;
            output[i + 1] += playing[played + 1] * gain;
        }
    }

    void Next(List<Voice> voices)
    {
        (playing, coming, played) = (coming, playing, 0);
        Array.Clear(coming);
        foreach (var voice in voices) if (voice.IsCrowd) voice.AddTo(coming);
        from = to;
        to = Math.Min(Math.Min(Allowed(playing), Allowed(coming)), from + Recovery);
    }

    static float Allowed(float[] block)
    {
        var peak = 0f;
        foreach (var sample in block) peak = Math.Max(peak, MathF.Abs(sample));
        return peak > Limit ? Limit / peak : 1;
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

    public bool IsCrowd => clip.IsCrowd;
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
        if (IsOver) return;
        if (clip.Samples is not { Length: > 2 } samples) { IsOver = isEnding; return; }
        var (toLeft, toRight) = isEnding ? (0, 0) : (left, right);
        // A loop may begin in the middle of a wave, a blow begins at once.
        if (heardLeft < 0) (heardLeft, heardRight) = isLoop ? (0, 0) : (toLeft, toRight);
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
