namespace Tessarn.Engine.Input;

/// <summary>
/// Keys by what stands on them in America. Letters and digits are their own characters: <c>(Key)'W'</c>. From Escape on they have
/// the window library's numbers.
/// </summary>
public enum Key
{
    None = 0,
    /// <summary>The mouse's buttons, while the game holds the mouse.</summary>
    MouseLeft = 1, MouseRight, MouseMiddle,
    Space = 32, D0 = 48, D1, D2, D3, D4, D5, D6, D7, D8, D9,
    A = 65, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Escape = 256, Enter, Tab, Backspace, Insert, Delete, Right, Left, Down, Up, PageUp, PageDown, Home, End,
    LeftShift = 340, LeftControl, LeftAlt, LeftCommand, RightShift, RightControl, RightAlt, RightCommand,
}
