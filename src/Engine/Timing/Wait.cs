namespace Tessarn.Engine.Timing;

/// <summary>What a timed sequence waits for: <c>yield return Wait.Seconds(1)</c>.</summary>
public readonly struct Wait
{
    internal enum Kind : byte { NextFrame, Seconds, FixedStep, FrameEnd, Sequence, Condition }
    internal Kind For { get; private init; }
    internal float Time { get; private init; }
    internal object? What { get; private init; }

    public static readonly Wait NextFrame = default;
    /// <summary>The next fixed step of the simulation.</summary>
    public static readonly Wait FixedStep = new() { For = Kind.FixedStep };
    /// <summary>After this frame has been drawn.</summary>
    public static readonly Wait FrameEnd = new() { For = Kind.FrameEnd };
    /// <summary>Scaled seconds; even none means a later frame.</summary>
    public static Wait Seconds(float seconds) => new() { For = Kind.Seconds, Time = seconds };
    public static Wait Until(Sequence other) => new() { For = Kind.Sequence, What = other };
    /// <summary>Asked at each frame's end. One that holds already costs no frame.</summary>
    public static Wait Until(Func<bool> condition) => new() { For = Kind.Condition, What = condition };
}
