using System.Numerics;
using Tessarn.Engine.Graphics;

namespace Tessarn.Engine.Desktop.Scene;

/// <summary>
/// Where a frame is looked at from. In the world z runs away from the eye, the graphics card counts it towards the eye. <see cref="ToClip"/>
/// turns it round, and with it the triangles: what we see of them are the faces that the card calls their back.
/// </summary>
readonly record struct Lens(Vector3 Eye, Vector3 Right, Vector3 Up, Vector3 Forward, float HalfWidth, float HalfHeight, float Near, float Far)
{
    public static Lens Of(Camera camera)
    {
        var half = camera.HalfExtent(1);
        var at = camera.Transform;
        return new(at.Position, at.Right, at.Up, at.Forward, half.X, half.Y, MathF.Max(camera.Near, 0.3f), camera.Far);
    }

    /// <summary>The same view from under the water, for what the sea mirrors.</summary>
    public Lens Mirrored => this with { Eye = Flip(Eye), Right = Flip(Right), Up = Flip(Up), Forward = Flip(Forward), IsMirrored = true };
    public bool IsMirrored { get; private init; }
    /// <summary>The sides of triangles that look away from the eye. In a mirror all is turned round once more.</summary>
    public Faces Hidden => IsMirrored ? Faces.Back : Faces.Front;

    static Vector3 Flip(Vector3 v) => v with { Y = -v.Y };

    public Matrix4x4 ToClip
    {
        get
        {
            var view = new Matrix4x4(
                Right.X, Up.X, Forward.X, 0,
                Right.Y, Up.Y, Forward.Y, 0,
                Right.Z, Up.Z, Forward.Z, 0,
                -Vector3.Dot(Right, Eye), -Vector3.Dot(Up, Eye), -Vector3.Dot(Forward, Eye), 1);
            return view * new Matrix4x4(
                1 / HalfWidth, 0, 0, 0,
                0, 1 / HalfHeight, 0, 0,
                0, 0, (Far + Near) / (Far - Near), 1,
                0, 0, -2 * Far * Near / (Far - Near), 0);
        }
    }

    /// <summary>Whether a ball may be seen.</summary>
    public bool Sees(Vector3 middle, float radius)
    {
        var to = middle - Eye;
        var depth = Vector3.Dot(to, Forward);
        if (depth < Near - radius || depth > Far + radius) return false;
        return MathF.Abs(Vector3.Dot(to, Right)) <= depth * HalfWidth + radius * MathF.Sqrt(1 + HalfWidth * HalfWidth)
            && MathF.Abs(Vector3.Dot(to, Up)) <= depth * HalfHeight + radius * MathF.Sqrt(1 + HalfHeight * HalfHeight);
    }
}
