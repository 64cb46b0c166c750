using Tessarn.Engine.Input;

namespace Tessarn.Engine.Widgets;

/// <summary>Hands drags that begin on a widget to the list around it, so that rows can be tapped and pulled.</summary>
public sealed class DragForwarder : Component, ITouchTarget
{
    IScroller? around;

    void ITouchTarget.DragStarted(Touch touch) => (around ??= Transform.Parent?.Object.GetAbove<IScroller>())?.Follow(touch);
}
