using System.Numerics;

namespace Tessarn.Engine.Input;

/// <summary>One finger or mouse button from its press to its release.</summary>
public sealed class Touch
{
    /// <summary>0 is the left mouse button or a finger, 1 the right one, 2 the middle one; -1 a key.</summary>
    public int Id { get; internal init; }
    /// <summary>Pixels from the lower left corner.</summary>
    public Vector2 Position { get; internal set; }
    public Vector2 Start { get; internal init; }
    /// <summary>Pixels moved since the event before.</summary>
    public Vector2 Delta { get; internal set; }
    /// <summary>The widget that was pressed: it gets all that follows, wherever the pointer is.</summary>
    public SceneObject? Owner { get; internal init; }
    /// <summary>The topmost widget under the pointer now.</summary>
    public SceneObject? Over { get; internal set; }
    public bool IsDragging { get; internal set; }
}

/// <summary>What a component on a touchable widget hears. Nothing bubbles: only the widget itself is told.</summary>
public interface ITouchTarget
{
    void Pressed(Touch touch) { }
    void Released(Touch touch) { }
    /// <summary>Pressed and released on the same widget without a drag.</summary>
    void Clicked(Touch touch) { }
    /// <summary>Clicked twice in a moment, at one place. The clicks themselves are told too.</summary>
    void DoubleClicked(Touch touch) { }
    void DragStarted(Touch touch) { }
    void Dragged(Touch touch) { }
    void DragEnded(Touch touch) { }
    void DraggedOut(Touch touch) { }
    void DraggedOver(Touch touch) { }
    void Dropped(Touch touch, SceneObject dragged) { }
    /// <summary>The mouse stands over the widget or has left it, with no button held.</summary>
    void Hovered(bool isOver) { }
    /// <summary>Wheel steps, up positive. True when the widget made use of them; else the widget around it is asked.</summary>
    bool Scrolled(float steps) => false;
}
