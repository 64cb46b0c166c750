namespace Tessarn.Engine.Input;

/// <summary>What a component hears that has a <see cref="Widgets.BoxCollider"/> beside it. Nothing bubbles: only the widget itself is told.</summary>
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
