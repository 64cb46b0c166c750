namespace Tessarn.Engine.Input;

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
