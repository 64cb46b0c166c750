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
