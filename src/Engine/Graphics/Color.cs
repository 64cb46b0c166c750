using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Numerics;

namespace Tessarn.Engine.Graphics;

/// <summary>A colour with 0 to 1 in each part, written "#RRGGBB", "#RRGGBBAA" or as a name of the palette.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1) : IParsable<Color>
{
    public static readonly Color White = new(1, 1, 1);
    public static readonly Color Black = new(0, 0, 0);
    public static readonly Color Clear = new(0, 0, 0, 0);

    /// <summary>The tokens of the art direction; templates and markup use them by name.</summary>
    public static readonly IReadOnlyDictionary<string, Color> Palette = new Dictionary<string, Color>
    {
        ["white"] = White, ["black"] = Black, ["clear"] = Clear,
        ["ink"] = FromRgb(0x07131b), ["night"] = FromRgb(0x172b39), ["plate"] = FromRgb(0x1b394b), ["raised"] = FromRgb(0x33607a),
        ["ice"] = FromRgb(0xa2d4ea), ["steel"] = FromRgb(0x5f93aa), ["foam"] = FromRgb(0xf2f8fa),
        ["amber"] = FromRgb(0xffb636), ["rust"] = FromRgb(0x4a2207),
        ["own"] = FromRgb(0x0fc8d1), ["enemy"] = FromRgb(0xfd5151), ["self"] = FromRgb(0xffee84),
        ["gain"] = FromRgb(0x00ef5b), ["upgrade"] = FromRgb(0xffd903),
    };

    public static Color FromRgb(uint rgb, float alpha = 1) => new((rgb >> 16 & 255) / 255f, (rgb >> 8 & 255) / 255f, (rgb & 255) / 255f, alpha);

    /// <summary>As light, for the pictures of the world.</summary>
    public Vector3 ToLinear() => new(MathF.Pow(R, 2.2f), MathF.Pow(G, 2.2f), MathF.Pow(B, 2.2f));
    public Color Fade(float alpha) => this with { A = A * alpha };
    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    public static Color Lerp(Color a, Color b, float t) =>
        new(a.R + (b.R - a.R) * t, a.G + (b.G - a.G) * t, a.B + (b.B - a.B) * t, a.A + (b.A - a.A) * t);

    public static Color Parse(string text, IFormatProvider? provider = null) =>
        TryParse(text, provider, out var color) ? color : throw new FormatException($"'{text}' is no colour");

    public static bool TryParse([NotNullWhen(true)] string? text, IFormatProvider? provider, out Color color)
    {
        color = White;
        if (string.IsNullOrEmpty(text)) return false;
        if (Palette.TryGetValue(text, out color)) return true;
        var hex = text.AsSpan().TrimStart('#');
        if (hex.Length is not (6 or 8) || !uint.TryParse(hex, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out var bits)) return false;
        color = hex.Length == 6 ? FromRgb(bits) : FromRgb(bits >> 8, (bits & 255) / 255f);
        return true;
    }
}
