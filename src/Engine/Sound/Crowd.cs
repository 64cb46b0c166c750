namespace Tessarn.Engine.Sound;

/// <summary>
/// Guns, hits and splashes share one limit (a limiter) and are turned down as a whole, so that warnings stand over them. It looks one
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
