using System.Numerics;

namespace Tessarn.Engine.Ocean;

/// <summary>What a clear sky does to light: air scatters blue, dust scatters forwards, ozone takes green.</summary>
public readonly struct Air(float haze)
{
    public const float Sun = 22;
    const float Earth = 6360, Edge = 6420;

    /// <summary>Losses a kilometre near the ground.</summary>
    public static readonly Vector3 Gas = new(0.0058f, 0.0135f, 0.0331f), Ozone = new(0.00065f, 0.00188f, 0.000085f);
    public float Dust => 0.004f * haze;

    public static float GasAt(float kilometres) => MathF.Exp(-kilometres / 8);
    public static float DustAt(float kilometres) => MathF.Exp(-kilometres / 1.2f);
    public static float OzoneAt(float kilometres) => MathF.Max(0, 1 - MathF.Abs(kilometres - 25) / 15);

    /// <summary>The way to a sphere around the earth for a ray that leaves at some height with an upward share.</summary>
    public static float WayTo(float height, float up, float sphere)
    {
        var from = Earth + height;
        var along = from * up;
        var inside = along * along - from * from + (Earth + sphere) * (Earth + sphere);
        return inside < 0 ? -1 : MathF.Sqrt(inside) - along;
    }

    public static float HeightAfter(float height, float up, float way)
    {
        var from = Earth + height;
        return MathF.Max(MathF.Sqrt(from * from + way * way + 2 * from * way * up) - Earth, 0);
    }

    /// <summary>The share of light that comes through the air from space down to a height.</summary>
    public Vector3 Through(float height, float up)
    {
        var from = Earth + height;
        if (up < 0 && from * from * (1 - up * up) < (Earth - 1) * (Earth - 1)) return Vector3.Zero;
        const int steps = 24;
        var step = WayTo(height, up, Edge - Earth) / steps;
        var loss = Vector3.Zero;
        for (var i = 0; i < steps; i++)
        {
            var at = HeightAfter(height, up, (i + 0.5f) * step);
            loss += Loss(at);
        }
        return Vector3.Exp(-loss * step);
    }

    /// <summary>What a kilometre of air at a height takes from light.</summary>
    public Vector3 Loss(float height) => Gas * GasAt(height) + new Vector3(Dust * 1.1f * DustAt(height)) + Ozone * OzoneAt(height);
}
