using System.Numerics;

namespace Tessarn.Engine.Widgets;

/// <summary>Knows how large all that it holds is, so that nobody has to measure it.</summary>
public interface IContent
{
    Vector2 ContentSize { get; }
}

/// <summary>Lays its children out, when asked, in the call. Hidden children take no room.</summary>
public abstract class Layout : Component, IContent
{
    /// <summary>Applied on every layout; without one the children keep their order.</summary>
    public Comparison<Transform>? Sorting;
    public bool HideInactive = true;
    readonly List<Transform> shown = [];

    /// <summary>The size of all that was laid out last.</summary>
    public Vector2 ContentSize { get; protected set; }

    protected internal override void Start() => Reposition();

    public void Reposition()
    {
        shown.Clear();
        foreach (var child in Transform.Children) if (!HideInactive || child.Object.Active) shown.Add(child);
        // Equals stay where they were.
        Place(Sorting == null ? shown : [.. shown.Order(Comparer<Transform>.Create(Sorting))]);
    }

    protected abstract void Place(List<Transform> children);
}
