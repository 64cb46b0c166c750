namespace Tessarn.Engine.Input;

/// <summary>What somebody hears of keys who has asked for it: <see cref="Keyboard.Listen"/>.</summary>
public interface IKeyTarget
{
    /// <summary>True when the key was of use here.</summary>
    bool KeyDown(Key key, bool repeat) => false;
    /// <summary>A release reaches everybody who wants it; true keeps it here.</summary>
    bool KeyUp(Key key) => false;
    bool Typed(char letter) => false;
}
