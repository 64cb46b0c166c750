using System.Numerics;

namespace Tessarn.Engine.Desktop.Scene;

/// <summary>The part of the world that has shadows, and the way from there into their picture (the shadow map).</summary>
sealed record Shade(Vector3 Middle, float Reach, Matrix4x4 ToShadows)
{
    /// <summary>Looks along the sun at a square around what matters. It moves in whole pixels, or edges would boil.</summary>
    /// <param name="pixels">How wide the picture of the shadows is.</param>
    public static Shade Around(Vector3 middle, float reach, Vector3 sun, int pixels)
    {
        var along = -sun;
        var right = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, along));
        var up = Vector3.Cross(along, right);
        var (pixel, depth) = (2 * reach / pixels, reach * 4);
        float Whole(float value) => MathF.Round(value / pixel) * pixel;
        return new(middle, reach, new(
            right.X / reach, up.X / reach, along.X / depth, 0,
            right.Y / reach, up.Y / reach, along.Y / depth, 0,
            right.Z / reach, up.Z / reach, along.Z / depth, 0,
            -Whole(Vector3.Dot(middle, right)) / reach, -Whole(Vector3.Dot(middle, up)) / reach, -Vector3.Dot(middle, along) / depth, 1));
    }
}
