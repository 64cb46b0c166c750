using System.Diagnostics.CodeAnalysis;
using System.Globalization;

namespace Tessarn.Engine.Graphics;

/// <summary>Colours along a way from 0 to 1, written "0:#FFB636 1:#FFB63600". Without stops it is white.</summary>
public sealed class Gradient(params IReadOnlyList<(float At, Color Color)> stops) : IParsable<Gradient>
{
    public float Length => stops.Count == 0 ? 0 : stops[^1].At;

    public Color At(float time)
    {
        if (stops.Count == 0) return Color.White;
        if (time <= stops[0].At) return stops[0].Color;
        for (var i = 1; i < stops.Count; i++)
            if (time < stops[i].At) return Color.Lerp(stops[i - 1].Color, stops[i].Color, (time - stops[i - 1].At) / (stops[i].At - stops[i - 1].At));
        return stops[^1].Color;
    }

    public static Gradient Parse(string text, IFormatProvider? provider = null) =>
        TryParse(text, provider, out var gradient) ? gradient : throw new FormatException($"'{text}' is no gradient");

    public static bool TryParse([NotNullWhen(true)] string? text, IFormatProvider? provider, [MaybeNullWhen(false)] out Gradient gradient)
    {
        gradient = null;
        var stops = new List<(float, Color)>();
        foreach (var word in (text ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            if (word.Split(':') is not [var time, var name]) return false;
            if (!float.TryParse(time, NumberStyles.Float, CultureInfo.InvariantCulture, out var at)) return false;
            if (!Color.TryParse(name, provider, out var color)) return false;
            stops.Add((at, color));
        }
        gradient = new(stops);
        return true;
    }
}
