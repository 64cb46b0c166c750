namespace Tessarn.Engine.Sound;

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
