using System.Numerics;

namespace Tessarn.Engine.Input;

/// <summary>One finger or mouse button from its press to its release.</summary>
public sealed class Touch
{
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

/// <summary>One list of actions for each event, which the binders of screens empty and refill.</summary>
public sealed class EventTrigger : Component, ITouchTarget
{
    public readonly List<Action> onPress = [], onRelease = [], onClick = [], onDoubleClick = [], onDragStart = [], onDrag = [], onDragEnd = [],
        onDragOut = [], onDragOver = [], onDrop = [];
    /// <summary>Told how many steps the wheel was turned, up positive.</summary>
    public readonly List<Action<float>> onScroll = [];

    /// <summary>While the widget is pressed: brings its resting look back.</summary>
    public Action? Rest;

    public void TakeRest()
    {
        var rest = Rest;
        Rest = null;
        rest?.Invoke();
    }

    public static EventTrigger Get(SceneObject widget) => widget.GetOrAdd<EventTrigger>();

    void ITouchTarget.Pressed(Touch touch) => RunAll(onPress);
    void ITouchTarget.Released(Touch touch) => RunAll(onRelease);
    void ITouchTarget.Clicked(Touch touch) => RunAll(onClick);
    void ITouchTarget.DoubleClicked(Touch touch) => RunAll(onDoubleClick);
    void ITouchTarget.DragStarted(Touch touch) => RunAll(onDragStart);
    void ITouchTarget.Dragged(Touch touch) => RunAll(onDrag);
    void ITouchTarget.DragEnded(Touch touch) => RunAll(onDragEnd);
    void ITouchTarget.DraggedOut(Touch touch) => RunAll(onDragOut);
    void ITouchTarget.DraggedOver(Touch touch) => RunAll(onDragOver);
    void ITouchTarget.Dropped(Touch touch, SceneObject dragged) => RunAll(onDrop);

    bool ITouchTarget.Scrolled(float steps)
    {
        foreach (var action in onScroll.ToArray()) Guard(() => action(steps), action.Method.Name);
        return onScroll.Count > 0;
    }
}
