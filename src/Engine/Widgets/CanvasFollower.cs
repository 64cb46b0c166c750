namespace Tessarn.Engine.Widgets;

/// <summary>Follows the canvas, whose shape changes with the window's.</summary>
public abstract class CanvasFollower : Component
{
    int fittedTo;

    protected abstract void Fit();

    protected internal override void Wake() => Step();

    protected internal sealed override void Step()
    {
        if (fittedTo == Stage.Display.Version) return;
        fittedTo = Stage.Display.Version;
        Fit();
    }
}
