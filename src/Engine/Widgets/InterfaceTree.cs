using System.Numerics;

namespace Tessarn.Engine.Widgets;

/// <summary>All panels that show, from the hindmost to the foremost.</summary>
public sealed class InterfaceTree
{
    readonly List<Panel> all = [];
    readonly List<Panel> panels = [];
    bool isStale;

    internal InterfaceTree(Stage stage) => Pictures = new PlainPictures(stage.Content);

    public IPictures Pictures { get; set; }

    public List<Panel> Panels { get { Sort(); return panels; } }

    /// <summary>Brings every panel's corners up to date, ready to be drawn.</summary>
    public void Refresh()
    {
        Sort();
        foreach (var panel in panels)
            try { panel.Refresh(Pictures); }
            catch (Exception fault) { panel.Stage.Report(fault, panel, nameof(Panel.Refresh)); }
    }

    internal void Reorder() => isStale = true;

    internal void Add(Component component)
    {
        if (component is Panel panel) all.Add(panel);
        if (component is Panel or Widget or BoxCollider) Changed(component.Object);
    }

    /// <summary>Something came, went or moved in the tree at this object: only the panels concerned look again.</summary>
    internal void Changed(SceneObject at)
    {
        if (all.Count == 0) return;
        if (at.GetBelow<Panel>() != null) isStale = true;
        for (var up = at.Transform; up != null; up = up.Parent)
        {
            if (up.Object.Get<Panel>() is not { } panel) continue;
            panel.IsStale = true;
            // A panel that comes or goes hands its widgets over to the one around it.
            if (up.Object != at && panel.Enabled) return;
        }
    }

    void Sort()
    {
        if (!isStale) return;
        isStale = false;
        all.RemoveAll(static p => p.IsDestroyed);
        panels.Clear();
        foreach (var panel in all)
        {
            if (!panel.IsRunning) continue;
            panel.Outer = panel.Transform.Parent?.Object.GetAbove<Panel>();
            panels.Add(panel);
        }
        panels.Sort(static (a, b) =>
            a.SortingOrder != b.SortingOrder ? a.SortingOrder.CompareTo(b.SortingOrder) :
            a.Depth != b.Depth ? a.Depth.CompareTo(b.Depth) : a.Object.Id.CompareTo(b.Object.Id));
    }
}

/// <summary>Finds what lies under a point of the display.</summary>
public static class Picking
{
    /// <summary>Where on the display a touchable widget has its middle.</summary>
    public static Vector2? PlaceOf(SceneObject widget)
    {
        if (widget.Get<BoxCollider>() is not { } collider || Places.CameraOf(widget) is not { } camera) return null;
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
                if (slots[s].Collider is { IsRunning: true } collider && (layers >> collider.Object.Layer & 1) != 0 && Hits(collider, ray, panel)) return collider.Object;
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
