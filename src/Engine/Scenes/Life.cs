using System.Diagnostics.CodeAnalysis;

namespace Tessarn.Engine.Scenes;

/// <summary>Something that can be destroyed while others still hold a reference to it.</summary>
public interface IMortal
{
    bool IsDestroyed { get; }
}

public static class Life
{
    /// <summary>The one way to ask whether a reference still means something.</summary>
    public static bool IsAlive([NotNullWhen(true)] this IMortal? it) => it is { IsDestroyed: false };

    /// <summary>The reference itself while it lives, otherwise null: for <c>?.</c> and <c>??</c>.</summary>
    public static T? OrNull<T>(this T? it) where T : class, IMortal => it.IsAlive() ? it : null;
}
