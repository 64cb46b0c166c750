using System.Numerics;

namespace Tessarn.Engine.Graphics;

/// <summary>What a camera draws over: the sky with its sea, its background's colour, or what earlier cameras have drawn.</summary>
public enum ClearMode { Sky, Color, Nothing }

public readonly record struct Ray(Vector3 Origin, Vector3 Direction)
{
    public Vector3 At(float distance) => Origin + Direction * distance;
}

/// <summary>
/// A view of the scene along +z, with x to the right and y up. Screen points are pixels from the lower left corner,
/// with the distance in front of the camera as z; viewport points go from 0 to 1.
/// </summary>
public sealed class Camera : Component
{
    public bool Orthographic;
    /// <summary>Half the height of an orthographic view, in world units.</summary>
    public float HalfHeight = 1;
    /// <summary>The vertical angle of a perspective view, in degrees.</summary>
    public float FieldOfView = 45;
    public float Near = 0.1f;
    public float Far = 9000;
    /// <summary>Cameras draw from the lowest order to the highest.</summary>
    public int Order
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (HasOwner) Stage.Cameras.Reorder(this);
        }
    }
    public ClearMode Clear = ClearMode.Nothing;
    public Color Background = Color.Palette["night"];
    /// <summary>What is done to the finished picture of the world, each from 0 to 1.</summary>
    public float Blur, Grey, Darkness, Shine;
    /// <summary>Where the scene is heard, if not at the camera.</summary>
    public Transform? Ear;
    /// <summary>Where the picture goes instead of the display.</summary>
    public RenderTarget? Target;

    /// <summary>The camera that shows the scene: the first by order that draws perspective to the display.</summary>
    public static Camera? Main => Stage.Current.Cameras.FirstOrDefault(static c => c.IsRunning && !c.Orthographic && c.Target == null);

    public Vector2 PixelSize => Target != null ? new(Target.Width, Target.Height) : new(Stage.Display.Width, Stage.Display.Height);

    public float Aspect => PixelSize.X / PixelSize.Y;
    /// <summary>It draws its own layer alone. The canvas stands in the midst of the world: where there are both, each has its own.</summary>
    public bool Sees(int layer) => layer == Object.Layer;

    /// <summary>World to camera: x right, y up, z forward.</summary>
    public Matrix4x4 View
    {
        get
        {
            var pose = Matrix4x4.CreateFromQuaternion(Transform.Rotation);
            pose.Translation = Transform.Position;
            return Matrix4x4.Invert(pose, out var view) ? view : Matrix4x4.Identity;
        }
    }

    public Vector3 WorldToViewport(Vector3 point)
    {
        var at = Vector3.Transform(point, View);
        var half = HalfExtent(at.Z);
        // Behind a perspective camera the point comes out mirrored through the middle; edge marks count on it.
        return new(0.5f + 0.5f * at.X / half.X, 0.5f + 0.5f * at.Y / half.Y, at.Z);
    }

    public Vector3 WorldToScreen(Vector3 point)
    {
        var at = WorldToViewport(point);
        var size = PixelSize;
        return new(at.X * size.X, at.Y * size.Y, at.Z);
    }

    public Vector3 ViewportToWorld(Vector3 point)
    {
        var half = HalfExtent(point.Z);
        var local = new Vector3((point.X * 2 - 1) * half.X, (point.Y * 2 - 1) * half.Y, point.Z);
        return Transform.Position + Vector3.Transform(local, Transform.Rotation);
    }

    public Vector3 ScreenToViewport(Vector3 point)
    {
        var size = PixelSize;
        return new(point.X / size.X, point.Y / size.Y, point.Z);
    }

    public Vector3 ScreenToWorld(Vector3 point) => ViewportToWorld(ScreenToViewport(point));

    public Ray ViewportRay(Vector2 point)
    {
        if (Orthographic) return new(ViewportToWorld(new(point, 0)), Transform.Forward);
        return new(Transform.Position, Vector3.Normalize(ViewportToWorld(new(point, 1)) - Transform.Position));
    }

    public Ray ScreenRay(Vector2 point)
    {
        var at = ScreenToViewport(new(point, 0));
        return ViewportRay(new(at.X, at.Y));
    }

    /// <summary>From the middle of the view to its right and upper edge, in world units at a distance in front of the camera.</summary>
    public Vector2 HalfExtent(float depth)
    {
        var half = Orthographic ? HalfHeight : MathF.Tan(FieldOfView * MathF.PI / 360) * depth;
        return new(half * Aspect, half);
    }

    protected internal override void Wake() => Stage.Cameras.Add(this);
    protected internal override void Destroyed() => Stage.Cameras.Remove(this);
}
