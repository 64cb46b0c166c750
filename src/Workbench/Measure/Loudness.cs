using System.Numerics;
using Tessarn.Engine.Sound;

namespace Tessarn.Workbench.Measure;

/// <summary>
/// How loud people find a sound (ITU-R BS.1770), how deep it is, and where in the spectrum it lies. Samples are left and right in turn.
/// </summary>
static class Loudness
{
    const int Window = Mixer.Rate * 2 / 5, Step = Window / 4;
    /// <summary>Power of two, about as long as a window of loudness.</summary>
    const int Bins = 16384;

    /// <summary>The middles of the third octaves from 400 Hz to 8 kHz, where warnings live.</summary>
    public static readonly float[] Thirds = [.. Enumerable.Range(-4, 14).Select(static third => 1000 * MathF.Pow(2, third / 3f))];

    /// <summary>The loudest 400 ms, in LUFS.</summary>
    public static double Loudest(float[] sound) => Blocks(sound).Max();

    /// <summary>The whole, in LUFS: pauses don't count.</summary>
    public static double Whole(float[] sound)
    {
        var heard = Blocks(sound).Where(static block => block > -70).ToList();
        var gate = Mean(heard) - 10;
        return Mean(heard.Where(block => block > gate));

        static double Mean(IEnumerable<double> blocks) =>
            10 * Math.Log10(blocks.Select(static block => Math.Pow(10, block / 10)).DefaultIfEmpty(1e-9).Average());
    }

    /// <summary>The loudness of each 400 ms, four times in that time.</summary>
    public static IEnumerable<double> Blocks(float[] sound)
    {
        var heard = Weighted(sound);
        for (var start = 0; start == 0 || start + Window * 2 <= heard.Length; start += Step * 2)
        {
            double sum = 0;
            for (var i = start; i < Math.Min(start + Window * 2, heard.Length); i++) sum += (double)heard[i] * heard[i];
            yield return -0.691 + 10 * Math.Log10(sum / Window + 1e-12);
        }
    }

    /// <summary>The share of the energy below a pitch.</summary>
    public static double ShareBelow(float[] sound, double hertz)
    {
        var filtered = Filter.Low(hertz, 0.541).Run(Filter.Low(hertz, 1.307).Run(sound));
        return Energy(filtered) / Energy(sound);

        static double Energy(float[] samples) => samples.Sum(static s => (double)s * s);
    }

    /// <summary>For each stretch of the sound its strength in every third octave, in decibels.</summary>
    public static List<double[]> Spectra(float[] sound)
    {
        var spectra = new List<double[]>();
        for (var start = 0; start == 0 || start + Bins * 2 <= sound.Length; start += Bins)
        {
            var wave = new Complex[Bins];
            for (var i = 0; i < Bins && start + i * 2 + 1 < sound.Length; i++)
                wave[i] = (sound[start + i * 2] + sound[start + i * 2 + 1]) * (0.5 - 0.5 * Math.Cos(Math.Tau * i / Bins));
            Transform(wave);
            spectra.Add([.. Thirds.Select(middle =>
            {
                var (from, till) = (Bin(middle / MathF.Pow(2, 1 / 6f)), Bin(middle * MathF.Pow(2, 1 / 6f)));
                return 10 * Math.Log10(wave[from..till].Sum(static c => c.Real * c.Real + c.Imaginary * c.Imaginary) + 1e-9);
            })]);
        }
        return spectra;

        static int Bin(float hertz) => (int)(hertz * Bins / Mixer.Rate);
    }

    static void Transform(Complex[] wave)
    {
        for (int i = 1, j = 0; i < wave.Length; i++)
        {
            var bit = wave.Length >> 1;
            for (; (j & bit) != 0; bit >>= 1) j ^= bit;
            j ^= bit;
            if (i < j) (wave[i], wave[j]) = (wave[j], wave[i]);
        }
        for (var size = 2; size <= wave.Length; size *= 2)
        {
            var turn = Complex.FromPolarCoordinates(1, -Math.Tau / size);
            for (var start = 0; start < wave.Length; start += size)
            {
                var at = Complex.One;
                for (var i = start; i < start + size / 2; i++, at *= turn)
                {
                    var (even, odd) = (wave[i], wave[i + size / 2] * at);
                    (wave[i], wave[i + size / 2]) = (even + odd, even - odd);
                }
            }
        }
    }

    /// <summary>As the ear and the head take it in: less of the depth, more from 2 kHz on.</summary>
    static float[] Weighted(float[] sound)
    {
        var k = Math.Tan(Math.PI * 1681.974450955533 / Mixer.Rate);
        var (q, high) = (0.7071752369554196, Math.Pow(10, 3.999843853973347 / 20));
        var middle = Math.Pow(high, 0.4996667741545416);
        var head = new Filter(
            1 + k / q + k * k,
            high + middle * k / q + k * k, 2 * (k * k - high), high - middle * k / q + k * k,
            2 * (k * k - 1), 1 - k / q + k * k);
        k = Math.Tan(Math.PI * 38.13547087602444 / Mixer.Rate);
        q = 0.5003270373238773;
        var a0 = 1 + k / q + k * k;
        return new Filter(a0, a0, -2 * a0, a0, 2 * (k * k - 1), 1 - k / q + k * k).Run(head.Run(sound));
    }

    readonly record struct Filter(double A0, double B0, double B1, double B2, double A1, double A2)
    {
        public static Filter Low(double hertz, double q)
        {
            var k = Math.Tan(Math.PI * hertz / Mixer.Rate);
            return new(1 + k / q + k * k, k * k, 2 * k * k, k * k, 2 * (k * k - 1), 1 - k / q + k * k);
        }

        public float[] Run(float[] sound)
        {
            var result = new float[sound.Length];
            for (var side = 0; side < 2; side++)
            {
                double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
                for (var i = side; i < sound.Length; i += 2)
                {
                    var y = (B0 * sound[i] + B1 * x1 + B2 * x2 - A1 * y1 - A2 * y2) / A0;
                    (x2, x1, y2, y1) = (x1, sound[i], y1, y);
                    result[i] = (float)y;
                }
            }
            return result;
        }
    }
}
