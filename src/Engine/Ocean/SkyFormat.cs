using System.Numerics;

namespace Tessarn.Engine.Ocean;

/// <summary>How baked skies lie in their pictures: agreed between the tool that makes them and the painter.</summary>
public static class SkyFormat
{
    /// <summary>The half globe as a disc without seam; a rim below the horizon remains.</summary>
    public const int DomeSize = 1024;
    /// <summary>How far from its middle the horizon lies.</summary>
    public const float DomeScale = 0.47f;
    /// <summary>All around, from a degree below the horizon to the end of what a battle shows.</summary>
    public const int BandWidth = 6144, BandHeight = 1024;
    public const float BandLow = -1, BandHigh = 42;
    /// <summary>The brightness that is kept as the middle of the scale.</summary>
    public const float Middle = 6;

    public static Vector3 DomeDirection(int x, int y)
    {
        var (u, v) = (((x + 0.5f) / DomeSize - 0.5f) / DomeScale, ((y + 0.5f) / DomeSize - 0.5f) / DomeScale);
        var distance = u * u + v * v;
        if (distance > 1) return Vector3.Normalize(new(u, 0.0008f, v));
        var up = (1 - distance) / (1 + distance);
        return new(u * (1 + up), up, v * (1 + up));
    }

    public static Vector2 DomePoint(Vector3 direction) => new Vector2(direction.X, direction.Z) / (1 + direction.Y) * DomeScale + new Vector2(0.5f);

    /// <summary>The highest row comes first.</summary>
    public static Vector3 BandDirection(int x, int y)
    {
        var height = MathF.Max(float.DegreesToRadians(BandHigh - (y + 0.5f) / BandHeight * (BandHigh - BandLow)), 0.0008f);
        var (sin, cos) = MathF.SinCos((x + 0.5f) / BandWidth * MathF.Tau);
        return new(sin * MathF.Cos(height), MathF.Sin(height), cos * MathF.Cos(height));
    }

    /// <summary>Bytes are denser in the dark. <c>sky.fs</c> reads them back as <see cref="ToLight"/> does.</summary>
    public static byte ToByte(float light) => (byte)(MathF.Pow(MathF.Max(light, 0) / (MathF.Max(light, 0) + Middle), 1 / 2.2f) * 255 + 0.5f);

    public static float ToLight(byte value)
    {
        var share = MathF.Pow(value / 255f, 2.2f);
        return Middle * share / (1.0001f - share);
    }
}
