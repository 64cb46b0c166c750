using System.Numerics;

namespace Tessarn.Engine.Widgets;

/// <summary>All panels that show, from the hindmost to the foremost.</summary>
public sealed class InterfaceTree
{
    readonly Stage stage;
    readonly List<Panel> panels = [];
    int collectedAt = -1;

    internal InterfaceTree(Stage stage) { this.stage = stage; Pictures = new PlainPictures(stage.Content); }

    public IPictures Pictures { get; set; }

    public IReadOnlyList<Panel> Panels { get { Collect(); return panels; } }

    /// <summary>Brings every panel's corners up to date, ready to be drawn.</summary>
    public void Refresh()
    {
        Collect();
        foreach (var panel in panels) panel.Refresh(Pictures);
    }

    void Collect()
    {
        if (collectedAt == stage.TreeVersion) return;
        collectedAt = stage.TreeVersion;
        panels.Clear();
        foreach (var root in stage.Roots) Walk(root.Transform);
        panels.Sort(static (a, b) =>
            a.SortingOrder != b.SortingOrder ? a.SortingOrder.CompareTo(b.SortingOrder) :
            a.Depth != b.Depth ? a.Depth.CompareTo(b.Depth) : a.TreeOrder.CompareTo(b.TreeOrder));
    }

    void Walk(Transform at)
    {
        if (!at.Object.Active) return;
        if (at.Object.Get<Panel>() is { Enabled: true } panel)
        {
            panel.TreeOrder = panels.Count;
            panels.Add(panel);
        }
        foreach (var child in at.Children) Walk(child);
    }
}

/// <summary>Finds what lies under a point of the display.</summary>
public static class Picking
{
    /// <summary>The topmost widget with a collider: the last camera's foremost panel is asked first.</summary>
    public static SceneObject? TopAt(Stage stage, Vector2 position)
    {
        for (var i = stage.Cameras.Count - 1; i >= 0; i--)
        {
            var camera = stage.Cameras[i];
            if (!camera.IsRunning || camera.Target != null) continue;
            var ray = camera.ScreenRay(position);
            var panels = stage.Interface.Panels;
            for (var p = panels.Count - 1; p >= 0; p--)
            {
                var panel = panels[p];
                if (!camera.Sees(panel.Object.Layer)) continue;
                panel.Collect();
                for (var s = panel.Slots.Count - 1; s >= 0; s--)
                    if (panel.Slots[s].Collider is { IsRunning: true } collider && Hits(collider, ray, panel)) return collider.Object;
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
