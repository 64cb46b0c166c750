using System.Globalization;

namespace Tessarn.Engine.Timing;

/// <summary>A point of a curve with the slopes on both its sides.</summary>
public readonly record struct KeyFrame(float Time, float Value, float In = 0, float Out = 0);

/// <summary>
/// A smooth line through key frames; before the first and after the last it keeps that key's value.
/// Written "time:value" or "time:value:in:out", keys parted by blanks.
/// </summary>
public sealed class Curve(params ReadOnlySpan<KeyFrame> keys) : IParsable<Curve>
{
    readonly KeyFrame[] keys = keys.ToArray();

    public static readonly Curve Straight = new(new KeyFrame(0, 0, 1, 1), new KeyFrame(1, 1, 1, 1));

    public float Length => keys.Length == 0 ? 0 : keys[^1].Time;

    public float At(float time)
    {
        if (keys.Length == 0) return 0;
        if (time <= keys[0].Time) return keys[0].Value;
        for (var i = 1; i < keys.Length; i++)
        {
            if (time >= keys[i].Time) continue;
            var (a, b) = (keys[i - 1], keys[i]);
            var span = b.Time - a.Time;
            var t = (time - a.Time) / span;
            var t2 = t * t;
            var t3 = t2 * t;
            return (2 * t3 - 3 * t2 + 1) * a.Value + (t3 - 2 * t2 + t) * span * a.Out
                + (3 * t2 - 2 * t3) * b.Value + (t3 - t2) * span * b.In;
        }
        return keys[^1].Value;
    }

    public static Curve Parse(string text, IFormatProvider? provider = null) =>
        TryParse(text, provider, out var curve) ? curve : throw new FormatException($"'{text}' is no curve");

    public static bool TryParse(string? text, IFormatProvider? provider, [System.Diagnostics.CodeAnalysis.MaybeNullWhen(false)] out Curve curve)
    {
        curve = null;
        if (text == null) return false;
        var keys = new List<KeyFrame>();
        foreach (var word in text.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            var parts = word.Split(':');
            var numbers = new float[4];
            if (parts.Length is not (2 or 4)) return false;
            for (var i = 0; i < parts.Length; i++)
                if (!float.TryParse(parts[i], NumberStyles.Float, CultureInfo.InvariantCulture, out numbers[i])) return false;
            keys.Add(new(numbers[0], numbers[1], numbers[2], numbers[3]));
        }
        curve = new(keys.ToArray());
        return true;
    }
}
