namespace Tessarn.Engine.Scenes;

/// <summary>What the machine around the game offers. This base answers for a machine without a window.</summary>
public class Platform
{
    static readonly string[] processorDrivers =
        ["llvmpipe", "softpipe", "swrast", "SwiftShader", "Software Rasterizer", "Basic Render", "GDI Generic"];

    public virtual string Clipboard { get; set; } = "";
    /// <summary>Charge from 0 to 1; a machine without a battery says 1.</summary>
    public virtual float BatteryLevel => 1;
    public virtual bool IsCharging => false;
    public virtual void OpenAddress(string address) { }
    /// <summary>Tells the player something while the game is out of sight.</summary>
    public virtual void Notify(string text) { }
    /// <summary>
    /// Hears the player until it is disposed: single samples, <see cref="Sound.Speech.Rate"/> a second, on a thread of its own.
    /// Null without a microphone.
    /// </summary>
    public virtual IDisposable? Listen(Action<ReadOnlySpan<float>> heard) => null;
    /// <summary>A copy of the last finished picture; null where nothing is drawn. Who asked for it releases it.</summary>
    public virtual RenderTarget? Capture() => null;
    /// <summary>What draws, in its driver's words; empty where nothing does.</summary>
    public virtual string GraphicsDevice => "";
    /// <summary>Without a graphics card the processor has its work too, and a picture may cost far less.</summary>
    public bool DrawsByProcessor => processorDrivers.Any(name => GraphicsDevice.Contains(name, StringComparison.OrdinalIgnoreCase));
    /// <summary>Frames a second that the loop keeps to.</summary>
    public virtual int FrameRate { get; set; } = 60;
    /// <summary>While the game holds the mouse there is no pointer: its way turns the view and its buttons are keys.</summary>
    public bool HoldsMouse { get; set; }
    /// <summary>Whether the game fills the screen instead of a window. F11 and Alt+Enter change it too.</summary>
    public virtual bool FillsScreen { get; set; }
    /// <summary>Whether the screen stays on while nobody touches anything.</summary>
    public virtual bool StaysAwake { get; set; }
    /// <summary>Asks the loop to end after this frame.</summary>
    public bool WantsToQuit { get; private set; }
    public void Quit() => WantsToQuit = true;
}
