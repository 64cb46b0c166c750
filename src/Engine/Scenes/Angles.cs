using System.Numerics;

namespace Tessarn.Engine.Scenes;

/// <summary>
/// Rotations in degrees as (pitch, yaw, roll): roll is applied first, then pitch, then yaw.
/// Yaw turns +z towards +x, a positive pitch lowers the nose, a positive roll lifts the right side.
/// </summary>
public static class Angles
{
    const float ToRadians = MathF.PI / 180;

    public static Quaternion FromEuler(Vector3 degrees) =>
        Quaternion.CreateFromYawPitchRoll(degrees.Y * ToRadians, degrees.X * ToRadians, degrees.Z * ToRadians);

    public static Quaternion FromEuler(float pitch, float yaw, float roll) => FromEuler(new(pitch, yaw, roll));

    public static Vector3 ToEuler(Quaternion q)
    {
        var forward = Vector3.Transform(Vector3.UnitZ, q);
        var pitch = MathF.Asin(Math.Clamp(-forward.Y, -1, 1));
        float yaw, roll;
        if (MathF.Abs(forward.Y) > 0.99999f)
        {
            // Straight up or down yaw and roll are one; all of it is told as yaw.
            var right = Vector3.Transform(Vector3.UnitX, q);
            yaw = MathF.Atan2(-right.Z, right.X);
            roll = 0;
        }
        else
        {
            yaw = MathF.Atan2(forward.X, forward.Z);
            roll = MathF.Atan2(Vector3.Transform(Vector3.UnitX, q).Y, Vector3.Transform(Vector3.UnitY, q).Y);
        }
        return new(Turn(pitch), Turn(yaw), Turn(roll));
    }

    /// <summary>The rotation that turns +z to the given way with the world's up.</summary>
    public static Quaternion Towards(Vector3 forward)
    {
        forward = Vector3.Normalize(forward);
        var flat = MathF.Sqrt(forward.X * forward.X + forward.Z * forward.Z);
        var yaw = flat < 1e-6f ? 0 : MathF.Atan2(forward.X, forward.Z);
        return Quaternion.CreateFromYawPitchRoll(yaw, MathF.Atan2(-forward.Y, flat), 0);
    }

    /// <summary>The same with an up of its own, for things that bank and loop.</summary>
    public static Quaternion Towards(Vector3 forward, Vector3 up)
    {
        var right = Vector3.Cross(up, forward);
        if (right.LengthSquared() < 1e-10f) return Towards(forward);
        (forward, right) = (Vector3.Normalize(forward), Vector3.Normalize(right));
        up = Vector3.Cross(forward, right);
        return Quaternion.CreateFromRotationMatrix(new(
            right.X, right.Y, right.Z, 0,
            up.X, up.Y, up.Z, 0,
            forward.X, forward.Y, forward.Z, 0,
            0, 0, 0, 1));
    }

    static float Turn(float radians)
    {
        var degrees = radians / ToRadians;
        return degrees < 0 ? degrees + 360 : degrees;
    }
}
