using System.Numerics;

namespace Tessarn.Engine.Ocean;

/// <summary>
/// Air, light and sea of a map. Its sky is baked under its name, out of the sun's height and bearing, the haze, the clouds, their cover and
/// the veil: whoever changes one of these bakes the skies anew.
/// </summary>
/// <param name="SunHeight">Degrees above the horizon.</param>
/// <param name="SunBearing">Degrees from +z towards +x.</param>
/// <param name="Cover">How much of the sky its clouds take.</param>
/// <param name="Haze">Dust in the air.</param>
/// <param name="WaveHeight">From trough to crest of the higher waves, in units.</param>
/// <param name="Wind">Units a second; it makes the waves longer.</param>
/// <param name="Sight">The distance in units over which most of a thing's light is lost.</param>
/// <param name="WhiteCaps">The share of the swell that breaks.</param>
/// <param name="Clouds">Which clouds are baked into its sky: another number, other clouds.</param>
public sealed record Weather(
    string Name, float SunHeight, float SunBearing, float Cover, float Haze, float WaveHeight, float Wind, float Exposure, float Sight, float WhiteCaps,
    int Clouds)
{
    public const float WindBearing = 70;

    /// <summary>Thin high cloud, from none to a veil.</summary>
    public float Veil { get; init; } = 0.35f;
    public Vector3 SunTint { get; init; } = Vector3.One;
    /// <summary>Colour of deep water, and of the light that comes back out of crests.</summary>
    public Vector3 DeepWater { get; init; } = new(0.010f, 0.094f, 0.150f);
    public Vector3 CrestLight { get; init; } = new(0.028f, 0.190f, 0.185f);
    /// <summary>The last touch on the finished picture: light parts are multiplied, dark ones lifted.</summary>
    public Vector3 Gain { get; init; } = Vector3.One;
    public Vector3 Lift { get; init; }
    /// <summary>How far bright things shine into their surroundings.</summary>
    public float Glow { get; init; } = 0.010f;

    public static readonly IReadOnlyDictionary<string, Weather> All = new Weather[]
    {
        new("midday", SunHeight: 30, SunBearing: 242, Cover: 0.45f, Haze: 0.6f,
            WaveHeight: 0.67f, Wind: 1.05f, Exposure: 0.235f, Sight: 620, WhiteCaps: 0.022f, Clouds: 6),
        new("glare", SunHeight: 24, SunBearing: 322, Cover: 0.46f, Haze: 0.8f,
            WaveHeight: 0.67f, Wind: 1.05f, Exposure: 0.20f, Sight: 620, WhiteCaps: 0.022f, Clouds: 9),
        new("golden", SunHeight: 6, SunBearing: 254, Cover: 0.46f, Haze: 1.35f,
            WaveHeight: 0.28f, Wind: 0.85f, Exposure: 0.44f, Sight: 1000, WhiteCaps: 0.008f, Clouds: 12)
        {
            Gain = new(1.03f, 0.995f, 0.93f), Lift = new(0, 0.004f, 0.010f), Glow = 0.017f,
        },
        new("dusk", SunHeight: 5, SunBearing: 302, Cover: 0.50f, Haze: 1.3f,
            WaveHeight: 0.37f, Wind: 0.9f, Exposure: 0.47f, Sight: 620, WhiteCaps: 0.012f, Clouds: 15)
        {
            Gain = new(1.03f, 0.995f, 0.93f), Lift = new(0, 0.004f, 0.010f), Glow = 0.017f,
        },
        new("polar", SunHeight: 13, SunBearing: 232, Cover: 0.34f, Haze: 0.35f,
            WaveHeight: 0.16f, Wind: 0.75f, Exposure: 0.285f, Sight: 800, WhiteCaps: 0.004f, Clouds: 18)
        {
            Veil = 0.85f, SunTint = new(0.96f, 1.02f, 1.14f), DeepWater = new(0.014f, 0.098f, 0.135f), CrestLight = new(0.05f, 0.20f, 0.21f),
        },
    }.ToDictionary(static weather => weather.Name);

    public Vector3 SunDirection
    {
        get
        {
            var (up, away) = MathF.SinCos(float.DegreesToRadians(SunHeight));
            var (x, z) = MathF.SinCos(float.DegreesToRadians(SunBearing));
            return new(x * away, up, z * away);
        }
    }

    /// <summary>The sun's light on a surface that faces it, after its way through the air.</summary>
    public Vector3 SunLight => new Air(Haze).Through(0.05f, SunDirection.Y) * Air.Sun * 0.37f * SunTint;
}
