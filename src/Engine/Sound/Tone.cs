namespace Tessarn.Engine.Sound;

/// <summary>One note.</summary>
sealed record Tone(Timbre Timbre, (float From, float To) Pitch, float Start, float Time, float Strength)
{
    public float End => Start + Time + Timbre.Release;

    /// <summary>Adds the note to the left (0) or the right side (1).</summary>
    public void AddTo(float[] sound, int side, bool wraps)
    {
        var t = Timbre;
        var bend = MathF.Pow(2, (side * 2 - 1) * t.Spread / 2400);
        var gain = t.Level * Strength * MathF.Sqrt(1 + (side * 2 - 1) * t.Pan);
        var first = (int)(Start * Mixer.Rate);
        var count = (int)((Time + t.Release) * Mixer.Rate);
        // One seed for both sides would put noise in the middle of the head.
        var noise = new Random(first * 2 + side);
        var phase = side * 0.37;
        float low = 0, low2 = 0, under = 0, open = 1, hertz = 0;
        var depth = 1 - MathF.Exp(-MathF.Tau * t.High / Mixer.Rate);
        for (var i = 0; i < count; i++)
        {
            var time = (float)i / Mixer.Rate;
            // What slides is told anew often enough for the ear.
            if (i % 32 == 0)
            {
                var part = Math.Min(1, time / Time);
                hertz = Between(Pitch, part) * bend * (1 + t.Vibrato * MathF.Sin(time * 34) * Math.Min(1, time * 2));
                open = 1 - MathF.Exp(-MathF.Tau * Between(t.Cut, part) / Mixer.Rate);
            }
            var step = hertz / Mixer.Rate;
            phase += step;
            if (phase >= 1) phase -= 1;
            var value = Shape((float)phase, (float)step, noise);
            // Two soft filters in a row, and one that takes the depth away.
            low += open * (value - low);
            low2 += open * (low - low2);
            value = low2;
            if (t.High > 0)
            {
                under += depth * (value - under);
                value -= under;
            }
            if (t.Drive > 0) value = MathF.Tanh(value * (1 + t.Drive));
            value *= gain * Loudness(time);
            var at = first + i;
            if (wraps) at %= sound.Length / 2;
            else if (at * 2 >= sound.Length) return;
            sound[at * 2 + side] += value;
        }
    }

    static float Between((float From, float To) slide, float part) =>
        slide.From == slide.To || slide.From <= 0 ? slide.From : slide.From * MathF.Pow(slide.To / slide.From, part);

    float Loudness(float time)
    {
        var t = Timbre;
        var loud = t.Attack > 0 ? Math.Min(1, time / t.Attack) : 1;
        if (t.Decay > 0) loud *= MathF.Exp(-time / t.Decay);
        return time <= Time ? loud : loud * MathF.Pow(1 - (time - Time) / t.Release, 2);
    }

    float Shape(float phase, float step, Random noise) => Timbre.Wave switch
    {
        Wave.Sine => MathF.Sin(phase * MathF.Tau),
        Wave.Triangle => 1 - 4 * MathF.Abs(phase - 0.5f),
        Wave.Saw => 2 * phase - 1 - Corner(phase, step),
        Wave.Square => (phase < 0.5f ? 1 : -1) + Corner(phase, step) - Corner((phase + 0.5f) % 1, step),
        _ => noise.NextSingle() * 2 - 1,
    };

    /// <summary>Rounds the jump of a wave: a sharp one rings at pitches that nobody wrote.</summary>
    static float Corner(float phase, float step)
    {
        if (phase < step) { var x = phase / step; return x + x - x * x - 1; }
        if (phase > 1 - step) { var x = (phase - 1) / step; return x * x + x + x + 1; }
        return 0;
    }
}
