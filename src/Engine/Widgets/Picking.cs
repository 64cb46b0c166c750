using System.Numerics;

namespace Tessarn.Engine.Widgets;

/// <summary>Where widgets are on the display, and what lies under a point of it (hit tests).</summary>
public static class Picking
{
    /// <summary>The foremost camera that shows the object's layer.</summary>
    public static Camera? CameraOf(SceneObject it) =>
        it.Stage.Cameras.LastOrDefault(camera => camera.IsRunning && camera.Target == null && camera.Orthographic && camera.Sees(it.Layer));

    /// <summary>The point under a pixel, in the widget's own measure.</summary>
    public static Vector2? Under(Component widget, Vector2 pixel)
    {
        if (CameraOf(widget.Object) is not { } camera) return null;
        var local = widget.Transform.ToLocal(camera.ScreenToWorld(new(pixel, 0)));
        return new(local.X, local.Y);
    }

    /// <summary>Where on the display a touchable widget has its middle.</summary>
    public static Vector2? PlaceOf(SceneObject widget)
    {
        if (widget.Get<BoxCollider>() is not { } collider || CameraOf(widget) is not { } camera) return null;
        var at = camera.WorldToScreen(widget.Transform.ToWorld(new(collider.Middle, 0)));
        return new(at.X, at.Y);
    }

    /// <summary>Whether something lies over a widget's middle, so that no finger reaches it there.</summary>
    public static bool IsCovered(SceneObject widget) => PlaceOf(widget) is { } at && TopAt(widget.Stage, at) != widget;

    /// <summary>The topmost widget with a collider: the last camera's foremost panel is asked first.</summary>
    public static SceneObject? TopAt(Stage stage, Vector2 position)
    {
        for (var i = stage.Cameras.Count - 1; i >= 0; i--)
        {
            var camera = stage.Cameras[i];
            if (camera.IsRunning && camera.Target == null && TopAt(camera, position) is { } found) return found;
        }
        return null;
    }

    /// <summary>The topmost that this camera sees, among widgets on some layers.</summary>
    public static SceneObject? TopAt(Camera camera, Vector2 position, uint layers = uint.MaxValue)
    {
        var ray = camera.ScreenRay(position);
        var panels = camera.Stage.Interface.Panels;
        for (var p = panels.Count - 1; p >= 0; p--)
        {
            var panel = panels[p];
            if (!camera.Sees(panel.Object.Layer)) continue;
            var slots = panel.Slots;
            for (var s = slots.Count - 1; s >= 0; s--)
            {
                if (slots[s].Collider is not { IsRunning: true } collider) continue;
                var isWanted = (layers >> collider.Object.Layer & 1) != 0;
                if (isWanted && Hits(collider, ray, panel)) return collider.Object;
            }
        }
        return null;
    }

    static bool Hits(BoxCollider collider, Ray ray, Panel panel)
    {
        if (!Matrix4x4.Invert(collider.Transform.LocalToWorld, out var toLocal)) return false;
        var origin = Vector3.Transform(ray.Origin, toLocal);
        var direction = Vector3.TransformNormal(ray.Direction, toLocal);
        if (MathF.Abs(direction.Z) < 1e-9f) return false;
        var distance = -origin.Z / direction.Z;
        var at = origin + direction * distance;
        return distance >= 0 && collider.Contains(new(at.X, at.Y)) && panel.IsInside(ray.At(distance));
    }
}
