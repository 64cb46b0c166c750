using System.Numerics;

namespace Tessarn.Engine.Ocean;

/// <summary>
/// The moving surface of the sea: thousands of waves in three square tiles that repeat, from swell to ripples.
/// Their narrow spread around the wind is what makes ships look heavy; with a wide one the sea turns into blobs.
/// </summary>
public sealed class Waves
{
    /// <summary>Shortest waves of the swell and of the chop, as wave numbers.</summary>
    const float ToChop = MathF.Tau / 3.8f, ToRipples = MathF.Tau / 0.93f;
    const float FinerStrength = 0.8f;
    const float FoamLife = 1.8f;

    public Waves(Weather weather, int cells)
    {
        Weather = weather;
        var wind = float.DegreesToRadians(Weather.WindBearing);
        Swell = new(cells, 110, 0, ToChop, weather.Wind, wind, focus: 12, seed: 11);
        var scale = weather.WaveHeight / 4 / Swell.Deviation;
        Swell.Scale(scale);
        Chop = new(cells, 19, ToChop, ToRipples, weather.Wind, wind + 0.21f, focus: 24, seed: 12);
        Chop.Scale(scale * FinerStrength);
        Ripples = new(256, 3.7f, ToRipples, 1e9f, weather.Wind, wind - 0.26f, focus: 10, seed: 13);
        Ripples.Scale(scale * FinerStrength);
        Ripples.Update(0);
        Swell.Update(0);
        Swell.LetBreak(weather.WhiteCaps);
        // The foam of the last seconds is there from the start.
        for (var past = -2.4f; past < 0; past += 0.12f) Swell.Update(past, MathF.Exp(-0.12f / FoamLife));
    }

    public Weather Weather { get; }
    public WaveTile Swell { get; }
    public WaveTile Chop { get; }
    /// <summary>Made once; the drawing lets two copies of it cross.</summary>
    public WaveTile Ripples { get; }
    public double Time { get; private set; }

    public void Update(double time)
    {
        if (time == Time) return;
        Swell.Update(time, MathF.Exp(-Math.Clamp((float)(time - Time), 0, 1) / FoamLife));
        Chop.Update(time);
        Time = time;
    }

    /// <summary>The height of the swell above a point. Waves also push sideways, so the way back is found in steps.</summary>
    public float HeightAt(float x, float z)
    {
        var at = new Vector2(x, z);
        for (var i = 0; i < 3; i++)
        {
            var shift = Swell.ShiftAt(at);
            at = new(x - shift.X, z - shift.Z);
        }
        return Swell.ShiftAt(at).Y;
    }
}
