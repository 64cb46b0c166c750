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
